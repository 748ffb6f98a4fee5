/*
 * Answers the race's result screen from what the rival, result and tutorial managers already hold.
 * It owns one revenge ticket, which PrepareResult initialises and AskForRevenge uses, so the
 * preparation comes first. A revenge is carried on through the callbacks that the screen hands in.
 */
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

// What the race's result asks of the battle.
public sealed partial class MenuPvpManager : IRaceBattle
{
    private const int FIRST_WIN = 4008500,
        FIRST_DEFEAT = 4008600,
        REVENGE_BUTTON = 100200;
    private readonly MenuPvpUseRevengelTicket m_revenge_ticket = new();

    bool IRaceBattle.HasResult => pvpResultManager.responseRaceResultInfo is not null;
    int IRaceBattle.WinsInRow => pvpResultManager.resultWinsCount;

    void IRaceBattle.PrepareResult(Action on_ready) => m_revenge_ticket.Initialize(this, () =>
        {
            pvpResultManager.SetInRaceSkip(false);
            on_ready();
        });

    bool IRaceBattle.IsMachineKnown(string profile_id) => pvpRivalManager.IsUsedRivalDetailTicket(profile_id);

    /// <summary>
    /// False when no detail of this rival is held, or when no window came up.
    /// </summary>
    bool IRaceBattle.OpenMachine(string profile_id, Action on_closed) =>
        pvpRivalManager.GetRivalDetail(profile_id) is { } rival
        && MenuUtility.InstantiateRaceMachineDetailPvpRival(rival, on_closed) is not null;

    /// <summary>
    /// One cleared tutorial is enough: with FIRST_WIN cleared and FIRST_DEFEAT not, this is false.
    /// </summary>
    bool IRaceBattle.NeedsLesson => !MenuTutorialManager.CheckClear(FIRST_WIN) && !MenuTutorialManager.CheckClear(FIRST_DEFEAT);

    /// <summary>
    /// The button is looked up only when the tutorial asks for its id, so it may appear after this
    /// call.
    /// </summary>
    void IRaceBattle.Teach(bool has_won, Func<Button?> find_revenge_key, Action<bool> on_finished) =>
        MenuTutorialManager.executeTutorial(
            id => id == REVENGE_BUTTON ? find_revenge_key().OrNull()?.GameObject : null,
            has_won ? Footer.SceneNameParam.PVP_WIN : Footer.SceneNameParam.PVP_LOSE,
            on_finished
        );

    void IRaceBattle.AskForRevenge(Action on_agreed) =>
        m_revenge_ticket.UseTicket(answer =>
        {
            // A move to the shop counts as agreement too; after other answers on_agreed isn't
            // called.
            if (answer is MenuPvpUseRevengelTicket.UseTicketResult.Success or MenuPvpUseRevengelTicket.UseTicketResult.MoveShop)
                on_agreed();
        });
}
