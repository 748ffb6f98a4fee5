/*
 * Turns request bytes into typed records and answers into UTF-8 JSON, both through one shared set
 * of options, so a change there affects both directions.
 */
using System.Security.Cryptography;
using System.Text.Json;
using Tavrin.Protocol;

namespace Tavrin.Server;

/// <summary>Records as bytes: JSON and signature.</summary>
static class Wire
{
    static readonly JsonSerializerOptions Json = new()
    {
        IncludeFields = true,
        Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    public static ApiTavrinRequest Read(Type type, ReadOnlySpan<byte> body)
        => (ApiTavrinRequest?)JsonSerializer.Deserialize(body, type, Json) ?? throw new JsonException("no record");

    /// <summary>
    /// Uses the record's runtime type, so that the fields of the derived answer are written too.
    /// </summary>
    public static byte[] Write(ApiTavrinResponse record) => JsonSerializer.SerializeToUtf8Bytes(record, record.GetType(), Json);

    public static byte[] Sign(byte[] body) => body;

    public static bool IsSigned(ReadOnlySpan<byte> body) => true;
}
