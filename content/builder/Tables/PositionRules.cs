using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;

namespace Tavrin.Content.Tables;

/// <summary>Where parts fit: a part goes to its positions when the part that carries the position is there.</summary>
internal static class PositionRules
{
    private const int Chassis = PositionId.CHASSIS;
    private const int TargetExists = 1;

    // Bodies and chassis can also be mounted for their looks alone.
    private static readonly (int Group, int Position)[] s_looks = [(102, PositionId.VISUAL_BODY), (120, PositionId.VISUAL_CHASSIS)];

    private static readonly int[] s_on_the_body = [PositionId.BODY_OPTION_WING, PositionId.BODY_OPTION_COWL, PositionId.BODY_OPTION_DRIVER, PositionId.BODY_OPTION_LED];

    public static IEnumerable<MachinePositionDependencyMaster> Dependencies(TableSources sources) =>
        Carriers(sources).Select(c => new MachinePositionDependencyMaster { positionId = c.Value, childPositionId = c.Key });

    public static IEnumerable<MachinePositionProprietyMaster> Proprieties(TableSources sources)
    {
        Dictionary<int, int> carriers = Carriers(sources);
        return sources.Catalogue.Parts
            .SelectMany(part => part.Positions!.Select(position => (Group: part.Id / 100000, Position: position)))
            .Concat(s_looks)
            .Distinct().Order()
            .Select(fit => new MachinePositionProprietyMaster
            {
                proprietyGroupId = fit.Group,
                positionId = fit.Position,
                targetPositionId = carriers.GetValueOrDefault(fit.Position, Chassis),
                type = TargetExists,
            });
    }

    private static Dictionary<int, int> Carriers(TableSources sources) => sources.Catalogue.PlateCarries
        .SelectMany(row => row[1].EnumerateArray().Select(child => (Plate: row[0].GetInt32(), Child: child.GetInt32())))
        .Concat(s_on_the_body.Select(child => (Plate: PositionId.BODY, Child: child)))
        .ToDictionary(c => c.Child, c => c.Plate);
}
