using Tavrin.Protocol.Master;

namespace Tavrin.Server.Stations;

/// <summary>Finds stations and races, counts their guests, and ranks their events.</summary>
public sealed class Stations(Request request)
{
    private const string EventBoards = "event:";
    private const int Hour = 3600,
        MostHours = 60 * 24;
    private const int MostGuests = 50;

    /// <summary>Who likes a player's station comes back. So its races are run by so many of the people at most, however long nobody has
    /// looked.</summary>
    private const int Regulars = 40;

    /// <summary>Days without their keeper after which others may have a station's place.</summary>
    private const int KeptFor = 30;

    /// <summary>Guests in percent who like what they drove.</summary>
    private const int Liking = 35;

    private const int Trials = 2;

    private readonly Store m_store = request.Store;
    private readonly GameServer m_server = request.Server;
    private readonly Dictionary<string, Board> m_events = [];

    public WorldStations World => m_server.Stations;

    public TravellerDocument Traveller => Of(request.UserId);

    public TravellerDocument Of(long userId) => m_store.Find<TravellerDocument>(userId) ?? new TravellerDocument { Owner = userId };

    /// <summary>Those on the map, to search in. Those of players come without their courses and machines, and nobody changes them: there
    /// are hundreds, and strangers ask as well.</summary>
    public IEnumerable<StationDocument> All =>
        World.All.Concat(
            m_store.Sum<StationDocument, IReadOnlyList<StationDocument>>(() =>
                [.. m_store.All<StationDocument>(0).Where(static station => !station.IsGhost).Select(Sketch)]
            )
        );

    private static StationDocument Sketch(StationDocument station) =>
        new()
        {
            Id = station.Id,
            SymbolId = station.SymbolId,
            Tags = station.Tags,
            Host = station.Host,
            Level = station.Level,
            Since = station.Since,
            Races =
            [
                .. station.Races.Select(static race => new StationRace
                {
                    Id = race.Id,
                    Event = race.Event is not { } timed
                        ? null
                        : new StationEvent
                        {
                            PlanId = timed.PlanId,
                            Start = timed.Start,
                            Finish = timed.Finish,
                            ResultEnd = timed.ResultEnd,
                        },
                }),
            ],
        };

    /// <summary>Number of the player's own station, negative without a place on the map; 0 for none.</summary>
    public long OwnNumber => Traveller.StationId is var own && m_store.Find<StationDocument>(0, own) is { IsGhost: true } ? -own : own;

    /// <summary>After one was closed the next one opens on another day.</summary>
    public long NextAt => Traveller.ClosedDay == request.Day ? request.Calendar.Window("day", request.Now).End : 0;

    /// <summary>Number of the player's home station; 0 once it has gone from the map.</summary>
    public long HomeNumber => request.Player.HomeStationId is var home && FindAsLeft(home) is { IsGhost: false } ? home : 0;

    public StationDocument? Find(long id)
    {
        StationDocument? station = FindAsLeft(id);
        if (station is { Host: not 0, IsGhost: false })
            Settle(station);
        return station;
    }

    /// <summary>Without the guests who came since somebody looked.</summary>
    private StationDocument? FindAsLeft(long id) => World.Find(id) ?? m_store.Find<StationDocument>(0, id);

    /// <summary>A station on the map.</summary>
    public StationDocument? FindPlaced(long id) => Find(id) is { IsGhost: false } station ? station : null;

    public StationDocument Get(long id) => Find(id) ?? throw new Refusal(ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID);

    public StationDocument? On(int symbolId) => World.On(symbolId) ?? m_store.FindKey<StationDocument>(StationDocument.KeyOf(symbolId));

    /// <summary>The player's own station, or a refusal.</summary>
    public StationDocument Own(long id, int refusal = ErrorCode.GAME_UGC_STATION_NON_OWNER)
    {
        StationDocument? station = Find(id);
        request.Require(station is not null && station.Host == request.UserId, refusal);
        return station;
    }

    public (StationDocument Station, StationRace Race)? FindRace(long id) =>
        Find(StationRace.StationOf(id)) is { } station && station.Races.Find(race => race.Id == id) is { } race ? (station, race) : null;

    public (StationDocument Station, StationRace Race) Race(long raceId)
    {
        StationDocument station = Get(StationRace.StationOf(raceId));
        return (station, station.Races.Find(race => race.Id == raceId) ?? throw new Refusal(ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID));
    }

