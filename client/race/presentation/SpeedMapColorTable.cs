namespace Tavrin.Client.Race;

/// <summary>Colours for the values of a speed or damage map, from low thresholds to high ones.</summary>
public sealed class SpeedMapColorTable : EngineObject
{
    [SceneData]
    public sealed class MapColorData
    {
        public int Threshold;
        public Color MapColor;
    }

    [SceneData]
    private MapColorData[] m_map_color_list = [];

    public Color GetSpeedMapColor(short value)
    {
        foreach (MapColorData step in m_map_color_list)
            if (step.Threshold >= value)
                return step.MapColor;
        return m_map_color_list.Length > 0 ? m_map_color_list[^1].MapColor : Color.White;
    }
}
