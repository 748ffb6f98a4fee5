using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// Works out how much of the sky a course hides above each point of its ground: looks at the ground from 16 directions and
/// takes a share of the light wherever something stands in the way. Step <see cref="Generate"/> once a frame until it ends.
/// </summary>
public sealed class GenerateAmbientOcculusion : Component
{
    private const int SAMPLE_COUNT = 16;
    private const float GoldenAngle = 2.3999631f;
    private Texture? m_vertex_texture;
    private Material? m_compute_material, m_target_material;
    private Camera? m_ray_camera;
    private RenderTexture? m_ray_picture;

    public AmbientPlane? TargetPlane { get; set; }
    /// <summary>Where the meshes that receive the light are found.</summary>
    public Transform? MeshParent { get; set; }
    public bool IsFinished { get; private set; }

    public IEnumerator Generate(Vector3 offset_pos)
    {
        if (TargetPlane == null || MeshParent == null || App.Current.Drawing.IsOff) { IsFinished = true; yield break; }
        MeshFilter[] receivers = MeshParent.GetComponentsInChildren<MeshFilter>();
        Bounds bounds = AllBounds(receivers);
        float radius = Math.Max(bounds.Max.X, Math.Max(bounds.Max.Y, bounds.Max.Z));
        m_ray_camera = CreateCamera(radius);
        m_compute_material = new Material("AmbientOcculusion/AOCompute");
        m_target_material = new Material("AmbientOcculusion/AOTarget");

        while (TargetPlane.Vertices is null) yield return null;
        (Vector3[] points, int side) = (TargetPlane.Vertices, TargetPlane.Division + 1);
        Vector3 scale = ScaleOf(points);
        Operation<uint[]> encoding = App.Current.Background.Run(() => Encode(points, scale));
        while (!encoding.IsDone) yield return null;
        m_vertex_texture = new Texture(side, side, encoding.Result) { IsData = true };

        RenderTexture result = App.Current.Drawing.TakeTemporary(side, side, hasDepth: false);
        IEnumerator computing = Compute(receivers, bounds.Center, radius, offset_pos, scale, result);
        while (computing.MoveNext()) yield return null;
        Operation<uint[]> reading = result.ReadPixelsAsync();
        while (!reading.IsDone) yield return null;
        App.Current.Drawing.GiveTemporary(result);
        if (TargetPlane.Texture is { } texture && reading.Result is { } pixels)
        {
            pixels.CopyTo(texture.Pixels, 0);
            TargetPlane.Apply();
        }
        IsFinished = true;
    }

    /// <summary>Each direction draws the whole course.</summary>
    private IEnumerator Compute(MeshFilter[] receivers, Vector3 center, float radius, Vector3 offset, Vector3 scale, RenderTexture result)
    {
        Camera camera = m_ray_camera!;
        camera.Target = m_ray_picture = App.Current.Drawing.TakeTemporary(result.Width, result.Height);
        PropertySet values = m_compute_material!.Properties;
        values.SetFloat("_Count", SAMPLE_COUNT);
        values.SetTexture("_AOTex2", result);
        values.SetTexture("_Vertex", m_vertex_texture);
        values.SetVector("_Vertex_Scale", new Vector4(scale, 1));
        values.SetVector("_Offset", new Vector4(offset, 0));

        using var white = new CommandList("white");
        white.ClearTarget(true, false, Color.White);
        App.Current.Drawing.Run(white, result);
        using var commands = new CommandList("ambient occlusion");
        foreach (MeshFilter receiver in receivers)
            if (receiver.Mesh != null) commands.DrawMesh(receiver.Mesh!, Matrix4x4.CreateTranslation(-offset) * Matrix4x4.CreateScale(1.1f, 1, 1.1f), m_target_material!);
        commands.TakeTemporary("_AOTex", result.Width, result.Height);
        commands.Copy(DrawTarget.Camera, "_AOTex", m_compute_material);
        commands.Copy("_AOTex", result);
        commands.ReleaseTemporary("_AOTex");
        camera.AddCommands(CameraMoment.AfterTransparent, commands);
        for (int i = 0; i < SAMPLE_COUNT; i++)
        {
            Vector3 at = center - offset;
            camera.Transform.Position = at + RayDirection(i) * radius;
            camera.Transform.LookAt(at);
            values.SetMatrix("_VP", camera.View * camera.Projection);
            camera.Render("AmbientOcculusion/AODepth");
            if (BuildBudget.IsSpent) yield return null;
        }
        camera.RemoveCommands(CameraMoment.AfterTransparent, commands);
        camera.Target = null;
        App.Current.Drawing.GiveTemporary(m_ray_picture);
        m_ray_picture = null;
    }

    /// <summary>From 30 to about 76 degrees above the horizon, turning by the golden angle.</summary>
    internal static Vector3 RayDirection(int sample)
    {
        float d = sample / (float)SAMPLE_COUNT * 0.5f + 0.5f, e = MathF.Sqrt(1 - d * d), turn = GoldenAngle * sample;
        return new Vector3(e * MathF.Cos(turn), d, e * MathF.Sin(turn));
    }

    /// <summary>Largest coordinate of each axis; 1 where all are 0.</summary>
    internal static Vector3 ScaleOf(Vector3[] points)
    {
        Vector3 most = default;
        foreach (Vector3 p in points) most = Vector3.Max(most, p);
        return new Vector3(most.X < float.Epsilon ? 1 : most.X, most.Y < float.Epsilon ? 1 : most.Y, most.Z < float.Epsilon ? 1 : most.Z);
    }

    /// <summary>Grid points as colours: 0..255 stands for -scale..scale.</summary>
    internal static uint[] Encode(Vector3[] points, Vector3 scale)
    {
        var pixels = new uint[points.Length];
        for (int i = 0; i < points.Length; i++)
        {
            Vector3 share = (points[i] + scale) / (2 * scale) * 255;
            pixels[i] = (uint)share.X | (uint)share.Y << 8 | (uint)share.Z << 16 | 255u << 24;
        }
        return pixels;
    }

    private Camera CreateCamera(float radius)
    {
        var camera = GameObject.GetOrAddComponent<Camera>();
        camera.Enabled = false;
        (camera.IsOrthographic, camera.OrthographicSize, camera.Near, camera.Far) = (true, radius * 1.01f, 0.001f, radius * 2);
        (camera.CullingMask, camera.BackgroundColor) = (1, Color.Black);
        return camera;
    }

    private static Bounds AllBounds(MeshFilter[] filters)
    {
        Bounds? all = null;
        foreach (MeshFilter filter in filters)
            if (filter.Mesh is { } mesh) all = all is { } known ? known.Include(mesh.Bounds) : mesh.Bounds;
        return all ?? default;
    }

    protected override void OnDestroyed()
    {
        if (m_ray_picture is not null) App.Current.Drawing.GiveTemporary(m_ray_picture); // stopped half-way
        Destroy(m_vertex_texture);
        Destroy(m_compute_material);
        Destroy(m_target_material);
    }
}
