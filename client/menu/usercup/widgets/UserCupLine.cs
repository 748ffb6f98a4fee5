namespace Tavrin.Client.Menu;

/// <summary>A caption and its value: a line of a schedule, of a plan's terms or over rewards.</summary>
public sealed class UserCupLine : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupLine";

    [SceneData]
    private Label m_text_label = null!,
        m_text_data = null!;

    public static void Instantiate(string label, string data, RectTransform parent)
    {
        if (Widget.Make<UserCupLine>(TEMPLATE_PATH, parent) is { } made)
        {
            made.m_text_label.Text = TextTable.GetText(label);
            made.m_text_data.Text = data;
        }
    }
}
