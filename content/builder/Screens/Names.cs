using Tavrin.Content.Pictures;

namespace Tavrin.Content.Screens;

/// <summary>All sprites that screens may name.</summary>
public sealed class SpriteNames
{
    private readonly HashSet<string> m_names;

    public SpriteNames(Inputs inputs)
    {
        m_names = [.. AtlasStep.Sources(inputs).Keys, .. AtlasStep.Photos(inputs).Select(AtlasStep.NameOfPhoto)];
        foreach (
            string sized in m_names
                .Where(n => n.StartsWith("slice/", StringComparison.Ordinal) && n.EndsWith("-s", StringComparison.Ordinal))
                .ToArray()
        )
            m_names.Add(sized[..^2]);
    }

    public bool Exists(string name) => m_names.Contains(name);
}

/// <summary>The texts by id, for pictures and for the check.</summary>
public sealed class TextBook
{
    private readonly Dictionary<string, string> m_texts = [];
    private readonly bool m_is_sheet;

    public TextBook(Inputs inputs, bool isSheet)
    {
        m_is_sheet = isSheet;
        foreach (string file in inputs.Find("content/texts", "*.tsv"))
        foreach (string line in inputs.Text(file).Split('\n'))
            if (line.Split('\t') is [var id, var text, ..])
                m_texts[id] = text.TrimEnd('\r').Replace("\\n", "\n");
    }

    public string Find(string id) => m_texts.GetValueOrDefault(id, id);

    /// <summary>Signs and figures may stand as they are; words come from the table, and whether an id has a text is checked for all files
    /// alike.</summary>
    public bool IsAllowed(string text) => m_is_sheet || text.StartsWith("TEXT_ID_", StringComparison.Ordinal) || !text.Any(char.IsLetter);
}
