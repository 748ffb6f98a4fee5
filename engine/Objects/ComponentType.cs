/*
 * Collects by reflection what the engine needs to know of a component class and keeps it. Of hands
 * out the entry from s_types; its constructor finds the overridden hooks and the scene fields and
 * prepares the factory behind Create. Find goes from a name in scene data to a class, through a
 * table built on first use and dropped by ForgetNames. SceneField.Of serves component classes and
 * plain data classes alike.
 */
using System.Reflection;

namespace Tavrin.Engine;

/// <summary>
/// The member names are part of the logic: the ComponentType constructor puts "On" before them to
/// get the method to look for, so Update stands for OnUpdate. Contact alone covers three methods.
/// </summary>
[Flags]
public enum Hook
{
    None = 0,
    Created = 1,
    Enabled = 2,
    FirstFrame = 4,
    FixedStep = 8,
    Update = 16,
    LateUpdate = 32,
    Disabled = 64,
    Destroyed = 128,
    RectChanged = 256,
    ChildrenChanged = 512,
    Paused = 1024,
    Focused = 2048,
    LowMemory = 4096,
    Quit = 8192,
    Contact = 16384,
}

/// <summary>What the engine knows of a component class: which hooks it overrides, its order, its scene-data fields. Made once a
/// class.</summary>
public sealed class ComponentType
{
    private static readonly Dictionary<Type, ComponentType> s_types = [];
    private static Dictionary<string, Type>? s_names;
    private readonly Hook m_hooks;
    private readonly Func<Component> m_create;

    private ComponentType(Type type)
    {
        Type = type;
        Order = type.GetCustomAttribute<OrderAttribute>()?.Order ?? 0;
        SceneFields = SceneField.Of(type);
        m_create = type.IsAbstract
            ? () => throw new InvalidOperationException($"{type.Name} is abstract")
            : () => (Component)Activator.CreateInstance(type, nonPublic: true)!;
        foreach (Hook hook in Enum.GetValues<Hook>())
        {
            string name = hook == Hook.Contact ? "" : "On" + hook;
            if (
                hook != Hook.None
                && (
                    hook == Hook.Contact
                        ? Overrides("OnContactEnter") || Overrides("OnContactStay") || Overrides("OnContactLeave")
                        : Overrides(name)
                )
            )
                m_hooks |= hook;
        }
        // GetMethod returns the most derived version, so a declaring type other than Component
        // means that a class below it has its own.
        bool Overrides(string name) =>
            type.GetMethod(name, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public) is { } m
            && m.DeclaringType != typeof(Component);
    }

    public Type Type { get; }
    public int Order { get; }
    public IReadOnlyList<SceneField> SceneFields { get; }

    /// <summary>
    /// With several bits given, one match is enough; Hook.None gives false.
    /// </summary>
    public bool Has(Hook hook) => (m_hooks & hook) != 0;

    public Component Create() => m_create();

    public static ComponentType Of(Type type)
    {
        if (s_types.TryGetValue(type, out ComponentType? known))
            return known;
        lock (s_types)
            return s_types.TryGetValue(type, out known) ? known : s_types[type] = new ComponentType(type);
    }

    /// <summary>A component class by its simple name, as scenes and templates name it. Null when no loaded room has it.</summary>
    public static Type? Find(string name)
    {
        if (s_names is null)
        {
            // Filled aside and assigned last, so an exception from GetTypes leaves s_names null
            // and the next call starts over. Where two classes or aliases share a name, the later
            // one wins.
            var names = new Dictionary<string, Type>();
            foreach (Assembly assembly in App.ComponentAssemblies)
            foreach (Type type in assembly.GetTypes())
            {
                if (!typeof(Component).IsAssignableFrom(type) || type.IsAbstract)
                    continue;
                names[type.Name] = type;
                foreach (AliasAttribute alias in type.GetCustomAttributes<AliasAttribute>(inherit: false))
                    names[alias.Name] = type;
            }
            s_names = names;
        }
        return s_names.GetValueOrDefault(name);
    }

    /// <summary>
    /// Component classes that come in after the table was built stay unknown to Find until this is
    /// called.
    /// </summary>
    internal static void ForgetNames() => s_names = null;
}

/// <summary>A field marked as scene data.</summary>
public sealed class SceneField
{
    private SceneField(FieldInfo field) => Field = field;

    public FieldInfo Field { get; }
    public string Name => Field.Name;
    public Type Type => Field.FieldType;

    /// <summary>Declared as nullable: scenes may leave it out.</summary>
    public bool MayBeMissing => m_may_be_missing ??= new NullabilityInfoContext().Create(Field).WriteState == NullabilityState.Nullable;
    private bool? m_may_be_missing;

    public object? Get(object owner) => Field.GetValue(owner);

    public void Set(object owner, object? value) => Field.SetValue(owner, value);

    internal static SceneField[] Of(Type type)
    {
        var fields = new List<SceneField>();
        // Reflection on a derived type leaves out the private fields of its base classes, so each
        // level is asked for its own. Fields of the derived class come first.
        for (Type? at = type; at is not null && at != typeof(object); at = at.BaseType)
        {
            // A marked plain class gives all its public fields, an engine object only those marked
            // one by one. EventList thus yields Bound, from its base, but not the private
            // m_listeners.
            bool all = !typeof(EngineObject).IsAssignableFrom(at) && at.IsDefined(typeof(SceneDataAttribute), false);
            foreach (
                FieldInfo field in at.GetFields(
                    BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly
                )
            )
                if (all && field.IsPublic || field.IsDefined(typeof(SceneDataAttribute), false))
                    fields.Add(new SceneField(field));
        }
        return [.. fields];
    }
}
