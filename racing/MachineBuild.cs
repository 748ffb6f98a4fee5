using Tavrin.Protocol.Machines;

namespace Tavrin.Racing;

/// <summary>From a machine's parts to the numbers it races with.</summary>
public static class MachineBuild
{
    public const int StandardCells = Protocol.Definitions.Item.MACHINE_BATTERY_ITEM_ID,
        PowerCells = 50200100;

    /// <summary>Parts as a race record lists them: sorted by position, no individual state.</summary>
    public static List<MachinePartsSetting> Settings(MachineSheet sheet, int rarity = 1) =>
        [
            .. sheet.Parts.Select(part => new MachinePartsSetting
            {
                positionId = part.Key,
                parts = new MachineParts { partsId = part.Value, rarity = rarity },
            }),
        ];

    /// <summary>A made-up racer: neither style nor body skills, but stronger with the level of its stage.</summary>
    public static MachinePhysics OfRival(
        RaceCatalogue catalogue,
        MachineSheet sheet,
        int battery = StandardCells,
        double level = 1,
        bool jumpCourse = false
    ) => OfRival(catalogue, Settings(sheet), battery, level, jumpCourse);

    /// <summary>The same with skills that awoke in its parts.</summary>
    public static MachinePhysics OfRival(
        RaceCatalogue catalogue,
        IReadOnlyList<MachinePartsSetting> settings,
        int battery,
        double level,
        bool jumpCourse
    )
    {
        var values = MachineValues
            .OfParts(RaceTables.Default, settings, _ => null, [battery])
            .ToDictionary(value => value.Unit.raceParam, value => value.Total);
        foreach (string name in catalogue.Levels.BpPerLevel.Keys)
        {
            if (values.TryGetValue(name, out float value))
                values[name] = AtLevel(catalogue, name, value, level);
        }
        // Without it strong rivals fly past every landing.
        if (jumpCourse)
            values["brakeSpeed"] =
                values.GetValueOrDefault("brakeSpeed") + (float)(catalogue.Levels.BrakeSpeedPerLevelOnJumpCourses * (level - 1));
        return OfValues(catalogue, values, settings);
    }

    /// <summary>What a rival's level makes of a value of his parts.</summary>
    public static float AtLevel(RaceCatalogue catalogue, string name, float value, double level) =>
        (float)(value * (1 + catalogue.Levels.BpPerLevel.GetValueOrDefault(name) / 10000.0 * (level - 1)));

    /// <summary>A player's machine, with everything that its status panel counts.</summary>
    public static MachinePhysics OfPlayer(
        RaceCatalogue catalogue,
        IReadOnlyList<MachineValue> panel,
        IReadOnlyList<MachinePartsSetting>? settings = null
    ) => OfValues(catalogue, panel.ToDictionary(value => value.Unit.raceParam, value => value.Total), settings ?? []);

    public static bool HasDrum(IReadOnlyList<MachinePartsSetting> settings) =>
        settings.Any(setting => setting.parts?.partsId == ShortWay.Drum);

    /// <summary>A machine as it was when its values were written down.</summary>
    public static MachinePhysics OfValues(
        RaceCatalogue catalogue,
        IReadOnlyDictionary<string, float> values,
        IReadOnlyList<MachinePartsSetting> settings
    )
    {
        List<AwakenedSkill> awakened = AwakeningRules.Of(settings);
        return new(name => values.GetValueOrDefault(name), catalogue.Constants)
        {
            Awakening = awakened.Count == 0 ? null : new AwakenedMachine(awakened, values, catalogue.Constants),
            HasDrum = HasDrum(settings),
        };
    }
}
