namespace Tavrin.Client.Race;

/// <summary>Recolours small meshes whose vertices are marked black, with alpha 1 or a half.</summary>
public sealed class VertexColorController : Component
{
    [SceneData]
    private List<VCController> m_controllers = [];

    /// <summary>Before the first frame the colour is only kept, and applied then.</summary>
    public void ApplyColor(int color_id)
    {
        if (m_controllers.Count > 0)
            m_controllers[0].ApplyColor(color_id);
    }

    public int GetColorID() => m_controllers.Count > 0 ? m_controllers[0].ColorID : -1;

    protected override void OnFirstFrame()
    {
        foreach (VCController controller in m_controllers)
            controller.Initialize();
    }

    protected override void OnDestroyed()
    {
        foreach (VCController controller in m_controllers)
            controller.Release();
    }
}

/// <summary>One recoloured mesh. Its marked vertices are found once and keep their numbers, so that it can be recoloured again.</summary>
[SceneData]
public sealed class VCController
{
    public MeshFilter? m_target_filter;
    private int m_color_id = -1;
    private int[]? m_target_index_list_1;
    private int[]? m_target_index_list_2;
    private Mesh? m_mesh;

    public int ColorID => m_color_id;

    public void Initialize()
    {
        if (m_mesh is null && m_target_filter.OrNull()?.Mesh.OrNull() is { } shared)
        {
            // The shared mesh stays as it is.
            m_target_filter!.Mesh = m_mesh = shared.Clone();
            m_target_index_list_1 = Marked(100);
            m_target_index_list_2 = Marked(50);
        }
        applyColor();
    }

    public void ApplyColor(int color_id)
    {
        if (m_color_id == color_id)
            return;
        m_color_id = color_id;
        if (m_target_index_list_1 is not null || m_target_index_list_2 is not null)
            applyColor();
    }

    public void Release()
    {
        m_target_index_list_1 = m_target_index_list_2 = null;
        EngineObject.Destroy(m_mesh);
        m_mesh = null;
    }

    private int[] Marked(int percent) =>
        [
            .. Enumerable
                .Range(0, m_mesh!.Colors.Length)
                .Where(i => (m_mesh.Colors[i] & 0xFFFFFF) == 0 && (m_mesh.Colors[i] >> 24) * 100 / 255 == percent),
        ];

    private void applyColor()
    {
        if (m_mesh is null)
            return;
        if (!ResourceUtility.GetColor(m_color_id, out Color color_1, out Color color_2))
        {
            color_1 = Color.Black;
            color_2 = new Color(0, 0, 0, 0.5f);
        }
        foreach (int i in m_target_index_list_1 ?? [])
            m_mesh.Colors[i] = color_1.Packed;
        foreach (int i in m_target_index_list_2 ?? [])
            m_mesh.Colors[i] = color_2.Packed;
        m_mesh.Changed();
    }
}
