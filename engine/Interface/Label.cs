using System.Numerics;

namespace Tavrin.Engine;

public enum TextAlign
{
    Left,
    Center,
    Right,
}

public enum TextVertical
{
    Top,
    Middle,
    Bottom,
}

/// <summary>Text with colour, bold, italic and size tags. Player-written text stands in plain labels: no tags, no text ids.</summary>
public sealed partial class Label : Graphic
{
    [SceneData]
    private string m_text = "";

    [SceneData]
    private string m_font = "Medium";

    [SceneData]
    private float m_size = 32;

    [SceneData]
    private float m_line_height;

    [SceneData]
    private TextAlign m_align;

    [SceneData]
    private TextVertical m_vertical = TextVertical.Middle;

    [SceneData]
    private int m_max_lines;

    [SceneData]
    private float m_smallest = 1;

    [SceneData]
    private bool m_is_plain;

    [SceneData]
    private bool m_is_caps;

    [SceneData]
    private Color m_shadow = Color.Clear;

    [SceneData]
    private Vector4 m_padding;

    /// <summary>Shown in place of the text while there are any.</summary>
    private char[] m_figures = [];
    private int m_figure_count;

    public string Text
    {
        get => m_figure_count > 0 ? new string(Figures) : m_text;
        set
        {
            if (m_figure_count == 0 && m_text == value)
                return;
            m_text = value ?? "";
            m_figure_count = 0;
            TextChanged();
        }
    }

    public float Size
    {
        get => m_size;
        set
        {
            if (m_size == value)
                return;
            m_size = value;
            TextChanged();
        }
    }

    /// <summary>Distance of lines; 0 = the font's.</summary>
    public float LineHeight
    {
        get => m_line_height;
        set
        {
            if (m_line_height == value)
                return;
            m_line_height = value;
            TextChanged();
        }
    }
    public TextAlign Align
    {
        get => m_align;
        set
        {
            m_align = value;
            m_is_placed = false;
            MarkDirty();
        }
    }
    public TextVertical Vertical
    {
        get => m_vertical;
        set
        {
            m_vertical = value;
            MarkDirty();
        }
    }

    /// <summary>0 = as many as there are.</summary>
    public int MaxLines
    {
        get => m_max_lines;
        set
        {
            if (m_max_lines == value)
                return;
            m_max_lines = value;
            TextChanged();
        }
    }

    /// <summary>How far the size may shrink to fit, before the text wraps or ends in "…".</summary>
    public float SmallestScale
    {
        get => m_smallest;
        set
        {
            m_smallest = value;
            TextChanged();
        }
    }

    /// <summary>For text that players wrote: no tags, no text ids.</summary>
    public bool IsPlain
    {
        get => m_is_plain;
        set
        {
            if (m_is_plain == value)
                return;
            m_is_plain = value;
            TextChanged();
        }
    }

    /// <summary>A second, lower print of the text below it; clear = none.</summary>
    public Color Shadow
    {
        get => m_shadow;
        set
        {
            m_shadow = value;
            MarkDirty();
        }
    }

    /// <summary>Room round the text: top, right, bottom, left.</summary>
    public Vector4 Padding
    {
        get => m_padding;
        set
        {
            m_padding = value;
            TextChanged();
        }
    }

    /// <summary>Told whenever text or type changed, before the label is laid out again.</summary>
    public event Action? LayoutDirty;

    /// <summary>The text as it is drawn: looked up, without tags.</summary>
    public string ShownText
    {
        get
        {
            Prepare();
            return TextTags.Strip(m_block.Chars);
        }
    }

    /// <summary>Size of the text without any wrapping but its own.</summary>
    public Vector2 PreferredSize
    {
        get
        {
            Prepare();
            return new Vector2(m_natural_width, m_own_lines * Distance);
        }
    }
    public int LineCount
    {
        get
        {
            Place();
            return m_lines.Count;
        }
    }

    /// <summary>Index of the first character of each line as it is drawn.</summary>
    public IReadOnlyList<int> LineStarts
    {
        get
        {
            Place();
            return [.. m_lines.Select(l => l.Start)];
        }
    }

    /// <summary>For clocks and counters that change every frame: no string is made, no text id looked up.</summary>
    public void ShowFigures(ReadOnlySpan<char> figures)
    {
        if (m_text.Length == 0 && figures.SequenceEqual(Figures))
            return;
        if (m_figures.Length < figures.Length)
            m_figures = new char[Math.Max(figures.Length, 16)];
        figures.CopyTo(m_figures);
        m_text = "";
        m_figure_count = figures.Length;
        TextChanged();
    }

    private ReadOnlySpan<char> Figures => m_figures.AsSpan(0, m_figure_count);

    /// <summary>Size of any text with this label's settings, without wrapping.</summary>
    public Vector2 MeasureText(string text)
    {
        s_probe.Set(Look(text), m_font, m_size, !m_is_plain, m_is_caps);
        s_probe.Break(0);
        return new Vector2(s_probe.Width, s_probe.Lines.Count * Distance);
    }

    /// <summary>How many characters of a text fit into a box with this label's settings.</summary>
    public int CountThatFits(string text, Vector2 box)
    {
        s_probe.Set(Look(text), m_font, m_size, !m_is_plain, m_is_caps);
        s_probe.Break(box.X);
        int lines = Math.Min(s_probe.Lines.Count, Math.Max(1, (int)((box.Y + 0.01f) / Distance)));
        if (lines < s_probe.Lines.Count)
            return s_probe.Lines[lines].Start;
        TextLine last = s_probe.Lines[lines - 1];
        return last.Start + s_probe.CountThatFits(last, box.X);
    }

    /// <summary>How many characters of a text fit into so many lines of this label's width.</summary>
    public int CountThatFits(string text, int lines) => CountThatFits(text, new Vector2(RectTransform!.Rect.Width, lines * Distance));

    private float Distance => m_line_height > 0 ? m_line_height : m_size * (Fonts.Named(m_font).Ascent + Fonts.Named(m_font).Descent);

    private string Look(string text) =>
        m_is_plain || App.Current.Interface.TextOf is not { } lookUp || text.Length == 0 ? text : lookUp(text);

    internal void TextChanged()
    {
        m_is_ready = m_is_placed = false;
        MarkDirty();
        MarkForLayout();
        if (LayoutDirty is { } told && IsActiveAndEnabled)
            Guard.Run(told, "label");
    }
}
