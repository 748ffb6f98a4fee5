/*
 * Draws through the engine at card quality and reads the pixels back. The first test puts one red
 * triangle before an orthographic camera and lets a command list copy the camera's colours and
 * depths in the middle of the frame; the other two check that the background fills the whole
 * window when the scene is drawn smaller or the window is turned. Pictures come back as packed
 * colours, with the lower left pixel first.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

/// <summary>The way that machines with a graphics card draw: several samples a pixel.</summary>
public sealed class CardDrawingTests() : EngineTest(draws: true, DrawingQuality.Card)
{
    /// <summary>
    /// Turns depth into colour: red where something was drawn, since its depth is below 1, and
    /// black where the depth is 1, as on the bare background.
    /// </summary>
    private const string DepthShader = """
        #vertex
        #include Picture/Corner
        void main() { place(); }
        #fragment
        uniform sampler2D _CameraDepth;
        in vec2 uv;
        out vec4 color;
        void main() { color = vec4(texture(_CameraDepth, uv).r < 1.0 ? 1.0 : 0.0, 0.0, 0.0, 1.0); }
        """;

    [Fact]
    public void Edges_are_soft_and_commands_see_colour_and_depth()
    {
        Camera camera = new GameObject("camera").AddComponent<Camera>();
        camera.IsOrthographic = true;
        camera.OrthographicSize = 1;
        camera.Near = 0.01f;
        camera.Far = 10;
        camera.BackgroundColor = Color.Blue;
        camera.Target = new RenderTexture(32, 32);
        camera.HasDepthPicture = true;
        camera.Transform.Position = new Vector3(0, 0, -1);
        var shape = new GameObject("shape");
        shape.AddComponent<MeshFilter>().Mesh = new Mesh
        {
            Positions = [new(-1, -1, 0), new(-1, 1, 0), new(1, -1, 0)],
            Indices = [0, 1, 2],
        };
        shape.AddComponent<MeshRenderer>().Material = new Material("Unlit") { Color = Color.Red };

        App.Assets.Put("Shaders/Test/Depth", new TextAsset(System.Text.Encoding.UTF8.GetBytes(DepthShader + "\n")));
        RenderTexture colors = new(32, 32, hasDepth: false),
            depths = new(32, 32, hasDepth: false);
        var commands = new CommandList("test");
        commands.Copy(DrawTarget.Camera, colors);
        commands.Copy(DrawTarget.Camera, depths, new Material("Test/Depth"));
        // The commands run once opaque shapes are drawn, so both copies already hold the triangle.
        camera.AddCommands(CameraMoment.BeforeTransparent, commands);
        Frames(1);

        // The triangle covers the lower left half: the first pixel lies in it, the last one
        // outside.
        Assert.Equal((Color.Red.Packed, Color.Blue.Packed), (colors.ReadPixels()[0], colors.ReadPixels()[^1]));
        Assert.Equal((Color.Red.Packed, Color.Black.Packed), (depths.ReadPixels()[0], depths.ReadPixels()[^1]));
        uint[] picture = camera.Target!.ReadPixels();
        // Pixels on the slanted edge mix red and blue; without smoothing each would be pure red or
        // pure blue.
        Assert.Contains(picture, c => Color.FromPacked(c) is { R: > 0.2f and < 0.8f, B: > 0.2f and < 0.8f });
    }

    [Fact]
    public void A_smaller_scene_still_fills_the_window()
    {
        Camera camera = new GameObject("camera").AddComponent<Camera>();
        camera.BackgroundColor = Color.Green;
        camera.HasDepthPicture = true; // something to do, so that the scene is drawn at all
        camera.AddCommands(CameraMoment.BeforeOpaque, new CommandList());
        App.Drawing.RenderScale = 0.5f;
        Frames(1);
        Assert.All(App.Drawing.ReadWindow(), c => Assert.Equal(Color.Green.Packed, c));
    }

    /// <summary>Whoever looks at pictures of a run sees all of a screen that lies down.</summary>
    [Fact]
    public void A_turned_window_is_drawn_whole()
    {
        new GameObject("camera").AddComponent<Camera>().BackgroundColor = Color.Green;
        App.Window.Resize(App.Window.Height, App.Window.Width);
        Frames(1);
        Assert.All(App.Drawing.ReadWindow(), c => Assert.Equal(Color.Green.Packed, c));
    }
}
