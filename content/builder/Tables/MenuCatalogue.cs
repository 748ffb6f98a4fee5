using System.Text.Json;

namespace Tavrin.Content.Tables;

/// <summary>What the menus show of the race catalogue: names, texts and ranks. What machines are computed from is read as the server reads
/// it, see <see cref="TableSources.Race"/>.</summary>
internal sealed class MenuCatalogue
{
    public const string FilePath = "content/race/catalogue.json";

    private static readonly JsonSerializerOptions s_options = new() { PropertyNameCaseInsensitive = true };

    public List<Param> RaceParams { get; set; } = [];
    public List<Basic> Basics { get; set; } = [];
    public List<int> RankValues { get; set; } = [];
    public List<Part> Parts { get; set; } = [];
    public List<Kit> Kits { get; set; } = [];
    public List<JsonElement[]> FixedItems { get; set; } = [];
    public List<Piece> Pieces { get; set; } = [];
    public List<GroupPiece> GroupPieces { get; set; } = [];

    public static MenuCatalogue Read(Inputs inputs)
    {
        try
        {
            return JsonSerializer.Deserialize<MenuCatalogue>(inputs.Bytes(FilePath), s_options)!;
        }
        catch (JsonException e)
        {
            throw new ContentException(FilePath, (int)(e.LineNumber ?? 0) + 1, e.Message);
        }
    }

    public sealed record Param(string RaceParam, int AssessmentType, int SeenMin, int SeenMax);

    public sealed record Basic(int RaceBasicParamId, List<int>? MachineRankFrom);

    /// <summary><c>P</c> holds its race parameters by name.</summary>
    public sealed record Part(int Id, string Name, List<int>? Positions, Dictionary<string, int> P);

    public sealed record Kit(int Id, string Name);

    /// <param name="Length">Along its middle, in metres.</param>
    /// <param name="Turn">In degrees.</param>
    /// <param name="Profile">Places along the piece and their heights.</param>
    public sealed record Piece(
        int Id,
        string Name,
        int SectionType,
        string Kind = "",
        float Length = 0,
        float Turn = 0,
        List<float[]>? Profile = null
    );

    public sealed record GroupPiece(int Id, string Name, int SectionType, List<int[]> Members);
}
