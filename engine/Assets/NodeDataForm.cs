/*
 * Turns node trees into bytes and back. Write and Read go through a node's own values, its
 * components and then its children by recursion, while WriteValue and ReadValue handle a single
 * field value as a kind byte followed by its content, calling themselves for lists and the field
 * methods for structs. Nothing in the stream gives the length of a node or value, so a reader
 * can't skip what it doesn't know, and each change to a writing method needs the same change in
 * its reading partner. BinaryVectors adds the vector and array forms that these and other assets
 * are written with.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Bytes of a <see cref="NodeData"/>.</summary>
internal static class NodeDataForm
{
    /// <summary>
    /// The numbers are part of the stored form, from 0 for Null to 15 for Struct. A new kind
    /// belongs at the end, since one put in between would shift the meaning of bytes already
    /// written.
    /// </summary>
    private enum Kind : byte
    {
        Null,
        False,
        True,
        Int,
        Long,
        Float,
        Text,
        Vector2,
        Vector3,
        Vector4,
        Quaternion,
        Color,
        Asset,
        Node,
        List,
        Struct,
    }

    public static void Write(NodeData node, BinaryWriter w)
    {
        w.Write(node.Name);
        w.Write(node.Tag);
        // One byte holds the layer, so only 0 to 255 come back unchanged.
        w.Write((byte)node.Layer);
        // Bits 1 and 2 hold the node's own flags; 4 and 8 tell Read whether a rect and notes
        // follow. An active, non-static node with a rect and no notes gives 1 + 4 = 5.
        w.Write((byte)((node.IsActive ? 1 : 0) | (node.IsStatic ? 2 : 0) | (node.Rect is null ? 0 : 4) | (node.Notes.Count == 0 ? 0 : 8)));
        w.Write(node.Position);
        w.Write(node.Rotation);
        w.Write(node.Scale);
        // Five pairs of floats, 40 bytes, with no count before them; Read takes them in this same
        // order.
        if (node.Rect is { } r)
            foreach (Vector2 v in (ReadOnlySpan<Vector2>)[r.AnchorMin, r.AnchorMax, r.Pivot, r.Position, r.Size])
            {
                w.Write(v.X);
                w.Write(v.Y);
            }
        if (node.Notes.Count > 0)
        {
            w.Write7BitEncodedInt(node.Notes.Count);
            foreach (SceneNote note in node.Notes)
            {
                w.Write(note.Name);
                w.Write(note.Value);
                w.Write(note.Place);
            }
        }
        w.Write7BitEncodedInt(node.Components.Count);
        foreach (ComponentData component in node.Components)
        {
            w.Write(component.Type);
            w.Write(component.IsEnabled);
            WriteFields(component.Fields, w);
        }
        // The order of children must be kept, because a NodeRef finds its node by counting depth
        // first through the tree.
        w.Write7BitEncodedInt(node.Children.Count);
        foreach (NodeData child in node.Children)
            Write(child, w);
    }

    public static NodeData Read(BinaryReader r)
    {
        // Initializers run in the order they are written, so moving these lines would change which
        // bytes each member gets.
        var node = new NodeData
        {
            Name = r.ReadString(),
            Tag = r.ReadString(),
            Layer = r.ReadByte(),
        };
        byte flags = r.ReadByte();
        node.IsActive = (flags & 1) != 0;
        node.IsStatic = (flags & 2) != 0;
        (node.Position, node.Rotation, node.Scale) = (r.ReadVector3(), r.ReadQuaternion(), r.ReadVector3());
        if ((flags & 4) != 0)
            node.Rect = new RectData
            {
                AnchorMin = r.ReadVector2(),
                AnchorMax = r.ReadVector2(),
                Pivot = r.ReadVector2(),
                Position = r.ReadVector2(),
                Size = r.ReadVector2(),
            };
        // Without the flag there isn't even a count in the stream, so it may not be read then.
        if ((flags & 8) != 0)
            for (int i = r.Read7BitEncodedInt(); i > 0; i--)
                node.Notes.Add(new SceneNote(r.ReadString(), r.ReadString(), r.ReadString()));
        // The count is read once, when the loop starts; each round then uses up exactly one
        // component.
        for (int i = r.Read7BitEncodedInt(); i > 0; i--)
            node.Components.Add(
                new ComponentData
                {
                    Type = r.ReadString(),
                    IsEnabled = r.ReadBoolean(),
                    Fields = ReadFields(r),
                }
            );
        for (int i = r.Read7BitEncodedInt(); i > 0; i--)
            node.Children.Add(Read(r));
        return node;
    }

    private static void WriteFields(List<(string name, object? value)> fields, BinaryWriter w)
    {
        w.Write7BitEncodedInt(fields.Count);
        foreach ((string name, object? value) in fields)
        {
            w.Write(name);
            WriteValue(value, w);
        }
    }

    private static List<(string, object?)> ReadFields(BinaryReader r)
    {
        int count = r.Read7BitEncodedInt();
        var fields = new List<(string, object?)>(count);
        for (int i = 0; i < count; i++)
            fields.Add((r.ReadString(), ReadValue(r)));
        return fields;
    }

    /// <summary>
    /// Chooses the form by the run-time type of the value, not by the type of the field it came
    /// from. Some types are widened or narrowed on the way, so what ReadValue returns can have
    /// another type than what was given here.
    /// </summary>
    public static void WriteValue(object? value, BinaryWriter w)
    {
        switch (value)
        {
            case null:
                w.Write((byte)Kind.Null);
                break;
            case bool b:
                w.Write((byte)(b ? Kind.True : Kind.False));
                break;
            // Small integers and enums share one form: a byte 7 comes back as an int 7, and an
            // enum as its number, which the field's type must turn back. An enum value outside the
            // range of int throws an OverflowException.
            case int or short or byte or Enum:
                w.Write((byte)Kind.Int);
                w.Write(Convert.ToInt32(value));
                break;
            case long l:
                w.Write((byte)Kind.Long);
                w.Write(l);
                break;
            // A double is cut to float precision and comes back as a float.
            case float or double:
                w.Write((byte)Kind.Float);
                w.Write(Convert.ToSingle(value));
                break;
            case string s:
                w.Write((byte)Kind.Text);
                w.Write(s);
                break;
            case Vector2 v:
                w.Write((byte)Kind.Vector2);
                w.Write(v.X);
                w.Write(v.Y);
                break;
            case Vector3 v:
                w.Write((byte)Kind.Vector3);
                w.Write(v);
                break;
            case Vector4 v:
                w.Write((byte)Kind.Vector4);
                w.Write(v);
                break;
            case Quaternion q:
                w.Write((byte)Kind.Quaternion);
                w.Write(q);
                break;
            // The content is that of a Vector4; only the kind byte lets ReadValue make a Color of
            // it again.
            case Color c:
                w.Write((byte)Kind.Color);
                w.Write(new Vector4(c.R, c.G, c.B, c.A));
                break;
            case AssetRef a:
                w.Write((byte)Kind.Asset);
                w.Write(a.Path);
                break;
            case NodeRef n:
                w.Write((byte)Kind.Node);
                w.Write7BitEncodedInt(n.Node);
                break;
            case StructData d:
                w.Write((byte)Kind.Struct);
                WriteFields(d.Fields, w);
                break;
            // Arrays and List<T> both land here and come back as object?[]. An int[] with 1 and 2
            // takes 12 bytes: the kind, the count 2, then two ints of 5 bytes, each with a kind of
            // its own.
            case System.Collections.ICollection list:
                w.Write((byte)Kind.List);
                w.Write7BitEncodedInt(list.Count);
                foreach (object? item in list)
                    WriteValue(item, w);
                break;
            default:
                throw new ArgumentException($"a {value.GetType().Name} can't stand in scene data");
        }
    }

    /// <summary>
    /// Uses up exactly the bytes that WriteValue wrote for the same kind; null, false and true have
    /// nothing after the kind byte.
    /// </summary>
    public static object? ReadValue(BinaryReader r)
    {
        switch ((Kind)r.ReadByte())
        {
            case Kind.Null:
                return null;
            case Kind.False:
                return false;
            case Kind.True:
                return true;
            case Kind.Int:
                return r.ReadInt32();
            case Kind.Long:
                return r.ReadInt64();
            case Kind.Float:
                return r.ReadSingle();
            case Kind.Text:
                return r.ReadString();
            case Kind.Vector2:
                return r.ReadVector2();
            case Kind.Vector3:
                return r.ReadVector3();
            case Kind.Vector4:
                return r.ReadVector4();
            case Kind.Quaternion:
                return r.ReadQuaternion();
            case Kind.Color:
                Vector4 c = r.ReadVector4();
                return new Color(c.X, c.Y, c.Z, c.W);
            case Kind.Asset:
                return new AssetRef(r.ReadString());
            case Kind.Node:
                return new NodeRef(r.Read7BitEncodedInt());
            case Kind.Struct:
                return new StructData(ReadFields(r));
            case Kind.List:
                object?[] items = new object?[r.Read7BitEncodedInt()];
                for (int i = 0; i < items.Length; i++)
                    items[i] = ReadValue(r);
                return items;
            // The length of an unknown kind can't be known, so reading on would take content for
            // kinds.
            default:
                throw new InvalidDataException("damaged scene data");
        }
    }
}

/// <summary>Vectors in binary forms.</summary>
public static class BinaryVectors
{
    public static void Write(this BinaryWriter w, Vector3 v)
    {
        w.Write(v.X);
        w.Write(v.Y);
        w.Write(v.Z);
    }

    public static void Write(this BinaryWriter w, Vector4 v)
    {
        w.Write(v.X);
        w.Write(v.Y);
        w.Write(v.Z);
        w.Write(v.W);
    }

    public static void Write(this BinaryWriter w, Quaternion v)
    {
        w.Write(v.X);
        w.Write(v.Y);
        w.Write(v.Z);
        w.Write(v.W);
    }

    /// <summary>
    /// Arguments are evaluated from left to right, which is what ties the reads here and below to
    /// the order X, Y, Z, W.
    /// </summary>
    public static Vector2 ReadVector2(this BinaryReader r) => new(r.ReadSingle(), r.ReadSingle());

    public static Vector3 ReadVector3(this BinaryReader r) => new(r.ReadSingle(), r.ReadSingle(), r.ReadSingle());

    public static Vector4 ReadVector4(this BinaryReader r) => new(r.ReadSingle(), r.ReadSingle(), r.ReadSingle(), r.ReadSingle());

    public static Quaternion ReadQuaternion(this BinaryReader r) => new(r.ReadSingle(), r.ReadSingle(), r.ReadSingle(), r.ReadSingle());

    /// <summary>
    /// Writes the element count and then the memory of the array as it lies, so the field layout of
    /// T and the byte order of the machine are part of the form. Two Vector3 take 4 + 24 = 28
    /// bytes.
    /// </summary>
    public static void WriteArray<T>(this BinaryWriter w, T[] items)
        where T : unmanaged
    {
        w.Write(items.Length);
        w.Write(System.Runtime.InteropServices.MemoryMarshal.AsBytes(items.AsSpan()));
    }

    public static T[] ReadArray<T>(this BinaryReader r)
        where T : unmanaged
    {
        int count = r.ReadInt32();
        // The limit of 268435456 counts elements, not bytes, and is checked before memory is asked
        // for.
        if (count < 0 || count > 1 << 28)
            throw new InvalidDataException("damaged asset");
        // Where the collector never moves it: the meshes of a scene, copied from one generation to the next, would cost a frame.
        T[] items = GC.AllocateUninitializedArray<T>(count, pinned: count >= 256);
        // Goes past the reader straight to its stream, which works because BinaryReader takes no
        // more bytes than the count needed. ReadExactly fills the whole array or throws, so
        // uninitialized memory is never returned.
        r.BaseStream.ReadExactly(System.Runtime.InteropServices.MemoryMarshal.AsBytes(items.AsSpan()));
        return items;
    }
}
