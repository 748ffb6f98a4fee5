/*
 * Runs one coroutine, Announce, that plays the news of the team battle in order and then leaves
 * for another screen. It first tells which round and period have ended, then the new phase, then a
 * waiting result, and at last what comes next. What the player has already been told is kept in
 * LocalData as last period, round and phase, and comparing with it decides which cut-ins play.
 * CommitPhase sets CurrentTeamBattlePhaseType, which OpenResult and TellWhatNext read, so it has
 * to run before them. Changes to LocalData are only marked here and are saved when the component
 * is destroyed.
 */
using System.Collections;
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

/// <summary>
/// Tells the player what has happened in the team battle since the last time: a round or period is over, a new phase has begun, a
/// result is there. Then it opens the screen of the phase. Here alone a new phase begins for the player.
/// </summary>
[SceneBehaviour]
public sealed class MenuTeamBattlePhaseInfo : Component
{
    /// <summary>
    /// The number is used as the index of the picture in m_image_round_info, so the order must
    /// match the images there. It differs from the order of the phases: Attack is 1 here and Match
    /// 2.
    /// </summary>
    private enum Picture
    {
        Round,
        Attack,
        Match,
        Aggregate,
        Result,
    }

    private const string TALK = "TEXT_ID_CHASSIS_TEAM_BATTLE_";

    [SceneData]
    private GameObject m_obj_base = null!,
        m_obj_base_result = null!;

    [SceneData]
    private Animator m_animator = null!,
        m_animator_result = null!;

    [SceneData]
    private UIImageContainer m_image_round_info = null!;

    [SceneData]
    private TextTableText m_text_phase = null!;

    [SceneData]
    private Label m_text_round_info = null!,
        m_text_period_result = null!;
    private SceneObject m_scene_object = null!;
    private MenuTeamManager m_manager = null!;
    /// <summary>
    /// Set whenever LocalData has been changed; OnDestroyed then saves once, however many steps
    /// made changes.
    /// </summary>
    private bool m_flag_local_data_save;

    private sealed record Opening(MenuTeamManager? Manager, bool HasEntered);

