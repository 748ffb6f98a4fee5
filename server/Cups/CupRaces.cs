/*
 * Handles a player's dealings with the races of a cup: checking a machine, entering it, starting a
 * round early, and reading results and records. The cup comes from Cups, which plays any round
 * that is due while finding it, so the commands look at the status and the rounds only afterwards.
 * Entering and starting early change the cup and save it; no race is run by the handlers
 * themselves. Results are addressed by race numbers that CupEntryId packs and that Find unpacks
 * again into cup, round, match and lane.
 */
using Tavrin.Server.Garage;
using Tavrin.Server.Races;

namespace Tavrin.Server.Cups;

/// <summary>Races of cups: entering a machine, looking at rounds that were run.</summary>
public sealed class CupRaces : CommandGroup, IRaceSource
{
    /// <summary>
    /// The race ids built in Enter and in Cups.Run begin with this word, so it has to change
    /// together with them.
    /// </summary>
    public string Word => "cup";

    /// <summary>
    /// Takes the cup's number out of the race id; null when no such cup is found.
    /// </summary>
    public RaceInfo? Describe(Request request, string raceId)
    {
        if (Find(request, raceId) is not { } cup)
            return null;
        return new RaceInfo
        {
            id = (int)cup.Id,
            raceUniqueId = raceId,
            raceCategory = Definitions.RaceCategory.USER_CUP,
            name = cup.Name,
            description = cup.Text,
            laps = cup.Laps,
            course = cup.Course,
        };
    }

    /// <summary>
    /// The body rule comes first and the motor rule second; the list is empty when the cup isn't
    /// found.
    /// </summary>
    public IReadOnlyList<int> Rules(Request request, string raceId) =>
        Find(request, raceId) is { } cup ? [cup.BodyRule, cup.MotorRule] : [];

    private static CupDocument? Find(Request request, string raceId) => request.Service<Cups>().Find(RaceId.Number<long>(raceId));

    /// <summary>
    /// Reports how the machine stands against both rules without refusing it. Enter puts the same
    /// check to the machine and does refuse, so both have to use the same rules.
    /// </summary>
    [Command("race/userCup/checkMachine", Reads = true)]
    public ApiTavrinResponseRaceUserCupCheckMachine Check(Request request, ApiTavrinRequestRaceUserCupCheckMachine body)
    {
        CupDocument cup = request.Service<Cups>().Get(body.userCupId);
        return new ApiTavrinResponseRaceUserCupCheckMachine
        {
            checkResult = PartRules.Check(
                request.Service<Machines>().Copy(Machine(request, body.machineId)).Record,
                cup.BodyRule,
                cup.MotorRule
            ),
        };
    }

