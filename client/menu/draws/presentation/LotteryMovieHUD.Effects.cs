/*
 * Carries out what the film asks of the display: cut-ins, effects that follow the camera or a
 * racer, shakes, glow, darkening and halts. World effects are kept in m_world_effect by effect and
 * racer, so that they can be paused or detached later; the camera has a single effect in
 * m_camera_effect. Requests whose camera, template or racer is missing are ignored. Cut-ins and
 * LotteryTimeStop both write the clock's TimeScale directly, so the last to write decides whether
 * the film runs.
 */
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

// What the film's clips ask for.
public sealed partial class LotteryMovieHUD
{
    /// <summary>Cut-ins above this number stop the film while they play.</summary>
    private const short STOP_CUTIN_FLAG = 1000;

    /// <summary>
    /// The racer is part of the key, so one effect can run on several racers at once, but just once
    /// on each.
    /// </summary>
    private readonly record struct EffectKey(short EffectID, short CastID);

    private readonly Dictionary<EffectKey, GameObject> m_world_effect = [];
    private GameObject? m_camera_effect;

    private void onPlayCutInEffect(short cutin_id)
    {
        // 5 and 1005 both show object 5, and only 1005 stops the film. 1000 itself gives object 0
        // and doesn't stop it, since the test below asks for more than 1000.
        if (
            m_args.HUDDictionary?.GetObject((short)(cutin_id % STOP_CUTIN_FLAG)) is not { } template
            || template.GetComponent<Animator>() is null
        )
            return;
        GameObject cutin = Instantiate(template, m_cutin_node);
        if (cutin_id > STOP_CUTIN_FLAG)
            App.Current.Clock.TimeScale = 0;
        cutin.AddComponent<LotteryHUDAnimationWatcher>().OnEndAnimation = watcher =>
        {
            Destroy(watcher.GameObject);
            App.Current.Clock.TimeScale = 1;
        };
    }

    private void onStartCameraEffect(short effect_id)
    {
        if (!m_args.MainCamera.IsAlive())
            return;
        // The old effect goes first, so at most one is up; it goes even when the new number has no
        // template.
        onStopCameraEffect();
        if (m_args.Fx2DDictionary?.GetObject(effect_id) is { } template)
            m_camera_effect = Place(template, m_args.MainCamera.Transform);
    }

    private void onStopCameraEffect()
    {
        Destroy(m_camera_effect);
        m_camera_effect = null;
    }

    /// <summary>A copy that follows somebody.</summary>
    private GameObject Place(GameObject template, Transform target)
    {
        // The copy lives under the effect node and follows by SyncTransform instead of becoming
        // the target's child. It is also placed by hand at once, so it needn't wait for the
        // follower.
        GameObject effect = Instantiate(template, m_world_effect_node);
        (effect.Transform.Position, effect.Transform.Rotation) = (target.Position, target.Rotation);
        SyncTransform follower = effect.GetOrAddComponent<SyncTransform>();
        follower.TargetTransformPosition = target;
        follower.TargetTransformRotation = target;
        if (effect.GetComponentInChildren<ParticleEffect>() is { } particles)
        {
            // Clears what the copy may already have emitted and starts it afresh at its new place.
            particles.Stop(clear: true);
            particles.Play();
        }
        return effect;
    }

    /// <summary>
    /// For racer group 2, links restricted to 0 or 2 pass and one restricted to 3 doesn't. A
    /// missing list or unknown group gives an empty sequence, so callers need no null check.
    /// </summary>
    private IEnumerable<ObjectEffectLink> LinksOf(int group_id) =>
        m_args
            .FxLinkGroups?.Find(group => group.ID == group_id)
            ?.DataList.Where(link => link.RestrictRacerGroup == 0 || link.RestrictRacerGroup == m_args.RacerGroup)
        ?? [];

    private void attach3DGroupEffect(int group_id)
    {
        foreach (ObjectEffectLink link in LinksOf(group_id))
        {
            var key = new EffectKey((short)link.EffectID, (short)link.CastID);
            // A link that is already running is skipped, so asking for a group twice doesn't
            // double its effects; one missing racer or template doesn't hold up the other links.
            if (
                m_world_effect.ContainsKey(key)
                || m_args.MainCamera == null
                || m_args.AnimatorAdapter.OrNull()?.GetCastNode(link.CastID) is not { } target
                || m_args.Fx3DDictionary?.GetObject(key.EffectID) is not { } template
            )
                continue;
            m_world_effect[key] = Place(template, target.Transform);
        }
    }

