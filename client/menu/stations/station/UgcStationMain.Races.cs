using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

// The panel with the station's races, one at a time, and where a race leads.
public sealed partial class UgcStationMain
{
    public enum OwnerBattleBallon
    {
        TimeAttack,
        Tournament,
        Result,
        StampRally,
        Challenge,
        Count,
    }

    private const int PANEL_LAYER = 1,
        THUMBNAIL_WIDTH = 1016,
        THUMBNAIL_HEIGHT = 560;
    private static readonly string[] m_owner_battle_balloon_sprite_name =
    [
        "CM_StationBalloon0",
        "CM_StationBalloon2",
        "CM_StationBalloon1",
        "CM_StationBalloon3",
        "CM_StationBalloon4",
    ];

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;

    [SceneData]
    private Image m_image_course_bg = null!;

    [SceneData]
    private Image m_image_course_thumbnail = null!;

    [SceneData]
    private GameObject[] m_obj_change_race_button = [];

    [SceneData]
    private GameObject m_top_time_attack_objs = null!;

    [SceneData]
    private Label m_time_attack_time_texts = null!;

    [SceneData]
    private Label m_time_attack_plan_text = null!;

    [SceneData]
    private Label m_time_attack_period_texts = null!;

    [SceneData]
    private UIImageContainer m_time_attack_phase_images = null!;

    [SceneData]
    private Animator m_time_attack_phase_animators = null!;

    [SceneData]
    private Label m_race_name_text = null!;

    [SceneData]
    private Label m_race_nice_count_text = null!;

    [SceneData]
    private Label m_race_play_count_text = null!;

    [SceneData]
    private Label m_race_best_time_text = null!;

    [SceneData]
    private Label m_race_best_name_text = null!;

    [SceneData]
    private Label m_course_creater_name_text = null!;

    [SceneData]
    private GameObject m_owner_battle_button = null!;

    [SceneData]
    private GameObject m_event_battle_button = null!;

    [SceneData]
    private RectTransform m_battle_balloon = null!;

    [SceneData]
    private RectTransform m_balloon_position_play_button = null!;

    [SceneData]
    private GameObject m_obj_button_course_preview = null!;

    [SceneData]
    private GameObject m_obj_button_user_cup = null!;

    [SceneData]
    private GameObject m_obj_button_friend_match = null!;

    [SceneData]
    private GameObject m_obj_button_race_list = null!;

    [SceneData]
    private GameObject m_obj_no_race = null!;

    [SceneData]
    private Label m_text_no_race = null!;

    [SceneData]
    private Label m_text_no_race_time = null!;
    private int m_select_race_index = -1;
    private List<Sprite?>? m_thumbnail_sprite_list;
    private readonly HashSet<int> m_drawing_thumbnails = [];
    private bool m_is_drawing;
    private Routine? m_no_race,
        m_balloon_wait;

    private UgcRaceInfo? SelectedRace => UgcUtility.GetCurrentRaceInfo(m_select_race_index);

    private static bool IsAfter(long now, long start, long end) => start < now && now < end;

    private void setupHomeRace()
    {
        List<UgcRaceSlot> slots = UgcUtility.GetCurrentRaceInfoList() ?? [];
        int home = slots.FindIndex(static slot => slot.isHome);
        m_select_race_index =
            home >= 0 ? home
            : slots.Count > 0 ? 0
            : -1;
    }

    public void OnClickedButtonChangeRaceL() => Step(-1);

    public void OnClickedButtonChangeRaceR() => Step(1);

    private void Step(int way)
    {
        int count = UgcUtility.GetCurrentRaceInfoList()?.Count ?? 0;
        for (int i = 1; i <= count; i++)
        {
            int index = (m_select_race_index + way * i + count * 2) % count;
            if (UgcUtility.GetCurrentRaceInfo(index) is null)
                continue;
            changeSelectRace(index);
            return;
        }
    }

