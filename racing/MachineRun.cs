/*
 * Simulates one machine's run over the start slope and the pieces of the laps, and records time,
 * status, damage and lane in a LaneRun. Compute is the way in: it rolls down the start slope,
 * passes the pieces in order until the laps are done or a retire reason is set, then works out the
 * averages. Pass splits a piece into stretches on the ground, which Roll integrates, and flights,
 * which TakeOff plans and Land ends. Speed, damage, slope and flight target live in fields and
 * carry over from piece to piece, so pieces must be run in order and an instance serves one run.
 */
using Tavrin.Protocol.Machines;

namespace Tavrin.Racing;

/// <summary>Drives one machine over a course, piece by piece, until it finishes or leaves the track.</summary>
public sealed class MachineRun
{
    /// <summary>
    /// Metres: the longest step on the ground, the step along a flight's arc, and the distance at
    /// which the search for a landing gives up. Touch moves a height lookup just past a point, so
    /// that it answers with the slope that begins there.
    /// </summary>
    private const double StepLength = 0.1,
        FlightStep = 0.02,
        FurthestFlight = 60,
        Touch = 1e-6;
    /// <summary>
    /// Upper limit of the damage after a piece, counted in thousandths.
    /// </summary>
    private const int WornOut = 990;
    /// <summary>
    /// Fans are scaled by this mass over the machine's own: at 0.34 the wind lifts half as
    /// strongly.
    /// </summary>
    private const double UsualMass = 0.17;

    private readonly Track m_track;
    private readonly MachinePhysics m_usual;
    private readonly int m_laps;
    private readonly RaceConstants m_constants;
    private readonly LaneRun m_run;
    /// <summary>
    /// Luck is a struct that changes itself with each draw, so this field must not become readonly:
    /// every call would then work on a copy and repeat the same number.
    /// </summary>
    private Luck m_luck;

    /// <summary>The machine as it is now: awakened skills change it on some stretches.</summary>
    private MachinePhysics m_machine;
    private AwakeningWatch? m_watch;

    /// <summary>Where parts glow by the skills at work.</summary>
    private List<int> m_glowing = [];

    /// <summary>
    /// Counted from 1, hence the m_lane - 1 wherever a piece's lanes are indexed.
    /// </summary>
    private int m_lane;
    private double m_speed,
        m_time,
        m_charge,
        m_damage;
    /// <summary>
    /// Factors on the motor's voltage: the first is drawn once for the race, the second again on
    /// the first piece of each lap.
    /// </summary>
    private double m_form = 1,
        m_lapForm = 1;

    /// <summary>Slope of the ground behind the machine.</summary>
    private double m_slope;

    /// <summary>Where on the course a flying machine will land; -1 on the ground.</summary>
    private double m_air = -1;
    /// <summary>
    /// Level speed during the flight, and the speed square to the ground at its end. Both are
    /// settled at the take-off and used by Land.
    /// </summary>
    private double m_flightSpeed,
        m_impact;

    /// <summary>How hard the last bend was, of what the machine can hold, and to which side it turned.</summary>
    private double m_bendLoad;
    private bool m_bentRight,
        m_rolls,
        m_isLifted;

    /// <summary>The short way was taken; and it ends on the piece that comes now.</summary>
    private bool m_flown,
        m_lands;
    private double m_travelled;

    private MachineRun(
        Track track,
        int laps,
        MachinePhysics machine,
        RaceConstants constants,
        int startLane,
        int startMsec,
        double batteryUsed,
        Luck luck
    )
    {
        m_usual = machine;
        m_laps = laps;
        // The charge is held on the scale of a hundredth of the capacity: half used of 2000 gives
        // 10. Finish turns it back into a share the same way.
        m_charge = batteryUsed * 0.01 * machine.BatteryCapacity;
        m_track = track;
        m_machine = machine;
        m_constants = constants;
        m_luck = luck;
        m_lane = startLane;
        m_run = new(startLane, startMsec);
        m_time = startMsec / 1000.0;
    }

