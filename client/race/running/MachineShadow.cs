using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Lays a soft dark spot on the ground below a machine; it fades as the machine rises.</summary>
public sealed class MachineShadow : Component
{
    private const float s_ray_offset_y = 0.005f,
        s_adjust_y = 0.002f,
        ProbeLength = 1;
    private MachineShadowEffect? m_shadow_effect;

    public Vector3 Offset { get; set; }

    public void SetShadowEnable(bool enable) => m_shadow_effect.OrNull()?.GameObject.SetActive(enable);

    protected override void OnEnabled()
    {
        if (m_shadow_effect is null)
            m_shadow_effect = MachineShadowEffect.Instantiate(GameObject);
    }

    protected override void OnLateUpdate()
    {
        if (m_shadow_effect == null || !m_shadow_effect.GameObject.ActiveSelf)
            return;
        Vector3 origin = Transform.Position + Offset + new Vector3(0, s_ray_offset_y, 0);
        using var scope = new PhysicsSyncTransformScope(is_auto_sync: false);
        bool found = App.Current.Physics.Raycast(origin, -Vector3.UnitY, out RayHit hit, ProbeLength, RaceLayer.BGCollideMask);
        m_shadow_effect.IsVisible = found;
        if (!found)
            return;
        Vector3 place = hit.Point + new Vector3(0, s_adjust_y, 0);
        m_shadow_effect.Transform.SetPositionAndRotation(
            place,
            Quaternion.Normalize(Rotations.FromTo(Transform.Up, hit.Normal) * Transform.Rotation)
        );
        m_shadow_effect.SetShadowAlpha(1 - 2 * (Transform.Position.Y - place.Y));
    }
}
