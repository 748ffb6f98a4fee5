/*
 * Finds tutorial steps, reminders, shop situations, tradition materials and user icons in their
 * tables, mostly by one id through the base's First.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

public sealed class MasterDataTutorial : MasterDataBaseImpl<TutorialMaster>
{
    /// <summary>The first step that points at a button.</summary>
    public TutorialMaster? GetTutorial(int id) => First(id, static (row, key) => row.buttonId == key);
}

public sealed class MasterDataReminder : MasterDataBaseImpl<ReminderMaster>
{
    /// <summary>
    /// The id is compared with reminderId, despite the method's name; the method of the same name
    /// in the shop table goes by situationId.
    /// </summary>
    public ReminderMaster? GetSituation(int id) => First(id, static (row, key) => row.reminderId == key);
}

public sealed class MasterDataShopSituation : MasterDataBaseImpl<ShopSituationMaster>
{
    public ShopSituationMaster? GetSituation(int id) => First(id, static (row, key) => row.situationId == key);
}

public sealed class MasterDataTraditionMaterial : MasterDataBaseImpl<TraditionMaterialMaster>
{
    /// <summary>By material item.</summary>
    public TraditionMaterialMaster? GetData(int id) => First(id, static (row, key) => row.itemId == key);

    /// <summary>
    /// Takes a material group, whereas GetData takes the item id of a material.
    /// </summary>
    public Enumerable<int, GroupIdMatcher> GetDataSetByGroupId(int group_id) => new(Body, group_id);

    public readonly struct GroupIdMatcher : IMatcher<int>
    {
        public bool IsMatched(in TraditionMaterialMaster data, int key) => data.traditionMaterialGroupId == key;
    }
}

public sealed class MasterDataUserIcon : MasterDataBaseImpl<UserIconMaster>
{
    /// <summary>
    /// Hands out whole rows rather than ids, unfiltered and in the order of Rows.
    /// </summary>
    public IEnumerable<UserIconMaster> EnumerateId() => Rows;
}
