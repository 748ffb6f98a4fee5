using Tavrin.Client.Race;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// Who waits there, on which course, by which rules, and what has been driven so far.
public sealed partial class MenuWorldStageInfo
{
    public int ChallengeMax { get; set; } = 3;
    private const string NO_RANK = "---";

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Image m_image_character = null!;

    [SceneData]
    private Image m_image_logo = null!;

    [SceneData]
    private UIImageContainer m_image_title_logo = null!;

    [SceneData]
    private Label m_text_course_name = null!;

    [SceneData]
    private RectTransform[] m_obj_attribute = [];

    [SceneData]
    private GameObject m_obj_challenge_base = null!;

    [SceneData]
    private IconParts[] m_icon_challenge = [];

    [SceneData]
    private GameObject[] m_obj_star_on = [];

    [SceneData]
    private GameObject[] m_obj_star_off = [];

    [SceneData]
    private GameObject[] m_obj_challenge_get = [];

    /// <summary>The level of each challenge, ones first.</summary>
    [SceneData]
    private Label[] m_text_challenge_level_1 = [];

    [SceneData]
    private Label[] m_text_challenge_level_2 = [];

    [SceneData]
    private Label[] m_text_challenge_level_3 = [];

    [SceneData]
    private GameObject m_obj_regulation = null!;

    /// <summary>What is there only when the rules can be looked at.</summary>
    [SceneData]
    private GameObject[] m_obj_regulation_parts = [];

    [SceneData]
    private GameObject m_obj_regulation_battery = null!;

    [SceneData]
    private Label m_text_regulation_battery = null!;

    [SceneData]
    private GameObject m_obj_ranking = null!;

    [SceneData]
    private Label m_text_ranking = null!;

    [SceneData]
    private GameObject m_obj_ranking_icon = null!;

    [SceneData]
    private GameObject m_obj_help = null!;

    [SceneData]
    private GameObject m_obj_event = null!;

    [SceneData]
    private GameObject m_obj_record = null!;

    [SceneData]
    private Label m_text_top_record = null!;

    [SceneData]
    private Label m_text_top_racer = null!;

    [SceneData]
    private GameObject m_obj_top_racer = null!;

    [SceneData]
    private Label m_text_my_record = null!;

    private static string TimeText(long time) => RaceUtility.RaceTimeToString(time > 0 ? (int)time : -1);

    private void UpdateView()
    {
        RaceWorldMap? map = m_manager.SelectMapData;
        RaceWorldContinuousStage? last = m_manager.SelectContinuousStageData is null ? null : m_manager.GetLastContinuousStageData();
        int stage_id = m_manager.SelectStageData?.raceWorldStageId ?? last?.raceWorldStageId ?? 0;
        TitleLogoType logo = m_manager.SelectStageData is not null
            ? map?.costForceUse > 0
                ? TitleLogoType.SeriouseLimited
                : TitleLogoType.Invalid
            : m_manager.SelectContinuousStageData is not null
                ? TitleLogoType.ContinuousLimited
                : TitleLogoType.Invalid;
        RaceWorldStageMaster? master = stage_id >= 1 ? MasterDataHolder.RaceWorldStage?.GetWorldStage(stage_id) : null;
        bool is_ranked = stage_id >= 1 && IsTimeAttack(stage_id),
            has_pictures = master is not null && logo == TitleLogoType.Invalid;

        MenuUtility.LoadCharacterSprite(m_image_character, has_pictures ? master!.npcImageId.ToString() : "");
        MenuUtility.LoadCharacterLogoSprite(m_image_logo, has_pictures ? master!.logoImageId : "");
        m_image_title_logo.GameObject.SetActive(logo != TitleLogoType.Invalid);
        if (logo != TitleLogoType.Invalid)
            m_image_title_logo.Index = (int)logo;
        m_text_title.Text = master is null ? "" : MenuUtility.GetWorldMapStageNameText(stage_id);

        UpdateViewCourseInfo();
        UpdateViewChallenge(map);
        UpdateViewEntry(map);
        UpdateViewRegulation(
            m_manager.SelectStageData?.regulationCategoryList ?? last?.regulationCategoryList,
            last is null ? -1 : m_manager.GetRuleValue(last.ruleList, RULE_TYPE_BATTERY_RECOVERY)
        );
        UpdateViewLevel();
        UpdateViewAutoPlay();
        m_obj_ranking.SetActive(is_ranked);
        m_obj_ranking_icon.SetActive(is_ranked);
        m_text_ranking.Text = m_time_attack_rank < 1 ? NO_RANK : m_time_attack_rank.ToCommaString();
        m_obj_help.SetActive(m_manager.SelectContinuousStageData is not null);
        m_obj_event.SetActive(map is { worldType: WORLD_TYPE_RESTRICTED or WORLD_TYPE_CONTINUOUS_LIMITED, informationEventId: > 0 });
        UpdateViewContinuousCourse(is_ranked);
        UpdateViewRecord(master);
    }

