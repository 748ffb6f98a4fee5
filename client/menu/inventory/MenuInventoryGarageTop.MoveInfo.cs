using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// One move between the player's parts and the storages. It goes back and forth between this screen and the item list, where parts are
// picked.
public sealed partial class MenuInventoryGarageTop
{
    public enum GarageType
    {
        ItemListParts,
        Garage,
        Num,
        Invalid = -1,
    }

    public enum ListType
    {
        ListFrom,
        ListTo,
        Num,
        Invalid = -1,
    }

    /// <summary>Where the screen returns to.</summary>
    public enum EntranceType
    {
        InventoryTop,
        InventorPartsList,
        Setting,
        Preset,
        RaceEntry,
        RacePvpEntry,
        Num,
        Invalid,
    }

    public readonly record struct GarageTypeInfo(GarageType GarageType, int GarageNumber)
    {
        public string Name => GarageType == GarageType.ItemListParts ? "TEXT_ID_ITEM_LIST" : "TEXT_ID_GARAGE_" + GarageNumber;
    }

    public static readonly IReadOnlyList<GarageTypeInfo> GarageTypeInfoList =
    [
        new(GarageType.ItemListParts, 0),
        new(GarageType.Garage, STORAGE_NUMBER_FREE),
        new(GarageType.Garage, 1),
        new(GarageType.Garage, 2),
    ];

    /// <summary>One place that parts can be in.</summary>
    public sealed class GarageInfo
    {
        public GarageType GarageType { get; set; } = GarageType.Invalid;
        public int GarageNumber { get; set; }

        /// <summary>What is to leave this place.</summary>
        public List<MenuUtility.ItemInfo>? PartsList { get; set; }

        /// <summary>A position of the kind of part that was picked there last; -1 for none.</summary>
        public int PickedPosition { get; set; } = -1;
        public int GarageCurrentCount { get; set; }
        public int GarageMaxCount { get; set; }

        public List<SimpleInstanceItem> GetSimpleInstanceItemList() =>
            [.. (PartsList ?? []).Select(static part => new SimpleInstanceItem { instanceItemId = part.InstanceId, itemId = part.ItemId })];

        private Item? Find(long instance_id) =>
            GarageType == GarageType.Garage
                ? MenuUtility.GetItemDataStorage(instance_id, GarageNumber)
                : MenuUtility.GetItemDataParts(instance_id);

        internal Item? Take(long instance_id)
        {
            if (Find(instance_id) is not { } item)
                return null;
            if (GarageType == GarageType.Garage)
                MenuUtility.RemoveItemDataStorage(item, GarageNumber);
            else
                UserDataHolder.ItemListParts.RemoveItemList(item);
            return item;
        }

        /// <summary>What was recycled or moved on another device can't leave from here.</summary>
        internal void ForgetLost() => PartsList?.RemoveAll(part => Find(part.InstanceId) is null);

        internal void Put(Item item)
        {
            if (GarageType == GarageType.Garage)
                MenuUtility.SetItemDataStorage(item, GarageNumber);
            else
                UserDataHolder.ItemListParts.SetItemData(item);
        }
    }

    public sealed class MoveInfo
    {
        public EntranceType EntranceType { get; set; } = EntranceType.InventoryTop;

        /// <summary>The side that parts are being picked for.</summary>
        public ListType SelectTargetListType { get; set; } = ListType.ListFrom;
        public List<GarageInfo> GarageInfoList { get; } =
        [.. GarageTypeInfoList.Select(static place => new GarageInfo { GarageType = place.GarageType, GarageNumber = place.GarageNumber })];

        /// <summary>The places shown left and right.</summary>
        public List<int> SelectGarageInfoIndexList { get; } = [0, 0];

        /// <summary>Of a race that waits for its machine.</summary>
        public object? PrevManager { get; set; }

        public MoveInfo(GarageType from_type, int from_number, GarageType to_type, int to_number)
        {
            int from = IndexOf(from_type, from_number),
                to = IndexOf(to_type, to_number);
            SelectGarageInfoIndexList[0] = Math.Max(0, from);
            SelectGarageInfoIndexList[1] = to == from ? 0 : Math.Max(0, to);
        }

        /// <summary>From the player's parts to the free storage.</summary>
        public MoveInfo()
            : this(GarageType.ItemListParts, 0, GarageType.Garage, STORAGE_NUMBER_FREE) { }

        private int IndexOf(GarageType type, int number) =>
            GarageInfoList.FindIndex(place => place.GarageType == type && place.GarageNumber == number);

        public GarageInfo? GetGarageInfo(ListType list_type) =>
            list_type is ListType.ListFrom or ListType.ListTo
                ? GarageInfoList.ElementAtOrDefault(SelectGarageInfoIndexList[(int)list_type])
                : null;

        public GarageInfo? GetGarageInfo(GarageType garage_type, int number) =>
            GarageInfoList.ElementAtOrDefault(IndexOf(garage_type, number));

        public GarageInfo? GetSelectGarageInfo() => GetGarageInfo(SelectTargetListType);

        /// <summary>Choosing the other side's place swaps the sides.</summary>
        public void ChangeGarageType(ListType list_type, int garage_index)
        {
            if (garage_index < 0 || list_type is not (ListType.ListFrom or ListType.ListTo))
                return;
            int side = (int)list_type;
            if (SelectGarageInfoIndexList[1 - side] == garage_index)
                SelectGarageInfoIndexList[1 - side] = SelectGarageInfoIndexList[side];
            SelectGarageInfoIndexList[side] = garage_index;
        }

        public void ChangeGarageType(ListType list_type, GarageInfo garage_info) =>
            ChangeGarageType(list_type, GarageInfoList.IndexOf(garage_info));

        /// <summary>Does to the player's tables what the server has done with one side's choice.</summary>
        public void OnExecuteMove(ListType list_type)
        {
            if (GetGarageInfo(list_type) is not { PartsList: { } parts } source || GetGarageInfo(1 - list_type) is not { } target)
                return;
            foreach (MenuUtility.ItemInfo part in parts)
                if (source.Take(part.InstanceId) is { } item)
                    target.Put(item);
            target.GarageCurrentCount += parts.Count;
            source.GarageCurrentCount -= parts.Count;
            source.PartsList = null;
        }
    }
}