    private void detach3DGroupEffect(int group_id)
    {
        // Goes by effect and racer, not by group, so it also ends the same pair when another group
        // attached it.
        foreach (ObjectEffectLink link in LinksOf(group_id))
            if (m_world_effect.Remove(new EffectKey((short)link.EffectID, (short)link.CastID), out GameObject? effect))
                Destroy(effect);
    }

    private void onShakeCamera(int shake_id)
    {
        if (m_args.MainCamera.IsAlive() && m_args.CameraShakeParams?.Find(one => one.ID == shake_id) is { } shake)
            m_args
                .MainCamera.GameObject.GetOrAddComponent<CameraShakeComponent>()
                .DoShake(shake.AmplitudeGain, shake.FrequencyGain, shake.Duration, shake.IsDecay);
    }

    private void onBloomEffect(bool is_enable)
    {
        if (m_args.MainCamera.OrNull()?.GetComponent<LotteryBloomComponent>() is { } bloom)
            bloom.Enabled = is_enable;
    }

    private void onDepthClipFade(bool is_start, float duration)
    {
        // A negative duration is ignored; 0 is allowed and makes the fader jump to its target at
        // its next update.
        if (duration < 0 || m_args.MainCamera.OrNull()?.GetComponent<LotteryDepthClipFader>() is not { } fader)
            return;
        if (is_start)
            fader.StartClipFade(duration);
        else
            fader.StopClipFade(duration);
    }

    /// <summary>
    /// 500 becomes 0.5 s. A second call during a halt finds the same component and starts its time
    /// anew.
    /// </summary>
    private void onBeginTimeStop(int milliseconds) => GameObject.GetOrAddComponent<LotteryTimeStop>().SetStopTime(milliseconds * 0.001f);

    private void onObjectPauseSwitch(bool is_pause)
    {
        m_args.AnimatorAdapter.OrNull()?.SetCastPause(is_pause);
        // Effects tagged with LotteryEffectNoPauseTag are left out both ways, and the camera's
        // effect isn't in this dictionary.
        foreach (GameObject effect in m_world_effect.Values.Where(static effect => effect.GetComponent<LotteryEffectNoPauseTag>() is null))
        {
            if (effect.GetComponentInChildren<ParticleEffect>() is not { } particles)
                continue;
            if (is_pause)
                particles.Pause();
            else
                particles.Play();
        }
    }

    /// <summary>Wing and cowl fly off: what is below is worth a look.</summary>
    private void onNakedFormation(int cast_id)
    {
        if (m_args.AnimatorAdapter.OrNull()?.GetCastNode(cast_id)?.GetComponentInChildren<BodyPartsController>() is not { } body)
            return;
        body.SetIsDetachWing(true);
        body.SetIsDetachCowl(true);
    }
}

/// <summary>Plays a cut-in to its end, also while the film stands still.</summary>
public sealed class LotteryHUDAnimationWatcher : Component
{
    private Animator? m_animator;
    public Action<LotteryHUDAnimationWatcher>? OnEndAnimation { get; set; }

    protected override void OnFirstFrame()
    {
        m_animator = GetComponent<Animator>();
        // Cut-ins above 1000 set TimeScale to 0; on scaled time their own animation would stand
        // still and never end.
        if (m_animator is not null)
            m_animator.IsUnscaled = true;
    }

    protected override void OnUpdate()
    {
        // Without a living animator the cut-in counts as over at once, so the end callback still
        // restores the clock.
        if (m_animator.IsAlive() && m_animator.GetState(0).NormalizedTime <= 1)
            return;
        // Switched off first, so the callback comes once.
        Enabled = false;
        OnEndAnimation?.Invoke(this);
    }
}

/// <summary>Holds the film for a moment of real time.</summary>
public sealed class LotteryTimeStop : Component
{
    private double m_start_time;
    private float m_within_time;

    public void SetStopTime(float seconds)
    {
        // Measured in real time, because the scaled clock stands still during the halt.
        m_start_time = App.Current.Clock.RealTime;
        m_within_time = seconds;
        App.Current.Clock.TimeScale = 0;
    }

    protected override void OnUpdate()
    {
        if (App.Current.Clock.RealTime - m_start_time > m_within_time)
            Destroy(this);
    }

    /// <summary>
    /// Restored here and not in OnUpdate, so the clock also runs again when the component is
    /// destroyed before its time is up.
    /// </summary>
    protected override void OnDestroyed() => App.Current.Clock.TimeScale = 1;
}

/// <summary>An effect that goes on when the film holds its racers.</summary>
public sealed class LotteryEffectNoPauseTag : Component;
