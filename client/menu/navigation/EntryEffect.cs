namespace Tavrin.Client.Menu;

/// <summary>Celebrates an entry: the announcer says a line over a band across the screen.</summary>
[SceneBehaviour]
public sealed class EntryEffect : Component
{
    public enum EntryType { Invalid = -1, SeasonCup, TeamBattle, Num }
    private const string STATE_LOOP = "RaceManage_Loop", STATE_OUT = "RaceManage_Out";

    [SceneData] private Animator m_animator = null!;
    private SceneObject m_scene_object = null!;
    private Action? m_on_finished;

    public static SceneRequest? OpenScene(EntryType type, Action? on_finished) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.EntryEffect, type, on_finished);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_on_finished = arg.ElementAtOrDefault(1) as Action;
        m_animator.Play(STATE_LOOP);
        string line = arg.FirstOrDefault() is EntryType.TeamBattle ? "TEXT_ID_CHASSIS_TEAM_BATTLE_INFORM_ENTRY_1"
            : "TEXT_ID_CHASSIS_INFORM_ENTRY_1";
        SoundUtility.PlayMenuSE(OutGame_SE.Race_Entry_Cutin);
        scene_obj.OpenScene(SceneID.Talk, new TalkScene.Arg().SetText(line).SetBackGgoundType(TalkScene.BackgroundTypes.Partial)
            .SetStand(TalkScene.Stands.LessonBottom))
            .AddFinishedEvent(_ => MenuUtility.WaitAnimation(m_animator, STATE_OUT, 0, m_scene_object.CloseSelfScene, flag_start: true));
    }

    // The opener changes the scene in its answer: only when this one has gone.
    protected override void OnDestroyed() => m_on_finished?.Invoke();
}
