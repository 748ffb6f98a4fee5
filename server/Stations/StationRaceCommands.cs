/*
 * Lets keepers fill the race slots of their station, choose the race in front, change texts and
 * hold events, and tells players about rules, machines and rankings. Commands that change a race
 * find it through Own, which refuses anyone but the keeper, then make their checks, change the
 * StationDocument and save it. Create needs a finished test run that was noted in the player's
 * TravellerDocument before. Hold puts an event on a race and a ticket for it in that same
 * document; an earlier event is settled through PayEvent before Hold replaces it or Delete removes
 * its race.
 */
using Tavrin.Server.Garage;
using Tavrin.Server.Races;

namespace Tavrin.Server.Stations;

/// <summary>The races of a station: their slots, rules, texts and events.</summary>
public sealed class StationRaceCommands : CommandGroup
{
    /// <summary>
    /// Both are seconds. SoonestEvent is how far a start may lie in the past, ten minutes, and
    /// LatestEvent how far ahead, 14 days.
    /// </summary>
    private const long SoonestEvent = 600,
        LatestEvent = 14 * 86400;

    /// <summary>Lines of an event's ranking that are sent.</summary>
    private const int MostRanked = 200;

    [Command("ugc/raceSlotList", Reads = true)]
    public ApiTavrinResponseUgcRaceSlotList Slots(Request request, ApiTavrinRequestUgcRaceSlotList body)
    {
        StationDocument station = request.Service<Stations>().Get(body.stationId);
        // While this holds, the slots are sent as if they were empty, though the races stay in the
        // document.
        bool isCleared = Server.Stations.AwaitedAt(station, request.Now) is not null;
        return new ApiTavrinResponseUgcRaceSlotList
        {
            raceSlotList =
            [
                .. Enumerable
                    .Range(1, StationRules.Slots)
                    .Select(slot =>
                    {
                        // Slots without a race are sent too, with an empty raceInfo and the level
                        // that opens them.
                        StationRace? race = station.Races.Find(race => race.Slot == slot);
                        return new UgcRaceSlot
                        {
                            slot = slot,
                            releaseLevel = ReleaseLevel(slot),
                            isHome = race is not null && race.Id == station.Shown,
                            raceInfo = race is null || isCleared ? [] : [request.Service<StationRecords>().Race(station, race)],
                        };
                    }),
            ],
        };
    }

