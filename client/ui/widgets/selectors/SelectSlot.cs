/*
 * Builds one slot line from a template and passes its button clicks on to the events of the Arg it
 * was made with. Instantiate stores the Arg, places the line below the parent and fills the view
 * once. Owners listen on the Arg, and the click handlers do nothing while there is none.
 */
namespace Tavrin.Client.Ui;

/// <summary>One line of a list of slots: number, title, and the buttons that the list's purpose needs.</summary>
public sealed class SelectSlot : Component
{
    public enum MenuType
    {
        Edit,
        Select,
        Detail,
        Num,
    }

    public const string TEMPLATE_PATH = "Menu/Common/SelectSlot";

    public sealed class Arg(MenuType menu_type, string text, int index, bool flag_active = true, RectTransform? parent = null)
    {
        public MenuType MenuType { get; set; } = menu_type;
        public string Text { get; set; } = text;
        public int Index { get; set; } = index;
        public bool FlagActive { get; set; } = flag_active;
        public RectTransform? Parent { get; set; } = parent;
        public EventList OnDetail { get; } = new();
        public EventList OnSelected { get; } = new();
        public EventList OnInput { get; } = new();
    }

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Label m_text_index = null!;

    [SceneData]
    private Button m_button_input = null!;

    [SceneData]
    private Button m_button_detail = null!;

    [SceneData]
    private Button m_button_delete = null!;
    private Arg? m_arg;

    public static SelectSlot? Instantiate(Arg arg)
    {
        SelectSlot? made = Widget.Make<SelectSlot>(TEMPLATE_PATH);
        if (made is null)
            return null;
        made.m_arg = arg;
        made.PlaceBelow(arg.Parent);
        made.UpdateView(arg);
        return made;
    }

    /// <summary>
    /// Runs only from Instantiate, so changing the Arg's text, index or flags afterwards doesn't
    /// alter the line.
    /// </summary>
    private void UpdateView(Arg arg)
    {
        m_text_title.Text = arg.Text;
        m_text_index.Text = arg.Index.ToString();
        Show(m_button_input, arg.MenuType == MenuType.Edit);
        Show(m_button_delete, arg.MenuType == MenuType.Edit);
        // Edit shows all three buttons, Detail only this one, Select and Num none of them.
        Show(m_button_detail, arg.MenuType is MenuType.Edit or MenuType.Detail);

        void Show(Button? button, bool shows)
        {
            // A template may lack any of the buttons; those are passed over.
            if (!button.IsAlive())
                return;
            button.GameObject.SetActive(shows);
            // An inactive slot keeps its buttons visible but they can't be pressed.
            button.IsInteractable = arg.FlagActive;
        }
    }

    public void OnClickedButtonInput() => m_arg?.OnInput.Invoke();

    public void OnClickedButtonDetail() => m_arg?.OnDetail.Invoke();

    public void OnClickedButtonSelect() => m_arg?.OnSelected.Invoke();
}
