/*
 * Runs the loop that asks the server for the cup's state and acts on the answer. The first turn,
 * and each turn after m_is_fetched_first_cup is cleared, asks for the whole record; the others ask
 * for the lighter update. After an answer, a round the player hasn't seen comes first, then the
 * reward of a finished cup, and only then the view and the chat strip. Both of the first two can
 * end the loop by leading to another screen. startPolling and stopPolling control it, and
 * restartPolling is what dialogs call when they close.
 */
using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUserCupManager;

namespace Tavrin.Client.Menu;

// The home keeps itself current, and leads away when a round has been run or the cup is over.
public sealed partial class MenuUserCupEntryTop
{
    [SceneData]
    private UserCupChatStrip m_chat_strip = null!;
    private readonly MenuChatManager m_chat_manager = MenuChatManager.GetInstance();
    /// <summary>
    /// Both the longest wait after failed requests and the wait after a race result that couldn't
    /// be had.
    /// </summary>
    private const float SECONDS_AFTER_FAILURE = 60;
    private Routine? m_routine_polling;
    /// <summary>
    /// The first is false while the next turn has to ask for the whole record. The second carries
    /// the outcome of ConfirmRoundWithoutRival back to the loop, as a routine can't return it. The
    /// third lets OnUpdate count the time down.
    /// </summary>
    private bool m_is_fetched_first_cup,
        m_is_confirmed,
        m_is_counting;

    private void startPolling()
    {
        // A loop that still runs is stopped first, so that two don't ask side by side.
        stopPolling();
        m_routine_polling = StartRoutine(execPolling());
    }

    private void stopPolling() => m_routine_polling?.Stop();

    /// <summary>The full chat may have brought posts meanwhile.</summary>
    private void restartPolling()
    {
        // Dialogs and requests call this late, when the screen may already be destroyed.
        if (this == null)
            return;
        if (Cup is { } cup && m_chat_manager.CheckSavedChatPost(ChatType.UserCup, cup.userCupId))
            m_chat_strip.ShowNewest(m_chat_manager.SavedChatPostInfoList, cup.ownerProfileId);
        startPolling();
    }

    /// <summary>With each failure it waits longer before it asks again, though never past a deadline. A home that has nothing to show leads
    /// the player out.</summary>
    private IEnumerator execPolling()
    {
        float patience = 0;
        while (true)
        {
            // Both have to be read before the request, since its answer changes the cup that Cup
            // returns.
            bool is_first = !m_is_fetched_first_cup,
                was_open = !is_first && Cup?.status == (int)CupStatus.TournamentEntry;
            bool? is_answered = null;
            m_is_counting = false; // the answer may belong to the next round, which the screen doesn't show yet
            if (is_first)
                m_manager.RequestUserCupGetHome(result => is_answered = result);
            else
                m_manager.RequestUserCupPollingHome(result => is_answered = result);
            while (is_answered is null)
                yield return null;
            if (is_answered == false || Cup is not { } cup)
            {
                if (!m_obj_base.ActiveSelf)
                {
                    WayOut.Take(m_scene_object, TakeWayBack);
                    yield break;
                }
                m_is_counting = true;
                // The wait doubles from the normal polling time up to the limit: with 10 seconds
                // it goes 10, 20, 40, 60, 60. A known cup cuts it short at its next deadline.
                patience = Math.Min(SECONDS_AFTER_FAILURE, patience > 0 ? 2 * patience : m_manager.HomePollingSecond);
                yield return new WaitSeconds(Cup is { } known ? Math.Min(patience, SecondsToNews(known)) : patience);
                continue;
            }
            patience = 0;
            // When the entries have closed since the last answer, this turns false and the loop
            // asks at once for the whole record. On that turn is_first makes was_open false, so
            // the flag becomes true and the loop can't spin here.
            m_is_fetched_first_cup = !was_open || cup.status == (int)CupStatus.TournamentEntry;
            if (!m_is_fetched_first_cup)
                continue; // behind a key its prizes follow from who has entered, and come with the whole record only

            float rest = m_manager.HomePollingSecond;
            UserCupRaceResultInfo? unseen = null;
            if (cup.IsUnconfirmedRound() && cup.GetMyEntry() is not null && cup.GetLastUserCupSchedule() is { } last)
                yield return MenuUtility.Until(done => m_manager.RequestOwnRace(last.round, race =>
                    {
                        unseen = race;
                        done();
                    }));
            // Add is false when the race's id is already in the set, that is when its film was
            // tried before. On the first try the id goes in, this block is skipped and the film
            // starts below.
            if (unseen is { EntryNum: > 1 } && !m_manager.TriedFilms.Add(unseen.RaceResult.raceEntryId))
            {
                // It couldn't be shown a moment ago: its result counts without it.
                yield return MenuUtility.Until(done =>
                    m_manager.RequestRaceUserCupResultInfo(unseen.RaceResult.raceEntryId, force_back_error: false, result =>
                    {
                        if (result is null)
                            rest = SECONDS_AFTER_FAILURE;
                        done();
                    })
                );
                unseen = null;
            }
            if (unseen is { EntryNum: > 1 })
            {
                MenuUserCupRaceIntroduction.ChangeScene(m_manager, unseen.RaceResult, cup.name, unseen.Round);
                yield break;
            }
            // What is left here is a round with no rival: a message takes the place of the film.
            if (unseen is not null)
            {
                m_is_confirmed = false;
                yield return ConfirmRoundWithoutRival(unseen);
                if (m_is_confirmed)
                    continue; // the points that were promised come with the whole record only
            }
            if (cup.isAbleReceiveReward)
            {
                Close(cup);
                yield break;
            }

            setupView(cup);
            // A missing post counts as id 0, so a cup without posts matches an empty strip and
            // nothing is fetched.
            if (is_first || (cup.latestChatPost?.chatPostId ?? 0) != (m_chat_strip.LastPost?.chatPostId ?? 0))
                yield return requestChatFetch(cup);
            yield return new WaitSeconds(Math.Min(rest, SecondsToNews(cup)));
        }
    }