    private void changeSelectRace(int race_index)
    {
        if (race_index == m_select_race_index || UgcUtility.GetCurrentRaceInfo(race_index) is not { } race)
            return;
        m_select_race_index = race_index;
        if (race.course is not null)
            updateViewRaceInfo();
        else
            UgcUtility.RequestUgcStationMainInfo(m_stock.CurrentStationId, is_received =>
            {
                if (is_received && !IsDestroyed)
                    updateViewRaceInfo();
            });
    }

    private static int getActiveRaceCount() => UgcUtility.GetCurrentRaceInfoList()?.Count(static slot => slot.raceInfo.Count > 0) ?? 0;

    public void OnClickedButtonRaceDialog()
    {
        bool is_open = !Panel.GetBool(FlagOwnerPlate) && SelectedRace is not null;
        SoundUtility.PlayMenuSE_GENERALPRESS();
        Panel.SetBool(FlagOwnerPlate, is_open);
        updateViewRaceInfo();
        if (is_open)
            executeTutorial(false);
    }

    private void updateViewRaceInfo()
    {
        bool is_open = Panel.GetBool(FlagOwnerPlate);
        m_button_race_dialog.SetActive(SelectedRace is not null && !is_open); // one main key at a time
        CourseRecord? course = SelectedRace?.course;
        if (course is not null)
        {
            setupCourseThumbnail(m_select_race_index, course, applyThumbnail);
            startCourseThumbnail();
        }
        else
            m_image_course_bg.GameObject.SetActive(false);
        m_obj_no_race.SetActive(course is null && m_stock.RaceSlotList.IsSynchronized()); // a refused list says nothing
        foreach (GameObject arrow in m_obj_change_race_button)
            arrow.SetActive(is_open && getActiveRaceCount() > 1);
        m_obj_button_course_preview.SetActive(course is not null);
        MenuTutorialManager.UpdateViewLockObject(m_obj_button_user_cup, Button.FOOTER_RACE_USER_CUP);
        MenuTutorialManager.UpdateViewLockObject(m_obj_button_friend_match, Button.FOOTER_RACE_EVERYONE);
        if (SelectedRace is not { } race)
            return;

        m_race_nice_count_text.Text = $"{race.niceCount}";
        m_race_play_count_text.Text = $"{race.playCount}";
        m_race_best_time_text.Text = RaceUtility.RaceTimeToString(race.bestTime >= 1 ? race.bestTime : -1);
        m_race_best_name_text.Text = race.bestUserName;
        m_race_best_name_text.Transform.Parent!.GameObject.SetActive(race.bestUserName.Length > 0);
        bool is_own_course = race.courseCreatorType == Ugc.COURSE_CREATOR_TYPE_OWN && Home is not null;
        m_course_creater_name_text.GameObject.SetActive(is_own_course);
        if (is_own_course)
            m_course_creater_name_text.Text = "@" + Home!.userName;

        UgcTimeAttack? timed =
            UgcUtility.HasVaildTimeAttack(race, is_ignore_time: true) ? race.timeAttack[0]
            : course is null ? Home?.timeAttack.FirstOrDefault()
            : null;
        m_race_name_text.Text = timed?.name ?? race.name;
        UpdateEvent(timed, is_open);
    }

