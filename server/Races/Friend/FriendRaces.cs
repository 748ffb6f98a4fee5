namespace Tavrin.Server.Races;

/// <summary>
/// Friend matches: a host opens a room, others type its code, everybody gives the start signal alone, and when the host
/// closes the entry the race is run for all of them. Free places go to computer players.
/// </summary>
public sealed class FriendRaces : CommandGroup, IRaceSource
{
    private const int EntryOpen = 30 * 60,
        Lifetime = 60 * 60;
    private const int PollEvery = 3000;
    private const int MostCode = 9999;

    /// <summary>Rooms of one host, besides the newest, that nobody has entered.</summary>
    private const int MostEmpty = 3;

    private enum RoomStatus
    {
        WaitStart = 0,
        CloseEntry = 1,
        Start = 2,
        WaitEntry = 3,
    }

    public string Word => "friend";

    public RaceInfo? Describe(Request request, string raceId) =>
        FindRoom(request, raceId) is { } room && Course(request, room) is { } race ? Race(race, room) : null;

    [Command("race/friend/raceList")]
    public ApiTavrinResponseRaceFriendRaceList Courses(Request request) => new() { raceList = [.. PracticeCommands.Races(request)] };

    [Command("race/friend/create")]
    public ApiTavrinResponseRaceFriendCreate Open(Request request, ApiTavrinRequestRaceFriendCreate body)
    {
        request.Require(body.roomCode is >= 0 and <= MostCode, ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM);
        // A room can't take another room's course: they could lead round in a circle.
        request.Require(!body.raceUniqueId.StartsWith(Word + ":", StringComparison.Ordinal), ErrorCode.GAME_RACE_NOT_FOUND_RACE);
        RaceInfo race = request.Service<RaceEntries>().Describe(body.raceUniqueId);
        List<FriendRoomDocument> rooms = request.Store.All<FriendRoomDocument>(0);
        // Keys are few: whoever opens one room after the other gives the empty ones back.
        foreach (
            FriendRoomDocument? old in rooms
                .Where(old => !IsAlive(request, old))
                .Concat(
                    rooms
                        .Where(old =>
                            IsAlive(request, old) && old.Host == request.UserId && old.Code != body.roomCode && old.Entrants.Count == 0
                        )
                        .SkipLast(MostEmpty)
                )
                .ToList()
        )
            request.Service<RaceEntries>().Drop(old);
        FriendRoomDocument? room = FindRoom(request, body.roomCode);
        request.Require(room is null || room.Host == request.UserId, ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM);
        // After its race the same code opens a new room.
        if (room is { Rows.Count: > 0 })
            room = null;
        if (room is null)
        {
            room = new FriendRoomDocument
            {
                Id = request.Store.NextId<FriendRoomDocument>(0),
                Key = FriendRoomDocument.KeyOf(body.roomCode),
                Code = body.roomCode,
                Host = request.UserId,
                HostName = request.Player.Name,
                CourseRaceId = race.raceUniqueId,
                OpenedAt = request.Now,
            };
            request.Store.Save(room);
        }
        return new ApiTavrinResponseRaceFriendCreate { raceFriendRoomList = [Record(request, room)] };
    }

    [Command("race/friend/join")]
    public ApiTavrinResponseRaceFriendJoin Join(Request request, ApiTavrinRequestRaceFriendJoin body)
    {
        FriendRoomDocument? room = FindRoom(request, body.roomCode);
        request.Require(
            room is not null && room.Rows.Count == 0 && request.Now < room.OpenedAt + EntryOpen,
            ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM
        );
        bool isIn = room.Entrants.Any(entrant => entrant.UserId == request.UserId);
        request.Require(isIn || room.Entrants.Count < Places(request, room), ErrorCode.GAME_RACE_REACHED_ENTRY_NUM_UPPER_LIMIT);
        return new ApiTavrinResponseRaceFriendJoin { raceFriendRoomList = [Record(request, room)] };
    }