    /// <summary>The first entry of a guest costs the fee; after that the machine may be changed until a round closes.</summary>
    [Command("race/userCup/entryRace")]
    public ApiTavrinResponseRaceUserCupEntryRace Enter(Request request, ApiTavrinRequestRaceUserCupEntryRace body)
    {
        Cups cups = request.Service<Cups>();
        CupDocument cup = cups.Get(body.userCupId);
        CupStatus status = cups.Status(cup);
        MachineCopy machine = request.Service<Machines>().Copy(Machine(request, body.machineId));
        // Both machine checks stand before anything is paid or added, and they hold for a changed
        // machine as well as for a first entry.
        request.Require(
            Protocol.Machines.MachinePositionRules.HasRequirePartsSetting(machine.Record.machinePartsSettingList),
            ErrorCode.GAME_RACE_NOT_ENOUGH_MACHINE_CONDITION
        );
        request.Require(
            !PartRules.Check(machine.Record, cup.BodyRule, cup.MotorRule).isViolateRegulation,
            ErrorCode.GAME_USER_CUP_MACHINE_NOT_FILLED_REGULATION
        );

        CupEntrant? own = cups.Mine(cup);
        if (own is null)
        {
            // Asked before room and time, so that who lacks the key gets the same answer whether
            // the cup is full, closed or open.
            request.Require(cups.MayEnter(cup), ErrorCode.GAME_USER_CUP_ILLEGAL_ROOM_ID);
            bool isHost = cup.Host == request.UserId;
            // A new entrant is taken only before the first round closes; Between is enough just
            // for changing a machine. The people who seem to be in an open cup aren't among its
            // entrants yet and take no room here.
            request.Require(
                status == CupStatus.Open && cups.HasRoom(cup) && (!isHost || cups.Plan(cup).isAllowOwnerEntry),
                ErrorCode.GAME_USER_CUP_NOT_ACCEPTING_ENTRY
            );
            if (!isHost)
            {
                // Counts cups of other hosts that still run: with two of them this entry passes,
                // with three it is refused. Cups that are over don't count, even while their
                // reward waits.
                request.Require(
                    cups.Unrewarded.Count(other => other.Cup.Host != request.UserId && !other.Cup.IsOver) < CupRules.MostEntries,
                    ErrorCode.GAME_USER_CUP_ENTRY_COUNT_LIMIT
                );
                // The last check of a new entry is behind it, so a refused guest pays nothing. A
                // cup without a fee passes an empty list.
                request.Ledger.Pay(cup.Fee.quantity > 0 ? [cup.Fee] : []);
            }
            PlayerDocument player = request.Player;
            own = new CupEntrant
            {
                UserId = request.UserId,
                Name = player.Name,
                ProfileId = player.ProfileId,
            };
            // Appended, because the lines of a match name entrants by their index in this list;
            // removing or reordering them would give results to others.
            cup.Entrants.Add(own);
            // Ticket only builds a ticket when there is none. Unless it is saved, Unrewarded
            // doesn't find the cup, and the limit above would miss it.
            request.Store.Save(cups.Ticket(cup));
            request.Service<CupTalk>().TellOf(cup, own);
            request.Happenings.Raise("usercup.entry");
        }
        // Only a player who was in already can fail here, since a new entry needed an open cup.
        if (status is not (CupStatus.Open or CupStatus.Between))
            throw new Refusal(
                ErrorCode.GAME_USER_CUP_NOT_ACCEPTING_ENTRY,
                cup.IsOver ? "This cup is over. " : "The round is closed already. Your machine starts in it as you entered it. "
            );
        // Puts a new copy in place of the old one instead of altering it, so BestMachine still
        // holds the machine that drove the best time.
        own.Machine = machine;
        request.Store.Save(cup);
        int round = cup.Rounds.Count;
        // The draw is made when the round is played, so the number names match 0 and lane 0 of the
        // coming round. Find refuses it until that round was run.
        long id = CupEntryId.Of(cup, round, 0);
        return new ApiTavrinResponseRaceUserCupEntryRace
        {
            userCupEntry = request.Service<CupRecords>().Entry(cup, own),
            userCupRaceEntry = new UserCupRaceEntry
            {
                userCupRaceEntryId = id,
                status = 1,
                raceCategory = Definitions.RaceCategory.USER_CUP,
                raceEntryId = id,
                raceUniqueId = $"cup:{cup.Id}:{round + 1}",
            },
        };
    }

    /// <summary>The host closes the entry early; all rounds move up, to full minutes, because their start is told without seconds.</summary>
    [Command("race/userCup/forceStart", Effort = Effort.Race)]
    public ApiTavrinResponseRaceUserCupForceStart Start(Request request, ApiTavrinRequestRaceUserCupForceStart body)
    {
        Cups cups = request.Service<Cups>();
        CupDocument cup = cups.Get(body.userCupId);
        request.Require(
            cup.Host == request.UserId && cups.Status(cup) is CupStatus.Open or CupStatus.Between,
            ErrorCode.GAME_USER_CUP_NOT_ALLOW_FORCE_START
        );
        int next = cup.Rounds.Count;
        // The new start is a minute from now, rounded to the nearest full minute. At 1000 it is
        // (1000 + 60 + 30) / 60 * 60 = 1080, so a round planned for 1500 moves up by 420 seconds.
        // Entries close a minute before a start on a full minute, so the result can't be below 0
        // while they are open.
        long sooner = cup.Starts[next] - (request.Now + CupRules.Closing + 30) / 60 * 60;
        cup.ClosedAt[next] = request.Now;
        // Later rounds move by the same amount, which keeps the pauses between them; those already
        // run keep their times.
        for (int round = next; round < cup.Starts.Count; round++)
            cup.Starts[round] -= sooner;
        request.Store.Save(cup);
        // Found anew, because entries are closed now: Advance fills free places of an open cup
        // before its first round, or plays all rounds at once when nobody is in it.
        return new ApiTavrinResponseRaceUserCupForceStart { userCup = request.Service<CupRecords>().Full(cups.Get(cup.Id)) };
    }

