using Tavrin.Protocol.Master;

namespace Tavrin.Server.Stations;

/// <summary>Stations that the people keep, and what goes on there without any player.</summary>
public sealed class WorldStations
{
    /// <summary>Players' stations have numbers from here on.</summary>
    public const int FirstOwn = 1001;

    /// <summary>All prefectures take part in the tournament.</summary>
    public const int TournamentAreas = 1;

    private const int Stations = 130,
        InView = 30,
        PerPrefecture = 3,
        Ghosts = 15;

    /// <summary>The people settled on the first places round each city. All others are for players, so that nobody loses a place when the
    /// map grows.</summary>
    private const int SettledRoundACity = 9,
        PlacesOfACity = 1000;

    /// <summary>The people began to build here in the year before 2026.</summary>
    private const long Beginning = 1_736_000_000,
        Year = 365 * 86400L;

    /// <summary>Official stations clear their track so many seconds before the tournament begins on it.</summary>
    private const int Clearing = 3600;

    private const int StartLatitude = 5,
        StartLongitude = 6;

    /// <summary>Tags that contradict each other: short and long courses, chatty and quiet, for beginners and tricky.</summary>
    private static readonly (int One, int Other)[] s_opposites = [(2, 3), (8, 9), (1, 7)];

    private readonly GameServer m_server;
    private readonly ILookup<string, string> m_texts = Resources.LinesByKind("stations.txt");
    private readonly List<StationDocument> m_all = [],
        m_ghosts = [];
    private readonly Dictionary<int, StationDocument> m_by_symbol = [];
    private readonly Dictionary<long, double> m_visits = [];

    public WorldStations(GameServer server)
    {
        m_server = server;
        Levels =
        [
            .. server
                .Economy.Rows("stations.levels")
                .Select(row => new StationLevel(row.Int("level"), row.Int("totalExp"), row.Int("ugcCreateLimit"), row.Items("rewardList"))),
        ];
        Plans =
        [
            .. server
                .Economy.Rows("stations.timeAttackPlans")
                .Select(row => new EventPlan(
                    row.Int("timeAttackPlanId"),
                    row.Int("planType"),
                    row.Int("timeAttackHour"),
                    row.Int("timeAttackResultConfirmationHour"),
                    row.Int("restCount"),
                    row.Items("costItem"),
                    row.Items("feeList"),
                    new RankingPrizes(
                        row["rewardItemList"]
                            .EnumerateArray()
                            .Select(static reward => (reward[0].GetInt32(), reward[1].GetInt32(), Economy.ReadItems(reward[2])))
                    ),
                    row.Items("holdRewardItemList")
                )),
        ];
        OwnersPlans = [.. Plans.Where(static plan => plan.Fees.Count > 0)];

        Chance chance = new(server.WorldSeed, "stations");
        List<Person> hosts =
        [
            .. server.People.All.Select(person => (person, at: chance.Part())).OrderBy(entry => entry.at).Select(entry => entry.person),
        ];
        List<UgcSymbolMaster> places = Places(server, chance);
        for (int i = 0; i < places.Count; i++)
        {
            StationDocument station = Build(i + 1, places[i], hosts[i % hosts.Count]);
            m_all.Add(station);
            m_by_symbol[station.SymbolId] = station;
        }
        // Some of the people gave theirs up, and others took the places: only their keepers' cards still lead there.
        for (int i = 0; i < Ghosts; i++)
        {
            StationDocument ghost = Build(places.Count + i + 1, places[i], hosts[(places.Count + i) % hosts.Count]);
            ghost.IsGhost = true;
            m_ghosts.Add(ghost);
        }
    }

    public sealed record StationLevel(int Level, int TotalExp, int Races, List<SimpleItem> Rewards);

    /// <param name="PerDay">How often a keeper may choose it; 0 = as often as he likes.</param>
    /// <param name="Costs">What guests pay for a race while it runs; the station's usual price when there is nothing.</param>
    public sealed record EventPlan(
        int Id,
        int Type,
        int Hours,
        int ResultHours,
        int PerDay,
        List<SimpleItem> Costs,
        List<SimpleItem> Fees,
        RankingPrizes Rewards,
        List<SimpleItem> HostRewards
    );

    public IReadOnlyList<StationLevel> Levels { get; }

    public IReadOnlyList<EventPlan> Plans { get; }

    /// <summary>Those that the keeper of a station can choose.</summary>
    public IReadOnlyList<EventPlan> OwnersPlans { get; }

    private EventPlan TournamentPlan => Plans.First(static plan => plan.Type == Definitions.Ugc.TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT);

    public EventPlan PlanOf(StationEvent timed) => Plans.First(plan => plan.Id == timed.PlanId);

