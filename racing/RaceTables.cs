/*
 * Gathers the tables for machine values in one MachineTables: race parameters, units and basic
 * values from the race catalogue, the others from table files. Make fills it in a single pass when
 * Default is first read, and all callers then share the result.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;

namespace Tavrin.Racing;

/// <summary>The tables behind machine values, from the same sources as the client's.</summary>
public static class RaceTables
{
    /// <summary>
    /// Reading RaceCatalogue.Default inside the lambda puts off loading the catalogue until these
    /// tables are needed. A failure in Make is kept by Lazy and thrown again on later reads.
    /// </summary>
    private static readonly Lazy<MachineTables> s_default = new(() => Make(RaceCatalogue.Default));

    public static MachineTables Default => s_default.Value;

    /// <summary>
    /// RaceParams is a query that runs anew on each enumeration, so spreading it into a list here
    /// does the reflection work once. Items cover just the catalogue's parts and batteries, with
    /// category and sub-category worked out from the id.
    /// </summary>
    private static MachineTables Make(RaceCatalogue catalogue) =>
        new()
        {
            Units = catalogue.Units,
            RaceParams = [.. catalogue.RaceParams],
            PositionCorrects = [.. catalogue.PositionFactors],
            Basics = catalogue.Basics,
            BasicGroups = catalogue.BasicGroups,
            CustomizeEffectRows = TableFile.Master<CustomizeEffectMaster>(),
            DressUpEffects = TableFile.Master<DressUpEffectMaster>(),
            BodySkills = TableFile.Master<BodySkillMaster>(),
            BodySkillEffectRows = TableFile.Master<BodySkillEffectMaster>(),
            BodyParams = TableFile.Master<ItemBodyParamMaster>(),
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
            Attributes = TableFile.Master<AttributeMaster>(),
            AttributeClasses = TableFile.Master<AttributeClassMaster>(),
            Styles = TableFile.Master<StyleMaster>(),
            StyleEffects = TableFile.Master<StyleEffectMaster>(),
            StyleLevels = TableFile.Master<StyleLevelMaster>(),
            StyleCombinations = TableFile.Master<StyleCombinationMaster>(),
            CombinationPoints = TableFile.Master<CombinationPointMaster>(),
            SortConditions = TableFile.Master<SortConditionMaster>(),
        };
}