    private void UpdateEvent(UgcTimeAttack? timed, bool is_open)
    {
        long now = TimeUtility.GetNowUnixTime();
        bool is_in_period = timed is not null && IsAfter(now, timed.startAt, timed.finishAt);
        m_owner_battle_button.SetActive(!is_in_period);
        m_event_battle_button.SetActive(is_in_period);
        Clear(m_battle_balloon);
        m_balloon_wait?.Stop();
        if (is_open)
            m_balloon_wait = MenuUtility.WaitAnimation(m_animator, OwnerPlateIn, PANEL_LAYER, () =>
            {
                if (IsDestroyed)
                    return;
                List<OwnerBattleBallon> shown =
                    is_in_period ? [UgcUtility.IsTournament(timed!.planType) ? OwnerBattleBallon.Tournament : OwnerBattleBallon.TimeAttack]
                    : UgcUtility.IsTimeAttackConfirmation(timed, now) ? [OwnerBattleBallon.Result]
                    : [];
                if (isCurrentStamprallyCourse())
                    shown.Add(OwnerBattleBallon.StampRally);
                if (isCurrentBalloonChallengeStation())
                    shown.Add(OwnerBattleBallon.Challenge);
                Put(m_battle_balloon, shown);
            });
        Clear(m_balloon_position_play_button);
        if (hasStamprallyCourse())
            Put(m_balloon_position_play_button, [OwnerBattleBallon.StampRally]);

        bool is_shown = timed is not null && now < timed.resultConfirmationClosedAt;
        m_top_time_attack_objs.SetActive(is_shown);
        if (!is_shown)
            return;
        m_time_attack_plan_text.Text = UgcUtility.NameOfPlan(timed!.timeAttackPlanId);
        m_time_attack_period_texts.Text = MenuUtility.GetTextPeriod(timed.startAt, timed.finishAt, is_period_text: false);
        m_time_attack_time_texts.Text = RaceUtility.RaceTimeToString(timed.myBestRecord >= 1 ? timed.myBestRecord : -1);
        m_time_attack_phase_images.Index = UgcUtility.GetTimeAttackPhaseImageIndex(timed, now);
        string phase = UgcUtility.GetTimeAttackPhaseAnimationHash(timed, now);
        m_time_attack_phase_animators.GameObject.SetActive(phase.Length > 0);
        if (phase.Length > 0)
            m_time_attack_phase_animators.Play(phase);
    }

    private static void Clear(RectTransform parent)
    {
        foreach (Transform child in parent.Children.ToArray())
            Destroy(child.GameObject);
    }

    private static void Put(RectTransform parent, List<OwnerBattleBallon> shown)
    {
        Clear(parent);
        if (shown.Count > 0)
            Balloon.Instantiate(
                new Balloon.Arg(
                    shown.ConvertAll(static one => new Balloon.BalloonInfo(
                        Balloon.BalloonType.Large,
                        Text: "",
                        m_owner_battle_balloon_sprite_name[(int)one]
                    )),
                    parent
                )
            );
    }

    // The stamp rally and the challenge

    private bool hasStamprallyCourse() =>
        IsRallyOnHere() && UgcUtility.GetCurrentRaceInfoList()?.Exists(slot => IsRallyCourse(slot.raceInfo.FirstOrDefault())) == true;

    private bool isCurrentStamprallyCourse() => IsRallyOnHere() && IsRallyCourse(SelectedRace);

    private bool IsRallyOnHere() =>
        Home?.stampRally is { } rally
        && !rally.playedStationIds.Contains(m_stock.Home.StationId)
        && UgcStationDataStampRallyEventSimple.IsOpen(rally, TimeUtility.GetNowUnixTime())
        && (rally.currentWhere.Count > 0 || rally.ownerWhere.Count == 0);

    private bool IsRallyCourse(UgcRaceInfo? race) =>
        race is not null
        && MasterDataHolder.MasterDataUgcSymbol?.GetData(Home!.symbolId) is { } symbol
        && UgcUtility.IsMetUgcStampRallyCourse(
            Home.stampRally!.currentWhere,
            new UgcUtility.StampRallyContext
            {
                CourseSection = race.course?.sectionList,
                PrefectureCode = symbol.prefectureCode,
                SymbolType = symbol.symbolType,
            }
        );

    private bool isCurrentBalloonChallengeStation() =>
        Home?.challengeStation.FirstOrDefault() is { isRunCompletion: false } && !CacheDataHolder.UgcChallenge.IsAcquiredAllReward();