    public static LaneRun Compute(
        Track track,
        int laps,
        MachinePhysics machine,
        RaceConstants constants,
        int startLane,
        int startMsec,
        Luck luck,
        double batteryUsed = 0
    )
    {
        var run = new MachineRun(track, laps, machine, constants, startLane, startMsec, batteryUsed, luck);
        run.Start();
        for (int i = 0; i < track.Pieces.Length * laps && run.m_run.HasFinished; i++)
        {
            // Fly records the pieces below itself and i skips them, so Pass handles the piece of
            // the landing. The loop's bound isn't tested again in between, so a short way has to
            // leave a piece to land on.
            if (machine.HasDrum && run.ShortWayFrom(i) is { } way)
                i += run.Fly(i, way);
            run.Pass(i);
            // Has to follow Pass, because it rewrites the passage that Pass has just added.
            run.EndFlight();
        }
        run.Finish();
        return run.m_run;
    }

    private void Start()
    {
        m_form = 1 + m_constants.FormNoise * m_luck.Deviate();
        TrackPiece slope = m_track.StartSlope;
        foreach (ProfileSegment segment in slope.Profile)
        {
            double length = segment.End - segment.Start;
            // The rise comes from the profile's own length, while the distance rolled is stretched
            // to the lane's. The slope is run on its first lane whatever the start lane is.
            Roll(length * slope.LaneLength[0] / slope.Length, 0, segment.Slope * length, 0);
        }
        // Later code reads the last passage for its time and status, so this one has to exist
        // before the first piece.
        m_run.Passages.Add(new((int)(m_time * 1000), 0, 0, m_lane));
        m_travelled = slope.LaneLength[0];
    }

    private void Finish()
    {
        // Metres times 1000 over milliseconds gives metres per second: 300 m in 60000 ms is 5.
        m_run.AverageSpeed = m_travelled * 1000 / m_run.LastTime; // from the signal on, like the time beside it
        m_run.BatteryUsed = Math.Min(1, m_charge / (0.01 * m_machine.BatteryCapacity));
    }

