/*
 * Chooses the scene that comes next and then gives way to it. ChangeScene packs the race type as
 * the second argument, OnInitializeEnd reads it from there, and wait sends the player on once the
 * user's data is in step.
 */
using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

/// <summary>
/// Between the menus and a race; shows nothing itself. So far it knows the two roads that every player takes first: home after the
/// start, and a new player's first races.
/// </summary>
[SceneBehaviour]
public sealed class MenuRaceSelectManageScene : Component
{
    private SceneObject m_scene_object = null!;
    /// <summary>
    /// Stays Invalid when the second argument isn't a race type, and everything except
    /// TutorialBattle leads home.
    /// </summary>
    private MenuRaceSelectManager.RaceType m_race_type = MenuRaceSelectManager.RaceType.Invalid;

    public static SceneRequest? ChangeScene(MenuRaceSelectManager? manager, MenuRaceSelectManager.RaceType scene_type, object? entry_info = null, object? prev_manager = null, int autoplay_type = 0) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.RaceManageScene, manager, scene_type, entry_info, prev_manager, autoplay_type);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        if (arg.ElementAtOrDefault(1) is MenuRaceSelectManager.RaceType given) m_race_type = given;
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        // Inside an iterator the cover lasts until the routine ends, so nothing can be touched
        // while it waits.
        using var cover = new TouchCoverScope(SceneID.RaceManageScene);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        if (m_race_type == MenuRaceSelectManager.RaceType.TutorialBattle) UserDataHolder.UserInfo.Synchronize();
        do yield return null;
        while (!UserDataHolder.UserInfo.IsSynchronized());
        // A new player with the first machine space opened but no name yet goes straight to
        // creating a racer. With the space still closed, or the name already given, the way leads
        // through the entrance scene.
        if (m_race_type != MenuRaceSelectManager.RaceType.TutorialBattle) HomeStandIn.ChangeScene();
        else if (MenuTutorialManager.CheckClear(Definitions.Tutorial.MACHINE_SPACE_1_OPEN) && !MenuTutorialManager.CheckClear(Definitions.Tutorial.UPDATE_USER_NAME)) MenuRacerCreate.ChangeScene();
        else m_scene_object.ChangeScene(SceneID.EntranceScene, m_scene_object, SceneID.RacerCreate, new object?[] { null });
    }
}
