/*
 * Turns the rows of TextRules into two results: the list of ids that TextCheckStep reads, and the
 * table with the texts and a trie over their ids. Both come from one list, so the place of an id,
 * its number in the trie and the place of its text agree.
 */
using System.Text;
using System.Text.Json;
using Tavrin.Protocol.Master;

namespace Tavrin.Content.Tables;

/// <summary>The texts as they ship with the game, for the time before the server's are there.</summary>
internal sealed class TextTableStep : Step
{
    public override string Name => "texts";

    public override IReadOnlyList<string> Code => [.. base.Code, "protocol/tries"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("shipped", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        List<TextMaster> texts = [.. TextRules.Texts(new TableSources(build))];
        build.Between("ids", Encoding.UTF8.GetBytes(string.Join('\n', texts.Select(text => text.id))));
        // A lookup in m_dart gives an index into m_texts, so neither may be sorted or filtered
        // alone. The serializer leaves out public fields unless IncludeFields is set.
        build.BuiltIn(
            "TextTable/Texts",
            "text-table",
            JsonSerializer.SerializeToUtf8Bytes(
                new { m_texts = texts.Select(text => text.text), m_dart = TrieBuilder.Build([.. texts.Select(text => text.id)]) },
                new JsonSerializerOptions { IncludeFields = true }
            )
        );
    }
}
