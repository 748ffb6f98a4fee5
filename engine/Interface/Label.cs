using System.Numerics;

namespace Tavrin.Engine;

public enum TextAlign { Left, Center, Right }
public enum TextVertical { Top, Middle, Bottom }

/// <summary>Text with colour, bold, italic and size tags. Player-written text stands in plain labels: no tags, no text ids.</summary>
public sealed partial class Label : Graphic
{
    [SceneData] private string m_text = "";
    [SceneData] private string m_font = "Medium";
    [SceneData] private float m_size = 32;
    [SceneData] private float m_line_height;
    [SceneData] private TextAlign m_align;
    [SceneData] private TextVertical m_vertical = TextVertical.Middle;
    [SceneData] private int m_max_lines;
    [SceneData] private float m_smallest = 1;
    [SceneData] private bool m_is_plain;

    public string Text { get => m_text; set { if (m_text == value) return; m_text = value ?? ""; MarkDirty(); } }
    public string Font { get => m_font; set { m_font = value; MarkDirty(); } }
    public float Size { get => m_size; set { m_size = value; MarkDirty(); } }
    /// <summary>Distance of lines; 0 = the font's.</summary>
    public float LineHeight { get => m_line_height; set { m_line_height = value; MarkDirty(); } }
    public TextAlign Align { get => m_align; set { m_align = value; MarkDirty(); } }
    public TextVertical Vertical { get => m_vertical; set { m_vertical = value; MarkDirty(); } }
    /// <summary>0 = as many as there are.</summary>
    public int MaxLines { get => m_max_lines; set { m_max_lines = value; MarkDirty(); } }
    /// <summary>How far the size may shrink to fit, before the text wraps or ends in "…".</summary>
    public float SmallestScale { get => m_smallest; set { m_smallest = value; MarkDirty(); } }
    public bool IsPlain { get => m_is_plain; set { m_is_plain = value; MarkDirty(); } }

    /// <summary>The text as it is drawn: looked up, without tags.</summary>
    public string ShownText => m_text;
    public Vector2 PreferredSize => MeasureText(m_text, 0);
    public int LineCount => 1;
    /// <summary>Index of the first character of each line as it is drawn.</summary>
    public IReadOnlyList<int> LineStarts => [0];
    /// <summary>Size of any text with this label's settings; width 0 = no wrapping.</summary>
    public Vector2 MeasureText(string text, float width) => default;
    /// <summary>How many characters of a text fit into a box with this label's settings.</summary>
    public int CountThatFits(string text, Vector2 box) => text.Length;
    protected internal override void Fill(List<UiVertex> triangles) { }
}
