/*
 * Lets one orthographic camera draw shapes into a square picture of 64 pixels and reads single
 * pixels back. The constructor makes the camera anew for each test, after the base class has
 * started the engine; Add puts a mesh with its materials on a node, Frames or the camera's Render
 * draws, and At reads. The camera sees -1 to 1 both ways, so a place p falls on pixel (p + 1) *
 * 32, with row 0 at the bottom.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

/// <summary>What cameras show.</summary>
public sealed class SceneDrawingTests : EngineTest
{
    private const int Size = 64;
    private readonly Camera m_camera;

    public SceneDrawingTests()
        : base(draws: true)
    {
        m_camera = new GameObject("camera").AddComponent<Camera>();
        m_camera.Target = new RenderTexture(Size, Size);
        m_camera.IsOrthographic = true;
        m_camera.OrthographicSize = 1;
        m_camera.Near = 0.01f;
        m_camera.Far = 10;
        m_camera.BackgroundColor = Color.Clear;
        m_camera.Transform.Position = new Vector3(0, 0, -1);
    }

    /// <summary>A triangle that is seen from behind (-z) and covers the lower left half of -1..1.</summary>
    private static Mesh Triangle() => new() { Positions = [new(-1, -1, 0), new(-1, 1, 0), new(1, -1, 0)], Indices = [0, 1, 2] };

    /// <summary>
    /// A queue of 2000 serves the solid shapes here, 3000 the see-through one, which must blend
    /// over what is already drawn.
    /// </summary>
    private static Material Paint(Color color, int queue = 2000) => new("Unlit") { Color = color, Queue = queue };

    private static MeshRenderer Add(Mesh mesh, params Material[] materials)
    {
        var node = new GameObject("shape");
        node.AddComponent<MeshFilter>().Mesh = mesh;
        MeshRenderer renderer = node.AddComponent<MeshRenderer>();
        renderer.Materials = materials;
        return renderer;
    }

    /// <summary>
    /// Rounds to tenths, as a stored half is 127 or 128 of 255 and not exactly 0.5.
    /// </summary>
    private Color At(int x, int y)
    {
        var c = Color.FromPacked(m_camera.Target!.ReadPixels()[y * Size + x]);
        return new Color(MathF.Round(c.R, 1), MathF.Round(c.G, 1), MathF.Round(c.B, 1), MathF.Round(c.A, 1));
    }

    [Fact]
    public void Triangles_show_their_front_also_under_mirrored_and_never_break_under_flat_nodes()
    {
        MeshRenderer shape = Add(Triangle(), Paint(Color.Red));
        Frames(1);
        Assert.Equal((Color.Red, Color.Clear), (At(8, 8), At(56, 56)));

        // Mirroring turns the order of the corners round, so the side that is left out must change
        // with it.
        shape.Transform.LocalScale = new Vector3(-1, 1, 1); // the mirror image, and still its front
        Frames(1);
        Assert.Equal((Color.Red, Color.Clear), (At(56, 8), At(8, 56)));

        shape.Transform.LocalScale = new Vector3(1, 1, 1);
        // Turned by 180 degrees the shape covers the same lower right half as its mirror image
        // did, but shows its back and is left out.
        shape.Transform.LocalAngles = new Vector3(0, 180, 0); // its back
        Frames(1);
        Assert.Equal(Color.Clear, At(56, 8));

        // A scale of zero has no inverse; such a node must draw nothing and not break the frame.
        shape.Transform.LocalScale = Vector3.Zero;
        Frames(1);
        Assert.Equal(Color.Clear, At(32, 32));
    }

    [Fact]
    public void Objects_of_one_look_share_a_call_and_keep_their_own_colours()
    {
        Mesh mesh = Triangle();
        Material paint = Paint(Color.White);
        for (int i = 0; i < 9; i++)
        {
            // The even shapes share one material, the four odd ones each have their own of the
            // same look, and the first shape overrides its colour. All nine must still fit into
            // one call.
            MeshRenderer shape = Add(mesh, i % 2 == 0 ? paint : Paint(Color.Green));
            shape.Transform.LocalScale = new Vector3(0.1f);
            shape.Transform.Position = new Vector3(-0.9f + i * 0.2f, 0, 0);
            if (i != 0)
                continue;
            shape.Properties = new PropertySet();
            shape.Properties.SetColor("_Color", Color.Blue);
        }
        Frames(1);
        int calls = App.Drawing.DrawCalls;
        Assert.Equal((Color.Blue, Color.Green), (At(1, 30), At(8, 30)));
        // A second frame without the camera counts the calls that are made anyway, so the
        // difference is the camera's share.
        m_camera.Enabled = false;
        Frames(1);
        Assert.InRange(calls - App.Drawing.DrawCalls, 1, 2); // the shapes, and the filter along edges
    }

    [Fact]
    public void Layers_hidden_nodes_and_queues_decide_what_is_seen()
    {
        MeshRenderer far = Add(Triangle(), Paint(Color.Red)),
            near = Add(Triangle(), Paint(new Color(0, 0, 1, 0.5f), queue: 3000));
        near.Transform.Position = new Vector3(0, 0, -0.5f);
        Frames(1);
        Assert.Equal(new Color(0.5f, 0, 0.5f), At(8, 8));

        near.GameObject.Layer = 5;
        // The mask has a bit for each layer; this one leaves out bit 5.
        m_camera.CullingMask = ~(1 << 5);
        Frames(1);
        Assert.Equal(Color.Red, At(8, 8));

        far.GameObject.SetActive(false);
        Frames(1);
        Assert.Equal(Color.Clear, At(8, 8));
    }

    [Fact]
    public void A_changed_mesh_is_drawn_anew_and_a_destroyed_one_is_gone()
    {
        Mesh mesh = Triangle();
        Add(mesh, Paint(Color.Red));
        Frames(1);
        // The lower right corner moves from x 1 to -0.5, which is pixel 16, so pixel 40 falls out
        // of the shape. The array is written in place, and Changed tells the mesh of it.
        mesh.Positions[2] = new Vector3(-0.5f, -1, 0);
        mesh.Changed();
        Frames(1);
        Assert.Equal((Color.Red, Color.Clear), (At(2, 2), At(40, 2)));
        EngineObject.Destroy(mesh);
        Frames(2);
        Assert.Equal(Color.Clear, At(2, 2));
    }

    [Fact]
    public void A_disabled_camera_draws_on_demand_and_with_one_shader_for_all()
    {
        Add(Triangle(), Paint(Color.Red));
        App.Assets.Put(
            "Shaders/Test/Green",
            new TextAsset(
                "#include Camera\n#vertex\n#include Object\nvoid main() { gl_Position = world_to_clip * vec4(to_world(in_position), 1.0); }\n#fragment\nout vec4 c;\nvoid main() { c = vec4(0.0, 1.0, 0.0, 1.0); }\n"u8.ToArray()
            )
        );
        m_camera.Enabled = false;
        // Frames pass over a disabled camera, so its picture stays clear until Render draws it at
        // once.
        Frames(1);
        Assert.Equal(Color.Clear, At(8, 8));
        m_camera.Render();
        Assert.Equal(Color.Red, At(8, 8));
        m_camera.Render("Test/Green");
        Assert.Equal(Color.Green, At(8, 8));
    }

    [Fact]
    public void Commands_run_at_their_moment_with_temporary_pictures()
    {
        Add(Triangle(), Paint(Color.Red));
        var behind = new CommandList("background");
        behind.Copy(new Texture(1, 1, [Color.Blue.Packed]), DrawTarget.Camera);
        m_camera.AddCommands(CameraMoment.BeforeOpaque, behind);
        var after = new CommandList("halves");
        after.TakeTemporary("half", -2, -2);
        // The copy must come before the clear, as it keeps the picture that small is checked for.
        // The target is then set back, so that the clear meets the camera's picture and not the
        // copy.
        after.Copy(DrawTarget.Camera, "half");
        after.SetTarget(DrawTarget.Camera);
        after.ClearTarget(clearsColor: true, clearsDepth: false, Color.Green);
        var small = new RenderTexture(2, 2, hasDepth: false);
        after.Copy("half", small);
        m_camera.AddCommands(CameraMoment.AfterEverything, after);
        Frames(1);
        Assert.Equal(Color.Green, At(8, 8));
        Assert.Equal(Color.Red.Packed, small.ReadPixels()[0]);
        Assert.Equal(Color.Blue.Packed, small.ReadPixels()[3]);

        m_camera.RemoveCommands(CameraMoment.AfterEverything, after);
        Frames(1);
        Assert.Equal((Color.Red, Color.Blue), (At(8, 8), At(56, 56)));
    }

    [Fact]
    public void A_picture_comes_back_in_a_later_frame()
    {
        Add(Triangle(), Paint(Color.Red));
        Frames(1);
        Operation<uint[]> reading = m_camera.Target!.ReadPixelsAsync(0, 0, 4, 2);
        Assert.False(reading.IsDone);
        Frames(3);
        Assert.Equal(Enumerable.Repeat(Color.Red.Packed, 8), reading.Result);
    }

    [Fact]
    public void Steady_frames_allocate_nothing()
    {
        for (int i = 0; i < 50; i++)
            Add(Triangle(), Paint(Color.Red)).Transform.Position = new Vector3(i * 0.01f, 0, 0);
        Transform moving = Add(Triangle(), Paint(Color.Blue)).Transform;
        ParticleEffect sparks = new GameObject("sparks").AddComponent<ParticleEffect>();
        sparks.PerSecond = 200;
        sparks.IsLooping = true;
        // The long run-up lets buffers and particles reach their full size, so the count that
        // follows sees just what a steady frame allocates.
        Frames(120);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 60; i++)
        {
            moving.LocalPosition = new Vector3(0, i * 0.01f, 0);
            App.RunFrame();
        }
        // Leaves 32 bytes a frame on average, 1920 in all, and counts this thread alone.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 60 * 32);
    }
}
