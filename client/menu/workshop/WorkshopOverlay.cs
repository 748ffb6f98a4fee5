using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>What lies over a screen of the workshop: a question, a film, a result. It comes with the same manager and selection.</summary>
public abstract class WorkshopOverlay : Component
{
    [SceneData]
    private protected Animator m_animator = null!;
    private protected SceneObject m_scene_object = null!;
    private protected MenuPitboxManager m_manager = null!;
    private protected SelectInfo m_select_info = null!;

    private protected static SceneRequest? Open(SceneID id, WorkshopOpening opening) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(id, opening);

    private protected abstract void Setup(WorkshopOpening opening);

    [CalledOnSceneInitializeEnd]
    private protected void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        WorkshopOpening opening = arg.Read<WorkshopOpening>();
        m_manager = opening.Manager ?? MenuPitboxManager.Instantiate();
        m_select_info = opening.Selection ?? new SelectInfo();
        Setup(opening);
    }

    /// <summary>Only the film's dark ground stays under the result, so that nothing of it is seen again when that goes.</summary>
    private protected void PlayFilm(string name, Action? on_finished) =>
        MenuUtility.WaitAnimation(
            m_animator,
            name,
            layer_index: 0,
            () =>
            {
                m_animator.Play("Over", 0);
                on_finished.SafeInvoke();
            },
            flag_start: true
        );

    /// <summary>A skill's plate that explains it when touched.</summary>
    private protected static SkillLayout? MakeSkillPlate(int skill_id, int slot, bool is_done, RectTransform? parent)
    {
        var arg = new SkillLayout.Arg(
            skill_id,
            parent,
            is_done,
            plate_type: slot == 0 ? SkillLayout.PlateType.MainSkill : SkillLayout.PlateType.AssistSkill
        );
        if (skill_id > 0)
            arg.OnClickPlate.AddListener(() =>
                MenuStatusDialog.Instantiate(
                    new MenuStatusDialog.BodySkillArg(
                        new()
                        {
                            bodySkillId = arg.SkillId,
                            slot = slot,
                            status = is_done ? 1 : 0,
                        }
                    )
                )
            );
        return SkillLayout.Instantiate(arg);
    }
}
