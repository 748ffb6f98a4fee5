/*
 * Simulates particles on the processor and hands them to a corner builder as spots. Play resets
 * the clock and emits the burst; OnLateUpdate then ages and moves what flies, adds what the rate
 * owes and calls Emit, and Fill turns the current state into sizes, colours and stretch. Emitting
 * and flying are separate: when emission ends, the remaining particles live on until their own age
 * runs out. Play, Stop and Pause pass the same call to the effects below the node.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Small pictures that fly along the node's forward axis: amounts, speeds, sizes and colours over their life.</summary>
public sealed partial class ParticleEffect : Renderer
{
    /// <summary>How many fly off when it begins.</summary>
    [SceneData]
    public int Burst;

    [SceneData]
    public float PerSecond;

    /// <summary>
    /// Seconds of emission in one round, not of a particle's life.
    /// </summary>
    [SceneData]
    public float Duration = 1;

    [SceneData]
    public bool IsLooping;

    [SceneData]
    public bool PlaysAtStart = true;

    [SceneData]
    public bool IsUnscaled;

    /// <summary>Those that fly stay behind when the node moves.</summary>
    [SceneData]
    public bool IsInWorld = true;

    /// <summary>Least and most seconds; so for speed and size.</summary>
    [SceneData]
    public Vector2 Life = new(0.5f, 1);

    [SceneData]
    public Vector2 Speed = new(0.1f, 0.2f);

    [SceneData]
    public Vector2 Size = new(0.01f, 0.02f);

    /// <summary>Size at the end as a share of the first.</summary>
    [SceneData]
    public float EndSize = 1;

    [SceneData]
    public float SpreadDegrees = 30;

    [SceneData]
    public float Gravity;

    /// <summary>Seconds of its way by which one is drawn longer.</summary>
    [SceneData]
    public float Stretch;

    [SceneData]
    public Color StartColor = Color.White;

    [SceneData]
    public Color EndColor = new(1, 1, 1, 0);

    private readonly List<Particle> m_flying = [];
    private readonly List<ParticleEffect> m_below = [];
    /// <summary>
    /// Zero means not seeded yet.
    /// </summary>
    private uint m_random;
    /// <summary>
    /// m_due counts particles owed; its fraction carries over, so 20 a second at 0.02 seconds a
    /// frame gives 0.4 a frame and still adds up.
    /// </summary>
    private float m_time,
        m_due;
    private bool m_is_emitting,
        m_is_paused;

    /// <summary>
    /// At and Velocity are in world space if IsInWorld is set, else in the node's space. Bounds and
    /// Fill convert the latter when reading.
    /// </summary>
    private record struct Particle(Vector3 At, Vector3 Velocity, float Age, float Life, float Size);

    public Color Tint { get; set; } = Color.White;
    public bool IsEmitting => m_is_emitting;

    /// <summary>Until the last one is gone.</summary>
    public bool IsPlaying => m_is_emitting || m_flying.Count > 0;
    public int Count => m_flying.Count;

    public override Bounds Bounds
    {
        get
        {
            // Starts as a point at the node, which is the whole result when nothing flies.
            var box = new Bounds(Transform.Position, Vector3.Zero);
            foreach (Particle p in m_flying)
                box = box.Include(IsInWorld ? p.At : Transform.TransformPoint(p.At));
            return box;
        }
    }

    /// <summary>From the start, with all effects below; what flies keeps flying. A paused one goes on.</summary>
    public void Play(bool withChildren = true)
    {
        if (m_is_paused)
            m_is_paused = false;
        else
        {
            m_time = 0;
            m_due = Burst;
            m_is_emitting = true;
            Emit();
        }
        // Below already reaches all depths, so each effect is told not to pass the call on.
        if (withChildren)
            foreach (ParticleEffect effect in Below())
                effect.Play(false);
    }

    /// <summary>Nothing new flies off; with clear, what flies is gone too.</summary>
    public void Stop(bool clear = false, bool withChildren = true)
    {
        m_is_emitting = m_is_paused = false;
        if (clear)
            m_flying.Clear();
        if (withChildren)
            foreach (ParticleEffect effect in Below())
                effect.Stop(clear, withChildren: false);
    }

    public void Pause(bool withChildren = true)
    {
        // An idle effect stays unpaused; otherwise the next Play would merely lift the pause and
        // emit nothing.
        m_is_paused = IsPlaying;
        if (withChildren)
            foreach (ParticleEffect effect in Below())
                effect.Pause(false);
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        if (PlaysAtStart)
            Play(false);
    }

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        Stop(clear: true, withChildren: false);
    }

    protected internal override void OnLateUpdate()
    {
        if (m_is_paused || !IsPlaying)
            return;
        float passed = IsUnscaled ? App.Current.Clock.UnscaledDelta : App.Current.Clock.Delta;
        if (passed <= 0)
            return;
        // Runs backwards because a dead particle is replaced by the last one, which has then
        // already been moved this frame. Removal is cheap but does not keep the order.
        for (int i = m_flying.Count - 1; i >= 0; i--)
        {
            Particle p = m_flying[i];
            if (p.Age + passed >= p.Life)
            {
                m_flying[i] = m_flying[^1];
                m_flying.RemoveAt(m_flying.Count - 1);
                continue;
            }
            // Velocity changes first and the step uses the new one: with Gravity 10 and 0.1
            // seconds it drops by 1, and the particle sinks 0.1 further.
            Vector3 velocity = p.Velocity - new Vector3(0, Gravity * passed, 0);
            m_flying[i] = p with { At = p.At + velocity * passed, Velocity = velocity, Age = p.Age + passed };
        }
        if (!m_is_emitting)
            return;
        m_time += passed;
        m_due += PerSecond * passed;
        if (m_time >= Duration)
        {
            if (IsLooping)
            {
                // Keeps the overshoot, so 1.05 of a 1 second round goes on at 0.05. The lower
                // limit avoids a remainder by zero.
                m_time %= Math.Max(Duration, 0.001f);
                m_due += Burst;
            }
            else
                m_is_emitting = false;
        }
        // Comes after the moving, so new particles start at age 0, and runs in the last emitting
        // frame too, to release what is still due.
        Emit();
    }

    internal void Fill(EffectCorners corners)
    {
        float scale = Scale;
        // The span is the list's own storage: nothing may be added or removed during the loop.
        foreach (ref readonly Particle p in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(m_flying))
        {
            float t = p.Age / p.Life;
            Vector3 at = IsInWorld ? p.At : Transform.TransformPoint(p.At),
                velocity = IsInWorld ? p.Velocity : Transform.TransformVector(p.Velocity);
            // Size runs in a straight line to its end share: with EndSize 0.5, half-way through
            // life the factor is 0.75.
            corners.Spot(at, p.Size * scale * (1 + (EndSize - 1) * t), velocity * Stretch, Color.Lerp(StartColor, EndColor, t) * Tint);
        }
    }

    private float Scale => Math.Abs(Transform.WorldScale.X);

    private void Emit()
    {
        // Emits whole particles only: 2.7 due makes two and leaves 0.7.
        for (; m_due >= 1; m_due--)
        {
            // The root spreads directions about evenly over the cone instead of crowding its
            // middle: a draw of 0.25 tilts by half of SpreadDegrees.
            float turn = Random() * MathF.Tau,
                tilt = MathF.Sqrt(Random()) * SpreadDegrees * MathF.PI / 180;
            Vector3 way =
                    new Vector3(MathF.Cos(turn) * MathF.Sin(tilt), MathF.Sin(turn) * MathF.Sin(tilt), MathF.Cos(tilt)) * Between(Speed),
                at = Vector3.Zero;
            // World particles take the node's place, direction and scale now, once. Others stay in
            // node space and get them in Fill.
            if (IsInWorld)
            {
                at = Transform.Position;
                way = Transform.TransformDirection(way) * Scale;
            }
            // The least life keeps Fill's division by Life from dividing by zero.
            m_flying.Add(new Particle(at, way, Age: 0, Math.Max(Between(Life), 0.001f), Between(Size)));
        }

        float Between(Vector2 range) => range.X + (range.Y - range.X) * Random();
    }

    private float Random()
    {
        // The shifts below would keep a zero state at zero forever, while a non-zero state never
        // reaches zero.
        if (m_random == 0)
            m_random = App.Current.Drawing.NextSeed();
        m_random ^= m_random << 13;
        m_random ^= m_random >> 17;
        m_random ^= m_random << 5;
        // The upper 24 bits fit a float exactly, so the result is at least 0 and below 1.
        return (m_random >> 8) / 16777216f;
    }

    private List<ParticleEffect> Below()
    {
        // One list is refilled by each call, so a result holds only until the next. The search can
        // return this effect itself, hence the removal.
        m_below.Clear();
        GameObject.GetComponentsInChildren(includeInactive: true, m_below);
        m_below.Remove(this);
        return m_below;
    }
}