    /// <summary>The areas that take part; 0 where everybody may.</summary>
    public int AreasOf(StationEvent timed) =>
        PlanOf(timed).Type is Definitions.Ugc.TIME_ATTACK_PLAN_TYPE_TOURNAMENT or Definitions.Ugc.TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT
            ? TournamentAreas
            : 0;

    /// <summary>When an event of a kind may begin: a tournament needs a weekend, since racers enter for that.</summary>
    public (long From, long Until) OpenFor(EventPlan plan, long now) =>
        plan.Type == Definitions.Ugc.TIME_ATTACK_PLAN_TYPE_TOURNAMENT
            ? (Tournament(now).Start, Tournament(now).End - plan.Hours * 3600L)
            : (now - 1, now + Year);

    /// <summary>The weekend of the tournament whose results can still be seen, or of the next one.</summary>
    public Window Tournament(long now) => m_server.Calendar.Window("weekend", now - TournamentPlan.ResultHours * 3600L);

    /// <summary>Those on the map.</summary>
    public IReadOnlyList<StationDocument> All => m_all;

    public StationDocument? Find(long id) => id >= 1 && id <= m_all.Count ? m_all[(int)id - 1] : m_ghosts.Find(ghost => ghost.Id == id);

    public StationDocument? On(int symbolId) => m_by_symbol.GetValueOrDefault(symbolId);

    /// <summary>The station that one of the people keeps.</summary>
    public StationDocument? Of(Person host) => m_all.Concat(m_ghosts).FirstOrDefault(station => station.Person == host.Number);

    /// <summary>Plays at one of the people's stations by now, without those of players.</summary>
    public int Plays(StationDocument station, long now) => (int)(Visits(station) * Math.Max(0, now - station.Since) / 86400);

    /// <summary>Guests a day.</summary>
    public double Visits(StationDocument station) => m_visits.GetValueOrDefault(station.Id);

    /// <summary>The event that runs at one of the people's stations, or whose result can still be seen.</summary>
    public StationEvent? EventOf(StationDocument station, StationRace race, long now)
    {
        const int Share = 12;
        if (IsOfficial(station))
            return station.Races[0] == race && now >= Tournament(now).Start ? TournamentOf(Tournament(now)) : null;
        Window week = m_server.Calendar.Window("week", now);
        Chance chance = new(m_server.WorldSeed, "stationEvent", station.Id, week.Number);
        if (station.Races[0] != race || !chance.Percent(Share))
            return null;
        EventPlan plan = chance.Pick([.. Plans.Where(static plan => plan.Type == Definitions.Ugc.TIME_ATTACK_PLAN_TYPE_NORMAL)]);
        long start = week.Start + chance.Between(0, 3) * 86400 + chance.Between(4, 16) * 3600;
        long finish = start - 1 + plan.Hours * 3600L;
        string name = chance.Pick([.. m_texts["event"]]);
        StationEvent found = new()
        {
            PlanId = plan.Id,
            Name = name,
            Text = TextOf("event", name),
            Start = start,
            Finish = finish,
            ResultEnd = finish + plan.ResultHours * 3600L,
        };
        return now < start || now > found.ResultEnd ? null : found;
    }

    /// <summary>The tournament for which an official station has cleared its track.</summary>
    public StationEvent? AwaitedAt(StationDocument station, long now) =>
        IsOfficial(station) && Tournament(now) is var weekend && now < weekend.Start && now >= weekend.Start - Clearing
            ? TournamentOf(weekend)
            : null;

    private bool IsOfficial(StationDocument station) =>
        m_server.Masters.Find<UgcSymbolMaster>(station.SymbolId)?.symbolType == Definitions.Ugc.SYMBOL_TYPE_OFFICIAL;

    private StationEvent TournamentOf(Window weekend) =>
        new()
        {
            PlanId = TournamentPlan.Id,
            Name = m_texts["tournament"].First(),
            Text = m_texts["tournamentText"].First(),
            Start = weekend.Start,
            Finish = weekend.End - 1,
            ResultEnd = weekend.End - 1 + TournamentPlan.ResultHours * 3600L,
        };

    /// <summary>Names and what their keepers say about them stand in the same order.</summary>
    private string TextOf(string kind, string name) => m_texts[kind + "Text"].ElementAt(m_texts[kind].ToList().IndexOf(name));

