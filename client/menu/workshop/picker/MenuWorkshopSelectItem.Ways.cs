/*
 * Leads away from the picker: forward with the choice, back with the earlier one, or aside to the
 * shop and the inventory. OnClickedButtonDecide goes by m_select_type and either leaves at once or
 * first runs dialogs whose callbacks carry on, as in PassOn and Strengthen. When such a chain ends
 * without success, SeeWhatIsLeft decides between listing anew and returning to the choice of a
 * base. OnClickedButtonClose restores m_default_info before it leaves, so changes made to the
 * selection here are not carried back.
 */
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

// On with what is chosen, or back with what was chosen before.
public sealed partial class MenuWorkshopSelectItem
{
    private const int DECIDE = OutGame_SE.Menu_General_Normal_Decide,
        CANCEL = OutGame_SE.Menu_General_Tap_Cancel;

    /// <summary>Asks before a part becomes the base of a transplant, which replaces what it has.</summary>
    public static void InstantiateConfirmDialogTransplantBase(long instance_id, Action<bool> on_finished) =>
        MenuPitboxManager.CheckConfirmSelectParts(
            MenuPitboxManager.ConfirmType.TransplantBase,
            "TEXT_ID_CONFIRM_DECIDE_TRANSPLANT_BASE",
            instance_id,
            item_id: 0,
            rarity: 0,
            on_finished
        );

    /// <summary>
    /// A case whose condition fails matches nothing, so the touch has no effect. Where a dialog
    /// comes first the sound is played at once, and a later Leave gets none; the direct ways give
    /// the sound to Leave.
    /// </summary>
    public void OnClickedButtonDecide()
    {
        if (m_select_info is not { } info)
            return;
        switch (m_select_type)
        {
            case SelectType.TraditionBase when info.HasBase:
                Leave(MenuWorkshopTraditionMain.ChangeScene(m_manager, info), DECIDE);
                break;
            case SelectType.TraditionConsume when Consumed.Count > 0:
                SoundUtility.PlayMenuSE(DECIDE);
                // PassOn must wait until wrapped bodies are opened, since it works with the parts
                // that came out of them.
                checkConsumeUnopenedParts(PassOn);
                break;
            case SelectType.TransplantBase when info.BaseInstanceId >= 1:
                SoundUtility.PlayMenuSE(DECIDE);
                InstantiateConfirmDialogTransplantBase(info.BaseInstanceId, is_sure =>
                {
                    if (is_sure)
                        Leave(MenuWorkshopTransplantMain.ChangeScene(m_manager, info));
                });
                break;
            case SelectType.TransplantConsume when Consumed.Count > 0:
                Leave(MenuWorkshopTransplantMain.ChangeScene(m_manager, info), DECIDE);
                break;
            case SelectType.AwakeningBase when info.HasBase:
                Leave(MenuWorkshopAwakeningMain.ChangeScene(m_manager, info, status: null), DECIDE);
                break;
            // Besides base and material, the chosen slot of the base must hold something that can
            // be awakened, shown by an id above 0.
            case SelectType.AwakeningConsume
                when info.BaseInstanceId >= 1 && Consumed.Count > 0 && GetAwakeningId(info.BaseInstanceId, 0, info.SelectSlotIndex) > 0:
                SoundUtility.PlayMenuSE(DECIDE);
                Strengthen(info);
                break;
        }
    }

    /// <summary>Confirmation, film, result. The film leads on to the body when it has been closed.</summary>
    private void PassOn() => MenuWorkshopTraditionDialog.OpenScene(m_manager, m_select_info!, result =>
        {
            if (result < 0)
            {
                SeeWhatIsLeft();
                return;
            }
            OpenResult.Begin(
                "TEXT_ID_UI_TRADITION",
                $"{GetItemName(m_select_info!.BaseItemInfo?.SimpleItem?.itemId ?? 0)}: {MenuWorkshopTraditionResult.TextOf(result)}"
            );
            MenuWorkshopTraditionCutin.OpenScene(m_select_info!, m_manager, () =>
            {
                m_workshop_mechanic.OrNull()?.IllustOut(null);
                // The cutin is closed only after the result has been, so it stays open behind it
                // until then.
                MenuWorkshopTraditionResult.OpenScene(result, m_manager, m_select_info!, static () =>
                {
                    OpenResult.End();
                    MenuWorkshopTraditionCutin.CloseScene();
                    MenuMissionTop.CheckBeginnerMissionClear();
                });
            });
        });

