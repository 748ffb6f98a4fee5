/*
 * Parks hidden objects under one inactive holder, in a queue for each number, and hands them out
 * again oldest first. A list of the numbers, least recently used in front, is kept in step with
 * the dictionary by Push, Get and Evict, and decides whose objects are destroyed when there are
 * too many numbers.
 */
namespace Tavrin.Client.Core;

/// <summary>Keeps hidden objects for reuse, filed by number. Of too many numbers the one used longest ago loses its objects.</summary>
public sealed class ObjectCache(Func<int, GameObject?>? create = null, GameObject? parent = null, int capacity = 10) : Disposable
{
    private readonly Dictionary<int, Queue<GameObject>> m_cache_list = [];
    private readonly LinkedList<int> m_lru_list = [];
    private GameObject? m_cache_object;

    /// <summary>
    /// The capacity limits the numbers, not the objects under one number.
    /// </summary>
    public void Push(int id, GameObject? target)
    {
        if (target == null)
            return;
        if (!m_cache_list.TryGetValue(id, out Queue<GameObject>? objects))
        {
            m_cache_list[id] = objects = new Queue<GameObject>();
            // The new number isn't in the list of use yet, so the first entry there is always
            // another one. With a capacity of 10, the eleventh number evicts the one longest
            // unused. At least one number is kept, even for a capacity of 0.
            if (m_cache_list.Count > Math.Max(1, capacity))
                Evict(m_lru_list.First!.Value);
        }
        MarkUsed(id);
        target.SetActive(false);
        // The holder is made only when first needed.
        if (m_cache_object == null)
        {
            m_cache_object = new GameObject("CacheObject");
            m_cache_object.SetActive(false);
            if (parent != null)
                m_cache_object.Transform.SetParent(parent.Transform, keepWorldPlacement: false);
        }
        target.Transform.SetParent(m_cache_object.Transform, keepWorldPlacement: false);
        objects.Enqueue(target);
    }

    /// <summary>An object of that number, shown again; otherwise what the create function makes.</summary>
    public GameObject? Get(int id)
    {
        if (m_cache_list.TryGetValue(id, out Queue<GameObject>? objects))
        {
            // A number whose queue has run empty keeps its place and still counts towards the
            // capacity.
            MarkUsed(id);
            while (objects.TryDequeue(out GameObject? target))
            {
                if (target == null)
                    continue;
                target.Transform.SetParent(null, keepWorldPlacement: false);
                target.SetActive(true);
                return target;
            }
        }
        return create?.Invoke(id);
    }

    public void Clear()
    {
        // Works on a copy of the keys, since Evict removes from the dictionary.
        foreach (int id in m_cache_list.Keys.ToArray())
            Evict(id);
    }

    protected override void Dispose(bool is_disposing)
    {
        if (is_disposing && !IsDisposed)
        {
            Clear();
            EngineObject.Destroy(m_cache_object);
        }
        base.Dispose(is_disposing);
    }

    private void MarkUsed(int id)
    {
        // Searches the list from the front, which is cheap only while the capacity is small.
        m_lru_list.Remove(id);
        m_lru_list.AddLast(id);
    }

    private void Evict(int id)
    {
        m_lru_list.Remove(id);
        if (!m_cache_list.Remove(id, out Queue<GameObject>? objects))
            return;
        foreach (GameObject target in objects)
            EngineObject.Destroy(target);
    }
}
