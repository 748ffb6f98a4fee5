/*
 * Makes the two tables that tell where parts can be mounted: Dependencies lists which position
 * brings which others with it, and Proprieties lists what a group of parts needs at each of its
 * positions. Both take the carrying position from Carriers and the positions that a certain
 * chassis opens from ChassisOpens. Proprieties gathers pairs of group and position from the
 * catalogue and hands each to its local function Rows.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;

namespace Tavrin.Content.Tables;

/// <summary>Where parts fit: a part goes to its positions when the part that carries the position is there.</summary>
internal static class PositionRules
{
    private const int Chassis = PositionId.CHASSIS;

    // Bodies and chassis can also be mounted for their looks alone.
    private static readonly (int Group, int Position)[] s_looks = [(102, PositionId.VISUAL_BODY), (120, PositionId.VISUAL_CHASSIS)];

    private static readonly int[] s_on_the_body =
    [
        PositionId.BODY_OPTION_WING,
        PositionId.BODY_OPTION_COWL,
        PositionId.BODY_OPTION_DRIVER,
        PositionId.BODY_OPTION_LED,
    ];

    /// <summary>
    /// A position that has no carrier and that no chassis opens gets no row here, although
    /// Proprieties then names the chassis position as its target.
    /// </summary>
    public static IEnumerable<MachinePositionDependencyMaster> Dependencies(TableSources sources) =>
        Carriers(sources)
            .Select(c => new MachinePositionDependencyMaster { positionId = c.Value, childPositionId = c.Key })
            .Concat(
                sources.Race.ChassisOpens.Keys.Select(position => new MachinePositionDependencyMaster
                {
                    positionId = Chassis,
                    childPositionId = position,
                })
            );

    public static IEnumerable<MachinePositionProprietyMaster> Proprieties(TableSources sources)
    {
        Dictionary<int, int> carriers = Carriers(sources);
        // Parts of one subcategory can give the same pair, and Distinct keeps one of them, so the
        // rows aren't repeated for each part. Order sorts by group and then by position, whatever
        // the catalogue's order. Each catalogue part needs a Positions list; an empty one adds
        // nothing.
        return sources
            .Catalogue.Parts.SelectMany(part =>
                part.Positions!.Select(position => (Group: ItemID.GetSubCategory(part.Id), Position: position))
            )
            .Concat(s_looks)
            .Distinct()
            .Order()
            .SelectMany(fit => Rows(fit.Group, fit.Position));

        IEnumerable<MachinePositionProprietyMaster> Rows(int group, int position)
        {
            yield return new MachinePositionProprietyMaster
            {
                proprietyGroupId = group,
                positionId = position,
                targetPositionId = carriers.GetValueOrDefault(position, Chassis),
                type = Definitions.Machine.PROPRIETY_SETTING_PARTS_TARGET_EXIST,
            };
            // A position in ChassisOpens gets this second row besides the one above: it names the
            // item type of the chassis that opens the position, so that not just any chassis will
            // do.
            if (sources.Race.ChassisOpens.TryGetValue(position, out int chassis))
            {
                yield return new MachinePositionProprietyMaster
                {
                    proprietyGroupId = group,
                    positionId = position,
                    targetPositionId = Chassis,
                    type = Definitions.Machine.PROPRIETY_SETTING_PARTS_MATCHED_CONDITION,
                    itemTypeId = ItemRules.TypeOf(sources, chassis),
                };
            }
        }
    }

    /// <summary>
    /// The key is the carried position and the value the one that carries it: BODY_OPTION_WING
    /// gives BODY. ToDictionary throws on a repeated key, so a position has one carrier, and
    /// PlateCarries must not name those in s_on_the_body.
    /// </summary>
    private static Dictionary<int, int> Carriers(TableSources sources) =>
        sources.Race.PlateCarries.Concat(s_on_the_body.Select(static child => KeyValuePair.Create(child, PositionId.BODY))).ToDictionary();
}
