namespace Tavrin.Server;

/// <summary>What a piece of work usually costs.</summary>
public enum Effort
{
    Quick,

    /// <summary>It runs a race, or looks for a part that would have helped in one.</summary>
    Race,

    /// <summary>It tries out hundreds of machines.</summary>
    Search,

    /// <summary>It computes a hash that is slow on purpose.</summary>
    Hash,
}
