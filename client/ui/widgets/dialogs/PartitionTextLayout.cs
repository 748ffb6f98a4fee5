/*
 * Makes a heading from its template under the given parent and sets its text at once; SetText can
 * change it later. If the template gives nothing, the result is null and no text is set.
 */
namespace Tavrin.Client.Ui;

/// <summary>A section heading in the lists of a station's races.</summary>
public sealed class PartitionTextLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Ugc/UgcParticipationSectionText";

    public record struct Arg(string Text, Transform? Parent);

    [SceneData]
    private Label m_text = null!;

    public static PartitionTextLayout? Instantiate(Arg arg)
    {
        PartitionTextLayout? made = Widget.Make<PartitionTextLayout>(TEMPLATE_PATH, arg.Parent);
        made?.SetText(arg.Text);
        return made;
    }

    public void SetText(string text) => m_text.Text = text;
}
