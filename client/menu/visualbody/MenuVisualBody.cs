using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

public sealed partial class MenuVisualBody
{
    public enum BackMode { Invalid, DressUp, MenuTuneUpSetting }
    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, BackMode back_mode, object? visual_body_manager) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.VisualBody, manager);
}
