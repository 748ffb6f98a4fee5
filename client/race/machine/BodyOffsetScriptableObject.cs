namespace Tavrin.Client.Race;

/// <summary>How high each body sits, by chassis and by tyres. Rows stand in rising order of the model.</summary>
public sealed class BodyOffsetScriptableObject : EngineObject
{
    public const string AssetPath = "Data/BodyOffsetData.asset";

    [SceneData]
    public sealed class ChassisOffset
    {
        public ChassisType Chassis;
        public float Offset;
    }

    [SceneData]
    public sealed class TireOffset
    {
        public TireMaterialData.DiameterType Diameter;
        public float Offset;
    }

    [SceneData]
    public sealed class BodyOffsetData : IModelRow
    {
        public short ModelID;
        public ChassisOffset[] Chassis = [];
        public TireOffset[] Tires = [];
        int IModelRow.Model => ModelID;
    }

    [SceneData]
    private List<BodyOffsetData> m_body_offset_datas = [];

    public BodyOffsetData? GetData(int model_id) => ModelRows.Find(m_body_offset_datas, model_id);

    public void Initialize() => m_body_offset_datas.Sort(static (a, b) => a.ModelID - b.ModelID);
}

/// <summary>A row that is looked up by its part's model number.</summary>
internal interface IModelRow
{
    int Model { get; }
}

internal static class ModelRows
{
    /// <summary>In rows that stand in rising order.</summary>
    public static T? Find<T>(IReadOnlyList<T> rows, int model)
        where T : class, IModelRow
    {
        for (int low = 0, high = rows.Count - 1; low <= high; )
        {
            int middle = (low + high) / 2,
                difference = rows[middle].Model - model;
            if (difference == 0)
                return rows[middle];
            if (difference < 0)
                low = middle + 1;
            else
                high = middle - 1;
        }
        return null;
    }
}
