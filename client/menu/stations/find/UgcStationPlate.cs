/*
 * Draws one row of a station list and keeps it up to date. Instantiate makes the row from a
 * template, and Show stores the Arg and picks one of three faces: a sentence, an occupied station
 * or a free place. From then on OnUpdate works only for an occupied station: it sets the home
 * mark, puts in the course picture once it is loaded and changes the balloon. The click handlers
 * pass the stored station to the callbacks of the same Arg. The second class is a heading whose
 * button and count vanish when their text is empty.
 */
using Tavrin.Client.MapObject;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.UgcStationListContents;

namespace Tavrin.Client.Menu;

/// <summary>A row of a list of stations: a station, a free place, or a sentence.</summary>
public sealed class UgcStationPlate : Component
{
    private const string TEMPLATE_PATH = "Menu/Ugc/UgcPlateLayout";
    private const float BALLOON_SECONDS = 2;

    public enum DispType
    {
        SimpleInfo,
        CourseInfo,
        /// <summary>
        /// Num is 2, the number of kinds above it; with Num or Invalid, ShowStation turns both info
        /// blocks off.
        /// </summary>
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// Equality covers every field, the callbacks too. Delegates are equal only with the same
    /// method and target, so a lambda that captures a fresh local makes a different Arg, and
    /// ChangeInfo draws the row again.
    /// </summary>
    public record struct Arg(
        UgcS3Symbol? StationInfo,
        DispType DispType,
        Action<UgcS3Symbol>? OnCreate,
        Action<UgcS3Symbol>? OnSelect,
        Action<UgcS3Symbol>? OnTransfer = null,
        bool IsChallengeCompleted = false,
        Transform? Parent = null
    )
    {
        /// <summary>
        /// A text that isn't empty wins over StationInfo: the row then shows only the sentence.
        /// </summary>
        public string? DisplayString { get; init; }
        public static Arg EmptyArg => new() { DisplayString = TextTable.GetText("TEXT_ID_UGC_STATION_LIST_NOT_FOUND") };
        public static Arg ChallengeCompletedArg =>
            new() { DisplayString = TextTable.GetText("TEXT_ID_UGC_STATION_LIST_CHALLENGE_COMPLETED") };
    }

    [SceneData]
    private Label m_on_empty_text = null!;

    [SceneData]
    private GameObject m_vacant_display = null!;

    [SceneData]
    private Label m_on_place_text = null!;

    [SceneData]
    private Label m_vacant_button_text = null!;

    [SceneData]
    private ButtonEx m_vacant_button = null!;

    [SceneData]
    private GameObject m_occupied_station_display = null!;

    [SceneData]
    private Image m_plate_image = null!;

    [SceneData]
    private Label m_station_name_text = null!;

    [SceneData]
    private Image m_balloon_image = null!;

    [SceneData]
    private GameObject m_is_favorite_station_mark_display = null!;

    [SceneData]
    private GameObject m_completed_challenge_display = null!;

    [SceneData]
    private GameObject m_obj_button_select = null!;

    [SceneData]
    private GameObject m_station_base_info = null!;

    [SceneData]
    private RectTransform m_icon = null!;

    [SceneData]
    private Label m_place_text = null!;

    [SceneData]
    private Label m_owner_name_text = null!;

    [SceneData]
    private Label[] m_station_tag_text = [];

    [SceneData]
    private GameObject m_stars = null!;

    [SceneData]
    private Label m_nice_count_text = null!;

    [SceneData]
    private Label m_play_count_text = null!;

    [SceneData]
    private Label m_player_count_text = null!;

    [SceneData]
    private GameObject m_station_course_info = null!;

    [SceneData]
    private Image m_course_image = null!;

    [SceneData]
    private Label m_course_name_text = null!;

    [SceneData]
    private Label m_course_text = null!;

    [SceneData]
    private UgcStationCourseThumbnail m_thumbnail = null!;
    /// <summary>
    /// Made when the first station with simple info is shown, then reused for later ones.
    /// </summary>
    private UgcUserIcon? m_user_icon;
    private Arg m_arg;
    private readonly List<BalloonSpriteType> m_balloons = [];
    /// <summary>
    /// Runs on over all turns and is cut to the list's length only when it is used, so the list may
    /// change its length in between.
    /// </summary>
    private int m_balloon_index;
    /// <summary>
    /// The RealTime at which the next balloon is due; 0 means at the next update.
    /// </summary>
    private double m_balloon_next;

    /// <summary>
    /// OnUpdate touches the mark only while this is true; ShowStation begins with the mark hidden.
    /// </summary>
    public bool IsDisplayHomeStation { get; set; }

