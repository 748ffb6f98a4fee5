/*
 * Tables for customizing, dressing up and diagnosing. A lookup compares its argument with one
 * column, or with two for the reset card, and gives one row or null. Where several rows share a
 * key, a second method gives them all, either as a list from All or as an Enumerable over the
 * table's Body.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

public sealed class MasterDataCustomizeEffect : MasterDataBaseImpl<CustomizeEffectMaster>
{
    public CustomizeEffectMaster? GetCustomizeEffect(int id) => First(id, static (row, key) => row.customizeId == key);

    /// <summary>
    /// The effects of one customizeId without building a list; GetCustomizeEffect gives a single
    /// one of them.
    /// </summary>
    public Enumerable<int, CustomizeIdMatcher> GetDataSetFromCustomizeEffect(int id) => new(Body, id);

    public readonly struct CustomizeIdMatcher : IMatcher<int>
    {
        public bool IsMatched(in CustomizeEffectMaster data, int key) => data.customizeId == key;
    }
}

public sealed class MasterDataCustomizeResetCard : MasterDataBaseImpl<CustomizeResetCardMaster>
{
    /// <summary>
    /// Both values must fit: a row for group 2 and reset type 1 isn't found by group 2 and reset
    /// type 3.
    /// </summary>
    public CustomizeResetCardMaster? GetData(int id, int resetType) =>
        First((id, resetType), static (row, key) => row.categoryGroupId == key.id && row.resetType == key.resetType);
}

public sealed class MasterDataCustomizeStrengthen : MasterDataBaseImpl<CustomizeStrengthenMaster>
{
    public CustomizeStrengthenMaster? GetCustomizeStrengthen(int id) => First(id, static (row, key) => row.customizeId == key);

    public List<CustomizeStrengthenMaster> GetCustomizeStrengthenList(int id) => All(id, static (row, key) => row.customizeId == key);
}

public sealed class MasterDataCustomizeStrengthenLevel : MasterDataBaseImpl<CustomizeStrengthenLevelMaster>
{
    public CustomizeStrengthenLevelMaster? GetCustomizeStrengthenLevel(int id) =>
        First(id, static (row, key) => row.customizeLevelId == key);

    /// <summary>
    /// Takes the same id as GetCustomizeStrengthenLevel but keeps all rows that carry it, so it
    /// suits an id that stands for several levels.
    /// </summary>
    public List<CustomizeStrengthenLevelMaster> GetDataSetFromCustomizeLevelID(int customize_level_id) =>
        All(customize_level_id, static (row, key) => row.customizeLevelId == key);
}

public sealed class MasterDataDressUpEffect : MasterDataBaseImpl<DressUpEffectMaster>
{
    /// <summary>
    /// The key is a dress-up category; the row is shared by whatever belongs to that category.
    /// </summary>
    public DressUpEffectMaster? GetData(int category) => First(category, static (row, key) => row.dressUpCategory == key);
}

public sealed class MasterDataDressupLightening : MasterDataBaseImpl<DressUpLighteningMaster>
{
    public DressUpLighteningMaster? GetItemData(int group_id) => First(group_id, static (row, key) => row.dressUpLighteningGroupId == key);
}

public sealed class MasterDataDiagnoseParameter : MasterDataBaseImpl<DiagnoseParametersMaster>
{
    /// <summary>
    /// The id is compared with diagnoseParamId, although the method is named after an item's body.
    /// </summary>
    public DiagnoseParametersMaster? GetItemBodyParam(int id) => First(id, static (row, key) => row.diagnoseParamId == key);
}

public sealed class MasterDataDiagnoseSituation : MasterDataBaseImpl<DiagnoseSituationMaster>
{
    /// <summary>
    /// Has the same name as the lookup above but takes a situationId.
    /// </summary>
    public DiagnoseSituationMaster? GetItemBodyParam(int id) => First(id, static (row, key) => row.situationId == key);
}
