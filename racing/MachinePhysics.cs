namespace Tavrin.Racing;

/// <summary>A machine in SI units, worked out once a race from the values that the status panel shows.</summary>
public sealed class MachinePhysics
{
    public readonly double Mass,
        WheelRadius,
        Gear,
        Efficiency,
        MotorSpeed,
        StallTorque,
        Current;
    public readonly double RollingDrag,
        Grip,
        PullGrip,
        WallFriction,
        Hold,
        Stabiliser,
        Pad,
        PadSoft,
        Damper,
        Landing;
    public readonly double Durability,
        CurveDurability,
        JumpDurability;
    public readonly double BatteryPower,
        BatteryCapacity,
        WindPressure,
        WheelBase;

    /// <summary>Skills that change the machine on some stretches; nothing for most machines.</summary>
    public AwakenedMachine? Awakening { get; init; }

    /// <summary>It carries a Whirl Drum and may take the short way once.</summary>
    public bool HasDrum { get; init; }

    /// <param name="value">The machine's value of a race parameter; 0 for one that no part has.</param>
    public MachinePhysics(Func<string, double> value, RaceConstants k)
    {
        Mass = Math.Max(800, value("weight")) / 10000;
        WheelRadius = Math.Clamp(value("tireSize"), 18000, 34000) / 2000000;
        Gear = Math.Clamp(value("gearRatio"), 2500, 7000) / 1000;
        Efficiency = Math.Max(0.3, 1 - (value("gearLoss") + value("torqueLoss")) / 1000);
        MotorSpeed = Math.Max(3000, value("motorRpm")) * Math.PI / 30;
        StallTorque = Math.Max(50, value("motorTorque")) / 100000;
        Current = value("motorCurrent") / 1000;
        RollingDrag = value("tireRrc") / 100000;
        Grip = value("tireGrip") / 1000;
        PullGrip = value("tireGripAcc") / 1000;
        double centreOfGravity = k.CgBase + k.CgTyre * WheelRadius;
        double angle = value("rollerAngle") / 10;
        WallFriction = value("rollerRrc") / 1000 * (1 + k.AngleDrag * angle);
        double rollers = value("rollerCof") * k.Cof * (1 + k.AngleSupport * angle);
        Stabiliser = value("stabilizerCof") * k.Cof;
        Hold =
            k.Tip * k.G * (value("tread") / 1e6) / (2 * centreOfGravity) * (1 + k.GripHold * (Grip - 0.7))
            + rollers
            + k.StabCorner * Stabiliser;
        Pad = value("brakeSpeed") / 1000;
        PadSoft = Pad * value("bankBrakeRateBp") / 10000;
        Damper = Math.Min(0.6, value("damperRate") / 1000);
        // A part's corrections may take a value below what still makes sense; a machine that can't land at all is bad enough.
        Landing = Math.Max(
            0.01,
            value("landingSpeedMax") / 1000 * Math.Pow(Mass / 0.17, k.LandMass) * (1 - k.LandCor * (value("tireCor") / 1000 - 0.42))
        );
        Durability = Math.Max(100, value("durability"));
        CurveDurability = Math.Max(50, value("curveDurability"));
        JumpDurability = Math.Max(50, value("jumpDurability"));
        BatteryPower = Math.Clamp(value("batteryPower"), 500, 1500) / 1000;
        BatteryCapacity = Math.Max(100, value("batteryCapacity"));
        WindPressure = value("downForceSpeed");
        WheelBase = value("wheelBase") / 1e6;
    }
}
