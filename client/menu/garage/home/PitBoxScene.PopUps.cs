using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Badge;

namespace Tavrin.Client.Menu;

// What the player has to see on coming home, one thing after the other. Each step either opens something and goes on when that has
// closed, or passes on at once. A step that leads to another screen ends the chain; the next visit begins it anew. Of new draws, the week's
// news and notices one kind comes at a visit, as after some time away there would be more than anybody reads.
public sealed partial class PitBoxScene
{
    private const int TUTORIAL_GRADUATION = 4010200,
        TUTORIAL_STRENGTHEN_BEGIN = 4002500,
        TUTORIAL_STRENGTHEN = 4002600,
        TUTORIAL_LATER = 4009000,
        TUTORIAL_KIT_1 = 5000100,
        TUTORIAL_KIT_2 = 5000200;

    private const string NEWS = "News";

    private bool m_awaits_invitation,
        m_has_announced,
        m_flag_open_mission,
        m_is_day_known;
    private SelectDialog? m_notification_dialog;

    /// <summary>The screen may have gone while something was open over it.</summary>
    private void Then(Action step)
    {
        if (!IsDestroyed)
            step();
    }

    /// <summary>The banners may still be on their way, the player may have opened something in the meantime, and a refusal of the step before
    /// is read first.</summary>
    private void WhenThereIsNews(Action step)
    {
        if (IsReady())
            step();
        else
            StartRoutine(Wait());

        bool IsReady() => !m_is_waiting_for_banners && SceneStock.IsActiveScene(SceneID.Pitbox) && !DialogRoot.IsBelowMessage;

        IEnumerator Wait()
        {
            while (!IsReady())
                yield return null;
            step();
        }
    }

    private void SetupBadge(int open_mission_campaign_id)
    {
        m_footer.OrNull()?.UpdateView();
        if (MenuTutorialManager.CheckBeginner())
        {
            SetupTutorial();
            return;
        }
        bool is_taught =
            !MenuTutorialManager.CheckClear(TUTORIAL_GRADUATION)
            && MenuTutorialManager.ExecuteTutorial(
                (_, _, _, _) =>
                    MenuTutorialManager.ClearTutorial(is_cleared =>
                    {
                        if (is_cleared)
                            Then(() => SetupBadge(open_mission_campaign_id));
                    }),
                search_start_tutorial_id: TUTORIAL_GRADUATION
            );
        if (!is_taught)
            SetupAutoOpenMissionBeginer(open_mission_campaign_id);
    }

    private void SetupAutoOpenMissionBeginer(int campaign_id)
    {
        if (campaign_id < 0)
            OnCloseAutoOpenMissionBeginner(false);
        else
            MenuMissionTop.OpenSceneByCampaignId(
                campaign_id,
                is_cleared => MenuUtility.WaitCount(1, () => Then(() => OnCloseAutoOpenMissionBeginner(is_cleared))),
                flag_beginner: true,
                flag_side_select: true
            );
    }

    private void OnCloseAutoOpenMissionBeginner(bool is_cleared)
    {
        OnCloseMission(is_cleared);
        MenuMissionManager.ForgetFirstSteps();
        UserDataHolder.UserInfo.IsDayChanged = false;
        m_is_day_known = true;
        if (LoginBonusBadge is not { } badge)
        {
            SetupNotificationDemo();
            return;
        }
        SetupLoginBonus(badge.option);
        UgcUtility.IsTodaysFirstTransition = true;
        MenuReminderManager.ResetDailyCache();
    }

    /// <summary>An answer to a window over home has told that a new day has begun: who leaves after it has his gift of the day,
    /// too.</summary>
    [CalledOnSceneFront]
    private void OnFront()
    {
        if (m_is_day_known && UserDataHolder.UserInfo.IsDayChanged)
            StartRoutine(GreetAgain());
    }

    /// <summary>Who waits at home for the new day is greeted when it begins; marks and banners come and go with the hours.</summary>
    protected override void OnNewHour()
    {
        m_footer.OrNull()?.UpdateView();
        UpdateViewBack();
        if (UserDataHolder.UserInfo.IsDayChanged)
            OnFront();
        else if (m_banner_list is { IsUpToDate: false } banners)
            AskForBanners(banners);
    }

