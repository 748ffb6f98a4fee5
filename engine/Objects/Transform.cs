/*
 * Stores position, rotation and scale relative to the parent and works out world values from them
 * through the chain of parents. A changed local value ends in Invalidate, which marks the whole
 * subtree, while LocalToWorld rebuilds a matrix only when it is read. World setters convert into
 * the parent's frame and then use the local setters. A node's m_parent and its parent's m_children
 * must agree, and a node without a parent belongs among its scene's roots. SetParent and
 * LeaveParent notify a parent only after its list has changed.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>
/// Place of an object: metres, left-handed (x right, y up, z forward). Angles are degrees; roll applies first, then pitch, then yaw.
/// Positive pitch looks down. Sibling order is draw order in the interface.
/// </summary>
public class Transform : Component
{
    private readonly List<Transform> m_children = [];
    private Transform? m_parent;
    private Vector3 m_local_position;
    private Quaternion m_local_rotation = Quaternion.Identity;
    private Vector3 m_local_scale = Vector3.One;
    /// <summary>
    /// Good only while m_matrix_valid is true. A valid matrix implies valid ones above it, because
    /// building it reads the parent's and Invalidate passes down to the children.
    /// </summary>
    private Matrix4x4 m_local_to_world = Matrix4x4.Identity;
    private bool m_matrix_valid;

    public Transform? Parent => m_parent;
    public int ChildCount => m_children.Count;
    public IReadOnlyList<Transform> Children => m_children;

    public Transform GetChild(int index) => m_children[index];

    public Transform Root => m_parent is null ? this : m_parent.Root;

    /// <summary>Set whenever the world placement changes; readers clear it.</summary>
    public bool HasChanged { get; set; } = true;

    /// <summary>Grows with each change of world placement, for caches.</summary>
    public int Version { get; private set; }

    public virtual Vector3 LocalPosition
    {
        get => m_local_position;
        set
        {
            // An equal value leaves Version and HasChanged alone, so caches that compare Version
            // aren't rebuilt for nothing.
            if (m_local_position == value)
                return;
            m_local_position = value;
            Invalidate();
        }
    }
    public Quaternion LocalRotation
    {
        get => m_local_rotation;
        set
        {
            if (m_local_rotation == value)
                return;
            m_local_rotation = value;
            Invalidate();
        }
    }
    public Vector3 LocalScale
    {
        get => m_local_scale;
        set
        {
            if (m_local_scale == value)
                return;
            m_local_scale = value;
            Invalidate();
        }
    }

    /// <summary>x = pitch, y = yaw, z = roll; reads back as 0..360.</summary>
    public Vector3 LocalAngles
    {
        get => Rotations.ToAngles(m_local_rotation);
        set => LocalRotation = Rotations.FromAngles(value);
    }
    public Vector3 Angles
    {
        get => Rotations.ToAngles(Rotation);
        set => Rotation = Rotations.FromAngles(value);
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        // The parent's inverse matrix takes out its place, turn and scale: below an unturned
        // parent at x = 10 with scale 2, world x = 14 is stored as 2.
        set => LocalPosition = m_parent is null ? value : m_parent.InverseTransformPoint(value);
    }

    public Quaternion Rotation
    {
        // In a quaternion product the right factor turns first: the own rotation, then the
        // parent's. The matrices in LocalToWorld multiply in the opposite order. Normalizing keeps
        // rounding errors from growing along a deep chain.
        get => m_parent is null ? m_local_rotation : Quaternion.Normalize(m_parent.Rotation * m_local_rotation);
        // Takes the parent's turn off from the left, so that the getter's parent × local product
        // gives the value back.
        set => LocalRotation = m_parent is null ? value : Quaternion.Normalize(Quaternion.Inverse(m_parent.Rotation) * value);
    }

    /// <summary>Scale along the own axes with all parents' scales; exact without uneven scale above a rotation.</summary>
    public Vector3 WorldScale
    {
        get
        {
            // Multiplies axis by axis and ignores how the nodes are turned. With a parent scaled
            // (2, 1, 1) and this node turned 90 degrees about z, x reads 2 although the own x axis
            // lies along the parent's unscaled y.
            Vector3 scale = m_local_scale;
            for (Transform? at = m_parent; at is not null; at = at.m_parent)
                scale *= at.m_local_scale;
            return scale;
        }
    }

    /// <summary>
    /// The axes come from Rotation and not from the matrix, so scale doesn't change their length.
    /// </summary>
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    public ref readonly Matrix4x4 LocalToWorld
    {
        get
        {
            if (!m_matrix_valid)
            {
                Matrix4x4 local = LocalMatrix();
                // Points are row vectors, so the left matrix applies first. Reading the parent's
                // property brings its cache up to date too, up to the top.
                m_local_to_world = m_parent is null ? local : local * m_parent.LocalToWorld;
                m_matrix_valid = true;
            }
            // This is a reference to the field. A caller that needs the present matrix after a
            // later move must copy it.
            return ref m_local_to_world;
        }
    }

    /// <summary>The inverse; where a scale is zero, that axis maps to zero instead of NaN.</summary>
    public Matrix4x4 WorldToLocal => Rotations.SafeInverse(LocalToWorld);

    public Vector3 TransformPoint(Vector3 local) => Vector3.Transform(local, LocalToWorld);

    public Vector3 InverseTransformPoint(Vector3 world) => Vector3.Transform(world, WorldToLocal);

    /// <summary>Turns only: neither scale nor place counts.</summary>
    public Vector3 TransformDirection(Vector3 local) => Vector3.Transform(local, Rotation);

    /// <summary>
    /// Turns and scales without adding the place, so the length may change; TransformDirection only
    /// turns.
    /// </summary>
    public Vector3 TransformVector(Vector3 local) => Vector3.TransformNormal(local, LocalToWorld);

    public void SetPositionAndRotation(Vector3 position, Quaternion rotation)
    {
        // The two setters don't depend on each other's result, but each may raise Version by one.
        Position = position;
        Rotation = rotation;
    }

    public void SetLocalPositionAndRotation(Vector3 position, Quaternion rotation)
    {
        LocalPosition = position;
        LocalRotation = rotation;
    }

    /// <summary>
    /// A move along the own axes is turned but not scaled: (0, 0, 1) goes one metre forward in the
    /// world even at scale 3.
    /// </summary>
    public void Translate(Vector3 move, bool inWorld = false) => Position += inWorld ? move : TransformDirection(move);

    /// <summary>
    /// The added turn stands on the right, so it acts about the node's own axes and not the
    /// parent's.
    /// </summary>
    public void Rotate(Vector3 angles) => LocalRotation = Quaternion.Normalize(m_local_rotation * Rotations.FromAngles(angles));

    public void LookAt(Vector3 target, Vector3? up = null) => Rotation = Rotations.Look(target - Position, up ?? Vector3.UnitY);

    /// <summary>Moves the object below another one (null = top level), keeping its place in the world or its local values. The same parent
    /// again changes nothing.</summary>
    public void SetParent(Transform? parent, bool keepWorldPlacement = true)
    {
        parent = parent.OrNull();
        if (ReferenceEquals(parent, m_parent))
            return;
        // Checked before anything changes, so a refused move leaves the tree as it was. A loop of
        // parents would make Root, Path and LocalToWorld recurse without end.
        for (Transform? at = parent; at is not null; at = at.m_parent)
            if (ReferenceEquals(at, this))
                throw new InvalidOperationException($"{Name} can't be moved below itself");

        Vector3 position = default,
            scale = default;
        Quaternion rotation = default;
        // World values have to be read while the old parents are still attached; after LeaveParent
        // they would come out without them.
        if (keepWorldPlacement)
        {
            position = Position;
            rotation = Rotation;
            scale = WorldScale;
        }

        // This clears m_parent, so the top-level branch below has only to enter the roots. Until
        // one of the branches has run, the node is in no parent's list.
        LeaveParent();
        GameObject.Scene.RemoveRoot(GameObject);
        if (parent is null)
        {
            GameObject.Scene.AddRoot(GameObject);
        }
        else
        {
            m_parent = parent;
            parent.m_children.Add(this);
            AdoptScene(parent.GameObject.Scene);
        }
        // Needed apart from the setters below: with keepWorldPlacement false no local value
        // changes, yet the same local values mean another place under another parent.
        Invalidate();
        if (keepWorldPlacement)
        {
            Position = position;
            Rotation = rotation;
            // Divides the new parents' scale out of the old world scale: 3 below a parent of scale
            // 2 becomes a local 1.5.
            Vector3 above = parent?.WorldScale ?? Vector3.One;
            LocalScale = new Vector3(Ratio(scale.X, above.X), Ratio(scale.Y, above.Y), Ratio(scale.Z, above.Z));
        }
        GameObject.RefreshActive();
        // Waits until links, placement and RefreshActive are done, so the new parent's hooks see
        // the finished move. The old parent was told earlier, inside LeaveParent.
        if (parent is not null)
            parent.NotifyChildrenChanged();
        OnParentChanged();

        // Below a zero scale no local value can restore the old size, so the axis gets 0 instead
        // of infinity or NaN.
        static float Ratio(float a, float b) => Math.Abs(b) < 1e-12f ? 0 : a / b;
    }

    public int SiblingIndex
    {
        get => m_parent is null ? GameObject.Scene.IndexOfRoot(GameObject) : m_parent.m_children.IndexOf(this);
        set
        {
            if (m_parent is null)
            {
                // Roots are ordered by the scene, which gets the value unclamped; there is no
                // parent to notify.
                GameObject.Scene.MoveRoot(GameObject, value);
                return;
            }
            List<Transform> siblings = m_parent.m_children;
            // Clamping lets SetAsLastSibling pass int.MaxValue.
            int old = siblings.IndexOf(this),
                index = Math.Clamp(value, 0, siblings.Count - 1);
            if (old == index)
                return;
            // The index applies after the removal, so it is the final place: in [a, b, c], moving
            // a to 1 gives [b, a, c].
            siblings.RemoveAt(old);
            siblings.Insert(index, this);
            m_parent.NotifyChildrenChanged();
        }
    }

    public void SetAsFirstSibling() => SiblingIndex = 0;

    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    public bool IsChildOf(Transform other)
    {
        // The walk starts at this node, so a node counts as a child of itself, and so do
        // descendants at any depth.
        for (Transform? at = this; at is not null; at = at.m_parent)
            if (ReferenceEquals(at, other))
                return true;
        return false;
    }

    /// <summary>A direct child by name, or a node by path such as "a/b". Inactive ones count.</summary>
    public Transform? Find(string path)
    {
        // Only the part before the first slash is matched here, the rest by the child found. The
        // first child of that name decides: if it lacks the rest of the path, the result is null
        // even when a later sibling of the same name has it.
        int slash = path.IndexOf('/');
        ReadOnlySpan<char> head = slash < 0 ? path : path.AsSpan(0, slash);
        foreach (Transform child in m_children)
            if (!child.IsDestroyed && head.SequenceEqual(child.GameObject.Name))
                return slash < 0 ? child : child.Find(path[(slash + 1)..]);
        return null;
    }

    /// <summary>Direct child or path first, then depth first: the first child's subtree wins over a later child.</summary>
    public Transform? FindDeep(string name)
    {
        // Each level tries Find again, so a path such as "a/b" may begin at any depth below this
        // node.
        if (Find(name) is { } direct)
            return direct;
        foreach (Transform child in m_children)
            if (!child.IsDestroyed && child.FindDeep(name) is { } found)
                return found;
        return null;
    }

    /// <summary>Path from the top, for messages.</summary>
    public string Path => m_parent is null ? GameObject.Name : m_parent.Path + "/" + GameObject.Name;

    /// <summary>
    /// Cuts the link on both sides but neither enters the scene's roots nor calls Invalidate;
    /// SetParent does both where needed.
    /// </summary>
    internal void LeaveParent()
    {
        if (m_parent is not { } parent)
            return;
        // Cleared before the notice, so a hook of the old parent already finds the child gone.
        m_parent = null;
        parent.m_children.Remove(this);
        parent.NotifyChildrenChanged();
    }

    internal void AdoptScene(Scene scene)
    {
        // Stopping here relies on a subtree sharing the scene of its top node; otherwise deeper
        // nodes would keep a wrong one.
        if (ReferenceEquals(GameObject.Scene, scene))
            return;
        GameObject.Scene = scene;
        GameObject.IsTemplate = scene.IsTemplates;
        foreach (Transform child in m_children)
            child.AdoptScene(scene);
    }

    /// <summary>The children of a rectangle came, went, hid or changed their order.</summary>
    internal void MarkForLayout()
    {
        if (this is RectTransform rect && !IsDestroyed && !GameObject.IsTemplate)
            App.Current.Interface.MarkForLayout(rect);
    }

    private void NotifyChildrenChanged()
    {
        // Layout is marked even for an inactive node, while the hooks below run only for an active
        // one.
        MarkForLayout();
        if (!GameObject.ActiveInHierarchy)
            return;
        IReadOnlyList<Component> components = GameObject.Components;
        // Count is read on each pass, so the index stays in range when a hook adds or removes
        // components.
        for (int i = 0; i < components.Count; i++)
            if (components[i].IsHookedUp && ComponentType.Of(components[i].GetType()).Has(Hook.ChildrenChanged))
                Guard.Run(components[i], static c => c.OnChildrenChanged());
    }

    private protected virtual Matrix4x4 LocalMatrix()
    {
        // Scale, then rotation, then translation in one matrix. Each row of the rotation is the
        // image of one own axis, so scaling rows stretches along the own axes. Unturned, with
        // scale 2 and position x = 5, a point at x = 1 lands at 7. LocalPosition is read through
        // the property because subclasses can override it.
        var m = Matrix4x4.CreateFromQuaternion(m_local_rotation);
        float x = m_local_scale.X;
        float y = m_local_scale.Y;
        float z = m_local_scale.Z;
        return new Matrix4x4(
            m.M11 * x,
            m.M12 * x,
            m.M13 * x,
            0,
            m.M21 * y,
            m.M22 * y,
            m.M23 * y,
            0,
            m.M31 * z,
            m.M32 * z,
            m.M33 * z,
            0,
            LocalPosition.X,
            LocalPosition.Y,
            LocalPosition.Z,
            1
        );
    }

    /// <summary>
    /// SetParent calls this last, after the notice to the new parent.
    /// </summary>
    private protected virtual void OnParentChanged() { }

    internal virtual void ForgetRects() { }

    /// <summary>Marks this and everything below as moved.</summary>
    private protected void Invalidate()
    {
        HasChanged = true;
        Version++;
        // A leaf that is already stale has nothing more to mark. With children the walk goes on
        // even then, because their Version must grow with each change.
        if (!m_matrix_valid && m_children.Count == 0)
            return;
        m_matrix_valid = false;
        for (int i = 0; i < m_children.Count; i++)
            m_children[i].Invalidate();
    }

    internal virtual void CopyPlacementFrom(Transform source)
    {
        // Writes the fields past the setters, so one Invalidate covers all three values.
        m_local_position = source.m_local_position;
        m_local_rotation = source.m_local_rotation;
        m_local_scale = source.m_local_scale;
        Invalidate();
    }

    /// <summary>Adds a child of a tree that is being put together: no hooks, no notices.</summary>
    internal void AddChildSilently(Transform child)
    {
        // The child must not hang below another parent, since only the scene's roots are cleared
        // of it. The parent link is set before Invalidate, so the next matrix read goes through
        // the new chain.
        child.GameObject.Scene.RemoveRoot(child.GameObject);
        child.m_parent = this;
        m_children.Add(child);
        child.AdoptScene(GameObject.Scene);
        child.ForgetRects();
        child.Invalidate();
        MarkForLayout();
    }
}
