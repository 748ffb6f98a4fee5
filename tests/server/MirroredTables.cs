/*
 * Compares the documents and counts that a request changed in the store with the tables that
 * changes.tsv lists for its path. Look is given a request whose changes are already in the store
 * and adds each unlisted table to Missing. TableOf translates a changed document into the client's
 * name for its table.
 */
using System.Collections.Concurrent;
using Tavrin.Protocol;
using Tavrin.Server;
using Tavrin.Server.Stations;

namespace Tavrin.Tests.Server;

/// <summary>Holds what commands change against the client's list of the tables that it then fetches anew: whoever forgets a line there
/// leaves the player with an old balance.</summary>
internal sealed class MirroredTables
{
    /// <summary>
    /// The header line is skipped. The first column is the path and the second holds its tables,
    /// parted by spaces. A path that occurs twice makes ToDictionary throw.
    /// </summary>
    private static readonly Dictionary<string, string[]> s_listed = File.ReadLines(
            Path.Combine(TestServer.Content, "../../client/gamedata/user/changes.tsv")
        )
        .Skip(1)
        .Select(line => line.Split('\t'))
        .ToDictionary(cells => cells[0], cells => cells[1].Split(' '));

    private const string Titles = "ItemListKeyItem";

    /// <summary>
    /// Used as a set that several requests may fill at once: the value means nothing, and the same
    /// gap found again adds no second entry.
    /// </summary>
    private readonly ConcurrentDictionary<string, bool> m_missing = new();

    public ICollection<string> Missing => m_missing.Keys;

    public void Look(Request request)
    {
        if (request.Path == "user/create")
            return; // nothing was fetched before it
        // A path that is not in the file counts as listing nothing, so each table it changes is
        // reported.
        string[] listed = s_listed.GetValueOrDefault(request.Path, []);
        // Changes to documents of other players are passed over, since the list concerns what the
        // caller fetches.
        foreach (Document changed in request.Store.ChangedDocuments.Where(one => one.Owner == request.UserId))
            if (TableOf(changed) is { } table && !listed.Contains(table))
                m_missing[$"{request.Path}\t{table}"] = true;
        // One of these days it will bring a title.
        if (!listed.Contains(Titles) && request.Store.ChangedCounts.Any(count => count.Owner == request.UserId && EarnsTitle(count.Name)))
            m_missing[$"{request.Path}\t{Titles}"] = true;

        // Splits at the first colon only: "did:a:b" gives the name "a:b", which must be among the
        // titles' names.
        bool EarnsTitle(string counter) => counter.Split(':', 2) is ["did", var name] && request.Server.Missions.Titles.Contains(name);
    }

    /// <summary>
    /// Null stands for a document without a table in the list, and Look skips it. A part whose
    /// Storage is not 0 ends there too.
    /// </summary>
    private static string? TableOf(Document changed) =>
        changed switch
        {
            MachineDocument => "MachineList",
            PartDocument { Storage: 0 } => "ItemListParts",
            RallyDocument => "UgcStationDataStampRallyEventSimple",
            StackDocument stack => ItemID.GetCategory(stack.ItemId) switch
            {
                Definitions.Item.CATEGORY_UNOPENED => "ItemListUnopenedParts",
                Definitions.Item.CATEGORY_COURSE_SECTION => "ItemListCourseSection",
                Definitions.Item.CATEGORY_KEY_ITEM => Titles,
                Definitions.Item.CATEGORY_CONSUME_ITEM => "ItemListConsumeItem",
                Definitions.Item.CATEGORY_MONEY => "ItemListMoney",
                Definitions.Item.CATEGORY_EVOLUTION => "ItemListEvolution",
                Definitions.Item.CATEGORY_CUSTOMIZE_ITEM => "ItemListCustomizeItem",
                _ => "ItemListOther",
            },
            _ => null,
        };
}
