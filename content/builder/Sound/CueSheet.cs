/*
 * Reads statements in order into a sheet of cues, layers, events and curves. The order carries the
 * nesting: Read remembers the current cue, and notes go to its latest layer. A statement of any
 * unknown kind is taken as a note, so its first word is already the time, and a "many" line is
 * spread by Scatter into a run of notes. CueRenderer later plays the events, and CueSheetsStep
 * writes the rest into a bank.
 */
namespace Tavrin.Content.Sound;

/// <summary>A sheet of cues as text: what each one plays, and how controls change it.</summary>
internal sealed class CueSheet
{
    public string Name { get; private set; } = "";
    public List<Cue> Cues { get; } = [];
    public List<CurveLine> Curves { get; } = [];

    /// <summary>
    /// Time counts in seconds from the start of the cue: CueRenderer multiplies it by the sample
    /// rate to place the note.
    /// </summary>
    internal sealed record Event(
        double Time,
        string Patch,
        double Note,
        double Velocity,
        double Length,
        double Slide,
        double Pan,
        double Level
    );

    internal sealed record CurveLine(string Layer, string Target, int Control, List<(double At, double Value)> Points);

    internal sealed record Layer(string Name, double Gain, string Selector, string Label, List<Event> Events);

    internal sealed class Cue(Statement line)
    {
        /// <summary>
        /// Kept because later steps read options such as "loop", "room" and "like" from it, and
        /// report problems at its place.
        /// </summary>
        public Statement Line => line;
        public int Id { get; } = (int)line.NumberAt(1);
        public string Name { get; } = line.Words[2];
        public List<Layer> Layers { get; } = [];
        public List<CurveLine> Curves { get; } = [];
    }

    public static CueSheet Read(Inputs inputs, string path)
    {
        var sheet = new CueSheet();
        Cue? cue = null;
        foreach (Statement line in Statement.ReadAll(inputs, path))
        {
            switch (line.Kind)
            {
                case "sheet":
                    sheet.Name = line.Words[1];
                    break;
                case "cue":
                    cue = new Cue(line);
                    // Looked up before the cue is added, or it would find itself. Ids must be
                    // unique because "like" finds its cue by id.
                    if (sheet.Cues.Exists(other => other.Id == cue.Id))
                    {
                        throw line.Wrong($"cue {cue.Id} stands here twice");
                    }
                    sheet.Cues.Add(cue);
                    break;
                // Before the first cue a curve belongs to the whole sheet, afterwards to the cue
                // last opened, so the sheet's own curves must stand at the top.
                case "curve":
                    (cue?.Curves ?? sheet.Curves).Add(ReadCurve(line));
                    break;
                case "layer":
                    // "a:b" gives selector "a" and label "b"; without a colon the label is empty.
                    string[] selector = line.Get("sel").Split(':');
                    Need(cue, line)
                        .Layers.Add(new Layer(line.Words[1], line.Number("gain"), selector[0], selector.ElementAtOrDefault(1) ?? "", []));
                    break;
                default:
                    // Notes that come before any layer line open a nameless layer, so a cue with a
                    // single layer needs no such line.
                    if (Need(cue, line).Layers.Count == 0)
                        cue!.Layers.Add(new Layer(Name: "", Gain: 0, Selector: "", Label: "", []));
                    cue!.Layers[^1].Events.AddRange(line.Kind == "many" ? Scatter(line, cue.Id) : [ReadEvent(line)]);
                    break;
            }
        }
        return sheet;
    }

    private static Cue Need(Cue? cue, Statement line) => cue ?? throw line.Wrong("a line without a cue");

    /// <summary>
    /// "curve * level 3 0:-20 1:0" gives an empty layer name, target "level", control 3 and the
    /// points (0, -20) and (1, 0).
    /// </summary>
    private static CurveLine ReadCurve(Statement line) =>
        new(
            line.Words[1] == "*" ? "" : line.Words[1],
            line.Words[2],
            (int)line.NumberAt(3),
            [.. line.Words.Skip(4).Select(point => point.Split(':')).Select(point => (line.Parse(point[0]), line.Parse(point[1])))]
        );

    private static Event ReadEvent(Statement line) =>
        line.Words.Count >= 4
            ? new Event(
                line.NumberAt(0),
                line.Words[1],
                Notes.Parse(line, line.Words[2]),
                line.NumberAt(3),
                line.Words.Count > 4 ? line.NumberAt(4) : 0.1,
                line.Number("to"),
                line.Number("pan"),
                line.Number("db")
            )
            : throw line.Wrong("time, patch, note and velocity are needed");

    /// <summary>"many count from to patch lowest highest v1 v2": one short note somewhere in each of so many slots.</summary>
    private static IEnumerable<Event> Scatter(Statement line, int cue)
    {
        // Seeded by the cue's id and the line's place in the file, so each build scatters alike,
        // but moving the line gives other notes.
        var random = new Noise((uint)cue, line.Line);
        int count = (int)line.NumberAt(1);
        double from = line.NumberAt(2);
        double to = line.NumberAt(3);
        double lowest = Notes.Parse(line, line.Words[5]);
        double highest = Notes.Parse(line, line.Words[6]);
        double first = line.NumberAt(7);
        double last = line.NumberAt(8);
        for (int i = 0; i < count; i++)
        {
            // With 4 slots from 0 to 2, note 1 falls between 0.5 and 1. The velocity goes evenly
            // from first to last, and Math.Max keeps a single note from dividing by zero, so it
            // gets the first. The draws are taken in the order time, note, pan; another order
            // would change the sounds.
            yield return new Event(
                from + (to - from) * (i + random.Unit()) / count,
                line.Words[4],
                lowest + (highest - lowest) * random.Unit(),
                first + (last - first) * i / Math.Max(1, count - 1),
                0.1,
                Slide: 0,
                0.7 * random.Plain(),
                Level: 0
            );
        }
    }
}
