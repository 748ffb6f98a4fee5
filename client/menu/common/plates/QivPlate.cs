/*
 * Shows one machine part on a plate, with its icon, position category, name, status line and
 * either a button or a plain backing. The part is named by the id of an owned instance or by an
 * item id, and the Arg object holds this choice together with texts and listeners. SetArg stores
 * the Arg and places the plate, while the ChangeQiv overloads alter the stored Arg in place; all
 * of them end in UpdateView, which redraws everything from it. Clicks run back through
 * OnClickedButton to the listeners in that same Arg.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One part on a plate: icon, kind, name, maybe a button and a line about its state.</summary>
public sealed class QivPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/QivPlate";

    /// <summary>
    /// The plate keeps this object by reference and ChangeQiv writes into it, so whoever passed it
    /// in sees the changes, and one Arg shared by two plates would change for both.
    /// </summary>
    public sealed class Arg
    {
        /// <summary>The player's own part; below 1 when an item id says what is shown.</summary>
        public long QivId { get; set; }
        public int ItemId { get; set; }
        public int Rarity { get; set; }

        /// <summary>The machine slot that uses the part; -1 for none.</summary>
        public int Pit { get; set; } = -1;
        public int CustomizeLevel { get; set; } = -1;

        /// <summary>0 = the part's own position.</summary>
        public int PositionId { get; set; }
        public RectTransform? Parent { get; set; }
        public EventList OnSelected { get; } = new();
        /// <summary>
        /// While this is null, the icon gets no hold handler.
        /// </summary>
        public EventList<MenuUtility.ItemInfo>? OnHoldIcon { get; set; }
        public string TextButton { get; set; }
        public string TextStatus { get; set; }
        public bool IsActiveIcon { get; set; }
        public bool FlagPositionNameDetail { get; set; }

        /// <summary>
        /// Describes a part by item id: the instance id is set to 0, so UpdateView looks up no
        /// owned part and takes ItemId and Rarity from here.
        /// </summary>
        public Arg(
            int item_id,
            int rarity,
            int customize_level,
            int position_id,
            Action<MenuUtility.ItemInfo>? on_hold = null,
            RectTransform? parent = null,
            string text_button = "",
            string text_status = "",
            bool is_active_icon = true,
            bool flag_position_name_detail = false
        )
            : this(instance_id: 0, pit: -1, position_id, parent, text_button, text_status, is_active_icon, flag_position_name_detail)
        {
            ItemId = item_id;
            Rarity = rarity;
            CustomizeLevel = customize_level;
            // The list is made only when there is a handler, because ShowIcon tells "no hold
            // action" by null.
            if (on_hold is not null)
                (OnHoldIcon = new()).AddListener(on_hold);
        }

        public Arg(
            long instance_id,
            int pit,
            int position_id,
            RectTransform? parent = null,
            string text_button = "",
            string text_status = "",
            bool is_active_icon = true,
            bool flag_position_name_detail = false
        )
        {
            QivId = instance_id;
            Pit = pit;
            PositionId = position_id;
            Parent = parent;
            TextButton = text_button;
            TextStatus = text_status;
            IsActiveIcon = is_active_icon;
            FlagPositionNameDetail = flag_position_name_detail;
        }
    }

    [SceneData]
    private Label m_category_text = null!;

    [SceneData]
    private Label m_name_text = null!;

    [SceneData]
    private IconParts m_icon = null!;

    [SceneData]
    private GameObject m_obj_button_plate = null!;

    [SceneData]
    private GameObject m_obj_button = null!;

    [SceneData]
    private Label m_text_button = null!;

    [SceneData]
    private Label m_text_status = null!;
    private Arg? m_arg;

    /// <summary>
    /// Hands out the live object, not a copy. Changes to it show only after the next update of the
    /// view, but listeners added to OnSelected count at once.
    /// </summary>
    public Arg? GetArg => m_arg;

    public static QivPlate? Instantiate(Arg arg)
    {
        QivPlate? made = Widget.Make<QivPlate>(TEMPLATE_PATH);
        made?.SetArg(arg);
        return made;
    }

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        UpdateView();
    }

    /// <summary>
    /// Does nothing before the first SetArg. Texts, listeners and parent stay; so do ItemId and
    /// Rarity, which UpdateView falls back on when the instance isn't found.
    /// </summary>
    public void ChangeQiv(long instance_id, int pit, int position_id)
    {
        if (m_arg is null)
            return;
        m_arg.QivId = instance_id;
        m_arg.Pit = pit;
        m_arg.CustomizeLevel = -1;
        m_arg.PositionId = position_id;
        UpdateView();
    }

    public void ChangeQiv(
        int item_id,
        int rarity,
        int customize_level,
        int position_id,
        Action<MenuUtility.ItemInfo>? on_hold,
        string text_button,
        string text_status,
        bool is_active_icon,
        bool flag_position_name_detail = false
    )
    {
        // Unlike the other overload, this one works before SetArg by making an Arg without a
        // parent. An existing Arg is kept for the sake of its parent and its OnSelected listeners.
        m_arg ??= new Arg(item_id, rarity, customize_level, position_id);
        m_arg.ItemId = item_id;
        m_arg.Rarity = rarity;
        m_arg.Pit = -1;
        m_arg.CustomizeLevel = customize_level;
        m_arg.PositionId = position_id;
        m_arg.TextButton = text_button;
        m_arg.TextStatus = text_status;
        m_arg.IsActiveIcon = is_active_icon;
        m_arg.FlagPositionNameDetail = flag_position_name_detail;
        // A new list drops the handler of the former item, which would otherwise be called as
        // well.
        m_arg.OnHoldIcon = new();
        if (on_hold is not null)
            m_arg.OnHoldIcon.AddListener(on_hold);
        UpdateView();
    }

    public void OnClickedButton() => m_arg?.OnSelected.Invoke();

    private void UpdateView()
    {
        if (m_arg is not { } arg)
            return;
        // A found instance decides the item; with an instance id of 0, or when nothing is found,
        // ItemId does.
        Item? owned = arg.QivId > 0 ? UserDataHolder.ItemListParts.GetItemDataByInstanceID(arg.QivId) : null;
        int item_id = owned?.itemId ?? arg.ItemId;
        m_category_text.Text = PositionName(arg, item_id);
        // The "unacquired" text needs an instance id above 0 for which neither the lookup nor
        // ItemId gives an item. With instance id 0 and item id 0 the name comes from GetItemName,
        // and null becomes an empty text.
        m_name_text.Text = arg.QivId > 0 && item_id == 0 ? TextTable.GetText("TEXT_ID_UNACQUIRED") : MenuUtility.GetItemName(item_id) ?? "";
        ShowIcon(arg, item_id, owned);
        // An empty button text means no button: the plain backing then takes its place, so exactly
        // one of the two is active.
        bool has_button = arg.TextButton.Length > 0;
        if (has_button)
            m_text_button.Text = arg.TextButton;
        m_text_status.ShowText(arg.TextStatus);
        m_obj_button.SetActive(has_button);
        m_obj_button_plate.SetActive(!has_button);
    }

    private static string PositionName(Arg arg, int item_id)
    {
        // Position 3, for example, asks for TEXT_ID_PARTS_TREND_POSITION_3. An empty answer, or
        // one equal to the id itself, counts as no detail, and the category name is used instead.
        string id = "TEXT_ID_PARTS_TREND_POSITION_" + arg.PositionId;
        if (arg.PositionId != 0 && arg.FlagPositionNameDetail && TextTable.GetText(id) is { Length: > 0 } detail && detail != id)
            return detail;
        // Position 0 is worked out from the item; any other value overrides the item's own
        // position.
        int position = arg.PositionId == 0 ? MenuUtility.ConvertPartsIDtoPositionID(item_id) : arg.PositionId;
        return MenuUtility.GetPositionCategoryName(
            (MenuUtility.PositionCategoryIndex)MenuUtility.ConvertPostionIdToPositionCategoryIndex(position),
            flag_short: false
        );
    }

    private void ShowIcon(Arg arg, int item_id, Item? owned)
    {
        // For an owned part the instance id and rarity come from the record, otherwise 0 and the
        // rarity in the Arg.
        if (item_id > 0)
        {
            MenuUtility.SetupIcon(
                m_icon,
                MenuUtility.ItemIconType.Rarity,
                owned?.instanceItemId ?? 0,
                item_id,
                owned?.rarity ?? arg.Rarity,
                arg.Pit,
                text: "",
                is_checked: false,
                arg.IsActiveIcon,
                arg.OnHoldIcon is { } held ? held.Invoke : null,
                awakened_rank: MenuUtility.GetAwakenedSkillRank(owned)
            );
            return;
        }
        MenuUtility.SetupIconPartsCategory(m_icon, arg.PositionId, arg.IsActiveIcon);
        // An empty place can be touched like its key.
        ButtonEx button = m_icon.GameObject.GetOrAddComponent<ButtonEx>();
        // The empty place answers to a touch only while the plate has a button text, and then does
        // the same as the button.
        button.Enabled = arg.TextButton.Length > 0;
        button.Clicked.SetListener(OnClickedButton);
        // The same icon may have shown an item before, and its hold action must not remain on the
        // empty place.
        button.OnHold.RemoveAllListeners();
    }
}
