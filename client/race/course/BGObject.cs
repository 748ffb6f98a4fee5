using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Marks parts of a scenery or of the track that stand in the way when one looks from far above.</summary>
public sealed class SpecifyCullingTag : Component
{
    public static void SetVisible(GameObject below, bool visible)
    {
        foreach (SpecifyCullingTag tag in below.GetComponentsInChildren<SpecifyCullingTag>(includeInactive: true))
            tag.GameObject.SetActive(visible);
    }
}

/// <summary>The scenery around a course: how much track fits in, its ground, and what mirrors in paint.</summary>
public sealed class BGObject : Component
{
    private const float DEFAULT_LAYING_HEIGHT = 2.3f,
        OLD_LAYING_HEIGHT = 2.0f,
        WallHeight = 6,
        WallThickness = 1,
        BeforeBackdrop = 0.1f;
    private const int Walls = 24;

    [SceneData]
    private ShaderTextureProperty? m_env_texture = new("_tEnv");

    [SceneData]
    private Vector3 m_laying_area = new(10, DEFAULT_LAYING_HEIGHT, 10);

    [SceneData]
    private bool m_generate_bg_collide = true;

    /// <summary>How far from the middle the backdrop stands; 0 = there is none.</summary>
    [SceneData]
    private float m_backdrop_radius;

    public Vector3 LayingArea => m_laying_area;
    public static float DefaultLayingHeight => DEFAULT_LAYING_HEIGHT;

    /// <summary>The box in which track may be laid.</summary>
    public Bounds GetLayingBound() => new(Transform.Position + new Vector3(0, m_laying_area.Y / 2, 0), m_laying_area / 2);

    protected override void OnCreated()
    {
        if (m_laying_area.Y <= OLD_LAYING_HEIGHT)
            m_laying_area.Y = DEFAULT_LAYING_HEIGHT;
        PublishEnvTexture();
    }

    internal void PublishEnvTexture() => m_env_texture?.CaptureAndApply();

    protected override void OnFirstFrame()
    {
        if (!m_generate_bg_collide || GetComponent<BoxCollider>() is not null)
            return;
        BoxCollider ground = AddComponent<BoxCollider>();
        ground.Center = new Vector3(0, -0.5f, 0);
        ground.Size = new Vector3(4 * m_laying_area.X, 1, 4 * m_laying_area.Z);
        GameObject.Layer = RaceLayer.BGCollide;
        if (m_backdrop_radius > 0)
            BuildWalls();
    }

    /// <summary>They stop machines that have left the course, and no camera looks through them.</summary>
    private void BuildWalls()
    {
        float away = (m_backdrop_radius - BeforeBackdrop) * MathF.Cos(MathF.PI / Walls),
            width = 2 * away * MathF.Tan(MathF.PI / Walls);
        for (int i = 0; i < Walls; i++)
        {
            var wall = new GameObject("wall") { Layer = RaceLayer.BGCollide };
            wall.Transform.SetParent(Transform, keepWorldPlacement: false);
            wall.Transform.LocalRotation = Rotations.FromAngles(new Vector3(0, 360f * i / Walls, 0));
            BoxCollider box = wall.AddComponent<BoxCollider>();
            box.Center = new Vector3(0, WallHeight / 2, away + WallThickness / 2);
            box.Size = new Vector3(width + WallThickness, WallHeight, WallThickness);
        }
    }

    /// <summary>The place itself, or the one before the backdrop.</summary>
    public Vector3 KeepInside(Vector3 place)
    {
        Vector3 away = (place - Transform.Position) with { Y = 0 };
        float length = away.Length(),
            most = m_backdrop_radius - 3 * BeforeBackdrop;
        return m_backdrop_radius <= 0 || length < most ? place : place - away * (1 - most / length);
    }

    protected override void OnDestroyed() => ReleaseEnvTexture();

    /// <summary>Widens the ground so that it reaches far enough around a course.</summary>
    public void AdjustBGCollider(Bounds target_box)
    {
        if (!m_generate_bg_collide || GetComponent<BoxCollider>() is not { } ground)
            return;
        Bounds bounds = ground.Bounds with { Center = ground.Bounds.Center - Transform.Position };
        var margin = new Vector3(m_laying_area.X, 0, m_laying_area.Z);
        bounds = bounds
            .Include((target_box.Min - margin) with { Y = bounds.Center.Y })
            .Include((target_box.Max + margin) with { Y = bounds.Center.Y });
        ground.Center = bounds.Center;
        ground.Size = bounds.Size;
    }

    public void SetVisibleSpecifyObject(bool visible) => SpecifyCullingTag.SetVisible(GameObject, visible);

    /// <summary>Lamps that hang round the track hang between it and a camera that looks down on its pieces.</summary>
    public void ShowLamps(bool shown)
    {
        foreach (FacadeComponent lamps in GetComponentsInChildren<FacadeComponent>(includeInactive: true))
            lamps.Enabled = shown;
    }

    public void SetEnableEnvTexture(bool enable)
    {
        if (enable)
            m_env_texture?.Apply();
        else
            m_env_texture?.Restore();
    }

    public void ReleaseEnvTexture()
    {
        m_env_texture?.Restore();
        m_env_texture = null;
    }
}
