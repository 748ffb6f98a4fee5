using Tavrin.Client.Race;
using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

public static class DataDefine
{
    public enum CourseAttribute
    {
        None,
        Straight,
        Uphill,
        Corner,
        Keep,
        Jump,
        Rain,
        Wind,
        Offroad,
        Digital,
        Wave,
        Snow,
        MachineDurability,
    }

    public enum CourseEffect
    {
        None,
        Rain,
        Snow,
    }

    /// <summary>What a section record's direction means, by the kind of section.</summary>
    public enum Direction : byte
    {
        Normal = 0,
        Left = 0,
        Up = 0,
        Right = 1,
        Down = 1,
    }
}

/// <summary>What one kind of section adds to a course.</summary>
public record struct CursorData
{
    public int SectionID;

    /// <summary>A jump's: how much straight has to follow.</summary>
    public float LandingPoint;
    public float StraightPoint,
        KeepPoint,
        MachineDurabilityPoint;
    public short UphillPoint,
        CornerAngle;
    public byte BankEffect,
        Direction,
        WindEffect,
        OffroadEffect,
        DigitalEffect,
        WaveEffect;
}

/// <summary>From which amount on an attribute applies. Without its record an attribute isn't looked for.</summary>
public sealed class InspectionDataSet
{
    public AttributeChecker_St.InspectionData? ForStraight;
    public AttributeChecker_U.InspectionData? ForUphill;
    public AttributeChecker_Co.InspectionData? ForCorner;
    public AttributeChecker_Kp.InspectionData? ForKeep;
    public AttributeChecker_J.InspectionData? ForJump;
    public AttributeChecker_Md.InspectionData? ForMachineDurability;
}

public sealed class InspectionDataObject
{
    public InspectionDataSet? m_for_3_lane,
        m_for_5_lane;

    public InspectionDataSet? GetData(CourseRecord? target_data) =>
        target_data?.sectionList is [{ } first, ..]
            ? SectionFactory.GetLaneCount(first.itemId) switch
            {
                3 => m_for_3_lane,
                5 => m_for_5_lane,
                _ => null,
            }
            : null;
}

/// <summary>The game's own data for the inspection.</summary>
public sealed class CourseAttributeData
{
    public List<CursorData> Sections = [];
    public InspectionDataObject Inspection = new();

    public static CourseAttributeData? Load() =>
        App.Current.Assets.Load<TextAsset>("CourseEdit/CourseAttributes") is { } text ? Json.Read<CourseAttributeData>(text.Text) : null;
}
