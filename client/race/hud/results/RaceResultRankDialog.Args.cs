namespace Tavrin.Client.Race;

public sealed partial class RaceResultRankDialog
{
    public sealed class SceneArgs
    {
        /// <summary>First to third place.</summary>
        public RankData.Rank ResultRank;
        public bool IsMyBest;
        public Action? OnFinished;
    }
}
