namespace Tavrin.Racing;

/// <summary>One piece left behind: when, how, and on which lane it was run; and the positions of parts that glowed.</summary>
public readonly record struct Passage(int Time, int Status, int Damage, int Lane, IReadOnlyList<int>? Glowing = null);

/// <summary>What became of one machine: the start slope first, then a passage for every piece and lap.</summary>
public sealed class LaneRun(int startLane, int startMsec)
{
    public int StartLane { get; } = startLane;
    public int StartMsec { get; } = startMsec;
    public List<Passage> Passages { get; } = [];

    /// <summary>0 for a finisher, otherwise a <see cref="RetireReason"/>.</summary>
    public int Reason { get; set; }
    public double MaxSpeed { get; set; }
    public double AverageSpeed { get; set; }

    /// <summary>Share of the battery that was used up when the run ended.</summary>
    public double BatteryUsed { get; set; }

    public bool HasFinished => Reason == 0;
    public int LastTime => Passages[^1].Time;

    /// <summary>The machine was caught by one a lap ahead and leaves the race after this passage.</summary>
    public void CutAfter(int passage)
    {
        Passages.RemoveRange(passage + 1, Passages.Count - passage - 1);
        Passages[passage] = Passages[passage] with { Status = SectionStatus.CourseOut | SectionStatus.LapBehind };
        Reason = RetireReason.Lapped;
    }
}

/// <summary>The status bits that this race model sets.</summary>
public static class SectionStatus
{
    public const int CourseOut = (int)SectionStatusFlag.COURSE_OUT,
        LapBehind = (int)SectionStatusFlag.LAP_BEHIND;
    public const int InAir = (int)SectionStatusFlag.IN_AIR,
        Landing = (int)SectionStatusFlag.LANDING,
        BounceUp = (int)SectionStatusFlag.BOUNCE_UP;
    public const int LiftUp = (int)SectionStatusFlag.LIFT_UP,
        LiftOnRight = (int)SectionStatusFlag.LIFT_ON_RIGHT;

    /// <summary>Turns about its length in the air: to the right unless the second mark stands beside.</summary>
    public const int Roll = (int)SectionStatusFlag.ROLL,
        RollLeft = (int)SectionStatusFlag.ROLL_ON_LHAND;

    /// <summary>Flies on the wind of a fan.</summary>
    public const int Updraft = (int)SectionStatusFlag.UPDRAFT;

    /// <summary>Belongs to a flight over the inside of a bend.</summary>
    public const int ShortWay = (int)SectionStatusFlag.SKILL_SHORTCUT_JUMP_1;

    /// <summary>A laser part has awoken.</summary>
    public const int Glow = (int)SectionStatusFlag.SKILL_EFFECT_1;

    /// <summary>The mark of an awakening by its skill's rank, 1 to 3.</summary>
    public static int Awakening(int rank) => (int)SectionStatusFlag.SKILL_START_EFFECT_1 << (rank - 1);
}