    private void Strengthen(SelectInfo info)
    {
        // If the kit check fails, the shop is offered in place of the awakening dialog. The
        // selection goes along to the shop.
        if (!checkConsumeKitCount())
        {
            WorkshopRoads.OfferShop(
                "TEXT_ID_ATTENTION_CONFIRM_AWAKENING_USE_KIT_STRENGTHEN",
                (info.AwakeningConsumeItemList ?? []).Select(static kit => kit.SimpleItem!),
                () => Leave(MenuShopTop.ChangeScene(manager: null, WorkshopRoads.AwakeningShop, info))
            );
            return;
        }
        MenuWorkshopAwakeningDialog.OpenScene(m_manager, info, MenuWorkshopAwakeningDialog.RequestType.Strengthen, is_done =>
        {
            if (!is_done || IsDestroyed)
            {
                SeeWhatIsLeft();
                return;
            }
            // Reads the level by the slot index, so it must come before that index is cleared
            // below. At the top level there is nothing left to strengthen and the screen is left
            // for the awakening main scene, taking the status panel along; below it the picker
            // stays open with a new list.
            if (GetAwakeningLevel(info.BaseInstanceId, 0, info.SelectSlotIndex) >= Definitions.Awakening.MAX_LEVEL)
            {
                info.SelectId = 0;
                WaitCount(1, () =>
                {
                    info.SelectSlotIndex = -1;
                    Leave(MenuWorkshopAwakeningMain.ChangeScene(m_manager, info, m_status));
                });
                return;
            }
            ListAnew();
        });
    }

    /// <summary>
    /// The mark has to be set before the check starts, because SeeWhatIsLeft takes no argument that
    /// would tell a refusal from other endings.
    /// </summary>
    private void SeeWhatIsLeftAfterRefusal()
    {
        m_select_info?.IsRefused = true;
        SeeWhatIsLeft();
    }

    private void SeeWhatIsLeft() =>
        SeeWhatIsLeft(() =>
        {
            // With a base still there the material can be chosen again. Without one the picker is
            // opened anew at the base step with an empty selection; a step other than
            // TraditionConsume leads to AwakeningBase.
            if (m_select_info is { HasBase: true })
                ListAnew();
            else
                Leave(
                    ChangeScene(
                        m_manager,
                        m_select_type == SelectType.TraditionConsume ? SelectType.TraditionBase : SelectType.AwakeningBase,
                        select_info: null,
                        NO_CATEGORY
                    )
                );
        });

    public void OnClickedButtonClose()
    {
        // Restored before the switch, so ClearSelectInfo and the scene changes below work on one
        // and the same earlier selection.
        m_select_info = m_default_info;
        SelectInfo? info = m_select_info;
        switch (m_select_type)
        {
            case SelectType.TraditionConsume:
                // In this step clearing drops the material and keeps base and slot, which the main
                // scene gets back.
                ClearSelectInfo();
                Leave(MenuWorkshopTraditionMain.ChangeScene(m_manager, info), CANCEL);
                break;
            case SelectType.TransplantBase:
                Leave(MenuWorkshopTransplantMain.ChangeScene(m_manager, info), CANCEL);
                break;
            case SelectType.TransplantConsume:
                // Without a base no scene change follows and the picker stays open. The
                // AwakeningConsume case below does the same.
                if (info is { HasBase: true })
                    Leave(MenuWorkshopTransplantMain.ChangeScene(m_manager, info), CANCEL);
                break;
            case SelectType.AwakeningConsume:
                if (info is not { HasBase: true })
                    break;
                info.SelectId = -1;
                Leave(MenuWorkshopAwakeningMain.ChangeScene(m_manager, info, status: null), CANCEL);
                break;
            // TraditionBase and AwakeningBase come here. For them clearing also removes the base,
            // slot and id, so the workshop's top starts without a choice.
            default:
                ClearSelectInfo();
                Leave(MenuWorkshopTop.ChangeScene(m_manager, info), CANCEL);
                break;
        }
    }

    /// <summary>
    /// Decides whether the grid gets the inventory button. The steps must match those in the switch
    /// of OnClickedButtonInventory, or the button would be shown and do nothing.
    /// </summary>
    private bool LeadsToInventory =>
        m_select_type is SelectType.TraditionBase or SelectType.TransplantBase or SelectType.TransplantConsume or SelectType.AwakeningBase;

    /// <summary>To the wrapped parts of this kind, to open some and come back.</summary>
    public void OnClickedButtonInventory()
    {
        (MenuInventoryList.ListType type, int position) = m_select_type switch
        {
            SelectType.TraditionBase => (MenuInventoryList.ListType.Tradition, Definitions.PositionId.BODY),
            SelectType.TransplantBase => (MenuInventoryList.ListType.TransplantBase, ConvertPositionCategoryIndexToPostionId(Tab)),
            SelectType.TransplantConsume => (
                MenuInventoryList.ListType.TransplantConsume,
                ConvertPartsIDtoPositionID(m_select_info?.BaseItemInfo?.SimpleItem?.itemId ?? 0)
            ),
            SelectType.AwakeningBase => (MenuInventoryList.ListType.AwakeningBase, ConvertPositionCategoryIndexToPostionId(Tab)),
            _ => default,
        };
        // Steps without a way to the inventory get position 0 from the default arm and stay here.
        // What goes along is the selection from the opening, without the changes made since.
        if (position > 0)
            Leave(WorkshopRoads.WrappedParts(m_manager, type, position, m_default_info), OutGame_SE.Menu_General_Final_Decide);
    }
}
