/*
 * Fills a plate with the racers of one race in the order the caller gives, and runs the caller's
 * action when its button is pressed. Instantiate makes a new plate from the template, while a
 * plate already in the scene can be filled again through SetArg, which therefore sets or hides
 * each row anew.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One race of a round: its racers as they came in, and a key to watch it.</summary>
public sealed class UserCupRaceResultPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupRaceResultPlate";

    /// <param name="Own">The player's row, when there is one.</param>
    public sealed record Arg(
        string RaceName,
        string RaceDate,
        List<UserCupRaceResult> RacerList,
        UserCupRaceResult? Own,
        Action? ResultButtonAction
    );

    [SceneData]
    private Label m_race_name = null!,
        m_race_date = null!;

    [SceneData]
    private GameObject m_result_button = null!;

    /// <summary>One of each for a lane.</summary>
    [SceneData]
    private GameObject[] m_racers = [],
        m_obj_own = [];

    /// <summary>
    /// Read by the same row number as m_racers, so none of these may be shorter than it.
    /// </summary>
    [SceneData]
    private Label[] m_text_rank = [],
        m_text_name = [],
        m_text_point = [];
    private Arg? m_arg;

    public static void Instantiate(Arg arg, RectTransform? parent) =>
        Widget.Make<UserCupRaceResultPlate>(TEMPLATE_PATH, parent)?.SetArg(arg);

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        m_race_name.Text = arg.RaceName;
        m_race_date.Text = arg.RaceDate;
        m_result_button.SetActive(arg.ResultButtonAction is not null);
        // The number of rows is fixed by the scene: spare rows are hidden, and racers beyond the
        // last row aren't shown.
        for (int row = 0; row < m_racers.Length; row++)
        {
            m_racers[row].SetActive(row < arg.RacerList.Count);
            if (arg.RacerList.ElementAtOrDefault(row) is not { } racer)
                continue;
            m_obj_own[row].SetActive(racer == arg.Own);
            // A lone racer is shown as seeded, and a position below 1 leaves the text empty. A
            // negative race time overrides the position: fifth with a time of -1 gets the text for
            // rank 0.
            m_text_rank[row].Text =
                arg.RacerList.Count < 2 ? TextTable.GetText("TEXT_ID_ENTRY_HOME_SEED")
                : racer.position < 1 ? ""
                : MenuUserCupManager.GetRankText(racer.raceTimeMsec < 0 ? 0 : racer.position);
            m_text_name[row].Text = racer.userName;
            m_text_point[row].Text = MenuUserCupManager.GetPointText(racer.winningPoint);
        }
    }

    public void OnClickedButtonResult()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_arg?.ResultButtonAction?.Invoke();
    }
}
