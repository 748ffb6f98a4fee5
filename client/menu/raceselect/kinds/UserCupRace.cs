/*
 * Lets a cup that a player holds run through the race selection. Nearly all it shows comes from
 * Start.UserCupEnterHome, and each of those members falls back to an empty text, null or the
 * base's text when that cup is missing. RaceOf turns a cup into the RaceInfo whose deadline
 * TimeLeft later reads. Next and Enter pass Start on to the hub and the machine screen.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Menu;

/// <summary>A cup that a player holds.</summary>
internal sealed class UserCupRace(MenuRaceSelectManager road) : RaceKind<MenuUserCupManager>(road)
{
    public override Footer.TopModeButtonType RoadTab =>
        Road.EntryCutinFlag ? Footer.TopModeButtonType.Invalid : Footer.TopModeButtonType.Race;

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupUserCup(Start);

    /// <summary>
    /// Shares GoBack, so a way back stored in RaceSelectInfo is honoured after a race as well.
    /// </summary>
    public override bool ReturnToStart(MenuRaceSelectManageScene hub) => GoBack();

    public override void PlayMusic() => SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Mode_Race_Event);

    public override string Period =>
        Start?.UserCupEnterHome is { } cup
            ? MenuUserCupManager.GetPeriodDateTimeText(cup.startAt, cup.endAt, MenuUserCupManager.DateTimeTextType.Long)
            : "";

    public override string TimeLeft(RaceInfo race) =>
        race.entryDeadlineTimestamp > 0 && Start?.UserCupEnterHome is { } cup
            ? MenuUserCupManager.GetTimeLimitText(
                race.entryDeadlineTimestamp,
                flag_zero: true,
                UserCupExtentions.GetScheduleType(cup.status, cup.isEntryTournament)
            )
            : "";

    public override string EntryText =>
        Start?.UserCupEnterHome is { isEntryTournament: true } ? "TEXT_ID_UI_CUP_CHANGE_MACHINE" : base.EntryText;

    /// <summary>The machine on the table.</summary>
    public override EntryInfo? Entered => Road.GetEntryInfo(MenuUtility.SelectMachineSlotIndex);

    public override void Enter(MenuRaceSelectMachine screen, EntryInfo entry, Machine machine) =>
        screen.executeUserCupEntry(Road, Start, entry);

    public override bool GoBack()
    {
        // A callback set by whoever opened the selection wins over the cup's entry screen.
        if (Start?.RaceSelectInfo?.WayBack is { } way_back)
            way_back();
        else
            MenuUserCupEntryTop.ChangeScene(Start);
        return true;
    }

    public override void ShowRules(RaceInfo race)
    {
        if (Start?.UserCupEnterHome is { } cup)
            MenuUserCupManager.OpenUserCupRaceInfoDialog(cup);
    }

    public override List<int>? RuleCategories =>
        PartsRules?.Exists(static rule => rule.raceRegulationGroupId > 0) == true ? [RaceRegulation.CATEGORY_PARTS] : null;

    public override List<RaceRegulationDetail>? PartsRules =>
        Start?.UserCupEnterHome is { } cup
            ? [.. new[] { cup.regulationDetailBody, cup.regulationDetailMotor }.OfType<RaceRegulationDetail>()]
            : null;

    public override List<RaceInfo>? RacesOf(int category) =>
        category switch
        {
            RaceCategory.USER_CUP => Road.UserCupRaceInfoList,
            RaceCategory.OFFICIAL => Road.OfficialRaceInfoList,
            _ => null,
        };

    public override long TimeToEnter => TimeToDeadline;

    /// <summary>The cup's next round, as the screens show it.</summary>
    public static RaceInfo RaceOf(UserCup cup) =>
        new()
        {
            raceUniqueId = $"cup:{cup.userCupId}",
            name = cup.name,
            laps = cup.laps,
            course = cup.course,
            entryDeadlineTimestamp = UserCupExtentions.GetNextUserCupSchedule(cup)?.entryLimitAt ?? 0,
        };
}