    public StationLogDocument Log(StationDocument station) =>
        m_store.Find<StationLogDocument>(0, station.Id) ?? new StationLogDocument { Id = station.Id, SettledUntil = request.Now };

    public string HostName(StationDocument station) =>
        station.Host != 0 ? m_store.Find<PlayerDocument>(station.Host)?.Name ?? "" : m_server.People.All[station.Person].Name;

    public string HostIcon(StationDocument station) =>
        station.Host != 0 ? m_store.Find<PlayerDocument>(station.Host)?.IconId ?? "" : m_server.People.All[station.Person].IconId;

    public string HostProfile(StationDocument station) =>
        station.Host != 0 ? m_store.Find<PlayerDocument>(station.Host)?.ProfileId ?? "" : m_server.People.All[station.Person].ProfileId;

    public int PrefectureOf(StationDocument station) => m_server.Masters.Find<UgcSymbolMaster>(station.SymbolId)?.prefectureCode ?? 0;

    /// <summary>Plays, finishes and likes of a race, the people's among them.</summary>
    public (int Plays, int Finishes, int Likes) Counts(StationDocument station, StationRace race)
    {
        RaceLog? log = Log(station).Races.GetValueOrDefault(race.Id);
        int people = station.Host == 0 ? (int)(World.Plays(station, request.Now) * Draw(race) / station.Races.Sum(Draw)) : 0;
        Chance chance = new(m_server.WorldSeed, "stationRace", race.Id);
        return (
            people + (log?.Plays ?? 0),
            (int)(people * (0.6 + 0.35 * chance.Part())) + (log?.Finishes ?? 0),
            (int)(race.IsOwnCourse ? people * (0.15 + 0.4 * chance.Part()) : 0) + (log?.Likes ?? 0)
        );

        // Guests like one race of a station better than the next.
        double Draw(StationRace one) => 0.5 + new Chance(m_server.WorldSeed, "stationGuests", one.Id).Part();
    }

    /// <summary>The fastest run by now, and whose it was.</summary>
    public (int Time, string Name) Best(StationDocument station, StationRace race)
    {
        StationLogDocument log = Log(station);
        if (
            EventOf(station, race) is { } timed
            && request.Now >= timed.Start
            && EventBoard(station, race, timed).Top(1) is [var first]
            && log.Of(race.Id).Improve((int)first.Result, first.Name, first.ProfileId)
        )
            m_store.Save(log);
        (int time, string name) = log.Races.TryGetValue(race.Id, out RaceLog? runs)
            ? (runs.BestTime, m_store.FindKey<PlayerDocument>(runs.BestProfile)?.Name ?? runs.BestName)
            : (0, "");
        if (station.Host == 0)
        {
            Person fast = new Chance(m_server.WorldSeed, "stationBest", race.Id).Pick([
                .. m_server.People.All.Where(person => person.Share > 0.6),
            ]);
            int theirs = TimeOf(fast, race, 0);
            if (theirs > 0 && (time == 0 || theirs < time))
                return (theirs, fast.Name);
        }
        return (time, name);
    }

    /// <summary>Who doesn't play for a month loses the station's place on the map, but nothing that the station has.</summary>
    public void FreePlaces()
    {
        foreach (StationDocument station in m_store.All<StationDocument>(0).FindAll(static station => !station.IsGhost))
        {
            if (m_store.Find<PlayerDocument>(station.Host) is not { } keeper)
                continue;
            // Who has just come back was away until then.
            long seen = request.Calendar.Day(keeper.LastLogin) == request.Day ? keeper.LoginBefore : keeper.LastSeen();
            if (request.Now - seen < KeptFor * 86400L)
                continue;
            Settle(station);
            station.IsGhost = true;
            station.Key = null;
            m_store.Save(station);
        }
    }

    /// <summary>A station without a place gets its guests from here on.</summary>
    public void Place(StationDocument station, int symbolId)
    {
        if (station.IsGhost)
        {
            StationLogDocument log = Log(station);
            log.SettledUntil = request.Now;
            m_store.Save(log);
        }
        station.IsGhost = false;
        station.SymbolId = symbolId;
        station.Key = StationDocument.KeyOf(symbolId);
        m_store.Save(station);
    }

    /// <summary>The player is at a station; others see it for a minute.</summary>
    public void Arrive(StationDocument station)
    {
        TravellerDocument traveller = Traveller;
        if (traveller.LastStation != station.Id)
        {
            m_store.Scores.Set(BoardOf(traveller.LastStation), request.UserId, score: null);
            traveller.LastStation = station.Id;
            m_store.Save(traveller);
        }
        m_store.Scores.Set(BoardOf(station.Id), request.UserId, -request.Now);
    }

