/*
 * Builds the dialogs that list items for confirmation or as rewards, and turns items into the icon
 * data shown in them. InstantiateRewardList prepares a reward and hands it to
 * InstantiateConfirmItemList, which makes a list of icons and opens one dialog over it. That icon
 * list is the shared state: AddPage takes out what it puts on a page, and the answer handlers look
 * at what is left to choose between turning the page and closing. The GetItemIconInfoList
 * overloads supply the icons and put money behind the other items.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Items to be confirmed or received. As a reward, name plates and trophies have a page each.
public static partial class MenuUtility
{
    /// <summary>
    /// OfType drops null entries and a null list counts as empty, which leaves a dialog with the
    /// message alone. Just id, rarity and quantity are set on the copies. is_won keeps its default,
    /// so the reward look depends on dialog_type here.
    /// </summary>
    public static SelectDialog? InstantiateConfirmItemList(
        string message,
        List<SimpleItem?>? item_list,
        string text_main,
        Action? on_main,
        string text_close,
        Action? on_close,
        SelectDialog.DialogType dialog_type = SelectDialog.DialogType.Normal,
        string title = "",
        RectTransform? parent = null
    ) =>
        InstantiateConfirmItemList(
            message,
            [
                .. (item_list ?? [])
                    .OfType<SimpleItem>()
                    .Select(item => new Item
                    {
                        itemId = item.itemId,
                        rarity = item.rarity,
                        quantity = item.quantity,
                    }),
            ],
            text_main,
            on_main,
            text_close,
            on_close,
            dialog_type,
            title,
            parent
        );

    /// <summary>
    /// The buttons don't close the dialog by themselves, as flag_button_auto_close is false; Answer
    /// decides. The caller's callback is handed to Close by the press that finds no icons left, so
    /// a press on an earlier page just leads to the next one. parts_pit_list runs parallel to
    /// item_list.
    /// </summary>
    public static SelectDialog? InstantiateConfirmItemList(
        string message,
        List<Item> item_list,
        string text_main,
        Action? on_main,
        string text_close,
        Action? on_close,
        SelectDialog.DialogType dialog_type = SelectDialog.DialogType.Normal,
        string title = "",
        RectTransform? parent = null,
        List<int>? parts_pit_list = null,
        bool is_won = false
    )
    {
        List<TypePlate.IconInfo> icons = GetItemIconInfoList(item_list, parts_pit_list);
        is_won |= dialog_type == SelectDialog.DialogType.Reward;
        // Settled once, before AddPage takes icons out of the list. Dialogs of other types show
        // everything on one page, plates and trophies included.
        bool is_paged = dialog_type == SelectDialog.DialogType.Reward && icons.Exists(IsShownAlone);
        // Declared ahead of the call because the button lambdas capture it. They read the variable
        // when a button is pressed, after it has been assigned.
        SelectDialog? dialog = null;
        dialog = InstantiateSelectDialog(
            title,
            text_main,
            () => Answer(on_main, closes_first: false),
            text_close,
            () => Answer(on_close, closes_first: true),
            dialog_type,
            parent,
            flag_button_se: true,
            flag_button_auto_close: false
        );
        if (dialog is null)
            return null;
        if (is_won)
            dialog.ShowLight();
        AddPage(dialog, message, icons, is_paged, is_won);
        // The first page's layout waits for OnOpened, later ones are played by NextPage. A page
        // without a RewardLayout has nothing to play.
        dialog.OnOpened.AddListener(() => dialog.OrNull()?.GetComponentInChildren<RewardLayout>()?.Play());
        return dialog;

        // The answer counts when the last page has been seen.
        void Answer(Action? answered, bool closes_first)
        {
            if (!dialog.IsAlive())
                return;
            // Example: coins, two plates and three trophies make four pages: the coins, each
            // plate, then the trophies together. After the third page the trophies are still in
            // icons, so a press turns the page; after the fourth the list is empty and the press
            // closes the dialog with that button's callback.
            if (icons.Count == 0)
                dialog.Close(answered);
            else if (closes_first)
                dialog.StartCloseAnimation(NextPage);
            else
                NextPage();
        }

        void NextPage()
        {
            // This can run as the callback of the closing animation, when the check made in Answer
            // is already out of date.
            if (!dialog.IsAlive())
                return;
            if (is_paged)
                SoundUtility.PlayMenuSE(OutGame_SE.Home_Getting_Reward); // trophies and name plates are prizes, too
            dialog.StartOpenAnimation();
            dialog.RemovePartsAll();
            // The new parts are added in a later callback, and the dialog may be gone by then,
            // hence another check. Play goes to the first RewardLayout found in the dialog, so
            // that of the old page must have been removed before.
            WaitCount(1, () =>
            {
                if (!dialog.IsAlive())
                    return;
                AddPage(dialog, message, icons, is_paged, is_won);
                dialog.GetComponentInChildren<RewardLayout>()?.Play();
            });
        }
    }

    /// <summary>
    /// Up to 12 won items go into a RewardLayout; a 13th sends them all to the plain plate or the
    /// scroll list. The page for several trophies isn't held to this.
    /// </summary>
    private const int MOST_IN_VIEW = 12;

    private static bool IsMyPlate(TypePlate.IconInfo icon) => ItemID.GetSubCategory(icon.item_id) == SUB_CATEGORY_KEY_ITEM_MY_PLATE;

    /// <summary>
    /// Decides both whether a reward is paged and what is kept back from its first page. AddPage
    /// treats what is shown alone and isn't a plate as a trophy, so another sub-category here needs
    /// a branch there.
    /// </summary>
    private static bool IsShownAlone(TypePlate.IconInfo icon) =>
        ItemID.GetSubCategory(icon.item_id) is SUB_CATEGORY_KEY_ITEM_MY_PLATE or SUB_CATEGORY_KEY_ITEM_TROPHY;

    /// <summary>Takes what it shows out of the list.</summary>
    private static void AddPage(SelectDialog dialog, string message, List<TypePlate.IconInfo> icons, bool is_paged, bool is_won)
    {
        // Answer turns the page only while icons remain, so this serves a dialog opened without
        // items.
        if (icons.Count == 0)
        {
            AddMessage(dialog, message);
            return;
        }
        // A new list in both cases: icons is changed below, while shown is handed on to the
        // layouts.
        List<TypePlate.IconInfo> shown = is_paged ? [.. icons.Where(icon => !IsShownAlone(icon))] : [.. icons];
        // Once the plates are through, two or more trophies share one page, lowest id first. A
        // single one goes on to the next branch.
        if (shown.Count == 0 && icons.Count > 1 && !icons.Exists(IsMyPlate))
        {
            dialog.AddPartsObj(RewardLayout.Instantiate("TEXT_ID_GAIN_TROPHIES", [.. icons.OrderBy(static icon => icon.item_id)]));
            icons.Clear();
            return;
        }
        if (shown.Count == 0)
        {
            // false sorts before true, so plates come ahead of trophies, each by ascending id:
            // plates 7 and 3 with trophy 1 are taken as 3, 7, 1.
            TypePlate.IconInfo next = icons.OrderBy(icon => !IsMyPlate(icon)).ThenBy(icon => icon.item_id).First();
            icons.Remove(next);
            TextLayout? text = AddMessage(dialog, message);
            dialog.AddPartsObj(
                IsMyPlate(next)
                    ? RewardMyPlate.Instantiate(new RewardMyPlate.Arg(next.item_id, Parent: null))
                    : RewardTrophy.Instantiate(new RewardTrophy.Arg(next.item_id, Parent: null)) as Component
            );
            // The caller's message gives way to a text for the prize. It was added before the
            // picture to keep that order of parts, and may be null.
            text?.ChangeText(IsMyPlate(next) ? "TEXT_ID_GAIN_MYPLATE" : "TEXT_ID_GAIN_TROPHY");
            return;
        }
        // Without paging the condition holds for every icon and the list ends empty, so the first
        // answer closes. With paging, plates and trophies stay for later pages.
        icons.RemoveAll(icon => !is_paged || !IsShownAlone(icon));
        // RewardLayout takes the message itself, so AddMessage is left out on this path.
        if ((is_won || is_paged) && shown.Count <= MOST_IN_VIEW)
        {
            dialog.AddPartsObj(RewardLayout.Instantiate(message, shown));
            return;
        }
        AddMessage(dialog, message);
        // Up to LineItemMaxItem icons go on one centred plate, more into a scroll list. If that
        // list can't be made, the message stands alone.
        if (shown.Count <= ScrollList.LineItemMaxItem)
            dialog.AddPartsObj(TypePlate.Instantiate(new TypePlate.Arg { InfoList = shown, FlagCenter = true }));
        else if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large, null, flag_reuse_scroll: true)) is { } list)
        {
            dialog.AddPartsObj(list);
            list.AddIconList(shown);
            TouchAnywhere.Add(list.GameObject, static () => { }); // who looks through it doesn't mean to close the window
        }
    }

    /// <summary>Nothing is shown for no rewards, and nobody called.</summary>
    public static SelectDialog? InstantiateRewardList(
        List<SimpleItem>? reward_item_list,
        Action? on_ok_button,
        SelectDialog.DialogType dialog_type = SelectDialog.DialogType.Normal,
        RectTransform? parent = null,
        string message = "",
        string title = ""
    )
    {
        // Covers null and empty alike. The entries themselves must not be null, since their ids
        // are read directly.
        if (reward_item_list is not { Count: > 0 })
            return null;
        if (title.Length == 0)
            title = "TEXT_ID_UI_REWARD";
        reward_item_list.ForEach(SetDirtyForItem);
        // Paging depends on the Reward type, so a single trophy or plate overrides what the caller
        // chose.
        if (
            reward_item_list.Exists(item =>
                ItemID.GetSubCategory(item.itemId) is SUB_CATEGORY_KEY_ITEM_TROPHY or SUB_CATEGORY_KEY_ITEM_MY_PLATE
            )
        )
            dialog_type = SelectDialog.DialogType.Reward;
        // The elements are of type Item, which picks the overload with is_won; that gives the
        // light and the reward layout to a Normal dialog, too.
        SelectDialog? dialog = InstantiateConfirmItemList(
            message,
            [
                .. AddUp(reward_item_list)
                    .Select(static item => new Item
                    {
                        itemId = item.itemId,
                        rarity = item.rarity,
                        quantity = item.quantity,
                    }),
            ],
            TextTable.GetText("TEXT_ID_OK"),
            on_ok_button,
            text_close: "",
            on_close: null,
            dialog_type,
            title,
            parent,
            is_won: true
        );
        dialog?.TakeAnyTouch();
        return dialog;
    }

    /// <summary>What came in several lots stands there once; parts, whose icons have no number, each for itself.</summary>
    internal static IEnumerable<SimpleItem> AddUp(List<SimpleItem> rewards) =>
        rewards
            .GroupBy(static item => (item.itemId, item.rarity))
            .SelectMany(static same =>
                ItemID.GetCategory(same.Key.itemId) == CATEGORY_PARTS
                    ? same
                    : (IEnumerable<SimpleItem>)
                        [
                            new()
                            {
                                // Lots of 2 and 3 with the same id and rarity become one entry of
                                // 5 in the place of the first; with different rarities they stay
                                // two. Sum throws if the total overflows an int.
                                itemId = same.Key.itemId,
                                rarity = same.Key.rarity,
                                quantity = same.Sum(static item => item.quantity),
                            },
                        ]
            );

    /// <summary>
    /// Pits are matched by position, and items beyond the end of the list, or without a list, get
    /// -1: three items with pits [4] get 4, -1, -1.
    /// </summary>
    public static List<TypePlate.IconInfo> GetItemIconInfoList(List<Item> item_list, List<int>? parts_pit_list)
    {
        List<ItemInfo> infos =
        [
            .. item_list.Select(
                (item, i) =>
                    new ItemInfo(
                        item.instanceItemId,
                        item.itemId,
                        item.rarity,
                        i < parts_pit_list?.Count ? parts_pit_list[i] : -1,
                        GetAwakenedSkillRank(item),
                        flag_check: false
                    )
            ),
        ];
        return GetItemIconInfoList(infos, [.. item_list.Select(item => item.quantity)], flag_non_active: false);
    }

    public static List<TypePlate.IconInfo> GetItemIconInfoList(List<ItemInfo> infos, List<int>? quantity_list) =>
        GetItemIconInfoList(infos, quantity_list, flag_non_active: false);

    public static List<TypePlate.IconInfo> GetItemIconInfoList(List<ItemInfo> infos, bool flag_non_active) =>
        GetItemIconInfoList(infos, quantity_list: null, flag_non_active);

    /// <summary>Money of one kind becomes one icon at the end.</summary>
    public static List<TypePlate.IconInfo> GetItemIconInfoList(List<ItemInfo>? infos, List<int>? quantity_list, bool flag_non_active)
    {
        List<TypePlate.IconInfo> icons = [];
        // Money is joined by id alone, keeps the rarity of its first lot and is appended after the
        // loop. 100 of a currency, a part and 50 more of that currency give the part, then one
        // icon for 150.
        List<(int id, int rarity, int quantity)> money = [];
        for (int i = 0; i < (infos?.Count ?? 0); i++)
        {
            ItemInfo info = infos![i];
            // A missing or shorter quantity list counts as 0 for the items it doesn't reach.
            int quantity = i < quantity_list?.Count ? quantity_list[i] : 0,
                category = ItemID.GetCategory(info.ItemId),
                known = money.FindIndex(m => m.id == info.ItemId);
            // Parts keep their pit and get no count text; other goods get a count and -1 for the
            // pit.
            if (category == CATEGORY_PARTS)
                icons.Add(
                    new(
                        info.InstanceId,
                        info.ItemId,
                        info.Rarity,
                        info.Pit,
                        upgrade: 0,
                        flag_check: false,
                        flag_non_active,
                        text: "",
                        info.Awakenedrank,
                        info.Ban
                    )
                );
            else if (category != CATEGORY_MONEY)
                icons.Add(
                    new(
                        info.InstanceId,
                        info.ItemId,
                        info.Rarity,
                        pit: -1,
                        upgrade: 0,
                        flag_check: false,
                        flag_non_active,
                        CountText(quantity),
                        info.Awakenedrank,
                        info.Ban
                    )
                );
            else if (known < 0)
                money.Add((info.ItemId, info.Rarity, quantity));
            else
                money[known] = money[known] with { quantity = money[known].quantity + quantity };
        }
        return
        [
            .. icons,
            .. money.Select(m => new TypePlate.IconInfo(
                instance_id: 0,
                m.id,
                m.rarity,
                pit: -1,
                upgrade: 0,
                flag_check: false,
                flag_non_active,
                CountText(m.quantity),
                awakened_rank: 0,
                IconParts.BanType.Invalid
            )),
        ];
    }

    /// <summary>
    /// Same order as above, goods first and then money joined by id, but parts get no special
    /// treatment: their quantity goes through CountText like that of other goods. Null entries are
    /// skipped, and a null list gives no icons.
    /// </summary>
    public static List<TypePlate.IconInfo> GetItemIconInfoList(List<SimpleItem?>? items)
    {
        List<SimpleItem> present = [.. (items ?? []).OfType<SimpleItem>()];
        IEnumerable<(int id, int rarity, int quantity)> goods = present
            .Where(item => ItemID.GetCategory(item.itemId) != CATEGORY_MONEY)
            .Select(item => (item.itemId, item.rarity, item.quantity));
        IEnumerable<(int id, int rarity, int quantity)> money = present
            .Where(item => ItemID.GetCategory(item.itemId) == CATEGORY_MONEY)
            .GroupBy(item => item.itemId)
            .Select(same => (same.Key, same.First().rarity, same.Sum(item => item.quantity)));
        return
        [
            .. goods
                .Concat(money)
                .Select(item => new TypePlate.IconInfo(
                    instance_id: 0,
                    item.id,
                    item.rarity,
                    pit: -1,
                    upgrade: 0,
                    flag_check: false,
                    flag_non_active: false,
                    CountText(item.quantity),
                    awakened_rank: 0,
                    IconParts.BanType.Invalid
                )),
        ];
    }
}
