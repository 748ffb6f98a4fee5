/*
 * Plays one track per controller layer, the two sharing their index. Play, CrossFade and
 * transitions go through Begin, which resets a track and reports the new state. Once a frame
 * AnimationService calls AdvanceFrame, and Move first advances time and takes transitions on the
 * layers, then writes poses and calls events. Parameters and triggers are shared by the layers and
 * open the transitions. Tracks are made when first needed, so methods that use them from outside
 * call EnsureStarted first.
 */
namespace Tavrin.Engine;

public sealed partial class Animator
{
    /// <summary>What one layer plays.</summary>
    private sealed class Track
    {
        /// <summary>
        /// Null where the controller lacks the state asked for; Name still tells which it was.
        /// </summary>
        public AnimatorState? State;

        /// <summary>Name of what was asked for, also when the controller doesn't have it.</summary>
        public string Name = "";
        /// <summary>
        /// Seconds since the state's start. It isn't wrapped in a loop, which is how CallEvents
        /// tells the rounds apart.
        /// </summary>
        public double Time;

        /// <summary>Events up to here have been called.</summary>
        public double CalledTo = -1;
        /// <summary>
        /// IsFresh makes the next Move add no time, so a new state shows its start. IsSettled says
        /// that the last pose is written and needn't be written again.
        /// </summary>
        public bool IsFresh,
            IsSettled;
        /// <summary>
        /// The state being left, which keeps moving during the blend; null when nothing fades.
        /// </summary>
        public AnimatorState? FadingState;
        public double FadingTime;
        public float FadeSeconds,
            FadePassed;
        public float Weight = 1;
    }

    /// <summary>
    /// Holds just the values that were set; GetFloat takes others from the controller. Bools and
    /// whole numbers are kept as floats too.
    /// </summary>
    private readonly Dictionary<string, float> m_parameters = [];
    /// <summary>
    /// A trigger stays set until a transition that names it is taken, or until Rebind.
    /// </summary>
    private readonly HashSet<string> m_triggers = [];
    private readonly Dictionary<AnimationClip, CurveTarget[]> m_targets = new(ReferenceEqualityComparer.Instance);
    private Track[] m_tracks = [];
    /// <summary>
    /// The first flag asks OnEnabled for the default states. The second opens the ways marked
    /// OnChangeOnly and is lowered once Move has been through the layers.
    /// </summary>
    private bool m_must_restart = true,
        m_parameters_changed;

    public AnimatorController? Controller
    {
        get => m_controller;
        set
        {
            m_controller = value;
            Rebind();
        }
    }

    public int LayerCount => m_controller?.Layers.Length ?? 0;

    /// <summary>A layer has begun a state; a listener may play another one.</summary>
    public event Action<Animator, string, int>? StateEntered;

    protected internal override void OnCreated() => EnsureStarted();

    protected internal override void OnEnabled()
    {
        // Where OnCreated has started the layers the flag is down already, so a state played
        // before the first enabling isn't thrown away.
        if (m_must_restart)
            Restart();
        App.Current.Animation.Add(this);
    }

    protected internal override void OnDisabled()
    {
        // Hiding restarts the default states later; switching only this component off holds the pose.
        if (!GameObject.ActiveInHierarchy)
            m_must_restart = true;
        App.Current.Animation.Remove(this);
    }

    /// <summary>Starts a state from a normalised time; the same one again restarts it. Layer -1 = the first that has it.</summary>
    public void Play(string state, int layer = -1, float normalizedTime = 0)
    {
        EnsureStarted();
        // A state that no layer has goes to layer 0, where Begin records its name.
        if (layer < 0)
            layer = Math.Max(0, FindLayer(state));
        if (layer >= m_tracks.Length)
        {
            Log.Once(LogLevel.Warning, $"{Transform.Path} has no animation state '{state}'");
            // Without layers a single track still keeps the name and the time, so GetState can
            // answer for what was asked.
            if (m_tracks.Length == 0)
                m_tracks = [new Track()];
            layer = 0;
        }
        Begin(layer, state, normalizedTime);
    }

    public void Play(int stateHash, int layer = -1, float normalizedTime = 0) => Play(NameOf(stateHash), layer, normalizedTime);

    /// <summary>Blends into a state; the duration is a share of the current state's length.</summary>
    public void CrossFade(string state, float normalizedDuration, int layer)
    {
        EnsureStarted();
        // Without such a layer there is nothing to blend from, so the state is simply played.
        if (layer >= m_tracks.Length)
        {
            Play(state, layer);
            return;
        }
        Track track = m_tracks[layer];
        // Taken before Begin, which overwrites the state and the time and ends a running fade.
        AnimatorState? from = track.State;
        double time = track.Time;
        Begin(layer, state, normalizedTime: 0);
        if (from is null)
            return;
        track.FadingState = from;
        track.FadingTime = time;
        track.FadePassed = 0;
        // A share of 0.25 of a state of 2 seconds fades for 0.5 seconds. The floor of 0.001 keeps
        // the time above zero for a state without length.
        track.FadeSeconds = normalizedDuration * Math.Max(LengthOf(from), 0.001f);
    }

