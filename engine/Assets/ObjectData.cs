using System.Reflection;

namespace Tavrin.Engine;

/// <summary>
/// An object without a node as content writes it: tables and settings that code loads by path. The class is named by its
/// simple name and must be an <see cref="EngineObject"/>; its scene-data fields take the values, as components do.
/// </summary>
public sealed class ObjectData
{
    private static readonly Dictionary<string, Type?> s_types = [];

    public string Type = "";
    public List<(string name, object? value)> Fields = [];

    public ObjectData With(string field, object? value)
    {
        Fields.Add((field, value));
        return this;
    }

    internal void Write(BinaryWriter writer)
    {
        writer.Write(Type);
        NodeDataForm.WriteValue(new StructData(Fields), writer);
    }

    /// <summary>The object itself, a new one each time.</summary>
    internal static EngineObject Read(BinaryReader reader, AssetSource assets)
    {
        string name = reader.ReadString();
        Type type = Find(name) ?? throw new InvalidDataException($"there is no class '{name}'");
        var made = (EngineObject)Activator.CreateInstance(type, nonPublic: true)!;
        new FieldReader([], assets).Fill(made, SceneField.Of(type), ((StructData)NodeDataForm.ReadValue(reader)!).Fields, name);
        return made;
    }

    private static Type? Find(string name)
    {
        lock (s_types)
        {
            if (s_types.TryGetValue(name, out Type? known))
                return known;
            foreach (Assembly assembly in App.ComponentAssemblies)
            foreach (Type type in assembly.GetTypes())
                if (type.Name == name && typeof(EngineObject).IsAssignableFrom(type) && !type.IsAbstract)
                    return s_types[name] = type;
            return null;
        }
    }
}
