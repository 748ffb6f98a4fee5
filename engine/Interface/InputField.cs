using System.Numerics;
using System.Text;

namespace Tavrin.Engine;

public enum InputKind
{
    Text,
    Number,
    Name,
    Password,
}

/// <summary>Text entry with caret, selection and composition. What the player writes is always shown as it is.</summary>
public partial class InputField : Selectable, IPointerClick, IBeginDrag, IDrag
{
    private const double DoubleClick = 0.4;

    /// <summary>Names and passphrases are no longer.</summary>
    private const int LongestReplaced = 64;

    [SceneData]
    private string m_text = "";

    [SceneData]
    public Label? Label;

    [SceneData]
    public Label? Placeholder;

    /// <summary>Shows how much is written of how much may be; only with a limit.</summary>
    [SceneData]
    public Label? Counter;

    [SceneData]
    public int MaxLength;

    [SceneData]
    public InputKind Kind;

    [SceneData]
    public bool IsMultiLine;

    [SceneData]
    public Color CaretColor = Color.Black;

    [SceneData, SceneEvent("change")]
    public EventList<string> Changed = new();

    /// <summary>Return was pressed, or the field lost the keys.</summary>
    [SceneData, SceneEvent("submit")]
    public EventList<string> Submitted = new();
    private readonly TextEditor m_editor = new();
    private double m_clicked_at = double.MinValue;
    private string m_composition = "";
    private int m_read_in = -1;

    /// <summary>Signs that may be written here; none = all.</summary>
    public Predicate<char>? Takes { get; set; }

    /// <summary>Return was pressed: what the window's main key does may follow.</summary>
    public EventList Entered { get; } = new();

    public string Text
    {
        get => m_text;
        set
        {
            value = Fit(value ?? "");
            if (m_text == value)
                return;
            m_editor.SetText(value);
            Tell();
        }
    }

    public bool IsFocused => ReferenceEquals(App.Current.Interface.Selected, GameObject);

    /// <summary>Takes the keys. A short text is selected: whoever writes at once replaces it. A long one is written on.</summary>
    public void Focus()
    {
        App.Current.Interface.Select(GameObject);
        if (!IsFocused || IsMultiLine || MaxLength > LongestReplaced)
            return;
        m_editor.SelectAll();
        RefreshLook();
    }

    protected internal override void OnCreated()
    {
        base.OnCreated();
        m_editor.SetText(m_text);
    }

    public override void OnSelected()
    {
        if (!CanBePressed)
            return;
        m_editor.MoveTo(m_text.Length);
        m_blink_from = App.Current.Clock.UnscaledTime;
        if (RectTransform is { } node)
            App.Current.Window.BeginTextInput(App.Current.Interface.ScreenPlace(node));
        RefreshLook();
    }

    public override void OnDeselected()
    {
        App.Current.Window.EndTextInput();
        m_composition = "";
        RefreshLook();
        Submitted.Invoke(m_text);
    }

    /// <summary>The caret goes where the finger was; twice takes the word.</summary>
    public virtual void OnPointerClick(PointerEvent e)
    {
        if (!IsFocused || PlaceAt(e.Position) is not { } place)
            return;
        bool isDouble = App.Current.Clock.UnscaledTime - m_clicked_at < DoubleClick;
        m_clicked_at = isDouble ? double.MinValue : App.Current.Clock.UnscaledTime;
        if (Kind == InputKind.Number)
            m_editor.SelectAll(); // a number is written anew: a full field would take no digit
        else if (isDouble)
            m_editor.SelectWord(place);
        else
            m_editor.MoveTo(place);
        RefreshLook();
    }

    /// <summary>Selects along with the finger. A list in which the field stands moves when the finger goes up or down.</summary>
    public void OnBeginDrag(PointerEvent e)
    {
        var way = Vector2.Abs(e.Position - e.PressPosition);
        if (way.Y > way.X && GetComponentInParent<ScrollView>() is { } list)
        {
            e.Dragged = list.GameObject;
            list.OnBeginDrag(e);
        }
        else if (PlaceAt(e.PressPosition) is { } place)
            m_editor.MoveTo(place);
    }

    public void OnDrag(PointerEvent e)
    {
        if (!IsFocused || PlaceAt(e.Position) is not { } place)
            return;
        m_editor.MoveTo(place, selects: true);
        RefreshLook();
    }

    /// <summary>The field before or after this one in the same window, in a ring.</summary>
    private InputField? Next(int way)
    {
        for (Transform? window = Transform.Parent; window.IsAlive(); window = window.Parent)
        {
            InputField[] fields = [.. window.GameObject.GetComponentsInChildren<InputField>().Where(static field => field.CanBePressed)];
            if (fields.Length > 1)
                return fields[(Array.IndexOf(fields, this) + way + fields.Length) % fields.Length];
        }
        return null;
    }

