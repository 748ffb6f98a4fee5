/*
 * Tests the sound mixer by what comes out of it. Cue, Bank and Wave build sheets of plain 400 Hz
 * tones of known loudness, which are encoded, added under a name and played. Most tests set
 * IsRecorded and then pull samples themselves through Level or Tenths, which both moves the mixer
 * on and measures it, so the order of those calls is the timeline of the test. The first and the
 * last test run whole frames of the app instead and go by its clock.
 */
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

public sealed class SoundMixerTests : EngineTest
{
    private const int Rate = SoundWave.Rate;

    [Fact]
    public void Unheard_sounds_end_when_they_would()
    {
        App.Sound.AddSheet("S", Bank(Cue(1, 0.5f), Cue(2, 0.5f, loop: true)).ToArray());
        SoundPlaying once = App.Sound.Play("S", 1),
            loop = App.Sound.Play("S", 2);
        int frames = 0;
        // Nothing pulls samples here, so the sound has to end by the clock of the app. The cap of
        // 200 keeps a sound that never ends from hanging the test.
        for (; !once.IsEnded && frames < 200; frames++)
            App.RunFrame();
        Assert.InRange(frames * App.Clock.UnscaledDelta, 0.45f, 0.6f);
        Assert.False(loop.IsEnded);
        loop.Stop(0.1f);
        for (int i = 0; i < 10; i++)
            App.RunFrame();
        Assert.True(loop.IsEnded);
        // An unknown cue or sheet gives a playing that has already ended, so callers need no null
        // check.
        Assert.True(App.Sound.Play("S", 77).IsEnded);
        Assert.True(App.Sound.Play("nowhere", 1).IsEnded);
    }

    [Fact]
    public void Music_goes_from_block_to_block_and_changes_on_bars()
    {
        SoundBank bank = Bank();
        SoundCue cue = new()
        {
            Id = 1,
            Category = "music",
            Exit = Rate / 4,
        };
        // Block 0 leads to 1, block 1 repeats itself and block 3 is the last, since its next is
        // -1. Each has its own loudness, so the level tells which one sounds.
        foreach ((int number, int next, float level) in new[] { (0, 1, 0.1f), (1, 1, 0.2f), (3, -1, 0.4f) })
        {
            cue.Blocks.Add(
                new SoundBlock
                {
                    Number = number,
                    Next = next,
                    Length = Rate,
                    Wave = bank.Waves.Count,
                }
            );
            bank.Waves.Add(Wave(Rate, level));
        }
        bank.Cues.Add(cue);
        App.Sound.IsRecorded = true;
        App.Sound.AddSheet("M", bank.ToArray());
        SoundPlaying music = App.Sound.Play("M", 1);

        // The tuple is evaluated from left to right: Tenths moves the music on first, then Block
        // is read. Swapped, it would give the block from before the step.
        Assert.Equal((1, 0), (Tenths(0.9), music.Block));
        Assert.Equal((2, 1), (Tenths(0.9), music.Block));
        music.SetNextBlock(3); // 0.8 s into the block: at 1.0
        // Exit allows a change every quarter of a second. At 0.8 the next chance is 1.0, so at 0.9
        // block 1 still plays.
        Tenths(0.1);
        Assert.Equal(1, music.Block);
        // Now 2.5 s in all: block 3 began at 2.0 and ends at 3.0, before the next step reaches
        // 3.2.
        Assert.Equal((4, 3), (Tenths(0.6), music.Block));
        Tenths(0.7);
        Assert.True(music.IsEnded);
    }

    [Fact]
    public void Louder_things_push_music_down_and_give_it_back()
    {
        SoundBank bank = Bank(Cue(1, 1, loop: true, "music"), Cue(2, 0.5f, category: "jingle"));
        bank.Categories =
        [
            new SoundCategory
            {
                Name = "music",
                Volume = "BGM",
                Ducked = [("jingle", -20)],
            },
            new SoundCategory { Name = "jingle", Volume = "SE" },
        ];
        App.Sound.IsRecorded = true;
        App.Sound.AddSheet("S", bank.ToArray());
        App.Sound.Play("S", 1);
        Assert.InRange(Level(0.5), 0.28f, 0.32f);
        // Turns the jingle itself down to almost nothing, so that the peak measured next is that
        // of the music.
        App.Sound.SetCategoryVolume("SE", 0.01f);
        App.Sound.Play("S", 2);
        // -20 dB is a tenth, which takes the music from 0.3 to 0.03. The jingle lasts 0.5 s, so it
        // is still playing at 0.4.
        Assert.InRange(Level(0.4), 0.02f, 0.05f);
        // By now the jingle is long over and the music has its level back.
        Assert.InRange(Level(2), 0.28f, 0.32f);
        App.Sound.SetCategoryVolume("SE", 0); // what nobody hears
        App.Sound.Play("S", 2);
        Assert.InRange(Level(0.4), 0.28f, 0.32f);
    }

