/*
 * Checks the race's displays against the data that they are given. One test replays a computed
 * race, reads the order plates until the display goes and compares the last reading with the
 * record. The other opens two result scenes directly with made-up laps. Both share one RunningGame
 * through the class fixture, so each waits for loading to end before it relies on a scene.
 */
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

/// <summary>What the displays show while a race runs.</summary>
public sealed class RaceDisplayTests(RunningGame game) : IClassFixture<RunningGame>
{
    /// <summary>
    /// Gives null while the display isn't there or has no such part, so it can be asked in each
    /// frame of a wait. Inactive parts are found too.
    /// </summary>
    private static T? Part<T>(string name)
        where T : Component =>
        SceneStock
            .GetSceneObject(SceneID.RaceInRaceHUD)
            ?.GameObject.GetComponentsInChildren<T>(includeInactive: true)
            .FirstOrDefault(part => part.GameObject.Name == name);

    [Fact]
    public void The_announcer_is_read_and_the_order_is_the_races()
    {
        ComputedRace race = ExampleRace.Run(1001, 3, []);
        game.Scene.FadeScene(
            SceneID.Race,
            Color.Black,
            [new RaceSceneManager.SceneArgs { RaceType = RaceSceneManager.SceneArgs.Type.REPLAY, RaceResult = race.Record }]
        );
        game.FramesUntil(() => SceneStock.Contains(SceneID.RaceInRaceHUD) && !SceneStock.IsLoadingScene);
        game.FramesUntil(() => Part<Label>("m_info_text") is { Text.Length: > 0 });
        Assert.DoesNotContain("TEXT_ID", Part<Label>("m_info_text")!.Text);
        string[] order = [];
        game.FramesUntil(() =>
        {
            // Overwritten in each frame in which the display exists, so the last order before it
            // closes is what remains.
            if (SceneStock.GetSceneObject(SceneID.RaceInRaceHUD) is { } display)
                order =
                [
                    .. display
                        .GameObject.GetComponentsInChildren<RaceInOrderPlate>()
                        .Select(static plate =>
                            plate.GetComponentsInChildren<Label>(true).First(static l => l.GameObject.Name == "m_racer_name").Text
                        ),
                ];
            return !SceneStock.Contains(SceneID.RaceInRaceHUD);
        });
        // False sorts before true, so finishers come first, by rising time. Those off the course
        // follow by negated time: out at 30000 sorts as -30000, ahead of out at 20000.
        Assert.Equal(
            race.Record.raceRecordList.OrderBy(static lane => RaceUtility.IsCourseOut(lane.sectionRecordList[^1].status))
                .ThenBy(static lane =>
                    RaceUtility.IsCourseOut(lane.sectionRecordList[^1].status)
                        ? -lane.sectionRecordList[^1].passageTime
                        : lane.sectionRecordList[^1].passageTime
                )
                .Select(static lane => lane.name),
            order
        );
    }

    [Theory, InlineData(SceneID.RacePracticeResultHUD), InlineData(SceneID.RaceTeamCourseTimeAttackResultHUD)]
    public void Who_left_the_course_sees_which_laps_are_missing_and_why(SceneID result)
    {
        List<RankData> rows = [new() { IsOwn = true, ResultRank = RankData.Rank.Retire }];
        // The first lap, 9876, is shown as 0'09"876; the laps at -1 were never finished.
        List<long> laps = [9876, -1, -1];
        game.FramesUntil(static () => !SceneStock.IsLoadingScene);
        game.Scene.OpenScene(
            result,
            result == SceneID.RacePracticeResultHUD
                ? new RacePracticeResultHUD.SceneArgs { LapTimes = laps, ResultList = rows }
                : new RaceTeamCourseTimeAttackResultHUD.SceneArgs
                {
                    LapTimeList = laps,
                    LaneNum = 3,
                    ResultList = rows,
                }
        );
        game.See("0'09\"876");
        game.See("Lap 3");
        game.See("Left the track."); // also when the server hasn't judged the run
    }
}
