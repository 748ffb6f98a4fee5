/*
 * Draws all that surrounds the rows of a ranking, and the rows themselves. updateView sets what
 * depends on the kind of ranking, then goes by the type of the stored answer to fill in title,
 * period, the player's own plate and extra lines. Each of its cases passes through Show, which
 * also connects the list, hands the row ids to the invitation and chooses the text for an empty
 * list. The list calls refreshLine for a line it needs, and that reads the rows and invite mode as
 * they are at that moment.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What each kind of ranking says above its rows.
public sealed partial class MenuWorldRanking
{
    /// <summary>
    /// The eventStatus at which ThresholdLine gives the time as final.
    /// </summary>
    private const int EVENT_COUNTED = 3;

    [SceneData]
    private Label m_text_title = null!,
        m_text_info = null!,
        m_text_record = null!;

    [SceneData]
    private GameObject m_obj_ranking_data = null!,
        m_obj_season_data = null!,
        m_1st_setting_button = null!;

    [SceneData]
    private TextTableText m_text_caution = null!,
        m_obj_no_data = null!;

    [SceneData]
    private Label m_text_ranking_caution = null!;

    [SceneData]
    private UIImageContainer m_banner = null!;

    [SceneData]
    private GameObject m_parent_season_cup_class_layout = null!;

    [SceneData]
    private RectTransform m_parent_class = null!;

    [SceneData]
    private Label m_text_up_num = null!,
        m_text_down_num = null!;

    [SceneData]
    private MenuTeamBattleRankingPlate m_obj_own_plate = null!;

    /// <summary>
    /// Null until the ranking on show has had an answer; updateView then takes its default case.
    /// </summary>
    private ApiTavrinResponse? Response => m_result_response.GetValueOrDefault(m_ranking_type);
    private string WorldPeriod =>
        MenuUtility.GetTextPeriod(
            MenuWorldManager.GetUnixtimeOpened(WorldManager?.SelectMapData),
            MenuWorldManager.GetUnixtimeClosed(WorldManager?.SelectMapData)
        );

    /// <summary>
    /// While the user's data is missing, the id to compare with is null, so even a row with an
    /// empty id does not count as the player's own.
    /// </summary>
    private static bool IsOwn(Row row) => row.ProfileId == UserDataHolder.UserInfo.Body?.profileId;

    private void updateView()
    {
        m_banner.Index = IsOfSeason ? 1 : 0;
        m_obj_ranking_data.SetActive(!IsOfSeason);
        m_obj_season_data.SetActive(IsOfSeason);
        // Hidden for every kind first; ShowClass shows it again if it has a line to tell.
        m_parent_season_cup_class_layout.SetActive(false);
        m_text_caution.text =
            m_ranking_type == RankingType.Class ? "TEXT_ID_SCORE_LEADER_RANKING_COUTION" : "TEXT_ID_SEASON_NATIONAL_RANKING_CAUTION";
        m_parent_tap_group.GameObject.SetActive(IsOfSeason);
        // The children of the group have to stand in the order of the tab enum's values, as their
        // index is compared with the chosen tab: that one gets image 0, the others 1.
        for (int tab = 0; tab < m_parent_tap_group.ChildCount; tab++)
            if (m_parent_tap_group.GetChild(tab).GetComponentInChildren<UIImageContainer>() is { } strip)
                strip.Index = tab == (int)m_pages.Tab ? 0 : 1;

        switch (Response)
        {
            case ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank world:
                Show(TextTable.GetText(world.eventTitle), WorldPeriod, world.ownTimeAttackRank, is_aggregating: false);
                m_text_record.ShowText(ThresholdLine(world));
                // Without parts the button stays hidden, so the list of the leader's parts cannot
                // open empty from it.
                m_1st_setting_button.SetActive(world.topRankParts is { Count: > 0 });
                break;
            case ApiTavrinResponseUgcTimeAttackRankingOverallRank station:
                ShowStation(station);
                break;
            case ApiTavrinResponseSeasonClassRankingList classes:
                Show(
                    TextTable.GetText(classes.name),
                    MenuRaceSelectSeasonCupTop.PeriodOf(classes.seasonDisplayNumber, classes.firstAt, classes.lastAt),
                    classes.ownRanking,
                    classes.isAggregating
                );
                ShowClass(classes);
                break;
            case ApiTavrinResponseSeasonNationalRankingList nation:
                Show(
                    TextTable.GetText(nation.name),
                    MenuRaceSelectSeasonCupTop.PeriodOf(nation.seasonDisplayNumber, nation.firstAt, nation.lastAt),
                    nation.ownRanking,
                    nation.isAggregating
                );
                break;
            default:
                // No answer is there, so title and period stay as they are, while the own plate
                // goes and the list gets its current count.
                Show(m_text_title.Text, m_text_info.Text, own: null, is_aggregating: false); // both rankings of a season have the same
                break;
        }
    }

    private void Show(string title, string info, object? own, bool is_aggregating)
    {
        m_text_title.Text = title;
        m_text_info.Text = info;
        // The handler is set before the count, so that lines drawn because of the new count can
        // already be filled.
        m_scroll_rect.OnUpdateItemAction = refreshLine;
        m_scroll_rect.ItemCount = ShownRows?.Count ?? 0;
        // An empty list is passed on as well, for it takes the key to invite out of the footer.
        rankingInvite.SetUserProfileIdListFromAttackRankList(ShownRows?.GetProfileIdList() ?? []);
        // The note on counting goes before the text of the pages and is shown even when there are
        // rows; an empty text hides the label.
        string instead = is_aggregating ? "TEXT_ID_AGGREGATING" : m_pages.TextInstead;
        m_obj_no_data.text = instead;
        m_obj_no_data.GameObject.SetActive(instead.Length > 0);
        m_obj_own_plate.GameObject.SetActive(own is not null);
        if (own is null)
            return;
        // OutOfRangeRank is set for a station's ranking alone, and while its finishing time has
        // not passed. With no race the comparison with null is false, which gives 0.
        m_obj_own_plate.SetArg(
            new MenuTeamBattleRankingPlate.Arg
            {
                Ranking = own,
                HigherRank = MenuWorldManager.HigherRankDefault,
                FlagOwn = true,
                // The result names the place, so its list does, too.
                OutOfRangeRank =
                    m_ranking_type == RankingType.UgcTimeAttack
                    && StationRace?.timeAttack.FirstOrDefault()?.finishAt >= TimeUtility.GetNowUnixTime()
                        ? UgcUtility.OutOfRangeRank
                        : 0,
            }
        );
    }

    private void refreshLine(int line_index, GameObject item)
    {
        // The list may ask for a line that the current rows no longer have; the item is then left
        // as it is.
        if (ShownRows?.ElementAtOrDefault(line_index) is not { } row)
            return;
        // Read once for the whole line. In invite mode the plate gets the key to invite and is
        // dark for a racer who cannot be invited; outside it no row is dark.
        bool is_inviting = rankingInvite.inviteModeFlg;
        item.GetComponent<MenuTeamBattleRankingPlate>()
            ?.SetArg(
                new MenuTeamBattleRankingPlate.Arg
                {
                    Ranking = row.Ranking,
                    HigherRank = MenuWorldManager.HigherRankDefault,
                    FlagOwn = IsOwn(row),
                    OnClickedButtonDetailRacer = onClickedRacerDetail,
                    DarkFlg = is_inviting && !rankingInvite.IsInvitable(row.ProfileId),
                    UseInviteButton = is_inviting,
                    OnClickedButtonInvite = OnClickInvite,
                }
            );
    }

    /// <summary>The time that the last place with a prize takes.</summary>
    private static string ThresholdLine(ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank ranking)
    {
        // A rank below 1 means that there is no such place, and the line stays empty.
        if (ranking.thresholdRank < 1)
            return "";
        string time = RaceUtility.RaceTimeToString(ranking.thresholdTime);
        // Checked before the timestamp, so a final result is shown as such even if no time of
        // counting came with it.
        if (ranking.eventStatus == EVENT_COUNTED)
            return TextTable.GetText("TEXT_ID_WORLD_TIME_ATTACK_RANKING_TIME_FINAL", ranking.thresholdRank, time);
        // Nothing has been counted yet, so the line names the place without a time.
        if (ranking.updateTimestamp == 0)
            return TextTable.GetText("TEXT_ID_WORLD_TIME_ATTACK_RANKING_TIME_DEFAULT", ranking.thresholdRank);
        // Shown in the player's local time: for a count at 14:05 and rank 100, the text gets 14
        // and 5 for the clock, then 100 and the time to beat.
        DateTime counted = TimeUtility.ConvertLocalFromUnixTime(ranking.updateTimestamp);
        return TextTable.GetText(
            "TEXT_ID_WORLD_TIME_ATTACK_RANKING_TIME",
            TextTable.GetText("TEXT_ID_HOUR_MINUTE", counted.Hour, counted.Minute),
            ranking.thresholdRank,
            time
        );
    }

    private void ShowStation(ApiTavrinResponseUgcTimeAttackRankingOverallRank ranking)
    {
        // Name, period and counts come from the first time attack of the race, not from the
        // answer, which gives the own rank here. Without one, these texts are empty.
        UgcTimeAttack? held = StationRace?.timeAttack.FirstOrDefault();
        Show(
            held?.name ?? "",
            held is null ? "" : MenuUtility.GetTextPeriod(held.startAt, held.finishAt),
            ranking.ownTimeAttackRank,
            is_aggregating: false
        );
        m_text_record.ShowText(
            held is null
                ? ""
                : string.Format(
                    "{0}: {1}   {2}: {3}",
                    TextTable.GetText("TEXT_ID_TIME_ATTACK_RESULT_PARTICIPANT"),
                    held.participant.ToCommaString(),
                    TextTable.GetText("TEXT_ID_TIME_ATTACK_RESULT_PLAY_COUNT"),
                    held.playCount.ToCommaString()
                )
        );
        m_text_ranking_caution.ShowText(TextTable.GetText("TEXT_ID_UGC_TIME_ATTACK_RANKING_CAUTION"));
        m_1st_setting_button.SetActive(false);
    }

    private void ShowClass(ApiTavrinResponseSeasonClassRankingList ranking)
    {
        (string up, string down) = GetTextClassRankingLine(
            ranking.ownRanking?.rank ?? 0,
            ranking.seasonClassLevelUp,
            ranking.rankingPromotedLine,
            ranking.rankingDemotedLine
        );
        // An empty first text means that there is neither a line to rise nor one to fall, so the
        // whole block stays hidden.
        m_parent_season_cup_class_layout.SetActive(up.Length > 0);
        m_text_up_num.ShowText(up);
        m_text_down_num.ShowText(down);
        // The view is drawn many times, but the picture of the class is added just while its
        // parent is empty; a second one would lie on top of it.
        if (m_parent_class.ChildCount == 0 && SeasonManager?.SeasonInfo?.classLevel is { } own)
            ClassLayout.Instantiate(new ClassLayout.Arg(own.image, m_parent_class));
    }

    /// <summary>Which places move up and down; for one who is in danger, or has no place yet, which ones keep the class.</summary>
    public static (string up, string down) GetTextClassRankingLine(int rank, int level_up, int promoted_line, int demoted_line)
    {
        // A line of 0 means that nobody falls from this class.
        bool can_fall = demoted_line >= 1;
        string or_better = TextTable.GetText("TEXT_ID_HIGHER_RANK");
        if (rank >= 1 && promoted_line != 0 && (!can_fall || demoted_line > rank))
        {
            string up =
                promoted_line.ToCommaString()
                + or_better
                + (level_up >= 2 ? TextTable.GetText("TEXT_ID_UI_CLASSES_UP", level_up) : TextTable.GetText("TEXT_ID_CLASS_UP"));
            return (
                up,
                can_fall
                    ? demoted_line.ToCommaString()
                        + TextTable.GetText("TEXT_ID_LOWER_RANK")
                        + TextTable.GetText("TEXT_ID_SEASON_DEMOTED_LINE")
                    : ""
            );
        }
        return (can_fall ? (demoted_line - 1).ToCommaString() + or_better + TextTable.GetText("TEXT_ID_MAINTAIN") : "", "");
    }
}