    /// <summary>Moves on by hand: 0 applies transitions and the pose at once, 10,000 reaches the final pose.</summary>
    public void Advance(float seconds)
    {
        EnsureStarted();
        // Otherwise a state that was just played would swallow the given seconds.
        foreach (Track track in m_tracks)
            track.IsFresh = false;
        Move(seconds * Speed);
    }

    internal void AdvanceFrame(float delta, float unscaledDelta) => Move((m_is_unscaled ? unscaledDelta : delta) * Speed);

    /// <summary>Back to the default states and parameters; places are looked up again.</summary>
    public void Rebind()
    {
        m_targets.Clear();
        m_parameters.Clear();
        m_triggers.Clear();
        // Dropping the tracks makes Restart build new ones with the weights of the layers.
        m_tracks = [];
        Restart();
    }

    public AnimatorStateInfo GetState(int layer = 0)
    {
        EnsureStarted();
        if (layer < 0 || layer >= m_tracks.Length)
            return new AnimatorStateInfo(Name: "", NameHash: 0, FullPathHash: 0, 1, Length: 0, IsLooping: false, Speed: 0);
        Track track = m_tracks[layer];
        float length = track.State is null ? 0 : LengthOf(track.State);
        // Without a length it counts as ended from the start, and as past its end from the next frame on.
        float normalized = (float)(length > 0 ? track.Time / length : 1 + track.Time);
        string layerName = m_controller is { } c && layer < c.Layers.Length ? c.Layers[layer].Name : "";
        return new AnimatorStateInfo(
            track.Name,
            Hash(track.Name),
            PathHash(layerName, track.Name),
            normalized,
            length,
            track.State is not null && IsLooping(track.State),
            Speed * (track.State?.Speed ?? 1)
        );
    }

    public bool HasState(string state, int layer = -1) =>
        layer < 0 ? FindLayer(state) >= 0 : layer < LayerCount && FindState(layer, state) is not null;

    public void SetLayerWeight(int layer, float weight)
    {
        EnsureStarted();
        if (layer < 0 || layer >= m_tracks.Length)
            return;
        m_tracks[layer].Weight = Math.Clamp(weight, 0, 1);
        // An ended clip is no longer written, so the new weight would not show without this.
        m_tracks[layer].IsSettled = false;
    }

    public bool GetBool(string name) => GetFloat(name) != 0;

    public void SetBool(string name, bool value) => SetFloat(name, value ? 1 : 0);

    public void SetInt(string name, int value) => SetFloat(name, value);

    /// <summary>
    /// A value that was set comes first, then the controller's default, then 0 for an unknown name.
    /// </summary>
    public float GetFloat(string name)
    {
        if (m_parameters.TryGetValue(name, out float value))
            return value;
        foreach (AnimatorParameter parameter in m_controller?.Parameters ?? [])
            if (parameter.Name == name)
                return parameter.Value;
        return 0;
    }

    public void SetFloat(string name, float value)
    {
        // Setting the same value again is no change and doesn't open the ways marked OnChangeOnly.
        if (GetFloat(name) == value)
            return;
        m_parameters[name] = value;
        m_parameters_changed = true;
    }

    public void SetTrigger(string name)
    {
        m_triggers.Add(name);
        m_parameters_changed = true;
    }

    public IEnumerable<AnimationClip> Clips =>
        m_controller is null
            ? []
            : m_controller.Layers.SelectMany(l => l.States).Select(static s => s.Clip).OfType<AnimationClip>().Distinct();

    private void EnsureStarted()
    {
        if (m_tracks.Length == 0 && LayerCount > 0)
            Restart();
    }

    private void Restart()
    {
        m_must_restart = false;
        if (m_controller is null)
            return;
        // With the count unchanged the tracks stay, so weights from SetLayerWeight outlast hiding;
        // parameters stay as well.
        if (m_tracks.Length != m_controller.Layers.Length)
            m_tracks = [.. m_controller.Layers.Select(l => new Track { Weight = l.Weight })];
        // A layer without states keeps an empty track, so that the indices still match.
        for (int i = 0; i < m_tracks.Length; i++)
            if (m_controller.Layers[i].States is [var first, ..])
                Begin(i, first.Name, 0);
        m_parameters_changed = true;
    }

