/*
 * Guides the player from tapping a rival to seeing that rival's details, which costs a ticket the
 * first time. Use picks the way: show at once, send to the shop, confirm for one, or let the
 * player choose between one and all. After a yes, ConsumeTicket sends the scouting request and
 * opens the details. Each way ends in on_answered, and where details are shown it is called
 * through their own callback.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Spends tickets to look into rivals: one, or all at once.</summary>
public sealed class MenuUsePvpRivalDetailTicket(MenuPvpManager pvp_manager, MenuPvpRivalShowDetail show_detail)
{
    public enum UseTicketResult
    {
        Success,
        MoveShop,
        Cancel,
        Failure,
    }

    /// <summary>
    /// The order matters: the first two values match the rows of the selection list, whose index is
    /// cast to this type.
    /// </summary>
    public enum Target
    {
        One,
        All,
        Cancel,
    }

    private MenuPvpRivalManager Rivals => pvp_manager.pvpRivalManager;

    /// <summary>
    /// Offers the choice of all rivals not yet looked into, as far as the tickets reach.
    /// </summary>
    public void UseTicketAboutRivals(PvpRivalInfo? rival, Action<UseTicketResult> on_answered) =>
        Use(rival, Rivals.GetNotUsedRivalDetailUserList(), on_answered);

    /// <summary>
    /// The empty list keeps Use from offering the choice, so this way concerns the given rival
    /// alone.
    /// </summary>
    public void UseTicketAboutSpecificRival(PvpRivalInfo? rival, Action<UseTicketResult> on_answered) => Use(rival, [], on_answered);

    /// <summary>
    /// The order of the tests is the rule: a rival already paid for opens without a ticket, even
    /// when none are left. All at once is offered from two open rivals up and if the tickets cover
    /// them all: with 3 rivals, 2 tickets lead to the single question and 3 tickets to the choice.
    /// </summary>
    private void Use(PvpRivalInfo? rival, List<PvpRivalInfo> all, Action<UseTicketResult> on_answered)
    {
        int tickets = MenuPvpRivalManager.GetGekisouTicketCount();
        if (rival is null)
            on_answered(UseTicketResult.Cancel);
        else if (Rivals.IsUsedRivalDetailTicket(rival.profileId))
            show_detail.ShowRivalMachineDetail(rival, () => on_answered(UseTicketResult.Success));
        else if (tickets < 1)
            LessTicket(rival, on_answered);
        else if (all.Count < 2 || tickets < all.Count)
            ConfirmConsumeTicket(rival, [rival], on_answered);
        else
            ShowSelectTargetDialog(target =>
            {
                if (target == Target.Cancel)
                    on_answered(UseTicketResult.Cancel);
                else
                    ConfirmConsumeTicket(rival, target == Target.All ? all : [rival], on_answered);
            });
    }

    /// <summary>
    /// Row 0 becomes One and row 1 becomes All by the cast; Cancel comes from the cancel button's
    /// own callback.
    /// </summary>
    private static void ShowSelectTargetDialog(Action<Target> on_selected)
    {
        SelectDialog? dialog = MenuUtility.InstantiateSelectTextList(
            TextTable.GetText("TEXT_ID_PVP_SCOUT_DIALOG_TITLE"),
            ["TEXT_ID_PVP_SCOUT_ONE_DIALOG_TITLE", "TEXT_ID_PVP_SCOUT_ALL_DIALOG_TITLE"],
            index => on_selected((Target)index),
            text_main: "",
            on_main: null,
            "TEXT_ID_CANCEL",
            () => on_selected(Target.Cancel)
        );
        // Without the question text the list still works, so only this extra is left out.
        if (TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_PVP_SCOUT_DIALOG_DESCRIPTION", flag_center: true)) is not { } question)
            return;
        dialog?.AddPartsObj(question);
        question.Transform.SetAsFirstSibling(); // asked before the answers
    }

    /// <summary>
    /// One ticket goes for each rival in scouted: 5 owned and 3 rivals show 5 and 2. Use has
    /// already compared tickets and rivals, which keeps the second number from going below 0.
    /// </summary>
    private void ConfirmConsumeTicket(PvpRivalInfo rival, List<PvpRivalInfo> scouted, Action<UseTicketResult> on_answered)
    {
        int owned = MenuPvpRivalManager.GetGekisouTicketCount();
        SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo(
            scouted.Count > 1
                ? TextTable.GetText("TEXT_ID_PVP_SCOUT_ALL_DIALOG_DESCRIPTION", scouted.Count)
                : TextTable.GetText("TEXT_ID_PVP_SCOUT_ONE_DIALOG_DESCRIPTION"),
            yes =>
            {
                if (yes)
                    ConsumeTicket(rival, scouted, on_answered);
                else
                    on_answered(UseTicketResult.Cancel);
            },
            TextTable.GetText("TEXT_ID_PVP_SCOUT_DIALOG_TITLE")
        );
        dialog?.AddPartsObj(
            PossessionLayout.Instantiate(
                new PossessionLayout.Arg("TEXT_ID_POSSESSION", PvpItemId.GekisouTicket, owned, owned - scouted.Count)
            )
        );
    }

    private void ConsumeTicket(PvpRivalInfo rival, List<PvpRivalInfo> scouted, Action<UseTicketResult> on_answered) =>
        Rivals.RequestScout(pvp_manager.pvpInfoManager.currentPvpSeasonId, [.. scouted], is_scouted =>
        {
            // A positive answer is not enough: the tapped rival must now also count as paid for,
            // or the details stay closed and the caller hears Failure.
            if (is_scouted && Rivals.IsUsedRivalDetailTicket(rival.profileId))
                show_detail.ShowRivalMachineDetail(rival, () => on_answered(UseTicketResult.Success));
            else
                on_answered(UseTicketResult.Failure);
        });

    /// <summary>
    /// The callback runs before the scene changes, and the rival is handed on to the shop with the
    /// change.
    /// </summary>
    private static void LessTicket(PvpRivalInfo rival, Action<UseTicketResult> on_answered) =>
        MenuUtility
            .InstantiateMessageBoxYesNo(
                TextTable.GetText("TEXT_ID_PVP_SCOUT_NO_DIALOG_DESCRIPTION"),
                yes =>
                {
                    on_answered(yes ? UseTicketResult.MoveShop : UseTicketResult.Cancel);
                    if (yes)
                        MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Pvp, rival);
                },
                TextTable.GetText("TEXT_ID_PVP_SCOUT_NO_DIALOG_TITLE")
            )
            ?.TakeReturn();
}
