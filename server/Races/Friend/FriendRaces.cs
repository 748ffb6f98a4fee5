using Tavrin.Server.Missions;

namespace Tavrin.Server.Races;

/// <summary>
/// Friend matches: a host opens a room, others type its code, everybody gives the start signal alone, and when the host
/// closes the entry the race is run for all of them. Free places go to computer players.
/// </summary>
public sealed class FriendRaces : CommandGroup, IRaceSource, IBadges
{
    private const int EntryOpen = 30 * 60,
        Watched = 30 * 60,
        Missed = 24 * 60 * 60,
        AtTheLights = 60,
        ToldAnewAfter = 5 * 60;
    private const int PollEvery = 3000;
    private const int MostCode = 9999;

    /// <summary>Wrong keys of one player a minute: there are so few that all could be tried.</summary>
    private const int MostTries = 20;

    private const int ClosedAtOnce = 20;

    /// <summary>Counter that holds the number of a host's newest room.</summary>
    private const string OwnRoom = "friend.room";

    /// <summary>Counter that holds the number of a player's newest entry.</summary>
    private const string OwnEntry = "friend.entry";

    private enum RoomStatus
    {
        WaitStart = 0,
        CloseEntry = 1,
        Start = 2,
        WaitEntry = 3,
    }

    public string Word => "friend";

    public RaceInfo? Describe(Request request, string raceId) => FindRoom(request, raceId) is { } room ? Race(request, room) : null;

    [Command("race/friend/raceList", Reads = true)]
    public ApiTavrinResponseRaceFriendRaceList Courses(Request request) => new() { raceList = [.. PracticeCommands.Races(request)] };

