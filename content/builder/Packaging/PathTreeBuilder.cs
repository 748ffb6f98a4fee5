/*
 * Turns the list of bundles into the lookup object that BundleCatalogue serialises as the path
 * tree. Build first grows a tree of nodes from the directories and asset paths, then lays it out
 * flat so that nodes refer to each other by position. Names are replaced by numbers from one
 * sorted list, which TrieBuilder also receives. The tree, label, priority and filename lists run
 * in parallel: the same position means the same node in all four.
 */
using Tavrin.Content.Tables;

namespace Tavrin.Content;

/// <summary>
/// The tree by which the game finds an asset's bundle: a node for each folder and file, named by number. Bundles label the
/// folder that they stand for.
/// </summary>
internal static class PathTreeBuilder
{
    private const string WildCard = "xxxxx";

    // A wildcard search passes over what has no priority.
    private const uint Priority = 1;

    public static object Build(IReadOnlyList<Bundle> bundles)
    {
        var root = new Node("");
        foreach (Bundle bundle in bundles)
        {
            Node folder = root.Below(bundle.Directory);
            folder.Label = bundle.Label;
            folder.Priority = Priority;
            foreach (Stored asset in bundle.Assets)
            {
                // An asset path may hold slashes; folders made on the way to the file keep
                // priority 0 and an empty label.
                Node file = folder.Below(asset.Path);
                file.File = asset.Path;
                file.Priority = Priority;
            }
        }

        List<Node> nodes = [root];
        // Count grows while the loop runs, so this walks the tree level by level, with the root at
        // 0. Children get their Index after their parent's turn, so "next" can be read only once
        // the loop has ended.
        for (int i = 0; i < nodes.Count; i++)
        {
            nodes[i].Index = i;
            nodes.AddRange(nodes[i].Children.Values);
        }
        // Equal names in different folders share one number. The root is skipped and gets -1
        // below; the wildcard is added so that it has a number too.
        string[] names = [.. nodes.Skip(1).Select(node => node.Name).Append(WildCard).Distinct().Order(StringComparer.Ordinal)];
        var ids = names.Index().ToDictionary(name => name.Item, name => name.Index);
        return new
        {
            nodes = new
            {
                tree = nodes.Select(node => new
                {
                    id = ids.GetValueOrDefault(node.Name, -1),
                    next = node.Children.Values.Select(child => child.Index),
                }),
                label = nodes.Select(node => node.Label),
                priority = nodes.Select(node => node.Priority),
                filename = nodes.Select(node => node.File),
            },
            names_id_translator = TrieBuilder.Build(names),
            label_path_dictionary = new
            {
                Key = bundles.Select(bundle => bundle.Label),
                Value = bundles.Select(bundle => bundle.Directory),
            },
            wild_card_id = ids[WildCard],
        };
    }

    private sealed class Node(string name)
    {
        public string Name => name;
        public SortedDictionary<string, Node> Children { get; } = new(StringComparer.Ordinal);
        public int Index { get; set; }
        public string Label { get; set; } = "";
        public string File { get; set; } = "";
        public uint Priority { get; set; }

        public Node Below(string path)
        {
            Node at = this;
            foreach (string part in path.Split('/'))
            {
                if (!at.Children.TryGetValue(part, out Node? next))
                    at.Children[part] = next = new Node(part);
                at = next;
            }
            return at;
        }
    }
}
