/*
 * Carries one workshop visit's choices from screen to screen and works out what they are worth.
 * SelectItemInfo ties an instance ID to an item ID, rarity and count; SelectInfo holds the base
 * part, what is given up for it, the slot, the skill and the tradition events. The rate and
 * awakening methods read that state at each call and store no result, so slot, skill and events
 * must be set before them. An InstanceId of 1 or more marks an owned part, anything lower a loose
 * item. After the player's items change, ForgetLost brings the choices in line with
 * UserDataHolder.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// What a visit to the workshop has chosen so far. Every screen hands it on to the next one.
public sealed partial class MenuWorkshopSelectItem
{
    /// <summary>One chosen item, and how many of it.</summary>
    public sealed class SelectItemInfo
    {
        public SelectItemInfo() { }

        /// <summary>
        /// A null item leaves the choice empty, with InstanceId 0 and no SimpleItem, which HasBase
        /// and CalcTraditionRate take as nothing chosen.
        /// </summary>
        public SelectItemInfo(ItemInfo? item, int count)
        {
            if (item is not null)
                SetInfo(item.InstanceId, item.ItemId, item.Rarity, count);
        }

        public SelectItemInfo(long instance_id, int item_id, int rarity, int count) => SetInfo(instance_id, item_id, rarity, count);

        public SelectItemInfo(long instance_id, SimpleItem? item)
        {
            if (item is not null)
                SetInfo(instance_id, item.itemId, item.rarity, item.quantity);
        }

        public SelectItemInfo(MachineParts? parts, int count)
        {
            if (parts is not null)
                SetInfo(parts.instanceId, parts.partsId, parts.rarity, count);
        }

        /// <summary>
        /// The chained constructor skips SetInfo when there is no SimpleItem, and InstanceId would
        /// then stay 0; setting it here keeps the ID of a choice that has no item details.
        /// </summary>
        public SelectItemInfo(SelectItemInfo? other)
            : this(other?.InstanceId ?? 0, other?.SimpleItem) => InstanceId = other?.InstanceId ?? 0;

        /// <summary>Below 1 for what has no instance: wrapped parts, books, souls, kits.</summary>
        public long InstanceId { get; set; }
        public SimpleItem? SimpleItem { get; set; }

        /// <summary>
        /// Replaces the whole SimpleItem instead of editing it, so whoever still holds the old one
        /// keeps its numbers. The count is stored unchecked.
        /// </summary>
        public void SetInfo(long instance_id, int item_id, int rarity, int count) =>
            (InstanceId, SimpleItem) = (
                instance_id,
                new SimpleItem
                {
                    itemId = item_id,
                    rarity = rarity,
                    quantity = count,
                }
            );

        /// <summary>The skill that it can hand on; 0 for none.</summary>
        public int GetTraditionBodySkillId() =>
            InstanceId >= 1
                ? MenuUtility.GetTraditionBodySkillId(InstanceId)
                : ItemID.GetSubCategory(SimpleItem?.itemId ?? 0) switch
                {
                    SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK => MasterDataHolder.BodySkill?.GetData(SimpleItem!.itemId)?.bodySkillId ?? 0,
                    SUB_CATEGORY_UNOPENED_BODY => GetDefaultBodySkillId(SimpleItem!.itemId),
                    _ => 0,
                };
    }

    /// <summary>Where the player came from: the way back leads there.</summary>
    public enum EntranceType
    {
        Workshop,
        Tuneup,
        Inventry,
    }

    public sealed class SelectInfo
    {
        public const int TraditionBuffType = 1;
        public const short TraditionalContentsID = 150;
        private const int UNCHANGED = 100,
            CERTAIN = 10000,
            BODY_FACTOR = 10;
        private const float MAIN_SLOT_RATE = 10,
            ASSIST_SLOT_RATE = 5;

        public SelectInfo() { }

        /// <summary>A copy to come back to. The chosen items themselves are shared: their counts change in both.</summary>
        public SelectInfo(SelectInfo? other)
        {
            SelectSlotIndex = other?.SelectSlotIndex ?? 0;
            if (other is null)
                return;
            EntranceType = other.EntranceType;
            EntranceManager = other.EntranceManager;
            SelectPositionId = other.SelectPositionId;
            SelectId = other.SelectId;
            TraditionBuffEventList = other.TraditionBuffEventList;
            // The base is copied, unlike the consumed items. With no base to copy this still makes
            // an object, but an empty one, and HasBase stays false.
            BaseItemInfo = new SelectItemInfo(other.BaseItemInfo);
            // The list is new, so adding or removing in one copy leaves the other alone.
            // AwakeningConsumeItemList and IsRefused aren't taken over.
            ConsumeItemInfoList = other.ConsumeItemInfoList is null ? null : [.. other.ConsumeItemInfoList];
        }

        public EntranceType EntranceType { get; set; }

        /// <summary>The garage's, from a part's own page: it knows the race that the player tunes for.</summary>
        internal MenuPitboxManager? EntranceManager { get; init; }
        public int SelectPositionId { get; set; }

        /// <summary>The part that gets better.</summary>
        public SelectItemInfo? BaseItemInfo { get; set; }

        /// <summary>What is given up for it.</summary>
        public List<SelectItemInfo>? ConsumeItemInfoList { get; set; }

        /// <summary>Kits that an awakening takes along.</summary>
        public List<SelectItemInfo>? AwakeningConsumeItemList { get; set; }

        /// <summary>-1 for none.</summary>
        public int SelectSlotIndex { get; set; } = -1;

        /// <summary>The awakening skill; below 1 for none.</summary>
        public int SelectId { get; set; }

        /// <summary>The server has refused to use what is chosen.</summary>
        internal bool IsRefused { get; set; }

        /// <summary>None when they haven't been asked for.</summary>
        public List<TraditionBuffEvent>? TraditionBuffEventList { get; set; }

        internal long BaseInstanceId => BaseItemInfo?.InstanceId ?? 0;

        /// <summary>A part of the player's is chosen to get better.</summary>
        internal bool HasBase => BaseItemInfo is { InstanceId: >= 1, SimpleItem: not null };
        private IEnumerable<SelectItemInfo> Consumed => ConsumeItemInfoList ?? [];

        /// <summary>
        /// A part is found by its instance alone; a loose item has none to go by, so item ID and
        /// rarity must both match. Null when nothing matches or there is no list.
        /// </summary>
        public SelectItemInfo? GetConsumeItem(long instance_id, int item_id, int rarity) =>
            ConsumeItemInfoList?.Find(chosen =>
                instance_id >= 1
                    ? chosen.InstanceId == instance_id
                    : chosen.SimpleItem is { } item && item.itemId == item_id && item.rarity == rarity
            );

        /// <summary>
        /// The list's order decides: the first item with a skill wins. Skills of 0, 12 and 30 give
        /// 12; 0 means that none has one.
        /// </summary>
        public int GetConsumeTraditionBodySkill() =>
            Consumed.Select(static chosen => chosen.GetTraditionBodySkillId()).FirstOrDefault(static skill => skill != 0);

        // How likely a tradition is, in percent

        public float CalcTraditionRate(int item_id, int quantity)
        {
            // Slot 0 gives 10 per piece, slots 1 and 2 give 5, and no slot (-1) gives 0. Three
            // books in slot 1 come to 5 * 3 = 15 percent; one body in slot 0 comes to 10 * 1 * 10
            // = 100.
            float rate =
                SelectSlotIndex switch
                {
                    0 => MAIN_SLOT_RATE,
                    1 or 2 => ASSIST_SLOT_RATE,
                    _ => 0,
                } * quantity;
            return ItemID.GetSubCategory(item_id) is SUB_CATEGORY_UNOPENED_BODY or SUB_CATEGORY_PARTS_BODY ? rate * BODY_FACTOR : rate;
        }

        public float CalcTraditionRate(SimpleItem? item) => item is null ? 0 : CalcTraditionRate(item.itemId, item.quantity);

        /// <summary>
        /// A plain sum: the event buff isn't in it, and it can pass 100, as with two bodies in slot
        /// 0, which give 200.
        /// </summary>
        public float GetTraditionRate() => Consumed.Sum(chosen => CalcTraditionRate(chosen.SimpleItem));

        /// <summary>One of it is enough.</summary>
        public bool CheckTraditionRate100(ItemInfo? item) => item is not null && CalcTraditionRate(item.ItemId, 1) * BuffOr100 >= CERTAIN;

        // Events that make it likelier

        public List<Buff.BuffInfo>? GetActiveBuffList(Buff.BuffCategory category) =>
            category != Buff.BuffCategory.Tradition
                ? null
                :
                [
                    .. (TraditionBuffEventList ?? [])
                        .Where(static buff => buff is not null && buff.closedTimestamp > TimeUtility.GetNowUnixTime())
                        .Select(static buff => new Buff.BuffInfo
                        {
                            BuffCategory = Buff.BuffCategory.Tradition,
                            BuffType = TraditionBuffType,
                            Value = buff.value,
                            ContentsDir = TraditionalContentsID.ToString(),
                            ClosedTimestamp = buff.closedTimestamp,
                        }),
                ];

        /// <summary>False when one has ended since they were asked for.</summary>
        public bool CheckBuffClosedTimestamp(Buff.BuffCategory category) =>
            category != Buff.BuffCategory.Tradition
            || TraditionBuffEventList?.Exists(static buff => buff is not null && buff.closedTimestamp <= TimeUtility.GetNowUnixTime())
                != true;

        /// <summary>A factor in percent; -1 for none.</summary>
        public int GetActiveBuffRateInt(Buff.BuffCategory category) => GetActiveBuffList(category)?.FirstOrDefault()?.Value ?? -1;

        /// <summary>
        /// An event value of 150 gives 1.5. Without an event the -1 is divided as well and gives
        /// -0.01, so test for a negative number, not for -1.
        /// </summary>
        public float GetActiveBuffRate(Buff.BuffCategory category) => GetActiveBuffRateInt(category) / 100f;

        /// <summary>
        /// Lets a rate be multiplied whether or not an event runs; only the first active event
        /// counts. Both numbers are percentages, so certainty is 100 * 100 = 10000. One body in
        /// slot 1 reaches it with a factor of 200 (50 * 200), but not without an event (50 * 100 =
        /// 5000).
        /// </summary>
        internal int BuffOr100 => GetActiveBuffRateInt(Buff.BuffCategory.Tradition) is >= 0 and var buff ? buff : UNCHANGED;

        // How far an awakened skill comes

        public int GetSumAwakeningExp(int need_exp) =>
            Consumed
                .Where(static chosen => chosen.SimpleItem is not null)
                .Sum(chosen =>
                    GetAwakeningConsumeExp(
                        GetAwakeningConsumeExpType(SelectId, chosen.InstanceId, chosen.SimpleItem!.itemId, out int count),
                        count,
                        need_exp
                    ) * chosen.SimpleItem.quantity
                );

        public bool CalcAwakeningLevel(out int level_old, out int level_new, out int exp_value, out int exp_max) =>
            CalcAwakeningLevel(
                UserDataHolder.ItemListParts.GetItemDataByInstanceID(BaseInstanceId),
                out level_old,
                out level_new,
                out exp_value,
                out exp_max
            );

        /// <summary>
        /// Makes sure that the part is the chosen base and that the skill has a rank, then leaves
        /// the sums to the last overload. On false all four numbers are 0.
        /// </summary>
        public bool CalcAwakeningLevel(Item? base_parts, out int level_old, out int level_new, out int exp_value, out int exp_max)
        {
            level_old = 0;
            level_new = 0;
            exp_value = 0;
            exp_max = 0;
            if (base_parts is null || BaseItemInfo is null || base_parts.instanceItemId != BaseInstanceId || SelectId <= 0)
                return false;
            if (MasterDataHolder.MasterDataAwakeningSkill?.GetData(SelectId) is not { skillRank: > 0 and var rank })
                return false;
            // Only the same skill in the same slot goes on from its level. With skill 7 at level 3
            // there, choosing 7 starts from 3 and choosing 9 starts from 0.
            int level = GetAwakeningId(base_parts, SelectSlotIndex) == SelectId ? GetAwakeningLevel(base_parts, SelectSlotIndex) : 0;
            return CalcAwakeningLevel(level, rank, out level_old, out level_new, out exp_value, out exp_max);
        }

        /// <summary>
        /// True says only that the numbers were worked out, not that the materials suffice: for
        /// that, compare exp_value with exp_max. level_new is the next level whatever the sum.
        /// </summary>
        public bool CalcAwakeningLevel(
            int current_level,
            int rank,
            out int level_old,
            out int level_new,
            out int exp_value,
            out int exp_max
        )
        {
            // Comes first, because the need for this step goes into the worth of the materials in
            // GetSumAwakeningExp.
            exp_max = GetAwakeningNeedExp(GetAwakeningLevelStep(current_level), rank);
            exp_value = GetSumAwakeningExp(exp_max);
            level_old = current_level;
            level_new = NextLevel(current_level);
            return true;
        }

        /// <summary>
        /// One level at a time. From MAX_LEVEL it goes no further, so level_old and level_new are
        /// then equal.
        /// </summary>
        internal static int NextLevel(int level) => Math.Min(level + 1, Definitions.Awakening.MAX_LEVEL);

        /// <summary>What another device has used up is no longer chosen, and what it has changed is as it is now.</summary>
        internal void ForgetLost()
        {
            BaseItemInfo = AsItIs(BaseItemInfo);
            // AsItIs gives null for what is gone, and OfType drops the nulls. The order is kept,
            // and a null list stays null.
            ConsumeItemInfoList = ConsumeItemInfoList?.Select(AsItIs).OfType<SelectItemInfo>().ToList();

            // A part is read again from the player's list, with a count of 1. A loose item keeps
            // at most what is still owned: 5 chosen with 3 left gives 3, and with none left gives
            // null.
            static SelectItemInfo? AsItIs(SelectItemInfo? chosen) =>
                chosen is { InstanceId: >= 1 }
                    ? UserDataHolder.ItemListParts.GetItemDataByInstanceID(chosen.InstanceId) is { } part
                        ? new SelectItemInfo(part.instanceItemId, part.itemId, part.rarity, 1)
                        : null
                    : chosen?.SimpleItem is { } item
                    && Math.Min(item.quantity, GetConsumeItemCount(item.itemId, item.rarity)) is > 0 and var left
                        ? new SelectItemInfo(0, item.itemId, item.rarity, left)
                        : null;
        }

        /// <summary>Nothing is given up any more.</summary>
        internal void ClearConsumed() => (ConsumeItemInfoList, AwakeningConsumeItemList) = (null, null);
    }

    /// <summary>
    /// 0 for an unknown skill or a table that isn't there; CalcAwakeningLevel turns such a skill
    /// down.
    /// </summary>
    internal static int RankOf(int skill_id) => MasterDataHolder.MasterDataAwakeningSkill?.GetData(skill_id)?.skillRank ?? 0;
}
