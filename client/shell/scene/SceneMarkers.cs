/*
 * Connects methods to scene events by attribute. BindAll takes a component, looks up the marked
 * methods of its class, searching by reflection the first time only, and lets each marker bind its
 * method. A marker knows one event of SceneObject and the delegate type that event calls;
 * DelegateOf builds the delegate or throws. A new event needs only a new marker class with its own
 * Bind.
 */
using System.Reflection;

namespace Tavrin.Client.Shell;

/// <summary>A component whose marked methods hear of their scene's events.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class SceneBehaviourAttribute : Attribute;

/// <summary>Marks a method as the handler of one scene event; no line in the scene's file is needed.</summary>
[AttributeUsage(AttributeTargets.Method)]
public abstract class OnSceneBehaviourMethodAttribute : Attribute
{
    /// <summary>
    /// Adds one delegate to the event's bound list, which RemoveAllListeners leaves alone. Nothing
    /// checks for duplicates, so binding a component twice makes its methods run twice.
    /// </summary>
    internal abstract void Bind(SceneObject scene, Component owner, MethodInfo method);

    /// <summary>
    /// CreateDelegate gives null when the signature doesn't fit, which becomes an error that names
    /// the method. A parameter may be wider than what the event gives: object in place of
    /// SceneObject binds. A method that returns a Task doesn't, as the events' delegates return
    /// nothing.
    /// </summary>
    private protected static T DelegateOf<T>(Component owner, MethodInfo method)
        where T : Delegate =>
        (T?)Delegate.CreateDelegate(typeof(T), owner, method, throwOnBindFailure: false)
        ?? throw new InvalidOperationException($"{owner.GetType().Name}.{method.Name} doesn't take what its scene event gives");
}

/// <summary>(SceneObject scene, object?[] args): the place where a screen reads its arguments.</summary>
public sealed class CalledOnSceneInitializeEndAttribute : OnSceneBehaviourMethodAttribute
{
    /// <summary>
    /// The method must take both arguments, even if it reads only one.
    /// </summary>
    internal override void Bind(SceneObject scene, Component owner, MethodInfo method) =>
        scene.OnInitializeEnd.Bind(DelegateOf<Action<SceneObject, object?[]>>(owner, method));
}

/// <summary>The scene is in front again.</summary>
public sealed class CalledOnSceneFrontAttribute : OnSceneBehaviourMethodAttribute
{
    internal override void Bind(SceneObject scene, Component owner, MethodInfo method) =>
        scene.OnFront.Bind(DelegateOf<Action>(owner, method));
}

/// <summary>
/// For a method without parameters, run when the scene's OnOpenAnimationEnd is invoked.
/// </summary>
public sealed class CalledOnSceneOpenAnimationEndAttribute : OnSceneBehaviourMethodAttribute
{
    internal override void Bind(SceneObject scene, Component owner, MethodInfo method) =>
        scene.OnOpenAnimationEnd.Bind(DelegateOf<Action>(owner, method));
}

/// <summary>
/// For a method without parameters, run when the scene's OnCloseAnimationEnd is invoked.
/// </summary>
public sealed class CalledOnSceneCloseAnimationEndAttribute : OnSceneBehaviourMethodAttribute
{
    internal override void Bind(SceneObject scene, Component owner, MethodInfo method) =>
        scene.OnCloseAnimationEnd.Bind(DelegateOf<Action>(owner, method));
}

/// <summary>Another scene was opened in front.</summary>
public sealed class CalledOnSceneBackAttribute : OnSceneBehaviourMethodAttribute
{
    internal override void Bind(SceneObject scene, Component owner, MethodInfo method) =>
        scene.OnBack.Bind(DelegateOf<Action>(owner, method));
}

/// <summary>(object? result): the scene is being taken down.</summary>
public sealed class CalledOnSceneFinishedAttribute : OnSceneBehaviourMethodAttribute
{
    /// <summary>
    /// The parameter must be object: a method that takes a string isn't bound, since the result may
    /// be of another type.
    /// </summary>
    internal override void Bind(SceneObject scene, Component owner, MethodInfo method) =>
        scene.OnFinished.Bind(DelegateOf<Action<object?>>(owner, method));
}

/// <summary>The scene was parked.</summary>
public sealed class CalledOnSceneCachedAttribute : OnSceneBehaviourMethodAttribute
{
    internal override void Bind(SceneObject scene, Component owner, MethodInfo method) =>
        scene.OnCached.Bind(DelegateOf<Action>(owner, method));
}

/// <summary>
/// For a method without parameters, run when the scene's OnResumed is invoked.
/// </summary>
public sealed class CalledOnSceneResumedAttribute : OnSceneBehaviourMethodAttribute
{
    internal override void Bind(SceneObject scene, Component owner, MethodInfo method) =>
        scene.OnResumed.Bind(DelegateOf<Action>(owner, method));
}

/// <summary>(HTTPConnection connection): a server call came with the scene or was attached to it.</summary>
public sealed class CalledOnSceneHTTPConnectionSetAttribute : OnSceneBehaviourMethodAttribute
{
    internal override void Bind(SceneObject scene, Component owner, MethodInfo method) =>
        scene.OnHTTPConnectionSet.Bind(DelegateOf<Action<HTTPConnection>>(owner, method));
}

/// <summary>Finds marked methods, once a class.</summary>
internal static class SceneMarkers
{
    /// <summary>
    /// Keyed by the exact class of the component, so a subclass has its own entry. Classes without
    /// markers are kept too, with an empty array, and aren't searched again.
    /// </summary>
    private static readonly Dictionary<Type, (OnSceneBehaviourMethodAttribute marker, MethodInfo method)[]> s_marked = [];

    public static void BindAll(SceneObject scene, Component owner)
    {
        Type type = owner.GetType();
        if (!s_marked.TryGetValue(type, out (OnSceneBehaviourMethodAttribute marker, MethodInfo method)[]? marked))
            s_marked[type] = marked = Find(type);
        // Each binding is guarded by itself, so a method with a wrong signature loses only its own
        // event.
        foreach ((OnSceneBehaviourMethodAttribute marker, MethodInfo method) in marked)
            Guard.Run(() => marker.Bind(scene, owner, method), "binding " + type.Name);
    }

    private static (OnSceneBehaviourMethodAttribute, MethodInfo)[] Find(Type type)
    {
        // A subclass of a marked class counts as marked. Without the class attribute, markers on
        // the methods have no effect.
        if (!type.IsDefined(typeof(SceneBehaviourAttribute), inherit: true))
            return [];
        // Gives one pair for each marker, so a method with two markers hears two events. Static
        // methods aren't found, nor are private ones declared in a base class: reflection doesn't
        // list those for the subclass, so a handler meant to be inherited must be at least
        // protected.
        return
        [
            .. type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                .SelectMany(method => method.GetCustomAttributes<OnSceneBehaviourMethodAttribute>(), (method, marker) => (marker, method)),
        ];
    }
}
