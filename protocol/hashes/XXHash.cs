using System.Numerics;

namespace Tavrin.Protocol;

/// <summary>
/// A seeded hash of one number, close to 32-bit xxHash: the step that takes in the number adds the product where xxHash replaces
/// it. Client and server draw equal random numbers from it.
/// </summary>
public sealed class XXHash(int seed)
{
    private const uint PRIME32_2 = 2246822519,
        PRIME32_3 = 3266489917,
        PRIME32_4 = 668265263,
        PRIME32_5 = 374761393;

    public uint GetHash(int data)
    {
        uint hash = (uint)seed + PRIME32_5 + 4;
        hash += (uint)data * PRIME32_3;
        hash += BitOperations.RotateLeft(hash, 17) * PRIME32_4;
        hash = (hash ^ hash >> 15) * PRIME32_2;
        hash = (hash ^ hash >> 13) * PRIME32_3;
        return hash ^ hash >> 16;
    }

    /// <summary>A number from min to max, both included, always the same for the same data.</summary>
    public float Range(float min, float max, int data) => min + (max - min) * (GetHash(data) * 2.3283064e-10f);
}
