/*
 * Opens the garage scene from the active one, or returns null if there is none; the arguments
 * travel by position, so their order must match what the receiving scene reads.
 */
using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

/// <summary>The way home.</summary>
public static partial class PitBoxScene
{
    public static SceneRequest? ChangeScene(object? manager = null, bool flag_force_update_machine = false, bool flag_rename_machine = false, bool flag_select_kit = false, bool flag_force_request_banner_list = false,
        List<int>? mission_list = null, int open_mission_campaign_id = -1) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.Pitbox, manager, flag_force_update_machine, flag_rename_machine, flag_select_kit,
        flag_force_request_banner_list, mission_list, open_mission_campaign_id);
}
