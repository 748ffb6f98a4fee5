/*
 * Moves the bodies step by step and tells scripts what their triggers touch. BeginSteps comes
 * first, as nodes may still stand at a drawn place; then Step runs any number of times, and
 * PlaceForPicture sets the nodes between the last two steps. In a step m_tumbling moves the bodies
 * its solver holds and the other awake ones glide. ReportContacts then compares the pairs in
 * m_touching with those of the step before in m_touched.
 */
namespace Tavrin.Engine;

public sealed partial class PhysicsWorld
{
    private readonly Tumbling m_tumbling = new();
    private readonly HashSet<(Collider trigger, Collider other)> m_touching = [],
        m_touched = [];
    private bool m_can_tumble;

    /// <summary>Makes ready for bodies that tumble, on a worker, so that the first one doesn't hold up its frame.</summary>
    public void PrepareTumbling()
    {
        if (m_can_tumble)
            return;
        m_can_tumble = true;
        App.Current.Background.Run(static () =>
        {
            Tumbling.WarmUp();
            return true;
        });
    }

    /// <summary>Puts bodies where physics has them; between steps they are drawn elsewhere.</summary>
    internal void BeginSteps()
    {
        foreach (Rigidbody body in m_bodies)
            body.TakePhysicsPlace();
    }

    /// <summary>One step now; the frame runs them by itself.</summary>
    public void Step(float seconds)
    {
        if (seconds <= 0)
            return;
        foreach (Rigidbody body in m_bodies)
            body.BeginStep();
        // Goes before the loop below: it decides which bodies the solver holds, and Has must
        // answer for this step.
        m_tumbling.Step(seconds, Gravity, m_bodies, m_shapes);
        foreach (Rigidbody body in m_bodies)
        {
            if (!body.IsKinematic && !body.IsAsleep && !m_tumbling.Has(body))
                body.Glide(seconds);
            // Kinematic and sleeping bodies too, since a script may have moved the node and that
            // place must become the last one.
            body.EndStep();
        }
        ReportContacts();
    }

    /// <summary>Places bodies between their last two steps, for this picture.</summary>
    internal void PlaceForPicture(float fraction)
    {
        foreach (Rigidbody body in m_bodies)
            body.TakeDrawnPlace(fraction);
    }

    /// <summary>Triggers of moving bodies against everything that belongs to another body or to none, once a step.</summary>
    private void ReportContacts()
    {
        m_touching.Clear();
        foreach (BakedShape trigger in m_shapes)
        {
            if (
                !trigger.Collider.IsTrigger
                || trigger.Collider.IsDestroyed
                || trigger.Triangles is not null
                || trigger.Collider.Body is not { } body
                || !Listens(body.GameObject, trigger.Collider.GameObject)
            )
                continue;
            // Refreshed directly, so the trigger is current even with FollowsNodes off; Counts
            // refreshes the others according to that setting.
            trigger.Refresh();
            foreach (BakedShape other in m_shapes)
            {
                if (
                    ReferenceEquals(other, trigger)
                    || !Counts(other, mask: -1, body.MeetsTriggers, body)
                    || !Overlaps(trigger.Convex, other)
                )
                    continue;
                // Collected first and told later: handlers may add or remove colliders, and
                // m_shapes can't change while it is walked.
                m_touching.Add((trigger.Collider, other.Collider));
            }
        }
        foreach ((Collider trigger, Collider other) pair in m_touching)
            Tell(pair, m_touched.Contains(pair) ? 1 : 0);
        // A destroyed other no longer counts, so its pair ends here and OnContactLeave gets a
        // destroyed collider.
        foreach ((Collider trigger, Collider other) pair in m_touched)
            if (!m_touching.Contains(pair))
                Tell(pair, 2);
        // A pair that touches in steps 1 and 2 but not in 3 gives enter, stay, leave.
        m_touched.Clear();
        foreach ((Collider trigger, Collider other) pair in m_touching)
            m_touched.Add(pair);
    }

    private static bool Listens(GameObject body, GameObject trigger)
    {
        foreach (Component c in body.ComponentList)
            if (ComponentType.Of(c.GetType()).Has(Hook.Contact))
                return true;
        if (!ReferenceEquals(body, trigger))
            foreach (Component c in trigger.ComponentList)
                if (ComponentType.Of(c.GetType()).Has(Hook.Contact))
                    return true;
        return false;
    }

    /// <summary>
    /// For what, 0 is enter, 1 stay and 2 leave. The trigger's node hears first, then the body's if
    /// it is another one, so no node is told twice.
    /// </summary>
    private static void Tell((Collider trigger, Collider other) pair, int what)
    {
        if (pair.trigger.IsDestroyed)
            return;
        Send(pair.trigger.GameObject);
        if (pair.trigger.Body is { } body && !ReferenceEquals(body.GameObject, pair.trigger.GameObject))
            Send(body.GameObject);

        void Send(GameObject node)
        {
            // By index and with Count read anew, as a handler may change the list.
            for (int i = 0; i < node.Components.Count; i++)
            {
                Component component = node.Components[i];
                if (!component.IsRunning || !ComponentType.Of(component.GetType()).Has(Hook.Contact))
                    continue;
                // Caught for each component, so that one failing handler doesn't keep the rest
                // from hearing.
                try
                {
                    if (what == 0)
                        component.OnContactEnter(pair.other);
                    else if (what == 1)
                        component.OnContactStay(pair.other);
                    else
                        component.OnContactLeave(pair.other);
                }
                catch (Exception e)
                {
                    Log.Exception(e, "contact of " + component.Transform.Path);
                }
            }
        }
    }
}
