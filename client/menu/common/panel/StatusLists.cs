using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The numbers of one machine or part, each worked out once and kept until another thing is shown.</summary>
internal sealed class StatusLists
{
    public List<StatusViewInfo>? Parameters { get; private set; }
    public StatusViewInfo? Score { get; set; }
    public List<SkillViewInfo>? Skills { get; private set; }

    public void SetMachine(MachineSetting? machine, List<CustomizeInstance>? customize, List<int>? accessories, int style_over_limit)
    {
        Parameters ??= StatusUtility.GetMachineStatusViewInfoList(machine, customize, accessories, style_over_limit);
        if (Parameters is null)
            return;
        Score ??= StatusUtility.GetStatuViewInfoScore(Parameters);
        Skills ??= StatusUtility.GetSkillViewInfoList(Parameters);
    }

    public void SetParts(ItemRaceParamMaster? row, List<CustomizeSlot>? slots, List<MachineDressUp>? dress_up) =>
        Set(Parameters ?? StatusUtility.GetPartsStatusViewInfoList(row, slots, dress_up));

    /// <summary>A part nobody owns yet, at its best.</summary>
    public void SetPartsAtStyleLevelMax(ItemRaceParamMaster? row)
    {
        Skills = null;
        Set(StatusUtility.GetPartsStatusViewInfoListAtStyleLevelMax(row));
    }

    /// <summary>Rows without values, for a slot with nothing in it.</summary>
    public void SetEmpty()
    {
        Clear();
        Parameters =
        [
            .. Enumerable
                .Range(1, 5)
                .Select(id => new StatusViewInfo
                {
                    ItemRaceParamUnits = new ItemRaceParamUnitsMaster { paramUnitsId = id, raceParamType = 1 },
                }),
        ];
    }

    public void Clear() => (Parameters, Score, Skills) = (null, null, null);

    private void Set(List<StatusViewInfo> parameters)
    {
        Parameters = parameters;
        Skills ??= StatusUtility.GetSkillViewInfoList(parameters);
    }
}
