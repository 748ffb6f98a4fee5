/*
 * Keeps one lock among several buttons: the first to call Aquire holds it and may call again,
 * others are refused until that same button calls Release or Reset drops the lock.
 */
namespace Tavrin.Client.Ui;

/// <summary>Lets one of the buttons below it be pressed at a time.</summary>
public sealed class ButtonExGroup : Component
{
    private ButtonEx? m_lock_button;

    public bool HasLocked => m_lock_button != null;

    public bool Aquire(ButtonEx? target)
    {
        if (target == null || HasLocked && m_lock_button != target)
            return false;
        m_lock_button = target;
        return true;
    }

    public bool Release(ButtonEx? target)
    {
        if (target == null || m_lock_button != target)
            return false;
        m_lock_button = null;
        return true;
    }

    public void Reset() => m_lock_button = null;
}
