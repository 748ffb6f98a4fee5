/*
 * Builds a fixed set of part rules from the race catalogue when the class is initialised, and
 * tests machines against them. A rule holds the positions it judges and the item ids allowed
 * there. Callers pass rule ids, which the Find methods turn into rules; Keeps then answers yes or
 * no for a sheet, while Check names the part types that break a rule. Both end in Allows, so they
 * judge a part alike.
 */
namespace Tavrin.Server;

/// <summary>What a race may ask of a machine's parts. The holders of cups and of stations' races choose among them: cups know rules for
/// bodies and motors only. Rule 0 allows everything.</summary>
public static class PartRules
{
    private const int OnlyThese = 1;

    /// <summary>
    /// Both ends belong to the range, hence the + 1. This must stand above Rollers: static
    /// initialisers run in textual order, and Make would get null.
    /// </summary>
    private static readonly int[] s_rollers =
    [
        .. Enumerable.Range(
            Definitions.PositionId.FRONT_ROLLER_TOP,
            Definitions.PositionId.HIGHMOUNT_ROLLER - Definitions.PositionId.FRONT_ROLLER_TOP + 1
        ),
    ];

    public static IReadOnlyList<RaceRegulationDetail> Bodies { get; } =
    [
        Make(101, [Definitions.PositionId.BODY], "Starter bodies", "Body", "Starter bodies only", 1),
        Make(102, [Definitions.PositionId.BODY], "Simple bodies", "Body", "Simple bodies only", 2),
    ];

    public static IReadOnlyList<RaceRegulationDetail> Motors { get; } =
    [
        Make(201, [Definitions.PositionId.MOTOR], "Starter motors", "Motor", "Starter motors only", 1),
        Make(202, [Definitions.PositionId.MOTOR], "Simple motors", "Motor", "Simple motors only", 2),
        Make(203, [Definitions.PositionId.MOTOR], "No top motors", "Motor", "No top motors", 3),
    ];

    public static IReadOnlyList<RaceRegulationDetail> Chassis { get; } =
    [
        Make(301, [Definitions.PositionId.CHASSIS], "Starter chassis", "Chassis", "Starter chassis only", 1),
        Make(302, [Definitions.PositionId.CHASSIS], "Simple chassis", "Chassis", "Simple chassis only", 2),
    ];

    public static IReadOnlyList<RaceRegulationDetail> Rollers { get; } =
    [
        Make(401, s_rollers, "Starter rollers", "Rollers", "Starter rollers only", 1),
        Make(402, s_rollers, "Simple rollers", "Rollers", "Simple rollers only", 2),
    ];

    /// <summary>
    /// Must stay below the four lists, which would still be null otherwise. Both Find methods
    /// search only here, so a new group has to be added too.
    /// </summary>
    private static readonly RaceRegulationDetail[] s_all = [.. Bodies, .. Motors, .. Chassis, .. Rollers];

    /// <summary>The rule with a number; one that allows everything for 0 or an unknown one.</summary>
    public static RaceRegulationDetail Find(int id) =>
        s_all.FirstOrDefault(rule => rule.raceRegulationGroupId == id) ?? new RaceRegulationDetail();

    /// <summary>
    /// The result follows the order of s_all, not of the ids: 201, 101, 101, 0 gives rules 101 and
    /// 201. Ids without a part rule drop out.
    /// </summary>
    public static List<RaceRegulationDetail> Find(IEnumerable<int> ids) =>
        [.. s_all.Where(rule => ids.Contains(rule.raceRegulationGroupId))];

    /// <summary>Which kinds of rules a race has; screens show a sign for each.</summary>
    public static List<int> Categories(IEnumerable<int> rules) =>
        [
            .. Find(rules).Take(1).Select(static _ => Definitions.RaceRegulation.CATEGORY_PARTS),
            .. SkillRules.Find(rules).Take(1).Select(static _ => Definitions.RaceRegulation.CATEGORY_EFFECT),
        ];

    /// <summary>
    /// The caller passes the group it accepts, so 201 fails against Bodies though Find knows it; 0
    /// passes with any group.
    /// </summary>
    public static bool IsKnown(IReadOnlyList<RaceRegulationDetail> rules, int id) =>
        id == 0 || rules.Any(rule => rule.raceRegulationGroupId == id);

    /// <summary>
    /// When no id belongs to a part rule, the sheet passes without a look at its parts.
    /// </summary>
    public static bool Keeps(MachineSheet sheet, params IEnumerable<int> rules)
    {
        List<RaceRegulationDetail> known = Find(rules);
        return known.Count == 0 || sheet.Parts.All(part => Allow(known, part.Key, part.Value));
    }

    /// <summary>What a machine would have to change.</summary>
    public static RaceRegulationCheckMachineResult Check(Machine machine, params IEnumerable<int> rules)
    {
        // Ids are looked up one by one, so the result keeps their order and a broken rule given
        // twice is listed twice. Settings without a part break nothing.
        List<RaceRegulationDetail> broken =
        [
            .. rules
                .Select(Find)
                .Where(rule =>
                    machine.machinePartsSettingList.Any(setting =>
                        setting.parts is { } part && !Allows(rule, setting.positionId, part.partsId)
                    )
                ),
        ];
        return new RaceRegulationCheckMachineResult
        {
            machineId = machine.machineId,
            machineName = machine.name,
            isViolateRegulation = broken.Count > 0,
            violatingPartsTypeList =
            [
                .. broken.Select(rule => new RaceRegulationCheckMachinePartsResult { partsType = rule.displayPartsType }),
            ],
        };
    }

    public static bool Allow(IEnumerable<RaceRegulationDetail> rules, int position, int item) =>
        rules.All(rule => Allows(rule, position, item));

    /// <summary>
    /// A rule judges only its own positions: 101 ignores what stands in the motor's position, but
    /// in BODY it accepts only listed items.
    /// </summary>
    private static bool Allows(RaceRegulationDetail rule, int position, int item) =>
        !rule.partsPositionId.Contains(position) || rule.regulationItemIdList.Contains(item);

    /// <summary>
    /// Allowed are the catalogue's parts that fit at least one of the positions and have a rarity
    /// up to and including mostRarity; rule 203 lists motors of rarity 3 or less. Ids are sorted.
    /// </summary>
    private static RaceRegulationDetail Make(int id, int[] positions, string name, string type, string state, int mostRarity) =>
        new()
        {
            raceRegulationGroupId = id,
            name = name,
            displayPartsType = type,
            displayRegulationState = state,
            displayDetailTitle = name,
            regulationItemIdList =
            [
                .. RaceCatalogue
                    .Default.Parts.Values.Where(part => part.Positions.Intersect(positions).Any() && part.Rarity <= mostRarity)
                    .Select(part => part.ItemId)
                    .Order(),
            ],
            partsPositionId = [.. positions],
            regulationStateFlg = OnlyThese,
        };
}
