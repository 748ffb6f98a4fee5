/*
 * Renders one block of a song to stereo samples. Render lets the Arranger lay out the notes, plays
 * one part after the other into a buffer of its own, lowers it under the kicks and adds it to the
 * dry mix and, by the part's shares, to the inputs of room and echo. The two effects, the finish
 * and a fade at the end then work on the sum. The four buffers are fields and are used again, so
 * one renderer can do one block at a time, and the returned mix has to be used up before the next
 * call.
 */
namespace Tavrin.Content.Sound;

/// <summary>Plays a block of a song: its body and three seconds in which it rings on.</summary>
internal sealed class SongRenderer
{
    private const double Tail = 3;
    private const double TailFade = 0.5;

    // Large, so they serve one block after the other.
    private readonly StereoMix m_mix = new(),
        m_room = new(),
        m_echo = new(),
        m_alone = new();
    private readonly NoteRenderer m_notes = new();

    /// <summary>The mix stands until the next block is rendered.</summary>
    /// <param name="length">The body's length in samples.</param>
    public StereoMix Render(Song song, Song.Block block, Dictionary<string, Patch> patches, out int length)
    {
        Dictionary<string, List<Arranger.Note>> notes = new Arranger(song).Arrange(block, out double seconds);
        length = (int)Math.Round(seconds * Curves.Rate);
        int end = length + (int)(Tail * Curves.Rate);
        // Sorted by time across the parts, because Duck lets a kick work until the next one in the
        // array.
        double[] kicks =
        [
            .. song
                .Parts.Where(part => !part.IsSilent && part.Patch.StartsWith("kick"))
                .SelectMany(part => notes[part.Name])
                .Select(note => note.Start)
                .Order(),
        ];
        StereoMix mix = m_mix;
        StereoMix room = m_room;
        StereoMix echo = m_echo;
        StereoMix alone = m_alone;
        mix.Begin(end);
        room.Begin(end);
        echo.Begin(end);
        foreach (Song.Part part in song.Parts.Where(part => !part.IsSilent && notes[part.Name].Count > 0))
        {
            // Silence again for the next part, so that ducking and sends touch this part alone.
            alone.Begin(end);
            Patch patch = patches.GetValueOrDefault(part.Patch)
                ?? throw new ContentException("content/sound", 0, $"song {song.Name}: there is no patch \"{part.Patch}\"");
            // Counting starts anew for each part, so more notes in one part don't change the noise
            // in another.
            uint seed = 1;
            foreach (Arranger.Note note in notes[part.Name])
            {
                // NaN marks a note without a pitch of its own; it sounds at the patch's reference
                // pitch.
                var call = new NoteCall(double.IsNaN(note.Pitch) ? patch.Ref : note.Pitch, note.Velocity, note.Length, seed++);
                m_notes.Render(patch, call, alone, (int)Math.Round(note.Start * Curves.Rate), part.Volume, part.Pan);
            }
            // Comes before the sends, so the part's share of room and echo dips with it.
            Duck(alone, end, part.Duck, kicks);
            float toRoom = (float)part.Room;
            float toEcho = (float)part.Echo;
            for (int i = 0; i < end; i++)
            {
                float left = alone.Left[i];
                float right = alone.Right[i];
                mix.Left[i] += left;
                mix.Right[i] += right;
                room.Left[i] += left * toRoom;
                room.Right[i] += right * toRoom;
                echo.Left[i] += left * toEcho;
                echo.Right[i] += right * toEcho;
            }
        }
        Room.AddTo(mix, room, song.Room, end);
        // A sixteenth lasts 15 / tempo seconds: at 120 beats a minute 0.125, so an echo of 3 comes
        // after 0.375 seconds.
        Echo.AddTo(mix, echo, (int)Math.Round(song.Echo * 15 / song.Tempo * Curves.Rate), song.Feedback, end);
        Finish.Song(mix, song.Gain);
        int fade = (int)(TailFade * Curves.Rate);
        // Runs backwards from the last sample, which is multiplied by 0, so the tail ends in
        // silence without a click.
        for (int i = 0; i < fade; i++)
        {
            mix.Left[end - 1 - i] *= (float)i / fade;
            mix.Right[end - 1 - i] *= (float)i / fade;
        }
        return mix;
    }

    /// <summary>Makes room for the kick: most of what makes a piece breathe.</summary>
    private static void Duck(StereoMix mix, int end, double depth, double[] kicks)
    {
        if (depth <= 0)
            return;
        for (int k = 0; k < kicks.Length; k++)
        {
            int from = (int)Math.Round(kicks[k] * Curves.Rate);
            // What lies before the first kick stays as it is, and the last kick works to the end
            // of the buffer.
            int to = k + 1 < kicks.Length ? Math.Min(end, (int)Math.Round(kicks[k + 1] * Curves.Rate)) : end;
            for (int i = from; i < to; i++)
            {
                double t = (double)(i - from) / Curves.Rate;
                // At the kick itself the level is still 1 and goes down over 4 ms, as a sudden
                // drop would click. With a depth of 0.6, after 2 ms half of it counts, 0.3 times
                // the decay.
                float level = (float)(1 - depth * Math.Min(1, t / 0.004) * Curves.Decay(t, 0.45));
                mix.Left[i] *= level;
                mix.Right[i] *= level;
            }
        }
    }
}
