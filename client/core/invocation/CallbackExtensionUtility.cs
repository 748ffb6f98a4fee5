/*
 * Runs a callback handler by handler: each SafeInvoke walks the invocation list and asks
 * IsInvokable, which judges by the owner that OwnerOf finds. The check comes right before each
 * call, so a handler that destroys the owner of a later one also stops that later one. An
 * exception from a handler is not caught and ends the walk.
 */
using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Tavrin.Client.Core;

/// <summary>Calls a callback's handlers in order, without those whose owner is destroyed or disposed by then.</summary>
public static class CallbackExtensionUtility
{
    /// <summary>
    /// Caches the reflection lookup per closure type, null included, so types without an owner
    /// field are not searched again.
    /// </summary>
    private static readonly ConcurrentDictionary<Type, FieldInfo?> s_owner_fields = new();

    /// <summary>
    /// A null callback has an empty invocation list, so nothing happens.
    /// </summary>
    public static void SafeInvoke(this Action? callback)
    {
        foreach (Action handler in Delegate.EnumerateInvocationList(callback))
        {
            if (handler.IsInvokable())
                handler();
        }
    }

    public static void SafeInvoke<T0>(this Action<T0>? callback, T0 t0)
    {
        foreach (Action<T0> handler in Delegate.EnumerateInvocationList(callback))
        {
            if (handler.IsInvokable())
                handler(t0);
        }
    }

    public static void SafeInvoke<T0, T1>(this Action<T0, T1>? callback, T0 t0, T1 t1)
    {
        foreach (Action<T0, T1> handler in Delegate.EnumerateInvocationList(callback))
        {
            if (handler.IsInvokable())
                handler(t0, t1);
        }
    }

    public static void SafeInvoke<T0, T1, T2>(this Action<T0, T1, T2>? callback, T0 t0, T1 t1, T2 t2)
    {
        foreach (Action<T0, T1, T2> handler in Delegate.EnumerateInvocationList(callback))
        {
            if (handler.IsInvokable())
                handler(t0, t1, t2);
        }
    }

    public static void SafeInvoke<T0, T1, T2, T3>(this Action<T0, T1, T2, T3>? callback, T0 t0, T1 t1, T2 t2, T3 t3)
    {
        foreach (Action<T0, T1, T2, T3> handler in Delegate.EnumerateInvocationList(callback))
        {
            if (handler.IsInvokable())
                handler(t0, t1, t2, t3);
        }
    }

    /// <summary>
    /// Handlers of static methods have no target and reach the last case, as do owners of other
    /// types: both are run.
    /// </summary>
    public static bool IsInvokable(this Delegate handler) =>
        OwnerOf(handler.Target) switch
        {
            EngineObject owner => !owner.IsDestroyed,
            Disposable owner => !owner.IsDisposed,
            _ => true,
        };

    // A lambda that captures variables has a compiler-made object as its target, which holds the real owner in a field.
    private static object? OwnerOf(object? target)
    {
        // Closures can be nested: an inner one points to the outer one, and that one to the owner,
        // so this goes on until an ordinary object is reached.
        while (target is not null && target.GetType().IsDefined(typeof(CompilerGeneratedAttribute)))
        {
            FieldInfo? field = s_owner_fields.GetOrAdd(target.GetType(), static type =>
                type.GetField("<>4__this", BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                ?? type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                    .FirstOrDefault(field => field.Name.StartsWith("CS$<>8__locals", StringComparison.Ordinal))
            );
            // A closure that holds neither field has no known owner, so its handler is run.
            if (field is null)
                return null;
            target = field.GetValue(target);
        }
        return target;
    }
}
