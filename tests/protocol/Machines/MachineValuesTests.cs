/*
 * Checks how the values of a machine come together from its parts, and which lane a piece leads
 * to. The tests share one small set of tables, whose rows are linked by ids, so changing a number
 * there can move the expected results of several tests. Of runs MachineValues.Of on these tables
 * and keys the results by raceParam.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Protocol.Machines;

public class MachineValuesTests
{
    /// <summary>
    /// A unit's raceParam is the name by which the rows below refer to a value. Item 4 has no race
    /// values itself and serves as the body, with skill 9 and style 201.
    /// </summary>
    private static readonly MachineTables Tables = new()
    {
        Units =
        [
            new() { paramUnitsId = 1, raceParam = "tireSize" },
            new() { paramUnitsId = 2, raceParam = "motorRpm" },
            new() { paramUnitsId = 3, raceParam = "gearRatio" },
            new() { paramUnitsId = 4, raceParam = "bankBrakeRateBp" },
        ],
        RaceParams =
        [
            new() { itemId = 1, tireSize = 24000 },
            new() { itemId = 2, tireSize = 26000 },
            new()
            {
                itemId = 3,
                motorRpm = 15000,
                bankBrakeRateBp = -400,
            },
            new() { itemId = 4 },
            new()
            {
                itemId = 5,
                motorRpm = 100,
                tireSize = 20000,
            },
        ],
        PositionCorrects =
        [
            new()
            {
                // The rate counts in ten-thousandths: 5000 on a motor of 15000 gives 7500 at this
                // position.
                positionId = 111,
                raceParam = "motorRpm",
                bpRate = 5000,
            },
        ],
        CustomizeEffectRows =
        [
            new()
            {
                // Type 1 takes a percentage, 10 % of 400 = 40, and type 3 a plain number, here 2
                // for each level. The second row has the same customizeId, result and target, and
                // its 1000 doesn't enter the expected value.
                customizeId = 7,
                resultId = 1,
                targetParam = "bankBrakeRateBp",
                raceParamCalcType = 1,
                calcValue = 10,
                customizeLevelRaceParamCalcType = 3,
                customizeLevelCalcValue = 2,
            },
            new()
            {
                customizeId = 7,
                resultId = 1,
                targetParam = "bankBrakeRateBp",
                raceParamCalcType = 3,
                calcValue = 1000,
            },
        ],
        DressUpEffects =
        [
            new()
            {
                // Found through the type of a part's dress-up; 10 % of -400 is -40.
                dressUpCategory = 30,
                targetParam = "bankBrakeRateBp",
                raceParamCalcType = 1,
                calcValue = 10,
            },
        ],
        BodySkills = [new() { bodySkillId = 9, bodySkillEffectGroupId = 90 }],
        BodySkillEffectRows =
        [
            new()
            {
                // The body's own skill counts 5, the same skill in an added slot only 2.
                bodySkillEffectGroupId = 90,
                targetParam = "motorRpm",
                raceParamCalcType = 3,
                calcValue = 5,
                subSlotCalcValue = 2,
            },
        ],
        BodyParams = [new() { itemId = 4, bodySkillId = 9 }],
        PartsParams = [new() { itemId = 4, attribute = 201 }, new() { itemId = 1, attribute = 1 }],
        Attributes = [new() { attributeId = 1, attributeClassId = 1 }],
        AttributeClasses =
        [
            new()
            {
                // Each part with an attribute of this class brings 10 points towards the style.
                attributeClassId = 1,
                collectPoint = 10,
                levelMax = 10,
            },
        ],
        Styles =
        [
            new()
            {
                styleId = 201,
                mainAttributeId = 1,
                styleEffectGroupId = 2,
                styleLevelGroupId = 1,
            },
        ],
        StyleLevels =
        [
            new()
            {
                // One tyre with attribute 1 reaches level 1 with 10 points, two reach level 2 with
                // 20.
                styleLevelGroupId = 1,
                level = 1,
                requirePoint = 10,
            },
            new()
            {
                styleLevelGroupId = 1,
                level = 2,
                requirePoint = 20,
            },
        ],
        StyleEffects =
        [
            new()
            {
                // The effects of the levels reached add up, so level 2 gives 5 + 70 = 75.
                styleEffectGroupId = 2,
                level = 1,
                raceParamCalcType = 3,
                targetParam = "gearRatio",
                value = 5,
            },
            new()
            {
                styleEffectGroupId = 2,
                level = 2,
                raceParamCalcType = 3,
                targetParam = "gearRatio",
                value = 70,
            },
        ],
    };

    [Fact]
    public void Adds_parts_up_by_position()
    {
        Dictionary<string, MachineValue> values = Of([At(3, 3), At(22, 1), At(23, 2), At(111, 3), At(1010, 3)], [5]);
        // Item 3 counts in full at position 3, by half at 111 and not at all at 1010; the 100
        // comes from item 5, which is passed outside the positions.
        Assert.Equal(15000 + 7500 + 100, values["motorRpm"].Total);
        // Tyre sizes aren't added: 24000, 26000 and the 20000 of item 5 give 20000.
        Assert.Equal(20000, values["tireSize"].Total);
        // Without a body there is no style, and a unit that nothing contributes to has no entry.
        Assert.DoesNotContain("gearRatio", values.Keys);
    }

    [Fact]
    public void Corrects_each_part_by_its_own_state()
    {
        MachinePartsSetting part = At(3, 3);
        part.parts!.dressUpList.Add(new() { type = 30 });
        MachineValue value = Of(
            [part],
            [],
            new CustomizeSlot
            {
                customizeId = 7,
                result = 1,
                customizeLevel = 3,
            }
        )["bankBrakeRateBp"];
        // The slot works on the size of the value (40 and 3 levels of 2), the dress-up on the value with its sign.
        Assert.Equal((-400, 46 - 40), (value.Num, value.Correction));
    }

    [Fact]
    public void Adds_style_and_skills_of_the_body()
    {
        MachinePartsSetting body = At(2, 4);
        body.parts!.bodySkillList.Add(new() { slot = 1, bodySkillId = 9 });
        Dictionary<string, MachineValue> values = Of([body, At(3, 3), At(22, 1)], []);
        // First the body's own skill, then its added slots; 15000 + 5 + 2 is the total below.
        Assert.Equal([5, 2, 0], values["motorRpm"].BodySkillCorrection);
        Assert.Equal(15007, values["motorRpm"].Total);
        Assert.Equal((5, 0), (values["gearRatio"].Num, values["gearRatio"].Correction));
        Assert.Equal(75, Of([body, At(22, 1), At(23, 1)], [])["gearRatio"].Num);
    }

    /// <summary>
    /// The shifts wrap round at the outer lanes. A lane that the piece doesn't swap stays as it is,
    /// and None returns even lane 7 of 5 unchanged.
    /// </summary>
    [Theory]
    [InlineData(LCType.RightShift, 5, 5, 1)]
    [InlineData(LCType.LeftShift, 1, 3, 3)]
    [InlineData(LCType.OneTwo, 3, 5, 3)]
    [InlineData(LCType.FourFive, 4, 5, 5)]
    [InlineData(LCType.None, 7, 5, 7)]
    public void Follows_the_lane_rule_of_pieces(LCType type, int lane, int lanes, int next) =>
        Assert.Equal(next, LaneChange.GetNextLaneNo(type, lane, lanes));

    private static MachinePartsSetting At(int position, int part) =>
        new()
        {
            positionId = position,
            parts = new() { partsId = part, rarity = 1 },
        };

    /// <summary>
    /// Every part gets the same slots, whatever it is. ToDictionary throws if a raceParam comes
    /// twice, so this also checks that each unit has one value.
    /// </summary>
    private static Dictionary<string, MachineValue> Of(List<MachinePartsSetting> settings, List<int> items, params CustomizeSlot[] slots) =>
        MachineValues.Of(Tables, settings, _ => slots, items).ToDictionary(value => value.Unit.raceParam);
}
