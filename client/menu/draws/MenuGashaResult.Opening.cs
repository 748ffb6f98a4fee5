/*
 * Shows the drawn items as icons and lets the player tick and open the wrapped ones. ShowItems
 * builds the icons and ticks what it can through OnClickedButtonSelectItem, which checks the room
 * in the garage. The state is kept in the icons themselves: IsChecked is the tick, and IsActive
 * goes off once a box is opened or lost; updateViewItem derives texts and buttons from that.
 * OnClickedButtonOpen sends the ticked boxes, and OnOpened either books them off and darkens their
 * icons or, on failure, has the stock read again and calls ForgetLost.
 */
using System.Numerics;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// The drawn items in a row; wrapped ones are chosen and opened together, as far as the garage has room.
public sealed partial class MenuGashaResult
{
    public enum SelectItemErrorType
    {
        Success,
        /// <summary>
        /// The icon is gone, already opened, or not wrapped; its tick is left as it was.
        /// </summary>
        InvalidParts,
        /// <summary>
        /// The ticked boxes would not fit; OnClickedButtonSelectAllItem stops at this.
        /// </summary>
        MaxInstance,
    }

    [SceneData]
    private RectTransform m_obj_item_plate = null!;

    [SceneData]
    private RectTransform m_obj_list = null!;

    /// <summary>For one item, and for a few.</summary>
    [SceneData]
    private RectTransform[] m_obj_few = [];

    [SceneData]
    private GameObject m_obj_button_open = null!,
        m_obj_button_check = null!;

    /// <summary>Behind a few items, by rarity.</summary>
    [SceneData]
    private GameObject[] m_obj_light = [];

    [SceneData]
    private GameObject m_obj_effect = null!;

    /// <summary>Who has skipped the film learns it here.</summary>
    [SceneData]
    private GameObject m_obj_new = null!;

    [SceneData]
    private Label m_text_parts_count = null!;

    [SceneData]
    private Label m_text_parts_max = null!;

    [SceneData]
    private TextTableText m_text_check = null!;
    private const int FEW = 3;
    private TypePlate? m_type_plate;
    /// <summary>
    /// The icon tapped last. It stays null until the first tap, and updateViewItem then picks one
    /// itself.
    /// </summary>
    private IconParts? m_select_icon;

    /// <summary>
    /// Evaluated afresh at each use, so it follows changes of the icons; empty while there is no
    /// plate.
    /// </summary>
    private IEnumerable<IconParts> Icons =>
        !m_type_plate.IsAlive() ? [] : Enumerable.Range(0, m_type_plate.GetIconCount()).Select(m_type_plate.GetIcon).OfType<IconParts>();

    /// <summary>
    /// SetOpened leaves the icon's id as it is, so an opened box still passes this test. Whoever
    /// looks for boxes that can be opened must ask for IsActive too.
    /// </summary>
    private static bool IsWrapped(IconParts icon) => ItemID.GetCategory(icon.IconId) == CATEGORY_UNOPENED;

    private void ShowItems(List<NewItem> items)
    {
        m_obj_list.GameObject.RemoveChildren();
        List<TypePlate.IconInfo> infos =
        [
            .. items.Select(static item => new TypePlate.IconInfo(
                instance_id: 0,
                item.itemId,
                item.rarity,
                pit: -1,
                upgrade: 0,
                flag_check: false,
                flag_non_active: false,
                text: "",
                awakened_rank: -1,
                IconParts.BanType.Invalid
            )),
        ];
        // One item goes to the first small place, two or three to the second, and four or more
        // into the list. Four are still centred there, five are not.
        m_type_plate = TypePlate.Instantiate(
            new TypePlate.Arg
            {
                IconType = MenuUtility.ItemIconType.Rarity,
                InfoList = infos,
                FlagCenter = items.Count < 5,
                Parent = items.Count > FEW ? m_obj_list : m_obj_few[items.Count == 1 ? 0 : 1],
                OnClickIcon = OnClickedIcon,
            }
        );
        m_type_plate?.FillsWidth = true;
        // No items must not get here: ShowLarge takes the highest rarity, and Max throws on an
        // empty list.
        if (items.Count is > 0 and <= FEW)
            ShowLarge(items);
        foreach (IconParts icon in Icons)
        {
            if (IsWrapped(icon) && icon.Frame >= MenuGashaManager.HighRarity)
            {
                GameObject glow = Instantiate(m_obj_effect, icon.Transform);
                glow.Transform.LocalPosition = Vector3.Zero;
                glow.Transform.LocalScale = Vector3.One;
                // As first child it is drawn behind the rest of the icon.
                glow.Transform.SetAsFirstSibling();
                glow.SetActive(true);
            }
            // Ticks from the front, without a message when room runs out, and doesn't stop at a
            // refusal. With room for five parts and boxes of 4, 4 and 1, the first is ticked, the
            // second would make 8 and is refused, and the third makes 5 and is ticked.
            OnClickedButtonSelectItem(icon, flag_select: true, flag_message: false);
        }
        // Icons and items are paired by position, as the icons were made from the items in the
        // same order.
        foreach ((IconParts icon, NewItem item) in Icons.Zip(items))
            if (item.newFlag == 1)
                Instantiate(m_obj_new, icon.Transform).SetActive(true);
    }

