/*
 * Runs the race announcer on computed races and listens to OnTrackText, which reports a line as it
 * is spoken. One test feeds triggers by hand to see which is spoken, which cuts in and which is
 * dropped; the other plays a race to its end and looks up the text of each line. The first needs
 * GiveVoice before anything is asked for, because cutting in means something only while a line
 * still sounds.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

/// <summary>The announcer in real races: every line has its text, and nobody speaks for long alone.</summary>
public sealed class CommentaryTests(RunningGame game) : IClassFixture<RunningGame>
{
    [Fact]
    public void Only_something_more_important_cuts_a_line_short()
    {
        GiveVoice();
        LiveEventSequencer announcer = new GameObject("announcer").AddComponent<LiveEventSequencer>();
        Assert.True(announcer.Setup(ExampleRace.Run(1001, 1, []).Record, 10000));
        int lines = 0;
        announcer.OnTrackText += (_, _, _) => lines++;

        // All three are asked for before a frame runs, so they compete and a single line comes
        // out.
        Ask(LiveTrigger.SwitchOperate, LiveTrigger.Start, LiveTrigger.ReadySignal);
        Assert.Equal(1, lines);
        Ask(LiveTrigger.FinalLap, LiveTrigger.Start);
        Assert.Equal(1, lines);
        for (int lane = 1; lane <= 5; lane++)
            announcer.RequestGoal(lane); // it speaks of the winner
        // Without triggers this only lets five frames pass, enough for the goal line to cut in
        // while the first still sounds.
        Ask();
        Assert.Equal(2, lines);
        game.FramesUntil(() => !announcer.IsPlaying);
        Ask();
        Assert.Equal(2, lines); // what was passed over is old news
        // SwitchOperate lost in the first round, yet it can be spoken now: losing drops the
        // request, not the trigger.
        Ask(LiveTrigger.SwitchOperate);
        Assert.Equal(3, lines);
        EngineObject.Destroy(announcer.GameObject);

        void Ask(params LiveTrigger[] triggers)
        {
            foreach (LiveTrigger trigger in triggers)
                announcer.Request(trigger);
            game.Wait(5);
        }
    }

    /// <summary>The real voices are made late: each line lasts a second here.</summary>
    private void GiveVoice()
    {
        const string TABLE = "Race/Common/SerializeData/LiveVoiceDataTable";
        // Rate samples make one second of a quiet tone. The bank holds this single wave, and each
        // voice ID in the table gets a cue of its own.
        float[] hum = [.. Enumerable.Range(0, SoundWave.Rate).Select(static i => 0.1f * MathF.Sin(i * 0.05f))];
        var bank = new SoundBank { Waves = [SoundWave.Encode(hum, hum, 64000, isLoop: false)] };
        foreach (VoiceData voice in game.App.Assets.Load<LiveVoiceDataScriptableObject>(TABLE)!.VoiceDataList!.m_voice_data_list)
            bank.Cues.Add(new SoundCue { Id = voice.VoiceID, Layers = [new SoundLayer()] });
        game.App.Sound.AddSheet(ResourceUtility.VoiceCueSheetName, bank.ToArray());
    }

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
        // The handlers are attached before loading starts, so that the built event can't be
        // missed.
        manager.OnFinishedBuildRaceData += () => built = true;
        manager.OnEndRace += _ => over = true;
        // The answer is the fixed order of the record, not the places on the track.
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
            // A text that comes back as its own id counts as missing. The string.Format below also
            // throws when a text asks for more names than the line brings.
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
