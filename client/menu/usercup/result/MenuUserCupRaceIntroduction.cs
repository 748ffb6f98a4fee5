using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Names the cup and the round before the machine that runs, then the race is shown.</summary>
[SceneBehaviour]
public sealed class MenuUserCupRaceIntroduction : UserCupScreen
{
    private sealed record RoundRace(UserCupRaceResult Result, string CupName, int Round) : Opening;

    [SceneData]
    private Celebration m_celebration = null!;
    private UserCupRaceResult? m_race_result;
    private Celebration.Words m_words = null!;

    private protected override Footer.ChangeSelectInfo FooterInfo => new(Footer.TopModeButtonType.Invalid);

    public static SceneRequest? ChangeScene(MenuUserCupManager manager, UserCupRaceResult race_result, string cup_name, int round) =>
        Change(SceneID.UserCupRaceIntroduction, new RoundRace(race_result, cup_name, round) { Manager = manager });

    private protected override void ReadOpening(Opening opening)
    {
        var race = opening as RoundRace;
        m_race_result = race?.Result;
        m_celebration.Machine = m_race_result?.machine;
        m_words = new(race?.CupName ?? "", MenuUserCupManager.GetRoundText(race?.Round ?? 0), m_race_result?.machine?.name ?? "");
    }

    protected override void Setup()
    {
        Show();
        m_celebration.Announce(m_words, () =>
        {
            if (m_race_result is { } race)
                m_manager.ChangeScenePlayRace(race);
        });
    }
}
