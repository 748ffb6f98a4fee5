/*
 * Answers the season cup's requests by reading the player's season card, the current week and the
 * plan from Seasons, and the single races from RaceEntries, and filling response records from
 * them. The class keeps no state of its own between calls. Entering a machine and asking for a
 * season's result change the player's data, the latter paying the rewards once. Schedule builds
 * the timetable rows for each season card, and Badges tells the footer what waits, taking care not
 * to touch the current card while an older season is still open.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Server.Missions;

namespace Tavrin.Server.Races;

/// <summary>The season cup's screens: standing, timetable, entry, rankings and results.</summary>
public sealed class SeasonCommands : CommandGroup, IBadges
{
    /// <summary>
    /// Limits the unseen races in one answer of Unconfirmed; those in entries.Left come on top of
    /// it.
    /// </summary>
    private const int MostUnconfirmed = 12;

    /// <summary>
    /// Gathers the cup's main screen. When the week has already ended by the clock, it also asks
    /// the server to catch up on season runs, without waiting for them, so this answer still
    /// describes the week that was read.
    /// </summary>
    [Command("season/info", Reads = true)]
    public ApiTavrinResponseSeasonInfo Info(Request request)
    {
        Seasons seasons = request.Service<Seasons>();
        SeasonCardDocument card = seasons.Card;
        seasons.CloseTold();
        SeasonWeek week = seasons.Now;
        // Where only a script moves the clock, nothing begins by itself.
        if (week.End <= request.Now)
            request.Server.SeasonRuns.CatchUpAsync();
        SeasonPlan plan = seasons.Plan;
        List<SeasonSlot> slots = seasons.Slots(card, week);
        // Place 0 stands for a player without a place.
        int place = seasons.HasPlaces(card) ? seasons.Place(card) : 0;
        (int Promoted, int Demoted) lines = plan.Lines(card.Class);
        // The points still missing are measured against the last line above the promotion line:
        // with 500 points there and 420 of one's own, 80 remain, and never less than 0. A
        // promotion line of 0 means nobody rises, so the board isn't asked. A missing best time or
        // next race is sent as -1. A reward with two items becomes two rows with the same points.
        return new ApiTavrinResponseSeasonInfo
        {
            seasonId = week.Id,
            seasonDisplayNumber = week.Id,
            firstAt = week.Start,
            lastAt = week.End,
            finalAggregateStartAt = week.CountingAt,
            classLevel = plan.Classes[card.Class].Record,
            classRanking =
            [
                new SeasonClassRankingTop
                {
                    // The change of class is a difference of places in the row of classes: above 0
                    // for a rise, below 0 for a fall, 0 for staying.
                    rank = place,
                    rankingPromotedLine = lines.Promoted,
                    rankingDemotedLine = lines.Demoted,
                    seasonClassLevelUp = seasons.NextClass(card) - card.Class,
                },
            ],
            racerPoint = card.RacerPoint,
            remainingRacerPointToNextLevel =
                lines.Promoted == 0 ? 0 : Math.Max(0, (int)seasons.ClassBoard(card).Top(lines.Promoted)[^1].Result - card.RacerPoint),
            isExistNextClassLevel = card.Class < plan.Classes.Count - 1,
            seasonPoint = card.Miles,
            numberOfJoinedRace = card.Runs,
            numberOfFirstPlace = card.Wins,
            continuousPrizeCount = card.Streak,
            maxContinuousPrizeCount = card.BestStreak,
            bestTime = card.BestTime > 0 ? card.BestTime : -1,
            courseRecord = (int)request.Service<CourseRecords>().Of(week.Course, week.Course.CourseId).Result,
            remainingScheduleNum = slots.Count(slot => slot.StartAt > request.Now),
            allScheduleNum = slots.Count,
            missionCampaignId = Server.Missions.Campaigns.Find(campaign => campaign.Resets == "season")?.Id ?? 0,
            raceIndex = seasons.Next?.Index ?? -1,
            unachievedSeasonRewardList =
            [
                .. plan
                    .MileRewards.Where(reward => reward.point > card.Miles)
                    .SelectMany(reward => reward.itemList, (reward, item) => new PointReward { point = reward.point, itemList = [item] }), // a row shows one
            ],
            requiredConfirmSeasonIdList = [.. seasons.Unseen.Select(unseen => (int)unseen.Id)],
            regulationCategoryList = PartRules.Categories(plan.RulesOf(week.Id)),
        };
    }

    [Command("race/official/raceList", Reads = true)]
    public ApiTavrinResponseRaceOfficialRaceList Races(Request request)
    {
        Seasons seasons = request.Service<Seasons>();
        // After the last race of a season there is no next slot; the season's last one is shown
        // instead, so the list has a race in it.
        SeasonSlot next = seasons.Next ?? seasons.Slots(seasons.Card, seasons.Now)[^1];
        return new ApiTavrinResponseRaceOfficialRaceList
        {
            issetAutoEntry = seasons.Card.Machine is not null,
            startLaneAutoEntry = seasons.Card.Machine is null ? 0 : ChoiceDocument.StartLane(request, Definitions.RaceCategory.OFFICIAL),
            raceList = [SeasonRaces.Info(request, seasons.Now, next)],
            practiceRaceList = [.. PracticeCommands.Races(request)],
        };
    }

    /// <summary>
    /// The happening is raised after the entry, so an entry that throws doesn't count as one.
    /// </summary>
    [Command("race/official/autoEntry/save")]
    public ApiTavrinResponseRaceOfficialAutoEntrySave Enter(Request request, ApiTavrinRequestRaceOfficialAutoEntrySave body)
    {
        request.Service<Seasons>().Enter(body.machineId);
        request.Happenings.Raise("season.entry");
        return new ApiTavrinResponseRaceOfficialAutoEntrySave();
    }

    /// <summary>
    /// Shows the machine as the card holds it from its entry, not as it may have been changed
    /// since. Without an entry an empty machine is sent rather than null.
    /// </summary>
    [Command("race/official/autoEntry/machineInfo", Reads = true)]
    public ApiTavrinResponseRaceOfficialAutoEntryMachineInfo Machine(Request request)
    {
        SeasonCardDocument card = request.Service<Seasons>().Card;
        return new ApiTavrinResponseRaceOfficialAutoEntryMachineInfo
        {
            machine = card.Machine ?? new Machine(),
            customizeInstanceList = card.Customizes,
            styleLevelOverLimitCount = card.OverLimit,
        };
    }

    /// <summary>
    /// Lists the current season and the one directly before it, newest first. In season 12 these
    /// are 12 and 11; a card of season 10 is left out even if there is none for 11. An earlier
    /// season without rows disappears, while the current one stays even when empty.
    /// </summary>
    [Command("season/raceList", Reads = true)]
    public ApiTavrinResponseSeasonRaceList Timetable(Request request)
    {
        Seasons seasons = request.Service<Seasons>();
        var cards = seasons
            .Cards.Where(card => card.Id == seasons.Card.Id || card.Id == seasons.Card.Id - 1)
            .OrderByDescending(card => card.Id)
            .ToList();
        return new ApiTavrinResponseSeasonRaceList
        {
            raceList =
            [
                .. cards
                    .Select(card =>
                    {
                        SeasonWeek week = seasons.Plan.Season((int)card.Id);
                        return new SeasonRace
                        {
                            seasonDisplayNumber = week.Id,
                            firstAt = week.Start,
                            lastAt = week.End,
                            tab =
                                card == seasons.Card
                                    ? Definitions.Season.RACE_LIST_TAB_CURRENT_SEASON
                                    : Definitions.Season.RACE_LIST_TAB_PREVIOUS_SEASON,
                            laneCount = week.Course.Lanes,
                            raceScheduleList = Schedule(request, card, week),
                        };
                    })
                    .Where(static season =>
                        season.raceScheduleList.Count > 0 || season.tab == Definitions.Season.RACE_LIST_TAB_CURRENT_SEASON
                    ),
            ],
        };
    }

    /// <summary>
    /// Collects the races whose end the player hasn't confirmed, and those that still wait for
    /// their start.
    /// </summary>
    [Command("race/unconfirmed", Reads = true)]
    public ApiTavrinResponseRaceUnconfirmed Unconfirmed(Request request)
    {
        Seasons seasons = request.Service<Seasons>();
        bool hasSeason = seasons.IsReadable; // each start of the game asks here
        // The card is read only for what reading it sets going, and its value is dropped. This has
        // to come before the entries are looked at, so that they are seen as it leaves them.
        if (hasSeason)
            _ = seasons.Card;
        RaceEntries entries = request.Service<RaceEntries>();
        // Only the last unseen races are taken, so a long absence doesn't flood the answer: of 30
        // the final 12 remain. If the season can't be read, just the left entries are listed.
        List<EntryDocument> open = [.. entries.Left, .. hasSeason ? entries.Unseen.TakeLast(MostUnconfirmed) : []];
        // The first two lists run in step: the same entries in the same order, once as record and
        // once as result.
        return new ApiTavrinResponseRaceUnconfirmed
        {
            raceUnconfirmedList = [.. open.Select(entry => entry.Record())],
            raceUnconfirmedResultList = [.. open.Select(entry => entry.Result())],
            raceWaitingStartList = [.. entries.All.Where(entry => entry.IsWaitingForStart).Select(entry => entry.Record())],
        };
    }

    /// <summary>The first look at a finished season gives its rewards; they are shown until it was seen to its end.</summary>
    [Command("season/result")]
    public ApiTavrinResponseSeasonResult Result(Request request, ApiTavrinRequestSeasonResult body)
    {
        Seasons seasons = request.Service<Seasons>();
        SeasonPlan plan = seasons.Plan;
        SeasonCardDocument? card = request.Store.Find<SeasonCardDocument>(request.UserId, body.seasonId);
        // A result exists only for a season before the current one in which the player ran at
        // least one race; any other number ends in the error.
        request.Require(card is not null && card.Id < seasons.Card.Id && card.Runs > 0, ErrorCode.GAME_SEASON_NOT_FOUND_USER_SEASON_RESULT);
        SeasonWeek week = plan.Season((int)card.Id);
        int next = seasons.NextClass(card);
        (List<SimpleItem> first, List<SimpleItem> usual) = seasons.Rewards(card);
        // A season already shown is only read: nothing is given or saved for it again.
        if (!card.Shown)
        {
            // ToldAt of 0 marks rewards that weren't given yet. Saving the card with a new ToldAt
            // below is what keeps the next call from paying again, so the two belong together.
            if (card.ToldAt == 0)
            {
                request.Ledger.Give(first.Concat(usual));
                seasons.CountFirstPlace(card);
            }
            // The later of the two moments is kept, so the mark never lies before the last login:
            // with the clock at 1000 and a login at 1200 it becomes 1200.
            card.ToldAt = Math.Max(request.Now, request.Player.LastLogin); // the clock may have gone back since
            request.Store.Save(card);
        }
        // The rewards are listed on every call, also when they were given earlier; isReceiving
        // tells whether the season still has to be seen to its end.
        return new ApiTavrinResponseSeasonResult
        {
            seasonId = week.Id,
            seasonDisplayNumber = week.Id,
            firstAt = week.Start,
            lastAt = week.End,
            raceName = week.Name,
            startClassLevel = plan.Classes[card.Class].Record,
            endClassLevel = plan.Classes[next].Record,
            seasonClassLevelUp = next - card.Class,
            racerPoint = card.RacerPoint,
            seasonPoint = card.Miles,
            numberOfJoinedRace = card.Runs,
            numberOfFirstPlace = card.Wins,
            maxContinuousPrizeCount = card.BestStreak,
            userName = request.Player.Name,
            bestTime = card.BestTime > 0 ? card.BestTime : -1,
            rank = seasons.TimePlace(card),
            racerPointRank = seasons.Place(card),
            isReceiving = card.Shown ? 0 : 1,
            receivingNewBestRewardItemList = RacePayment.Together(first),
            receivingRacerRewardItemList = RacePayment.Together(usual),
        };
    }

    /// <summary>
    /// The player's class by racer points, with the requested pages from the top or around the own
    /// place.
    /// </summary>
    [Command("season/classRankingList", Reads = true)]
    public ApiTavrinResponseSeasonClassRankingList ClassRanking(Request request, ApiTavrinRequestSeasonClassRankingList body)
    {
        Seasons seasons = request.Service<Seasons>();
        SeasonCardDocument card = seasons.Card;
        SeasonWeek week = seasons.Now;
        Board board = seasons.ClassBoard(card);
        // The own place is looked up even when places don't count yet, because the pages need it
        // to find the lines around the player.
        int own = board.Place(card.RacerPoint);
        bool hasPlaces = seasons.HasPlaces(card);
        (int Promoted, int Demoted) lines = seasons.Plan.Lines(card.Class);
        (List<SeasonClassRanking>? top, List<SeasonClassRanking>? near) = board.Pages(own, body.searchList, Line);
        return new ApiTavrinResponseSeasonClassRankingList
        {
            name = week.Name,
            seasonDisplayNumber = week.Id,
            firstAt = week.Start,
            lastAt = week.End,
            isAggregating = request.Now >= week.CountingAt,
            classLevel = seasons.Plan.Classes[card.Class].Record,
            rankingPromotedLine = lines.Promoted,
            rankingDemotedLine = lines.Demoted,
            seasonClassLevelUp = seasons.NextClass(card) - card.Class,
            ownRanking = Line(board.Own(own, card.RacerPoint)),
            topRankingList = top,
            peripheralRankingList = near,
        };

        // While the player has no place, every line gets rank 0, not just the own one; the order
        // of the lines stays.
        SeasonClassRanking Line(BoardLine line) =>
            new()
            {
                rank = hasPlaces ? line.Place : 0,
                racerPoint = (int)line.Result,
                profileId = line.ProfileId,
                userName = line.Name,
                userDisplayData = line.Display,
            };
    }

    /// <summary>
    /// The same screen by best time, among everybody.
    /// </summary>
    [Command("season/nationalRankingList", Reads = true)]
    public ApiTavrinResponseSeasonNationalRankingList NationalRanking(Request request, ApiTavrinRequestSeasonNationalRankingList body)
    {
        Seasons seasons = request.Service<Seasons>();
        SeasonWeek week = seasons.Now;
        Board board = seasons.TimeBoard(seasons.Card);
        // Unlike points, a best time may be missing. Place 0 then stands for not ranked, and -1
        // goes out as the time.
        int own = seasons.Card.BestTime > 0 ? board.Place(seasons.Card.BestTime) : 0;
        (List<TimeAttackRank>? top, List<TimeAttackRank>? near) = board.Pages(own, body.searchList, line => line.Time);
        return new ApiTavrinResponseSeasonNationalRankingList
        {
            name = week.Name,
            seasonDisplayNumber = week.Id,
            firstAt = week.Start,
            lastAt = week.End,
            isAggregating = request.Now >= week.CountingAt,
            ownRanking = board.Own(own, own > 0 ? seasons.Card.BestTime : -1).Time,
            topRankingList = top,
            peripheralRankingList = near,
        };
    }

    [Command("season/nationalRankingRewardList", Reads = true)]
    public ApiTavrinResponseSeasonNationalRankingRewardList NationalPrizes(Request request)
    {
        SeasonWeek week = request.Service<Seasons>().Now;
        return new ApiTavrinResponseSeasonNationalRankingRewardList
        {
            name = week.Name,
            seasonDisplayNumber = week.Id,
            firstAt = week.Start,
            lastAt = week.End,
            rewardItemList = request.Service<Seasons>().TimeRewards.Records,
        };
    }

    /// <summary>The parts of the machines that were seen on this season's course, counted anew on Sunday and on Thursday at 14:00.</summary>
    [Command("season/partsTrendRankingList", Reads = true)]
    public ApiTavrinResponseSeasonPartsTrendRankingList Trend(Request request)
    {
        // Percentage of the known machines that count as seen, and the hours by which the turn
        // lies behind the start of a calendar day. Taking those hours off the clock first makes
        // the day change at the later moment.
        const int Seen = 60,
            HoursAfterDayStart = 10;
        // Day 0 was a Thursday.
        (long week, long day) = Math.DivRem(request.Calendar.Day(request.Now - HoursAfterDayStart * 3600), 7);
        // Days 0 to 2 are the half from Thursday, days 3 to 6 the one from Sunday. Calendar day 17
        // gives week 2 and day 3, hence the second half. As nothing but the world seed and the
        // half week goes in, repeated requests draw alike and nothing has to be stored.
        Chance chance = new(Server.WorldSeed, "trend", week, day < 3 ? 0 : 1);
        // The list is filled at once, so each machine is drawn a single time although the answer
        // goes through the list twice. Parts and body skills therefore speak of the same machines.
        // The draws follow the order of the machines, so another order would pick others.
        List<MachineSheet> machines =
        [
            .. Server.Rivals.On(request.Service<Seasons>().Now.Course.CourseId).Where(_ => chance.Percent(Seen)),
        ];
        // Parts are counted separately for each position. Body skills come from the default skill
        // of each body part, and bodies without one are left out.
        return new ApiTavrinResponseSeasonPartsTrendRankingList
        {
            positionRankingList =
            [
                .. machines
                    .SelectMany(machine => machine.Parts)
                    .GroupBy(part => PlaceOf(part.Key))
                    .OrderBy(position => position.Key)
                    .Select(position => new SeasonPartsTrendPositionRanking
                    {
                        positionId = position.Key,
                        rankingList =
                        [
                            .. MostUsed(position.Select(part => part.Value))
                                .Select(one => new SeasonPartsTrendPositionRankingDetail { rank = one.Rank, partsId = one.Id }),
                        ],
                    }),
            ],
            bodySkillRankingList =
            [
                .. MostUsed(
                        machines
                            .SelectMany(machine => machine.Parts)
                            .Where(part => part.Key == Definitions.PositionId.BODY)
                            .Select(part => RaceTables.Default.DefaultBodySkill(part.Value))
                            .Where(skill => skill > 0)
                    )
                    .Select(one => new SeasonPartsTrendBodySkillRanking { rank = one.Rank, bodySkillId = one.Id }),
            ],
        };

        // Accessories are one kind of place, whichever of them carries one.
        static int PlaceOf(int position) => MachinePositions.IsAccessoryPosition(position) ? Definitions.PositionId.ACCESSORY : position;
        // Gives the five most frequent ids with ranks from 1. Equal counts go by the lower id and
        // don't share a rank: 7, 3, 7, 3, 9 gives 3, 7, 9 with ranks 1, 2, 3.
        static IEnumerable<(int Rank, int Id)> MostUsed(IEnumerable<int> ids) =>
            ids.CountBy(id => id).OrderByDescending(one => one.Value).ThenBy(one => one.Key).Take(5).Select((one, i) => (i + 1, one.Key));
    }

    /// <summary>
    /// Builds one row for each slot that has begun, plus the next one if the card is the current
    /// season's. Slots further ahead are left out.
    /// </summary>
    private List<SeasonRaceSchedule> Schedule(Request request, SeasonCardDocument card, SeasonWeek week)
    {
        Seasons seasons = request.Service<Seasons>();
        // An entry is found by its race; keeping one for each race matters, since a doubled key
        // would make the dictionary throw.
        var run = request
            .Service<RaceEntries>()
            .All.Where(entry => entry.Category == Definitions.RaceCategory.OFFICIAL)
            .DistinctBy(entry => entry.RaceId)
            .ToDictionary(entry => entry.RaceId);
        // Stays null for an earlier season, and then no slot equals it.
        long? next = card == seasons.Card ? seasons.Next?.StartAt : null;
        List<SeasonSlot> slots = [.. seasons.Slots(card, week).Where(slot => slot.StartAt <= request.Now || slot.StartAt == next)];
        // The oldest races are forgotten with their records, and those of a season that was missed aren't kept at all. Nothing is said of
        // them then: it would look as if no machine had been entered.
        List<SeasonSlot> kept = [.. slots.Where(slot => run.ContainsKey(SeasonRaces.IdOf(card.Id, slot)))];
        // Only races with a payment are compared with the card's count of runs.
        int counted = kept.Count(slot => run[SeasonRaces.IdOf(card.Id, slot)].Payment is not null);
        // More runs on the card than records means that some were forgotten. Say slots 1 to 10
        // with 8 runs, and records for 5, 6, 8, 9 and 10: slots 1 to 4 go, while 7 stays as not
        // participated. With no record left everything but the next race goes. The first kept slot
        // has to be the oldest, so this relies on slots in order of their start.
        if (card.Runs > counted)
            slots.RemoveAll(slot => slot.StartAt != next && !(kept.Count > 0 && slot.StartAt >= kept[0].StartAt));
        List<SeasonRaceSchedule> schedule = [];
        foreach (SeasonSlot slot in slots)
        {
            SeasonRaceSchedule row = new()
            {
                raceIndex = slot.Index,
                startAt = slot.StartAt,
                deadlineAt = slot.DeadlineAt,
            };
            // A record decides first, so a race that has one shows its result even if its slot is
            // the next.
            if (run.TryGetValue(SeasonRaces.IdOf(card.Id, slot), out EntryDocument? entry))
            {
                row.machineName = entry.MachineName;
                row.startLane = entry.OwnLane;
                row.position = entry.Position;
                row.time = entry.OwnRow.time;
                row.raceResultAdviceTriggerId = entry.OwnRow.raceResultAdviceTriggerId;
                row.raceEntryId = entry.Id;
                row.status = Definitions.Season.RACE_SCHEDULE_RACE_RESULT;
            }
            else if (slot.StartAt != next)
            {
                // Without a record and not the next, the slot has passed with no race of the
                // player.
                row.status = Definitions.Season.RACE_SCHEDULE_NOT_PARTICIPATED;
            }
            else
            {
                // An entry counts up to and including the deadline: with a deadline of 1000,
                // entering at 1000 is in time and at 1001 isn't.
                bool isEntered = card.Machine is not null && card.EnteredAt <= slot.DeadlineAt;
                row.machineName = isEntered ? card.Machine!.name : "";
                row.startLane = isEntered ? ChoiceDocument.StartLane(request, Definitions.RaceCategory.OFFICIAL) : 0;
                row.status = isEntered ? Definitions.Season.RACE_SCHEDULE_ENTRY : Definitions.Season.RACE_SCHEDULE_NOT_ENTRY;
            }
            schedule.Add(row);
        }
        return schedule;
    }

    public override bool Tidy(Request request)
    {
        request.Service<Seasons>().Forget();
        return false;
    }

    /// <summary>
    /// Marks the cup's button for a missing entry and for results to look at. If the season data
    /// can't be read there are no marks.
    /// </summary>
    public IEnumerable<Badge> Badges(Request request)
    {
        Seasons seasons = request.Service<Seasons>();
        if (!seasons.IsReadable)
            yield break;
        // Marks are asked for everywhere and bring nothing: a season is settled when the player looks at the cup.
        SeasonCardDocument? old = seasons.Old;
        // With an older season still open, its card decides and the current one isn't read, as
        // that would settle it. Otherwise a missing machine is marked only while a race is still
        // to come.
        if (old is null ? seasons.Card.Machine is null && seasons.Next is not null : old.Machine is null)
            yield return BadgeCommands.Mark(
                Definitions.Button.FOOTER_GREAT_PRIZE_OFFICIAL_CUP,
                Definitions.Badge.RULE_NATIONAL_CAP_NOT_ENTRY
            );
        // Unseen races and unseen seasons add up: 2 and 1 give 3. An open older season counts as a
        // single result, and only if a machine was entered in it.
        int open =
            old is null ? request.Service<RaceEntries>().UnseenCount + seasons.Unseen.Count
            : old.Machine is null ? 0
            : 1;
        // The next start is passed along only for an entered machine, since without one it brings
        // no result. The test for an older season stands first so that the current card isn't
        // touched then.
        List<long> coming = old is null && seasons.Card.Machine is not null && seasons.Next is { } next ? [next.StartAt] : [];
        foreach (
            Badge mark in BadgeCommands.Marks(
                Definitions.Button.FOOTER_GREAT_PRIZE_OFFICIAL_CUP,
                Definitions.Badge.RULE_NATIONAL_CAP_RESULT,
                open,
                coming
            )
        )
            yield return mark;
    }
}
