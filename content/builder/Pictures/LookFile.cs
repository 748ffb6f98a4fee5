using System.Text.Json;

namespace Tavrin.Content.Pictures;

/// <summary>Colours by name, and which slices keep their edges and grow with their place.</summary>
public sealed class LookFile
{
    public const string Path = "content/look/look.json";

    public Dictionary<string, string> Colors { get; init; } = [];
    public Dictionary<string, Slice> Slices { get; init; } = [];

    /// <param name="Insets">Left, top, right, bottom, as drawn.</param>
    /// <param name="Larger">The slice that takes over when the shorter side of the place reaches <c>From</c>.</param>
    public sealed record Slice(float[] Insets, string Larger = "", float From = 0);

    public static LookFile Read(Inputs inputs) =>
        JsonSerializer.Deserialize<LookFile>(inputs.Bytes(Path), new JsonSerializerOptions { PropertyNameCaseInsensitive = true })!;
}
