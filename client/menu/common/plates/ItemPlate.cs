/*
 * Shows one item as a line, or one of two empty looks when there is no item. Instantiate and both
 * ChangeItem methods lead to SetArg, which places the plate, turns dummy parts into no item and
 * draws through UpdateView. The Arg is kept and changed in place, so a new item keeps the plate
 * type, button text, parent and listeners. Taps on the button go to the Arg's OnClickButton.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One item on a line: icon, name, description, maybe a button.</summary>
public sealed class ItemPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/ItemPlate";

    /// <summary>Says how an empty plate looks.</summary>
    public enum PlateType
    {
        Gasha,
        Setting,
        Num,
        Invalid = -1,
    }

    public sealed class Arg(PlateType plate_type, MenuUtility.ItemInfo item_info, string button_text, RectTransform? parent)
    {
        /// <summary>
        /// The owned item is looked up once, while the Arg is made; later changes to it show only
        /// after another ChangeItem.
        /// </summary>
        public Arg(PlateType plate_type, long instance_id, int pit, string button_text, RectTransform? parent)
            : this(plate_type, Owned(instance_id, pit), button_text, parent) { }

        public Arg(PlateType plate_type, int item_id, int rarity, string button_text, RectTransform? parent)
            : this(plate_type, new MenuUtility.ItemInfo(item_id, rarity, flag_check: false), button_text, parent) { }

        public PlateType PlateType { get; set; } = plate_type;
        public MenuUtility.ItemInfo ItemInfo { get; set; } = item_info;
        public string ButtonText { get; set; } = button_text;
        public RectTransform? Parent { get; set; } = parent;
        public EventList OnClickButton { get; } = new();

        internal static MenuUtility.ItemInfo Owned(long instance_id, int pit)
        {
            // An instance the player doesn't have gives item id 0 and rarity 0, so the plate is
            // drawn as empty.
            Item? parts = UserDataHolder.ItemListParts.GetItemDataByInstanceID(instance_id);
            return new MenuUtility.ItemInfo(
                instance_id,
                parts?.itemId ?? 0,
                parts?.rarity ?? 0,
                pit,
                MenuUtility.GetAwakenedSkillRank(parts),
                flag_check: false
            );
        }
    }

    [SceneData]
    private TextTableText m_text_name = null!;

    [SceneData]
    private TextTableText m_text_description = null!;

    [SceneData]
    private IconParts m_icon = null!;

    [SceneData]
    private TextTableText m_text_button = null!;

    [SceneData]
    private GameObject m_obj_active = null!;

    [SceneData]
    private GameObject m_obj_button = null!;

    [SceneData]
    private List<GameObject?> m_obj_empty = [];
    private Arg? m_arg;

    public GameObject? ButtonObject => m_obj_button;

    public static ItemPlate? Instantiate(Arg arg)
    {
        ItemPlate? made = Widget.Make<ItemPlate>(TEMPLATE_PATH);
        made?.SetArg(arg);
        return made;
    }

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        arg.ItemInfo.FlagCheck = false;
        // Has to come before the icon is assigned, because it replaces the info object and the
        // icon must be set on the one that stays. Item id 0 makes the plate look empty.
        if (MenuUtility.CheckDummyParts(arg.ItemInfo.ItemId))
            arg.ItemInfo = new MenuUtility.ItemInfo(0, 0, flag_check: false);
        arg.ItemInfo.Icon = m_icon;
        UpdateView(arg);
    }

    public void ChangeItem(long instance_id, int pit) => Change(Arg.Owned(instance_id, pit));

    public void ChangeItem(int item_id, int rarity) => Change(new MenuUtility.ItemInfo(item_id, rarity, flag_check: false));

    private void Change(MenuUtility.ItemInfo info)
    {
        // Before the first SetArg there is no type, text or parent to draw with, so the change is
        // dropped.
        if (m_arg is null)
            return;
        m_arg.ItemInfo = info;
        SetArg(m_arg);
    }

    public void OnClickedButton() => m_arg?.OnClickButton.Invoke();

    private void UpdateView(Arg arg)
    {
        MenuUtility.ItemInfo info = arg.ItemInfo;
        bool has_item = info.ItemId > 0;
        m_obj_active.SetActive(has_item);
        // At most one empty look is on: the second for Setting, the first for any other type, and
        // neither while there is an item.
        for (int i = 0; i < m_obj_empty.Count; i++)
            m_obj_empty[i].OrNull()?.SetActive(!has_item && i == (arg.PlateType == PlateType.Setting ? 1 : 0));
        // The button needs both an item and a text, so an empty ButtonText is the way to have a
        // plate without one.
        m_obj_button.SetActive(has_item && arg.ButtonText.Length > 0);
        m_text_name.text = MenuUtility.GetItemName(info.ItemId) ?? "";
        // The id is converted first, so an unopened part uses the description key of the part it
        // converts to.
        m_text_description.text = has_item ? "TEXT_ID_ITEM_DESCRIPTION_" + MenuUtility.ConvertUnopenedPartsIDtoPartsID(info.ItemId) : "";
        MenuUtility.SetupIcon(
            m_icon,
            MenuUtility.ItemIconType.Rarity,
            info.InstanceId,
            info.ItemId,
            info.Rarity,
            pit: -1,
            text: "",
            is_checked: false,
            is_active: true,
            awakened_rank: info.Awakenedrank
        );
        m_text_button.text = arg.ButtonText;
        // Listeners are counted at this moment, so one added after drawing doesn't make the plate
        // answer taps until SetArg or ChangeItem runs again.
        this.AnswerTaps(arg.OnClickButton.ListenerCount > 0);
    }
}
