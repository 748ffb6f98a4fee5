/*
 * Keeps spacer offsets by model number and hands out the matching row.
 */
namespace Tavrin.Client.Race;

/// <summary>How high a spacer stands under each part.</summary>
public sealed class VisOffsetScriptableObject : EngineObject
{
    [SceneData]
    public sealed class VisOffsetData : IModelRow
    {
        public short ModelID;
        public float Offset;
        int IModelRow.Model => ModelID;
    }

    [SceneData]
    private List<VisOffsetData> m_vis_offset_datas = [];

    public VisOffsetData? GetData(int model_id) => ModelRows.Find(m_vis_offset_datas, model_id);

    /// <summary>
    /// Sorts in place, ascending by ModelID. The subtraction cannot overflow, because both shorts
    /// are widened to int first.
    /// </summary>
    public void Initialize() => m_vis_offset_datas.Sort(static (a, b) => a.ModelID - b.ModelID);
}