    [Command("ugc/create")]
    public ApiTavrinResponseUgcCreate Create(Request request, ApiTavrinRequestUgcCreate body)
    {
        Stations stations = request.Service<Stations>();
        StationDocument station = stations.Own(body.stationId, ErrorCode.GAME_UGC_NON_OWNER);
        // The range is tested first because ReleaseLevel throws for a slot that no level opens.
        request.Require(
            body.slot is >= 1 and <= StationRules.Slots && station.Level >= ReleaseLevel(body.slot),
            ErrorCode.GAME_UGC_INVALID_SLOT
        );
        request.Require(!station.Races.Exists(race => race.Slot == body.slot), ErrorCode.GAME_UGC_RACE_INFO_EXIST);
        CheckTexts(request, body.name, body.description);
        RuleSet rules = new(
            body.regulationGroupIdBody,
            body.regulationGroupIdMotor,
            body.regulationGroupIdChassis,
            body.regulationGroupIdRoller,
            body.regulationGroupIdBodySkill,
            body.regulationGroupIdAwakeningSkill
        );
        StationRaces.CheckRules(request, body.machineId, rules);
        // The test run must have been the same race, and the course must not have changed since.
        (Course course, int laps, bool isOwn) = StationRaces.CourseOf(request, body.raceCourseId, body.myCourseId);
        TravellerDocument traveller = stations.Traveller;
        // The entry's number is taken from the stored test, so the comparison turns on the rest:
        // courses, rules, machine and track. Records compare by value, and a course that was
        // rebuilt since the test gives another track and so no match. Without a stored test the
        // comparison fails too.
        StationTest wanted = new(
            traveller.Test?.EntryId ?? 0,
            body.raceCourseId,
            body.myCourseId,
            rules,
            body.machineId,
            Courses.TrackOf(course)
        );
        // Two things are needed: the stored test is for just this race, and its entry can still be
        // found and reached the finish.
        request.Require(
            traveller.Test == wanted && request.Service<RaceEntries>().Find(wanted.EntryId) is { HasFinished: true },
            ErrorCode.GAME_UGC_NOT_FOUND_TEST_RACE
        );
        // A test run is good for one race; the next one needs a new run.
        traveller.Test = null;
        request.Store.Save(traveller);

        // The third race of station 42 gets 42 x 1000 + 3 = 42003, from which StationOf reads 42
        // again. LastRace isn't lowered when a race is deleted, so a new race doesn't take over
        // the number, and with it the log, of an old one.
        StationRace race = new()
        {
            Id = station.Id * 1000 + ++station.LastRace,
            Slot = body.slot,
            Name = body.name.Trim(),
            Text = body.description,
            Course = course,
            Laps = laps,
            IsOwnCourse = isOwn,
            Rules = rules,
            Machine = request.Service<Machines>().Copy(StationRaces.MachineOf(request, body.machineId), rules.Skills),
        };
        station.Races.Add(race);
        // The count is taken after the race was added, so 1 means that it is the first, and it
        // goes in front by itself.
        station.Shown = station.Races.Count == 1 ? race.Id : station.Shown;
        request.Store.Save(station);
        Server.People.Expect(course, laps);
        request
            .Service<Rooms>()
            .Tell(
                $"station:{station.Id}",
                "ugcAnnounce",
                "TEXT_ID_STATION_NEWS_RACE",
                new Dictionary<string, object> { ["insertText"] = race.Name }
            );
        return new ApiTavrinResponseUgcCreate();
    }

    [Command("ugc/delete")]
    public ApiTavrinResponseUgcDelete Delete(Request request, ApiTavrinRequestUgcDelete body)
    {
        (StationDocument station, StationRace race) = Own(request, body.ugcId);
        // CountingEnd lies a while after the finish, so a race can't be deleted while its event is
        // still to come, running or being counted.
        request.Require(race.Event is null || request.Now >= race.Event.CountingEnd, ErrorCode.GAME_UGC_DELETE_NOT_ALLOWED);
        // This has to come while the race still carries its event: the entry made for Removed
        // keeps just the number and the slot.
        request.Service<Stations>().PayEvent(station, race);
        station.Races.Remove(race);
        // TakeLast leaves room for the new entry, so the list holds no more than
        // StationRules.Slots entries and the oldest falls out first.
        station.Removed = [.. station.Removed.TakeLast(StationRules.Slots - 1), new StationRace { Id = race.Id, Slot = race.Slot }];
        if (station.Shown == race.Id)
        {
            // The first race that is left moves to the front; 0 if there is none.
            station.Shown = station.Races.FirstOrDefault()?.Id ?? 0;
            request.Service<StampRally>().Announce(false);
        }
        request.Store.Save(station);
        return new ApiTavrinResponseUgcDelete();
    }

    [Command("ugc/recommendation")]
    public ApiTavrinResponseUgcRecommendation Show(Request request, ApiTavrinRequestUgcRecommendation body)
    {
        (StationDocument station, StationRace race) = Own(request, body.ugcId);
        // The comparison must come before Shown is set, or a change would go unnoticed. Choosing
        // the race that is already in front announces nothing.
        if (station.Shown != race.Id)
            request.Service<StampRally>().Announce(false);
        station.Shown = race.Id;
        request.Store.Save(station);
        return new ApiTavrinResponseUgcRecommendation();
    }

