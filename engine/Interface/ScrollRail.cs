using System.Numerics;

namespace Tavrin.Engine;

/// <summary>What a scroll view's thumb runs on: a finger takes the thumb along, and brings it to where it presses beside it.</summary>
public sealed partial class ScrollRail : Component, IPointerDown, IBeginDrag, IDrag, IScrollWheel
{
    /// <summary>Canvas units on both sides of the rail that still count as the rail.</summary>
    private const float Beside = 8;

    [SceneData]
    private ScrollView m_view = null!;

    /// <summary>From the thumb's middle to the finger, as a share of the rail.</summary>
    private float m_grip;

    internal static ScrollRail LayOn(RectTransform rail, ScrollView view)
    {
        var made = new GameObject("grip", typeof(RectTransform));
        made.Transform.SetParent(rail, false);
        RectTransform place = made.RectTransform!;
        place.Fill();
        var more = new Vector2(view.IsVertical ? Beside : 0, view.IsVertical ? 0 : Beside);
        (place.OffsetMin, place.OffsetMax) = (-more, more);
        made.AddComponent<TouchArea>();
        ScrollRail grip = made.AddComponent<ScrollRail>();
        grip.m_view = view;
        return grip;
    }

    public void OnPointerDown(PointerEvent e)
    {
        m_view.StopMoving();
        (float low, float high) = Thumb;
        float at = PlaceOf(e);
        m_grip = at >= low && at <= high ? at - (low + high) / 2 : 0;
        Follow(e);
    }

    public void OnBeginDrag(PointerEvent e) => Follow(e);

    public void OnDrag(PointerEvent e) => Follow(e);

    public void OnScrollWheel(Vector2 amount) => m_view.OnScrollWheel(amount);

    private int Axis => m_view.IsHorizontal ? 0 : 1;

    private (float low, float high) Thumb =>
        m_view.Thumb.OrNull() is not { } thumb ? (0, 1)
        : Axis == 0 ? (thumb.AnchorMin.X, thumb.AnchorMax.X)
        : (thumb.AnchorMin.Y, thumb.AnchorMax.Y);

    private float PlaceOf(PointerEvent e)
    {
        Rect rail = App.Current.Interface.ScreenPlace(RectTransform!);
        return Axis == 0 ? (e.Position.X - rail.X) / Math.Max(1, rail.Width) : (e.Position.Y - rail.Y) / Math.Max(1, rail.Height);
    }

    private void Follow(PointerEvent e)
    {
        (float low, float high) = Thumb;
        float length = high - low;
        if (length >= 1 || !m_view.IsActiveAndEnabled || !m_view.IsHorizontal && !m_view.IsVertical)
            return;
        float share = Math.Clamp((PlaceOf(e) - m_grip - length / 2) / (1 - length), 0, 1);
        m_view.NormalizedPosition = Axis == 0 ? m_view.NormalizedPosition with { X = share } : m_view.NormalizedPosition with { Y = share };
    }
}
