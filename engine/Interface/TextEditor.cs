using System.Globalization;

namespace Tavrin.Engine;

/// <summary>A text that is being written, with caret and selection. It knows nothing of how it is drawn; marks and pairs stay with their
/// letter.</summary>
public sealed class TextEditor
{
    private readonly record struct State(string Text, int Caret, int Anchor);

    private readonly Stack<State> m_undone = [];
    private readonly Stack<State> m_before = [];

    private int m_caret,
        m_anchor;

    /// <summary>Where the next letter belongs to the same word: the word is taken back in one.</summary>
    private int m_word_goes_on = -1;

    public string Text { get; private set; } = "";

    /// <summary>Characters before the caret.</summary>
    public int Caret => m_caret;
    public int SelectionStart => Math.Min(m_caret, m_anchor);
    public int SelectionEnd => Math.Max(m_caret, m_anchor);
    public bool HasSelection => m_caret != m_anchor;
    public string Selection => Text[SelectionStart..SelectionEnd];

    /// <summary>A text that wasn't written here: there is nothing to take back.</summary>
    public void SetText(string text)
    {
        m_before.Clear();
        m_undone.Clear();
        Text = text;
        m_caret = Math.Min(m_caret, text.Length);
        m_anchor = Math.Min(m_anchor, text.Length);
    }

    /// <param name="place">Where the caret goes.</param>
    /// <param name="selects">The selection follows the caret, as with Shift.</param>
    public void MoveTo(int place, bool selects = false)
    {
        m_caret = Math.Clamp(place, 0, Text.Length);
        if (!selects)
            m_anchor = m_caret;
    }

    /// <summary>One letter on or back, or by whole words. A selection ends at its edge.</summary>
    public void Step(int way, bool selects, bool byWord)
    {
        if (HasSelection && !selects && !byWord)
            MoveTo(way < 0 ? SelectionStart : SelectionEnd);
        else
            MoveTo(byWord ? WordEdge(m_caret, way) : Neighbour(m_caret, way), selects);
    }

    public void SelectAll() => (m_anchor, m_caret) = (0, Text.Length);

    public void SelectWord(int at)
    {
        int start = Math.Clamp(at, 0, Text.Length),
            end = start;
        while (start > 0 && !char.IsWhiteSpace(Text[start - 1]))
            start--;
        while (end < Text.Length && !char.IsWhiteSpace(Text[end]))
            end++;
        m_anchor = start;
        m_caret = end;
    }

    /// <summary>Writes in place of the selection.</summary>
    public void Write(string text)
    {
        int start = SelectionStart;
        if (HasSelection || start != m_word_goes_on)
            m_before.Push(new State(Text, m_caret, m_caret));
        m_undone.Clear();
        m_word_goes_on = text.Length == 1 && !char.IsWhiteSpace(text[0]) ? start + 1 : -1;
        Text = Text.Remove(start, SelectionEnd - start).Insert(start, text);
        m_caret = m_anchor = start + text.Length;
    }

    /// <summary>Takes the selection away, or what stands on one side of the caret (way 0: nothing else). False when there is
    /// nothing.</summary>
    public bool Delete(int way, bool byWord = false)
    {
        if (!HasSelection && way != 0)
            m_anchor = byWord ? WordEdge(m_caret, way) : Neighbour(m_caret, way);
        if (!HasSelection)
            return false;
        Write("");
        return true;
    }

    /// <summary>False when there is nothing to take back.</summary>
    public bool Undo() => Exchange(m_before, m_undone);

    public bool Redo() => Exchange(m_undone, m_before);

    private bool Exchange(Stack<State> from, Stack<State> to)
    {
        if (!from.TryPop(out State state))
            return false;
        to.Push(new State(Text, m_caret, m_anchor));
        (Text, m_caret, m_anchor) = state;
        m_word_goes_on = -1;
        return true;
    }

    private int Neighbour(int from, int way)
    {
        if (way > 0)
            return from + StringInfo.GetNextTextElementLength(Text, from);
        int before = 0;
        for (int at = 0; at < from; at += StringInfo.GetNextTextElementLength(Text, at))
            before = at;
        return before;
    }

    private int WordEdge(int from, int way)
    {
        int at = from;
        if (way > 0)
        {
            while (at < Text.Length && !char.IsWhiteSpace(Text[at]))
                at++;
            while (at < Text.Length && char.IsWhiteSpace(Text[at]))
                at++;
            return at;
        }
        while (at > 0 && char.IsWhiteSpace(Text[at - 1]))
            at--;
        while (at > 0 && !char.IsWhiteSpace(Text[at - 1]))
            at--;
        return at;
    }
}
