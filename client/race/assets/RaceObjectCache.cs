/*
 * Pools inactive objects under a hidden holder, which the first Push creates. Push files an object
 * under its id and sub id, and Get hands one back or, when none is there, asks the create function
 * for a new one. The dictionary and the linked list share their nodes, and the list's front is the
 * kind that has gone unused longest. Use renews a kind's place, and Forget removes it from both
 * and destroys its objects.
 */
namespace Tavrin.Client.Race;

/// <summary>Built objects that their owner has put away and may want again, filed by item and variant.</summary>
public sealed class RaceObjectCache(
    RaceObjectCache.CreateFunction? create_function = null,
    GameObject? parent_object = null,
    int cache_capacity = 10
) : Disposable
{
    public delegate IHandle? CreateFunction(int id, int sub_id, Action<IHandle>? on_finished, bool is_direct);

    private readonly record struct KeyData(int ID, int SubID);

    private sealed record CacheElement(KeyData Key)
    {
        public readonly List<GameObject> Element = [];
    }

    /// <summary>An object out of the pool: it was there from the start.</summary>
    private sealed class DummyHandle(GameObject made) : IHandle
    {
        private GameObject? m_object = made;
        public bool HasDone => true;
        public object? Result => m_object;

        /// <summary>
        /// Destroys the object that was handed out and empties Result. A second call passes null
        /// on, which DestroyNode ignores.
        /// </summary>
        public void Abort()
        {
            RaceUtility.DestroyNode(m_object);
            m_object = null;
        }
    }

    private readonly Dictionary<KeyData, LinkedListNode<CacheElement>> m_cache_list = [];
    private readonly LinkedList<CacheElement> m_lru_list = new();
    private CreateFunction? m_create_function = create_function;
    private GameObject? m_cache_object;

    public void Push(int id, int sub_id, GameObject? target)
    {
        if (target == null)
            return;
        var key = new KeyData(id, sub_id);
        if (!m_cache_list.ContainsKey(key))
        {
            m_cache_list[key] = m_lru_list.AddLast(new CacheElement(key));
            // The capacity counts kinds, not objects: with 10, an eleventh kind drops the oldest
            // one with all its objects, while one kind may hold any number.
            if (m_cache_list.Count > cache_capacity)
                Forget(m_lru_list.First!);
        }
        // With a capacity of 0 the kind just added has been forgotten again, so the target stays
        // as it was, still active and under its old parent.
        if (Use(key) is not { } entry)
            return; // a pool that keeps nothing
        target.SetActive(false);
        if (m_cache_object == null)
        {
            m_cache_object = new GameObject("CacheObject");
            m_cache_object.SetActive(false);
            if (parent_object != null)
                m_cache_object.Transform.SetParent(parent_object.Transform, keepWorldPlacement: false);
        }
        target.Transform.SetParent(m_cache_object.Transform, keepWorldPlacement: false);
        entry.Element.Add(target);
    }

    /// <summary>
    /// On a miss the create function gets no callback, so the caller has to follow the returned
    /// handle. Without a create function the result is null.
    /// </summary>
    public IHandle? Get(int id, int sub_id) =>
        GetOnCacheOnly(id, sub_id) is { } pooled
            ? new DummyHandle(pooled)
            : m_create_function?.Invoke(id, sub_id, on_finished: null, is_direct: false);

    public GameObject? GetOnCacheOnly(int id, int sub_id)
    {
        // Asking counts as use even when the kind's list is empty, and an emptied kind keeps its
        // place among the counted ones.
        if (Use(new KeyData(id, sub_id)) is not { Element.Count: > 0 } entry)
            return null;
        GameObject oldest = entry.Element[0];
        entry.Element.RemoveAt(0);
        oldest.Transform.SetParent(null, keepWorldPlacement: false);
        oldest.SetActive(true);
        return oldest;
    }

    public void Clear()
    {
        // Forget takes the front node out of the list, which is what brings this loop to its end.
        while (m_lru_list.First is { } entry)
            Forget(entry);
    }

    protected override void Dispose(bool is_disposing)
    {
        if (is_disposing && !IsDisposed && m_cache_object != null)
        {
            // The pooled objects go first, through Forget, and then the holder they hang under.
            Clear();
            m_create_function = null;
            EngineObject.Destroy(m_cache_object);
        }
        base.Dispose(is_disposing);
    }

    private CacheElement? Use(KeyData key)
    {
        if (!m_cache_list.TryGetValue(key, out LinkedListNode<CacheElement>? node))
            return null;
        m_lru_list.Remove(node);
        m_lru_list.AddLast(node);
        return node.Value;
    }

    private void Forget(LinkedListNode<CacheElement> entry)
    {
        m_lru_list.Remove(entry);
        m_cache_list.Remove(entry.Value.Key);
        foreach (GameObject pooled in entry.Value.Element)
            RaceUtility.DestroyNode(pooled);
    }
}
