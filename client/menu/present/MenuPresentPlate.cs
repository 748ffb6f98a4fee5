namespace Tavrin.Client.Menu;

/// <summary>A present that waits, or one that was taken.</summary>
public sealed class MenuPresentPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Present/MenuPresentPlate";
    private const int MOST_OPTIONS = 4;

    /// <param name="unix_time">Until when it waits, 0 for ever; in the log when it was taken.</param>
    public sealed class Arg(
        MenuPresentManager.DataType data_type,
        long present_id,
        string text_id,
        List<string>? text_id_option_list,
        string title,
        int item_id,
        int rarity,
        int item_count,
        long unix_time,
        RectTransform? parent
    )
    {
        public MenuPresentManager.DataType DataType { get; set; } = data_type;
        public long PresentId { get; set; } = present_id;
        public string TextId { get; set; } = text_id;
        public List<string>? TextIdOptionList { get; set; } = text_id_option_list;
        public string Title { get; set; } = title;
        public int ItemId { get; set; } = item_id;
        public int Rarity { get; set; } = rarity;
        public int ItemCount { get; set; } = item_count;
        public long UnixTime { get; set; } = unix_time;
        public RectTransform? Parent { get; set; } = parent;
        public EventList<long> OnSelected { get; } = new();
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
    private Arg? m_arg;

    public static MenuPresentPlate? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuPresentPlate>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_arg = arg;
        made.Reflesh();
        return made;
    }

    public void ChangeItem(
        MenuPresentManager.DataType data_type,
        long present_id,
        string text_id,
        List<string>? text_id_option_list,
        string title,
        int item_id,
        int rarity,
        int item_count,
        long unix_time
    )
    {
        if (m_arg is not { } arg)
            return;
        (arg.DataType, arg.PresentId, arg.TextId, arg.TextIdOptionList, arg.Title) = (
            data_type,
            present_id,
            text_id,
            text_id_option_list,
            title
        );
        (arg.ItemId, arg.Rarity, arg.ItemCount, arg.UnixTime) = (item_id, rarity, item_count, unix_time);
        Reflesh();
    }

    public void Reflesh()
    {
        if (m_arg is not { } arg)
            return;
        bool is_log = arg.DataType == MenuPresentManager.DataType.Log;
        m_title_text.Text = TitleOf(arg);
        m_name_text.Text = arg.ItemId < 1 ? "" : $"{MenuUtility.GetItemName(arg.ItemId)} ×{arg.ItemCount.ToCommaString()}";
        MenuUtility.SetupIcon(m_icon, MenuUtility.ItemIconType.Rarity, instance_id: 0, arg.ItemId, arg.Rarity, pit: -1, text: "");
        m_day_text.Text = is_log
            ? TextTable.GetText("TEXT_ID_PRESENT_DATE") + " " + DateOf(arg.UnixTime)
            : TextTable.GetText("TEXT_ID_PRESENT_LIMIT")
                + " "
                + (
                    arg.UnixTime == 0
                        ? TextTable.GetText("TEXT_ID_PRESENT_NO_LIMIT")
                        : MenuUtility.GetTimeLimitText(arg.UnixTime, flag_second: false)
                );
        m_obj_button.SetActive(!is_log);
    }

    private static string TitleOf(Arg arg) =>
        string.IsNullOrEmpty(arg.TextId) ? arg.Title
        : arg.TextIdOptionList is { Count: >= 1 and <= MOST_OPTIONS } options ? TextTable.GetText(arg.TextId, [.. options])
        : TextTable.GetText(arg.TextId);

    private static string DateOf(long unix_time)
    {
        DateTime date = TimeUtility.ConvertLocalFromUnixTime(unix_time);
        return TextTable.GetText("TEXT_ID_DATE_YEAR", date.Year, date.Month, date.Day, date.Hour, date.Minute);
    }

    public void OnClickedButton()
    {
        if (m_arg is null)
            return;
        m_arg.OnSelected.Invoke(m_arg.PresentId);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