    private void Begin(int layer, string name, float normalizedTime)
    {
        Track track = m_tracks[layer];
        AnimatorState? state = FindState(layer, name);
        if (state is null && name.Length > 0)
            Log.Once(LogLevel.Warning, $"{Transform.Path} has no animation state '{name}'");
        track.State = state;
        track.Name = name;
        // Half of a state of 2 seconds starts at second 1. An unknown state counts as 1 second
        // long here.
        track.Time = normalizedTime * (state is null ? 1 : LengthOf(state));
        // -1 lies before an event at 0, so that one is still called. A start further in counts the
        // events up to there as called.
        track.CalledTo = normalizedTime > 0 ? track.Time : -1;
        track.IsFresh = true;
        track.IsSettled = false;
        track.FadingState = null;
        // Raised last, so a listener that plays another state finds the track complete and isn't
        // overwritten by the lines above.
        StateEntered?.Invoke(this, name, layer);
    }

    private void Move(float seconds)
    {
        for (int i = 0; i < m_tracks.Length; i++)
        {
            Track track = m_tracks[i];
            double step = track.IsFresh ? 0 : seconds * (track.State?.Speed ?? 1);
            track.IsFresh = false;
            track.Time += step;
            if (track.FadingState is not null)
            {
                // The old state moves at the speed of the new one, as both share the step.
                track.FadingTime += step;
                track.FadePassed += (float)step;
                if (track.FadePassed >= track.FadeSeconds)
                    track.FadingState = null;
                track.IsSettled = false;
            }
            // At most 8 transitions a frame, so states that lead to one another can't hold up the
            // game. Events of states passed on the way are called in between.
            for (int turns = 0; turns < 8 && TakeTransition(i); turns++)
                CallEvents(track);
        }
        // Lowered after the layers have seen the change and before the events below, so what those
        // events set counts in the next Move.
        m_parameters_changed = false;
        for (int i = 0; i < m_tracks.Length; i++)
        {
            if (!m_tracks[i].IsSettled)
                Pose(i);
            // Called after the pose, so event methods find the nodes where this frame puts them.
            CallEvents(m_tracks[i]);
        }
    }

    /// <summary>Goes to the next state if a way there is open. What is over of the time goes along.</summary>
    private bool TakeTransition(int layer)
    {
        if (m_controller is null || layer >= m_controller.Layers.Length)
            return false;
        Track track = m_tracks[layer];
        float length = track.State is null ? 0 : LengthOf(track.State);
        // A clip without length ends only after some time has passed, so its pose gets written
        // once. A state without clip and length ends at once.
        bool ended = track.Time >= length && (track.State is null || length > 0 || track.Time > 0 || track.State.Clip is null);
        foreach (AnimatorTransition way in m_controller.Layers[layer].Transitions)
        {
            // An empty From leads away from any state. The first open way in the controller's
            // order wins.
            if (way.From.Length > 0 && way.From != track.Name)
                continue;
            if (way.To == track.Name || way.AtEnd && !ended || way.OnChangeOnly && !m_parameters_changed || !Holds(way.Conditions))
                continue;
            // Used up before the next turn, so one trigger doesn't open a second way that needs
            // it.
            foreach (AnimatorCondition condition in way.Conditions)
                m_triggers.Remove(condition.Parameter);
            // A state of 1 second that stands at 1.05 hands 0.05 to the next one, so chained clips
            // don't fall behind.
            double over = way.AtEnd ? Math.Max(0, track.Time - length) : 0;
            AnimatorState? from = track.State;
            double time = track.Time;
            // Events before the end are still due in the old state and would be lost once Begin
            // switches.
            if (way.AtEnd)
                CallEvents(track);
            Begin(layer, way.To, 0);
            track.IsFresh = false;
            track.Time = over;
            if (way.Fade > 0 && from is not null)
            {
                track.FadingState = from;
                track.FadingTime = time;
                track.FadeSeconds = way.Fade;
                track.FadePassed = (float)over;
            }
            return true;
        }
        return false;
    }

    private bool Holds(AnimatorCondition[] conditions)
    {
        foreach (AnimatorCondition c in conditions)
        {
            // A set trigger reads as 1, so conditions test it like a bool.
            float value = m_triggers.Contains(c.Parameter) ? 1 : GetFloat(c.Parameter);
            bool holds = c.Test switch
            {
                '!' => value != c.Value,
                '<' => value < c.Value,
                '>' => value > c.Value,
                _ => value == c.Value,
            };
            if (!holds)
                return false;
        }
        return true;
    }

