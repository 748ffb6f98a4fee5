using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The station that a cup is held from, and the race whose course it takes.</summary>
public sealed class CourseParam
{
    public SceneID SceneId { get; set; }
    public long StationId { get; set; }
    public long UgcId { get; set; }
    public CourseRecord? Course { get; set; }
}

/// <summary>The player's race of one round.</summary>
/// <param name="EntryNum">How many ran in it; 1 = there was no rival.</param>
public sealed record UserCupRaceResultInfo(UserCupRaceResult RaceResult, int Round, int EntryNum);

// What the screens hand each other.
public sealed partial class MenuUserCupManager
{
    public enum CupStatus
    {
        TournamentEntry = 0,
        RaceEntry = 100,
        RaceCalculateWait = 200,
        RaceCalculating = 250,
        RaceResultWait = 300,
        Finished = 900_000,
        Expired = 999_999,
    }

    /// <summary>The choices of one kind of rule; names and ids stand in the same order.</summary>
    public sealed class RegulationList(Func<RaceRegulationGroup, string>? get_name_func)
    {
        private readonly List<RaceRegulationGroup> m_detail_list = [];

        public void AddDetail(RaceRegulationGroup group) => m_detail_list.Add(group);

        public void AddRangeDetail(IEnumerable<RaceRegulationGroup> groups) => m_detail_list.AddRange(groups);

        public RaceRegulationGroup? GetDetail(int index) => m_detail_list.ElementAtOrDefault(index);

        public IEnumerable<int> GetGroupIdList() => m_detail_list.Select(static group => group.raceRegulationGroupId);

        public IEnumerable<string> GetNameList() => m_detail_list.Select(group => get_name_func?.Invoke(group) ?? group.name);
    }

    /// <summary>A cup in the making.</summary>
    public sealed class UserCupCreate
    {
        /// <summary>Place in the list of plans.</summary>
        public int PlanNo { get; set; }
        public SimpleItem? Cost { get; set; }

        /// <summary>One of the player's courses.</summary>
        public int CourseId { get; set; }

        /// <summary>Set instead, with <see cref="UgcId"/>, for the course of a station's race.</summary>
        public CourseRecord? Course { get; set; }
        public long UgcId { get; set; }
        public string CupName { get; set; } = "";
        public string CupComment { get; set; } = "";

        /// <summary>Only who knows the room key finds it.</summary>
        public bool NeedID { get; set; }
        public int RoomCode { get; set; }

        /// <summary>What was chosen when the player went back a step: the rules by id, the fee by its quantity.</summary>
        public (uint StartAt, int Body, int Motor, int Fee) Chosen { get; set; }
    }

    /// <summary>What the player does at the race hub: enter the cup, or see a race.</summary>
    public sealed class RaceSelectInformation
    {
        public UserCupRaceEntry? CupRaceEntry { get; set; }
        public RaceEntry? PlayRaceEntry { get; set; }

        /// <summary>None: to the cup's home.</summary>
        public Action? WayBack { get; init; }
    }

    /// <summary>The races of one round. Those of a past round are final; the running round's hold until the cup moves on.</summary>
    public sealed class MatchResultListCache
    {
        private int m_usercup_id = -1,
            m_recieved_round = -1,
            m_cached_round = -1;
        private List<UserCupMatchResult>? m_match_result_list;

        public void SetMatchResultList(UserCup cup, int round, List<UserCupMatchResult> list) =>
            (m_usercup_id, m_recieved_round, m_cached_round, m_match_result_list) = (cup.userCupId, cup.round, round, list);

        public List<UserCupMatchResult>? GetMatchResultList(UserCup? cup) =>
            cup?.userCupId == m_usercup_id && (cup.round == m_recieved_round || m_cached_round < m_recieved_round)
                ? m_match_result_list
                : null;
    }

    public sealed record CoursePlateInfo(UserCupCoursePlate Plate, CourseRecord Course);
}
