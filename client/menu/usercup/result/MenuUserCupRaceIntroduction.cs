using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Names the cup and the round for a moment, then the race is shown.</summary>
[SceneBehaviour]
public sealed class MenuUserCupRaceIntroduction : UserCupScreen
{
    [SceneData] private Label m_text_race_name = null!, m_text_race_round = null!;
    private UserCupRaceResult? m_race_result;

    private protected override Footer.ChangeSelectInfo FooterInfo => new(Footer.TopModeButtonType.Invalid);

    public static SceneRequest? ChangeScene(MenuUserCupManager manager, UserCupRaceResult race_result, string cup_name, int round) =>
        Change(SceneID.UserCupRaceIntroduction, manager, race_result, cup_name, round);

    private protected override void ReadArguments(object?[] arg)
    {
        m_race_result = arg.ElementAtOrDefault(1) as UserCupRaceResult;
        m_text_race_name.Text = arg.ElementAtOrDefault(2) as string ?? "";
        m_text_race_round.Text = MenuUserCupManager.GetRoundText(arg.ElementAtOrDefault(3) as int? ?? 0);
    }

    protected override void Setup() => StartRoutine(Introduce());

    private IEnumerator Introduce()
    {
        Show();
        yield return null;
        while (m_animator!.GetState(0).NormalizedTime <= 1) yield return null;
        OnClickedButtonChangeScene();
    }

    public void OnClickedButtonChangeScene()
    {
        if (m_race_result is { } race) m_manager.ChangeScenePlayRace(race);
        m_race_result = null; // a tap and the motion's end: once is enough
    }
}