    [Fact]
    public void What_begins_while_nobody_sees_the_window_is_not_heard_before_somebody_does()
    {
        App.Sound.IsRecorded = true;
        App.Sound.AddSheet("S", Bank(Cue(1, 1, loop: true)).ToArray());
        App.Sound.IsHidden = true;
        App.Sound.Play("S", 1);
        Assert.Equal(0, Level(0.5));
        App.Sound.IsHidden = false;
        Assert.InRange(Level(0.5), 0.28f, 0.32f);
    }

    [Fact]
    public void What_is_paused_fades_and_comes_back()
    {
        App.Sound.IsRecorded = true;
        App.Sound.AddSheet("S", Bank(Cue(1, 1, loop: true)).ToArray());
        SoundPlaying motor = App.Sound.Play("S", 1);
        Level(0.5);
        motor.Pause(true);
        // Level looks at the last hundredth of a second only, so this catches the fade halfway:
        // lower than 0.3 but not yet silent.
        Assert.InRange(Level(0.03), 0.1f, 0.28f); // a wave that is cut clicks
        Assert.Equal(0, Level(0.2));
        motor.Pause(false);
        Assert.InRange(Level(0.2), 0.28f, 0.32f);
        // Stopping must end a paused sound too, though it makes no progress of its own.
        motor.Pause(true);
        motor.Stop();
        Level(0.2);
        Assert.True(motor.IsEnded);
        // Paused before the first mix, so not a single sample of it may be heard, not even a fade.
        SoundPlaying waits = App.Sound.Play("S", 1); // for its turn
        waits.Pause(true);
        Assert.Equal(0, Level(0.05));
        waits.Pause(false);
        Assert.InRange(Level(0.2), 0.28f, 0.32f);
    }

    [Fact]
    public void A_loop_outlives_the_short_sounds_of_its_category()
    {
        SoundBank bank = Bank(Cue(1, 0.5f, loop: true, "machine"), Cue(2, 0.5f, category: "machine"));
        bank.Categories = [new SoundCategory { Name = "machine", Voices = 3 }];
        App.Sound.IsRecorded = true;
        App.Sound.AddSheet("S", bank.ToArray());
        SoundPlaying motor = App.Sound.Play("S", 1);
        SoundPlaying[] knocks = [.. Enumerable.Range(0, 4).Select(_ => App.Sound.Play("S", 2))];
        Level(0.1);
        Assert.False(motor.IsEnded);
        // Five sounds want three voices. The loop keeps its voice although it is the oldest, and
        // the two earliest knocks give way.
        Assert.Equal([true, true, false, false], knocks.Select(static knock => knock.IsEnded));
    }

    [Fact]
    public void Of_too_many_alike_the_most_important_are_heard()
    {
        SoundCue knock = Cue(1, 0.5f);
        knock.Limit = 2;
        App.Sound.IsRecorded = true;
        App.Sound.AddSheet("S", Bank(knock).ToArray());
        SoundPlaying[] knocks =
        [
            .. new[] { 0.8f, 0.3f, 0.5f, 0.1f }.Select(near => App.Sound.Play("S", 1, new SoundStart(Priority: near))),
        ];
        Level(0.1);
        Assert.Equal([false, true, false, true], knocks.Select(static one => one.IsEnded));
    }

    [Fact]
    public void A_sound_that_is_decoded_while_it_plays_is_the_same_when_its_playing_is_used_again()
    {
        App.Sound.IsRecorded = true;
        App.Sound.AddSheet("S", Bank(Cue(1, 0.3f)).ToArray());
        var start = new SoundStart(PitchCents: 700); // reads faster than it plays
        // Rate floats are half a second in stereo. Raised by 700 cents, the 0.3 s wave is over
        // after about 0.2 s, so the first life has ended before the second begins.
        float[] first = new float[Rate],
            second = new float[Rate];
        SoundPlaying playing = App.Sound.Play("S", 1, start);
        App.Sound.Mix(first);
        playing.Pan = 1;
        playing.PitchCents = 100; // nothing of its first life may stay
        Assert.Same(playing, App.Sound.Play("S", 1, start, playing));
        App.Sound.Mix(second);
        // Without this, two silent buffers would pass as equal.
        Assert.InRange(first.Max(), 0.25f, 0.35f);
        Assert.Equal(first, second);
    }

