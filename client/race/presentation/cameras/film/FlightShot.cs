using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// The shot of a special move, from the run-up to the landing. Places all round the flight are tried out while the machine still comes
/// up to it; the one that never loses it and shows most of the others wins.
/// </summary>
internal sealed class FlightShot
{
    /// <summary>Moments that a place is tried at, and how many of them in one frame; what hidden wheels cost, and a glimpse of
    /// somebody.</summary>
    private const int Moments = 24,
        LooksAFrame = 4,
        Cut = 2,
        Glimpse = 2;

    /// <summary>Metres: from lens to machine and to a rival at least, of the picture's width when the machine shows its side and its front,
    /// and of the lens's own way.</summary>
    private const float Nearest = 0.42f,
        Room = 0.16f,
        Shown = 0.34f,
        ShownInFront = 0.25f,
        Drift = 0.3f;
    private const float MostAside = 0.06f,
        AsideDelay = 0.06f;
    private const float AfterLanding = 0.2f,
        Widest = 58,
        HeightInPicture = 0.56f,
        LeastRival = 0.5f,
        Edge = 0.8f;

    /// <summary>Degrees from where the flight leads to, metres away, metres above: the better ones first.</summary>
    private static readonly (float Angle, float Away, float Above)[] s_places =
    [
        .. from above in (float[])[0.14f, 0.3f, 0.5f, 0.8f]
        from away in (float[])[0.75f, 1.05f]
        from angle in (float[])[50, -50, 80, -80, 25, -25, 115, -115]
        select (angle, away, above),
    ];

    private readonly RaceManager m_manager;
    private readonly RailController m_rail;
    private readonly Flight m_flight;
    private readonly Vector3 m_middle,
        m_ahead;
    private readonly float m_takes;
    private int m_tried,
        m_moment,
        m_hidden,
        m_worth,
        m_best,
        m_least_hidden = Moments,
        m_most_worth = int.MinValue / 2;
    private float m_since;
    private Vector3 m_aside;

    /// <summary>Of the watched machine.</summary>
    public static FlightShot? OfNext(RaceManager manager) =>
        manager.GetRailController(manager.LookAtLaneNo) is { } rail && rail.NextFlight() is { } flight
            ? new FlightShot(manager, rail, flight)
            : null;

    private FlightShot(RaceManager manager, RailController rail, Flight flight)
    {
        (m_manager, m_rail, m_flight, m_middle) = (manager, rail, flight, flight.Arc.PointAt(flight.Arc.Seconds / 2));
        m_ahead = Vector3.Normalize((flight.Arc.Target - flight.Arc.From) with { Y = 0 });
        m_takes = flight.SecondsToLanding + AfterLanding - flight.SecondsToRunup;
    }

    /// <summary>A few moments further.</summary>
    public void TryNext()
    {
        for (int looks = 0; looks < LooksAFrame && m_tried < s_places.Length; looks++)
        {
            Look(m_tried, m_moment++ / (Moments - 1f));
            if (m_moment < Moments && m_hidden <= m_least_hidden)
                continue;
            // A lower place is worth more than a glimpse of somebody.
            if (m_hidden < m_least_hidden || m_hidden == m_least_hidden && m_worth > m_most_worth + Glimpse)
            {
                m_best = m_tried;
                m_least_hidden = m_hidden;
                m_most_worth = m_worth;
            }
            m_moment = 0;
            m_hidden = 0;
            m_worth = 0;
            m_tried++;
        }
    }

    /// <summary>When the run-up begins; whoever comes too late has to look at once.</summary>
    public void Choose()
    {
        while (m_least_hidden > 0 && m_tried < s_places.Length)
            TryNext();
    }

    /// <summary>Whether the usual places show the machine all the time.</summary>
    /// <param name="eye_at">By the machine's place, and whether it rolls already.</param>
    public bool IsSeenFrom(Func<Vector3, bool, Vector3> eye_at)
    {
        for (int i = 0; i < Moments; i++)
        {
            float seconds = m_flight.SecondsToRunup + m_takes * i / (Moments - 1f);
            Vector3 machine = m_flight.PlaceIn(seconds),
                way = m_flight.PlaceIn(seconds + 0.01f) - machine;
            bool is_rolling = seconds > m_flight.SecondsToLiftOff + TornadoController.TIME_TO_START_ROLLING;
            if (!Sight.Sees(eye_at(machine, is_rolling), machine, Vector3.Normalize(way) * Sight.ToEnds))
                return false;
        }
        return true;
    }

    private void Look(int place, float share)
    {
        float seconds = m_flight.SecondsToRunup + m_takes * share;
        Vector3 eye = EyeAt(place, share),
            machine = m_flight.PlaceIn(seconds),
            way = m_flight.PlaceIn(seconds + 0.01f) - machine;
        if (
            Vector3.Distance(eye, machine) < Nearest
            || !Sight.Sees(eye, machine, Vector3.Normalize(way) * Sight.ToEnds)
            || Rivals.IsAnyAt(m_manager, eye, seconds, Room)
        )
        {
            m_hidden++;
            return;
        }
        if (!Sight.IsClear(eye, machine))
            m_worth -= Cut; // a wall hides its wheels
        if (Rivals.Nearest(m_manager, m_rail, machine, seconds) is { } rival && IsBeside(eye, machine, rival) && Sight.IsClear(eye, rival))
            m_worth++;
    }

    private static bool IsBeside(Vector3 eye, Vector3 machine, Vector3 rival)
    {
        float away = Vector3.Distance(eye, machine);
        return Vector3.Distance(eye, rival) * LeastRival < away
            && Rotations.Angle(machine - eye, rival - eye) * MathF.PI / 180 < MathF.Atan(Shown * Edge / away);
    }

    private Vector3 EyeAt(int place, float share)
    {
        (float angle, float away, float above) = s_places[place];
        return m_middle
            + Vector3.Transform(m_ahead, Rotations.FromAngles(new Vector3(0, angle, 0))) * away
            + m_ahead * (Drift * (share - 0.5f))
            + new Vector3(0, above, 0);
    }

    public CameraPose Film(Transform machine, float aspect)
    {
        float delta = App.Current.Clock.Delta;
        m_since += delta;
        Vector3 place = machine.Position,
            eye = EyeAt(m_best, Math.Min(1, m_since / m_takes)),
            way = Vector3.Normalize(place - eye);
        // As far as the machine stays well inside.
        Vector3 aside =
            Rivals.Nearest(m_manager, m_rail, place, 0) is { } rival && IsBeside(eye, place, rival)
                ? (rival - place) * Math.Min(0.4f, MostAside / Vector3.Distance(rival, place))
                : Vector3.Zero;
        m_aside = Vector3.Lerp(m_aside, aside, 1 - MathF.Exp(-delta / AsideDelay));
        float side = Vector3.Cross(way, machine.Forward).Length(),
            shown = float.Lerp(ShownInFront, Shown, side);
        return Shot.Aim(
            eye,
            place + new Vector3(0, 0.02f, 0) + m_aside,
            aspect,
            Shot.FieldFor(shown, Vector3.Distance(eye, place), aspect, Widest),
            HeightInPicture
        );
    }
}
