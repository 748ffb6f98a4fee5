/*
 * Opens the mission scene from whichever scene is active, passing the arguments on by position, so
 * their order must match what the receiving scene reads; with no active scene it returns null.
 */
using Tavrin.Client.Shell;
namespace Tavrin.Client.Menu;
public sealed partial class MenuMissionTop
{
    public static SceneRequest? OpenScene(Action<bool>? on_finished, int select_index, MenuMissionManager? manager, bool flag_beginner, bool flag_comeback, bool flag_side_select, int prev_scene_id = -1, object? prev_manager = null) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.MissionTop, on_finished, select_index, manager, flag_beginner, flag_comeback, flag_side_select, prev_scene_id, prev_manager);
    public static bool CheckBeginnerMissionClear() => false;
}
public static class MenuReminderManager { public static void CountUpReminderCache(int rule) { } }