    /// <summary>First those around the place where the map opens, then some in every prefecture.</summary>
    private static List<UgcSymbolMaster> Places(GameServer server, Chance chance)
    {
        IReadOnlyList<UgcSymbolMaster> all = server.Masters.Rows<UgcSymbolMaster>();
        double latitude = Setting(StartLatitude),
            longitude = Setting(StartLongitude);
        List<UgcSymbolMaster> places =
        [
            .. all.Where(IsNormal)
                .OrderBy(symbol => Math.Pow(symbol.latitude - latitude, 2) + Math.Pow(symbol.longitude - longitude, 2))
                .Take(InView),
        ];
        List<UgcSymbolMaster> left =
        [
            .. all.Where(IsNormal)
                .Except(places)
                .Select(symbol => (symbol, at: chance.Part()))
                .OrderBy(entry => entry.at)
                .Select(entry => entry.symbol),
        ];
        places.AddRange(
            left.GroupBy(symbol => symbol.prefectureCode).OrderBy(group => group.Key).SelectMany(group => group.Take(PerPrefecture))
        );
        places.AddRange(left.Except(places).Take(Stations - places.Count));
        // Nobody else may build where an official station belongs, so none of these places stays free.
        places.AddRange(all.Where(symbol => symbol.symbolType == Definitions.Ugc.SYMBOL_TYPE_OFFICIAL));
        return places;

        bool IsNormal(UgcSymbolMaster symbol) =>
            symbol.symbolType == Definitions.Ugc.SYMBOL_TYPE_NORMAL && symbol.symbolId % PlacesOfACity < SettledRoundACity;
        double Setting(int id) => server.Masters.Find<UgcPropertyMaster>(id)?.propertyValue ?? 0;
    }

    private StationDocument Build(int id, UgcSymbolMaster place, Person host)
    {
        Chance chance = new(m_server.WorldSeed, "station", id);
        bool isOfficial = place.symbolType == Definitions.Ugc.SYMBOL_TYPE_OFFICIAL;
        int iconType = isOfficial ? Definitions.Ugc.SYMBOL_ICON_TYPE_OFFICIAL : Definitions.Ugc.SYMBOL_ICON_TYPE_USER;
        List<int> tags = [.. m_server.Masters.Rows<UgcTagMaster>().Select(tag => tag.ugcTagId)];
        List<string> names = [.. m_texts["name"]];
        StationDocument station = new()
        {
            Id = id,
            SymbolId = place.symbolId,
            IconId = chance
                .Pick([.. m_server.Masters.Rows<UgcSymbolIconMaster>().Where(icon => icon.symbolIconType == iconType)])
                .symbolIconId,
            Name = names[(id - 1) % names.Count],
            Text = chance.Pick([.. m_texts["text"]]),
            Tags = Agreeing([.. Enumerable.Range(0, 2).Select(_ => chance.Pick(tags)).Distinct()]),
            MusicId = chance.Pick([.. m_server.Masters.Rows<BgmMaster>().Where(music => music.flag == 1)]).bgmId,
            Person = host.Number,
            Since = Beginning + (long)(chance.Part() * Year),
        };
        double popularity = chance.Part();
        m_visits[id] = 0.5 + 9 * popularity * popularity * popularity + (isOfficial ? 6 : 0);
        station.Level = Math.Clamp((int)(2 + 14 * popularity + host.Share * 6), 1, Levels.Count);
        int reached = Levels[station.Level - 1].TotalExp;
        station.Exp = reached; // and some of the way to the next one
        if (station.Level < Levels.Count)
            station.Exp += new Chance(m_server.WorldSeed, "stationExp", id).Below(Levels[station.Level].TotalExp - reached);
        List<CatalogueCourse> courses = [.. RaceCatalogue.Default.Courses.Values.OrderBy(course => course.CourseId)];
        for (int slot = 1; slot <= 1 + chance.Below(Levels[station.Level - 1].Races); slot++)
        {
            CatalogueCourse course = chance.Pick(courses);
            string name = chance.Pick([.. m_texts["race"]]);
            Chance skills = new(m_server.WorldSeed, "skillRules", id, slot); // its own: older worlds keep their stations
            station.Races.Add(
                new StationRace
                {
                    Id = id * 1000L + slot,
                    Slot = slot,
                    Name = name,
                    Text = TextOf("race", name),
                    Course = course.Record(),
                    Laps = course.Laps,
                    IsOwnCourse = !isOfficial, // its host takes the likes
                    BodyRule = chance.Percent(10) ? chance.Pick(PartRules.Bodies).raceRegulationGroupId : 0,
                    MotorRule = chance.Percent(15) ? chance.Pick(PartRules.Motors).raceRegulationGroupId : 0,
                    BodySkillRule = skills.Percent(8) ? skills.Pick(SkillRules.BodySkills).raceRegulationGroupId : 0,
                    AwakeningRule = skills.Percent(8) ? skills.Pick(SkillRules.AwakeningSkills).raceRegulationGroupId : 0,
                }
            );
        }
        station.Shown = station.Races[0].Id;
        return station;
    }

    /// <summary>No keeper calls his short courses long.</summary>
    private static List<int> Agreeing(List<int> tags) =>
        Array.Exists(s_opposites, pair => tags.Contains(pair.One) && tags.Contains(pair.Other)) ? tags[..1] : tags;
}

internal static class StationRules
{
    public const int LongestName = 20,
        LongestText = 160,
        LongestRaceName = 20,
        MostTags = 2,
        MostFavourites = 100,
        Slots = 3;
}
