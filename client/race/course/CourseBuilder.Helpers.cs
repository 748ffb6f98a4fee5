/*
 * Converts between the server's whole numbers and world units, joins pieces end to start, and
 * measures the clearance under crossing track. The build steps use the same code:
 * AdjustVersionFormat brings a record to the current format before its place is read, and
 * createSectionAsync joins each piece to the one before as soon as it has loaded. Reflesh repeats
 * that joining for a standing course, and RecalcSectionHeight writes its results into the pieces'
 * data and, if given, the record.
 */
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>What editors and previews use without a build: joining pieces, heights, and the server's numbers.</summary>
public sealed partial class CourseBuilder
{
    /// <summary>
    /// Indexes into a record's xyz list. The rotation stands between the two positions, so the
    /// order is x, turn, z, version.
    /// </summary>
    public enum Offset
    {
        PositionX,
        RotationY,
        PositionZ,
        Version,
    }

    public enum Version
    {
        Launch,
        AdjustPosition,
    }

    public const float PositionAdjustValue = 10000,
        PositionAdjustValueRev = 0.0001f,
        RotationAdjustValue = 10,
        RotationAdjustValueRev = 0.1f;

    public static float ConvertPositionStoC(int value) => value * PositionAdjustValueRev;

    /// <summary>
    /// Floor rounds towards the lower number, also below zero: 1.23456 becomes 12345, and -1.23456
    /// becomes -12346.
    /// </summary>
    public static int ConvertPositionCtoS(float value) => (int)MathF.Floor(value * PositionAdjustValue);

    public static float ConvertPositionStoC_Old(int value) => value * PositionAdjustValueRev * 100;

    public static int ConvertPositionCtoS_Old(float value) => (int)MathF.Floor(value * PositionAdjustValue * 0.01f);

    public static float ConvertRotationStoC(int value) => value * RotationAdjustValueRev;

    public static int ConvertRotationCtoS(float value) => (int)MathF.Floor(value * RotationAdjustValue);

    /// <summary>Places of the first format count in centimetres and have no version. One that breaks off before z has no place at
    /// all.</summary>
    public static void AdjustVersionFormat(CourseRecord? target_data)
    {
        // A list that already carries the current version is left alone, so a second run changes
        // nothing. Without this test the positions would be scaled twice.
        if (
            target_data?.xyz is not { Count: > 0 } xyz
            || xyz.Count > (int)Offset.Version && xyz[(int)Offset.Version] >= (int)Version.AdjustPosition
        )
            return;
        // Emptied, the list fails the builder's test for more than two entries, and the course
        // gets no offset.
        if (xyz.Count <= (int)Offset.PositionZ)
        {
            xyz.Clear();
            return;
        }
        // Centimetres become ten-thousandths, and the turn is in tenths of a degree in both
        // formats: [250, 900, 300] becomes [25000, 900, 30000, 1], which is x 2.5, turn 90, z 3.
        xyz[(int)Offset.PositionX] *= 100;
        xyz[(int)Offset.PositionZ] *= 100;
        xyz.Insert((int)Offset.Version, (int)Version.AdjustPosition);
    }

    public static IHandle? CreateSectionASync(GameObject? previous_section, CourseSection section_data) =>
        createSectionAsync(previous_section, section_data, ResourceUtility.SectionBundleName);

    /// <summary>
    /// The previous piece is fixed when the load is asked for, but its end is read when the load is
    /// done. It must have its own place by then.
    /// </summary>
    private static IHandle? createSectionAsync(GameObject? previous_section, CourseSection section_data, string bundle_name) =>
        SectionFactory.CreateASync(section_data, bundle_name, handle =>
        {
            if (handle.Result is GameObject piece)
                ConnectSection(piece, previous_section);
        });

    public static IHandle? CreateBGASync(int bg_object_id) =>
        BGObjectFactory.CreateBGASync(bg_object_id, ResourceUtility.BGObjectBundleName);

    public static void ConnectSection(GameObject target_section, GameObject? previous_section)
    {
        // Without a previous piece, or one with an end point, the target stays where it is.
        if (previous_section.OrNull()?.GetComponent<ISection>()?.GetEndPointQT() is { } end)
            target_section.Transform.SetPositionAndRotation(end.Position, end.Rotation);
    }

    private static bool setEndPoint(GameObject? section_object, GameObject? previous_section)
    {
        if (section_object.OrNull()?.GetComponent<ISection>()?.GetEndPoint() is null)
            return false;
        ConnectSection(section_object!, previous_section);
        return true;
    }

    /// <summary>Joins all pieces again from the first on.</summary>
    public static void Reflesh(Course? course_object)
    {
        if (course_object == null)
            return;
        // The order matters: each piece reads the end of the one before, which must already have
        // been moved.
        for (int i = 0; i < course_object.GetChildCountOfSections(); i++)
            setEndPoint(course_object.GetChildOfSections(i), i > 0 ? course_object.GetChildOfSections(i - 1) : null);
    }

    /// <summary>Measures how much room each piece has below other track, in millimetres; 0 = nothing above.</summary>
    public static void RecalcSectionHeight(Course? course_object, CourseRecord? course_data)
    {
        if (course_object == null)
            return;
        bool closed = course_object.IsAdjustToClosedCourse();
        Span<RayHit> hits = new RayHit[32];
        foreach (Section section in course_object.GetAllSection() ?? [])
        {
            if (section.SectionData is not { } data)
                continue;
            // A little way into the piece, off the joint with the one before.
            Vector3 center = section.Transform.Position + section.Transform.Forward * 0.1f;
            data.value = 0;
            int count = App.Current.Physics.BoxCastAll(
                center,
                new Vector3(0.1f, 0.05f, 0.1f),
                section.Transform.Rotation,
                Vector3.UnitY,
                hits,
                1
            );
            foreach (RayHit hit in hits[..count])
            {
                if (hit.Collider.GetComponentInParent<Section>(includeInactive: true) is not { } other || other == section)
                    continue;
                // Neighbours meet this piece at a joint and don't count as track above it. This
                // test drops the one that starts where this piece ends, the next drops the one
                // that ends where this piece starts.
                if (RaceUtility.IsEqualPositionAndForward(other.GetStartPoint(), section.GetEndPoint()!, closed))
                    continue;
                if (RaceUtility.IsEqualPositionAndForward(section.GetStartPoint(), other.GetEndPoint()!, closed))
                    continue;
                // The lowest hit wins, and 0 counts as not yet set. From a centre at 0.5, hits at
                // 4.0 and 3.0 give 3500 and then 2500, and 2500 stays.
                int height = (int)((hit.Point.Y - center.Y) * 1000);
                if (height < data.value || data.value == 0)
                    data.value = height;
            }
        }
        if (course_data is null)
            return;
        // Child i is taken to be entry i of the record. The shorter of the two ends the loop, and
        // so does a child that is no piece.
        for (int i = 0; i < course_object.GetChildCountOfSections() && i < course_data.sectionList.Count; i++)
        {
            if (course_object.GetChildOfSections(i)?.GetComponent<ISection>() is not { } piece)
                break;
            course_data.sectionList[i].value = piece.SectionData?.value ?? 0;
        }
    }
}
