using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// A garage fills up with parts that the player has several times over.
public sealed partial class MenuInventoryList
{
    private const int MANY_PARTS = 400,
        KEPT_TWINS = 2,
        RARE = 4,
        MORE_TWINS = 20;

    /// <summary>How many the player has said no to. He is asked again once there are clearly more, not at each visit.</summary>
    private static int s_declined_twins;

    internal static void ForgetTwins() => s_declined_twins = 0;

    /// <summary>With a garage that is nearly full, who recycles is spared the ticking.</summary>
    private void OfferTwins()
    {
        if (m_select_tab_type != TabType.Recycling || m_select_item_type != ListType.InventoryQiv || GetPartsCount() < MANY_PARTS)
            return;
        m_manager?.RequestPresetPresetList(
            (_, builds) =>
            {
                if (builds is not null && !IsDestroyed && m_select_tab_type == TabType.Recycling && m_select_info_list.Count == 0)
                    OfferTwins([
                        .. builds
                            .SelectMany(static kind => kind.presetList)
                            .SelectMany(static build => build.presetDataList)
                            .Select(static part => part.instanceItemId),
                    ]);
            }
        );
    }

    /// <param name="saved">Parts that a saved build waits for.</param>
    private void OfferTwins(HashSet<long> saved)
    {
        List<Item> twins = SpareTwins(saved);
        if (twins.Count == 0 || s_declined_twins > 0 && twins.Count < s_declined_twins + MORE_TWINS)
            return;
        s_declined_twins = twins.Count;
        InstantiateMessageBoxYesNo(TextTable.GetText("TEXT_ID_UI_RECYCLE_TWINS", GetPartsCount(), twins.Count), yes =>
        {
            if (!yes || IsDestroyed)
                return;
            m_select_info_list.AddRange(
                twins.Select(static part => new SelectInfo
                {
                    Id = part.instanceItemId,
                    Rarity = part.rarity,
                    Count = 1,
                })
            );
            requestSellInstanceItem(is_done =>
            {
                if (is_done)
                    s_declined_twins = 0;
                else if (!IsDestroyed)
                    ClearSelection();
            });
        });
    }

    /// <summary>Plain parts that nothing was done to, beyond as many as one machine can use.</summary>
    private List<Item> SpareTwins(HashSet<long> saved) =>
        [
            .. UserDataHolder
                .ItemListParts.GroupBy(static part => part.itemId)
                .SelectMany(twins =>
                    twins
                        .OrderByDescending(part => IsKept(part, saved))
                        .ThenByDescending(static part => part.rarity)
                        .Skip(Math.Max(KEPT_TWINS, PlacesOf(twins.Key)))
                )
                .Where(part => !IsKept(part, saved)),
        ];

    private bool IsKept(Item part, HashSet<long> saved) =>
        part.status != PARTS_STATUS_NONE
        || saved.Contains(part.instanceItemId)
        || m_manager?.QivInfoManager?.GetQivInfo(part.instanceItemId) >= 0 // since its status was read
        || part.rarity >= RARE
        || part.evolutionLevel > 0
        || part.customizeList is { Count: > 0 }
        || part.awakeningSkillList is { Count: > 0 }
        || part.dressUpList is { Count: > 0 }
        || part.styleLevelOverLimitCount > 0
        || part.instanceItemId == PartsInstanceIdRentalBody;

    private static int PlacesOf(int item_id) =>
        GetItemPartsParamMaster(item_id) is not { } part
            ? 0
            : MasterDataHolder
                .MachinePositionPropriety?.Rows.Where(row => row.proprietyGroupId == part.proprietyGroupId)
                .DistinctBy(static row => row.positionId)
                .Count()
                ?? 0;
}
