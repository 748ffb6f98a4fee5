/*
 * Reads and changes the machine of a played account by commands alone. MachineAsync asks the
 * server each time, so a Machine that a caller holds is a snapshot, which RestoreAsync can later
 * put back. Builds, restored parts and advice all end in PutInAsync, which sends the new parts
 * together with the positions to purge. WorkAsync improves the parts themselves, while ValuesAsync
 * only computes figures for a standing.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Server.Races;

namespace Tavrin.Server.Playing;

/// <summary>The one machine of a played account, and what its player does about it.</summary>
internal sealed class PlayedGarage(PlayedAccount account, PlayerKind kind)
{
    private const int SecondsOfABuild = 45,
        SecondsOfAChange = 10;

    public async Task<Machine> MachineAsync() =>
        (await account.AskAsync<ApiTavrinResponseMachineMachineList>("machine/machineList")).machineList[0];

    /// <summary>Everything that the machine's status panel counts.</summary>
    public async Task<List<MachineValue>> ValuesAsync(List<Item> items)
    {
        List<MachinePartsSetting> settings = (await MachineAsync()).machinePartsSettingList;
        // The body is looked up by itself because its style level goes into the values apart from
        // the other parts.
        MachineParts? body = settings.Find(setting => setting.positionId == Definitions.PositionId.BODY)?.parts;
        return MachineValues.Of(
            RaceTables.Default,
            settings,
            part => ItemOf(part)?.customizeList,
            [MachineBuild.StandardCells],
            ItemOf(body)?.styleLevelOverLimitCount ?? 0
        );

        // Parts on the machine and items in the store are matched by instance id. An empty
        // position has no part and so finds no item, which leaves its customize list out and a
        // missing body at style level 0.
        Item? ItemOf(MachineParts? part) => items.Find(item => item.instanceItemId == part?.instanceId);
    }

    /// <summary>Another rarity, effects and their levels for every part on the machine, as far as the material reaches.</summary>
    public async Task WorkAsync()
    {
        IEnumerable<MachinePartsSetting> settings = (await MachineAsync()).machinePartsSettingList;
        // Empty positions give 0 and are dropped, and a part that stands in several settings is
        // worked on once.
        foreach (long part in settings.Select(setting => setting.parts?.instanceId ?? 0).Where(id => id > 0).Distinct())
        {
            // Refusals aren't looked at in this loop: where material is short, the command changes
            // nothing for the player's course and the next one is tried.
            await account.AskAsync<ApiTavrinResponseItemEvolution>(
                "item/evolution",
                new ApiTavrinRequestItemEvolution { instanceItemId = part }
            );
            // Asked after the evolution, so the effects listed are those of the part as it is now.
            ApiTavrinResponseCustomizeCustomizeList effects = await account.AskAsync<ApiTavrinResponseCustomizeCustomizeList>(
                "customize/customizeList",
                new ApiTavrinRequestCustomizeCustomizeList { instanceItemId = part }
            );
            foreach (Customize effect in effects.customizeList)
            {
                await account.AskAsync<ApiTavrinResponseCustomizeExecuteBulk>(
                    "customize/executeBulk",
                    new ApiTavrinRequestCustomizeExecuteBulk
                    {
                        instanceItemId = part,
                        customizeId = effect.customizeId,
                        customizeCount = 6,
                    }
                );
            }
            await account.AskAsync<ApiTavrinResponseCustomizeStrengthenBulk>(
                "customize/strengthenBulk",
                new ApiTavrinRequestCustomizeStrengthenBulk { instanceItemId = part, upLevelList = [5, 5, 5, 5, 5, 5, 5] }
            );
        }
    }

    /// <summary>Puts in the parts that are advised after a defeat.</summary>
    /// <param name="lookAgain">Asks for the same race's advice once more.</param>
    public async Task ListenAsync(List<RaceResultAdviceHintsTipsUrl> hints, Func<Task<List<RaceResultAdviceHintsTipsUrl>>> lookAgain)
    {
        // With two changes allowed, the first advice goes in, new advice is fetched, the second
        // goes in, and no third is asked for. With none allowed, nothing is sent.
        for (int change = 0; change < kind.Changes; change++)
        {
            // The first hint that carries parts counts; without one there is nothing more to
            // change and the remaining changes lapse.
            if (hints.Find(hint => hint.partsAdvice is not null)?.partsAdvice is not { } advice)
                return;
            await PutInAsync(advice.machineId, advice.machinePartsSettingList, advice.purgePositionIdList);
            account.Clock.Wait(SecondsOfAChange);
            if (change + 1 < kind.Changes)
                hints = await lookAgain();
        }
    }

    /// <summary>Auto build for a race.</summary>
    public async Task BuildAsync(string race)
    {
        // Read afresh, since the current settings go along with the request and their positions
        // are purged when the built parts go in.
        Machine machine = await MachineAsync();
        List<MachinePartsSetting> built = (
            await account.AskAsync<ApiTavrinResponseMachineBuildMachineSetting>(
                "machine/buildMachineSetting",
                new ApiTavrinRequestMachineBuildMachineSetting
                {
                    machineId = machine.machineId,
                    raceUniqueId = race,
                    machinePartsSettingList = machine.machinePartsSettingList,
                }
            )
        ).machinePartsSettingList;
        await ReplaceAsync(machine, built);
        account.Clock.Wait(SecondsOfABuild);
    }

    /// <summary>Back to an earlier build, as from a preset.</summary>
    public async Task RestoreAsync(Machine before) => await ReplaceAsync(await MachineAsync(), before.machinePartsSettingList);

    /// <summary>
    /// The purge list names the positions of the machine as it stands, not those of the new parts.
    /// A position that the new list leaves empty is thereby cleared too. For this the machine
    /// passed in must be a fresh one, not the snapshot that is being restored.
    /// </summary>
    private Task ReplaceAsync(Machine machine, List<MachinePartsSetting> parts) =>
        PutInAsync(machine.machineId, parts, [.. machine.machinePartsSettingList.Select(setting => setting.positionId)]);

    private Task PutInAsync(long machine, List<MachinePartsSetting> parts, List<int> purged) =>
        account.AskAsync<ApiTavrinResponseMachineUpdateMachineSetting>(
            "machine/updateMachineSetting",
            new ApiTavrinRequestMachineUpdateMachineSetting
            {
                machineId = machine,
                machinePartsSettingList = parts,
                purgePositionIdList = purged,
            }
        );
}
