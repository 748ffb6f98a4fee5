using Tavrin.Client.Shell;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The player's team as races see it.</summary>
public sealed partial class MenuTeamManager
{
    private bool m_is_posting;

    public List<TeamRanking>? TeamCourseRankingList { get; set; }
    public List<TeamBattleHijackRaceResultRanking>? TeamBattleHijackRaceResultRankingList { get; set; }

    /// <summary>Brings an open ranking back to the front.</summary>
    public void ActiveTeamCourseRankingListDialog() { }

    /// <summary>The team's ranking on a course, and how the own place has moved.</summary>
    public void OpenTeamCourseRankingList(string title, Action on_finished, int new_rank, int old_rank, bool is_emblem) => on_finished();

    /// <summary>Puts a run on the team's board. One at a time.</summary>
    public void RequestTeamRecordPost(SceneObject scene, long race_entry_id, Action<bool> on_received)
    {
        if (m_is_posting) { on_received(false); return; }
        m_is_posting = true;
        var connection = scene.HTTPRequest<ApiTavrinResponseChatTeamRecordPost>("chat/team/recordPost", new ApiTavrinRequestChatTeamRecordPost { raceEntryId = race_entry_id });
        connection.OnSuccess.AddListener(_ => Answer(true));
        connection.OnError.AddListener(_ => Answer(false));

        void Answer(bool is_posted)
        {
            m_is_posting = false;
            on_received(is_posted);
        }
    }
}
