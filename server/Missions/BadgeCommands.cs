using Tavrin.Server.Races;

namespace Tavrin.Server.Missions;

/// <summary>A group that marks buttons when it has something new for the player. Worked out at every question, never stored.</summary>
public interface IBadges
{
    IEnumerable<Badge> Badges(Request request);
}

/// <summary>The marks on buttons, asked from every group, and the banners of the home screen.</summary>
public sealed class BadgeCommands : CommandGroup, IBadges
{
    /// <param name="OpensWith">The map that has to be cleared before the place is open, or the first one's stage.</param>
    /// <param name="Tab">Where it stands in the list of events, if it changes by the week.</param>
    /// <param name="When">The stretch of time in which it is on; without one all week.</param>
    /// <param name="Where">The number behind its link, where that isn't the same for everybody; 0 for none.</param>
    private sealed record Place(
        string Picture,
        string Link,
        int OpensWith,
        int? Tab = null,
        Func<Request, Window>? When = null,
        Func<Request, int>? Where = null
    )
    {
        public string LinkFor(Request request) => Where?.Invoke(request) is > 0 and var number ? $"{Link}_{number}" : Link;

        public Window In(Request request) => When?.Invoke(request) ?? request.Calendar.Window("week", request.Now);
    }

    private static readonly Place[] s_banners =
    [
        new("Home_World", "world", 0),
        new("Home_Lottery", $"lottery_{StarDraw}", 0, Definitions.Banner.TAB_TYPE_ITEM),
        new("Home_SeasonCup", "season_cup", 1003, Definitions.Banner.TAB_TYPE_EVENT),
        new("Home_Fair", Fair, 1004, Definitions.Banner.TAB_TYPE_EVENT, static request =>
            FairRanking.Raced(request.Calendar.Window("week", request.Now))
        ),
        new("Home_LongRun", "world_limited", 1020, Definitions.Banner.TAB_TYPE_EVENT, static request =>
            request.Calendar.Window("weekend", request.Now)
        ),
        new(
            "Home_Tournament",
            StationMap,
            1020,
            Definitions.Banner.TAB_TYPE_EVENT,
            Stations.TournamentCommands.ToDo,
            Stations.TournamentCommands.PlaceOf
        ),
        new("Home_Rally", StationMap, 1020, Definitions.Banner.TAB_TYPE_EVENT, static request =>
            request.Service<Stations.StampRally>().Period
        ),
        new("Home_Team", "team", 1020, Definitions.Banner.TAB_TYPE_EVENT),
    ];

    private const string Fair = "world_event",
        StationMap = "ugc_map",
        FairNotice = "Notice_Fair";
    private const int StarDraw = 1001,
        AnnouncesAfter = 1010;

    private bool m_has_pictures;

    public override void Start() =>
        m_has_pictures = File.Exists(Path.Combine(Server.Options.Content, "bundles", BundleLabel.Of("Menu/Creative/Banner_Home")));

    [Command("badge/badgeList", Reads = true)]
    public ApiTavrinResponseBadgeBadgeList List(Request request, ApiTavrinRequestBadgeBadgeList body) =>
        new()
        {
            badgeList =
            [
                .. Server
                    .Groups.OfType<IBadges>()
                    .SelectMany(group => group.Badges(request))
                    .Where(badge => body.ruleIds.Count == 0 || body.ruleIds.Contains(badge.ruleId)),
            ],
        };

    /// <summary>What the home screen recommends: a picture and the place that it leads to. Without pictures there is nothing to
    /// show.</summary>
    [Command("banner/bannerList", Reads = true)]
    public ApiTavrinResponseBannerBannerList Banners(Request request) =>
        new()
        {
            bannerList =
            [
                .. OpenBanners(request)
                    .Select(
                        (banner, i) =>
                            new Banner
                            {
                                bannerId = i + 1,
                                bannerType = Definitions.Banner.TYPE_HOME,
                                orderId = i + 1,
                                image = banner.Picture,
                                changeScene = banner.LinkFor(request),
                            }
                    ),
                .. Events(request, Definitions.Banner.TYPE_NOTICE_LIST, static banner => banner.Tab is not null),
                .. Events(request, Definitions.Banner.TYPE_UGC, static banner => banner.Link == StationMap),
                .. Announcement(request),
                .. Notice(request),
            ],
        };

