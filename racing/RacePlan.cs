using Tavrin.Protocol.Machines;

namespace Tavrin.Racing;

/// <summary>A machine that takes part: how it looks and what it can do.</summary>
public sealed record Starter(Machine Machine, string Name, MachinePhysics Physics)
{
    /// <summary>
    /// How late it starts, in milliseconds. Nothing for a player who still has to react to the start signal.
    /// </summary>
    public (int Min, int Max) Reaction { get; init; }

    /// <summary>What the status panel of a made-up racer's machine shows.</summary>
    public List<MachineValue> Values { get; init; } = [];

    /// <summary>Share of the battery that earlier races of a series have used.</summary>
    public double BatteryUsed { get; init; }

    /// <summary>Its best time so far; -1 for none.</summary>
    public int OldBest { get; init; } = -1;
}

/// <summary>Everything that has to be known to run a race.</summary>
public sealed class RacePlan
{
    /// <summary>A <see cref="Definitions.RaceCategory"/>.</summary>
    public required int Category { get; init; }

    /// <summary>Names the race; its first word tells who pays for it, such as "world:110305".</summary>
    public required string RaceId { get; init; }

    public required string Name { get; init; }
    public required Course Course { get; init; }
    public required int Laps { get; init; }
    public required Starter Own { get; init; }
    public IReadOnlyList<Starter> Rivals { get; init; } = [];

    /// <summary>Where the own machine starts; 0 leaves it to chance.</summary>
    public int StartLane { get; init; } = 1;

    /// <summary>Level of a stage; 1 elsewhere.</summary>
    public int Level { get; init; } = 1;

    /// <summary>What entering costs.</summary>
    public List<SimpleItem> Price { get; init; } = [];
}
