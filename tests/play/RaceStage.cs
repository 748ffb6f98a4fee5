using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

/// <summary>A race director with the real content, without menus, server or pictures.</summary>
internal sealed class RaceStage : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("tavrin-races-").FullName;

    public App App { get; }
    public RaceManager Manager { get; }
    public bool IsOver { get; private set; }

    public RaceStage()
    {
        App.AddComponentAssembly(typeof(RaceManager).Assembly);
        App = new App(
            new AppOptions
            {
                IsHeadless = true,
                HasNoDrawing = true,
                Width = 540,
                Height = 960,
                DataFolder = m_folder + "/data",
                TemporaryFolder = m_folder + "/temporary",
            }
        );
        ContentFolder.Mount(App);
        ContentFolder.MountBundles(App);
        App.Start();
        App.Clock.TargetFrameRate = 60;
        RaceAssetBundleAdapter.IsDirectResources = true;
        Manager = RaceDirector.Create();
        Manager.OnEndRace += _ => IsOver = true;
    }

    /// <summary>Up to the moment before the start.</summary>
    /// <param name="watched_lane">0: nobody is watched, so there is no slow motion.</param>
    public void Build(RaceResultRecord race, int watched_lane)
    {
        bool is_built = false;
        void Built() => is_built = true;
        Manager.OnFinishedBuildRaceData += Built;
        Manager.LoadCourseAndRace(race, 0, watched_lane);
        for (int i = 0; i < 600 && !is_built; i++)
            App.RunFrame();
        Manager.OnFinishedBuildRaceData -= Built;
        Assert.True(is_built, race.name + " wasn't built");
        Manager.ReadyRace();
        Manager.SetupOfFinal();
        IsOver = false;
    }

    public void Dispose()
    {
        RaceAssetBundleAdapter.IsDirectResources = false;
        App.Dispose();
        Directory.Delete(m_folder, true);
    }
}
