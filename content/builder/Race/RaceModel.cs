namespace Tavrin.Content.Race;

/// <summary>What races are computed from. Steps that run some name it as their code.</summary>
internal static class RaceModel
{
    public static readonly string[] Code =
    [
        "racing",
        "content/race/catalogue.json",
        "content/tables/parts.tsv",
        "content/tables/master/*.tsv",
        "protocol/machines",
        "protocol/records",
    ];
}
