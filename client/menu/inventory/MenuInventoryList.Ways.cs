/*
 * Finds the way out of the list when the player goes back or leaves by a scene button.
 * OnClickedButtonClose first lets the shared helpers try with the caller's record, then falls back
 * on a choice by list type. Two types don't leave the scene but step back inside it:
 * SubInventoryUnopened to StyleLvOverLimit, and that to InventoryQiv.
 */
namespace Tavrin.Client.Menu;

// Back to where the player came from, with the caller's own record.
public sealed partial class MenuInventoryList
{
    public void OnClickedButtonClose()
    {
        // A helper that returns true has dealt with the return, hence the empty branch. The ||
        // matters: the second isn't tried after the first succeeds. SubInventoryUnopened skips
        // both, as its way back lies within this list.
        if (
            m_select_item_type is not ListType.SubInventoryUnopened
            && (
                WaysOfParts.Return(m_prev_manager)
                || WorkshopRoads.ReturnFromWrappedParts(m_manager, m_select_item_type, m_prev_manager, m_default_select_category)
            )
        ) { }
        else
            switch (m_select_item_type)
            {
                // Taken if the player came from moving parts between places; with any other record
                // InventoryQiv goes to the default, the inventory's top.
                case ListType.InventoryQiv when m_prev_manager is MenuInventoryGarageTop.MoveInfo move:
                    MenuInventoryGarageTop.ChangeScene(m_manager, move);
                    break;
                case ListType.InventoryGarageOut or ListType.InventoryGarageIn:
                    MenuInventoryGarageTop.ChangeScene(m_manager, m_prev_manager as MenuInventoryGarageTop.MoveInfo);
                    break;
                case ListType.TeamRentalBodySelectItem:
                    MenuTeamRentalBodySelectItem.ChangeScene(m_prev_manager as MenuTeamRentalBodyManager);
                    break;
                case ListType.OpenQiv:
                    PitBoxScene.ChangeScene(m_manager);
                    break;
                case ListType.StyleLvOverLimit:
                    changeListType(ListType.InventoryQiv);
                    break;
                case ListType.SubInventoryUnopened:
                    changeListType(ListType.StyleLvOverLimit);
                    break;
                default:
                    MenuInventoryTop.ChangeScene(m_manager);
                    break;
            }
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
    }

    /// <summary>A build that isn't kept yet is asked for; a choice of a second body ends.</summary>
    private void onPrevClickedChangeSceneButton(Action<bool> on_finished)
    {
        (
            (m_prev_manager as MenuVisualBodySelectItem.Argument)?.visual_body_manager
            ?? (m_prev_manager as MenuDressUpSelectItem.ParamInfo)?.VBManager
        )?.ExitEditVisualBody(null);
        // The manager gets to ask and answers through on_finished. Without one the change simply
        // goes ahead.
        if (m_manager is { } manager)
            manager.OnPrevClickedChangeSceneButton(on_finished, "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP");
        else
            on_finished(true);
    }
}
