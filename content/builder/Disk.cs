namespace Tavrin.Content;

internal static class Disk
{
    // What the systems answer when there is no room, or no more for this user.
    private static readonly int[] s_full = [28, 69, 122, unchecked((int)0x80070070), unchecked((int)0x80070027)];

    public static bool IsFull(IOException e) => s_full.Contains(e.HResult);
}
