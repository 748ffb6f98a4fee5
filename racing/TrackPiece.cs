using System.Text.Json;
using Tavrin.Protocol.Machines;

namespace Tavrin.Racing;

/// <summary>A stretch of a piece with one inclination.</summary>
public readonly record struct ProfileSegment(double Start, double End, double Slope);

/// <summary>How a piece touches the brake pads.</summary>
public enum PadTouch
{
    None = 0,
    Ramp = 1,
    Ripple = 2,
}

/// <summary>One track piece as machines run over it, in one of its two directions.</summary>
public sealed class TrackPiece
{
    public required int ItemId { get; init; }
    public required string Name { get; init; }

    /// <summary>Kind of the piece as awakening skills name it.</summary>
    public required string Section { get; init; }
    public required int Lanes { get; init; }
    public required double Length { get; init; }

    /// <summary>True length and curvature (1/m) by lane, from the left.</summary>
    public required double[] LaneLength { get; init; }
    public required double[] Bend { get; init; }
    public required ProfileSegment[] Profile { get; init; }

    /// <summary>Height gained from start to end.</summary>
    public required double Rise { get; init; }

    /// <summary>Tangent of the bank angle.</summary>
    public required double Bank { get; init; }
    public required PadTouch Pads { get; init; }
    public required LCType Change { get; init; }

    /// <summary>Turning angle in degrees, to the right, and sidestep in metres.</summary>
    public required double Turn { get; init; }
    public required double Radius { get; init; }
    public required double Side { get; init; }
    public required bool IsJump { get; init; }

    /// <summary>May be stretched to close a course.</summary>
    public required bool IsStraight { get; init; }

    /// <summary>How much faster upwards a machine of usual weight leaves the ramp, in m/s: a fan blows below the gap.</summary>
    public required double Fan { get; init; }
    public required bool IsMirrored { get; init; }
    public required int SectionType { get; init; }

    public static TrackPiece Read(JsonElement piece, IReadOnlyDictionary<int, string> sections)
    {
        double length = piece.Get("length").GetDouble();
        var profile = new List<ProfileSegment>();
        double rise = 0;
        if (piece.TryGetProperty("profile", out JsonElement points))
        {
            for (int i = 1; i < points.GetArrayLength(); i++)
            {
                double from = points[i - 1][0].GetDouble(),
                    to = points[i][0].GetDouble();
                profile.Add(new(from, to, (points[i][1].GetDouble() - points[i - 1][1].GetDouble()) / (to - from)));
            }
            rise = points[points.GetArrayLength() - 1][1].GetDouble() - points[0][1].GetDouble();
        }
        else
        {
            profile.Add(new(0, length, 0));
        }
        string? kind = piece.Get("kind").GetString();
        return new TrackPiece
        {
            ItemId = piece.Get("id").GetInt32(),
            Name = piece.Get("name").GetString()!,
            Section = sections.GetValueOrDefault(piece.Get("id").GetInt32(), ""),
            Lanes = piece.Get("lanes").GetInt32(),
            Length = length,
            LaneLength = Numbers(piece.Get("laneLength")),
            Bend = Numbers(piece.Get("bend")),
            Profile = [.. profile],
            Rise = rise,
            Bank = Math.Tan(Number(piece, "bank") * Math.PI / 180),
            Pads = (PadTouch)(int)Number(piece, "pads"),
            Change = piece.TryGetProperty("change", out JsonElement change)
                ? change.GetString() switch
                {
                    "right" => LCType.RightShift,
                    "left" => LCType.LeftShift,
                    "12" => LCType.OneTwo,
                    "45" => LCType.FourFive,
                    _ => throw new InvalidDataException($"track piece {piece.Get("id")}: unknown lane change"),
                }
                : LCType.None,
            Turn = Number(piece, "turn"),
            Radius = Number(piece, "radius"),
            Side = Number(piece, "side"),
            IsJump = kind == "jump",
            IsStraight = kind == "straight",
            Fan = Number(piece, "fan"),
            IsMirrored = false,
            SectionType = piece.Get("sectionType").GetInt32(),
        };
    }

    /// <summary>The same piece turning the other way.</summary>
    public TrackPiece Mirror() =>
        new()
        {
            ItemId = ItemId,
            Name = Name,
            Section = Section,
            Lanes = Lanes,
            Length = Length,
            LaneLength = [.. LaneLength.Reverse()],
            Bend = [.. Bend.Reverse()],
            Profile = Profile,
            Rise = Rise,
            Bank = Bank,
            Pads = Pads,
            Change = LaneChange.Mirrored(Change),
            Turn = -Turn,
            Radius = Radius,
            Side = -Side,
            IsJump = IsJump,
            IsStraight = IsStraight,
            Fan = Fan,
            IsMirrored = !IsMirrored,
            SectionType = SectionType,
        };

    private static double Number(JsonElement piece, string name) =>
        piece.TryGetProperty(name, out JsonElement value) ? value.GetDouble() : 0;

    private static double[] Numbers(JsonElement list) => [.. list.EnumerateArray().Select(number => number.GetDouble())];
}
