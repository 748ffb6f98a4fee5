namespace Tavrin.Client.Ui;

/// <summary>Shortens the label beside it and remembers the whole text; a new size shortens it anew.</summary>
public abstract class TextShortener : Component
{
    protected const string C_ELLIPSIS_STRING = "...";
    private bool m_is_writing;

    protected Label? Label { get; private set; }

    /// <summary>The text before shortening.</summary>
    public string OriginalText { get; private set; } = "";

    protected override void OnCreated()
    {
        Label = GetComponent<Label>();
        if (Label is not null)
            Label.LayoutDirty += Refresh;
    }

    protected override void OnEnabled() => Refresh();

    protected override void OnRectChanged()
    {
        if (!IsActiveAndEnabled || Label is not { } label || OriginalText.Length == 0)
            return;
        if (label.Text != OriginalText)
            label.Text = OriginalText; // told by the label, it is shortened for the new size
        else
            Refresh();
    }

    protected override void OnDestroyed()
    {
        if (Label is not null)
            Label.LayoutDirty -= Refresh;
    }

    private void Refresh()
    {
        if (m_is_writing || !IsActiveAndEnabled || Label is not { } label)
            return;
        if (!label.Text.EndsWith(C_ELLIPSIS_STRING, StringComparison.Ordinal))
            OriginalText = label.Text;
        if (Shorten(label) is not { } shorter)
            return;
        m_is_writing = true;
        label.Text = shorter;
        m_is_writing = false;
    }

    /// <summary>Null when the text fits.</summary>
    protected abstract string? Shorten(Label label);
}

/// <summary>Ends a line that is too long in three dots.</summary>
public sealed class UITextEllipsis : TextShortener
{
    protected override string? Shorten(Label label)
    {
        float box = label.RectTransform!.Rect.Width;
        if (box >= label.PreferredSize.X)
            return null;
        float dots = label.MeasureText(C_ELLIPSIS_STRING).X;
        int kept = 0;
        while (kept < label.Text.Length && box >= dots + label.MeasureText(label.Text[..(kept + 1)]).X)
            kept++;
        return label.Text[..kept] + C_ELLIPSIS_STRING;
    }
}

/// <summary>Keeps some lines of a text and ends the last one in three dots.</summary>
public sealed class UIMultiLineTextEllipsis : TextShortener
{
    [SceneData]
    private int m_line_count = 1;

    protected override string? Shorten(Label label)
    {
        IReadOnlyList<int> lines = label.LineStarts;
        if (m_line_count >= lines.Count)
            return null;
        return label.Text[..Math.Max(0, lines[Math.Max(1, m_line_count)] - 1)] + C_ELLIPSIS_STRING;
    }
}
