namespace Tavrin.Client.Ui;

/// <summary>Turns whatever text id is written into the label beside it into its text, after the frame's updates.</summary>
[StandsOn(typeof(Label))]
public sealed class TextTableText : Component
{
    [SceneData]
    private string m_init_text = "";
    private Label? m_text_component;
    private string m_prev_text = "";

    public string text
    {
        get => Label?.Text ?? "";
        set
        {
            if (Label is { } label)
                label.Text = label.IsPlain ? value : TextTable.GetText(value);
        }
    }

    public Label? Label => m_text_component.OrNull() ?? (m_text_component = GetComponent<Label>());

    protected override void OnFirstFrame() => LookUp();

    protected override void OnEnabled() => LookUp();

    protected override void OnLateUpdate()
    {
        if (Label is { } label && label.Text != m_prev_text)
            LookUp();
    }

    private void LookUp()
    {
        if (Label is not { IsPlain: false } label)
            return; // what players wrote is never an id
        string found = TextTable.GetText(label.Text.Length > 0 ? label.Text : m_init_text);
        if (found.Length == 0)
            return;
        label.Text = m_prev_text = found;
    }
}
