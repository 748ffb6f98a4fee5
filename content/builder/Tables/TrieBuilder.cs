/*
 * Packs a list of keys into base and check numbers, where a child lies at its parent's base plus
 * the code of the character. Build turns the keys into sorted paths of codes and walks them
 * breadth first, a range of paths per node, while Nodes finds room for the children. Keys must
 * differ, since a leaf holds one number.
 */
using Tavrin.Protocol.Tries;

namespace Tavrin.Content.Tables;

/// <summary>Builds a double-array trie; each key's number is its place in the list.</summary>
public static class TrieBuilder
{
    public static DoubleArrayTrie Build(IReadOnlyList<string> keys)
    {
        var trie = new DoubleArrayTrie();
        char[] used = [DoubleArrayTrie.TERMINATE_CHAR, .. keys.SelectMany(key => key).Distinct().Order()];
        trie.codes.codes = new int[Math.Max(128, used.Max() + 1)];
        // Codes start at 1 and rise with the characters; 0 is left for characters that no key
        // uses.
        for (int i = 0; i < used.Length; i++)
            trie.codes[used[i]] = i + 1;

        int terminator = trie.codes[DoubleArrayTrie.TERMINATE_CHAR];
        List<(int[] Path, int Value)> paths =
        [
            .. keys.Select((key, i) => ((int[])[.. key.Select(c => trie.codes[c]), terminator, terminator], i)),
        ];
        // Sorting puts paths with a common beginning side by side, so a node needs just a range,
        // and its children's codes come out ascending, as Place expects.
        paths.Sort((a, b) => a.Path.AsSpan().SequenceCompareTo(b.Path));

        var nodes = new Nodes();
        // A node with the range of paths that run through it, and how deep it lies.
        var open = new Queue<(int Node, int From, int To, int Depth)>([(1, 0, paths.Count, 0)]);
        while (open.TryDequeue(out (int Node, int From, int To, int Depth) at))
        {
            // Happens for the root when there are no keys.
            if (at.From == at.To)
                continue;
            if (at.Depth == paths[at.From].Path.Length)
            {
                // The complement makes the base of a leaf negative, also for key 0, which becomes
                // -1.
                nodes.SetBase(at.Node, ~paths[at.From].Value);
                continue;
            }
            var children = new List<(int Code, int From, int To)>();
            for (int i = at.From; i < at.To; i++)
            {
                int code = paths[i].Path[at.Depth];
                // A new code opens an empty range that the line below extends. Codes 2, 2, 3 from
                // path 0 on give (2, 0, 2) and (3, 2, 3).
                if (children.Count == 0 || children[^1].Code != code)
                    children.Add((code, i, i));
                children[^1] = (code, children[^1].From, i + 1);
            }
            int start = nodes.Place(at.Node, [.. children.Select(c => c.Code)]);
            children.ForEach(c => open.Enqueue((start + c.Code, c.From, c.To, at.Depth + 1)));
        }
        trie.base_check_list = nodes.ToArray();
        return trie;
    }

    private sealed class Nodes
    {
        // Nodes 0 and 1 (the root) are nobody's children.
        private readonly List<int> m_base = [0, 0];
        /// <summary>
        /// The parent of each node; 0 marks a free one, which works because node 0 is never a
        /// parent.
        /// </summary>
        private readonly List<int> m_check = [-1, -1];
        private int m_first_free = 2;

        public void SetBase(int node, int value) => m_base[node] = value;

        /// <summary>Finds a base at which all children of a node fall on free nodes, and takes them.</summary>
        public int Place(int parent, int[] codes)
        {
            // Nodes are never given back, so the search can go on where it last stopped.
            while (m_first_free < m_check.Count && m_check[m_first_free] != 0)
                m_first_free++;
            // Puts the smallest code on the first free node. With node 3 free and codes 1 and 3,
            // the base is 2 and the children are nodes 3 and 5, if 5 is free too.
            int start = Math.Max(0, m_first_free - codes[0]);
            while (codes.Any(code => start + code < 2 || (start + code < m_check.Count && m_check[start + code] != 0)))
                start++;
            while (m_check.Count <= start + codes[^1])
            {
                m_base.Add(0);
                m_check.Add(0);
            }
            m_base[parent] = start;
            foreach (int code in codes)
                m_check[start + code] = parent;
            return start;
        }

        /// <summary>
        /// Node n has its base at 2n and its check at 2n + 1; the -1 of the first two nodes becomes
        /// 0.
        /// </summary>
        public int[] ToArray() => [.. m_base.Zip(m_check).SelectMany(node => new[] { node.First, Math.Max(0, node.Second) })];
    }
}
