/*
 * Leads a player battle from its menu through the race to its confirmation and back. SetupPvp
 * checks in a fixed order: a wanted ticket purchase, raced entries to confirm, an entry waiting to
 * start, and last the menu that MenuPvpDetectScene picks. RunToConfirm fills
 * ConfirmedRaceEntryList, which RequestPvpConsentRace empties on the next pass. After a
 * confirmation StartPvpAnew replaces the MenuPvpManager and runs SetupPvp again, so state must not
 * be kept in the old one.
 */
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// Battles against other players' machines are closed by their own command. The mode itself says which of its screens comes next.
public sealed partial class MenuRaceSelectManageScene
{
    internal void SetupPvp()
    {
        MenuPvpManager battles = m_manager.menuPvpManager ??= new MenuPvpManager(m_manager);
        if (battles.pvpResultManager is { buyRevengeTicketFlg: true } result)
        {
            // Reset before leaving for the shop, otherwise the next pass would go there again.
            result.SetBuyRevengeTicketFlg(false);
            MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Pvp, prev_manager: null);
        }
        else if (!RequestPvpConsentRace(battles))
        {
            if (m_manager.WaitingStartRaceEntryList is { Count: > 0 })
                ToRacePvp();
            else
                ToPvpMenu(battles);
        }
    }

    private bool RequestPvpConsentRace(MenuPvpManager battles)
    {
        // False means there is nothing to confirm and SetupPvp goes on; true means the callback
        // decides the next step.
        if (m_manager.ConfirmedRaceResult is not null || m_manager.ConfirmedRaceEntryList is not { Count: > 0 } entries)
            return false;
        m_manager.RequestPvpRaceConsentRace(
            battles.pvpInfoManager.currentPvpSeasonId,
            battles.pvpResultManager?.useRevengeTicketFlg == true,
            entries,
            response =>
            {
                // Emptied whatever the answer is. StartPvpAnew comes back through SetupPvp, which
                // would send the same entries again.
                entries.Clear();
                if (response is null)
                {
                    // An error transition is already changing the scene, so a second change must
                    // not be started.
                    if (ErrorTransition.IsInProgress)
                        return;
                    if (battles.pvpResultManager?.useRevengeTicketFlg == true)
                        StartPvpAnew(); // its ticket went on another device: the race's result still waits
                    else
                        changeSceneBack(true);
                }
                else if (battles.pvpResultManager is null or { useRevengeTicketFlg: true })
                    StartPvpAnew();
                else
                {
                    battles.pvpResultManager.SetResponsePvpRaceConsentRace(response);
                    MenuPvpResult.OpenScene(m_scene_object, battles, StartPvpAnew);
                }
            }
        );
        return true;
    }

    /// <summary>Everything may have changed with the result.</summary>
    private void StartPvpAnew()
    {
        m_manager.SceneObject = m_scene_object; // the result's own screen is gone
        m_manager.menuPvpManager = new MenuPvpManager(m_manager);
        SetupPvp();
    }

    private void ToRacePvp()
    {
        if (m_manager.WaitingStartRaceEntryList?.FirstOrDefault() is not { } entry)
        {
            changeSceneBack(true);
            return;
        }
        RunToConfirm(entry);
        // Removed once its race is requested, so each pass takes one waiting entry and the menu
        // follows when none is left.
        m_manager.WaitingStartRaceEntryList.Remove(entry);
    }

    private void ToPvpMenu(MenuPvpManager battles) =>
        new MenuPvpDetectScene(battles).Detect(next =>
        {
            switch (next)
            {
                // The race has to wait for the team's rental list, so ToRacePvp is handed over as
                // the callback. A scene not named here leads home.
                case SceneID.Race:
                    battles.pvpRaceSelectMachineManager.RequestTeamRentalList(update: false, ToRacePvp);
                    break;
                case SceneID.PvpRaceSelectMachine or SceneID.PvpRival or SceneID.PvpTop or SceneID.PvpSeason:
                    SceneStock.GetActiveSceneObject()?.ChangeScene(next, battles);
                    break;
                default:
                    changeSceneBack(true);
                    break;
            }
        });
}
