/*
 * Announces a cup, its round and a racer's machine, then starts playing that race. ReadOpening
 * turns the opening into the machine and the words for the celebration, and has to run before
 * Setup, which announces them. When the announcement ends, its callback hands the race and the way
 * back to the manager.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Names the cup and the round before the machine that runs, then the race is shown.</summary>
[SceneBehaviour]
public sealed class MenuUserCupRaceIntroduction : UserCupScreen
{
    private sealed record RoundRace(UserCupRaceResult Result, string CupName, int Round, Action? WayBack) : Opening;

    [SceneData]
    private Celebration m_celebration = null!;
    private UserCupRaceResult? m_race_result;
    private Celebration.Words m_words = null!;
    private Action? m_way_back;

    /// <summary>
    /// No footer key is offered, since the screen moves on by itself when the announcement ends.
    /// </summary>
    private protected override Footer.ChangeSelectInfo FooterInfo => new(Footer.TopModeButtonType.Invalid);

    /// <param name="way_back">After the race. None: to the cup's home.</param>
    public static SceneRequest? ChangeScene(
        MenuUserCupManager manager,
        UserCupRaceResult race_result,
        string cup_name,
        int round,
        Action? way_back = null
    ) => Change(SceneID.UserCupRaceIntroduction, new RoundRace(race_result, cup_name, round, way_back) { Manager = manager });

    private protected override void ReadOpening(Opening opening)
    {
        var race = opening as RoundRace;
        m_race_result = race?.Result;
        m_way_back = race?.WayBack;
        m_celebration.Machine = m_race_result?.machine;
        // Missing parts become empty strings and round 0, so the words are set whatever the
        // opening holds.
        m_words = new(race?.CupName ?? "", MenuUserCupManager.GetRoundText(race?.Round ?? 0), m_race_result?.machine?.name ?? "");
    }

    protected override void Setup()
    {
        Show();
        m_celebration.Announce(m_words, () =>
        {
            if (m_race_result is { } race)
                m_manager.ChangeScenePlayRace(race, m_way_back);
        });
    }
}
