using System.Reflection;

namespace Tavrin.Engine;

/// <summary>A call that scene data binds to an event: a public method of a component with at most one constant.</summary>
[SceneData]
public sealed class BoundCall
{
    public Component? Target;
    public string Method = "";

    /// <summary>bool, int, float or text; null = the method takes nothing, or what the event carries.</summary>
    public object? Argument;

    internal void Run(object? carried)
    {
        if (Target is null || Target.IsDestroyed)
            return;
        MethodInfo? method = FindMethod(Target.GetType(), Method, Argument is not null);
        if (method is null)
        {
            Log.Once(LogLevel.Error, $"{Target.GetType().Name} has no method {Method}");
            return;
        }
        ParameterInfo[] parameters = method.GetParameters();
        object? value = Argument ?? carried;
        if (parameters.Length == 1 && value is not null && !parameters[0].ParameterType.IsInstanceOfType(value))
            value = parameters[0].ParameterType.IsEnum
                ? Enum.ToObject(parameters[0].ParameterType, value)
                : Convert.ChangeType(value, parameters[0].ParameterType, System.Globalization.CultureInfo.InvariantCulture);
        method.Invoke(Target, parameters.Length == 0 ? null : [value]);
    }

    private static readonly Dictionary<(Type, string, bool), MethodInfo?> s_methods = [];

    /// <summary>With a constant the form that takes one; otherwise the plainest.</summary>
    internal static MethodInfo? FindMethod(Type type, string name, bool takesArgument)
    {
        if (s_methods.TryGetValue((type, name, takesArgument), out MethodInfo? known))
            return known;
        MethodInfo? found = null;
        for (Type? at = type; at is not null && found is null; at = at.BaseType)
            found = at.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                .Where(m => m.Name == name && m.GetParameters().Length <= 1)
                .OrderBy(m => takesArgument ? 1 - m.GetParameters().Length : m.GetParameters().Length)
                .FirstOrDefault();
        return s_methods[(type, name, takesArgument)] = found;
    }
}

/// <summary>Who is told when something happens. Calls bound by scenes run first and survive <see cref="RemoveAllListeners"/>.</summary>
[SceneData]
public class EventList<T>
{
    public List<BoundCall> Bound = [];
    private readonly List<(Action<T> call, object? key)> m_listeners = [];

    public int ListenerCount => m_listeners.Count;

    /// <summary>The same listener may stand more than once.</summary>
    public void AddListener(Action<T> listener) => m_listeners.Add((listener, listener));

    public void AddListener(Action listener) => m_listeners.Add((_ => listener(), listener));

    /// <summary>Takes out one.</summary>
    public void RemoveListener(Delegate listener)
    {
        int at = m_listeners.FindLastIndex(l => listener.Equals(l.key));
        if (at >= 0)
            m_listeners.RemoveAt(at);
    }

    public void RemoveAllListeners() => m_listeners.Clear();

    /// <summary>A listener whose owner was destroyed, also by an earlier one, is passed over; one that throws doesn't stop the
    /// others.</summary>
    public void Invoke(T value)
    {
        foreach (BoundCall call in Bound.ToArray())
            Guard.Run(() => call.Run(value), "bound event " + call.Method);
        foreach ((Action<T> call, object? key) in m_listeners.ToArray())
            if (key is not Delegate { Target: EngineObject { IsDestroyed: true } })
                Guard.Run(() => call(value), "listener");
    }
}

/// <summary>An event that carries nothing.</summary>
[SceneData]
public sealed class EventList : EventList<object?>
{
    public void Invoke() => Invoke(null);
}
