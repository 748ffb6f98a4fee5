/*
 * Shows what an input field holds and turns points and keys back into places in its text.
 * RefreshLook joins text and composition, picks the first character in sight, hands the rest to
 * the label and lets PlaceMarks lay the caret and marks over it. PlaceAt, PlaceBeyond and RowEdge
 * go the other way, with PlaceIn finding the gap in a row. Both ways share Rows, whose places
 * count in the whole shown text, so m_first and the label's text have to be up to date before they
 * are used.
 */
using System.Numerics;

namespace Tavrin.Engine;

// The written text, its caret and its marks. A long line moves so that the caret stays in sight; many lines are the label's own.
public partial class InputField
{
    private const float CaretWidth = 4,
        UnderlineHeight = 3,
        MarkAlpha = 0.3f;
    /// <summary>
    /// Bars are kept and used again: the first m_marks_used are active, the others hidden.
    /// </summary>
    private readonly List<Image> m_marks = [];
    private Image? m_caret;
    /// <summary>
    /// First character in sight of a single line; 0 while the text up to the caret fits, and with
    /// many lines.
    /// </summary>
    private int m_first,
        m_marks_used;
    private double m_blink_from;

    private void Blink()
    {
        // Visible in the first half of each second since m_blink_from: 1.3 s after it yes, 1.7 s
        // no. Typing and moving reset that time, so the caret shows at once.
        if (m_caret.OrNull() is { } caret)
            caret.Enabled = IsFocused && (App.Current.Clock.UnscaledTime - m_blink_from) % 1 < 0.5;
    }

    private string Shown()
    {
        // One dot for each char keeps the places of m_editor valid in the shown text.
        string text = Kind == InputKind.Password ? new string('•', m_text.Length) : m_text;
        return m_composition.Length > 0 && IsFocused ? text.Insert(m_editor.Caret, m_composition) : text;
    }

    public override void RefreshLook()
    {
        if (GetComponent<StateLook>() is { } look)
            look.Show(
                !CanBePressed ? "disabled"
                : IsFocused ? "focused"
                : ""
            );
        string shown = Shown();
        // Goes by the shown text, so a composition hides the placeholder before anything is
        // written; the counter below counts only what is written.
        if (Placeholder.OrNull() is { } placeholder)
            placeholder.GameObject.SetActive(shown.Length == 0);
        if (Counter.OrNull() is { } counter)
            counter.Text = MaxLength > 0 ? $"{m_text.Length}/{MaxLength}" : "";
        if (Label.OrNull() is not { } label || label.RectTransform is not { } node)
            return;
        label.IsPlain = true;
        // Behind the composition, which Shown inserts at the editor's caret.
        int caret = m_editor.Caret + (IsFocused ? m_composition.Length : 0);
        m_first = 0;
        // Drops characters from the front until the text up to the caret fits: with a width of
        // 100, 10 a character and the caret at 15, m_first becomes 5. A width of 0 drops none.
        if (!IsMultiLine)
            while (m_first < caret && label.MeasureText(shown[m_first..caret]).X > node.Rect.Width && node.Rect.Width > 0)
                m_first++;
        label.Text = m_first == 0 ? shown : shown[m_first..];
        // After the label has its text, because Rows reads the label's line starts. It gets the
        // whole text, in which the places count.
        PlaceMarks(label, node, shown, caret);
    }

    private void PlaceMarks(Label label, RectTransform node, string shown, int caret)
    {
        m_marks_used = 0;
        if (IsFocused)
        {
            IReadOnlyList<int> rows = Rows();
            // A composition is underlined; otherwise the selection gets bars as high as a line.
            // Without a selection both ends are equal and Mark makes none.
            if (m_composition.Length > 0)
                Mark(caret - m_composition.Length, caret, UnderlineHeight, 1);
            else
                Mark(m_editor.SelectionStart, m_editor.SelectionEnd, 0, MarkAlpha);
            m_caret ??= MakeBar(node);
            int row = RowOf(rows, caret);
            Put(m_caret, row, label.MeasureText(shown[rows[row]..caret]).X, CaretWidth, height: 0);
            m_caret.Color = CaretColor;

            void Mark(int from, int to, float height, float alpha)
            {
                // One bar for each row touched: with rows at 0, 10 and 20, the range 5 to 15 gives
                // 5 to 10 and 10 to 15. In a line that has moved, the part before m_first is left
                // out.
                for (int i = RowOf(rows, from); from < to && i < rows.Count && rows[i] < to; i++)
                {
                    int start = Math.Max(from, rows[i]),
                        end = Math.Min(to, i + 1 < rows.Count ? rows[i + 1] : shown.Length);
                    if (m_marks_used == m_marks.Count)
                        m_marks.Add(MakeBar(node));
                    Image mark = m_marks[m_marks_used++];
                    mark.Color = CaretColor with { A = CaretColor.A * alpha };
                    float left = label.MeasureText(shown[rows[i]..start]).X;
                    Put(mark, i, left, label.MeasureText(shown[rows[i]..end]).X - left, height);
                }
            }
        }
        // Being active follows the focus, while Blink switches only the component.
        m_caret.OrNull()?.GameObject.SetActive(IsFocused);
        for (int i = 0; i < m_marks.Count; i++)
            m_marks[i].GameObject.SetActive(i < m_marks_used);

        void Put(Image image, int row, float left, float width, float height)
        {
            float line = label.MeasureText("X").Y;
            bool fromTop = label.Vertical == TextVertical.Top || IsMultiLine;
            RectTransform bar = image.RectTransform!;
            bar.AnchorMin = bar.AnchorMax = new Vector2(0, fromTop ? 1 : 0.5f);
            bar.Pivot = new Vector2(0, 0.5f);
            bar.SizeDelta = new Vector2(width, height > 0 ? height : line);
            // Rows count down from the top edge: row 2 with lines of 20 has its middle at -50, and
            // an underline lies at -60. A single line that is not at the top is centred on the
            // label.
            float middle = fromTop ? -(row + 0.5f) * line : 0;
            bar.AnchoredPosition = new Vector2(left, height > 0 ? middle - line / 2 : middle);
        }
    }

