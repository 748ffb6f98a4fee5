using Tavrin.Engine;

[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Tavrin.Tests.Client;

/// <summary>A headless run without pictures, fresh for each test.</summary>
public abstract class ClientTest : IDisposable
{
    protected readonly App App;
    private readonly string m_folder = Path.Combine(Path.GetTempPath(), "tavrin-test-" + Guid.NewGuid().ToString("N"));

    protected ClientTest(bool draws = false)
    {
        App.AddComponentAssembly(GetType().Assembly);
        App = new App(
            new AppOptions
            {
                IsHeadless = true,
                HasNoDrawing = !draws,
                DataFolder = m_folder + "/data",
                TemporaryFolder = m_folder + "/temporary",
            }
        );
        FileIO.Initialize();
        HTTPQueue.Flow = new NetworkFlow();
    }

    protected void Frames(int count)
    {
        for (int i = 0; i < count; i++)
            App.RunFrame();
    }

    /// <summary>Runs frames until something is true; fails when it doesn't become so.</summary>
    protected void FramesUntil(Func<bool> condition, int most = 600)
    {
        for (int i = 0; i < most && !condition(); i++)
            App.RunFrame();
        Assert.True(condition());
    }

    /// <summary>Runs frames until a task is done: awaiting it would stop the frames that it waits for.</summary>
    protected T Finish<T>(Task<T> task)
    {
        var waited = System.Diagnostics.Stopwatch.StartNew();
        while (!task.IsCompleted && waited.Elapsed.TotalMinutes < 2)
            App.RunFrame();
        Assert.True(task.IsCompleted);
        return task.GetAwaiter().GetResult();
    }

    public virtual void Dispose()
    {
        App.Dispose();
        Directory.Delete(m_folder, recursive: true);
        GC.SuppressFinalize(this);
    }
}
