/*
 * Carries a draw from the question to the stored result. RequestExecute records the choice, asks
 * the player and, after a yes, sends either the normal or the tutorial request; both store what
 * came through KeepResult and then tell the caller through on_recieved. A normal draw marks the
 * player's lists as outdated at once, whereas a tutorial draw leaves that to
 * RequestTutorialDecision. The senders read the choice from the manager's properties, so it has to
 * be set before they run.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The draw itself: asked, sent, kept.
public sealed partial class MenuGashaManager
{
    /// <param name="on_recieved">Has it drawn? If not, the server's error code, or 1.</param>
    public void RequestExecute(int campaign_id, LotteryExecData? option, Action<bool, int>? on_recieved)
    {
        // Refusals, here and below, also go through on_recieved, so that a waiting caller hears of
        // them.
        if (option is null || campaign_id < 0)
        {
            on_recieved.SafeInvoke(false, ErrorCode.ERROR_RESULT);
            return;
        }
        // Stored before the lookup, because GetSelectLottery searches by this id. The choice stays
        // even if the campaign isn't found or the player says no.
        SelectCampaignId = campaign_id;
        SelectLotteryExecData = option;
        if (GetSelectLottery() is not { } lottery)
        {
            on_recieved.SafeInvoke(false, ErrorCode.ERROR_RESULT);
            return;
        }
        bool is_tutorial = lottery.lotteryType == LOTTERY_TYPE_TUTORIAL;
        // A tutorial draw asks differently once GashaResult holds an earlier one. For the others a
        // missing price and a quantity of 0 both lead to the question for a free draw.
        string name = TextTable.GetText($"TEXT_ID_GASHA_NAME_{campaign_id}"),
            question = is_tutorial
                ? GashaResult is null
                    ? "TEXT_ID_CONFIRM_TUTORIAL_GASHA"
                    : "TEXT_ID_CONFIRM_TUTORIAL_GASHA_AGAIN"
                : option.consumeItem is not { quantity: >= 1 } price
                    ? TextTable.GetText("TEXT_ID_CONFIRML_GASHA_COST_0", name)
                    : TextTable.GetText(
                        "TEXT_ID_CONFIRM_GASHA",
                        MenuUtility.GetItemName(price.itemId),
                        price.quantity.ToCommaString(),
                        option.execCount,
                        name
                    );
        // The message stays empty because the question is added below as a part of its own.
        SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo(
            message: "",
            yes =>
            {
                if (!yes)
                {
                    on_recieved.SafeInvoke(false, ErrorCode.ERROR_RESULT);
                    return;
                }
                // Tested after the yes, as the campaign can end while the box is open. An end time
                // equal to now already counts as over; tutorial draws have no such check.
                if (!is_tutorial && lottery.endTime <= TimeUtility.GetNowUnixTime())
                {
                    // Other parts are featured now: the player has to see them first.
                    MenuUtility.InstantiateMessageBoxOk(
                        "TEXT_ID_GASHA_LIST_UPDATE",
                        () => on_recieved.SafeInvoke(false, ErrorCode.GAME_LOTTERY_INVALID_REQUEST),
                        flag_error_se: true
                    );
                    return;
                }
                if (is_tutorial)
                    ExecuteTutorialDraw(on_recieved);
                else
                    Execute(on_recieved);
                MenuTutorialManager.DestoryArrow();
                SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
            },
            GetGashaTypeName()
        );
        if (QuestionLayout.Instantiate(question) is { } asked)
        {
            // Shown only where something is really paid, so neither for the tutorial nor for a
            // free draw.
            if (!is_tutorial && option.consumeItem is { quantity: >= 1 } cost)
                asked.ShowCost(cost.itemId, cost.quantity, cost.quantity);
            dialog.OrNull()?.AddPartsObj(asked);
            asked.Transform.SetAsFirstSibling(); // before the box's own space
        }
        // A paid draw outside the tutorial is left without TakeReturn.
        if (is_tutorial || option.consumeItem is not { quantity: >= 1 })
            dialog.OrNull()?.TakeReturn();
        if (MenuTutorialManager.GetActiveTutorialId() > 0)
            ShowWhereToTap(dialog);
    }

    /// <summary>
    /// Only the yes key is handed over as the arrow's target; for any other button id the target is
    /// null, and position and type go through unchanged.
    /// </summary>
    private static void ShowWhereToTap(SelectDialog? dialog) =>
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_pos, arrow_type, _) =>
                MenuTutorialManager.InstantiateViewArrowObject(
                    button_id == Definitions.Button.FUNC_YES ? dialog.OrNull()?.GetButtonObject(button_id) : null,
                    arrow_pos,
                    arrow_type
                ),
            dialog,
            Footer.SceneNameParam.LotteryDialog
        );

    /// <summary>
    /// Needs SelectLotteryExecData, which RequestExecute has set by then. Limit and price are sent
    /// as the chosen option states them, with 0 for a missing price.
    /// </summary>
    private void Execute(Action<bool, int>? on_recieved) =>
        m_requests.Send(
            SceneObject,
            Api.LotteryExecute,
            new()
            {
                campaignId = SelectCampaignId,
                campaignInfoId = SelectLotteryExecData!.campaignInfoId,
                execLimitType = SelectLotteryExecData.execLimitType,
                execLimit = SelectLotteryExecData.execLimit,
                consumeItemQuantity = SelectLotteryExecData.consumeItem?.quantity ?? 0,
            },
            (answer, code) =>
            {
                if (answer is not null)
                {
                    // Noted before on_recieved runs, so the mark is already set when the caller
                    // goes on.
                    RememberOpenDraw(true);
                    // Has to come before SetDirtyResult, which goes through GashaResult and would
                    // otherwise mark the items of the draw before.
                    KeepResult(answer.addItemList, answer.bonusItemList);
                    SetDirtyResult();
                    // Marks the currency of each option in the campaign, not just the one paid
                    // with.
                    foreach (LotteryExecData? option in GetSelectLottery()?.execList ?? [])
                        if (option?.consumeItem is { } price)
                            MenuUtility.SetDirty(price.itemId);
                    UserDataHolder.ItemListMoney.SetDirty();
                    UserDataHolder.ItemListMoney.Synchronize();
                }
                on_recieved.SafeInvoke(answer is not null, code);
            }
        );

    /// <summary>
    /// Keeps the result but marks no list as outdated, because the player may still draw again. A
    /// repeated draw simply replaces the stored items.
    /// </summary>
    private void ExecuteTutorialDraw(Action<bool, int>? on_recieved) =>
        m_requests.Send(
            SceneObject,
            Api.TutorialLotteryExecute,
            new() { campaignId = SelectCampaignId, campaignInfoId = SelectLotteryExecData!.campaignInfoId },
            (answer, code) =>
            {
                if (answer is not null)
                    KeepResult(answer.addItemList, answer.bonusItemList);
                on_recieved.SafeInvoke(answer is not null, code);
            }
        );

    /// <summary>The first draw can be repeated until the player keeps one.</summary>
    public void RequestTutorialDecision(Action<bool>? on_recieved)
    {
        if (SelectLotteryExecData is null)
        {
            on_recieved.SafeInvoke(false);
            return;
        }
        m_requests.Send(
            SceneObject,
            Api.TutorialLotteryDecision,
            new() { campaignId = SelectCampaignId, campaignInfoId = SelectLotteryExecData.campaignInfoId },
            answer =>
            {
                // Works on the items of the last tutorial draw, which are still in GashaResult.
                if (answer is not null)
                    SetDirtyResult();
                on_recieved.SafeInvoke(answer is not null);
            }
        );
    }

    internal static void RememberOpenDraw(bool is_open)
    {
        // Writes only when the value differs. Without an instance the left side is null, which
        // differs from both true and false, so Change is called then too.
        if (LocalData.GetInstance()?.HasOpenDraw != is_open)
            LocalData.Change(settings => settings.HasOpenDraw = is_open);
    }

    private void KeepResult(List<NewItem> items, List<SimpleItem> bonus)
    {
        GashaResult = items;
        GashaBonus = bonus;
        GashaShutterIDs ??= [];
        GashaShutterIDs.Clear();
        // Gives one 0 per item, so three items make [0, 0, 0]; the ids must stay as many as the
        // items, in the same order. The list is emptied and filled again, not replaced.
        GashaShutterIDs.AddRange(new int[items.Count]);
    }
}
