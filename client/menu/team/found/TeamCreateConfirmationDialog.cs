/*
 * Shows the entered data of a new team for a last check and lets the player confirm or cancel.
 * Instantiate opens the dialog and fills it from Arg, whose texts are displayed as given, and the
 * two button handlers close it. Founding the team is left to the caller's OnExecute.
 */
namespace Tavrin.Client.Menu;

/// <summary>A new team as it will be, before it is founded.</summary>
public sealed class TeamCreateConfirmationDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/Team/TeamCreateConfirmationDialog";

    public sealed record Arg(
        string Name,
        string Abbreviation,
        string Emblem,
        string Comment,
        string Atmosphere,
        string Receptionist,
        string Region,
        Action? OnExecute
    );

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_name = null!,
        m_text_abbreviation = null!,
        m_text_receptionist = null!,
        m_text_atmosphere = null!,
        m_text_region = null!,
        m_text_comment = null!;

    [SceneData]
    private Image m_image_emblem = null!;
    private Arg m_arg = null!;

    public static TeamCreateConfirmationDialog? Instantiate(Arg arg)
    {
        TeamCreateConfirmationDialog? made = OwnDialog.Open<TeamCreateConfirmationDialog>(TEMPLATE_PATH);
        // Without a dialog the caller gets null, and OnExecute will not be called.
        if (made is null)
            return null;
        // Kept for OnClickedButtonExecute, which needs it after this method has returned.
        made.m_arg = arg;
        made.m_text_name.Text = arg.Name;
        made.m_text_abbreviation.Text = arg.Abbreviation;
        made.m_text_comment.Text = arg.Comment;
        made.m_text_atmosphere.Text = arg.Atmosphere;
        made.m_text_receptionist.Text = arg.Receptionist;
        made.m_text_region.Text = arg.Region;
        MenuTeamManager.InstantiateTeamEmblem(made.m_image_emblem, arg.Emblem, arg.Abbreviation, TeamEmblemPlate.EmblemSize.Middle);
        return made;
    }

    public void OnClickedButtonExecute()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The action is handed to CloseDialog instead of being invoked here. It may be null, as
        // Arg allows.
        this.CloseDialog(m_animator, m_arg.OnExecute);
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // Closes without passing OnExecute, so cancelling founds nothing.
        this.CloseDialog(m_animator);
    }
}
