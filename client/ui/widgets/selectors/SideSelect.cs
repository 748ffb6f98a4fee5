/*
 * Shows one entry of a list and lets two arrows step through it in a ring. MakeMarks brings the
 * rows of page marks to the number of options, and UpdateView then writes the texts and sets the
 * marks for the chosen index, so MakeMarks has to come first whenever the list changes. Turn
 * reports the new index through OnChanged and moves there itself only if the Arg says so. With
 * fewer than two options the arrows and marks are hidden.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Shows one option of a list, with arrows that go round, a dot a page and marks for new ones.</summary>
public sealed class SideSelect : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/SideSelect";

    public sealed class Arg(
        string title,
        int select_index,
        List<string>? select_list,
        List<bool>? new_list = null,
        bool flag_auto_change_index = true,
        RectTransform? parent = null,
        bool flag_avtive_text_arrow = false
    )
    {
        public string Title { get; set; } = title;
        public int SelectIndex { get; set; } = select_index;
        public List<string>? SelectList { get; set; } = select_list;
        public List<bool>? NewList { get; set; } = new_list;

        /// <summary>An arrow changes the page by itself; otherwise the owner decides.</summary>
        public bool FlagAutoChangeIndex { get; set; } = flag_auto_change_index;
        public bool FlagAvtiveTextArrow { get; set; } = flag_avtive_text_arrow;
        public RectTransform? Parent { get; set; } = parent;
        public EventList<int> OnChanged { get; } = new();
    }

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private TextTableText m_text_select = null!;

    [SceneData]
    private TextTableText m_text_arrow_l = null!;

    [SceneData]
    private TextTableText m_text_arrow_r = null!;

    [SceneData]
    private RectTransform m_select_icon_parent = null!;

    [SceneData]
    private GameObject m_select_icon_on = null!;

    [SceneData]
    private GameObject m_select_icon_off = null!;

    [SceneData]
    private RectTransform m_select_new_icon_parent = null!;

    [SceneData]
    private GameObject m_select_icon_new = null!;

    [SceneData]
    private GameObject m_obj_arrow_l = null!;

    [SceneData]
    private GameObject m_obj_arrow_r = null!;
    private Arg? m_arg;

    /// <summary>
    /// Zero without an Arg or a list, so the callers need no null checks of their own.
    /// </summary>
    private int Count => m_arg?.SelectList?.Count ?? 0;

    public static SideSelect? Instantiate(Arg arg)
    {
        SideSelect? made = Widget.Make<SideSelect>(TEMPLATE_PATH);
        made?.SetArg(arg);
        return made;
    }

    public void ChangeInfo(
        string title,
        int select_index,
        List<string>? select_list,
        List<bool>? new_list,
        bool flag_auto_change_index,
        Action<int>? on_changed,
        bool flag_avtive_text_arrow = false
    )
    {
        // Serves a widget that was not made by Instantiate; it stays where it is, as only SetArg
        // places it.
        m_arg ??= new Arg(title, select_index, select_list, parent: Transform.Parent as RectTransform);
        m_arg.Title = title;
        m_arg.SelectIndex = select_index;
        m_arg.SelectList = select_list;
        m_arg.NewList = new_list;
        m_arg.FlagAutoChangeIndex = flag_auto_change_index;
        m_arg.FlagAvtiveTextArrow = flag_avtive_text_arrow;
        // Drops every listener, also those added straight to the Arg's OnChanged, so repeated
        // calls don't pile up handlers. With a null on_changed nobody is told.
        m_arg.OnChanged.RemoveAllListeners();
        if (on_changed is not null)
            m_arg.OnChanged.AddListener(on_changed);
        MakeMarks();
        UpdateView();
    }

    /// <summary>
    /// Doesn't raise OnChanged, so an owner can call it from that event without a loop. An index
    /// outside the list shows an empty text.
    /// </summary>
    public void ChangeIndex(int index)
    {
        if (m_arg is null)
            return;
        m_arg.SelectIndex = index;
        UpdateView();
    }

    public void ChangeNewFlag(int index, bool flag)
    {
        // As a uint a negative index becomes huge, so one comparison covers both ends.
        if (m_arg?.NewList is not { } marks || (uint)index >= marks.Count)
            return;
        // Writes into the very list that the owner handed over, so the owner sees the change too.
        marks[index] = flag;
        UpdateView();
    }

    public GameObject? GetButtonObject(int button_id) =>
        button_id switch
        {
            Definitions.Button.FUNC_LEFT => m_obj_arrow_l,
            Definitions.Button.FUNC_RIGHT => m_obj_arrow_r,
            _ => null,
        };

    public void OnClickedButtonArrowL() => Turn(-1);

    public void OnClickedButtonArrowR() => Turn(1);

    private void Turn(int way)
    {
        // Also leaves when the list is null or empty, where there is no index to go to.
        if (m_arg is not { SelectList.Count: > 0 } arg)
            return;
        int index = arg.SelectIndex + way;
        // With three options, left from 0 gives 2 and right from 2 gives 0.
        index =
            index < 0 ? Count - 1
            : index >= Count ? 0
            : index;
        // Listeners get the new index while SelectIndex still holds the old one. With
        // FlagAutoChangeIndex set, the new index is then written over whatever they have set.
        arg.OnChanged.Invoke(index);
        if (arg.FlagAutoChangeIndex)
            ChangeIndex(index);
    }

    private void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        MakeMarks();
        UpdateView();
    }

    private void MakeMarks()
    {
        bool several = Count > 1;
        if (m_arg!.SelectList is not null)
        {
            m_select_icon_on.SetActive(several);
            // UpdateView moves the lit mark to the chosen place. It goes back to the front here
            // because FitCopies removes children from the end, and a shorter list could otherwise
            // take it away.
            m_select_icon_on.Transform.SetAsFirstSibling();
            FitCopies(m_select_icon_parent, m_select_icon_off, several);
        }
        FitCopies(m_select_new_icon_parent, m_select_icon_new, several);
        m_select_icon_parent.GameObject.SetActive(several);
        m_select_new_icon_parent.GameObject.SetActive(several);
        m_obj_arrow_l.SetActive(several);
        m_obj_arrow_r.SetActive(several);
    }

    /// <summary>One mark an option; those that are too many go.</summary>
    private void FitCopies(RectTransform parent, GameObject? template, bool several)
    {
        if (!template.IsAlive())
            return;
        template.SetActive(several);
        // Counts the children already there: a row with a lit mark and the template has two, so
        // five options add three copies.
        for (int i = parent.ChildCount; i < Count; i++)
        {
            GameObject copy = Instantiate(template, parent);
            copy.Transform.LocalScale = Vector3.One;
        }
        // Keeps at least two children, enough for the lit mark and the template. The array is
        // needed because taking a child out changes the collection being walked.
        foreach (Transform child in parent.Children.Skip(Math.Max(Count, 2)).ToArray()) // the template stays for the next list
        {
            // Taken out before it is destroyed, so that ChildCount and the sibling places are
            // right at once for UpdateView.
            child.SetParent(null, keepWorldPlacement: false);
            Destroy(child.GameObject);
        }
    }

    private void UpdateView()
    {
        if (m_arg is not { } arg)
            return;
        m_text_title.text = arg.Title;
        m_text_title.GameObject.SetActive(arg.Title.Length > 0);
        m_text_select.text = OptionAt(arg.SelectIndex);
        m_text_select.GameObject.SetActive(true);
        App.Current.Interface.LayoutNow(m_text_select.RectTransform);
        // The lit mark shows the page by its place among the unlit ones: index 2 of four gives
        // off, off, on, off.
        m_select_icon_on.Transform.SiblingIndex = arg.SelectIndex;
        // A missing or shorter NewList counts as nothing new for the options it doesn't reach.
        for (int i = 0; i < m_select_new_icon_parent.ChildCount; i++)
            if (m_select_new_icon_parent.GetChild(i).GetComponent<Image>() is { } mark)
                mark.Enabled = arg.NewList is { } marks && i < marks.Count && marks[i];
        bool shows = arg.FlagAvtiveTextArrow && Count > 1;
        // The arrows name the options they lead to, with the same going round as Turn: at 0 of
        // three, left shows option 2 and right option 1.
        ShowArrowText(m_text_arrow_l, shows, arg.SelectIndex == 0 ? Count - 1 : arg.SelectIndex - 1);
        ShowArrowText(m_text_arrow_r, shows, arg.SelectIndex + 1 >= Count ? 0 : arg.SelectIndex + 1);
    }

    private void ShowArrowText(TextTableText? label, bool shows, int index)
    {
        if (!label.IsAlive())
            return;
        label.text = shows ? OptionAt(index) : "";
        label.GameObject.SetActive(shows);
    }

    private string OptionAt(int index) => m_arg?.SelectList is { } list && (uint)index < list.Count ? list[index] : "";
}
