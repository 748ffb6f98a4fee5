using System.Buffers;
using System.IO.Compression;

namespace Tavrin.Server.Races;

/// <summary>Records of races as they are stored.</summary>
internal static class PackedRecord
{
    public static byte[] Pack(object record) => Json.Write(record, Pack);

    public static T Unpack<T>(byte[] packed)
        where T : class, new()
    {
        using MemoryStream text = new();
        using (BrotliStream brotli = new(new MemoryStream(packed), CompressionMode.Decompress))
            brotli.CopyTo(text);
        return Json.Read<T>(text.GetBuffer().AsSpan(0, (int)text.Length))!;
    }

    private static byte[] Pack(ReadOnlySpan<byte> text)
    {
        // As fast as it goes: anything better takes more memory than the text has, anew for each.
        const int Quality = 0,
            Window = 18;
        byte[] packed = ArrayPool<byte>.Shared.Rent(BrotliEncoder.GetMaxCompressedLength(text.Length));
        try
        {
            return BrotliEncoder.TryCompress(text, packed, out int length, Quality, Window)
                ? packed[..length]
                : throw new InvalidDataException("a record could not be packed");
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(packed);
        }
    }
}
