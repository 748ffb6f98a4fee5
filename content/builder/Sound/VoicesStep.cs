/*
 * Speaks the commentary with each announcer's voice and packs it into one sound bank per
 * announcer. Pieces makes a piece for each announcer, and Write does its work: it reads the rows,
 * fills names into their texts, speaks and encodes them, and then adds a cue per row with a layer
 * per spoken version.
 */
using Tavrin.Content.Tables;
using Tavrin.Engine;

namespace Tavrin.Content.Sound;

/// <summary>The announcers' voices. A line that names a machine is spoken once for each name.</summary>
internal sealed class VoicesStep : Step
{
    private const int Bitrate = 40000;

    public override string Name => "voices";

    public override bool Late => true;

    public override IReadOnlyList<string> Code => [.. base.Code, "engine/Sound/Files"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        Commentary.Announcers.Select(one => new Piece(one.Sheet, build => Write(build, one), Given: one.ToString()));

    private static void Write(PieceBuild build, Commentary.Announcer announcer)
    {
        var speech = new Speech(build);
        var writer = new BankWriter(build, announcer.Sheet);
        // Number 0 is a machine that nobody knows by name.
        List<KeyValuePair<int, string>> names = [new(0, "That one"), .. Commentary.Names(build).OrderBy(name => name.Key)];
        // A row without names is spoken once, with entry 0. Speaking and encoding run in parallel
        // on one shared Speech, so Say must not keep changing state. AsOrdered keeps rows and
        // names in order, and ToList finishes the work before the bank is filled on one thread.
        var lines = Commentary.Read(build).Rows.SelectMany(row => (row["names"] == "" ? names[..1] : names).Select(name => (Row: row, Name: name)))
            .AsParallel().AsOrdered().Select(one => (one.Row, one.Name.Key, Wave: BankWriter.Encode(speech.Say(Fill(one.Row[announcer.Column], one.Name.Value), announcer.Voice), false, Bitrate)))
            .ToList();
        foreach (var line in lines.GroupBy(one => one.Row))
        {
            bool has_names = line.Key["names"] != "";
            // Layers of a row with names carry a label made from the key, 7 becoming RD_007, by
            // which one is selected; other rows leave both fields empty.
            writer.Bank.Cues.Add(new SoundCue
            {
                Id = line.Key.Int("id"),
                Name = line.Key["trigger"],
                Category = "voice",
                Limit = 1,
                Layers = [.. line.Select(one => new SoundLayer
                {
                    Wave = writer.Add(one.Wave), Selector = has_names ? "Machine_Name" : "", Label = has_names ? $"RD_{one.Key:D3}" : "",
                })],
            });
        }
        build.BuiltIn("Sound/" + announcer.Sheet, writer.ToAsset());
    }

    /// <summary>
    /// The name goes in for {1}, while {0} is dropped: "{0} Here comes {1}!" with "That one"
    /// becomes " Here comes That one!".
    /// </summary>
    private static string Fill(string text, string name) => text.Replace("{1}", name).Replace("{0}", "");
}
