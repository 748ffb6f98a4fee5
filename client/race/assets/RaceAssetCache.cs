/*
 * Keeps up to 50 assets by path and drops the one that has gone unused longest. The dictionary
 * finds a path's node, and the linked list holds the same nodes in order of use, oldest at the
 * front. Both must therefore change together, inside one write lock. Register adds or fills an
 * entry, and GetObject reads it and moves it to the back.
 */
namespace Tavrin.Client.Race;

/// <summary>The templates used last, by path. An empty entry says that a load of that path is on its way.</summary>
public sealed class RaceAssetCache
{
    public const int kCacheCapacity = 50;

    private sealed record CacheElement(string Path)
    {
        public object? Element;
    }

    private readonly Dictionary<string, LinkedListNode<CacheElement>> m_asset_cache = [];
    private readonly LinkedList<CacheElement> m_lru_list = new();
    private readonly ReaderWriterLockSlim m_cache_lock = new();

    public int Count
    {
        get
        {
            m_cache_lock.EnterReadLock();
            try
            {
                return m_asset_cache.Count;
            }
            finally
            {
                m_cache_lock.ExitReadLock();
            }
        }
    }

    /// <summary>
    /// Looks without touching the order of use, so a read lock is enough and the entry gets no
    /// longer life from being asked about.
    /// </summary>
    public bool IsRegistered(string? path)
    {
        if (string.IsNullOrEmpty(path))
            return false;
        m_cache_lock.EnterReadLock();
        try
        {
            return m_asset_cache.ContainsKey(path);
        }
        finally
        {
            m_cache_lock.ExitReadLock();
        }
    }

    /// <summary>True for an entry without its template too; the path counts as used now.</summary>
    public bool GetObject(string? path, out object? result)
    {
        result = null;
        if (string.IsNullOrEmpty(path))
            return false;
        // A lookup, yet it takes the write lock, because moving the node to the back changes the
        // list.
        m_cache_lock.EnterWriteLock();
        try
        {
            if (!m_asset_cache.TryGetValue(path, out LinkedListNode<CacheElement>? node))
                return false;
            m_lru_list.Remove(node);
            m_lru_list.AddLast(node);
            result = node.Value.Element;
            return true;
        }
        finally
        {
            m_cache_lock.ExitWriteLock();
        }
    }

    /// <summary>
    /// A path that is already known gets its asset replaced but keeps its place in the order.
    /// </summary>
    public void Register(string? path, object? asset)
    {
        if (string.IsNullOrEmpty(path))
            return;
        m_cache_lock.EnterWriteLock();
        try
        {
            if (!m_asset_cache.TryGetValue(path, out LinkedListNode<CacheElement>? node))
            {
                m_asset_cache[path] = node = m_lru_list.AddLast(new CacheElement(path));
                // The new node is already at the back, so the 51st path pushes out the front one
                // and not itself.
                if (m_asset_cache.Count > kCacheCapacity)
                {
                    // The path is read from the front node, so this has to come before that node
                    // leaves the list.
                    m_asset_cache.Remove(m_lru_list.First!.Value.Path);
                    m_lru_list.RemoveFirst();
                }
            }
            node.Value.Element = asset;
        }
        finally
        {
            m_cache_lock.ExitWriteLock();
        }
    }

    public void UnRegister(string? path)
    {
        if (string.IsNullOrEmpty(path))
            return;
        m_cache_lock.EnterWriteLock();
        try
        {
            if (m_asset_cache.Remove(path, out LinkedListNode<CacheElement>? node))
                m_lru_list.Remove(node);
        }
        finally
        {
            m_cache_lock.ExitWriteLock();
        }
    }

    public void Clear()
    {
        m_cache_lock.EnterWriteLock();
        try
        {
            m_asset_cache.Clear();
            m_lru_list.Clear();
        }
        finally
        {
            m_cache_lock.ExitWriteLock();
        }
    }
}
