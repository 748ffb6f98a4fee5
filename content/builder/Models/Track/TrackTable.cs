namespace Tavrin.Content.Models;

/// <summary>One row of the track table: a piece's centre line, height, bank and lanes.</summary>
public sealed record TrackPiece
{
    public required string Id { get; init; }
    public int Lanes { get; init; } = 3;

    /// <summary>The item ids that show this piece.</summary>
    public int[] Items { get; init; } = [];

    /// <summary>Length of a straight piece on the ground; an arc has radius and angle instead.</summary>
    public double Length { get; init; }
    public double Radius { get; init; }
    public double Angle { get; init; }

    /// <summary>Lift of the outer side in a curve, degrees.</summary>
    public double Bank { get; init; }

    /// <summary>wave, slope, ramp or jump; flat when absent.</summary>
    public string Height { get; init; } = "";
    public double Rise { get; init; }

    /// <summary>Sideways swing and back, and sideways shift for good.</summary>
    public double Sway { get; init; }
    public double Side { get; init; }

    /// <summary>right: one lane up, the last crosses the bridge to 1; 12 and 45: these two swap.</summary>
    public string Change { get; init; } = "";
    public bool Gate { get; init; }

    /// <summary>Fans lie below the gap, one a lane.</summary>
    public bool Fan { get; init; }

    /// <summary>What is printed on the floor of each lane: numbers, or names of those who pay for the track.</summary>
    public string Print { get; init; } = "";

    /// <summary>Flags reach over the outer walls, and machines knock them aside.</summary>
    public bool Flags { get; init; }

    /// <summary>A course that nearly closes may stretch this piece.</summary>
    public bool Stretch { get; init; }

    /// <summary>A left-hand form exists beside the right-hand one.</summary>
    public bool Mirrored { get; init; }

    /// <summary>Number of equal parts of the mesh along the piece.</summary>
    public int Sweep { get; init; } = 1;

    /// <summary>Column of the floor pattern: 0 dashes, 1 chevrons, 2 checker, 3 kerbs.</summary>
    public int Pattern { get; init; }

    public bool IsArc => Radius > 0;
}

/// <summary>A piece that stands for several pieces in a row: [item id, direction].</summary>
public sealed record TrackGroup
{
    public int Id { get; init; }
    public string Name { get; init; } = "";
    public int[][] Members { get; init; } = [];
    public int[][] Mirrored { get; init; } = [];
}

/// <summary>All track pieces, read from track.json.</summary>
public sealed record TrackTable
{
    public double LanePitch { get; init; } = .115;
    public TrackPiece[] Pieces { get; init; } = [];
    public TrackGroup[] Groups { get; init; } = [];

    public TrackPiece ByItem(int itemId) =>
        Pieces.FirstOrDefault(p => p.Items.Contains(itemId))
        ?? throw new ContentException("content/models/track.json", 0, $"track piece {itemId} has no shape");

    public static TrackTable Read(string file) => ModelTables.Read<TrackTable>(file);
}
