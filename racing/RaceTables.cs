using Tavrin.Protocol;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;

namespace Tavrin.Racing;

/// <summary>The tables behind machine values, from the same sources as the client's.</summary>
public static class RaceTables
{
    private static readonly Lazy<MachineTables> s_default = new(() => Make(RaceCatalogue.Default));

    public static MachineTables Default => s_default.Value;

    private static MachineTables Make(RaceCatalogue catalogue) =>
        new()
        {
            Units = catalogue.Units,
            RaceParams = [.. catalogue.Parts.Values.Select(RaceParamsOf)],
            PositionCorrects = [.. catalogue.PositionFactors],
            Basics = catalogue.Basics,
            BasicGroups = catalogue.BasicGroups,
            CustomizeEffectRows = Read<CustomizeEffectMaster>(),
            DressUpEffects = Read<DressUpEffectMaster>(),
            BodySkills = Read<BodySkillMaster>(),
            BodySkillEffectRows = Read<BodySkillEffectMaster>(),
            BodyParams = Read<ItemBodyParamMaster>(),
            PartsParams = TableFile.Rows<ItemPartsParamMaster>("tables.parts.tsv"),
            // An item sorts by its sub-category.
            Items =
            [
                .. catalogue.Parts.Keys.Select(id => new ItemMaster
                {
                    itemId = id,
                    category = ItemID.GetCategory(id),
                    subCategory = ItemID.GetSubCategory(id),
                    sortId = ItemID.GetSubCategory(id),
                }),
            ],
            Attributes = Read<AttributeMaster>(),
            AttributeClasses = Read<AttributeClassMaster>(),
            Styles = Read<StyleMaster>(),
            StyleEffects = Read<StyleEffectMaster>(),
            StyleLevels = Read<StyleLevelMaster>(),
            StyleCombinations = Read<StyleCombinationMaster>(),
            CombinationPoints = Read<CombinationPointMaster>(),
            SortConditions = Read<SortConditionMaster>(),
        };

    private static List<TRow> Read<TRow>()
        where TRow : new() => TableFile.Rows<TRow>($"tables.master.{typeof(TRow).Name}.tsv");

    private static ItemRaceParamMaster RaceParamsOf(CataloguePart part)
    {
        var row = new ItemRaceParamMaster { itemId = part.ItemId };
        foreach ((string? name, int value) in part.Params)
        {
            (
                typeof(ItemRaceParamMaster).GetField(name)
                ?? throw new InvalidDataException($"part {part.ItemId}: no race parameter {name}")
            ).SetValue(row, value);
        }
        return row;
    }
}
