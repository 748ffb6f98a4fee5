using System.Numerics;

namespace Tavrin.Engine;

/// <summary>How an element differs from its normal look in one state.</summary>
[SceneData]
public sealed class Look
{
    public string Name = "";

    /// <summary>Null keeps the normal one.</summary>
    public Shape[]? Surface;
    public bool HasPadding;
    public Vector4 Padding;

    /// <summary>One a graphic of <see cref="StateLook.Texts"/>; empty keeps the normal ones.</summary>
    public Color[] TextColors = [];
}

/// <summary>Changes surface, padding and text colours with the state of a key.</summary>
public sealed class StateLook : Component
{
    [SceneData]
    public Look[] Looks = [];

    [SceneData]
    public Graphic?[] Texts = [];

    [SceneData]
    private string m_state = "";
    private Shape[]? m_surface;
    private Vector4 m_padding;
    private Color[] m_colors = [];
    private string m_shown = "";

    private const string PRESSED = "pressed";

    public bool IsPressed => m_shown.EndsWith(PRESSED, StringComparison.Ordinal);

    /// <summary>The look while the key isn't off. It may have one of its own for a finger on it. One that looks off keeps that when it is
    /// pressed: it would light up for a moment.</summary>
    public string Rest
    {
        get => m_state;
        set
        {
            if (m_state == value)
                return;
            bool rests = m_shown == m_state;
            m_state = value;
            if (rests)
                Show(value);
        }
    }

    protected internal override void OnCreated()
    {
        if (m_state.Length > 0)
            Show(m_state);
    }

    public void Show(string state)
    {
        if (m_state.Length > 0 && state is "" or PRESSED)
        {
            string pressed = $"{m_state} {PRESSED}";
            state = state.Length > 0 && Array.Exists(Looks, look => look.Name == pressed) ? pressed : m_state;
        }
        if (m_shown == state)
            return;
        Image? image = GetComponent<Image>();
        LayoutGroup? group = GetComponent<LayoutGroup>();
        if (m_shown.Length == 0)
        {
            m_surface = image?.Surface;
            m_padding = group?.Padding ?? default;
            if (m_colors.Length != Texts.Length)
                m_colors = new Color[Texts.Length];
            for (int i = 0; i < Texts.Length; i++)
                m_colors[i] = ColorOf(Texts[i]);
        }
        Look? look = null;
        foreach (Look candidate in Looks)
            if (candidate.Name == state)
                look = candidate;
        if (image is not null && m_surface is not null)
            image.Surface = look?.Surface is { Length: > 0 } surface ? surface : m_surface;
        Vector4 padding = look is { HasPadding: true } ? look.Padding : m_padding;
        if (group is not null && group.Padding != padding)
        {
            group.Padding = padding;
            group.MarkForLayout();
        }
        for (int i = 0; i < Texts.Length; i++)
        {
            Color wanted = look is not null && i < look.TextColors.Length ? look.TextColors[i] : m_colors[i];
            if (Texts[i] == null)
                continue;
            if (Texts[i] is Image glyph)
                glyph.GlyphColor = wanted;
            else
                Texts[i]!.Color = wanted;
        }
        m_shown = look is null ? "" : state;
    }

    private static Color ColorOf(Graphic? graphic) =>
        !graphic.IsAlive() ? Color.White
        : graphic is Image glyph ? glyph.GlyphColor
        : graphic.Color;
}
