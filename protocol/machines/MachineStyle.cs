using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Machines;

/// <summary>The style of a machine: its body names it, the attributes and combos of the other parts raise its level.</summary>
public static class MachineStyle
{
    private const int SpecialRarity = 7,
        UsualLevelMax = 5,
        SpecialLevelMax = 10,
        NoAttribute = 990099;

    /// <summary>The body's style and the level that the machine reaches in it; no style without a body that has one.</summary>
    public static (StyleMaster? Style, int Level) Of(
        MachineTables tables,
        IReadOnlyList<MachinePartsSetting> settings,
        int over_limit_count
    )
    {
        if (
            settings.FirstOrDefault(setting => setting.positionId == PositionId.BODY)?.parts is not { } body
            || tables.AttributeClass(tables.Attribute(body.partsId)) is not { } body_class
            || tables.Style(body.partsId) is not { } style
        )
            return (null, 0);
        int max = Math.Min(body_class.levelMax, (body.rarity < SpecialRarity ? UsualLevelMax : SpecialLevelMax) + over_limit_count);
        int point = Points(tables, style, settings);
        int level = tables
            .StyleLevels.Where(row => row.styleLevelGroupId == style.styleLevelGroupId && row.level <= max && row.requirePoint <= point)
            .Select(row => row.level)
            .DefaultIfEmpty(0)
            .Max();
        return (style, level);
    }

    /// <summary>Points of the parts that share an attribute with the style, and of each combo that the machine completes.</summary>
    public static int Points(MachineTables tables, StyleMaster style, IReadOnlyList<MachinePartsSetting> settings)
    {
        int main = style.mainAttributeId == NoAttribute ? 0 : style.mainAttributeId % 100;
        int point = 0;
        foreach (MachinePartsSetting setting in settings)
        {
            if (
                setting.parts is null
                || setting.positionId == PositionId.BODY
                || MachinePositions.IsVisualBodyPartsPosition(setting.positionId)
            )
                continue;
            int attribute = tables.Attribute(setting.parts.partsId);
            if (attribute > 0 && (attribute == main || attribute == style.subAttributeId1 || attribute == style.subAttributeId2))
                point += tables.AttributeClass(attribute)?.collectPoint ?? 0;
        }
        foreach (StyleCombinationMaster? combo in tables.StyleCombinations.Where(row => row.combinationGroupId == style.combinationGroupId))
        {
            var sorts = tables.SortConditions.Where(row => row.sortGroupId == combo.sortGroupId).Select(row => row.sortId).ToHashSet();
            int count = settings.Count(setting =>
                setting.parts is not null
                && !MachinePositions.IsVisualBodyPartsPosition(setting.positionId)
                && sorts.Contains(tables.SortId(setting.parts.partsId))
            );
            if (count >= combo.quantity)
                point += tables.CombinationPoints.FirstOrDefault(row => row.combinationPointId == combo.combinationPointId)?.acquirePoint
                    ?? 0;
        }
        return point;
    }
}
