/*
 * Builds the dialog that asks before buying and keeps its figures in step with the chosen number.
 * createShopDialog lays out the question, the name and the icons; createConfirmDialogBuy adds the
 * caution, the possession, the number selector and the cost. The local count is shared: the
 * selector writes it, and ShowPossible and the OK button read it. The prices come from TotalOf and
 * ShortageTotal, the same sums that are checked when the order is made.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// What an offer holds, and the question before buying: how many, what it costs, and whether more would come than one may have.
public sealed partial class CourseItemShopTop
{
    private const int MOST = MenuEditCourseManager.MAX_CAN_PURCHASE_QUANTITY;

    /// <summary>
    /// An offer without items gives an empty name, and the dialog then leaves out that line.
    /// </summary>
    private static string NameOf(CourseShopContents contents) =>
        contents.itemList.FirstOrDefault() is { } first ? MenuUtility.GetItemName(first.itemId) ?? "" : "";

    private void onClickedButtonDetail(int contents_id)
    {
        if (getCourseShopContents(m_select_tab_category, contents_id) is { } contents)
            MenuShopTop.ShowContents(NameOf(contents), contents.itemList);
    }

    /// <summary>
    /// Gives null when no dialog could be made, and the caller has to stop then. The main action is
    /// only handed on here; nothing is bought before the button is pressed.
    /// </summary>
    private static SelectDialog? createShopDialog(CourseShopContents contents, string name, Action on_main)
    {
        if (
            MenuUtility.InstantiateSelectDialog(
                "TEXT_ID_COURSE_EDIT_BUY",
                "TEXT_ID_OK",
                on_main,
                "TEXT_ID_CANCEL",
                on_sub: null,
                flag_button_se: false
            )
            is not { } dialog
        )
            return null;
        dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_COURSE_EDIT_BUY_CONFIRM", flag_center: true)));
        if (name.Length > 0)
            dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(name, flag_center: true)));
        // Each item of the offer gets an icon with its quantity; tools are shown without a number.
        List<TypePlate.IconInfo> icons =
        [
            .. contents.itemList.Select(static item => new TypePlate.IconInfo(
                instance_id: 0,
                item.itemId,
                item.rarity,
                pit: -1,
                upgrade: 0,
                flag_check: false,
                flag_non_active: false,
                ItemID.GetSubCategory(item.itemId) == SUB_CATEGORY_TOOL ? "" : MenuUtility.CountText(item.quantity),
                awakened_rank: -1,
                IconParts.BanType.Invalid
            )),
        ];
        var row = TypePlate.Instantiate(
            new TypePlate.Arg
            {
                InfoList = icons,
                FlagCenter = true,
                OnClickIcon = static (item_id, rarity, icon) =>
                    MenuUtility.OnHoldIconDefault(
                        new MenuUtility.ItemInfo((int)item_id, rarity, flag_check: false) { Icon = icon.GetComponent<IconParts>() }
                    ),
            }
        );
        // Several icons go into a scroll list. A single one, or a row for which no list could be
        // made, is put into the dialog directly.
        if (icons.Count > 1 && row.IsAlive() && ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Small)) is { } list)
        {
            list.AddPlateObj(row.GameObject);
            dialog.AddPartsObj(list);
        }
        else
            dialog.AddPartsObj(row);
        return dialog;
    }

    private void createConfirmDialogBuy(CourseShopContents contents, bool is_shortage)
    {
        // The OK action below captures this variable, not its value, so it buys the number chosen
        // last. Without a selector it stays 1.
        int count = 1;
        string name = is_shortage ? TextTable.GetText("TEXT_ID_COURSE_EDIT_SHORTAGE_COURSE_ITEMS") : NameOf(contents);
        SelectDialog? made = createShopDialog(contents, name, () =>
        {
            if (is_shortage)
                BuyShortage();
            else
                Buy(contents, count);
        });
        if (made is not { } dialog)
            return;
        // Null for a set of several items, which has no single possession to show.
        SimpleItem? only = contents.itemList.Count == 1 ? contents.itemList[0] : null;
        var caution = TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_COURSE_EDIT_BUY_CAUTION", flag_center: true));
        dialog.AddPartsObj(caution);

        // For a price in star coins, the amount owned is looked up under the id of the free ones.
        int currency = contents.consumeItem!.itemId,
            owned_currency = MenuUtility.GetConsumeItemCount(currency is MONEY_STAR_COIN ? MONEY_FREE_STAR_COIN : currency);
        int total = is_shortage ? ShortageTotal : TotalOf(contents, count);
        var cost = SpendCoin.Instantiate(
            new SpendCoin.Arg(
                currency is MONEY_STAR_COIN or MONEY_FREE_STAR_COIN ? "TEXT_ID_CONSUME_STARCOIN" : "TEXT_ID_CONSUME_COIN",
                currency,
                total,
                owned_currency
            )
        );
        // A shortage has its numbers fixed by what is missing, and backgrounds are bought one at a
        // time, so neither gets a selector.
        if (!is_shortage && m_select_tab_category != TabCategory.BackGround)
            AddCount();
        dialog.AddPartsObj(cost);
        // Called once by hand, because the selector reports only changes and the caution and the
        // button must be right from the start.
        ShowPossible(total);

        void AddCount()
        {
            int before = only is null ? 0 : Owned(only.itemId);
            PossessionLayout? possession = only is null
                ? null
                : PossessionLayout.Instantiate(new PossessionLayout.Arg("TEXT_ID_POSSESSION", 0, before, before + only.quantity));
            dialog.AddPartsObj(possession);
            // With room for one or none there is nothing to choose, so only the possession is
            // shown.
            if (Room(contents) is not (> 1 and var most))
                return;
            // Whole offers that the money covers: 250 owned at a price of 100 gives 2. The lower
            // bound of 1 avoids dividing by zero when an offer is free.
            var select = new MultipleSelect.Arg(1, most) { Payable = owned_currency / Math.Max(1, TotalOf(contents, 1)) };
            select.OnChangeValue.AddListener(value =>
            {
                // Has to be set first, since the totals and ShowPossible below read it.
                count = value;
                cost.OrNull()?.SetValue(TotalOf(contents, count), owned_currency);
                if (only is not null)
                    possession.OrNull()?.ChangeInfo("TEXT_ID_POSSESSION", 0, before, before + only.quantity * count);
                ShowPossible(TotalOf(contents, count));
            });
            dialog.AddPartsObj(MultipleSelect.Instantiate(select));
        }

        // A set may hold more than there is room for; then it isn't sold.
        void ShowPossible(int price)
        {
            // One item of quantity 1 is left out, as requestBuycontents has already turned it away
            // at the limit. Otherwise one item over the limit is enough: owning 4 and buying two
            // packs of 3 makes 10, which is held against MOST.
            bool is_too_many =
                only is not { quantity: 1 } && contents.itemList.Exists(item => Owned(item.itemId) + item.quantity * count > MOST);
            caution.OrNull()?.GameObject.SetActive(is_too_many);
            // The main button depends on both conditions, so it is set anew with each change of
            // the number.
            MenuTutorialManager.LookOff(
                dialog.ButtonLayout?.GetMainButtonObject(),
                is_too_many || MenuUtility.GetConsumeItemCount(currency) < price
            );
        }
    }
}
