/*
 * Holds what the new record dialog is opened with: the kind of record, rankings before and after
 * the run, and what to call at the end.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

public sealed partial class RaceResultNewRecordDialog
{
    /// <summary>
    /// The values are bits, so All (3) is 1 | 2 and both announcements play.
    /// </summary>
    [Flags]
    public enum NewRecordType
    {
        None = 0,
        MyBestRecord = 1,
        CourseRecord = 2,
        All = 3,
    }

    public sealed class SceneArgs
    {
        public NewRecordType NewRecordType = NewRecordType.MyBestRecord;

        /// <summary>The best of this season: an older one may be better.</summary>
        public bool IsOfSeason;
        /// <summary>
        /// Used only when both are set; otherwise the battle lists below are taken.
        /// </summary>
        public List<TeamRanking>? BeforeTeamRankingList,
            AfterTeamRankingList;
        public List<TeamBattleHijackRaceResultRanking>? BeforeTeamBattleHijackResultRankingList,
            AfterTeamBattleHijackResultRankingList;
        public string RaceName = "";
        public ITeamRanking? MenuTeamManager;
        public Action? OnFinished;
    }
}
