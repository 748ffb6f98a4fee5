/*
 * Lays flat plates into a scene, photographs them from above and compares the colours at chosen
 * places. Plate makes a square that faces up; Photograph draws once with a camera of its own and
 * returns a function from x and z to a colour. One test bakes a sun shadow, the other loads a
 * texture from a pack. Both run frames before they take the picture, as that work is done over
 * several frames.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

/// <summary>Pictures that other threads make, uploaded as in a window.</summary>
public class ShadowAndUploadTests() : EngineTest(draws: true, uploadsAside: true)
{
    private static GameObject Plate(GameObject parent, Vector3 at, float half, Material material)
    {
        var plate = new GameObject("plate");
        plate.Transform.SetParent(parent.Transform);
        plate.Transform.Position = at;
        plate.AddComponent<MeshFilter>().Mesh = new Mesh
        {
            Positions = [new(-half, 0, -half), new(-half, 0, half), new(half, 0, half), new(half, 0, -half)],
            Uvs = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)],
            Indices = [0, 1, 2, 0, 2, 3],
        };
        plate.AddComponent<MeshRenderer>().Material = material;
        return plate;
    }

    /// <summary>Two metres from above, x to the right and z upwards.</summary>
    private static Func<float, float, Color> Photograph(int size)
    {
        Camera camera = new GameObject("camera").AddComponent<Camera>();
        camera.IsOrthographic = true;
        camera.OrthographicSize = 1;
        camera.Far = 10;
        camera.Enabled = false;
        camera.Target = new RenderTexture(size, size);
        camera.Transform.Position = new Vector3(0, 3, 0);
        camera.Transform.LookAt(Vector3.Zero, Vector3.UnitZ);
        camera.Render();
        uint[] pixels = camera.Target.ReadPixels();
        // Maps -1..1 to 0..size: with a size of 32, z -0.8 is row 3. Both x and z must stay below
        // 1, since 1 would fall on the next row or past the end.
        return (x, z) => Color.FromPacked(pixels[(int)((z + 1) / 2 * size) * size + (int)((x + 1) / 2 * size)]);
    }

    [Theory, InlineData(256), InlineData(16)] // the small picture reads the shadow's smaller sizes
    public void A_roof_throws_its_shadow_where_the_sun_sends_it(int size)
    {
        var set = new GameObject("set");
        Plate(set, Vector3.Zero, 1, new Material("Lit"));
        Plate(set, new Vector3(-0.4f, 0.4f, 0), 0.2f, new Material("Lit"));
        Light sun = new GameObject("sun").AddComponent<Light>();
        // The light falls by 0.4 while it moves 0.8 in x and 0.4 in z, so the shadow of the roof
        // at (-0.4, 0.4, 0) has its middle at (0.4, 0, 0.4).
        sun.Transform.LookAt(new Vector3(0.8f, -0.4f, 0.4f));
        Operation baking = set.AddComponent<SunShadow>().BakeAsync(sun, new Occluders(set))!;
        Frames(3);
        Assert.True(baking.IsDone);

        Func<float, float, Color> at = Photograph(size);
        float lit = at(0.4f, -0.6f).G;
        Assert.True(at(0.4f, 0.4f).G < lit - 0.05f);
        Assert.Equal(lit, at(-0.7f, 0.7f).G, 0.02f);
        Assert.Equal(lit, at(-0.4f, 0).G, 0.02f); // the roof doesn't shade itself
    }

    [Fact]
    public void A_loaded_picture_arrives_whole_and_follows_later_changes()
    {
        const int Size = 512; // several strips
        uint[] pixels =
        [
            .. Enumerable.Range(0, Size * Size).Select(static i => i < Size * Size / 2 ? Color.Red.Packed : Color.Blue.Packed),
        ];
        var pack = new AssetPackWriter();
        pack.Add("picture", new Texture(Size, Size, pixels));
        App.Assets.Mount(AssetPack.Open("test", pack.ToArray()));
        Operation<Texture> load = App.Assets.LoadAsync<Texture>("picture");
        Frames(6);
        Texture texture = load.Result!;
        // Changed between its upload and its first use.
        texture.Pixels.AsSpan(0, Size * Size / 4).Fill(Color.Green.Packed);
        // Rows 0 to 127 are now green, which leaves red in rows 128 to 255 and blue above. The
        // places checked below lie at 0.1, 0.4 and 0.95 of the height, one in each band.
        texture.Changed(0, 0, Size, Size / 4);

        var material = new Material("Unlit");
        material.Properties.SetTexture("_MainTex", texture);
        Plate(new GameObject("set"), Vector3.Zero, 1, material);
        Func<float, float, Color> at = Photograph(32);
        Assert.Equal([Color.Green, Color.Red, Color.Blue], new[] { at(0, -0.8f), at(0, -0.2f), at(0, 0.9f) });
    }
}
