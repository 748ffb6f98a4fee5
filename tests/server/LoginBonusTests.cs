/*
 * Moves the server's clock from day to day and checks how long gifts last: the daily gifts of a
 * fair, and the presents that wait for a player who was away. After each wait the player logs in
 * again before anything is asked.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Tests.Server.Races;
using static Tavrin.Protocol.Definitions.LoginBonus;

namespace Tavrin.Tests.Server;

public class LoginBonusTests
{
    /// <summary>The last day of a fair promises no gift for tomorrow: another fair begins then, from its first day.</summary>
    [Fact]
    public async Task A_fairs_gifts_end_with_it()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await server.Server.WithStoreAsync(store =>
        {
            RaceFlowTests.OpenFairs(store, player.UserId);
            return 0;
        });
        bool goesOn = true;
        // The expected count starts again after a day that promised nothing for tomorrow. If day 5
        // says so, given goes back to 0 and the next answer must have a nowCount of 1.
        for (int day = 0, given = 0; day < 15; day++, given = goesOn ? given : 0)
        {
            await player.LoginAsync();
            ApiTavrinResponseLoginBonusLogin answer = await player.DoAsync<ApiTavrinResponseLoginBonusLogin>("loginBonus/login");
            LoginBonus bonus = answer.loginBonusList.Single(static bonus => bonus.campaignType == LOGIN_BONUS_TYPE_EVENT);
            Assert.Equal(++given, bonus.nowCount);
            goesOn = bonus.dateChangeTime.Length > 0;
            // The end lies more than 86400 seconds, one day, ahead exactly when another gift is
            // promised.
            Assert.Equal((1, goesOn), (bonus.periodDisplayFlag, bonus.endTime > answer.responseHeader.date + 86400)); // it says until when
            server.Wait(TimeSpan.FromDays(1));
        }
    }

    /// <summary>Nobody can take what came and went while he was away.</summary>
    [Fact]
    public async Task Gifts_wait_a_week_for_whoever_comes_back()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await player.DoAsync<ApiTavrinResponseLoginBonusLogin>("loginBonus/login");
        int given = await CountAsync();
        Assert.NotEqual(0, given);
        server.Wait(TimeSpan.FromDays(40));
        for (int day = 0; day < 8; day++)
        {
            await player.LoginAsync();
            // Days 0 to 6 after the return show as many presents as the first login gave, and day
            // 7 shows none. Leftovers from before the 40 days would raise the count.
            Assert.Equal(day < 7 ? given : 0, await CountAsync());
            server.Wait(TimeSpan.FromDays(1));
        }

        // Has the server check for presents first and then counts the list.
        async Task<int> CountAsync()
        {
            await player.DoAsync<ApiTavrinResponsePresentCheckPresent>("present/checkPresent");
            return (
                await player.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList", new ApiTavrinRequestPresentPresentList())
            )
                .presentList
                .Count;
        }
    }
}
