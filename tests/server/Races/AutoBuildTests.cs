using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Garage;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server.Races;

public class AutoBuildTests
{
    private const int Runs = 20;

    /// <summary>Whatever is chosen, here by chance: the machine that comes out drives, and faster than the kit.</summary>
    [Fact]
    public async Task Whatever_is_chosen_becomes_a_machine_that_drives()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await RaceFlowTests.Racer(server);
        (long machine, List<MachinePartsSetting>? kit) = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId, "");
            foreach (CataloguePart part in RaceCatalogue.Default.Parts.Values.Where(part => part.Positions.Length > 0))
                request.Service<PartBox>().Make(part.ItemId, 1);
            MachineDocument own = store.All<MachineDocument>(player.UserId).First();
            return (own.Id, request.Service<Machines>().Settings(own));
        });
        CourseTrial[] courses =
        [
            .. RaceCatalogue.Default.Courses.Values.Select(course => new CourseTrial(
                RaceCatalogue.Default,
                Track.TryLay(RaceCatalogue.Default, course.Sections, out _)!,
                course.Laps
            )),
        ];
        double slowest = courses.Sum(course => course.Run(Physics(kit), Runs).Seconds);
        for (int seed = 0; seed < 4; seed++)
        {
            List<MachinePartsSetting> built = (
                await player.DoAsync<ApiTavrinResponseMachineBuildMachineSetting>(
                    "machine/buildMachineSetting",
                    new ApiTavrinRequestMachineBuildMachineSetting
                    {
                        machineId = machine,
                        machinePartsSettingList = MachineBuild.Settings(RandomMachines.Next(RaceCatalogue.Default, new Random(seed))),
                    }
                )
            ).machinePartsSettingList;
            List<TrialResult> results = [.. courses.Select(course => course.Run(Physics(built), Runs))];
            Assert.All(results, result => Assert.InRange(result.Finished, 0.75, 1));
            Assert.InRange(results.Sum(result => result.Seconds), 1, slowest);
            await player.DoAsync<ApiTavrinResponseMachineUpdateMachineSetting>(
                "machine/updateMachineSetting",
                new ApiTavrinRequestMachineUpdateMachineSetting
                {
                    machineId = machine,
                    machinePartsSettingList = built,
                    purgePositionIdList = [.. kit.Select(setting => setting.positionId)],
                }
            );
        }
    }

    private static MachinePhysics Physics(List<MachinePartsSetting> build) =>
        MachineBuild.OfPlayer(
            RaceCatalogue.Default,
            MachineValues.OfParts(RaceTables.Default, build, _ => null, [MachineBuild.StandardCells])
        );
}
