/*
 * Runs what the map tells without being asked. The advice balloon goes round its texts by itself,
 * while executeTutorial works out which lessons can't be given yet and starts one of the others.
 * After a lesson GoOnAfter calls executeTutorial again, until none begins and the caller's action
 * runs. The tournament part explains the rules, offers the choice of a region and sends the entry;
 * it holds back on a visit that has given a lesson, which m_has_taught remembers.
 */
using System.Collections;
using static Tavrin.Protocol.Definitions.Tutorial;

namespace Tavrin.Client.Menu;

// What the map tells by itself: hints, lessons, the tournament.
public sealed partial class UgcMap
{
    /// <summary>
    /// Played in this order for one text; the end of the last brings the next text.
    /// </summary>
    private const string STATE_IN = "Ugc_Ballon_In",
        STATE_LOOP = "Ugc_Ballon_Loop",
        STATE_OUT = "Ugc_Ballon_Out";
    private const float WAIT_FOR_SYMBOL = 30;
    /// <summary>
    /// The wait for the state being played. Play replaces it at each state, so stopping it breaks
    /// the whole chain.
    /// </summary>
    private Routine? m_advice;
    private bool m_has_taught;

    /// <summary>
    /// Two texts by default, three while the rally is told of.
    /// </summary>
    public int AdviceTextCount => AdviceDefaultTextCount + (TellsOfRally ? AdviceStampRallyTextCount : 0);

    /// <summary>Not while the filter hides its gift boxes.</summary>
    private bool TellsOfRally => m_stamprally_data.HasStampsLeft() && UgcStationFilter.ShowsRallies;

    private void startAdvice(int text_index)
    {
        // Without this a second call would leave two chains changing the same balloon.
        CoroutineHelper.StopStaticCoroutine(m_advice);
        bool is_shown = MenuTutorialManager.CheckClear(UGC);
        m_animator_advice.GameObject.SetActive(is_shown);
        if (!is_shown)
            return;
        m_text_advice.Text = TextTable.GetText(getAdviceTextId(text_index));
        // In, loop, out, then the next text, and after the last one the first again: with three
        // texts 0, 1, 2, 0. The count is asked anew each time, so a changed filter takes effect at
        // the next text.
        Play(STATE_IN, () =>
            Play(STATE_LOOP, () => Play(STATE_OUT, () => startAdvice(text_index + 1 < AdviceTextCount ? text_index + 1 : 0)))
        );

        void Play(string state, Action next) =>
            m_advice = MenuUtility.WaitAnimation(
                m_animator_advice,
                state,
                layer_index: 0,
                () =>
                {
                    // The chain ends here once the map is gone or the balloon hidden; startAdvice
                    // is needed to begin it again.
                    if (!IsDestroyed && m_animator_advice.GameObject.ActiveInHierarchy)
                        next();
                },
                flag_start: true
            );
    }

    /// <summary>
    /// The rally's text takes index 0 and moves the others up by one: 1 gives ADVICE_0 and 2 gives
    /// ADVICE_1. Without the rally, index and number are the same.
    /// </summary>
    private string getAdviceTextId(int index) =>
        !TellsOfRally ? $"TEXT_ID_UGC_MAP_ADVICE_{index}"
        : index == 0 ? "TEXT_ID_UGC_MAP_ADVICE_ON_STAMPRALLY_0"
        : $"TEXT_ID_UGC_MAP_ADVICE_{index - 1}";

    private void HideAdvice()
    {
        CoroutineHelper.StopStaticCoroutine(m_advice);
        m_animator_advice.GameObject.SetActive(false);
    }

