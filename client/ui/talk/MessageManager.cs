namespace Tavrin.Client.Ui;

/// <summary>Types one page. What isn't typed yet is there already, but clear, so that no line moves.</summary>
public sealed class MessageManager
{
    public const float CHARACTER_PER_SECOND_DEFAULT = 10;

    private static readonly char[] s_vowels = [.. "aeiou"];

    private string m_text = "";
    private double m_begin_time;
    private bool m_is_began;
    private int m_shown_length = -1;
    private string m_shown = "";

    /// <summary>Characters a second.</summary>
    public float MessageSpeed { get; set; } = CHARACTER_PER_SECOND_DEFAULT;
    public int DisplayLength =>
        m_text.Length == 0 ? 0 : (int)Math.Min(m_text.Length, (App.Current.Clock.UnscaledTime - m_begin_time) * MessageSpeed);

    /// <summary>A page that waits for its picture hasn't begun, so a tap doesn't turn it.</summary>
    public bool IsEnd => m_is_began && DisplayLength == m_text.Length;

    /// <summary>The last vowel that has been typed, as its place in "aeiou"; -1 for none.</summary>
    public int LastVowel => m_text[..DisplayLength].LastIndexOfAny(s_vowels) is >= 0 and var at ? Array.IndexOf(s_vowels, m_text[at]) : -1;

    /// <summary>Once for each page: later calls change nothing.</summary>
    public void Begin(string text)
    {
        if (m_is_began)
            return;
        m_text = text;
        m_begin_time = App.Current.Clock.UnscaledTime;
        m_is_began = true;
        m_shown_length = -1;
    }

    public void Skip() => m_begin_time = double.NegativeInfinity;

    public void Reset() => (m_text, m_is_began, m_shown_length) = ("", false, -1);

    public void SetDisplayText(Label? label)
    {
        if (m_text.Length == 0 || label == null)
            return;
        int length = DisplayLength;
        if (length != m_shown_length)
        {
            m_shown_length = length;
            m_shown = length == m_text.Length ? m_text : $"{m_text[..length]}<color=#00000000>{m_text[length..]}</color>";
        }
        label.Text = m_shown;
    }
}
