using System.Collections;

namespace Tavrin.Client.GameData;

// How tables are searched: bodies in order, the rows of a body in order.
public abstract partial class MasterDataBaseImpl<Data>
{
    /// <summary>The first row that matches.</summary>
    protected Data? First<Key>(Key key, Func<Data, Key, bool> is_match)
    {
        foreach (BodyType body in m_body ?? [])
        {
            foreach (Data row in body.data)
            {
                if (is_match(row, key))
                    return row;
            }
        }
        return null;
    }

    /// <summary>All rows that match, in a list of their own.</summary>
    protected List<Data> All<Key>(Key key, Func<Data, Key, bool> is_match)
    {
        var found = new List<Data>();
        foreach (BodyType body in m_body ?? [])
            found.AddRange(body.data.Where(row => is_match(row, key)));
        return found;
    }

    /// <summary>The matching rows of the first body that has any; nothing when none has.</summary>
    protected List<Data>? OfOneBody<Key>(Key key, Func<Data, Key, bool> is_match) =>
        m_body?.Select(body => body.data.Where(row => is_match(row, key)).ToList()).FirstOrDefault(rows => rows.Count > 0);

    /// <summary>Whether a row belongs to a key.</summary>
    public interface IMatcher<Key>
    {
        bool IsMatched(in Data data, Key key);
    }

    /// <summary>The rows of a key, one at a time and without a list. Every enumeration starts anew.</summary>
    public readonly struct Enumerable<Key, Matcher>(IReadOnlyList<BodyType>? bodys, Key key) : IEnumerable<Data>
        where Matcher : struct, IMatcher<Key>
    {
        public Enumerator<Key, Matcher> GetEnumerator() => new(bodys, key);

        IEnumerator<Data> IEnumerable<Data>.GetEnumerator() => GetEnumerator();

        IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

        public bool Any => GetEnumerator().MoveNext();

        public bool Exists(Predicate<Data> match)
        {
            foreach (Data row in this)
            {
                if (match(row))
                    return true;
            }
            return false;
        }

        public void ForEach(Action<Data> action)
        {
            foreach (Data row in this)
                action(row);
        }
    }

    public struct Enumerator<Key, Matcher>(IReadOnlyList<BodyType>? bodys, Key key) : IEnumerator<Data>
        where Matcher : struct, IMatcher<Key>
    {
        private readonly Matcher m_matcher = default;
        private int m_body_index = 0;
        private int m_row = -1;

        public readonly Data Current => bodys![m_body_index].data[m_row];

        readonly object IEnumerator.Current => Current;

        public bool MoveNext()
        {
            while (bodys is not null && m_body_index < bodys.Count)
            {
                Data[] rows = bodys[m_body_index].data;
                while (++m_row < rows.Length)
                {
                    if (m_matcher.IsMatched(rows[m_row], key))
                        return true;
                }
                m_body_index++;
                m_row = -1;
            }
            return false;
        }

        public void Reset() => (m_body_index, m_row) = (0, -1);

        public readonly void Dispose() { }
    }
}