    [Command("ugc/updateDescription")]
    public ApiTavrinResponseUgcUpdateDescription Describe(Request request, ApiTavrinRequestUgcUpdateDescription body)
    {
        (StationDocument station, StationRace race) = Own(request, body.ugcId);
        // CheckTexts wants a name as well, so the race's present one goes along; the description
        // is what is new.
        CheckTexts(request, race.Name, body.description);
        if (body.type == Definitions.Ugc.DESCRIPTION_TYPE_RACE)
        {
            race.Text = body.description;
        }
        else
        {
            // An unknown type and a race without an event are refused with the same code. Past
            // this point race.Event is there.
            request.Require(
                body.type == Definitions.Ugc.DESCRIPTION_TYPE_EVENT && race.Event is not null,
                ErrorCode.GAME_UGC_INVALID_DESCRIPTION_TYPE
            );
            race.Event.Text = body.description;
        }
        request.Store.Save(station);
        return new ApiTavrinResponseUgcUpdateDescription();
    }

    /// <summary>
    /// Makes the same checks as Create and Hold, so a client can try texts before it sends them.
    /// Nothing is stored, and a bad text comes back as a refusal.
    /// </summary>
    [Command("ugc/checkText", Reads = true)]
    public ApiTavrinResponseUgcCheckText Check(Request request, ApiTavrinRequestUgcCheckText body)
    {
        CheckTexts(request, body.name, body.description);
        return new ApiTavrinResponseUgcCheckText();
    }

    [Command("ugc/regulationList", Reads = true)]
    public ApiTavrinResponseUgcRegulationList Rules(Request request, ApiTavrinRequestUgcRegulationList body) =>
        new()
        {
            regulationBodyList = Groups(PartRules.Bodies),
            regulationMotorList = Groups(PartRules.Motors),
            regulationChassisList = Groups(PartRules.Chassis),
            regulationRollerList = Groups(PartRules.Rollers),
            regulationBodySkillList = Groups(SkillRules.BodySkills),
            regulationAwakeningSkillList = Groups(SkillRules.AwakeningSkills),
        };

    [Command("ugc/confirmRegulation", Reads = true)]
    public ApiTavrinResponseUgcConfirmRegulation Explain(Request request, ApiTavrinRequestUgcConfirmRegulation body)
    {
        // Parts and Skills leave out rules with number 0, so a group that the client sets to 0
        // adds nothing to the answer.
        RuleSet rules = new(
            body.regulationGroupIdBody,
            body.regulationGroupIdMotor,
            body.regulationGroupIdChassis,
            body.regulationGroupIdRoller,
            body.regulationGroupIdBodySkill,
            body.regulationGroupIdAwakeningSkill
        );
        return new ApiTavrinResponseUgcConfirmRegulation
        {
            partsRegulationList = PartRules.Find(rules.Parts),
            effectRegulationList = SkillRules.Find(rules.Skills),
            // Without a machine only the texts are wanted.
            checkResult =
                body.machineId == 0
                    ? []
                    : [PartRules.Check(request.Service<Machines>().Record(StationRaces.MachineOf(request, body.machineId)), rules.Parts)],
        };
    }

    /// <summary>
    /// The race is found through Stations, not Own, so players who don't keep the station can ask
    /// as well.
    /// </summary>
    [Command("ugc/detailInfo", Reads = true)]
    public ApiTavrinResponseUgcDetailInfo Detail(Request request, ApiTavrinRequestUgcDetailInfo body)
    {
        StationRace race = request.Service<Stations>().Race(body.ugcId).Race;
        return new ApiTavrinResponseUgcDetailInfo
        {
            partsRegulationList = PartRules.Find(race.Rules.Parts),
            effectRegulationList = SkillRules.Find(race.Rules.Skills),
        };
    }

    /// <summary>
    /// The check covers the rules for parts; the skill rules of the race don't enter into it.
    /// </summary>
    [Command("ugc/checkMachine", Reads = true)]
    public ApiTavrinResponseUgcCheckMachine CheckMachine(Request request, ApiTavrinRequestUgcCheckMachine body)
    {
        StationRace race = request.Service<Stations>().Race(body.ugcId).Race;
        return new ApiTavrinResponseUgcCheckMachine
        {
            checkResult = PartRules.Check(
                request.Service<Machines>().Record(StationRaces.MachineOf(request, body.machineId)),
                race.Rules.Parts
            ),
        };
    }