    protected internal override void OnUpdate()
    {
        if (!IsFocused)
            return;
        if (m_read_in != App.Current.Clock.FrameNumber)
            Read(0);
        if (!IsFocused)
            return;
        Compose(App.Current.Input.Composition);
        Blink();
    }

    /// <summary>A key that leads to another field hands it what was typed behind that key in the same frame.</summary>
    private void Read(int from)
    {
        m_read_in = App.Current.Clock.FrameNumber;
        IReadOnlyList<KeyStroke> strokes = App.Current.Input.KeyStrokes;
        for (int i = from; i < strokes.Count && IsFocused; i++)
        {
            KeyStroke stroke = strokes[i];
            if (stroke.Text.Length > 0)
            {
                Compose(""); // the letters are what was composed
                Insert(stroke.Text);
            }
            else if (stroke.Key is "Tab" or "Shift+Tab" && m_composition.Length == 0 && Next(stroke.Key == "Tab" ? 1 : -1) is { } next)
                next.Focus();
            else
                Press(stroke.Key);
            if (!IsFocused)
                App.Current.Interface.Selected.OrNull()?.GetComponent<InputField>()?.Read(i + 1);
        }
    }

    private void Compose(string text)
    {
        if (m_composition == text)
            return;
        m_composition = text;
        if (text.Length > 0 && m_editor.Delete(0))
            Tell(); // it takes the place of what was selected
        RefreshLook();
    }

    /// <summary>Writes at the caret, in place of the selection; what the field doesn't take is left out.</summary>
    public void Insert(string typed)
    {
        typed = Clean(typed);
        if (MaxLength > 0)
            typed = Cut(typed, Math.Max(0, MaxLength - m_text.Length + m_editor.Selection.Length));
        if (typed.Length == 0)
            return;
        m_editor.Write(typed);
        Tell();
    }

    private void Press(string key)
    {
        if (m_composition.Length > 0)
            return; // the keys belong to the composition
        bool selects = key.StartsWith("Shift+", StringComparison.Ordinal);
        if (selects)
            key = key["Shift+".Length..];
        bool byWord = key.StartsWith("Ctrl+", StringComparison.Ordinal) && key.Length > "Ctrl+X".Length;
        if (byWord)
            key = key["Ctrl+".Length..];
        switch (key)
        {
            case "Backspace":
                if (m_editor.Delete(way: -1, byWord))
                    Tell();
                break;
            case "Delete":
                if (m_editor.Delete(1, byWord))
                    Tell();
                break;
            case "Left":
                m_editor.Step(way: -1, selects, byWord);
                break;
            case "Right":
                m_editor.Step(1, selects, byWord);
                break;
            case "Home":
                m_editor.MoveTo(byWord ? 0 : RowEdge(isEnd: false), selects);
                break;
            case "End":
                m_editor.MoveTo(byWord ? m_text.Length : RowEdge(isEnd: true), selects);
                break;
            case "Up" or "Down" when IsMultiLine:
                m_editor.MoveTo(PlaceBeyond(key == "Up" ? -1 : 1), selects);
                break;
            case "Ctrl+Z" or "Ctrl+Y":
                if (key == "Ctrl+Y" || selects ? m_editor.Redo() : m_editor.Undo())
                    Tell();
                break;
            case "Ctrl+A":
                m_editor.SelectAll();
                break;
            case "Ctrl+V":
            case "Insert" when selects:
                Insert(App.Current.Input.Clipboard);
                break;
            case "Ctrl+C" or "Ctrl+X" when Kind != InputKind.Password && m_editor.HasSelection:
                App.Current.Input.Clipboard = m_editor.Selection;
                if (key == "Ctrl+X" && m_editor.Delete(0))
                    Tell();
                break;
            case "Return" or "Keypad Enter" when IsMultiLine:
                Insert("\n");
                break;
            case "Return" or "Keypad Enter":
                App.Current.Interface.Select(null);
                Entered.Invoke();
                return;
        }
        m_blink_from = App.Current.Clock.UnscaledTime;
        RefreshLook();
    }

    private void Tell()
    {
        m_text = m_editor.Text;
        m_blink_from = App.Current.Clock.UnscaledTime;
        RefreshLook();
        Changed.Invoke(m_text);
    }

    private string Fit(string text)
    {
        text = Clean(text);
        return MaxLength > 0 ? Cut(text, MaxLength) : text;
    }

    /// <summary>Both halves of a pair stay or go together.</summary>
    private static string Cut(string text, int room) =>
        text.Length <= room ? text : text[..(room > 0 && char.IsHighSurrogate(text[room - 1]) ? room - 1 : room)];

    private string Clean(string text)
    {
        var kept = new StringBuilder(text.Length);
        foreach (char c in IsMultiLine ? text : text.TrimEnd('\r', '\n').ReplaceLineEndings(" "))
            if (c == '\n' || !char.IsControl(c) && (Kind != InputKind.Number || char.IsAsciiDigit(c)) && Takes?.Invoke(c) != false)
                kept.Append(c);
        return kept.ToString();
    }
}
