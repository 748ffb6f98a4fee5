using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Server;

/// <summary>
/// What players of one server do with each other, a line each. Talk may be refused: the player's code tells. A room is named
/// like "team:12", "cup:7" or "station:3".
/// </summary>
internal static class Deeds
{
    private const int Coins = 60200100;

    /// <summary>A player who is logged in and has a machine and coins.</summary>
    public static async Task<TestClient> RacerAsync(this TestServer server)
    {
        TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        await player.OpenKitAsync();
        await server.GiveAsync(player, Coins, 5000);
        return player;
    }

    public static async Task<string> ProfileAsync(this TestClient player) =>
        (await player.DoAsync<ApiTavrinResponseUserInfo>("user/info")).profileId;

    // The garage

    /// <summary>Opens the wrapping of a part.</summary>
    public static async Task<Item> UnwrapAsync(this TestClient player, int wrapped) =>
        (
            await player.DoAsync<ApiTavrinResponseItemConsume>(
                "item/consume",
                new ApiTavrinRequestItemConsume
                {
                    consumeItemList =
                    [
                        new ConsumeItem
                        {
                            itemId = wrapped,
                            rarity = 1,
                            consumeQuantity = 1,
                        },
                    ],
                }
            )
        ).addItemList.Single();

    /// <summary>Puts a part into a machine. It may be refused.</summary>
    public static Task FitAsync(this TestClient player, Machine machine, int position, long part) =>
        player.CallAsync<ApiTavrinResponseMachineUpdateMachineSetting>(
            "machine/updateMachineSetting",
            new ApiTavrinRequestMachineUpdateMachineSetting
            {
                machineId = machine.machineId,
                machinePartsSettingList =
                [
                    new MachinePartsSetting
                    {
                        positionId = position,
                        parts = new MachineParts { instanceId = part },
                    },
                ],
            }
        );

    // Talk

    public static async Task<ChatPost?> SayAsync(this TestClient player, string room, string text, int type = 1)
    {
        (string word, int id) = Split(room);
        return word switch
        {
            "team" => (
                await player.CallAsync<ApiTavrinResponseChatTeamPost>(
                    "chat/team/post",
                    new ApiTavrinRequestChatTeamPost
                    {
                        teamId = id,
                        postType = type,
                        postBody = text,
                    }
                )
            ).chatPost,
            "cup" => (
                await player.CallAsync<ApiTavrinResponseChatUserCupPost>(
                    "chat/userCup/post",
                    new ApiTavrinRequestChatUserCupPost
                    {
                        userCupId = id,
                        postType = type,
                        postBody = text,
                    }
                )
            ).chatPost,
            _ => (
                await player.CallAsync<ApiTavrinResponseChatStationPost>(
                    "chat/station/post",
                    new ApiTavrinRequestChatStationPost
                    {
                        stationId = id,
                        postType = type,
                        postBody = text,
                    }
                )
            ).chatPost,
        };
    }

    /// <summary>All that stands in a room.</summary>
    public static async Task<List<ChatPost>> HearAsync(this TestClient player, string room)
    {
        (string word, int id) = Split(room);
        return word switch
        {
            "team" => (
                await player.CallAsync<ApiTavrinResponseChatTeamFetch>("chat/team/fetch", new ApiTavrinRequestChatTeamFetch { teamId = id })
            ).newChatPostList,
            "cup" => (
                await player.CallAsync<ApiTavrinResponseChatUserCupFetch>(
                    "chat/userCup/fetch",
                    new ApiTavrinRequestChatUserCupFetch { userCupId = id }
                )
            ).newChatPostList,
            _ => (
                await player.CallAsync<ApiTavrinResponseChatStationFetch>(
                    "chat/station/fetch",
                    new ApiTavrinRequestChatStationFetch { stationId = id }
                )
            ).newChatPostList,
        };
    }

    private static (string Word, int Id) Split(string room) => (room[..room.IndexOf(':')], int.Parse(room[(room.IndexOf(':') + 1)..]));

    // Teams

    /// <param name="status">0 takes everybody, 1 asks the leader.</param>
    public static async Task<int> FoundTeamAsync(this TestClient leader, string name = "Test team", int status = 0) => (
            await leader.DoAsync<ApiTavrinResponseTeamCreate>(
                "team/create",
                new ApiTavrinRequestTeamCreate
                {
                    name = name,
                    shortName = "TST",
                    emblem = "Emblem101",
                    status = status,
                }
            )
        ).team!.userTeamId;

    public static Task JoinTeamAsync(this TestClient player, int team) =>
        player.DoAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", new ApiTavrinRequestTeamJoinRequest { teamId = team });

