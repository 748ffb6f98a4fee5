namespace Tavrin.Server.Missions;

/// <summary>A goal: so much of a counter brings a reward.</summary>
public sealed record MissionRule(
    int CampaignId,
    int Id,
    string TextId,
    string Counter,
    int Target,
    string Scene,
    List<SimpleItem> Reward,
    bool HasFollower,
    bool CountsMissions
)
{
    public bool AsksForSameAs(MissionRule other) => (Counter, Target) == (other.Counter, other.Target);
}

/// <summary>Missions that belong together. What they count starts afresh with each of their periods.</summary>
public sealed record CampaignRule(int Id, int ListType, string Banner, bool ShowsPeriod, string Resets)
{
    public string TextId => $"TEXT_ID_MISSION_CAMPAIGN_{Id}";

    public bool IsForBeginners =>
        ListType
            is >= Definitions.Mission.MISSION_LIST_TYPE_BEGINNER_MISSION_1
                and <= Definitions.Mission.MISSION_LIST_TYPE_BEGINNER_MISSION_3;

    public bool IsForComeback => Resets == "comeback";

    public bool IsOfSeason => Resets == "season";

    public bool IsDaily => Resets.StartsWith("day", StringComparison.Ordinal);

    /// <summary>The window that is running; none for missions that never end.</summary>
    public Window? Window(Request request) =>
        Resets switch
        {
            "never" => null,
            "season" => request.Calendar.Window("season", request.Now),
            "comeback" => request.Service<Tally>().WeekBack,
            _ => request.Calendar.Window("day", request.Now),
        };

    /// <summary>Who came back has a week for it.</summary>
    public bool IsRunning(Request request) => Window(request) is not { } window || request.Now < window.End;

    public string Period(Request request) => Window(request)?.Period ?? Counters.Ever;

    /// <summary>The period for which something counts that came about earlier. A race of last night counts when it is seen,
    /// today; what the machine did in a long absence isn't the player's work of the day on which he comes back.</summary>
    public string PeriodAt(Request request, long time) =>
        IsOfSeason ? request.Calendar.Window("season", time).Period
        : request.Calendar.Day(request.Now) - request.Calendar.Day(time) > 1 ? Counters.Ever
        : IsForComeback && time < request.Player.CameBack ? Counters.Ever
        : Period(request);
}

/// <summary>Every mission, campaign and title of the economy.</summary>
public sealed class MissionRules
{
    private readonly Dictionary<int, CampaignRule> m_campaigns;
    private readonly ILookup<int, MissionRule> m_missions;
    private readonly Dictionary<int, MissionRule> m_before = [];

    /// <summary>Some missions of a day take turns: each day has one of these groups.</summary>
    private readonly int[][] m_in_turn;

    public MissionRules(Economy economy)
    {
        Campaigns =
        [
            .. economy
                .Rows("missions.campaigns")
                .Select(row => new CampaignRule(
                    row.Int("campaignId"),
                    row.Int("missionListType"),
                    row.Text("bannerImage"),
                    row.Int("isShowPeriod") != 0,
                    row.Text("resetsWith")
                )),
        ];
        Missions =
        [
            .. economy
                .Rows("missions.list")
                .Select(row => new MissionRule(
                    row.Int("campaignId"),
                    row.Int("missionId"),
                    row.Text("missionTextId"),
                    row.Text("counter"),
                    row.Int("clearCount"),
                    row.Text("challengeScene"),
                    row.Items("rewardList"),
                    row.Int("childMissionEnabled") != 0,
                    row.Int("isClearMissionCountUpTrigger") != 0
                )),
        ];
        Titles = economy.Rows("titles").ToLookup(row => row.Text("counter"), row => (row.Int("itemId"), row.Int("count")));
        Counting = Missions.ToLookup(mission => mission.Counter);
        m_in_turn =
        [
            .. economy
                .Value("missions.inTurn")
                .EnumerateArray()
                .Select(group => group.EnumerateArray().Select(mission => mission.GetInt32()).ToArray()),
        ];
        m_campaigns = Campaigns.ToDictionary(campaign => campaign.Id);
        m_missions = Missions.ToLookup(mission => mission.CampaignId);
        foreach ((MissionRule before, MissionRule mission) in Missions.Zip(Missions.Skip(1)))
        {
            if (before.HasFollower && before.CampaignId == mission.CampaignId)
                m_before[mission.Id] = before;
        }
    }

    public List<CampaignRule> Campaigns { get; }

    public List<MissionRule> Missions { get; }

    /// <summary>Missions by the counter that they watch.</summary>
    public ILookup<string, MissionRule> Counting { get; }

    /// <summary>Trophies and name plates that a counter earns.</summary>
    public ILookup<string, (int ItemId, int Count)> Titles { get; }

    public CampaignRule CampaignOf(MissionRule mission) => m_campaigns[mission.CampaignId];

    public IEnumerable<MissionRule> Of(CampaignRule campaign) => m_missions[campaign.Id];

    /// <summary>A mission that follows another one appears when the other's reward was taken.</summary>
    public bool IsOpen(Tally tally, MissionRule mission, string period) =>
        IsOf(tally.Day, mission) && (!m_before.TryGetValue(mission.Id, out MissionRule? before) || tally.IsReceived(before, period));

    public bool IsOf(long day, MissionRule mission) =>
        Array.FindIndex(m_in_turn, group => group.Contains(mission.Id)) is var turn && (turn < 0 || turn == day % m_in_turn.Length);
}
