using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>Celebrates an entry: the machine that was entered, and the announcer who says a line.</summary>
[SceneBehaviour]
public sealed class EntryEffect : Component
{
    public enum EntryType
    {
        Invalid = -1,
        SeasonCup,
        TeamBattle,
        Num,
    }

    private sealed record Opening
    {
        public EntryType Type { get; init; } = EntryType.Invalid;
        public string What { get; init; } = "";
        public Action? OnFinished { get; init; }
    }

    [SceneData]
    private Celebration m_celebration = null!;
    private Action? m_on_finished;

    /// <param name="what">The race, or the team.</param>
    public static SceneRequest? OpenScene(EntryType type, string what, Action? on_finished) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SceneID.EntryEffect,
                new Opening
                {
                    Type = type,
                    What = what,
                    OnFinished = on_finished,
                }
            );

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_on_finished = opening.OnFinished;
        StartRoutine(
            Celebrate(
                scene_obj,
                opening.Type == EntryType.TeamBattle ? "TEXT_ID_CHASSIS_TEAM_BATTLE_INFORM_ENTRY_1" : "TEXT_ID_CHASSIS_INFORM_ENTRY_1",
                opening.What
            )
        );
    }

    private IEnumerator Celebrate(SceneObject scene, string line, string what)
    {
        yield return m_celebration.Say(
            new(MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex)?.name ?? "", TextTable.GetText("TEXT_ID_UI_ENTERED"), what)
        );
        SoundUtility.PlayMenuSE(OutGame_SE.Race_Entry_Cutin);
        BGMPlayer.PlayInterlude(Jingle.Jingle_Race_Entry);
        yield return MenuUtility.Until(done =>
            scene
                .OpenScene(
                    SceneID.Talk,
                    new TalkScene.Arg()
                        .SetText(line)
                        .SetBackGgoundType(TalkScene.BackgroundTypes.None)
                        .SetStand(TalkScene.Stands.LessonBottom)
                )
                .AddFinishedEvent(_ => done())
        );
        yield return m_celebration.Leave();
        scene.CloseSelfScene();
    }

    // The opener changes the scene in its answer: only when this one has gone.
    protected override void OnDestroyed() => m_on_finished?.Invoke();
}
