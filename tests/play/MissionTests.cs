using Tavrin.Client.Menu;
using Tavrin.Engine;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Tests.Play;

public sealed class MissionTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void A_mission_leads_to_its_place_and_the_gauge_counts_what_was_taken()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.WebView); // behind the first day's gift
        m_game.Tap("Close");
        m_game.Come(SceneID.MissionBeginner);
        SceneStock.GetSceneObject(SceneID.MissionBeginner)!.FindFacade<MenuMissionTop>()!.OnClickedButtonClosed();
        int faults = Log.Errors;
        Open("Today");
        Assert.Equal(0, Gauge);
        Press("Visit the shop");
        m_game.Come(SceneID.Shop);

        Footer.ChangeScene(Footer.SceneNameType.Pitbox);
        m_game.Come(SceneID.Pitbox);
        Open("Today");
        Press("Visit the shop");
        m_game.FramesUntil(() => Gauge > 0);
        Assert.InRange(Gauge, 0.01f, 0.99f);
        SceneStock.GetSceneObject(SceneID.MissionTop)!.FindFacade<MenuMissionTop>()!.OnClickedButtonClosed();
        m_game.See("1/6"); // and so does the list
        Assert.Equal(faults, Log.Errors);
    }

    private float Gauge => SceneStock.GetSceneObject(SceneID.MissionTop)!.GetComponentsInChildren<Image>(true)
        .First(static image => image.GameObject.Name == "m_obj_progress_gauge").FillAmount;

    private void Open(string campaign)
    {
        m_game.Tap("Missions");
        m_game.See(campaign);
        m_game.Wait(60);
        Touch(SceneStock.GetSceneObject(SceneID.MissionList)!.GetComponentsInChildren<Label>()
            .First(label => label.Text == campaign).GameObject);
        m_game.Come(SceneID.MissionTop);
        m_game.Wait(60);
    }

    /// <summary>The key beside a mission.</summary>
    private void Press(string mission) => Touch(SceneStock.GetSceneObject(SceneID.MissionTop)!.GetComponentsInChildren<MenuMissionPlate>()
        .First(plate => plate.GetComponentsInChildren<Label>().Any(label => label.Text == mission))
        .GetButtonObject(Button.FUNC_CHALLENGE)!);

    private void Touch(GameObject what) => m_game.Touch(m_game.App.Interface.ScreenPlace(what.RectTransform!).Min
        + new System.Numerics.Vector2(3));
}
