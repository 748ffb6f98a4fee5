/*
 * Fits elements to the safe area of the window and holds two small owners of resources.
 * SafeAreaApplier sets anchors once; SafeAreaBound also scales its element, and does so again when
 * the safe area or its own rect changes. In each pass it wakes the SafeAreaReAdjusters below it,
 * which counter its shift and scale in an update and then switch themselves off.
 * ScreenSleepSuppressor and SpriteReleaser stand apart and give back what they hold when
 * destroyed.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Anchors an element once to the part of the screen without notches.</summary>
public sealed class SafeAreaApplier : Component
{
    protected override void OnFirstFrame()
    {
        Rect safe = App.Current.Window.SafeArea;
        if (RectTransform is { } node)
        {
            // Pixels become fractions: in a window 2000 high, a safe area from 100 to 1900 gives
            // the anchors 0.05 and 0.95.
            node.AnchorMin = safe.Min / App.Current.Window.Size;
            node.AnchorMax = safe.Max / App.Current.Window.Size;
        }
        Destroy(this);
    }
}

/// <summary>Keeps an element in the part of the screen without notches, and as small as that is lower.</summary>
public sealed class SafeAreaBound : Component
{
    private const byte REPEAT_COUNT = 2;
    private Rect m_last_safe_area;
    private byte m_repeat_count;

    /// <summary>
    /// Forgetting the last area makes the next update apply it again.
    /// </summary>
    protected override void OnRectChanged() => (m_repeat_count, m_last_safe_area) = (0, default);

    protected override void OnUpdate()
    {
        Rect safe = ScreenHelper.GetSafeArea();
        if (m_last_safe_area != safe)
            Apply(safe);
    }

    private void Apply(Rect safe)
    {
        if (RectTransform is not { } node)
            return;
        // Kept aside because the changes below can raise OnRectChanged, which sets the count to 0.
        // Put back at the end, it lets the second pass store the area and stop the repeats.
        byte repeats = m_repeat_count;
        Vector2 screen = App.Current.Window.Size;
        node.AnchorMin = safe.Min / screen;
        node.AnchorMax = safe.Max / screen;
        // With a zero delta the rect is just the anchored part. At a scale of 0.9, 1000 by 1800
        // then grows by 100 by 180, which makes up for most of the shrinking.
        node.SizeDelta = Vector2.Zero;
        Vector2 size = node.Rect.Size;
        float scale = Math.Clamp(safe.Height / screen.Y, 0, 1);
        node.LocalScale = new Vector3(scale, scale, 1);
        node.SizeDelta = size * (1 - scale);
        foreach (SafeAreaReAdjuster below in GameObject.GetComponentsInChildren<SafeAreaReAdjuster>(true))
            below.Adjust();
        m_repeat_count = (byte)(repeats + 1); // what it changes itself is no new size
        if (m_repeat_count >= REPEAT_COUNT)
            m_last_safe_area = safe;
    }
}

/// <summary>Undoes the bound above for an element that covers the whole screen.</summary>
public sealed class SafeAreaReAdjuster : Component
{
    private Vector3 m_local_position;
    private bool m_is_fullstretch,
        m_has_started;

    protected override void OnFirstFrame()
    {
        if (RectTransform is not { } node)
            return;
        // Remembered once, so that repeated adjusting starts from the same place and does not add
        // up.
        m_local_position = node.LocalPosition;
        m_is_fullstretch = node.AnchorMin == Vector2.Zero && node.AnchorMax == Vector2.One;
        m_has_started = true;
        Readjust(node);
    }

    /// <summary>In its next update.</summary>
    public void Adjust() => Enabled = true;

    protected override void OnUpdate()
    {
        if (m_has_started && RectTransform is { } node)
            Readjust(node);
    }

    private void Readjust(RectTransform node)
    {
        Vector2 lower = Vector2.Zero,
            upper = Vector2.Zero;
        if (m_is_fullstretch && CanvasWay.CanvasOf(this) is { } canvas)
            (lower, upper) = CanvasWay.StretchOffsets(node, canvas, canvas.SizeDelta);
        if (GameObject.GetComponentInParent<SafeAreaBound>(includeInactive: true)?.RectTransform is { } bound)
        {
            if (!m_is_fullstretch)
                node.LocalPosition = m_local_position - bound.LocalPosition;
            node.LocalScale = Vector3.One / bound.LocalScale.X;
            (lower.Y, upper.Y) = (lower.Y * node.LocalScale.Y, upper.Y * node.LocalScale.Y);
        }
        if (m_is_fullstretch)
        {
            node.OffsetMin = lower;
            node.OffsetMax = upper;
        }
        Enabled = false;
    }
}

/// <summary>Keeps the screen awake while it exists.</summary>
public sealed class ScreenSleepSuppressor : Component
{
    private ScreenHelper.ISuppressHandler? m_handler;

    protected override void OnFirstFrame() => m_handler = ScreenHelper.EnterNeverSleep();

    protected override void OnDestroyed()
    {
        ScreenHelper.LeaveNeverSleep(m_handler);
        m_handler = null;
    }
}

/// <summary>Owns a sprite made at run time and frees its texture.</summary>
public sealed class SpriteReleaser : Component
{
    private Sprite? m_target_sprite;

    public Sprite? TargetSprite
    {
        get => m_target_sprite;
        set
        {
            // Setting the same sprite again must not free the texture in use; another one, or the
            // null set on destruction, frees the old.
            if (!ReferenceEquals(m_target_sprite, value))
                Destroy(m_target_sprite?.Texture);
            m_target_sprite = value;
        }
    }

    protected override void OnDestroyed() => TargetSprite = null;
}
