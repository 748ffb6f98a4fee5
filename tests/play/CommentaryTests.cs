using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol.Records;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Play;

/// <summary>The announcer in real races: every line has its text, and nobody speaks for long alone.</summary>
public sealed class CommentaryTests(RunningGame game) : IClassFixture<RunningGame>
{
    [Theory]
    [InlineData(1001, 1ul)]
    [InlineData(1010, 2ul)]
    public void A_race_is_spoken_of(int course, ulong seed)
    {
        Assert.True(RaceAssetBundleAdapter.InitialSetup(game.Scene));
        ComputedRace race = ExampleRace.Run(course, seed, []);
        RaceManager manager = RaceDirector.Create();
        bool built = false,
            over = false;
        manager.OnFinishedBuildRaceData += () => built = true;
        manager.OnEndRace += _ => over = true;
        manager.OnRequestRankList += (lanes, _) => lanes.AddRange(race.Record.raceRecordList.Select(static lane => (byte)lane.startLane));
        manager.LoadCourseAndRace(race.Record, 10000, race.OwnLane, is_disable_live: false);
        game.FramesUntil(() => built);

        LiveEventSequencer announcer = manager.GetLiveSequencer()!;
        foreach (RaceRecord lane in race.Record.raceRecordList)
            announcer.RegisterMachineCharaData(new((byte)lane.startLane, (short)lane.startLane, $"Machine {lane.startLane}"));
        var lines = new List<string>();
        announcer.OnTrackText += (image, text, names) =>
        {
            Assert.InRange(image, 0, 5);
            string id = ResourceUtility.ConvertTextID(text) + ResourceUtility.VoiceTextSuffix;
            string words = TextTable.GetText(id);
            Assert.NotEqual(id, words);
            Assert.NotEqual("", words);
            lines.Add($"{game.App.Clock.Time, 8:0.0} {string.Format(words, [.. names])}");
        };
        manager.ReadyRace();
        manager.SetupOfFinal();
        manager.StartRace();
        manager.RequestLiveTrigger(LiveTrigger.Start);
        game.FramesUntil(() => over);
        announcer.RequestRaceResult(is_finishers: true, is_new_record: false);
        game.FramesUntil(() => !announcer.IsPlaying);
        EngineObject.Destroy(manager.GameObject);
        RaceAssetBundleAdapter.Release();
        Assert.InRange(lines.Count, 3, 60);
    }
}