    /// <summary>
    /// Plans used up for today are left out, so a restCount of 0 means a plan without a daily
    /// limit. With 3 a day and 1 used it is 2. A fee's number is its position in the list counted
    /// from 1, and Hold turns it back into an index, so the order of the fees matters.
    /// </summary>
    [Command("ugc/timeAttackPlanList", Reads = true)]
    public ApiTavrinResponseUgcTimeAttackPlanList Plans(Request request, ApiTavrinRequestUgcTimeAttackPlanList body) =>
        new()
        {
            timeAttackPlanList =
            [
                .. Server
                    .Stations.OwnersPlans.Where(plan => !IsUsedUp(request, plan))
                    .Select(plan => new UgcTimeAttackPlan
                    {
                        timeAttackPlanId = plan.Id,
                        planType = plan.Type,
                        openedAt = Server.Stations.OpenFor(plan, request.Now).From,
                        closedAt = Server.Stations.OpenFor(plan, request.Now).Until,
                        timeAttackHour = plan.Hours,
                        timeAttackResultConfirmationHour = plan.ResultHours,
                        restCount = plan.PerDay == 0 ? 0 : plan.PerDay - UsesOf(request, plan),
                        costItem = plan.Costs,
                        timeAttackPlanFeeList =
                        [
                            .. plan.Fees.Select(
                                (fee, i) =>
                                    new UgcTimeAttackPlanFee
                                    {
                                        timeAttackPlanFeeId = i + 1,
                                        itemId = fee.itemId,
                                        rarity = fee.rarity,
                                        quantity = fee.quantity,
                                    }
                            ),
                        ],
                        rewardItemList = plan.Rewards.Records,
                        holdRewardItemList = plan.HostRewards,
                    }),
            ],
        };