    /// <summary>Until the entries close or the machines start.</summary>
    private static float SecondsToNews(UserCup cup)
    {
        // The added second makes the loop wake just after the deadline and not on it. With now at
        // 1000, entries closing at 1012 and the start at 1600 it gives 13; at 1012 it gives 1600 -
        // 1012 + 1 = 589. With no deadline ahead the caller's own wait decides.
        long now = TimeUtility.GetNowUnixTime();
        return cup.GetNextUserCupSchedule() is not { } next ? float.MaxValue
            : next.entryLimitAt > now ? next.entryLimitAt - now + 1
            : next.startAt > now ? next.startAt - now + 1
            : float.MaxValue;
    }

    private IEnumerator ConfirmRoundWithoutRival(UserCupRaceResultInfo race)
    {
        // The player closes the message before the result is requested. The badges are refreshed
        // after it, and the cleared flag makes the next turn fetch the whole record, even when the
        // request failed.
        yield return MenuUtility.Until(done => openSeedConfirmDialog(race.Round, done));
        yield return MenuUtility.Until(done =>
            m_manager.RequestRaceUserCupResultInfo(race.RaceResult.raceEntryId, force_back_error: false, result =>
            {
                m_is_confirmed = result is not null;
                done();
            })
        );
        yield return RefreshBadges();
        m_is_fetched_first_cup = false;
    }

    private static void openSeedConfirmDialog(int round, Action on_finished) =>
        MenuUtility.InstantiateMessageBoxOk(
            TextTable.GetText("TEXT_ID_ENTRY_HOME_SEED_RACE_END", round),
            on_finished,
            "TEXT_ID_ENTRY_HOME_RACE_RESULT"
        );

    private void Close(UserCup cup)
    {
        // A cup with entrants goes to the result screen. An empty one has no result, so the reward
        // request is sent from the message, and the player goes to the pit box whatever the
        // answer.
        if (cup.entryCount > 0)
            MenuUserCupResultInfo.ChangeScene(MenuUserCupResultInfo.ResultType.UserCup, m_manager, cup.userCupId);
        else
            MenuUtility.InstantiateMessageBoxOk(
                "TEXT_ID_ENTRY_HOME_ZERO_END_TEXT",
                () => m_manager.RequestUserCupReceiveReward(cup.userCupId, static _ => PitBoxScene.ChangeScene()),
                "TEXT_ID_ENTRY_HOME_ZERO_END_TITLE"
            );
    }

    private IEnumerator RefreshBadges()
    {
        List<int> rules = [Definitions.Badge.RULE_USER_CUP_MANY_RACE_RESULT, Definitions.Badge.RULE_USER_CUP_MANY_RESULT];
        yield return MenuUtility.Until(done => Footer.BadgeManager.GetInstance().RequestBadgeList(m_scene_object, rules, _ => done()));
        Footer.GetFacade()?.UpdateView();
    }

    private IEnumerator requestChatFetch(UserCup cup)
    {
        // Read before the request, as it also decides afterwards whether the strip is filled anew
        // or the posts are added to it.
        ChatPost? last = m_chat_strip.LastPost;
        bool? is_answered = null;
        m_chat_manager.RequestFetch(ChatType.UserCup, cup.userCupId, last, update_ids: null, result => is_answered = result);
        while (is_answered is null)
            yield return null;
        // The strip keeps its last post, so the ids still differ on the next turn and the fetch is
        // tried again.
        if (is_answered == false)
            yield break;
        if (last is null)
            m_chat_strip.ShowNewest(m_chat_manager.ChatPostInfoList, cup.ownerProfileId);
        else
            m_chat_strip.Append(m_chat_manager.ChatPostInfoList);
    }
}