    /// <param name="flag_entry_effect">The team has just entered.</param>
    public static SceneRequest? ChangeScene(MenuTeamManager? manager, bool flag_entry_effect) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamBattlePhaseInfo, new Opening(manager, flag_entry_effect));

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        var opening = args.FirstOrDefault() as Opening;
        m_manager = Take(opening?.Manager, scene);
        // Both stay hidden until CutIn or OpenResult needs them, since often there is nothing new
        // to tell.
        m_obj_base.SetActive(false);
        m_obj_base_result.SetActive(false);
        StartRoutine(Announce(opening is { HasEntered: true }));
    }

    protected override void OnDestroyed()
    {
        if (m_flag_local_data_save)
            LocalData.Save();
    }

    private IEnumerator Announce(bool flag_entry_effect)
    {
        // The bar and the footer of the screen before are taken away, so that the cut-ins stand on
        // the background alone.
        m_scene_object.CloseSceneWithTag(SceneID.TeamBattleCommon);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        m_scene_object.CloseSceneWithTag(SceneID.Footer);
        // the next round may have begun
        if (m_manager.GetTeamBattlePhaseType(true) == TeamBattlePhaseType.Finish)
            yield return RequestHome();
        if (flag_entry_effect)
        {
            string round = m_manager.TeamBattleTop is { } battle ? GetTextPeriodAndRound(battle.periodNo, battle.roundNo) : "";
            yield return MenuUtility.Until(done =>
            {
                // If the effect can't be opened, nothing would ever call done and the routine
                // would wait for good, so it is called here.
                if (EntryEffect.OpenScene(EntryEffect.EntryType.TeamBattle, m_manager.TeamInfo?.name ?? "", round, done) is null)
                    done();
            });
        }
        yield return TellFinished();
        yield return TellPhase();
        // True means that a result screen takes over. Opening the next screen as well would make
        // two scene changes compete.
        if (!OpenResult())
            yield return TellWhatNext();
    }

    private IEnumerator RequestHome() => MenuUtility.Until(done => m_manager.RequestTeamHome(_ => done(), pointcheck: false));

    /// <summary>What the player knew last is over.</summary>
    private IEnumerator TellFinished()
    {
        if (LocalData.GetInstance() is not { } data)
            yield break;
        // Read before they are overwritten below, as the cut-ins name the round and period that
        // have ended. 0 means that none was known.
        int last_period = data.TeamBattleLastPeriod;
        int last_round = data.TeamBattleLastRound;
        int period = m_manager.TeamBattleTop?.periodNo ?? 0;
        int round = m_manager.TeamBattleTop?.roundNo ?? 0;
        // A new period makes the round new even if its number is the same: from period 2, round 1
        // to period 3, round 1 both have changed.
        bool is_new_period = last_period != period,
            is_new_round = is_new_period || last_round != round;
        if (is_new_round)
        {
            data.TeamBattleLastPeriod = period;
            data.TeamBattleLastRound = round;
            // Round numbers go on but phases repeat. Without this reset, Attack in round 4 would
            // look like the Attack already told in round 3, and its cut-in would be left out.
            data.TeamBattleLastPhase = (int)TeamBattlePhaseType.Invalid;
            m_flag_local_data_save = true;
        }
        // From period 2, round 3 to period 2, round 4 only this cut-in plays; from there to period
        // 3 the one for the period follows it. On the first visit both last values are 0, so the
        // numbers are stored but no cut-in plays.
        if (is_new_round && last_round != 0)
        {
            // Both belong to the round that has ended and must not be carried into the next one.
            m_manager.TeamBattleTeamExtension = null;
            m_manager.TeamBattleCourse = null;
            yield return CutIn(
                Picture.Round,
                $"{GetTextPeriodAndRound(last_period, last_round)} {TextTable.GetText("TEXT_ID_FINISH")}",
                OutGame_SE.Season_Announce
            );
        }
        if (is_new_period && last_period != 0)
            yield return CutIn(
                Picture.Round,
                $"{TextTable.GetText("TEXT_ID_COURS", last_period)} {TextTable.GetText("TEXT_ID_FINISH")}",
                OutGame_SE.Season_Announce
            );
    }

    /// <summary>The player knows the phase from now on; true when it is news.</summary>
    private bool CommitPhase()
    {
        TeamBattlePhaseType phase = m_manager.GetTeamBattlePhaseType(true);
        // Set before any return, so the manager has the phase even when it is no news or there is
        // no LocalData.
        m_manager.CurrentTeamBattlePhaseType = phase;
        // With nothing to compare against, the phase counts as news on each visit.
        if (LocalData.GetInstance() is not { } data)
            return true;
        if (data.TeamBattleLastPhase == (int)phase)
            return false;
        data.TeamBattleLastPhase = (int)phase;
        // A confirmation of the ranking holds for one phase only, so it is taken back with each
        // new one.
        data.FlagConfirmedTeamBattleRanking = false;
        m_flag_local_data_save = true;
        return true;
    }

    private IEnumerator TellPhase()
    {
        // CommitPhase has to stand first in the condition: it sets the manager's phase, which is
        // needed further on even without a round.
        if (!CommitPhase() || m_manager.TeamBattleTop is not { } round)
            yield break;
        string name = GetTextPeriodAndRound(round.periodNo, round.roundNo);
        // Wait, Finish and NotEntry have no cut-in; TellWhatNext gives their message instead.
        switch (m_manager.CurrentTeamBattlePhaseType)
        {
            case TeamBattlePhaseType.Entry:
                yield return CutIn(Picture.Round, $"{name} {TextTable.GetText("TEXT_ID_START")}", 0, Jingle.Jingle_Team_Battle_Round_Start);
                yield return Talk(TALK + "ROUND_INTRODUCTION_1");
                break;
            case TeamBattlePhaseType.Match:
                yield return CutIn(Picture.Match, caption: "", OutGame_SE.Season_Announce);
                break;
            case TeamBattlePhaseType.Attack:
                yield return CutIn(Picture.Attack, caption: "", 0, Jingle.Jingle_Team_Battle_Match_Start);
                yield return Talk(TALK + "COMPETITION_INTRODUCTION_1");
                break;
            case TeamBattlePhaseType.Aggregate:
                yield return CutIn(
                    Picture.Aggregate,
                    TextTable.GetText("TEXT_ID_TEAM_BATTLE_PHASE_INFO_AGGREGATE"),
                    OutGame_SE.Season_Announce
                );
                break;
            case TeamBattlePhaseType.Result:
                yield return CutIn(Picture.Result, name, OutGame_SE.Season_Announce);
                // The home data is requested again before OpenResult looks at whether a result can
                // be confirmed.
                yield return RequestHome();
                break;
        }
    }

    private IEnumerator Talk(string text) =>
        MenuUtility.Until(done => SetTutorialTalkLarge([TextTable.NextOf(text)], done, m_scene_object));

    /// <summary>
    /// Plays either a jingle or a sound effect: a jingle above 0 wins, and callers that pass one
    /// give 0 as the sound. The routine goes on only when the animation has ended, so several
    /// cut-ins follow one another without overlapping.
    /// </summary>
    private IEnumerator CutIn(Picture picture, string caption, int sound, int jingle = 0)
    {
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Home);
        if (jingle > 0)
            SoundUtility.PlayJingle(jingle);
        else
            SoundUtility.PlayMenuSE(sound);
        m_obj_base.SetActive(true);
        m_image_round_info.Index = (int)picture;
        m_text_phase.text =
            "TEXT_ID_UI_ROUND_"
            + picture switch
            {
                Picture.Attack => "ATTACK",
                Picture.Match => "MATCH",
                Picture.Aggregate => "COUNT",
                Picture.Result => "RESULT",
                _ => "NEWS",
            };
        m_text_round_info.Text = caption;
        m_text_round_info.Transform.Parent!.GameObject.SetActive(caption.Length > 0); // with its strip
        m_animator.Play("Team_Change_CutIn", 0);
        // Leaves the animator one frame to take up the clip before WaitAnimation looks at it.
        yield return null;
        yield return MenuUtility.Until(done => MenuUtility.WaitAnimation(m_animator, "Team_Change_CutIn", 0, done));
    }

    /// <summary>A result that waits has a screen of its own, which comes back here.</summary>
    private bool OpenResult()
    {
        if (m_manager.TeamBattleTop is not { } round)
            return false;
        // The result of the round is checked before that of the period. When both wait, the
        // round's screen opens first and the period's turn comes on the return to this screen.
        if (m_manager.CurrentTeamBattlePhaseType == TeamBattlePhaseType.Result && round.isCanConfirmRoundResult)
        {
            SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Home);
            MenuUserCupResultInfo.ChangeScene(MenuUserCupResultInfo.ResultType.TeamBattle, m_manager, round.roundId);
            return true;
        }
        // Reached also when the round's result needs no confirming. False sends Announce on to
        // TellWhatNext.
        if (m_manager.GetTeamBattlePhaseType(false) != TeamBattlePhaseType.Result || !round.isCanConfirmPeriodResult)
            return false;
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Home);
        SoundUtility.PlayJingle(Jingle.Jingle_Cours_Ending);
        m_obj_base.SetActive(false);
        m_obj_base_result.SetActive(true);
        m_text_period_result.Text = TextTable.GetText("TEXT_ID_COURS", round.periodNo);
        // The next screen opens only from the callback at the end of the animation; this method
        // returns true at once, so that Announce stops meanwhile.
        MenuUtility.WaitAnimation(
            m_animator_result,
            "Team_CoursResultDemo",
            layer_index: 0,
            () =>
                MenuRankingResult.ChangeScene(
                    MenuRankingResult.RankingType.TeamBattle,
                    m_manager.TeamBattleHigherRank,
                    m_manager,
                    flag_simple: false,
                    rank: 0,
                    point: 0
                ),
            flag_start: true
        );
        return true;
    }

    private IEnumerator TellWhatNext()
    {
        TeamBattlePhaseType phase = m_manager.CurrentTeamBattlePhaseType;
        // The missing round is tested first, because the last two cases read TeamBattleTop. A
        // finished round announces the next period if it was the final one, otherwise the next
        // round; phases from Entry to Result leave the message empty.
        string message =
            m_manager.TeamBattleTop is null || phase is TeamBattlePhaseType.Wait or TeamBattlePhaseType.NotEntry
                ? "TEXT_ID_TEAM_BATTLE_NEXT_PERIOD"
            : phase != TeamBattlePhaseType.Finish ? ""
            : m_manager.TeamBattleTop.isFinalRound ? "TEXT_ID_TEAM_BATTLE_NEXT_PERIOD"
            : "TEXT_ID_TEAM_BATTLE_NEXT_ROUND";
        if (message.Length > 0)
            yield return MenuUtility.Until(done => MenuUtility.InstantiateMessageBoxOk(message, done));
        // From Attack on there are times to compare, so the ranking of the teams opens. In Entry
        // and Match it is the team info with id 0, and in any other phase the team top.
        switch (phase)
        {
            case TeamBattlePhaseType.Attack or TeamBattlePhaseType.Aggregate or TeamBattlePhaseType.Result:
                MenuTeamBattleMain.ChangeScene(m_manager);
                break;
            case TeamBattlePhaseType.Entry or TeamBattlePhaseType.Match:
                MenuTeamBattleTeamInfo.ChangeScene(m_manager, 0);
                break;
            default:
                MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false);
                break;
        }
    }
}
