/*
 * Keeps the components whose hooks run in a frame, and the objects waiting for removal. Add puts a
 * component into the lists its type asks for; Remove only marks those lists, and each sweeps
 * itself at the end of its next run. App.RunFrame runs first-frame hooks before the fixed, update
 * and late phases, and empties the removal queue after drawing. Both queues swap two lists, so
 * entries added during a pass go to the next one.
 */
namespace Tavrin.Engine;

/// <summary>Who wants steps, updates and late updates, by order and then by the time of enabling.</summary>
internal sealed class HookLists
{
    /// <summary>
    /// Each list owns one bit of the component's ListedPhases, so the three numbers must not
    /// overlap.
    /// </summary>
    private readonly PhaseList m_fixed = new(1, static c => c.OnFixedStep()),
        m_update = new(2, static c => c.OnUpdate()),
        m_late = new(4, static c => c.OnLateUpdate());
    private List<Component> m_first = [],
        m_first_running = [];

    public void Add(Component component, ComponentType type)
    {
        if (!component.HadFirstFrame && type.Has(Hook.FirstFrame))
            m_first.Add(component);
        if (type.Has(Hook.FixedStep))
            m_fixed.Add(component, type.Order);
        if (type.Has(Hook.Update))
            m_update.Add(component, type.Order);
        if (type.Has(Hook.LateUpdate))
            m_late.Add(component, type.Order);
    }

    /// <summary>
    /// Takes nothing out, so a list that is being run keeps its indices; the sweep finds who left
    /// by IsHookedUp.
    /// </summary>
    public void Remove(ComponentType type)
    {
        if (type.Has(Hook.FixedStep))
            m_fixed.IsDirty = true;
        if (type.Has(Hook.Update))
            m_update.IsDirty = true;
        if (type.Has(Hook.LateUpdate))
            m_late.IsDirty = true;
    }

    /// <summary>First-frame hooks of all that were enabled since, also of those that these hooks create.</summary>
    public void RunFirstFrames()
    {
        // Hooks that keep creating components would hold the frame forever; after 100 rounds the
        // rest stays queued for the next call.
        for (int round = 0; m_first.Count > 0 && round < 100; round++)
        {
            (m_first, m_first_running) = (m_first_running, m_first);
            foreach (Component component in m_first_running)
            {
                // One that isn't running drops out with HadFirstFrame unset, so a later Add queues
                // it again.
                if (!component.IsRunning || component.HadFirstFrame)
                    continue;
                // Set before the call, so a hook that throws isn't tried again.
                component.HadFirstFrame = true;
                Guard.Run(component, static c => c.OnFirstFrame());
            }
            m_first_running.Clear();
        }
    }

    public void RunFixedSteps() => m_fixed.Run();

    public void RunUpdates() => m_update.Run();

    public void RunLateUpdates() => m_late.Run();

    private sealed class PhaseList(int bit, Action<Component> call)
    {
        private readonly List<(int order, List<Component> members)> m_groups = [];
        public bool IsDirty;

        public void Add(Component component, int order)
        {
            if ((component.ListedPhases & bit) != 0)
                return; // left and came back before the list was swept
            component.ListedPhases |= bit;
            // Groups stay sorted by ascending order: with 0 and 10 present, order 5 stops at index
            // 1 and is inserted there.
            int at = 0;
            while (at < m_groups.Count && m_groups[at].order < order)
                at++;
            if (at == m_groups.Count || m_groups[at].order != order)
                m_groups.Insert(at, (order, []));
            m_groups[at].members.Add(component);
        }

        public void Run()
        {
            for (int g = 0; g < m_groups.Count; g++)
            {
                List<Component> members = m_groups[g].members;
                int count = members.Count; // those who join now wait for the next round
                for (int i = 0; i < count; i++)
                    if (members[i].IsRunning)
                        Guard.Run(members[i], call);
            }
            if (!IsDirty)
                return;
            IsDirty = false;
            foreach ((_, List<Component> members) in m_groups)
            {
                // Packs in place and keeps the sequence: of A, B, C with B gone, kept ends at 2
                // and the last entry is cut. Clearing the bit lets B be added again.
                int kept = 0;
                for (int i = 0; i < members.Count; i++)
                    if (members[i].IsHookedUp)
                        members[kept++] = members[i];
                    else
                        members[i].ListedPhases &= ~bit;
                members.RemoveRange(kept, members.Count - kept);
            }
        }
    }
}

/// <summary>What was destroyed in this frame.</summary>
internal sealed class Removals
{
    private List<EngineObject> m_waiting = [],
        m_running = [];

    public void Add(EngineObject target) => m_waiting.Add(target);

    public void Run()
    {
        for (int round = 0; m_waiting.Count > 0 && round < 100; round++)
        {
            (m_waiting, m_running) = (m_running, m_waiting);
            foreach (EngineObject target in m_running)
            {
                // A failed removal is logged, and the remaining targets still get their turn.
                try
                {
                    target.Remove();
                }
                catch (Exception e)
                {
                    Log.Exception(e, "removing " + target);
                }
            }
            m_running.Clear();
        }
    }
}