    private IEnumerator updateNoRace()
    {
        while (Home is { } body && UgcUtility.GetCurrentCourseInfo(m_select_race_index) is null)
        {
            UgcTimeAttack? official = body.timeAttack.FirstOrDefault() is { planType: Ugc.TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT } found
                ? found
                : null;
            m_text_no_race.Text = TextTable.GetText(
                official is null ? "TEXT_ID_UGC_STATION_NO_RACE" : "TEXT_ID_UGC_STATION_NO_RACE_OFFICIAL_TOURNAMENT"
            );
            m_text_no_race_time.GameObject.SetActive(official is not null);
            if (official is null)
                yield break;
            m_text_no_race_time.Text = TextTable.GetText(
                "TEXT_ID_UGC_STATION_NO_RACE_TIME",
                MenuUtility.GetTimeLimitText(official.startAt, flag_second: false)
            );
            if (TimeUtility.GetNowUnixTime() >= official.startAt)
            {
                m_stock.Home.SetDirty();
                m_stock.Home.Synchronize(home =>
                {
                    if (home.IsError)
                        return;
                    m_stock.RaceSlotList.SetDirty();
                    m_stock.RaceSlotList.Synchronize(slots =>
                    {
                        if (!slots.IsError && !IsDestroyed)
                            updateView();
                    });
                });
                yield break;
            }
            yield return null;
        }
    }

    // Into a race

    public void OnClickedButtonRaceInfo()
    {
        Panel.SetBool(FlagOwnerPlate, true);
        onClickedButtonRaceInfo();
    }

    private void onClickedButtonRaceInfo()
    {
        UgcUtility.SetCurrentRaceIndex(m_select_race_index);
        if (SelectedRace is not { } race)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        long now = TimeUtility.GetNowUnixTime();
        UgcTimeAttack? timed = UgcUtility.HasVaildTimeAttack(race, is_ignore_time: true) ? race.timeAttack[0] : null;
        string? question =
            timed is null ? null
            : IsAfter(now, timed.finishAt, timed.consentClosedAt)
                ? timed.planType == Ugc.TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT
                        ? "TEXT_ID_UGC_STATION_NOTICE_TOURNAMENT_TOTALING_PHASE_TEXT"
                    : "TEXT_ID_UGC_STATION_NOTICE_TOTALING_PHASE_TEXT"
            : UgcUtility.IsTournament(timed.planType) && IsAfter(now, timed.startAt, timed.finishAt) && m_flag_owner
                ? "TEXT_ID_UGC_STATION_OWNER_CANT_ENTRY_IN_TOURNAMENT"
            : null;
        if (question is null)
            openUgcRaceInfo(false);
        else
            MenuUtility.InstantiateMessageBoxYesNo(
                question,
                yes =>
                {
                    if (yes)
                        openUgcRaceInfo(false);
                },
                "TEXT_ID_UGC_STATION_NOTICE_TOTALING_PHASE_TITLE"
            );
    }

    private void openUgcRaceInfo(bool flag_race_result_owner_battle)
    {
        if (Home is not { } body || SelectedRace is not { course: { } course } race)
            return;
        if (isCurrentStamprallyCourse())
            m_stock.Home.SetDirty(); // a race there stamps the card
        int index = m_select_race_index;
        SceneRequest? opened = UgcRaceInfoScene.OpenScene(
            race,
            course,
            UgcUtility.HasVaildTimeAttack(race, is_ignore_time: false),
            body.bonusCount,
            flag_race_result_owner_battle
        );
        opened?.AddFinishedEvent(_ => MenuUtility.WaitCount(1, () =>
            {
                if (!IsDestroyed)
                    executeTutorial(false);
            }));
        opened?.OnLoadEnd.AddListener(_ =>
            UgcRaceInfoScene.GetFacade()?.SetCourseThumbnail(m_thumbnail_sprite_list?.ElementAtOrDefault(index))
        );
    }

