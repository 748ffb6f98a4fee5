/*
 * Collects the fields marked with FieldWatchAttribute by reflection and writes their values into
 * the Label beside this component. While IsWatch is on, each late update walks the loaded scenes,
 * asks FieldsOf for the marked fields of every component found, sorts by distance from the camera
 * and replaces the text. The static members work on the one registered instance and do nothing, or
 * give false or null, when there is none.
 */
using System.Numerics;
using System.Reflection;

namespace Tavrin.Client.Shell;

/// <summary>The field's value can be watched in a run of development.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class FieldWatchAttribute : Attribute;

/// <summary>Shows the marked fields of all active components over the picture, those nearest to the camera first.</summary>
public sealed class FieldWatcher : Component
{
    private sealed record WatchData(Component FieldObject, List<string> TextList);

    /// <summary>
    /// DeclaredOnly goes with the walk in FieldsOf: private fields of a base type are found just on
    /// that type, and without the flag inherited public ones would turn up twice.
    /// </summary>
    private const BindingFlags Declared =
        BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>
    /// Kept by type, so that reflection searches a type once and not in every frame.
    /// </summary>
    private static readonly Dictionary<Type, FieldInfo[]> s_fields = [];
    private static FieldWatcher? s_instance;

    private bool m_is_watch_field;
    private Camera? m_target_camera;
    private readonly List<Component> m_components = [];

    public static FieldWatcher? Instance => s_instance.OrNull();

    /// <summary>Stays false where there is no panel for development.</summary>
    public static bool IsWatch
    {
        get => Instance is { m_is_watch_field: true };
        set
        {
            if (Instance is not { } watcher)
                return;
            watcher.m_is_watch_field = value;
            // Emptied on either change, or the last values would stay on the picture after
            // switching off.
            watcher.GetComponent<Label>()!.Text = "";
        }
    }

    public static Camera? TargetCamera
    {
        // A camera that is unset or destroyed gives way to the main one.
        get => Instance is { } watcher ? watcher.m_target_camera.OrNull() ?? Camera.Main : null;
        set
        {
            if (Instance is { } watcher)
                watcher.m_target_camera = value;
        }
    }

    protected override void OnCreated()
    {
        if (DebugLauncher.IsOffered)
            s_instance = this;
        else
            Destroy(GameObject);
    }

    protected override void OnDestroyed()
    {
        // Another instance may have registered since; its entry must stay.
        if (ReferenceEquals(s_instance, this))
            s_instance = null;
    }

    protected override void OnLateUpdate()
    {
        // With no camera, distances are measured from the origin.
        if (m_is_watch_field)
            ShowFields(TargetCamera?.Transform.Position ?? default);
    }

    private void ShowFields(Vector3 eye)
    {
        // The sort is stable: components at the same distance, such as those of one object, keep
        // the order in which they were collected.
        string[] texts =
        [
            .. Collect().OrderBy(data => Vector3.Distance(data.FieldObject.Transform.Position, eye)).SelectMany(data => data.TextList),
        ];
        GetComponent<Label>()!.Text = texts is [] ? "Fields marked with [FieldWatch] show here." : string.Join('\n', texts);
    }

    private IEnumerable<WatchData> Collect()
    {
        // One list is reused for all frames. It is cleared here because the loop below relies on
        // each root adding to it.
        m_components.Clear();
        foreach (GameObject root in App.Current.Scenes.Loaded.SelectMany(scene => scene.RootObjects))
            root.GetComponentsInChildren(includeInactive: false, m_components);
        foreach (Component component in m_components)
        {
            FieldInfo[] fields = FieldsOf(component.GetType());
            // A component gives its name as a heading and a line for each marked field; one
            // without marked fields gives nothing.
            if (fields.Length > 0)
                yield return new(component, [component.Name, .. fields.Select(field => $"  {field.Name} = {field.GetValue(component)}")]);
        }
    }

    private static FieldInfo[] FieldsOf(Type type)
    {
        if (s_fields.TryGetValue(type, out FieldInfo[]? known))
            return known;
        var fields = new List<FieldInfo>();
        // Goes from the type itself up through its bases, so its own fields stand before inherited
        // ones.
        for (Type? level = type; level is not null; level = level.BaseType)
            fields.AddRange(level.GetFields(Declared).Where(field => field.IsDefined(typeof(FieldWatchAttribute))));
        return s_fields[type] = [.. fields];
    }
}
