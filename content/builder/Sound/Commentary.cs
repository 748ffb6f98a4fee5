using Tavrin.Content.Tables;

namespace Tavrin.Content.Sound;

/// <summary>The announcers' lines, and the bodies that they know by name.</summary>
internal static class Commentary
{
    private const string FilePath = "content/sound/commentary.tsv";

    /// <param name="Column">Where the announcer's words stand.</param>
    /// <param name="Suffix">Behind the ids of the announcer's texts.</param>
    internal sealed record Announcer(string Voice, string Column, string Sheet, string Suffix, string Pictures);

    public static IReadOnlyList<Announcer> Announcers { get; } =
    [new("mc_orvek", "orvek", "VOICE", Suffix: "", "Orvek"), new("kv_herald", "herald", "VOICE_HERALD", "_H", "Herald")];

    public static Tsv Read(Inputs inputs) => Tsv.Read(inputs, FilePath);

    /// <summary>The texts under a number are shown while the voice of that number speaks.</summary>
    public static IEnumerable<(string Id, string Text, Tsv.Row Row)> Texts(Inputs inputs) =>
        Read(inputs).Rows.SelectMany(row => Announcers.Select(one => ($"TEXT_ID_RACE_{row["id"]}{one.Suffix}", row[one.Column], row)));

    /// <summary>Names by number: the texts below 100 are bodies.</summary>
    public static Dictionary<int, string> Names(Inputs inputs)
    {
        var names = new Dictionary<int, string>();
        foreach (Tsv.Row row in Tsv.Read(inputs, "content/texts/races.tsv").Rows.Where(row => row["id"].StartsWith("TEXT_ID_RACE_")))
        {
            if (int.TryParse(row["id"]["TEXT_ID_RACE_".Length..], out int number) && number < 100)
                names[number] = row["text"];
        }
        return names;
    }
}
