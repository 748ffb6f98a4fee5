/*
 * Runs a particle effect that is created under m_target on the first frame and then reused. Until
 * then m_particles is null, and both hooks return without touching IsEnabled, so an earlier
 * request to enable leaves the gimmick off. Enabling restarts the particles from a stop.
 */
namespace Tavrin.Client.Race;

/// <summary>A particle effect that runs during the race.</summary>
public sealed class SectionGimmick_Effect : SectionGimmick
{
    [SceneData]
    private Transform m_target = null!;

    [SceneData]
    private GameObject m_effect_obj = null!;
    private ParticleEffect[]? m_particles;

    public override bool IsGroupable => false;

    protected override void OnFirstFrame()
    {
        GameObject effect = Instantiate(m_effect_obj);
        effect.Transform.SetParent(m_target, keepWorldPlacement: false);
        m_particles = effect.GetComponentsInChildren<ParticleEffect>(includeInactive: true);
        ShaderUtility.ResetShaderOnRendererEditor(GameObject);
        // Called directly, because DisableGimmick does nothing while IsEnabled is still false.
        onDisableGimmick();
    }

    protected override void onEnableGimmick()
    {
        if (m_particles is null)
            return;
        foreach (ParticleEffect particle in m_particles)
        {
            // The array already holds the nested effects, so each is addressed without its
            // children.
            particle.Stop(withChildren: false);
            particle.Play(withChildren: false);
        }
        IsEnabled = true;
    }

    protected override void onDisableGimmick()
    {
        if (m_particles is null)
            return;
        foreach (ParticleEffect particle in m_particles)
            if (particle != null)
                particle.Stop(withChildren: false);
        IsEnabled = false;
    }
}
