/*
 * Turns a course's camera records into placements and answers which one films a given piece.
 * CreateCameraPlacement decodes one record; adding the result to PlacementList is left to the
 * caller. For a course without records SettingsForAuto fills such a list by sharing out the
 * pieces. GetPlacementList then searches in list order, with the climax camera first if that is
 * allowed. The climax camera is remembered once found, so empty the list through Reset and not
 * directly.
 */
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>The cameras that a course brings along: who stands where, and which pieces each one films.</summary>
public sealed class CameraPlacementList
{
    /// <summary>
    /// A record's type carries two facts: type % 1000 is the PlacementType, and 1000 or more means
    /// gliding. So 1001 is a FIX_DIRECTION that is reached by a glide.
    /// </summary>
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

    public sealed class CameraPlacement(PlacementType type, Vector3 position, IEnumerable<InfluenceRange> range)
    {
        public PlacementType Type => type;

        /// <summary>Of a climax its id stands in X.</summary>
        public Vector3 Position { get; set; } = position;

        /// <summary>Degrees.</summary>
        public Vector3 Angle { get; init; }

        /// <summary>Degrees; only of thumbnails.</summary>
        public float FieldOfView { get; init; }
        public List<InfluenceRange> Range { get; } = [.. range];

        /// <summary>The camera glides here from its last place.</summary>
        public bool IsInterpolate { get; init; }
        public bool IsNormalCamera => type == PlacementType.NORMAL;

        /// <summary>Somebody has chosen its place.</summary>
        public bool IsNormalPositionCamera => IsNormalCamera && Position.LengthSquared() >= 1e-10f;
        public bool IsClimaxCamera => type == PlacementType.CLIMAX;
        public bool IsThumbnailCamera => type == PlacementType.THUMBNAIL;
        public short ClimaxID => IsClimaxCamera ? (short)Position.X : (short)0;

        /// <summary>
        /// A placement without ranges, such as a thumbnail made by CreateCameraPlacement, films
        /// nothing.
        /// </summary>
        public bool Films(int section_index)
        {
            for (int i = 0; i < Range.Count; i++)
                if (Range[i].Start <= section_index && section_index <= Range[i].End)
                    return true;
            return false;
        }
    }

    /// <summary>Makes the plan of a course that brings none: cameras that take turns.</summary>
    public sealed class SettingsForAuto(List<CameraPlacement> placement_list, int section_count)
    {
        /// <summary>
        /// The camera that the next Split cuts short. Add the cameras before the first Split, since
        /// a new one starts out with the whole course.
        /// </summary>
        private int m_camera_index;

        /// <summary>At first each films the whole course.</summary>
        public void Add(Vector3 position) =>
            placement_list.Add(new CameraPlacement(PlacementType.NORMAL, position, [new InfluenceRange(0, section_count - 1)]));

        /// <summary>Behind this piece the next camera takes over.</summary>
        public void Split(int section_index)
        {
            // A single camera has nobody to hand over to and keeps the whole course.
            if (placement_list.Count <= 1)
                return;
            // Two cameras and 100 pieces: both start with 0 to 99. Split(49) cuts the first to 0
            // to 49 and lets the second start at 50. Split(74) ends the second at 74 and, back at
            // the first, adds 75 to 99 as a further range.
            List<InfluenceRange> range = placement_list[m_camera_index].Range;
            range[^1] = range[^1] with { End = section_index };
            m_camera_index = (m_camera_index + 1) % placement_list.Count;
            range = placement_list[m_camera_index].Range;
            if (m_camera_index == 0)
                range.Add(new InfluenceRange(section_index + 1, section_count - 1));
            else
                range[^1] = range[^1] with { Start = section_index + 1 };
        }
    }

    private CameraPlacement? m_climax_camera;

    public List<CameraPlacement> PlacementList { get; } = [];
    public bool HasList => PlacementList.Count > 0;

    public void Reset()
    {
        PlacementList.Clear();
        m_climax_camera = null;
    }

