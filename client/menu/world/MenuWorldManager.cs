using Tavrin.Client.GameData;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the player has chosen on the world's maps.</summary>
public sealed partial class MenuWorldManager
{
    private const int CONTINUOUS_LIMITED = 4;

    public RaceWorldMap? SelectMapData { get; set; }
    public RaceWorldStage? SelectStageData { get; set; }
    public List<RaceWorldContinuousStage>? ContinuousStageList { get; set; }

    /// <summary>The races of this map are run one after the other.</summary>
    public bool IsContinuousLimited => SelectMapData?.worldType == CONTINUOUS_LIMITED;

    public static TimeAttackStage? GetTimeAttackData(RaceWorldMap? map) => map?.timeAttackStageList?.FirstOrDefault();
    public bool IsSaveRecord(int stage_id) => MasterDataHolder.RaceWorldStage?.GetWorldStage(stage_id)?.isSaveRecord == 1;
}
