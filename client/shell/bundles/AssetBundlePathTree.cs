/*
 * Resolves a folder path and a file name to the bundle that holds the asset, using a tree of name
 * ids in parallel arrays, where one index means the same node in each. Initialize must run after
 * nodes is filled, since it builds the parent links and leaf lists that the search needs. Find
 * turns names into ids and walks down from the root, branching at wildcards. At the end of the
 * path FindBelow takes over: it starts at leaves with the file's name, climbs to the folder and
 * takes the nearest label on the way.
 */
using Tavrin.Protocol.Tries;

namespace Tavrin.Client.Shell;

/// <summary>Where an asset lies: the bundle's label and the asset's name inside it.</summary>
public readonly record struct AssetBundleAssetAddress(string BundleName, string FileName, uint Priority)
{
    public static readonly AssetBundleAssetAddress Empty = new(BundleName: "", FileName: "", 0);
    /// <summary>
    /// Judged by the bundle name alone. A default value has null names and would throw here, so use
    /// Empty for "nothing found".
    /// </summary>
    public bool IsEmpty => BundleName.Length == 0;

    public void Deconstruct(out string bundle_name, out string file_name) => (bundle_name, file_name) = (BundleName, FileName);
}

/// <summary>
/// Finds the bundle of an asset by its path. A component "xxxxx" stands for any one folder, where the variant of the highest
/// priority wins; the file may lie any number of folders below the path.
/// </summary>
public sealed class AssetBundlePathTree
{
    public const string WILD_CARD_STRING = "xxxxx";
    public const char PATH_DELIMITER = '/';
    private const int WILD_CARD_REPEAT_ID = -1;

    public sealed class NodeStruct
    {
        public int id;
        public int[] next = [];
    }

    public sealed class Nodes
    {
        public const int ROOT_NODE_PARENT_ID = -1;
        public NodeStruct[] tree = [];
        public string[] label = [];
        public uint[] priority = [];
        public string[] filename = [];
        internal int[] Parent = [];
        /// <summary>
        /// Leaf nodes by name id: files of the same name in different folders share one list, and
        /// FindBelow returns the first in it that fits.
        /// </summary>
        internal readonly Dictionary<int, List<int>> Leaves = [];

        internal void Initialize()
        {
            Parent = new int[tree.Length];
            // The root keeps this value, which is how a climb in FindBelow notices that it has run
            // out of folders.
            Array.Fill(Parent, ROOT_NODE_PARENT_ID);
            Leaves.Clear();
            if (tree.Length > 0)
                Walk(0);
        }

        private void Walk(int node)
        {
            if (tree[node].next.Length == 0)
            {
                if (!Leaves.TryGetValue(tree[node].id, out List<int>? same))
                    Leaves[tree[node].id] = same = [];
                same.Insert(0, node); // the last one met comes first
                return;
            }
            foreach (int child in tree[node].next)
            {
                Walk(child);
                Parent[child] = node;
            }
        }
    }

    public Nodes nodes = new();
    public DoubleArrayTrie names_id_translator = new();
    public FlatDictionary<string, string> label_path_dictionary = new();
    /// <summary>
    /// Compared with ids from names_id_translator, so it has to be the id which that gives for the
    /// wildcard component.
    /// </summary>
    public int wild_card_id;

    public void Initialize() => nodes.Initialize();

    /// <summary>The folder of a bundle; none for an unknown label.</summary>
    public string? GetPath(string label) => label_path_dictionary.TryGetValue(label, out string? path) ? path : null;

    public AssetBundleAssetAddress Find(ReadOnlySpan<char> path, ReadOnlySpan<char> file_name)
    {
        int path_count = CountOf(path),
            file_count = CountOf(file_name);
        if (nodes.tree.Length == 0 || file_count == 0)
            return AssetBundleAssetAddress.Empty;
        Span<int> ids = path_count + file_count < 64 ? stackalloc int[path_count + 1 + file_count] : new int[path_count + 1 + file_count];
        if (!Translate(path, ids) || !Translate(file_name, ids[(path_count + 1)..]))
            return AssetBundleAssetAddress.Empty;
        // Marks the end of the path: "a/b" with file "c" becomes [id of a, id of b, -1, id of c],
        // and an empty path leaves [-1, id of c].
        ids[path_count] = WILD_CARD_REPEAT_ID;
        return Find(ids, 0, 0, inherited: "");
    }

