/*
 * Runs the result show as one coroutine: Present yields the opening, the best rows, the player's
 * own row and the host's reward in turn. The button only sets m_is_tapped, which the steps poll;
 * ShowTop, ShowOwn and ShowOwner clear it before they play, so that an earlier tap doesn't end
 * them too. Rewards go through HandOut, which waits for a tap and then for the list to close. The
 * backdrop in m_result_bg is optional, and the steps go on without it.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The show, step by step. A tap ends the step that is on, but never passes over a reward.
public sealed partial class MenuWorldRankingResultPlate
{
    /// <summary>
    /// Serves as the limit for places and for the number of rows, and as the higher rank of each
    /// plate.
    /// </summary>
    public const int ViewRank = 10;

    [SceneData]
    private RectTransform m_obj_parent = null!,
        m_obj_own_plate = null!;

    [SceneData]
    private Label[] m_text_title = [];

    [SceneData]
    private Label m_text_play_count = null!,
        m_text_participant = null!;

    private MenuWorldRankingResult? m_result_bg;
    private bool m_is_tapped;

    public void OnClickedButtonClose()
    {
        m_is_tapped = true;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private IEnumerator Present()
    {
        m_obj_base.SetActive(true);
        foreach (Label title in m_text_title)
            title.Text = EventTitle;
        // Only the first time attack counts; without one both numbers show 0.
        UgcTimeAttack? held = UgcRaceInfo?.timeAttack.FirstOrDefault();
        m_text_play_count.Text = (held?.playCount ?? 0).ToCommaString();
        m_text_participant.Text = (held?.participant ?? 0).ToCommaString();

        yield return ShowOpening();
        yield return ShowTop();
        // A player without a place skips this step, and with it the ranker's rewards.
        if (OwnRank is { rank: > 0 } own)
            yield return ShowOwn(own);
        if (m_flag_owner)
            yield return ShowOwner();
        // Comes after the steps that hand out rewards, so a show broken off before this point
        // leaves the notice in place.
        if (m_result_type == ResultType.UgcTimeAttack)
        {
            CacheDataHolder.UgcStationNoticeEvent.RemoveWithSymbolId(UgcUtility.GetCurrentSymbolId());
            CacheDataHolder.UgcStationNoticeEvent.Save();
        }
        // The host's view has already left through the end of ShowOwner.
        if (!m_flag_owner)
            yield return MenuUtility.PlayToEnd(m_animator, "WorldRankingResult_Out");
    }

    private IEnumerator ShowOpening()
    {
        if (!m_result_bg.IsAlive())
            yield break;
        bool is_over = false;
        m_result_bg.StartResult(() => is_over = true);
        SoundUtility.PlayJingle(Jingle.Jingle_Cours_Ending);
        // Ends with the animation or with a tap, whichever is first; the background follows in
        // both cases.
        while (!is_over && !m_is_tapped)
            yield return null;
        m_result_bg.StartRanking();
    }

    /// <summary>From the tenth to the first; each pushes the others down.</summary>
    private IEnumerator ShowTop()
    {
        // Needs Ranks in ascending order, since TakeWhile stops at the first place beyond 10. Take
        // caps ties: places 1 to 9 and three tenths make 12 rows, of which the first 10 stay.
        // Reversed, the last of them is shown first.
        List<TimeAttackRank> best = [.. Ranks.TakeWhile(static row => row.rank <= ViewRank).Take(ViewRank).Reverse()];
        if (best.Count == 0)
            yield break;
        // Without this, a tap that cut the opening short would end the rows as well.
        m_is_tapped = false;
        yield return MenuUtility.PlayToEnd(m_animator, "WorldRankingResult_In");
        List<MenuTeamBattleRankingPlate> plates = [];
        foreach (TimeAttackRank row in best)
        {
            // A tap is noticed between two rows, after the current slide, and ends the whole step,
            // including the confetti and the wait below.
            if (m_is_tapped)
                yield break;
            plates.ForEach(static plate => plate.StartSlideDownAnimation(null));
            if (AddRow(row, m_obj_parent) is not { } added)
                continue;
            plates.Add(added);
            yield return Slide(added, row.rank);
        }
        // AddRow has switched the detail buttons off; they work only once all rows are in.
        plates.ForEach(static plate => plate.SetDetailButtonInteractable(true));
        m_result_bg.OrNull()?.StartParticle();
        SoundUtility.PlayJingle(Jingle.Jingle_Break_Personal_Record);
        SoundUtility.PlayMenuSE(OutGame_SE.Crowd_Applause_oneshot);
        while (!m_is_tapped)
            yield return null;
    }

    private IEnumerator ShowOwn(TimeAttackRank own)
    {
        // Clears the tap that ended the rows. One made during the slides below counts for HandOut.
        m_is_tapped = false;
        m_result_bg.OrNull()?.StartParticle();
        yield return MenuUtility.PlayToEnd(m_animator, "WorldRankingResult_Slide");
        if (AddRow(own, m_obj_own_plate) is { } plate)
            yield return Slide(plate, own.rank);
        yield return HandOut(m_reward_list_ranker, "TEXT_ID_UI_REWARD_RANKING");
        // Played only when ShowOwner is to follow.
        if (m_flag_owner)
            yield return MenuUtility.PlayToEnd(m_animator, "WorldRankingResult_Slide2");
    }

    private IEnumerator ShowOwner()
    {
        m_is_tapped = false;
        m_result_bg.OrNull()?.StartParticle();
        yield return MenuUtility.PlayToEnd(m_animator, "WorldRankingResult_Plate_In");
        yield return HandOut(m_reward_list_owner, "TEXT_ID_UI_FOR_THE_HOST");
        yield return MenuUtility.PlayToEnd(m_animator, "WorldRankingResult_Plate_Out");
    }

    private static MenuTeamBattleRankingPlate? AddRow(TimeAttackRank row, RectTransform parent)
    {
        var plate = MenuTeamBattleRankingPlate.Instantiate(
            new MenuTeamBattleRankingPlate.Arg
            {
                Ranking = row,
                HigherRank = ViewRank,
                FlagOwn = row.profileId == UserDataHolder.UserInfo.Body?.profileId,
                OnClickedButtonDetailRacer = MenuWorldRanking.onClickedRacerDetail,
                Parent = parent,
                FlagWaitSlideAnimation = true,
            }
        );
        plate?.SetDetailButtonInteractable(false);
        // The newest row goes to the front of its siblings. As rows arrive from the last to the
        // first, the best place ends up in front.
        plate?.Transform.SetAsFirstSibling();
        return plate;
    }

    private static IEnumerator Slide(MenuTeamBattleRankingPlate plate, int rank)
    {
        yield return null;
        // The sound waits for the slide to report its end.
        yield return MenuUtility.Until(plate.StartSlideAnimation);
        SoundUtility.PlayMenuSE(
            rank switch
            {
                1 => OutGame_SE.AutoEntry_Result_1_First,
                2 or 3 => OutGame_SE.AutoEntry_Result_2_3_Second,
                _ => OutGame_SE.AutoEntry_Result_4_Fourth,
            }
        );
    }

    /// <summary>After the player's tap.</summary>
    private IEnumerator HandOut(List<SimpleItem>? rewards, string title)
    {
        // The wait comes before the check for rewards, so the step stays on screen until a tap
        // even when there is nothing to hand out.
        while (!m_is_tapped)
            yield return null;
        if (rewards is not { Count: > 0 })
            yield break;
        rewards.ForEach(static item => MenuUtility.SetDirty(item.itemId));
        string message = m_result_type == ResultType.UgcTimeAttack ? "TEXT_ID_UGC_TIME_ATTACK_ATTENTION_REWARD_LIST" : "";
        yield return MenuUtility.Until(done =>
        {
            // Without a list nobody would call done, and the coroutine would wait forever.
            if (MenuUtility.InstantiateRewardList(rewards, done, SelectDialog.DialogType.Reward, parent: null, message, title) is null)
                done();
        });
    }
}
