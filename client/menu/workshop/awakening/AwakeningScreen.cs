/*
 * Base for awakening screens that share a status panel and a description panel. Change packs the
 * status panel with the manager and selection, and ReadOpening on the next screen takes it over,
 * hidden. ShowDescription fills the description panel and records whether it is in use; the base
 * screen polls that through CoversMechanic and moves the mechanic aside or back.
 */
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>A list of skills over one part, and what the chosen one does.</summary>
public abstract class AwakeningScreen : WorkshopScreen
{
    private sealed record WithStatus : WorkshopOpening
    {
        /// <summary>The panel that the last screen showed, if it comes along.</summary>
        public MenuStatusMain? Status { get; init; }
    }

    [SceneData]
    private protected RectTransform m_obj_status = null!;

    [SceneData]
    private protected RectTransform m_obj_dialog = null!;

    [SceneData]
    private protected ReuseScrollList m_list = null!;
    private protected MenuStatusMain? m_status;
    private MenuWorkshopAwakeningDialogS? m_dialog;
    private bool m_describes;

    private protected override bool CoversMechanic => m_describes;

    private protected static SceneRequest? Change(
        SceneID id,
        MenuPitboxManager? manager,
        SelectInfo? select_info,
        MenuStatusMain? status
    ) =>
        Change(
            id,
            new WithStatus
            {
                Manager = manager,
                Selection = select_info,
                Status = status,
            }
        );

    private protected override void ReadOpening(WorkshopOpening opening)
    {
        // An opening of another type carries no panel and leaves m_status null.
        m_status = (opening as WithStatus)?.Status;
        m_status.OrNull()?.ChangeParent(m_obj_status);
        m_status.OrNull()?.GameObject.SetActive(false);
    }

    /// <summary>
    /// Created at the first read when no selection came along, and kept, so later writes to it
    /// aren't lost.
    /// </summary>
    private protected SelectInfo Info => m_select_info ??= new SelectInfo();
    private protected int BaseItemId => Info.BaseItemInfo?.SimpleItem?.itemId ?? 0;

    private protected void ShowDescription(int skill_id, int level, int level_cmp)
    {
        // A skill_id of 0 opens nothing if there is no panel yet; an existing one gets the 0 and
        // then has its animation flag cleared.
        if (m_dialog.IsAlive())
            m_dialog.ChangeInfo(StatusUtility.AwakeningStatusType.Confirm, skill_id, level, level_cmp);
        else if (skill_id > 0)
            m_dialog = MenuWorkshopAwakeningDialogS.Instantiate(
                new MenuWorkshopAwakeningDialogS.Arg(StatusUtility.AwakeningStatusType.Confirm, skill_id, level, level_cmp, m_obj_dialog)
            );
        m_describes = skill_id > 0;
        m_dialog.OrNull()?.SetAnimationFlag(m_describes);
    }
}
