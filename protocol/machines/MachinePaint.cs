using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Machines;

/// <summary>Machines of one race that would look alike.</summary>
public static class MachinePaint
{
    /// <summary>Rose, Soot, Chalk, Sky: no body is built in a colour like the first two.</summary>
    private static readonly long[] s_sprays = [0, 50400010, 50403008, 50403007, 50400003];

    /// <summary>The same machines; of those that nobody has painted for himself, copies in another colour where it has to be.</summary>
    public static List<Machine> TellApart(IReadOnlyList<Machine> machines)
    {
        HashSet<(long Body, long Colour)> seen = [.. machines.Where(static machine => !IsMadeUp(machine)).Select(Look)];
        return [.. machines.Select(machine => IsMadeUp(machine) ? Painted(machine) : machine)];

        Machine Painted(Machine machine)
        {
            (long body, long colour) = Look(machine);
            if (body == 0 || seen.Add((body, colour)))
                return machine;
            // Rather a colour that no other machine has; of more than there are colours some stay alike.
            colour = s_sprays
                .Where(spray => !seen.Contains((body, spray)))
                .OrderBy(spray => spray != 0 && seen.Any(look => look.Colour == spray))
                .FirstOrDefault();
            seen.Add((body, colour));
            // It may stand in another race at the same time.
            Machine copy = Json.Read<Machine>(Json.WriteBytes(machine))!;
            Paint(copy, colour);
            return copy;
        }
    }

    /// <summary>The spray on a machine's body; 0 for none.</summary>
    public static long ColourOf(Machine machine) => Look(machine).Colour;

    /// <param name="colour">A spray; 0 leaves the body as it was built.</param>
    public static void Paint(Machine machine, long colour) =>
        BodyOf(machine)?.dressUpList =
            colour == 0 ? [] : [new MachineDressUp { type = Definitions.DressUp.DRESS_UP_TYPE_COLOR, value = colour }];

    private static bool IsMadeUp(Machine machine) =>
        machine.machineId < 0 || machine.userDisplayData?.trophyId == Definitions.Item.DEFAULT_ITEM_NPC_TROPHY_ID;

    private static (long Body, long Colour) Look(Machine machine) =>
        BodyOf(machine) is { } body
            ? (body.partsId, body.dressUpList.Find(static look => look.type == Definitions.DressUp.DRESS_UP_TYPE_COLOR)?.value ?? 0)
            : default;

    /// <summary>The body in sight: one that a machine wears for its look covers its own.</summary>
    private static MachineParts? BodyOf(Machine machine) =>
        (
            machine.machinePartsSettingList.Find(static part => part.positionId == Definitions.PositionId.VISUAL_BODY)
            ?? machine.machinePartsSettingList.Find(static part => part.positionId == Definitions.PositionId.BODY)
        )?.parts;
}
