using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Server.Races;

public class FriendRoomTests
{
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
        Assert.Equal(
            room.raceUniqueId,
            (await host.DoAsync<ApiTavrinResponseRaceFriendCreate>("race/friend/create", open)).raceFriendRoomList[0].raceUniqueId
        );
        await guest.CallAsync<ApiTavrinResponseRaceFriendCreate>("race/friend/create", open);
        Assert.Equal(14003, guest.Code);

        await host.CallAsync<ApiTavrinResponseRaceFriendClose>(
            "race/friend/close",
            new ApiTavrinRequestRaceFriendClose { raceUniqueId = room.raceUniqueId }
        );
        Assert.Equal(14100, host.Code);
        RaceEntry own = await host.EnterRoomAsync(room, 900);
        Assert.Equal(
            room.raceUniqueId,
            (await guest.DoAsync<ApiTavrinResponseRaceFriendJoin>("race/friend/join", new ApiTavrinRequestRaceFriendJoin { roomCode = 42 }))
                .raceFriendRoomList[0]
                .raceUniqueId
        );
        await guest.EnterRoomAsync(room, 100);
        ApiTavrinResponseRaceFriendWait waiting = await guest.WaitInRoomAsync(room);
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
        Assert.Equal([900, 100], race.raceRecordList.Take(2).Select(lane => lane.startMsec));
        Assert.Equal(3, race.raceRecordList.Count);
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
        await host.CallAsync<ApiTavrinResponseRaceFriendWait>(
            "race/friend/wait",
            new ApiTavrinRequestRaceFriendWait { raceUniqueId = room.raceUniqueId }
        );
        Assert.Equal(14003, host.Code);
    }
}
