/*
 * Asks the active scene object to switch to the upgrade list scene and hands the eight arguments
 * over in this fixed order; with no active scene object, nothing is opened and the result is null.
 */
using Tavrin.Client.Shell;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public sealed partial class MenuUpgradeList
{
    public enum MenuType { TuneUp, Inventory, Shop, Num, Invalid = -1 }

    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, int position_id, long select_qiv_id, MenuType menu_type, int select_slot, MenuUtility.ItemInfo? item_compare, MachineSetting? machine_setting, MachineSetting? machine_setting_tuneup_default) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UpgradeList, manager, position_id, select_qiv_id, menu_type, select_slot, item_compare, machine_setting, machine_setting_tuneup_default);
}
