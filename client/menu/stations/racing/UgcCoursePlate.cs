/*
 * Shows one slot for a race and passes clicks on to whoever owns the plate. SetArg keeps the
 * argument and works out from the race, its event, the lock and the given callbacks which parts
 * are visible; the click methods read the same argument later, so it has to be set before they can
 * do anything. The thumbnail comes separately through SetThumbnailSprite.
 */
using Tavrin.Protocol.Records;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

/// <summary>One of a station's places for races: the race in it, or room for one.</summary>
public sealed class UgcCoursePlate : Component
{
    private const string TEMPLATE_PATH = "Menu/Ugc/UgcCoursePlate";

    /// <summary>What isn't given can't be done with the race.</summary>
    public record struct Arg(int Index)
    {
        public UgcRaceSlot? RaceSlot { get; set; }
        public bool IsLocked { get; set; }
        /// <summary>
        /// Only shown, in place of the name, when the slot is locked and has no race.
        /// </summary>
        public int ReleaseLevel { get; set; }
        public Action<int>? OnCreateRace { get; set; }
        public Action<UgcRaceSlot>? OnDeleteRace { get; set; }
        public Action<UgcRaceInfo>? OnCreateEvent { get; set; }
        public Action<UgcRaceInfo, CourseRecord?, Sprite?>? OnDetail { get; set; }
        public Action<UgcRaceInfo>? OnChangeDescription { get; set; }
    }

    [SceneData]
    private Image m_course_thumbnail = null!;

    [SceneData]
    private GameObject m_cource_thumbnail_display = null!;

    [SceneData]
    private GameObject m_counts_display = null!;

    [SceneData]
    private GameObject m_on_event_display = null!;

    [SceneData]
    private GameObject m_no_event_display = null!;

    [SceneData]
    private GameObject m_change_description_display = null!;

    [SceneData]
    private GameObject m_delete_course_display = null!;

    [SceneData]
    private GameObject m_recommendation_display = null!;

    [SceneData]
    private GameObject m_locked_display = null!;

    [SceneData]
    private Label m_course_name = null!;

    [SceneData]
    private GameObject m_stars = null!;

    [SceneData]
    private Label m_nice_text = null!;

    [SceneData]
    private Label m_play_text = null!;

    [SceneData]
    private Label m_complete_rate_text = null!;

    [SceneData]
    private Label m_on_event_description = null!;

    [SceneData]
    private Label m_on_event_period = null!;

    [SceneData]
    private Label m_detail_button_text = null!;

    [SceneData]
    private GameObject m_obj_button_create = null!;
    private Arg m_arg;

    /// <summary>
    /// Null both without a slot and with an empty one. It is looked up again at each read, so a
    /// click sees what the slot holds at that moment.
    /// </summary>
    private UgcRaceInfo? Race => m_arg.RaceSlot?.raceInfo.FirstOrDefault();

    public static UgcCoursePlate? Instantiate(Transform parent) => Widget.Make<UgcCoursePlate>(TEMPLATE_PATH, parent);

    public void SetArg(Arg arg)
    {
        // Arg is a struct, so this is a copy: setting its properties afterwards doesn't reach the
        // plate until SetArg is called again.
        m_arg = arg;
        UgcRaceInfo? race = Race;
        // An event counts until its results close, not just until it finishes, and also before it
        // starts. The clock is read only here, so an event that closes while the plate is shown
        // stays until the next SetArg.
        UgcTimeAttack? timed =
            race?.timeAttack.FirstOrDefault() is { } found && TimeUtility.GetNowUnixTime() < found.resultConfirmationClosedAt
                ? found
                : null;
        m_locked_display.SetActive(arg.IsLocked);
        foreach (GameObject part in (GameObject[])[m_cource_thumbnail_display, m_counts_display])
            part.SetActive(race is not null);
        m_change_description_display.SetActive(race is not null && arg.OnChangeDescription is not null);
        // A race can only come from a slot, so RaceSlot isn't null once the first test holds.
        m_recommendation_display.SetActive(race is not null && arg.RaceSlot!.isHome);
        m_on_event_display.SetActive(timed is not null);
        // During an event neither a second event nor deletion is offered.
        m_no_event_display.SetActive(race is not null && timed is null && arg.OnCreateEvent is not null);
        m_delete_course_display.SetActive(race is not null && timed is null && arg.OnDeleteRace is not null);
        // One button for two uses: with a race it stays even when the slot is locked, without one
        // it needs an open slot and someone to create the race.
        m_obj_button_create.SetActive(race is not null || !arg.IsLocked && arg.OnCreateRace is not null);
        m_detail_button_text.Text =
            race is null ? "TEXT_ID_UGC_COURSE_CREATE_RACE"
            : timed is not null ? "TEXT_ID_UGC_COURSE_EVENT_DETAIL"
            : "TEXT_ID_UGC_COURSE_COURSE_DETAIL";
        // The name of a race goes before the lock; only an empty slot tells its release level or
        // that it has room.
        m_course_name.Text = race?.name
            ?? (
                arg.IsLocked
                    ? TextTable.GetText("TEXT_ID_UGC_COURSE_SLOT_RELEASE_LEVEL", arg.ReleaseLevel)
                    : TextTable.GetText("TEXT_ID_UI_ROOM_FOR_A_RACE")
            );
        // The counts below need a race; their display has been switched off above.
        if (race is null)
            return;
        m_stars.SetActive(UgcRaceNice.IsFor(race));
        m_nice_text.Text = race.niceCount.ToCommaString();
        m_play_text.Text = race.playCount.ToCommaString();
        // Without any plays there is no rate to speak of, so dashes stand in for 0%.
        m_complete_rate_text.Text = race.playCount > 0 ? $"{race.completeRate}%" : "--%";
        if (timed is null)
            return;
        m_on_event_description.Text = timed.name;
        m_on_event_period.Text = MenuUtility.GetTextPeriod(timed.startAt, timed.finishAt);
    }

    /// <summary>
    /// SetArg leaves the picture alone, so a plate that is given another race needs a call here as
    /// well. Null hides the image itself, while SetArg switches the display by whether there is a
    /// race.
    /// </summary>
    public void SetThumbnailSprite(Sprite? sprite)
    {
        m_course_thumbnail.Sprite = sprite;
        m_course_thumbnail.GameObject.SetActive(sprite is not null);
    }

    /// <summary>
    /// Gives the button even while it is hidden, and null for any other id.
    /// </summary>
    public GameObject? GetButtonObject(int button_id) => button_id == Button.CREATE_RACE_TOP ? m_obj_button_create : null;

    /// <summary>
    /// Follows the same choice as the button's text: details if there is a race, otherwise a new
    /// one for this slot's index. The sprite goes along as it is now, null if none has been set.
    /// </summary>
    public void OnClickedShowDetail()
    {
        if (Race is { } race)
            m_arg.OnDetail?.Invoke(race, race.course, m_course_thumbnail.Sprite);
        else
            m_arg.OnCreateRace?.Invoke(m_arg.Index);
    }

    public void OnClickedOpenEvent()
    {
        if (Race is { } race)
            m_arg.OnCreateEvent?.Invoke(race);
    }

    public void OnClickedChangeDescription()
    {
        if (Race is { } race)
            m_arg.OnChangeDescription?.Invoke(race);
    }

    /// <summary>
    /// Hands over the whole slot, not the race in it, unlike the other actions on a race.
    /// </summary>
    public void OnClickedDelete()
    {
        if (m_arg.RaceSlot is { } slot)
            m_arg.OnDeleteRace?.Invoke(slot);
    }
}
