/*
 * Shows three dialogs about grades: the one a season ended with, one gained in a promotion series,
 * and a series lost. Each has a static Show that opens it, fills in its labels and emblems if it
 * has them, and plays a chain that closes with a fade of the canvas group. If the dialog can't be
 * opened, Show calls end at once, so that a waiting caller such as the result scene isn't held up.
 * The first and the last wait for a touch, the second for its button.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The grade with which a season has ended.</summary>
public sealed class MenuPvpGradeAnnounceDialog : MenuPvpDialog
{
    private const float FADE = 0.25f;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private CanvasGroup m_canvas_group = null!;

    [SceneData]
    private Label m_text_season_name = null!;

    [SceneData]
    private MenuPvpEmblemParent m_emblem_parent = null!;

    [SceneData]
    private Label m_emblem_name = null!;

    /// <summary>Higher grades look grander, and sound so.</summary>
    private static string GetAnimationStateName(int emblem_id) =>
        emblem_id switch
        {
            2 or 3 => "ResultAnnounceGrade2Animation",
            4 or 5 => "ResultAnnounceGrade3Animation",
            6 => "ResultAnnounceGrade4Animation",
            _ => "ResultAnnounceGrade1Animation",
        };

    /// <summary>
    /// The steps differ from those of the animation. Emblems 4 and 5 share one animation but sound
    /// as 507 and 508, while 2 and 3 have a grander animation than 1 and the same sound, 506.
    /// Unknown ids fall to the lowest step in both.
    /// </summary>
    internal static int GetEmblemSEId(int emblem_id) =>
        emblem_id switch
        {
            4 => 507,
            5 or 6 => 508,
            _ => 506,
        };

    public static void Show(ApiTavrinResponsePvpResult season, Action end)
    {
        if (Open<MenuPvpGradeAnnounceDialog>("MenuPvpGradeAnnounceDialog") is not { } dialog)
        {
            end();
            return;
        }
        MissionAchievementDisplay.WaitFor(dialog);
        dialog.m_text_season_name.Text = TextTable.GetText(season.name);
        dialog.m_emblem_parent.SetEmblemAndLevel(season.emblemId, season.emblemLevel);
        dialog.m_emblem_name.Text = MenuPvpHeader.GradeName(season.emblemName, season.emblemLevel);
        MenuPvpSeasonImage.UpdateAllSeasonImage(dialog.GameObject, season.pvpDisplayNumber);
        // A touch during the animation only skips it. The separate wait for a touch comes after
        // it, so the grade stays on view until the player goes on, and the fade to 0 comes before
        // end.
        dialog.Play(
            end,
            MenuPvpUtility.CreateChainPlaySE(GetEmblemSEId(season.emblemId)),
            MenuPvpUtility.TouchSkip(new ChainAnimator(dialog.m_animator, GetAnimationStateName(season.emblemId))),
            MenuPvpUtility.CreateChainOnTouch(),
            MenuPvpUtility.CreateChainCanvasGroupFade(dialog.m_canvas_group, FADE, 0)
        );
    }
}

/// <summary>A promotion series was won.</summary>
public sealed class MenuPvpGradeUpDialog : MenuPvpDialog
{
    private const float SETTLED = 2.4f,
        FADE = 0.2f;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private CanvasGroup m_canvas_group = null!;

    [SceneData]
    private MenuPvpEmblemParent m_emblem_old1 = null!;

    [SceneData]
    private MenuPvpEmblemParent m_emblem_new1 = null!;

    [SceneData]
    private ButtonEx m_button_ok = null!;

    [SceneData]
    private Label m_text_grade_text = null!;

    /// <summary>
    /// Takes both records because the old and the new emblem are shown together, while the label
    /// names only the new grade.
    /// </summary>
    public static void Show(PvpOldInfo before, PvpInfo after, Action end)
    {
        if (Open<MenuPvpGradeUpDialog>("MenuPvpGradeUpDialog") is not { } dialog)
        {
            end();
            return;
        }
        MissionAchievementDisplay.WaitFor(dialog);
        dialog.m_text_grade_text.Text = MenuPvpHeader.GradeName(after.emblemName, after.emblemLevel);
        dialog.m_emblem_old1.SetEmblemAndLevel(before.emblemId, before.emblemLevel);
        dialog.m_emblem_new1.SetEmblemAndLevel(after.emblemId, after.emblemLevel);
        // Two sequences run side by side, and the first to finish ends the whole. That has to be
        // this one, with the button and the fade, so that the player can leave at any moment of
        // the animation.
        var seen = new ChainClipping();
        seen.Add(
            new ChainSequence()
                .Add(MenuPvpUtility.CreateChainButtonClick(dialog.m_button_ok))
                .Add(MenuPvpUtility.CreateChainCanvasGroupFade(dialog.m_canvas_group, FADE, 0))
        );
        // ChainInfinity keeps this sequence from finishing by itself. Without it the dialog would
        // go as soon as the animation was over, before the button was pressed.
        seen.Add(
            new ChainSequence()
                .Add(MenuPvpUtility.CreateChainPlayJingle(Jingle.Jingle_Stadium_Grade_Up))
                .Add(MenuPvpUtility.CreateChainAnimatorForwardOnTouch(dialog.m_animator, "GradeUpAnimation", SETTLED))
                .Add(new ChainInfinity())
        );
        dialog.Play(end, seen);
    }
}

/// <summary>A promotion series was lost.</summary>
public sealed class MenuPvpGradeFailureDialog : MenuPvpDialog
{
    private const float FADE = 0.2f;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private CanvasGroup m_canvas_group = null!;

    /// <summary>
    /// Needs no data about the grade, as a lost series leaves nothing to fill in. MenuPvpResult
    /// hides the series dialog only in the end given here, so the end must come in both branches.
    /// </summary>
    public static void Show(Action end)
    {
        if (Open<MenuPvpGradeFailureDialog>("MenuPvpGradeFailureDialog") is not { } dialog)
            end();
        else
            dialog.Play(
                end,
                MenuPvpUtility.CreateChainPlaySE(OutGame_SE.Customizing_modify_Fail),
                MenuPvpUtility.TouchSkip(new ChainAnimator(dialog.m_animator, "GradeFailureAnimation")),
                MenuPvpUtility.CreateChainOnTouch(),
                MenuPvpUtility.CreateChainCanvasGroupFade(dialog.m_canvas_group, FADE, 0)
            );
    }
}
