/*
 * Pins down the edge cases of the engine's collections and of its deep clone: duplicate keys,
 * numbers out of range, empty containers, eviction and shared references. The tests are
 * independent of each other, and each builds small data whose outcome can be followed by hand.
 */
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Client.Core;

public class CollectionTests : ClientTest
{
    private enum Place
    {
        Folder = -1,
        Start,
        Middle,
        End = 5, // numbers that were given up stay free
    }

    [Fact]
    public void An_enum_dictionary_has_a_slot_for_each_member()
    {
        var places = new EnumDictionary<Place, string> { { Place.End, "b" }, { Place.Start, "a" } };
        // Adding a key again replaces its value instead of throwing. Keys come in the order of the
        // enum's numbers: End went in first but is listed after Start.
        places.Add(Place.End, "c");
        Assert.Equal([Place.Start, Place.End], places.Keys);
        Assert.Equal("c", places[5]);
        Assert.False(places.TryGetValue(Place.Middle, out _));
        // A member without a value and a number outside the slots fail differently: Middle is
        // merely unset, while Folder, as -1, has no slot at all.
        Assert.Throws<InvalidOperationException>(() => places[Place.Middle]);
        Assert.Throws<IndexOutOfRangeException>(() => places.ContainsKey(Place.Folder));
        Assert.True(places.Remove(Place.End));
        Assert.False(places.Remove(Place.End));
        Assert.Single(places);
    }

    private sealed class Cues : FlatDictionary<string, int>;

    [Fact]
    public void A_flat_dictionary_is_read_from_stored_text()
    {
        // Keys and values are parallel lists. The second "a" is kept and counted, giving 3
        // entries, but a lookup finds the first one, 1.
        Cues cues = Json.Read<Cues>("""{"Key":["a","b","a"],"Value":[1,2,3]}""")!;
        Assert.Equal((3, 1, 2), (cues.Count, cues["a"], cues["b"]));
        Assert.False(cues.TryGetValue("c", out _));
        Assert.Empty(new Cues());
    }

    [Fact]
    public void An_int_set_walks_its_members_in_order()
    {
        var set = new IntSet(188);
        // The capacity is exclusive: 187 is the last number that fits, 188 and -1 are refused
        // without an exception, and the second 1 is refused as a duplicate. 63, 64 and 127 lie at
        // the borders of 64-bit groups.
        Assert.Equal([true, true, true, true, true, false, false, false], new[] { 127, 1, 64, 63, 187, 188, -1, 1 }.Select(set.Add));
        Assert.Equal([1, 63, 64, 127, 187], set);
        Assert.True(set.Remove(63));
        Assert.False(set.Remove(63) || set.Contains(63) || set.Contains(500) || new IntSet(0).Exists);
    }

    [Fact]
    public void A_gap_buffer_undoes_and_redoes()
    {
        var buffer = new GapBuffer<string>();
        foreach (string entry in new[] { "a", "b", "c", "d" })
            buffer.InsertFront(entry);
        buffer.MovePrevious();
        buffer.MovePrevious();
        // The index is the length of the front part, here 2 for a and b, and the current entry is
        // the last one in it. The back part lists entries in the order they were stepped over, so
        // d comes before c.
        Assert.Equal(("b", 2), (buffer.Current, buffer.CurrentIndex));
        Assert.Equal(["d", "c"], buffer.BackList);
        Assert.True(buffer.MoveNext());
        Assert.Equal(["a", "b", "c", "d"], buffer);
        // After MoveNext the front is a, b, c. Cutting it to 2 drops the oldest entry, a, and
        // leaves d in the back.
        Assert.True(buffer.RemoveFrontOnCapacity(2));
        Assert.False(buffer.RemoveFrontOnCapacity(-1));
        Assert.Equal(["b", "c"], buffer.FrontList);
        buffer.Clear();
        Assert.False(buffer.MovePrevious() || buffer.MoveNext() || buffer.Remove());
        Assert.Null(buffer.Current);
    }

    [Fact]
    public void The_object_cache_forgets_the_number_used_longest_ago()
    {
        var cache = new ObjectCache(capacity: 2);
        GameObject[] made = [.. Enumerable.Range(1, 3).Select(i => new GameObject("part " + i))];
        cache.Push(1, made[0]);
        cache.Push(2, made[1]);
        Assert.False(made[0].ActiveInHierarchy);
        // Get hands the object out and activates it again. Pushing it back makes 1 more recent
        // than 2, so the third push evicts 2 and destroys its object.
        Assert.Same(made[0], cache.Get(1));
        Assert.True(made[0].ActiveInHierarchy);
        cache.Push(1, made[0]);
        cache.Push(3, made[2]);
        Assert.Null(cache.Get(2));
        Assert.True(made[1].IsDestroyed);
        cache.Dispose();
        Assert.True(made[0].IsDestroyed && made[2].IsDestroyed);
    }

    private sealed class Pair
    {
        public Item? first,
            second;
        public object? rest;
    }

    [Fact]
    public void A_deep_clone_shares_nothing_with_its_source()
    {
        var item = new Item { itemId = 5, customizeList = [new CustomizeSlot { slot = 3 }] };
        // The same item is reachable by three ways, one of them an array typed as object. The
        // clone must hold one new item in the three places, not three copies.
        var source = new Pair
        {
            first = item,
            second = item,
            rest = new[] { item },
        };
        Pair copy = source.DeepClone()!;
        Assert.NotSame(item, copy.first);
        Assert.Same(copy.first, copy.second);
        Assert.Same(copy.first, ((Item[])copy.rest!)[0]);
        copy.first!.customizeList[0].slot = 9;
        copy.first.customizeList.Add(new CustomizeSlot());
        Assert.Equal(3, Assert.Single(item.customizeList).slot);
        // A graph that holds an engine object can't be cloned, and the whole result is null rather
        // than a partial copy.
        source.rest = new GameObject("screen");
        Assert.Null(source.DeepClone());
    }
}