    /// <summary>What is on now, for the list of events and above the lists of stations. Its entries are new again when their week or month
    /// is.</summary>
    private IEnumerable<Banner> Events(Request request, int type, Func<Place, bool> belongs)
    {
        return OpenBanners(request)
            .Where(belongs)
            .Select(
                (banner, i) =>
                {
                    Window window = banner.In(request);
                    return new Banner
                    {
                        bannerId = (int)window.Number * s_banners.Length + Array.IndexOf(s_banners, banner),
                        bannerType = type,
                        tabType = banner.Tab!.Value,
                        orderId = i + 1,
                        image = banner.Picture,
                        changeScene = banner.LinkFor(request),
                        openedTime = (uint)window.Start,
                        closedTime = (uint)window.End,
                    };
                }
            );
    }

    private IEnumerable<Place> OpenBanners(Request request) =>
        s_banners.Where(banner =>
            m_has_pictures
            && request.Service<WorldProgress>().HighestClearedMap >= banner.OpensWith
            && banner.In(request) is var window
            && window.Start <= request.Now
            && request.Now < window.End
        );

    /// <summary>The star draw features other parts every week. Who knows the draws already is told.</summary>
    private static IEnumerable<Banner> Announcement(Request request)
    {
        if (request.Service<WorldProgress>().HighestClearedMap < AnnouncesAfter)
            yield break;
        Window week = request.Calendar.Window("week", request.Now);
        yield return new Banner
        {
            bannerId = StarDraw,
            bannerType = Definitions.Banner.TYPE_NOTICE_LOTTERY,
            lotteryCampaignId = StarDraw,
            openedTime = (uint)week.Start,
            closedTime = (uint)week.End,
        };
    }

    /// <summary>A new week brings a new fair. Who has raced there needs no notice.</summary>
    private IEnumerable<Banner> Notice(Request request)
    {
        WorldProgress world = request.Service<WorldProgress>();
        if (
            OpenBanners(request).FirstOrDefault(banner => banner.Link == Fair) is not { } fair
            || world.Open.Any(map => map.IsFair && world.Map(map).LastStage > 0)
        )
            yield break;
        Window week = request.Calendar.Window("week", request.Now);
        yield return new Banner
        {
            bannerId = (int)week.Number,
            bannerType = Definitions.Banner.TYPE_NOTICE,
            image = FairNotice,
            changeScene = fair.Link,
            openedTime = (uint)week.Start,
            closedTime = (uint)FairRanking.Raced(week).End,
        };
    }

    public IEnumerable<Badge> Badges(Request request)
    {
        int presents = request.Presents.Waiting.Count();
        if (presents > 0)
            yield return Mark(Definitions.Button.HOME_MENU_PRESENT, Definitions.Badge.RULE_PRESENT_NOT_RECEIVED_COUNT, presents);
        Tally tally = request.Service<Tally>();
        int achieved = Server.Missions.Missions.Count(tally.IsDue);
        if (achieved > 0)
            yield return Mark(Definitions.Button.HOME_MISSION, Definitions.Badge.RULE_MISSION_COMPLETE_COUNT, achieved);
    }

    /// <summary>A number on a button; without one a plain dot.</summary>
    public static Badge Mark(int buttonId, int ruleId, params List<long> values) =>
        new()
        {
            buttonId = buttonId,
            badgeType = Definitions.Badge.TYPE_BADGE,
            ruleId = ruleId,
            option = values,
        };

    /// <summary>A speech balloon over a tab of home. With several, the one of the highest priority begins.</summary>
    public static Badge Balloon(int buttonId, int ruleId, string textId, int priority, long until) =>
        new()
        {
            buttonId = buttonId,
            badgeType = Definitions.Badge.TYPE_BALLOON,
            ruleId = ruleId,
            backImage = "CM_FooterBalloon0",
            textId = textId,
            priority = priority,
            closedTime = (uint)until,
        };

    /// <summary>How many results wait now, and how many will from each time on: nobody has to ask again for that. The first that holds
    /// counts.</summary>
    public static IEnumerable<Badge> Marks(int buttonId, int ruleId, int count, IEnumerable<long> coming)
    {
        List<long> times = [.. coming.Order()];
        for (int more = times.Count; count + more > 0 && more >= 0; more--)
        {
            Badge mark = Mark(buttonId, ruleId, count + more);
            mark.openedTime = more > 0 ? (uint)times[more - 1] : 0;
            yield return mark;
        }
    }
}
