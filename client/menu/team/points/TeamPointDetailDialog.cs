/*
 * Shows how far the team is on the way to its next reward step. OpenDetailDialog reads the season
 * from the manager, picks the step and packs both into an Arg, which Instantiate passes to Setup
 * for drawing. The Arg is kept because the icon shows only the first reward, while a tap on it
 * lists them all.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The team's points of the season, and what the next step brings.</summary>
public sealed class TeamPointDetailDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/Team/TeamPointDetailDialog";

    /// <param name="NextTeamPoint">0 when every step is reached.</param>
    public sealed record Arg(
        int CurrentTeamPoint,
        int NextTeamPoint,
        int TotalTeamPoint,
        List<SimpleItem>? Items,
        long seasonFirstAt,
        long seasonLastAt
    );

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_current_team_point = null!,
        m_text_next_team_point = null!,
        m_text_total_team_point = null!,
        m_text_team_point_season = null!;

    [SceneData]
    private IconParts m_icon_item = null!;

    [SceneData]
    private GameObject m_go_no_reward = null!,
        m_go_next_reward = null!;

    [SceneData]
    private Image m_gauge = null!;
    private Arg m_arg = null!;

    public static void OpenDetailDialog(MenuTeamManager manager)
    {
        // Must come before TeamPointSeason is read below, which is taken as not null once the
        // season is open.
        if (!manager.IsOpenTeamPointSeason)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAM_POINT_NO_SEASON_02");
            return;
        }
        TeamPointSeason season = manager.TeamPointSeason!;
        // Takes the first step in list order that needs more than the team has, so it is the
        // nearest only if the list ascends. A step that needs exactly the present points counts as
        // reached. Null when none is left.
        TeamPointReward? next = season.teamPointRewardList.Find(step => step.needTeamPoint > manager.SeasonTeamPoint);
        Instantiate(
            new Arg(
                manager.SeasonTeamPoint,
                next?.needTeamPoint ?? 0,
                manager.TotalTeamPoint,
                next?.rewardList,
                season.firstAt,
                season.lastAt
            )
        );
    }

    public static TeamPointDetailDialog? Instantiate(Arg arg)
    {
        TeamPointDetailDialog? made = OwnDialog.Open<TeamPointDetailDialog>(TEMPLATE_PATH);
        made?.Setup(arg);
        return made;
    }

    private void Setup(Arg arg)
    {
        m_arg = arg;
        m_text_team_point_season.Text = MenuUtility.GetTextPeriod(arg.seasonFirstAt, arg.seasonLastAt);
        m_text_current_team_point.Text = Points(arg.CurrentTeamPoint);
        // What is still missing, not the step's total: with 1200 points and a step at 2000 it
        // reads 800 pt.
        m_text_next_team_point.Text = arg.NextTeamPoint < 1 ? "" : Points(arg.NextTeamPoint - arg.CurrentTeamPoint);
        m_text_total_team_point.Text = Points(arg.TotalTeamPoint);
        // The cast comes before the division, which would otherwise be done in whole numbers and
        // give 0 below the step; 1200 of 2000 fills 0.6. With no next step the gauge is full and
        // nothing is divided by 0.
        m_gauge.FillAmount = arg.NextTeamPoint < 1 ? 1 : (float)arg.CurrentTeamPoint / arg.NextTeamPoint;
        // A null list and an empty one both end in the no-reward view, and so does a season with
        // every step reached.
        SimpleItem? first = arg.Items?.FirstOrDefault();
        m_go_next_reward.SetActive(first is not null);
        m_go_no_reward.SetActive(first is null);
        if (first is not null)
            MenuUtility.SetupIcon(
                m_icon_item,
                MenuUtility.ItemIconType.Text,
                instance_id: 0,
                first.itemId,
                first.rarity,
                pit: -1,
                MenuUtility.CountText(first.quantity),
                is_checked: false,
                is_active: true,
                _ => ShowRewards()
            );

        static string Points(int points) => $"{points:#,0} pt";
    }

    /// <summary>
    /// Reached only through the icon, which Setup wires up when Items has a first entry, so Items
    /// isn't null here. The spread hands over a new collection instead of the season's own list.
    /// </summary>
    private void ShowRewards() =>
        MenuUtility.InstantiateConfirmItemList(
            "TEXT_ID_REWARD_DETAIL",
            [.. m_arg.Items!],
            "TEXT_ID_OK",
            on_main: null,
            text_close: "",
            on_close: null
        );

    public void OnClickedButtonClose() => this.CloseDialog(m_animator);
}
