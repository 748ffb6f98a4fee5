using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

public sealed partial class RaceTeamCourseTimeAttackResultHUD
{
    public sealed class SceneArgs
    {
        public string RaceName = "";

        /// <summary>Milliseconds; -1 for laps that weren't finished.</summary>
        public List<long> LapTimeList = [];
        public long TotalTime = -1;
        public List<TeamRanking> BeforeTeamRankingList = [],
            AfterTeamRankingList = [];
        public List<TeamBattleHijackRaceResultRanking> BeforeTeamBattleHijackRaceResultRanking = [],
            AfterTeamBattleHijackRaceResultRanking = [];
        public bool IsNewCourseRecord,
            IsNewMyBsetRecord;

        /// <summary>How many laps are listed.</summary>
        public int LaneNum = 3;
        public List<RankData> ResultList = [];
        public RaceManager? Manager;
        public Action<ButtonExSE>? OnClickedButtonRaceResultPostToTeamBBS;
        public bool IsRaceResultPostedToBBS,
            IsPostToTeamBSS;

        /// <summary>Team battle: this run and the last that was saved, in milliseconds; 0 = none.</summary>
        public int ThisTimeRecord,
            LastTimeRecord;

        /// <summary>Team battle: the player decides whether to save this run.</summary>
        public bool IsManualSave;
        public int RaceResultAdviceTriggerId;
        public float MaxSpeed,
            AverageSpeed;
        public List<RaceResultAdviceHintsTipsUrl> RaceResultAdviceHintsTipsUrlList = [];
        public List<AwakeningSkillActivation> ActivatedAwakeningSkills = [];
        public CourseSpeedMap? AnalyzeData;
        public int GetTeamPoint;
        public RaceUtility.Result.ResultBgmType ResultBgmType = RaceUtility.Result.ResultBgmType.ResultNormal;
    }
}
