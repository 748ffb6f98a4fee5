/*
 * Enters a player into races against the keeper of a station, pays for the battles and records how
 * they went. The free and battle commands both go through Enter, which checks the machine, picks
 * the keeper's starter and hands a plan to RaceEntries; the test run makes a plan of its own
 * without a rival. Afterwards Rewards, Pay and Like find the station and the race again through
 * the entry's race id. What a player gets only once rests on named counters: Rewards just reads
 * them and Pay raises them, so rewards have to be worked out before the counters move.
 */
using Tavrin.Server.Garage;
using Tavrin.Server.Races;

namespace Tavrin.Server.Stations;

/// <summary>Races at stations against their keepers, and the test run of a new one.</summary>
public sealed class StationRaces : CommandGroup, IRaceSource
{
    /// <summary>Experience for the prefecture; no player holds it as an item.</summary>
    private const int PrefectureExp = 61200100;

    /// <summary>Best times of station races begin here, so that they don't meet those of courses and stages.</summary>
    private const long BestTimes = 10_000_000_000;

    /// <summary>Own runs a day that a player's station learns from.</summary>
    private const int OwnRuns = 5;

    /// <summary>
    /// Counter that Pay raises once for each race new to the player, within the day of the entry,
    /// and that BonusesLeft subtracts from the daily allowance.
    /// </summary>
    private const string FirstBonus = "station.firstBonus";

    /// <summary>
    /// IdOf writes the same word before the colon and NumberOf accepts no other, each with a
    /// literal of its own, so a change here has to be made there too.
    /// </summary>
    public string Word => "station";

    /// <summary>
    /// The station's number is worked out from the race's, which tells the two cases apart: without
    /// a station that is the error, otherwise it is the race that is missing.
    /// </summary>
    public int Missing(Request request, string raceId) =>
        request.Service<Stations>().Find(StationRace.StationOf(NumberOf(raceId))) is null
            ? ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID
            : ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID;

    /// <summary>
    /// Race 42 becomes "station:42", and NumberOf turns that back into 42.
    /// </summary>
    public static string IdOf(StationRace race) => $"station:{race.Id}";

    /// <summary>
    /// Describe, Enter and Pay all use this key, so a time kept by Pay is the one shown later. Race
    /// 42 has the key 10,000,000,042.
    /// </summary>
    public static long BestOf(StationRace race) => BestTimes + race.Id;

    /// <summary>
    /// Looks with Find and not FindRun, so a race that is only among the removed ones gives null
    /// here, though a run in it can still be paid.
    /// </summary>
    public RaceInfo? Describe(Request request, string raceId)
    {
        if (Find(request, raceId) is not { } found)
            return null;
        StationRace race = found.Race;
        // A player without a best time here has -1 passed to RaceTimes.Text in place of a time.
        return new RaceInfo
        {
            id = (int)race.Id,
            raceUniqueId = raceId,
            raceCategory = Definitions.RaceCategory.UGC_BATTLE,
            name = race.Name,
            description = race.Text,
            laps = race.Laps,
            myCourseRecord = RaceTimes.Text(request.Service<RaceMachines>().Best(BestOf(race))?.Time ?? -1),
            course = race.Course,
        };
    }

    /// <summary>
    /// Part rules come first and skill rules after them; an unknown race gives an empty list.
    /// </summary>
    public IReadOnlyList<int> Rules(Request request, string raceId) =>
        Find(request, raceId) is { Race.Rules: var rules } ? [.. rules.Parts, .. rules.Skills] : [];

