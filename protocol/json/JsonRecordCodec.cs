/*
 * Reads and writes classes and structs as JSON objects, field by field through reflection. The
 * constructor collects the fields once, and Write puts them out in that order. Read matches each
 * property name to a field with Find, then lets the field's codec take the value; names it doesn't
 * know are skipped.
 */
using System.Reflection;
using System.Text.Json;

namespace Tavrin.Protocol;

internal sealed class JsonRecordCodec : JsonCodec
{
    private sealed class Field(FieldInfo info)
    {
        private JsonCodec? m_codec;

        public readonly FieldInfo Info = info;
        /// <summary>
        /// Encoded once here; Write puts it out and Find compares against its bytes. An attribute
        /// with an empty name leaves the field its own.
        /// </summary>
        public readonly JsonEncodedText Name = JsonEncodedText.Encode(
            info.GetCustomAttribute<JsonFieldAttribute>() is { Name.Length: > 0 } stored ? stored.Name : info.Name
        );

        // Looked up at first use: records may hold records of their own type.
        public JsonCodec Codec => m_codec ??= Of(Info.FieldType);
    }

    private readonly Type m_type;
    private readonly Field[] m_fields;

    public JsonRecordCodec(Type type)
    {
        m_type = type;
        m_fields = [.. FieldsOf(type).Select(info => new Field(info))];
    }

    public override object? Read(ref Utf8JsonReader reader, object? existing)
    {
        if (reader.TokenType == JsonTokenType.Null)
            return null;
        Expect(reader.TokenType, JsonTokenType.StartObject, m_type);
        // Filling an existing record keeps the values of fields that the JSON leaves out.
        object record = existing ?? Activator.CreateInstance(m_type)!;
        int expected = 0;
        while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
        {
            int index = Find(ref reader, expected);
            reader.Read();
            if (index < 0)
            {
                // Steps over a whole object or array; on a simple value it stays put.
                reader.Skip();
                continue;
            }
            Field field = m_fields[index];
            expected = index + 1;
            // Only nested records are filled in place; lists, arrays and simple values are
            // replaced.
            object? old = field.Codec is JsonRecordCodec ? field.Info.GetValue(record) : null;
            try
            {
                field.Info.SetValue(record, field.Codec.Read(ref reader, old));
            }
            catch (Exception exception) when (exception is InvalidOperationException or FormatException)
            {
                // A wrong token kind or a number out of range gets the field's name here. A
                // JsonException from deeper down passes unchanged, so the innermost field is the
                // one named.
                throw new JsonException($"{m_type.Name}.{field.Name}: {exception.Message}", exception);
            }
        }
        return record;
    }

    public override void Write(Utf8JsonWriter writer, object? value)
    {
        if (value is null)
        {
            writer.WriteNullValue();
            return;
        }
        writer.WriteStartObject();
        foreach (Field field in m_fields)
        {
            writer.WritePropertyName(field.Name);
            field.Codec.Write(writer, field.Info.GetValue(value));
        }
        writer.WriteEndObject();
    }

    // Fields nearly always arrive in declaration order.
    private int Find(ref Utf8JsonReader reader, int expected)
    {
        // Starts at the expected field and wraps round: with three fields and expected 2, it tries
        // 2, 0, 1. After the last field, expected 3 wraps to 0.
        for (int i = 0; i < m_fields.Length; i++)
        {
            int index = (expected + i) % m_fields.Length;
            if (reader.ValueTextEquals(m_fields[index].Name.EncodedUtf8Bytes))
                return index;
        }
        return -1;
    }

    private static IEnumerable<FieldInfo> FieldsOf(Type type)
    {
        // Base classes come first. Each level is asked for its own fields, since reflection
        // doesn't report a base class's private ones through a derived type.
        IEnumerable<FieldInfo> inherited =
            type.BaseType is { } parent && parent != typeof(object) && parent != typeof(ValueType) ? FieldsOf(parent) : [];
        const BindingFlags declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        // GetFields promises no order; sorting by metadata token gives that of declaration.
        return inherited.Concat(
            type.GetFields(declared)
                .Where(field => (field.IsPublic || field.IsDefined(typeof(JsonFieldAttribute))) && !field.IsInitOnly)
                .OrderBy(field => field.MetadataToken)
        );
    }
}
