/*
 * Turns JSON bytes into typed tables and reports an empty or malformed table as a ContentException
 * with its file name, whether the bytes come straight from disk or through a build step's inputs.
 */
using System.Text.Json;

namespace Tavrin.Content.Models;

/// <summary>Reads the tables of content/models.</summary>
internal static class ModelTables
{
    private static readonly JsonSerializerOptions Options = new(JsonSerializerDefaults.Web)
    {
        Converters = { new System.Text.Json.Serialization.JsonStringEnumConverter() },
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
    };

    public static T Read<T>(string file) => Parse<T>(File.ReadAllBytes(file), file);

    /// <summary>Reads a table in a build step, which then depends on the file.</summary>
    public static T Parse<T>(Inputs inputs, string file) => Parse<T>(inputs.Bytes(file), file);

    private static T Parse<T>(byte[] json, string file)
    {
        try
        {
            return JsonSerializer.Deserialize<T>(json, Options) ?? throw new ContentException(file, 1, "the table is empty");
        }
        catch (JsonException e)
        {
            throw new ContentException(file, (int)(e.LineNumber ?? 0) + 1, e.Message);
        }
    }
}
