/*
 * Fills in the rewards on the race info screen from the list that belongs to the station's
 * prefecture. updateView calls UpdateRewards on each redraw: the rewards for joining are shown to
 * everybody, those for winning and for the first time only to guests. race.isPlay then decides
 * whether the first-time rewards are still offered or marked as done. The keys open full lists of
 * the same reward types, read anew from the same source.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What a race brings: the first one here more than the others.
public sealed partial class UgcRaceInfoScene
{
    [SceneData]
    private IconParts[] m_reward_icons = [];

    [SceneData]
    private GameObject m_obj_win_rewards = null!;

    [SceneData]
    private IconParts[] m_win_icons = [];

    [SceneData]
    private GameObject m_obj_first_reward_join = null!;

    [SceneData]
    private IconParts m_first_reward_icon_join = null!;

    [SceneData]
    private GameObject m_obj_first_reward_goal = null!;

    [SceneData]
    private Label m_text_first_reward_goal = null!;

    [SceneData]
    private GameObject m_obj_first_reward_button = null!;

    [SceneData]
    private GameObject m_obj_first_reward_bonus = null!;

    [SceneData]
    private Label m_text_first_reward_bonus = null!;

    [SceneData]
    private GameObject m_obj_first_reward_done = null!;

    /// <summary>
    /// Looked up at each use for the current symbol, so nothing here goes stale when the station
    /// changes. A missing list becomes an empty one, which spares the callers a null test.
    /// </summary>
    private static List<RaceRewardItem> Rewards => UgcUtility.GetPrefectureRewardItemList(UgcUtility.GetCurrentSymbolId()) ?? [];

    private static List<RaceRewardItem> RewardsFor(int reward_type) => Rewards.FindAll(reward => reward.raceRewardType == reward_type);

    private void UpdateRewards(UgcRaceInfo race)
    {
        // Null for the station's owner, and for a guest when the prefecture has no such reward.
        // All the first-time parts below depend on it.
        RaceRewardItem? first = IsGuest ? RewardsFor(RaceRewardType.UGC_FIRST_JOIN).FirstOrDefault() : null;
        Show(m_reward_icons, RewardsFor(RaceRewardType.JOIN));
        List<RaceRewardItem> winning = IsGuest ? RewardsFor(RaceRewardType.WIN) : [];
        m_obj_win_rewards.SetActive(winning.Count > 0);
        Show(m_win_icons, winning);
        m_obj_first_reward_join.SetActive(first is not null);
        // After the first race the icon stays in view but is set inactive.
        if (first is not null)
            Show(m_first_reward_icon_join, first, is_active: !race.isPlay);

        // Empty whenever first is null. The search below therefore never calls its condition
        // without a first reward, which is why first! holds there.
        List<RaceRewardItem> finishing = first is null || race.isPlay ? [] : RewardsFor(RaceRewardType.UGC_FIRST_COMPLETE);
        // Above 0 only if finishing gives the same item in the same rarity as joining. If joining
        // gives item 7 of rarity 2 and finishing gives 30 of the same, this is 30; with rarity 3
        // it is 0.
        int quantity = finishing.Find(reward => reward.itemId == first!.itemId && reward.rarity == first.rarity)?.quantity ?? 0;
        m_obj_first_reward_goal.SetActive(finishing.Count > 0);
        // The number alone is clear only when the single finishing reward is the item already
        // shown by the icon. One match of 30 names the 30; two rewards, or a different item, get
        // the general text.
        m_text_first_reward_goal.Text =
            finishing.Count == 1 && quantity > 0
                ? TextTable.GetText("TEXT_ID_UGC_RACE_INFO_REWARD_FIRST_GOAL", quantity)
                : TextTable.GetText("TEXT_ID_UGC_RACE_INFO_REWARD_FIRST_GOAL_NOT_SAME");
        // Offers the full list where the text above cannot name the reward: one match of 30 needs
        // no key, two rewards or a different item do.
        m_obj_first_reward_button.SetActive(finishing.Count > 1 || quantity < 1);
        bool has_bonus = first is not null && !race.isPlay && m_bonus_count >= 1;
        m_obj_first_reward_bonus.SetActive(has_bonus);
        if (has_bonus)
            m_text_first_reward_bonus.Text = TextTable.GetText("TEXT_ID_UGC_RACE_INFO_REWARD_FIRST_BONUS", m_bonus_count);
        // isPlay splits the first-time part: the bonus needs it false, this mark needs it true, so
        // the two are never shown together.
        m_obj_first_reward_done.SetActive(first is not null && race.isPlay);
    }

    private static void Show(IconParts[] icons, List<RaceRewardItem> rewards)
    {
        // The number of icons is fixed by the scene. With 3 icons and 5 rewards the first 3 are
        // shown; with 1 reward the other two icons are hidden, which also clears what an earlier
        // redraw left.
        for (int i = 0; i < icons.Length; i++)
        {
            icons[i].GameObject.SetActive(i < rewards.Count);
            if (i < rewards.Count)
                Show(icons[i], rewards[i], is_active: true);
        }
    }

    private static void Show(IconParts icon, RaceRewardItem reward, bool is_active) =>
        MenuUtility.SetupIcon(
            icon,
            MenuUtility.ItemIconType.Text,
            instance_id: 0,
            reward.itemId,
            reward.rarity,
            pit: -1,
            MenuUtility.CountText(reward.quantity),
            is_checked: false,
            is_active
        );

    public void OnClickedButtonRewardFirstJoin() => ShowList(RaceRewardType.UGC_FIRST_JOIN, title: "");

    public void OnClickedButtonRewardFirstGoal() => ShowList(RaceRewardType.UGC_FIRST_COMPLETE, "TEXT_ID_TITLE_REWARD_FIRST_GOAL");

    private static void ShowList(int reward_type, string title)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The list dialog takes SimpleItem, so the three fields it needs are copied over from each
        // reward.
        SelectDialog? dialog = MenuUtility.InstantiateRewardList(
            RewardsFor(reward_type)
                .ConvertAll(static reward => new SimpleItem
                {
                    itemId = reward.itemId,
                    rarity = reward.rarity,
                    quantity = reward.quantity,
                }),
            on_ok_button: null,
            title: title
        );
        dialog?.ShowLight(false); // still to be won
    }
}
