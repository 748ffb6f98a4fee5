/*
 * Draws two red cards and a blue one into a 32 by 32 texture, marks the left red card with
 * DepthMaterialComponent and reads pixels back to see where DepthEffectComponent paints its green.
 * The same cards are checked in fill mode, in outline mode and with the mark disabled, each time
 * after two more frames.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

public sealed class HighlightTests
{
    private const int SIZE = 32;

    private static GameObject Card(Color color, Vector3 place)
    {
        var card = new GameObject("card", typeof(MeshFilter), typeof(MeshRenderer));
        card.GetComponent<MeshFilter>()!.Mesh = new Mesh
        {
            Positions = [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)],
            Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ],
            Indices = [0, 1, 2, 0, 2, 3],
        };
        card.GetComponent<MeshRenderer>()!.Material = new Material("Unlit") { Color = color };
        card.Transform.Position = place;
        return card;
    }

    [Fact]
    public void What_is_chosen_is_filled_or_outlined_where_nothing_covers_it()
    {
        using var game = new RunningGame(draws: true, 64, 64);
        var place = new Vector3(500, 0, 0);
        GameObject chosen = Card(Color.Red, place + new Vector3(-1, 0, 0));
        Card(Color.Red, place + new Vector3(1, 0, 0));
        Card(Color.Blue, place + new Vector3(-1, 1.5f, -0.5f)); // over its upper quarter
        Camera camera = new GameObject("camera").AddComponent<Camera>();
        camera.IsOrthographic = true;
        camera.OrthographicSize = 2;
        camera.Target = new RenderTexture(SIZE, SIZE);
        camera.Transform.Position = place - Vector3.UnitZ;
        DepthEffectComponent effect = camera.GameObject.AddComponent<DepthEffectComponent>();
        effect.EffectColor = Color.Green;
        effect.IsFillMode = true;
        DepthMaterialComponent mark = chosen.AddComponent<DepthMaterialComponent>();

        game.Wait(2);
        Assert.Equal((Color.Green, Color.Red, Color.Blue, Color.Black), (At(-1, 0), At(1, 0), At(-1, 0.75f), At(-1, -1.5f)));

        effect.IsFillMode = false;
        effect.OutlineThick = 3;
        effect.Apply();
        game.Wait(2);
        // The chosen card ends at y -1, which is row 8. At -1.15 the row is 6, inside an outline 3
        // thick; at -1.7 it is 2, beyond it.
        Assert.Equal((Color.Green, Color.Red, Color.Black), (At(-1, -1.15f), At(1, 0), At(-1, -1.7f)));
        Assert.NotEqual(Color.Green, At(-1, 0));

        mark.Enabled = false;
        game.Wait(2);
        Assert.Equal((Color.Red, Color.Black), (At(-1, 0), At(-1, -1.15f)));

        // Takes offsets from place, where the camera is centred. OrthographicSize 2 shows 4 units
        // of height on 32 pixels, so a unit is 8 pixels and the middle is 16. At(-1, 0.75f) reads
        // column 8 of row 22, where blue covers red.
        Color At(float x, float y)
        {
            const int half = SIZE / 2,
                metre = SIZE / 4;
            return Color.FromPacked(camera.Target!.ReadPixels()[(int)(half + y * metre) * SIZE + (int)(half + x * metre)]);
        }
    }
}
