/*
 * Starts a headless App before each test and takes it down afterwards, with a newly named
 * temporary folder so that runs don't share data; Frames moves it on by whole frames.
 */
using Tavrin.Engine;

[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Tavrin.Tests.Engine;

/// <summary>A headless run without pictures, fresh for each test.</summary>
public abstract class EngineTest : IDisposable
{
    protected readonly App App;
    private readonly string m_folder = Path.Combine(Path.GetTempPath(), "tavrin-test-" + Guid.NewGuid().ToString("N"));

    protected EngineTest(bool draws = false, DrawingQuality quality = DrawingQuality.Auto, bool uploadsAside = false)
    {
        App.AddComponentAssembly(GetType().Assembly);
        App = new App(
            new AppOptions
            {
                IsHeadless = true,
                HasNoDrawing = !draws,
                Quality = quality,
                UploadsAside = uploadsAside,
                DataFolder = m_folder + "/data",
                TemporaryFolder = m_folder + "/temporary",
            }
        );
    }

    protected void Frames(int count)
    {
        for (int i = 0; i < count; i++)
            App.RunFrame();
    }

    public virtual void Dispose()
    {
        // The app goes first, so that it no longer uses the folder when that is deleted.
        App.Dispose();
        Directory.Delete(m_folder, recursive: true);
        GC.SuppressFinalize(this);
    }
}