    private void UpdateViewCourseInfo()
    {
        (string? name, List<int>? attributes) = m_manager.SelectStageData is { } stage
            ? (stage.course?.name, stage.course?.attributeList)
            : (m_manager.SelectContinuousStageData?.course?.name, m_manager.SelectContinuousStageData?.course?.attributeList);
        m_text_course_name.Text = name ?? "";
        List<int> shown = MenuUtility.GetCourseAttribute(attributes);
        for (int i = 0; i < m_obj_attribute.Length; i++)
        {
            int attribute = shown.ElementAtOrDefault(i);
            m_obj_attribute[i].GameObject.SetActive(attribute >= 1);
            if (attribute < 1)
                continue;
            if (m_obj_attribute[i].FirstChild<AttributeLayout>() is { } layout)
                layout.ChangeIndex(attribute);
            else
                AttributeLayout.Instantiate(new AttributeLayout.Arg(AttributeLayout.LayoutType.AttributeS, attribute, m_obj_attribute[i]));
        }
    }

    private void UpdateViewChallenge(RaceWorldMap? map)
    {
        bool has_challenges = map is not null && map.worldType is not (WORLD_TYPE_RESTRICTED or WORLD_TYPE_CONTINUOUS_LIMITED);
        m_obj_challenge_base.SetActive(has_challenges);
        if (!has_challenges)
            return;
        for (int i = 0; i < Math.Min(ChallengeMax, m_icon_challenge.Length); i++)
        {
            RaceWorldStageChallengeMaster? row = m_manager.SelectStageChallengeMaster?.ElementAtOrDefault(i);
            bool is_clear =
                row is not null && m_manager.SelectStageData is { } stage && MenuWorldManager.GetClearStageLevelMax(stage) >= row.level;
            ShowReward(m_icon_challenge[i], row is { level: > 0, rewardList.Count: > 0 } ? row.rewardList[0] : null, is_clear);
            m_obj_star_on[i].SetActive(is_clear && row!.level > 0);
            m_obj_star_off[i].SetActive(!is_clear && row?.level > 0);
            m_obj_challenge_get[i].SetActive(is_clear);
            ShowDigits(
                i switch
                {
                    0 => m_text_challenge_level_1,
                    1 => m_text_challenge_level_2,
                    _ => m_text_challenge_level_3,
                },
                row?.level ?? 0
            );
        }
    }

    private static void ShowDigits(Label[] digits, int value)
    {
        foreach (Label digit in digits)
        {
            digit.ShowText(value > 0 ? (value % 10).ToString() : "");
            value /= 10;
        }
    }

    private static void ShowReward(IconParts icon, SimpleItem? item, bool is_got, string colour = "")
    {
        icon.GameObject.SetActive(item is not null);
        if (item is null)
            return;
        string count = MenuUtility.CountText(item.quantity);
        MenuUtility.SetupIcon(
            icon,
            MenuUtility.ItemIconType.Text,
            instance_id: 0,
            item.itemId,
            item.rarity,
            pit: -1,
            colour.Length > 0 ? $"<color=#{colour}>{count}</color>" : count,
            is_checked: false,
            !is_got
        );
    }

    private void UpdateViewRegulation(List<int>? categories, int battery)
    {
        bool has_rules = categories is { Count: > 0 };
        m_obj_regulation.SetActive(has_rules || battery >= 0);
        foreach (GameObject part in m_obj_regulation_parts)
            part.SetActive(has_rules);
        m_obj_regulation_battery.SetActive(battery >= 0);
        m_text_regulation_battery.Text =
            battery > 0 ? TextTable.GetText("TEXT_ID_CONTINUOUS_LIMITED_BATTERY_REGULATION", battery)
            : battery == 0 ? TextTable.GetText("TEXT_ID_CONTINUOUS_LIMITED_BATTERY_REGULATION_NOT_RECOVER")
            : "";
    }

    private void UpdateViewRecord(RaceWorldStageMaster? master)
    {
        bool is_shown = master is { isSaveRecord: 1 } && m_manager.SelectStageData is not null; // a series has its times course by course
        m_obj_record.SetActive(is_shown);
        if (!is_shown)
            return;
        TimeAttackRank? top = m_manager.SelectStageData!.topRecordInfo?.FirstOrDefault();
        m_text_top_racer.Text = top?.userName ?? "";
        m_text_top_record.Text = TimeText(top?.time ?? 0);
        m_text_my_record.Text = TimeText(m_manager.SelectStageData.myBestRecord);
        m_obj_top_racer.SetActive(!string.IsNullOrEmpty(top?.profileId) && top.profileId != UserDataHolder.UserInfo.Body?.profileId);
    }
}