    /// <summary>In their light, with their words below them.</summary>
    private void ShowLarge(List<NewItem> items)
    {
        // The best item decides the light: rarity 3 takes index 2. A rarity without a light of its
        // own shows none.
        m_obj_light.ElementAtOrDefault(items.Max(static item => item.rarity) - 1)?.SetActive(true);
        m_obj_button_check.SetActive(false);
        m_obj_list.Parent!.SetAsFirstSibling();
    }

    private void OnClickedIcon(long id, int rarity, GameObject tapped)
    {
        if (tapped.GetComponent<IconParts>() is not { } icon)
            return;
        OnClickedButtonSelectItem(icon, !icon.IsChecked, flag_message: true);
        // Remembered even if the tick was refused, so the plate tells of the tapped item. The view
        // is updated once more because the call above either ran before this was set or returned
        // without updating.
        m_select_icon = icon;
        updateViewItem();
    }

    public SelectItemErrorType OnClickedButtonSelectItem(IconParts? icon, bool flag_select, bool flag_message)
    {
        if (!icon.IsAlive() || !icon.IsActive || !IsWrapped(icon))
            return SelectItemErrorType.InvalidParts;
        // Counts what is ticked already plus this icon. The first condition adds the icon while it
        // has no tick yet, and one that has a tick is still counted only once.
        int parts = Icons
            .Where(one => one == icon || one is { IsActive: true, IsChecked: true })
            .Sum(static one => MenuUtility.CountPartsIn(one.IconId));
        // Only ticking needs room; taking a tick away always goes through.
        if (flag_select && !MenuUtility.CheckAddQivCount(parts, flag_message))
            return SelectItemErrorType.MaxInstance;
        icon.IsChecked = flag_select;
        updateViewItem();
        return SelectItemErrorType.Success;
    }

    public void OnClickedButtonSelectAllItem()
    {
        if (m_type_plate == null)
            return;
        // If everything that can be chosen is ticked, the button clears the ticks; otherwise it
        // sets the missing ones.
        bool selects = !checkAllCheck();
        // Stopping at the first refusal keeps the message from coming again for each further box.
        // Icons that can't be chosen give InvalidParts and are passed over.
        foreach (IconParts icon in Icons)
            if (OnClickedButtonSelectItem(icon, selects, flag_message: true) == SelectItemErrorType.MaxInstance)
                break;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    /// <summary>
    /// Opened and unwrapped icons don't count against it, so it is also true when nothing is left
    /// to choose.
    /// </summary>
    private bool checkAllCheck() => m_type_plate != null && Icons.All(static icon => !icon.IsActive || !IsWrapped(icon) || icon.IsChecked);

    private void updateViewItem()
    {
        {
            // Before the player has chosen one, the plate tells of the first that is ticked: a full garage has no room for some. An opened one
            // has lost its wrapping.
            IconParts? told = m_select_icon.OrNull() ?? Icons.FirstOrDefault(static icon => icon.IsChecked) ?? Icons.FirstOrDefault();
            int rarity = told?.Frame ?? 0,
                id = told?.IconId ?? 0;
            if (told is { IsActive: false })
                id = MenuUtility.ConvertUnopenedPartsIDtoPartsID(id);
            // The plate is made once and afterwards only changed.
            if (m_obj_item_plate.ChildCount > 0 && m_obj_item_plate.GetChild(0).GetComponent<ItemPlate>() is { } plate)
                plate.ChangeItem(id, rarity);
            else
                ItemPlate.Instantiate(new ItemPlate.Arg(ItemPlate.PlateType.Gasha, id, rarity, button_text: "", m_obj_item_plate));
        }
        m_text_parts_max.Text = MAX_QUANTITY_OF_INSTANCE_ITEM_QIV.ToCommaString();
        m_text_parts_count.Text = MenuUtility.GetPartsCount().ToCommaString();
        m_text_check.text = checkAllCheck() ? "TEXT_ID_GASHA_CLEAR_CHECK" : "TEXT_ID_GASHA_ALL_CHECK";
        m_obj_button_check.GetComponent<ButtonEx>()!.IsInteractable = Icons.Any(static icon => icon.IsActive && IsWrapped(icon));
        // During the tutorial's draw the button can be pressed without a tick, so that
        // OnClickedButtonOpen can answer with its message.
        m_obj_button_open.GetComponent<ButtonEx>()!.IsInteractable =
            IsTutorialDraw || Icons.Any(static icon => icon is { IsActive: true, IsChecked: true });
    }

    public void OnClickedButtonOpen()
    {
        if (!m_flag_finish_tutorail && IsTutorialDraw)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ATTENTION_TUTORIAL_GASHA_OPEN");
            return;
        }
        if (m_type_plate == null)
            return;
        // One entry for each pair of id and rarity: three ticked boxes of the same kind become one
        // entry with quantity 3. The list of icons keeps exactly those that were counted.
        List<ConsumeItem> opened = [];
        List<IconParts> icons = [];
        foreach (IconParts icon in Icons.Where(static icon => icon is { IsActive: true, IsChecked: true }))
        {
            // A kind that isn't in the stock at all is left out, and the other boxes can still be
            // opened.
            if (UserDataHolder.ItemListUnopenedParts.GetItemData(icon.IconId, icon.Frame) is not { } owned)
                continue;
            ConsumeItem? entry = opened.Find(one => one.itemId == icon.IconId && one.rarity == icon.Frame);
            if (entry is null)
                opened.Add(entry = new ConsumeItem { itemId = icon.IconId, rarity = icon.Frame });
            if (++entry.consumeQuantity > owned.quantity)
                return; // the list behind the icons is an old one
            icons.Add(icon);
        }
        if (opened.Count > 0)
        {
            MenuUtility.RequestItemConsume(m_scene_object, opened, items => OnOpened(opened, icons, items));
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        }
        else if (m_flag_finish_tutorail)
            MenuGashaTop.ChangeScene(m_manager);
    }

