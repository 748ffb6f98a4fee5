/*
 * Couples a check mark with a dropdown that can be used only while the mark is on. The Arg given
 * to Instantiate holds the live state: clicks, choices and SetCheckFlag write to it, and
 * UpdateView copies it to the widgets. So the caller can read the outcome from its Arg or through
 * GetCheckIndex.
 */
namespace Tavrin.Client.Menu;

/// <summary>A condition that can be switched on, with one of several texts to choose then.</summary>
public sealed class DropdownCheckBox : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/DropdownCheckBox";

    public sealed class Arg(string title, List<string> text_list, bool check_button, int check_index, RectTransform? parent)
    {
        public string Title { get; } = title;
        public List<string> TextList { get; } = [.. text_list];
        public bool CheckButton { get; set; } = check_button;
        public int CheckIndex { get; set; } = check_index;
        public RectTransform? Parent { get; } = parent;
        public EventList<bool> OnSelected { get; } = new();
    }

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private GameObject m_obj_check = null!;

    [SceneData]
    private Dropdown m_dropdown = null!;
    private Arg m_arg = null!;

    public static DropdownCheckBox? Instantiate(Arg arg)
    {
        DropdownCheckBox? made = Widget.Make<DropdownCheckBox>(TEMPLATE_PATH, arg.Parent);
        if (made is null)
            return null;
        made.m_arg = arg;
        made.m_text_title.text = arg.Title;
        made.m_dropdown.Options = arg.TextList;
        // Runs after m_arg is set, which it reads, and before the listener is added, so the first
        // value isn't taken for a choice.
        made.UpdateView();
        made.m_dropdown.Changed.AddListener(index =>
        {
            if (arg.CheckIndex == index)
                return;
            arg.CheckIndex = index;
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        });
        return made;
    }

    /// <summary>-1 while it is off.</summary>
    public int GetCheckIndex() => m_arg.CheckButton ? m_arg.CheckIndex : -1;

    public void SetCheckFlag(int index, bool flag)
    {
        m_arg.CheckButton = flag;
        // As uint, -1 becomes 4294967295 and fails the test, so with three texts only 0 to 2
        // replace the choice; other numbers leave it as it was.
        if ((uint)index < m_arg.TextList.Count)
            m_arg.CheckIndex = index;
        UpdateView();
    }

    public void OnClickedButton()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        // -1 flips the mark and keeps the chosen text for the next time.
        SetCheckFlag(index: -1, !m_arg.CheckButton);
        m_arg.OnSelected.Invoke(m_arg.CheckButton);
    }

    private void UpdateView()
    {
        m_obj_check.SetActive(m_arg.CheckButton);
        m_dropdown.IsInteractable = m_arg.CheckButton;
        m_dropdown.Value = m_arg.CheckIndex;
        m_dropdown.RefreshLook();
    }
}
