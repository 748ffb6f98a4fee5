/*
 * Checks the loading of race templates through RaceAssetBundleAdapter, and the two caches behind
 * such objects on their own. The adapter is static, so each test sets it up in the constructor and
 * releases it in Dispose, while the running game is shared by the tests of the class. Loads finish
 * over several frames, which the tests run until the handles or the count of finished callbacks
 * say so.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

/// <summary>Templates and tables out of the bundles, and what is kept of them.</summary>
public sealed class RaceLoaderTests : IClassFixture<RunningGame>, IDisposable
{
    private const string Straight = "01/101/00_0.prefab";
    private readonly RunningGame m_game;
    /// <summary>
    /// Counts the callbacks of finished loads. It starts from zero in each test, as xUnit makes a
    /// new instance.
    /// </summary>
    private int m_finished;

    public RaceLoaderTests(RunningGame game)
    {
        m_game = game;
        Assert.True(RaceAssetBundleAdapter.InitialSetup(game.Scene));
    }

    public void Dispose() => RaceAssetBundleAdapter.Release();

    private IHandle Load(string path) =>
        RaceAssetBundleAdapter.RequestLoad(ResourceUtility.SectionBundleName, path, on_load_finally: null, _ => m_finished++)!;

    [Fact]
    public void Who_waits_for_a_load_that_is_given_up_loads_by_itself()
    {
        IHandle first = Load(Straight);
        IHandle second = Load(Straight);
        IHandle third = Load(Straight);
        // The first request is given up while two others wait for the same path. They must still
        // finish, and the count of two shows that the first one's callback did not come.
        first.Abort();
        m_game.FramesUntil(() => second.HasDone && third.HasDone, 600);
        Assert.False(first.HasDone);
        Assert.Equal(2, m_finished);
        Assert.NotSame(Assert.IsType<GameObject>(second.Result), Assert.IsType<GameObject>(third.Result));

        // Giving up afterwards takes the copy and leaves the template, which answers at once.
        var copy = (GameObject)second.Result!;
        second.Abort();
        Assert.True(copy.IsDestroyed);
        // No frame runs between request and result, so this can only come from the kept template.
        // Its callback is the third.
        Assert.IsType<GameObject>(Load(Straight).Result);
        Assert.Equal(3, m_finished);
    }

    [Fact]
    public void A_failure_ends_all_who_waited_and_is_not_kept()
    {
        IHandle[] loads = [Load("01/999/00_0.prefab"), Load("01/999/00_0.prefab")];
        // The callback comes for failed loads too, with a null result; without it this wait would
        // not end.
        m_game.FramesUntil(() => m_finished == 2, 600);
        Assert.All(loads, load => Assert.Null(load.Result));
        Assert.Equal(0, RaceAssetBundleAdapter.assetCacheObject!.Count);
    }

    [Fact]
    public void The_template_used_longest_ago_makes_room()
    {
        var cache = new RaceAssetCache();
        for (int i = 0; i < RaceAssetCache.kCacheCapacity; i++)
            cache.Register("path" + i, i);
        // Reading path0 makes it recently used, so path1 is now the oldest and has to go when one
        // more comes. An entry without an asset takes up a place as well.
        cache.GetObject("path0", out _);
        cache.Register("one more", asset: null);
        Assert.Equal((true, false, RaceAssetCache.kCacheCapacity), (cache.IsRegistered("path0"), cache.IsRegistered("path1"), cache.Count));
    }

    [Fact]
    public void A_pool_hands_out_the_oldest_and_destroys_what_it_forgets()
    {
        int made = 0;
        using var pool = new RaceObjectCache(
            (_, _, _, _) =>
            {
                made++;
                return null;
            },
            parent_object: null,
            2
        );
        GameObject older = new("older"),
            younger = new("younger"),
            forgotten = new("forgotten");
        pool.Push(1, 0, older);
        // Three different pairs are pushed where two are kept. Pair (1, 0) is pushed again after
        // (2, 0), so (2, 0) is the oldest when (1, 1) arrives.
        pool.Push(2, 0, forgotten);
        pool.Push(1, 0, younger);
        pool.Push(1, 1, new GameObject("variant"));
        Assert.True(forgotten.IsDestroyed);
        // Two objects wait under (1, 0) and come out in the order they went in. The third request
        // finds none and calls the maker, which returns null, hence one call.
        Assert.Equal([older, younger, null], Enumerable.Range(0, 3).Select(_ => pool.Get(1, 0)?.Result).ToArray());
        Assert.Equal((1, true), (made, older.ActiveSelf));
    }
}