    /// <summary>Lets the mixer run, and measures its last hundredth of a second.</summary>
    private float Level(double seconds)
    {
        // Two floats for each moment, left and right. The last Rate / 50 floats are therefore a
        // hundredth of a second, four cycles of the tone, enough to meet its peak.
        float[] samples = new float[(int)(seconds * Rate) * 2];
        App.Sound.Mix(samples);
        return samples.TakeLast(Rate / 50).Max(MathF.Abs);
    }

    [Fact]
    public void A_recording_holds_every_category_and_the_times_of_all_cues()
    {
        string folder = Directory.CreateTempSubdirectory("tavrin-sound-").FullName;
        App.Sound.AddSheet("S", Bank(Cue(1, 0.5f, category: "press"), Cue(2, 0.5f, loop: true, "machine")).ToArray());
        App.Sound.Record(folder);
        App.Sound.Play("S", 2);
        for (double end = App.Clock.Time + 1; App.Clock.Time < end; )
            App.RunFrame();
        App.Sound.Play("S", 1);
        for (double end = App.Clock.Time + 1; App.Clock.Time < end; )
            App.RunFrame();
        // Taken before Dispose; the files are read only after it.
        SoundRecording.Cue[] cues = [.. App.Sound.Recording!.Cues];
        App.Sound.Dispose();

        // The press is listed first although it started a second later. End is null for the
        // machine, which was still running.
        Assert.Equal([("press", false), ("machine", true)], cues.Select(cue => (cue.Category, cue.End is null)));
        Assert.InRange(cues[0].Start, 0.9, 1.1);
        Assert.InRange(cues[0].End!.Value - cues[0].Start, 0.45, 0.6);
        Assert.Equal(3, File.ReadAllLines(Path.Combine(folder, "cues.tsv")).Length);
        float press = Peak("press", 0.2);
        float machine = Peak("machine", 0.2);
        float mix = Peak("mix", 0.2);
        // At 0.2 s only the machine runs, so the mix must match its track and the press track must
        // be silent. At 1.2 s the press sounds as well.
        Assert.True(press < 0.01 && machine > 0.2 && MathF.Abs(mix - machine) < 0.01, $"{press} {machine} {mix}");
        Assert.InRange(Peak("press", 1.2), 0.2f, 0.4f);
        Directory.Delete(folder, true);

        float Peak(string track, double from)
        {
            byte[] bytes = File.ReadAllBytes(Path.Combine(folder, track + ".wav"));
            // Skips the 44 bytes of the WAV header, then steps 4 bytes a time, two 16-bit samples,
            // and reads the first of each pair over a tenth of a second.
            return Enumerable.Range(0, Rate / 10).Max(i => BitConverter.ToInt16(bytes, 44 + ((int)(from * Rate) + i) * 4) / 32767f);
        }
    }

    /// <summary>
    /// Rounds the level to tenths, which turns 0.1, 0.2 and 0.4 into 1, 2 and 4 despite small
    /// coding errors.
    /// </summary>
    private int Tenths(double seconds) => (int)MathF.Round(Level(seconds) * 10);

    /// <summary>
    /// The layer points at wave id - 1, so the cues given to Bank must be numbered from 1 in their
    /// order. Name carries the length in seconds, which Bank parses to make the wave.
    /// </summary>
    private static SoundCue Cue(int id, float seconds, bool loop = false, string category = "") =>
        new()
        {
            Id = id,
            Category = category,
            IsLoop = loop,
            Layers = [new SoundLayer { Wave = id - 1 }],
            Name = seconds.ToString(),
        };

    private static SoundBank Bank(params SoundCue[] cues) =>
        new() { Cues = [.. cues], Waves = [.. cues.Select(cue => Wave((int)(float.Parse(cue.Name) * Rate), 0.3f))] };

    private static SoundWave Wave(int length, float level)
    {
        // The lengths used here hold whole cycles, such as 200 in half a second, so a loop has no
        // step at its seam.
        float[] samples = [.. Enumerable.Range(0, length).Select(i => level * MathF.Sin(MathF.Tau * i * 400 / Rate))];
        return SoundWave.Encode(samples, samples, 128000, isLoop: true);
    }
}