    private static Image MakeBar(RectTransform node)
    {
        var made = new GameObject("caret", typeof(RectTransform));
        made.Transform.SetParent(node, keepWorldPlacement: false);
        Image bar = made.AddComponent<Image>();
        // Lies over the label and must not take the touches meant for the field.
        bar.TakesTouches = false;
        return bar;
    }

    /// <summary>Where the lines begin, counted in the whole shown text.</summary>
    private IReadOnlyList<int> Rows() => IsMultiLine && Label!.LineStarts is { Count: > 0 } starts ? starts : [m_first];

    private static int RowOf(IReadOnlyList<int> rows, int place)
    {
        // The last row that begins at or before the place: one exactly at a break belongs to the
        // later row, one before the first row to row 0.
        int row = rows.Count - 1;
        while (row > 0 && rows[row] > place)
            row--;
        return row;
    }

    /// <summary>The gap between characters that is nearest to a point of the window.</summary>
    private int? PlaceAt(Vector2 screen)
    {
        if (Label?.RectTransform is not { } node)
            return null;
        Rect place = App.Current.Interface.ScreenPlace(node);
        // From pixels to the label's own units, from its lower left corner; the minimum of one
        // avoids dividing by a size of 0. Rows are counted from the top, hence the height minus Y
        // below.
        Vector2 at = (screen - place.Min) / Vector2.Max(place.Size, Vector2.One) * node.Rect.Size;
        IReadOnlyList<int> rows = Rows();
        return PlaceIn(
            rows,
            IsMultiLine ? Math.Clamp((int)((node.Rect.Height - at.Y) / Label.MeasureText("X").Y), 0, rows.Count - 1) : 0,
            at.X
        );
    }

    /// <summary>Above the caret, or below it.</summary>
    private int PlaceBeyond(int way)
    {
        if (!Label.IsAlive())
            return m_editor.Caret;
        IReadOnlyList<int> rows = Rows();
        int row = RowOf(rows, m_editor.Caret),
            next = row + way;
        // Beyond the first row it goes to the start of the text, beyond the last to its end. In
        // between it keeps the caret's distance from the left.
        return next < 0 ? 0
            : next == rows.Count ? m_text.Length
            : PlaceIn(rows, next, Label.MeasureText(m_text[rows[row]..m_editor.Caret]).X);
    }

    private int RowEdge(bool isEnd)
    {
        // A single line counts from 0 and not from m_first, so that Home reaches the start of the
        // text even when that is out of sight.
        IReadOnlyList<int> rows = IsMultiLine && Label.IsAlive() ? Rows() : [0];
        int row = RowOf(rows, m_editor.Caret);
        return !isEnd ? rows[row]
            : row + 1 == rows.Count ? m_text.Length
            : rows[row + 1] - 1; // before the blank or the break
    }

    private int PlaceIn(IReadOnlyList<int> rows, int row, float x)
    {
        string shown = Shown();
        // A row ends before its last character, the blank or break, since the gap behind it
        // already belongs to the next row.
        int start = Math.Min(rows[row], shown.Length),
            end = row + 1 < rows.Count ? Math.Max(start, rows[row + 1] - 1) : shown.Length,
            found = start;
        float before = 0;
        while (found < end)
        {
            float after = Label!.MeasureText(shown[start..(found + 1)]).X;
            // Stops at the first character whose middle is not left of x: with widths of 10 and x
            // at 14, the middle at 5 is passed, the one at 15 stops, and the place is 1.
            if ((before + after) / 2 >= x)
                break;
            before = after;
            found = found + 1;
        }
        // A composition makes the shown text longer than the written one, in which the caret has
        // to stay.
        return Math.Min(found, m_text.Length);
    }
}
