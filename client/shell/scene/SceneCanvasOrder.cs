using static Tavrin.Client.Shell.SceneManifest;

namespace Tavrin.Client.Shell;

/// <summary>
/// Draw order of all scenes, back to front. A scene that becomes active comes to the top, one that must stand in front of another
/// directly above it, a HUD above all its users; each layer has its own range of sorting orders.
/// </summary>
internal sealed class SceneCanvasOrder
{
    // Declarations that contradict each other would move scenes for ever.
    private const int MOST_PASSES = 16;

    private readonly List<SceneID> m_order = [];
    private readonly List<SceneObject> m_scenes = [];
    private bool m_is_dirty;

    public IReadOnlyList<SceneID> Order => m_order;

    public void Enter(SceneObject scene)
    {
        SceneID id = scene.SceneID;
        if (scene.EnabledActiveScene)
            m_order.Remove(id);
        if (!m_order.Contains(id))
            m_order.Add(id);
        m_is_dirty = true;
    }

    /// <summary>The users of some scene changed: a HUD may have to rise.</summary>
    public void UsersChanged() => m_is_dirty = true;

    public void Leave(SceneID id)
    {
        m_order.Remove(id);
        m_is_dirty = true;
    }

    /// <summary>Once a frame; does nothing when nothing has changed.</summary>
    public void Refresh(Func<SceneID, SceneObject?> scene_of, Func<SceneID, IntSet> users_of)
    {
        m_scenes.Clear();
        foreach (SceneID id in m_order)
            if (scene_of(id) is { } scene)
            {
                m_scenes.Add(scene);
                m_is_dirty |= scene.IsFrontOfDirty;
            }
        if (!m_is_dirty)
            return;
        m_is_dirty = false;
        for (int pass = 0; pass < MOST_PASSES && Place(scene_of, users_of); pass++) { }
        foreach (SceneObject scene in m_scenes)
        {
            scene.IsFrontOfDirty = false;
            scene.CanvasSortingOrder = SortingOrderOf(scene, m_order.IndexOf(scene.SceneID), users_of(scene.SceneID), scene_of);
        }
    }

    private bool Place(Func<SceneID, SceneObject?> scene_of, Func<SceneID, IntSet> users_of)
    {
        bool has_moved = false;
        for (int at = 0; at < m_order.Count; at++)
        {
            if (scene_of(m_order[at])?.IsFrontOf is { } below)
                has_moved |= MoveAbove(m_order[at], below);
            SceneID here = m_order[at];
            if (LayerOf(scene_of(here)) != CanvasSortingOrderDefine.HUD)
                continue;
            foreach (int user in users_of(here))
                has_moved |= MoveAbove(here, (SceneID)user);
        }
        return has_moved;
    }

    private bool MoveAbove(SceneID id, SceneID below)
    {
        int from = m_order.IndexOf(id),
            to = m_order.IndexOf(below);
        if (to <= from)
            return false;
        m_order.RemoveAt(from);
        m_order.Insert(to, id);
        return true;
    }

    private static CanvasSortingOrderDefine LayerOf(SceneObject? scene) =>
        scene?.Manifest?.CanvasSortingOrder ?? CanvasSortingOrderDefine.Unspecified;

    private static int SortingOrderOf(SceneObject scene, int place, IntSet users, Func<SceneID, SceneObject?> scene_of)
    {
        switch (LayerOf(scene))
        {
            case CanvasSortingOrderDefine.Header:
                return 18000 + place;
            case CanvasSortingOrderDefine.Footer:
                return 19000 + place;
            case CanvasSortingOrderDefine.HUD:
                int highest = -1;
                foreach (int user in users)
                    highest = Math.Max(highest, BaseOf(LayerOf(scene_of((SceneID)user))));
                return highest + place;
            case var layer:
                return BaseOf(layer) is >= 0 and var start ? start + place : (int)layer;
        }
    }

    private static int BaseOf(CanvasSortingOrderDefine layer) =>
        layer switch
        {
            CanvasSortingOrderDefine.Back => 0,
            CanvasSortingOrderDefine.Unspecified => 10000,
            CanvasSortingOrderDefine.LittleFront => 15000,
            CanvasSortingOrderDefine.Front => 20000,
            _ => -1,
        };
}