    private void Pass(int index)
    {
        int count = m_track.Pieces.Length;
        TrackPiece piece = m_track.Pieces[index % count];
        double length = piece.LaneLength[m_lane - 1],
            bend = piece.Bend[m_lane - 1],
            scale = length / piece.Length;
        // Positions count on through the laps: with 10 pieces, index 25 is piece 5 of the third
        // lap and starts two lap lengths further on. A flight can therefore cross the finish line.
        double start = m_track.StartOf(index % count) + index / count * m_track.LapLength;
        if (index % count == 0)
            m_lapForm = 1 + m_constants.LapNoise * m_luck.Deviate();
        // Both are drawn before anything is decided, so each piece uses up the same two numbers
        // whatever happens on it. Fly relies on that count.
        double luck = 1 + m_constants.HazNoise * m_luck.Deviate(),
            lift = 1 + m_constants.FlightNoise * m_luck.Deviate();
        // Damage lowers what the machine can bear in bends and landings.
        double weak = 1 - m_constants.DmgWeak * m_damage / 1000;
        int nextLane = LaneChange.GetNextLaneNo(piece.Change, m_lane, m_track.Lanes);

        double at = 0;
        int status = 0,
            reason = 0;
        // A bend is tested once a piece, which held remembers; cameFlying is true when the machine
        // was already in the air at the piece's start.
        bool held = false,
            cameFlying = m_air > start;
        // Comes before pads, landing and bend, since it may exchange m_machine, whose values they
        // use.
        List<int>? glowing = Awake(piece, index / count, cameFlying, ref status);
        // End of the short way: its impact is a constant, not worked out from an arc. A failure
        // here leaves at on 0 and skips the loop below.
        if (m_lands)
        {
            if (m_constants.ShortImpact * luck > m_machine.Landing * weak)
            {
                reason = RetireReason.Bounced;
                m_time += 0.5 * length / m_speed;
            }
            else
                m_speed *= 1 - m_constants.ShortLoss * (1 - m_machine.Damper);
        }
        // Pads brake only wheels that touch them, and take at most half the speed.
        if (!cameFlying && piece.Pads != PadTouch.None)
            m_speed *= 1 - Math.Min(0.5, piece.Pads == PadTouch.Ramp ? m_machine.Pad : m_machine.PadSoft);

        // Here at runs along the piece's profile, not the lane; scale converts it. The small
        // margin keeps rounding from leaving a sliver to roll over.
        while (reason == 0 && at < piece.Length - 1e-9)
        {
            if (m_air > start + at)
            {
                double to = Math.Min(m_air - start, piece.Length);
                // Walls don't hold a machine in the air, so one that would fly further than this
                // into a bend is out.
                if (bend > 0 && to > m_constants.Overshoot)
                {
                    reason = RetireReason.Overshot;
                    status |= SectionStatus.InAir;
                    m_time += m_constants.Overshoot / m_flightSpeed;
                    at = Math.Max(at, m_constants.Overshoot);
                    break;
                }
                m_time += (to - at) / m_flightSpeed;
                at = to;
                // The landing lies on a later piece: m_air stays set and the next Pass goes on
                // with the flight. The piece of the take-off itself gets no mark for being in the
                // air.
                if (m_air > start + piece.Length)
                {
                    if (cameFlying)
                        status |= SectionStatus.InAir | Wind;
                    break;
                }
                if (cameFlying)
                    status |= SectionStatus.InAir | SectionStatus.Landing | Wind;
                if (!Land(luck, weak, ref status))
                {
                    reason = RetireReason.Bounced;
                    break;
                }
                // Takes the slope from just behind the landing point. With the slope from before
                // the flight, the crest test below could find a crest that isn't there.
                m_track.HeightAt(start + at + Touch, out m_slope);
                continue;
            }
            if (bend > 0 && !held)
            {
                // Corner charges wear and lost speed for the whole bend at once, so a second call
                // on the same piece would count them twice.
                held = true;
                reason = Corner(piece, length, bend, luck, weak, TurnsRight(piece, nextLane), ref status);
                if (reason != 0)
                {
                    // Leaves the track halfway through the rest of the piece.
                    at += (piece.Length - at) / 2;
                    break;
                }
            }
            ProfileSegment segment = SegmentAt(piece, at);
            // A crest is where the ground drops away from the slope behind: 0.3 followed by 0
            // gives 0.3, and so does 0 followed by -0.3. When TakeOff refuses, the machine simply
            // rolls on.
            if (m_slope - segment.Slope > m_constants.Crest && TakeOff(start + at, m_slope * lift, piece.Fan * UsualMass / m_machine.Mass))
            {
                m_isLifted = piece.Fan > 0;
                // Only the level part of the speed carries it forward: 5 m/s up a slope of 0.75
                // gives 5 / 1.25 = 4.
                m_flightSpeed = m_speed / Math.Sqrt(1 + m_slope * m_slope);
                m_slope = segment.Slope;
                TurnOver(piece, ref status);
                continue;
            }
            double rest = segment.End - at;
            Roll(rest * scale, bend, segment.Slope * rest, piece.Bank);
            at = segment.End;
            m_slope = segment.Slope;
            if (m_speed < 0.3)
                reason = RetireReason.Stopped;
        }

        m_travelled += at * scale;
        m_damage = Math.Min(WornOut, m_damage + m_constants.DmgRoll * length * 100 / m_machine.Durability);
        if (reason != 0)
            status |= SectionStatus.CourseOut;
        // Times must rise from passage to passage, so each is at least 1 ms after the last. The
        // lane is the one the piece was run on; the change takes effect afterwards.
        m_run.Passages.Add(new(Math.Max((int)(m_time * 1000), m_run.LastTime + 1), status, (int)m_damage, m_lane, glowing));
        m_run.Reason = reason;
        m_lane = nextLane;
    }

