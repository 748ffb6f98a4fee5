/*
 * Builds a random machine sheet by walking the positions in ascending order and drawing one
 * fitting part for each that is kept. Optional positions are kept half the time, and only if their
 * plate is already in place. The same state of the Random and the same catalogue give the same
 * machine.
 */
using Tavrin.Protocol.Machines;

namespace Tavrin.Racing;

/// <summary>Machines that a player could build: all that is required, the rest by chance, nothing without what carries it.</summary>
public static class RandomMachines
{
    private static readonly int[] s_required = [1, 2, 3, 10, 20, 21, 22, 23];

    public static MachineSheet Next(RaceCatalogue catalogue, Random random)
    {
        var parts = new SortedDictionary<int, int>();
        // The order matters: the chassis at position 1 must be chosen before parts[1] is read
        // below, and a plate before what hangs on it.
        foreach (int position in catalogue.Parts.Values.SelectMany(part => part.Positions).Distinct().Order())
        {
            bool needed = s_required.Contains(position);
            if (
                !needed
                && (random.Next(2) == 0 || (catalogue.PlateCarries.TryGetValue(position, out int plate) && !parts.ContainsKey(plate)))
            )
                continue;
            // This holds for required positions too.
            if (catalogue.ChassisOpens.TryGetValue(position, out int chassis) && parts[1] != chassis)
                continue;
            var fitting = catalogue
                .Parts.Values.Where(part => part.Positions.Contains(position) && !IsTwin(part.ItemId))
                .OrderBy(part => part.ItemId)
                .ToList();
            parts[position] = fitting[random.Next(fitting.Count)].ItemId;
        }
        return new([.. parts]);

        // No two accessories of a kind.
        bool IsTwin(int id) =>
            parts.Any(other =>
                MachinePositions.IsAccessoryPosition(other.Key) && other.Value / ItemID.SUB_CATEGORY_BASE == id / ItemID.SUB_CATEGORY_BASE
            );
    }
}
