using System.Numerics;

namespace Tavrin.Engine;

public enum InputKind { Text, Number, Name, Password }

/// <summary>Text entry with caret and composition. What the player writes is always shown as it is.</summary>
public partial class InputField : Selectable, IPointerClick
{
    [SceneData] private string m_text = "";
    [SceneData] public Label? Label;
    [SceneData] public Label? Placeholder;
    /// <summary>Shows how much is written of how much may be; only with a limit.</summary>
    [SceneData] public Label? Counter;
    [SceneData] public int MaxLength;
    [SceneData] public InputKind Kind;
    [SceneData] public bool IsMultiLine;
    [SceneData] public Color CaretColor = Color.Black;
    [SceneData, SceneEvent("change")] public EventList<string> Changed = new();
    /// <summary>Return was pressed, or the field lost the keys.</summary>
    [SceneData, SceneEvent("submit")] public EventList<string> Submitted = new();
    private Image? m_caret;
    private int m_place, m_first;
    private double m_blink_from;
    private string m_composition = "";

    public string Text
    {
        get => m_text;
        set
        {
            value = Fit(value ?? "");
            if (m_text == value) return;
            m_text = value;
            m_place = Math.Min(m_place, m_text.Length);
            RefreshLook();
            Changed.Invoke(m_text);
        }
    }

    /// <summary>Characters before the caret.</summary>
    public int CaretPlace { get => m_place; set { m_place = Math.Clamp(value, 0, m_text.Length); RefreshLook(); } }
    public bool IsFocused => ReferenceEquals(App.Current.Interface.Selected, GameObject);
    public void Focus() => App.Current.Interface.Select(GameObject);

    public override void OnSelected()
    {
        if (!CanBePressed) return;
        m_place = m_text.Length;
        m_blink_from = App.Current.Clock.UnscaledTime;
        if (RectTransform is { } node) App.Current.Window.BeginTextInput(App.Current.Interface.ScreenPlace(node));
        RefreshLook();
    }

    public override void OnDeselected()
    {
        App.Current.Window.EndTextInput();
        m_composition = "";
        RefreshLook();
        Submitted.Invoke(m_text);
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (!IsFocused || Label?.RectTransform is not { } node) return;
        Rect place = App.Current.Interface.ScreenPlace(node);
        float x = (e.Position.X - place.X) / place.Width * node.Rect.Width;
        int at = m_first;
        string shown = Shown();
        while (at < shown.Length && Label.MeasureText(shown[m_first..(at + 1)], 0).X - CharWidth(shown, at) / 2 < x) at++;
        CaretPlace = at;
    }

    private float CharWidth(string shown, int at) => Label!.MeasureText(shown[at].ToString(), 0).X;

    protected internal override void OnUpdate()
    {
        if (!IsFocused) return;
        InputService input = App.Current.Input;
        if (input.TypedText.Length > 0) Insert(input.TypedText);
        if (m_composition != input.Composition) { m_composition = input.Composition; RefreshLook(); }
        for (int i = 0; i < input.PressedKeys.Count && IsFocused; i++) Press(input.PressedKeys[i]);
        if (m_caret.OrNull() is { } caret) caret.Enabled = IsFocused && (App.Current.Clock.UnscaledTime - m_blink_from) % 1 < 0.5;
    }

    /// <summary>Writes at the caret; what the field doesn't take is left out.</summary>
    public void Insert(string typed)
    {
        typed = Clean(typed);
        if (MaxLength > 0)
        {
            int room = Math.Max(0, MaxLength - m_text.Length);
            if (typed.Length > room) typed = typed[..(room > 0 && char.IsHighSurrogate(typed[room - 1]) ? room - 1 : room)];
        }
        if (typed.Length == 0) return;
        Edit(m_place, 0, typed);
    }

    private void Press(string key)
    {
        if (m_composition.Length > 0) return; // the keys belong to the composition
        switch (key.Replace("Shift+", ""))
        {
            case "Backspace" when m_place > 0: int back = Step(-1); Edit(m_place - back, back, ""); break;
            case "Delete" when m_place < m_text.Length: Edit(m_place, Step(1), ""); break;
            case "Left" when m_place > 0: CaretPlace = m_place - Step(-1); break;
            case "Right" when m_place < m_text.Length: CaretPlace = m_place + Step(1); break;
            case "Home": CaretPlace = 0; break;
            case "End": CaretPlace = m_text.Length; break;
            case "Ctrl+V": Insert(App.Current.Input.Clipboard); break;
            case "Ctrl+C" when Kind != InputKind.Password: App.Current.Input.Clipboard = m_text; break;
            case "Return" or "Keypad Enter" when IsMultiLine: Insert("\n"); break;
            case "Return" or "Keypad Enter": App.Current.Interface.Select(null); break;
        }
        m_blink_from = App.Current.Clock.UnscaledTime;
    }