    /// <summary>Puts the skills to work that the piece awakens, marks new ones, and answers where the machine glows.</summary>
    private List<int>? Awake(TrackPiece piece, int lap, bool cameFlying, ref int status)
    {
        if (m_usual.Awakening is not { } awakening)
            return null;
        m_watch ??= new AwakeningWatch(awakening.Skills, m_laps);
        // Enter can change Active, so the old value has to be read first.
        int before = m_watch.Active,
            news = m_watch.Enter(piece, lap, cameFlying);
        if (m_watch.Active != before)
        {
            m_machine = m_watch.Active == 0 ? m_usual : awakening.With(m_watch.Active);
            // Builds a new list instead of changing the old one, which earlier passages still
            // hold.
            m_glowing = [.. m_watch.Of(m_watch.Active).Where(skill => skill.IsLaser).Select(skill => skill.Position).Distinct()];
        }
        if (news != 0)
        {
            foreach (AwakenedSkill skill in m_watch.Of(news))
                status |= SectionStatus.Awakening(skill.Rank);
        }
        if (m_glowing.Count == 0)
            return null;
        status |= SectionStatus.Glow;
        return m_glowing;
    }

    private int Wind => m_isLifted ? SectionStatus.Updraft : 0;

    private bool TurnsRight(TrackPiece piece, int nextLane) => piece.Change == LCType.None ? !piece.IsMirrored : nextLane > m_lane;

    private static ProfileSegment SegmentAt(TrackPiece piece, double at)
    {
        // At a border the following segment counts: with ends at 1 and 2, a position of 1 gives
        // the second. Beyond the last end the last one is returned.
        foreach (ProfileSegment segment in piece.Profile)
        {
            if (at + 1e-9 < segment.End)
                return segment;
        }
        return piece.Profile[^1];
    }

    /// <summary>Does the machine hold in this bend? Answers the reason when it doesn't.</summary>
    private int Corner(TrackPiece piece, double length, double bend, double luck, double weak, bool right, ref int status)
    {
        double hold = m_machine.Hold + m_machine.WindPressure * 0.0001 * m_speed * m_speed + 2 * m_constants.G * piece.Bank;
        // Speed squared times curvature: 5 m/s in a bend of 0.5 m radius, so 2 per metre, gives 50
        // m/s² before luck.
        double side = m_speed * m_speed * bend * luck;
        int reason = RetireReason.Curve;
        if (piece.Change != LCType.None)
        {
            side *= m_constants.ChgLoad;
            hold = hold * Math.Pow(m_machine.Mass / 0.17, m_constants.ChgMass) + m_constants.StabChg * m_machine.Stabiliser;
            reason = RetireReason.Changer;
        }
        double load = side / (hold * weak);
        // The second test catches a hold of zero or less, for which the quotient would not exceed
        // 1 as it should.
        if (load > 1 || hold <= 0)
        {
            m_time += 0.5 * length / m_speed;
            return reason;
        }
        // Stays until the next bend that is held, so a ramp after a straight still sees it.
        m_bendLoad = load;
        m_bentRight = right;
        double wear = Math.Max(0, load - m_constants.DmgFrom);
        m_damage += m_constants.DmgCorner * wear * wear * length / m_machine.CurveDurability;
        if (load > m_constants.TipAt)
        {
            // The loss grows evenly from nothing at TipAt to the full TipLoss at a load of 1.
            m_speed *= 1 - m_constants.TipLoss * (load - m_constants.TipAt) / (1 - m_constants.TipAt);
            status |= SectionStatus.LiftUp;
            if (right)
                status |= SectionStatus.LiftOnRight;
        }
        return 0;
    }

