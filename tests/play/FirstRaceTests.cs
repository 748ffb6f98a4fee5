/*
 * Loads two kinds of race from the shipped content and fails if a warning or worse is logged on
 * the way; a second test reads the tutorial texts. The race test works through events: one handler
 * gathers log lines while another ends the wait for the finished build.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

/// <summary>The races that a new player sees first, out of what ships with the game.</summary>
public sealed class FirstRaceTests(RunningGame game) : IClassFixture<RunningGame>
{
    [Theory, InlineData(9), InlineData(10)]
    public void Nothing_is_missing(int race_type)
    {
        var missing = new List<string>();
        void Note(LogLevel level, string text)
        {
            if (level >= LogLevel.Warning)
                missing.Add(text);
        }
        // Note listens before the manager exists, so warnings from its creation count too.
        // Log.Written is static, so the finally block has to take the handler off again or it
        // would go on collecting during later tests.
        Log.Written += Note;
        RaceAssetBundleAdapter.IsDirectResources = true;
        RaceManager manager = RaceDirector.Create();
        try
        {
            RaceResultRecord race = ResourceUtility.GetPreRaceData(race_type)!;
            bool is_built = false;
            // Attached before loading starts, because a build that finished inside the call would
            // otherwise go unnoticed.
            manager.OnFinishedBuildRaceData += () => is_built = true;
            manager.LoadCourseAndRace(race, 0, race.raceRecordList[0].startLane);
            game.FramesUntil(() => is_built);
            Assert.Empty(missing);
            Assert.Equal(race.courseData!.sectionList.Count, manager.GetCourse().GetSectionCount());
            foreach (RaceRecord lane in race.raceRecordList)
                Assert.NotEmpty(manager.GetMachineObject(lane.startLane)!.GetComponentsInChildren<MeshRenderer>(true));
        }
        finally
        {
            Log.Written -= Note;
            EngineObject.Destroy(manager.GameObject);
            RaceAssetBundleAdapter.Release();
        }
    }

    [Fact]
    public void Wren_has_something_to_say_at_every_step()
    {
        foreach (PreRaceTutorialScriptableObject.MessageType step in Enum.GetValues<PreRaceTutorialScriptableObject.MessageType>())
        foreach (string id in ResourceUtility.GetTutorialMessage(step)!.MessageList.SelectMany(static message => message.MessageList))
            Assert.DoesNotContain("TEXT_ID", Client.GameData.TextTable.GetText(id));
        // Type 1 has no race data and gives null, unlike 9 and 10 above.
        Assert.Null(ResourceUtility.GetPreRaceData(1));
    }
}
