/*
 * Gives the playback the machine components and locator names it refers to, with little behaviour
 * behind them. The chassis finds its wheel shafts by node name, and the factory maps a position
 * number to the node names on the left and right; the remaining methods return fixed values or do
 * nothing.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

// Outlines of what the machine builder brings along, so that the playback compiles. This file goes when the real ones land.

public sealed class ChassisPartsController : Component
{
    /// <summary>
    /// Looks the node up by name on each call, and gives null if the chassis model has no node of
    /// that name.
    /// </summary>
    public Transform? GetFrontShaftLocator() => GameObject.FindFirstChild("pos_wheel_shaft_f")?.Transform;
    public Transform? GetRearShaftLocator() => GameObject.FindFirstChild("pos_wheel_shaft_r")?.Transform;
}

public sealed class BodyPartsController : Component
{
    public int BodyItemID { get; set; }
    public int GetBodyCharacter() => 0;
}

public sealed class NotCombinedObject : Component;

public sealed class BatteryParts : Component
{
    public Collider? AppendBoxColliderForOcclude() => null;
}

public sealed class LEDComponent : Component
{
    public enum OcclusionType { Normal, InRace }
    public void ChangeOcclusionType(OcclusionType type) { }
}

public readonly record struct LocatorData(int id, string name1, string name2, bool isPair, bool isMirror);

public static class MachinePartsFactory
{
    public const int kBodyRollerPosition = 90000;
    /// <summary>
    /// A position without an arm of its own gets empty names and isPair false rather than an
    /// exception, so a caller has to check the names before searching with them.
    /// </summary>
    public static LocatorData GetLocatorData(int position) => position switch
    {
        151 => new(position, "pos_roller_fl", "pos_roller_fr", true, false),
        153 => new(position, "pos_roller_sl", "pos_roller_sr", true, false),
        155 => new(position, "pos_roller_rl", "pos_roller_rr", true, false),
        157 => new(position, "pos_roller_hl", "pos_roller_hr", true, false),
        kBodyRollerPosition => new(position, "pos_bodyroller_l", "pos_bodyroller_r", true, false),
        _ => new(position, "", "", false, false),
    };
}
