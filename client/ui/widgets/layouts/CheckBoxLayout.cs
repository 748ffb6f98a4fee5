/*
 * A single check box whose state is nothing but the active flag of its mark. Instantiate and
 * ChangeInfo both go through SetArg, which sets text, callback and mark without calling back;
 * OnClicked flips the mark and reports the new state.
 */
namespace Tavrin.Client.Ui;

/// <summary>One check box with its text; tapping the text counts too.</summary>
public sealed class CheckBoxLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/CheckBoxLayout";

    public record struct Arg(string Text, Transform? Parent, bool IsChecked, Action<bool>? OnChanged);

    [SceneData]
    private Label m_text = null!;

    [SceneData]
    private GameObject m_check_mark_obj = null!;
    private Action<bool>? m_on_changed_action;

    public static CheckBoxLayout? Instantiate(Arg arg)
    {
        CheckBoxLayout? made = Widget.Make<CheckBoxLayout>(TEMPLATE_PATH, arg.Parent);
        made?.SetArg(arg);
        return made;
    }

    /// <summary>
    /// The parent only completes the record; SetArg doesn't read it, so the box stays where it is.
    /// </summary>
    public void ChangeInfo(string text, bool is_checked, Action<bool>? on_changed) =>
        SetArg(new Arg(text, Transform.Parent, is_checked, on_changed));

    private void SetArg(Arg arg)
    {
        // The text is a key for TextTable, not the words themselves.
        m_text.Text = TextTable.GetText(arg.Text);
        m_text.TakesTouches = true;
        m_on_changed_action = arg.OnChanged;
        m_check_mark_obj.SetActive(arg.IsChecked);
    }

    public void OnClicked()
    {
        // ActiveSelf ignores hidden parents, so the state holds even while the box is out of
        // sight.
        m_check_mark_obj.SetActive(!m_check_mark_obj.ActiveSelf);
        m_on_changed_action?.Invoke(m_check_mark_obj.ActiveSelf);
    }
}
