/*
 * Draws the reward of one place as an icon with its rank text, or marks the slot as empty. Show
 * picks between the two states, while Draw does the plain icon work and is shared with
 * UserCupRewardPlate, which passes a quantity of its own.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What a place wins, or an empty slot.</summary>
public sealed class UserCupRewardIcon : Component
{
    /// <summary>Dialogs show those of the first places.</summary>
    public const int RANKS_SHOWN = 3;

    [SceneData]
    private IconParts m_reward_icon = null!;

    [SceneData]
    private GameObject m_reward_nothing = null!;

    [SceneData]
    private Label m_rank_text = null!;

    public void Show(SimpleItem? item, int rank)
    {
        m_rank_text.Text = MenuUserCupManager.GetRankText(rank);
        // The two objects get opposite states, so a reused slot can't show both. The rank is
        // written for an empty slot too.
        m_reward_nothing.SetActive(item is null);
        m_reward_icon.GameObject.SetActive(item is not null);
        if (item is not null)
            Draw(m_reward_icon, item, item.quantity);
    }

    internal static void Draw(IconParts icon, SimpleItem item, int quantity) =>
        MenuUtility.SetupIcon(
            icon,
            MenuUtility.ItemIconType.Text,
            instance_id: 0,
            item.itemId,
            item.rarity,
            pit: -1,
            MenuUtility.CountText(quantity)
        );
}
