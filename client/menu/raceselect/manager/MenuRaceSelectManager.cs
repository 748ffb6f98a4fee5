using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// One road from a menu through a race and back: which kind of race, the chosen one, the machines entered and what the server has said.
/// It goes along from scene to scene, and all of the road's requests go through it, one at a time.
/// </summary>
public sealed partial class MenuRaceSelectManager
{
    public enum RaceType
    {
        Invalid = -1,
        Boot,
        SeasonCup,
        SeasonEvent,
        TestRun,
        FriendMatch,
        UserCup,
        TutorialBattle,
        World,
        CourseEditTestRun,
        TeamCourseTimeAttack,
        TeamBattleTestRun,
        TeamBattleAttack,
        SeasonCupHistory,
        Pvp,
        WorldContinuousLimited,
        UgcStationTestRun,
        UgcStationFreeBattle,
        UgcStationOwnerBattle,
        Num,
    }

    /// <summary>How a computed race is started.</summary>
    public enum StartType
    {
        Auto,
        Start,
        Replay,
        Other,
        Num,
    }

    public enum CourseType
    {
        HighSpeed,
        Technique,
        Solid,
        Num,
    }

    public enum RegulationType
    {
        Invalid = -1,
        Motor,
        Roller,
        Body,
        Chassis,
        Tire,
        Series,
        Massdamper,
        Customparts,
        Num,
    }

    public enum FriendMatchStatus
    {
        WaitStart,
        CloseEntry,
        Start,
        WaitEntry,
        Num,
    }

    /// <summary>The power battery is used up by a race; without it the machine runs on its own.</summary>
    public const int BatteryItemIdPower = 50200100;
    public const int RoomCodeDigit = 4;

    /// <summary>A machine that races, and with which battery.</summary>
    public sealed class EntryInfo(int machine_slot, int battery_item_id)
    {
        public int MachineSlot { get; set; } = machine_slot;
        public int BatteryItemId { get; set; } = battery_item_id;
    }

    private List<EntryInfo> EntryInfoList { get; } = [];

    /// <summary>Switched on for the next race; a look at the tune-up leaves it so.</summary>
    public bool UsesBattery { get; set; }

    public static MenuRaceSelectManager GetInstance() => new();

    // The road

    /// <summary>Sends the requests: the screen that has the road now.</summary>
    public SceneObject? SceneObject { get; set; }

    /// <summary>The manager of the feature that started the race: world, team, user cup.</summary>
    public object? PrevManager { get; set; }
    public MenuPvpManager? menuPvpManager;
    public RaceType SelectRaceType { get; set; } = RaceType.SeasonCup;

    /// <summary>All that depends on the kind of race.</summary>
    internal RaceKind Kind
    {
        get
        {
            if (m_kind.Type != SelectRaceType || m_kind.Kind is null)
                m_kind = (SelectRaceType, RaceKind.Of(this));
            return m_kind.Kind;
        }
    }
    private (RaceType Type, RaceKind? Kind) m_kind;
    public RaceInfo? SelectRaceInfo { get; set; }
    public MenuRaceSelectAutoPlay.AutoModeType SelectAutoModeType { get; set; }

    /// <summary>The road from the game's start to the home screen.</summary>
    public bool FlagBoot { get; set; }
    public bool FlagTutorialBattle { get; set; }

    /// <summary>An entry was made: the way back celebrates it.</summary>
    public bool EntryCutinFlag { get; set; }
    public bool PracticeNpcFlag { get; set; }

    // Races to choose from

    public List<RaceInfo>? OfficialRaceInfoList { get; set; }
    public List<RaceInfo>? UserCupRaceInfoList { get; set; }
    public List<RaceInfo>? PracticeRaceInfoList { get; set; }
    public List<RaceInfo>? FriendRaceInfoList { get; set; }
    public List<RaceInfoFavorite>? RaceInfoFavoriteList { get; set; }
    public string? SinglePlayInfo { get; set; }
    public List<RaceSinglePlayGroupInfo>? SinglePlayGroupInfoList { get; set; }
    public List<bool>? PracticeRaceRequestedFlagList { get; set; }
    public int SelectSinglePlayGroupInfoId { get; set; } = -1;
    public int SelectSingleDifficulty { get; set; } = Definitions.Race.RACE_SINGLE_DIFFICULTY_TYPE_EASY;
    public ApiTavrinResponseRaceDetailInfo? RaceDetailInfo { get; set; }
    public List<Machine>? PresetMachineList { get; set; }

