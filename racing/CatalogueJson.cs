using System.Text.Json;

namespace Tavrin.Racing;

/// <summary>Reads what people write by hand into the catalogue.</summary>
internal static class CatalogueJson
{
    private const int SHOWN = 100;

    /// <summary>If it isn't there, the error shows the row.</summary>
    internal static JsonElement Get(this JsonElement row, string name)
    {
        if (row.TryGetProperty(name, out JsonElement value))
            return value;
        string text = row.GetRawText();
        throw new InvalidDataException($"content/race/catalogue.json: \"{name}\" is missing in {text[..Math.Min(text.Length, SHOWN)]} ...");
    }
}
