/*
 * Keeps shader values in two parallel arrays that are searched by number instead of by name. IdOf
 * gives each name a number that is shared by all sets in the process, so the same name matches
 * across sets and CopyFrom needs no strings. Setters wrap their value in a PropertyValue and end
 * in Set, which adds or replaces an entry and raises Version. Only the first Count entries of the
 * arrays are valid, and their order can change on removal. The name tables are guarded for use by
 * several threads; a set itself has no lock.
 */
using System.Collections.Concurrent;
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Values for a shader by name; "_Color", "_MainTex" and the like. Setting a number or colour again allocates nothing.</summary>
public class PropertySet
{
    /// <summary>
    /// Names are never taken out, so an id stays valid as long as the process runs. Asking for an
    /// unknown name, as Has does, registers it too.
    /// </summary>
    private static readonly ConcurrentDictionary<string, int> s_ids = new();
    private static readonly List<string> s_names = [];
    private int[] m_ids = new int[4];
    private PropertyValue[] m_values = new PropertyValue[4];

    internal int Count { get; private set; }

    /// <summary>Grows with each change.</summary>
    public int Version { get; private set; }

    /// <summary>A copy of all values by name, for tools.</summary>
    public IReadOnlyDictionary<string, object> Values
    {
        get
        {
            var values = new Dictionary<string, object>(Count);
            for (int i = 0; i < Count; i++)
                values[NameOf(m_ids[i])] = m_values[i].Boxed;
            return values;
        }
    }

    public void SetFloat(string name, float value) => Set(name, new PropertyValue(PropertyKind.Float, new Vector4(value, 0, 0, 0)));

    public void SetVector(string name, Vector4 value) => Set(name, new PropertyValue(PropertyKind.Vector, value));

    public void SetColor(string name, Color value) =>
        Set(name, new PropertyValue(PropertyKind.Color, new Vector4(value.R, value.G, value.B, value.A)));

    /// <summary>
    /// The matrix is boxed into the object, so each call allocates and counts as a change, even
    /// with equal numbers.
    /// </summary>
    public void SetMatrix(string name, Matrix4x4 value) => Set(name, new PropertyValue(PropertyKind.Matrix, default, value));

    public void SetTexture(string name, Texture? value)
    {
        if (value is null)
            Remove(name);
        else
            Set(name, new PropertyValue(PropertyKind.Texture, default, value));
    }

    /// <summary>
    /// Keeps the caller's array itself, not a copy. Writing into it later doesn't raise Version;
    /// setting it again does.
    /// </summary>
    public void SetFloats(string name, float[] value) => Set(name, new PropertyValue(PropertyKind.Floats, default, value));

    public float GetFloat(string name) => TryGet(IdOf(name), out PropertyValue v) && v.Kind == PropertyKind.Float ? v.Vector.X : 0;

    /// <summary>
    /// A missing property, or one of another kind, gives white; a plain vector is read as a colour.
    /// </summary>
    public Color GetColor(string name) =>
        TryGet(IdOf(name), out PropertyValue v) && v.Kind is PropertyKind.Vector or PropertyKind.Color
            ? new Color(v.Vector.X, v.Vector.Y, v.Vector.Z, v.Vector.W)
            : Color.White;

    public Texture? GetTexture(string name) => TryGet(IdOf(name), out PropertyValue v) ? (v.Object as Texture).OrNull() : null;

    public bool Has(string name) => TryGet(IdOf(name), out _);

    public void Remove(string name)
    {
        int at = IndexOf(IdOf(name));
        if (at < 0)
            return;
        // The last entry fills the gap, so nothing else has to move: removing the first of three
        // puts the third in its place.
        Count--;
        (m_ids[at], m_values[at]) = (m_ids[Count], m_values[Count]);
        // Drops the reference, so that a removed texture or array isn't kept alive by the unused
        // slot.
        m_values[Count] = default;
        Version++;
    }

    /// <summary>Takes over all values of another set; own ones that it lacks stay.</summary>
    public void CopyFrom(PropertySet other)
    {
        for (int i = 0; i < other.Count; i++)
            Set(other.m_ids[i], other.m_values[i]);
        Version++;
    }

    internal bool TryGet(int id, out PropertyValue value)
    {
        int at = IndexOf(id);
        value = at < 0 ? default : m_values[at];
        return at >= 0;
    }

    internal static int IdOf(string name)
    {
        if (s_ids.TryGetValue(name, out int id))
            return id;
        // The first lookup runs without the lock; the second, inside it, catches a name that
        // another thread has added meanwhile, which would otherwise get two ids.
        lock (s_names)
        {
            if (s_ids.TryGetValue(name, out id))
                return id;
            // The name goes into the list before its id is published, so NameOf can resolve any id
            // that a reader finds. The first name gets id 1 and lies at index 0.
            s_names.Add(name);
            return s_ids[name] = s_names.Count; // 0 is no property
        }
    }

    internal static string NameOf(int id)
    {
        lock (s_names)
            return s_names[id - 1];
    }

    private int IndexOf(int id) => Array.IndexOf(m_ids, id, 0, Count);

    private void Set(string name, in PropertyValue value) => Set(IdOf(name), value);

    /// <summary>
    /// Equal numbers of the same kind return early and leave Version alone. A value with an object
    /// always counts as a change, even if it is the same object.
    /// </summary>
    internal void Set(int id, in PropertyValue value)
    {
        int at = IndexOf(id);
        if (at < 0)
        {
            // Count is also the index of the new entry. When it equals the length, both arrays
            // double together: the fifth entry takes them from 4 to 8.
            at = Count++;
            if (at == m_ids.Length)
            {
                Array.Resize(ref m_ids, at * 2);
                Array.Resize(ref m_values, at * 2);
            }
            m_ids[at] = id;
        }
        else if (value.Object is null && m_values[at].Kind == value.Kind && m_values[at].Vector == value.Vector)
            return;
        m_values[at] = value;
        Version++;
    }
}

internal enum PropertyKind : byte
{
    /// <summary>
    /// The kind of a default PropertyValue, which TryGet hands out when it finds nothing.
    /// </summary>
    None,
    Float,
    Vector,
    Color,
    Matrix,
    Texture,
    Floats,
}

/// <summary>Numbers and colours lie in the vector, everything else in the object.</summary>
internal readonly record struct PropertyValue(PropertyKind Kind, Vector4 Vector, object? Object = null)
{
    public object Boxed =>
        Kind switch
        {
            PropertyKind.Float => Vector.X,
            PropertyKind.Vector => Vector,
            PropertyKind.Color => new Color(Vector.X, Vector.Y, Vector.Z, Vector.W),
            _ => Object!,
        };
}
