/*
 * Carries one practice run from its caller to the result screen, which reads it as the first scene
 * argument and builds a fresh instance when none is given, so the defaults here have to describe a
 * run without laps, finish, best time or advice.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

public sealed partial class RacePracticeResultHUD
{
    public sealed class SceneArgs
    {
        public string RaceName = "";

        /// <summary>Milliseconds; -1 for laps that weren't finished.</summary>
        public List<long> LapTimes = [];

        /// <summary>Milliseconds; -1 when the run didn't finish.</summary>
        public int TotalTime = -1;

        /// <summary>The own best time before this run; -1 = none.</summary>
        public int CurrentCourseRecord = -1;
        public bool IsNewRecord;
        public List<RankData> ResultList = [];
        public RaceManager? Manager;
        public CourseSpeedMap? AnalyzeData;
        public RaceSceneArgs.Type RaceSceneType;

        /// <summary>Not 0: what went wrong.</summary>
        public int RaceResultAdviceTriggerId;
        /// <summary>
        /// Copied onto the own rows of ResultList when the screen opens, replacing whatever speeds
        /// those rows held.
        /// </summary>
        public float MaxSpeed,
            AverageSpeed;
        public List<RaceResultAdviceHintsTipsUrl>? RaceResultAdviceHintsTipsUrl;
        public List<AwakeningSkillActivation>? ActivatedAwakeningSkills;
        public bool DisableRegisterBestMachine = true;
        public long UgcIdForBestMachineRegister;
        public List<MachineSetting>? SettingList;
        public RaceUtility.Result.ResultBgmType ResultBgmType = RaceUtility.Result.ResultBgmType.ResultNormal;
    }
}
