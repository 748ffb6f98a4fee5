/*
 * Fills the upper part of the record dialog: the player's counts, the home prefecture and the
 * prefecture selected on the map. Show runs once, right after the widget is made, and keeps the
 * selected prefecture and the registering action for the buttons. ShowPrefecture adds the level
 * gauge and the rewards of the next level. Rewards come from a master table in which code 0 holds
 * those common to all prefectures, so each reward view joins a prefecture's own rows with the
 * common ones. The attention button lists the featured ones level by level.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The player's counts, and the prefecture that the map shows.</summary>
public sealed class UgcRecordPlayedLayout : Component
{
    private const string TEMPLATE_PATH = "Menu/Ugc/UgcRecordPlayedLayout";

    [SceneData]
    private Label m_posts_race_count_text = null!;

    [SceneData]
    private Label m_guest_race_count_text = null!;

    [SceneData]
    private Label m_guest_like_count_text = null!;

    [SceneData]
    private Label m_station_max_level_text = null!;

    [SceneData]
    private Label m_race_run_count_text = null!;

    [SceneData]
    private Label m_race_1st_count_text = null!;

    [SceneData]
    private Label m_my_prefecture_text = null!;

    [SceneData]
    private Label m_my_prefecture_area_text = null!;

    [SceneData]
    private ButtonEx m_my_prefecture_button = null!;

    [SceneData]
    private GameObject m_prefecture_obj = null!;

    [SceneData]
    private Label m_prefecture_name_text = null!;

    [SceneData]
    private Label m_prefecture_level_text = null!;

    [SceneData]
    private Image m_prefecture_plate_image = null!;

    [SceneData]
    private Image m_prefecture_gauge_obj = null!;

    [SceneData]
    private GameObject m_prefecture_gauge_text_obj = null!;

    [SceneData]
    private GameObject m_prefecture_reward_obj = null!;

    [SceneData]
    private Label m_prefecture_reward_text = null!;

    [SceneData]
    private IconParts[] m_prefecture_reward_icon_obj = [];
    /// <summary>
    /// Null while no prefecture is selected; the attention button then does nothing.
    /// </summary>
    private PrefectureLevelInfo? m_active_prefecture_data;
    private Action? m_on_open_my_prefecture_select;

    /// <summary>
    /// The action may be null, which hides the button for choosing a home prefecture. The result is
    /// null if the widget cannot be made.
    /// </summary>
    public static UgcRecordPlayedLayout? Instantiate(UgcRecordPlayedDialog.Arg arg, Action? on_open_my_prefecture_select)
    {
        UgcRecordPlayedLayout? made = Widget.Make<UgcRecordPlayedLayout>(TEMPLATE_PATH);
        made?.Show(arg, on_open_my_prefecture_select);
        return made;
    }

    private void Show(UgcRecordPlayedDialog.Arg arg, Action? on_open_my_prefecture_select)
    {
        m_posts_race_count_text.Text = arg.CreateUgcCount.ToCommaString();
        m_guest_race_count_text.Text = arg.GuestPlayCount.ToCommaString();
        m_guest_like_count_text.Text = arg.GuestNiceCount.ToCommaString();
        m_race_run_count_text.Text = arg.PlayCount.ToCommaString();
        m_race_1st_count_text.Text = arg.CompleteCount.ToCommaString();
        // Level 0 means there is no level to show yet, so dashes stand in its place.
        m_station_max_level_text.Text = arg.StationMaxLevel == 0 ? "--" : LevelText(arg.StationMaxLevel);
        // Ids below 1 mean that no home area is set, and the table is not asked.
        UgcAreaMaster? area = arg.LastUgcAreaId < 1 ? null : MasterDataHolder.MasterDataUgcArea?.GetData(arg.LastUgcAreaId);
        // An unset area gets its own text. An id that is set but missing from the table is shown
        // as the name for code 0.
        m_my_prefecture_text.Text =
            arg.LastUgcAreaId < 1
                ? TextTable.GetText("TEXT_ID_UGC_RECORD_PLAYED_MY_PREFECTURE_NONE")
                : UgcUtility.PrefectureName(area?.prefectureCode ?? 0);
        // Without an area, region 0 is looked up; a region that is not found gives an empty text.
        m_my_prefecture_area_text.ShowText(MasterDataHolder.MasterDataUgcRegion?.GetData(area?.ugcRegionId ?? 0)?.regionName ?? "");
        m_on_open_my_prefecture_select = on_open_my_prefecture_select;
        // Two separate conditions: the button is there only if an action was given, and it reacts
        // only once the tutorial is cleared.
        m_my_prefecture_button.GameObject.SetActive(on_open_my_prefecture_select is not null);
        m_my_prefecture_button.IsInteractable = MenuTutorialManager.CheckClear(Tutorial.UGC_HOW_TO_PLAY_UGC);

        // Code 0, or a code missing from the list, finds nothing, and the whole prefecture block
        // is hidden.
        m_active_prefecture_data = arg.PrefectureLevelList.Find(one => one.prefectureCode == arg.ActivePrefectureCode);
        m_prefecture_obj.SetActive(m_active_prefecture_data is not null);
        if (m_active_prefecture_data is { } active)
            ShowPrefecture(active, arg.IsMax(active));
    }

    private static string LevelText(int level) => TextTable.GetText("TEXT_ID_UGC_RECORD_PLAYED_PREFECTURE_LV", level);

    private void ShowPrefecture(PrefectureLevelInfo active, bool is_max)
    {
        // Set before the reward line further down, which reads the name back from this label.
        m_prefecture_name_text.Text = UgcUtility.PrefectureName(active.prefectureCode);
        m_prefecture_level_text.Text = LevelText(active.level);
        UgcUtility.LoadSpritePrefecturePlate(m_prefecture_plate_image, active.level);
        // is_max is tested first because expMax can be 0 then. Otherwise integer division cuts to
        // whole percents: 30 of 80 gives 3000 / 80 = 37, so 0.37.
        m_prefecture_gauge_obj.FillAmount = is_max ? 1 : active.exp * 100 / active.expMax / 100f;
        m_prefecture_gauge_text_obj.SetActive(is_max);
        m_prefecture_reward_text.Text = TextTable.GetText(
            "TEXT_ID_UGC_RECORD_PLAYED_PREFECTURES_NEXT_LV_REWARD",
            m_prefecture_name_text.Text
        );
        // Rewards of exactly the next level, the prefecture's own before the common ones, then
        // featured ones first. The sort is stable: own A (plain), common B (featured) and common C
        // (plain) become B, A, C. A full prefecture has no next level and so no rewards.
        List<UgcPrefectureLevelRewardMaster> next = is_max
            ? []
            :
            [
                .. RewardsOf(active.prefectureCode)
                    .Concat(RewardsOf(0))
                    .Where(row => row.level == active.level + 1)
                    .OrderByDescending(static row => row.isFeature),
            ];
        m_prefecture_reward_obj.SetActive(next.Count > 0);
        // Rewards beyond the number of icons are not shown, so the order above decides which ones
        // are seen. Icons left over are hidden.
        for (int i = 0; i < m_prefecture_reward_icon_obj.Length; i++)
        {
            m_prefecture_reward_icon_obj[i].GameObject.SetActive(i < next.Count);
            if (i < next.Count)
                MenuUtility.SetupIcon(
                    m_prefecture_reward_icon_obj[i],
                    MenuUtility.ItemIconType.Text,
                    instance_id: 0,
                    next[i].itemId,
                    next[i].rarity,
                    pit: -1,
                    MenuUtility.CountText(next[i].quantity)
                );
        }
    }

    /// <summary>0 = what every prefecture gives.</summary>
    private static List<UgcPrefectureLevelRewardMaster> RewardsOf(int prefecture_code)
    {
        // A missing table gives an empty list, so callers can join and filter without checking for
        // null.
        List<UgcPrefectureLevelRewardMaster> rows = [];
        if (MasterDataHolder.MasterDataUgcPrefectureLevelReward is { } table)
            foreach (UgcPrefectureLevelRewardMaster row in table.EnumerateData(prefecture_code))
                rows.Add(row);
        return rows;
    }

    public void OnClickMyPrefectureSelectButton() => m_on_open_my_prefecture_select?.Invoke();

    /// <summary>The featured rewards of all levels to come.</summary>
    public void onClickAttentionRewardButton()
    {
        if (m_active_prefecture_data is not { } active)
            return;
        // A lookup gives an empty sequence for a level it does not have, so the plates below can
        // ask for any level without a check.
        ILookup<int, UgcPrefectureLevelRewardMaster> own = RewardsOf(active.prefectureCode)
            .Where(static row => row.isFeature)
            .ToLookup(static row => row.level);
        // One plate for each level above the current one that has common featured rewards, with
        // the prefecture's own featured rewards of that level in front. At level 4, common rows
        // for levels 5, 5 and 10 make two plates, the first with both rows of level 5.
        List<GameObject?> plates =
        [
            .. RewardsOf(0)
                .Where(row => row.isFeature && row.level > active.level)
                .GroupBy(static row => row.level)
                .Select(level =>
                    TypePlate
                        .Instantiate(
                            new TypePlate.Arg
                            {
                                InfoList =
                                [
                                    .. own[level.Key]
                                        .Concat(level)
                                        .Select(static row => new TypePlate.IconInfo
                                        {
                                            item_id = row.itemId,
                                            rarity = row.rarity,
                                            text = MenuUtility.CountText(row.quantity),
                                        }),
                                ],
                                TitleText = LevelText(level.Key),
                            }
                        )
                        ?.GameObject
                ),
        ];
        MenuUtility.InstantiateSelectPlateList("TEXT_ID_UGC_RECORD_PLAYED_ATTENTION_REWARD", plates, "TEXT_ID_OK");
    }
}
