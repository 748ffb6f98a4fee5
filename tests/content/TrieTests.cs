/*
 * Checks that a trie built from a list of keys gives back each key's place in that list, and null
 * for near misses, an empty text and a trie without keys.
 */
using Tavrin.Content.Tables;
using Tavrin.Protocol.Tries;

namespace Tavrin.Tests.Content;

public class TrieTests
{
    [Fact]
    public void Finds_every_key_and_nothing_else()
    {
        string[] keys =
        [
            "TEXT_ID_OK",
            "TEXT_ID_OK_2",
            "TEXT_ID",
            "Menu",
            "é.png",
            .. Enumerable.Range(0, 2000).Select(i => $"TEXT_ID_ITEM_{i * 37}"),
        ];
        DoubleArrayTrie trie = TrieBuilder.Build(keys);
        Assert.All(keys.Index(), key => Assert.Equal(key.Index, trie.GetMatchedIndex(key.Item)));
        Assert.All(["TEXT_ID_", "TEXT_ID_OK_", "TEXT_ID_OK_22", "Men", "ß", "", new string('T', 5000), "TEXT_ID_OK\0"], other =>
            Assert.Null(trie.GetMatchedIndex(other))
        );
        // Characters 7 to 10 of the path spell "Menu", which stands at index 3 of keys.
        Assert.Equal(3, trie.GetMatchedIndex("Assets/Menu/Icon".AsSpan(7, 4)));
        Assert.Null(new DoubleArrayTrie().GetMatchedIndex("Menu"));
    }
}
