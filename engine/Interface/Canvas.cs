using System.Numerics;

namespace Tavrin.Engine;

/// <summary>
/// The root of a part of the interface. Sorted by order; the reference size is scaled to the window.
/// Its rectangle is as wide as the reference at most, stands in the middle of the window and at the origin of the world.
/// </summary>
public sealed partial class Canvas : Component
{
    [SceneData]
    public int SortingOrder;

    /// <summary>Canvas units that the narrower fit keeps.</summary>
    [SceneData]
    public Vector2 ReferenceSize = new(1080, 1920);

    /// <summary>0 = the width decides the scale, 1 = the height, -1 = the one that lets all of the reference be seen.</summary>
    [SceneData]
    public float MatchHeight = -1;

    /// <summary>Null = drawn over everything.</summary>
    [SceneData]
    public Camera? Camera;

    /// <summary>Pixels a canvas unit.</summary>
    public float ScaleFactor
    {
        get
        {
            float byWidth = App.Current.Window.Width / ReferenceSize.X,
                byHeight = App.Current.Window.Height / ReferenceSize.Y;
            return MatchHeight < 0 ? Math.Min(byWidth, byHeight) : byWidth + (byHeight - byWidth) * MatchHeight;
        }
    }

    protected internal override void OnEnabled()
    {
        Fit();
        App.Current.Interface.Add(this);
    }

    protected internal override void OnDisabled() => App.Current.Interface.Remove(this);

    /// <summary>The whole window in canvas units.</summary>
    public Vector2 WindowSize => App.Current.Window.Size / ScaleFactor;

    internal void Fit()
    {
        // one inside another keeps its place
        if (RectTransform is not { } root || root.Parent?.GameObject.GetComponentInParent<Canvas>(includeInactive: true) is not null)
            return;
        Vector2 size = WindowSize;
        root.AnchorMin = root.AnchorMax = root.Pivot = new Vector2(0.5f);
        root.SizeDelta = new Vector2(Math.Min(size.X, ReferenceSize.X), size.Y);
        if (Camera.OrNull() is { IsOrthographic: true } camera)
            camera.OrthographicSize = size.Y / 2;
    }
}

/// <summary>Fades everything below, and says whether it takes touches.</summary>
public sealed class CanvasGroup : Component
{
    [SceneData]
    private float m_alpha = 1;

    [SceneData]
    private bool m_takes_touches = true;

    [SceneData]
    private bool m_is_interactable = true;

    [SceneData]
    private bool m_ignores_parents;

    public float Alpha
    {
        get => m_alpha;
        set => m_alpha = value;
    }

    /// <summary>False: touches pass through to what lies behind.</summary>
    public bool TakesTouches
    {
        get => m_takes_touches;
        set => m_takes_touches = value;
    }

    /// <summary>False: buttons below look and act disabled.</summary>
    public bool IsInteractable
    {
        get => m_is_interactable;
        set
        {
            if (m_is_interactable == value)
                return;
            m_is_interactable = value;
            foreach (Selectable below in GameObject.GetComponentsInChildren<Selectable>())
                below.RefreshLook();
        }
    }
    public bool IgnoresParents
    {
        get => m_ignores_parents;
        set => m_ignores_parents = value;
    }
}

/// <summary>Runs on to the window's edge where its parents reach the edge of the canvas.</summary>
public sealed class Bleed : Component
{
    private Vector3 m_place;

    /// <summary>What moves comes to the canvas's edge, or leaves it. False while it rests.</summary>
    internal bool Follow(RectTransform node)
    {
        if (node.Position == m_place)
            return false;
        m_place = node.Position;
        GetComponent<Graphic>()?.MarkDirty();
        return true;
    }
}

/// <summary>Goes where it likes in the window. What doesn't is only shown while it is within its canvas: beside a narrow one, things would
/// be seen waiting.</summary>
public sealed class Roams : Component;
