/*
 * Turns the commentary table into two assets: the one by which announcers choose lines, and a list
 * that ties body parts to the numbers of their names. WriteTable and WriteBodies are separate
 * pieces that share no state, but both take their numbers from Commentary.Names, so a number means
 * the same body in each. WriteTable first has the lines and names read aloud by Diction, then
 * builds its lists and hands them over in one object. Condition turns the text of a condition into
 * data for it.
 */
using Tavrin.Content.Tables;
using Tavrin.Engine;
using Tavrin.Protocol;

namespace Tavrin.Content.Sound;

/// <summary>The table by which the announcers choose their lines, and the names of the bodies.</summary>
internal sealed class CommentaryStep : Step
{
    // Kinds of races; other kinds take over what the first two say.
    private const int Lane3 = 1,
        Lane5 = 2,
        EventFinal = 3;

    public override string Name => "commentary";

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        [new Piece("table", WriteTable, Given: ""), new Piece("bodies", WriteBodies, Given: "")];

    private static void WriteTable(PieceBuild build)
    {
        List<Tsv.Row> rows = Commentary.Read(build).Rows;
        // The voices are made late, where a word that nobody can say would only leave both announcers silent.
        Diction diction = Speech.ReadDiction(build);
        // Only the exception matters here: Read throws for a word that is not in the word list,
        // and the utterance it returns is dropped. So a plain pace and no room for names will do.
        IEnumerable<string> spoken = rows.SelectMany(static row => Commentary.Announcers.Select(one => row[one.Column]));
        foreach (string line in spoken.Concat(Commentary.Names(build).Values))
            diction.Read(line, 1, 0);
        // Rows keep the order of the file, and the three kinds of races below share this one
        // array. A "conditions" cell of "a 1,b 2" gives two entries and an empty cell gives an
        // empty array, while an empty "require" still gives one condition of type None. The parts
        // are not trimmed, so a space after the comma makes Condition throw.
        object[] lines =
        [
            .. rows.Select(row =>
                (object)
                    new StructData([
                        ("m_trigger", row["trigger"]),
                        ("m_require_condition", Condition(row, row["require"])),
                        (
                            "m_sub_conditions",
                            row["conditions"]
                                .Split(',', StringSplitOptions.RemoveEmptyEntries)
                                .Select(text => Condition(row, text))
                                .ToArray()
                        ),
                        ("m_voice_id_list", new object[] { row.Int("id") }),
                    ])
            ),
        ];
        // Sorted by number, unlike the lines above. Voice and text share one number because
        // Commentary.Texts builds its text ids from the same column.
        object[] voices =
        [
            .. rows.OrderBy(row => row.Int("id"))
                .Select(row =>
                    (object)
                        new StructData([
                            ("VoiceID", row.Int("id")),
                            ("TextID", row.Int("id")),
                            ("SelectorType", row["names"] == "" ? "None" : row["names"]),
                            ("ImageID", row["picture"]),
                        ])
                ),
        ];
        // The highest number that has a name, not how many there are: names 1, 2 and 40 give 40.
        // Max throws on an empty sequence, so at least one name must exist.
        int known = Commentary.Names(build).Keys.Max();
        object[] announcers =
        [
            .. Commentary.Announcers.Select(one =>
                (object)
                    new StructData([
                        ("Type", one.Voice.ToUpperInvariant()),
                        ("MaxSupport", known),
                        ("CueSheetName", one.Sheet),
                        ("TextSuffix", one.Suffix),
                        ("IllustPackName", one.Pictures),
                    ])
            ),
        ];
        build.BuiltIn(
            "Race/Common/SerializeData/LiveVoiceDataTable",
            new ObjectData { Type = "LiveVoiceDataScriptableObject" }
                .With(
                    "LiveDatas",
                    new[] { Lane3, Lane5, EventFinal }
                        .Select(type => (object)new StructData([("Type", type), ("MinSectionCount", 0), ("m_live_data_list", lines)]))
                        .ToArray()
                )
                .With("VoiceDataList", new StructData([("m_voice_data_list", voices)]))
                .With("VariationData", new StructData([("m_variation_datas", announcers)]))
        );
    }

    /// <summary>A body is called by the text that has its name.</summary>
    private static void WriteBodies(PieceBuild build)
    {
        // Turned round to look up by name. ToDictionary throws when two numbers have the same
        // text, so the names must differ.
        var numbers = Commentary.Names(build).ToDictionary(name => name.Value, name => name.Key);
        // Model and variation are cut out of the decimal digits of the part's id: one that ends in
        // 02305 gives model 23 and variation 5. A part whose name has no number, compared letter
        // by letter and with case, is left out without a message.
        object[] bodies =
        [
            .. MenuCatalogue
                .Read(build)
                .Parts.Where(part => ItemID.GetSubCategory(part.Id) == 102 && numbers.ContainsKey(part.Name))
                .Select(part =>
                    (object)
                        new StructData([
                            ("ModelID", part.Id / 100 % 1000),
                            ("Variation", part.Id % 100),
                            ("CharacterID", numbers[part.Name]),
                        ])
                ),
        ];
        build.Bundle(
            "Parts",
            "Data/LiveVoiceBodyData.asset",
            new ObjectData { Type = "LiveVoiceBodyDataScriptableObject" }.With("m_body_datas", bodies)
        );
    }

    private static StructData Condition(Tsv.Row row, string text)
    {
        // Splitting an empty text gives one empty word, so it enters the branch below together
        // with real mistakes and is told apart there.
        string[] words = text.Split(' ');
        if (text == "" || words.Length != 2 || !int.TryParse(words[1], out int value))
        {
            return text == "" ? new StructData([("Type", "None")]) : throw row.Wrong($"a condition is a name and a number: \"{text}\"");
        }
        return new StructData([("Type", words[0]), ("Value", value)]);
    }
}
