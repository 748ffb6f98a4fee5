namespace Tavrin.Client.Menu;

/// <summary>
/// Shows and hides a part of a screen without switching it off: it stays laid out and comes back as it was. The scripts, animators and
/// inner switchers that are named to it rest meanwhile.
/// </summary>
public sealed class UIComponentDisplaySwitcher : Component
{
    [SceneData]
    private CanvasGroup? m_canvas_group;

    [SceneData]
    private Component?[] m_scripts = [];

    [SceneData]
    private Animator?[] m_animators = [];

    [SceneData]
    private UIComponentDisplaySwitcher?[] m_switchers = [];

    [SceneData]
    private bool m_is_active = true;

    public bool IsActive => m_is_active;

    protected override void OnCreated() => m_canvas_group = m_canvas_group.OrNull() ?? GameObject.GetOrAddComponent<CanvasGroup>();

    public void Activate() => SetActive(true);

    public void Inactivate() => SetActive(false);

    public void SetActive(bool is_active)
    {
        if (m_is_active == is_active)
            return;
        m_is_active = is_active;
        if (m_canvas_group.OrNull() is { } group)
        {
            group.Alpha = is_active ? 1 : 0;
            group.TakesTouches = is_active;
        }
        Move(is_active);
    }

    /// <summary>Inner switchers keep their own state: hidden ones go on resting when the outer part comes back.</summary>
    private void Move(bool moves)
    {
        foreach (Component? script in m_scripts)
            if (script.IsAlive())
                script.Enabled = moves;
        foreach (Animator? animator in m_animators)
            if (animator.IsAlive())
                animator.Speed = moves ? 1 : 0;
        foreach (UIComponentDisplaySwitcher? inner in m_switchers)
            if (inner.IsAlive() && (!moves || inner.IsActive))
                inner.Move(moves);
    }
}
