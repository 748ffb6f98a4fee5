using System.Text.Json.Serialization;
using Tavrin.Protocol.Machines;

namespace Tavrin.Server.Garage;

/// <summary>A machine as it was at a moment: what its owner changes later doesn't matter.</summary>
public sealed class MachineCopy
{
    public Machine Record { get; set; } = new();
    public Dictionary<string, float> Values { get; set; } = [];
    public List<CustomizeInstance> Customizes { get; set; } = [];
    public int OverLimit { get; set; }

    /// <summary>What its status panel shows.</summary>
    [JsonIgnore]
    public List<MachineValue> Sheet =>
        MachineValues.Of(
            RaceTables.Default,
            Record.machinePartsSettingList,
            parts => Customizes.Find(customize => customize.instanceId == parts.instanceId)?.customizeSlotList,
            Record.addParamItemIdList,
            OverLimit
        );

    /// <summary>Ready to start without its owner.</summary>
    public Starter Starter(string name) =>
        new(Record, name, MachineBuild.OfValues(RaceCatalogue.Default, Values, Record.machinePartsSettingList)) { Reaction = (0, 250) };
}
