namespace Tavrin.Engine;

/// <summary>One of several texts, chosen from a list that opens below.</summary>
public partial class Dropdown : Selectable, IPointerClick
{
    [SceneData] private int m_value;
    [SceneData] public List<string> Options = [];
    [SceneData] public Label? Caption;
    /// <summary>Hidden until the list opens; holds the row that is copied for each option.</summary>
    [SceneData] public GameObject? List;
    [SceneData] public Button? Row;
    [SceneData, SceneEvent("change")] public EventList<int> Changed = new();
    private readonly List<GameObject> m_rows = [];

    public int Value
    {
        get => m_value;
        set
        {
            value = Math.Clamp(value, 0, Math.Max(0, Options.Count - 1));
            if (m_value == value) return;
            m_value = value;
            RefreshLook();
            Changed.Invoke(value);
        }
    }

    public bool IsOpen => List.OrNull() is { ActiveSelf: true };

    public override void RefreshLook()
    {
        base.RefreshLook();
        if (Caption.OrNull() is { } caption) caption.Text = m_value < Options.Count ? Options[m_value] : "";
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (!CanBePressed) return;
        if (IsOpen) Close();
        else Open();
    }

    public void Open()
    {
        if (List == null || Row == null) return;
        Row!.GameObject.SetActive(false);
        for (int i = 0; i < Options.Count; i++)
        {
            int index = i;
            GameObject row = Instantiate(Row.GameObject, Row.Transform.Parent);
            row.SetActive(true);
            if (row.GetComponentInChildren<Label>(true) is { } label) label.Text = Options[i];
            row.GetComponent<Button>()!.Clicked.AddListener(() => { Value = index; Close(); });
            m_rows.Add(row);
        }
        List!.SetActive(true);
    }

    public void Close()
    {
        foreach (GameObject row in m_rows) Destroy(row);
        m_rows.Clear();
        List.OrNull()?.SetActive(false);
    }

    /// <summary>Pressing anything else closes the list.</summary>
    protected internal override void OnUpdate()
    {
        if (IsOpen && (App.Current.Interface.Selected.OrNull() is not { } selected || !selected.Transform.IsChildOf(Transform))) Close();
    }
}
