/*
 * Marks the parts of the film's set with a type, and keeps the machines that stand on its lanes.
 * LotteryCastListener holds one CastData for each occupied lane: AttachCast adds it, DetachCast
 * removes it and destroys the object. Switching and pausing go through that list and reach the
 * machine inside each object, if it has one.
 */
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>What a part of the film's set is.</summary>
public sealed class LotteryCastTag : Component
{
    public enum CastType
    {
        Object,
        Bg,
        Camera,
        Event,
    }

    [SceneData]
    private CastType m_cast_type;
    public CastType Type => m_cast_type;
}

/// <summary>Takes built machines under its lanes and switches them.</summary>
public sealed class LotteryCastListener : Component
{
    private sealed class CastData(int id, GameObject cast)
    {
        public int ID => id;
        public GameObject Cast => cast;
        private MachineObject? m_machine;

        /// <summary>None for things that don't run.</summary>
        public MachineObject? Machine =>
            m_machine.OrNull() ?? (m_machine = cast.GetComponentInChildren<MachineObject>(includeInactive: true));
    }

    [SceneData]
    private string m_attach_node_format = "Lane{0}";
    private readonly List<CastData> m_cast_data_list = [];

    /// <summary>False when it has no such lane.</summary>
    public bool AttachCast(int node_id, GameObject? cast_object)
    {
        // With the default format, node 3 is looked for as "Lane3". This test comes before
        // DetachCast, so an unknown lane changes nothing.
        if (Transform.FindDeep(string.Format(m_attach_node_format, node_id)) is not { } lane)
            return false;
        // The former occupant is destroyed, even when the new object turns out to be dead and the
        // lane stays empty.
        DetachCast(node_id);
        if (!cast_object.IsAlive())
            return false;
        m_cast_data_list.Add(new CastData(node_id, cast_object));
        cast_object.Transform.SetParent(lane, keepWorldPlacement: false);
        return true;
    }

    public void DetachCast(int node_id)
    {
        if (m_cast_data_list.Find(data => data.ID == node_id) is not { } data)
            return;
        m_cast_data_list.Remove(data);
        // The object may have been destroyed elsewhere; its entry goes all the same.
        if (data.Cast != null)
            RaceUtility.DestroyNode(data.Cast);
    }

    public void DetachAllCast()
    {
        // DetachCast shrinks the list, so the first entry is taken until none is left.
        while (m_cast_data_list.Count > 0)
            DetachCast(m_cast_data_list[0].ID);
    }

    public GameObject? GetCastNode(int node_id) => m_cast_data_list.Find(data => data.ID == node_id)?.Cast;

    // Clips call these, too.
    public void SetActive(int is_active) => m_cast_data_list.ForEach(data => switchActive(data, is_active > 0));

    public void ActivateCast(int node_id) => switchActive(m_cast_data_list.Find(data => data.ID == node_id), is_active: true);

    public void DeactivateCast(int node_id) => switchActive(m_cast_data_list.Find(data => data.ID == node_id), is_active: false);

    /// <summary>
    /// Works on the machines alone: the objects stay visible, unlike with SetActive.
    /// </summary>
    public void SetCastObjectPause(bool is_pause)
    {
        foreach (CastData data in m_cast_data_list)
        {
            if (is_pause)
                data.Machine.OrNull()?.Stop();
            else
                data.Machine.OrNull()?.PowerOn();
        }
    }

    private static void switchActive(CastData? data, bool is_active)
    {
        if (data is null || data.Cast == null)
            return;
        data.Cast.SetActive(is_active);
        // Asks for the real state, not the wish: an object switched on beneath an inactive parent
        // still has its machine powered off.
        if (data.Cast.ActiveInHierarchy)
            data.Machine.OrNull()?.PowerOn();
        else
            data.Machine.OrNull()?.PowerOff();
    }
}
