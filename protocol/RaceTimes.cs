namespace Tavrin.Protocol;

/// <summary>Race times as everybody reads them: 1'23"456.</summary>
public static class RaceTimes
{
    /// <summary>Room enough for <see cref="Write"/>.</summary>
    public const int Length = 24;

    /// <param name="time">Milliseconds; negative for none.</param>
    public static string Text(long time) => new(Write(time, stackalloc char[Length]));

    /// <summary>For clocks that run: the time without a string.</summary>
    public static ReadOnlySpan<char> Write(long time, Span<char> room)
    {
        if (time < 0)
            return "--'--\"--";
        (time / 60000).TryFormat(room, out int at);
        room[at] = '\'';
        (time / 1000 % 60).TryFormat(room[(at + 1)..], out _, "D2");
        room[at + 3] = '"';
        (time % 1000).TryFormat(room[(at + 4)..], out _, "D3");
        return room[..(at + 7)];
    }
}
