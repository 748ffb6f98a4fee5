/*
 * Gives access to the player's tables, by property, by class name or by item category, and resets
 * or marks them together. The tables themselves live in DataAsset; only the map from names to
 * types is kept here.
 */
namespace Tavrin.Client.GameData;

/// <summary>The one way to the player's tables.</summary>
public static class UserDataHolder
{
    /// <summary>
    /// Names go without their namespace, so two concrete tables of the same name would make
    /// ToDictionary throw and the whole class unusable. Abstract bases are left out.
    /// </summary>
    private static readonly Dictionary<string, Type> s_types = typeof(UserDataHolder)
        .Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(UserDataBase)) && !type.IsAbstract)
        .ToDictionary(type => type.Name);

    /// <summary>
    /// Asks DataAsset at each access instead of keeping the table in a field; the properties below
    /// do likewise.
    /// </summary>
    public static UserInfo UserInfo => DataAsset.Get<UserInfo>();
    public static ItemList ItemList => DataAsset.Get<ItemList>();
    public static ItemListParts ItemListParts => DataAsset.Get<ItemListParts>();
    public static ItemListUnopenedParts ItemListUnopenedParts => DataAsset.Get<ItemListUnopenedParts>();
    public static ItemListCourseSection ItemListCourseSection => DataAsset.Get<ItemListCourseSection>();
    public static ItemListKeyItem ItemListKeyItem => DataAsset.Get<ItemListKeyItem>();
    public static ItemListConsumeItem ItemListConsumeItem => DataAsset.Get<ItemListConsumeItem>();
    public static ItemListMoney ItemListMoney => DataAsset.Get<ItemListMoney>();
    public static ItemListEvolution ItemListEvolution => DataAsset.Get<ItemListEvolution>();
    public static ItemListCustomizeItem ItemListCustomizeItem => DataAsset.Get<ItemListCustomizeItem>();
    public static ItemListOther ItemListOther => DataAsset.Get<ItemListOther>();
    public static MachineList MachineList => DataAsset.Get<MachineList>();
    public static ShopLineUp ShopLineUp => DataAsset.Get<ShopLineUp>();
    public static BuildPresets BuildPresets => DataAsset.Get<BuildPresets>();
    public static StorageItemListStock StorageItemListStock => DataAsset.Get<StorageItemListStock>();
    public static UgcTournamentInfo UgcTournamentInfo => DataAsset.Get<UgcTournamentInfo>();

    /// <summary>A table by the name of its class; none when there is no such class.</summary>
    public static UserDataBase? FindTable(string name) =>
        s_types.TryGetValue(name, out Type? type) ? (UserDataBase)DataAsset.Get(type) : null;

    /// <summary>
    /// Goes through ItemList, which knows the categories.
    /// </summary>
    public static ItemListCategory? GetItemListCategory(int category) => ItemList.GetItemListCategory(category);

    /// <summary>When the player enters the game from the title.</summary>
    public static void ResetAll() => ForAll(static table => table.Reset());

    /// <summary>After a new login during the game.</summary>
    public static void SetDirtyAll() => ForAll(static table => table.SetDirty());

    private static void ForAll(Action<IPlayerData> action)
    {
        // Works on IPlayerData rather than UserDataBase, so that player data without a refresh of
        // its own, such as BannerList, is covered as well.
        foreach (IPlayerData data in DataAsset.All<IPlayerData>())
            action(data);
    }
}
