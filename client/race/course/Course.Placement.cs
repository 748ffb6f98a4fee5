using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Where a course stands, and whether it closes.</summary>
public sealed partial class Course
{
    /// <summary>From far away it needs no more.</summary>
    private const int SizeFromAbove = 1024;

    /// <summary>Without what is hidden from there.</summary>
    private SunShadow? m_shadow_from_above;

    public Bounds GetCourseBounds() => m_bounds.GetCourseBounds();

    public Vector3 GetAdjustPosition()
    {
        Vector3 center = GetCourseBounds().Center;
        return new Vector3(-center.X, 0, -center.Z);
    }

    /// <summary>Puts the middle of the course over the origin.</summary>
    public void AdjustPosition()
    {
        m_bounds.SetDirty();
        SectionsObject.Transform.Position = GetAdjustPosition();
        AdjustPositionBGObject();
        AdjustPositionOfStartSlope();
    }

    public void SetOffsetTransform(float position_x, float position_z, float rotation_y)
    {
        Transform place = SectionsObject.Transform;
        place.SetPositionAndRotation(new Vector3(position_x, place.Position.Y, position_z), Rotations.FromAngles(0, rotation_y, 0));
        AdjustPositionOfStartSlope();
    }

    public void AdjustPositionBGObject()
    {
        if (m_bg_object == null)
            return;
        m_bg_object.Transform.Position = new Vector3(0, GetCourseBounds().Min.Y, 0);
        m_bg_object.Transform.SetParent(Transform);
    }

    /// <summary>Bakes the shadows that track and props throw in the scenery's sun. The scenery itself only takes them.</summary>
    public IEnumerator BakeSunShadow()
    {
        if (GetBackGround()?.GetComponentInChildren<Light>() is not { } sun)
            yield break;
        yield return GameObject.GetOrAddComponent<SunShadow>().BakeAsync(sun, GetOccluders());
        if (SectionsObject.GetComponentInChildren<SpecifyCullingTag>() is null)
            yield break;
        // The engine takes the shadow that was switched on last.
        if (m_shadow_from_above == null)
            m_shadow_from_above = GameObject.AddComponent<SunShadow>();
        m_shadow_from_above.Size = SizeFromAbove;
        m_shadow_from_above.Enabled = IsBirdEyeCulling;
        yield return m_shadow_from_above.BakeAsync(
            sun,
            GetOccluders(static renderer => renderer.GetComponentInParent<SpecifyCullingTag>() is null)
        );
    }

    /// <summary>What throws shade: track and props. The scenery lies around them and would hide all light.</summary>
    public Occluders GetOccluders(Func<Renderer, bool>? casts = null)
    {
        Renderer[] scenery = GetBackGround()?.GetComponentsInChildren<Renderer>() ?? [];
        return new Occluders(GameObject, renderer =>
            !scenery.Contains(renderer) && renderer.GetComponentInParent<RailController>() is null && casts?.Invoke(renderer) != false
        );
    }

    public bool IsCloseCourse() =>
        FindEnds() is var (first, last) && RaceUtility.IsEqualPositionAndForward(first, last, IsAdjustToClosedCourse());

    /// <summary>Closed enough to go on driving without more track behind the end.</summary>
    public bool IsCloseCourseForDummyExtensionSection() =>
        FindEnds() is var (first, last)
        && RaceUtility.IsEqualPositionAndForwardForDummyExtensionSection(first, last, IsAdjustToClosedCourse());

    public bool IsAdjustToClosedCourse() => GetAllSection() is [.., var last] && last.IsAdjustToClosedCourse;

    private (Transform first, Transform last)? FindEnds()
    {
        Section[] active = SectionsObject.GetComponentsInChildren<Section>();
        if (active.Length < 2 || active[^1].GameObject.FindFirstChild(Section.EndPointName) is not { } last)
            return null;
        return ((active[0].GameObject.FindFirstChild(Section.StartPointName) ?? active[0].GameObject).Transform, last.Transform);
    }
}
