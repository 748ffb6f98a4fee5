/*
 * Builds the shop's dialogs on one base: createDialog makes the dialog with its message and icons,
 * and the callers then append lines for possession, cost, quantity or a checkbox, which stand in
 * the order they were added. Answers come back through callbacks, while the returned dialog, or
 * null when none was made, only lets a caller hold on to it. The counts of what the player owns
 * are read from user data while a dialog is being built. The purchase itself is left to the
 * callbacks.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// What a purchase gives, how many, and whether the player is sure. Other shops use these dialogs with their own records.
public sealed partial class MenuShopTop
{
    private const string TITLE = "TEXT_ID_SHOP";

    /// <summary>What an offer gives: a list, or the page of the only thing in it.</summary>
    public static void ShowContents(string title, List<SimpleItem>? items)
    {
        // The pattern needs exactly one entry with a quantity of 1. Two of the same item, or a
        // set, go to the list; null matches nothing, and createDialog then shows nothing.
        if (items is [{ quantity: 1 } only] && MenuInventoryInfo.CheckEnableInventoryInfoItem(only.itemId))
            MenuUtility.OnHoldIconDefault(new MenuUtility.ItemInfo(only.itemId, only.rarity, flag_check: false));
        else
            createDialog(items, 1, title, message: "", "TEXT_ID_OK", text_sub: "", on_main: null, on_sub: null, (id, rarity, icon) =>
                MenuUtility.OnHoldIconDefault(
                    new MenuUtility.ItemInfo((int)id, rarity, flag_check: false) { Icon = icon.GetComponent<IconParts>() }
                )
            );
    }

    /// <summary>How many? The call gets the number once the player has chosen it and can pay; at once when there is only one to
    /// have.</summary>
    public static SelectDialog? CreateMultiBuyDialog(
        string title,
        List<SimpleItem>? itemList,
        SimpleItem? consumeItem,
        int max,
        int count,
        Action<int>? on_execute
    )
    {
        // Returns without calling on_execute, unlike the next case, so here null means that no
        // number will follow.
        if (itemList is null || consumeItem is null)
            return null;
        if (max < 2)
        {
            // A max of 1 or less leaves nothing to choose, so 1 is reported without a dialog.
            on_execute?.Invoke(1);
            return null;
        }
        // Shared by the picker's listener, which writes it, and OnOk, which reads it. It starts at
        // count, so pressing OK without touching the picker reports count.
        int chosen = count;
        // The icons are built for one purchase (times is 1) and stay so; the cost and possession
        // lines are the parts that follow the chosen number.
        if (
            createDialog(itemList, 1, "TEXT_ID_BUY_MULTI", "TEXT_ID_CONFIRM_BUY_MULTI", "TEXT_ID_OK", "TEXT_ID_CANCEL", OnOk)
            is not { } dialog
        )
            return null;
        var possession = Possession.AddTo(dialog, itemList, count);
        // Payable is how many purchases the player's stock covers: 250 owned at 100 each gives 2.
        // Math.Max keeps a price of 0 from dividing by zero.
        var select = new MultipleSelect.Arg(count, max)
        {
            Payable = MenuUtility.GetConsumeItemCount(consumeItem.itemId) / Math.Max(1, consumeItem.quantity),
        };
        dialog.AddPartsObj(MultipleSelect.Instantiate(select));
        SpendCoin? cost = AddCost(dialog, consumeItem, count);
        // Everything that depends on the number is redone here: at a price of 30, choosing 4 sets
        // the cost to 120. The stock is read afresh, so a change while the dialog stands open
        // shows at the next choice. A further part that depends on the number must be updated here
        // too.
        select.OnChangeValue.AddListener(value =>
        {
            chosen = value;
            cost.OrNull()?.SetValue(consumeItem.quantity * value, MenuUtility.GetConsumeItemCount(consumeItem.itemId));
            MenuUtility.ShowPayable(dialog, consumeItem.itemId, consumeItem.quantity * value);
            possession?.Show(value);
        });
        return dialog;

        void OnOk()
        {
            // The callback handed to the check opens this dialog again with chosen as its starting
            // count, so the player's number isn't lost. on_execute runs only when the check
            // succeeds.
            if (
                MenuUtility.CheckMoneyItemCount(consumeItem.itemId, consumeItem.quantity * chosen, title, () =>
                    CreateMultiBuyDialog(title, itemList, consumeItem, max, chosen, on_execute)
                )
            )
            {
                SoundUtility.PlayMenuSE_NORMALDECIDE(); // the key itself is silent, as where a purchase sounds
                on_execute?.Invoke(chosen);
            }
        }
    }

    /// <param name="on_finished">Buy it? And unwrap its parts at once?</param>
    public static SelectDialog? CreateConfirmDialogBuy(
        string title,
        List<SimpleItem>? itemList,
        SimpleItem? consumeItem,
        int max,
        int count,
        Action<bool, bool>? on_finished
    )
    {
        // The number of kits over all purchases: an entry of 2 kits bought 3 times passes 6. Other
        // items don't count, and a null list gives 0.
        string wait = PitBoxScene.WaitOfKits(
            count
                * (itemList ?? [])
                    .Where(static item => ItemID.GetSubCategory(item.itemId) == SUB_CATEGORY_UNOPENED_KIT)
                    .Sum(static kit => kit.quantity)
        );
        // Unwrapping is offered only if there is no waiting text and at least one item is of the
        // unopened category. opens starts from the saved setting; the checkbox changes this local
        // value, and the setting is written when the purchase goes through.
        bool has_wrapped =
                wait.Length == 0 && itemList?.Exists(static item => ItemID.GetCategory(item.itemId) == CATEGORY_UNOPENED) == true,
            opens = GetLocalDataFlagOpenBoughtParts();
        // A missing price is treated like a dialog that couldn't be made, so both end in the null
        // check below.
        SelectDialog? dialog = consumeItem is null
            ? null
            : createDialog(itemList, count, "TEXT_ID_BUY", "TEXT_ID_CONFIRM_BUY", "TEXT_ID_EXECUTE_BUY", "TEXT_ID_CANCEL", OnExecute, () =>
                on_finished?.Invoke(false, false)
            );
        if (dialog is null)
        {
            // The caller still gets its answer, a refusal, and needn't handle a missing dialog
            // separately.
            on_finished?.Invoke(false, false);
            return null;
        }
        // The null-forgiving marks here and on the next line hold because a null list or a null
        // price has already led to a null dialog.
        Possession.AddTo(dialog, itemList!, count);
        AddCost(dialog, consumeItem!, count);
        if (wait.Length > 0)
            dialog.AddPartsObj(MenuUtility.InstantiateTextLeftLayout(wait));
        if (!has_wrapped)
            return dialog;
        dialog.AddPartsObj(
            CheckBoxLayout.Instantiate(new CheckBoxLayout.Arg("TEXT_ID_BUY_CHECK_BOX_OPEN", Parent: null, opens, value => opens = value))
        );
        return dialog;

        void OnExecute()
        {
            // All three conditions must hold, and they run from left to right: a count of 0 never
            // reaches the money check, and the limit is compared after it. Three purchases at 50
            // ask for 150.
            bool buys =
                count > 0 && MenuUtility.CheckMoneyItemCount(consumeItem!.itemId, count * consumeItem.quantity, title) && max >= count;
            // A cancelled or refused purchase leaves the saved choice as it was.
            if (buys && has_wrapped)
                SaveLocalDataFlagOpenBoughtParts(opens);
            // The second answer can be true only together with the first, so a caller never has to
            // unwrap something that wasn't bought.
            on_finished?.Invoke(buys, buys && has_wrapped && opens);
        }
    }

    /// <summary>
    /// Without local data the answer is false, that is, parts stay wrapped.
    /// </summary>
    public static bool GetLocalDataFlagOpenBoughtParts() => LocalData.GetInstance()?.FlagOpenBoughtParts ?? false;

    public static void SaveLocalDataFlagOpenBoughtParts(bool flag_open)
    {
        // Writes only on a change, so repeated purchases with the same choice don't touch the
        // settings.
        if (GetLocalDataFlagOpenBoughtParts() != flag_open)
            LocalData.Change(settings => settings.FlagOpenBoughtParts = flag_open);
    }

    /// <summary>
    /// Null comes back when there is no list or the dialog can't be made; callers must check before
    /// they append parts. What they append stands below the icons.
    /// </summary>
    private static SelectDialog? createDialog(
        List<SimpleItem>? itemList,
        int times,
        string title,
        string message,
        string text_main,
        string text_sub,
        Action? on_main,
        Action? on_sub = null,
        Action<long, int, GameObject>? on_icon = null
    )
    {
        if (itemList is null)
            return null;
        if (MenuUtility.InstantiateSelectDialog(title, text_main, on_main, text_sub, on_sub, flag_button_se: false) is not { } dialog)
            return null;
        if (message.Length > 0)
        {
            dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(message, flag_center: true)));
            dialog.AddPartsObj(MenuUtility.InstantiateSpacer(Spacer.SpacerType.Large));
        }
        // Null entries are dropped before their fields are read. times affects the quantity text
        // alone, not the number of icons.
        List<TypePlate.IconInfo> icons =
        [
            .. itemList
                .Where(static item => item is not null)
                .Select(item => new TypePlate.IconInfo(
                    instance_id: 0,
                    item.itemId,
                    item.rarity,
                    pit: -1,
                    upgrade: 0,
                    flag_check: false,
                    flag_non_active: false,
                    MenuShopPlate.QuantityText(item, times),
                    awakened_rank: -1,
                    IconParts.BanType.Invalid
                )),
        ];
        var row = TypePlate.Instantiate(
            new TypePlate.Arg
            {
                InfoList = icons,
                FlagCenter = true,
                OnClickIcon = on_icon,
            }
        );
        // A single entry needs no scrolling, and the same direct way serves when the scroll list
        // can't be made, so the icons still appear.
        if (itemList.Count == 1 || ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Small)) is not { } list)
            dialog.AddPartsObj(row);
        else
        {
            if (row != null)
                list.AddPlateObj(row.GameObject);
            dialog.AddPartsObj(list);
        }
        return dialog;
    }

    /// <summary>
    /// Shows the price of count purchases against the player's stock, and marks on the dialog
    /// whether it can be paid. The line is returned so that CreateMultiBuyDialog can rewrite it
    /// when the number changes.
    /// </summary>
    private static SpendCoin? AddCost(SelectDialog dialog, SimpleItem price, int count)
    {
        // Both kinds of star coin share one title; anything that isn't a coin is named after the
        // item itself.
        string title = price.itemId switch
        {
            MONEY_STAR_COIN or MONEY_FREE_STAR_COIN => "TEXT_ID_CONSUME_STARCOIN",
            MONEY_COIN => "TEXT_ID_CONSUME_COIN",
            _ => MenuUtility.GetItemName(price.itemId) ?? "",
        };
        var line = SpendCoin.Instantiate(
            new SpendCoin.Arg(title, price.itemId, price.quantity * count, MenuUtility.GetConsumeItemCount(price.itemId))
        );
        dialog.AddPartsObj(line);
        MenuUtility.ShowPayable(dialog, price.itemId, price.quantity * count);
        return line;
    }

    /// <summary>What the player has of the one thing that is bought, before and after; nothing for sets and for parts that lie open. Of a
    /// wrapped part he also has those that are unwrapped.</summary>
    private sealed record Possession(PossessionLayout Line, SimpleItem Item, int Before, int Each)
    {
        public static Possession? AddTo(SelectDialog dialog, List<SimpleItem> items, int count)
        {
            // One line can't stand for several different things, so a set gets none; a single null
            // entry is treated alike.
            if (items.Count != 1 || items[0] is not { } item)
                return null;
            int each = item.quantity;
            int before;
            switch (ItemID.GetCategory(item.itemId))
            {
                // Wrapped parts are counted as the parts inside. With 2 per package, 3 loose parts
                // and 1 package owned give a before of 5; buying 2 packages makes each 2 and the
                // after value 5 + 2 * 2 = 9.
                case CATEGORY_UNOPENED when ItemID.GetSubCategory(item.itemId) != SUB_CATEGORY_UNOPENED_KIT:
                    int part = MenuUtility.ConvertUnopenedPartsIDtoPartsID(item.itemId),
                        packed = MenuUtility // front and rear wheels lie in one package
                            .GetUnopendItemContentsList(item.itemId, item.rarity)
                            .Where(content => content.itemId == part)
                            .Sum(static content => content.quantity);
                    before = MenuUtility.GetAllPartsCount(part) + MenuUtility.GetAllUnopenedPartsCount(part) * packed;
                    each *= packed;
                    break;
                // Kits come here, because the case above excludes them: they are counted unopened,
                // by id and rarity.
                case CATEGORY_UNOPENED:
                    before = UserDataHolder.ItemListUnopenedParts.GetItemQuantity(item.itemId, item.rarity);
                    break;
                // A range over category numbers, both ends included: a category numbered between
                // them is counted in this way too.
                case >= CATEGORY_CONSUME_ITEM and <= CATEGORY_CUSTOMIZE_ITEM:
                    before = UserDataHolder.ItemList.GetItemQuantity(item.itemId);
                    break;
                default:
                    return null;
            }
            if (
                PossessionLayout.Instantiate(new PossessionLayout.Arg("TEXT_ID_POSSESSION", item.itemId, before, before + each * count))
                is not { } line
            )
                return null;
            dialog.AddPartsObj(line);
            return new Possession(line, item, before, each);
        }

        /// <summary>
        /// Before stays as it was read when the dialog was built; only the second number moves with
        /// count.
        /// </summary>
        public void Show(int count) => Line.OrNull()?.ChangeInfo("TEXT_ID_POSSESSION", Item.itemId, Before, Before + Each * count);
    }
}
