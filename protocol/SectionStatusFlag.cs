namespace Tavrin.Protocol;

/// <summary>What happens to a machine in one course section (SectionRecord.status).</summary>
[Flags]
public enum SectionStatusFlag : long
{
    NORMAL = 0,
    COURSE_OUT = 0x1, // leaves the course
    ON_LC_FIRST = 0x2,
    LAP_BEHIND = 0x4, // is lapped and retires
    ALTERNATE = 0x8,
    IN_AIR = 0x80,
    LANDING = 0x100,
    FANCE_RIDE = 0x200,
    RIDE_ON_RIGHT = 0x400,
    LIFT_UP = 0x800,
    LIFT_ON_RIGHT = 0x1000, // with LIFT_UP: the right-hand lift
    BOUNCE_UP = 0x2000, // at the next touchdown
    ROLL = 0x4000, // at the next take-off
    ROLL_ON_LHAND = 0x8000, // with ROLL: the left-hand roll
    SKILL_START_EFFECT_1 = 0x40000, // awakening effects by rank
    SKILL_START_EFFECT_2 = 0x80000,
    SKILL_START_EFFECT_3 = 0x100000,
    SKILL_EFFECT_1 = 0x200000, // laser awakening effect
    UPDRAFT = 0x400000, // with IN_AIR: wind lifts the machine
    SKILL_SHORTCUT_JUMP_1 = 0x800000, // part of a shortcut run

    /// <summary>The bits that name a section's motion clip.</summary>
    NormalAction = COURSE_OUT | ON_LC_FIRST | LAP_BEHIND | ALTERNATE | IN_AIR | LANDING | FANCE_RIDE | RIDE_ON_RIGHT,

    /// <summary>The bits that add a movement to the clip's.</summary>
    Additive = LIFT_UP | LIFT_ON_RIGHT | BOUNCE_UP | ROLL | ROLL_ON_LHAND,
}