    /// <summary>
    /// Has to count the parts just as Translate splits them, because the id buffer is sized by it:
    /// "a/b" gives 2, and so does "a/", whose last part is empty.
    /// </summary>
    private static int CountOf(ReadOnlySpan<char> path) => path.IsEmpty ? 0 : path.Count(PATH_DELIMITER) + 1;

    private bool Translate(ReadOnlySpan<char> path, Span<int> ids)
    {
        if (path.IsEmpty)
            return true;
        int at = 0;
        foreach (Range part in path.Split(PATH_DELIMITER))
        {
            if (names_id_translator.GetMatchedIndex(path[part]) is not { } id)
                return false;
            ids[at++] = id;
        }
        return true;
    }

    private AssetBundleAssetAddress Find(ReadOnlySpan<int> ids, int depth, int node, string inherited)
    {
        string label = Either(nodes.label[node], inherited);
        while (depth < ids.Length && ids[depth] != wild_card_id && ids[depth] != WILD_CARD_REPEAT_ID)
        {
            int child = -1;
            foreach (int next in nodes.tree[node].next)
                if (nodes.tree[next].id == ids[depth])
                {
                    child = next;
                    break;
                }
            if (child < 0)
                return AssetBundleAssetAddress.Empty;
            if (depth == ids.Length - 1)
                return new AssetBundleAssetAddress(label, nodes.filename[child], nodes.priority[child]);
            depth++;
            node = child;
            label = Either(nodes.label[node], inherited);
        }
        if (depth >= ids.Length)
            return AssetBundleAssetAddress.Empty;
        if (ids[depth] == WILD_CARD_REPEAT_ID)
            return FindBelow(ids[(depth + 1)..], depth, node);

        AssetBundleAssetAddress best = AssetBundleAssetAddress.Empty;
        // Searches the rest of the path under every child. The comparison is strict, so the first
        // child wins a tie, and a find needs a priority above 0 to be taken.
        foreach (int next in nodes.tree[node].next)
            if (Find(ids, depth + 1, next, label) is { IsEmpty: false } found && found.Priority > best.Priority)
                best = found;
        return best;
    }

    /// <summary>Starts from the few leaves of the right name and looks for the folder above them.</summary>
    private AssetBundleAssetAddress FindBelow(ReadOnlySpan<int> file, int depth, int folder)
    {
        if (!nodes.Leaves.TryGetValue(file[^1], out List<int>? leaves))
            return AssetBundleAssetAddress.Empty;
        foreach (int leaf in leaves)
        {
            string label = "";
            uint priority = 0;
            int at = leaf;
            bool fits = true;
            // Matches the file's components from last to first; afterwards at is the node above
            // the topmost of them.
            for (int i = file.Length - 1; i >= 0 && fits; i--)
            {
                fits = at >= 0 && nodes.tree[at].id == file[i];
                if (fits)
                    Take(at);
                at = fits ? nodes.Parent[at] : at;
            }
            // Climbs until the folder is met, so any folders may lie between; running past the
            // root means that the leaf is in another branch. At depth 0 the folder is the root
            // itself, and there is nothing to check.
            for (; fits && depth > 0; at = nodes.Parent[at])
            {
                if (at < 0)
                {
                    fits = false;
                    break;
                }
                Take(at);
                if (at == folder)
                    break;
            }
            // With no label up to the folder, the file belongs to the bundle of a folder further
            // up: if just a has a label, "a/b" with file "c" gives a's bundle.
            for (; fits && label.Length == 0 && at >= 0; at = nodes.Parent[at])
                Take(at);
            if (fits && label.Length > 0)
                return new AssetBundleAssetAddress(label, nodes.filename[leaf], priority);

            // The first label met on the way up wins, and the priority comes from that same node,
            // not from the leaf.
            void Take(int node)
            {
                if (label.Length == 0 && nodes.label[node].Length > 0)
                {
                    label = nodes.label[node];
                    priority = nodes.priority[node];
                }
            }
        }
        return AssetBundleAssetAddress.Empty;
    }

    private static string Either(string own, string inherited) => own.Length > 0 ? own : inherited;
}
