/*
 * Shows the points won and then hands control back through a callback. Show must follow
 * Instantiate, as it sets the texts and starts the wait after which a touch can close the dialog.
 * The close either plays the usual closing or, for the last dialog, goes through LeadOn.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>Tells after a race what it has brought the team.</summary>
public sealed class TeamPointGetDialog : Component
{
    public enum DialogType
    {
        PvpBattle,
        TeamBattle,
    }

    public const string TEMPLATE_PATH = "Menu/Team/TeamPointGetDialog";

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_point = null!;

    [SceneData]
    private TextTableText m_text_message1 = null!,
        m_text_message2 = null!;
    private Action? m_on_end;
    private bool m_is_last;

    public static TeamPointGetDialog? Instantiate() => OwnDialog.Open<TeamPointGetDialog>(TEMPLATE_PATH);

    /// <param name="is_last">It is seen until the next screen is ready.</param>
    public void Show(DialogType dialogtype, int getPoint, Action? end, bool is_last = false)
    {
        m_is_last = is_last;
        // Goes into both text ids: TeamBattle gives TEXT_ID_TEAM_POINT_TIME_01 and _02, any other
        // type the RENTAL pair.
        string kind = dialogtype == DialogType.TeamBattle ? "TIME" : "RENTAL";
        m_on_end = end;
        m_text_point.Text = getPoint + " pt";
        m_text_message1.text = $"TEXT_ID_TEAM_POINT_{kind}_01";
        m_text_message2.text = $"TEXT_ID_TEAM_POINT_{kind}_02";
        SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_ResultWindow);
        // Touches are taken only after the opening motion. The dialog may be destroyed during the
        // wait, hence the check before its GameObject is used.
        MenuUtility.WaitAnimation(
            m_animator,
            "CM_Dialog_In",
            layer_index: 0,
            () =>
            {
                if (!IsDestroyed)
                    TouchAnywhere.Add(GameObject, OnClickedButtonOk);
            },
            flag_wait_start: false
        );
    }

    public void OnClickedButtonOk()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_is_last)
            StartRoutine(LeadOn());
        else
            this.CloseDialog(m_animator, m_on_end);
    }

    /// <summary>
    /// The callback runs once StandFromNow is through and before Destroy, so the dialog is still
    /// there when the next step begins.
    /// </summary>
    private IEnumerator LeadOn()
    {
        Action? end = m_on_end;
        m_on_end = null; // a second touch has nothing to end
        yield return StandingPicture.StandFromNow();
        end.SafeInvoke();
        Destroy(GameObject);
    }
}