    /// <summary>
    /// A free run takes no battery and no price. Its category also keeps it out of Rewards and Pay,
    /// which answer empty for anything but a battle.
    /// </summary>
    [Command("race/ugc/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRaceUgcEntryRace EnterFree(Request request, ApiTavrinRequestRaceUgcEntryRace body)
    {
        Stations stations = request.Service<Stations>();
        (StationDocument station, StationRace race) = stations.Race(body.ugcId);
        EntryDocument entry = Enter(request, station, race, Definitions.RaceCategory.UGC_FREE, body.machineId, battery: 0, price: []);
        // The host test comes first, so guests never touch the counter. Use returns the count with
        // this run in it: the fifth own run of the day still grows the station, the sixth gets 6
        // and doesn't. Enter stands before this, so a refused entry uses up none of the five.
        if (station.Host == request.UserId && request.Counters.Use("station.ownRun", request.Today) <= OwnRuns)
            stations.Grow(station, "ownRace");
        return new ApiTavrinResponseRaceUgcEntryRace { raceEntry = entry.Record() };
    }

    [Command("race/ugcBattle/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRaceUgcBattleEntryRace EnterBattle(Request request, ApiTavrinRequestRaceUgcBattleEntryRace body)
    {
        (StationDocument station, StationRace race) = request.Service<Stations>().Race(body.ugcId);
        return new ApiTavrinResponseRaceUgcBattleEntryRace
        {
            raceEntry = Enter(
                    request,
                    station,
                    race,
                    Definitions.RaceCategory.UGC_BATTLE,
                    body.machineId,
                    body.batteryItemId,
                    PriceOf(request, station, race)
                )
                .Record(),
        };
    }

    /// <summary>An event can have a price of its own. It stays while the last runs come in: who saw it pays no more.</summary>
    private List<SimpleItem> PriceOf(Request request, StationDocument station, StationRace race) =>
        request.Service<Stations>().EventOf(station, race) is { } timed
        && request.Now >= timed.Start
        && request.Now < timed.CountingEnd
        && TournamentCommands.IsSeen(request, station, timed)
        && Server.Stations.PlanOf(timed).Costs is { Count: > 0 } own
            ? own
            : StaminaRules.Price(Server.Economy.Int("stations.battleStamina"));

    /// <summary>A run alone that shows that a new race can be finished.</summary>
    [Command("race/ugcTest/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRaceUgcTestEntryRace EnterTest(Request request, ApiTavrinRequestRaceUgcTestEntryRace body)
    {
        (Course course, int laps, _) = CourseOf(request, body.raceCourseId, body.myCourseId);
        // The ids go in by position, so their order has to follow the constructor of RuleSet: four
        // for parts, then two for skills.
        RuleSet rules = new(
            body.regulationGroupIdBody,
            body.regulationGroupIdMotor,
            body.regulationGroupIdChassis,
            body.regulationGroupIdRoller,
            body.regulationGroupIdBodySkill,
            body.regulationGroupIdAwakeningSkill
        );
        // Checked before the entry is made, so a machine that breaks the new rules leaves neither
        // an entry nor a changed Test behind.
        CheckRules(request, body.machineId, rules);
        // There are no rivals and no price, and the two zeros stand where Enter passes the battery
        // and the key of the best time. The race id has no colon, so NumberOf reads it as 0 and it
        // leads to no station race.
        EntryDocument entry = request
            .Service<RaceEntries>()
            .Enter(
                new RacePlan
                {
                    Category = Definitions.RaceCategory.UGC_TEST,
                    RaceId = "stationTest",
                    Name = course.name,
                    Course = course,
                    Laps = laps,
                    Own = request.Service<RaceMachines>().Own(body.machineId, 0, 0, rules: rules.Skills),
                }
            );
        TravellerDocument traveller = request.Service<Stations>().Traveller;
        // Ties the entry's id to the course, rules and machine it was run with, so the entry has
        // to exist first. There is one place for a test: a new one replaces the last.
        traveller.Test = new StationTest(entry.Id, body.raceCourseId, body.myCourseId, rules, body.machineId, Courses.TrackOf(course));
        request.Store.Save(traveller);
        return new ApiTavrinResponseRaceUgcTestEntryRace { raceEntry = entry.Record() };
    }

    /// <summary>
    /// Only reads, so it can be asked again without paying or counting anything.
    /// </summary>
    [Command("race/ugcBattle/resultInfo", Reads = true, Effort = Effort.Race)]
    public ApiTavrinResponseRaceUgcBattleResultInfo Result(Request request, ApiTavrinRequestRaceUgcBattleResultInfo body)
    {
        EntryDocument entry = request.Service<RaceEntries>().Find(body.raceEntryId)
            ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_RESULT);
        // Once paid, the items have to come from the stored payment: Pay has raised the counters
        // by then, and Rewards would leave out the first-time rewards just earned. Before that,
        // Rewards gives what the run is going to bring.
        return new ApiTavrinResponseRaceUgcBattleResultInfo
        {
            myPosition = entry.Position,
            raceResultInfoList = entry.Ranked,
            raceResultAdviceHintsTipsUrlList = RaceAdvice.For(request, entry),
            addItemList = entry.Payment?.Items ?? RacePayment.Together(Rewards(request, entry)),
        };
    }

    /// <summary>A like for the race just run, once a day.</summary>
    [Command("race/ugcBattle/nice")]
    public ApiTavrinResponseRaceUgcBattleNice Like(Request request, ApiTavrinRequestRaceUgcBattleNice body)
    {
        Stations stations = request.Service<Stations>();
        // The race is taken from the entry, so the like goes to the race that was run and not to
        // one named by the caller.
        EntryDocument entry = request.Service<RaceEntries>().Get(body.raceEntryId);
        (StationDocument station, StationRace race) = stations.Race(NumberOf(entry.RaceId));
        // The host test comes first, so a keeper's own like is dropped without using the counter.
        // Use gives 1 for the first like of the day; later ones change nothing, and the answer is
        // the same in each case.
        if (station.Host != request.UserId && request.Counters.Use(LikeOf(station, race), request.Today) == 1)
        {
            StationLogDocument log = stations.Log(station);
            // The like and the fan both go into the one log document, which is saved once after
            // them.
            log.Of(race.Id).Likes++;
            Stations.Write(log.Fans, Stations.GuestOf(request.Player, request.Now));
            request.Store.Save(log);
            stations.Grow(station, "guestNice");
        }
        return new ApiTavrinResponseRaceUgcBattleNice();
    }

    /// <summary>
    /// Works out the items without giving or counting anything, so Result and Pay can both call it.
    /// FindRun is used so that a guest is still paid when the race was removed during his run.
    /// </summary>
    public List<SimpleItem> Rewards(Request request, EntryDocument entry)
    {
        if (entry.Category != Definitions.RaceCategory.UGC_BATTLE || FindRun(request, entry.RaceId) is not { } found)
            return [];
        // Joining is earned by everybody, the keeper too; all other types go through AddIf, which
        // admits guests only.
        List<int> earned = [Definitions.RaceRewardType.JOIN];
        // The allowance is that of the day of the entry, not of the day of payment, so a run over
        // midnight belongs to the day it carries.
        bool isDoubled = BonusesLeft(request, entry.At) > 0 && IsNew(request, found.Station, found.Race);
        // Nobody is paid for beating himself.
        bool isGuest = found.Station.Host != request.UserId;
        AddIf(entry.HasWon, Definitions.RaceRewardType.WIN);
        AddIf(IsFirst(Definitions.RaceRewardType.UGC_FIRST_JOIN), Definitions.RaceRewardType.UGC_FIRST_JOIN);
        // First-time rewards can come in different runs. A guest who finishes his first run but
        // loses gets JOIN, UGC_FIRST_JOIN and UGC_FIRST_COMPLETE; if he wins the next, he gets
        // JOIN, WIN and UGC_FIRST_WIN.
        AddIf(entry.HasFinished && IsFirst(Definitions.RaceRewardType.UGC_FIRST_COMPLETE), Definitions.RaceRewardType.UGC_FIRST_COMPLETE);
        AddIf(entry.HasWon && IsFirst(Definitions.RaceRewardType.UGC_FIRST_WIN), Definitions.RaceRewardType.UGC_FIRST_WIN);
        // A row of 30 for UGC_FIRST_JOIN gives 60 when doubled, while rows for JOIN, WIN and
        // UGC_FIRST_WIN keep their quantity. Doubling needs a race still new to the player, so
        // finishing only at the second try brings the plain quantity for UGC_FIRST_COMPLETE.
        return
        [
            .. Server
                .Economy.Rows("stations.battleReward")
                .Where(row => earned.Contains(row.Int("raceRewardType")))
                .Select(row => new SimpleItem
                {
                    itemId = row.Int("itemId"),
                    quantity = row.Int("quantity") * (isDoubled && IsForPlace(row.Int("raceRewardType")) ? 2 : 1),
                    rarity = row.Int("rarity"),
                }),
        ];

        static bool IsForPlace(int type) =>
            type is Definitions.RaceRewardType.UGC_FIRST_JOIN or Definitions.RaceRewardType.UGC_FIRST_COMPLETE;

        void AddIf(bool isEarned, int type)
        {
            if (isEarned && isGuest)
                earned.Add(type);
        }

        // Reads the counter and leaves it alone; Pay raises it under the same name from FirstOf.
        bool IsFirst(int type) => request.Counters.Used(FirstOf(found.Station, found.Race, type), Counters.Ever) == 0;
    }

    /// <summary>
    /// Settles a battle in a fixed order: work out the rewards, give them, then raise the counters
    /// and write the log. A different category or a race that can't be found gives an empty payment
    /// and counts nothing.
    /// </summary>
    public RacePayment Pay(Request request, EntryDocument entry, Payout payout)
    {
        if (entry.Category != Definitions.RaceCategory.UGC_BATTLE || FindRun(request, entry.RaceId) is not { } found)
            return new RacePayment();
        (StationDocument station, StationRace race) = found;
        Stations stations = request.Service<Stations>();
        // Both lists have to be ready before the counters rise and the challenge is finished
        // below, since the first-time rewards depend on counters that are still at 0.
        List<SimpleItem> items = RacePayment.Together(Rewards(request, entry)),
            challenge = request.Service<StationChallenge>().Rewards(station, entry);
        // The prefecture's experience is held back from the player and goes to Learn as a sum,
        // which is 0 if no row brought any. It stays in items, so the payment still lists it.
        payout.Give(entry, [.. items.Where(item => item.itemId != PrefectureExp), .. challenge]);
        stations.Learn(stations.PrefectureOf(station), items.Where(item => item.itemId == PrefectureExp).Sum(item => item.quantity));
        request.Service<StationChallenge>().Finish(station, entry);
        request.Service<StampRally>().Finish(station, entry);
        // Has to come before UGC_FIRST_JOIN is counted, as IsNew reads that counter. The other way
        // round the bonus would never be used up, and each new race of the day would be doubled.
        if (IsNew(request, station, race))
            request.Counters.Use(FirstBonus, request.Calendar.Window("day", entry.At).Period);
        // Counted for any battle, finished or not: from here on the race is no longer new to the
        // player.
        request.Counters.Use(FirstOf(station, race, Definitions.RaceRewardType.UGC_FIRST_JOIN), Counters.Ever);
        request.Counters.Use("station.play", Counters.Ever);
        // Counted only on success, so a player who gave up or lost can still earn these first-time
        // rewards in a later run.
        if (entry.HasFinished)
            request.Counters.Use(FirstOf(station, race, Definitions.RaceRewardType.UGC_FIRST_COMPLETE), Counters.Ever);
        if (entry.HasWon)
        {
            request.Counters.Use(FirstOf(station, race, Definitions.RaceRewardType.UGC_FIRST_WIN), Counters.Ever);
            request.Counters.Use("station.win", Counters.Ever);
        }
        Write(request, station, race, entry);
        request.Service<RaceMachines>().KeepBest(BestOf(race), entry);
        // An unfinished run still calls Teach, but with 0.
        return new RacePayment
        {
            Items = items,
            Challenge = challenge,
            Exp = payout.Teach(entry.HasFinished ? Server.Economy.Int("player.expOther.station") : 0),
        };
    }

    /// <summary>The course that a new race may use: an own finished one, or one that everybody knows.</summary>
    public static (Course Course, int Laps, bool IsOwn) CourseOf(Request request, int raceCourseId, int ownCourseId)
    {
        // An own course wins over the other id: raceCourseId is looked at only when ownCourseId is
        // 0, and then it has to be in the catalogue.
        if (ownCourseId == 0)
        {
            return RaceCatalogue.Default.Courses.TryGetValue(raceCourseId, out CatalogueCourse? known)
                ? (known.Record(), known.Laps, false)
                : throw new Refusal(ErrorCode.GAME_UGC_NOT_FOUND_MY_COURSE);
        }
        (Course course, int laps) = request
            .Service<Courses>()
            .ToRace(ownCourseId, ErrorCode.GAME_UGC_NOT_FOUND_MY_COURSE, ErrorCode.GAME_UGC_TEMPORARY_MY_COURSE);
        return (course, laps, true);
    }

    /// <summary>
    /// Unknown rule ids are refused first, so the machine is measured only against known ones. Only
    /// the part rules are tested here; the skill rules go to RaceMachines.Own with the plan.
    /// </summary>
    public static void CheckRules(Request request, long machineId, RuleSet rules)
    {
        request.Require(rules.IsKnown, ErrorCode.GAME_UGC_INVALID_REGULATION_GROUP_ID);
        request.Require(
            !PartRules.Check(request.Service<Machines>().Record(MachineOf(request, machineId)), rules.Parts).isViolateRegulation,
            ErrorCode.GAME_UGC_MACHINE_NOT_FILLED_REGULATION
        );
    }

    /// <summary>
    /// Searches under the player's own id, so the number of somebody else's machine counts as not
    /// found.
    /// </summary>
    public static MachineDocument MachineOf(Request request, long id) =>
        request.Store.Find<MachineDocument>(request.UserId, id) ?? throw new Refusal(ErrorCode.GAME_UGC_NOT_FOUND_MACHINE);

    private EntryDocument Enter(
        Request request,
        StationDocument station,
        StationRace race,
        int category,
        long machineId,
        int battery,
        List<SimpleItem> price
    )
    {
        // Comes before the keeper is chosen and the entry made, so a machine against the rules
        // costs the player nothing.
        CheckRules(request, machineId, race.Rules);
        // A race with a stored machine is driven by that one under the host's name. Otherwise the
        // station's person drives, with a choice limited to sheets that keep the part rules and
        // awake unless the race forbids awakening, so the keeper obeys the rules as the player
        // does.
        Starter keeper = race.Machine is { } machine
            ? machine.Starter(request.Service<Stations>().HostName(station))
            : Server.People.Starter(
                Server.People.All[station.Person],
                race.Course,
                race.Laps,
                allowed: sheet => PartRules.Keeps(sheet, race.Rules.Parts),
                isAwake: race.AwakeningRule != SkillRules.NoAwakening
            );
        if (station.Host == request.UserId)
            keeper = keeper with { Name = station.Name, Machine = Unnamed(keeper.Machine) };
        // The id written here is what Rewards, Pay and Like later search by. The battery's price
        // is added to the price of the race itself.
        return request
            .Service<RaceEntries>()
            .Enter(
                new RacePlan
                {
                    Category = category,
                    RaceId = IdOf(race),
                    Name = NameOnPage(request, station, race),
                    Course = race.Course,
                    Laps = race.Laps,
                    Own = request.Service<RaceMachines>().Own(machineId, battery, BestOf(race), rules: race.Rules.Skills),
                    Rivals = [keeper],
                    StartLane = ChoiceDocument.StartLane(request, category),
                    Price = [.. price, .. RaceMachines.BatteryPrice(battery)],
                }
            );
    }

    /// <summary>While an event is on, or its results are, the race goes by its name.</summary>
    private static string NameOnPage(Request request, StationDocument station, StationRace race) =>
        request.Service<Stations>().EventOf(station, race) is { } timed
        && timed.Start <= request.Now
        && TournamentCommands.IsSeen(request, station, timed)
            ? timed.Name
            : race.Name;

    /// <summary>Whoever races against his own earlier machine has to be told from it: it drives for the station, and a profile stands for
    /// the player in a race.</summary>
    private static Machine Unnamed(Machine machine)
    {
        // The name is cleared on a copy made through JSON, so the machine handed in keeps its
        // profileId.
        Machine copy = Json.Read<Machine>(Json.WriteBytes(machine))!;
        copy.profileId = "";
        return copy;
    }

    /// <summary>Counts a run in the station's log, and in its event while one is open.</summary>
    private static void Write(Request request, StationDocument station, StationRace race, EntryDocument entry)
    {
        Stations stations = request.Service<Stations>();
        StationLogDocument log = stations.Log(station);
        RaceLog runs = log.Of(race.Id);
        // 0 stands for an unfinished run, and the tests for time > 0 below keep it out of the
        // finishes and the event.
        int time = entry.HasFinished ? entry.OwnRow.time : 0;
        runs.Plays++;
        // Own runs are counted in Plays as well, so runs by guests are Plays less OwnPlays.
        runs.OwnPlays += station.Host == request.UserId ? 1 : 0;
        runs.Finishes += time > 0 ? 1 : 0;
        // The keeper may have been faster.
        foreach (RaceResultMachine row in entry.Ranked)
            if (row.startLane == entry.OwnLane)
                runs.Improve(row.time, row.name, request.Player.ProfileId);
            else
                runs.Improve(row.time, stations.HostName(station), stations.HostProfile(station));
        // The event has to be open at the time of the entry, but the result may arrive later, up
        // to CountingEnd. A run entered just before the close still counts if it is paid in time.
        if (
            time > 0
            && stations.EventOf(station, race) is { } timed
            && timed.IsOpen(entry.At)
            && request.Now < timed.CountingEnd
            && TournamentCommands.Counts(request, station, timed)
        )
        {
            Board board = stations.EventBoard(station, race, timed);
            if (board.Result is not null)
                runs.ReturnTo(timed);
            board.Improve(time);
            TravellerDocument traveller = stations.Traveller;
            StationTicket ticket = new(race.Id, timed.Start, timed.CountingEnd);
            // The ticket was made just now, so Contains has to compare by value. Further runs in
            // the same event add nothing and save no traveller; an event with another start gets a
            // ticket of its own.
            if (!traveller.Events.Contains(ticket))
            {
                traveller.Events.Add(ticket);
                request.Store.Save(traveller);
            }
        }
        // Saved after the event part, because that can still change the runs inside this log.
        request.Store.Save(log);
        // Battles grow a station only through guests; the keeper's own runs do so in EnterFree, up
        // to the daily limit.
        if (station.Host != request.UserId)
            stations.Grow(station, "guestPlay");
    }

    /// <summary>A day's first races at places that are new to the player bring twice as much for the place.</summary>
    public static int BonusesLeft(Request request, long now) =>
        Math.Max(
            0,
            request.Server.Economy.Int("stations.firstBonuses")
                - (int)request.Counters.Used(FirstBonus, request.Calendar.Window("day", now).Period)
        );

    /// <summary>Its first rewards are still to be had.</summary>
    public static bool IsNew(Request request, StationDocument station, StationRace race) =>
        station.Host != request.UserId
        && request.Counters.Used(FirstOf(station, race, Definitions.RaceRewardType.UGC_FIRST_JOIN), Counters.Ever) == 0;

    /// <summary>
    /// For host 77 and slot 2 this is "station.like:77.2"; at a station without a host, race 42
    /// gives "station.like:42". A race made again in the same slot therefore shares the day's like.
    /// </summary>
    public static string LikeOf(StationDocument station, StationRace race) => $"station.like:{PlaceOf(station, race)}";

    /// <summary>
    /// The type at the end gives joining, finishing and winning a counter each, so that one can be
    /// used up while the others are still open.
    /// </summary>
    private static string FirstOf(StationDocument station, StationRace race, int type) => $"station.first:{PlaceOf(station, race)}:{type}";

    /// <summary>Under this a race counts where something comes once. A keeper can delete a race and make it again, and the station, too:
    /// the place among his races counts.</summary>
    public static string PlaceOf(StationDocument station, StationRace race) =>
        station.Host == 0 ? $"{race.Id}" : $"{station.Host}.{race.Slot}";

    /// <summary>0 for a race elsewhere.</summary>
    internal static long NumberOf(string raceId) =>
        raceId.Split(':') is ["station", var number] && long.TryParse(number, out long id) ? id : 0;

    /// <summary>
    /// An id of another form becomes 0 in NumberOf and is searched for as that number; callers have
    /// to be ready for null.
    /// </summary>
    private static (StationDocument Station, StationRace Race)? Find(Request request, string raceId) =>
        request.Service<Stations>().FindRace(NumberOf(raceId));

    /// <summary>Also one that was removed while a guest was in it.</summary>
    private static (StationDocument Station, StationRace Race)? FindRun(Request request, string raceId) =>
        Find(request, raceId)
        ?? (
            request.Service<Stations>().Find(StationRace.StationOf(NumberOf(raceId))) is { } station
            && station.Removed.Find(race => IdOf(race) == raceId) is { } removed
                ? (station, removed)
                : null
        );
}
