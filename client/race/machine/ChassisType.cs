namespace Tavrin.Client.Race;

/// <summary>Build of a chassis: it decides where motor and cells lie and how parts sit on it.</summary>
public enum ChassisType : byte
{
    CHASSIS_T00,
    CHASSIS_T01,
    CHASSIS_T02,
    CHASSIS_T03,
    CHASSIS_T04,
    CHASSIS_T05,
    CHASSIS_T06,
    CHASSIS_T07,
    CHASSIS_T08,
    CHASSIS_T09,
    CHASSIS_T10,
    CHASSIS_T11,
    CHASSIS_T12,
    CHASSIS_T13,
    CHASSIS_T14,
    CHASSIS_T15,
    CHASSIS_T16,
    CHASSIS_T17,
    CHASSIS_T18,
    CHASSIS_T19,
}

public enum MotorType : byte
{
    Single,
    Dual,
    Front,
}
