using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

public sealed partial class RaceResultHUD
{
    public sealed class SceneArgs
    {
        public string RaceName = "";

        /// <summary>In the order of the screen.</summary>
        public List<RankData> ResultList = [];

        /// <summary>The machines of the rows.</summary>
        public List<MachineSetting>? SettingList;

        /// <summary>Of the machines by start lane, where no race stands behind the screen.</summary>
        public Dictionary<int, Texture?>? Pictures;
        public bool IsTutorial,
            IsPvEMode,
            IsNewRecord;

        /// <summary>A race of the past: nothing opens by itself.</summary>
        public bool IsLookedAtAgain;
        public RaceManager? Manager;
        public CourseSpeedMap? AnalyzeData;

        /// <summary>Milliseconds of each lap by start lane.</summary>
        public Dictionary<int, List<long>>? LaneLapList;
        public List<RaceResultAdviceHintsTipsUrl>? RaceResultAdviceHintsTipsUrlList;
        public IRaceBattle? PvpManager;
        public List<AwakeningSkillActivation>? ActivatedAwakeningSkills;
        public bool IsDisplaySoloAnalize,
            DisableRegisterBestMachine;
        public int CourseIdForBestMachineRegister;

        /// <summary>Not 0: the best machine is kept for this race of a station and not for the course.</summary>
        public long UgcIdForBestMachineRegister;
        public RaceUtility.Result.ResultBgmType ResultBgmType = RaceUtility.Result.ResultBgmType.ResultNormal;
    }
}
