/*
 * Lists the mission campaigns as plates and takes rewards for one campaign or for all. Gather
 * fetches the list into a MenuMissionManager, which OpenCampaign also hands to MenuMissionTop, so
 * both screens work on the same data; OnFront redraws because it may have changed there. Plates
 * know their campaign only by its index in CampaignList and report clicks through the callbacks
 * given to Initialize. ReceiveAll marks the taken missions locally, reads the campaigns again and
 * only then redraws and shows the rewards. Campaigns whose time has run out lead to ReadAgain,
 * with a message first if rewards were still waiting.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuMissionManager;

namespace Tavrin.Client.Menu;

/// <summary>All mission campaigns, one a plate; rewards can be taken here too.</summary>
[SceneBehaviour]
public sealed class MenuMissionList : MenuScreen
{
    public enum MissionListType
    {
        Normal = 1,
        Event,
    }

    /// <summary>The first child is the beginners' plate.</summary>
    private const int PLATE_START_INDEX = 1;

    [SceneData]
    private RectTransform m_transform_scroll_content = null!;

    [SceneData]
    private MenuMissionListPlate m_menu_mission_list_plate = null!;

    /// <summary>With a picture.</summary>
    [SceneData]
    private MenuMissionListPlate m_menu_mission_list_plate_m = null!;

    /// <summary>For beginners.</summary>
    [SceneData]
    private MenuMissionListPlate m_menu_mission_list_plate_l = null!;

    [SceneData]
    private RectTransform m_rect_transform_side_select = null!;

    [SceneData]
    private ButtonEx m_button_all_received = null!;

    [SceneData]
    private GameObject m_obj_all_done = null!;
    private MenuMissionManager m_menu_mission_manager = null!;
    /// <summary>
    /// Called with true after rewards were taken here, and also passed on to the campaign's own
    /// screen.
    /// </summary>
    private Action<bool>? m_on_finished;

    public static SceneRequest? OpenScene(Action<bool>? on_finished) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.MissionList, on_finished);

    protected override bool HasBackGround => false;

    protected override void Gather(Needs needs, object?[] arg)
    {
        m_on_finished = arg.FirstOrDefault() as Action<bool>;
        m_menu_mission_manager = new MenuMissionManager { SceneObject = m_scene_object };
        needs.Answer((Action<bool> done) => m_menu_mission_manager.RequestCampaignList(done));
        needs.Footer(static () => { });
    }

    protected override void Setup() => UpdateView();

    protected override void OnNewHour()
    {
        // HasEnded is true only with a campaign and an end time above 0, so Campaign can't be null
        // in the test below.
        List<MissionCampaignData> ended = m_menu_mission_manager.CampaignList?.FindAll(static one => one.HasEnded) ?? [];
        if (ended.Exists(static one => one.Campaign!.isUnReceiveMissions))
            TellNewDay(); // nobody's reward goes without a word
        else if (ended.Count > 0)
            ReadAgain();
    }

    private void TellNewDay() => MenuUtility.InstantiateMessageBoxOk("TEXT_ID_MISSION_LIST_UPDATE", ReadAgain, flag_error_se: true);

    [CalledOnSceneFront]
    private void OnFront()
    {
        // While the base is hidden there is no redraw.
        if (m_obj_base.ActiveSelf)
            UpdateView();
    }

    private void UpdateView()
    {
        UpdatePlates();
        // Made once: on later updates the title already has a child.
        if (m_rect_transform_side_select is { ChildCount: 0 } title)
            SideSelect.Instantiate(
                new SideSelect.Arg(title: "", select_index: 0, ["TEXT_ID_MISSION"], new_list: null, flag_auto_change_index: true, title)
            );
        m_button_all_received.IsInteractable =
            m_menu_mission_manager.CampaignList?.Exists(static one => one.Campaign?.isUnReceiveMissions == true) == true;
    }

    private void UpdatePlates()
    {
        // The beginners' plate belongs to the scene and is used again, so it is hidden here and
        // skipped below, while the copies after it are destroyed. It has to stay the first child.
        m_menu_mission_list_plate_l.GameObject.SetActive(false);
        // The array keeps the walk steady while SetParent takes children away; detached plates
        // also no longer count among the children tested at the end.
        foreach (Transform old in m_transform_scroll_content.Children.Skip(PLATE_START_INDEX).ToArray())
        {
            old.SetParent(null, keepWorldPlacement: false);
            Destroy(old.GameObject);
        }
        if (m_menu_mission_manager.CampaignList is not { } campaigns)
            return;
        // Of the beginners' campaigns only the last in the list gets a plate: with steps at 0, 1
        // and 2, only 2 is drawn. Without any the index is -1.
        int step = campaigns.FindLastIndex(static one => one.IsBeginner);
        for (int i = 0; i < campaigns.Count; i++)
        {
            if (campaigns[i] is not { Campaign: { } campaign } data || data.IsBeginner && i != step)
                continue;
            MenuMissionListPlate plate = data.IsBeginner
                ? m_menu_mission_list_plate_l
                : Instantiate(
                    string.IsNullOrEmpty(campaign.bannerImage) ? m_menu_mission_list_plate : m_menu_mission_list_plate_m,
                    m_transform_scroll_content
                );
            // A campaign counts as done only once its missions were fetched: a null MissionList
            // leaves the plate visible, while an empty one hides it.
            plate.GameObject.SetActive(!data.IsDone);
            // i is the place in CampaignList, not among the plates, since skipped campaigns leave
            // gaps. It holds until the list is replaced, and UpdatePlates then has to run again.
            plate.Initialize(campaign, i, OpenCampaign, index => ReceiveAll(m_menu_mission_manager.ConvertIndexToCampaignId(index)));
        }
        // Looks at what is visible rather than at how many plates there are, because plates of
        // finished campaigns exist but are switched off.
        m_obj_all_done.SetActive(!m_transform_scroll_content.Children.Any(static plate => plate.GameObject.ActiveSelf));
    }

    private void OpenCampaign(int index) =>
        MenuMissionTop.OpenScene(
            m_on_finished,
            index,
            m_menu_mission_manager,
            m_menu_mission_manager.CampaignList?.ElementAtOrDefault(index)?.IsBeginner == true
        );

    public void OnclickedAllReceived() => ReceiveAll(0);

    /// <param name="campaign_id">0 = of all campaigns.</param>
    private void ReceiveAll(int campaign_id)
    {
        // Picked before the request, so the callbacks work on these same objects even after the
        // manager has put a new list in place.
        List<MissionCampaignData> wanted = m_menu_mission_manager.CampaignList?.FindAll(one =>
            campaign_id == 0 || one.CampaignId == campaign_id
        ) ?? [];
        // One ended campaign among those wanted stops the whole request; the player gets the
        // message and the list is read again.
        if (wanted.Exists(static one => one.HasEnded))
        {
            TellNewDay();
            return;
        }
        m_menu_mission_manager.RequestAllClearMission(campaign_id, (received, rewards) =>
        {
            // Without both lists nothing is marked as taken; the campaigns are read again instead.
            if (received is null || rewards is null)
            {
                ReadAgain();
                return;
            }
            TakeRewards(rewards);
            if (wanted.Exists(static one => one.IsBeginner))
                ForgetFirstSteps();
            // This comes before the campaigns are read again: Merge carries the known missions
            // over while a campaign's update time is unchanged, so they must already be marked as
            // received.
            foreach (MissionCampaignData campaign in wanted)
                Forget(campaign, received);
            m_menu_mission_manager.RequestCampaignList(_ =>
            {
                // The opener is told even if the screen has been destroyed meanwhile or the
                // reading failed, for the rewards are taken either way; only the redraw needs a
                // living screen.
                m_on_finished.SafeInvoke(true);
                if (!IsDestroyed)
                    UpdateView();
                MenuUtility.InstantiateRewardList(
                    rewards,
                    on_ok_button: null,
                    SelectDialog.DialogType.Normal,
                    parent: null,
                    TextTable.GetText("TEXT_ID_ACCEPT_REWARD"),
                    "TEXT_ID_UI_REWARD_MISSION"
                );
                SoundUtility.PlayMenuSE(OutGame_SE.Home_Dairy_Login);
            });
        });
    }

    /// <summary>The server knows other missions than the list shows.</summary>
    private void ReadAgain() =>
        m_menu_mission_manager.RequestCampaignList(is_received =>
        {
            if (is_received && !IsDestroyed)
                UpdateView();
        });

    private void Forget(MissionCampaignData campaign, List<int> received)
    {
        MissionAchievementDisplay.Forget(campaign.Campaign?.campaignTextId ?? "");
        if (campaign.MissionList is not { } missions)
            return;
        // A received mission with childMissionEnabled set makes the known missions outdated, so
        // the whole list is dropped and fetched when next needed. Otherwise marking the received
        // ones is enough.
        if (received.Exists(id => missions.Exists(mission => mission.missionId == id && mission.childMissionEnabled != 0)))
        {
            m_menu_mission_manager.RemoveMission(campaign.CampaignId); // others have followed
            return;
        }
        m_menu_mission_manager.RemoveMission(campaign.CampaignId, received);
        // Clears the marks by hand, so they are right even if the reading that follows brings no
        // answer and the old campaigns stay.
        if (campaign.IsDone && campaign.Campaign is { } done)
        {
            done.isNew = false;
            done.isUnReceiveMissions = false;
        }
    }

    public void OnClickedButtonClosed()
    {
        m_scene_object.CloseBehindPicture();
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }
}

/// <summary>One campaign: its name, the time left, and whether rewards wait.</summary>
public sealed class MenuMissionListPlate : Component
{
    /// <summary>
    /// Fifteen days in seconds, 1,296,000; with that much time left or more, the limit stays
    /// hidden.
    /// </summary>
    private const long LIMIT_SHOWN = 15 * 24 * 3600;

    [SceneData]
    private Image? m_image_background;

    /// <summary>By the kind of campaign.</summary>
    [SceneData]
    private Sprite[] m_sprite_bg_list = [];

    [SceneData]
    private GameObject? m_obj_banner_base;

    [SceneData]
    private Image? m_image_banner;

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private GameObject m_obj_limit_plate = null!;

    [SceneData]
    private Label m_text_limit = null!;

    [SceneData]
    private GameObject m_obj_new = null!;

    [SceneData]
    private GameObject m_obj_badge = null!;

    [SceneData]
    private GameObject m_obj_progress = null!;

    [SceneData]
    private Image m_image_progress = null!;

    [SceneData]
    private Label m_text_progress = null!;

    [SceneData]
    private ButtonEx m_button_received_all = null!;
    private int m_mission_index;
    private Action<int>? m_action_on_clicked_plate,
        m_action_on_clicked_all_received;

    public void Initialize(
        MissionCampaign mission_campaign,
        int mission_index,
        Action<int>? on_clicked_plate,
        Action<int>? on_clicked_all_received
    )
    {
        // Kept only to be handed back with each click, so that the owner can find the campaign.
        m_mission_index = mission_index;
        m_action_on_clicked_plate = on_clicked_plate;
        m_action_on_clicked_all_received = on_clicked_all_received;
        ShowBackground(mission_campaign.missionListType);
        bool has_banner = !string.IsNullOrEmpty(mission_campaign.bannerImage);
        // Not each plate has a banner part; where it is missing this step is passed over.
        m_obj_banner_base.OrNull()?.SetActive(has_banner);
        if (has_banner)
            MenuUtility.LoadHomeBannerCreativeSprite(m_image_banner, mission_campaign.bannerImage);
        m_text_title.text = mission_campaign.campaignTextId;
        m_obj_limit_plate.SetActive(
            mission_campaign.isShowPeriod && MenuUtility.GetLeftLimitSecond(mission_campaign.endTime) < LIMIT_SHOWN
        );
        Countdown.Show(m_text_limit, mission_campaign.endTime);
        m_obj_new.SetActive(mission_campaign.isNew);
        m_obj_badge.SetActive(mission_campaign.isUnReceiveMissions);
        ShowProgress(mission_campaign.receivedCount, mission_campaign.missionCount);
        m_button_received_all.IsInteractable = mission_campaign.isUnReceiveMissions;
    }

    /// <summary>A server that doesn't count them sends none.</summary>
    private void ShowProgress(int received, int all)
    {
        m_obj_progress.SetActive(all > 0);
        // 3 of 12 fills 0.25. The cast keeps the division from dropping the fraction, and the test
        // avoids dividing by 0 when there is no count.
        m_image_progress.FillAmount = all > 0 ? (float)received / all : 0;
        m_text_progress.Text = $"{received}/{all}";
    }

    private void ShowBackground(int list_type)
    {
        if (!m_image_background.IsAlive())
            return;
        // The steps for beginners load a picture named by the kind less one: 6 gives
        // Missionlist_Plate5, 8 gives Missionlist_Plate7. Other kinds index the plate's own
        // sprites and fall back to the first; with none at all the image stays as it is.
        if (list_type is >= FIRST_STEP and <= LAST_STEP)
            MenuUtility.LoadCommonSprite(m_image_background, "Missionlist_Plate" + (list_type - 1));
        else if ((m_sprite_bg_list.ElementAtOrDefault(list_type) ?? m_sprite_bg_list.FirstOrDefault()) is { } sprite)
            m_image_background.Sprite = sprite;
    }

    public void OnClickedPlate() => m_action_on_clicked_plate?.Invoke(m_mission_index);

    public void OnClickedAllReceived() => m_action_on_clicked_all_received?.Invoke(m_mission_index);
}
