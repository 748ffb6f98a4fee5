using System.Collections;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Tavrin.Content.Tables;

/// <summary>Row records as the JSON that travels to the client. Fields without a value are left out: the reader has the same
/// ones.</summary>
internal static class RowWriter
{
    private static readonly JsonSerializerOptions s_options = new()
    {
        IncludeFields = true,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { LeaveOutEmpty } },
    };

    public static byte[] ToJson(IReadOnlyList<object> rows) => JsonSerializer.SerializeToUtf8Bytes(rows, s_options);

    private static void LeaveOutEmpty(JsonTypeInfo type)
    {
        foreach (JsonPropertyInfo field in type.Properties)
        {
            field.ShouldSerialize = (_, value) =>
                value switch
                {
                    null or 0 or 0L or 0f or false or "" => false,
                    ICollection list => list.Count > 0,
                    _ => true,
                };
        }
    }
}
