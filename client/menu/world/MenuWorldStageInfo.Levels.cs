using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// The level to race: its rewards and its cost.
public sealed partial class MenuWorldStageInfo
{
    [SceneData]
    private GameObject m_obj_level = null!;

    [SceneData]
    private GameObject m_obj_level_caption = null!;

    [SceneData]
    private Label m_text_level = null!;

    [SceneData]
    private Image m_image_level = null!;

    [SceneData]
    private GameObject m_obj_machine_total = null!;

    [SceneData]
    private Label m_text_machine_total = null!;

    [SceneData]
    private ButtonEx m_key_next_level = null!;

    [SceneData]
    private ButtonEx m_key_top_level = null!;

    /// <summary>Why a level can't be entered yet.</summary>
    [SceneData]
    private GameObject m_obj_level_lock = null!;

    [SceneData]
    private Label m_text_level_lock = null!;

    [SceneData]
    private GameObject m_obj_first_reward = null!;

    [SceneData]
    private IconParts m_icon_first_reward = null!;

    [SceneData]
    private GameObject m_obj_first_reward_get = null!;

    [SceneData]
    private TextTableText m_text_random_reward = null!;

    [SceneData]
    private IconParts[] m_icon_random_reward = [];

    [SceneData]
    private RectTransform m_obj_gats_layout = null!;

    [SceneData]
    private RectTransform m_obj_buff = null!;

    [SceneData]
    private Label m_text_skip_ticket = null!;

    [SceneData]
    private Image m_image_skip_ticket = null!;

    [SceneData]
    private GameObject m_obj_button_skip = null!;

    [SceneData]
    private Animator m_animator_skip = null!;

    [SceneData]
    private ButtonEx m_obj_button_entry = null!;

    [SceneData]
    private ButtonEx m_obj_button_retry = null!;

    [SceneData]
    private GameObject m_obj_play_count = null!;

    [SceneData]
    private Label m_text_play_count = null!;

    [SceneData]
    private Label m_text_play_count_max = null!;

    [SceneData]
    private GameObject m_obj_auto_play = null!;

    /// <summary>Off, on.</summary>
    [SceneData]
    private GameObject[] m_obj_auto_play_image = [];

    [SceneData]
    private GameObject m_obj_stamina_rule = null!;

    [SceneData]
    private TextTableText m_text_stamina_rule = null!;

    private void UpdateViewEntry(RaceWorldMap? map)
    {
        int most = MenuWorldManager.GetPlayCountMax(map),
            left = MenuWorldManager.GetPlayCount(map);
        m_obj_play_count.SetActive(most > 0);
        m_text_play_count.Text = MenuWorldManager.ConvertPlayCountString(left);
        m_text_play_count_max.Text = most.ToCommaString();

        bool is_stamina = MenuUtility.IsStamina(MenuWorldManager.GetConsumeItemId(map)),
            is_forced = map?.costForceUse > 0,
            is_series = m_manager.SelectContinuousStageData is not null;
        if (is_stamina)
        {
            int tickets = MenuUtility.GetConsumeItemCount(MenuWorldManager.ItemIdSkipThicket);
            m_text_skip_ticket.Text = tickets < 1 ? $"<color=#dc2916>{tickets.ToCommaString()}</color>" : tickets.ToCommaString();
            MenuUtility.LoadConsumeIconSprite(m_image_skip_ticket, MenuWorldManager.ItemIdSkipThicket);
        }
        m_obj_button_skip.SetActive(m_manager.SelectStageData is not null && !is_forced && is_stamina && most <= 0);
        m_obj_stamina_rule.SetActive(is_series || is_forced);
        m_text_stamina_rule.text =
            is_series
                ? TextTable.GetText(
                    "TEXT_ID_CONTINUOUS_LIMITED_STAMINA_RULE",
                    string.Join(", ", m_manager.SeriesPrizeTimes.Select(static time => TimeText(time)))
                )
            : is_forced ? "TEXT_ID_GACHINKO_LIMITED_STAMINA_RULE"
            : "";
        m_obj_button_retry.GameObject.SetActive(m_flag_enable_retry && left > 0);
    }

    private void UpdateViewAutoPlay()
    {
        m_obj_auto_play.SetActive(
            m_manager.SelectMapData is { costForceUse: < 1 } && MenuWorldManager.CheckStageClear(m_manager.SelectStageData)
        );
        for (int i = 0; i < m_obj_auto_play_image.Length; i++)
            m_obj_auto_play_image[i].SetActive(i == (FlagAutoMode ? 1 : 0));
    }