    // Entries on their way

    public List<RaceEntry>? WaitingStartRaceEntryList { get; set; }
    public List<RaceEntry>? UnconfirmedRaceEntryList { get; set; }

    /// <summary>Races of any other kind, which the player left before their result.</summary>
    public List<RaceEntry> LeftRaceEntryList { get; set; } = [];
    public List<RaceResult>? UnconfirmedRaceResultList { get; set; }

    /// <summary>Shown races that the server has yet to close and pay.</summary>
    public List<RaceEntry>? ConfirmedRaceEntryList { get; set; }
    public RaceConfirmedResult? ConfirmedRaceResult { get; set; }
    public RaceEntry? CourseEditTestRunRaceEntry { get; set; }
    public RaceEntry? TeamCourseTimeAttackRaceEntry { get; set; }
    public int TeamCourseTimeAttackUseStamina { get; set; }
    public List<RaceResult>? HistoryList { get; set; }

    // The season cup

    public ApiTavrinResponseSeasonInfo? SeasonInfo { get; set; }
    public List<SeasonRace>? SeasonRaceList { get; set; }
    public string? HintsTipsUrl { get; set; }

    /// <summary>A machine is entered for all races to come.</summary>
    public bool IssetAutoEntry { get; set; }

    /// <summary>It stood on the table once; from then on the player chooses.</summary>
    public bool HasOfferedBestMachine { get; set; }

    /// <summary>When the machine that is entered in the season cup races next; 0 while none is.</summary>
    public long StartsAt { get; set; }
    public int StartLaneAutoEntory { get; set; }
    public ApiTavrinResponseSeasonNationalRankingList? SeasonNationalRankingList;
    public ApiTavrinResponseSeasonClassRankingList? SeasonClassRankingList;
    public ApiTavrinResponseSeasonNationalRankingRewardList? SeasonNationalRankingRewardList;
    public ApiTavrinResponseSeasonPartsTrendRankingList? SeasonPartsTrendRankingList;

    // The friend match

    /// <summary>The player's room is the first.</summary>
    public List<RaceFriendRoom>? FriendRoomList { get; set; }
    public int SelectFriendMatchRaceRoomCode { get; set; }

    /// <summary>Where a friend waits: its key stands ready as soon as the player's own room lets him go.</summary>
    public int? NextRoomCode { get; set; }
    public string? SelectFriendMatchRaceUniqueId { get; set; }
    public string? SelectFriendMatchOwnerName { get; set; }

    // Machines entered

    /// <summary>A slot is entered once; a second time only changes its battery.</summary>
    public void AddEntryInfo(int machine_slot, int battery_id)
    {
        if (GetEntryInfo(machine_slot) is { } known)
            known.BatteryItemId = battery_id;
        else
            EntryInfoList.Add(new EntryInfo(machine_slot, battery_id));
    }

    public EntryInfo? GetEntryInfo(int machine_slot) => EntryInfoList.Find(entry => entry.MachineSlot == machine_slot);

    public EntryInfo? GetEntryInfoByIndex(int index) => (uint)index < EntryInfoList.Count ? EntryInfoList[index] : null;

    public int GetEntryInfoCount() => EntryInfoList.Count;

    public void RemoveEntryInfo(int machine_slot) => RemoveEntryInfo(GetEntryInfo(machine_slot));

    public void RemoveEntryInfo(EntryInfo? entry_info)
    {
        if (entry_info is not null)
            EntryInfoList.Remove(entry_info);
    }

    public void ClearEntryInfo() => EntryInfoList.Clear();

    /// <summary>The road has ended, or starts over.</summary>
    internal void ClearRaceLists()
    {
        ConfirmedRaceEntryList = null;
        WaitingStartRaceEntryList = null;
        UnconfirmedRaceEntryList = null;
        UnconfirmedRaceResultList = null;
        ConfirmedRaceResult = null;
    }
}
