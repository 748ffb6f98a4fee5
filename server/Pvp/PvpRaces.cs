/*
 * Takes a player through one PvP race at a time. The state is the PvpRound on the running season's
 * card: Courses offers courses, Rivals fixes the course and draws the rivals, Ready fixes the
 * rival, Enter pays and starts the race, and Consent closes it. These steps check what earlier
 * ones wrote and save the card. Consent either scores the race and starts a round with the next
 * number, or, for a revenge, keeps the round and only frees its entry. Login gives back what
 * unfinished rounds of earlier seasons cost.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Server.Garage;
using Tavrin.Server.Races;
using Tavrin.Server.Teams;

namespace Tavrin.Server.Pvp;

/// <summary>One PvP race after the other: course, rival, machine, race, and the consent that scores it.</summary>
public sealed class PvpRaces : CommandGroup, IRaceSource
{
    /// <summary>
    /// Ticket pays for scouting and for a race without free plays. RevengeTicket is paid in
    /// Consent, outside the price of an entry, which is why Login has to add it by hand.
    /// </summary>
    private const int Ticket = 51100600,
        RevengeTicket = 51202700;
    /// <summary>
    /// A second draw leaves out the courses of the first, so Server.Pvp.Courses needs at least
    /// twice this many distinct courses, which is four.
    /// </summary>
    private const int CoursesDrawn = 2;

    /// <summary>Those of about the same strength often have the same machine.</summary>
    private const int PeopleAsked = 40;

    // How a list stands: it may be drawn anew once, until a choice was made.
    private const int CanChange = 0,
        Changed = 1,
        Chosen = 2;

    // The weaker one, the equal one and the strong one, beside the strength that the player has shown.
    private static readonly double[] Strengths = [-0.08, 0, 0.10];

    /// <summary>
    /// An index into Strengths and, since Draw keeps the same order, into the drawn rivals; it has
    /// to follow when Strengths is reordered.
    /// </summary>
    private const int Equal = 1;

    /// <summary>
    /// Also the first part of the race ids that Enter builds, such as pvp:7:12 for course 12 in
    /// season 7. Describe reads the course from such an id and Rules the season.
    /// </summary>
    public string Word => "pvp";

    public RaceInfo? Describe(Request request, string raceId) =>
        RaceId.Number<int>(raceId, 2) is var id && RaceCatalogue.Default.Courses.TryGetValue(id, out CatalogueCourse? course)
            ? new RaceInfo
            {
                id = id,
                raceUniqueId = raceId,
                raceCategory = Definitions.RaceCategory.PVP_BATTLE,
                name = course.Name,
                description = course.Text,
                laps = course.Laps,
                myCourseRecord = RaceTimes.Text(request.Service<RaceMachines>().Best(id)?.Time ?? -1),
                course = course.Record(),
            }
            : null;

    public IReadOnlyList<int> Rules(Request request, string raceId) =>
        RaceId.Number<int>(raceId) is > 0 and var season ? Server.Pvp.Season(season).Rules : [];

    [Command("race/pvp/courseList")]
    public ApiTavrinResponseRacePvpCourseList Courses(Request request, ApiTavrinRequestRacePvpCourseList body)
    {
        PvpCard card = Open(request, body.pvpSeasonId);
        PvpRound round = card.Now.Round;
        card.Now.IsOpened = true;
        if (round.Courses.Count == 0)
            round.Courses = Draw(request, round, []);
        // A status other than 0 asks for a second draw, which is granted once and only before a
        // course is chosen; the courses just offered are left out of it.
        if (body.status != 0)
        {
            request.Require(round.Course == 0 && !round.CoursesChanged, ErrorCode.GAME_PVP_BATTLE_NOT_FOUND_COURSE);
            round.Courses = Draw(request, round, round.Courses);
            round.CoursesChanged = true;
        }
        card.Save();
        return new ApiTavrinResponseRacePvpCourseList
        {
            status =
                round.Course != 0 ? Chosen
                : round.CoursesChanged ? Changed
                : CanChange,
            pvpInfo = card.Info(),
            pvpCourseInfoList = [.. round.Courses.OrderBy(id => id == round.Course ? 0 : 1).Select(id => Record(request, card, id))],
        };
    }

    /// <summary>Drawing the rivals of a course chooses it.</summary>
    [Command("race/pvp/rivalList")]
    public ApiTavrinResponseRacePvpRivalList Rivals(Request request, ApiTavrinRequestRacePvpRivalList body)
    {
        PvpCard card = Open(request, body.pvpSeasonId);
        PvpRound round = card.Now.Round;
        request.Require(
            round.Courses.Contains(body.courseId) && (round.Course == 0 || round.Course == body.courseId),
            ErrorCode.GAME_PVP_BATTLE_NOT_SELECT_COURSE
        );
        // Has to be set before the draw, because Starter builds the rivals' machines for
        // round.Course. Asking again with the same course is allowed, another one has been refused
        // above.
        round.Course = body.courseId;
        if (round.Rivals.Count == 0)
        {
            round.Rivals = Draw(request, card.Now);
            // Lanes count from 1. The lane is drawn together with the first rivals, and a second
            // draw leaves it as it is.
            round.Lane =
                1 + request.Chance("pvpLane", card.Now.Id, round.Number).Between(0, RaceCatalogue.Default.Courses[round.Course].Lanes - 1);
        }
        if (body.status != 0)
        {
            request.Require(round.Rival == 0 && !round.RivalsChanged, ErrorCode.GAME_PVP_BATTLE_NOT_FOUND_RIVAL);
            // Set before the draw, unlike the flag for courses, because Draw reads it to give the
            // new rivals the ids 4 to 6 instead of 1 to 3.
            round.RivalsChanged = true;
            round.Rivals = Draw(request, card.Now);
        }
        card.Save();
        return new ApiTavrinResponseRacePvpRivalList
        {
            status =
                round.Rival != 0 ? Chosen
                : round.RivalsChanged ? Changed
                : CanChange,
            pvpInfo = card.Info(),
            pvpRivalInfoList =
            [
                .. round.Rivals.OrderBy(rival => rival.Id == round.Rival ? 0 : 1).Select(rival => Record(request, round, rival)),
            ],
        };
    }

    [Command("race/pvp/scout")]
    public ApiTavrinResponseRacePvpScout Scout(Request request, ApiTavrinRequestRacePvpScout body)
    {
        PvpCard card = Open(request, body.pvpSeasonId);
        PvpRival rival = Rival(card.Now.Round, body.rivalId);
        // A rival is paid for once; asking again just shows him. Pay comes first, so he is marked
        // only when it has returned.
        if (!rival.IsScouted)
        {
            request.Ledger.Pay(Ticket, 1);
            rival.IsScouted = true;
            card.Save();
        }
        return new ApiTavrinResponseRacePvpScout { pvpRivalInfo = Record(request, card.Now.Round, rival) };
    }

    [Command("race/pvp/readyRace", Effort = Effort.Race)]
    public ApiTavrinResponseRacePvpReadyRace Ready(Request request, ApiTavrinRequestRacePvpReadyRace body)
    {
        PvpCard card = Open(request, body.pvpSeasonId);
        PvpRound round = card.Now.Round;
        PvpRival rival = Rival(round, body.rivalId);
        request.Require(round.Rival == 0 || round.Rival == rival.Id, ErrorCode.GAME_PVP_BATTLE_NOT_FOUND_RIVAL);
        round.Rival = rival.Id;
        card.Save();
        return new ApiTavrinResponseRacePvpReadyRace { pvpInfo = card.Info(), startLane = round.Lane };
    }

    [Command("race/pvp/entryRace", Effort = Effort.Race)]
    public ApiTavrinResponseRacePvpEntryRace Enter(Request request, ApiTavrinRequestRacePvpEntryRace body)
    {
        PvpCard card = Open(request, body.pvpSeasonId);
        PvpRound round = card.Now.Round;
        request.Require(round.Course != 0, ErrorCode.GAME_PVP_BATTLE_NOT_SELECT_COURSE);
        request.Require(round.Rival != 0, ErrorCode.GAME_PVP_BATTLE_NOT_SELECT_RIVAL);
        RaceEntries entries = request.Service<RaceEntries>();
        // A repeated call gets the entry that already exists, so neither a free play nor the price
        // is taken twice.
        if (entries.Find(round.EntryId) is { } before)
            return new ApiTavrinResponseRacePvpEntryRace { raceEntry = before.Record() };

        List<SimpleItem> price = RaceMachines.BatteryPrice(body.batteryItemId);
        // A revenge costs only the battery here, since its ticket was paid in Consent. Otherwise a
        // free play goes first, and only without one does a ticket join the price.
        if (!round.IsRevenge)
        {
            if (card.FreePlays > 0)
                card.UsePlay();
            else
                price.Add(
                    new SimpleItem
                    {
                        itemId = Ticket,
                        quantity = 1,
                        rarity = 1,
                    }
                );
        }
        Item? lent = null;
        if (body.rentalBody != "")
        {
            lent = request.Service<LentBodies>().Find(body.rentalBody);
            request.Require(
                lent is not null && lent.instanceItemId == body.instanceItemId && card.FreeRentals > 0,
                ErrorCode.GAME_TEAM_NOT_FOUND_RENTALBODY
            );
            card.UseRental();
        }
        CatalogueCourse course = RaceCatalogue.Default.Courses[round.Course];
        EntryDocument entry = entries.Enter(
            new RacePlan
            {
                Category = Definitions.RaceCategory.PVP_BATTLE,
                RaceId = $"pvp:{card.Season.Id}:{course.CourseId}",
                Name = card.Season.Name,
                Course = course.Record(),
                Laps = course.Laps,
                Own = request.Service<RaceMachines>().Own(body.machineId, body.batteryItemId, course.CourseId, lent, card.Season.Rules),
                Rivals = [Starter(request, round, Rival(round, round.Rival))],
                StartLane = round.Lane,
                Price = price,
            }
        );
        round.EntryId = entry.Id;
        // Leaves a copy on the card, which Draw may offer to other players as their equal rival.
        // After a race with a lent body the copy from before stays.
        if (lent is null)
            card.Now.Machine = request
                .Service<Machines>()
                .Copy(request.Store.Find<MachineDocument>(request.UserId, body.machineId)!, card.Season.Rules);
        card.Save();
        return new ApiTavrinResponseRacePvpEntryRace { raceEntry = entry.Record() };
    }

    /// <summary>Until the start signal was given nobody knows who wins.</summary>
    [Command("race/pvp/resultInfo", Reads = true, Effort = Effort.Race)]
    public ApiTavrinResponseRacePvpResultInfo Result(Request request, ApiTavrinRequestRacePvpResultInfo body)
    {
        EntryDocument entry = request.Service<RaceEntries>().Find(body.raceEntryId)
            ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_RESULT);
        // A Reaction below 0 means that the start signal wasn't given yet, and the position is
        // then sent as 0.
        return new ApiTavrinResponseRacePvpResultInfo
        {
            myPosition = entry.Reaction < 0 ? 0 : entry.Position,
            raceResultInfoList = entry.Ranked,
            raceResultAdviceHintsTipsUrlList = RaceAdvice.For(request, entry),
        };
    }

    /// <summary>Scores the race and frees everything for the next one; or the same race again, and this one never was.</summary>
    [Command("race/pvp/consentRace")]
    public ApiTavrinResponseRacePvpConsentRace Consent(Request request, ApiTavrinRequestRacePvpConsentRace body)
    {
        // A race begun in the last minutes still counts while the season is being counted.
        PvpCard card = request.Service<PvpCard>();
        PvpRound round = card.Now.Round;
        RaceEntries entries = request.Service<RaceEntries>();
        // One of an earlier season can't be scored any more.
        request.Require(
            entries.Find(body.raceEntryId) is not { } old || RaceId.Number<int>(old.RaceId) >= card.Season.Id,
            ErrorCode.GAME_PVP_BATTLE_NOT_OPEN
        );
        // EntryId goes back to 0 below, so a second consent to the same race ends here and can't
        // score twice.
        request.Require(round.EntryId != 0 && round.EntryId == body.raceEntryId, ErrorCode.GAME_PVP_BATTLE_NOT_ENTRY);
        EntryDocument entry = entries.Find(round.EntryId) ?? throw new Refusal(ErrorCode.GAME_PVP_BATTLE_NOT_ENTRY);

        round.EntryId = 0;
        PvpOldInfo before = card.Before();
        ApiTavrinResponseRacePvpConsentRace answer;
        // A revenge leaves no battle, points or streak behind. Course, rival and lane stay, and
        // IsRevenge lets the next Enter skip the ticket. Add(0) gives no experience but fills the
        // answer.
        if (body.revenge == 1)
        {
            request.Ledger.Pay(RevengeTicket, 1);
            round.IsRevenge = true;
            answer = new ApiTavrinResponseRacePvpConsentRace { addExpPointInfo = request.Service<Experience>().Add(0) };
        }
        else
        {
            // Score needs the old round for the rival and IsRevenge, so the new one comes after
            // it. Its higher number goes into the seeds of the next draws.
            answer = Score(request, card, entry);
            card.Now.Round = new PvpRound { Number = round.Number + 1 };
        }
        entries.Close(entry);
        card.Save();
        answer.raceResult = entry.Result();
        answer.rewardGekisouPointList = [.. Server.Pvp.Rewards.Select(reward => reward.Points)];
        answer.pvpOldInfo = before;
        answer.pvpInfo = card.Info();
        return answer;
    }

    /// <summary>A race of an earlier season can't be scored any more, nor a rival be met again: what it took comes back.</summary>
    public override void Login(Request request, bool newDay)
    {
        PvpCard card = request.Service<PvpCard>();
        foreach (
            PvpCardDocument old in card
                .All.Where(old => old.Id < card.Season.Id && (old.Round.EntryId != 0 || old.Round.IsRevenge))
                .ToList()
        )
        {
            // The spread makes a new list, so the revenge ticket isn't added to the entry's own
            // price. An entry that can't be found contributes nothing.
            List<SimpleItem> paid = [.. request.Service<RaceEntries>().Find(old.Round.EntryId)?.Price ?? []];
            if (old.Round.IsRevenge)
                paid.Add(
                    new SimpleItem
                    {
                        itemId = RevengeTicket,
                        quantity = 1,
                        rarity = 1,
                    }
                );
            request.Presents.Send("TEXT_ID_PRESENT_PVP_UNFINISHED", paid);
            old.Round = new PvpRound();
            request.Store.Save(old);
        }
    }

    private ApiTavrinResponseRacePvpConsentRace Score(Request request, PvpCard card, EntryDocument entry)
    {
        PvpRules rules = Server.Pvp;
        PvpCardDocument now = card.Now;
        // Comes before HasWon is read. A race whose start signal never came is scored as if the
        // reaction had been 0.
        entry.Reaction = Math.Max(0, entry.Reaction);
        bool hasWon = entry.HasWon;
        now.Battles++;
        now.Finishes += entry.HasFinished ? 1 : 0;
        now.Wins += hasWon ? 1 : 0;
        now.Streak = hasWon ? now.Streak + 1 : 0;
        card.Match(hasWon);

        ApiTavrinResponseRacePvpConsentRace answer = new();
        if (!now.InSeries && hasWon)
        {
            answer.bonusWin = rules.Win;
            answer.bonusStrong = Rival(now.Round, now.Round.Rival).IsStrong ? rules.Strong : 0;
        }
        answer.addGradeItemList = request.Ledger.Give(Climb(request, now, hasWon, answer.bonusWin + answer.bonusStrong));
        // Sum adds each entry to RunFast, the grade number too: grade 5 brings 5 points. Climb has
        // run by then, so a grade just gained already counts. Bonuses not earned stay in the list
        // as 0 to keep the positions.
        answer.bonusList =
        [
            rules.RunFast.Entry,
            entry.HasFinished ? rules.RunFast.Finish : 0,
            hasWon ? rules.RunFast.Win : 0,
            hasWon && !now.Round.IsRevenge ? rules.RunFast.FirstTry : 0,
            PvpRules.RunFastPoints.Streak(now.Streak),
            now.Grade,
        ];

        int points = now.RunFast;
        now.RunFast += answer.bonusList.Sum();
        // Above the old points and up to the new ones: from 90 to 130, rewards at 100 and 130 are
        // reached, and the next race doesn't reach 130 again. Indexes are kept because they also
        // set rewardGekisouValue: of 10 rewards, index 7 gives 7 * 3 / 10 = 2, the highest value.
        List<int> reached =
        [
            .. Enumerable
                .Range(0, rules.Rewards.Count)
                .Where(i => rules.Rewards[i].Points > points && rules.Rewards[i].Points <= now.RunFast),
        ];
        answer.addGekisouItemList = request.Ledger.Give(reached.Select(i => rules.Rewards[i].Item).Where(item => item.itemId != 0));
        // The later the reward, the grander it appears.
        answer.rewardGekisouValue = reached.Count == 0 ? 0 : reached[^1] * 3 / rules.Rewards.Count;
        answer.addExpPointInfo = request
            .Service<Experience>()
            .Add(Server.Economy.Int(hasWon ? "player.expOther.pvpWin" : "player.expOther.pvpLose"));
        answer.addTeamPoint = request.Service<Teams.Teams>().Earn(hasWon ? "pvpWin" : "pvpLose");
        request.Service<RaceMachines>().KeepBest(entry.CourseId, entry);
        if (hasWon)
            request.Happenings.Raise("pvp.win");
        return answer;
    }

    /// <summary>Moves points, series and grade; gives what a new grade brings.</summary>
    private List<SimpleItem> Climb(Request request, PvpCardDocument card, bool hasWon, int won)
    {
        PvpRules rules = Server.Pvp;
        if (!card.InSeries)
        {
            // Loss is added, so it has to be negative to cost anything. The clamp cuts what goes
            // past the promotion: with a PromotionAt of 100, 95 points and a win of 10 make 100.
            card.BattlePoints = Math.Clamp(card.BattlePoints + (hasWon ? won : rules.Loss(card.Grade)), 0, rules.PromotionAt);
            // Asked after the points have moved. The race that opens the series isn't counted in
            // it.
            card.InSeries = request.Service<PvpCard>().IsReady;
            return [];
        }

        card.Series.Add(hasWon ? 1 : 0);
        int wins = card.Series.Sum(),
            losses = card.Series.Count - wins;
        // Goes on while neither side is decided. With 5 races and 3 needed wins, two losses still
        // leave a chance, while the third win or the third loss ends the series at once.
        if (wins < rules.SeriesWins && losses <= rules.SeriesRaces - rules.SeriesWins)
            return [];
        card.InSeries = false;
        card.Series = [];
        if (wins < rules.SeriesWins)
        {
            card.BattlePoints = rules.AfterFailure;
            return [];
        }
        card.BattlePoints = rules.AfterSuccess;
        // Raised before the rewards are looked up, so they are those of the new grade.
        card.Grade++;
        request.Happenings.Raise("pvp.grade", value: card.Grade);
        return rules.Grade(card.Grade).Rewards;
    }

    private static PvpCard Open(Request request, int seasonId)
    {
        PvpCard card = request.Service<PvpCard>();
        request.Require(seasonId == card.Season.Id && !card.IsCounting, ErrorCode.GAME_PVP_BATTLE_NOT_OPEN);
        return card;
    }

    private static PvpRival Rival(PvpRound round, int id) =>
        round.Rivals.Find(rival => rival.Id == id) ?? throw new Refusal(ErrorCode.GAME_PVP_BATTLE_NOT_FOUND_RIVAL);

    /// <summary>Two courses that weren't on offer just before.</summary>
    private List<int> Draw(Request request, PvpRound round, List<int> but)
    {
        // The draw depends on the season, the round and the number of avoided courses, 0 or 2,
        // which sets a second draw apart from the first.
        Chance chance = request.Chance("pvpCourse", request.Service<PvpCard>().Season.Id, round.Number, but.Count);
        List<int> left = [.. Server.Pvp.Courses.Distinct().Except(but)];
        List<int> drawn = [];
        while (drawn.Count < CoursesDrawn)
        {
            int course = chance.Pick(left);
            left.Remove(course);
            drawn.Add(course);
        }
        return drawn;
    }

    /// <summary>Three who weren't on offer just before, and as far as they have them, with three bodies that weren't either.</summary>
    private List<PvpRival> Draw(Request request, PvpCardDocument card)
    {
        PvpRound round = card.Round;
        List<PvpRival> refused = round.Rivals;
        double share = request.Service<PvpCard>().Strength;
        // Ids run from 1 to 3 in the first draw and from 4 to 6 in the second, so the id of a
        // refused rival finds nobody. The number is in the seeds too, which sets the second draw
        // apart.
        int first = round.RivalsChanged ? Strengths.Length + 1 : 1;
        List<Person> people =
        [
            .. Server
                .People.Pick(Chance.Mix(request.Player.Seed, "pvpRival", card.Id, round.Number, first), share, PeopleAsked + refused.Count)
                .Where(person => refused.TrueForAll(rival => rival.Person != person.Number)),
        ];
        List<PvpRival> drawn = [];
        HashSet<int> bodies = [],
            refused_bodies = [.. refused.Select(BodyOf)];
        // Few machines are as fast as the strongest: that one chooses first.
        for (int i = Strengths.Length - 1; i >= 0; i--)
        {
            // Everyone left is tried at this strength, since Starter builds the machine, and so
            // the body, for Share. A player's strength of 0.50 gives rivals of 0.42, 0.50 and
            // 0.60.
            List<PvpRival> asked =
            [
                .. people.Select(person => new PvpRival
                {
                    Id = first + i,
                    Person = person.Number,
                    Share = share + Strengths[i],
                    IsStrong = i == Strengths.Length - 1,
                }),
            ];
            // Prefers a body that is neither refused nor taken, then one not taken in this draw,
            // then simply the first person. Add answers false for a body already in the set and is
            // tried last, so only the chosen body gets in.
            PvpRival rival = asked.Find(rival => BodyOf(rival) is var body && !refused_bodies.Contains(body) && bodies.Add(body))
                ?? asked.Find(rival => bodies.Add(BodyOf(rival)))
                ?? asked[0];
            people.RemoveAll(person => person.Number == rival.Person);
            drawn.Insert(0, rival);
        }
        // The equal one is another player, if there is one in the grade.
        long player = request.Service<PvpCard>().Rival(request.Chance("pvpPlayer", card.Id, round.Number, first));
        // The player must not have been refused a moment ago and needs a machine on his card of
        // this season, which Enter leaves there. Otherwise the drawn person stays.
        if (
            refused.TrueForAll(rival => rival.Player == 0 || rival.Player != player)
            && request.Store.Find<PvpCardDocument>(player, card.Id)?.Machine is { } machine
        )
        {
            drawn[Equal].Player = player;
            drawn[Equal].Machine = machine;
        }
        // Those with the same body come in colours of their own, and so do they in place of refused ones.
        List<Machine> painted = MachinePaint.TellApart([.. refused.Concat(drawn).Select(MachineOf)]);
        // painted holds the refused rivals first, so the new ones start at refused.Count: after 3
        // refused, the first new one is at index 3.
        for (int i = 0; i < drawn.Count; i++)
            drawn[i].Colour = MachinePaint.ColourOf(painted[refused.Count + i]);
        return drawn;

        Machine MachineOf(PvpRival rival) => rival.Machine?.Record ?? Starter(request, round, rival).Machine;

        int BodyOf(PvpRival rival) => Body(MachineOf(rival));
    }

    private static int Body(Machine machine) =>
        machine.machinePartsSettingList.Find(setting => setting.positionId == Definitions.PositionId.BODY)?.parts?.partsId ?? 0;

    private Starter Starter(Request request, PvpRound round, PvpRival rival)
    {
        // Another player's machine comes as it was stored, under his present name; Share, Colour
        // and the awakening rule play no part in it.
        if (rival.Machine is { } machine)
            return machine.Starter(request.Store.Find<PlayerDocument>(rival.Player)!.Name);
        CatalogueCourse course = RaceCatalogue.Default.Courses[round.Course];
        bool isAwake = !request.Service<PvpCard>().Season.Rules.Contains(SkillRules.NoAwakening);
        Starter starter = Server.People.Starter(
            Server.People.All[rival.Person],
            course.Record(),
            course.Laps,
            rival.Share,
            isAwake: isAwake
        );
        if (rival.Colour is { } colour)
            MachinePaint.Paint(starter.Machine, colour);
        return starter;
    }

    private static PvpCourseInfo Record(Request request, PvpCard card, int courseId)
    {
        // The seed has no player in it, so everyone sees the same figures for a course at the same
        // time; they are computed, not counted.
        Chance chance = new((ulong)courseId, "pvpCourse", card.Season.Id);
        // Starting from one run keeps the division below from meeting 0. The rate is in
        // thousandths: a Part of 0.5, with 400 and 800 drawn, gives 201 runs, 161 finishes and a
        // rate of 800.
        int runs = 1 + (int)(card.Season.Part(request.Now) * chance.Between(60, 900)),
            finishes = (int)Math.Round(runs * chance.Between(620, 980) / 1000.0);
        return new PvpCourseInfo
        {
            id = courseId,
            selectCount = runs,
            completeRate = finishes * 1000 / runs,
            course = RaceCatalogue.Default.Courses[courseId].Record(),
        };
    }

    private PvpRivalInfo Record(Request request, PvpRound round, PvpRival rival)
    {
        Starter starter = Starter(request, round, rival);
        Machine machine = starter.Machine;
        PvpRivalInfo record = new()
        {
            id = rival.Id,
            // One against one: the rival takes the first free lane.
            startLane = round.Lane == 1 ? 2 : 1,
            rarity = machine.machinePartsSettingList.Max(setting => setting.parts?.rarity ?? 1),
            profileId = machine.profileId,
            name = starter.Name,
            userDisplayData = machine.userDisplayData,
            strong = rival.IsStrong ? 1 : 0,
            scout = rival.IsScouted ? 1 : 0,
            machine = machine,
        };
        // Only a scouted rival gets these numbers; for others the lists stay as the record made
        // them. A player's machine brings its own Sheet, a built one the values of its starter.
        if (rival.IsScouted)
        {
            List<MachineValue> values = rival.Machine?.Sheet ?? starter.Values;
            foreach (ItemRaceParamBasicMaster basic in RaceTables.Default.Basics)
            {
                record.basicParamList.Add(
                    new BasicParam
                    {
                        raceBasicParamId = basic.raceBasicParamId,
                        value = MachineValues.Basic(RaceTables.Default, basic, values),
                    }
                );
                record.specialParamRankList.Add(
                    new SpecialParamRank { raceBasicParamId = basic.raceBasicParamId, rank = Rank(basic, values) }
                );
                record.bodySkillUpDownList.Add(new BodySkillUpDownFlag { raceBasicParamId = basic.raceBasicParamId });
            }
        }
        return record;
    }

    /// <summary>The rank of the first value that a basic parameter is made of.</summary>
    private int Rank(ItemRaceParamBasicMaster basic, List<MachineValue> values)
    {
        string? param = RaceTables.Default.BasicGroup(basic.raceBasicParamId).FirstOrDefault()?.raceParam;
        // Cutting the fraction keeps a value from falling between two bands: 349.7 becomes 349 and
        // fits one that ends at 349. A missing value counts as 0.
        double value = Math.Floor(values.Find(value => value.Unit.raceParam == param)?.Total ?? 0);
        // A negative raceParamRangeMax leaves the band open at the top. Where no band fits, the
        // rank is 0.
        return Server
            .Masters.Rows<ItemRaceParamMachineRankMaster>()
            .FirstOrDefault(band =>
                band.raceParam == param
                && value >= band.raceParamRangeMin
                && (value <= band.raceParamRangeMax || band.raceParamRangeMax < 0)
            )
            ?.rank
            ?? 0;
    }
}
