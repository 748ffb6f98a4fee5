using Tavrin.Client.Shell;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public sealed partial class MenuTuneUpSetting
{
    /// <param name="prev_scene_id">Where its way back leads; -1 = home.</param>
    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, bool flag_preview, object? prev_manager, bool flag_open_status, int selected_style_condition_index, int prev_scene_id, MachineSetting? machine_setting) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TuneUpSetting, manager, flag_preview, prev_manager, flag_open_status, selected_style_condition_index, prev_scene_id, machine_setting);
}
