/*
 * Draws one map entry from a RaceWorldMap and passes its clicks to the listeners held in its Arg.
 * Instantiate builds the widget and SetArg stores the Arg, while ChangeInfo puts another map into
 * the same Arg, so its listeners stay. Both end in UpdateView, which works out type, time and
 * phase once, hands them to the Show methods and resets the animator last. Loading the panel
 * picture can start a routine, kept in m_watch, that holds the plate invisible until the picture
 * is active; OnDisabled makes the plate visible again if it is switched off meanwhile.
 */
using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

/// <summary>One map in a list: how far the player has come there, what it costs and how long it is open.</summary>
public sealed class MenuWorldSelectMapPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Story/MenuWorldSelectMapPlate";
    /// <summary>
    /// Animator states. NEW serves twice: SetActiveLock freezes it at its start or end, and
    /// StartAnimationUnlock plays it through.
    /// </summary>
    private const string NEW = "New_In",
        PLAIN = "None";
    /// <summary>
    /// Fifteen days in seconds, 1,296,000. ShowEvent shows a map's closing time only when less than
    /// this is left.
    /// </summary>
    private const long TIME_LIMIT_SHOWN = 15 * 24 * 3600;

    /// <summary>
    /// MapData can be replaced because ChangeInfo reuses the Arg; the two events live as long as
    /// the Arg does.
    /// </summary>
    public sealed class Arg(RaceWorldMap? map_data, RectTransform? parent)
    {
        public RaceWorldMap? MapData { get; set; } = map_data;
        public RectTransform? Parent { get; set; } = parent;
        public EventList<RaceWorldMap?> OnSelected { get; } = new();
        public EventList<RaceWorldMap?> OnMission { get; } = new();
    }

    [SceneData]
    private Animator m_animator = null!;

    /// <summary>
    /// Indexed by world type minus one, so the order of the sprites must follow the type values.
    /// </summary>
    [SceneData]
    private Sprite[] m_sprite_plate = [];

    [SceneData]
    private Image m_image_plate = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_map_no = null!;

    [SceneData]
    private Image m_image_character = null!;

    [SceneData]
    private Image m_image_panel = null!;

    [SceneData]
    private UIImageContainer m_image_panel_type = null!;

    [SceneData]
    private GameObject m_obj_progress_stage = null!;

    [SceneData]
    private Label m_text_clear_stage = null!;

    [SceneData]
    private Label m_text_clear_stage_max = null!;

    [SceneData]
    private GameObject m_obj_stage_clear = null!;

    [SceneData]
    private GameObject m_obj_stage_all_clear = null!;

    [SceneData]
    private GameObject m_obj_progress_challenge = null!;

    [SceneData]
    private Label m_text_clear_challenge = null!;

    [SceneData]
    private Label m_text_clear_challenge_max = null!;

    [SceneData]
    private GameObject m_obj_progress_level = null!;

    [SceneData]
    private Label m_text_clear_level = null!;

    [SceneData]
    private Label m_text_clear_level_max = null!;

    [SceneData]
    private GameObject m_obj_level_clear = null!;

    [SceneData]
    private GameObject m_obj_level_all_clear = null!;

    [SceneData]
    private GameObject m_obj_consume_item = null!;

    [SceneData]
    private Image m_image_counsume_item = null!;

    [SceneData]
    private GameObject m_obj_play_count = null!;

    [SceneData]
    private Label m_text_play_count = null!;

    [SceneData]
    private Label m_text_play_count_max = null!;

    [SceneData]
    private GameObject m_obj_time_limit = null!;

    [SceneData]
    private Label m_text_time_limit = null!;

    [SceneData]
    private GameObject m_obj_ranking = null!;

    [SceneData]
    private UIImageContainer m_image_ranking_phase = null!;

    [SceneData]
    private UIImageContainer m_image_timeattack_icon = null!;

    [SceneData]
    private GameObject m_obj_mission = null!;

    [SceneData]
    private GameObject m_obj_button = null!;
    /// <summary>
    /// Null until SetArg or ChangeInfo has run; until then clicks do nothing and listeners can't be
    /// set.
    /// </summary>
    private Arg? m_arg;
    /// <summary>
    /// Not null while WatchInvisible is under way. A second routine beside it would read the alpha
    /// of 0 set by the first as the value to go back to.
    /// </summary>
    private Routine? m_watch;

    public int WorldMapId => m_arg?.MapData?.raceWorldMapId ?? 0;

    public static MenuWorldSelectMapPlate? Instantiate(Arg arg)
    {
        MenuWorldSelectMapPlate? made = Widget.Make<MenuWorldSelectMapPlate>(TEMPLATE_PATH);
        made?.SetArg(arg);
        return made;
    }

    /// <summary>
    /// The plate is placed before it is drawn because ShowPictures asks whether it is active in the
    /// hierarchy, which depends on the parent. The Arg must be stored first, as UpdateView returns
    /// at once without it.
    /// </summary>
    private void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        UpdateView();
    }

    /// <summary>
    /// Leaves the plate where it is: an Arg made here has no parent and is not used for placing.
    /// </summary>
    public void ChangeInfo(RaceWorldMap? map_data)
    {
        m_arg ??= new Arg(map_data, null);
        m_arg.MapData = map_data;
        UpdateView();
    }

    /// <summary>A plate is used for one map after the other: it reports to one listener only.</summary>
    public void SetOnSelected(Action<RaceWorldMap?> on_selected) => SetListener(m_arg?.OnSelected, on_selected);

    public void SetOnMission(Action<RaceWorldMap?> on_mission) => SetListener(m_arg?.OnMission, on_mission);

    /// <summary>
    /// Clearing first keeps a reused plate from calling the listener of its former map as well.
    /// Without an Arg there is no event list, and the listener is dropped.
    /// </summary>
    private static void SetListener(EventList<RaceWorldMap?>? events, Action<RaceWorldMap?> listener)
    {
        events?.RemoveAllListeners();
        events?.AddListener(listener);
    }

    /// <summary>
    /// Sends the map held at the moment of the click, which may be null.
    /// </summary>
    public void OnClickedButton() => m_arg?.OnSelected.Invoke(m_arg.MapData);

    public void OnClickedButtonMission() => m_arg?.OnMission.Invoke(m_arg.MapData);

    public GameObject? GetButtonObject(int button_id) => button_id == Protocol.Definitions.Button.WORLD_MAP_TOP ? m_obj_button : null;

    /// <summary>
    /// Sets every part on or off explicitly, since a reused plate still shows the state of the map
    /// before.
    /// </summary>
    private void UpdateView()
    {
        if (m_arg is null)
            return;
        RaceWorldMap? map = m_arg.MapData;
        // Read once, so that the phase and the time left are judged at the same moment.
        long now = TimeUtility.GetNowUnixTime();
        MenuWorldManager.PhaseType phase = MenuWorldManager.GetPhase(map, now);
        // 0 stands for no map. The map! accesses below rely on 0 matching none of the WORLD_TYPE
        // constants tested before them.
        int type = map?.worldType ?? 0;
        m_text_name.Text = map is null ? "" : MenuUtility.GetWorldMapNameText(map.raceWorldMapId);
        ShowPictures(map, type);

        bool is_story = type is WORLD_TYPE_NORMAL or WORLD_TYPE_EVENT,
            is_limited = type is WORLD_TYPE_RESTRICTED or WORLD_TYPE_CONTINUOUS_LIMITED;
        // clearStatus holds one value, so at most one badge of each pair is lit, and neither for a
        // map not yet cleared.
        m_obj_stage_clear.SetActive(is_story && map!.clearStatus == MAP_CLEAR_STATUS_CLEARED);
        m_obj_stage_all_clear.SetActive(is_story && map!.clearStatus == MAP_CLEAR_STATUS_ALL_CLEARED);
        // The plain level badge is for WORLD_TYPE_RESTRICTED alone; the all-clear badge below also
        // serves WORLD_TYPE_CONTINUOUS_LIMITED.
        m_obj_level_clear.SetActive(type == WORLD_TYPE_RESTRICTED && map!.clearStatus == MAP_CLEAR_STATUS_CLEARED);
        m_obj_level_all_clear.SetActive(is_limited && map!.clearStatus == MAP_CLEAR_STATUS_ALL_CLEARED);

        // While results are counted or published, the gauges, play count and cost give way to the
        // ranking parts set in ShowEvent.
        bool is_counted = phase is MenuWorldManager.PhaseType.Aggregate or MenuWorldManager.PhaseType.Publish;
        ShowProgress(map, type, is_story && !is_counted, is_limited && !is_counted);
        ShowLimits(map, is_limited && !is_counted, !is_counted);
        ShowEvent(map, phase, now, type);
        m_obj_mission.SetActive(map?.missionCampaignId > 0);
        SetActiveLock(false);
    }

    private void ShowPictures(RaceWorldMap? map, int type)
    {
        // Type 1 takes element 0. Type 0 asks for element -1, for which ElementAtOrDefault returns
        // null, and the plate image is hidden.
        Sprite? plate = m_sprite_plate.ElementAtOrDefault(type - 1);
        m_image_plate.Sprite = plate;
        m_image_plate.GameObject.SetActive(plate is not null);
        // A numbered map shows its number and no character; the other types in the range, and side
        // stories, show the character instead. The range test needs the type constants to stay
        // contiguous.
        bool has_number = type == WORLD_TYPE_NORMAL && !MenuWorldManager.IsSideStory(map!.raceWorldMapId),
            has_pictures = type is >= WORLD_TYPE_NORMAL and <= WORLD_TYPE_CONTINUOUS_LIMITED;
        m_text_map_no.ShowText(has_number ? TextTable.GetText("TEXT_ID_MAP") + MenuWorldManager.GetMapNo(map!.raceWorldMapId) : "");
        MenuUtility.LoadCharacterSprite(m_image_character, has_pictures && !has_number ? map!.characterImageId : "");
        string panel = has_pictures ? map!.panelImageId : "";
        // Switched off before loading because its being active again is what WatchInvisible takes
        // as the sign that the picture has come.
        m_image_panel.GameObject.SetActive(false);
        if (panel.Length > 0)
        {
            MenuUtility.LoadSprite(m_image_panel, MenuWorldSelectMap.BUNDLE_WORLD, "Texture/", panel);
            // Nothing to wait for if the picture is already there, and an inactive plate can't
            // keep a routine running.
            if (m_watch is null && GameObject.ActiveInHierarchy && !m_image_panel.GameObject.ActiveSelf)
                m_watch = StartRoutine(WatchInvisible());
        }
        // panelImageType counts from 1; a missing one becomes -1, which Choose hides.
        Choose(m_image_panel_type, (map?.panelImageType ?? 0) - 1);
    }

    /// <summary>
    /// The cast to uint tests both bounds at once: -1 becomes 4294967295, which is never below
    /// Count. Index is written only when it is valid.
    /// </summary>
    private static void Choose(UIImageContainer pictures, int index)
    {
        bool exists = (uint)index < (uint)pictures.Count;
        if (exists)
            pictures.Index = index;
        pictures.GameObject.SetActive(exists);
    }

    /// <summary>The plate comes when its picture does; also when there is none to be had.</summary>
    private IEnumerator WatchInvisible()
    {
        CanvasGroup? group = GetComponent<CanvasGroup>();
        // Remembers whether the group was added here, so that only such a group is destroyed at
        // the end.
        bool is_own = group is null;
        group ??= GameObject.AddComponent<CanvasGroup>();
        // A group that was there before may have its own alpha, which is put back afterwards.
        float alpha = group.Alpha;
        group.Alpha = 0;
        // Checks once a frame. The null test ends the wait if the image is destroyed, and the
        // limit ends it if no picture comes.
        for (int frame = 0; frame < LONGEST_WAIT && m_image_panel != null && !m_image_panel.GameObject.ActiveSelf; frame++)
            yield return null;
        group.Alpha = alpha;
        if (is_own)
            Destroy(group);
        m_watch = null;
    }

    /// <summary>
    /// In frames, so about one second at 60 frames per second.
    /// </summary>
    private const int LONGEST_WAIT = 60;

    /// <summary>
    /// The routine's closing lines don't run in this case and the plate would stay at alpha 0. The
    /// remembered alpha is a local of the routine, so 1 is set here.
    /// </summary>
    protected override void OnDisabled()
    {
        if (m_watch is null)
            return;
        m_watch = null; // its routine ends with the plate's activity
        if (GetComponent<CanvasGroup>() is { } group)
            group.Alpha = 1;
    }

    /// <summary>
    /// The labels are filled even when their gauges are hidden; missing progress counts as 0 of 0.
    /// </summary>
    private void ShowProgress(RaceWorldMap? map, int type, bool has_stages, bool has_levels)
    {
        m_obj_progress_stage.SetActive(has_stages);
        m_obj_progress_challenge.SetActive(has_stages);
        m_obj_progress_level.SetActive(has_levels);
        Show(m_text_clear_stage, m_text_clear_stage_max, map?.stageClearProgress?.current ?? 0, map?.stageClearProgress?.all ?? 0);
        Show(
            m_text_clear_challenge,
            m_text_clear_challenge_max,
            map?.stageChallengeProgress?.current ?? 0,
            map?.stageChallengeProgress?.all ?? 0
        );
        // A WORLD_TYPE_CONTINUOUS_LIMITED map counts as one single goal: it reads 1 of 1 when all
        // cleared and 0 of 1 before, whatever its level numbers are.
        if (map?.stageLevelProgress is not { } levels)
            Show(m_text_clear_level, m_text_clear_level_max, 0, 0);
        else if (type == WORLD_TYPE_CONTINUOUS_LIMITED)
            Show(m_text_clear_level, m_text_clear_level_max, map.clearStatus == MAP_CLEAR_STATUS_ALL_CLEARED ? 1 : 0, 1);
        else
            Show(m_text_clear_level, m_text_clear_level_max, levels.current, levels.all);

        static void Show(Label count, Label all, int current, int max) =>
            (count.Text, all.Text) = (current.ToCommaString(), max.ToCommaString());
    }

    private void ShowLimits(RaceWorldMap? map, bool can_be_limited, bool is_open)
    {
        int most = MenuWorldManager.GetPlayCountMax(map),
            cost = MenuWorldManager.GetConsumeItemId(map);
        // A maximum below 1 means there is no count to show.
        m_obj_play_count.SetActive(can_be_limited && most >= 1);
        m_text_play_count.Text = MenuWorldManager.ConvertPlayCountString(MenuWorldManager.GetPlayCount(map));
        m_text_play_count_max.Text = most.ToCommaString();
        // Only a cost other than stamina gets an icon, and only outside the counting and
        // publishing phases.
        bool has_cost = is_open && map is not null && !MenuUtility.IsStamina(cost);
        m_obj_consume_item.SetActive(has_cost);
        if (has_cost)
            MenuUtility.LoadConsumeIconSprite(m_image_counsume_item, cost);
    }

    private void ShowEvent(RaceWorldMap? map, MenuWorldManager.PhaseType phase, long now, int type)
    {
        TimeAttackStage? attack = MenuWorldManager.GetTimeAttackData(map);
        bool is_published = phase == MenuWorldManager.PhaseType.Publish,
            is_counting = phase == MenuWorldManager.PhaseType.Aggregate;
        // The end of the current phase, or 0 for no countdown. Otherwise a limited or event map
        // gives its closing time when less than 15 days remain: with 14 days left it is shown,
        // with exactly 15 it is not.
        long until =
            is_published ? attack?.resultConfirmationClosedAt ?? 0
            : is_counting ? attack?.aggregateClosedAt ?? 0
            : type is WORLD_TYPE_EVENT or WORLD_TYPE_RESTRICTED or WORLD_TYPE_CONTINUOUS_LIMITED
            && MenuWorldManager.GetUnixtimeClosed(map) - now < TIME_LIMIT_SHOWN
                ? MenuWorldManager.GetUnixtimeClosed(map)
            : 0;
        m_obj_time_limit.SetActive(until > 0);
        Countdown.Show(m_text_time_limit, until);
        m_obj_ranking.SetActive(is_published || is_counting);
        if (is_published || is_counting)
            m_image_ranking_phase.Index = is_published ? 1 : 0;
        // Picture 1 marks a published result the player can confirm, picture 0 a time attack in
        // its open phase; -1 hides the icon.
        Choose(
            m_image_timeattack_icon,
            is_published
                ? MenuWorldManager.IsCanConfirmTimeAttackResult(map, now)
                    ? 1
                    : -1
                : attack is not null && phase == MenuWorldManager.PhaseType.Open
                    ? 0
                    : -1
        );
    }

    // Looks

    public void SetActiveLock(bool flag_lock)
    {
        // The callback reads m_arg when it runs, not when it is handed over, so it poses the plate
        // for the map held by then.
        MenuUtility.WaitActiveObject(m_animator.GameObject, () =>
        {
            bool is_new = MenuWorldManager.IsNew(m_arg?.MapData);
            // Three cases: a locked plate stands at the start of NEW, a new one at its end, both
            // with speed 0; any other plays PLAIN at normal speed.
            m_animator.Speed = flag_lock || is_new ? 0 : 1;
            m_animator.Play(flag_lock || is_new ? NEW : PLAIN, 0, is_new && !flag_lock ? 1 : 0);
        });
    }

    public void StartAnimationUnlock(Action? on_finished)
    {
        // Reports the end at once, so that a caller waiting for it can go on.
        if (m_arg is null)
        {
            on_finished?.Invoke();
            return;
        }
        // SetActiveLock may have left the speed at 0, and the animation would then stand still.
        m_animator.Speed = 1;
        SoundUtility.PlayMenuSE(OutGame_SE.Velkr_World_Unlock_New_Map);
        MenuUtility.WaitAnimation(m_animator, NEW, layer_index: 0, on_finished, flag_start: true);
    }
}
