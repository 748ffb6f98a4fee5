/*
 * Fills in the home screen's labels, keys and badges from cached player data, the banner list and
 * the badge manager. UpdateViewFront draws what depends on the selected slot and the story's
 * progress; UpdateViewBack adds banners, badges and the texts that count down. Slot numbers run
 * through the machines first and then through the waiting kits, one place for each unit of
 * quantity, and SlotCount and KitOf both rest on that order. UpdateTimesLeft notes in
 * m_times_change_at when its texts next go stale, and KeepTimesUpToDate compares the clock with it
 * to refresh them without reopening the screen.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Badge;
using static Tavrin.Protocol.Definitions.Button;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// What the home screen shows: first what the player's own data says, then what the server has told of badges and banners.
public sealed partial class PitBoxScene
{
    /// <summary>
    /// FIRST_SIDE_STORY is subtracted from a side story's map id to pick its picture, so 1015 gives
    /// index 0 and 1016 gives index 1; the pictures must therefore stand in the order of the ids.
    /// </summary>
    private const int BeginnerMissionMapId = 1016,
        FIRST_SIDE_STORY = 1015;

    /// <summary>
    /// Parent of the racer's card. UpdateMyPlate looks for the card in its first child, so nothing
    /// else should be put before it.
    /// </summary>
    [SceneData]
    private RectTransform m_obj_mayplate = null!;

    [SceneData]
    private GameObject m_obj_raw_image = null!;

    [SceneData]
    private GameObject m_obj_button_build_machine = null!;

    [SceneData]
    private Image m_image_button_build_machine = null!;

    [SceneData]
    private Label m_text_kit = null!;

    [SceneData]
    private Label m_text_badge_present = null!;

    [SceneData]
    private Label m_text_badge_mission = null!;

    [SceneData]
    private GameObject m_obj_button_team = null!;

    [SceneData]
    private GameObject m_obj_badge_team = null!;

    [SceneData]
    private GameObject m_obj_badge_ugc = null!;

    [SceneData]
    private HomeBanner m_home_banner = null!;

    [SceneData]
    private GameObject m_obj_button_tuneup = null!;

    [SceneData]
    private GameObject m_obj_button_mission = null!;

    [SceneData]
    private GameObject m_obj_button_present = null!;

    [SceneData]
    private GameObject m_obj_button_season_cup = null!;

    [SceneData]
    private GameObject m_obj_button_world = null!;

    [SceneData]
    private GameObject m_obj_button_profile = null!;

    [SceneData]
    private GameObject m_obj_button_arrow_l = null!;

    [SceneData]
    private GameObject m_obj_button_arrow_r = null!;

    [SceneData]
    private GameObject m_obj_button_beginner = null!;

    [SceneData]
    private GameObject m_obj_button_comeback = null!;

    [SceneData]
    private ButtonEx m_button_esc = null!;

    [SceneData]
    private GameObject m_obj_badge_event_list = null!;

    [SceneData]
    private GameObject m_obj_world_next = null!;

    [SceneData]
    private Label m_text_world_won = null!;

    [SceneData]
    private UIImageContainer m_image_world_next_map = null!;

    [SceneData]
    private Label m_text_world_next_map_no = null!;

    /// <summary>
    /// These parts are switched on and off together, and show only while the stage number is above
    /// 0.
    /// </summary>
    [SceneData]
    private GameObject[] m_obj_world_next_stage_no = [];

    [SceneData]
    private Label m_text_world_next_stage_no = null!;

    /// <summary>Challenges that the next stage still waits for.</summary>
    [SceneData]
    private GameObject m_obj_world_next_challenge = null!;

    [SceneData]
    private Label m_text_world_next_challenge = null!;

    // The machine's own line
    [SceneData]
    private GameObject m_obj_machine = null!;

    [SceneData]
    private GameObject m_obj_button_ugc = null!;

    [SceneData]
    private GameObject m_obj_badge_reminder = null!;

    [SceneData]
    private Label m_text_season_cup = null!;

    [SceneData]
    private Label m_text_machine_no = null!;

    [SceneData]
    private Label m_text_machine_name = null!;

    [SceneData]
    private Label m_text_machine_score = null!;

    // Kits that wait to be built stand behind the machines, one place each.

    private static IEnumerable<Item> Kits =>
        UserDataHolder.ItemListUnopenedParts.Where(static item =>
            ItemID.GetSubCategory(item.itemId) == Definitions.Item.SUB_CATEGORY_UNOPENED_KIT
        );

    /// <summary>
    /// Kits count only while a machine slot is free, and then in full, so the result can exceed the
    /// slot maximum: with 2 machines, 4 slots and 3 kits it is 5. With 4 machines in 4 slots it is
    /// 4, however many kits wait.
    /// </summary>
    public static int SlotCount =>
        MenuUtility.GetMachineCount() < MenuUtility.GetMachineSlotMax()
            ? MenuUtility.GetMachineCount() + Kits.Sum(static kit => kit.quantity)
            : MenuUtility.GetMachineSlotMax();

    /// <summary>Why further kits can't be built yet, and from when on they can; empty when there is room for them.</summary>
    public static string WaitOfKits(int more)
    {
        // Waiting kits are counted as if they were built already. With 4 slots, 2 machines and 1
        // kit, one more makes 4 and still fits, while two more make 5 and need the notice. Zero or
        // fewer further kits need none.
        if (more <= 0 || MenuUtility.GetMachineCount() + Kits.Sum(static kit => kit.quantity) + more <= MenuUtility.GetMachineSlotMax())
            return "";
        // A level above 0 is named in the text as the one that brings the next slot; otherwise the
        // other text is used, which names no level.
        int level = UserDataHolder.UserInfo.Body.nextMachineSlotLevel;
        return level > 0 ? TextTable.GetText("TEXT_ID_UI_KIT_WAITS", level) : TextTable.GetText("TEXT_ID_UI_KIT_STAYS");
    }

    /// <summary>
    /// Turns a slot number into the kit standing there, or null for a machine's slot and for a
    /// place past the last kit. The maximum isn't checked here. With 2 machines and kits of
    /// quantity 2 and 1, slot 3 is place 1 and falls in the first kit (1 - 2 = -1), slot 4 is place
    /// 2 and falls in the second (2 - 2 = 0, then 0 - 1 = -1), and slot 5 gives null.
    /// </summary>
    public static Item? KitOf(int slot)
    {
        int place = slot - MenuUtility.GetMachineCount();
        if (place < 0)
            return null;
        foreach (Item kit in Kits)
            if ((place -= kit.quantity) < 0)
                return kit;
        return null;
    }

    private void UpdateViewFront()
    {
        UpdateMyPlate();
        int slot = MenuUtility.SelectMachineSlotIndex;
        // The arrows need something to turn to: more than one slot, and more than one machine or
        // kit in all.
        bool has_arrows = MenuUtility.GetMachineSlotMax() > 1 && MenuUtility.GetMachineCount() + Kits.Sum(static kit => kit.quantity) > 1;
        m_obj_button_arrow_l.SetActive(has_arrows);
        m_obj_button_arrow_r.SetActive(has_arrows);
        Item? kit = KitOf(slot);
        if (kit is not null)
            MenuUtility.LoadIconSprite(m_image_button_build_machine, kit.itemId, IconSpriteType.Large);
        // This label is written even when no kit is there, so that the name of a kit seen before
        // doesn't stay beside a machine.
        m_text_kit.ShowText(MenuUtility.GetItemName(kit?.itemId ?? 0) ?? "");
        m_obj_raw_image.SetActive(true);
        bool has_machine = MenuUtility.GetMachine(slot) is not null;
        // Build and tune-up exclude each other: the slot's machine alone decides, whether or not a
        // kit was found.
        m_obj_button_build_machine.SetActive(!has_machine);
        m_obj_button_tuneup.SetActive(has_machine);
        UpdateMachineLine(slot);
        UpdateViewWorldNext();
        MenuTutorialManager.UpdateViewLockObject(m_obj_button_team, HOME_TEAM);
        MenuTutorialManager.UpdateViewLockObject(m_obj_button_season_cup, HOME_GREAT_PRIZE);
        MenuTutorialManager.UpdateViewLockObject(m_obj_button_ugc, HOME_UGC);
        // One key is yellow: that of a kit, else the Season Cup, and the World before that is open.
        MenuTutorialManager.LookMain(m_obj_button_season_cup, has_machine);
        MenuTutorialManager.LookMain(m_obj_button_world, has_machine && MenuTutorialManager.CheckButtonLock(HOME_GREAT_PRIZE));
    }

    /// <summary>The racer's card changes the machine's name, too.</summary>
    private void UpdateNames()
    {
        UpdateMyPlate();
        UpdateMachineLine(MenuUtility.SelectMachineSlotIndex);
    }

    private void UpdateMyPlate()
    {
        // Player data may be missing here; the card then gets ids of 0 and an empty name instead
        // of failing.
        ApiTavrinResponseUserInfo? user = UserDataHolder.UserInfo.Body;
        UserDisplayData? shown = user?.userDisplayData;
        // A card that is already there is changed in place. Making a new one at each refresh would
        // stack cards under the same parent.
        if (m_obj_mayplate.ChildCount > 0 && m_obj_mayplate.GetChild(0).GetComponent<MyPlate>() is { } plate)
            plate.ChangeInfo(shown?.myPlateId ?? 0, shown?.trophyId ?? 0, user?.name ?? "");
        else
            MyPlate.Instantiate(new MyPlate.Arg(shown?.myPlateId ?? 0, shown?.trophyId ?? 0, user?.name ?? "", m_obj_mayplate));
    }

    /// <summary>
    /// Slots count from 0 but the player reads them from 1, so slot 0 is shown as number 1. Without
    /// a machine the whole line is hidden and its old texts are left as they are.
    /// </summary>
    private void UpdateMachineLine(int slot)
    {
        Protocol.Records.Machine? machine = MenuUtility.GetMachine(slot);
        m_obj_machine.SetActive(machine is not null);
        if (machine is null)
            return;
        m_text_machine_no.Text = (slot + 1).ToString();
        m_text_machine_name.Text = machine.name;
        m_text_machine_score.Text = MenuPitboxMachineSlot.ScoreOf(slot);
    }

    /// <summary>Stars or levels that a map of the story still has for those who have won all of them.</summary>
    private static RaceWorldAim? AimOnMap =>
        UserDataHolder.UserInfo.Body?.worldAim is { } aim && MenuWorldManager.IsNormal(aim.raceWorldMapId) ? aim : null;

    /// <summary>
    /// Shows either the next stage to race or, when the progress gives no map id above 0, a single
    /// line of text. The two objects are switched in opposition, so just one of them is visible.
    /// </summary>
    private void UpdateViewWorldNext()
    {
        MenuWorldManager.GetNormalWorldProgress(out int progress_no, out int map_id, out int stage_id);
        m_obj_world_next.SetActive(map_id > 0);
        m_text_world_won.GameObject.SetActive(map_id <= 0);
        if (map_id <= 0)
        {
            // The first case that fits wins: the name of a map still to come, then stars or levels
            // left on a normal map, then the fair's closing time, then the plain closing text. By
            // the fair's turn AimOnMap was null, so a worldAim that is present there belongs to a
            // map that isn't normal.
            string map = MenuWorldManager.GetNextStage().name;
            m_text_world_won.Text =
                map.Length > 0 ? TextTable.GetText("TEXT_ID_UI_WORLD_NEXT_MAP", map)
                : AimOnMap is { } aim
                    ? TextTable.GetText(
                        aim.isOfLevels ? "TEXT_ID_UI_WORLD_NEXT_LEVELS" : "TEXT_ID_UI_WORLD_NEXT_STARS",
                        MenuUtility.GetWorldMapNameText(aim.raceWorldMapId),
                        aim.progress.current,
                        aim.progress.all
                    )
                : Event(FAIR) is { } fair && UserDataHolder.UserInfo.Body?.worldAim is not null
                    ? TextTable.GetText("TEXT_ID_UI_WORLD_NEXT_FAIR", TimeLimit.GetTimeLimitText(fair.closedTime, flag_second: false))
                : "TEXT_ID_UI_WORLD_WON";
            return;
        }
        bool is_side_story = MenuWorldManager.IsSideStory(map_id);
        // A progress of 1 or less gives stage number 0, which below means that the number and its
        // parts are hidden.
        int map_no = MenuWorldManager.GetMapNo(map_id),
            stage_no = progress_no > 1 ? MenuWorldManager.GetStageNo(map_id, stage_id) : 0;
        // A map shows its picture or its number, never both: side stories have the picture, others
        // the number, if it is above 0.
        m_image_world_next_map.GameObject.SetActive(is_side_story);
        if (is_side_story)
            m_image_world_next_map.Index = map_id - FIRST_SIDE_STORY;
        m_text_world_next_map_no.GameObject.SetActive(!is_side_story && map_no > 0);
        m_text_world_next_map_no.Text = map_no.ToString();
        foreach (GameObject part in m_obj_world_next_stage_no)
            part.SetActive(stage_no > 0);
        m_text_world_next_stage_no.Text = stage_no.ToString();
        // Only a known stage can wait for challenges. The label then reads as done out of all,
        // such as 1/3.
        RaceWorldStageProgress? missing = stage_id > 0 ? UserDataHolder.UserInfo.Body?.nextNormalStageChallenge : null;
        m_obj_world_next_challenge.SetActive(missing is not null);
        m_text_world_next_challenge.Text = missing is null ? "" : $"{missing.current}/{missing.all}";
    }

    /// <summary>
    /// Needs m_home_banner to be set up first, as its view is refreshed here. It also runs again
    /// when the naming window reports back, and does nothing once the screen is destroyed.
    /// </summary>
    private void UpdateViewBack()
    {
        if (IsDestroyed)
            return;
        m_home_banner.UpdateView();
        m_obj_button_beginner.SetActive(MenuMissionManager.CheckFlagMissionBeginner());
        m_obj_button_comeback.SetActive(MenuMissionManager.CheckFlagMissionComeback());
        // For badges with a number the label's parent is the badge itself, so it is the parent
        // that gets switched; badges without a number pass null for the label.
        ShowBadge(HOME_MENU_PRESENT, m_text_badge_present.Transform.Parent?.GameObject, m_text_badge_present);
        ShowBadge(HOME_MISSION, m_text_badge_mission.Transform.Parent?.GameObject, m_text_badge_mission);
        ShowBadge(HOME_TEAM, m_obj_badge_team, count: null);
        ShowBadge(FOOTER_GREAT_PRIZE_UGC_MY_STATION, m_obj_badge_ugc, count: null); // the map marks the way on
        UpdateBadgeEventList();
        UpdateTimesLeft();
    }

    /// <summary>What the list of events says of a place, as long as it is on.</summary>
    private Banner? Event(string link)
    {
        // An event whose closing time equals the present second is already over. Without a banner
        // list the result is null, which callers treat as no such event, so their texts change
        // once the list arrives.
        long now = TimeUtility.GetNowUnixTime();
        return m_banner_list
            .OrNull()
            ?.List?.Find(banner =>
                banner.bannerType == Definitions.Banner.TYPE_NOTICE_LIST && banner.changeScene == link && banner.closedTime > now
            );
    }

    /// <summary>How many of his season races the player hasn't seen yet.</summary>
    private static string NewSeasonResults()
    {
        // Exists stops at the first badge that fits, so count holds that badge's text. The rule is
        // compared first to keep other badges from writing to count.
        string count = "";
        return Footer
            .BadgeManager.GetInstance()
            .GetBadgeData(FOOTER_GREAT_PRIZE_OFFICIAL_CUP, TimeUtility.GetNowUnixTime())
            .Exists(badge => badge.ruleId == RULE_NATIONAL_CAP_RESULT && Footer.BadgeManager.CheckBadgeFlagActive(badge, out count))
            ? count
            : "";
    }

    /// <summary>How long this week's course is raced, unless results wait, and the fair is open for those who have won all maps.</summary>
    private void UpdateTimesLeft()
    {
        long now = TimeUtility.GetNowUnixTime();
        // The next full minute or the next badge change, whichever is sooner. At 125 the minute
        // gives (2 + 1) * 60 = 180; at exactly 120 it also gives 180, so the minute's part always
        // lies ahead. A badge change at 150 would win over it.
        m_times_change_at = Math.Min((now / 60 + 1) * 60, Footer.BadgeManager.GetInstance().GetNextChange(now));
        m_text_season_cup.Text =
            NewSeasonResults() is { Length: > 0 } results ? TextTable.GetText("TEXT_ID_UI_SEASON_CUP_RESULTS", results)
            : Event("season_cup") is { } cup
                ? TextTable.GetText("TEXT_ID_UI_SEASON_CUP_LEFT", TimeLimit.GetTimeLimitText(cup.closedTime, flag_second: false))
            : "TEXT_ID_UI_SEASON_CUP";
        m_obj_badge_reminder.SetActive(!MenuTutorialManager.CheckBeginner() && HasReminder());
        // The World line can hold the fair's remaining time, which ages like the Season Cup's.
        UpdateViewWorldNext();
    }

    /// <summary>
    /// Unix time in seconds from which the texts count as stale. It starts at 0, so a check before
    /// the first UpdateTimesLeft refreshes at once.
    /// </summary>
    private long m_times_change_at;

    /// <summary>Who leaves the game at home reads the right day when he comes back, and hears of a race that has run meanwhile.</summary>
    private void KeepTimesUpToDate()
    {
        if (TimeUtility.GetNowUnixTime() >= m_times_change_at)
            UpdateTimesLeft();
    }

    /// <summary>Something that waits for this player; what is always worth doing needs no mark.</summary>
    private static bool HasReminder()
    {
        List<Reminder> reminders = [];
        MenuReminderManager.SetupReminderList(ref reminders);
        // One fitting reminder is enough. The pattern also fails for a reminder whose master is
        // null, so that one puts up no mark.
        return reminders.Exists(static reminder =>
            MenuReminderManager.GetReminderMaster(reminder.reminderId)
                is {
                    reminderType: Definitions.Reminder.REMINDER_TYPE_TERMS,
                    reminderRuleId: > 0 and not Definitions.Reminder.REMINDER_RULE_BEGINNER_MISSION
                }
        );
    }

    /// <summary>
    /// Shows the badge if the button has at least one active badge entry, with the text of the
    /// first such entry. Beginners see none, and for them the badge manager isn't even asked.
    /// </summary>
    private static void ShowBadge(int button_id, GameObject? badge, Label? count)
    {
        string text = "";
        bool is_shown =
            !MenuTutorialManager.CheckBeginner()
            && Footer
                .BadgeManager.GetInstance()
                .GetBadgeData(button_id, 0)
                .Exists(one => Footer.BadgeManager.CheckBadgeFlagActive(one, out text));
        // The check may have written text for an entry that then proved inactive, so text counts
        // only when is_shown is true.
        badge.OrNull()?.SetActive(is_shown);
        if (count.IsAlive())
            count.Text = is_shown ? text : "";
    }

    /// <summary>
    /// Depends on the banner list, so it is called again when a new list arrives as well as from
    /// UpdateViewBack.
    /// </summary>
    private void UpdateBadgeEventList() =>
        m_obj_badge_event_list.SetActive(
            !MenuTutorialManager.CheckBeginner() && NextBanner(Definitions.Banner.TYPE_NOTICE_LIST) is not null
        );

    /// <summary>Speech balloons that the game puts on the footer itself.</summary>
    private static void SetupLocalBadge()
    {
        // The manager is a shared instance, so balloons are removed as well as added: one put up
        // on an earlier visit has to go once its reason is gone. Gather calls this before it
        // requests the badge list.
        var badges = Footer.BadgeManager.GetInstance();
        if (MenuWorldManager.CheckClearNormalWorldMap(BeginnerMissionMapId))
            badges.RemoveLocalBadgeData(FOOTER_GREAT_PRIZE_WORLD, RULE_SIMPLE_EVENT);
        else
            badges.AddLocalBadgeData(Footer.BadgeManager.CreateBalloonInfoMittion(FOOTER_GREAT_PRIZE_WORLD));
        if (CacheDataHolder.UgcStationNoticeEvent.HasInResultEvent(TimeUtility.GetNowUnixTime()))
            badges.AddLocalBadgeData(Footer.BadgeManager.CreateBalloonInfoTimeAttackResult(FOOTER_GREAT_PRIZE_UGC));
        else
            badges.RemoveLocalBadgeData(FOOTER_GREAT_PRIZE_UGC, RULE_TIME_ATTACK_RANKING_RESULT_UNCONFIRMED);
    }
}
