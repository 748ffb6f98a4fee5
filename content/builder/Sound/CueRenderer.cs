/*
 * Renders one layer of a cue: every event is played by its patch into a common mix, a room may be
 * added, and the end is either blended into the beginning for a loop or filtered and trimmed. Each
 * call makes its own mix, note renderer and seeds, which matters because CueSheetsStep runs Render
 * in parallel on one instance.
 */
namespace Tavrin.Content.Sound;

/// <summary>Plays the notes of a cue's layer into a wave.</summary>
internal sealed class CueRenderer(Dictionary<string, Patch> patches)
{
    private const double RoomSeconds = 0.6;
    private const double LoopExtra = 0.25;
    private const double LoopBlend = 0.2;
    private const double Silence = 1e-4;
    private const uint FirstSeed = 7;

    public StereoMix Render(CueSheet.Cue cue, CueSheet.Layer layer)
    {
        double loop = cue.Line.Number("loop");
        var mix = new StereoMix();
        var notes = new NoteRenderer();
        // Starts anew for each layer and goes up by one per note, so repeated notes get different
        // seeds, yet the same ones in every build.
        uint seed = FirstSeed;
        foreach (CueSheet.Event note in layer.Events)
        {
            if (!patches.TryGetValue(note.Patch, out Patch? patch))
            {
                throw cue.Line.Wrong($"cue {cue.Id}: there is no patch \"{note.Patch}\"");
            }
            // A note that fills a loop must still sound where the loop's end is blended into its beginning.
            double length = loop > 0 && note.Time + note.Length >= loop ? loop + LoopExtra - note.Time : note.Length;
            // In a loop of 2 seconds, a note at 1.5 that lasts 0.5 reaches the end and gets 2 +
            // 0.25 - 1.5 = 0.75 seconds, which outlasts the 0.2 that Close blends.
            var call = new NoteCall(note.Note, note.Velocity, length, seed++, note.Slide, loop);
            notes.Render(patch, call, mix, (int)Math.Round(note.Time * Curves.Rate), note.Level, note.Pan);
        }
        if (cue.Line.Has("room"))
        {
            double share = cue.Line.Number("room");
            // A copy, because the room writes into the mix while it still reads what was sent.
            var sent = new StereoMix();
            for (int i = 0; i < mix.Length; i++)
                sent.Add(i, mix.Left[i] * share, mix.Right[i] * share);
            Room.AddTo(mix, sent, RoomSeconds, mix.Length + (int)(RoomSeconds * Curves.Rate));
        }
        if (loop > 0)
        {
            Close(mix, (int)Math.Round(loop * Curves.Rate));
        }
        else
        {
            Finish.Cue(mix);
            Trim(mix);
        }
        return mix;
    }

    /// <summary>Blends what lies behind the loop's end into its beginning.</summary>
    private static void Close(StereoMix mix, int length)
    {
        int blend = (int)(LoopBlend * Curves.Rate);
        mix.Add(length + blend, 0, 0);
        // The squares of sine and cosine add up to 1, so the loudness holds through the blend. The
        // first sample comes almost wholly from just behind the end, so the jump back continues
        // the wave.
        for (int i = 0; i < blend; i++)
        {
            (double rising, double falling) = Math.SinCos((i + 0.5) / blend * Math.PI / 2);
            mix.Left[i] = (float)(mix.Left[i] * rising + mix.Left[length + i] * falling);
            mix.Right[i] = (float)(mix.Right[i] * rising + mix.Right[length + i] * falling);
        }
        mix.Cut(length);
    }

    private static void Trim(StereoMix mix)
    {
        // Stops at one sample, since CueSheetsStep.Examine needs at least one to look at.
        int length = mix.Length;
        while (length > 1 && Math.Abs(mix.Left[length - 1]) < Silence && Math.Abs(mix.Right[length - 1]) < Silence)
            length--;
        mix.Cut(length);
    }
}
