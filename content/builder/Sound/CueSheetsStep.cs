/*
 * Builds one sound bank for each of two cue sheets. Write reads the sheet and its patches, renders
 * all layers, has Examine report faulty levels and beginnings, and encodes the waves. Only then
 * does it describe the cues, which refer to waves by number: a cue with "like" may borrow from one
 * that stands further down, so all numbers must be known first.
 */
using Tavrin.Engine;

namespace Tavrin.Content.Sound;

/// <summary>The sheets of effects: menu sounds and the sounds of machines and courses.</summary>
internal sealed class CueSheetsStep : Step
{
    public override string Name => "sounds";

    public override IReadOnlyList<string> Code => [.. base.Code, "engine/Sound/Files"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        new[] { "menu", "machine" }.Select(file => new Piece(file, build => Write(build, $"content/sound/{file}.txt"), Given: file));

    private static void Write(PieceBuild build, string path)
    {
        var sheet = CueSheet.Read(build, path);
        var renderer = new CueRenderer(Patch.ReadAll(build, "content/sound/patches.txt"));
        var writer = new BankWriter(build, sheet.Name);
        writer.Bank.Curves.AddRange(sheet.Curves.Select(BankWriter.Curve));

        // Layers render in parallel, but AsOrdered keeps the order of the sheet, so the waves are
        // numbered alike in every build. ToList finishes the rendering before the writer, which a
        // single thread fills, gets its first wave.
        var waves = sheet
            .Cues.SelectMany(cue => cue.Layers.Select(layer => (Cue: cue, Layer: layer)))
            .AsParallel()
            .AsOrdered()
            .Select(one => (one.Layer, Mix: renderer.Render(one.Cue, one.Layer), one.Cue))
            .ToList();
        // Layers are records, but their event lists compare by reference, so two layers with the
        // same text remain separate keys.
        var numbers = new Dictionary<CueSheet.Layer, int>();
        foreach ((CueSheet.Layer layer, StereoMix mix, CueSheet.Cue cue) in waves)
        {
            Examine(build, cue, mix);
            numbers[layer] = writer.Add(BankWriter.Encode(mix, cue.Line.Has("loop")));
        }
        foreach (CueSheet.Cue cue in sheet.Cues)
        {
            // The other cue lends its layers, curves and loop, while gain, pitch, limit and gap
            // remain the cue's own. Only one step is followed, so "like" has to name a cue with
            // layers of its own.
            CueSheet.Cue source = cue.Line.Has("like")
                ? sheet.Cues.Find(other => other.Id == (int)cue.Line.Number("like"))
                    ?? throw cue.Line.Wrong($"there is no cue {cue.Line.Get("like")}")
                : cue;
            writer.Bank.Cues.Add(
                new SoundCue
                {
                    Id = cue.Id,
                    Name = cue.Name,
                    Category = cue.Line.Get("cat"),
                    Gain = (float)cue.Line.Number("gain"),
                    Pitch = (float)cue.Line.Number("pitch"),
                    RandomCents = (float)cue.Line.Number("rand"),
                    Limit = (int)cue.Line.Number("lim"),
                    GapMilliseconds = (int)cue.Line.Number("gap"),
                    IsLoop = source.Line.Has("loop"),
                    Layers =
                    [
                        .. source.Layers.Select(layer => new SoundLayer
                        {
                            Name = layer.Name,
                            Gain = (float)layer.Gain,
                            Selector = layer.Selector,
                            Label = layer.Label,
                            Wave = numbers[layer],
                        }),
                    ],
                    Curves = [.. source.Curves.Select(BankWriter.Curve)],
                }
            );
        }
        build.BuiltIn("Sound/" + sheet.Name, writer.ToAsset());
    }

    /// <summary>Faults that nobody would hear before the game does.</summary>
    private static void Examine(PieceBuild build, CueSheet.Cue cue, StereoMix mix)
    {
        // Judges one layer's mix with the cue's gain on it. Below 0.01, which is 40 dB under full
        // scale, it counts as silent; a peak of 2 is reported as 6.0 dB too loud. Max throws on an
        // empty mix, so there must be a sample.
        double gain = Curves.Decibels(cue.Line.Number("gain"));
        double peak = Enumerable.Range(0, mix.Length).Max(i => Math.Max(Math.Abs(mix.Left[i]), Math.Abs(mix.Right[i]))) * gain;
        if (peak < 0.01)
        {
            build.Problem(cue.Line.Path, cue.Line.Line, $"cue {cue.Id} is silent");
        }
        else if (peak > 1)
        {
            build.Problem(cue.Line.Path, cue.Line.Line, $"cue {cue.Id} is {20 * Math.Log10(peak):0.0} dB too loud");
        }
        // Loops are exempt: their beginning is blended with what lay behind their end, so it need
        // not start near zero.
        if (!cue.Line.Has("loop") && Math.Abs(mix.Left[0]) * gain > 0.1)
        {
            build.Problem(cue.Line.Path, cue.Line.Line, $"cue {cue.Id} begins with a jump");
        }
    }
}