    private void UpdateViewLevel()
    {
        RaceWorldMap? map = m_manager.SelectMapData;
        int level = m_manager.SelectStageLevel;
        bool has_levels = map is not null && map.worldType != WORLD_TYPE_CONTINUOUS_LIMITED,
            is_restricted = map?.worldType == WORLD_TYPE_RESTRICTED;
        m_obj_level.SetActive(has_levels);
        if (has_levels)
        {
            m_obj_level_caption.SetActive(!is_restricted);
            m_text_level.Text = is_restricted ? "" : level.ToString();
            MenuUtility.LoadSprite(
                m_image_level,
                MenuWorldSelectMap.BUNDLE_WORLD,
                "Texture/",
                is_restricted ? "StageInfo_Level" + level : ""
            );
            int open = m_manager.SelectStageData?.level ?? 0;
            m_obj_button_entry.IsInteractable = m_obj_button_retry.IsInteractable = open >= level;
            m_key_next_level.IsInteractable = NextLevel > 0 && NextLevel != level;
            m_key_top_level.IsInteractable = TopLevel != level;
            bool is_stage_locked = m_manager.SelectStageData?.unlockStatus == STAGE_UNLOCK_STATUS_LOCK;
            m_obj_level_lock.SetActive(is_stage_locked || (open > 0 && open < level));
            m_text_level_lock.Text = is_stage_locked
                ? WhyLocked("TEXT_ID_UI_WORLD_STARS_LOCK", "TEXT_ID_UI_WORLD_STAGE_LOCK")
                : TextTable.GetText("TEXT_ID_UI_WORLD_LEVEL_LOCK", MenuWorldManager.GetLevelText(map, open));
        }
        MenuTutorialManager.LookOff(
            m_obj_button_entry.GameObject,
            m_manager.SelectStageData?.unlockStatus == STAGE_UNLOCK_STATUS_LOCK || MenuWorldManager.GetPlayCount(map) < 1
        );
        RaceWorldStageLevelMaster? row = m_manager.SelectStageLevelMaster?.Find(one => one.level == level);
        bool has_total = row?.totalEvaluation > 0; // where rivals are as strong as the player's level, no number would be true
        m_obj_machine_total.SetActive(has_total);
        m_text_machine_total.ShowText(has_total ? row!.totalEvaluation.ToCommaString() : "");
        bool is_clear = m_manager.SelectStageData is { } stage
            ? MenuWorldManager.CheckClearStageLevel(stage, level)
            : m_manager.SelectContinuousStageData is not null && map?.clearStatus == MAP_CLEAR_STATUS_ALL_CLEARED;
        SimpleItem? first = Simple(row?.rewardList?.Find(static one => one.raceRewardType == RaceRewardType.FIRST_WIN));
        m_obj_first_reward.SetActive(first is not null); // errands and series pay each win alike
        ShowReward(m_icon_first_reward, first, is_clear, is_clear ? "676767" : "");
        m_obj_first_reward_get.SetActive(is_clear);
        ShowRandomRewards(row?.rewardList);
        ShowCost();
        if (!has_levels)
            return;
        bool can_skip = MenuWorldManager.GetClearStageLevelMax(m_manager.SelectStageData) >= level;
        if (m_obj_button_skip.ActiveInHierarchy)
            m_animator_skip.SetBool("FlagSkip", can_skip);
        else
            MenuUtility.WaitCount(1, () => m_animator_skip.OrNull()?.SetBool("FlagSkip", can_skip));
    }

    private SimpleItem? Simple(RaceRewardItem? reward) =>
        reward is null
            ? null
            : new SimpleItem
            {
                itemId = reward.itemId,
                quantity = MenuWorldManager.CalcReward(reward.itemId, reward.quantity, m_manager.GetActiveBuffList(false)),
                rarity = reward.rarity,
            };

    private void ShowRandomRewards(List<RaceRewardItem>? rewards)
    {
        List<RaceRewardItem> joined = [.. (rewards ?? []).Where(static one => one.raceRewardType == RaceRewardType.JOIN)];
        m_text_random_reward.text =
            rewards is null ? ""
            : joined.Count > 0 ? "TEXT_ID_JOIN_REWARD_RANDOM"
            : "TEXT_ID_CLEAR_REWARD_RANDOM";
        m_text_random_reward.GameObject.SetActive(rewards is not null);
        IEnumerable<RaceRewardItem> given =
            joined.Count > 0 ? joined : (rewards ?? []).Where(static one => one.raceRewardType == RaceRewardType.WIN);
        List<SimpleItem> shown = [.. MenuUtility.AddUp([.. given.Select(one => Simple(one)!)])];
        for (int i = 0; i < m_icon_random_reward.Length; i++)
            ShowReward(m_icon_random_reward[i], shown.ElementAtOrDefault(i), is_got: false);
    }

    private void ShowCost()
    {
        int item = MenuWorldManager.GetConsumeItemId(m_manager.SelectMapData),
            cost = m_manager.GetSelectStageConsumeCost();
        List<Buff.BuffInfo>? buffs = m_manager.GetActiveBuffList(MenuUtility.IsStamina(item));
        m_obj_buff.ShowBuffs(buffs, UpdateViewLevel);
        m_obj_gats_layout.ShowCost(item, cost, MenuWorldManager.CalcConsumeCost(item, cost, buffs), is_white: false);
    }

    // Choice

    public void OnClickedButtonLevelUp() => OnClickedButtonLevel(true);

    public void OnClickedButtonLevelDwon() => OnClickedButtonLevel(false);

    private void OnClickedButtonLevel(bool is_up) => ChangeLevel(m_manager.SelectStageLevel + (is_up ? 1 : -1));

    private int TopLevel => MenuWorldManager.GetStageLevelMax(m_manager.SelectStageLevelMaster);

    private int NextLevel =>
        Math.Min(MenuWorldManager.GetClearStageLevelMax(m_manager.SelectStageData) + 1, m_manager.SelectStageData?.level ?? 0);

    public void OnClickedButtonLevelMax() => ChangeLevel(TopLevel);

    public void OnClickedButtonLevelNow() => ChangeLevel(NextLevel);

    /// <summary>Goes round at both ends.</summary>
    private void ChangeLevel(int level)
    {
        int max = TopLevel;
        if (m_manager.SelectStageData is null || max == 0)
            return;
        m_manager.SelectStageLevel =
            level < 1 ? max
            : level > max ? 1
            : level;
        UpdateViewLevel();
    }
}
