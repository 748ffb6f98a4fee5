using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

/// <summary>The texts that the server sends; they come before those that ship with the game.</summary>
public sealed class MasterDataText : MasterDataBaseImpl<TextMaster>
{
    // The same order on every machine, whatever its language.
    private static readonly Comparer<TextMaster> s_by_id = Comparer<TextMaster>.Create((lhs, rhs) => string.CompareOrdinal(lhs.id, rhs.id));

    /// <summary>The id itself when there is no text for it.</summary>
    public string GetText(string text_id)
    {
        if (string.IsNullOrEmpty(text_id))
            return text_id;
        for (int i = 0; i < Body?.Count; i++)
        {
            BodyType body = Body[i];
            int at = body.data.AsSpan().BinarySearch(new Wanted(text_id));
            if (at >= 0)
                return body.data[at].text;
        }
        return text_id;
    }

    private readonly struct Wanted(string id) : IComparable<TextMaster>
    {
        public int CompareTo(TextMaster? row) => string.CompareOrdinal(id, row!.id);
    }

    protected override void adjustBody(BodyType body) => Array.Sort(body.data, s_by_id);
}