    /// <summary>Whose last bend before a ramp was a hard one still leans, and turns in the air.</summary>
    private void TurnOver(TrackPiece piece, ref int status)
    {
        if (!piece.IsJump || m_bendLoad < m_constants.RollFrom)
            return;
        m_rolls = true;
        status |= SectionStatus.Roll | (m_bentRight ? SectionStatus.RollLeft : 0);
    }

    private bool Land(double luck, double weak, ref int status)
    {
        double load = m_impact * luck / (m_machine.Landing * weak) * (m_rolls ? m_constants.RollLand : 1);
        // The flight is over even when the landing fails, so its state is cleared before the load
        // is judged.
        m_air = -1;
        m_rolls = false;
        if (load > 1)
            return false;
        double loss = m_constants.LandKeep + m_constants.LandLoss * load * load;
        if (load > m_constants.BounceAt)
        {
            loss += m_constants.BounceLoss;
            status |= SectionStatus.BounceUp;
        }
        // Goes on from the flight's level speed. The damper takes its share off the loss: a loss
        // of 0.2 with a damper of 0.5 leaves 90 percent.
        m_speed = m_flightSpeed * (1 - loss * (1 - m_machine.Damper));
        m_damage += m_constants.DmgLand * load * load * 100 / m_machine.JumpDurability;
        return true;
    }

    /// <summary>Follows the arc from a crest; false when the machine stays on the ground.</summary>
    /// <param name="wind">Speed upwards that a fan adds.</param>
    private bool TakeOff(double from, double slope, double wind)
    {
        if (m_speed < 1)
            return false;
        double ahead = m_speed / Math.Sqrt(1 + slope * slope),
            up = ahead * slope + wind,
            ground = m_track.HeightAt(from, out _);
        for (int j = 1; ; j++)
        {
            double distance = FlightStep * j,
                time = distance / ahead;
            double height = ground + up * time - m_constants.G * time * time / 2;
            // Goes along the arc until it meets the ground; the distance limit makes sure that the
            // search ends.
            if (height > m_track.HeightAt(from + distance, out _) && distance < FurthestFlight)
                continue;
            if (distance <= m_constants.MinFlight)
                return false;
            m_track.HeightAt(from + distance + Touch, out double landing);
            // The part of the speed that points into the ground: on the level, 4 m/s ahead and 2
            // m/s down give 2. Ground that falls away faster than the machine gives 0.
            m_impact = Math.Max(0, (landing * ahead - (up - m_constants.G * time)) / Math.Sqrt(1 + landing * landing));
            m_air = from + distance;
            return true;
        }
    }

    /// <summary>Once a race, in the last lap, by a machine that is fast and whole.</summary>
    private ShortWay? ShortWayFrom(int index)
    {
        int count = m_track.Pieces.Length;
        // The last passage must be free of marks, so no flight, lifted wheel or glowing part
        // directly before; Fly then overwrites that status without losing anything.
        return
            m_flown
            || index / count != m_laps - 1
            || m_air > 0
            || m_speed < ShortWay.LeastSpeed
            || m_damage >= ShortWay.MostDamage
            || m_run.Passages[^1].Status != 0
            ? null
            : ShortWay.From(m_track, index % count, m_lane);
    }

    /// <summary>Through the air to the end of the bend. Answers how many pieces lie below; the next one is where it lands.</summary>
    private int Fly(int index, ShortWay way)
    {
        m_flown = m_lands = true;
        m_run.Passages[^1] = m_run.Passages[^1] with { Status = SectionStatus.ShortWay };
        double below = 0;
        for (int i = 0; i < way.Pieces; i++)
            below += m_track.Pieces[(index + i) % m_track.Pieces.Length].LaneLength[m_lane - 1];
        for (int i = 0; i < way.Pieces; i++)
        {
            // The luck of these pieces is used up like any other, so that the rest of the race stays as it was.
            m_luck.Deviate();
            m_luck.Deviate();
            double length = m_track.Pieces[(index + i) % m_track.Pieces.Length].LaneLength[m_lane - 1];
            // The flown line is shared out by lane length: 6 m over pieces of 4 and 8 m count as 2
            // and 4 m. The distance travelled still grows by the full lane length.
            m_time += way.Line * length / below / (m_speed * m_constants.ShortPace);
            m_travelled += length;
            m_run.Passages.Add(new(Math.Max((int)(m_time * 1000), m_run.LastTime + 1), SectionStatus.ShortWay, (int)m_damage, m_lane));
        }
        m_slope = 0;
        return way.Pieces;
    }

