using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>How a driver figure is scaled and shifted in each body.</summary>
public sealed class DriverOffsetScriptableObject : EngineObject
{
    public const string AssetPath = "Data/DriverOffsetData.asset";

    /// <summary>x scales the figure; y and z move it up and forward in its own axes.</summary>
    [SceneData]
    public sealed class OffsetData
    {
        public short BodyModelID;
        public Vector3 Offset;
    }

    [SceneData]
    public sealed class DriverOffsetData
    {
        public short DriverModelID;
        public OffsetData[] Bodies = [];

        public bool GetOffset(int body_model_id, out Vector3 offset)
        {
            OffsetData? row = Array.Find(Bodies, b => b.BodyModelID == body_model_id);
            offset = row?.Offset ?? Vector3.Zero;
            return row is not null;
        }
    }

    [SceneData]
    private List<DriverOffsetData> m_driver_offset_datas = [];

    public DriverOffsetData? GetData(int driver_model_id)
    {
        foreach (DriverOffsetData row in m_driver_offset_datas)
            if (row.DriverModelID >= driver_model_id)
                return row.DriverModelID == driver_model_id ? row : null;
        return null;
    }
}