    /// <summary>All others who are there at the moment, players first.</summary>
    public List<StationGuest> Present(StationDocument station)
    {
        const int Stay = 20 * 60,
            Seen = 60;
        return
        [
            .. m_store
                .Scores.From(BoardOf(station.Id), -request.Now, 0, MostGuests)
                .Where(guest => guest.Owner != request.UserId && -guest.Score > request.Now - Seen)
                .Select(guest => GuestOf(m_store.Find<PlayerDocument>(guest.Owner)!, -guest.Score)),
            .. station.Host == 0 ? People() : Counted(),
        ];

        IEnumerable<StationGuest> People()
        {
            double guests = GuestsADay(station);
            Chance chance = new(m_server.WorldSeed, "present", station.Id, request.Now / Stay);
            return Enumerable
                .Range(0, (int)(guests / 6 + chance.Part() * (1 + guests / 4)))
                .Select(_ => chance.Pick(m_server.People.All))
                .Distinct()
                .Select(person => GuestOf(person, request.Now / Stay * Stay - chance.Below(Stay)))
                .OrderByDescending(guest => guest.At);
        }

        // A keeper finds them again among his guests, with their races.
        IEnumerable<StationGuest> Counted() =>
            Log(station).Guests.Where(guest => guest.At > request.Now - Stay && m_store.FindKey<PlayerDocument>(guest.ProfileId) is null);
    }

    /// <summary>The last guests, the newest first.</summary>
    public List<StationGuest> Guests(StationDocument station)
    {
        List<StationGuest> guests = [.. Log(station).Guests.Select(AsNow)];
        if (station.Host == 0)
        {
            double chancePerHour = Math.Min(90, GuestsADay(station) * 100 / 24);
            for (long hour = request.Now / Hour; hour > request.Now / Hour - 48; hour--)
            {
                Chance chance = new(m_server.WorldSeed, "guest", station.Id, hour);
                long at = hour * Hour + chance.Below(Hour);
                if (chance.Percent(chancePerHour) && at <= request.Now)
                    guests.Add(GuestOf(chance.Pick(m_server.People.All), at));
            }
        }
        return [.. guests.OrderByDescending(guest => guest.At).Take(MostGuests)];
    }

    /// <summary>Those who liked a race there, the newest first.</summary>
    public List<StationGuest> Fans(StationDocument station)
    {
        List<StationGuest> fans = [.. Log(station).Fans.Select(AsNow)];
        if (station.Host == 0)
        {
            int days = (int)Math.Min(20, station.Races.Sum(race => Counts(station, race).Likes));
            for (int i = 0; i < days; i++)
            {
                long day = request.Day - i;
                Chance chance = new(m_server.WorldSeed, "fan", station.Id, day);
                fans.Add(
                    GuestOf(chance.Pick(m_server.People.All), Math.Min(request.Now, request.Calendar.At(day, 4) + chance.Below(86400)))
                );
            }
        }
        return [.. fans.OrderByDescending(fan => fan.At).Take(MostGuests)];
    }

    public StationEvent? EventOf(StationDocument station, StationRace race) =>
        station.Host == 0 ? World.EventOf(station, race, request.Now)
        : race.Event is { } found && request.Now < found.ResultEnd ? found
        : null;

    /// <summary>The event that began at a moment, unless another one has taken its place.</summary>
    private StationEvent? EventFrom(StationDocument station, StationRace race, long start) =>
        (station.Host == 0 ? World.EventOf(station, race, start + 1) : race.Event) is { } timed && timed.Start == start ? timed : null;

    /// <summary>Everybody's best times in an event. It stays, so that a prize can be paid whenever its winner comes.</summary>
    public Board EventBoard(StationDocument station, StationRace race, StationEvent timed)
    {
        string name = $"{EventBoards}{race.Id}:{timed.Start}";
        if (m_events.TryGetValue(name, out Board? known))
            return known;
        StationLogDocument log = Log(station);
        if (log.Races.GetValueOrDefault(race.Id) is { EventTimes.Count: > 0 } runs && runs.EventStart == timed.Start)
        {
            foreach ((long player, int time) in runs.EventTimes)
                m_store.Scores.Set(name, player, time);
            runs.EventTimes.Clear();
            m_store.Save(log);
        }
        return m_events[name] = new Board(
            request,
            name,
            RacersOf(station, race, timed)
                .Where(racer => racer.At <= request.Now)
                .Select(racer => (racer.Who, (long)TimeOf(racer.Who, race, timed.Start)))
                .Where(racer => racer.Item2 > 0),
            isTime: true
        );
    }

