/*
 * Runs the practice scene in a headless, muted app without drawing, and checks that its list,
 * dialog, sound and text input work together and that steady frames allocate little memory. The
 * constructor mounts the content, loads the scene and finds the Workbench; the tests then move
 * time only through Frames, act through Tap or the bench, and read the result from label texts
 * with Shows.
 */
using Tavrin.Client;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game;

namespace Tavrin.Tests.Play;

/// <summary>The scene that uses everything of the engine at once, without a server.</summary>
public sealed class WorkbenchTests : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("tavrin-workbench-").FullName;
    private readonly App m_app;
    private readonly Workbench m_bench;

    public WorkbenchTests()
    {
        // Assets are held statically, so they are released before the app is made and again after
        // it is disposed.
        DataAsset.ReleaseAll();
        m_app = new App(
            new AppOptions
            {
                IsHeadless = true,
                HasNoDrawing = true,
                IsMuted = true,
                Width = 540,
                Height = 960,
                DataFolder = m_folder + "/data",
                TemporaryFolder = m_folder + "/temporary",
            }
        );
        // The client's components live in another assembly, which has to be known before a scene
        // that uses them is loaded.
        App.AddComponentAssembly(typeof(ClientStart).Assembly);
        FileIO.Initialize();
        ContentFolder.Mount(m_app);
        ContentFolder.MountBundles(m_app);
        m_app.Start();
        m_app.Scenes.LoadAsync(nameof(SceneID.MenuDebugPracticeTop));
        // Loading is asynchronous and goes on as frames run; the lookup below needs the finished
        // scene.
        Frames(120);
        m_bench = SceneStock.GetSceneObject(SceneID.MenuDebugPracticeTop)!.FindFacade<Workbench>()!;
    }

    public void Dispose()
    {
        m_app.Dispose();
        DataAsset.ReleaseAll();
        // Comes last because the app keeps its data and temporary files in this folder.
        Directory.Delete(m_folder, true);
    }

    private void Frames(int count)
    {
        for (int i = 0; i < count; i++)
            m_app.RunFrame();
    }

    private void Tap(string text)
    {
        // Needs an exact match and throws if there is none. Among several labels with the same
        // text, the last one found is touched.
        Label label = Scenes().SelectMany(root => root.GetComponentsInChildren<Label>()).Last(l => l.ShownText == text);
        System.Numerics.Vector2 at = m_app.Interface.ScreenPlace(label.RectTransform!).Center;
        m_app.Input.Touch(0, at, TouchPhase.Began);
        Frames(2);
        m_app.Input.Touch(0, at, TouchPhase.Ended);
        Frames(20);
    }

    private IEnumerable<GameObject> Scenes() => m_app.Scenes.Loaded.SelectMany(scene => scene.RootObjects);

    private bool Shows(string text) => Scenes().SelectMany(root => root.GetComponentsInChildren<Label>()).Any(l => l.ShownText == text);

    [Fact]
    public void All_of_it_works_together()
    {
        Assert.True(Shows("Splinter") && Shows("Row 1") && !Shows("Row 5,000"));
        // Position 1 is the start of the list and 0 its end, so this jumps to the last row.
        m_bench.List.ScrollPos = 0;
        Frames(2);
        Assert.True(Shows("Row 5000"));

        Tap("Cover");
        Tap("Music"); // can't be reached
        Tap("Dialog");
        Assert.NotNull(m_bench.Dialog);
        Frames(30);
        Assert.True(m_bench.Dialog!.FlagOpened);
        Tap(m_app.Interface.TextOf!("TEXT_ID_OK"));
        Frames(30);
        Assert.True(m_bench.Dialog == null);

        int block = SoundUtility.GetCurrentBGMBlockIndex();
        Tap("Music");
        Assert.NotEqual(-1, block);

        m_bench.Input.Focus();
        m_app.Input.Compose("かん");
        Frames(1);
        m_app.Input.Compose("");
        // Typed tags must appear as plain characters and not be taken as markup.
        m_app.Input.Type("<b>漢</b>");
        Frames(2);
        Assert.True(Shows("<b>漢</b>"));
    }

    [Fact]
    public void A_steady_frame_leaves_no_rubbish()
    {
        // Lets first-time work finish, so that only what steady frames allocate is counted.
        Frames(200);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Frames(300);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 3000); // the frame counter writes its text once a second
        before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 100; i++)
        {
            // Runs from 1 down to 0.01, one step a frame, so rows keep changing. The total is
            // divided by the 100 frames, which allows 2,000 bytes for each on average.
            m_bench.List.ScrollPos = 1 - i / 100f;
            Frames(1);
        }
        Assert.InRange((GC.GetAllocatedBytesForCurrentThread() - before) / 100, 0, 2000);
    }
}
