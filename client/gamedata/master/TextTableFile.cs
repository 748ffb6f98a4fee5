/*
 * Keeps texts in an array and finds the place of an id through a trie. Register teaches the asset
 * system to write such a table as JSON and to read it back, with Form as the shape in between.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Tries;

namespace Tavrin.Client.GameData;

/// <summary>Texts that ship with the game, found by their ids.</summary>
public sealed class TextTableFile : EngineObject
{
    /// <summary>
    /// The text at place i belongs to the id for which m_dart gives i, so the two are only ever
    /// replaced together, by Set.
    /// </summary>
    private string[] m_texts = [];
    private DoubleArrayTrie m_dart = new();

    /// <summary>Nothing for an id that the file doesn't hold.</summary>
    public string? this[string id] => m_dart.GetMatchedIndex(id) is { } index && index < m_texts.Length ? m_texts[index] : null;

    public bool ContainsKey(string id) => m_dart.GetMatchedIndex(id) is not null;

    public void Set(DoubleArrayTrie dart, string[] texts) => (m_dart, m_texts) = (dart, texts);

    /// <summary>
    /// Reading takes all bytes from the present position to the end of the stream, so nothing may
    /// follow the table there: at position 20 of 100, 80 bytes are read as JSON.
    /// </summary>
    [BeforeFirstScene]
    internal static void Register() =>
        AssetForms.Register(
            "text-table",
            (table, writer) => writer.Write(Json.WriteBytes(new Form(table))),
            (reader, _) => Json.Read<Form>(reader.ReadBytes((int)(reader.BaseStream.Length - reader.BaseStream.Position)))!.ToTable()
        );

    /// <summary>As it lies in the asset.</summary>
    private sealed class Form
    {
        public string[] m_texts = [];
        public DoubleArrayTrie m_dart = new();

        public Form() { }

        public Form(TextTableFile table) => (m_texts, m_dart) = (table.m_texts, table.m_dart);

        public TextTableFile ToTable()
        {
            var table = new TextTableFile();
            table.Set(m_dart, m_texts);
            return table;
        }
    }
}
