/*
 * Sends a tune-up machine on a test run and then back to the tune-up screen. The TestRaceInfo
 * carried as Road.PrevManager remembers where that screen was left.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A run that tries out a machine from the tune-up screen.</summary>
internal sealed class PracticeRace(MenuRaceSelectManager road) : RaceKind<MenuPitboxManager.TestRaceInfo>(road)
{
    public override Footer.TopModeButtonType RoadTab => Footer.TopModeButtonType.Machine;

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupTestRun();

    public override bool ReturnToStart(MenuRaceSelectManageScene hub)
    {
        // The screen gets a new manager that takes over only the scroll position. Without a Start
        // the position is 1 and the previous scene -1.
        MenuTuneUpSetting.ChangeScene(
            new MenuPitboxManager { ScrollPos = Start?.ScrollPos ?? 1 },
            flag_preview: false,
            Start?.PrevManager,
            flag_open_status: false,
            selected_style_condition_index: 0,
            Start?.PrevSceneId ?? -1
        );
        return true;
    }

    public override (RaceSceneManager.SceneArgs.Type Type, int Music) InRace => (RaceSceneManager.SceneArgs.Type.TEST_RUN, 0);
    public override RaceUtility.Result.ResultBgmType ResultMusic => RaceUtility.Result.ResultBgmType.ResultFinishCourse;

    public override List<RaceInfo>? RacesOf(int category) => Road.PracticeRaceInfoList;

    /// <summary>
    /// Practice has no deadline. The base value of 0 would mean that no seconds are left.
    /// </summary>
    public override long TimeToEnter => long.MaxValue;
}
