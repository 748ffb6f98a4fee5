/*
 * Compares the lists of items and parts with the ids that the economy and some reward tables hand
 * out, and reports what is left over as problems at its row. Check gathers the ids in one set, for
 * which Given walks the economy's JSON and passes over prices. Parts are then looked up by their
 * package or by a set that contains them, and their slots are compared with their evolution
 * material.
 */
using System.Text.Json;
using System.Text.RegularExpressions;
using Tavrin.Protocol;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Content.Tables;

/// <summary>Finds what no player can ever get, because nothing sells, draws or gives it, and material that he can't use.</summary>
internal sealed partial class ItemCheckStep : Step
{
    /// <summary>
    /// These tables are searched as plain text for ids, so it doesn't matter which column an id
    /// stands in.
    /// </summary>
    private static readonly string[] s_rewards =
    [
        "RaceWorldStageLevelMaster",
        "RaceWorldStageChallengeMaster",
        "RaceWorldMapChallengeMaster",
        "UgcPrefectureLevelRewardMaster",
    ];

    /// <summary>
    /// Names of object members and of table columns alike. Whatever lies below such a name is
    /// skipped whole, since paying with an item doesn't hand it out.
    /// </summary>
    private static readonly string[] s_prices =
    [
        "consumeItem",
        "consumeItemList",
        "costItem",
        "costList",
        "entryFeeList",
        "exchangeItemList",
        "feeList",
        "skip",
    ];

    /// <summary>The game counts them elsewhere, or shows them in place of others: miles, racer points, stamina, star coins that were paid
    /// for, every machine's battery, the trophy of who has none, and any reset card.</summary>
    private static readonly int[] s_never_held = [60300100, 60300200, 60300600, 60100100, 50290100, 40220000, 80400000];

    public override string Name => "item-check";

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("items", Check)];

    private static void Check(PieceBuild build)
    {
        TableSources sources = new(build);
        using var economy = JsonDocument.Parse(build.Text(TableSources.Economy));
        // Given returns quantities and other whole numbers along with ids. They stay in the set,
        // which is only asked whether it contains a certain id.
        HashSet<int> given =
        [
            .. s_never_held,
            .. Given(economy.RootElement),
            .. s_rewards
                .SelectMany(table => Item().Matches(build.Text($"content/tables/master/{table}.tsv")))
                .Select(static item => int.Parse(item.Value)),
        ];
        foreach (Tsv.Row item in sources.ItemList.Rows.Where(item => !given.Contains(item.Int("itemId"))))
            build.Problem(TableSources.Items, item.Line, $"nobody can get {item["name"]}");

        // Wheels and tyres of both axles come in one package.
        HashSet<string> together =
        [
            .. sources
                .SetList.Rows.Where(set =>
                    given.Contains(set.Int("packageId")) && ItemID.GetSubCategory(set.Int("packageId")) != SUB_CATEGORY_UNOPENED_KIT
                )
                .Select(static set => set["itemId"]),
        ];
        foreach (Tsv.Row part in sources.PartList.Rows)
        {
            // A part is within reach through its own package or through a set whose package is
            // given. The second lookup compares text, so both tables must write the id alike.
            if (!given.Contains(part.Int("packageId")) && !together.Contains(part["itemId"]))
                build.Problem(TableSources.Parts, part.Line, $"nobody can get part {part["itemId"]}");
            // The comparison with zero binds first, so two truth values are compared: a material
            // with 0 slots is reported, and so are 2 slots without a material; both or neither
            // pass.
            if (ItemRules.Evolves(part) != part.Int("customizeDefaultSlotCount") > 0)
                build.Problem(
                    TableSources.Parts,
                    part.Line,
                    $"part {part["itemId"]} evolves if it has slots, and only then has a material"
                );
        }
    }

    /// <summary>All items of the economy but for those in prices.</summary>
    private static IEnumerable<int> Given(JsonElement value)
    {
        switch (value.ValueKind)
        {
            case JsonValueKind.Number:
                // Fractions and numbers beyond the range of int give nothing. An id in quotes is a
                // string and ends in the default case.
                return value.TryGetInt32(out int item) ? [item] : [];
            case JsonValueKind.Array:
                return value.EnumerateArray().SelectMany(Given);
            // Must stand before the plain object case, which would walk the rows without knowing
            // their columns. With the fields itemId and costItem, a row [A, B] gives only A. A row
            // may not be longer than the fields, or the index fails.
            case JsonValueKind.Object when value.TryGetProperty("fields", out JsonElement fields):
                string[] columns = [.. fields.EnumerateArray().Select(static field => field.GetString()!)];
                return value
                    .GetProperty("rows")
                    .EnumerateArray()
                    .SelectMany(row => row.EnumerateArray().Where((_, column) => !s_prices.Contains(columns[column])))
                    .SelectMany(Given);
            case JsonValueKind.Object:
                return value
                    .EnumerateObject()
                    .Where(static member => !s_prices.Contains(member.Name))
                    .SelectMany(member => Given(member.Value));
            default:
                return [];
        }
    }

    /// <summary>
    /// Exactly eight digits: the word boundaries keep it from matching part of a longer number.
    /// </summary>
    [GeneratedRegex(@"\b\d{8}\b")]
    private static partial Regex Item();
}
