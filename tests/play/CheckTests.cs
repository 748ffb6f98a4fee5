/*
 * Mounts small hand-made scene templates in a headless, muted app and compares the whole list of
 * problems that a checker reports. Each fact builds nodes with Node, collects them in m_pack
 * through Add, mounts the packed bytes and only then runs its checker. The last string of a
 * SceneNote is a source position, and it comes back as the first half of an expected problem.
 */
using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Checking;

namespace Tavrin.Tests.Play;

/// <summary>Small templates with one fault each.</summary>
public sealed class CheckTests : IDisposable
{
    private readonly App m_app = new(
        new AppOptions
        {
            IsHeadless = true,
            HasNoDrawing = true,
            IsMuted = true,
            Width = 1080,
            Height = 1920,
        }
    );
    private readonly AssetPackWriter m_pack = new();

    public CheckTests()
    {
        App.AddComponentAssembly(typeof(Workbench).Assembly);
        // The switch is static and outlives this instance, so Dispose turns it off again to keep
        // it from other tests.
        SceneCheck.IsOn = true;
    }

    public void Dispose()
    {
        SceneCheck.IsOn = false;
        m_app.Dispose();
    }

    private static NodeData Node(string name, float width, float height, params SceneNote[] notes) =>
        new()
        {
            Name = name,
            Rect = new RectData { Size = new Vector2(width, height) },
            Notes = [.. notes],
        };

    private void Add(string path, NodeData root) => m_pack.Add(path, root);

    [Fact]
    public void Scenes_are_held_against_the_classes()
    {
        NodeData toast = Node("toast", 100, 100, new SceneNote("script", "ToastPlate", "a.xml:1"));
        // The component is there but no child is tied to its m_text, which gives the first
        // expected problem.
        toast.Add("ToastPlate");
        toast.Children.Add(
            Node("other", 10, 10, new SceneNote("name", "m_other", "a.xml:2"), new SceneNote("click", "OnNothing", "a.xml:2"))
        );
        Add("Menu/A", toast);
        Add("Menu/B", Node("unknown", 100, 100, new SceneNote("script", "Nobody", "b.xml:1")));
        m_app.Assets.Mount(AssetPack.Open("test", m_pack.ToArray()));
        Assert.Equal(
            [
                ("a.xml:1", "ToastPlate.m_text has no node (at toast)"),
                ("a.xml:2", "no class above has a field 'm_other'"),
                ("a.xml:2", "no class above has a method 'OnNothing'"),
                ("b.xml:1", "there is no class 'Nobody'"),
            ],
            SceneCheck.Run().problems
        );
    }

    [Fact]
    public void Pictures_are_measured()
    {
        NodeData view = Node("view", 1080, 1920),
            row = Node("row", 300, 100, new SceneNote("at", Value: "", "a.xml:1"));
        view.Add("Canvas");
        // With SizesChildren off the boxes keep their 200, so two of them need 400 in a row of
        // 300: 100 too wide.
        row.Add("RowLayout").With("SizesChildren", false);
        // The number goes into the position, which tells two otherwise equal keys apart in the
        // result.
        foreach (int line in (int[])[2, 3])
            row.Children.Add(Node("box", 200, 40, new SceneNote("at", "key", "a.xml:" + line)));
        view.Children.Add(row);
        Add("Views/A", view);
        m_app.Assets.Mount(AssetPack.Open("test", m_pack.ToArray()));
        Assert.Equal(
            [
                ("a.xml:1", "its content is 100 wider than its place"),
                ("a.xml:2", "a key of 200 x 40 is hard to hit"),
                ("a.xml:3", "a key of 200 x 40 is hard to hit"),
            ],
            new PictureCheck(m_app).Run()
        );
    }
}
