using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>
/// Builds a small race for nobody while the first screen stands still. Graphics driver and program get ready for what they draw and run
/// for the first time; without this the first race would be built with long frames.
/// </summary>
public static class RaceRehearsal
{
    private const int FIRST_RACE = 9,
        SECTIONS = 3,
        FRAMES = 5,
        PICTURE_SIZE = 32;
    private static RaceManager? s_manager;
    private static Routine? s_routine;
    private static RenderTexture? s_picture;

    /// <summary>Begins with the screen that players only read.</summary>
    public static void Begin() => s_routine = App.Current.Routines.Start(Run());

    /// <summary>A real race needs the loader.</summary>
    public static void End()
    {
        s_routine?.Stop();
        s_routine = null;
        if (s_manager is null)
            return;
        EngineObject.Destroy(s_manager.GameObject);
        EngineObject.Destroy(s_picture);
        s_manager = null;
        s_picture = null;
        RaceAssetBundleAdapter.IsDirectResources = false;
        ResourceUtility.ReleaseAll();
    }

    private static IEnumerator Run()
    {
        while (SceneStock.GetActiveSceneObject()?.SceneID != SceneID.Attention || SceneStock.IsLoadingScene)
            yield return null;
        RaceAssetBundleAdapter.IsDirectResources = true;
        RaceResultRecord? race = ResourceUtility.GetPreRaceData(FIRST_RACE).DeepClone();
        if (race?.courseData is not { } course)
            yield break;
        course.sectionList.RemoveRange(SECTIONS, course.sectionList.Count - SECTIONS);
        race.raceRecordList.RemoveRange(1, race.raceRecordList.Count - 1);

        s_manager = RaceDirector.Create();
        s_picture = new RenderTexture(PICTURE_SIZE, PICTURE_SIZE);
        s_manager.GetComponentInChildren<Camera>()!.Target = s_picture;
        bool is_built = false;
        s_manager.OnFinishedBuildRaceData += () => is_built = true;
        s_manager.LoadCourseAndRace(race, 0, race.raceRecordList[0].startLane, is_disable_live: false);
        while (!is_built)
            yield return null;
        s_manager.ReadyRace();
        s_manager.ChangeTargetChaseCamera(race.raceRecordList[0].startLane);
        for (int i = 0; i < FRAMES; i++)
            yield return null;
        s_routine = null;
        End();
    }
}
