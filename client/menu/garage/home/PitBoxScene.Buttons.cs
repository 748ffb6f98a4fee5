/*
 * Handles the taps on the home screen's keys and the turning from one machine slot to the next.
 * Handlers commonly go through Decide, which checks the tutorial lock and plays the sound, and
 * then change the scene or open one over home. Where closing such a scene matters, a callback
 * refreshes names, badges or marks afterwards. Slots hold the built machines first and the
 * unopened kits after them; OpenKit asks before it leads on to the choice of a kit. Scene object,
 * manager, banner list and the Then guard are shared with the rest of PitBoxScene.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Button;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

public sealed partial class PitBoxScene
{
    /// <summary>
    /// NONE is passed to SetupBadge as a campaign id; being below 0, it makes that step open no
    /// mission screen.
    /// </summary>
    private const int NORMAL_WORLD = 1,
        NONE = -1;
    /// <summary>
    /// Serves both as the key for Event and as the link given to Footer.ChangeScene.
    /// </summary>
    private const string FAIR = "world_event";

    private bool Decide(int button_id, int sound)
    {
        // An id of 0 skips the lock check, so the result is then true and callers passing 0 can
        // ignore it. A locked key returns false before the sound.
        if (button_id > 0 && MenuTutorialManager.OnClickedButtonLock(button_id))
            return false;
        SoundUtility.PlayMenuSE(sound);
        return true;
    }

    public void OnClickButtonOption()
    {
        Decide(0, OutGame_SE.Menu_General_Normal_Decide);
        m_scene_object.OpenScene(SceneID.OptionTop).AddFinishedEvent(_ => UpdateNames());
    }

    public void OnClickButtonReminder()
    {
        Decide(0, OutGame_SE.Menu_General_Normal_Decide);
        MenuReminderTop.OpenScene();
    }

    public void OnClickButtonInfo() => OpenPage(URLList.Destination.Information);

    public void OnClickButtonWeb() => OpenPage(URLList.Destination.HowToIndex);

    private void OpenPage(URLList.Destination page)
    {
        Decide(0, OutGame_SE.Menu_General_Normal_Decide);
        m_scene_object.OpenScene(SceneID.WebView, page);
    }

    public void OnClickButtonPresent()
    {
        if (Decide(0, OutGame_SE.Menu_General_Normal_Decide))
            m_scene_object.ChangeScene(SceneID.Present);
    }

    public void OnClickButtonMission()
    {
        if (Decide(0, OutGame_SE.Menu_General_Normal_Decide))
            m_scene_object.OpenScene(SceneID.MissionList, (Action<bool>)OnCloseMission);
    }

    public void OnClickButtonTeam()
    {
        if (Decide(HOME_TEAM, OutGame_SE.Menu_General_Normal_Decide))
            MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
    }

    public void OnClickButtonMissionBeginner() =>
        MenuMissionTop.OpenScene(OnCloseMission, 0, menu_mission_manager: null, flag_beginner: true);

    public void OnClickButtonMissionComeback() =>
        MenuMissionTop.OpenScene(OnCloseMission, select_index: 0, menu_mission_manager: null, flag_beginner: false, flag_comeback: true);

    public void OnClickButtonFriendInvite() => m_scene_object.OpenScene(SceneID.OptionInviteTop);

    /// <summary>With a mission cleared, the number of waiting rewards has changed.</summary>
    public void OnCloseMission(bool flag_cleared_mission)
    {
        // The refresh may outlast the screen; Then drops the redraw if home has been destroyed by
        // that time.
        if (flag_cleared_mission)
            MenuMissionManager.RefreshMarks(() => Then(UpdateViewBack));
    }

    public void OnClickButtonSetting()
    {
        // The tune-up screen is handed this manager, so without one nothing happens, not even the
        // sound.
        if (m_manager is null)
            return;
        ModelCourse.OrNull()?.SetCourseFlagActive(false);
        Decide(0, OutGame_SE.Menu_Tune_Up_Decide);
        OpenTuneUp();
    }

    /// <summary>
    /// Also called from the message about a machine without a chassis, so the sound and the hiding
    /// of the course are left to the key's handler.
    /// </summary>
    private void OpenTuneUp() =>
        MenuTuneUpSetting.ChangeScene(
            m_manager,
            flag_preview: false,
            prev_manager: null,
            flag_open_status: false,
            selected_style_condition_index: 0,
            (int)SceneID.Pitbox
        );

    /// <summary>Once the main maps are won, the key names a map or the fair, and leads there.</summary>
    public void OnClickButtonWorld()
    {
        if (!Decide(HOME_WORLD, OutGame_SE.Menu_General_Final_Decide))
            return;
        // The first case that fits decides. A main map still to be won leaves the name empty;
        // after that come the next stage's link, the map aimed at (a raceWorldMapId of 7 gives
        // "world_7") and the fair, if its event is there.
        MenuWorldManager.GetNormalWorldProgress(out _, out int unwon_map_id, out _);
        string next =
            unwon_map_id > 0 ? ""
            : MenuWorldManager.GetNextStage().link is { Length: > 0 } map ? map
            : AimOnMap is { } aim ? $"world_{aim.raceWorldMapId}"
            : Event(FAIR) is null ? ""
            : FAIR;
        // An empty name and a refused change of scene both fall back to the map selection, so the
        // key still leads somewhere.
        if (next.Length == 0 || !Footer.ChangeScene(next))
            MenuWorldSelectMap.ChangeScene(manager: null, unlock_map_id_list: null, NORMAL_WORLD);
    }

    public void OnClickButtonWorldNextStage()
    {
        // Asks for the lock directly, as Decide would play its sound before it is known whether
        // there is a stage to go to. A map id below 1 ends the tap silently.
        if (MenuTutorialManager.OnClickedButtonLock(HOME_WORLD))
            return;
        MenuWorldManager.GetNormalWorldProgress(out int progress_no, out int map_id, out int stage_id);
        if (map_id < 1)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        MenuWorldSelectMap.ChangeSceneWithProgressNo(manager: null, progress_no, map_id, stage_id);
    }

    public void OnClickButtonUgc()
    {
        if (Decide(HOME_UGC, OutGame_SE.Menu_General_Final_Decide))
            Footer.ChangeScene("ugc_home_station");
    }

    public void OnClickButtonSeasonCup()
    {
        if (Decide(HOME_GREAT_PRIZE, OutGame_SE.Menu_General_Final_Decide))
            MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup);
    }

    public void OnClickedButtonTopBanner()
    {
        Decide(0, OutGame_SE.Menu_General_Normal_Decide);
        // An outdated list is asked for again before the events open; if there is no list at all,
        // they open at once with null.
        if (m_banner_list is { IsUpToDate: false } list)
            Fetch(needs => needs.Answer((Action<bool> answer) => AskForBanners(list, answer)), OpenEvents);
        else
            OpenEvents();

        // Reads the field when it runs, not the list captured above, so it passes on whatever the
        // field holds after the fetch.
        void OpenEvents() =>
            m_scene_object.OpenScene(SceneID.TopBanner, m_banner_list.OrNull()?.List).AddFinishedEvent(_ => UpdateBadgeEventList());
    }

    public void OnClickButtonUser()
    {
        Decide(0, OutGame_SE.Menu_General_Normal_Decide);
        MenuProfileCard
            .OpenSceneMyProfile(null)
            ?.AddFinishedEvent(_ =>
            {
                UpdateNames();
                // The lesson starts only after this wait, and home may be gone by then, hence the
                // check inside. If no profile scene was opened, none of this runs.
                MenuUtility.WaitCount(1, () =>
                {
                    if (!IsDestroyed)
                        ExecuteTutorial();
                });
            });
    }

    // Machines side by side

    public void OnClickedButtonArrowL() => Turn(-1);

    public void OnClickedButtonArrowR() => Turn(1);

    private void Turn(int way)
    {
        int count = SlotCount;
        if (m_manager is null || ModelMachine == null || count < 1)
            return;
        // Wraps at both ends: with four slots, 3 + 1 leads to 0 and 0 - 1 leads to 3. The check
        // for at least one slot matters here, as with none the step to the left would give -1.
        int slot = MenuUtility.SelectMachineSlotIndex + way;
        ShowSlot(
            slot < 0 ? count - 1
                : slot >= count ? 0
                : slot,
            force: false
        );
        UpdateViewFront();
        UpdateViewBack();
    }

    public void OnClickButtonBuildMachine()
    {
        // how full the part box is, home doesn't need to know otherwise
        if (KitOf(MenuUtility.SelectMachineSlotIndex) is { } kit)
            MenuUtility.WaitSynchronizeItem(m_scene_object, Definitions.Item.CATEGORY_PARTS, flag_set_dirty: false, () => OpenKit(kit));
    }

    private void OpenKit(Item kit)
    {
        // Remembered when the question is asked, so that the answer still means this kit if the
        // selection has changed since.
        int slot = MenuUtility.SelectMachineSlotIndex;
        // If this check fails, the method ends before the question is put.
        if (
            !MenuUtility.CheckOpenQivCount([
                new ConsumeItem
                {
                    itemId = kit.itemId,
                    rarity = kit.rarity,
                    consumeQuantity = 1,
                },
            ])
        )
            return;
        SelectDialog? question = MenuUtility.InstantiateConfirmItemList(
            "TEXT_ID_CONFIRM_OPEN",
            [
                new SimpleItem
                {
                    itemId = kit.itemId,
                    quantity = 1,
                    rarity = kit.rarity,
                },
            ],
            "TEXT_ID_OK",
            () =>
            {
                SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
                // Kits are numbered from 0 behind the machines: with three machines, slot 4 is kit
                // 4 - 3 = 1, the second one. Both numbers must count slots the same way, or
                // another kit would be opened.
                MenuPitboxSelectKit.ChangeScene(MenuPitboxSelectKit.SceneType.PitboxBuildKit, slot - MenuUtility.GetMachineCount());
            },
            "TEXT_ID_CANCEL",
            on_close: null,
            title: "TEXT_ID_OPEN"
        );
        // The dialog may not have come up, in which case there is nothing to set.
        question.OrNull()?.TakeReturn();
    }

    /// <summary>What lessons point at.</summary>
    private GameObject? GetButtonObject(int button_id) =>
        button_id switch
        {
            HOME_MENU_PRESENT => m_obj_button_present,
            HOME_MISSION => m_obj_button_mission,
            HOME_TEAM => m_obj_button_team,
            HOME_GREAT_PRIZE => m_obj_button_season_cup,
            HOME_WORLD => m_obj_button_world,
            HOME_MACHINE_SETTING => m_obj_button_tuneup,
            HOME_PROFILE => m_obj_button_profile,
            < HOME_MENU => m_footer.OrNull()?.GetButtonObject(button_id),
            _ => null,
        };
}
