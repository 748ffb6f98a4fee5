using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>The ranking of a team's course or battle, in which a new record may climb. The menu has it.</summary>
public interface ITeamRanking
{
    List<TeamRanking>? TeamCourseRankingList { get; set; }
    List<TeamBattleHijackRaceResultRanking>? TeamBattleHijackRaceResultRankingList { get; set; }
    void OpenTeamCourseRankingList(string title, Action? on_finished, int new_rank, int old_rank, bool is_team_emblem);

    /// <summary>Shows it again when it stood behind a racer's card.</summary>
    void ActiveTeamCourseRankingListDialog();
}
