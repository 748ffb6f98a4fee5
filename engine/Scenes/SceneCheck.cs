/*
 * Finds gaps between scenes and the classes they use, and returns them as problems and notes. Run
 * opens s_found, loads the node templates and compares what they carry with the strings and
 * methods that the game's code uses. Meanwhile SceneBinder sends its findings through Report,
 * Called, CheckClasses and Look, which do nothing while s_found is null. IsOn is a separate
 * switch, only for remembering the places of nodes. All state is static and has no lock.
 */
using System.Reflection;
using System.Reflection.Metadata;

namespace Tavrin.Engine;

/// <summary>Collects what doesn't fit between scenes and classes while templates are built. Off in the game.</summary>
public static class SceneCheck
{
    /// <summary>
    /// Handlers that events were bound to during the run, under the type of the component that was
    /// found, which may be derived from the one declaring the method.
    /// </summary>
    private static readonly HashSet<(Type, string)> s_called = [];
    /// <summary>
    /// A node with both a "script" and an "at" note keeps the later one.
    /// </summary>
    private static readonly Dictionary<GameObject, SceneNote> s_places = [];
    /// <summary>
    /// Null outside a run, which is what turns the checks off. The set sorts by place, then
    /// message, and drops repeats, so a template built twice reports a problem once.
    /// </summary>
    private static SortedSet<(string place, string message)>? s_found;

    /// <summary>Templates that are built from now on remember where their nodes were written.</summary>
    public static bool IsOn { get; set; }

    /// <summary>Names of all states that the last run has met.</summary>
    public static HashSet<string> States { get; } = [];

    /// <summary>Builds every scene and widget of the built-in packs. Notes are no problems, but often roads that were forgotten.</summary>
    public static (
        IReadOnlyCollection<(string place, string message)> problems,
        IReadOnlyCollection<(string place, string message)> notes
    ) Run()
    {
        s_found = [];
        s_called.Clear();
        var carried = new SortedDictionary<string, (Type type, string path)>(StringComparer.Ordinal);
        HashSet<string> spoken = SpokenByCode();
        // Handlers that code uses need no key in a scene, so UncalledHandlers leaves them out.
        HashSet<MethodBase> used = [.. App.ComponentAssemblies.Where(static a => a != typeof(App).Assembly).SelectMany(UsedMethods.Of)];
        var optional = new SortedDictionary<string, bool>(StringComparer.Ordinal);
        foreach (string path in Paths(e => e.Kind == "nodes" && !e.Path.StartsWith("Views/", StringComparison.Ordinal)))
            if (App.Current.Assets.TryLoad<NodeTemplate>(path) is { } template)
                foreach (Component component in template.Root.GetComponentsInChildren<Component>(true))
                {
                    // The first path in sorted order stands for the class. The key is the bare
                    // class name, so classes of the same name in two namespaces count as one.
                    carried.TryAdd(component.GetType().Name, (component.GetType(), path));
                    NoteOptional(component, optional);
                    if (component is not Animator { Controller: { } controller })
                        continue;
                    CheckConditions(controller, path, spoken);
                    foreach (AnimatorState state in controller.Layers.SelectMany(l => l.States))
                        States.Add(state.Name);
                }
        // Only after all templates were loaded: a handler unused in the first may be bound in the
        // last.
        foreach ((Type type, string path) in carried.Values)
        foreach (string handler in UncalledHandlers(type, used))
            Report(path, $"no key and no code calls {type.Name}.{handler}");
        // Taken before the field is cleared. Everything that calls Report has to come before this,
        // or its messages are lost.
        IReadOnlyCollection<(string, string)> found = s_found;
        s_found = null;
        return (
            found,
            [
                .. Orphans(carried),
                .. optional.Where(static f => !f.Value).Select(static f => (f.Key, "may have a node, and no scene or widget gives it one")),
            ]
        );
    }

    /// <summary>Paths of built-in assets of a kind.</summary>
    public static string[] Paths(Func<AssetEntry, bool> wanted) =>
        [.. App.Current.Assets.BuiltIn.Where(wanted).Select(e => e.Path).Distinct().Order(StringComparer.Ordinal)];

    /// <summary>Where the element stands that a node of a picture was made from, and what it is used for.</summary>
    public static (string place, string use) PlaceOf(GameObject template) =>
        s_places.TryGetValue(template, out SceneNote? note) ? (note.Place, note.Value) : ("", "");

    /// <summary>
    /// Callers needn't ask whether a run is on; outside one the message is dropped.
    /// </summary>
    internal static void Report(string place, string message) => s_found?.Add((place, message));

    internal static void Called(Component component, string method)
    {
        if (s_found is not null)
            s_called.Add((component.GetType(), method));
    }

    internal static void Stands(GameObject node, SceneNote note)
    {
        if (IsOn)
            s_places[node] = note;
    }