    public void OnClickedButtonRaceList()
    {
        if (!m_flag_owner)
            return;
        openRaceList();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void openRaceList()
    {
        UgcRaceList.OpenScene(m_flag_owner, m_thumbnail_sprite_list ??= [], onCreateRace, onCreateEvent, onRaseDeleted);
        List<UgcRaceSlot> slots = UgcUtility.GetCurrentRaceInfoList() ?? [];
        for (int i = 0; i < slots.Count; i++)
            if (slots[i].raceInfo.FirstOrDefault()?.course is { } course)
                setupCourseThumbnail(i, course, applyThumbnail);
        startCourseThumbnail();
    }

    private static void onCreateRace(int race_index)
    {
        var manager = MenuRaceSelectManager.GetInstance();
        (manager.SelectRaceType, manager.PrevManager) = (
            MenuRaceSelectManager.RaceType.UgcStationTestRun,
            new UgcCreateRace.CreateRaceInfo { RaceIndex = race_index }
        );
        MenuRaceSelectTop.ChangeScene(manager);
    }

    private static void onCreateEvent(UgcRaceInfo race_info) => MenuUserCupCreatePlanSelect.ChangeScene(race_info);

    private void onRaseDeleted()
    {
        if (SelectedRace is not null)
            return;
        if ((uint)m_select_race_index < m_thumbnail_sprite_list?.Count)
        {
            m_thumbnail_sprite_list[m_select_race_index].Dispose();
            m_thumbnail_sprite_list[m_select_race_index] = null;
            setupHomeRace();
        }
        updateView();
    }

    public void OnClickedButtonHide()
    {
        if (SelectedRace?.course is not { } course)
            return;
        stopCourseThumbnail(); // the preview needs the model
        MenuRaceSelectPreview.OpenScene(course);
    }

    public void OnClickedButtonFriendMatch()
    {
        if (MenuTutorialManager.OnClickedButtonLock(Button.FOOTER_RACE_EVERYONE) || SelectedRace is not { course: { } course } race)
            return;
        UgcUtility.SetCurrentRaceIndex(m_select_race_index);
        MenuRaceSelectManageScene.ChangeScene(
            manager: null,
            MenuRaceSelectManager.RaceType.FriendMatch,
            entry_info: null,
            new MenuRaceSelectFriendMatchTop.CourseParam
            {
                SceneId = SceneID.UgcStationMain,
                StationId = m_stock.CurrentStationId,
                Course = course,
                UniqueId = race.raceUniqueId,
            }
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonUserCup()
    {
        if (MenuTutorialManager.OnClickedButtonLock(Button.FOOTER_RACE_USER_CUP) || SelectedRace is not { course: not null } race)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        var cups = MenuUserCupManager.GetInstance();
        cups.SceneObject = m_scene_object;
        cups.CourseParam = new CourseParam
        {
            SceneId = SceneID.UgcStationMain,
            StationId = m_stock.CurrentStationId,
            UgcId = race.ugcId,
            Course = race.course,
        };
        cups.RequestUserCupEntryList(is_known =>
        {
            if (is_known && !cups.ChangeSceneOwnCup())
                MenuUserCupCreatePlanSelect.ChangeScene(cups);
        });
    }

    /// <summary>The races have changed; opens one of them.</summary>
    public void RefreshRaceInfoList(long select_ugc_id, Action<bool>? on_finished)
    {
        m_stock.RaceSlotList.SetDirty();
        m_stock.RaceSlotList.Synchronize(done =>
        {
            if (IsDestroyed || done.IsError)
            {
                on_finished?.Invoke(false);
                return;
            }
            int slot = select_ugc_id > 0 ? UgcUtility.FindRaceInfoIndex(select_ugc_id) : m_select_race_index;
            if (slot < 0)
            {
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_ERROR_NOT_EXIST_UGC_ID", () => on_finished?.Invoke(false));
                return;
            }
            m_select_race_index = slot;
            clearCourseThumbnail();
            updateView();
            onClickedButtonRaceInfo();
            Panel.SetBool(FlagOwnerPlate, true);
            on_finished?.Invoke(true);
        });
    }

    /// <summary>A noted event here is over, and its result can be seen.</summary>
    private UgcRaceInfo? getRaceInfoTimeAttackResult()
    {
        int symbol = UgcUtility.GetCurrentSymbolId();
        CacheDataUgcStationNoticeEvent notes = CacheDataHolder.UgcStationNoticeEvent;
        if (UgcUtility.GetCurrentRaceInfoList() is not { } slots || notes.Find(symbol) is not { } note)
            return null;
        long now = TimeUtility.GetNowUnixTime();
        if (note.station_id == m_stock.CurrentStationId)
        {
            if (
                slots
                    .Select(static slot => slot.raceInfo.FirstOrDefault())
                    .FirstOrDefault(static race => UgcUtility.HasVaildTimeAttack(race, is_ignore_time: false)) is
                { } race
            )
                return UgcUtility.IsTimeAttackConfirmation(race.timeAttack[0], now) ? race : null;
            if (m_stock.CurrentIsMyStation)
            {
                notes.RemoveEndedEvent(now);
                notes.Save();
                return null;
            }
        }
        notes.RemoveWithSymbolId(symbol);
        notes.Save();
        return null;
    }

    // Pictures of the courses

    private void setupCourseThumbnail(int index, CourseRecord? course, Action<int, Sprite?> on_finished)
    {
        if (course is null || index < 0)
        {
            on_finished(-1, null);
            return;
        }
        m_thumbnail_sprite_list ??= [];
        while (m_thumbnail_sprite_list.Count <= index)
            m_thumbnail_sprite_list.Add(null);
        if (m_thumbnail_sprite_list[index] is { } known)
        {
            on_finished(index, known);
            return;
        }
        if (!m_drawing_thumbnails.Add(index))
            return; // it is on its way
        m_course_image_creator.SetSceneIDAndModelCourse(SceneID.UgcStationMain, m_model_course.OrNull());
        m_course_image_creator.CreateSprite(target: null, course, bg_display: true, THUMBNAIL_WIDTH, THUMBNAIL_HEIGHT, sprite =>
        {
            m_drawing_thumbnails.Remove(index);
            if (IsDestroyed || m_thumbnail_sprite_list is not { } list || index >= list.Count)
            {
                sprite.Dispose();
                return;
            }
            list[index].Dispose();
            list[index] = sprite;
            on_finished(index, sprite);
        });
    }

    /// <summary>Also after a pause; a picture in the making goes on.</summary>
    private void startCourseThumbnail()
    {
        if (!m_is_drawing)
            m_course_image_creator.StartCreateSprite();
        m_is_drawing = true;
    }

    private void stopCourseThumbnail()
    {
        m_course_image_creator.OrNull()?.StopCreateSprite();
        m_is_drawing = false;
    }

    public int GetThumnailQueueSize() => m_course_image_creator.OrNull()?.GetQueueSize() ?? 0;

    private void clearCourseThumbnail()
    {
        m_thumbnail_sprite_list?.ForEach(static sprite => sprite.Dispose());
        m_thumbnail_sprite_list = null;
    }

    private void applyThumbnail(int index, Sprite? sprite)
    {
        if (index == m_select_race_index)
        {
            foreach (Image image in (Image[])[m_image_course_thumbnail, m_image_course_bg])
            {
                image.Sprite = sprite;
                image.GameObject.SetActive(sprite is not null);
            }
            if (sprite is not null)
                UgcRaceInfoScene.GetFacade()?.SetCourseThumbnail(sprite);
        }
        UgcRaceList.GetFacade()?.UpdateView();
    }
}
