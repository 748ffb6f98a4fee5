/*
 * Shows a tall race window whose body is one of two scroll views, a plain one or one for a
 * recycling list. Instantiate makes it and setArg fills it; after that the opener puts content in
 * with AddPartsObj or through ReuseScrollList. The Arg stays shared with the opener for the
 * window's whole life: it decides which scroll view is meant, and its actions are read when they
 * run. Whatever changes the content has to end in UpdateNoData, which shows or hides the text for
 * an empty window. The main key ends in Close, which either plays the window out or hands over to
 * LeadOn.
 */
using System.Collections;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>A high window for content of any kind or a long list, with a race's name above it and the best times of the lanes.</summary>
public sealed class MenuRaceSelectDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectDialog";

    /// <summary>The window keeps this and reads its actions when they are due.</summary>
    /// <param name="info">A text id.</param>
    /// <param name="no_data">A text id, shown while there is no content.</param>
    public sealed class Arg(
        string race_name,
        string season_info,
        string title,
        string info,
        RectTransform? parent = null,
        string no_data = "",
        bool is_reuse_scroll_rect = false,
        List<int>? lane_time = null
    )
    {
        public string RaceNameText { get; set; } = race_name;
        public string SeasonInfoText { get; set; } = season_info;
        public string TitleText { get; set; } = title;
        public string InfoText { get; set; } = info;
        public RectTransform? Parent { get; set; } = parent;
        public string NoDataText { get; set; } = no_data;
        public bool IsReuseScrollRect { get; set; } = is_reuse_scroll_rect;
        public List<int>? LaneTime { get; set; } = lane_time;
        public bool IsDisplayTitleText { get; set; } = true;

        /// <summary>Where a list of equal rows begins to be seen.</summary>
        public int FirstRow { get; set; }
        public Action? OnMainButton { get; set; }

        /// <summary>The main key doesn't lead back to what lies below.</summary>
        public bool LeadsOn { get; set; }
        public Action? OnAnimationEnd { get; set; }
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_race_name_text = null!;

    [SceneData]
    private Label m_season_info_text = null!;

    [SceneData]
    private Label m_title_text = null!;

    [SceneData]
    private TextTableText m_info_text = null!;

    [SceneData]
    private RectTransform m_parent_obj_footer = null!;

    [SceneData]
    private RectTransform m_parent_obj_parts = null!;

    [SceneData]
    private TextTableText m_text_no_data = null!;

    [SceneData]
    private RectTransform m_parent_side_select = null!;

    [SceneData]
    private ScrollView m_scroll_rect_default = null!;

    [SceneData]
    private ScrollView m_scroll_rect_race_list = null!;

    [SceneData]
    private GameObject m_obj_lane_time = null!;

    [SceneData]
    private Label[] m_text_lane_time_list = [];
    /// <summary>
    /// The opener's own object, not a copy. An action set on it after Instantiate still counts, and
    /// the setters below write their values back into it.
    /// </summary>
    private Arg m_arg = null!;

    /// <summary>
    /// Needs m_arg, so nothing that goes through here may run before setArg has stored it.
    /// </summary>
    private ScrollView ScrollRect => m_arg.IsReuseScrollRect ? m_scroll_rect_race_list : m_scroll_rect_default;
    public ReuseScrollList? ReuseScrollList => ScrollRect.GetComponent<ReuseScrollList>();
    public RectTransform ParentSideSelect => m_parent_side_select;

    public string RaceNameText
    {
        // An empty name hides the label's parent object, and with it whatever else stands there.
        set
        {
            m_arg.RaceNameText = value;
            m_race_name_text.Text = value;
            m_race_name_text.Transform.Parent?.GameObject.SetActive(value.Length > 0);
        }
    }

    public string TitleText
    {
        set
        {
            m_arg.TitleText = value;
            m_title_text.Text = value;
        }
    }

    /// <summary>Best times of the lanes that the course has, in milliseconds; none = not shown.</summary>
    public List<int>? LaneTime
    {
        // Null hides the whole block. With five labels and a list of three times, lanes 0 to 2 are
        // shown, while 3 and 4 are hidden and get the text for -1.
        set
        {
            m_arg.LaneTime = value;
            m_obj_lane_time.SetActive(value is not null);
            for (int lane = 0; lane < m_text_lane_time_list.Length; lane++)
            {
                // With no list, Count is null and the comparison gives false, so value is not read
                // below.
                bool exists = lane < value?.Count;
                m_text_lane_time_list[lane].Transform.Parent!.GameObject.SetActive(exists);
                m_text_lane_time_list[lane].Text = RaceUtility.RaceTimeToString(exists ? value![lane] : -1);
            }
        }
    }

    public static MenuRaceSelectDialog? Instantiate(Arg arg)
    {
        MenuRaceSelectDialog? made = Widget.Make<MenuRaceSelectDialog>(
            TEMPLATE_PATH,
            arg.Parent.OrNull() ?? DialogRoot.GetInstance?.Transform
        );
        made?.setArg(arg);
        return made;
    }

    public static void Destroy(MenuRaceSelectDialog? dialog) => EngineObject.Destroy(dialog.OrNull()?.GameObject);

    private void setArg(Arg arg)
    {
        // Has to come first: the property setters, ScrollRect and UpdateNoData all read m_arg.
        m_arg = arg;
        RectTransform!.Fill();
        m_animator.Play("CM_Dialog_In");
        // Content that comes this frame is laid out by then.
        MenuUtility.WaitCount(2, () =>
        {
            // The window may have been destroyed during the wait, and its scroll view must not be
            // touched then.
            if (IsDestroyed)
                return;
            // Y is 1 at the top of the list and 0 at its end, so the share that lies above is
            // taken from 1.
            ScrollRect.NormalizedPosition = ScrollRect.NormalizedPosition with { Y = 1 - ShareAbove(m_arg.FirstRow) };
            // Runs when the wait above is over, not on a signal from the animator.
            m_arg.OnAnimationEnd?.Invoke();
        });
        var keys = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Footer, "TEXT_ID_OK", parent: m_parent_obj_footer);
        keys.OnExecuteMain.AddListener(Close);
        ButtonLayout.Instantiate(keys);
        RaceNameText = arg.RaceNameText;
        m_season_info_text.ShowText(arg.SeasonInfoText);
        TitleText = arg.TitleText;
        m_title_text.GameObject.SetActive(arg.IsDisplayTitleText);
        m_info_text.text = arg.InfoText;
        m_info_text.GameObject.SetActive(arg.InfoText.Length > 0);
        // Exactly one of the two scroll views is active, the same one that ScrollRect returns.
        m_scroll_rect_race_list.GameObject.SetActive(arg.IsReuseScrollRect);
        m_scroll_rect_default.GameObject.SetActive(!arg.IsReuseScrollRect);
        m_text_no_data.text = arg.NoDataText;
        LaneTime = arg.LaneTime;
        UpdateNoData();
    }

    /// <summary>
    /// Gives the share of the scrollable way that lies above a row, from 0 to 1. With 10 rows in a
    /// content 1000 high and a viewport of 400, the way is 600; row 3 begins at 300 and gives 0.5,
    /// while row 9 would give 1.5 and is held at 1.
    /// </summary>
    private float ShareAbove(int row)
    {
        if (row < 1 || ScrollRect.Content is not { } content)
            return 0;
        float way = content.Rect.Height - (ScrollRect.Viewport.OrNull() ?? ScrollRect.RectTransform!).Rect.Height;
        // Content that fits in the viewport has no way to scroll, and dividing by it would make no
        // sense.
        return way <= 0 ? 0 : Math.Min(1, row * content.Rect.Height / content.ChildCount / way);
    }

    private void Close()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Here the window skips its closing animation and stays until LeadOn is done with it.
        if (m_arg.LeadsOn)
        {
            LeadOn(m_arg.OnMainButton);
            return;
        }
        m_animator.SetBool("FlagClose", true);
        MenuUtility.WaitAnimation(m_animator, "CM_Dialog_Out", 0, () =>
        {
            // The action comes before Destroy, so it can still read from the window. It doesn't
            // run until the closing animation has been waited for.
            m_arg.OnMainButton?.Invoke();
            Destroy(this);
        });
    }

    /// <summary>The window is seen until the next screen is ready.</summary>
    public void LeadOn(Action? lead_on)
    {
        StartRoutine(Leave());

        // The order matters: first the standing picture, then the action that opens the next
        // screen, and the window goes last.
        IEnumerator Leave()
        {
            yield return StandingPicture.StandFromNow();
            Guard.Run(() => lead_on?.Invoke(), "race window");
            Destroy(this);
        }
    }

    /// <summary>
    /// Hangs the part into the scroll view in use and keeps its local placement. A part that is no
    /// longer alive is passed over.
    /// </summary>
    public void AddPartsObj(GameObject? part)
    {
        if (!part.IsAlive())
            return;
        part.Transform.SetParent(ScrollRect.Content!, keepWorldPlacement: false);
        UpdateNoData();
    }

    public void RemoveParts(int index)
    {
        RectTransform content = ScrollRect.Content!;
        // As uint a negative index becomes a huge number, -1 for example 4294967295, so one
        // comparison catches both ends.
        if ((uint)index >= content.ChildCount)
            return;
        GameObject part = content.GetChild(index).GameObject;
        // Taken out of the content before it is destroyed, so that the child count is right for
        // UpdateNoData and for the next index.
        part.Transform.SetParent(null);
        EngineObject.Destroy(part);
        UpdateNoData();
    }

    public void RemoveAllParts()
    {
        // Runs from the end, since each removal moves the later children down by one.
        for (int i = ScrollRect.Content!.ChildCount - 1; i >= 0; i--)
            RemoveParts(i);
    }

    /// <summary>
    /// Shown only if there is a text and the list in use is empty. The recycling list is judged by
    /// its item count, where no list component counts as 0, and the plain one by its child objects.
    /// </summary>
    private void UpdateNoData() =>
        m_text_no_data.GameObject.SetActive(
            m_arg.NoDataText.Length > 0
                && (m_arg.IsReuseScrollRect ? (ReuseScrollList?.ItemCount ?? 0) == 0 : m_parent_obj_parts.ChildCount == 0)
        );

    /// <summary>A recycling list counts its own rows; tells the window that they have changed.</summary>
    internal void OnListChanged() => UpdateNoData();
}
