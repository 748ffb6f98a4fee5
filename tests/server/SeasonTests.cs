/*
 * Follows the ranking of parts over several days by moving the server's clock and comparing the
 * part ids in their order.
 */
using Tavrin.Protocol.Commands;

namespace Tavrin.Tests.Server;

/// <summary>What a season tells of its races.</summary>
public class SeasonTests
{
    [Fact]
    public async Task The_ranking_of_parts_changes_when_it_is_marked_as_new()
    {
        await using TestServer server = await TestServer.StartAsync(); // a Wednesday at noon
        using TestClient player = await server.RacerAsync();
        List<int> wednesday = await PartsAsync();
        // Thursday 13:00, still the old list. Two hours later it must have changed, so the switch
        // lies between 13:00 and 15:00.
        server.Wait(TimeSpan.FromHours(25));
        Assert.Equal(wednesday, await PartsAsync());
        server.Wait(TimeSpan.FromHours(2));
        List<int> thursday = await PartsAsync();
        Assert.NotEqual(wednesday, thursday);
        server.Wait(TimeSpan.FromDays(3));
        Assert.NotEqual(thursday, await PartsAsync());

        async Task<List<int>> PartsAsync() =>
            [
                .. (
                    await player.DoAsync<ApiTavrinResponseSeasonPartsTrendRankingList>("season/partsTrendRankingList")
                ).positionRankingList.SelectMany(static position => position.rankingList.Select(static one => one.partsId)),
            ];
    }
}
