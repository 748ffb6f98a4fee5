/*
 * Holds a list that assigns climax IDs to groups, searched from the front.
 */
namespace Tavrin.Client.Race;

/// <summary>Which group each climax of a course belongs to.</summary>
[SceneData]
public sealed class ClimaxSectionList
{
    public struct ClimaxData
    {
        [SceneData]
        public short NameID,
            Group;
    }

    public List<ClimaxData> m_climax_data_list = [];

    /// <summary>
    /// The first match wins; an unknown ID gives an entry with both numbers 0.
    /// </summary>
    public ClimaxData GetClimaxData(short id)
    {
        foreach (ClimaxData data in m_climax_data_list)
            if (data.NameID == id)
                return data;
        return default;
    }
}
