/*
 * Plays the awakening film over the workshop. Setup puts the part's picture into both images, then
 * starts the animation for the skill's rank and the jingle; PlayFilm calls the given action when
 * the animation ends. The scene doesn't close itself: whoever opened it has to call CloseScene.
 */
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>The film of an awakening, by the skill's rank. It stays under the result until its opener closes it.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopAwakeningCutin : WorkshopOverlay
{
    private sealed record Opening(int SkillRank, Action? OnFinished) : WorkshopOpening;

    [SceneData]
    private Image m_image_parts = null!;

    [SceneData]
    private Image m_image_parts_ef = null!;

    public static SceneRequest? OpenScene(MenuPitboxManager manager, SelectInfo select_info, int skill_rank, Action? on_finished) =>
        Open(SceneID.WorkshopAwakeningCutin, new Opening(skill_rank, on_finished) { Manager = manager, Selection = select_info });

    public static void CloseScene() => SceneStock.GetSceneObject(SceneID.WorkshopAwakeningCutin)?.CloseSelfScene();

    private protected override void Setup(WorkshopOpening opening)
    {
        var given = opening as Opening;
        if (m_select_info.BaseItemInfo?.SimpleItem is { } part)
        {
            MenuUtility.LoadIconSprite(m_image_parts, part.itemId, IconSpriteType.Large);
            MenuUtility.LoadIconSprite(m_image_parts_ef, part.itemId, IconSpriteType.Large);
        }
        // The rank picks the animation state by name, so rank 3 plays WorkshopAwakening_In3;
        // without an Opening it counts as 1.
        PlayFilm("WorkshopAwakening_In" + (given?.SkillRank ?? 1), given?.OnFinished);
        SoundUtility.PlayJingle(Jingle.Jingle_MachineAwaken_Staging);
    }
}
