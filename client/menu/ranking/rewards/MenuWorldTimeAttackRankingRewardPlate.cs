/*
 * Fills one row of a ranking's reward list, either for a place or range of places or for the host.
 * Instantiate makes the widget and passes the Arg to updateView, which lets PlacesOf choose the
 * emblem and wording, then fills as many icons as the template has. The item list is kept in
 * m_items, so that the detail button can show all of it, including what found no icon.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One place, a range of places or the host, with the first of their rewards.</summary>
public sealed class MenuWorldTimeAttackRankingRewardPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/World/MenuWorldTimeAttackRankingRewardPlate";

    /// <summary>The end of a range that has none.</summary>
    public const int RangeFinishRank = 999999;

    /// <summary>
    /// Indexes into m_image_rank. Those from 1 to LAST_MEDAL equal the place they stand for, so
    /// PlacesOf can return the place itself as the emblem.
    /// </summary>
    private const int NO_EMBLEM = -1,
        PLAIN_EMBLEM = 0,
        LAST_MEDAL = 3,
        HOST_EMBLEM = 4;

    /// <summary>
    /// Each constructor fills one kind of reward and leaves the other null; updateView takes a null
    /// RewardInfo to mean the host.
    /// </summary>
    public sealed class Arg
    {
        public Arg(RangeRewardItem reward_info, int higher_rank, RectTransform? parent) =>
            (RewardInfo, HigherRank, Parent) = (reward_info, higher_rank, parent);

        public Arg(List<SimpleItem> hold_reward_info_list, RectTransform? parent) =>
            (HoldRewardInfoList, Parent) = (hold_reward_info_list, parent);

        public RangeRewardItem? RewardInfo { get; }
        public int HigherRank { get; }
        public List<SimpleItem>? HoldRewardInfoList { get; }
        public RectTransform? Parent { get; }
    }

    [SceneData]
    private UIImageContainer m_image_rank = null!;

    /// <summary>The number on the plain emblem, and the words where there is no emblem.</summary>
    [SceneData]
    private Label m_text_rank = null!,
        m_text_range = null!;

    [SceneData]
    private IconParts[] m_icon_list = [];

    [SceneData]
    private GameObject m_obj_emblem = null!,
        m_obj_more = null!;

    private List<SimpleItem> m_items = [];

    public static MenuWorldTimeAttackRankingRewardPlate? Instantiate(Arg arg)
    {
        MenuWorldTimeAttackRankingRewardPlate? made = Widget.Make<MenuWorldTimeAttackRankingRewardPlate>(TEMPLATE_PATH, arg.Parent);
        made?.updateView(arg);
        return made;
    }

    private void updateView(Arg arg)
    {
        (int emblem, string places) = arg.RewardInfo is { } range
            ? PlacesOf(range, arg.HigherRank)
            : (HOST_EMBLEM, TextTable.GetText("TEXT_ID_UI_FOR_THE_HOST"));
        m_obj_emblem.SetActive(emblem != NO_EMBLEM);
        m_image_rank.Index = emblem;
        // The words go to one label and the other is emptied. With a medal, places is "" and both
        // are empty.
        m_text_rank.ShowText(emblem == PLAIN_EMBLEM ? places : "");
        m_text_range.ShowText(emblem == PLAIN_EMBLEM ? "" : places);

        // A range without an item list ends up empty here, as its HoldRewardInfoList is null too.
        m_items = arg.RewardInfo?.simpleItemList ?? arg.HoldRewardInfoList ?? [];
        // Runs over the icons, not the items, so that spare ones are hidden. With 3 icons, 2 items
        // hide the third, while 5 items fill all three and switch on m_obj_more below.
        for (int i = 0; i < m_icon_list.Length; i++)
        {
            m_icon_list[i].GameObject.SetActive(i < m_items.Count);
            if (i < m_items.Count)
                MenuUtility.SetupIcon(
                    m_icon_list[i],
                    MenuUtility.ItemIconType.Text,
                    instance_id: 0,
                    m_items[i].itemId,
                    m_items[i].rarity,
                    pit: -1,
                    MenuUtility.CountText(m_items[i].quantity)
                );
        }
        m_obj_more.SetActive(m_items.Count > m_icon_list.Length);
    }

    /// <summary>The medals carry their number themselves.</summary>
    public static (int emblem, string places) PlacesOf(RangeRewardItem range, int higher_rank)
    {
        // A negative start counts as 0.
        int first = Math.Max(0, range.minValue);
        // Tested first, or an open range would be printed with 999999 as its end.
        if (range.maxValue == RangeFinishRank)
            return (NO_EMBLEM, first + TextTable.GetText("TEXT_ID_LOWER_RANK"));
        // 4 to 10 gives "4 - 10". An end equal to the start, or below 1, falls through and is
        // treated as a single place.
        if (range.maxValue >= 1 && range.maxValue != range.minValue)
            return (NO_EMBLEM, $"{first} - {range.maxValue}");
        // Place 2 returns emblem 2 and no words.
        if (first is >= 1 and <= LAST_MEDAL)
            return (first, "");
        // With higher_rank 10, place 7 stands on the plain emblem and place 12 is only written;
        // place 0 never gets an emblem.
        return (first >= 1 && first <= higher_rank ? PLAIN_EMBLEM : NO_EMBLEM, first.ToString());
    }

    public void OnClickedButtonDetail()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUtility.InstantiateConfirmItemList(
            message: "",
            item_list: m_items.ConvertAll<SimpleItem?>(static item => item),
            "TEXT_ID_OK",
            on_main: null,
            text_close: "",
            on_close: null
        );
    }
}