    /// <summary>
    /// The note may hold several class names: "Door Lamp" is checked as "Door" and "Lamp", and
    /// extra spaces don't matter.
    /// </summary>
    internal static void CheckClasses(SceneNote note)
    {
        if (s_found is null)
            return;
        foreach (string name in note.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (ComponentType.Find(name) is null)
                Report(note.Place, $"there is no class '{name}'");
    }

    /// <summary>Fields that must be filled and are not.</summary>
    internal static void Look(Component component)
    {
        if (s_found is null)
            return;
        // FillRest calls this after its own filling, so a null here means that neither a name, a
        // note nor the node itself gave a value. The place is empty if IsOn was off when the node
        // was built; the path in the message still leads there.
        foreach (SceneField field in NodeFields(component.GetType()))
            if (field.Get(component) is null)
                Report(
                    PlaceOf(component.GameObject).place,
                    $"{component.GetType().Name}.{field.Name} has no node (at {component.Transform.Path})"
                );
    }

    /// <summary>Whether any scene fills a field that may stay empty: one that none fills is often a forgotten key.</summary>
    private static void NoteOptional(Component component, SortedDictionary<string, bool> fields)
    {
        Type type = component.GetType();
        if (type.Assembly == typeof(App).Assembly)
            return;
        foreach (SceneField field in ComponentType.Of(type).SceneFields)
        {
            if (!field.MayBeMissing || !(field.Type == typeof(GameObject) || typeof(Component).IsAssignableFrom(field.Type)))
                continue;
            string name = $"{field.Field.DeclaringType!.Name}.{field.Name}";
            // Once true it stays true: empty in the first scene, filled in the second and empty in
            // the third gives true. An entry is made even for an empty field, so that Run can list
            // those left at false. The name uses the declaring class, so one derived class that
            // fills an inherited field is enough.
            fields[name] = fields.GetValueOrDefault(name) || field.Get(component) is not null;
        }
    }

    /// <summary>
    /// The fields that must be filled: they hold an engine object and aren't marked as optional.
    /// </summary>
    private static IEnumerable<SceneField> NodeFields(Type type) =>
        ComponentType.Of(type).SceneFields.Where(f => typeof(EngineObject).IsAssignableFrom(f.Type) && !f.MayBeMissing);

    /// <summary>Classes that want nodes of a scene, while no scene carries them.</summary>
    private static IEnumerable<(string place, string message)> Orphans(IReadOnlyDictionary<string, (Type, string)> carried) =>
        from type in OwnTypes()
        where !type.IsAbstract && typeof(Component).IsAssignableFrom(type) && !carried.ContainsKey(type.Name)
        let field = NodeFields(type).FirstOrDefault(f => f.Type == typeof(GameObject) || typeof(Component).IsAssignableFrom(f.Type))
        where field is not null
        select (type.Name, $"no scene or widget carries this class, and its {field.Name} needs one");

    /// <summary>
    /// Compares with every string in the code, whatever it is used for. A parameter name that is
    /// put together at run time is in no literal and gets reported.
    /// </summary>
    private static void CheckConditions(AnimatorController controller, string path, HashSet<string> spoken)
    {
        foreach (AnimatorCondition condition in controller.Layers.SelectMany(l => l.Transitions).SelectMany(t => t.Conditions))
            if (!spoken.Contains(condition.Parameter))
                Report(path, $"no code sets '{condition.Parameter}', for which a state waits");
    }

    /// <summary>
    /// Looks only at public methods that the class declares itself and whose names start with
    /// "OnClicked". Overloads share one entry, because events are recorded by name.
    /// </summary>
    private static IEnumerable<string> UncalledHandlers(Type type, HashSet<MethodBase> used) =>
        type.Assembly == typeof(App).Assembly
            ? []
            : type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
                .Where(m =>
                    m.Name.StartsWith("OnClicked", StringComparison.Ordinal) && !s_called.Contains((type, m.Name)) && !used.Contains(m)
                )
                .Select(static m => m.Name)
                .Distinct();

    private static IEnumerable<Type> OwnTypes() =>
        App.ComponentAssemblies.Where(a => a != typeof(App).Assembly).SelectMany(a => a.GetTypes());

    /// <summary>Every text that stands in the game's code.</summary>
    public static unsafe HashSet<string> SpokenByCode()
    {
        var found = new HashSet<string>();
        foreach (Assembly assembly in App.ComponentAssemblies)
        {
            // An assembly that offers no raw metadata, such as one made at run time, adds nothing.
            if (!assembly.TryGetRawMetadata(out byte* start, out int length))
                continue;
            var reader = new MetadataReader(start, length);
            for (
                UserStringHandle at = System.Reflection.Metadata.Ecma335.MetadataTokens.UserStringHandle(1);
                !at.IsNil;
                at = System.Reflection.Metadata.Ecma335.MetadataReaderExtensions.GetNextHandle(reader, at)
            )
                found.Add(reader.GetUserString(at));
        }
        return found;
    }
}
