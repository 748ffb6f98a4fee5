/*
 * Takes the rewards of one mission or of a whole campaign and brings the screen up to date
 * afterwards. Receive and OnClickedButtonGetAll send the request; both answers meet in
 * AfterReceive, which marks the missions, asks for the campaign list again, redraws, and shows the
 * rewards where a dialog is wanted. For beginners it may then run CompleteStep, which moves to the
 * next tab or closes the screen, or InduceSeasonCup. A failed request or an ended campaign leads
 * to ReadAgain. Answers come late, so the callbacks check IsDestroyed before they touch the screen
 * and find campaigns by id, not by index.
 */
using System.Collections;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuMissionManager;
using static Tavrin.Protocol.Definitions.Item;
using MissionRecord = Tavrin.Protocol.Records.MissionList;

namespace Tavrin.Client.Menu;

// Taking rewards. With the last one of a step beginners go on to the next.
public sealed partial class MenuMissionTop
{
    private const string STEP_COMPLETE = "Mission_Beginner_complete";

    /// <summary>
    /// The campaign is looked up once and held by the callback, because the selection may have
    /// moved by the time the answer comes.
    /// </summary>
    private void Receive(MissionRecord? mission, MenuMissionPlate? plate)
    {
        if (mission is null || m_manager.CampaignList?.ElementAtOrDefault(m_select_index) is not { } campaign || HasEnded(campaign))
            return;
        m_manager.RequestClearMission(campaign.CampaignId, mission.missionId, rewards =>
        {
            // No rewards means the request failed, so the list shown can't be relied on and is
            // read anew, even if the plate is gone.
            if (rewards is null)
                ReadAgain(campaign.CampaignId);
            if (rewards is null || IsDestroyed || !plate.IsAlive())
                return;
            // Beginners' plates stay after the reward, so the stamp plays first and no plate is
            // passed on. Elsewhere the plate is handed over and plays its clip once the next
            // missions are known.
            if (IsForBeginners)
                plate.StartAnimation(MenuMissionPlate.AnimationType.Get, () => After(null)); // its stamp is seen where it stands
            else
                After(plate);

            void After(MenuMissionPlate? taken)
            {
                // The stamp takes time, and the screen may have been closed while it played.
                if (!IsDestroyed)
                    AfterReceive(
                        campaign.CampaignId,
                        [mission.missionId],
                        rewards,
                        rewards.Exists(static item =>
                            ItemID.GetSubCategory(item.itemId) is SUB_CATEGORY_KEY_ITEM_TROPHY or SUB_CATEGORY_KEY_ITEM_MY_PLATE
                        ),
                        taken
                    );
            }
        });
    }

