using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>The cameras that a course brings along: who stands where, and which pieces each one films.</summary>
public sealed class CameraPlacementList
{
    private const int INTERPOLATE_TYPE = 1000;

    public enum PlacementType
    {
        NORMAL,
        FIX_DIRECTION,
        CLIMAX,
        THUMBNAIL,
    }

    /// <summary>Both pieces belong to it.</summary>
    public readonly record struct InfluenceRange(int Start, int End);

    /// <param name="Position">Of a climax its id stands in X.</param>
    /// <param name="Angle">Degrees.</param>
    /// <param name="FieldOfView">Degrees; only of thumbnails.</param>
    public sealed record CameraPlacement(
        PlacementType Type,
        Vector3 Position,
        Vector3 Angle,
        float FieldOfView,
        IReadOnlyList<InfluenceRange> Range
    )
    {
        /// <summary>The camera glides here from its last place.</summary>
        public bool IsInterpolate { get; init; }

        /// <summary>Without a place of its own the camera looks for one.</summary>
        public bool IsNormalPositionCamera => Type == PlacementType.NORMAL && Position != Vector3.Zero;
        public short ClimaxID => Type == PlacementType.CLIMAX ? (short)Position.X : (short)0;

        public bool Films(int section_index)
        {
            for (int i = 0; i < Range.Count; i++)
                if (Range[i].Start <= section_index && section_index <= Range[i].End)
                    return true;
            return false;
        }
    }

    public List<CameraPlacement> PlacementList { get; } = [];

    public void Reset() => PlacementList.Clear();

    public CameraPlacement? GetClimaxCamera() => PlacementList.Find(static camera => camera.Type == PlacementType.CLIMAX);

    public CameraPlacement? GetThumbnailCamera() => PlacementList.Find(static camera => camera.Type == PlacementType.THUMBNAIL);

    /// <summary>None: no camera of the course films this piece.</summary>
    public CameraPlacement? GetPlacementList(int section_index, bool enable_climax)
    {
        if (section_index < 0)
            return null;
        if (enable_climax && GetClimaxCamera() is { } climax && climax.Films(section_index))
            return climax;
        foreach (CameraPlacement camera in PlacementList)
            if (camera.Type != PlacementType.CLIMAX && camera.Films(section_index))
                return camera;
        return null;
    }

    public static bool HasThumbnailCameraData(List<CourseCamera>? camera_datas) =>
        camera_datas?.Exists(static camera => camera.type % INTERPOLATE_TYPE == (int)PlacementType.THUMBNAIL) ?? false;

    /// <summary>Places and angles count in hundredths. None for a record that isn't whole.</summary>
    public static CameraPlacement? CreateCameraPlacement(CourseCamera? camera_data)
    {
        if (camera_data is null)
            return null;
        List<int> numbers = camera_data.xyz ?? [],
            pieces = camera_data.influence ?? [];
        float At(int i) => i < numbers.Count ? numbers[i] * 0.01f : 0;
        var place = new Vector3(At(0), At(1), At(2));
        var angle = new Vector3(At(3), At(4), At(5));
        InfluenceRange[] ranges =
        [
            .. pieces.Chunk(2).Where(static pair => pair.Length == 2).Select(static pair => new InfluenceRange(pair[0], pair[1])),
        ];
        bool is_whole = pieces.Count % 2 == 0,
            glides = camera_data.type >= INTERPOLATE_TYPE;
        return (PlacementType)(camera_data.type % INTERPOLATE_TYPE) switch
        {
            PlacementType.NORMAL when is_whole => new CameraPlacement(
                PlacementType.NORMAL,
                numbers.Count >= 3 ? place : Vector3.Zero,
                Vector3.Zero,
                FieldOfView: 0,
                ranges
            )
            {
                IsInterpolate = glides,
            },
            PlacementType.FIX_DIRECTION when is_whole && numbers.Count == 6 => new CameraPlacement(
                PlacementType.FIX_DIRECTION,
                place,
                angle,
                FieldOfView: 0,
                ranges
            )
            {
                IsInterpolate = glides,
            },
            PlacementType.CLIMAX when is_whole => new CameraPlacement(
                PlacementType.CLIMAX,
                new Vector3(numbers.FirstOrDefault(), 0, 0),
                Vector3.Zero,
                FieldOfView: 0,
                ranges
            ),
            PlacementType.THUMBNAIL when numbers.Count == 7 => new CameraPlacement(PlacementType.THUMBNAIL, place, angle, At(6), []),
            _ => null,
        };
    }
}
