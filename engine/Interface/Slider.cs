/*
 * Keeps a number between two limits and turns pointer positions into it. A press or drag goes to
 * Follow, which sets NormalizedValue, then Value, and ends in SetSilently, where the number is
 * rounded, clamped and stored. RefreshLook then moves thumb and bar, and Value raises Changed
 * last, so listeners find both in place.
 */
namespace Tavrin.Engine;

/// <summary>A value between two limits; the thumb, if there is one, moves with it, and so does a bar that fills up to it.</summary>
public partial class Slider : Selectable, IBeginDrag, IDrag
{
    [SceneData]
    private float m_value;

    [SceneData]
    public float Minimum;

    [SceneData]
    public float Maximum = 1;

    [SceneData]
    public bool HasWholeNumbers;

    [SceneData]
    public RectTransform? Thumb;

    [SceneData]
    public Image? Bar;

    [SceneData, SceneEvent("change")]
    public EventList<float> Changed = new();

    public float Value
    {
        get => m_value;
        set
        {
            if (SetSilently(value))
                Changed.Invoke(m_value);
        }
    }

    public float NormalizedValue
    {
        // Equal or reversed limits give 0 instead of a division by zero.
        get => Maximum > Minimum ? (m_value - Minimum) / (Maximum - Minimum) : 0;
        set => Value = Minimum + (Maximum - Minimum) * value;
    }

    /// <summary>Without telling anyone; true when it changed.</summary>
    public bool SetSilently(float value)
    {
        // Math.Clamp throws when its lower limit exceeds the upper one, so a Maximum below Minimum
        // counts as Minimum.
        value = Math.Clamp(HasWholeNumbers ? MathF.Round(value) : value, Minimum, Math.Max(Minimum, Maximum));
        if (value == m_value)
            return false;
        m_value = value;
        RefreshLook();
        return true;
    }

    public override void RefreshLook()
    {
        base.RefreshLook();
        float share = NormalizedValue;
        if (Bar.OrNull() is { } bar)
        {
            bar.FillMode = FillMode.Horizontal;
            bar.FillAmount = share;
        }
        if (Thumb.OrNull() is not { } thumb)
            return;
        (thumb.AnchorMin, thumb.AnchorMax) = (thumb.AnchorMin with { X = share }, thumb.AnchorMax with { X = share });
        // The anchors carry the position; an offset left in X would shift the thumb off its share.
        thumb.AnchoredPosition = thumb.AnchoredPosition with { X = 0 };
    }

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        Follow(e);
    }

    public void OnBeginDrag(PointerEvent e) => Follow(e);

    public void OnDrag(PointerEvent e) => Follow(e);

    private void Follow(PointerEvent e)
    {
        if (!CanBePressed || RectTransform is not { } node)
            return;
        Rect place = App.Current.Interface.ScreenPlace(node);
        // With limits 0 and 10, a pointer at 150 over a place from 100 to 300 gives 0.25, so 2.5.
        if (place.Width > 0)
            NormalizedValue = Math.Clamp((e.Position.X - place.X) / place.Width, 0, 1);
    }
}
