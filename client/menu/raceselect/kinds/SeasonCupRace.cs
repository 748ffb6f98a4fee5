/*
 * Handles the season cup and the roads beside it: missed races, a past race watched again and
 * season events. SeasonCupRace carries most of it and keeps its state on the road, in SeasonInfo,
 * UnconfirmedRaceEntryList and RaceDetailInfo, so a new instance on the same road finds what an
 * earlier one loaded. Prepare has to finish before Next, which relies on the season and the
 * unconfirmed entries. MissedRaces borrows that Prepare, and SeasonHistoryRace turns the road back
 * into a cup road when it returns.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>The season cup: an entered machine runs all races to come by itself.</summary>
internal class SeasonCupRace(MenuRaceSelectManager road) : RaceKind(road)
{
    /// <summary>
    /// No tab is marked while EntryCutinFlag is set; otherwise the road belongs to the Grand Prix
    /// tab.
    /// </summary>
    public override Footer.TopModeButtonType RoadTab =>
        Road.EntryCutinFlag ? Footer.TopModeButtonType.Invalid : Footer.TopModeButtonType.GrandPrix;
    public override bool HasBackGround => false;

    /// <summary>The season first: if the next one begins between the two questions, its races that have run are still seen, and count.</summary>
    public override void Prepare(MenuRaceSelectManageScene hub, Action on_ready) =>
        hub.requestSeasonInfo(() =>
        {
            // Only null means not asked yet. An empty list is an answer too and isn't requested
            // again.
            if (Road.UnconfirmedRaceEntryList is not null)
                on_ready();
            else
                Road.RequestRaceUnconfirmed(_ => on_ready());
        });

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupSeasonCupRace();

    public override bool ReturnToStart(MenuRaceSelectManageScene hub) => GoBack();

    public override RaceUtility.Result.ResultBgmType ResultMusic => RaceUtility.Result.ResultBgmType.ResultGpNo1;

    public override void AfterPayment(MenuRaceSelectManageScene hub, bool had_won_before)
    {
        // Nothing waits for this request, so the result screen may open before the new season info
        // is there.
        Road.RequestSeasonInfo(null);
        // After an earlier win the result opens at once. Otherwise the user info is marked dirty
        // and synchronized first, and the result opens from that callback.
        if (had_won_before)
            hub.openSceneResultRace();
        else
            MenuUtility.WaitSynchronizeUserInfo(Road.SceneObject, flag_set_dirty: true, hub.openSceneResultRace);
    }

    public override bool LeadsToPage => true;

    public override void ShowResult(MenuRaceSelectManageScene hub, RaceConfirmedResult result) => hub.OpenSeasonResult(result);

    public override Footer.TopModeButtonType Tab => Footer.TopModeButtonType.GrandPrix;

    /// <summary>
    /// Empty until the season info is known.
    /// </summary>
    public override string Period =>
        Road.SeasonInfo is { } season ? MenuRaceSelectSeasonCupTop.PeriodOf(season.seasonDisplayNumber, season.firstAt, season.lastAt) : "";

    /// <summary>A machine that is entered later runs from the next race on.</summary>
    public override string TimeLeft(RaceInfo race) =>
        race.entryDeadlineTimestamp <= TimeUtility.GetNowUnixTime()
            ? ""
            : $"{TextTable.GetText("TEXT_ID_NEXT_ENTRY_TIME")} {MenuUtility.GetTextDate(race.entryDeadlineTime)}";

    public override bool KeepsBestMachines => true;
    /// <summary>
    /// Builds are kept by course here; 0 stands for no selected race or a race without a course, as
    /// in the base.
    /// </summary>
    public override int BestMachineCourse => Road.SelectRaceInfo?.course?.courseId ?? 0;

    public override string EntryText => Road.IssetAutoEntry ? "TEXT_ID_UI_CUP_CHANGE_MACHINE" : base.EntryText;

    /// <summary>The machine on the table.</summary>
    public override EntryInfo? Entered => Road.GetEntryInfo(MenuUtility.SelectMachineSlotIndex);

    public override void Enter(MenuRaceSelectMachine screen, EntryInfo entry, Machine machine) =>
        screen.executeAutoEntry(Road, entry, machine);

    public override bool GoBack()
    {
        MenuRaceSelectSeasonCupTop.ChangeScene(Road, flag_course_info: false, flag_history: false);
        return true;
    }

    public override List<int>? RuleCategories => Road.SeasonInfo?.regulationCategoryList;
    /// <summary>
    /// Both rule lists are read from the road's race details, so they are null while the road holds
    /// none.
    /// </summary>
    public override List<RaceRegulationDetail>? PartsRules => Road.RaceDetailInfo?.partsRegulationList;
    public override List<RaceRegulationEffect>? EffectRules => Road.RaceDetailInfo?.effectRegulationList;

    /// <summary>
    /// Asks anew even when the road already holds details, and calls on_known without looking at
    /// the answer, so a caller must still expect null rules.
    /// </summary>
    public override void FetchRules(RaceInfo race, Action on_known) => Road.RequestRaceDetailInfo(race.raceUniqueId, (_, _) => on_known());

    public override void ShowRules(RaceInfo race)
    {
        // Details already on the road open the dialog at once. Otherwise it opens from the
        // callback, with a null detail if that is what the callback brings.
        if (Road.RaceDetailInfo is { } known)
            Show(known);
        else
            Road.RequestRaceDetailInfo(race.raceUniqueId, (detail, _) => Show(detail));

        // Shared by both paths. Road.SeasonInfo is read when the dialog opens, not when the
        // request is sent.
        void Show(Protocol.Commands.ApiTavrinResponseRaceDetailInfo? detail) =>
            InstatiateRaceInfoDialog(RaceType.SeasonCup, race, detail, Road.SeasonInfo);
    }

    public override List<RaceInfo>? RacesOf(int category) => Road.OfficialRaceInfoList;

    /// <summary>
    /// Deadline minus now: a deadline at 1000 gives 60 at 940 and -20 at 1020. Without a selected
    /// race it is 0.
    /// </summary>
    public override long TimeToEnter => TimeToDeadline;
}

/// <summary>Races of the season cup that ran while the player was away, met on the way from the title to the home.</summary>
internal sealed class MissedRaces(MenuRaceSelectManager road) : RaceKind(road)
{
    /// <summary>
    /// The cup's object is made only for its Prepare. It works on the same road, so the loaded
    /// season and entries are there for Next.
    /// </summary>
    public override void Prepare(MenuRaceSelectManageScene hub, Action on_ready) => new SeasonCupRace(Road).Prepare(hub, on_ready);

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupBoot();
}

/// <summary>A race of the season's past was watched again.</summary>
internal sealed class SeasonHistoryRace(MenuRaceSelectManager road) : RaceKind(road)
{
    public override Footer.TopModeButtonType RoadTab => Footer.TopModeButtonType.GrandPrix;

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupSeasonCupHistory();

    public override RaceUtility.Result.ResultBgmType ResultMusic => RaceUtility.Result.ResultBgmType.ResultGpNo1;

    public override bool ReturnToStart(MenuRaceSelectManageScene hub)
    {
        // The type has to change before the scene does: RaceKind.Of chooses by it, and a road left
        // on the history type would be given this class again instead of the cup's rules and
        // entries.
        Road.SelectRaceType = RaceType.SeasonCup;
        MenuRaceSelectSeasonCupTop.ChangeScene(Road, flag_course_info: false, flag_history: true);
        return true;
    }
}

/// <summary>
/// An event shares the cup's tab and its result page but not its entry: Enter does nothing here,
/// Cost is the default and RacesOf gives null, all from the base.
/// </summary>
internal sealed class SeasonEventRace(MenuRaceSelectManager road) : RaceKind(road)
{
    public override Footer.TopModeButtonType RoadTab => Footer.TopModeButtonType.GrandPrix;

    /// <summary>
    /// No further screen is set up for an event; the hub goes back, as it does for NoRace.
    /// </summary>
    public override void Next(MenuRaceSelectManageScene hub) => hub.changeSceneBack(true);

    public override bool LeadsToPage => true;

    public override void ShowResult(MenuRaceSelectManageScene hub, RaceConfirmedResult result) => hub.OpenSeasonResult(result);

    public override Footer.TopModeButtonType Tab => Footer.TopModeButtonType.GrandPrix;

    public override void PlayMusic() => SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Mode_Race_Event);
}
