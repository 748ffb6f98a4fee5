using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What the player has won for the team since the last visit, and what that brings.
public sealed partial class MenuTeamTop
{
    private void ShowPoints(int points) =>
        m_text_team_point.Text = m_manager.IsOpenTeamPointSeason
            ? points.ToCommaString()
            : TextTable.GetText("TEXT_ID_TEAM_POINT_NO_SEASON_01");

    private void TeamPointLottery(Action on_finished)
    {
        if (m_manager.GetTeamPoint > 0)
            TeamLotteryPointDialog.Instantiate(
                new TeamLotteryPointDialog.Arg(m_manager.GetTeamPoint, m_manager.TeamInfo),
                () =>
                {
                    if (m_manager.IsReceivableTeamPointReward)
                        m_manager.RequestTeamRewardResult((_, response) => TeamPointReward(response));
                    on_finished();
                },
                () => ShowPoints(m_manager.SeasonTeamPoint)
            );
        else if (m_manager.IsReceivableTeamPointReward)
            m_manager.RequestTeamRewardResult(
                (_, response) =>
                {
                    TeamPointReward(response);
                    on_finished();
                }
            );
        else
            on_finished();
    }

    private static void TeamPointReward(ApiTavrinResponseTeamPointReceiveReward? response)
    {
        List<SimpleItem> items = [.. (response?.teamPointRewardList ?? []).SelectMany(static step => step.rewardList)];
        if (items.Count > 0)
            MenuUtility.InstantiateRewardList(
                items,
                on_ok_button: null,
                SelectDialog.DialogType.Reward,
                message: "TEXT_ID_ACCEPT_REWARD",
                title: "TEXT_ID_UI_REWARD_TEAM"
            );
    }
}