    public void OnClickedButtonGetAll()
    {
        // Without a reward that waits there is nothing to ask the server for, so the press ends
        // here without a sound.
        if (
            m_manager.CampaignList?.ElementAtOrDefault(m_select_index)
                is not { Campaign.isUnReceiveMissions: true, CampaignId: not 0 } campaign
            || HasEnded(campaign)
        )
            return;
        m_manager.RequestAllClearMission(campaign.CampaignId, (received, rewards) =>
        {
            if (rewards is null)
                ReadAgain(campaign.CampaignId);
            else if (!IsDestroyed)
                AfterReceive(campaign.CampaignId, received, rewards, has_dialog: true);
        });
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>True: the player is told, and then sees the missions that have begun.</summary>
    private bool HasEnded(MissionCampaignData campaign)
    {
        if (!campaign.HasEnded)
            return false;
        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_MISSION_LIST_UPDATE", () => ReadAgain(campaign.CampaignId), flag_error_se: true);
        return true;
    }

    protected override void OnNewHour()
    {
        // Nothing happens while the campaign shown is still running; others that ended are left
        // until they are selected or the list is read again.
        if (m_manager.CampaignList?.ElementAtOrDefault(m_select_index) is not { HasEnded: true } shown)
            return;
        if (shown.Campaign!.isUnReceiveMissions)
            HasEnded(shown); // nobody's reward goes without a word
        else
            ReadAgain(shown.CampaignId);
    }

    /// <summary>The server knows other missions than the list shows.</summary>
    private void ReadAgain(int campaign_id)
    {
        if (IsDestroyed)
            return;
        // The missions are dropped before the list is requested, so that the outdated ones aren't
        // shown again.
        m_manager.RemoveMission(campaign_id);
        m_manager.RequestCampaignList(is_received =>
        {
            // A campaign that is no longer listed gives a negative index, which becomes 0, the
            // first one.
            if (is_received && !IsDestroyed)
                OnChangedSelectCampaign(Math.Max(0, m_manager.ConvertCampaignIdToIndex(campaign_id)));
        });
    }

    /// <param name="taken">Goes when the missions after it are known, so that its place is never empty.</param>
    private void AfterReceive(
        int campaign_id,
        List<int>? received,
        List<SimpleItem> rewards,
        bool has_dialog,
        MenuMissionPlate? taken = null
    )
    {
        // Looked up by id, as the list may have changed since the request was sent.
        if (received is null || m_manager.CampaignList?.Find(one => one.CampaignId == campaign_id) is not { } campaign)
            return;
        // Held in a local because RemoveMission below may take the list from the campaign, and a
        // beginner's last step needs it again.
        List<MissionRecord> missions = campaign.MissionList ?? [];
        m_flag_cleared_mission = true;
        foreach (MissionRecord mission in missions.Where(mission => received.Contains(mission.missionId)))
        {
            // The status is changed in the record itself, so plates and progress see it without
            // another answer from the server. The achievement display is told to forget the
            // mission too, since its reward is taken.
            MissionAchievementDisplay.Forget(campaign.Campaign?.campaignTextId ?? "", mission.missionTextId);
            mission.status = MenuMissionPlate.RECEIVED;
        }
        TakeRewards(rewards);
        // One received mission that opens another is enough: the list held here is then
        // incomplete.
        bool has_followers = received.Exists(id => missions.Exists(mission => mission.missionId == id && mission.childMissionEnabled != 0)),
            is_complete = false;
        MissionCampaignData? finished = null;
        // With followers all missions are dropped, so that the new ones are fetched. A beginner's
        // list stays whole, as its received plates remain in sight. Otherwise only the received
        // ones are removed, and a campaign done by this is kept for one last look.
        if (has_followers)
            m_manager.RemoveMission(campaign_id);
        else if (campaign.IsBeginner)
            is_complete = campaign.IsDone;
        else
        {
            m_manager.RemoveMission(campaign_id, received);
            if (campaign.IsDone)
            {
                campaign.Campaign!.isNew = false;
                campaign.Campaign.isUnReceiveMissions = false;
                finished = campaign;
            }
        }

        m_manager.RequestCampaignList(is_received =>
        {
            if (IsDestroyed)
                return;
            // Without a new list there is nothing to redraw. The plate still plays its stamp, as
            // the reward has been taken.
            if (!is_received)
            {
                taken.OrNull()?.StartAnimation(MenuMissionPlate.AnimationType.Get, on_finished: null);
                return;
            }
            // the player still looks at it
            if (finished is not null && m_manager.ConvertCampaignIdToIndex(campaign_id) < 0)
                m_manager.CampaignList!.Insert(0, finished);
            // Looked up only now, because the insertion above moves the other campaigns down by
            // one.
            int index = m_manager.ConvertCampaignIdToIndex(campaign_id);
            // A beginner's campaign missing from the new list is over. It is put back from what is
            // held here and shown without SetupCampaign, which would ask the server for missions
            // it no longer lists.
            if (index < 0 && campaign.IsBeginner)
            {
                // The last step goes with its last reward, also where that one had a follower.
                is_complete = true;
                missions.ForEach(static mission => mission.status = MenuMissionPlate.RECEIVED);
                campaign.MissionList = missions;
                // ProgressOf divides by the larger of the list's length and this count: with 5
                // missions taken and a count of 6 it would stop at 83 percent, with 5 it reaches
                // 100.
                campaign.Campaign!.missionCount = missions.Count; // a follower that went with them was never in the list
                campaign.Campaign.isUnReceiveMissions = false;
                m_manager.CampaignList!.Insert(0, campaign);
                m_select_index = 0;
                ShowLeft();
            }
            else
                SetupCampaign(Math.Max(0, index), _ => Leave());
        });

        void Leave()
        {
            // A plate is passed only for a single reward outside the beginners' scene; after
            // taking all, or when the plate is gone, the redraw follows at once.
            if (taken.IsAlive())
                taken.StartAnimation(MenuMissionPlate.AnimationType.Get, ShowLeft);
            else
                ShowLeft();
        }

        void ShowLeft()
        {
            if (IsDestroyed)
                return;
            // The plates are redrawn first and the list is scrolled a count later, when they are
            // in place.
            UpdateView(false);
            MenuUtility.WaitCount(1, () =>
            {
                if (!IsDestroyed)
                    ScrollToTop();
            });
            // If no dialog is wanted, or none could be made, Then runs directly; otherwise a
            // finished step would never go on.
            if (
                has_dialog
                && MenuUtility.InstantiateRewardList(
                    rewards,
                    Then,
                    SelectDialog.DialogType.Normal,
                    parent: null,
                    TextTable.GetText("TEXT_ID_ACCEPT_REWARD"),
                    "TEXT_ID_UI_REWARD_MISSION"
                )
                    is not null
            )
                SoundUtility.PlayMenuSE(OutGame_SE.Home_Dairy_Login);
            else
                Then();
        }

        void Then()
        {
            if (IsDestroyed)
                return;
            // Completion is asked first, because a last reward that had a follower sets both
            // flags.
            if (is_complete)
                CompleteStep(campaign.Campaign!.missionListType);
            else if (has_followers && campaign.IsBeginner)
                InduceSeasonCup();
        }
    }

    // Steps for beginners

    private void CompleteStep(int list_type)
    {
        if (m_animator == null)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Home_Getting_Reward);
        Lock(true);
        StartRoutine(GoOn(m_animator));

        IEnumerator GoOn(Animator animator)
        {
            yield return MenuUtility.PlayToEnd(animator, STEP_COMPLETE);
            // Tabs count from 0 and list types from FIRST_STEP, so the first step leads to tab 1.
            // After LAST_STEP there is no tab left and the screen closes instead.
            if (list_type < LAST_STEP)
                yield return GoToStep(list_type - FIRST_STEP + 1);
            Lock(false);
            if (list_type < LAST_STEP)
                ExecuteTutorial();
            else
                OnClickedButtonClosed();
        }
    }

