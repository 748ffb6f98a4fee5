/*
 * Shows the season's points and, on a visit, tells the player of new points and rewards.
 * TeamPointLottery chooses between the point dialog, a bare reward request and going on at once;
 * each way ends in on_finished, from which MenuTeamTop starts the chat. The points still to be
 * told lie in the shared manager and are set to 0 through the dialog's second callback.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What the player has won for the team since the last visit, and what that brings.
public sealed partial class MenuTeamTop
{
    /// <summary>Without what still lies in the box. A season that ends meanwhile takes its points with it.</summary>
    private void ShowPoints() =>
        m_text_team_point.Text = m_manager.IsOpenTeamPointSeason
            ? Math.Max(m_manager.SeasonTeamPoint - m_manager.GetTeamPoint, 0).ToCommaString()
            : TextTable.GetText("TEXT_ID_TEAM_POINT_NO_SEASON_01");

    private void TeamPointLottery(Action on_finished)
    {
        if (m_manager.GetTeamPoint > 0)
            TeamLotteryPointDialog.Instantiate(
                new TeamLotteryPointDialog.Arg(m_manager.GetTeamPoint, m_manager.TeamInfo),
                () =>
                {
                    // The request is only sent here; on_finished does not wait for its answer,
                    // unlike in the branch without new points.
                    if (m_manager.IsReceivableTeamPointReward)
                        m_manager.RequestTeamRewardResult((_, response) => TeamPointReward(response));
                    on_finished();
                },
                () =>
                {
                    m_manager.GetTeamPoint = 0;
                    ShowPoints();
                }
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
        // A failed answer counts as an empty list, so no reward window opens for it. The rewards
        // of several steps are joined into one window.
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