    /// <summary>Puts a machine into the room. Until the race, its entry holds a run alone: the start signal needs something to
    /// show.</summary>
    public EntryDocument? Enter(Request request, ApiTavrinRequestRaceEntryRace body)
    {
        FriendRoomDocument? room = FindRoom(request, body.raceUniqueId);
        request.Require(
            room is not null && room.Rows.Count == 0 && request.Now < room.OpenedAt + EntryOpen,
            ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM
        );
        RaceEntries entries = request.Service<RaceEntries>();
        if (room.Entrants.Find(entrant => entrant.UserId == request.UserId) is { } before)
            return entries.Get(before.EntryId);
        request.Require(room.Entrants.Count < Places(request, room), ErrorCode.GAME_RACE_REACHED_ENTRY_NUM_UPPER_LIMIT);

        RaceInfo race = Course(request, room) ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_RACE);
        Starter own = request.Service<RaceMachines>().Own(body.machineId, 0, race.course!.courseId);
        EntryDocument entry = entries.Enter(Plan(race, room, own, []));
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
        return entry;
    }

    [Command("race/friend/close")]
    public ApiTavrinResponseRaceFriendClose Close(Request request, ApiTavrinRequestRaceFriendClose body)
    {
        FriendRoomDocument room = FindRoom(request, body.raceUniqueId) ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM);
        request.Require(room.Host == request.UserId, ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM);
        request.Require(room.Entrants.Any(entrant => entrant.UserId == room.Host), ErrorCode.GAME_RACE_FRIEND_NO_HOST_USER_ENTRY);
        Run(request, room);
        return new ApiTavrinResponseRaceFriendClose { isClose = 1 };
    }

    [Command("race/friend/wait")]
    public ApiTavrinResponseRaceFriendWait Wait(Request request, ApiTavrinRequestRaceFriendWait body)
    {
        FriendRoomDocument room = FindRoom(request, body.raceUniqueId) ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM);
        if (request.Now >= room.OpenedAt + EntryOpen)
            Run(request, room);
        ApiTavrinResponseRaceFriendWait answer = new() { waitPollingMilliSecond = PollEvery, raceFriendRoomList = [Record(request, room)] };
        if (room.Rows.Count == 0 || room.Entrants.Find(entrant => entrant.UserId == request.UserId) is not { } own)
            return answer;

        RaceEntries entries = request.Service<RaceEntries>();
        EntryDocument entry = entries.Get(own.EntryId);
        RaceResultRecord record = entries.Film(room);
        if (entry.Payment is null)
        {
            // The times of the room hold everybody's reaction already.
            entry.Reaction = 0;
            entries.SetResult(entry, record, room.Rows, own.Lane);
            entries.Close(entry);
        }
        answer.raceEntryList = [entry.Record()];
        answer.raceResultDataList = [record];
        answer.raceResultAnalyzeWaitList =
        [
            new RaceResultAnalyzeWait
            {
                raceResultId = record.raceResultId,
                awakeningSkillAcvList = RaceRecorder.Awakenings(record, own.Lane),
            },
        ];
        return answer;
    }

    private void Run(Request request, FriendRoomDocument room)
    {
        if (room.Rows.Count > 0 || room.Entrants.Count == 0 || Course(request, room) is not { } race)
            return;
        List<Starter> starters =
        [
            .. room.Entrants.Select(entrant => new Starter(
                entrant.Machine,
                entrant.Name,
                MachineBuild.OfValues(RaceCatalogue.Default, entrant.Values, entrant.Machine.machinePartsSettingList)
            )
            {
                Reaction = Reaction(request.Store.Find<EntryDocument>(entrant.UserId, entrant.EntryId)),
            }),
        ];
        if (RaceCatalogue.Default.Courses.TryGetValue(race.course!.courseId, out CatalogueCourse? course))
        {
            double[] strengths = [0.2, 0.4, 0, 0.6];
            bool jumps = Track.TryLay(RaceCatalogue.Default, course.Sections, out _)!.HasJump;
            starters.AddRange(
                Server
                    .Rivals.Nearest(course.CourseId, strengths.Take(course.Lanes - starters.Count).Select(course.TimeOf))
                    .Select(rival => Server.Rivals.Make(rival, jumps, (250, 700)))
            );
        }
        ulong seed = Chance.Mix(Server.WorldSeed, "friend", room.Id);
        ComputedRace result = RaceRecorder.Run(RaceCatalogue.Default, Plan(race, room, starters[0], starters[1..]), seed, room.Id);
        for (int i = 0; i < room.Entrants.Count; i++)
            room.Entrants[i].Lane = result.Record.raceRecordList[i].startLane;
        room.Rows = result.Rows;
        request.Store.Save(room);
        request.Service<RaceEntries>().Keep(room, result.Record);

        static (int, int) Reaction(EntryDocument? entry) => (Math.Max(0, entry?.Reaction ?? 0), Math.Max(0, entry?.Reaction ?? 0));
    }

    private static RacePlan Plan(RaceInfo race, FriendRoomDocument room, Starter own, IReadOnlyList<Starter> others) =>
        new()
        {
            Category = Definitions.RaceCategory.FRIEND,
            RaceId = IdOf(room),
            Name = race.name,
            Course = race.course!,
            Laps = race.laps,
            Own = own,
            Rivals = others,
            StartLane = 0,
        };

    private static string IdOf(FriendRoomDocument room) => $"friend:{room.Id}";

    private static FriendRoomDocument? FindRoom(Request request, string raceId) =>
        long.TryParse(raceId.Split(':').ElementAtOrDefault(1), out long id)
        && request.Store.Find<FriendRoomDocument>(0, id) is { } room
        && IsAlive(request, room)
            ? room
            : null;

    private static FriendRoomDocument? FindRoom(Request request, int code) =>
        request.Store.AllKey<FriendRoomDocument>(FriendRoomDocument.KeyOf(code)).LastOrDefault(room => IsAlive(request, room));

    private static bool IsAlive(Request request, FriendRoomDocument room) => request.Now < room.OpenedAt + Lifetime;

    private static RaceInfo? Course(Request request, FriendRoomDocument room) =>
        request.Service<RaceEntries>().Source(room.CourseRaceId)?.Describe(request, room.CourseRaceId);

    private static int Places(Request request, FriendRoomDocument room) =>
        Course(request, room)?.course is { } course && Track.TryLay(RaceCatalogue.Default, RaceRecorder.Laid(course), out _) is { } track
            ? track.Lanes
            : 0;

    private static RaceInfo Race(RaceInfo race, FriendRoomDocument room)
    {
        race.raceUniqueId = IdOf(room);
        race.raceCategory = Definitions.RaceCategory.FRIEND;
        race.entryDeadlineTimestamp = room.OpenedAt + EntryOpen;
        return race;
    }

    private static RaceFriendRoom Record(Request request, FriendRoomDocument room)
    {
        bool isIn = room.Entrants.Any(entrant => entrant.UserId == request.UserId);
        RaceInfo? race = Course(request, room);
        return new RaceFriendRoom
        {
            roomCode = room.Code,
            raceCategory = Definitions.RaceCategory.FRIEND,
            raceUniqueId = IdOf(room),
            ownerName = room.HostName,
            isClosedPermission = room.Host == request.UserId && isIn && room.Rows.Count == 0 ? 1 : 0,
            maxEntryCount = Places(request, room),
            nowEntryCount = room.Entrants.Count,
            raceFriendStatus = (int)(
                room.Rows.Count > 0 ? RoomStatus.Start
                : isIn ? RoomStatus.WaitStart
                : RoomStatus.WaitEntry
            ),
            closeAtTimestamp = room.OpenedAt + EntryOpen,
            course = race?.course,
            laps = race?.laps ?? 0,
        };
    }
}