    /// <summary>
    /// Collects the lessons to leave out and lets the manager start one of the rest. If one begins,
    /// after_tutorial_action waits and is passed on through GoOnAfter; if none does, it runs at
    /// once.
    /// </summary>
    private void executeTutorial(bool flag_create_station, Action? after_tutorial_action)
    {
        List<int> skipped = [];
        if (!MenuTutorialManager.CheckClear(UGC))
        {
            // This lesson points at a mark on the map, so it needs the mark's object and a place
            // that isn't empty.
            if (
                m_map_object.GetSymbolObjectTransform(TUTORIAL_SYMBOL) is null
                || m_map_object.GetCachedSymbolDataDirect(TUTORIAL_SYMBOL) is null or { IsEmptySymbol: true }
            )
                skipped.Add(UGC);
            skipped.AddRange([UGC_PREFECTURE_LEVEL, UGC_HOW_TO_PLAY_UGC]);
        }
        if (!MenuTutorialManager.CheckClear(UGC_PREFECTURE_LEVEL))
        {
            // There is something to explain once a prefecture has risen above level 1; a list that
            // hasn't come counts as none.
            if (m_prefecture_level_list?.Exists(static one => one.level > 1) != true)
                skipped.Add(UGC_PREFECTURE_LEVEL);
            skipped.Add(UGC_HOW_TO_PLAY_UGC);
        }
        // Waits for the lesson on how to play, and for a rally to be available unless the lesson
        // is already cleared.
        if (
            !MenuTutorialManager.CheckClear(UGC_HOW_TO_PLAY_UGC)
            || !MenuTutorialManager.CheckClear(UGC_STAMP_RALLY) && !m_stamprally_data.IsAvailable()
        )
            skipped.Add(UGC_STAMP_RALLY);
        // Belongs to the buttons for free places, which pass true.
        if (!flag_create_station)
            skipped.Add(UGC_CREATE_STATION);

        bool has_begun = MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                if (button_id == BUTTON_TUTORIAL_SYMBOL && m_map_object.GetSymbolObjectTransform(TUTORIAL_SYMBOL) is { } symbol)
                    MenuTutorialManager.InstantiateViewArrowObject(
                        symbol.GameObject.GetComponentInChildren<ButtonEx>()?.GameObject, // the whole mark: the symbol is only its foot
                        arrow_position,
                        arrow_type
                    );
                else
                    startAdvice(0);
                // Read now, because the callback below comes later and needs to know which lesson
                // it was for.
                int lesson = MenuTutorialManager.GetActiveTutorialId();
                MenuTutorialManager.ClearTutorial(is_cleared =>
                {
                    if (is_cleared)
                        GoOnAfter(lesson, after_tutorial_action);
                });
            },
            search_start_tutorial_id: 0,
            ignore_tutorial_id_list: skipped
        );
        // The balloon makes way for the lesson, and the tournament is put off to another visit.
        if (has_begun)
        {
            m_has_taught = true;
            HideAdvice();
            return;
        }
        // Cleared without being shown, once the zoom lesson is done and no other lesson has begun.
        if (!MenuTutorialManager.CheckClear(UGC_GUIDE) && MenuTutorialManager.CheckClear(UGC_ZOOM))
            Clear(UGC_GUIDE, on_cleared: null);
        after_tutorial_action?.Invoke();
    }

    private void GoOnAfter(int lesson, Action? after_tutorial_action)
    {
        // The next search starts in the callback of this second clearing, so the return keeps
        // executeTutorial from running twice.
        if (
            lesson == UGC_PREFECTURE_LEVEL
            && MenuTutorialManager.CheckClear(UGC_PREFECTURE_LEVEL)
            && !MenuTutorialManager.CheckClear(UGC_RETURN_MAP_SCENE)
        )
        {
            Clear(UGC_RETURN_MAP_SCENE, () => executeTutorial(flag_create_station: false, after_tutorial_action));
            return;
        }
        if (lesson == UGC_ZOOM)
        {
            m_map_object.StartMapZoom(8, 0.3f);
            startAdvice(0); // this lesson has no words that the advice would wait for
        }
        executeTutorial(flag_create_station: false, after_tutorial_action);
    }

    /// <summary>
    /// ClearTutorial takes no id, so the lesson is made the active one first. If it isn't cleared,
    /// on_cleared isn't called.
    /// </summary>
    private static void Clear(int lesson, Action? on_cleared)
    {
        MenuTutorialManager.GetInstance().ActiveTutorialId = lesson;
        MenuTutorialManager.ClearTutorial(is_cleared =>
        {
            if (is_cleared)
                on_cleared?.Invoke();
        });
    }

    private void waitTutorialMapObject(Action on_finished)
    {
        if (MenuTutorialManager.CheckClear(UGC))
            executeTutorial(flag_create_station: false, on_finished);
        else
        {
            // The wait ends when the mark is there, when its data is no longer being requested, or
            // at this time at the latest: begun at 100, it ends by 130. executeTutorial then looks
            // again and leaves the lesson out if the mark is still missing.
            double latest = App.Current.Clock.RealTime + WAIT_FOR_SYMBOL;
            Fetch(
                needs =>
                    needs.Until(() =>
                        App.Current.Clock.RealTime >= latest
                        || m_map_object.GetSymbolObjectTransform(TUTORIAL_SYMBOL) is not null
                        || m_map_object.GetCachedSymbolDataDirect(TUTORIAL_SYMBOL) is { IsRequesting: false }
                    ),
                () => executeTutorial(flag_create_station: false, on_finished)
            );
        }
    }

    // The tournament

    private void talkUgcTournamentOpenedIfNeed(Action on_complete)
    {
        // Has to be read before updateUgcTournamentEntryCloseAtIgNeed, which stores a new closing
        // time and would make a first visit look like a later one.
        int pages = LocalData.GetInstance() is { UgcTournamentEntryCloseAt: > 0 } ? 1 : 7; // each weekend has one, and its rules stay
        UgcUtility.IsTournamentPutOff = m_has_taught;
        if (!MenuTutorialManager.CheckClear(UGC_HOW_TO_PLAY_UGC) || m_has_taught)
            on_complete(); // its rules are long enough by themselves: the next visit tells them
        else if (!updateUgcTournamentEntryCloseAtIgNeed())
            openSelectMyPrefectureDialogIfNeed(on_complete, force_flag: false);
        else
            m_scene_object
                .OpenScene(
                    SceneID.Talk,
                    new TalkScene.Arg()
                        .SetTexts([.. Enumerable.Range(1, pages).Select(static number => $"TEXT_ID_UGC_GUID_MY_PREFECTURES_{number}")])
                        .SetBackGgoundType(TalkScene.BackgroundTypes.Partial)
                )
                .AddFinishedEvent(_ => openSelectMyPrefectureDialogIfNeed(on_complete, force_flag: true));
    }

    /// <summary>True once for each time that entries are taken.</summary>
    private static bool updateUgcTournamentEntryCloseAtIgNeed()
    {
        if (!UgcUtility.IsNoticeUgcTournamentOpened())
            return false;
        // Saved at once; a stored time also shortens the next talk to one page.
        LocalData.GetInstance()!.UgcTournamentEntryCloseAt = UserDataHolder.UgcTournamentInfo.EntryClosedAt;
        LocalData.Save();
        return true;
    }

    private void openSelectMyPrefectureDialogIfNeed(Action on_complete, bool force_flag)
    {
        // Force replaces the day's first visit but not CanEntry. Whichever way is taken,
        // on_complete is handed on or called, so the chain of dialogs doesn't stop here.
        if (!UserDataHolder.UgcTournamentInfo.CanEntry() || !m_todays_first_transion && !force_flag)
            on_complete();
        else
            UgcUtility.OpenSelectMyPrefectureDialog(
                area => EnterTournament(area, () => StartRoutine(waitSyncUgcTournamentInfo()), on_complete),
                on_complete
            );
    }

    /// <summary>Says that it worked, and shows what there is for it; then the map goes to the region, where the station to race at is.</summary>
    internal static void EnterTournament(int area_id, Action? on_entered, Action? on_complete)
    {
        UgcUtility.RequestUgcTournamentEntry(area_id, (_, answer) =>
        {
            // Without an answer nothing was entered: on_entered is left out, but the caller still
            // goes on.
            if (answer is null)
            {
                on_complete?.Invoke();
                return;
            }
            on_entered?.Invoke();
            DataAsset.Get<BannerList>().SetDirty(); // home leads to the region's station now
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_TOURNAMET_ENTRY_COMPLETE", () =>
            {
                // The map moves after the reward list, or straight after the message when nothing
                // was granted.
                if (answer.addItemList.Count > 0)
                    MenuUtility.InstantiateRewardList(
                        answer.addItemList,
                        GoThere,
                        message: "TEXT_ID_UGC_GET_ITEM_BY_TOURNAMET_ENTRY",
                        title: "TEXT_ID_UI_REWARD_TAKING_PART"
                    );
                else
                    GoThere();
            });
        });

        void GoThere()
        {
            // A static method has no map of its own, so it asks for the one that is there and
            // moves nothing if there is none. An unknown area gives prefecture code 0.
            GetFacade()?.onSelectPrefecture(MasterDataHolder.MasterDataUgcArea?.GetData(area_id)?.prefectureCode ?? 0);
            on_complete?.Invoke();
        }
    }

    private static IEnumerator waitSyncUgcTournamentInfo()
    {
        // Marked dirty first, so that the wait below is for fresh data and not for what is already
        // held.
        UserDataHolder.UgcTournamentInfo.SetDirty();
        var needs = new Needs(null);
        needs.Table(UserDataHolder.UgcTournamentInfo);
        yield return needs.Wait();
    }
}
