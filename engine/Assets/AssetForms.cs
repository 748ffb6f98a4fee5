/*
 * Keeps the table of how each class of asset becomes bytes and comes back. The static constructor
 * registers the engine's own forms before the first use, and Register adds others. Write and
 * KindOf look a form up by type, while Read goes by the kind word that is kept with the bytes.
 * TextAsset is the plainest form: raw bytes, decoded as text only on demand.
 */
using System.Collections.Concurrent;
using System.Text;

namespace Tavrin.Engine;

/// <summary>How each class of asset is written and read. A kind is the word that stands in packs.</summary>
public static class AssetForms
{
    private sealed record Form(string Kind, Type Type, Action<object, BinaryWriter> Write, Func<BinaryReader, AssetSource, object> Read);

    /// <summary>Workers read assets while rooms still bring their own forms.</summary>
    private static readonly ConcurrentDictionary<string, Form> s_by_kind = [];
    private static readonly ConcurrentDictionary<Type, Form> s_by_type = [];

    static AssetForms()
    {
        Register("mesh", (m, w) => m.Write(w), (r, _) => Mesh.Read(r));
        Register("texture", (t, w) => t.Write(w), (r, _) => Texture.Read(r));
        Register("sprite", (s, w) => s.Write(w), Sprite.Read);
        Register("material", (m, w) => m.Write(w), Material.Read);
        Register("clip", (c, w) => c.Write(w), (r, _) => AnimationClip.Read(r));
        Register("controller", (c, w) => c.Write(w), AnimatorController.Read);
        Register("nodes", (n, w) => n.Write(w), (r, _) => NodeData.Read(r));
        s_by_kind["object"] = s_by_type[typeof(ObjectData)] = new Form(
            "object",
            typeof(ObjectData),
            (o, w) => ((ObjectData)o).Write(w),
            ObjectData.Read
        );
        // No length is written, and reading takes the rest of the stream, so nothing may follow
        // these bytes.
        Register<TextAsset>(
            "text",
            (t, w) => w.Write(t.Bytes),
            (r, _) => new TextAsset(r.ReadBytes((int)(r.BaseStream.Length - r.BaseStream.Position)))
        );
    }

    /// <summary>
    /// Casts wrap the typed delegates so that all forms fit one table. Registering a kind or type
    /// again replaces its earlier form.
    /// </summary>
    public static void Register<T>(string kind, Action<T, BinaryWriter> write, Func<BinaryReader, AssetSource, T> read)
        where T : class
    {
        var form = new Form(kind, typeof(T), (o, w) => write((T)o, w), (r, s) => read(r, s));
        s_by_kind[kind] = form;
        s_by_type[typeof(T)] = form;
    }

    /// <summary>
    /// Climbs the base classes, so a derived class answers with the kind of its nearest registered
    /// ancestor.
    /// </summary>
    public static string KindOf(Type type)
    {
        for (Type? at = type; at is not null; at = at.BaseType)
            if (s_by_type.TryGetValue(at, out Form? form))
                return form.Kind;
        throw new ArgumentException($"{type.Name} has no asset form");
    }

    /// <summary>
    /// Looks up exactly the T of the call, not the asset's runtime class or a base; a T without a
    /// form throws.
    /// </summary>
    public static byte[] Write<T>(T asset)
        where T : class
    {
        var stream = new MemoryStream();
        // The writer is disposed before ToArray, so everything it holds has reached the stream.
        using (var writer = new BinaryWriter(stream, Encoding.UTF8, leaveOpen: true))
            s_by_type[typeof(T)].Write(asset, writer);
        return stream.ToArray();
    }

    /// <summary>Reading it touches nothing of the main thread's.</summary>
    internal static bool IsForAnyThread(string kind) =>
        kind is "mesh" or "texture" or "material" or "clip" or "controller" or "nodes" or "text";

    internal static object Read(string kind, byte[] bytes, AssetSource source)
    {
        if (kind == "text")
            return new TextAsset(bytes); // sound banks are megabytes: no second copy
        if (!s_by_kind.TryGetValue(kind, out Form? form))
            throw new InvalidDataException($"unknown kind of asset '{kind}'");
        using var reader = new BinaryReader(new MemoryStream(bytes, writable: false), Encoding.UTF8);
        return form.Read(reader, source);
    }
}

/// <summary>Bytes or text of any form: tables, scores, settings.</summary>
public sealed class TextAsset(byte[] bytes) : EngineObject
{
    /// <summary>
    /// Filled at the first use of Text; later changes inside Bytes don't show in it.
    /// </summary>
    private string? m_text;
    public byte[] Bytes { get; } = bytes;
    public string Text => m_text ??= Encoding.UTF8.GetString(Bytes);
}
