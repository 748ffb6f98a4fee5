using System.Numerics;

namespace Tavrin.Client.Ui;

public partial class ButtonEx
{
    private static readonly List<ButtonEx> s_button_for_esc_key_list = [];
    private static readonly List<Graphic> s_raycast_result = [];

    /// <summary>While a button does what the back key has clicked it for.</summary>
    public static bool IsGoingBack { get; private set; }

    /// <summary>The back key may click it.</summary>
    public bool IsClickOnEscape
    {
        get => m_click_on_escape;
        set
        {
            if (m_click_on_escape == value)
                return;
            m_click_on_escape = value;
            s_button_for_esc_key_list.Remove(this);
            if (value && Has(EventType.Click) && IsActiveAndEnabled)
                AddToEscapeList();
        }
    }

    /// <summary>Closes something that stands open on a screen: the back key clicks it before the key that leaves the screen.</summary>
    public bool IsFirstOnEscape
    {
        get => m_first_on_escape;
        set => m_first_on_escape = value;
    }

    private void AddToEscapeList()
    {
        if (!s_button_for_esc_key_list.Contains(this))
            s_button_for_esc_key_list.Add(this);
    }

    /// <summary>A tap on its middle would reach it now, or as soon as a mission's banner has gone: the back key must not skip what lies
    /// below one.</summary>
    public bool IsClickable()
    {
        if (!IsWorking || Face?.Canvas == null || RectTransform is not { } node)
            return false;
        Vector2 middle = App.Current.Interface.ScreenPlace(node).Center;
        s_raycast_result.Clear();
        App.Current.Interface.ElementsAt(middle, s_raycast_result);
        GameObject? top = s_raycast_result.Find(static one => one.GetComponentInParent<MissionAchievementDisplay>() is null)?.GameObject;
        s_raycast_result.Clear();
        if (top is null)
            return false;
        return ReferenceEquals(top, GameObject)
            || top.Transform.IsChildOf(Transform) && ReferenceEquals(top.GetComponentInParent<Selectable>(), this);
    }

    /// <summary>Run by every button; the first one in a frame acts for all. Screens that act themselves come after the buttons.</summary>
    private static void CheckEscapeButton()
    {
        if (!App.Current.Input.IsBackReleased || !IsValidTime())
            return;
        if (GetActiveButtonForEscapeKey() is not { } button)
        {
            if (DialogRoot.IsComing)
                App.Current.Input.PutOffBack();
            return;
        }
        App.Current.Input.TakeBack();
        RememberClick();
        IsGoingBack = true;
        Guard.Run(button.executeClick, "back key");
        IsGoingBack = false;
    }

    internal static ButtonEx? GetActiveButtonForEscapeKey()
    {
        s_button_for_esc_key_list.RemoveAll(b => b == null);
        return s_button_for_esc_key_list
            .Where(b => b.IsClickable())
            .OrderByDescending(b => b.IsFirstOnEscape)
            .ThenByDescending(b => b.Face!.Canvas!.Camera == null)
            .ThenByDescending(b => b.Face!.Canvas!.Camera.OrNull()?.Depth ?? float.MaxValue)
            .ThenByDescending(b => b.Face!.Canvas!.SortingOrder)
            .ThenByDescending(b => b.Face!.Depth)
            .FirstOrDefault();
    }
}
