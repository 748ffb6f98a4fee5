using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

public sealed partial class MenuProfileCard
{
    /// <summary>What a card leaves out, depending on who opens it.</summary>
    public sealed class Arg
    {
        public bool IsHideUserCupEntryButton, IsAddHeaderScene, IsHideMachineDetailButton;
    }

    /// <summary>Another player's card over the screen in front.</summary>
    public static SceneRequest? OpenSceneAnotherProfile(object? manager, string profile_id, bool is_hide_user_cup_entry_button = false, bool is_add_header_scene = false, bool is_hide_machine_detail_button = false) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.ProfileCard, manager, profile_id, new Arg
        {
            IsHideUserCupEntryButton = is_hide_user_cup_entry_button, IsAddHeaderScene = is_add_header_scene, IsHideMachineDetailButton = is_hide_machine_detail_button,
        });

    /// <summary>The player's own card.</summary>
    public static SceneRequest? OpenSceneMyProfile(object? manager, Arg? arg) => SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.ProfileCard, manager, "", arg);
}
