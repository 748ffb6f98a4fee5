/*
 * Shows a tall window with a page selector on top and a footer with one or two keys. setArg wires
 * the selector to the Arg's OnChanged, and the opener answers it by swapping the content with
 * RemoveAllParts and AddPartsObj. Both keys go through Close, which plays the window out, runs the
 * key's action and then destroys the window.
 */
namespace Tavrin.Client.Menu;

/// <summary>A high window with several pages; whoever opens it fills the page that is chosen.</summary>
public sealed class MenuRaceSelectSideSelectDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectSideSelectDialog";

    public sealed class Arg(
        int select_index,
        List<string> select_list,
        string race_name,
        string season_info,
        RectTransform? parent = null,
        Action? on_main = null,
        Action? on_sub = null
    )
    {
        public int SelectIndex { get; set; } = select_index;
        public List<string> SelectList { get; set; } = select_list;
        public string RaceNameText { get; set; } = race_name;
        public string SeasonInfoText { get; set; } = season_info;
        public RectTransform? Parent { get; set; } = parent;
        public Action? OnMain { get; set; } = on_main;
        public Action? OnSub { get; set; } = on_sub;
        /// <summary>
        /// Made together with the Arg, so the opener can add its listeners before it calls
        /// Instantiate.
        /// </summary>
        public EventList<int> OnChanged { get; } = new();
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_race_name_text = null!;

    [SceneData]
    private Label m_season_info_text = null!;

    [SceneData]
    private RectTransform m_parent_obj_title = null!;

    [SceneData]
    private RectTransform m_parent_obj_footer = null!;

    [SceneData]
    private RectTransform m_parent_obj_parts = null!;
    private Arg m_arg = null!;

    /// <summary>
    /// Without a parent in the Arg the window hangs under the dialog root. The result is null when
    /// the template can't be made.
    /// </summary>
    public static MenuRaceSelectSideSelectDialog? Instantiate(Arg arg)
    {
        MenuRaceSelectSideSelectDialog? made = Widget.Make<MenuRaceSelectSideSelectDialog>(
            TEMPLATE_PATH,
            arg.Parent.OrNull() ?? DialogRoot.GetInstance?.Transform
        );
        made?.setArg(arg);
        return made;
    }

    public static void Destroy(MenuRaceSelectSideSelectDialog? dialog) => EngineObject.Destroy(dialog.OrNull()?.GameObject);

    private void setArg(Arg arg)
    {
        m_arg = arg;
        RectTransform!.Fill();
        var pages = new SideSelect.Arg(
            title: "",
            arg.SelectIndex,
            arg.SelectList,
            new_list: null,
            flag_auto_change_index: true,
            m_parent_obj_title
        );
        // Joined before the selector is made, so a change it reports while being built isn't lost.
        pages.OnChanged.AddListener(arg.OnChanged.Invoke);
        SideSelect.Instantiate(pages);
        // The second key gets its text only if there is an action for it. This is settled here, so
        // an OnSub set later brings no cancel key.
        var keys = new ButtonLayout.Arg(
            ButtonLayout.ButtonLayoutType.Footer,
            "TEXT_ID_OK",
            arg.OnSub is null ? "" : "TEXT_ID_CANCEL",
            parent: m_parent_obj_footer
        );
        // Reads OnMain when the key is pressed, so an action set after Instantiate still counts.
        keys.OnExecuteMain.AddListener(() => Close(arg.OnMain));
        if (arg.OnSub is not null)
            keys.OnExecuteSub.AddListener(() => Close(arg.OnSub));
        ButtonLayout.Instantiate(keys);
        m_race_name_text.Text = arg.RaceNameText;
        m_season_info_text.ShowText(arg.SeasonInfoText);
    }

    /// <summary>
    /// Either key's action runs after the closing animation and before Destroy, while the window
    /// still exists. A null action just closes it.
    /// </summary>
    private void Close(Action? on_closed)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_animator.SetBool("FlagClose", true);
        MenuUtility.WaitAnimation(m_animator, "CM_Dialog_Out", 0, () =>
        {
            on_closed?.Invoke();
            Destroy(this);
        });
    }

    /// <summary>
    /// Puts the part under the page's content and keeps its local placement; one that isn't alive
    /// is passed over.
    /// </summary>
    public void AddPartsObj(GameObject? part)
    {
        if (part.IsAlive())
            part.Transform.SetParent(m_parent_obj_parts, keepWorldPlacement: false);
    }

    public void RemoveParts(int index)
    {
        // The cast turns a negative index into a huge one, so this rejects both -1 and an index
        // past the end.
        if ((uint)index >= m_parent_obj_parts.ChildCount)
            return;
        GameObject part = m_parent_obj_parts.GetChild(index).GameObject;
        // Taken out first, so the child count and the indexes are right as soon as this returns.
        part.Transform.SetParent(null);
        EngineObject.Destroy(part);
    }

    public void RemoveAllParts()
    {
        // Backwards, because a removal shifts the children behind it.
        for (int i = m_parent_obj_parts.ChildCount - 1; i >= 0; i--)
            RemoveParts(i);
    }
}
