/*
 * Plays the closing sequence of a user cup or of a team battle round, and whether a team manager
 * is present decides which of the two. ReadOpening stores the id and that manager, Ask fetches the
 * rewards or the round's result, and Setup starts the matching coroutine, or leaves if the battle
 * result is missing. Both coroutines share Announce for the place and Give for the reward lists,
 * and each step waits for the player or a motion before the next. They end by changing to another
 * screen.
 */
using System.Collections;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The end of a cup, or of a team battle's round: the place, how it came about, and the rewards.</summary>
[SceneBehaviour]
public sealed class MenuUserCupResultInfo : UserCupScreen
{
    /// <summary>
    /// TeamBattle is the one value that ChangeScene tests for; the others are handled as a user
    /// cup.
    /// </summary>
    public enum ResultType
    {
        Invalid = -1,
        UserCup,
        TeamBattle,
        Num,
    }

    /// <param name="Id">Of the cup, or of the round.</param>
    /// <param name="Teams">For a team battle's round.</param>
    private sealed record Ended(int Id, bool HasReward, MenuTeamManager? Teams) : Opening;

    private const int RANK_SOUND_DELAY_MSEC = 1650;

    /// <summary>The first places have motions of their own.</summary>
    private static readonly string[] s_state_endings = ["_1st", "_2nd", "_3rd"];

    [SceneData]
    private Celebration m_celebration = null!;

    [SceneData]
    private Animator m_anime_result1 = null!,
        m_anime_result2 = null!;

    [SceneData]
    private Label m_text_title = null!;

    /// <summary>In the announcement and in the summary; the last picture is for all other places.</summary>
    [SceneData]
    private UIImageContainer[] m_image_rank = [];

    [SceneData]
    private Label[] m_text_rank_outside = [],
        m_text_point = [];

    [SceneData]
    private Label m_text_race_count = null!,
        m_text_win_count = null!,
        m_text_lap = null!,
        m_text_rank = null!;

    private MenuTeamManager? m_team_manager;

    /// <summary>Of the cup, or of the round.</summary>
    private int m_id;
    /// <summary>
    /// When false, the reward lists are skipped, but the rest of the sequence still runs.
    /// </summary>
    private bool m_is_able_receive_reward;
    private ApiTavrinResponseUserCupReceiveReward? m_cup_reward;
    private TeamBattleHijackRoundResult? m_battle_reward;

    private protected override Footer.ChangeSelectInfo FooterInfo => new(Footer.TopModeButtonType.Invalid);

    /// <param name="manager">The user cups' or the teams', as the type says.</param>
    public static SceneRequest? ChangeScene(ResultType result_type, object manager, int user_cup_id, bool flag_reward = true) =>
        Change(
            SceneID.UserCupResultInfo,
            new Ended(user_cup_id, flag_reward, result_type == ResultType.TeamBattle ? manager as MenuTeamManager : null)
            {
                Manager = manager as MenuUserCupManager,
            }
        );

    private protected override void ReadOpening(Opening opening)
    {
        if (opening is not Ended ended)
            return;
        (m_id, m_is_able_receive_reward, m_team_manager) = ended;
        // ChangeScene passes a team manager apart from the screen's own Manager, so it is given
        // the scene object here.
        if (m_team_manager is not null)
            m_team_manager.SceneObject = m_scene_object;
    }

    private protected override void Ask(Needs needs) =>
        needs.Answer(
            (Action done) =>
            {
                // The answer is stored even when it is null, and done is called either way; Setup
                // and CloseCup then choose the way out.
                if (m_team_manager is null)
                    m_manager.RequestUserCupReceiveReward(m_id, reward =>
                    {
                        m_cup_reward = reward;
                        done();
                    });
                else
                    m_team_manager.RequestTeamBattleRoundResult(m_id, (_, result) =>
                    {
                        m_battle_reward = result;
                        done();
                    });
            }
        );

    protected override void Setup()
    {
        Show();
        if (m_team_manager is null)
            StartRoutine(CloseCup());
        else if (m_battle_reward is { } result)
            StartRoutine(CloseBattleRound(m_team_manager, result));
        else
            // Not to the battle: that would find the result still waiting and lead here again, without end.
            MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
    }