    [Command("ugc/setTimeAttack")]
    public ApiTavrinResponseUgcSetTimeAttack Hold(Request request, ApiTavrinRequestUgcSetTimeAttack body)
    {
        Stations stations = request.Service<Stations>();
        (StationDocument station, StationRace race) = Own(request, body.ugcId);
        WorldStations.EventPlan? plan = Server.Stations.OwnersPlans.FirstOrDefault(plan => plan.Id == body.timeAttackPlanId);
        request.Require(plan is not null, ErrorCode.GAME_UGC_TIME_ATTACK_INVALID_PLAN_TYPE);
        // The list in Plans may be older than the last use, so the limit is tested again.
        request.Require(!IsUsedUp(request, plan), ErrorCode.GAME_UGC_TIME_ATTACK_PLAN_BUY_LIMIT);
        request.Require(
            body.timeAttackPlanFeeId >= 1 && body.timeAttackPlanFeeId <= plan.Fees.Count,
            ErrorCode.GAME_UGC_TIME_ATTACK_INVALID_PLAN_FEE
        );
        // This looks at all races of the station: a new event has to wait until the results of
        // every other one have ended, not just its counting.
        request.Require(
            station.Races.TrueForAll(other => other.Event is null || request.Now >= other.Event.ResultEnd),
            ErrorCode.GAME_UGC_ENABLE_TIME_ATTACK_EXIST
        );
        // With the clock at 100,000 a start may lie between 99,400 and 1,309,600. It must also
        // fall into the plan's open window, which gets the same ten minutes at its beginning but
        // none at its end. The "is var" always matches; it just names the window for the two tests
        // after it.
        request.Require(
            body.timeAttackStartAt >= request.Now - SoonestEvent
                && body.timeAttackStartAt <= request.Now + LatestEvent
                && Server.Stations.OpenFor(plan, request.Now) is var open
                && body.timeAttackStartAt >= open.From - SoonestEvent
                && body.timeAttackStartAt <= open.Until,
            ErrorCode.GAME_UGC_TIME_ATTACK_EXCEEDING_START_AT
        );
        CheckTexts(request, body.name, body.description);
        // Payment comes after all the checks, so a refused request costs nothing. The fee's number
        // was tested above and fits the list.
        request.Ledger.Pay([plan.Fees[body.timeAttackPlanFeeId - 1]]);
        // Counts towards the plan's daily limit, which IsUsedUp reads under the same key.
        request.Counters.Use(CounterOf(plan), request.Today);
        // An older event of this race may still have to be paid, and the assignment below would
        // overwrite it.
        stations.PayEvent(station, race);
        // The client counts the last second as its own.
        long finish = body.timeAttackStartAt - 1 + plan.Hours * 3600L;
        // A start at 100,000 with 2 hours gives a finish of 107,199. IsOpen leaves the finish
        // itself out, so 107,198 is the last open second. With 24 result hours ResultEnd is
        // 193,599, as it counts from the finish.
        race.Event = new StationEvent
        {
            PlanId = plan.Id,
            Name = body.name.Trim(),
            Text = body.description,
            Start = body.timeAttackStartAt,
            Finish = finish,
            ResultEnd = finish + plan.ResultHours * 3600L,
        };
        request.Store.Save(station);
        TravellerDocument traveller = stations.Traveller;
        // The ticket notes that the keeper held this event and hasn't been paid for it yet. It
        // carries its own start and end of counting, so these don't have to be read from the race,
        // which may be deleted or hold another event later.
        traveller.Events.Add(new StationTicket(race.Id, race.Event.Start, race.Event.CountingEnd));
        request.Store.Save(traveller);
        request
            .Service<Rooms>()
            .Tell(
                $"station:{station.Id}",
                "inviteUgcRace",
                plan.Type == Definitions.Ugc.TIME_ATTACK_PLAN_TYPE_TOURNAMENT
                    ? "TEXT_ID_STATION_TOURNAMENT_INVITATION"
                    : "TEXT_ID_STATION_EVENT_INVITATION",
                new Dictionary<string, object>
                {
                    ["insertText"] = race.Event.Name,
                    ["ugcId"] = race.Id,
                    ["startAt"] = race.Event.Start,
                    ["finishAt"] = race.Event.Finish,
                }
            );
        return new ApiTavrinResponseUgcSetTimeAttack();
    }

    [Command("ugc/timeAttackRanking/overallRank", Reads = true)]
    public ApiTavrinResponseUgcTimeAttackRankingOverallRank Ranking(Request request, ApiTavrinRequestUgcTimeAttackRankingOverallRank body)
    {
        (StationDocument station, StationRace race, StationEvent timed) = Event(request, body.ugcId);
        // The player's own line is worked out apart from the top 200, so a player further down
        // still gets a rank. Without a result it is null.
        Board board = request.Service<Stations>().EventBoard(station, race, timed);
        return new ApiTavrinResponseUgcTimeAttackRankingOverallRank
        {
            timeAttackRankList = [.. board.Top(MostRanked).Select(line => line.Time)],
            ownTimeAttackRank = board.Result is { } own ? board.Own(board.Place(own), own).Time : null,
        };
    }

    [Command("ugc/timeAttackRanking/remunerationContent", Reads = true)]
    public ApiTavrinResponseUgcTimeAttackRankingRemunerationContent Prizes(
        Request request,
        ApiTavrinRequestUgcTimeAttackRankingOverallRank body
    )
    {
        int planId = Event(request, body.ugcId).Event.PlanId;
        // The search goes through Plans, while Hold offers OwnersPlans. First throws if the number
        // is missing, so a plan must stay in the list as long as an event that names it can be
        // asked for.
        WorldStations.EventPlan plan = Server.Stations.Plans.First(plan => plan.Id == planId);
        return new ApiTavrinResponseUgcTimeAttackRankingRemunerationContent
        {
            rewardItemList = plan.Rewards.Records,
            holdRewardItemList = plan.HostRewards,
        };
    }