    /// <summary>Only when home is at rest: the window may have led on to another screen.</summary>
    private IEnumerator GreetAgain()
    {
        const int FRAMES_AT_REST = 10;
        for (int frames = 0; frames < FRAMES_AT_REST; frames++)
        {
            yield return null;
            if (!SceneStock.IsActiveScene(SceneID.Pitbox) || m_scene_object.IsLeaving)
                yield break;
            if (SceneStock.IsClosingScene || SceneStock.IsLoadingScene || HTTPQueue.IsServerResponse)
                frames = 0;
        }
        m_scene_object.LeaveBehindPicture(static () => ChangeScene(flag_force_request_banner_list: true));
    }

    private static Badge? LoginBonusBadge =>
        Footer.BadgeManager.GetInstance().GetBadgeData(Definitions.Button.FOOTER_HOME, RULE_RECEIVE_LOGIN_BONUS, 0);

    /// <summary>The day's gifts hide all of home: its machine may come meanwhile.</summary>
    private bool BeginsWithGifts =>
        m_open_mission_campaign_id < 0
        && !m_flag_rename_machine
        && !MenuTutorialManager.CheckBeginner()
        && MenuTutorialManager.CheckClear(TUTORIAL_GRADUATION)
        && LoginBonusBadge is not null;

    private void SetupLoginBonus(List<long> option)
    {
        MenuLoginBonusTop.OpenScene(() => Then(Received), option);

        void Received() =>
            Footer
                .BadgeManager.GetInstance()
                .RequestBadgeList(m_scene_object, [RULE_PRESENT_NOT_RECEIVED_COUNT], _ => Then(() =>
                    {
                        m_footer.OrNull()?.UpdateView();
                        UpdateViewBack();
                        Footer.BadgeManager.GetInstance().RemoveBadgeData(Definitions.Button.FOOTER_HOME, RULE_RECEIVE_LOGIN_BONUS);
                        m_flag_open_mission = true;
                        SetupNotificationDemo();
                    }));
    }

    private readonly HashSet<Banner> m_announced_draws = [];

    /// <summary>Each new draw is announced once. One that the server refused to tell of has its turn at the next visit.</summary>
    private void SetupNotificationDemo() => WhenThereIsNews(AnnounceDraw);

    private void AnnounceDraw()
    {
        if (NextBanner(Definitions.Banner.TYPE_NOTICE_LOTTERY, m_announced_draws) is { } banner)
        {
            m_announced_draws.Add(banner);
            MenuPitboxNotificationDemo.OpenScene(m_manager, banner, () =>
            {
                m_has_announced |= !CacheDataHolder.NotificationDialogHistory.IsShow(banner); // or it was refused
                SceneStock.GetSceneObject(SceneID.NotificationDemo)?.CloseBehindPicture(() => Then(SetupNotificationDemo));
            });
            return;
        }
        SaveHistory();
        if (!m_has_announced && NewsOfThisWeek is { } news)
            SetupInfomation(news);
        else
            SetupInvalidMachine();
    }

    /// <summary>The page changes with the list of events, once a week. None when it was read, and none for beginners, as most of what it
    /// tells of is still locked.</summary>
    private Banner? NewsOfThisWeek
    {
        get
        {
            if (!MenuWorldManager.CheckClearNormalWorldMap(Definitions.World.MAIN_STORY_FIRST_MAP))
                return null;
            long now = TimeUtility.GetNowUnixTime();
            Banner? week = m_banner_list
                .OrNull()
                ?.List?.Find(banner => banner.bannerType == Definitions.Banner.TYPE_NOTICE_LIST && HomeBanner.IsOpen(banner, now));
            if (week is null)
                return null;
            Banner news = new()
            {
                image = NEWS,
                openedTime = week.openedTime,
                closedTime = week.closedTime,
            };
            return CacheDataHolder.NotificationDialogHistory.IsShow(news) ? news : null;
        }
    }