    private IEnumerator CloseCup()
    {
        // Without both an answer and its cup there is nothing to show.
        if (m_cup_reward is not { userCup: { } cup } reward)
        {
            // Not to its home: that would find the rewards still waiting and lead here again, without end.
            MenuUserCupEntryRaceList.ChangeScene(m_manager);
            yield break;
        }
        List<SimpleItem> for_place = ItemsOf(reward.rankingRewardList),
            for_points = ItemsOf(reward.winningPointRewardList);
        // Everything received is marked before the first yield, so this doesn't depend on the
        // player seeing the sequence through, nor on whether the reward lists are shown.
        for_place.Concat(for_points).Concat(reward.ownerRevenueList).ToList().ForEach(MenuUtility.SetDirtyForItem);
        UserDataHolder.UserInfo.SetDirty(); // a cup gives experience
        OpenResult.Begin(
            "TEXT_ID_UI_CUP_FINAL_RESULT",
            cup.isEntryTournament && reward.userCupEntry is { } raced ? OpenResult.PlaceIn(cup.name, raced.rank) : cup.name,
            [.. for_place, .. for_points, .. reward.ownerRevenueList]
        );

        m_text_title.Text = cup.name;
        SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_Result_Common_Number);
        yield return MenuUtility.Until(done =>
            m_celebration.Announce(
                new(cup.name, TextTable.GetText("TEXT_ID_UI_CUP_FINAL_RESULT"), TextTable.GetText("TEXT_ID_UI_CUP_RACERS", cup.entryCount)),
                done
            )
        );
        // Without an entry of his own, as with an owner who didn't race, the player skips the
        // place, the summary and the prizes, and goes straight to the owner's share.
        if (cup.isEntryTournament && reward.userCupEntry is { } own)
        {
            if (own.rank is 1 or 2)
                SoundUtility.PlayJingle(Jingle.Jingle_Edit_Cup_Result);
            // Eighth of 8 counts as last, but a lone entrant who is first of 1 does not.
            yield return Announce(own.rank, own.winningPoint, is_last: own.rank > 1 && own.rank >= cup.entryCount);
            ShowSummary(cup, own);
            yield return WaitForKey();
            // The heading comes from the last reward range. It is empty only when there are no
            // ranges, and then Give has no items to show either.
            yield return Give(
                for_place,
                reward.rankingRewardList.LastOrDefault() is { } range ? MenuUserCupManager.GetRewardRangeText(range) : ""
            );
            yield return Give(for_points, "TEXT_ID_UI_CUP_FOR_POINTS");
        }
        yield return Give(reward.ownerRevenueList, "TEXT_ID_ENTRY_HOME_OWNER_REWARD");
        if (IsBeyondTheDay(cup, reward))
            yield return MenuUtility.Until(done => MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_CUP_PRIZES_TAKEN", done));
        // Play switches its group on, so without this check a summary that was never shown would
        // appear just to move out.
        if (m_anime_result2.GameObject.ActiveSelf)
            yield return Play(m_anime_result2, "Result2_Out");
        OpenResult.End();
        MenuUserCupEntryTop.ChangeScene(m_manager, m_id);
    }

