using Tavrin.Protocol.Machines;

namespace Tavrin.Server.Garage;

/// <summary>Measures a machine by driving it alone over one course, without luck.</summary>
internal static class Diagnosis
{
    /// <summary>Three laps with curves and a lane changer that every machine survives.</summary>
    private const int TestCourse = 1001;

    private const double KilometresPerHour = 3.6;

    private const int DAMAGE = 11,
        BATTERY = 12;

    /// <summary>Measured values that Okko speaks of above a limit, the most pressing first.</summary>
    private static readonly (int Id, double Above, string? Word)[] Worries =
    [
        (DAMAGE, 20, "DAMAGE"),
        (BATTERY, 50, "BATTERY"),
        (9, 1.6, "JUMP"),
        (8, 0.75, "DASH"),
    ];

    public static List<DiagnoseParameter> Basics(IReadOnlyList<MachineValue> values) =>
        [
            .. RaceTables
                .Default.Basics.Where(basic =>
                    basic.raceBasicParamId
                        is >= Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_STRAIGHT_SPEED
                            and <= Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_WEIGHT
                )
                .Select(basic => Value(basic.raceBasicParamId, MachineValues.Basic(RaceTables.Default, basic, values))),
        ];

    /// <summary>The basic values again, then what was measured: speed, first metre, jump, weight at the back, wear and battery.</summary>
    public static List<DiagnoseParameter> Details(IReadOnlyList<MachineValue> values, out int reason)
    {
        RaceCatalogue catalogue = RaceCatalogue.Default;
        CatalogueCourse course = catalogue.Courses[TestCourse];
        Track track = course.Track;
        MachinePhysics machine = MachineBuild.OfPlayer(catalogue, values);
        LaneRun run = MachineRun.Compute(track, course.Laps, machine, catalogue.Constants, 1, startMsec: 0, Luck.Off);
        reason = run.Reason;
        List<DiagnoseParameter> details =
        [
            .. Basics(values),
            Value(7, run.MaxSpeed * KilometresPerHour),
            Value(8, FirstMetre(track, run)),
            Value(9, LongestJump(run.MaxSpeed * (1 - Math.Min(0.5, machine.Pad)), catalogue)),
            Value(10, machine.Mass * 1000 * RearShare(values)),
            Value(DAMAGE, run.Passages[^1].Damage / 10.0),
            Value(BATTERY, run.BatteryUsed * 100),
        ];
        // Who left the course early hasn't shown what a whole race takes.
        if (reason != 0)
            details.RemoveAll(static value => value.diagnoseParamId is DAMAGE or BATTERY && value.paramNum < 100);
        return details;
    }

    /// <summary>Why the test run ended early; after a whole run, a word on the value that is most in need of work.</summary>
    public static List<string> Advice(List<DiagnoseParameter> details, int reason)
    {
        if (reason != 0)
            return ["TEXT_ID_LABO_ADVICE_RETIRED", $"TEXT_ID_RACE_ADVICE_{reason}_1", $"TEXT_ID_RACE_ADVICE_{reason}_2"];
        (int _, double _, string? word) = Worries.FirstOrDefault(worry =>
            details.Exists(value => value.diagnoseParamId == worry.Id && value.paramNum > worry.Above)
        );
        return ["TEXT_ID_LABO_ADVICE_FINISHED", $"TEXT_ID_LABO_ADVICE_{word ?? "SPEED"}"];
    }

    /// <summary>Seconds until a metre lies behind the machine: the start slope and a part of the first piece.</summary>
    private static double FirstMetre(Track track, LaneRun run)
    {
        double slope = track.StartSlope.Length,
            piece = track.Pieces[0].Length;
        double share = Math.Clamp((1 - slope) / piece, 0, 1);
        return (run.Passages[0].Time + share * (run.Passages[Math.Min(1, run.Passages.Count - 1)].Time - run.Passages[0].Time)) / 1000;
    }

    /// <summary>How far it flies from the steepest ramp.</summary>
    private static double LongestJump(double speed, RaceCatalogue catalogue)
    {
        double slope = catalogue
            .Courses.Values.SelectMany(course => catalogue.Expand(course.Sections))
            .Distinct()
            .Select(catalogue.Piece)
            .OfType<TrackPiece>()
            .Where(piece => piece.IsJump)
            .SelectMany(piece => piece.Profile)
            .Select(segment => segment.Slope)
            .DefaultIfEmpty(0)
            .Max();
        return 2 * speed * speed * slope / ((1 + slope * slope) * catalogue.Constants.G);
    }

    /// <summary>The motor sits behind the middle, so a long wheel base takes weight from the rear wheels.</summary>
    private static double RearShare(IReadOnlyList<MachineValue> values)
    {
        double Of(string name) => values.FirstOrDefault(value => value.Unit.raceParam == name)?.Total ?? 0;
        double wheelBase = Of("wheelBase");
        return wheelBase > 0 ? Math.Clamp(0.5 + Of("comWheelBase") / wheelBase, 0.3, 0.7) : 0.5;
    }

    private static DiagnoseParameter Value(int id, double value) => new() { diagnoseParamId = id, paramNum = (float)value };
}
