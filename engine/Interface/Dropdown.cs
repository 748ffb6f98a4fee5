/*
 * Lets the user pick one of several texts from a list that is filled anew at each opening. A click
 * toggles it: Open copies the template row once per option, and a pressed copy sets Value and
 * closes the list. Value is the path by which a choice reaches the caption and the listeners of
 * Changed. While the list is open, OnUpdate watches the selection and the back key to close it.
 */
namespace Tavrin.Engine;

/// <summary>One of several texts, chosen from a list that opens below.</summary>
[Order(-1)] // an open list takes the back key before the screen's buttons do
public partial class Dropdown : Selectable, IPointerClick
{
    private const float Gap = 8;

    [SceneData]
    private int m_value;

    [SceneData]
    private Label? m_caption;

    [SceneData]
    private GameObject? m_list;

    [SceneData]
    private Button? m_row;

    /// <summary>On what the row of the present choice stands; none = as the others.</summary>
    [SceneData]
    private Sprite? m_chosen;

    [SceneData]
    public List<string> Options = [];

    [SceneData, SceneEvent("change")]
    public EventList<int> Changed = new();
    /// <summary>
    /// The copies made by Open, without the template; Close destroys them.
    /// </summary>
    private readonly List<GameObject> m_rows = [];

    public Label? Caption
    {
        get => m_caption;
        set
        {
            m_caption = value;
            RefreshLook();
        }
    }

    /// <summary>Hidden until it opens; holds the row that is copied for each option.</summary>
    public GameObject? List
    {
        get => m_list;
        set => m_list = value;
    }
    public Button? Row
    {
        get => m_row;
        set => m_row = value;
    }

    public int Value
    {
        get => m_value;
        set
        {
            // With three options, 7 becomes 2. The inner Max keeps the upper bound at 0 for an
            // empty list, as Clamp throws when it lies below the lower one.
            value = Math.Clamp(value, 0, Math.Max(0, Options.Count - 1));
            if (m_value == value)
                return;
            m_value = value;
            RefreshLook();
            Changed.Invoke(value);
        }
    }

    public bool IsOpen => List.OrNull() is { ActiveSelf: true };

    public override void RefreshLook()
    {
        base.RefreshLook();
        // Options can shrink without passing the setter of Value, so an index past the end shows
        // an empty caption.
        if (Caption.OrNull() is { } caption)
            caption.Text = m_value < Options.Count ? Options[m_value] : "";
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (!CanBePressed)
            return;
        if (IsOpen)
            Close();
        else
            Open();
    }

    public void Open()
    {
        if (List == null || !Row.IsAlive())
            return;
        Row.GameObject.SetActive(false);
        for (int i = 0; i < Options.Count; i++)
        {
            // A copy for each turn: the listener would otherwise share i, which has reached
            // Options.Count by the time a row is pressed.
            int index = i;
            GameObject row = Instantiate(Row.GameObject, Row.Transform.Parent);
            row.SetActive(true);
            if (row.GetComponentInChildren<Label>(true) is { } label)
                label.Text = Options[i];
            if (i == Value && m_chosen is not null && row.GetComponent<Image>() is { } face)
                face.Sprite = m_chosen;
            row.GetComponent<Button>()!
                .Clicked.AddListener(() =>
                {
                    Value = index;
                    Close();
                });
            m_rows.Add(row);
        }
        List!.SetActive(true);
        StandAbove();
        if (List.GetComponentInChildren<ScrollView>() is { } scroll)
        {
            scroll.StopMoving();
            // 1 is the first row and 0 the last: index 1 of 5 gives 0.75. Max avoids dividing by
            // zero with a single option.
            scroll.NormalizedPosition = new System.Numerics.Vector2(0, 1 - (float)Value / Math.Max(1, Options.Count - 1)); // that row is in sight
        }
    }

    /// <summary>Over everything else of the screen, and over the field itself where there is no room below it.</summary>
    private void StandAbove()
    {
        Canvas? below = GameObject.GetComponentInParent<Canvas>(includeInactive: true);
        Canvas canvas = List!.GetComponent<Canvas>() ?? List.AddComponent<Canvas>();
        if (below is null || List.RectTransform is not { } list || RectTransform is not { } own)
            return;
        canvas.SortingOrder = below.SortingOrder + 1;
        canvas.MatchHeight = below.MatchHeight;
        canvas.ReferenceSize = below.ReferenceSize;
        // Back to a known offset first, so that the layout measures the list there and the shift
        // below starts from it.
        list.AnchoredPosition = new System.Numerics.Vector2(list.AnchoredPosition.X, 0);
        App.Current.Interface.LayoutNow();
        Rect field = App.Current.Interface.ScreenPlace(own),
            open = App.Current.Interface.ScreenPlace(list);
        // The wanted top edge in pixels, with Y upwards. At scale 1, a field at 300 and a list 200
        // high fit below, top at 292; a field at 150 leaves no room, so the list's bottom stands 8
        // above the field.
        float gap = Gap * below.ScaleFactor,
            wanted = field.Y - gap - open.Height >= 0 ? field.Y - gap : field.YMax + gap + open.Height;
        list.AnchoredPosition += new System.Numerics.Vector2(0, (wanted - open.YMax) / below.ScaleFactor);
    }

    public void Close()
    {
        foreach (GameObject row in m_rows)
            Destroy(row);
        m_rows.Clear();
        List.OrNull()?.SetActive(false);
    }

    /// <summary>Pressing anything else closes the list, and so does the back key.</summary>
    protected internal override void OnUpdate()
    {
        if (!IsOpen)
            return;
        // Having nothing selected closes it too. This comes first, so the back key is taken only
        // when the selection is still inside.
        if (App.Current.Interface.Selected.OrNull() is not { } selected || !selected.Transform.IsChildOf(Transform))
            Close();
        else if (App.Current.Input.TakeBack())
            Close();
    }
}
