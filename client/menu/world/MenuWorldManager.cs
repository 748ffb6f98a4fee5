using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the server has told about the world's maps, and what the player has chosen there; handed from screen to screen.</summary>
public sealed partial class MenuWorldManager
{
    public const int SkipThicketMax = MenuWorldDialog.SkipThicketMax,
        HigherRankDefault = 10;
    public static readonly int ItemIdSkipThicket = 51100300;

    /// <summary>One stage of a series that was run through.</summary>
    public sealed class ContinuousResultInfo
    {
        public ApiTavrinResponseRacePreResult? PreResult { get; set; }
        public ApiTavrinResponseRaceResultInfo? ResultInfo { get; set; }
    }

    public SceneObject? SceneObject { get; set; }

    /// <summary>The last refresh was refused: the next screen asks again.</summary>
    public bool IsOutOfDate { get; private set; }
    public List<RaceWorldMap>? MapList { get; set; }
    public List<RaceWorldStage>? StageList { get; set; }
    public List<RaceWorldContinuousStage>? ContinuousStageList { get; set; }
    public List<RaceWorldBuffEvent>? BuffEventList { get; set; }

    public RaceWorldMap? SelectMapData { get; set; }
    public List<RaceWorldStageMaster>? SelectMapStageMaster { get; set; }
    public List<RaceWorldMapChallengeMaster>? SelectMapChallengeMaster { get; set; }
    public RaceWorldStage? SelectStageData { get; set; }

    /// <summary>Never set together with an ordinary stage.</summary>
    public RaceWorldContinuousStage? SelectContinuousStageData { get; set; }
    public Course? SelectStageCourse { get; set; }
    public List<RaceRegulationDetail>? SelectStagePartsRegulationList { get; set; }
    public List<RaceRegulationEffect>? SelectStageEffectRegulationList { get; set; }
    public List<RaceWorldStageChallengeMaster>? SelectStageChallengeMaster { get; set; }
    public List<RaceWorldStageLevelMaster>? SelectStageLevelMaster { get; set; }
    public RaceResultAdviceHintsTipsUrl? SelectStageAdviceData { get; set; }
    private int m_select_stage_level;

    // As things stood before the last race.
    public List<RaceWorldMap>? PrevRaceMapDataList { get; set; }
    public List<RaceWorldStage>? PrevRaceStageDataList { get; set; }
    public int PrevRaceStageId { get; set; }
    public int PrevRaceStageLevel { get; set; }

    public PrevSceneInfo? SelectPrevSceneInfo { get; set; }
    public long ContinuousLimitedRetireTime { get; set; }

    /// <summary>Times of a whole series that bring more, the slowest first.</summary>
    public List<int> SeriesPrizeTimes { get; private set; } = [];
    public List<ContinuousResultInfo>? ContinuousResultInfoList { get; set; }
    public MenuMissionManager? MissionManager { get; set; }

    public static MenuWorldManager GetInstance() => new();

    /// <summary>The races of this map are run one after the other.</summary>
    public bool IsContinuousLimited => SelectMapData?.worldType == Protocol.Definitions.World.WORLD_TYPE_CONTINUOUS_LIMITED;

    /// <summary>Until the player picks another one, the next level to clear.</summary>
    public int SelectStageLevel
    {
        get =>
            m_select_stage_level != 0 ? m_select_stage_level
            : SelectContinuousStageData is not null ? Protocol.Definitions.World.CONTINUOUS_STAGE_LEVEL
            : DefaultLevel(SelectStageData);
        set => m_select_stage_level = value == DefaultLevel(SelectStageData) ? 0 : value;
    }

    /// <summary>The stage for which automatic play was switched on, until it has been raced.</summary>
    public int AutoPlayStageId { get; set; }

    /// <summary>A power battery was chosen for the last entry. Races that begin without the choice of a machine go without one.</summary>
    public bool HasTakenBattery { get; set; }

    private static int DefaultLevel(RaceWorldStage? stage) => stage is null ? 0 : Math.Min(stage.level, GetClearStageLevelMax(stage) + 1);

    public void SetSelectMap(RaceWorldMap? map)
    {
        ClearSelectStage();
        StageList = null;
        ContinuousStageList = null;
        if (SelectMapData is { missionCampaignId: > 0 } before)
            MissionManager?.RemoveMission(before.missionCampaignId);
        if (map is null)
        {
            SelectMapStageMaster = null;
            SelectMapChallengeMaster = null;
        }
        else if (SelectMapData?.raceWorldMapId != map.raceWorldMapId)
        {
            SelectMapStageMaster = GetMapStageMaster(map.raceWorldMapId);
            SelectMapChallengeMaster = GetMapChallengeMaster(map.raceWorldMapId);
        }
        SelectMapData = map;
    }

    public void SetSelectStage(int stage_id, int level)
    {
        if (stage_id > 0 && StageList is not null)
            SetSelectStage(StageList.Find(stage => stage.raceWorldStageId == stage_id), level);
        else if (stage_id > 0 && ContinuousStageList is not null)
            SetSelectStage(ContinuousStageList.Find(stage => stage.raceWorldStageId == stage_id));
        else
            ClearSelectStage();
    }

    public void SetSelectStage(RaceWorldStage? stage, int level)
    {
        if (stage is null)
        {
            ClearSelectStage();
            return;
        }
        if (SelectStageData?.raceWorldStageId != stage.raceWorldStageId)
        {
            ForgetStage();
            SelectStageChallengeMaster = GetStageChallengeMaster(stage.raceWorldStageId);
            SelectStageLevelMaster = GetStageLevelMaster(stage.raceWorldStageId, 0);
        }
        SelectStageData = stage;
        SelectStageLevel = level;
        ContinuousStageList = null;
        SelectContinuousStageData = null;
    }

    public void SetSelectStage(RaceWorldContinuousStage? stage)
    {
        if (stage is null)
        {
            ClearSelectStage();
            return;
        }
        if (SelectContinuousStageData?.raceWorldStageId != stage.raceWorldStageId)
        {
            ForgetStage();
            SelectStageCourse = stage.course;
            if (GetLastContinuousStageData() is { } last)
            {
                SelectStageChallengeMaster = GetStageChallengeMaster(last.raceWorldStageId);
                SelectStageLevelMaster = GetStageLevelMaster(last.raceWorldStageId, 0);
            }
            m_select_stage_level = 0;
        }
        StageList = null;
        SelectStageData = null;
        SelectStageAdviceData = null;
        SelectContinuousStageData = stage;
    }

    public void ClearSelectStage()
    {
        ForgetStage();
        SelectStageData = null;
        SelectContinuousStageData = null;
        ContinuousResultInfoList = null;
        SelectStageChallengeMaster = null;
        SelectStageLevelMaster = null;
        m_select_stage_level = 0;
    }

    /// <summary>What was fetched for one stage is of no use for another.</summary>
    private void ForgetStage() =>
        (SelectStageCourse, SelectStagePartsRegulationList, SelectStageEffectRegulationList, SelectStageAdviceData) = (
            null,
            null,
            null,
            null
        );
}
