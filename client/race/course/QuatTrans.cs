using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A pose in the world.</summary>
public sealed record QuatTrans(Quaternion Rotation, Vector3 Position)
{
    public static QuatTrans Of(Transform place) => new(place.Rotation, place.Position);
}
