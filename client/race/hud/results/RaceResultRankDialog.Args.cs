namespace Tavrin.Client.Race;

public sealed partial class RaceResultRankDialog
{
    public sealed class SceneArgs
    {
        /// <summary>First to third place.</summary>
        public RankData.Rank ResultRank;

        /// <summary>Nobody came in behind: that is told, but not celebrated.</summary>
        public bool IsLast;
        public bool IsMyBest;

        /// <summary>The best time of all racers, not only the own one.</summary>
        public bool IsCourseRecord;
        public Action? OnFinished;
    }
}
