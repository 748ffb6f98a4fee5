/*
 * Plays a short celebration: a band with who has entered what, then a spoken line over it.
 * OpenScene packs its parameters into an Opening; OnInitializeEnd chooses the line and the words
 * from it and starts Celebrate, which runs the steps one after another and closes the scene. The
 * caller's callback waits in m_on_finished until OnDestroyed.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>Celebrates an entry before the player's machine, and somebody says a line.</summary>
[SceneBehaviour]
public sealed class EntryEffect : Component
{
    /// <summary>
    /// Only TeamBattle has a line of its own; any other value, Invalid too, gets the general one.
    /// </summary>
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
        public string Who { get; init; } = "";
        public string What { get; init; } = "";
        public Action? OnFinished { get; init; }
    }

    [SceneData]
    private Celebration m_celebration = null!;
    /// <summary>
    /// Called on destruction, so also when the scene is taken away before Celebrate has come to its
    /// end.
    /// </summary>
    private Action? m_on_finished;

    /// <param name="type">Of what.</param>
    /// <param name="who">The machine or the team that was entered.</param>
    /// <param name="what">The race.</param>
    /// <param name="on_finished">Called when all of it has gone.</param>
    public static SceneRequest? OpenScene(EntryType type, string who, string what, Action? on_finished) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SceneID.EntryEffect,
                new Opening
                {
                    Type = type,
                    Who = who,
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
                new(opening.Who, TextTable.GetText("TEXT_ID_UI_ENTERED"), opening.What)
            )
        );
    }

    private IEnumerator Celebrate(SceneObject scene, string line, Celebration.Words words)
    {
        // Say returns only when the machine is ready and the band has come in, so sound and jingle
        // don't start over a screen that is still being built.
        yield return m_celebration.Say(words);
        SoundUtility.PlayMenuSE(OutGame_SE.Race_Entry_Cutin);
        BGMPlayer.PlayInterlude(Jingle.Jingle_Race_Entry);
        // Holds the routine until the talk scene has finished; the band stays up behind it.
        yield return MenuUtility.Until(done =>
            scene
                .OpenScene(
                    SceneID.Talk,
                    new TalkScene.Arg()
                        .SetText(TextTable.NextOf(line))
                        .SetBackGgoundType(TalkScene.BackgroundTypes.None)
                        .SetStand(TalkScene.Stands.LessonBottom)
                )
                .AddFinishedEvent(_ => done())
        );
        // The band's way out is played to its end first, as closing the scene would cut it off.
        yield return m_celebration.Leave();
        scene.CloseSelfScene();
    }

    // The opener changes the scene in its answer: only when this one has gone.
    protected override void OnDestroyed() => m_on_finished?.Invoke();
}
