/*
 * Spins the listed transforms, each by a PGAnimController that is made on enabling and dropped on
 * disabling. OnUpdate moves them on by the clock's delta while the gimmick is enabled.
 */
namespace Tavrin.Client.Race;

/// <summary>Fans that spin during the race.</summary>
public sealed class SectionGimmick_RotateAnim : SectionGimmick
{
    [SceneData]
    private List<Transform>? m_target_list;
    private PGAnimController[]? m_anim_controllers;

    public override bool IsGroupable => false;
    private bool isEnableAnimation => IsEnabled && m_anim_controllers is { Length: > 0 };

    protected override void onEnableGimmick()
    {
        // One missing target is enough to leave the whole gimmick off. IsEnabled then stays false,
        // so the next EnableGimmick tries again.
        if (m_target_list is not { Count: > 0 } || m_target_list.Exists(static target => target == null))
            return;
        RotationParameter fan = ResourceUtility.GetSectionFanAnimData();
        // Collected into an array at once: a lazy Select would make new controllers on each pass.
        m_anim_controllers =
        [
            .. m_target_list.Select(target =>
            {
                var controller = new PGAnimController();
                controller.SetupRotation(target, fan, PGAnimController.RotationFlag.NEGATIVE_Z);
                controller.On();
                return controller;
            }),
        ];
        IsEnabled = true;
    }

    protected override void OnUpdate()
    {
        if (!isEnableAnimation)
            return;
        foreach (PGAnimController controller in m_anim_controllers!)
            controller.Update(App.Current.Clock.Delta);
    }

    protected override void onDisableGimmick()
    {
        // Null if the fans never ran, as OnDestroyed comes here too.
        foreach (PGAnimController controller in m_anim_controllers ?? [])
            controller.Stop();
        m_anim_controllers = null;
        IsEnabled = false;
    }
}
