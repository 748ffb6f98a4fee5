/*
 * Builds the widget that shows a room's host and key; Instantiate makes it from the template,
 * fills both labels and returns null if it can't be made.
 */
namespace Tavrin.Client.Menu;

/// <summary>Whose room it is, and the number that lets friends in.</summary>
public sealed class MenuRaceSelectMatchId : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectMatchId";

    public sealed record Arg(string? HostName, int MatchId, RectTransform? Parent);

    [SceneData]
    private Label m_text_host_name = null!;

    [SceneData]
    private Label m_text_match_id = null!;

    public static MenuRaceSelectMatchId? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuRaceSelectMatchId>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // Without a name the label keeps what the template holds.
        if (arg.HostName is not null)
            made.m_text_host_name.Text = TextTable.GetText("TEXT_ID_HOST_NAME", arg.HostName);
        made.m_text_match_id.Text = MenuRaceSelectManager.GetSelectRoomCodeString(arg.MatchId);
        return made;
    }
}