    /// <summary>
    /// Builds the whole ranking and takes the player's rank from it; 0 means that there is no
    /// result.
    /// </summary>
    [Command("ugc/timeAttackRanking/rankingSelfRank", Reads = true)]
    public ApiTavrinResponseUgcTimeAttackRankingSelfRank OwnRank(Request request, ApiTavrinRequestUgcTimeAttackRankingOverallRank body) =>
        new() { rank = Ranking(request, body).ownTimeAttackRank?.rank ?? 0 };

    /// <summary>
    /// Finds the race and its event for the ranking commands, and refuses the request if EventOf
    /// gives none.
    /// </summary>
    private static (StationDocument Station, StationRace Race, StationEvent Event) Event(Request request, long raceId)
    {
        Stations stations = request.Service<Stations>();
        (StationDocument station, StationRace race) = stations.Race(raceId);
        return (station, race, stations.EventOf(station, race) ?? throw new Refusal(ErrorCode.GAME_UGC_TIME_ATTACK_RANKING_NOT_OPEN));
    }

    /// <summary>
    /// Uses are counted under this key, so another format would start all of today's counts again
    /// from nothing.
    /// </summary>
    private static string CounterOf(WorldStations.EventPlan plan) => $"station.plan:{plan.Id}";

    private static int UsesOf(Request request, WorldStations.EventPlan plan) => (int)request.Counters.Used(CounterOf(plan), request.Today);

    /// <summary>
    /// A PerDay of 0 means no limit, and then the counter isn't read at all.
    /// </summary>
    private static bool IsUsedUp(Request request, WorldStations.EventPlan plan) => plan.PerDay > 0 && UsesOf(request, plan) >= plan.PerDay;

    /// <summary>
    /// Takes the first level that allows at least this many races, so Levels must be sorted
    /// upwards. If levels 1 to 3 allowed 1, 1 and 2 races, slot 2 would open at level 3. First
    /// throws if no level allows enough.
    /// </summary>
    private int ReleaseLevel(int slot) => Server.Stations.Levels.First(level => level.Races >= slot).Level;

    /// <summary>
    /// Stations of the people have Host 0, so their races are refused here like those of other
    /// players.
    /// </summary>
    private static (StationDocument Station, StationRace Race) Own(Request request, long raceId)
    {
        (StationDocument station, StationRace race) = request.Service<Stations>().Race(raceId);
        request.Require(station.Host == request.UserId, ErrorCode.GAME_UGC_NON_OWNER);
        return (station, race);
    }

    /// <summary>
    /// The first check that fails decides the error code. The length is that of the name as sent,
    /// before Create or Hold trims it, so blanks around it count.
    /// </summary>
    private static void CheckTexts(Request request, string name, string text)
    {
        request.Require(name.Length <= StationRules.LongestRaceName, ErrorCode.GAME_UGC_NAME_MAX_LENGTH);
        request.Require(Texts.IsName(name), ErrorCode.GAME_UGC_NAME_CONTAINS_NG_WORD);
        request.Require(text.Length <= StationRules.LongestText, ErrorCode.GAME_UGC_DESCRIPTION_MAX_LENGTH);
        request.Require(Texts.IsAllowed(text, severalLines: true), ErrorCode.GAME_UGC_DESCRIPTION_CONTAINS_NG_WORD);
    }

    /// <summary>
    /// Parts and skills keep their rules in different types, hence two overloads; both send just
    /// number and name, in the order of the list.
    /// </summary>
    private static List<RaceRegulationGroup> Groups(IReadOnlyList<RaceRegulationDetail> rules) =>
        [.. rules.Select(static rule => Group(rule.raceRegulationGroupId, rule.name))];

    private static List<RaceRegulationGroup> Groups(IReadOnlyList<RaceRegulationEffect> rules) =>
        [.. rules.Select(static rule => Group(rule.raceRegulationGroupId, rule.name))];

    private static RaceRegulationGroup Group(int id, string name) => new() { raceRegulationGroupId = id, name = name };
}