    /// <summary>Results of one round; of the last one when none is named.</summary>
    [Command("userCup/raceResult", Reads = true)]
    public ApiTavrinResponseUserCupRaceResult Round(Request request, ApiTavrinRequestUserCupRaceResult body)
    {
        Cups cups = request.Service<Cups>();
        CupRecords records = request.Service<CupRecords>();
        CupDocument cup = cups.Get(body.userCupId);
        // Rounds are asked for from 1 and kept from 0. With three rounds run, 0 gives index 2 and
        // 4 gives index 3, which is answered with an empty result; so is a cup before its first
        // round, at index -1.
        int round = (body.round > 0 ? body.round : cup.Rounds.Count) - 1;
        if (round < 0 || round >= cup.Rounds.Count)
            return new ApiTavrinResponseUserCupRaceResult();
        return new ApiTavrinResponseUserCupRaceResult
        {
            matchResultList =
            [
                .. cup.Rounds[round]
                    .Select(
                        (match, number) =>
                            new UserCupMatchResult
                            {
                                matchBlock = number + 1,
                                raceResultList =
                                [
                                    .. match.Lines.Select(
                                        (line, place) =>
                                            new UserCupRaceResult
                                            {
                                                position = place + 1,
                                                profileId = cup.Entrants[line.Entrant].ProfileId,
                                                userName = cups.NameOf(cup.Entrants[line.Entrant].UserId, cup.Entrants[line.Entrant].Name),
                                                machine = cups.Starter(cup, cup.Entrants[line.Entrant]).Machine,
                                                raceTimeMsec = line.Time,
                                                winningPoint = line.Points,
                                                raceEntryId = CupEntryId.Of(cup, round, number, line.Lane),
                                                raceCategory = Definitions.RaceCategory.USER_CUP,
                                            }
                                    ),
                                ],
                            }
                    ),
            ],
        };
    }

    /// <summary>
    /// Gives the full record of a match, kept or run again by Cups.Film. Lanes count from 1, so a
    /// number without a lane falls back to the first.
    /// </summary>
    [Command("race/userCup/result", Reads = true)]
    public ApiTavrinResponseRaceUserCupResult Film(Request request, ApiTavrinRequestRaceUserCupResult body)
    {
        (CupDocument cup, int round, int match, int lane) = Find(request, body.raceEntryId);
        RaceResultRecord film = request.Service<Cups>().Film(cup, round, match).Film;
        return new ApiTavrinResponseRaceUserCupResult
        {
            raceResultData = film,
            awakeningSkillAcvList = RaceRecorder.Awakenings(film, Math.Max(1, lane)),
        };
    }

    /// <summary>The result of any match. Looking at the own one marks the round as seen.</summary>
    [Command("race/userCup/resultInfo", AgainBecause = "looking again shows the same")]
    public ApiTavrinResponseRaceUserCupResultInfo Result(Request request, ApiTavrinRequestRaceUserCupResultInfo body)
    {
        Cups cups = request.Service<Cups>();
        (CupDocument cup, int round, int match, int lane) = Find(request, body.raceEntryId);
        List<CupLine> lines = cup.Rounds[round][match].Lines;
        int own = lines.FindIndex(line => cup.Entrants[line.Entrant].UserId == request.UserId);
        CupTicketDocument ticket = cups.Ticket(cup);
        // Seen is a number of rounds while round is an index. With Seen at 0, looking at index 2
        // sets it to 3, and See reports the two skipped rounds too.
        if (own >= 0 && ticket.Seen <= round)
            cups.See(cup, ticket, round + 1);
        List<RaceResultMachine> rows = cups.Film(cup, round, match).Rows;
        // An onlooker gets the place of the lane in the race number, or 1 when no line has that
        // lane. Advice goes to a player who didn't come first or who retired, even if he is the
        // first line.
        return new ApiTavrinResponseRaceUserCupResultInfo
        {
            myPosition = 1 + Math.Max(0, own >= 0 ? own : lines.FindIndex(line => line.Lane == lane)),
            raceResultInfoList = rows,
            // No part is proposed: the cup drives the machine as it was entered, whatever is put in now.
            raceResultAdviceHintsTipsUrlList =
                own < 0 || lines[own] is { Time: > 0 } && own == 0
                    ? []
                    : RaceAdvice.For(rows.First(row => row.startLane == lines[own].Lane), cup.Course.courseId),
        };
    }

    /// <summary>
    /// Searched among the player's own machines, so the number of somebody else's is refused like
    /// an unknown one.
    /// </summary>
    private static MachineDocument Machine(Request request, long id) =>
        request.Store.Find<MachineDocument>(request.UserId, id) ?? throw new Refusal(ErrorCode.GAME_USER_CUP_NOT_FOUND_MACHINE);

    /// <summary>
    /// Numbers of other races, unknown cups, and rounds or matches that weren't run are refused
    /// alike, so callers may index the rounds directly. The lane isn't checked; callers have to
    /// cope with one that no line has.
    /// </summary>
    private static (CupDocument Cup, int Round, int Match, int Lane) Find(Request request, long entryId) =>
        CupEntryId.Read(entryId) is { } id
        && request.Service<Cups>().Find(id.Cup) is { } cup
        && id.Round < cup.Rounds.Count
        && id.Match < cup.Rounds[id.Round].Count
            ? (cup, id.Round, id.Match, id.Lane)
            : throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_RESULT);
}
