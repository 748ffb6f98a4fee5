/*
 * Opens a dialog with the player's place and points in a season, plays it, and calls back when it
 * is done. MenuPvpSeason waits on that callback, so Show also calls it when no dialog could be
 * opened. The place chooses the animation, the picture, the number and the sound, while the points
 * count up beside them.
 */
namespace Tavrin.Client.Menu;

/// <summary>The player's place in a season's ranking by speed points.</summary>
public sealed class MenuPvpGekisouPointRankingDialog : MenuPvpDialog
{
    /// <summary>
    /// Length of the closing fade, handed to the canvas group chain in Show.
    /// </summary>
    private const float FADE = 0.25f;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private CanvasGroup m_canvas_group = null!;

    [SceneData]
    private Label m_text_season_name = null!;

    /// <summary>By place; the last one stands for all others.</summary>
    [SceneData]
    private UIImageContainer m_image_rank = null!;

    [SceneData]
    private Label m_text_rank = null!;

    [SceneData]
    private Label m_text_point = null!;

    /// <summary>The better the place, the more it is made of.</summary>
    internal static string StateOf(int place) =>
        place switch
        {
            1 => "ResultAnnounceRANK4Animation",
            2 => "ResultAnnounceRANK3Animation",
            3 => "ResultAnnounceRANK2Animation",
            >= 4 and <= 10 => "ResultAnnounceRANK5Animation",
            _ => "ResultAnnounceRANKAnimation",
        };

    public static void Show(int place, int season_number, string season_name, int points, Action end)
    {
        // Calling end here keeps the waiting season routine going; a bare return would leave it
        // standing at this step.
        if (Open<MenuPvpGekisouPointRankingDialog>("MenuPvpGekisouPointRankingDialog") is not { } dialog)
        {
            end();
            return;
        }
        dialog.m_text_season_name.Text = TextTable.GetText(season_name);
        // Places 1, 2 and 3 use pictures 0, 1 and 2, and everything else uses picture 3. Place 12
        // thus gets picture 3 with the text 12 over it, while place 2 gets picture 1 and no text.
        dialog.m_image_rank.Index = place is >= 1 and <= 3 ? place - 1 : 3;
        dialog.m_text_rank.ShowText(place <= 3 ? "" : place.ToCommaString()); // the first three are pictures
        // The counting starts after a wait, so the label needs its zero now or it would show its
        // old text until then.
        dialog.m_text_point.Text = "0";
        MenuPvpSeasonImage.UpdateAllSeasonImage(dialog.GameObject, season_number);
        // Animation, sound and points run side by side. The inner sequence holds the points back
        // for one second and then counts from 0 up to the given number.
        ChainSet told = new ChainParallel()
            .Add(new ChainAnimator(dialog.m_animator, StateOf(place)))
            .Add(
                MenuPvpUtility.CreateChainPlaySE(
                    place <= 1 ? OutGame_SE.AutoEntry_Result_1_First
                    : place <= 3 ? OutGame_SE.AutoEntry_Result_2_3_Second
                    : OutGame_SE.AutoEntry_Result_4_Fourth
                )
            )
            .Add(
                new ChainSequence()
                    .Add(new ChainWaitSecond(1))
                    .Add(CountUp(1, 0, points, shown => dialog.m_text_point.Text = shown.ToCommaString()))
            );
        // A touch can cut the show short; then come the chain for a touch and the fade to 0.
        dialog.Play(
            end,
            MenuPvpUtility.TouchSkip(told),
            MenuPvpUtility.CreateChainOnTouch(),
            MenuPvpUtility.CreateChainCanvasGroupFade(dialog.m_canvas_group, FADE, 0)
        );
    }
}
