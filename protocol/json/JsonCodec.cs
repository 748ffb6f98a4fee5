/*
 * Turns .NET values into JSON and back, going by their types. Of hands out the cached codec of a
 * type and Make picks one by the type's shape; list and array codecs ask Of again for their items,
 * so a nested type becomes a chain of codecs. Read and Write pass one reader or writer down that
 * chain. This holds together only while each Read stops on the last token of its value, since the
 * caller's next reader.Read() must land on what follows.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Text.Json;

namespace Tavrin.Protocol;

/// <summary>Reads and writes the values of one type; made once for each.</summary>
internal abstract class JsonCodec
{
    private static readonly ConcurrentDictionary<Type, JsonCodec> s_codecs = new();

    /// <summary>
    /// GetOrAdd runs Make outside its locks, so Make may come back here for an item type. Threads
    /// that race for a new type may both make a codec, but they all get the one that was stored.
    /// </summary>
    public static JsonCodec Of(Type type) => s_codecs.GetOrAdd(type, Make);

    /// <summary>The reader stands on the value's first token, and afterwards on its last.</summary>
    public abstract object? Read(ref Utf8JsonReader reader, object? existing);

    public abstract void Write(Utf8JsonWriter writer, object? value);

    private static JsonCodec Make(Type type)
    {
        if (type == typeof(string))
            return new TextCodec();
        if (type.IsPrimitive || type.IsEnum)
            return new NumberCodec(type);
        if (type.IsArray)
            return new ArrayCodec(type.GetElementType()!);
        // Only List<> itself matches; a class derived from it falls through to the record codec
        // and goes by its fields.
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return new ListCodec(type);
        // A boxed int? is a plain boxed int, so the codec of the inner type fits. It is cached
        // under the nullable type.
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return Make(inner);
        return new JsonRecordCodec(type);
    }

    private sealed class TextCodec : JsonCodec
    {
        /// <summary>
        /// A JSON null comes out of GetString as null and is turned into empty text.
        /// </summary>
        public override object Read(ref Utf8JsonReader reader, object? existing) => reader.GetString() ?? "";

        public override void Write(Utf8JsonWriter writer, object? value) => writer.WriteStringValue((string?)value ?? "");
    }

    private sealed class NumberCodec(Type type) : JsonCodec
    {
        /// <summary>
        /// For an enum this is the code of its underlying type, so enums travel as numbers.
        /// </summary>
        private readonly TypeCode m_code = Type.GetTypeCode(type);

        public override object Read(ref Utf8JsonReader reader, object? existing)
        {
            object value = m_code switch
            {
                TypeCode.Boolean => reader.GetBoolean(),
                TypeCode.Int32 => reader.GetInt32(),
                TypeCode.Int64 => reader.GetInt64(),
                TypeCode.UInt32 => reader.GetUInt32(),
                TypeCode.UInt64 => reader.GetUInt64(),
                TypeCode.Single => reader.GetSingle(),
                TypeCode.Double => reader.GetDouble(),
                TypeCode.Byte => reader.GetByte(),
                TypeCode.Int16 => reader.GetInt16(),
                _ => throw new NotSupportedException($"{type} has no JSON form"),
            };
            // Enum.ToObject also takes a number that the enum has no name for.
            return type.IsEnum ? Enum.ToObject(type, value) : value;
        }

        public override void Write(Utf8JsonWriter writer, object? value)
        {
            switch (m_code)
            {
                case TypeCode.Boolean:
                    writer.WriteBooleanValue((bool)value!);
                    break;
                // Needs its own case: Convert.ToInt64 below would overflow above long.MaxValue.
                case TypeCode.UInt64:
                    writer.WriteNumberValue((ulong)value!);
                    break;
                // JSON has no NaN or infinity, and the writer throws on them, so 0 goes out
                // instead.
                case TypeCode.Single:
                    writer.WriteNumberValue(float.IsFinite((float)value!) ? (float)value : 0f);
                    break;
                case TypeCode.Double:
                    writer.WriteNumberValue(double.IsFinite((double)value!) ? (double)value : 0d);
                    break;
                // A boxed enum doesn't match "is int", so enums over int go on to the default
                // case.
                case TypeCode.Int32 when value is int number:
                    writer.WriteNumberValue(number);
                    break;
                default:
                    writer.WriteNumberValue(Convert.ToInt64(value));
                    break;
            }
        }
    }

    private sealed class ListCodec(Type type) : JsonCodec
    {
        private readonly JsonCodec m_item = Of(type.GetGenericArguments()[0]);

        public override object Read(ref Utf8JsonReader reader, object? existing)
        {
            var list = (IList)Activator.CreateInstance(type)!;
            if (reader.TokenType == JsonTokenType.Null)
                return list;
            Expect(reader.TokenType, JsonTokenType.StartArray, type);
            // Each pass steps onto an item's first token, and the item's codec leaves the reader
            // on its last. The loop ends on EndArray, which is the list's own last token.
            while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
            {
                // A hole is left out: nobody who goes through records expects one.
                if (m_item.Read(ref reader, existing: null) is { } item)
                    list.Add(item);
            }
            return list;
        }

        public override void Write(Utf8JsonWriter writer, object? value) => WriteAll(writer, (IList?)value, m_item);
    }

    private sealed class ArrayCodec(Type item_type) : JsonCodec
    {
        private readonly JsonCodec m_item = Of(item_type);

        public override object Read(ref Utf8JsonReader reader, object? existing)
        {
            // The length is known only at EndArray, so items are gathered first. Nulls stay,
            // unlike in a list, to keep positions: of records [a, null, b], b lands at index 2.
            var items = new List<object?>();
            if (reader.TokenType != JsonTokenType.Null)
            {
                Expect(reader.TokenType, JsonTokenType.StartArray, item_type);
                while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
                    items.Add(m_item.Read(ref reader, existing: null));
            }
            var array = Array.CreateInstance(item_type, items.Count);
            for (int i = 0; i < items.Count; i++)
                array.SetValue(items[i], i);
            return array;
        }

        public override void Write(Utf8JsonWriter writer, object? value) => WriteAll(writer, (IList?)value, m_item);
    }

    protected static void Expect(JsonTokenType token, JsonTokenType expected, Type type)
    {
        if (token != expected)
            throw new JsonException($"{expected} expected for {type}, found {token}");
    }

    private static void WriteAll(Utf8JsonWriter writer, IList? items, JsonCodec codec)
    {
        // A null list or array is written as [], which reads back as an empty one.
        writer.WriteStartArray();
        for (int i = 0; i < (items?.Count ?? 0); i++)
            codec.Write(writer, items![i]);
        writer.WriteEndArray();
    }
}
