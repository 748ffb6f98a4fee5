using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>
/// The locator that a machine follows. It runs each piece's motion so that it ends exactly when the record says, in the clock of the
/// fixed steps; what a motion runs over its end goes into the next one, so nothing adds up over a race.
/// </summary>
[Order(-10)] // before the machine that follows it
public sealed partial class RailPoint : Component
{
    public const string kClipName = "RailAnimation";
    private const float kMaxCourseOutSpeed = 5;
    internal const float CourseOutHurry = 1.5f;

    public event Action<RailPoint, float, bool>? OnEndAnimation;

    [SceneData]
    private Animator m_additive_animator = null!;
    private Transform? m_parent_node;
    private AnimationClip? m_clip;

    /// <summary>Clip lengths a second, and how far it has come.</summary>
    private double m_rate,
        m_time;

    public bool IsStartSlop { get; private set; }

    public void SetForStartSlope() => IsStartSlop = true;

    public Transform CachedTransform => Transform;

    public Transform? GetCenterTransform() => Transform.ChildCount > 0 ? Transform.GetChild(0) : null;

    private Transform? Additive => m_additive_animator.Transform;

    /// <summary>Where the machine is to be: the motion with what the additive layer lifts and turns.</summary>
    public Vector3 CachedPosition => Transform.Position + (Additive?.LocalPosition ?? Vector3.Zero);
    public Quaternion CachedRotation => Additive is { } added ? Transform.Rotation * added.LocalRotation : Transform.Rotation;
    public Quaternion CachedAdditiveRotation => Additive?.LocalRotation ?? Quaternion.Identity;

    /// <summary>1 = the end of the piece.</summary>
    public float GetCurrentAnimationTime() => (float)Share;

    /// <summary>It comes to rest at the end of this piece, from twice its mean speed.</summary>
    public bool Brakes { get; set; }
    private double Share => Brakes && m_time < 1 ? m_time * (2 - m_time) : m_time;

    /// <summary>Seconds since the piece began.</summary>
    public float CurrentTime => m_rate > 0 ? (float)(m_time / m_rate) : 0;

    protected override void OnCreated()
    {
        Enabled = false;
        m_additive_animator.Enabled = false;
        m_additive_animator.StateEntered += (_, state, layer) =>
        {
            if (layer == kAdditiveLayer)
                m_additive_state = state;
        };
    }

    /// <param name="prev_time">When the piece before was left, in milliseconds.</param>
    /// <param name="start_time">Seconds that already belong to this piece.</param>
    public void ChangeSection(AnimationClip animation, Transform parent_node, SectionRecord section_record, int prev_time, float start_time)
    {
        m_clip = animation;
        m_parent_node = parent_node;
        IsStartSlop = false;
        Brakes = false;
        bool leaves = RaceUtility.IsCourseOut(section_record.status);
        if (prev_time < section_record.passageTime)
        {
            m_rate = 1000.0 / (section_record.passageTime - prev_time);
            if (leaves)
                m_rate = Math.Min(m_rate * CourseOutHurry, kMaxCourseOutSpeed);
            m_time = m_rate * start_time;
        }
        else
            (m_rate, m_time) = leaves ? (kMaxCourseOutSpeed, 0) : (1, 1);
        Enabled = true;
        if (!leaves)
            SetLifting(false);
        SetAdditive(section_record.status);
        Pose();
    }

    protected override void OnFixedStep()
    {
        double step = App.Current.Clock.FixedStep;
        m_time += step * m_rate;
        m_additive_animator.Advance((float)step);
        // The next piece begins within this step, or the machine would halt at every joint. A long step may leave several behind.
        while (Enabled && m_time >= 1)
        {
            Enabled = false;
            OnEndAnimation?.Invoke(this, (float)((m_time - 1) / m_rate), IsStartSlop);
        }
        Pose();
    }

    private void Pose()
    {
        if (m_clip is null || m_parent_node is null)
            return;
        (Vector3 position, Quaternion rotation) = RailMotion.SampleBelow(m_parent_node, m_clip, Share);
        Transform.SetPositionAndRotation(position, rotation);
    }

    public void Reset()
    {
        Enabled = false;
        m_time = 0;
        ResetAdditive();
    }

    /// <summary>The place of a motion's first moment, as the rail stands.</summary>
    public Transform TestAnimationPosition(AnimationClip animation) => TestAnimationPosition(animation, Transform.Parent!, 0);

    public Transform TestAnimationPosition(AnimationClip animation, Transform parent_node, float normalized_time)
    {
        (Vector3 position, Quaternion rotation) = RailMotion.SampleBelow(parent_node, animation, normalized_time);
        Transform.SetPositionAndRotation(position, rotation);
        return Transform;
    }
}
