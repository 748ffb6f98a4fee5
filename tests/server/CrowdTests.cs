using Tavrin.Protocol.Commands;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server;

/// <summary>What many players have left behind doesn't stop the server when the next one looks.</summary>
public class CrowdTests
{
    /// <summary>When a season has changed, everybody looks at once and finds the machines of those who are away.</summary>
    [Fact]
    public async Task One_look_at_a_time_runs_the_races_of_absent_players()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient absent = await server.RacerAsync(),
            player = await server.RacerAsync();
        await absent.DoAsync<ApiTavrinResponseRaceOfficialAutoEntrySave>(
            "race/official/autoEntry/save",
            new ApiTavrinRequestRaceOfficialAutoEntrySave
            {
                machineId = (await absent.DoAsync<ApiTavrinResponseMachineMachineList>("machine/machineList")).machineList[0].machineId,
            }
        );
        server.Wait(TimeSpan.FromDays(7));
        await player.LoginAsync();
        using SemaphoreSlim held = new(0),
            done = new(0);
        Lock races = server.Server.Seasons.OthersRace;
        var another = Task.Run(() =>
        {
            lock (races)
            {
                held.Release();
                done.Wait();
            }
        });
        await held.WaitAsync();
        int before = await RunsAsync();
        await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info");
        Assert.Equal(before, await RunsAsync());
        done.Release();
        await another;
        await player.DoAsync<ApiTavrinResponseSeasonInfo>("season/info");
        Assert.True(await RunsAsync() > before);

        Task<int> RunsAsync() => server.Server.WithStoreAsync(store => store.All<SeasonCardDocument>(absent.UserId).Sum(card => card.Runs));
    }
}
