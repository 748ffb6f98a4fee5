namespace Tavrin.Client.GameData;

/// <summary>
/// Turns text ids into what the player reads: the server's texts first, then those that ship with the game. An id without a text
/// is shown as it is.
/// </summary>
public sealed class TextTable : Component
{
    private const string SHIPPED_TEXTS = "TextTable/Texts";

    // Ids that name each other in a circle stop here and are shown as written.
    private const int DEEPEST_NESTING = 8;

    private const long DAY = 86400;

    private static TextTable? s_instance;

    /// <summary>What was said last, of sentences that have several forms.</summary>
    private static readonly Dictionary<string, long> s_turns = [];

    private MasterDataText m_master_data_text = null!;
    private TextTableFile[] m_tables = [];

    protected override void OnCreated()
    {
        s_instance = this;
        m_master_data_text = DataAsset.Get<MasterDataText>();
        if (App.Current.Assets.Load<TextTableFile>(SHIPPED_TEXTS) is { } shipped)
            m_tables = [shipped];
        App.Current.Interface.TextOf = GetText;
    }

    public static string GetText(string? id)
    {
        if (string.IsNullOrEmpty(id) || !s_instance.IsAlive())
            return "";
        return s_instance.Find(id, 0);
    }

    /// <summary>Puts arguments into the numbered places of the text.</summary>
    public static string GetText(string id, params object?[] arguments)
    {
        string text = GetText(id);
        if (text.Length == 0)
            return "";
        try
        {
            return string.Format(text, arguments);
        }
        catch (FormatException)
        {
            Log.Once(LogLevel.Warning, $"text {id} doesn't take {arguments.Length} arguments: {text}");
            return text;
        }
    }

    /// <summary>Somebody who says the same often has several sentences for it: behind the id of the second stands _2, and so on. Each
    /// time the next one, and every day another one first.</summary>
    public static string NextOf(string id)
    {
        int count = 1;
        while (Exists($"{id}_{count + 1}"))
            count++;
        if (count == 1)
            return id;
        long turn = s_turns.TryGetValue(id, out long last) ? last + 1 : TimeUtility.GetNowUnixTime() / DAY;
        s_turns[id] = turn;
        return turn % count == 0 ? id : $"{id}_{turn % count + 1}";

        static bool Exists(string id) => GetText(id) is { Length: > 0 } text && text != id;
    }

    private string Find(string id, int depth)
    {
        string text = m_master_data_text.GetText(id);
        if (text.Length == 0 || text == id)
        {
            string? shipped = null;
            foreach (TextTableFile table in m_tables)
                if ((shipped = table[id]) is not null)
                    break;
            if (shipped is null)
                return id;
            text = shipped;
        }
        return text.Contains('{') ? Expand(text, depth) : text;
    }

    /// <summary>Replaces other ids in braces; places for arguments stay.</summary>
    private string Expand(string text, int depth)
    {
        if (depth >= DEEPEST_NESTING)
            return text;
        for (int from = 0; (from = text.IndexOf('{', from)) >= 0; )
        {
            int to = text.IndexOf('}', from);
            if (to < 0)
                break;
            string inner = text[(from + 1)..to];
            if (IsPlaceholder(inner))
            {
                from = to;
                continue;
            }
            string found = Find(inner, depth + 1);
            if (found == inner)
                from++;
            else
            {
                text = text.Replace("{" + inner + "}", found);
                from += found.Length;
            }
        }
        return text;
    }

    private static bool IsPlaceholder(string inner)
    {
        int digits = 0;
        while (digits < inner.Length && char.IsAsciiDigit(inner[digits]))
            digits++;
        return digits == inner.Length || inner[digits] is ':' or ',';
    }
}
