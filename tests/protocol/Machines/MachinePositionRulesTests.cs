/*
 * Checks which parts may go on a machine position and which come off together. One shared Rules
 * object is built from items, rules and the tree of positions; Fits judges a part against the
 * parts already set, and GetRemoval walks down the tree. At builds the settings both of them take.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Protocol.Machines;

public class MachinePositionRulesTests
{
    // Item 1 needs the plate at 50, item 2 a plate of kind 7 or 8 there; item 3 only has a rule that never holds.
    private static readonly MachinePositionRules Rules = new(
        [
            new() { itemId = 1, proprietyGroupId = 1 },
            new() { itemId = 2, proprietyGroupId = 2 },
            new() { itemId = 3, proprietyGroupId = 3 },
            new() { itemId = 70, itemTypeId = 7 },
            new() { itemId = 90, itemTypeId = 9 },
        ],
        [
            new()
            {
                // An item finds its rules through proprietyGroupId. The two rows of type 3 in
                // group 2 are alternatives for one target, as kind 7 satisfies just one of them.
                proprietyGroupId = 1,
                positionId = 150,
                type = 1,
                targetPositionId = 50,
            },
            new()
            {
                proprietyGroupId = 2,
                positionId = 150,
                type = 3,
                targetPositionId = 50,
                itemTypeId = 7,
            },
            new()
            {
                proprietyGroupId = 2,
                positionId = 150,
                type = 3,
                targetPositionId = 50,
                itemTypeId = 8,
            },
            new()
            {
                proprietyGroupId = 2,
                positionId = 150,
                type = 1,
                targetPositionId = 1,
            },
            new()
            {
                proprietyGroupId = 3,
                positionId = 150,
                type = 2,
                targetPositionId = 50,
            },
        ],
        [new() { positionId = 50, childPositionId = 150 }, new() { positionId = 150, childPositionId = 120 }]
    );

    /// <summary>
    /// Plate 0 means that position 50 is empty, which refuses item 1 but not item 2. The rule of
    /// item 2 on position 1 never blocks it, although no setting has that position. Item 99 is not
    /// in the table and doesn't fit.
    /// </summary>
    [Theory]
    [InlineData(1, 0, false)]
    [InlineData(1, 70, true)]
    [InlineData(2, 0, true)]
    [InlineData(2, 70, true)]
    [InlineData(2, 90, false)]
    [InlineData(3, 70, false)]
    [InlineData(99, 70, false)]
    public void Parts_fit_by_their_rules(int part, int plate, bool fits) =>
        Assert.Equal(fits, Rules.Fits(plate == 0 ? [] : [At(50, plate)], 150, part, out _));

    /// <summary>
    /// The result follows the tree from 50 to 150 to 120, not the order of the settings, and
    /// position 1 stays on the machine.
    /// </summary>
    [Fact]
    public void Removing_a_part_takes_off_what_hangs_on_it() =>
        Assert.Equal(
            [50, 150, 120],
            Rules.GetRemoval([At(1, 5), At(50, 70), At(120, 6), At(150, 1)], 50).Select(setting => setting.positionId)
        );

    private static MachinePartsSetting At(int position, int part) =>
        new()
        {
            positionId = position,
            parts = new() { partsId = part },
        };
}
