using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>The races behind a film. They are drawn into a picture of their own, so a film can lie on any screen.</summary>
internal sealed class FilmStage : IDisposable
{
    /// <summary>Seconds that machines settle on their lanes unseen, and how fast those pass.</summary>
    private const float Settling = 0.15f,
        Hurry = 5;

    private readonly RaceManager m_manager = RaceDirector.Create();
    private readonly CameraController m_cameras;
    private readonly Camera m_eye;
    private readonly bool m_was_direct = RaceAssetBundleAdapter.IsDirectResources;

    public RenderTexture Picture { get; } = new(App.Current.Window.Width, App.Current.Window.Height);
    public bool IsReady { get; private set; }

    public FilmStage()
    {
        RaceAssetBundleAdapter.IsDirectResources = true; // also before anything has been downloaded
        m_cameras = m_manager.GetComponent<CameraController>()!;
        m_eye = m_manager.GetMainCamera()!;
        m_eye.Target = Picture;
        m_manager.OnFinishedBuildRaceData += Ready;
    }

    /// <summary>Takes a few frames; the picture stands still meanwhile.</summary>
    public void Build(RaceResultRecord race)
    {
        IsReady = m_eye.Enabled = false;
        m_manager.LoadCourseAndRace(race, 0, race.raceRecordList[0].startLane, is_disable_live: true);
    }

    private void Ready()
    {
        m_manager.RestoreForReplay();
        m_manager.ReadyRace();
        m_manager.SetupOfFinal();
        m_manager.GetCourse().SuspendStartSection();
        IsReady = true;
    }

    /// <summary>Puts all machines where the shot begins, and goes on when it can be seen.</summary>
    public IEnumerator Begin(FilmShot shot, float seconds)
    {
        foreach (RailController rail in m_manager.Rails)
            rail.StartAt(shot.piece, shot.into - Settling - shot.GapOf(rail.StartLaneNo));
        m_eye.Enabled = false;
        RaceUtility.SetRaceTimeScale(Hurry);
        for (float settled = 0; settled < Settling; settled += App.Current.Clock.Delta)
            yield return null;
        m_cameras.Play(shot.ToShot(m_manager.GetRailController(shot.lane)!.Path, seconds), shot.lane, shot.pace);
        m_eye.Enabled = true;
    }

    public void Dispose()
    {
        m_cameras.ForceStopEventCamera();
        m_eye.Target = null;
        EngineObject.Destroy(m_manager.GameObject);
        EngineObject.Destroy(Picture);
        RaceAssetBundleAdapter.IsDirectResources = m_was_direct;
        ResourceUtility.ReleaseAll();
    }
}
