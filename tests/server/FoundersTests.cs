/*
 * Lets two players of one test server found the same three things, a team, a station and a cup,
 * and checks that neither set touches the other. KeeperAsync first readies a player with a login,
 * an opened kit and coins; FoundAsync then sends the founding commands and hands back the three
 * new ids. The test reads back as the first player only after the second has founded, because an
 * overwrite would not show before.
 */
using Tavrin.Protocol.Commands;

namespace Tavrin.Tests.Server;

/// <summary>What several players found on one server stays each one's own.</summary>
public class FoundersTests
{
    private const int Coins = 60200100;

    [Fact]
    public async Task The_second_does_not_replace_the_first()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient first = await KeeperAsync(server),
            second = await KeeperAsync(server);
        (int Team, long Station, int Cup) ours = await FoundAsync(server, first, "First"),
            theirs = await FoundAsync(server, second, "Second");
        // All three ids have to differ, and the message prints both sets, since a bare false would
        // not tell which id was shared.
        Assert.True(ours.Team != theirs.Team && ours.Station != theirs.Station && ours.Cup != theirs.Cup, $"{ours} and {theirs}");

        Assert.Equal(
            "First",
            (await first.DoAsync<ApiTavrinResponseTeamSimpleHome>("team/simple/home", new ApiTavrinRequestTeamSimpleHome()))
                .team!
                .team!
                .name
        );
        Assert.Equal(
            "First",
            (
                await first.DoAsync<ApiTavrinResponseUgcStationHome>(
                    "ugc/station/home",
                    new ApiTavrinRequestUgcStationHome { stationId = ours.Station }
                )
            ).name
        );
        Assert.True(
            (await first.DoAsync<ApiTavrinResponseUserCupGet>("userCup/get", new ApiTavrinRequestUserCupGet { userCupId = ours.Cup }))
                .userCup!
                .isOwner
        );
    }

    private static async Task<(int Team, long Station, int Cup)> FoundAsync(TestServer server, TestClient player, string name)
    {
        int team = (
            await player.DoAsync<ApiTavrinResponseTeamCreate>(
                "team/create",
                new ApiTavrinRequestTeamCreate
                {
                    name = name,
                    shortName = "TST",
                    emblem = "Emblem101",
                }
            )
        ).team!.userTeamId;
        long station = await server.FoundStationAsync(player, name: name);
        // Has to come before userCup/create, which names this same course number in myCourseId.
        await player.BuildCourseAsync(2);
        // The start is taken from what the server offers, so the cup can't be turned down for a
        // time made up here.
        uint start = (await player.DoAsync<ApiTavrinResponseUserCupPlanList>("userCup/planList")).startAtList[0];
        int cup = (
            await player.DoAsync<ApiTavrinResponseUserCupCreate>(
                "userCup/create",
                new ApiTavrinRequestUserCupCreate
                {
                    planId = 1,
                    myCourseId = 2,
                    roomId = -1,
                    name = name,
                    startAt = start,
                    costItemId = Coins,
                    costItemQuantity = 500,
                    entryFeeItemId = Coins,
                }
            )
        ).userCup!.userCupId;
        return (team, station, cup);
    }

    private static async Task<TestClient> KeeperAsync(TestServer server)
    {
        TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        await player.OpenKitAsync();
        await server.TeachAsync(player, 40_000);
        // A hundred times the 500 coins that FoundAsync names as the cup's cost.
        await server.GiveAsync(player, Coins, 50_000);
        return player;
    }
}
