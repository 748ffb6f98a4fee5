using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>A key of the keyboard touches this like a finger, for as long as it is held: Return and Space, or an arrow.</summary>
public sealed class KeyTouch : Component
{
    private static readonly List<KeyTouch> s_all = [];
    private static readonly List<Graphic> s_hits = [];

    [SceneData]
    private string m_key = "Return";

    public static void Set(GameObject? target, bool is_touched)
    {
        if (!target.IsAlive() || target.GetComponent<KeyTouch>() is null && !is_touched)
            return;
        target.GetOrAddComponent<KeyTouch>().Enabled = is_touched;
    }

    protected override void OnEnabled() => s_all.Add(this);

    protected override void OnDisabled() => s_all.Remove(this);

    /// <summary>Where the key touches now. What came last stands in front.</summary>
    internal static Vector2? PlaceOf(string key)
    {
        s_all.RemoveAll(static one => one == null);
        for (int i = s_all.Count - 1; i >= 0; i--)
            if (s_all[i] is { RectTransform: { } node } one && one.m_key.Equals(key, StringComparison.OrdinalIgnoreCase))
            {
                Vector2 middle = App.Current.Interface.ScreenPlace(node).Center;
                if (IsInFront(node, middle))
                    return middle;
            }
        return null;
    }

    private static bool IsInFront(Transform node, Vector2 middle)
    {
        s_hits.Clear();
        App.Current.Interface.ElementsAt(middle, s_hits);
        Transform? hit = s_hits.FirstOrDefault()?.Transform;
        s_hits.Clear();
        return hit is null || hit.IsChildOf(node) || node.IsChildOf(hit); // a part of a row is touched where the row is
    }
}

/// <summary>The finger that keys play. It rests while somebody writes.</summary>
[Order(-1100)]
public sealed class KeyFinger : Component
{
    private static readonly (string key, string touches)[] s_keys =
    [
        ("Return", "Return"),
        ("Keypad Enter", "Return"),
        ("Space", "Return"),
        ("Left", "Left"),
        ("Right", "Right"),
    ];
    private readonly HashSet<string> m_before = [];

    /// <summary>It was pressed before the dialog in front could answer.</summary>
    private string? m_early;

    protected override void OnUpdate()
    {
        InputService input = App.Current.Input;
        bool is_free = input.Touches.Count == 0 && !IsWriting;
        string? early = m_early;
        m_early = null;
        foreach ((string key, string touches) in s_keys)
        {
            if (is_free && (key == early || input.IsPressed(key) && !m_before.Contains(key)))
                if (KeyTouch.PlaceOf(touches) is { } place)
                {
                    input.TouchWith(key, place);
                    is_free = false;
                }
                else if (touches == "Return" && ButtonEx.IsValidTime() && DialogRoot.IsComing)
                    m_early = key;
                else if (touches == "Return" && IsYesLeftToClicks)
                    PlatformToast.Show(TextTable.GetText("TEXT_ID_INVALID_RETURN"));
            if (input.IsHeld(key))
                m_before.Add(key);
            else
                m_before.Remove(key);
        }
    }

    /// <summary>In front stands a question whose yes spends or loses something.</summary>
    private static bool IsYesLeftToClicks =>
        ButtonEx.GetActiveButtonForEscapeKey() is { } no
        && YesBeside(no) is { } yes
        && yes.ActiveInHierarchy
        && !ReferenceEquals(yes, no.GameObject)
        && yes.GetComponent<KeyTouch>() is not { Enabled: true }
        && yes.GetComponent<ButtonEx>() is not { IsInteractable: false }; // something has to be chosen first

    /// <summary>Windows with a template of their own have their keys in one row, the yes last.</summary>
    private static GameObject? YesBeside(ButtonEx no) =>
        no.GetComponentInParent<ButtonLayout>() is { } keys ? keys.GetMainButtonObject()
        : no.GetComponentInChildren<Label>()?.Text is { } text && (text == "TEXT_ID_CANCEL" || text == TextTable.GetText("TEXT_ID_CANCEL"))
            ? no.Transform.Parent?.Children.LastOrDefault(static key => key.GameObject.ActiveInHierarchy)?.GameObject
        : null;

    private static bool IsWriting => App.Current.Interface.Selected.OrNull()?.GetComponent<InputField>() is not null;
}
