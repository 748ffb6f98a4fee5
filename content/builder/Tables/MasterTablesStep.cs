/*
 * Makes one JSON file for each master table that has rows. Pieces goes through the known tables
 * and picks the source of each, either a rule from s_rules or a reader for its TSV file, and
 * refuses a table that has both. Either source has the same shape, a function from TableSources to
 * rows, so Write handles them alike. Rows are computed only when a piece is built; the listing
 * looks at file names alone.
 */
using System.Collections;
using Tavrin.Protocol;
using Tavrin.Protocol.Master;

namespace Tavrin.Content.Tables;

/// <summary>
/// The game's tables for the server, a file a table named after its row record. A table is either written out under
/// content/tables/master or made by a rule below, never both.
/// </summary>
internal sealed class MasterTablesStep : Step
{
    private const string Folder = "content/tables/master";

    /// <summary>
    /// The key is the row's type, which must be the Row of a table in MasterTables.All for the rule
    /// to be used.
    /// </summary>
    private static readonly Dictionary<Type, Func<TableSources, IEnumerable>> s_rules = new()
    {
        [typeof(ItemMaster)] = ItemRules.Items,
        [typeof(ItemPartsParamMaster)] = ItemRules.Parts,
        [typeof(ItemUnopenedContentsMaster)] = ItemRules.Contents,
        [typeof(ItemUnopenedPartsParamMaster)] = ItemRules.Packages,
        [typeof(ItemPartsAwakeningParamMaster)] = ItemRules.Awakening,
        [typeof(ItemEvolutionAvailableMaster)] = ItemRules.Evolution,
        [typeof(ItemEvolutionAvailableSpecialMaster)] = ItemRules.SpecialEvolution,
        [typeof(ItemEvolutionAvailableAdvancedMaster)] = ItemRules.AdvancedEvolution,
        [typeof(ItemCourseParamMaster)] = ItemRules.CoursePieces,
        [typeof(ItemCourseGroupSectionMaster)] = ItemRules.GroupPieces,
        [typeof(ItemRaceParamMaster)] = static sources => sources.Race.RaceParams,
        [typeof(ItemRaceParamUnitsMaster)] = static sources => sources.Race.Units,
        [typeof(ItemRaceParamBasicMaster)] = static sources => sources.Race.Basics,
        [typeof(ItemRaceParamGroupMaster)] = static sources => sources.Race.BasicGroups,
        [typeof(ItemRaceParamPositionCorrectMaster)] = static sources => sources.Race.PositionFactors,
        [typeof(ItemRaceParamBasicMachineRankMaster)] = ParameterRules.MachineBasicRanks,
        [typeof(ItemRaceParamBasicPartsRankMaster)] = ParameterRules.PartBasicRanks,
        [typeof(ItemRaceParamMachineRankMaster)] = ParameterRules.MachineRanks,
        [typeof(ItemRaceParamPartsRankMaster)] = ParameterRules.PartRanks,
        [typeof(MachinePositionDependencyMaster)] = PositionRules.Dependencies,
        [typeof(MachinePositionProprietyMaster)] = PositionRules.Proprieties,
        [typeof(TextMaster)] = TextRules.Texts,
        [typeof(UgcPrefectureMaster)] = StationRules.PrefectureRows,
        [typeof(UgcAreaMaster)] = StationRules.Areas,
        [typeof(UgcCityMaster)] = StationRules.Cities,
        [typeof(UgcSymbolMaster)] = StationRules.Symbols,
    };

    public override string Name => "tables";

    /// <summary>
    /// The base gives content/builder/Tables, after the last word of the namespace. The other two
    /// folders are added so that a change there also makes the tables again.
    /// </summary>
    public override IReadOnlyList<string> Code => [.. base.Code, "protocol/master", "racing"];

    /// <summary>
    /// An iterator, so the exceptions below come when the result is enumerated, not at the call.
    /// </summary>
    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        HashSet<string> written = [.. inputs.Find(Folder, "*.tsv").Select(path => Path.GetFileNameWithoutExtension(path))];
        // The loop below starts from the known tables and would pass over a file with a misspelt
        // name without a word. This runs before the first piece is handed out.
        foreach (string name in written.Where(name => MasterTables.Find(name) is null))
        {
            throw new ContentException($"{Folder}/{name}.tsv", 0, "no table has this name");
        }
        foreach (MasterTable table in MasterTables.All)
        {
            // Leaves rule null where no rule is registered; the TSV file may still supply one.
            s_rules.TryGetValue(table.Row, out Func<TableSources, IEnumerable>? rule);
            if (written.Contains(table.Type))
            {
                if (rule is not null)
                {
                    throw new ContentException($"{Folder}/{table.Type}.tsv", 0, "this table is made by a rule");
                }
                // The file is read only inside the piece and through its own build, which ties the
                // piece to this file and not to the other tables.
                rule = sources => RowReader.Read(Tsv.Read(sources.Build, $"{Folder}/{table.Type}.tsv"), table.Row);
            }
            // A table with neither a file nor a rule gets no piece, and nothing is reported.
            if (rule is not null)
                yield return new Piece(table.Type, build => Write(build, table, rule), Given: "");
        }
    }

    /// <summary>A table without rows is left out: an empty one would throw the player back to the title.</summary>
    private static void Write(PieceBuild build, MasterTable table, Func<TableSources, IEnumerable> rule)
    {
        // Rules may be lazy, so this is where they run to their end. A rule that throws does so
        // before anything is written, and the count is known.
        List<object> rows = [.. rule(new TableSources(build)).Cast<object>()];
        if (rows.Count > 0)
        {
            build.Server($"master/{table.Type}.json", RowWriter.ToJson(rows));
        }
    }
}
