/*
 * One row of the present list, drawn from an Arg. MenuPresentTop creates plates as the list grows
 * and later gives them a new Arg through ChangeItem, so nothing on a plate may outlive its
 * present: Reflesh sets every text, the icon and the button anew. While a present with a time
 * limit is shown, OnUpdate rewrites the remaining time.
 */
namespace Tavrin.Client.Menu;

/// <summary>A present that waits, or one that was taken.</summary>
public sealed class MenuPresentPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Present/MenuPresentPlate";
    /// <summary>
    /// A title with more options than this is shown without them.
    /// </summary>
    private const int MOST_OPTIONS = 4;

    public sealed class Arg
    {
        public MenuPresentManager.DataType DataType { get; init; }
        public long PresentId { get; init; }
        public string TextId { get; init; } = "";
        public List<string>? TextIdOptionList { get; init; }
        public string Title { get; init; } = "";
        public int ItemId { get; init; }
        public int Rarity { get; init; }
        public int ItemCount { get; init; }

        /// <summary>Until when it waits, 0 for ever; in the log when it was taken.</summary>
        public long UnixTime { get; init; }
        public RectTransform? Parent { get; init; }
        public Action<long>? OnSelected { get; init; }
    }

    [SceneData]
    private IconParts m_icon = null!;

    [SceneData]
    private Label m_title_text = null!;

    [SceneData]
    private Label m_name_text = null!;

    [SceneData]
    private Label m_day_text = null!;

    [SceneData]
    private GameObject m_obj_button = null!;
    /// <summary>
    /// Null until the first ChangeItem; drawing, ticking and clicking do nothing before that.
    /// </summary>
    private Arg? m_arg;

    /// <summary>
    /// Gives null if the widget can't be made.
    /// </summary>
    public static MenuPresentPlate? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuPresentPlate>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.ChangeItem(arg);
        return made;
    }

    public void ChangeItem(Arg arg)
    {
        m_arg = arg;
        Reflesh();
    }

    public void Reflesh()
    {
        if (m_arg is not { } arg)
            return;
        m_title_text.Text = TitleOf(arg);
        // An id below 1 stands for no item and leaves the name empty.
        m_name_text.Text = arg.ItemId < 1 ? "" : $"{MenuUtility.GetItemName(arg.ItemId)} {MenuUtility.CountText(arg.ItemCount)}";
        MenuUtility.SetupIcon(m_icon, MenuUtility.ItemIconType.Rarity, instance_id: 0, arg.ItemId, arg.Rarity, pit: -1, text: "");
        m_day_text.Text = DayOf(arg);
        // What has been taken can't be taken again, so the log has no button.
        m_obj_button.SetActive(arg.DataType != MenuPresentManager.DataType.Log);
    }

    private static string DayOf(Arg arg) =>
        arg.DataType == MenuPresentManager.DataType.Log
            ? TextTable.GetText("TEXT_ID_PRESENT_DATE") + " " + MenuUtility.GetTextDate(arg.UnixTime)
            : TextTable.GetText("TEXT_ID_PRESENT_LIMIT")
                + " "
                + (
                    arg.UnixTime == 0
                        ? TextTable.GetText("TEXT_ID_PRESENT_NO_LIMIT")
                        : MenuUtility.GetTimeLimitText(arg.UnixTime, flag_second: false)
                );

    /// <summary>The time that is left runs on.</summary>
    protected override void OnUpdate()
    {
        // A date in the log and "no limit" don't change, so only a running limit is written each
        // frame.
        if (m_arg is { UnixTime: > 0 } arg && arg.DataType != MenuPresentManager.DataType.Log)
            m_day_text.Text = DayOf(arg);
    }

    /// <summary>
    /// The fixed title serves only when there is no text id. With an id, 1 to 4 options are put
    /// into the text; none or 5 give the plain text.
    /// </summary>
    private static string TitleOf(Arg arg) =>
        string.IsNullOrEmpty(arg.TextId) ? arg.Title
        : arg.TextIdOptionList is { Count: >= 1 and <= MOST_OPTIONS } options ? TextTable.GetText(arg.TextId, [.. options])
        : TextTable.GetText(arg.TextId);

    public void OnClickedButton()
    {
        if (m_arg is null)
            return;
        // The id is read at the click, so a reused plate answers for the present it shows now.
        m_arg.OnSelected?.Invoke(m_arg.PresentId);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