    private IEnumerator GoToStep(int tab)
    {
        int moving = 0;
        foreach (MenuMissionPlate plate in Plates.Where(static plate => plate.GameObject.ActiveInHierarchy))
        {
            // Counted before the clip is started, since a callback that comes at once would
            // otherwise take the number below zero.
            moving++;
            plate.StartAnimation(MenuMissionPlate.AnimationType.Out, () => moving--);
        }
        while (moving > 0)
            yield return null;
        bool is_shown = false;
        // With the flag the new plates stand frozen at the start of their entrance, and the loop
        // below must start each of them.
        if (SelectTab(tab, () => is_shown = true, flag_in_animation: true))
        {
            while (!is_shown)
                yield return null;
            // Copied to an array, because the loop waits between plates and the children may
            // change meanwhile. Each plate starts when the one before it has arrived.
            foreach (MenuMissionPlate plate in Plates.Where(static plate => plate.GameObject.ActiveInHierarchy).ToArray())
            {
                bool has_come = false;
                plate.StartAnimation(MenuMissionPlate.AnimationType.In, () => has_come = true);
                while (!has_come)
                    yield return null;
            }
        }
        else
            UpdateView(false); // the next step isn't there yet
    }

    /// <summary>Who has entered the season cup is told how it goes on, and the arrow points at its next mission in the last step.</summary>
    private void InduceSeasonCup()
    {
        string cup = Footer.GetSceneName(Footer.SceneNameType.SeasonCup);
        // Nothing is shown unless the last step is listed, its missions are known, and the first
        // one that leads to the cup is still open.
        if (
            m_manager
                .CampaignList?.Find(static one => one.Campaign?.missionListType == LAST_STEP)
                ?.MissionList?.Find(mission => mission.challengeScene == cup)
            is not { status: MenuMissionPlate.OPEN } wanted
        )
            return;
        TalkScene.Arg talk = new TalkScene.Arg()
            .SetTexts([.. Enumerable.Range(1, 4).Select(static page => "TEXT_ID_INDUCTION_SEASON_CUP_" + page)])
            .SetBackGgoundType(TalkScene.BackgroundTypes.Partial);
        // Shared by the two listeners: found when the talk has loaded, and used for the arrow when
        // it has finished.
        GameObject? button = null;
        SceneRequest request = m_scene_object.OpenScene(SceneID.Talk, talk);
        request.OnLoadEnd.AddListener(scene =>
        {
            if (scene == null || IsDestroyed)
                return;
            int at = m_parent_obj_list
                    .Children.ToList()
                    .FindIndex(child => child.GameObject.GetComponent<MenuMissionPlate>()?.MissionList?.missionId == wanted.missionId),
                count = m_parent_obj_list.ChildCount;
            if (at >= 0)
                button = m_parent_obj_list
                    .GetChild(at)
                    .GameObject.GetComponent<MenuMissionPlate>()!
                    .GetButtonObject(Protocol.Definitions.Button.FUNC_CHALLENGE);
            // 1 is the top of the list and 0 the bottom. The plate at index 3 of 5 gives 1 - 3/4 =
            // 0.25. A missing plate or a single child goes to the top, which also avoids dividing
            // by zero.
            m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with
            {
                Y = at < 0 || count <= 1 ? 1 : 1 - (float)at / (count - 1),
            };
        });
        request.AddFinishedEvent(_ =>
        {
            if (!IsDestroyed)
                MenuTutorialManager.InstantiateViewArrowObject(button, 1, 1);
        });
    }

