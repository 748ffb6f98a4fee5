/*
 * Gathers texts by id into one ordinally sorted dictionary that keeps the first text an id gets.
 * The rows of the .tsv files go in first, then the commentary, and last the names and descriptions
 * that the item and part lists give, so a written text wins over a derived one. Gaps and doubles
 * in the tables are reported as problems with their row, while a double from the commentary
 * throws. TextTableStep ships the result, whose order numbers the keys of the trie.
 */
using Tavrin.Content.Sound;
using Tavrin.Protocol;
using Tavrin.Protocol.Master;

namespace Tavrin.Content.Tables;

/// <summary>The English texts of all files below content/texts, and the names of items that have none there.</summary>
internal static class TextRules
{
    public const string Folder = "content/texts";

    /// <summary>Sorted by id: readers search the rows by halves.</summary>
    public static IEnumerable<TextMaster> Texts(TableSources sources)
    {
        // Ordinal order is a must: TextCheckStep searches the ids with the ordinal comparer, and
        // another order would make it miss ids that exist.
        var texts = new SortedDictionary<string, string>(StringComparer.Ordinal);
        foreach (string path in sources.Build.Find(Folder, "*.tsv"))
        {
            foreach (Tsv.Row row in Tsv.Read(sources.Build, path).Rows)
            {
                // An id with braces is the pattern of a family: it shows writers how its members read.
                if (row["id"].Contains('{'))
                    continue;
                // A row is one line, so a line break is written as a backslash and an n and
                // becomes a real one here. For a double the first text stays.
                if (!texts.TryAdd(row["id"], row["text"].Replace("\\n", "\n")))
                {
                    sources.Build.Problem(path, row.Line, $"{row["id"]} has a text already");
                }
                else if (row["text"] == "")
                {
                    // The id stays in with its empty text, so AddItems doesn't fill it in later.
                    sources.Build.Problem(path, row.Line, $"{row["id"]} has no text");
                }
            }
        }
        foreach ((string id, string text, Tsv.Row row) in Commentary.Texts(sources.Build))
        {
            if (!texts.TryAdd(id, text))
            {
                throw row.Wrong($"{id} has a text already");
            }
        }
        // Comes last because it fills gaps with TryAdd and reports what is still missing after the
        // files and the commentary.
        AddItems(sources, texts);
        return texts.Select(text => new TextMaster { id = text.Key, text = text.Value });
    }

    private static void AddItems(TableSources sources, SortedDictionary<string, string> texts)
    {
        // Names go in before the loops below, as the one over the parts reads them back.
        foreach ((int id, string name) in ItemRules.Names(sources))
            texts.TryAdd("TEXT_ID_ITEM_NAME_" + id, name);
        foreach (Tsv.Row row in sources.ItemList.Rows)
        {
            if (row["description"] != "")
            {
                texts.TryAdd("TEXT_ID_ITEM_DESCRIPTION_" + row["itemId"], row["description"]);
            }
            else if (!texts.ContainsKey("TEXT_ID_ITEM_DESCRIPTION_" + row["itemId"]))
            {
                sources.Build.Problem(sources.ItemList.Path, row.Line, $"nobody says what {row["name"]} is or how it is earned");
            }
            // The whole-number division drops the item's place within its kind. Kind 12 then needs
            // both TEXT_ID_SUB_CATEGORY_12 and TEXT_ID_SUB_CATEGORY_SHORT_12.
            int kind = row.Int("itemId") / ItemID.SUB_CATEGORY_BASE;
            foreach (string tab in new[] { "", "SHORT_" })
            {
                if (!texts.ContainsKey($"TEXT_ID_SUB_CATEGORY_{tab}{kind}"))
                {
                    sources.Build.Problem(
                        sources.ItemList.Path,
                        row.Line,
                        $"lists have no name for this kind of item: TEXT_ID_SUB_CATEGORY_{tab}{kind}"
                    );
                }
            }
        }
        foreach (Tsv.Row row in sources.PartList.Rows)
        {
            // The indexer throws where a part has no name, so each part needs one from the files
            // or from ItemRules.Names.
            string name = texts["TEXT_ID_ITEM_NAME_" + row["itemId"]];
            if (!texts.ContainsKey("TEXT_ID_ITEM_DESCRIPTION_" + row["itemId"]))
                sources.Build.Problem(
                    sources.PartList.Path,
                    row.Line,
                    $"nobody says what {name} does: TEXT_ID_ITEM_DESCRIPTION_{row["itemId"]}"
                );
            string packed = ItemRules.NameInPackage(sources, row, name),
                axles = packed == name ? "" : ", front and rear";
            // A written description of the package stays; this sentence is for packages without
            // one.
            texts.TryAdd("TEXT_ID_ITEM_DESCRIPTION_" + row["packageId"], $"{packed}{axles}, still in its paper. Open it to mount it.");
            if (ItemRules.Evolves(row))
                texts.TryAdd(
                    "TEXT_ID_ITEM_DESCRIPTION_" + row["evolutionItemId"],
                    $"Left over from {name}. Raises the rarity of another one."
                );
        }
    }
}
