namespace Tavrin.Protocol.Machines;

/// <summary>How a track piece moves machines between lanes.</summary>
public enum LCType : byte
{
    None = 0,
    LeftShift = 1,
    RightShift = 2,
    OneTwo = 3,
    FourFive = 4,
}

/// <summary>The lane rule of track pieces. Server and playback both follow it: a difference would make machines jump sideways.</summary>
public static class LaneChange
{
    /// <summary>The lane on which a machine leaves the piece; lane 1 is the leftmost.</summary>
    public static int GetNextLaneNo(LCType type, int current_no, int lane_count)
    {
        int next = type switch
        {
            LCType.LeftShift => current_no - 1,
            LCType.RightShift => current_no + 1,
            LCType.OneTwo => current_no is 1 or 2 ? 3 - current_no : current_no,
            LCType.FourFive => current_no is 4 or 5 ? 9 - current_no : current_no,
            _ => current_no,
        };
        if (type == LCType.None)
            return next;
        return next > lane_count ? 1
            : next < 1 ? lane_count
            : next;
    }

    /// <summary>The rule of the mirrored piece: lanes count from the other side.</summary>
    public static LCType Mirrored(LCType type) =>
        type switch
        {
            LCType.LeftShift => LCType.RightShift,
            LCType.RightShift => LCType.LeftShift,
            LCType.OneTwo => LCType.FourFive,
            LCType.FourFive => LCType.OneTwo,
            _ => type,
        };
}
