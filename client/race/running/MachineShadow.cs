using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Lays a soft dark spot on the ground below a machine; it fades as the machine rises.</summary>
public sealed class MachineShadow : Component
{
    private const float s_ray_offset_y = 0.005f,
        s_adjust_y = 0.002f,
        ProbeLength = 1,
        HalfLength = .08f,
        ProbeRise = .03f, // a rising track stands higher than the machine's ends
        DeepestDip = .02f; // more is a gap or a step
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
        (Vector3 ground, Vector3 normal) = RestOn(hit, origin);
        Vector3 place = ground + new Vector3(0, s_adjust_y, 0);
        m_shadow_effect.Transform.SetPositionAndRotation(
            place,
            Quaternion.Normalize(Rotations.FromTo(Transform.Up, normal) * Transform.Rotation)
        );
        m_shadow_effect.SetShadowAlpha(1 - 2 * (Transform.Position.Y - place.Y));
    }

    /// <summary>In a dip the spot rests on its two ends, like the machine: flat on the middle it would be cut off where the track rises.</summary>
    private (Vector3 Ground, Vector3 Normal) RestOn(RayHit middle, Vector3 origin)
    {
        Vector3 half = Transform.Forward * HalfLength,
            above = origin + new Vector3(0, ProbeRise, 0);
        PhysicsWorld physics = App.Current.Physics;
        if (
            !physics.Raycast(above + half, -Vector3.UnitY, out RayHit front, ProbeLength, RaceLayer.BGCollideMask)
            || !physics.Raycast(above - half, -Vector3.UnitY, out RayHit rear, ProbeLength, RaceLayer.BGCollideMask)
        )
            return (middle.Point, middle.Normal);
        float dip = (front.Point.Y + rear.Point.Y) / 2 - middle.Point.Y;
        if (dip is <= 0 or > DeepestDip)
            return (middle.Point, middle.Normal);
        var along = Vector3.Normalize(front.Point - rear.Point);
        return (middle.Point + new Vector3(0, dip, 0), Vector3.Normalize(middle.Normal - along * Vector3.Dot(middle.Normal, along)));
    }
}