    /// <summary>The station that carries the mark.</summary>
    public Func<long>? GetHomeStationIdAction { get; set; }
    private bool IsStringDisplay => !string.IsNullOrEmpty(m_arg.DisplayString);

    public static UgcStationPlate? Instantiate(Arg arg)
    {
        UgcStationPlate? made = Widget.Make<UgcStationPlate>(TEMPLATE_PATH, arg.Parent);
        made?.Show(arg);
        return made;
    }

    /// <summary>Nothing is drawn again for the same station.</summary>
    public void ChangeInfo(in Arg arg)
    {
        // Skipping an equal Arg also keeps the balloon and the home mark, which Show would hide
        // until the next update.
        if (arg != m_arg)
            Show(arg);
    }

    private void Show(in Arg arg)
    {
        // Must come first: IsStringDisplay and ShowStation read m_arg, not the parameter.
        m_arg = arg;
        m_balloon_next = 0;
        m_on_empty_text.GameObject.SetActive(IsStringDisplay);
        m_on_empty_text.Text = arg.DisplayString ?? "";
        // OnSelect decides between the two faces: a station with it is occupied, the same station
        // without it is a free place to build on or move to.
        bool is_occupied = !IsStringDisplay && arg is { OnSelect: not null, StationInfo: not null };
        m_occupied_station_display.SetActive(is_occupied);
        m_vacant_display.SetActive(!IsStringDisplay && !is_occupied);
        // Hides the balloon of the station shown before; OnUpdate brings up the right one.
        m_balloon_image.GameObject.SetActive(false);
        if (arg.StationInfo is not { } station || IsStringDisplay)
            return;
        if (is_occupied)
            ShowStation(station);
        else
        {
            m_on_place_text.Text = GeoCodeUtility.GetPlaceName(station.symbolId);
            // The label follows the same choice as OnClickedButtonCreate: without OnCreate the
            // click goes to OnTransfer.
            m_vacant_button_text.Text = TextTable.GetText(arg.OnCreate is null ? "TEXT_ID_UI_MOVE_HERE" : "TEXT_ID_UI_BUILD_HERE");
            // The flag is true only when building is offered and the player can't create a
            // station; an offer to move never sets it.
            MenuTutorialManager.LookOff(
                m_vacant_button.GameObject,
                arg.OnCreate is not null && !UgcStationDataStockHolder.GetInstance().CanCreateStation()
            );
        }
    }

    private void ShowStation(UgcS3Symbol station)
    {
        SymbolIconCatalog.DecomposeIconID(station.symbolIconId, out _, out _, out int pin);
        LoadListItemPlateSprite(m_plate_image, pin);
        m_station_name_text.Text = station.stationName;
        m_completed_challenge_display.SetActive(m_arg.IsChallengeCompleted);
        m_station_base_info.SetActive(m_arg.DispType == DispType.SimpleInfo);
        m_station_course_info.SetActive(m_arg.DispType == DispType.CourseInfo);
        m_is_favorite_station_mark_display.SetActive(false);
        if (m_arg.DispType == DispType.CourseInfo)
        {
            m_course_name_text.Text = station.stationName;
            m_course_text.Text = station.stationDescription;
            // Hidden until the picture is there. OnUpdate takes the inactive image as the sign
            // that it must still ask the thumbnail for its sprite.
            m_course_image.GameObject.SetActive(false);
            m_thumbnail.Request(station.symbolId);
            return;
        }
        string[] tags = [station.tag1, station.tag2];
        // Labels without a tag are emptied, since the row may have shown another station before.
        // With three labels and the tags "12" and "", the first gets the text of tag 12 and the
        // others get "".
        for (int i = 0; i < m_station_tag_text.Length; i++)
            m_station_tag_text[i].Text = i < tags.Length && int.TryParse(tags[i], out int tag) ? UgcUtility.GetTagText(tag) : "";
        m_stars.SetActive(!GeoCodeUtility.IsOfficialSymbol(station.symbolId)); // nobody gives those any
        m_nice_count_text.Text = station.niceCount.ToCommaString();
        m_play_count_text.Text = station.playCount.ToCommaString();
        (m_user_icon ??= UgcUserIcon.Instantiate(m_icon)).SetUserIconId(UgcUtility.FaceOf(station.userIconId));
        m_owner_name_text.Text = station.userName;
        m_place_text.Text = GeoCodeUtility.GetSymbolAddress(station.symbolId);
        m_player_count_text.Text = TextTable.GetText("TEXT_ID_UGC_STATION_CURRENT_PLAYER_COUNT", station.activeCount);
    }

