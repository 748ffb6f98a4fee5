/*
 * Shows one race of a station, or the event on it, and leads from there into racing. OpenScene
 * packs its arguments into an Opening; Gather unpacks it into the fields and draws with
 * updateView, and Setup waits for the opening animation before it shows the scrolled rows and
 * starts the tutorial. OnUpdate compares PhaseOf with m_phase and redraws when an event moves on,
 * so updateView must store the phase that it draws. The detail key brings the rules and ranking
 * rewards, which are kept for the next click and, as far as the rules go, for the owner battle.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

/// <summary>A station's race or the event held on it: the door into racing there.</summary>
[SceneBehaviour]
public sealed partial class UgcRaceInfoScene : MenuScreen
{
    private const string AnimeNameOpen = "CM_Dialog_In";
    /// <summary>
    /// The stamina shown as the price when the race has no event price. The note about the cost
    /// also measures against it.
    /// </summary>
    private const int BATTLE_USE_STAMINA = 8;

    [SceneData]
    private Image m_image_thumbnail = null!;

    [SceneData]
    private UIImageContainer m_time_attack_balloon = null!;

    [SceneData]
    private Label m_race_name_text = null!;

    [SceneData]
    private GameObject m_race_period_obj = null!;

    [SceneData]
    private UIImageContainer m_race_phase_obj = null!;

    [SceneData]
    private Label m_race_period_text = null!;

    [SceneData]
    private Label m_race_remain_text = null!;

    [SceneData]
    private GameObject m_exist_regulation_obj = null!;

    [SceneData]
    private GameObject m_stars = null!;

    [SceneData]
    private Label m_nice_count_text = null!;

    [SceneData]
    private Label m_race_count_text = null!;

    [SceneData]
    private Label m_finish_rate_text = null!;

    [SceneData]
    private Label m_record_time_text = null!;

    [SceneData]
    private Label m_record_name_text = null!;

    [SceneData]
    private Label m_event_overview_text = null!;

    [SceneData]
    private GameObject m_event_overview_obj = null!;

    [SceneData]
    private Label m_race_overview_text = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private RectTransform m_gats_parent = null!;

    [SceneData]
    private GameObject m_ranking_button = null!;

    [SceneData]
    private Label m_info_dialog_button_text = null!;

    [SceneData]
    private GameObject m_top_time_attack_obj = null!;

    [SceneData]
    private Label m_time_attack_time_text = null!;

    [SceneData]
    private GameObject m_obj_button_entry = null!;

    [SceneData]
    private Label m_entry_text = null!;

    [SceneData]
    private GameObject m_obj_button_back = null!;

    [SceneData]
    private Label m_obj_consume_attention = null!;
    private UgcRaceInfo? m_ugc_race_info;
    private CourseRecord? m_course;
    private bool m_flag_owner,
        m_flag_race_result_owner_battle;
    private int m_bonus_count;
    private GatsLayout? m_cost;
    /// <summary>
    /// The phase that is drawn now: (false, 0) for a plain race, otherwise true with the end of the
    /// event's current stretch.
    /// </summary>
    private (bool IsEvent, long End) m_phase;
    /// <summary>
    /// Null until the detail dialog has brought them. The owner battle takes them along if they are
    /// there.
    /// </summary>
    private List<RaceRegulationDetail>? m_regulation_details;
    private List<RaceRegulationEffect>? m_regulation_effects;
    private ApiTavrinResponseUgcTimeAttackRankingRemunerationContent? m_ranking_reward;

    protected override string StateIn => AnimeNameOpen;
    protected override bool HasBackGround => false;

    /// <summary>
    /// Gather unpacks this by position. IsOwner and IsAfterOwnerBattle are both bool, so swapping
    /// them in one place only would still compile.
    /// </summary>
    private sealed record Opening(UgcRaceInfo? Race, CourseRecord? Course, bool IsOwner, int BonusCount, bool IsAfterOwnerBattle);

    /// <param name="flag_owner">The race has an event that runs now; it is shown as one until its results are gone.</param>
    public static SceneRequest? OpenScene(
        UgcRaceInfo? race,
        CourseRecord? course,
        bool flag_owner,
        int bonus_count,
        bool flag_race_result_owner_battle
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(SceneID.UgcRaceInfo, new Opening(race, course, flag_owner, bonus_count, flag_race_result_owner_battle));

    public static UgcRaceInfoScene? GetFacade() => SceneStock.GetSceneObject(SceneID.UgcRaceInfo)?.FindFacade<UgcRaceInfoScene>();

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Without an Opening the fields keep their values, and the screen draws the same race
        // again.
        if (arg.FirstOrDefault() is Opening opening)
            (m_ugc_race_info, m_course, m_flag_owner, m_bonus_count, m_flag_race_result_owner_battle) = opening;
        // Stays hidden until SetCourseThumbnail brings the picture, so that no earlier one shows
        // in the meantime.
        m_image_thumbnail.GameObject.SetActive(false);
        // The rules belong to one race. Left in place, those of the race shown before would go
        // into the dialog or the owner battle of this one.
        m_regulation_details = null;
        m_regulation_effects = null;
        updateView();
    }

    protected override void Setup()
    {
        m_scroll_rect.GameObject.SetActive(false); // its rows come when the frame stands
        MenuUtility.WaitAnimation(m_animator, AnimeNameOpen, 0, () =>
        {
            // The screen can be closed while the animation still runs, and its objects must not be
            // touched after that.
            if (IsDestroyed)
                return;
            m_scroll_rect.GameObject.SetActive(true);
            // Starts only now, when the frame and its rows stand and an arrow has something to
            // point at.
            executeTutorial();
        });
    }

    /// <summary>Comes when it is drawn.</summary>
    public void SetCourseThumbnail(Sprite? sprite)
    {
        m_image_thumbnail.Sprite = sprite;
        m_image_thumbnail.GameObject.SetActive(sprite is not null);
    }

    private static bool IsGuest => !UgcUtility.CheckMyStation(UgcUtility.GetCurrentStationid());

    // The view

    /// <summary>An event begins, ends and shows its results while somebody looks.</summary>
    protected override void OnUpdate()
    {
        // The tuples are compared by value, so a new end time is enough for a redraw even when
        // IsEvent stays true. updateView stores the new phase, so each change draws once and not
        // in every frame.
        if (m_ugc_race_info is { } race && PhaseOf(race) != m_phase)
            updateView();
    }

    /// <summary>
    /// Finds the first of the three ends that has not passed; they must rise in this order. With
    /// ends 100, 200 and 300, now = 100 gives (true, 100), 101 gives (true, 200) and 250 gives
    /// (true, 300). At 301 none is left, FirstOrDefault gives 0, and the result is the default, a
    /// plain race. The check for a time attack stands first, because timeAttack[0] is read after
    /// it.
    /// </summary>
    private (bool IsEvent, long End) PhaseOf(UgcRaceInfo race)
    {
        long now = TimeUtility.GetNowUnixTime();
        return
            UgcUtility.HasVaildTimeAttack(race, m_flag_owner)
            && race.timeAttack[0] is var timed
            && ((long[])[timed.finishAt, timed.consentClosedAt, timed.resultConfirmationClosedAt]).FirstOrDefault(end => now <= end)
                is > 0
                    and var end
            ? (true, end)
            : default;
    }

    private void updateView()
    {
        if (m_ugc_race_info is not { } race)
            return;
        // Must come before the drawing: updateViewEvent counts down to m_phase.End, and OnUpdate
        // would otherwise see a difference in each frame.
        m_phase = PhaseOf(race);
        bool is_event = m_phase.IsEvent;
        foreach (
            GameObject part in (GameObject[])
                [m_race_period_obj, m_event_overview_obj, m_time_attack_balloon.GameObject, m_ranking_button, m_top_time_attack_obj]
        )
            part.SetActive(is_event);
        (int cost_item, int cost) = StationBattleRace.EventCost(race) is { } price
            ? (price.itemId, price.quantity)
            : (MenuUtility.ItemIdStamina, BATTLE_USE_STAMINA);
        // timeAttack[0] exists here, since PhaseOf reports an event only after it has read that
        // entry.
        if (is_event)
            updateViewEvent(race.timeAttack[0]);
        m_race_name_text.Text = is_event ? race.timeAttack[0].name : race.name;
        m_info_dialog_button_text.Text = is_event ? "TEXT_ID_UGC_EVENT_INFO_DETAIL" : "TEXT_ID_UGC_RACE_INFO_DETAIL";
        // The label's parent is switched off when the dialog would have nothing to add. A plain
        // race with no description and the categories [0, 0] loses the key; [0, 3] or any
        // description keeps it.
        m_info_dialog_button_text.Transform.Parent!.GameObject.SetActive(
            is_event || race.description.Length > 0 || race.regulationCategoryList.Exists(static category => category != 0)
        );
        // Made at the first draw and kept for later ones. If it could not be made it stays null,
        // and the next draw tries again.
        m_cost ??= GatsLayout.Instantiate(new GatsLayout.Arg(cost_item, cost, cost, flag_text_color_white: true, m_gats_parent));
        // Needed for redraws, when the price changes as the event begins or ends. Right after the
        // layout is made it only repeats the same values.
        m_cost?.ChangeInfo(cost_item, cost, cost, flag_text_color_white: true);
        m_obj_consume_attention.GameObject.SetActive(cost != BATTLE_USE_STAMINA);
        m_obj_consume_attention.Text = TextTable.GetText("TEXT_ID_UGC_CONSUME_RULE");

        m_entry_text.Text = IsGuest ? "TEXT_ID_UI_RACE_THE_KEEPER" : "TEXT_ID_UI_RACE_HERE";
        UpdateRewards(race);
        // A category of 0 means no rule in that place, so the list's length alone says nothing.
        m_exist_regulation_obj.SetActive(race.regulationCategoryList.Exists(static category => category != 0));
        m_stars.SetActive(UgcRaceNice.IsFor(race));
        m_nice_count_text.Text = race.niceCount.ToCommaString();
        m_race_count_text.Text = race.playCount.ToCommaString();
        // Without a single race there is no rate to speak of, so "--" stands in for completeRate.
        m_finish_rate_text.Text = TextTable.GetText(
            "TEXT_ID_UGC_RACE_INFO_FINISH_RATE_PERCENT",
            race.playCount > 0 ? race.completeRate : "--"
        );
        // A best time below 1 means that there is no record; it is passed on as -1, as is the
        // player's own time in updateViewEvent.
        m_record_time_text.Text = RaceUtility.RaceTimeToString(race.bestTime >= 1 ? race.bestTime : -1);
        m_record_name_text.Text = race.bestUserName;
        m_record_name_text.GameObject.SetActive(race.bestUserName.Length > 0);
        m_race_overview_text.Text = race.description;
        // The parent is hidden along with the text, so that a race without a description leaves no
        // empty block.
        m_race_overview_text.Transform.Parent!.GameObject.SetActive(race.description.Length > 0);
    }

    private void updateViewEvent(UgcTimeAttack timed)
    {
        long now = TimeUtility.GetNowUnixTime();
        // Both ends are excluded: with finishAt 100 and consentClosedAt 200 the counting lasts
        // from 101 to 199. At 100 the race itself is still open.
        bool is_aggregating = timed.finishAt < now && now < timed.consentClosedAt,
            is_result = UgcUtility.IsTimeAttackConfirmation(timed, now);
        // The results are shown with their own period, which starts one second after the consent
        // period closes, as in UgcRaceInfoDialog.
        m_race_period_text.Text = is_result
            ? MenuUtility.GetTextPeriod(timed.consentClosedAt + 1, timed.resultConfirmationClosedAt)
            : MenuUtility.GetTextPeriod(timed.startAt, timed.finishAt);
        m_race_phase_obj.GameObject.SetActive(is_aggregating || is_result);
        m_race_phase_obj.Index = is_result ? 1 : 0;
        // The result goes before the kind of plan: a tournament shows 2 while it runs and is
        // counted, and 1 once its results are out.
        m_time_attack_balloon.Index =
            is_result ? 1
            : UgcUtility.IsTournament(timed.planType) ? 2
            : 0;
        // Counts to the end of the current stretch, not of the whole event. After each end
        // OnUpdate redraws and the countdown gets the next one.
        Countdown.Show(m_race_remain_text, m_phase.End);
        m_event_overview_text.Text = timed.description;
        m_time_attack_time_text.Text = RaceUtility.RaceTimeToString(timed.myBestRecord > 0 ? timed.myBestRecord : -1);
    }

    // Keys

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        m_scene_object.CloseSelfScene();
    }

    public void OnClickedButtonPreview()
    {
        // The course may be missing from the opening arguments; the key then does nothing, not
        // even a sound.
        if (m_course is null)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuRaceSelectPreview.OpenScene(m_course);
    }

    public void OnClickedButtonDetail()
    {
        int symbol = UgcUtility.GetCurrentSymbolId();
        if (m_ugc_race_info is null || symbol <= 0)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Hands in what an earlier click has kept, null at the first one, and gets the lists back
        // through the callback.
        UgcUtility.InstantiatesRaceInfoDialog(
            symbol,
            m_ugc_race_info,
            m_regulation_details,
            m_regulation_effects,
            m_ranking_reward,
            m_phase.IsEvent,
            (result, parts, effects, reward) =>
            {
                // The answer can come after the screen was closed; there is then nothing left to
                // update or to leave.
                if (IsDestroyed)
                    return;
                // The race has been deleted in the meantime, so this screen has nothing left to
                // show: it closes itself before the station is opened anew. Other errors change
                // nothing, and the lists kept so far stay.
                if (result == ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID)
                {
                    m_scene_object.CloseSelfScene();
                    UgcStationMain.ChangeScene(UgcUtility.GetCurrentStationid());
                }
                else if (result == ErrorCode.SUCCESS_RESULT)
                {
                    m_regulation_details = parts;
                    m_regulation_effects = effects;
                    m_ranking_reward = reward;
                }
            }
        );
    }

    public void OnClickedButtonRanking()
    {
        // A race without an event has an empty list and no ranking.
        if (m_ugc_race_info?.timeAttack.FirstOrDefault() is not { } timed)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        long now = TimeUtility.GetNowUnixTime();
        // The same open interval as in updateViewEvent: while the times are still being counted, a
        // message takes the place of the ranking.
        if (timed.finishAt < now && now < timed.consentClosedAt)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_WORLD_TIME_ATTACK_RANKING_ERROR_AGGREGATE_PHASE");
        else
            UgcWorldRoads.ShowRanking(m_ugc_race_info);
    }

    /// <summary>Against the machine that the station's owner has left there.</summary>
    public void OnClickedButtonOwnerBattle()
    {
        MenuRaceSelectManager? manager = null;
        // Rules are handed over only if the detail dialog has brought them; otherwise the manager
        // stays null. One list is enough, and the other is then sent as empty.
        if (m_regulation_details is not null || m_regulation_effects is not null)
        {
            manager = MenuRaceSelectManager.GetInstance();
            // Must be set before Race, which changes the scene and passes the manager on.
            manager.RaceDetailInfo = new ApiTavrinResponseRaceDetailInfo
            {
                partsRegulationList = m_regulation_details ?? [],
                effectRegulationList = m_regulation_effects ?? [],
            };
        }
        Race(manager, MenuRaceSelectManager.RaceType.UgcStationOwnerBattle);
    }

    /// <summary>
    /// Takes no manager, so rules that were fetched are not handed over here as they are for the
    /// owner battle.
    /// </summary>
    public void OnClickedButtonFreeBattle() => Race(manager: null, MenuRaceSelectManager.RaceType.UgcStationFreeBattle);

    private void Race(MenuRaceSelectManager? manager, MenuRaceSelectManager.RaceType type)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuRaceSelectManageScene.ChangeScene(manager, type, entry_info: null, m_ugc_race_info);
    }

    private void executeTutorial()
    {
        // True only for a player who comes from an owner battle at a station that is neither his
        // own nor his home station.
        bool is_guest = m_flag_race_result_owner_battle && IsGuest && !UgcUtility.CheckHomeStation(UgcUtility.GetCurrentStationid());
        // The step that leads back to the map runs only when the UGC tutorial is cleared and
        // is_guest holds. In every other case its id is put on the list of steps to skip.
        List<int> skipped = MenuTutorialManager.CheckClear(Tutorial.UGC) && is_guest ? [] : [Tutorial.UGC_RETURN_MAP_SCENE];
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                // Only these two keys can be pointed at from here. For other ids button is null
                // and the step goes on without an arrow.
                GameObject? button = button_id switch
                {
                    Button.FUNC_BACK => m_obj_button_back,
                    Button.RACE_ENTRY => m_obj_button_entry,
                    _ => null,
                };
                if (button is not null)
                    MenuTutorialManager.InstantiateViewArrowObject(button, arrow_position, arrow_type, executeTutorial);
                // The next step is started from one place only: by the arrow when there is one,
                // otherwise by this callback. Passing both would start it twice.
                MenuTutorialManager.ClearTutorial(
                    button is not null
                        ? null
                        : is_cleared =>
                        {
                            // Goes on only if the step was really cleared; otherwise the same step
                            // could come up again without end.
                            if (is_cleared && !IsDestroyed)
                                executeTutorial();
                        }
                );
            },
            ignore_tutorial_id_list: skipped
        );
    }
}
