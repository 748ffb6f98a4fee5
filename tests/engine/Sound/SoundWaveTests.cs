/*
 * Encodes a stereo wave, decodes it again and checks that it keeps its length, its place in time
 * and nearly its shape, for one plain wave and one loop.
 */
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

public sealed class SoundWaveTests
{
    [Theory]
    [InlineData(5000, false)]
    [InlineData(48123, true)]
    public void A_wave_comes_back_at_its_place_and_length(int length, bool isLoop)
    {
        // Whole cycles, so that a loop has no seam.
        float Sample(int i) => 0.5f * MathF.Sin(MathF.Tau * i * 50 / length) + 0.3f * MathF.Sin(MathF.Tau * i * (length / 20) / length);
        float[] left = [.. Enumerable.Range(0, length).Select(Sample)],
            right = [.. left.Select(x => -x)];

        float[] back = SoundWave.Encode(left, right, 128000, isLoop).Decode();

        Assert.Equal(length * 2, back.Length);
        // The faster tone has a cycle of about 20 samples, so even a shift by one sample raises
        // the error clearly. The unshifted comparison must be the best of the three.
        double[] errors = [.. new[] { -1, 0, 1 }.Select(shift => Error(shift))];
        Assert.True(errors[1] < errors[0] && errors[1] < errors[2] && errors[1] < 0.001, string.Join(' ', errors));
        if (isLoop)
            Assert.InRange(back[0] - left[0], -0.08f, 0.08f);

        double Error(int shift)
        {
            double sum = 0;
            // Leaves out both ends, which also keeps i + shift inside the array. The start of a
            // loop is checked separately above.
            for (int i = 1000; i < length - 1000; i++)
                sum += Math.Pow(back[(i + shift) * 2] - left[i], 2);
            return sum / length;
        }
    }
}
