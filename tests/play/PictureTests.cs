/*
 * Draws each screen that has a kept picture and compares the two block by block. The names of the
 * PNG files are both the test cases and the screens to open, so a new picture is a new test.
 */
using System.Runtime.CompilerServices;
using Tavrin.Engine;
using Tavrin.Game;

namespace Tavrin.Tests.Play;

/// <summary>
/// Screens look as in the pictures beside this file. After a wanted change:
/// ./play --open NAME --size 270x480 --shot tests/play/pictures/NAME.png
/// </summary>
public sealed class PictureTests : IDisposable
{
    /// <summary>Pixels of a block; other machines smooth edges and letters a little differently.</summary>
    private const int Block = 10;
    /// <summary>
    /// Allowed distance between the means of a block in one colour channel, on a scale of 0 to 255.
    /// A single pixel that is wholly different moves the mean of its 100 by at most 2.55 and
    /// passes.
    /// </summary>
    private const double Tolerance = 14;
    private readonly string m_folder = Directory.CreateTempSubdirectory("tavrin-pictures-").FullName;

    /// <summary>
    /// The compiler fills in the path of this source file, so the pictures are found in the source
    /// folder and not beside the built program.
    /// </summary>
    private static string Folder([CallerFilePath] string here = "") => Path.Combine(Path.GetDirectoryName(here)!, "pictures");

    public static TheoryData<string> Names =>
        [.. Directory.GetFiles(Folder(), "*.png").Select(file => Path.GetFileNameWithoutExtension(file)!)];

    public void Dispose() => Directory.Delete(m_folder, true);

    [Theory, MemberData(nameof(Names))]
    public void Looks_as_before(string name)
    {
        DataAsset.ReleaseAll();
        string shot = Path.Combine(m_folder, name + ".png");
        using (var run = new GameRun(GameOptions.Parse(["--open", name, "--size", "270x480", "--shot", shot])))
            Assert.Equal(0, run.ShowOne());
        byte[] kept = File.ReadAllBytes(Path.Combine(Folder(), name + ".png")),
            made = File.ReadAllBytes(shot);
        (int width, int height) = Pictures.Measure(kept);
        Assert.Equal((width, height), Pictures.Measure(made));
        uint[] was = Pictures.Decode(kept),
            now = Pictures.Decode(made);
        // Blocks don't overlap, and a rest narrower than a block is left out. At 270x480 there are
        // 27 by 48 blocks, each compared in three channels; alpha isn't looked at.
        for (int y = 0; y + Block <= height; y += Block)
        for (int x = 0; x + Block <= width; x += Block)
        for (int shift = 0; shift < 24; shift += 8)
        {
            double difference = Math.Abs(Mean(was, shift) - Mean(now, shift));
            Assert.True(difference < Tolerance, $"{name} has changed at {x}, {height - y} ({difference:0})");

            double Mean(uint[] picture, int channel)
            {
                double sum = 0;
                for (int i = 0; i < Block * Block; i++)
                    sum += picture[(y + i / Block) * width + x + i % Block] >> channel & 255;
                return sum / (Block * Block);
            }
        }
    }
}
