/*
 * Fits, removes and saves lights and drivers, which are identified by instance id.
 * changeBodyOption changes only the model; executeBodyOption saves what is fitted and goes back
 * once that is done. Removing is choosing 0 and then saving at once.
 */
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

// Lights and drivers: parts of their own, which come off again and are not used up.
public sealed partial class MenuDressUpSelectItem
{
    /// <param name="instance_id">0 takes the part off.</param>
    /// <returns>The model has it.</returns>
    private bool changeBodyOption(long instance_id)
    {
        if (Builder is not { } builder)
            return false;
        builder.SetParts(Position, GetMachineParts(UserDataHolder.ItemListParts.GetItemDataByInstanceID(instance_id)), out _);
        Look?.ReadBack();
        // An empty position reads as 0, so taking a part off also counts as success. A part the
        // model didn't accept gives false, and the caller keeps its old choice.
        return (builder.GetPartsSetting(Position)?.parts?.instanceId ?? 0) == instance_id;
    }

    private void OnClickedButtonRemove()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (!changeSelectId(0))
            return;
        DressingIcons.CheckOnly(m_select_item, chosen: null);
        updateView();
        executeBodyOption();
    }

    private void executeBodyOption()
    {
        if (m_select_id == m_select_id_backup)
            GoBack();
        else
            BodyOptions.Save(
                m_manager,
                Look,
                Position,
                Builder?.GetPartsSetting(Position)?.parts,
                () =>
                {
                    // Makes the choice the stored one before going back, so IsTrying is false from
                    // then on.
                    m_select_id_backup = m_select_id;
                    if (!IsDestroyed)
                        GoBack();
                },
                on_gone: OnClickedButtonClose
            );
    }

    private void OnClickedButtonInventory()
    {
        // Must come before applyBackupData, which sets m_select_id back to the stored part.
        ParamInfo way_back = WayBack with { Tried = m_select_id };
        applyBackupData();
        MenuInventoryList.ChangeScene(
            m_manager,
            MenuInventoryList.TabType.Open,
            MenuInventoryList.ListType.DressUp,
            Position,
            prev_manager: way_back
        );
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
    }
}