    /// <summary>
    /// A host has one open room. A new one takes the place of an empty one; a room with machines in it stays, and is the answer.
    /// </summary>
    [Command("race/friend/create")]
    public ApiTavrinResponseRaceFriendCreate Open(Request request, ApiTavrinRequestRaceFriendCreate body)
    {
        request.Require(body.roomCode is >= 0 and <= MostCode, ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM);
        // A room can't take another room's course: they could lead round in a circle.
        request.Require(!body.raceUniqueId.StartsWith(Word + ":", StringComparison.Ordinal), ErrorCode.GAME_RACE_NOT_FOUND_RACE);
        RaceInfo race = request.Service<RaceEntries>().Describe(body.raceUniqueId);
        FriendRoomDocument? own = request.Store.Find<FriendRoomDocument>(0, request.Store.Count(request.UserId, OwnRoom, Counters.Ever));
        if (own is not null && !TakesMachines(request, own))
            own = null;
        if (own is { Entrants.Count: > 0 })
            return new ApiTavrinResponseRaceFriendCreate { raceFriendRoomList = [Record(request, own)] };

        if (FindRoom(request, body.roomCode) is { } taken && taken.Host != request.UserId)
            throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM, "Another room has this key. Try another one. ");
        if (own is not null && (own.Code != body.roomCode || own.CourseRaceId != race.raceUniqueId))
        {
            request.Store.Delete(own);
            own = null;
        }
        CloseOld(request);
        // Its time begins anew only together with its invitation, which names its end.
        bool isNew = own is null || request.Now >= own.OpenedAt + ToldAnewAfter;
        own ??= new FriendRoomDocument
        {
            Id = request.Store.NextId<FriendRoomDocument>(0),
            Key = FriendRoomDocument.KeyOf(body.roomCode),
            Code = body.roomCode,
            Secret = Secrets.Number(1, int.MaxValue),
            Host = request.UserId,
            CourseRaceId = race.raceUniqueId,
            CourseName = race.name,
            Course = race.course!,
            Laps = race.laps,
        };
        if (isNew)
            own.OpenedAt = request.Now;
        request.Store.Save(own);
        request.Store.SetCount(request.UserId, OwnRoom, Counters.Ever, own.Id);
        if (isNew)
            Invite(request, own);
        return new ApiTavrinResponseRaceFriendCreate { raceFriendRoomList = [Record(request, own)] };
    }

    /// <summary>A station hears of a match on one of its courses.</summary>
    private static void Invite(Request request, FriendRoomDocument room)
    {
        if (Stations.StationRaces.NumberOf(room.CourseRaceId) is not 0 and var race)
            request
                .Service<Rooms>()
                .Tell(
                    $"station:{Stations.StationRace.StationOf(race)}",
                    "inviteFriendRace",
                    "TEXT_ID_FRIEND_MATCH_INVITATION",
                    new Dictionary<string, object>
                    {
                        ["roomCode"] = room.Code,
                        ["startAt"] = room.OpenedAt - 1,
                        ["finishAt"] = room.OpenedAt + EntryOpen,
                    }
                );
    }

    [Command("race/friend/join")]
    public ApiTavrinResponseRaceFriendJoin Join(Request request, ApiTavrinRequestRaceFriendJoin body)
    {
        string tries = "room:" + request.UserId;
        if (
            Server.Doorman.IsShut(tries, MostTries)
            || (FindRoom(request, body.roomCode) ?? FindUnseen(request, body.roomCode)) is not { } room
        )
        {
            Server.Doorman.Count(tries);
            throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM);
        }
        bool isIn = room.Entrants.Any(entrant => entrant.UserId == request.UserId);
        request.Require(isIn || HasPlace(request, room), ErrorCode.GAME_RACE_REACHED_ENTRY_NUM_UPPER_LIMIT);
        return new ApiTavrinResponseRaceFriendJoin { raceFriendRoomList = [Record(request, room)] };
    }

    /// <summary>Puts a machine into the room.</summary>
    public EntryDocument? Enter(Request request, ApiTavrinRequestRaceEntryRace body)
    {
        FriendRoomDocument? room = FindRoom(request, body.raceUniqueId);
        if (room is null || !TakesMachines(request, room))
            throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM, "This room takes no more machines. ");
        RaceEntries entries = request.Service<RaceEntries>();
        if (room.Entrants.Find(entrant => entrant.UserId == request.UserId) is { } before)
            return entries.Get(before.EntryId);
        request.Require(HasPlace(request, room), ErrorCode.GAME_RACE_REACHED_ENTRY_NUM_UPPER_LIMIT);

        Starter own = request.Service<RaceMachines>().Own(body.machineId, 0, room.Course.courseId);
        EntryDocument entry = entries.Enter(Plan(room, own, [], lane: room.Entrants.Count + 1));
        entry.IsAwaited = true;
        request.Store.Save(entry);
        room.Entrants.Add(
            new FriendEntrant
            {
                UserId = request.UserId,
                EntryId = entry.Id,
                Name = own.Name,
                Machine = own.Machine,
                Values = request
                    .Service<Garage.Machines>()
                    .Values(request.Store.Find<MachineDocument>(request.UserId, body.machineId)!)
                    .ToDictionary(value => value.Unit.raceParam, value => value.Total),
            }
        );
        request.Store.Save(room);
        request.Store.SetCount(request.UserId, OwnEntry, Counters.Ever, entry.Id);
        return entry;
    }

    /// <summary>Whoever has left the room finds the race behind this key, once it has run.</summary>
    public IEnumerable<Badge> Badges(Request request)
    {
        long own = request.Store.Count(request.UserId, OwnEntry, Counters.Ever);
        if (
            own == 0
            || request.Service<RaceEntries>().Find(own) is not { } entry
            || entry is { Payment: not null, IsOnlyTold: false }
            || FindRoom(request, entry.RaceId) is not { } room
        )
            yield break;
        Badge mark = BadgeCommands.Mark(Definitions.Button.FOOTER_RACE_EVERYONE, Definitions.Badge.RULE_USER_CUP_MANY_RACE_RESULT, 1);
        mark.openedTime = room.HasRun ? 0 : (uint)(room.OpenedAt + EntryOpen);
        yield return mark;
    }

    [Command("race/friend/close", Effort = Effort.Race)]
    public ApiTavrinResponseRaceFriendClose Close(Request request, ApiTavrinRequestRaceFriendClose body)
    {
        FriendRoomDocument room = FindRoom(request, body.raceUniqueId) ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM);
        request.Require(room.Host == request.UserId, ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM);
        request.Require(room.Entrants.Any(entrant => entrant.UserId == room.Host), ErrorCode.GAME_RACE_FRIEND_NO_HOST_USER_ENTRY);
        if (!room.HasRun && room.Entrants.Find(entrant => IsAtTheLights(request, entrant)) is { } late)
            throw new Refusal(
                ErrorCode.GAME_RACE_FRIEND_NO_HOST_USER_ENTRY,
                $"{late.Name} is at the start lights now.\nStart the race a little later. "
            );
        Run(request, room);
        return new ApiTavrinResponseRaceFriendClose { isClose = 1 };
    }

    [Command("race/friend/wait", AgainBecause = "looking again shows the same", Effort = Effort.Race)]
    public ApiTavrinResponseRaceFriendWait Wait(Request request, ApiTavrinRequestRaceFriendWait body)
    {
        ApiTavrinResponseRaceFriendWait answer = new() { waitPollingMilliSecond = PollEvery };
        // Whoever still waits in a room that is over is told by its screen.
        if (FindRoom(request, body.raceUniqueId) is not { } room)
            return answer;
        if (!TakesMachines(request, room))
            Run(request, room);
        answer.raceFriendRoomList = [Record(request, room)];
        if (room.Entrants.Find(entrant => entrant.UserId == request.UserId) is not { } own)
            return answer;
        EntryDocument entry = request.Service<RaceEntries>().Get(own.EntryId);
        if (!room.HasRun)
        {
            answer.raceWaitingStartList = entry.IsWaitingForStart ? [entry.Record()] : [];
            return answer;
        }

        RaceResultRecord record = request.Service<RaceEntries>().Film(entry);
        answer.raceEntryList = [entry.Record()];
        answer.raceResultDataList = [record];
        answer.raceResultAnalyzeWaitList =
        [
            new RaceResultAnalyzeWait
            {
                raceResultId = record.raceResultId,
                awakeningSkillAcvList = RaceRecorder.Awakenings(record, entry.OwnLane),
            },
        ];
        return answer;
    }

    /// <summary>Everybody may have left before the entry ended.</summary>
    public void Settle(Request request, EntryDocument entry)
    {
        if (FindRoom(request, entry.RaceId) is { } room && !TakesMachines(request, room))
            Run(request, room);
    }

    /// <summary>Looks at the oldest rooms. One race is enough for a command that only opens a room.</summary>
    private void CloseOld(Request request)
    {
        foreach (FriendRoomDocument old in request.Store.After<FriendRoomDocument>(0, 0, ClosedAtOnce))
        {
            if (!IsKept(request, old))
                request.Store.Delete(old);
            else if (!old.HasRun && !TakesMachines(request, old))
            {
                Run(request, old);
                return;
            }
        }
    }

    private void Run(Request request, FriendRoomDocument room)
    {
        if (room.HasRun)
            return;
        List<EntryDocument?> entries =
        [
            .. room.Entrants.Select(entrant => request.Store.Find<EntryDocument>(entrant.UserId, entrant.EntryId)),
        ];
        List<Starter> starters =
        [
            .. room.Entrants.Zip(entries, (entrant, entry) =>
                new Starter(
                    entrant.Machine,
                    entrant.Name,
                    MachineBuild.OfValues(RaceCatalogue.Default, entrant.Values, entrant.Machine.machinePartsSettingList)
                )
                {
                    Reaction = Reaction(entry),
                }
            ),
        ];
        if (RaceCatalogue.Default.Courses.TryGetValue(room.Course.courseId, out CatalogueCourse? course))
        {
            double[] strengths = [0.2, 0.4, 0, 0.6];
            bool jumps = course.Track.HasJump;
            starters.AddRange(
                Server
                    .Rivals.Nearest(course.CourseId, strengths.Take(course.Lanes - starters.Count).Select(course.TimeOf))
                    .Select(rival => Server.Rivals.Make(rival, jumps, (250, 700)))
            );
        }
        ulong seed = Chance.Mix(Server.WorldSeed, "friend", room.Id);
        ComputedRace result = RaceRecorder.Run(RaceCatalogue.Default, Plan(room, starters[0], starters[1..], lane: 1), seed, room.Id);
        foreach ((EntryDocument? entry, RaceRecord lane) in entries.Zip(result.Record.raceRecordList))
        {
            if (entry is null)
                continue;
            // The times hold everybody's reaction already.
            entry.IsAwaited = false;
            entry.Reaction = 0;
            request.Service<RaceEntries>().SetResult(entry, result.Record, result.Rows, lane.startLane);
        }
        room.HasRun = true;
        room.EndsAt = request.Now + Watched;
        request.Store.Save(room);

        // Whoever never gave the signal has won nothing by it.
        static (int, int) Reaction(EntryDocument? entry)
        {
            int reaction = entry is { Reaction: >= 0 } ? entry.Reaction : RaceOrder.SlowestReaction;
            return (reaction, reaction);
        }
    }

    /// <summary>Who comes first has the first lane, and so on: each sees his own while he gives the signal alone.</summary>
    private static RacePlan Plan(FriendRoomDocument room, Starter own, IReadOnlyList<Starter> others, int lane) =>
        new()
        {
            Category = Definitions.RaceCategory.FRIEND,
            RaceId = IdOf(room),
            Name = room.CourseName,
            Course = room.Course,
            Laps = room.Laps,
            Own = own,
            Rivals = others,
            StartLane = lane,
        };

    /// <summary>Whoever counts on from another room's number doesn't get into this one.</summary>
    private static string IdOf(FriendRoomDocument room) => $"friend:{room.Id}:{room.Secret}";

    private static FriendRoomDocument? FindRoom(Request request, string raceId) =>
        request.Store.Find<FriendRoomDocument>(0, RaceId.Number<long>(raceId)) is { } room && IdOf(room) == raceId && IsAlive(request, room)
            ? room
            : null;

    private static FriendRoomDocument? FindRoom(Request request, int code) =>
        request.Store.AllKey<FriendRoomDocument>(FriendRoomDocument.KeyOf(code)).LastOrDefault(room => TakesMachines(request, room));

    /// <summary>Whoever left before the race finds it by the same key, until it was watched.</summary>
    private static FriendRoomDocument? FindUnseen(Request request, int code) =>
        request
            .Store.AllKey<FriendRoomDocument>(FriendRoomDocument.KeyOf(code))
            .LastOrDefault(room => IsAlive(request, room) && IsUnseen(request, room));

    private static bool IsUnseen(Request request, FriendRoomDocument room) =>
        room.Entrants.Find(entrant => entrant.UserId == request.UserId) is { } own
        && request.Service<RaceEntries>().Find(own.EntryId) is { Payment: null } or { IsOnlyTold: true };

    /// <summary>A race that began now would take the start away from him. Nobody waits long for one who doesn't come back.</summary>
    private static bool IsAtTheLights(Request request, FriendEntrant entrant) =>
        entrant.UserId != request.UserId
        && request.Store.Find<EntryDocument>(entrant.UserId, entrant.EntryId) is { IsWaitingForStart: true } entry
        && request.Now < entry.At + AtTheLights;

    private static bool TakesMachines(Request request, FriendRoomDocument room) => !room.HasRun && request.Now < room.OpenedAt + EntryOpen;

    /// <summary>An empty room ends with its entry, any other some time after its race; for whoever hasn't seen that, later.</summary>
    private static bool IsAlive(Request request, FriendRoomDocument room) =>
        IsKept(request, room)
        && (request.Now < (room.HasRun ? room.EndsAt : room.OpenedAt + EntryOpen + Watched) || IsUnseen(request, room));

    private static bool IsKept(Request request, FriendRoomDocument room) =>
        room.Entrants.Count == 0 ? request.Now < room.OpenedAt + EntryOpen : !room.HasRun || request.Now < room.EndsAt + Missed;

    /// <summary>One place is the host's: the race waits for him.</summary>
    private static bool HasPlace(Request request, FriendRoomDocument room) =>
        room.Entrants.Count(entrant => entrant.UserId != room.Host) < Places(room) - (room.Host == request.UserId ? 0 : 1);

    private static int Places(FriendRoomDocument room) => Track.TryLay(RaceCatalogue.Default, room.Course, out _)?.Lanes ?? 0;

    /// <summary>As the host chose it: under the number of a test course everybody else finds another one, or none.</summary>
    private static RaceInfo Race(Request request, FriendRoomDocument room)
    {
        RaceInfo race = request.Service<RaceEntries>().Source(room.CourseRaceId)?.Describe(request, room.CourseRaceId) ?? new RaceInfo();
        race.name = room.CourseName;
        race.course = room.Course;
        race.laps = room.Laps;
        race.raceUniqueId = IdOf(room);
        race.raceCategory = Definitions.RaceCategory.FRIEND;
        race.entryDeadlineTimestamp = room.OpenedAt + EntryOpen;
        return race;
    }

    private static RaceFriendRoom Record(Request request, FriendRoomDocument room)
    {
        bool isIn = room.Entrants.Any(entrant => entrant.UserId == request.UserId);
        return new RaceFriendRoom
        {
            roomCode = room.Code,
            raceCategory = Definitions.RaceCategory.FRIEND,
            raceUniqueId = IdOf(room),
            ownerName = request.Store.Find<PlayerDocument>(room.Host)?.Name ?? "",
            isClosedPermission = room.Host == request.UserId && !room.HasRun ? 1 : 0,
            maxEntryCount = Places(room),
            nowEntryCount = room.Entrants.Count,
            raceFriendStatus = (int)(
                room.HasRun ? RoomStatus.Start
                : isIn ? RoomStatus.WaitStart
                : RoomStatus.WaitEntry
            ),
            closeAtTimestamp = room.OpenedAt + EntryOpen,
            course = room.Course,
            laps = room.Laps,
        };
    }
}
