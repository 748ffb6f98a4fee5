namespace Tavrin.Client.Race;

public sealed partial class RaceInRaceHUD
{
    /// <summary>Which music goes with the race.</summary>
    public enum SoundType
    {
        Normal_PVP,
        Practice,
        Event_Qualify,
        Event_Final,
        World_Race,
        World_Boss,
        Test_Run,
        Team_Battle,
        Gekisou_Battle,
        Selected_BGM,
        Official_Cup,
    }

    public sealed class SceneArgs
    {
        public string RaceName = "";

        /// <summary>One for each lane. The display keeps and updates them.</summary>
        public List<RankData> StartList = [];
        public int LapCount = 1;

        /// <summary>Milliseconds; only in a time attack.</summary>
        public long[]? LapTimes;
        public bool IsTimeAttack,
            IsNoOrderPlate,
            IsNoLive;
        public SoundType PlaySoundType;
        public int WorldBGMOffset;

        /// <summary>The lap with the climax camera, 1 to 5.</summary>
        public int ClimaxLap = 5;
        public RaceManager? Manager;
        public FadeTrigger? FadeTrigger;
        public Action? OnFinished;

        /// <summary>Why a lane retires, as far as the server has told it by then.</summary>
        public Func<int, int>? RetireReasonOf;
        public bool ForPvpRaceSkip;
        public VoiceType VoiceType;

        /// <summary>Below 1 = none.</summary>
        public short SpecialMoveCutinNo;
        public int SelectedBGM;
    }
}