    /// <summary>Both halves of a pair go together.</summary>
    private int Step(int way) => way < 0 ? m_place > 1 && char.IsLowSurrogate(m_text[m_place - 1]) ? 2 : 1 : m_place + 1 < m_text.Length && char.IsHighSurrogate(m_text[m_place]) ? 2 : 1;

    private void Edit(int at, int removed, string added)
    {
        m_text = m_text.Remove(at, removed).Insert(at, added);
        m_place = at + added.Length;
        m_blink_from = App.Current.Clock.UnscaledTime;
        RefreshLook();
        Changed.Invoke(m_text);
    }

    private string Fit(string text)
    {
        text = Clean(text);
        return MaxLength > 0 && text.Length > MaxLength ? text[..(char.IsHighSurrogate(text[MaxLength - 1]) ? MaxLength - 1 : MaxLength)] : text;
    }

    private string Clean(string text)
    {
        var kept = new System.Text.StringBuilder(text.Length);
        foreach (char c in text)
            if (c == '\n' ? IsMultiLine : !char.IsControl(c) && (Kind != InputKind.Number || char.IsAsciiDigit(c))) kept.Append(c);
        return kept.ToString();
    }

    private string Shown()
    {
        string text = Kind == InputKind.Password ? new string('•', m_text.Length) : m_text;
        return m_composition.Length > 0 && IsFocused ? text.Insert(m_place, m_composition) : text;
    }

    public override void RefreshLook()
    {
        if (GetComponent<StateLook>() is { } look) look.Show(!CanBePressed ? "disabled" : IsFocused ? "focused" : "");
        string shown = Shown();
        if (Placeholder.OrNull() is { } placeholder) placeholder.GameObject.SetActive(shown.Length == 0);
        if (Counter.OrNull() is { } counter) counter.Text = MaxLength > 0 ? $"{m_text.Length}/{MaxLength}" : "";
        if (Label.OrNull() is not { } label || label.RectTransform is not { } node) return;
        label.IsPlain = true;
        int caret = m_place + (IsFocused ? m_composition.Length : 0);
        m_first = 0;
        if (!IsMultiLine) // a long line moves so that the caret stays in sight
            while (m_first < caret && label.MeasureText(shown[m_first..caret], 0).X > node.Rect.Width && node.Rect.Width > 0) m_first++;
        label.Text = IsMultiLine || m_first == 0 ? shown : shown[m_first..];
        PlaceCaret(label, node, shown, caret);
    }

    private void PlaceCaret(Label label, RectTransform node, string shown, int caret)
    {
        if (!IsFocused) { m_caret.OrNull()?.GameObject.SetActive(false); return; }
        if (m_caret == null)
        {
            var made = new GameObject("caret", typeof(RectTransform));
            made.Transform.SetParent(node, false);
            m_caret = made.AddComponent<Image>();
            m_caret.TakesTouches = false;
        }
        m_caret!.GameObject.SetActive(true);
        m_caret.Color = CaretColor;
        RectTransform bar = m_caret.RectTransform!;
        int line_start = shown.LastIndexOf('\n', Math.Max(0, caret - 1)) + 1;
        if (!IsMultiLine || line_start > caret) line_start = m_first;
        Vector2 before = label.MeasureText(shown[line_start..caret], 0);
        float line = label.MeasureText("X", 0).Y;
        int row = IsMultiLine ? shown.AsSpan(0, caret).Count('\n') : 0;
        bar.AnchorMin = bar.AnchorMax = label.Vertical == TextVertical.Top || IsMultiLine ? new Vector2(0, 1) : new Vector2(0, 0.5f);
        bar.Pivot = new Vector2(0, 0.5f);
        bar.SizeDelta = new Vector2(4, line);
        bar.AnchoredPosition = new Vector2(before.X + 2, IsMultiLine ? -(row + 0.5f) * line : 0);
    }
}
