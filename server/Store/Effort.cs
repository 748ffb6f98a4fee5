namespace Tavrin.Server;

/// <summary>What a piece of work usually costs.</summary>
public enum Effort
{
    Quick,

    /// <summary>It runs a race.</summary>
    Race,

    /// <summary>It tries out hundreds of machines, or computes a hash that is slow on purpose.</summary>
    Long,
}