    public static Task LeaveTeamAsync(this TestClient player, int team) =>
        player.DoAsync<ApiTavrinResponseTeamLeave>("team/leave", new ApiTavrinRequestTeamLeave { teamId = team });

    // Cups

    /// <summary>A cup of three rounds for twelve, on a course that the host builds for it.</summary>
    /// <param name="key">Only who has it finds the cup; -1 opens it to all.</param>
    /// <param name="motors">The rule for motors; 0 allows all.</param>
    public static async Task<UserCup> OpenCupAsync(this TestClient host, int key = -1, int motors = 0)
    {
        const int Course = 2;
        await host.BuildCourseAsync(Course);
        return (
            await host.DoAsync<ApiTavrinResponseUserCupCreate>(
                "userCup/create",
                new ApiTavrinRequestUserCupCreate
                {
                    planId = 1,
                    myCourseId = Course,
                    roomId = key,
                    name = "Test cup",
                    startAt = (await host.DoAsync<ApiTavrinResponseUserCupPlanList>("userCup/planList")).startAtList[0],
                    costItemId = Coins,
                    costItemQuantity = 500,
                    entryFeeItemId = Coins,
                    entryFeeItemQuantity = 0,
                    regulationGroupIdMotor = motors,
                }
            )
        ).userCup!;
    }

    public static async Task<UserCup> CupAsync(this TestClient player, int id) =>
        (await player.DoAsync<ApiTavrinResponseUserCupGet>("userCup/get", new ApiTavrinRequestUserCupGet { userCupId = id })).userCup!;

    public static async Task<UserCupEntry> EnterCupAsync(this TestClient player, int id) =>
        (
            await player.DoAsync<ApiTavrinResponseRaceUserCupEntryRace>(
                "race/userCup/entryRace",
                new ApiTavrinRequestRaceUserCupEntryRace { userCupId = id, machineId = (int)(await player.MachineAsync()).machineId }
            )
        ).userCupEntry!;

    // Friend races

    /// <param name="race">The race whose course is taken.</param>
    public static async Task<RaceFriendRoom?> OpenRoomAsync(this TestClient host, int key, string race = "practice:1001") =>
        (
            await host.CallAsync<ApiTavrinResponseRaceFriendCreate>(
                "race/friend/create",
                new ApiTavrinRequestRaceFriendCreate { roomCode = key, raceUniqueId = race }
            )
        ).raceFriendRoomList.FirstOrDefault();

    /// <param name="reaction">Milliseconds from the signal; none for a player who never gives his.</param>
    public static async Task<RaceEntry> EnterRoomAsync(this TestClient player, RaceFriendRoom room, int? reaction)
    {
        RaceEntry entry = (
            await player.DoAsync<ApiTavrinResponseRaceEntryRace>(
                "race/entryRace",
                new ApiTavrinRequestRaceEntryRace
                {
                    raceUniqueId = room.raceUniqueId,
                    raceCategory = Definitions.RaceCategory.FRIEND,
                    machineId = (await player.MachineAsync()).machineId,
                    level = 1,
                }
            )
        ).raceEntry!;
        if (reaction is { } score)
            await player.StartAsync(entry, score);
        return entry;
    }

    /// <summary>Looks at the machine of a friend match and gives its start signal.</summary>
    public static async Task StartAsync(this TestClient player, RaceEntry entry, int reaction)
    {
        await player.DoAsync<ApiTavrinResponseRacePreResult>(
            "race/preResult",
            new ApiTavrinRequestRacePreResult
            {
                raceEntryId = entry.raceEntryId,
                raceCategory = Definitions.RaceCategory.FRIEND,
                startType = 1,
                requestCount = 1,
            }
        );
        await player.DoAsync<ApiTavrinResponseRaceStart>(
            "race/start",
            new ApiTavrinRequestRaceStart
            {
                raceEntryId = entry.raceEntryId,
                raceCategory = Definitions.RaceCategory.FRIEND,
                score = reaction,
            }
        );
    }

    /// <summary>What a friend room tells whoever waits in it.</summary>
    public static Task<ApiTavrinResponseRaceFriendWait> WaitInRoomAsync(this TestClient player, RaceFriendRoom room) =>
        player.CallAsync<ApiTavrinResponseRaceFriendWait>(
            "race/friend/wait",
            new ApiTavrinRequestRaceFriendWait { raceUniqueId = room.raceUniqueId }
        );

    public static Task CloseRoomAsync(this TestClient host, RaceFriendRoom room) =>
        host.CallAsync<ApiTavrinResponseRaceFriendClose>(
            "race/friend/close",
            new ApiTavrinRequestRaceFriendClose { raceUniqueId = room.raceUniqueId }
        );
}
