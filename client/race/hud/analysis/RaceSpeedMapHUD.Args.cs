using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

public sealed partial class RaceSpeedMapHUD
{
    /// <summary>Which of the views can be reached.</summary>
    public enum AnalyzeDispContent
    {
        All,
        Time_Awake_Damage_Only,
        Awake_Damage_Only,
        Awake_Only,
    }

    public sealed class SceneArgs
    {
        /// <summary>Borrowed for the pictures and put back.</summary>
        public Camera? RenderCamera;
        public Course? CourseObject;
        public CourseSpeedMap? SpeedMapData;

        /// <summary>Whom the own run can be compared with.</summary>
        public byte[] TargetLaneNoList = [];
        public int InitialIndex;
        public List<RankData>? RankDataList;
        public Action? OnClose;
        public AnalyzeDispContent DispContent;
        public List<AwakeningSkillActivation>? ActivatedAwakeningSkills;
    }
}
