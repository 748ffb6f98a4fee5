using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

/// <summary>One of the few numbers that sum a machine up, with the race parameters it is made of.</summary>
public sealed class BasicParameterInfo(ItemRaceParamBasicMaster basic)
{
    public ItemRaceParamBasicMaster BasicMaster { get; } = basic;
    public List<BasicParameterDetail> Details { get; } = [];
    public StatusViewInfo Total { get; } = new();

    public sealed class BasicParameterDetail(StatusViewInfo info, int axis)
    {
        public StatusViewInfo StatusViewInfo { get; } = info;
        public int EvaluationAxisId { get; } = axis;
    }
}
