/*
 * Copies object graphs by reflection. DeepClone starts a table of the copies made so far, and Copy
 * clones each object shallowly, then replaces what its fields or items refer to with copies,
 * calling itself on the way down. The fields to visit are looked up once for each type and kept
 * for all threads.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;

namespace Tavrin.Client.Core;

public static class ObjectExtentions
{
    private static readonly ConcurrentDictionary<Type, FieldInfo[]> s_fields = new();

    /// <summary>
    /// MemberwiseClone is protected, so it is reached through a delegate. It runs no constructor
    /// and also clones arrays and boxed values.
    /// </summary>
    private static readonly Func<object, object> s_clone = typeof(object)
        .GetMethod("MemberwiseClone", BindingFlags.Instance | BindingFlags.NonPublic)!
        .CreateDelegate<Func<object, object>>();

    /// <summary>
    /// A copy of a record and all records below it; what was shared stays shared. None when something below is no record, such as
    /// an engine object or a callback.
    /// </summary>
    public static T? DeepClone<T>(this T? source)
        where T : class
    {
        if (source is null)
            return null;
        try
        {
            // Compares by reference, so that two equal but separate records don't become one.
            return (T)Copy(source, new Dictionary<object, object>(ReferenceEqualityComparer.Instance));
        }
        catch (NotSupportedException)
        {
            return null;
        }
    }

    private static object Copy(object source, Dictionary<object, object> copies)
    {
        Type type = source.GetType();
        if (IsPlain(type))
            return source;
        if (copies.TryGetValue(source, out object? known))
            return known;
        if (source is EngineObject or Delegate or Type)
            throw new NotSupportedException($"{type} can't be copied");
        object copy = s_clone(source);
        // Entered before the fields are followed, so that a cycle finds its copy and ends. Boxed
        // values are left out, as each reading of a field boxes them anew.
        if (!type.IsValueType)
            copies[source] = copy;
        if (source is Array)
        {
            // The shallow clone has already copied plain items.
            if (IsPlain(type.GetElementType()!))
                return copy;
            var items = (IList)copy;
            for (int i = 0; i < items.Count; i++)
            {
                if (items[i] is { } item)
                    items[i] = Copy(item, copies);
            }
            return copy;
        }
        foreach (FieldInfo field in s_fields.GetOrAdd(type, FieldsOf))
        {
            if (field.GetValue(source) is { } value)
                field.SetValue(copy, Copy(value, copies));
        }
        return copy;
    }

    /// <summary>
    /// Values that can be shared as they are: numbers, enumeration members and immutable strings.
    /// </summary>
    private static bool IsPlain(Type type) => type.IsPrimitive || type.IsEnum || type == typeof(string);

    private static FieldInfo[] FieldsOf(Type type)
    {
        var fields = new List<FieldInfo>();
        // Private fields of a base class aren't reported for the derived type, so each level is
        // asked for its own.
        for (Type? level = type; level is not null; level = level.BaseType)
        {
            fields.AddRange(
                level
                    .GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                    .Where(field => !IsPlain(field.FieldType))
            );
        }
        return [.. fields];
    }
}
