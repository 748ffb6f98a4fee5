/*
 * Shows a newly awakened skill: the picture for its rank and a panel with its text. OpenScene
 * packs the rank and the final callback into an Opening, Setup reads them back and builds the
 * view, and OnClickedButtonClose passes the callback on when the overlay closes. The skill itself
 * comes from SelectId of the selection, which must still hold it when Setup runs.
 */
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>The skill that has woken.</summary>
[SceneBehaviour]
public sealed class MenuWorkshopAwakeningResult : WorkshopOverlay
{
    private sealed record Opening(int SkillRank, Action? OnFinished) : WorkshopOpening;

    private const int RESULT_INDEX = 1;

    /// <summary>By rank.</summary>
    [SceneData]
    private GameObject[] m_obj_result_list = [];

    [SceneData]
    private RectTransform m_obj_dialog = null!;
    private Action? m_on_finished;
    private bool m_is_closing;

    public static SceneRequest? OpenScene(MenuPitboxManager manager, SelectInfo select_info, int skill_rank, Action? on_finished) =>
        Open(SceneID.WorkshopAwakeningResult, new Opening(skill_rank, on_finished) { Manager = manager, Selection = select_info });

    private protected override void Setup(WorkshopOpening opening)
    {
        var given = opening as Opening;
        m_on_finished = given?.OnFinished;
        // Ranks count from 1 and the array from 0, so rank 2 shows entry 1. Without an Opening the
        // comparison is with null and every picture stays off.
        for (int i = 0; i < m_obj_result_list.Length; i++)
            m_obj_result_list[i].SetActive(i == given?.SkillRank - RESULT_INDEX);
        // A fresh skill is at level 1, shown against level 0.
        MenuWorkshopAwakeningDialogS
            .Instantiate(
                new MenuWorkshopAwakeningDialogS.Arg(
                    StatusUtility.AwakeningStatusType.Result,
                    m_select_info.SelectId,
                    1,
                    LevelCmp: 0,
                    m_obj_dialog
                )
            )
            .OrNull()
            ?.SetAnimationFlag(true);
        SoundUtility.PlayMenuSE(OutGame_SE.MachineAwaken_Staging);
    }

    public void OnClickedButtonClose()
    {
        // A second press while the overlay is closing is ignored, so the callback isn't handed
        // over twice.
        if (m_is_closing)
            return;
        m_is_closing = true;
        m_scene_object.CloseBehindPicture(m_on_finished); // the choice behind the film is out of date
    }
}
