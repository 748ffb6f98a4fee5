/*
 * Draws a past race as a list entry, either as a fresh race result or as a line of history. SetArg
 * stores the data, places the plate under its parent and redraws it; Instantiate goes through the
 * same path, so a plate can be reused with another Arg. The place shown depends on the sign of
 * Time as well as on Result, and Mode picks the visible node, the animation and whether the detail
 * button is offered.
 */
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Menu;

/// <summary>A past race in a list.</summary>
public sealed class MenuRaceSelectResultPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectResultPlate";

    /// <summary>
    /// RaceResult switches to the race node and its animation; the other two share the history
    /// node. ProfileHistory also hides the detail button and shortens the name of user cups.
    /// </summary>
    public enum PlateMode
    {
        RaceHistory,
        RaceResult,
        ProfileHistory,
    }

    /// <summary>
    /// The numeric values serve as image indexes in m_result_plate, so their order must match the
    /// images there.
    /// </summary>
    public enum ResultColorType
    {
        Gold,
        Silver,
        Bronze,
        Normal,
        Num,
    }

    public sealed class Arg(
        int race_category,
        string race_name,
        string machine_name,
        int result,
        int time,
        uint entry_time,
        string event_name,
        string course_name,
        RectTransform? parent = null
    )
    {
        public int RaceCategoryType { get; set; } = race_category;
        public string RaceName { get; set; } = race_name;
        public string MachineName { get; set; } = machine_name;
        public int Result { get; set; } = result;

        /// <summary>0: the place is a secret; negative: retired.</summary>
        public int Time { get; set; } = time;
        /// <summary>
        /// Not a constructor parameter: it is RaceHistory, the zero value, unless the caller sets
        /// it before the plate is drawn.
        /// </summary>
        public PlateMode Mode { get; set; }
        public RectTransform? Parent { get; set; } = parent;
        public long EntryTime { get; set; } = entry_time;
        public string EventName { get; set; } = event_name;
        public string CourseName { get; set; } = course_name;
        public EventList OnDetail { get; } = new();
    }

    [SceneData]
    private TextTableText m_text_race_type = null!;

    [SceneData]
    private Label m_text_race_name = null!;

    [SceneData]
    private Label m_text_machine_name = null!;

    [SceneData]
    private GameObject m_result_race_node = null!;

    [SceneData]
    private GameObject m_result_history_node = null!;

    [SceneData]
    private UIImageContainer m_result_race = null!;

    [SceneData]
    private UIImageContainer m_result_history = null!;

    [SceneData]
    private UIImageContainer? m_result_animation;

    [SceneData]
    private UIImageContainer m_result_plate = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private GameObject m_button = null!;
    private Arg? m_arg;

    public static MenuRaceSelectResultPlate? Instantiate(Arg arg)
    {
        MenuRaceSelectResultPlate? made = Widget.Make<MenuRaceSelectResultPlate>(TEMPLATE_PATH);
        // The widget is made without a parent, as SetArg places it.
        made?.SetArg(arg);
        return made;
    }

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        UpdateView(arg);
    }

    /// <summary>
    /// Takes the last image of the race container as the secret one. Call it after SetArg, since a
    /// redraw sets the index back to the place.
    /// </summary>
    public void ApplySecretRank() => m_result_race.Index = m_result_race.Count - 1;

    public void OnClickedButtonDetail()
    {
        // A click before SetArg has given the plate its data does nothing.
        if (m_arg is null)
            return;
        m_arg.OnDetail.Invoke();
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    private void UpdateView(Arg arg)
    {
        m_text_race_type.text = arg.RaceCategoryType switch
        {
            RaceCategory.OFFICIAL => "TEXT_ID_OFFICIAL_CUP",
            RaceCategory.FRIEND => "TEXT_ID_FRIEND_MATCH",
            RaceCategory.USER_CUP => "TEXT_ID_USER_CUP",
            _ => "",
        };
        m_text_race_name.Text = NameOf(arg);
        m_text_machine_name.Text = arg.MachineName;
        // Retiring overrides the result: Time -1 with Result 5 gives place 0, so image 0 and the
        // normal plate colour.
        int place = arg.Time < 0 ? 0 : arg.Result;
        bool is_race = arg.Mode == PlateMode.RaceResult;
        // A secret place takes the last history image. The race node below has no such case and
        // shows the place until ApplySecretRank is called.
        m_result_history.Index = arg.Time == 0 ? m_result_history.Count - 1 : place;
        m_result_race.Index = place;
        if (m_result_animation.IsAlive())
            m_result_animation.Index = place;
        m_result_race_node.SetActive(is_race);
        m_result_history_node.SetActive(!is_race);
        m_result_plate.GameObject.SetActive(true);
        // Places 1, 2 and 3 become 0, 1 and 2, which are gold, silver and bronze. Place 0 or 4 and
        // beyond falls to Normal, index 3.
        m_result_plate.Index = (int)(place is >= 1 and <= 3 ? (ResultColorType)(place - 1) : ResultColorType.Normal);
        m_animator.Enabled = is_race;
        // No details for a secret place or in a profile; a retired race, with its negative time,
        // keeps the button.
        m_button.SetActive(arg.Time != 0 && arg.Mode != PlateMode.ProfileHistory);
    }

    /// <summary>
    /// Profiles show a user cup by its bare race name. Otherwise the category picks a text filled
    /// with race name, local entry time and event name, and an unknown category falls back to the
    /// race name.
    /// </summary>
    private static string NameOf(Arg arg)
    {
        if (arg is { Mode: PlateMode.ProfileHistory, RaceCategoryType: RaceCategory.USER_CUP })
            return arg.RaceName;
        string text = arg.RaceCategoryType switch
        {
            RaceCategory.OFFICIAL => "TEXT_ID_RESULT_PLATE_OFFICIAL_CUP",
            RaceCategory.FRIEND => "TEXT_ID_RESULT_PLATE_FRIEND_MATCH",
            RaceCategory.USER_CUP => "TEXT_ID_RESULT_PLATE_USER_CUP",
            _ => "",
        };
        return text.Length == 0
            ? arg.RaceName
            : TextTable.GetText(text, arg.RaceName, TimeUtility.ConvertLocalFromUnixTime(arg.EntryTime), arg.EventName);
    }
}
