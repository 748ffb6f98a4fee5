using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Layout, touches and text of all canvases.</summary>
public sealed partial class InterfaceService
{
    private readonly List<Canvas> m_canvases = [];
    private readonly LayoutPass m_layout = new();
    private Func<string, string>? m_text_of;
    private Vector2 m_window_size;
    private int m_hooks;

    internal GlyphPage Glyphs { get; } = new();

    /// <summary>Looks up a text id; scenes' texts pass through it. Set by the game; set it again when its texts have changed.</summary>
    public Func<string, string>? TextOf
    {
        get => m_text_of;
        set
        {
            m_text_of = value;
            TextsVersion++;
            foreach (Canvas canvas in m_canvases)
            foreach (Label label in canvas.GetComponentsInChildren<Label>(includeInactive: true))
                label.TextChanged();
        }
    }
    internal int TextsVersion { get; private set; }

    /// <summary>Lays out now instead of in this frame's pass: everything, or one part.</summary>
    public void LayoutNow(RectTransform? part = null)
    {
        FitCanvases();
        if (part is null)
            m_layout.Run();
        else if (!part.IsDestroyed)
            m_layout.Run(part);
    }

    /// <summary>Its wishes or those of its children have changed: laid out in this frame's pass.</summary>
    public void MarkForLayout(RectTransform part) => m_layout.Mark(part);

    internal void Layout()
    {
        FitCanvases();
        m_layout.Run();
        CollectVisible();
        if (App.Current.Drawing.IsOff)
            return;
        InterfaceDrawList list = App.Current.Drawing.InterfaceList;
        list.Clear();
        Draw(list);
    }

    internal void SizeChanged(RectTransform node)
    {
        if (!m_layout.IsRunning || m_hooks > 0)
            m_layout.Mark(node);
    }

    /// <summary>What a hook changes inside a layout pass counts for the next round of it.</summary>
    internal void RunRectHook(Component component)
    {
        m_hooks++;
        Guard.Run(component, static c => c.OnRectChanged());
        m_hooks--;
    }

    internal void Add(Canvas canvas) => m_canvases.Add(canvas);

    internal void Remove(Canvas canvas) => m_canvases.Remove(canvas);

    private void FitCanvases()
    {
        for (int i = 0; i < m_canvases.Count; i++)
            m_canvases[i].Fit();
        if (m_window_size == App.Current.Window.Size)
            return;
        m_window_size = App.Current.Window.Size;
        foreach (Canvas canvas in m_canvases)
        foreach (Graphic graphic in canvas.GameObject.GetComponentsInChildren<Graphic>())
            graphic.MarkDirty();
    }
}
