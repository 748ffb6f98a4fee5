namespace Tavrin.Protocol.Definitions;

/// <summary>Flags of background-music items (usable at stations, usable in own-course races).</summary>
public static class Bgm
{
    public const int FLAG_STATION = 1;
    public const int FLAG_MY_COURSE_RACE = 2;
}
