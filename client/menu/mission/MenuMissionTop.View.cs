/*
 * Puts the selected campaign and its missions on the screen. UpdateView is the one entry: it sets
 * the selector, sorts the missions, fills the plates and shows the progress and the beginners'
 * tabs, working from m_manager.CampaignList and m_select_index. It asks the server for nothing, so
 * the missions must have been fetched by SetupCampaign before; a campaign without them leaves the
 * rest of the screen as it was. Presses go back out through the plates to Receive and
 * OnChallengeScene, and through the selector to OnChangedSelectCampaign.
 */
using Tavrin.Protocol.Commands;
using static Tavrin.Client.Menu.MenuMissionManager;
using MissionRecord = Tavrin.Protocol.Records.MissionList;

namespace Tavrin.Client.Menu;

// Which campaign, its missions, and how many of them are done.
public sealed partial class MenuMissionTop
{
    [SceneData]
    private RectTransform? m_obj_title;

    [SceneData]
    private Label? m_text_event_info;

    [SceneData]
    private GameObject? m_obj_new;

    /// <summary>
    /// Its children are the pool of plates: they are reused by position and hidden when there are
    /// too many, not destroyed.
    /// </summary>
    [SceneData]
    private RectTransform m_parent_obj_list = null!;

    [SceneData]
    private ButtonEx m_button_all = null!;

    [SceneData]
    private GameObject m_obj_complate = null!;

    [SceneData]
    private UIImageContainer? m_image_title;

    /// <summary>
    /// Indexed by the digit itself, so the sprite for 7 has to be at index 7.
    /// </summary>
    [SceneData]
    private Sprite[] m_sprite_progress_num = [];

    /// <summary>Ones first.</summary>
    [SceneData]
    private Image[] m_image_progress_num = [];

    [SceneData]
    private Image m_obj_progress_gauge = null!;

    /// <summary>
    /// One entry per step. The button, locked and complete arrays are read at the same index, so
    /// they must not be shorter than this one.
    /// </summary>
    [SceneData]
    private UIImageContainer[] m_image_tab_list = [];

    [SceneData]
    private ButtonEx[] m_button_tab_list = [];

    [SceneData]
    private GameObject[] m_obj_locked_list = [];

    [SceneData]
    private GameObject[] m_obj_complete_on_list = [];

    [SceneData]
    private GameObject[] m_obj_complete_off_list = [];

    private IEnumerable<MenuMissionPlate> Plates =>
        m_parent_obj_list.Children.Select(static child => child.GameObject.GetComponent<MenuMissionPlate>()).OfType<MenuMissionPlate>();

    private void UpdateView(bool flag_in_animation)
    {
        if (m_manager.CampaignList is not { } campaigns)
            return;
        // Comes before the check below, so the selector is right even while the missions are still
        // unknown.
        SetupSelect(campaigns);
        if (campaigns.ElementAtOrDefault(m_select_index) is not { Campaign: { } campaign, MissionList: { } missions } shown)
            return; // what isn't known doesn't count as done
        m_text_event_info.ShowText(campaign.isShowPeriod ? MenuUtility.GetTextPeriod(campaign.startTime, campaign.endTime) : "");
        // Set before the flag is cleared, so the mark is still seen at this first look and goes
        // with the next refresh.
        m_obj_new.OrNull()?.SetActive(campaign.isNew);
        if (campaign.isNew)
        {
            campaign.isNew = false; // it has been looked at now
            // A cached answer would still call the campaign new and bring the mark back.
            HTTPQueue.DiscardCache<ApiTavrinResponseMissionCampaignList>();
        }
        // Sorts the campaign's own list in place, so other readers of it see the new order too.
        missions.Sort(Compare);
        int filled = ShowPlates(missions, flag_in_animation);
        int progress = ProgressOf(missions, campaign.missionCount);
        m_obj_complate.SetActive(progress == 100 || filled == 0);
        m_button_all.IsInteractable = campaign.isUnReceiveMissions;
        ShowProgress(progress);
        UpdateViewTab(shown);
    }

    /// <summary>Rewards that wait first, then what is to do, then what is done.</summary>
    internal static int Compare(MissionRecord a, MissionRecord b)
    {
        // Equal places are settled by id, since List.Sort doesn't keep the order of equals and
        // plates could change places between refreshes.
        int order = Place(a).CompareTo(Place(b));
        return order != 0 ? order : a.missionId.CompareTo(b.missionId);

        static int Place(MissionRecord mission) =>
            mission.status switch
            {
                MenuMissionPlate.ACHIEVED => 0,
                MenuMissionPlate.RECEIVED => 2,
                _ => 1,
            };
    }

    /// <param name="all">With those that appear once others are done.</param>
    private static int ProgressOf(List<MissionRecord> missions, int all) =>
        missions.Count == 0
            ? 100
            : missions.Count(static mission => mission.status == MenuMissionPlate.RECEIVED) * 100 / Math.Max(missions.Count, all);