    private void SetupInfomation(Banner news)
    {
        m_has_announced = true;
        CacheDataHolder.NotificationDialogHistory.Add(news);
        SaveHistory();
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.Information).AddFinishedEvent(_ => Then(() => StartRoutine(GoOn())));

        // A line of the news leads elsewhere, or to a word on why it doesn't yet.
        IEnumerator GoOn()
        {
            do yield return null;
            while (DialogRoot.HasDialog);
            if (!m_scene_object.IsLeaving)
                SetupInvalidMachine();
        }
    }

    private void SetupInvalidMachine()
    {
        bool has_no_chassis =
            !MenuTutorialManager.CheckBeginner()
            && MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex)?.machinePartsSettingList is { } parts
            && !parts.Exists(static setting => setting.positionId == Definitions.PositionId.CHASSIS);
        if (has_no_chassis)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_CONFIRM_INVALID_MACHINE_SETTING", () => Then(OpenTuneUp));
        else
            SetupTutorial();
    }

    private void SetupTutorial()
    {
        MenuTutorialManager.BeginAgainAtHome();
        if (MenuTutorialManager.GetActiveTutorialId() > 0)
            return;
        if (!MenuTutorialManager.CheckBeginner())
            TrackingWrapper.ClearedTutorial();
        else if (MenuTutorialManager.GetNextStartScene() is { } next && next.startScene != Footer.GetSceneName(SceneID.Pitbox))
        {
            Footer.ChangeScene(next.startScene);
            return;
        }
        if (MenuTutorialManager.CheckClear(TUTORIAL_STRENGTHEN_BEGIN) && !MenuTutorialManager.CheckClear(TUTORIAL_STRENGTHEN))
            MenuUtility.WaitSynchronizeItem(m_scene_object, Definitions.Item.CATEGORY_PARTS, flag_set_dirty: false, () => Then(() =>
                {
                    if (MenuUpgradeList.CheckTutorialBeginnerStrengthen(flag_check_other_slot: true, out int slot))
                    {
                        MenuUtility.SelectMachineSlotIndex = slot;
                        Footer.ChangeScene(Footer.SceneNameType.UpgradeSlot, param1: Definitions.PositionId.MOTOR);
                    }
                    else
                        Teach();
                }));
        else
            Teach();

        void Teach()
        {
            if (!ExecuteTutorial())
                SetupFriendMatch();
        }
    }

    /// <summary>Shows the lesson that is due here, if there is one.</summary>
    private bool ExecuteTutorial() =>
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                if (IsDestroyed)
                    return;
                MenuTutorialManager.InstantiateViewArrowObject(GetButtonObject(button_id), arrow_position, arrow_type, () =>
                    Then(() => ExecuteTutorial())
                );
                if (MenuTutorialManager.GetActiveTutorialId() is TUTORIAL_KIT_1 or TUTORIAL_KIT_2)
                    MenuPitboxSelectKit.ChangeScene(MenuPitboxSelectKit.SceneType.PitboxSelectKit, 0);
                else
                    MenuTutorialManager.ClearTutorial(is_cleared =>
                        Then(() =>
                        {
                            if (!is_cleared)
                                return;
                            SetupBadge(NONE);
                            UpdateViewFront();
                            UpdateViewBack();
                        })
                    );
            },
            ignore_tutorial_id_list: MenuTutorialManager.CheckClear(TUTORIAL_LATER) ? [] : [TUTORIAL_LATER]
        );

    /// <summary>A friend's link has opened the game, or came since.</summary>
    public static bool IsInvited => !MenuTutorialManager.CheckBeginner() && UserDataHolder.UserInfo.GetInvitedRoomNo() is not null;

    private void SetupFriendMatch()
    {
        m_awaits_invitation = !IsInvited;
        if (!m_awaits_invitation)
            MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.FriendMatch);
        else if (m_has_announced)
            SetupOpenBeginnerMission();
        else
            SetupNotice();
    }

    private void SetupNotice()
    {
        if (!IsDestroyed && !ExceptionBoardHolder.HasException)
            WhenThereIsNews(TellNotice);
    }

    private void TellNotice()
    {
        if (NextBanner(Definitions.Banner.TYPE_NOTICE, m_shown_notices) is not { } banner)
        {
            SaveHistory();
            SetupOpenBeginnerMission();
            return;
        }
        m_shown_notices.Add(banner);
        Sprite? picture = null;
        Fetch(needs => needs.Answer((Action done) => MenuUtility.LoadHomeBannerCreativeSprite(image: null, banner.image, loaded =>
                        {
                            picture = loaded;
                            done();
                        })), () => ShowNotice(banner, SceneStock.IsActiveScene(SceneID.Pitbox) ? picture : null));
    }

    private void ShowNotice(Banner banner, Sprite? picture) =>
        m_notification_dialog = MenuPitboxNotificationDialog.Instantiate(
            new MenuPitboxNotificationDialog.Arg
            {
                Banner = banner,
                Picture = picture,
                Parent = DialogRoot.GetInstance?.RectTransform,
                OnFinished = () =>
                {
                    m_notification_dialog = null;
                    SetupNotice();
                },
                OnChangeScene = static link =>
                {
                    if (!ExceptionBoardHolder.HasException)
                        Footer.ChangeScene(link);
                },
                OnChooseDontShowToday = () => CacheDataHolder.NotificationDialogHistory.Add(banner),
            }
        );

    private readonly HashSet<Banner> m_shown_notices = [];

    /// <summary>The next one that is on now and that the player hasn't seen.</summary>
    private Banner? NextBanner(int banner_type, HashSet<Banner>? but = null)
    {
        long now = TimeUtility.GetNowUnixTime();
        return m_banner_list
            .OrNull()
            ?.List?.Find(banner =>
                banner.bannerType == banner_type
                && but?.Contains(banner) != true
                && CacheDataHolder.NotificationDialogHistory.IsShow(banner)
                && HomeBanner.IsOpen(banner, now)
            );
    }

    private static void SaveHistory()
    {
        CacheDataNotificationDialogHistory history = CacheDataHolder.NotificationDialogHistory;
        if (!history.IsDirty)
            return;
        history.DiscardExpiredData();
        history.Save();
        history.IsDirty = false;
    }

    private void SetupOpenBeginnerMission()
    {
        if (!m_flag_open_mission)
            return;
        m_flag_open_mission = false;
        if (MenuMissionManager.CheckFlagMissionBeginner())
            MenuMissionTop.OpenScene(
                is_cleared =>
                    Then(() =>
                    {
                        OnCloseMission(is_cleared);
                        SetupPromotionRaceVoiceDialog();
                    }),
                0,
                menu_mission_manager: null,
                flag_beginner: true
            );
    }

    /// <summary>Players from before the second announcer are asked once whom they want to hear.</summary>
    private static void SetupPromotionRaceVoiceDialog()
    {
        if (LocalData.GetInstance() is not { IsPromotionRaceVoice: false } settings)
            return;
        settings.IsPromotionRaceVoice = true;
        LocalData.Save();
        MenuUtility.LoadHomeBannerCreativeSprite(image: null, "info_top_300034", sprite =>
        {
            SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
                "TEXT_ID_RACE_VOICE_PROMOTION_TITLE",
                "TEXT_ID_OK",
                () => Choose(VoiceType.KV_HERALD),
                "TEXT_ID_CANCEL",
                () => Choose(VoiceType.MC_ORVEK)
            );
            dialog.OrNull()?.AddPartsObj(MenuUtility.InstantiateTextLeftLayout("TEXT_ID_RACE_VOICE_PROMOTION"));
            if (sprite != null)
                dialog.OrNull()?.AddPartsObj(ImageLayout.Instantiate(new ImageLayout.Arg(Parent: null, sprite, OnClicked: null)));
        });

        void Choose(VoiceType voice)
        {
            settings.VoiceType = voice;
            LocalData.Save();
        }
    }
}
