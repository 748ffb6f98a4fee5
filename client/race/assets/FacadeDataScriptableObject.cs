namespace Tavrin.Client.Race;

/// <summary>A mesh and its material under a number.</summary>
public sealed class FacadeData
{
    public enum ResourceID : byte { LED }

    [SceneData] private ResourceID m_id;
    [SceneData] private Mesh? m_facade_mesh;
    [SceneData] private Material? m_facade_material;
    public ResourceID ID => m_id;
    public Mesh? FacadeMesh => m_facade_mesh;
    public Material? FacadeMaterial => m_facade_material;
}

public sealed class FacadeDataScriptableObject : EngineObject
{
    public const string ResourcePath = "Race/Common/SerializeData/FacadeDataTable";

    [SceneData] private List<FacadeData> m_facade_data_list = [];
    public List<FacadeData> FacadeDataList => m_facade_data_list;
    public FacadeData? GetFacadeData(byte id) => m_facade_data_list.Find(data => (byte)data.ID == id);
}
