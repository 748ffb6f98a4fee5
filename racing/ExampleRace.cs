using Tavrin.Protocol.Machines;

namespace Tavrin.Racing;

/// <summary>Races of catalogue machines on catalogue courses, without an account: for development and tests.</summary>
public static class ExampleRace
{
    /// <summary>The second one behind a machine's name gives it the part of the special move.</summary>
    public const string Random = "random",
        Drum = "+drum";
    private const int ExtraPart = 191;

    /// <summary>Everything that can be named: kits and test machines.</summary>
    public static IEnumerable<(string Name, MachineSheet Sheet)> Machines(RaceCatalogue catalogue) =>
        catalogue
            .Kits.Select(kit => (kit.Name, kit.Machine))
            .Concat(
                catalogue
                    .TestMachines.OrderBy(machine => machine.Key, StringComparer.Ordinal)
                    .Select(machine => (machine.Key, machine.Value))
            );

    /// <param name="names">The own machine first; "random" builds one by chance. Free lanes are filled with random machines.</param>
    /// <param name="profileId">Whose the own machine is.</param>
    /// <param name="laps">0 = as many as the course has.</param>
    public static ComputedRace Run(
        int courseId,
        ulong seed,
        IReadOnlyList<string> names,
        string profileId = "0",
        int level = 1,
        int startLane = 0,
        int laps = 0
    )
    {
        RaceCatalogue catalogue = RaceCatalogue.Default;
        CatalogueCourse course = catalogue.Courses[courseId];
        var chance = new Random((int)seed);
        Starter[] starters =
        [
            .. Enumerable
                .Range(0, course.Lanes)
                .Select(n => Starter(catalogue, n, n < names.Count ? names[n] : Random, chance, profileId, level)),
        ];
        return RaceRecorder.Run(
            catalogue,
            new RacePlan
            {
                Category = Definitions.RaceCategory.PRACTICE,
                RaceId = "practice:" + courseId,
                Name = course.Name,
                Course = course.Record(),
                Laps = laps > 0 ? laps : course.Laps,
                Own = starters[0],
                Rivals = starters[1..],
                StartLane = startLane,
            },
            seed,
            (long)seed
        );
    }

    private static Starter Starter(RaceCatalogue catalogue, int number, string name, Random chance, string profileId, int level)
    {
        bool hasDrum = name.EndsWith(Drum, StringComparison.Ordinal);
        if (hasDrum)
            name = name[..^Drum.Length];
        MachineSheet sheet = Machines(catalogue)
            .FirstOrDefault(machine => machine.Name.StartsWith(name, StringComparison.OrdinalIgnoreCase))
            .Sheet
            ?? RandomMachines.Next(catalogue, chance);
        if (hasDrum)
            sheet = sheet.With((ExtraPart, ShortWay.Drum));
        List<MachinePartsSetting> settings = MachineBuild.Settings(sheet);
        Machine machine = new()
        {
            machineId = number == 0 ? 1 : -number,
            profileId = number == 0 ? profileId : "rival" + number,
            name = name,
            calcBasicParams = MachineValues.CalcBasicParams(
                RaceTables.Default,
                MachineValues.OfParts(RaceTables.Default, settings, _ => null, [MachineBuild.StandardCells])
            ),
            machinePartsSettingList = settings,
            classLevel = new ClassLevel(),
            userDisplayData = new UserDisplayData(),
        };
        return new Starter(machine, "Racer " + (number + 1), MachineBuild.OfRival(catalogue, sheet, level: level))
        {
            Reaction = number == 0 ? default : (200, 900),
        };
    }
}