    private void Pose(int layer)
    {
        Track track = m_tracks[layer];
        bool additive = m_controller is not null && layer < m_controller.Layers.Length && m_controller.Layers[layer].IsAdditive;
        float weight = track.Weight;
        // The old state is written first at full weight and the new one over it with a growing
        // share: 0.1 of 0.4 seconds gives a quarter.
        if (track.FadingState is { } from)
        {
            Write(from, track.FadingTime, weight, additive);
            if (track.State is not null)
                Write(track.State, track.Time, weight * Math.Clamp(track.FadePassed / track.FadeSeconds, 0, 1), additive);
            return;
        }
        if (track.State is null)
        {
            track.IsSettled = true;
            return;
        }
        Write(track.State, track.Time, weight, additive);
        // A clip that has ended has written its last values; others may change them from now on. Added values must come every frame.
        track.IsSettled = !additive && !IsLooping(track.State) && track.Time >= LengthOf(track.State);
    }

    private void Write(AnimatorState state, double time, float weight, bool additive)
    {
        if (weight <= 0 || state.Clip is not { } clip)
            return;
        float at = PlaceInClip(state, clip, time);
        foreach (CurveTarget target in TargetsOf(clip))
            target.Apply(at, weight, additive);
    }

    private float PlaceInClip(AnimatorState state, AnimationClip clip, double time)
    {
        if (clip.Length <= 0)
            return 0;
        // With a looping state of 3 seconds and a clip of 2, time 5.5 becomes 2.5 and then 0.5.
        // Without looping the clip stays at its end.
        return (float)(IsLooping(state) ? time % LengthOf(state) % clip.Length : Math.Min(time, clip.Length));
    }

    private CurveTarget[] TargetsOf(AnimationClip clip)
    {
        // A target that has died makes the whole clip look up its nodes again.
        if (m_targets.TryGetValue(clip, out CurveTarget[]? targets) && Array.TrueForAll(targets, static t => t.IsAlive))
            return targets;
        targets = [.. clip.Curves.Select(c => new CurveTarget(c, Transform))];
        if (Array.Find(targets, static t => !t.IsAlive) is { } missing)
        {
            Log.Once(LogLevel.Debug, $"clip '{clip.Name}' on {Transform.Path} finds no '{missing.Description}'");
            // Missing targets are left out of the cache, so they aren't searched for every frame.
            // A node that appears later is found after Rebind, or when another target of the clip
            // dies.
            targets = Array.FindAll(targets, static t => t.IsAlive);
        }
        return m_targets[clip] = targets;
    }

    private void CallEvents(Track track)
    {
        if (track.State is not { } state || state.Clip is not { Events.Length: > 0 } clip)
        {
            track.CalledTo = track.Time;
            return;
        }
        double from = track.CalledTo,
            to = track.Time,
            length = LengthOf(state);
        // Set before the calls, so an event method that advances this animator doesn't get the
        // same events again.
        track.CalledTo = to;
        if (to <= from)
            return;
        bool loops = IsLooping(state) && length > 0;
        foreach (AnimationEvent e in clip.Events)
        {
            // In a loop an event comes once a round, and at most once a frame.
            double due = loops ? e.Time + Math.Floor((to - e.Time) / length) * length : e.Time;
            // With length 2 and an event at 0.5, going from 3.9 to 4.6 makes it due at 4.5. The
            // first test stops a round before the start: with length 1 and time 0.3 it would be
            // due at -0.5, which is after the initial -1.
            if (due < e.Time || due <= from || due > to)
                continue;
            AnimationService.Call(this, e);
            if (!ReferenceEquals(track.State, state) || track.CalledTo != to)
                return; // the call has played something else
        }
    }

    /// <summary>
    /// A length given by the state wins over that of its clip; with neither it is 0.
    /// </summary>
    private float LengthOf(AnimatorState state) => state.Length > 0 ? state.Length : state.Clip?.Length ?? 0;

    private bool IsLooping(AnimatorState state) => state.IsLooping || state.Clip is { IsLooping: true };

    private AnimatorState? FindState(int layer, string name)
    {
        if (m_controller is null || layer >= m_controller.Layers.Length)
            return null;
        foreach (AnimatorState state in m_controller.Layers[layer].States)
            if (state.Name == name)
                return state;
        return null;
    }

    private int FindLayer(string name)
    {
        for (int i = 0; i < LayerCount; i++)
            if (FindState(i, name) is not null)
                return i;
        return -1;
    }

    /// <summary>A state by the hash of its name, alone or with its layer's.</summary>
    private string NameOf(int hash)
    {
        // Layer "Base" with state "Idle" answers to the hash of "Idle" and to that of "Base.Idle".
        // The first match in layer order wins.
        if (m_controller is not null)
            foreach (AnimatorLayer layer in m_controller.Layers)
            foreach (AnimatorState state in layer.States)
                if (Hash(state.Name) == hash || PathHash(layer.Name, state.Name) == hash)
                    return state.Name;
        // No state matched, so the number itself becomes the name and appears in the warning about
        // an unknown state.
        return $"#{hash}";
    }
}
