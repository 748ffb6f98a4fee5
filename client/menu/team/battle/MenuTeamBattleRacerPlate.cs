using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A team's best time on a course of the battle, and who drove it.</summary>
public sealed class MenuTeamBattleRacerPlate : Component
{
    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Image m_emblem = null!;

    [SceneData]
    private UIImageContainer m_image_rank = null!;

    [SceneData]
    private Label m_text_racer_name = null!,
        m_text_rank = null!,
        m_text_point = null!,
        m_text_time = null!;

    [SceneData]
    private ButtonEx m_button_detail = null!;
    private Action? m_on_detail;

    /// <param name="on_detail">Gets the round, the profile and the team.</param>
    public void ChangeInfo(int round_id, TeamBattleHijackRoundRankingDetail line, Action<int, string, int> on_detail)
    {
        m_on_detail = () => on_detail(round_id, line.profileId, line.userTeamId);
        m_animator.Play(
            UserDataHolder.UserInfo is { HasBody: true } user && line.profileId == user.Body.profileId
                ? "MenuTeamBattleRacerPlate_On"
                : "MenuTeamBattleRacerPlate_Off"
        );
        MenuTeamManager.InstantiateTeamEmblem(m_emblem, line.emblem, line.shortName, TeamEmblemPlate.EmblemSize.Normal);
        m_text_racer_name.Text = line.userName;
        bool counts = line.point > 0, // of a team only the best time on a course does; the player sees his own all the same
            has_picture = counts && line.rank <= m_image_rank.Count;
        m_image_rank.GameObject.SetActive(has_picture);
        m_image_rank.Index = line.rank - 1;
        m_text_rank.ShowText(counts && !has_picture ? TextTable.GetText("TEXT_ID_RANK_TH", line.rank) : "");
        m_text_point.Text = counts
            ? TextTable.GetText("TEXT_ID_TEAM_BATTLE_POINT", line.point.ToCommaString())
            : TextTable.GetText("TEXT_ID_UI_BATTLE_SPARE_TIME");
        m_text_time.Text = RaceUtility.RaceTimeToString(line.bestTime);
        m_button_detail.GameObject.SetActive(line.profileId.Length > 0);
    }

    public void OnClickedButtonDetail()
    {
        m_on_detail?.Invoke();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