    /// <summary>The people who run in an event, and when.</summary>
    private List<(Person Who, long At)> RacersOf(StationDocument station, StationRace race, StationEvent timed)
    {
        Chance chance = new(m_server.WorldSeed, "eventPeople", race.Id, timed.Start);
        int length = (int)(timed.Finish - timed.Start);
        IReadOnlyList<Person> people = m_server.People.All;
        if (World.AreasOf(timed) != 0)
        {
            HashSet<int> areas = TournamentCommands.StartersAt(station, m_server.Masters);
            people = [.. people.Where(person => areas.Contains(person.Area))];
        }
        return
        [
            .. Enumerable
                .Range(0, people.Count == 0 ? 0 : (int)(8 + GuestsADay(station) * length / 86400.0))
                .Select(_ => chance.Pick(people))
                .Distinct()
                .Select(person => (person, timed.Start + new Chance(person.Seed, "eventRun", race.Id, timed.Start).Below(length))),
        ];
    }

    /// <summary>Gives what ended events owe the player.</summary>
    public void PayEvents()
    {
        foreach (StationTicket ticket in Traveller.Events.FindAll(ticket => request.Now >= ticket.CountingEnd))
            Pay(request.UserId, ticket);
    }

    /// <summary>Gives everybody what a race's ended event owes: its keeper is about to change or to close it.</summary>
    public void PayEvent(StationDocument station, StationRace race)
    {
        if (race.Event is not { } timed || request.Now < timed.CountingEnd)
            return;
        StationTicket ticket = new(race.Id, timed.Start, timed.CountingEnd);
        foreach (long userId in EventBoard(station, race, timed).Players.Append(station.Host).Distinct())
            Pay(userId, ticket);
        EventBoard(station, race, timed).Clear();
    }

    /// <summary>Pays whoever was away, and forgets the times of events that nobody can look at any more.</summary>
    /// <returns>True while there is more to forget.</returns>
    public bool ForgetEvents()
    {
        bool hasMore = false;
        foreach (string name in m_store.Scores.Boards(EventBoards))
        {
            long[] numbers = [.. name[EventBoards.Length..].Split(':').Select(long.Parse)];
            long id = numbers[0];
            long start = numbers[1];
            if (
                FindAsLeft(StationRace.StationOf(id)) is not { } station
                || station.Races.Find(race => race.Id == id) is not { } race
                || EventFrom(station, race, start) is not { } timed
            )
                m_store.Scores.Drop(name);
            else if (request.Now >= timed.ResultEnd)
            {
                hasMore = true;
                EventBoard(station, race, timed).Shorten((player, _) => Pay(player, new StationTicket(id, start, timed.CountingEnd)));
            }
        }
        return hasMore;
    }

    private void Pay(long userId, StationTicket ticket)
    {
        TravellerDocument traveller = Of(userId);
        if (!traveller.Events.Remove(ticket))
            return;
        m_store.Save(traveller);
        if (FindRace(ticket.RaceId) is not (var station, var race) || EventFrom(station, race, ticket.Start) is not { } timed)
            return;
        WorldStations.EventPlan plan = World.Plans.First(plan => plan.Id == timed.PlanId);
        int place = EventBoard(station, race, timed).PlaceOf(userId);
        if (plan.Rewards.For(place) is { Count: > 0 } rewards)
            request.Presents.SendTo(
                userId,
                "TEXT_ID_PRESENT_STATION_EVENT",
                rewards,
                until: 0,
                $"{timed.Name}, {station.Name}",
                place.ToString()
            );
        if (station.Host == userId)
            request.Presents.SendTo(userId, "TEXT_ID_PRESENT_STATION_HOST", plan.HostRewards, until: 0, timed.Name);
    }

    /// <summary>Adds to the experience of a prefecture.</summary>
    public void Learn(int prefecture, int points)
    {
        TravellerDocument traveller = Traveller;
        traveller.Prefectures[prefecture] = traveller.Prefectures.GetValueOrDefault(prefecture) + points;
        m_store.Save(traveller);
    }