    /// <summary>Leads home when a beginner's mission was achieved elsewhere; true when it does.</summary>
    public static bool CheckBeginnerMissionClear()
    {
        if (
            !CheckFlagMissionBeginner()
            || ExceptionBoardHolder.HasException
            || MenuTutorialManager.GetActiveTutorialId() > 0 // the lesson ends first
            || MenuPitboxMachineSlot.GetFacade()?.Manager is { IsInTheMiddle: true }
            || SceneStock.GetSceneObject(SceneID.Resident)?.FindFacade<MissionAchievementMonitor>()
                is not { NeedsBeginnerDialog: true } monitor
        )
            return false;
        int campaign = 0;
        // Messages are popped until one names a campaign; those whose id has no number are passed
        // over. Before the first map is cleared none are read.
        if (MenuWorldManager.CheckClearNormalWorldMap(Protocol.Definitions.World.MAIN_STORY_FIRST_MAP))
            while (campaign == 0 && monitor.PopBeginnerDialogToast() is { } toast)
                campaign = CampaignOf(toast.campaignTextId);
        // Whatever is left is thrown away, also when no campaign was found, so the same messages
        // don't lead home later.
        monitor.ClearBeginnerDialogToast();
        if (campaign == 0)
            return false;
        // Lies over the full screen until the scene change has been asked for two counts later,
        // and is then destroyed if it still exists.
        var cover = PartialTouchCover.Instantiate(new PartialTouchCover.ArgsForFullScreen());
        MenuUtility.WaitCount(2, () =>
        {
            PitBoxScene.ChangeScene(open_mission_campaign_id: campaign);
            EngineObject.Destroy(cover.OrNull()?.GameObject);
        });
        return true;
    }

    /// <summary>The number at the end of its text's id; 0 for none.</summary>
    internal static int CampaignOf(string? campaign_text_id)
    {
        // An id ending in "_12" gives 12. A null id, no underscore, one in first place, no number
        // after it, or a number below 1 all give 0, which callers read as none.
        int at = campaign_text_id?.LastIndexOf('_') ?? -1;
        return at >= 1 && int.TryParse(campaign_text_id![(at + 1)..], out int campaign) && campaign > 0 ? campaign : 0;
    }
}