    /// <summary>The piece of the landing carries the flight's mark and, when it failed, the end of the race.</summary>
    private void EndFlight()
    {
        if (!m_lands)
            return;
        m_lands = false;
        Passage last = m_run.Passages[^1];
        // Of the marks that Pass set, only the one for leaving the course is kept.
        m_run.Passages[^1] = last with { Status = SectionStatus.ShortWay | (last.Status & SectionStatus.CourseOut), Glowing = null };
    }

    /// <summary>Wheels on the ground: motor, drag and walls over a stretch of even slope and bend.</summary>
    private void Roll(double length, double bend, double rise, double bank)
    {
        MachinePhysics machine = m_machine;
        // Rounds up, so no step is longer than StepLength: 0.25 m becomes three steps. The length
        // must be above 0, because the rise is divided by it below.
        int steps = Math.Max(1, (int)Math.Ceiling(length / StepLength));
        double step = length / steps;
        double worn = 1 - m_constants.DmgSlow * m_damage / 1000;
        double pull = machine.Efficiency * machine.Gear / machine.WheelRadius * machine.StallTorque * worn;
        double slip = machine.PullGrip * machine.Mass * m_constants.G;
        double constantDrag = machine.RollingDrag * machine.Mass * m_constants.G + machine.Mass * m_constants.G * rise / length;
        double airDrag = m_constants.Air + m_constants.DownDrag * machine.WindPressure;
        if (bend > 0)
            constantDrag += m_constants.Scrub * machine.Grip * machine.Mass * m_constants.G * machine.WheelBase * bend;
        for (int i = 0; i < steps; i++)
        {
            // An empty battery still creeps: a machine that stands would never end its race.
            double voltage =
                machine.BatteryPower
                * Math.Max(0.2, 1 - m_constants.Sag * m_charge / (0.01 * machine.BatteryCapacity))
                * m_form
                * m_lapForm;
            // Share of the stall torque left at this speed: 1 at a standstill, 0 at the motor's
            // free speed, and below 0 beyond it, where the motor brakes.
            double load = Math.Clamp(1 - m_speed / (voltage * machine.MotorSpeed * machine.WheelRadius / machine.Gear), -0.6, 1);
            double force = Math.Min(pull * voltage * load, slip);
            double drag = constantDrag + airDrag * m_speed * m_speed;
            // Only the sideways force that tyres and banking don't take up presses on the wall and
            // causes friction.
            if (bend > 0)
                drag +=
                    machine.WallFriction
                    * machine.Mass
                    * Math.Max(0, m_speed * m_speed * bend - m_constants.LatShare * machine.Grip * m_constants.G - m_constants.G * bank);
            // Uses v² + 2as for the step. The floor of 0.05 m/s, whose square is 0.0025, avoids
            // the root of a negative number and a division by zero in the time, which is taken at
            // the mean of both speeds.
            double squared = m_speed * m_speed + 2 * (force - drag) / machine.Mass * step;
            double next = squared > 0.0025 ? Math.Sqrt(squared) : 0.05;
            double seconds = 2 * step / (m_speed + next);
            m_time += seconds;
            m_charge += machine.Current * (m_constants.Idle + m_constants.Heat * load * load) * seconds / 3.6;
            m_speed = next;
            m_run.MaxSpeed = Math.Max(m_run.MaxSpeed, next);
        }
    }
}
