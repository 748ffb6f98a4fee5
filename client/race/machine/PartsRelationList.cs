using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>Which positions depend on the kind of part at another one.</summary>
public sealed class PartsRelationList : EngineObject
{
    [SceneData]
    public sealed class PartsRelation
    {
        public PositionId.Enum ParentID;
        public int[] Children = [];
    }

    [SceneData]
    private PartsRelation[] m_relation_list = [];

    public int[]? GetChildren(PositionId.Enum parent_id) => Array.Find(m_relation_list, r => r.ParentID == parent_id)?.Children;
}
