/*
 * Plays friend rooms through the server's own requests, with one client for each player. A host
 * opens a room under a key, guests join by that key, machines enter and give their start signal,
 * and the race is run when the host closes the room or its time is up. Afterwards the players read
 * the race through the room, the result request or their next visit. The tests move the server's
 * clock with Wait, because keys, rooms, missing signals and wrong guesses all depend on time.
 * Refusals are read from the client's Code or from a missing room.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server.Stations;

namespace Tavrin.Tests.Server.Races;

public class FriendRoomTests
{
    /// <summary>
    /// Follows one room from its opening to its end. The order matters: the refusals are tried
    /// while the room is still empty, and the results are compared after it is closed.
    /// </summary>
    [Fact]
    public async Task Two_players_meet_in_a_room_and_see_the_same_race()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await RaceFlowTests.Racer(server);
        using TestClient guest = await RaceFlowTests.Racer(server);
        RaceInfo course = (await host.DoAsync<ApiTavrinResponseRaceFriendRaceList>("race/friend/raceList")).raceList[0];
        var open = new ApiTavrinRequestRaceFriendCreate { roomCode = 42, raceUniqueId = course.raceUniqueId };
        RaceFriendRoom room = Assert.Single(
            (await host.DoAsync<ApiTavrinResponseRaceFriendCreate>("race/friend/create", open)).raceFriendRoomList
        );
        // Sending the same request twice gives the host his room again and not a second one.
        Assert.Equal(
            room.raceUniqueId,
            (await host.DoAsync<ApiTavrinResponseRaceFriendCreate>("race/friend/create", open)).raceFriendRoomList[0].raceUniqueId
        );
        // The key is taken while the host's room is open, so another player cannot open a room
        // with it.
        await guest.CallAsync<ApiTavrinResponseRaceFriendCreate>("race/friend/create", open);
        Assert.Equal(14003, guest.Code);

        await host.CallAsync<ApiTavrinResponseRaceFriendClose>(
            "race/friend/close",
            new ApiTavrinRequestRaceFriendClose { raceUniqueId = room.raceUniqueId }
        );
        // A room without a machine in it cannot be closed.
        Assert.Equal(14100, host.Code);
        // The 900 is the host's reaction in milliseconds, and comes back below as the startMsec of
        // his lane.
        RaceEntry own = await host.EnterRoomAsync(room, 900);
        Assert.Equal(
            room.raceUniqueId,
            (await guest.DoAsync<ApiTavrinResponseRaceFriendJoin>("race/friend/join", new ApiTavrinRequestRaceFriendJoin { roomCode = 42 }))
                .raceFriendRoomList[0]
                .raceUniqueId
        );
        // Without a reaction the entry is made but the signal is still owed, so the room lists it
        // as waiting until StartAsync gives it.
        RaceEntry left = await guest.EnterRoomAsync(room, reaction: null);
        Assert.Equal(left.raceEntryId, Assert.Single((await guest.WaitInRoomAsync(room)).raceWaitingStartList).raceEntryId);
        await guest.StartAsync(left, 100);
        ApiTavrinResponseRaceFriendWait waiting = await guest.WaitInRoomAsync(room);
        Assert.Empty(waiting.raceWaitingStartList); // nobody is sent to the signal twice
        // Both machines are in, but there is no result before the host closes the room.
        Assert.Equal(
            (0, 2, 0),
            (waiting.raceFriendRoomList[0].raceFriendStatus, waiting.raceFriendRoomList[0].nowEntryCount, waiting.raceResultDataList.Count)
        );

        await host.DoAsync<ApiTavrinResponseRaceFriendClose>(
            "race/friend/close",
            new ApiTavrinRequestRaceFriendClose { raceUniqueId = room.raceUniqueId }
        );
        ApiTavrinResponseRaceFriendWait seen = await host.WaitInRoomAsync(room);
        Assert.Equal(own.raceEntryId, Assert.Single(seen.raceEntryList).raceEntryId);
        RaceResultRecord race = Assert.Single(seen.raceResultDataList);
        // Lanes follow the order of entry and not the start: the host came first and has lane 1,
        // although the guest was 800 ms quicker at the signal.
        Assert.Equal([(1, 900), (2, 100)], race.raceRecordList.Take(2).Select(lane => (lane.startLane, lane.startMsec)));
        // Two players entered, so one of the three lanes belongs to neither of them.
        Assert.Equal(3, race.raceRecordList.Count);
        // The last section's passage time is the finish. Equal times in every lane show that both
        // players are given one race, and not a run of their own.
        Assert.Equal(
            race.raceRecordList.Select(lane => lane.sectionRecordList[^1].passageTime),
            Assert
                .Single((await guest.WaitInRoomAsync(room)).raceResultDataList)
                .raceRecordList.Select(lane => lane.sectionRecordList[^1].passageTime)
        );
        ApiTavrinResponseRaceResultInfo result = await host.DoAsync<ApiTavrinResponseRaceResultInfo>(
            "race/resultInfo",
            new ApiTavrinRequestRaceResultInfo { raceEntryId = own.raceEntryId, raceCategory = 2 }
        );
        Assert.Equal(3, result.raceResultInfoList.Count);

        server.Wait(TimeSpan.FromHours(1));
        // An hour later the room is gone, but asking for it is no error: the list is empty and the
        // code stays 0.
        Assert.Equal((0, 0), ((await host.WaitInRoomAsync(room)).raceFriendRoomList.Count, host.Code));
    }

    /// <summary>
    /// Goes through what becomes of a host's earlier room when he opens another: an empty one gives
    /// way, and one with a machine in it stays until its time is up.
    /// </summary>
    [Fact]
    public async Task A_host_has_one_open_room_and_a_new_one_is_new()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            guest = await server.RacerAsync();
        RaceFriendRoom first = (await host.OpenRoomAsync(1))!;
        server.Wait(TimeSpan.FromMinutes(20));
        RaceFriendRoom room = (await host.OpenRoomAsync(2, "practice:1002"))!;
        // The 20 minutes waited are 1200 seconds, so the new room has its full time from now on
        // and does not take over what was left of the first.
        Assert.Equal((2, 1002, first.closeAtTimestamp + 1200), (room.roomCode, room.course!.courseId, room.closeAtTimestamp));
        Assert.NotNull(await guest.OpenRoomAsync(1)); // the key of the first is free
        Assert.Null(await guest.OpenRoomAsync(2));

        // A room with a machine in it is named. Nobody enters the host's next one: it ends with its entry, and gives the key back.
        await guest.EnterRoomAsync(room, 300);
        // The request asks for key 3, but the answer is room 2 with its one machine, since that
        // room still stands.
        Assert.Equal((2, 1), Of(await host.OpenRoomAsync(3)));
        // This is long enough for room 2 to end, which leaves the host free to open one with key
        // 3.
        server.Wait(TimeSpan.FromMinutes(31));
        room = (await host.OpenRoomAsync(3))!;
        Assert.Equal((3, 0), Of(room));
        server.Wait(TimeSpan.FromMinutes(31));
        Assert.Equal((0, 0), ((await host.WaitInRoomAsync(room)).raceFriendRoomList.Count, host.Code));
        Assert.Equal((3, 0), Of(await guest.OpenRoomAsync(3)));

        // A refused opening gives null and fails here, before any values are compared.
        static (int Code, int Machines) Of(RaceFriendRoom? room) => (room!.roomCode, room.nowEntryCount);
    }

    /// <summary>
    /// One place is kept for the host, however late he comes to his own room.
    /// </summary>
    [Fact]
    public async Task Guests_leave_the_hosts_place_free()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync();
        RaceFriendRoom room = (await host.OpenRoomAsync(1))!;
        // One guest fewer than the room holds: with a maxEntryCount of 4 this lets in guests 1 to
        // 3.
        for (int guests = 1; guests < room.maxEntryCount; guests++)
            await (await server.RacerAsync()).EnterRoomAsync(room, 300);
        using TestClient late = await server.RacerAsync();
        // There is still a place left, yet the next guest is refused, for it is the host's.
        Assert.Null(await JoinAsync(late, 1));
        await host.EnterRoomAsync(room, 300);
        await host.CloseRoomAsync(room);
        Assert.Equal(0, host.Code);
    }

    /// <summary>
    /// Covers a guest who entered but did not react, and then when a finish is added to a player's
    /// count.
    /// </summary>
    [Fact]
    public async Task Who_gives_no_signal_starts_last_and_a_race_counts_once_it_is_watched()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            guest = await server.RacerAsync();
        RaceFriendRoom room = (await host.OpenRoomAsync(1))!;
        RaceEntry own = await host.EnterRoomAsync(room, 400);
        await guest.EnterRoomAsync(room, reaction: null);
        await host.CallAsync<ApiTavrinResponseRaceFriendClose>(
            "race/friend/close",
            new ApiTavrinRequestRaceFriendClose { raceUniqueId = room.raceUniqueId }
        );
        Assert.Equal(14100, host.Code); // he may be about to give it
        // After a minute the missing signal no longer holds up the host, and the same request goes
        // through.
        server.Wait(TimeSpan.FromMinutes(1));
        await host.CloseRoomAsync(room);
        RaceResultRecord race = (await host.WaitInRoomAsync(room)).raceResultDataList[0];
        // The guest without a signal is given 1000 ms, which puts him behind the host's 400.
        Assert.Equal([400, 1000], race.raceRecordList.Take(2).Select(lane => lane.startMsec));

        // The race has been run and even seen in the room, but neither player's finish has been
        // counted yet.
        Assert.Equal((0, 0), (await FinishesAsync(host), await FinishesAsync(guest)));
        // The result is asked for twice to show that the second look adds nothing; the guest's
        // count stays at 0 meanwhile.
        for (int times = 0; times < 2; times++)
        {
            await host.DoAsync<ApiTavrinResponseRaceResultInfo>(
                "race/resultInfo",
                new ApiTavrinRequestRaceResultInfo { raceEntryId = own.raceEntryId, raceCategory = 2 }
            );
        }
        Assert.Equal((1, 0), (await FinishesAsync(host), await FinishesAsync(guest)));
        server.Wait(TimeSpan.FromDays(1));
        await guest.ComeBackAsync();
        // The guest did not ask for the result himself. Coming back a day later settles the race
        // for him, and it is counted once.
        Assert.Equal(1, await FinishesAsync(guest));

        // Reads the counter straight from the store, so that looking at it sends no request in the
        // player's name.
        Task<long> FinishesAsync(TestClient player) =>
            server.Server.WithStoreAsync(store => store.Count(player.UserId, "did:race.finish", "ever"));
    }

    /// <summary>
    /// Follows the guest's mark and key from before the race until he has watched it. Both depend
    /// on the player: what the guest has seen changes nothing for the host.
    /// </summary>
    [Fact]
    public async Task The_key_leads_back_to_a_race_that_ran_without_being_watched()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            guest = await server.RacerAsync(),
            stranger = await server.RacerAsync();
        RaceFriendRoom room = (await host.OpenRoomAsync(1))!;
        await host.EnterRoomAsync(room, 400);
        RaceEntry own = await guest.EnterRoomAsync(room, 400);
        Assert.False(await IsMarkedAsync());
        await host.CloseRoomAsync(room);
        // Once the room is closed, the right key no longer lets in somebody who did not race
        // there.
        Assert.Null(await JoinAsync(stranger, 1));
        server.Wait(TimeSpan.FromHours(1));
        Assert.Single(await guest.ComeBackAsync()); // he reads how it ended, and can see it still
        Assert.True(await IsMarkedAsync());
        // For a player who was in the race the same key still finds the room, with the result in
        // it.
        Assert.Equal(room.raceUniqueId, (await JoinAsync(guest, 1))?.raceUniqueId);
        Assert.Single((await guest.WaitInRoomAsync(room)).raceResultDataList);

        await guest.DoAsync<ApiTavrinResponseRaceResultInfo>(
            "race/resultInfo",
            new ApiTavrinRequestRaceResultInfo { raceEntryId = own.raceEntryId, raceCategory = 2 }
        );
        // Having watched the race, the guest is done with it: the key finds nothing for him and
        // the mark goes out. The host has not watched yet, so his key still works.
        Assert.Null(await JoinAsync(guest, 1));
        Assert.False(await IsMarkedAsync());
        Assert.NotNull(await JoinAsync(host, 1));

        // The mark counts while its openedTime is 0, so one that has been opened is taken as gone.
        async Task<bool> IsMarkedAsync() =>
            (await guest.DoAsync<ApiTavrinResponseBadgeBadgeList>("badge/badgeList")).badgeList.Exists(static mark =>
                mark is { buttonId: Protocol.Definitions.Button.FOOTER_RACE_EVERYONE, openedTime: 0 }
            );
    }

    [Fact]
    public async Task A_room_keeps_its_course_when_a_station_loses_it()
    {
        const long Race = 5_000_001;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient keeper = await server.RacerAsync(),
            host = await server.RacerAsync(),
            guest = await server.RacerAsync();
        // The station is written straight into the store. Its own number is derived from the
        // race's by StationOf, so that the race can be found under "station:" and its number.
        await server.Server.WithStoreAsync(store =>
        {
            StationRace race = new()
            {
                Id = Race,
                Slot = 1,
                Course = RaceCatalogue.Default.Courses[1002].Record(),
                Laps = 3,
            };
            store.Save(
                new StationDocument
                {
                    Id = StationRace.StationOf(Race),
                    Host = keeper.UserId,
                    Races = [race],
                }
            );
            return 0;
        });
        RaceFriendRoom room = (await host.OpenRoomAsync(1, $"station:{Race}"))!;
        await host.EnterRoomAsync(room, 100);
        // The course is deleted between the two entries. The guest must still get in, and the race
        // must still be run on course 1002, so the room cannot depend on the station any more.
        await keeper.DoAsync<ApiTavrinResponseUgcDelete>("ugc/delete", new ApiTavrinRequestUgcDelete { ugcId = Race });
        await guest.EnterRoomAsync(room, 100);
        await host.CloseRoomAsync(room);
        Assert.Equal(0, host.Code);
        Assert.Equal(1002, (await guest.WaitInRoomAsync(room)).raceResultDataList.Single().courseData!.courseId);
    }

    /// <summary>Everybody has a test course of his own under the same number.</summary>
    [Fact]
    public async Task A_room_on_a_test_course_has_its_hosts_one()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            guest = await server.RacerAsync();
        // Both players save a course under number 2 with different names, so the name alone tells
        // whose course the room has taken.
        foreach ((TestClient player, string name) in new[] { (host, "Host's"), (guest, "Guest's") })
        {
            Course course = await player.BuildCourseAsync(2);
            course.name = name;
            await player.DoAsync<ApiTavrinResponseMyCourseSave>("myCourse/save", new ApiTavrinRequestMyCourseSave { course = course });
            await player.DoAsync<ApiTavrinResponseMyCourseSetTestCourse>(
                "myCourse/setTestCourse",
                new ApiTavrinRequestMyCourseSetTestCourse { courseId = 2 }
            );
        }
        RaceFriendRoom room = (await host.OpenRoomAsync(1, "practice:10001"))!;
        // The guest has a test course too, so this would read "Guest's" if the number were looked
        // up for the player who asks.
        Assert.Equal("Host's", (await JoinAsync(guest, 1))!.course!.name);
        await host.EnterRoomAsync(room, 100);
        server.Wait(TimeSpan.FromMinutes(31)); // the guest's look runs it
        // The guest has no machine in this room; his request is made just to have the overdue race
        // run before the host looks.
        await guest.WaitInRoomAsync(room);
        Assert.Equal("Host's", (await host.WaitInRoomAsync(room)).raceResultDataList.Single().courseData!.name);
    }

    [Fact]
    public async Task Only_its_key_opens_a_room()
    {
        const int Key = 9000;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            stranger = await server.RacerAsync();
        RaceFriendRoom room = (await host.OpenRoomAsync(Key))!;
        // Rooms are counted.
        RaceFriendRoom guessed = new() { raceUniqueId = string.Join(':', room.raceUniqueId.Split(':').Take(2)) };
        Assert.Empty((await stranger.WaitInRoomAsync(guessed)).raceFriendRoomList);
        for (int key = 1; key <= 20; key++)
            Assert.Null(await JoinAsync(stranger, key));
        // After twenty wrong keys even the right one is refused, so keys cannot be tried one after
        // the other. A minute later the same key works.
        Assert.Null(await JoinAsync(stranger, Key));
        server.Wait(TimeSpan.FromMinutes(1));
        Assert.Equal(room.raceUniqueId, (await JoinAsync(stranger, Key))!.raceUniqueId);
    }

    /// <summary>
    /// Gives null when no room comes back, which is how these tests see a refused key. It uses
    /// CallAsync because a refusal is often the expected answer.
    /// </summary>
    private static async Task<RaceFriendRoom?> JoinAsync(TestClient player, int key) =>
        (
            await player.CallAsync<ApiTavrinResponseRaceFriendJoin>(
                "race/friend/join",
                new ApiTavrinRequestRaceFriendJoin { roomCode = key }
            )
        ).raceFriendRoomList.FirstOrDefault();

    /// <summary>
    /// Nobody closes the room or asks for it during the wait, once for 2 hours and once for 96, so
    /// the result must be there when the players return.
    /// </summary>
    [Theory]
    [InlineData(2)]
    [InlineData(24 * 4)]
    public async Task A_race_at_which_nobody_looks_is_run_all_the_same(int hours)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            guest = await server.RacerAsync();
        RaceFriendRoom room = (await host.OpenRoomAsync(1))!;
        await host.EnterRoomAsync(room, 400);
        await guest.EnterRoomAsync(room, 100);
        server.Wait(TimeSpan.FromHours(hours));

        RaceResult first = Assert.Single(await guest.ComeBackAsync()),
            second = Assert.Single(await host.ComeBackAsync());
        // Two results with the same position would mean that the players had been given different
        // races.
        Assert.NotEqual(first.position, second.position);
        // The room shows it for a while, to both alike.
        List<RaceRecord> lanes = (await host.WaitInRoomAsync(room)).raceResultDataList[0].raceRecordList;
        // The lanes keep the order of entry, so the host's 400 stands before the guest's quicker
        // 100.
        Assert.Equal([400, 100], lanes.Take(2).Select(lane => lane.startMsec));
        Assert.Equal(
            lanes.Take(2).Select(lane => lane.sectionRecordList[^1].passageTime),
            (await guest.WaitInRoomAsync(room))
                .raceResultDataList[0]
                .raceRecordList.Take(2)
                .Select(lane => lane.sectionRecordList[^1].passageTime)
        );
    }

    [Fact]
    public async Task An_old_room_is_gone_for_a_host_who_never_entered_it()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            guest = await server.RacerAsync();
        RaceFriendRoom room = (await host.OpenRoomAsync(1))!;
        await guest.EnterRoomAsync(room, 100);
        // The same 96 hours as in the longer case above, where a host who had entered could still
        // see the room. Here he has no entry to lead him back to it.
        server.Wait(TimeSpan.FromDays(4));

        await host.LoginAsync();
        Assert.Empty((await host.WaitInRoomAsync(room)).raceFriendRoomList);
        // The host's missing entry takes nothing from the guest, who still gets his result.
        Assert.Single(await guest.ComeBackAsync());
    }
}
