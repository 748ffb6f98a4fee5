/*
 * Steps a list of cuts through the animators of a film's set and tells the owner when the last one
 * is over. SetParameters comes first, since it empties the links that AttachCast then fills by
 * handing each machine to the LotteryCastListener that has its lane. SetupInitialCastAnimation can
 * show the opening pose; StartAll then switches the component on, and OnUpdate moves
 * m_current_index forward when the running cut has ended. StopAll halts the set without calling
 * the end callback.
 */
namespace Tavrin.Client.Menu;

/// <summary>Plays the cuts of a film one after another on everything that moves, and knows which machine plays whom.</summary>
public sealed class LotteryAnimatorAdapter : Component
{
    public readonly record struct CastLink(int CastID, int NodeID, GameObject? CastNode);

    [SceneData]
    private Animator[] m_demo_animators = [];

    /// <summary>Its clips call the film's sounds and effects.</summary>
    [SceneData]
    private Animator? m_event_animator;

    [SceneData]
    private GameObject[] m_cast_roots = [];
    private Action<bool>? m_on_end_animation;
    private readonly List<CastLink> m_cast_link_list = [];
    private string[] m_cut_name_list = [];
    private string m_state_suffix = "";
    private int m_current_index;

    public Action<string>? OnChangeState { get; set; }
    public Action<bool>? OnEndAnimation
    {
        get => m_on_end_animation;
        set => m_on_end_animation = value;
    }
    public IReadOnlyList<CastLink> CastLinkList => m_cast_link_list;
    private IEnumerable<LotteryCastListener> Listeners => GetComponentsInChildren<LotteryCastListener>(includeInactive: true);
    /// <summary>
    /// The event animator comes last, so the visible animators have taken up a cut before its clips
    /// begin.
    /// </summary>
    private IEnumerable<Animator> Animators => !m_event_animator.IsAlive() ? m_demo_animators : m_demo_animators.Append(m_event_animator);

    public void SetParameters(string[] cut_list, string state_suffix)
    {
        m_cut_name_list = cut_list;
        m_state_suffix = state_suffix;
        m_current_index = 0;
        m_cast_link_list.Clear();
    }

    public void AttachCast(int cast_id, int node_id, GameObject? cast_object)
    {
        if (cast_object == null)
            return;
        foreach (GameObject root in m_cast_roots)
        {
            // The first root whose listener has the lane takes the object; roots without a
            // listener are passed over. If none takes it, no link is made.
            if (root.GetComponent<LotteryCastListener>() is not { } listener || !listener.AttachCast(node_id, cast_object))
                continue;
            // Drops an older link of the same cast, because GetCastNode returns the first match.
            m_cast_link_list.RemoveAll(link => link.CastID == cast_id);
            m_cast_link_list.Add(new CastLink(cast_id, node_id, listener.GetCastNode(node_id)));
            return;
        }
    }

    public void DetachAll()
    {
        foreach (LotteryCastListener listener in Listeners)
            listener.DetachAllCast();
        m_cast_link_list.Clear();
    }

    /// <summary>Everything stands as the first cut begins.</summary>
    public void SetupInitialCastAnimation()
    {
        if (m_cut_name_list.Length == 0)
            return;
        // The event animator is left out, so its sounds and effects don't start with the pose.
        foreach (Animator animator in m_demo_animators)
        {
            changeAnimationState(animator, m_cut_name_list[0]);
            animator.Enabled = false;
        }
    }

    /// <param name="on_end_animation">False when the last cut has ended, true when somebody ends the film before.</param>
    public void StartAll(Action<bool>? on_end_animation)
    {
        // Without cuts nothing starts, and the callback is neither stored nor called.
        if (m_cut_name_list.Length == 0)
            return;
        foreach (LotteryCastListener listener in Listeners)
            listener.SetActive(1);
        m_on_end_animation = on_end_animation;
        m_current_index = 0;
        changeAnimation(m_cut_name_list[0]);
        Enabled = true;
    }

    public void StopAll()
    {
        foreach (Animator animator in Animators)
            animator.Enabled = false;
        foreach (LotteryCastListener listener in Listeners)
            listener.SetActive(0);
        Enabled = false;
    }

    public void SetCastPause(bool is_pause)
    {
        foreach (LotteryCastListener listener in Listeners)
            listener.SetCastObjectPause(is_pause);
    }

    /// <summary>
    /// Gives -1 when no root bears this tag, which GetCastRoot answers with null.
    /// </summary>
    public int FindFirstCastRoot(LotteryCastTag.CastType cast_type) =>
        Array.FindIndex(m_cast_roots, root => root.GetComponent<LotteryCastTag>()?.Type == cast_type);

    public GameObject? GetCastRoot(int index) => m_cast_roots.ElementAtOrDefault(index);

    /// <summary>
    /// CastLink is a struct, so a failed Find gives its default, whose CastNode is null.
    /// </summary>
    public GameObject? GetCastNode(int cast_id) => m_cast_link_list.Find(link => link.CastID == cast_id).CastNode;

    /// <summary>
    /// The furthest point among the running animators: 0.5 of a length of 4 gives 2, 0.9 of a
    /// length of 3 gives 2.7, so the answer is 2.7. DefaultIfEmpty keeps Max from throwing when all
    /// are off.
    /// </summary>
    public float GetAnimationTime() =>
        Animators
            .Where(static animator => animator.Enabled)
            .Select(static animator => animator.GetState(0))
            .Select(static state => state.Length * state.NormalizedTime)
            .DefaultIfEmpty(0)
            .Max();

    private void changeAnimation(string cut)
    {
        foreach (Animator animator in Animators)
            changeAnimationState(animator, cut);
        OnChangeState?.Invoke(cut);
    }

    /// <summary>A group of racers may have its own form of a cut; what takes no part in a cut rests.</summary>
    private void changeAnimationState(Animator animator, string cut)
    {
        // With cut "Run" and suffix "B" the state "Run_B" is preferred, and "Run" is taken where
        // the animator lacks it.
        string own = m_state_suffix.Length > 0 ? $"{cut}_{m_state_suffix}" : cut,
            state = animator.HasState(own, 0) ? own : cut;
        animator.Enabled = animator.HasState(state, 0);
        if (!animator.Enabled)
            return;
        animator.Play(state, 0);
        // Advancing by zero puts the first pose on at once.
        animator.Advance(0);
    }

    protected override void OnFirstFrame() => StopAll();

    protected override void OnUpdate()
    {
        // Disabled animators don't count, so a cut lasts as long as its slowest player, and a cut
        // that no animator knows is over at the next update.
        if (m_cut_name_list.Length == 0 || Animators.Any(static animator => animator.Enabled && !animator.IsEnd()))
            return;
        // With three cuts the index runs 0, 1, 2; the step to 3 falls through to the end.
        if (++m_current_index < m_cut_name_list.Length)
        {
            changeAnimation(m_cut_name_list[m_current_index]);
            return;
        }
        Enabled = false; // the last picture stands until its screen takes it away
        // Called after switching off, so a callback that starts the film again leaves the
        // component enabled.
        m_on_end_animation?.Invoke(false);
    }
}