    protected override void OnUpdate()
    {
        if (IsStringDisplay || m_arg is not { OnSelect: not null, StationInfo: { } station })
            return;
        // The id is asked for at each update, so the mark moves to another row as soon as the home
        // station changes.
        if (IsDisplayHomeStation)
            m_is_favorite_station_mark_display.SetActive((GetHomeStationIdAction?.Invoke() ?? 0) == station.stationId);
        if (
            m_arg.DispType == DispType.CourseInfo
            && !m_course_image.GameObject.ActiveSelf
            && m_thumbnail.TryGetSprite(station.symbolId, out Sprite? course)
            && course is not null
        )
        {
            m_course_image.Sprite = course;
            m_course_image.GameObject.SetActive(true);
        }
        // RealTime is compared with the due time, so a balloon stays for at least BALLOON_SECONDS.
        if (App.Current.Clock.RealTime >= m_balloon_next)
            TurnBalloon(station);
    }

    /// <summary>What is on at the station; several take turns.</summary>
    private void TurnBalloon(UgcS3Symbol station)
    {
        m_balloon_next = App.Current.Clock.RealTime + BALLOON_SECONDS;
        long now = TimeUtility.GetNowUnixTime();
        m_balloons.Clear();
        // Both times must be set, and the end is excluded: an event from 1000 to 2000 runs at 1000
        // but no longer at 2000. Only when no event is running does the notice of results count.
        // It is found by place, so its station_id must match too, or a notice for another station
        // at this place would show here.
        if (
            station.eventStartedTime != 0
            && station.eventEndedTime != 0
            && UgcUtility.IsViewTimeAttackBallon(station)
            && station.eventStartedTime <= now
            && now < station.eventEndedTime
        )
            m_balloons.Add(
                UgcUtility.IsTournament(station.eventPlanType) ? BalloonSpriteType.InTournament : BalloonSpriteType.InTimeAttack
            );
        else if (
            CacheDataHolder.UgcStationNoticeEvent.Find(station.symbolId) is { } note
            && note.station_id == station.stationId
            && note.start_result_date <= now
            && now < note.end_result_date
        )
            m_balloons.Add(BalloonSpriteType.InResult);
        // Not part of the choice above, so a rally can share the turns with an event or its
        // results.
        if (UgcUtility.IsStampRallyStation(station, now))
            m_balloons.Add(BalloonSpriteType.InStampRally);
        m_balloon_image.GameObject.SetActive(m_balloons.Count > 0);
        // The check also keeps the modulo from dividing by zero. With two balloons, the indexes 0,
        // 1, 2 give the first, the second and the first again.
        if (m_balloons.Count > 0)
            MenuUtility.LoadCommonSprite(m_balloon_image, GetBalloonSprite(m_balloons[m_balloon_index++ % m_balloons.Count]));
    }

    public void OnClickedButtonCreate()
    {
        if (m_arg.StationInfo is { } place)
            (m_arg.OnCreate ?? m_arg.OnTransfer)?.Invoke(place);
    }

    public void OnClickedButtonSelect()
    {
        if (m_arg.StationInfo is { } station)
            m_arg.OnSelect?.Invoke(station);
    }

    /// <summary>
    /// Gives the select button for UGC_LIST_TOP and null for any other id.
    /// </summary>
    public GameObject? GetButtonObject(int button_id) => button_id == Protocol.Definitions.Button.UGC_LIST_TOP ? m_obj_button_select : null;
}

/// <summary>The heading of some rows.</summary>
public sealed class UgcStationTypePlate : Component
{
    [SceneData]
    private Label m_title_text = null!;

    [SceneData]
    private Label m_button_text = null!;

    [SceneData]
    private GameObject m_button_display = null!;

    [SceneData]
    private Label m_count_text = null!;

    public Action? OnClickedAction { get; set; }

    public void OnClicked() => OnClickedAction?.Invoke();

    /// <summary>
    /// Empty texts hide their part, but null isn't allowed, as the lengths are read.
    /// </summary>
    public void SetUp(string title, string button, string count_text)
    {
        m_title_text.Text = title;
        m_button_text.Text = button;
        m_count_text.Text = count_text;
        // The length is compared with 0 first, then the result with ActiveSelf, so SetActive runs
        // only on a change.
        if (m_button_display.ActiveSelf != button.Length > 0)
            m_button_display.SetActive(button.Length > 0);
        if (m_count_text.GameObject.ActiveSelf != count_text.Length > 0)
            m_count_text.GameObject.SetActive(count_text.Length > 0);
    }
}
