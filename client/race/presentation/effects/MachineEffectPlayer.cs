/*
 * Drives two groups of particle effects from the motion of one machine: a burst when it touches
 * the ground and a loop while it runs there. SetupEffect has to come first, as updates do nothing
 * without its data. Each update then records the falling speed and looks for a landing, and after
 * that starts or stops the loop. Both steps turn a speed into a factor from 0 to 1, by which
 * StartSizeController scales the size an effect had at setup.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Plays the scenery's effects on one machine: larger the harder it lands and the faster it runs.</summary>
public sealed class MachineEffectPlayer : Component
{
    private const float kSqVelocityThreshold = 0.01f;
    private const int kBufferSize = 10;

    /// <summary>Scales the sizes with which an effect was made.</summary>
    public sealed class StartSizeController
    {
        private ParticleEffect? m_target_system;
        private Vector2 m_start_size;

        /// <summary>
        /// With null it returns false and keeps what it had before.
        /// </summary>
        public bool Setup(ParticleEffect? target_system)
        {
            if (target_system == null)
                return false;
            m_target_system = target_system;
            m_start_size = target_system.Size;
            return true;
        }

        /// <summary>
        /// Works from the remembered size, not the current one, so repeated calls don't pile up: a
        /// size of 2 with 0.5 gives 1 however often it's applied.
        /// </summary>
        public void ApplyBias(float value)
        {
            if (m_target_system != null)
                m_target_system.Size = m_start_size * value;
        }
    }

    private readonly record struct Effector(ParticleEffect EffectObject, StartSizeController StartSize);

    private MachineEffectDataObject? m_effect_data;
    private GameObject? m_one_shot_effect,
        m_loop_effect;
    private Effector[] m_one_shot_effects = [],
        m_loop_effects = [];
    private MachineObject? m_machine_object;
    private Rigidbody? m_rigid_body;
    /// <summary>
    /// A ring of the last ten falling speeds. At the moment of contact the fall may already be
    /// braked, so the landing takes the highest of them.
    /// </summary>
    private readonly float[] m_gravity_speeds_buffer = new float[kBufferSize];
    private int m_buffer_index;
    private bool m_is_grounding;

    public void SetupEffect(MachineEffectDataObject effect_data, GameObject? one_shot_effect, GameObject? loop_effect)
    {
        m_effect_data = effect_data;
        m_one_shot_effect = one_shot_effect;
        m_loop_effect = loop_effect;
        // A machine that already stands on the ground therefore counts as landing at its next full
        // update.
        m_is_grounding = false;
        m_machine_object ??= GetComponent<MachineObject>();
        m_rigid_body ??= GetComponent<Rigidbody>();
        if (loop_effect is not null)
        {
            // The loop has to stay with the machine while it plays; the burst is only placed once,
            // at the landing.
            SyncTransform follower = loop_effect.GetOrAddComponent<SyncTransform>();
            follower.TargetTransformPosition = follower.TargetTransformRotation = Transform;
        }
        m_one_shot_effects = EffectorsOf(one_shot_effect);
        m_loop_effects = EffectorsOf(loop_effect);
        // Nested effects have entries of their own in these arrays, so each is stopped and played
        // without its children.
        foreach (Effector effect in m_one_shot_effects.Concat(m_loop_effects))
            effect.EffectObject.Stop(clear: false, withChildren: false);
    }

    private static Effector[] EffectorsOf(GameObject? node) =>
        node is null
            ? []
            :
            [
                .. node.GetComponentsInChildren<ParticleEffect>()
                    .Select(static effect =>
                    {
                        var size = new StartSizeController();
                        size.Setup(effect);
                        return new Effector(effect, size);
                    }),
            ];

    protected override void OnUpdate()
    {
        // Past this check both steps can rely on the fields being set. While the machine is off,
        // no speeds are recorded.
        if (m_effect_data is null || m_rigid_body is null || m_machine_object is not { IsPowerOn: true, Enabled: true })
            return;
        UpdateLanding();
        UpdateRunning();
    }

    private void UpdateLanding()
    {
        if (m_one_shot_effect == null)
            return;
        // Falling counts as positive: a Y velocity of -2 is stored as 2. Rising gives negative
        // values, which lose against the 0 from which the landing starts its search.
        m_gravity_speeds_buffer[m_buffer_index] = -m_rigid_body!.Velocity.Y;
        m_buffer_index = (m_buffer_index + 1) % kBufferSize;
        bool is_grounding = m_machine_object!.IsGrounding();
        // Only the change from air to ground plays the burst, not each update on the ground.
        if (is_grounding && !m_is_grounding)
        {
            float speed = 0;
            foreach (float before in m_gravity_speeds_buffer)
                speed = Math.Max(speed, before);
            m_one_shot_effect.Transform.SetPositionAndRotation(Transform.Position, Transform.Rotation);
            float bias = LandingBias(speed, m_effect_data!.OneShotData);
            foreach (Effector effect in m_one_shot_effects)
            {
                effect.StartSize.ApplyBias(bias);
                effect.EffectObject.Play(withChildren: false);
            }
        }
        m_is_grounding = is_grounding;
    }

    private void UpdateRunning()
    {
        if (m_loop_effect == null)
            return;
        float square_speed = m_rigid_body!.Velocity.LengthSquared();
        // The threshold is a square: 0.01 stands for a speed of 0.1. A machine in the air stops
        // the loop too.
        if (square_speed <= kSqVelocityThreshold || !m_machine_object!.IsGrounding())
        {
            foreach (Effector effect in m_loop_effects)
                if (effect.EffectObject.IsEmitting)
                    effect.EffectObject.Stop(clear: false, withChildren: false);
            return;
        }
        float bias = RunningBias(square_speed, m_effect_data!.LoopData);
        foreach (Effector effect in m_loop_effects)
        {
            // The size is set when an effect starts and stays as it is while it emits.
            if (effect.EffectObject.IsEmitting)
                continue;
            effect.StartSize.ApplyBias(bias);
            effect.EffectObject.Play(withChildren: false);
        }
    }

    /// <summary>
    /// Rises evenly between the thresholds: with 1 and 3, a speed of 2 gives 0.5.
    /// </summary>
    internal static float LandingBias(float speed, MachineEffectDataObject.SpeedThresholdData data) =>
        speed < data.MinSpeed ? 0
        : speed > data.MaxSpeed ? 1
        : (speed - data.MinSpeed) / (data.MaxSpeed - data.MinSpeed);

    /// <summary>
    /// Takes the squared speed and compares it with squared thresholds, so a root is needed only in
    /// between. The sine rises fast and then levels off: with 1 and 3, a squared speed of 4 gives
    /// sin(π/4), about 0.71.
    /// </summary>
    internal static float RunningBias(float square_speed, MachineEffectDataObject.SpeedThresholdData data) =>
        square_speed < data.MinSpeed * data.MinSpeed ? 0
        : square_speed > data.MaxSpeed * data.MaxSpeed ? 1
        : MathF.Sin(MathF.PI / 2 * (MathF.Sqrt(square_speed) - data.MinSpeed) / (data.MaxSpeed - data.MinSpeed));
}
