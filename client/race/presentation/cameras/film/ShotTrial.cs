using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Tries a shot out in full before the cut. Records tell where every machine will be, so nothing hides it later.</summary>
internal static class ShotTrial
{
    public const int Moments = 32;
    private const float MachineWidth = 0.13f,
        LeastWidth = 0.2f,
        MostWidth = 0.85f,
        Room = 0.14f,
        Edge = 1.4f,
        LeastRival = 0.06f;

    /// <param name="is_whole">No wall may cover a side of the machine, either.</param>
    public static Shot? FirstInSight(Shot[] shots, RailController rail, float until, bool is_whole = false)
    {
        foreach (Shot shot in shots)
            if (StaysInSight(shot, rail, until, is_whole))
                return shot;
        return null;
    }

    /// <summary>For stretches on which nobody knows the pace: the machine may be at their end before the lens has moved.</summary>
    private static bool StaysInSight(Shot shot, RailController rail, float until, bool is_whole)
    {
        float from = rail.BodyDistance;
        for (int i = 0; i <= Moments; i++)
        {
            float share = i / (float)Moments,
                distance = float.Lerp(from, until, share);
            Vector3 eye = shot.EyeAt(rail.Path, distance, share);
            if (
                !Sight.Sees(eye, rail.Path, distance)
                || is_whole && !Sight.SeesFlank(eye, rail.Path, distance)
                || !Sight.Sees(shot.EyeAt(rail.Path, distance, 1), rail.Path, distance)
                || !Sight.Sees(shot.EyeAt(rail.Path, until, share), rail.Path, until)
            )
                return false;
        }
        return true;
    }

    /// <summary>In how many of its moments a rival is seen; -1 if the own machine isn't always there, large and free.</summary>
    public static int CountRivals(Shot shot, RaceManager manager, RailController rail, float length, float aspect, out int looks)
    {
        int rivals = looks = 0;
        for (int i = 0; i < Moments; i++)
        {
            looks++;
            float share = i / (Moments - 1f),
                seconds = share * length,
                distance = rail.DistanceIn(seconds);
            Vector3 eye = shot.EyeAt(rail.Path, distance, share),
                machine = rail.Path.PointAt(distance);
            float away = Vector3.Distance(eye, machine),
                half = MathF.Tan(shot.FieldAt(away, aspect) * MathF.PI / 360) * aspect;
            if (
                MachineWidth / (2 * half * away) is < LeastWidth or > MostWidth
                || !Sight.Sees(eye, rail.Path, distance)
                || Rivals.IsAnyAt(manager, eye, seconds, Room)
            )
                return -1;
            if (
                Rivals.Nearest(manager, rail, seconds, shot.Reach) is { } rival
                && IsBeside(eye, machine, rival, half)
                && MachineWidth / (2 * half * Vector3.Distance(eye, rival)) > LeastRival
                && Sight.IsClear(eye, rival)
            )
                rivals++;
        }
        return rivals;
    }

    /// <summary>The lens turns half way towards it.</summary>
    private static bool IsBeside(Vector3 eye, Vector3 machine, Vector3 rival, float half) =>
        Rotations.Angle((machine - eye) with { Y = 0 }, (rival - eye) with { Y = 0 }) * MathF.PI / 180 < MathF.Atan(half) * Edge;
}