    private void SetupSelect(List<MissionCampaignData> campaigns)
    {
        if (!m_obj_title.IsAlive())
            return;
        // Beginners' campaigns are left out, so a place here differs from one in the campaign
        // list: with a beginner's first and then A and B, B has index 2 there and 1 here. Without
        // side selection only the campaign shown is left.
        List<MissionCampaignData> entries =
        [
            .. campaigns.Where((one, i) => !one.IsBeginner && (m_flag_side_select || i == m_select_index)),
        ];
        int selected = Math.Max(0, entries.FindIndex(one => ReferenceEquals(one, campaigns.ElementAtOrDefault(m_select_index))));
        List<string> names = [.. entries.Select(static one => one.Campaign?.campaignTextId ?? "")];
        List<bool> news = [.. entries.Select(static one => one.Campaign is { isNew: true } or { isUnReceiveMissions: true })];
        if (m_obj_title.FirstChild<SideSelect>() is { } select)
        {
            // The selector is made once and then updated; it is given OnChanged again because that
            // holds the entries of this call.
            select.ChangeInfo(title: "", selected, names, news, flag_auto_change_index: true, OnChanged);
            return;
        }
        var arg = new SideSelect.Arg(title: "", selected, names, news, flag_auto_change_index: true, m_obj_title);
        arg.OnChanged.AddListener(OnChanged);
        SideSelect.Instantiate(arg);

        // Goes back by campaign id, as the campaign list may have been replaced since the entries
        // were made.
        void OnChanged(int entry) =>
            OnChangedSelectCampaign(
                entries.ElementAtOrDefault(entry) is { } chosen ? Math.Max(0, m_manager.ConvertCampaignIdToIndex(chosen.CampaignId)) : 0
            );
    }

    /// <summary>
    /// Fills the plates in order, makes those that are lacking and returns how many missions it was
    /// given, including any whose plate hides itself.
    /// </summary>
    private int ShowPlates(List<MissionRecord> missions, bool flag_in_animation)
    {
        int filled = 0;
        foreach (MissionRecord mission in missions)
        {
            MenuMissionPlate? plate =
                filled < m_parent_obj_list.ChildCount
                    ? m_parent_obj_list.GetChild(filled).GameObject.GetComponent<MenuMissionPlate>()
                    : null;
            if (plate is null)
                plate = MenuMissionPlate.Instantiate(
                    new MenuMissionPlate.Arg(mission, OnChallengeScene, m_parent_obj_list, IsForBeginners, flag_in_animation)
                );
            else
                plate.GameObject.SetActive(true);
            // Needed for a new plate too, since this is what connects its key to Receive. The
            // variable belongs to this round of the loop, so each callback keeps its own plate.
            plate?.ChangeInfo(mission, chosen => Receive(chosen, plate), OnChallengeScene, flag_in_animation);
            filled++;
        }
        for (int i = filled; i < m_parent_obj_list.ChildCount; i++)
            m_parent_obj_list.GetChild(i).GameObject.SetActive(false);
        return filled;
    }

    private void ShowProgress(int progress)
    {
        m_obj_progress_gauge.FillAmount = Math.Min(1, progress / 100f);
        int left = progress;
        // Takes one digit per round, ones first: 75 shows 5, then 7, and the hundreds are hidden
        // as nothing is left. The ones always stay, so 0 is shown as a single 0.
        for (int i = 0; i < m_image_progress_num.Length; i++, left /= 10)
        {
            m_image_progress_num[i].Sprite = m_sprite_progress_num.ElementAtOrDefault(left % 10);
            m_image_progress_num[i].GameObject.SetActive(i == 0 || left > 0);
        }
    }

    private void UpdateViewTab(MissionCampaignData shown)
    {
        if (m_mission_list_beginner is not { } steps)
            return;
        // A later step exists only after the earlier ones, so all before the latest count as
        // complete, whatever their missions say. With the third step missing, tab 0 is complete,
        // tab 1 only if it is done, and tab 2 is locked.
        int latest = Math.Max(0, steps.FindLastIndex(static step => step is not null));
        for (int tab = 0; tab < Math.Min(steps.Count, m_image_tab_list.Length); tab++)
        {
            MissionCampaignData? step = steps[tab];
            bool is_selected = step is not null && step.CampaignId == shown.CampaignId;
            m_image_tab_list[tab].Index = (int)(
                step is null ? TabImageIndex.Locked
                : is_selected ? TabImageIndex.Selected
                : TabImageIndex.NotSelected
            );
            m_button_tab_list[tab].IsInteractable = step is not null;
            m_obj_locked_list[tab].SetActive(step is null);
            if (is_selected && m_image_title.IsAlive())
                m_image_title.Index = tab;
            bool is_complete = step is not null && (tab < latest || step.IsDone);
            m_obj_complete_on_list[tab].SetActive(is_selected && is_complete);
            m_obj_complete_off_list[tab].SetActive(!is_selected && is_complete);
        }
    }
}
