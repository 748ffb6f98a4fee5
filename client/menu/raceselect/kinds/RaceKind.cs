using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>
/// What differs from one kind of race to the next: its tab and music, its rules, what an entry costs, the next step of its road and the way
/// back. A new kind is a class here and a line in <see cref="Of"/>; what it doesn't say is as most kinds have it.
/// </summary>
internal abstract class RaceKind(MenuRaceSelectManager road)
{
    protected MenuRaceSelectManager Road { get; } = road;

    public static RaceKind Of(MenuRaceSelectManager road) =>
        road.SelectRaceType switch
        {
            RaceType.Boot => new MissedRaces(road),
            RaceType.SeasonCup => new SeasonCupRace(road),
            RaceType.SeasonEvent => new SeasonEventRace(road),
            RaceType.SeasonCupHistory => new SeasonHistoryRace(road),
            RaceType.TestRun => new PracticeRace(road),
            RaceType.FriendMatch => new FriendRace(road),
            RaceType.UserCup => new UserCupRace(road),
            RaceType.TutorialBattle => new LessonRace(road),
            RaceType.World => new WorldRace(road),
            RaceType.WorldContinuousLimited => new WorldSeriesRace(road),
            RaceType.CourseEditTestRun => new EditorTestRace(road),
            RaceType.TeamCourseTimeAttack => new TeamCourseRace(road),
            RaceType.TeamBattleTestRun => new TeamBattleRace(road, is_attack: false),
            RaceType.TeamBattleAttack => new TeamBattleRace(road, is_attack: true),
            RaceType.Pvp => new PvpRace(road),
            RaceType.UgcStationTestRun => new StationTestRace(road),
            RaceType.UgcStationFreeBattle => new StationBattleRace(road, is_free_battle: true),
            RaceType.UgcStationOwnerBattle => new StationBattleRace(road, is_free_battle: false),
            _ => new NoRace(road),
        };

    // The road: before and after the race

    public virtual Footer.TopModeButtonType RoadTab => Footer.TopModeButtonType.Invalid;
    public virtual bool StopsChat => true;

    /// <summary>Roads that go straight into a race, or come from one into the next, need none.</summary>
    public virtual bool HasBackGround => true;

    /// <summary>Some features know their race only by what the player has chosen there.</summary>
    public virtual void CompleteRace() { }

    /// <summary>What the road needs to know before its next step.</summary>
    public virtual void Prepare(MenuRaceSelectManageScene hub, Action on_ready) => on_ready();

    public abstract void Next(MenuRaceSelectManageScene hub);

    /// <summary>To the screen where the road began; false for roads that begin nowhere.</summary>
    public virtual bool ReturnToStart(MenuRaceSelectManageScene hub) => false;

    /// <summary>What the race scene calls it, and which of its pieces of music it plays.</summary>
    public virtual (RaceSceneManager.SceneArgs.Type Type, int Music) InRace => (RaceSceneManager.SceneArgs.Type.NORMAL, 0);
    public virtual RaceUtility.Result.ResultBgmType ResultMusic => RaceUtility.Result.ResultBgmType.ResultTop;

    /// <summary>The server has closed the race and paid for it.</summary>
    public virtual void AfterPayment(MenuRaceSelectManageScene hub, bool had_won_before) => hub.openSceneResultRace();

    /// <summary>A page follows the race, not a window in front of its end.</summary>
    public virtual bool LeadsToPage => false;

    /// <summary>The screens that tell what was paid.</summary>
    public virtual void ShowResult(MenuRaceSelectManageScene hub, RaceConfirmedResult result) { }

    // The choice of a machine

    public virtual Footer.TopModeButtonType Tab => Footer.TopModeButtonType.Race;

    public virtual void PlayMusic() => SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Mode_Race_Normal);

    public virtual string TitleOf(RaceInfo race) => race.name;

    public virtual string Period => "";
    public virtual string Description => "";

    public virtual string TimeLeft(RaceInfo race) => "";

    public virtual CourseRecord? Course => null;

    /// <summary>The own score that the race asks for; 0 = any.</summary>
    public virtual int TargetScore => 0;
    public virtual bool HasAdvice => false;

    /// <summary>Best builds are kept by course or by the race of a station.</summary>
    public virtual bool KeepsBestMachines => false;
    public virtual int BestMachineCourse => 0;
    public virtual long BestMachineStationRace => 0;

    /// <summary>The key below the machines.</summary>
    public virtual string EntryText => "TEXT_ID_UI_ENTER_RACE";

    public virtual EntryCost Cost => default;
    public virtual bool CanChooseBattery => false;

    /// <summary>The first machine that was entered.</summary>
    public virtual EntryInfo? Entered => Road.GetEntryInfoByIndex(0);

    public virtual void Enter(MenuRaceSelectMachine screen, EntryInfo entry, Machine machine) { }

    /// <summary>Back from the choice; false when the way leads on instead.</summary>
    public virtual bool GoBack() => true;

    // Rules

    /// <summary>Kinds of rules that the race has: 1 for parts, 2 for effects.</summary>
    public virtual List<int>? RuleCategories => null;
    public virtual List<RaceRegulationDetail>? PartsRules => null;
    public virtual List<RaceRegulationEffect>? EffectRules => null;

    /// <summary>The tune-up screen marks parts that the race forbids: it needs the rules first.</summary>
    public virtual void FetchRules(RaceInfo race, Action on_known) => on_known();

    public virtual void ShowRules(RaceInfo race) { }

    // Entries

    /// <summary>The races that this kind chooses from.</summary>
    public virtual List<RaceInfo>? RacesOf(int category) => null;

    /// <summary>Seconds until the entry closes.</summary>
    public virtual long TimeToEnter => 0;
    protected long TimeToDeadline => Road.SelectRaceInfo is { } race ? race.entryDeadlineTimestamp - TimeUtility.GetNowUnixTime() : 0;
}

/// <summary>A kind that a feature begins; the road carries that feature's manager.</summary>
internal abstract class RaceKind<T>(MenuRaceSelectManager road) : RaceKind(road)
    where T : class
{
    protected T? Start => Road.PrevManager as T;
}

/// <summary>What an entry takes, before its buffs.</summary>
internal readonly record struct EntryCost(int Item, int Amount, List<Buff.BuffInfo>? Buffs = null);

/// <summary>A road to nowhere leads home.</summary>
internal sealed class NoRace(MenuRaceSelectManager road) : RaceKind(road)
{
    public override void Next(MenuRaceSelectManageScene hub) => hub.changeSceneBack(true);
}
