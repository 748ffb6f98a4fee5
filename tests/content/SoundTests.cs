/*
 * Guards the sound code with measured numbers: single notes, the placing of chords, and the length
 * and loudness of a rendered song. Patches and songs come from the project's own files, so a
 * change to those files can fail these tests as well as a change to the renderers.
 */
using Tavrin.Content.Sound;

namespace Tavrin.Tests.Content;

public sealed class SoundTests
{
    /// <summary>One note of each kind of source, measured when the patches were made.</summary>
    [Theory]
    [InlineData("marimba", 0.4139, 51.698, 0.28602, 0.03347)]
    [InlineData("kick", 0.2970, 80.193, -0.14064, -0.05296)]
    [InlineData("lead", 0.1955, 128.390, -0.03876, -0.11824)]
    [InlineData("rubber", 0.5097, 45.814, -0.30209, 0.01669)]
    [InlineData("talk", 0.2259, 109.768, -0.00251, 0.06601)]
    [InlineData("key", 0.5614, 13.395, 0.03136, 0)]
    [InlineData("ruler", 0.2655, 82.218, 0.12794, 0.09741)]
    public void Patches_sound_as_they_were_made(string name, double peak, double power, double at_100, double at_4800)
    {
        Patch patch = Patch.ReadAll(Project.Inputs(), "content/sound/patches.txt")[name];
        var mix = new StereoMix();
        new NoteRenderer().Render(patch, new NoteCall(patch.Ref, 0.8, 0.4, 1), mix, 0);
        Assert.Equal(peak, mix.Left.Max(x => Math.Abs(x)), 0.001);
        Assert.Equal(power, mix.Left.Sum(x => x * x), 0.1);
        // Peak and power would stay the same if the wave were turned over or its samples changed
        // places; two single samples catch that.
        Assert.Equal(at_100, mix.Left[100], 0.001);
        Assert.Equal(at_4800, mix.Left[4800], 0.001);
    }

    [Fact]
    public void Chords_move_as_little_as_they_can()
    {
        var positions = new List<string>();
        double[]? before = null;
        foreach (string chord in new[] { "1", "5/7", "67" })
        {
            // Each chord is placed with the one before in view. From 54 57 62 to 52 57 61 one note
            // stays and the others move by two and one.
            before = Chord.Parse(null!, chord, [0, 2, 4, 5, 7, 9, 11]).Place(key: 2, at: 57, before);
            positions.Add(string.Join(' ', before));
        }
        Assert.Equal(["54 57 62", "52 57 61", "54 57 59 62"], positions);
    }

    [Fact]
    public void Songs_are_as_loud_as_the_mixer_expects()
    {
        Song song = Song.ReadAll(Project.Inputs(), "content/sound/result.txt").Find(s => s.Name == "win")!;
        StereoMix mix = new SongRenderer().Render(
            song,
            song.Blocks[1],
            Patch.ReadAll(Project.Inputs(), "content/sound/patches.txt"),
            out int length
        );
        // 3840 / 126 is about 30.476, times 48000 about 1462857; the length may differ by one.
        Assert.Equal(16 * 4 * 60 / 126.0 * 48000, length, 1.0);
        Assert.Equal(-18, Loudness.Measure(mix), 0.5);
    }
}
