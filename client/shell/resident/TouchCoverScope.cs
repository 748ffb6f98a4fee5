/*
 * Ties a scene's set-up mark on the touch cover to the lifetime of an object: the constructor sets
 * the mark and Dispose takes it away. The mark is held once per scene id, but protection is a
 * count, so each enter has to be matched by exactly one leave.
 */
namespace Tavrin.Client.Shell;

/// <summary>Keeps the input cover up while a scene sets itself up. With protection an error on the board doesn't lift it.</summary>
public sealed class TouchCoverScope : Disposable
{
    private readonly TouchCover? m_touch_cover = TouchCover.Instance;
    private readonly SceneID m_scene_id;
    private readonly bool m_enable_protection;

    public TouchCoverScope()
        : this(SceneStock.GetActiveSceneObject()?.SceneID ?? SceneID.Resident) { }

    public TouchCoverScope(SceneID scene_id, bool enable_protection = false)
    {
        m_scene_id = scene_id;
        m_enable_protection = enable_protection;
        if (!m_touch_cover.IsAlive())
            return;
        m_touch_cover.ActivateSceneSetUpCover(scene_id);
        if (enable_protection)
            m_touch_cover.EnterSceneSetUpCoverProtection();
    }

    protected override void Dispose(bool disposing)
    {
        // The IsDisposed check keeps a second Dispose from lowering the protection count twice.
        if (disposing && !IsDisposed && m_touch_cover.IsAlive())
        {
            m_touch_cover.DeactivateSceneSetUpCover(m_scene_id);
            if (m_enable_protection)
                m_touch_cover.LeaveSceneSetUpCoverProtection();
        }
        base.Dispose(disposing);
    }
}