    /// <summary>Players have the name and face that they have now: who deletes a racer takes the name away.</summary>
    private StationGuest AsNow(StationGuest guest) =>
        m_store.FindKey<PlayerDocument>(guest.ProfileId) is { } player ? GuestOf(player, guest.At) : guest;

    public static StationGuest GuestOf(Person person, long at) =>
        new()
        {
            ProfileId = person.ProfileId,
            Name = person.Name,
            IconId = person.IconId,
            At = at,
        };

    public static StationGuest GuestOf(PlayerDocument player, long at) =>
        new()
        {
            ProfileId = player.ProfileId,
            Name = player.Name,
            IconId = player.IconId,
            At = at,
        };

    /// <summary>Who is there, the last to come first.</summary>
    private static string BoardOf(long stationId) => $"station:{stationId}";

    public static void Write(List<StationGuest> list, StationGuest guest)
    {
        list.RemoveAll(other => other.ProfileId == guest.ProfileId);
        list.Add(guest);
        if (list.Count > MostGuests)
            list.RemoveAt(0);
    }

    /// <summary>A player's station gains experience; its keeper raises the level.</summary>
    public void Grow(StationDocument station, string what)
    {
        if (station.Host != 0)
        {
            station.Exp += m_server.Economy.Int("stations.exp." + what);
            m_store.Save(station);
        }
    }

    private double GuestsADay(StationDocument station) =>
        station.Host == 0 ? World.Visits(station)
        : station.Races.Count == 0 ? 0
        : 3 + station.Level;

    private int TimeOf(Person person, StationRace race, long salt) =>
        m_server
            .People.Best(
                person,
                race.Course,
                race.Laps,
                Trials,
                Chance.Mix(person.Seed, "stationRun", race.Id, salt),
                sheet => PartRules.Keeps(sheet, race.Rules.Parts),
                race.AwakeningRule != SkillRules.NoAwakening
            )
            .Time;

    /// <summary>Who asks from elsewhere does so all the time: his station's guests come once an hour then.</summary>
    public void LetGuestsIn(long id)
    {
        if (m_store.Glance<StationLogDocument>(0, id)?.SettledUntil / Hour < request.Now / Hour)
            Find(id);
    }

    /// <summary>Lets the people visit a player's station who came since somebody looked.</summary>
    private void Settle(StationDocument station)
    {
        StationLogDocument log = Log(station);
        long from = Math.Max(log.SettledUntil / Hour, request.Now / Hour - MostHours) + 1,
            before = log.SettledUntil;
        List<(StationRace Race, Person Who, long At)> in_events =
        [
            .. station
                .Races.Where(race => race.Event is { } timed && timed.Start <= request.Now && before < timed.Finish)
                .SelectMany(race => RacersOf(station, race, race.Event!).Select(racer => (race, racer.Who, racer.At)))
                .Where(racer => racer.At > before && racer.At <= request.Now),
        ];
        if (from > request.Now / Hour && in_events.Count == 0)
            return;
        log.SettledUntil = request.Now;
        for (long hour = from; hour <= request.Now / Hour; hour++)
        {
            Chance chance = new(m_server.WorldSeed, "visit", station.Id, hour);
            if (!chance.Percent(GuestsADay(station) * 100 / 24))
                continue;
            Person guest = m_server.People.All[(int)((station.Id * Regulars + chance.Below(Regulars)) % People.Count)];
            Visit(guest, Math.Min(request.Now, hour * Hour + chance.Below(Hour)), station.ShownRace, salt: 0, chance);
        }
        foreach ((StationRace race, Person who, long at) in in_events) // their times stand in the ranking at once
            Visit(who, at, race, race.Event!.Start, new Chance(who.Seed, "eventGuest", race.Id, race.Event.Start));
        m_store.Save(log);

        void Visit(Person guest, long at, StationRace? race, long salt, Chance chance)
        {
            Write(log.Guests, GuestOf(guest, at));
            if (race is null)
                return;
            int time = TimeOf(guest, race, salt);
            RaceLog runs = log.Of(race.Id);
            runs.Plays++;
            runs.Finishes += time > 0 ? 1 : 0;
            runs.Improve(time, guest.Name, guest.ProfileId);
            Grow(station, "guestPlay");
            if (time > 0 && race.IsOwnCourse && chance.Percent(Liking))
            {
                runs.Likes++;
                Write(log.Fans, GuestOf(guest, at));
                Grow(station, "guestNice");
            }
        }
    }
}
