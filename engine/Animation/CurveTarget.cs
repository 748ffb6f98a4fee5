/*
 * Ties one animation curve to what it moves: a node's place, turn, size or active flag, a canvas
 * group's alpha, or a number or colour member of a component. The constructor looks the target up
 * once and settles a Kind; Apply then finds the pair of keys for a time, interpolates and writes.
 * Writing blends over the value that stands there, so the result depends on the order in which
 * targets of the same node or member are applied. Compiled accessors and resting sizes are shared
 * between targets through the static tables.
 */
using System.Linq.Expressions;
using System.Numerics;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Tavrin.Engine;

/// <summary>One curve of a clip tied to what it writes.</summary>
internal sealed class CurveTarget
{
    private enum Kind
    {
        /// <summary>
        /// Must stay first: it is the default of m_kind, so a constructor that returns early leaves
        /// a target that IsAlive turns down.
        /// </summary>
        Missing,
        Position,
        Offset,
        Rotation,
        Angles,
        Scale,
        Active,
        Alpha,
        Number,
        Color,
    }

    /// <summary>The size that a node has without motions, and what a motion made of it.</summary>
    private sealed class Stretch
    {
        public Vector3 Base,
            Written;
    }

    /// <summary>
    /// Holds its keys weakly, so an entry doesn't keep a Transform in memory. Targets of different
    /// clips on one node share its entry.
    /// </summary>
    private static readonly ConditionalWeakTable<Transform, Stretch> s_stretched = [];
    /// <summary>
    /// A null value records that a member can't be used as a number, so neither the search nor the
    /// compiling is repeated.
    /// </summary>
    private static readonly Dictionary<(Type, string), (Func<object, float> get, Action<object, float> set)?> s_numbers = [];
    private static readonly Dictionary<(Type, string), (Func<object, Color> get, Action<object, Color> set)?> s_colors = [];

    private readonly AnimationCurve m_curve;
    private readonly Transform? m_node;
    private readonly EngineObject? m_owner;
    private readonly Kind m_kind;
    private readonly Vector3 m_base;
    private readonly Stretch? m_stretch;
    private readonly (Func<object, float> get, Action<object, float> set) m_number;
    private readonly (Func<object, Color> get, Action<object, Color> set) m_color;
    private readonly Ease.Curve[] m_eases;
    private int m_last_key;

    public CurveTarget(AnimationCurve curve, Transform root)
    {
        m_curve = curve;
        m_eases = [.. curve.Eases.Select(Ease.Named)];
        m_node = curve.Path.Length == 0 ? root : root.Find(curve.Path) ?? root.FindDeep(curve.Path);
        if (m_node is null)
            return;
        m_owner = m_node;
        switch (curve.Component.Length == 0 ? curve.Property : "")
        {
            case "position":
                m_kind = curve.IsRelative && m_node is RectTransform ? Kind.Offset : Kind.Position;
                m_base = m_node.LocalPosition;
                return;
            case "rotation":
                m_kind = Kind.Rotation;
                return;
            case "angles":
                m_kind = Kind.Angles;
                return;
            case "scale":
                m_kind = Kind.Scale;
                // If the node still has exactly the size that a relative curve last wrote, the
                // remembered Base is taken, not the current size. With Base 1 and a clip stopped
                // at 1.5, a new target gets base 1, and a key of 1.2 gives 1.2, not 1.8. Any other
                // size was set from elsewhere and becomes the new Base.
                m_stretch = s_stretched.GetOrCreateValue(m_node);
                // Another clip may have been interrupted on its way.
                m_base = m_stretch.Base = m_node.LocalScale == m_stretch.Written ? m_stretch.Base : m_node.LocalScale;
                return;
            case "active":
                m_kind = Kind.Active;
                return;
            case "alpha":
                m_kind = Kind.Alpha;
                // A node without a CanvasGroup gets one here, so building a target can change the
                // node.
                m_owner = m_node.GameObject.GetOrAddComponent<CanvasGroup>();
                return;
        }
        Component? component = ComponentType.Find(curve.Component) is { } type ? m_node.GameObject.GetComponent(type) : null;
        m_owner = component;
        if (component is null)
            return;
        // Four numbers a key are tried as a colour first. If the member isn't one, it is taken as
        // a number, and only the first number of each key counts.
        if (curve.Width == 4 && ColorOf(component.GetType(), curve.Property) is { } color)
        {
            m_kind = Kind.Color;
            m_color = color;
        }
        else if (NumberOf(component.GetType(), curve.Property) is { } number)
        {
            m_kind = Kind.Number;
            m_number = number;
        }
    }

