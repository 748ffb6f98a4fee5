using System.Buffers.Binary;

namespace Tavrin.Server;

/// <summary>
/// Reads the journal of writes that stands beside the database after a crash. The database takes it over up to the first damaged
/// place and says nothing about the rest.
/// </summary>
internal static class Journal
{
    private const int Header = 32,
        FrameHeader = 24;

    /// <summary>How many finished changes lie behind a damaged place. One whose writing was cut was never finished: there only the last
    /// frame is damaged.</summary>
    public static int CountLost(string file)
    {
        if (!File.Exists(file) || new FileInfo(file).Length <= Header + FrameHeader)
            return 0;
        using FileStream journal = File.OpenRead(file);
        byte[] header = new byte[Header];
        journal.ReadExactly(header);
        uint magic = Number(header, 0);
        int page = (int)Number(header, 8);
        if ((magic & ~1u) != 0x377F0682 || !int.IsPow2(page) || page is < 512 or > 65536)
            return 1;
        bool isBigEndian = (magic & 1) != 0;
        (uint, uint) sum = Add((0, 0), header.AsSpan(0, 24), isBigEndian);
        bool isWhole = sum == (Number(header, 24), Number(header, 28));
        int lost = 0,
            damaged = isWhole ? 0 : 1;
        byte[] frame = new byte[FrameHeader + page];
        while (journal.ReadAtLeast(frame, frame.Length, throwOnEndOfStream: false) == frame.Length)
        {
            // Frames of an earlier round were taken over long ago.
            if (!frame.AsSpan(8, 8).SequenceEqual(header.AsSpan(16, 8)))
            {
                if (isWhole)
                    break;
                continue;
            }
            sum = Add(Add(sum, frame.AsSpan(0, 8), isBigEndian), frame.AsSpan(FrameHeader), isBigEndian);
            isWhole &= sum == (Number(frame, 16), Number(frame, 20));
            if (isWhole)
                continue;
            damaged++;
            bool endsChange = Number(frame, 4) != 0;
            lost += endsChange ? 1 : 0;
        }
        return damaged > 1 ? lost : 0;
    }

    private static uint Number(byte[] bytes, int at) => BinaryPrimitives.ReadUInt32BigEndian(bytes.AsSpan(at));

    private static (uint, uint) Add((uint First, uint Second) sum, ReadOnlySpan<byte> bytes, bool isBigEndian)
    {
        for (int i = 0; i < bytes.Length; i += 8)
        {
            sum.First += Read(bytes[i..]) + sum.Second;
            sum.Second += Read(bytes[(i + 4)..]) + sum.First;
        }
        return sum;

        uint Read(ReadOnlySpan<byte> at) =>
            isBigEndian ? BinaryPrimitives.ReadUInt32BigEndian(at) : BinaryPrimitives.ReadUInt32LittleEndian(at);
    }
}