    /// <summary>Boxes that were opened on another device can't be chosen any more.</summary>
    private void ForgetLost()
    {
        // If five boxes of a kind are shown but the stock has three, the first three stay and the
        // last two go dark; with none in stock all five do. GroupBy has read every icon before the
        // loop starts, so changing them inside doesn't disturb it.
        foreach (
            IGrouping<(int id, int rarity), IconParts> kind in Icons
                .Where(static icon => icon.IsActive && IsWrapped(icon))
                .GroupBy(static icon => (icon.IconId, icon.Frame))
        )
        foreach (IconParts icon in kind.Skip(UserDataHolder.ItemListUnopenedParts.GetItemData(kind.Key.id, kind.Key.rarity)?.quantity ?? 0))
            SetOpened(icon);
        updateViewItem();
    }

    /// <summary>It stays in its place, dark, and a long press tells of the part without its wrapping.</summary>
    private static void SetOpened(IconParts icon)
    {
        (icon.IsChecked, icon.IsActive) = (false, false);
        // The long press shows the part's id, while the icon keeps the wrapped one.
        var part = new MenuUtility.ItemInfo(MenuUtility.ConvertUnopenedPartsIDtoPartsID(icon.IconId), icon.Frame, flag_check: false);
        icon.GetComponent<ButtonEx>()?.OnHold.SetListener(() => MenuUtility.OnHoldIconDefault(part));
    }

    private void OnOpened(List<ConsumeItem> opened, List<IconParts> icons, List<Item>? items)
    {
        // No items means the request failed. Nothing is booked off; the stock is fetched again and
        // the icons are matched to it.
        if (items is null)
        {
            SeeWhatIsLeft([UserDataHolder.ItemListUnopenedParts], ForgetLost);
            return;
        }
        foreach (ConsumeItem entry in opened)
        {
            if (UserDataHolder.ItemListUnopenedParts.GetItemData(entry.itemId, entry.rarity) is { } owned)
            {
                // Booked off locally at once, and marked so that the synchronization below fetches
                // the true number.
                owned.quantity -= entry.consumeQuantity;
                UserDataHolder.ItemListUnopenedParts.SetDirty(owned);
            }
        }
        foreach (Item part in items)
            MenuUtility.SetDirty(part.itemId); // wheels and tyres come as two kinds
        UserDataHolder.ItemListUnopenedParts.Synchronize();
        icons.ForEach(SetOpened);
        // Waits for the new parts, so that the count in updateViewItem includes them. They were
        // marked above, hence flag_set_dirty is false.
        MenuUtility.WaitSynchronizeItem(m_scene_object, CATEGORY_PARTS, flag_set_dirty: false, () => MenuUtility.InstantiateConfirmItemList(
                "TEXT_ID_FINISH_OPEN_PARTS",
                items,
                "TEXT_ID_OK",
                () =>
                {
                    if (this == null)
                        return;
                    updateViewItem();
                    if (m_flag_finish_tutorail)
                        MenuGashaTop.ChangeScene(m_manager);
                },
                text_close: "",
                on_close: null,
                is_won: true
            ));
    }
}
