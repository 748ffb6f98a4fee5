using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server.Races;

public class PartsAdviceTests
{
    /// <summary>The kit has no chance against the last boss, and all it needs lies in the garage.</summary>
    [Fact]
    public async Task WhoeverPutsInWhatTheAdviceNamesSoonWins()
    {
        const int boss = 100308;
        await using var server = await TestServer.StartAsync();
        using var player = await RaceFlowTests.Racer(server);
        await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId, "");
            foreach (var stage in server.Server.World.Map(1030)!.Stages)
                store.Save(new StageDocument { Owner = player.UserId, Id = stage.raceWorldStageId, Won = [1, 2, 3, 4, 5, 6],
                Raced = true });
            store.Save(new MapDocument { Owner = player.UserId, Id = 1020, Cleared = true });
            foreach (var part in RaceCatalogue.Default.Parts.Values.Where(part => part.Positions.Length > 0))
                request.Service<PartBox>().Make(part.ItemId, 1);
            return 0;
        });

        var defeats = 0;
        while (await RaceAsync(player, boss) is { myPosition: > 1 } result)
        {
            Assert.True(++defeats < 20, "still losing");
            if (result.raceResultAdviceHintsTipsUrlList[0].partsAdvice is not { } advice) continue;
            await player.DoAsync<ApiTavrinResponseMachineUpdateMachineSetting>("machine/updateMachineSetting",
                new ApiTavrinRequestMachineUpdateMachineSetting
            {
                machineId = advice.machineId,
                machinePartsSettingList = advice.machinePartsSettingList,
            });
        }
        Assert.True(defeats > 2, "the boss is no match for a kit");
    }

    private static async Task<ApiTavrinResponseRaceResultInfo> RaceAsync(TestClient player, int stage)
    {
        var entry = (await player.DoAsync<ApiTavrinResponseRaceEntryRace>("race/entryRace",
            await RaceFlowTests.Order(player, $"world:{stage}", 1))).raceEntry!;
        return await player.DoAsync<ApiTavrinResponseRaceResultInfo>("race/resultInfo",
            new ApiTavrinRequestRaceResultInfo { raceEntryId = entry.raceEntryId, raceCategory = 4 });
    }
}