    private IEnumerator CloseBattleRound(MenuTeamManager team, TeamBattleHijackRoundResult result)
    {
        result.addItemList.ForEach(MenuUtility.SetDirtyForItem);
        // Whoever wins a round hasn't won the week's battle yet.
        m_text_title.Text = $"{TextTable.GetText("TEXT_ID_TEAM_BATTLE")}\u3000{TextTable.GetText("TEXT_ID_ROUND", result.roundNo)}";
        OpenResult.Begin(
            "TEXT_ID_TEAM_BATTLE",
            OpenResult.PlaceIn(MenuTeamManager.GetTextPeriodAndRound(result.periodNo, result.roundNo), result.rank),
            result.addItemList
        );
        // The jingle starts now and the place's sound follows after the delay, while Announce is
        // already running. The sound is counted on from the one for first place, so third place
        // adds 2; the three must stay next to each other in their enum.
        if (result.rank is >= 1 and <= 3)
        {
            SoundUtility.PlayJingle(Jingle.Jingle_Edit_Cup_Result);
            MenuUtility.WaitMilliSecond(RANK_SOUND_DELAY_MSEC, () =>
                SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_Result_1st + result.rank - 1)
            );
        }
        yield return Announce(result.rank, result.point);
        yield return Give(result.addItemList, "TEXT_ID_TEAM_BATTLE_REWARD_ROUND");
        OpenResult.End();
        // With a standing for the period, the ranking screen comes next; otherwise the battle's
        // phase screen.
        if (result.periodRanking.FirstOrDefault() is { } period)
            MenuRankingResult.ChangeScene(
                MenuRankingResult.RankingType.TeamBattle,
                team.TeamBattleHigherRank,
                team,
                flag_simple: true,
                period.rank,
                period.point
            );
        else
            MenuTeamBattlePhaseInfo.ChangeScene(team, flag_entry_effect: false);
    }

    /// <summary>Only so many cups a day pay. Without being told, a winner would look for his prize.</summary>
    private static bool IsBeyondTheDay(UserCup cup, ApiTavrinResponseUserCupReceiveReward reward)
    {
        if (cup.plan is not { } plan)
            return false;
        // Works out from the plan whether the player's place or points should have earned a prize.
        // Both ends of a range count, so a prize for places 2 to 3 includes third.
        bool has_prize =
            cup.entryCount > 1 // who was alone has beaten nobody
            && cup.GetMyEntry() is { } own
            && (
                plan.rankingRewardList.Exists(prize => prize.rangeStart <= own.rank && own.rank <= prize.rangeEnd)
                || plan.winningPointRewardList.Exists(prize => prize.rangeStart <= own.winningPoint && own.winningPoint <= prize.rangeEnd)
            );
        // The owner's share needs a plan that pays one and at least one guest.
        bool has_share = cup.isOwner && plan.revenueList.Count > 0 && MenuUserCupManager.CountGuests(cup) > 0;
        // True when something was due but nothing came. A single item in either prize list is
        // enough to rule out the prize half; the owner's share is judged by itself.
        return has_prize && reward is { rankingRewardList.Count: 0, winningPointRewardList.Count: 0 }
            || has_share && reward.ownerRevenueList.Count == 0;
    }

    private static List<SimpleItem> ItemsOf(List<UserCupReward> rewards) => [.. rewards.SelectMany(static reward => reward.rewardList)];

    private IEnumerator Announce(int rank, int points, bool is_last = false)
    {
        // Null for every place outside the first three, 0 and below included: rank 1 gives "_1st",
        // while 0 and 4 give null. Null then selects the picture after the three and, added to a
        // state's name, leaves the plain state.
        string? ending = s_state_endings.ElementAtOrDefault(rank - 1);
        foreach (UIImageContainer emblem in m_image_rank)
            emblem.Index = ending is null ? s_state_endings.Length : rank - 1;
        // The first three have their place in the picture, so the number stays empty. Seventh
        // shows "7", and a rank below 1 shows "--".
        foreach (Label number in m_text_rank_outside)
            number.ShowText(
                ending is not null ? ""
                : rank < 1 ? "--"
                : rank.ToString()
            );
        foreach (Label text in m_text_point)
            text.Text = MenuUserCupManager.GetPointText(points);
        // Last place is honoured as 0, though picture and motion still follow the rank: second of
        // 2 keeps the second place's picture.
        m_celebration.Honour(is_last ? 0 : rank);
        m_anime_result1.GameObject.SetActive(true);
        // Not waited for, so the player can confirm while the motion is still running. The way out
        // below is played to its end before the group is hidden.
        m_anime_result1.Play("Result1_In" + ending);
        yield return WaitForKey();
        yield return Play(m_anime_result1, "Result1_Out" + ending);
        m_anime_result1.GameObject.SetActive(false);
    }

    private void ShowSummary(UserCup cup, UserCupEntry own)
    {
        m_text_rank.Text = MenuUserCupManager.GetRankText(own.rank);
        m_text_race_count.Text = TextTable.GetText("TEXT_ID_COUNT", cup.roundMax);
        m_text_win_count.Text = TextTable.GetText("TEXT_ID_COUNT", own.rank1Count.ToCommaString());
        m_text_lap.Text = MenuUserCupManager.RaceTimeToString(own.bestRaceTime);
        m_anime_result2.GameObject.SetActive(true);
    }

    private IEnumerator WaitForKey()
    {
        // The footer's confirm key calls done, which lets the coroutine go on; afterwards the key
        // is taken away again so it can't be pressed during the next motion.
        yield return MenuUtility.Until(done =>
            Footer
                .GetFacade()
                ?.ChangeSelect(
                    new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Invalid) { text_execute = "TEXT_ID_OK", on_execute = done }
                )
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_footer.OrNull()?.ChangeSelect(FooterInfo);
    }

    private IEnumerator Give(List<SimpleItem> items, string message)
    {
        // Ends at once when there is nothing to give, so callers needn't check their lists.
        if (!m_is_able_receive_reward || items.Count == 0)
            yield break;
        yield return MenuUtility.Until(done =>
            MenuUtility.InstantiateRewardList(items, done, SelectDialog.DialogType.Reward, message: message)
        );
    }

    private static IEnumerator Play(Animator group, string state)
    {
        group.GameObject.SetActive(true);
        group.Play(state);
        // Yields before the first look, so that the animator has a frame to enter the new state
        // and the time read isn't the previous state's. A normalized time above 1 means the state
        // has run through once.
        do yield return null;
        while (group.GetState(0).NormalizedTime <= 1);
    }
}
