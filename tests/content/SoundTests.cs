using Tavrin.Content;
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
    [InlineData("talk", 0.2127, 106.425, -0.00273, 0.02422)]
    [InlineData("key", 0.5614, 13.395, 0.03136, 0)]
    [InlineData("ruler", 0.2655, 82.218, 0.12794, 0.09741)]
    public void PatchesSoundAsTheyWereMade(string name, double peak, double power, double at_100, double at_4800)
    {
        Patch patch = Patch.ReadAll(Project.Inputs(), "content/sound/patches.txt")[name];
        var mix = new StereoMix();
        NoteRenderer.Render(patch, new NoteCall(patch.Ref, 0.8, 0.4, 1), mix, 0);
        Assert.Equal(
            $"{peak:0.000} {power:0.0} {at_100:0.000} {at_4800:0.000}",
            $"{mix.Left.Max(Math.Abs):0.000} {mix.Left.Sum(x => x * x):0.0} {mix.Left[100]:0.000} {mix.Left[4800]:0.000}");
    }
}
