using System.Buffers;
using System.Text;
using System.Text.Json;

namespace Tavrin.Protocol;

/// <summary>
/// The JSON of every record: public fields by name, in declaration order, the base class's first. Compact, and text stays
/// readable. Names that a record doesn't have are skipped; a missing list or text reads as an empty one.
/// </summary>
public static class Json
{
    private static readonly JsonWriterOptions s_writer_options = new() { Encoder = new PlainTextEncoder() };

    [ThreadStatic]
    private static Utf8JsonWriter? t_writer;

    [ThreadStatic]
    private static ArrayBufferWriter<byte>? t_buffer;

    public static string Write(object value) => Encoding.UTF8.GetString(Fill(value).WrittenSpan);

    public static byte[] WriteBytes(object value) => Fill(value).WrittenSpan.ToArray();

    /// <summary>For who only reads the bytes: they are gone afterwards.</summary>
    public static T Write<T>(object value, Func<ReadOnlySpan<byte>, T> use) => use(Fill(value).WrittenSpan);

    /// <summary>A new record, or none when the text is empty.</summary>
    public static T? Read<T>(string text)
        where T : class, new() => Read<T>(Encoding.UTF8.GetBytes(text));

    public static T? Read<T>(ReadOnlySpan<byte> utf8)
        where T : class, new()
    {
        var target = new T();
        return Overwrite(utf8, target) ? target : null;
    }

    /// <summary>Reads into an existing record; fields that the text lacks keep their values. False when there is no object.</summary>
    public static bool Overwrite(string text, object target) => Overwrite(Encoding.UTF8.GetBytes(text), target);

    public static bool Overwrite(ReadOnlySpan<byte> utf8, object target)
    {
        if (utf8.Trim(" \t\r\n"u8).IsEmpty)
            return false;
        var reader = new Utf8JsonReader(utf8);
        reader.Read();
        if (JsonCodec.Of(target.GetType()).Read(ref reader, target) is null)
            return false;
        reader.Read(); // anything after the object is an error
        return true;
    }

    /// <summary>An array of records, as master-data tables travel.</summary>
    public static T[] ReadArray<T>(string text)
    {
        if (string.IsNullOrWhiteSpace(text))
            return [];
        var reader = new Utf8JsonReader(Encoding.UTF8.GetBytes(text));
        reader.Read();
        return (T[])JsonCodec.Of(typeof(T[])).Read(ref reader, existing: null)!;
    }

    private static ArrayBufferWriter<byte> Fill(object value)
    {
        ArrayBufferWriter<byte> buffer = t_buffer ??= new ArrayBufferWriter<byte>(1024);
        buffer.ResetWrittenCount();
        Utf8JsonWriter writer = t_writer ??= new Utf8JsonWriter(buffer, s_writer_options);
        writer.Reset();
        JsonCodec.Of(value.GetType()).Write(writer, value);
        writer.Flush();
        return buffer;
    }
}

/// <summary>A private field that is stored, or a property's value with the name that it has there.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class JsonFieldAttribute(string name = "") : Attribute
{
    public string Name => name;
}
