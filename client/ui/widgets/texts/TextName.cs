/*
 * Sets an animator flag when the label's text is wider than its mask. OnEnabled and each layout
 * notice with a changed text lead to UpdateView, which turns the flag off at once for a new text
 * and measures after a short wait. The stored text tells a new name from a repeated notice.
 */
namespace Tavrin.Client.Ui;

/// <summary>Scrolls a name that is wider than its window.</summary>
public sealed class TextName : Component
{
    private static readonly int AnimationHaseOff = Animator.Hash("CM_TextName_Off");
    private const string FLAG_ACTIVE = "FlagActive";

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RectTransform m_transform_mask = null!;

    [SceneData]
    private RectTransform m_transform_text = null!;
    private string m_text = "";
    private Routine? m_wait;
    private Label? m_label;

    protected override void OnEnabled()
    {
        m_label = m_transform_text.GetComponent<Label>();
        if (m_label is not null)
        {
            // Disabling does not unsubscribe, so removing first keeps a second enabling from
            // adding the handler twice.
            m_label.LayoutDirty -= OnLayoutDirty;
            m_label.LayoutDirty += OnLayoutDirty;
        }
        UpdateView();
    }

    protected override void OnDestroyed()
    {
        if (m_label is not null)
            m_label.LayoutDirty -= OnLayoutDirty;
        CoroutineHelper.StopStaticCoroutine(m_wait);
    }

    public void UpdateView()
    {
        if (!m_label.IsAlive())
            return;
        if (m_text != m_label.Text)
        {
            m_text = m_label.Text;
            m_animator.Play(AnimationHaseOff, 0);
            m_animator.SetBool(FLAG_ACTIVE, false);
        }
        // A wait still running is dropped, so that at most one measurement is pending and it
        // counts from the latest call.
        CoroutineHelper.StopStaticCoroutine(m_wait);
        m_wait = Waits.WaitCount(2, () => // by then the new text is laid out
        {
            m_wait = null;
            if (m_animator.IsAlive() && m_animator.IsActiveAndEnabled) // a hidden text still has its old width
                m_animator.SetBool(FLAG_ACTIVE, m_transform_text.Rect.Width > m_transform_mask.Rect.Width);
        });
    }

    private void OnLayoutDirty()
    {
        if (m_label.IsAlive() && m_label.Text != m_text)
            UpdateView();
    }
}