    /// <summary>
    /// Only a find is kept. While the list has no climax camera each call searches again, so one
    /// that is added later is still found.
    /// </summary>
    public CameraPlacement? GetClimaxCamera() => m_climax_camera ??= PlacementList.Find(static camera => camera.IsClimaxCamera);

    public CameraPlacement? GetThumbnailCamera() => PlacementList.Find(static camera => camera.IsThumbnailCamera);

    /// <summary>None: no camera of the course films this piece.</summary>
    public CameraPlacement? GetPlacementList(int section_index, bool enable_climax)
    {
        if (section_index < 0)
            return null;
        // Just the first climax camera in the list is considered. With enable_climax off it is
        // passed over altogether, because the loop below skips climax cameras. Where ranges
        // overlap, the earlier placement wins.
        if (enable_climax && GetClimaxCamera() is { } climax && climax.Films(section_index))
            return climax;
        foreach (CameraPlacement camera in PlacementList)
            if (!camera.IsClimaxCamera && camera.Films(section_index))
                return camera;
        return null;
    }

    /// <summary>
    /// Looks at the type alone; to become a placement, a thumbnail record also needs exactly seven
    /// numbers.
    /// </summary>
    public static bool HasThumbnailCameraData(List<CourseCamera>? camera_datas) =>
        camera_datas?.Exists(static camera => camera.type % INTERPOLATE_TYPE == (int)PlacementType.THUMBNAIL) ?? false;

    /// <summary>Places and angles count in hundredths. None for a record that isn't whole.</summary>
    public static CameraPlacement? CreateCameraPlacement(CourseCamera? camera_data)
    {
        if (camera_data is null)
            return null;
        List<int> numbers = camera_data.xyz ?? [],
            pieces = camera_data.influence ?? [];
        // Missing numbers read as 0, so place and angle can be worked out before the kind is
        // known. 250 becomes 2.5.
        float At(int i) => i < numbers.Count ? numbers[i] * 0.01f : 0;
        var place = new Vector3(At(0), At(1), At(2));
        var angle = new Vector3(At(3), At(4), At(5));
        // Starts and ends take turns: 0, 9, 20, 29 gives two ranges. A lone last number is dropped
        // here, and is_whole then turns the record down, except for a thumbnail, which uses no
        // ranges.
        InfluenceRange[] ranges =
        [
            .. pieces.Chunk(2).Where(static pair => pair.Length == 2).Select(static pair => new InfluenceRange(pair[0], pair[1])),
        ];
        bool is_whole = pieces.Count % 2 == 0,
            glides = camera_data.type >= INTERPOLATE_TYPE;
        // A normal camera with fewer than three numbers gets the zero place, which
        // IsNormalPositionCamera reads as not chosen. A climax takes its id from the raw first
        // number, without the scaling to hundredths. Unknown kinds and wrong counts end in null.
        return (PlacementType)(camera_data.type % INTERPOLATE_TYPE) switch
        {
            PlacementType.NORMAL when is_whole => new CameraPlacement(
                PlacementType.NORMAL,
                numbers.Count >= 3 ? place : Vector3.Zero,
                ranges
            )
            {
                IsInterpolate = glides,
            },
            PlacementType.FIX_DIRECTION when is_whole && numbers.Count == 6 => new CameraPlacement(
                PlacementType.FIX_DIRECTION,
                place,
                ranges
            )
            {
                Angle = angle,
                IsInterpolate = glides,
            },
            PlacementType.CLIMAX when is_whole => new CameraPlacement(
                PlacementType.CLIMAX,
                new Vector3(numbers.FirstOrDefault(), 0, 0),
                ranges
            ),
            PlacementType.THUMBNAIL when numbers.Count == 7 => new CameraPlacement(PlacementType.THUMBNAIL, place, [])
            {
                Angle = angle,
                FieldOfView = At(6),
            },
            _ => null,
        };
    }
}
