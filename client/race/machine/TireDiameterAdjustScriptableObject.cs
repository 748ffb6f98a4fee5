/*
 * Holds the diameter rows of tyres and wheels and finds one by kind and model number, which
 * ResourceUtility cuts out of an item id.
 */
namespace Tavrin.Client.Race;

/// <summary>Diameters by which a tyre is fitted to its wheel.</summary>
public sealed class TireDiameterAdjustScriptableObject : EngineObject
{
    public const string AssetPath = "Data/TireDiameterAdjustData.asset";

    [SceneData]
    public sealed class DiameterAdjustData : IModelRow
    {
        /// <summary>
        /// The model number alone, not a full item id; ModelRows reads it through IModelRow.
        /// </summary>
        public short ModelID;
        public float Diameter;
        int IModelRow.Model => ModelID;
    }

    /// <summary>
    /// Kept as two lists, so the same model number can stand for a tyre in one and a wheel in the
    /// other. GetData picks the list by type and gives null for other types.
    /// </summary>
    [SceneData]
    public sealed class TireDiameterAdjustData
    {
        public DiameterAdjustData[] Tire = [];
        public DiameterAdjustData[] Wheel = [];
    }

    [SceneData]
    private TireDiameterAdjustData m_tire_diameter_adjust_data = new();

    /// <param name="type_id">40 and 41 are wheels, 42 and 43 tyres.</param>
    public DiameterAdjustData? GetData(int type_id, int model_id) =>
        type_id switch
        {
            42 or 43 => ModelRows.Find(m_tire_diameter_adjust_data.Tire, model_id),
            40 or 41 => ModelRows.Find(m_tire_diameter_adjust_data.Wheel, model_id),
            _ => null,
        };
}
