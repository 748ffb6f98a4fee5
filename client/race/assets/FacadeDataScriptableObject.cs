/*
 * Keeps a list of facade entries, each tying an id to a mesh and a material, and finds an entry by
 * its id.
 */
namespace Tavrin.Client.Race;

/// <summary>What the race's facades repeat.</summary>
public sealed class FacadeDataScriptableObject : EngineObject
{
    public const string ResourcePath = "Race/Common/SerializeData/FacadeDataTable";

    [SceneData]
    private List<FacadeData> m_facade_data_list = [];

    public IReadOnlyList<FacadeData> FacadeDataList => m_facade_data_list;

    /// <summary>
    /// Searches from the front, so the first of several entries with one id wins; null when none
    /// has it.
    /// </summary>
    public FacadeData? GetFacadeData(FacadeData.ResourceID id) => m_facade_data_list.Find(data => data.ID == id);
}

[SceneData]
public sealed class FacadeData
{
    public enum ResourceID : byte
    {
        LED,
    }

    public ResourceID m_id;
    public Mesh? m_facade_mesh;
    public Material? m_facade_material;

    public ResourceID ID => m_id;
    public Mesh? FacadeMesh => m_facade_mesh;
    public Material? FacadeMaterial => m_facade_material;
}