    /// <summary>What it writes was found and still exists.</summary>
    public bool IsAlive => m_kind != Kind.Missing && !m_owner!.IsDestroyed;
    public string Description => $"{m_curve.Path} {m_curve.Component} {m_curve.Property}";

    /// <summary>Writes the value of a time, blended over what stands there.</summary>
    public void Apply(float time, float weight, bool additive)
    {
        if (!IsAlive || m_curve.Times.Length == 0)
            return;
        (int key, float t) = Find(time);
        switch (m_kind)
        {
            case Kind.Position:
                Vector3 position = Vector(key, t);
                if (m_curve.IsRelative)
                    position += m_base;
                m_node!.LocalPosition = additive ? m_node.LocalPosition + position * weight : Mix(m_node.LocalPosition, position, weight);
                break;
            case Kind.Offset:
                var rect = (RectTransform)m_node!;
                Vector3 offset = Vector(key, t);
                rect.MotionOffset = Vector2.Lerp(rect.MotionOffset, new Vector2(offset.X, offset.Y), weight);
                break;
            case Kind.Rotation:
                var rotation = Quaternion.Slerp(Turn(key), Turn(key + 1), t);
                // Additive turns the node further by a share of the rotation, about the node's own
                // axes because the share stands on the right of the product.
                m_node!.LocalRotation =
                    additive ? m_node.LocalRotation * Quaternion.Slerp(Quaternion.Identity, rotation, weight)
                    : weight >= 1 ? rotation
                    : Quaternion.Slerp(m_node.LocalRotation, rotation, weight);
                break;
            case Kind.Angles:
                Quaternion angles = Rotations.FromAngles(Vector(key, t));
                m_node!.LocalRotation =
                    additive ? m_node.LocalRotation * Quaternion.Slerp(Quaternion.Identity, angles, weight)
                    : weight >= 1 ? angles
                    : Quaternion.Slerp(m_node.LocalRotation, angles, weight);
                break;
            case Kind.Scale:
                // One number a key scales all three axes; Three would leave Y and Z at zero.
                Vector3 scale = m_curve.Width == 1 ? new Vector3(Number(key, t)) : Vector(key, t);
                if (m_curve.IsRelative)
                    scale *= m_base;
                m_node!.LocalScale = Mix(m_node.LocalScale, scale, weight);
                // Taken after blending, because the constructor compares it for equality with the
                // node's size. An absolute curve leaves the record as it was.
                if (m_curve.IsRelative)
                    m_stretch!.Written = m_node.LocalScale;
                break;
            case Kind.Active:
                // A flag can't be blended, so the curve decides only with more than half the
                // weight. With 0 for t a key's value holds until the next key: keys of 0 and 1
                // switch at the second, not halfway.
                if (weight > 0.5f)
                    m_node!.GameObject.SetActive(Number(key, 0) > 0.5f);
                break;
            case Kind.Alpha:
                var group = (CanvasGroup)m_owner!;
                group.Alpha += (Number(key, t) - group.Alpha) * weight;
                break;
            case Kind.Number:
                float value = Number(key, t);
                // A bool member keeps no fraction between calls: from false towards 1, a weight of
                // 0.4 leaves it false each time, and 0.6 sets it at once.
                m_number.set(
                    m_owner!,
                    additive ? m_number.get(m_owner!) + value * weight
                        : weight >= 1 ? value
                        : m_number.get(m_owner!) + (value - m_number.get(m_owner!)) * weight
                );
                break;
            case Kind.Color:
                Vector4 a = Four(key),
                    b = Four(key + 1),
                    c = Vector4.Lerp(a, b, t);
                var color = new Color(c.X, c.Y, c.Z, c.W);
                m_color.set(m_owner!, weight >= 1 ? color : Color.Lerp(m_color.get(m_owner!), color, weight));
                break;
        }
    }

    /// <summary>
    /// Vector3.Lerp doesn't clamp, so a weight above 1 would overshoot; from 1 on the new value is
    /// written exactly.
    /// </summary>
    private static Vector3 Mix(Vector3 from, Vector3 to, float weight) => weight >= 1 ? to : Vector3.Lerp(from, to, weight);

