using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>A camera that stands beside the course.</summary>
public sealed record CameraPlacement(CameraPlacement.Kind PlacementKind, Vector3 Position, Vector3 Angles, float FieldOfView, IReadOnlyList<int> Influence)
{
    public enum Kind { Normal, FixedDirection, Climax, Thumbnail }
}

/// <summary>The cameras of a course, in the order of its record.</summary>
public sealed class CameraPlacementList
{
    public List<CameraPlacement?> PlacementList { get; } = [];
    public void Reset() => PlacementList.Clear();

    /// <summary>Places count in hundredths of metres and degrees.</summary>
    public static CameraPlacement? CreateCameraPlacement(CourseCamera? camera)
    {
        if (camera is null || camera.type % 1000 is < 0 or > 3) return null;
        float At(int i) => i < camera.xyz.Count ? camera.xyz[i] / 100f : 0;
        return new CameraPlacement((CameraPlacement.Kind)(camera.type % 1000), new Vector3(At(0), At(1), At(2)), new Vector3(At(3), At(4), At(5)), At(6) > 0 ? At(6) : 40, camera.influence);
    }
}
