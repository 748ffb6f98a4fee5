/*
 * Keeps a panel of buttons that other code fills through static methods, which look up the
 * launcher in its scene and report false or null when it isn't there. Plain items and groups get
 * their buttons at once, copied from templates by MakeButton; the items of a group get theirs when
 * Toggle first opens it. A click on an item ends in Run, which closes the panel if the action asks
 * for it. Names serve as keys for removal.
 */
namespace Tavrin.Client.Shell;

/// <summary>A panel of buttons for development, shown by a touch with three fingers. Any code may add actions and groups of them.</summary>
public sealed class DebugLauncher : Component
{
    /// <summary>True closes the panel.</summary>
    public delegate bool ItemAction();

    public sealed class ItemInfo(string name, ItemAction action)
    {
        public string Name { get; } = name;
        public ItemAction Action { get; } = action;
        /// <summary>
        /// Null for an item of a group until the group is first opened; an item of the panel itself
        /// has it before it enters the list.
        /// </summary>
        public GameObject? Obj { get; internal set; }
    }

    public sealed class GroupInfo(string name)
    {
        public string Name { get; } = name;
        public GameObject? Obj { get; internal set; }
        public List<ItemInfo> ItemInfoList { get; } = [];

        /// <summary>Its button is made when the group is opened.</summary>
        public void AddItem(string name, ItemAction action) => ItemInfoList.Add(new ItemInfo(name, action));

        public bool RemoveItem(string name) => Remove(ItemInfoList, name);

        public void RemoveItemAll()
        {
            // Buttons go before the list is cleared, since the items hold the references to them.
            foreach (ItemInfo item in ItemInfoList)
                Destroy(item.Obj);
            ItemInfoList.Clear();
        }
    }

    [SceneData]
    private GameObject m_top_obj = null!;

    [SceneData]
    private Transform m_parent_obj = null!;

    [SceneData]
    private GameObject m_button_obj_item = null!;

    [SceneData]
    private GameObject m_button_obj_group = null!;

    [SceneData]
    private GameObject m_button_obj_group_item = null!;

    private readonly List<ItemInfo> m_item_info_list = [];
    private readonly List<GroupInfo> m_group_info_list = [];
    /// <summary>
    /// The multi-touch setting found at creation, put back in OnDestroyed because it is shared by
    /// all input.
    /// </summary>
    private bool m_backup_is_multi;

    /// <summary>Only who asks for it at the start meets it.</summary>
    public static bool IsOffered { get; set; }

    /// <summary>
    /// Null while the scene of the launcher is not there, so callers must be ready for that.
    /// </summary>
    public static DebugLauncher? GetDebugLauncer() => SceneStock.GetSceneObject(SceneID.DebugLauncher)?.FindFacade<DebugLauncher>();

    protected override void OnCreated()
    {
        m_backup_is_multi = CommonInput.IsInputMulti;
        CommonInput.IsInputMulti = true;
        m_top_obj.SetActive(false);
        // The templates stay hidden and serve for copying; MakeButton switches each copy on.
        foreach (GameObject template in (GameObject[])[m_button_obj_item, m_button_obj_group, m_button_obj_group_item])
            template.SetActive(false);
    }

    protected override void OnDestroyed() => CommonInput.IsInputMulti = m_backup_is_multi;

    protected override void OnUpdate()
    {
        // Fingers count from 0, so 2 is the third; this is why OnCreated turns multi-touch on.
        if (CommonInput.IsPush(2) || App.Current.Input.IsPressed("F12"))
            Open(); // a mouse has no third finger
    }

    public void Open() => m_top_obj.SetActive(true);

    public void OnClickedButtonClose() => m_top_obj.SetActive(false);

    /// <summary>
    /// False means that nothing was added. Names are not checked for duplicates, and RemoveItem
    /// takes the first match.
    /// </summary>
    public static bool AddItem(string name, ItemAction action)
    {
        if (GetDebugLauncer() is not { } launcher)
            return false;
        var item = new ItemInfo(name, action);
        // The item is made before its button because the click has to capture it.
        item.Obj = launcher.MakeButton(launcher.m_button_obj_item, name, () => launcher.Run(item));
        if (item.Obj == null)
            return false;
        launcher.m_item_info_list.Add(item);
        return true;
    }

    public static bool RemoveItem(string name) => GetDebugLauncer() is { } launcher && Remove(launcher.m_item_info_list, name);

    /// <summary>
    /// Items are added to the returned group afterwards; null means no launcher or no usable
    /// template.
    /// </summary>
    public static GroupInfo? AddGroup(string name)
    {
        if (GetDebugLauncer() is not { } launcher)
            return null;
        var group = new GroupInfo(name);
        group.Obj = launcher.MakeButton(launcher.m_button_obj_group, name, () => launcher.Toggle(group));
        if (group.Obj == null)
            return null;
        launcher.m_group_info_list.Add(group);
        return group;
    }

    public static bool RemoveGroup(string name)
    {
        if (GetDebugLauncer() is not { } launcher || launcher.m_group_info_list.Find(g => g.Name == name) is not { } group)
            return false;
        // The items' buttons are siblings of the group's button, not children, so they would be
        // left on the panel if just the group's own were destroyed.
        group.RemoveItemAll();
        Destroy(group.Obj);
        return launcher.m_group_info_list.Remove(group);
    }

    private static bool Remove(List<ItemInfo> items, string name)
    {
        if (items.Find(i => i.Name == name) is not { } item)
            return false;
        Destroy(item.Obj);
        return items.Remove(item);
    }

    private void Run(ItemInfo item)
    {
        if (item.Action())
            OnClickedButtonClose();
    }

    /// <summary>Shows or hides the buttons of a group; they stand below its own.</summary>
    private void Toggle(GroupInfo group)
    {
        // Counts up for new buttons alone. With the group's button at 4, a first opening puts
        // three items at 5, 6 and 7, in the order of the list.
        int place = group.Obj!.Transform.SiblingIndex + 1;
        foreach (ItemInfo item in group.ItemInfoList)
        {
            // A button that was made before and still lives is flipped, not made again.
            if (item.Obj.IsAlive())
            {
                item.Obj.SetActive(!item.Obj.ActiveSelf);
                continue;
            }
            item.Obj = MakeButton(m_button_obj_group_item, item.Name, () => Run(item));
            if (item.Obj.IsAlive())
                item.Obj.Transform.SiblingIndex = place++;
        }
    }

    /// <summary>
    /// Gives null, and leaves no copy behind, if the template holds no Button. A missing Label is
    /// accepted: the button then shows no name.
    /// </summary>
    private GameObject? MakeButton(GameObject template, string name, Action click)
    {
        GameObject copy = Instantiate(template, m_parent_obj);
        // Inactive children have to be searched, as the template was switched off in OnCreated and
        // its copy is not switched on until the end.
        if (copy.GetComponentInChildren<Button>(includeInactive: true) is not { } button)
        {
            Destroy(copy);
            return null;
        }
        if (copy.GetComponentInChildren<Label>(includeInactive: true) is { } label)
            label.Text = name;
        button.Clicked.AddListener(click);
        copy.SetActive(true);
        return copy;
    }
}
