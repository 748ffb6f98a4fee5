using System.Text.Json;

namespace Tavrin.Content.Tables;

/// <summary>What the tables need of the race catalogue: the same file that the server races on.</summary>
internal sealed class RaceCatalogue
{
    public const string FilePath = "content/race/catalogue.json";

    private static readonly JsonSerializerOptions s_options = new() { PropertyNameCaseInsensitive = true };

    public List<Param> RaceParams { get; set; } = [];
    public List<JsonElement[]> PositionFactors { get; set; } = [];
    public List<Basic> Basics { get; set; } = [];
    public List<int> RankValues { get; set; } = [];
    public List<JsonElement[]> PlateCarries { get; set; } = [];

    /// <summary>A chassis and the positions that only it has.</summary>
    public List<JsonElement[]> ChassisOpens { get; set; } = [];
    public List<Part> Parts { get; set; } = [];
    public List<Part> Batteries { get; set; } = [];
    public List<Kit> Kits { get; set; } = [];
    public List<JsonElement[]> FixedItems { get; set; } = [];
    public List<Piece> Pieces { get; set; } = [];
    public List<GroupPiece> GroupPieces { get; set; } = [];

    public static RaceCatalogue Read(Inputs inputs)
    {
        try
        {
            return JsonSerializer.Deserialize<RaceCatalogue>(inputs.Bytes(FilePath), s_options)!;
        }
        catch (JsonException e)
        {
            throw new ContentException(FilePath, (int)(e.LineNumber ?? 0) + 1, e.Message);
        }
    }

    public sealed record Param(
        int ParamUnitsId,
        string RaceParam,
        int Div,
        int DecimalPoint,
        string UnitsName,
        int AssessmentType,
        int SeenMin,
        int SeenMax
    );

    public sealed record Basic(
        int RaceBasicParamId,
        string Name,
        int RaceParamType,
        int Value,
        List<JsonElement[]>? Group,
        List<int>? MachineRankFrom
    );

    /// <summary>A part or battery; <c>P</c> holds its race parameters by name.</summary>
    /// <param name="Laser">It glows, and a machine takes four such parts at most.</param>
    public sealed record Part(int Id, string Name, int Rarity, List<int>? Positions, Dictionary<string, int> P, bool Laser = false);

    public sealed record Kit(int Id, string Name, string Text);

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

    public sealed record GroupPiece(int Id, string Name, int SectionType, List<int[]> Members, List<int[]> Mirrored);
}
