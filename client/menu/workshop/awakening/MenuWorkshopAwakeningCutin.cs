using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>The film of an awakening, by the skill's rank. It stays under the result until its opener closes it.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopAwakeningCutin : WorkshopOverlay
{
    [SceneData]
    private Image m_image_parts = null!;

    [SceneData]
    private Image m_image_parts_ef = null!;

    public static SceneRequest? OpenScene(MenuPitboxManager manager, SelectInfo select_info, int skill_rank, Action? on_finished) =>
        Open(SceneID.WorkshopAwakeningCutin, manager, select_info, skill_rank, on_finished);

    public static void CloseScene() => SceneStock.GetActiveSceneObject()?.CloseScene(SceneID.WorkshopAwakeningCutin);

    private protected override void Setup(object?[] arg)
    {
        if (m_select_info.BaseItemInfo?.SimpleItem is { } part)
        {
            MenuUtility.LoadIconSprite(m_image_parts, part.itemId, IconSpriteType.Large);
            MenuUtility.LoadIconSprite(m_image_parts_ef, part.itemId, IconSpriteType.Large);
        }
        MenuUtility.WaitAnimation(
            m_animator,
            "WorkshopAwakening_In" + (arg.ElementAtOrDefault(2) as int? ?? 1),
            0,
            arg.ElementAtOrDefault(3) as Action,
            flag_start: true
        );
        SoundUtility.PlayJingle(Jingle.Jingle_MachineAwaken_Staging);
    }
}
