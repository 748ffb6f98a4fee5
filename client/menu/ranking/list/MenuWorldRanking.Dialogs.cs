/*
 * Opens what lies over the ranking list, using the answers and rows that the other parts of the
 * class hold. Rewards are requested on the first click from the source that the screen was opened
 * with, then kept in two fields for later clicks. The leader's parts come from the world ranking's
 * stored answer and need no request. Cards and invitations start from the profile id that a row's
 * plate passes back.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What opens over the list: the rewards, the leader's parts, a racer's card, an invitation.
public sealed partial class MenuWorldRanking
{
    private const string REWARD_TITLE = "TEXT_ID_WORLD_TIME_ATTACK_REWARD_TITLE";

    /// <summary>
    /// Null until rewards have come; a refusal leaves it null, so the next click asks again.
    /// </summary>
    private List<RangeRewardItem>? m_reward_list;
    private List<SimpleItem>? m_hold_reward_list;

    private void OnClickedButtonReward()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_reward_list is not null)
            openRewardDialog();
        else if (SeasonManager is { } season)
            season.RequestSeasonNationarlRewardList(_ => Take(season.SeasonNationalRankingRewardList?.rewardItemList, held: null));
        else if (StationRace is { } race)
            UgcUtility.RequestUgcTimeAttackRankingRemunerationContent(race.ugcId, (_, answer) =>
                Take(answer?.rewardItemList, answer?.holdRewardItemList)
            );
        else if (MenuWorldManager.GetTimeAttackData(WorldManager?.SelectMapData) is { } attack)
            WorldManager!.RequestTimeAttackRankingRemunerationContent(attack.raceWorldStageId, ranges => Take(ranges, held: null));

        // The answer is kept even if the screen has gone meanwhile, but a dialog opens only over a
        // living screen.
        void Take(List<RangeRewardItem>? ranges, List<SimpleItem>? held)
        {
            m_reward_list = ranges;
            m_hold_reward_list = held;
            if (ranges is not null && !IsDestroyed) // a refusal has been told
                openRewardDialog();
        }
    }

    /// <summary>
    /// A season's name and period come with its reward list; the other kinds reuse the two texts
    /// already shown above the rows.
    /// </summary>
    private void openRewardDialog()
    {
        (string name, string period) = SeasonManager?.SeasonNationalRankingRewardList is { } season
            ? (TextTable.GetText(season.name), MenuUtility.GetTextPeriod(season.firstAt, season.lastAt))
            : (m_text_title.Text, m_text_info.Text);
        int higher_rank = m_ranking_type == RankingType.World ? MenuWorldManager.HigherRankDefault : 0;
        MenuWorldRankingDialog.Instantiate(
            new MenuWorldRankingDialog.Arg(REWARD_TITLE, name, period, m_reward_list, higher_rank, m_hold_reward_list)
        );
    }

    public void OnClickedButton1StSetting()
    {
        // The world ranking's answer is the one kind with these parts; with another kind, or
        // without parts, the click does nothing and makes no sound.
        if (Response is not ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank { topRankParts: { } parts })
            return;
        List<GameObject?> plates = parts.ConvertAll(static part =>
            QivPlate
                .Instantiate(new QivPlate.Arg(part.partsId, part.rarity, customize_level: -1, position_id: 0, static _ => { }))
                ?.GameObject
        );
        MenuUtility.InstantiateSelectPlateList(
            "TEXT_ID_WORLD_TIME_ATTACK_RANKING_1ST_SETTING",
            plates,
            "TEXT_ID_OK",
            on_main: null,
            text_sub: "",
            on_sub: null,
            list_type: ScrollList.SizeType.Large
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    internal static void onClickedRacerDetail(string profile_id)
    {
        // Rows of teams carry an empty id, for there is no single racer whose card could open.
        if (profile_id.Length > 0)
            MenuProfileCard.OpenSceneAnotherProfile(
                manager: null,
                profile_id,
                invisible_user_cup_entry_button: false,
                add_header_scene: true,
                invisible_machine_detail_button: true
            );
    }

    private void OnClickInvite(string profile_id)
    {
        // The row is looked up again by its id, since the list may have changed after the plate
        // was drawn. No end is passed, as the invitation redraws the rows itself.
        if (ShownRows?.Find(row => row.ProfileId == profile_id) is not { } invited)
            return;
        rankingInvite.ShowInviteFromMenuTeamBattelRankingPlate(
            profile_id,
            new MenuTeamBattleRankingPlate.Arg { Ranking = invited.Ranking, HigherRank = MenuWorldManager.HigherRankDefault },
            end: null
        );
    }
}