    /// <summary>
    /// Times outside the curve hold its first or last key with t = 0. Inside, key is the last one
    /// not later than time: with keys at 0, 1 and 3, time 2 gives key 1 and t = 0.5 before easing.
    /// </summary>
    private (int key, float t) Find(float time)
    {
        float[] times = m_curve.Times;
        int last = times.Length - 1;
        if (time <= times[0])
            return (0, 0);
        if (time >= times[last])
            return (last, 0);
        // Forward play goes on from the last key found; after a jump back the search starts at 0.
        // The loop needs no bound, since time is below times[last] here.
        int key = m_last_key < last && times[m_last_key] <= time ? m_last_key : 0;
        while (times[key + 1] <= time)
            key++;
        m_last_key = key;
        float span = times[key + 1] - times[key],
            t = span <= 0 ? 1 : (time - times[key]) / span;
        // A single ease serves all spans, and a list that is too short repeats its last one.
        return (key, m_eases.Length == 0 ? t : m_eases[Math.Min(key, m_eases.Length - 1)](t));
    }

    /// <summary>
    /// Index of a key's first number in Values. The key is held at the last one, so callers may ask
    /// for key + 1: with 4 keys of width 3, key 4 gives 9, just as key 3 does.
    /// </summary>
    private int At(int key) => Math.Min(key, m_curve.Times.Length - 1) * m_curve.Width;

    private float Number(int key, float t)
    {
        float a = m_curve.Values[At(key)];
        return a + (m_curve.Values[At(key + 1)] - a) * t;
    }

    private Vector3 Three(int key)
    {
        int i = At(key);
        return m_curve.Width >= 3
            ? new Vector3(m_curve.Values[i], m_curve.Values[i + 1], m_curve.Values[i + 2])
            : new Vector3(m_curve.Values[i], m_curve.Width > 1 ? m_curve.Values[i + 1] : 0, 0);
    }

    /// <summary>
    /// Needs a width of 4; with less it would read into the next key or past the end.
    /// </summary>
    private Vector4 Four(int key)
    {
        int i = At(key);
        return new Vector4(m_curve.Values[i], m_curve.Values[i + 1], m_curve.Values[i + 2], m_curve.Values[i + 3]);
    }

    private Vector3 Vector(int key, float t) => t == 0 ? Three(key) : Three(key) + (Three(key + 1) - Three(key)) * t;

    private Quaternion Turn(int key)
    {
        Vector4 v = Four(key);
        return new Quaternion(v.X, v.Y, v.Z, v.W);
    }

    private static (Func<object, float>, Action<object, float>)? NumberOf(Type type, string name)
    {
        if (s_numbers.TryGetValue((type, name), out (Func<object, float> get, Action<object, float> set)? known))
            return known;
        return s_numbers[(type, name)] = Access<float>(type, name);
    }

    private static (Func<object, Color>, Action<object, Color>)? ColorOf(Type type, string name)
    {
        if (s_colors.TryGetValue((type, name), out (Func<object, Color> get, Action<object, Color> set)? known))
            return known;
        return s_colors[(type, name)] = Access<Color>(type, name);
    }

    /// <summary>Fast reading and writing of a field or property as a number or colour; a flag counts from a half on.</summary>
    private static (Func<object, T>, Action<object, T>)? Access<T>(Type type, string name)
    {
        const BindingFlags All = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;
        MemberInfo? member = null;
        // Reflection doesn't show a base class's private members on a derived type, so each class
        // up the chain is asked. The nearest one wins, and a property goes before a field.
        for (Type? at = type; at is not null && member is null; at = at.BaseType)
            member = (MemberInfo?)at.GetProperty(name, All) ?? at.GetField(name, All);
        if (member is null || member is PropertyInfo { CanWrite: false })
            return null;
        ParameterExpression owner = Expression.Parameter(typeof(object)),
            value = Expression.Parameter(typeof(T));
        MemberExpression place = Expression.MakeMemberAccess(Expression.Convert(owner, member.DeclaringType!), member);
        try
        {
            bool flag = place.Type == typeof(bool) && typeof(T) == typeof(float);
            Expression read = flag
                ? Expression.Condition(place, Expression.Constant(1f), Expression.Constant(0f))
                : Expression.Convert(place, typeof(T));
            // A bool is set above 0.5, not at it. An int member gets the number cut towards zero,
            // so 2.9 becomes 2.
            Expression write = flag ? Expression.GreaterThan(value, Expression.Constant(0.5f)) : Expression.Convert(value, place.Type);
            return (
                Expression.Lambda<Func<object, T>>(read, owner).Compile(),
                Expression.Lambda<Action<object, T>>(Expression.Assign(place, write), owner, value).Compile()
            );
        }
        catch (InvalidOperationException)
        {
            return null;
        } // a type that is neither a number nor a colour
    }
}
