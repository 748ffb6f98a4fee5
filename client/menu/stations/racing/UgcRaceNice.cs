/*
 * Shows the result screen after a race at a station: the course record, the player's place in a
 * running event, a heart to give and a button to note the event. Opening draws what is known at
 * once, then Refresh waits for fresh race slots, draws again and watches for the event's end. The
 * heart is only a local switch, m_is_nice, until OK or Retry is pressed. Both go through Leave and
 * sendNice, and the screen closes normally only after sendNice has reported that it is finished.
 */
using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

/// <summary>After a race at a station: a heart for it, which is sent when the player leaves.</summary>
[SceneBehaviour]
public sealed class UgcRaceNice : Component
{
    private const string SendNice = "HeartEf_ON",
        CancelNice = "HeartEf_OFF";
    private const string NOTICE = "TEXT_ID_UGC_RACE_NICE_RECORD_NOTICE_EVENT_";

    [SceneData]
    private UgcStationDataRaceSlotList m_race_slot = null!;

    [SceneData]
    private UgcStationDataStock m_ugc_station_data_stock = null!;

    [SceneData]
    private Animator m_nice_animator = null!;

    [SceneData]
    private GameObject m_obj_nice_base = null!;

    [SceneData]
    private GameObject m_obj_button_nice = null!;

    [SceneData]
    private GameObject m_obj_button_ok = null!;

    [SceneData]
    private Label m_course_record_text = null!;

    [SceneData]
    private Label m_course_record_name_text = null!;

    [SceneData]
    private GameObject m_new_record = null!;

    [SceneData]
    private GameObject m_event_line = null!;

    [SceneData]
    private Label m_event_place = null!;

    [SceneData]
    private Label m_description = null!;

    [SceneData]
    private ButtonEx m_notice_event_button = null!;
    private SceneObject m_scene_object = null!;
    /// <summary>
    /// First the race as it was handed over, later the copy from the refreshed slots. It can be
    /// null, so readers have to allow for that.
    /// </summary>
    private UgcRaceInfo? m_race_info;
    private MenuRaceSelectManager? m_race_select_manager;
    private MenuRaceSelectManager.RaceType m_race_type;
    private RaceEntry? m_race_entry;
    /// <summary>
    /// Compared with the new best time to recognise the player's own record. The default 0 can
    /// never match, since a record must be at least 1.
    /// </summary>
    private int m_own_time;
    /// <summary>
    /// True means a heart is chosen but not yet sent. It is cleared when the station already has
    /// one from the player or the race is gone, so that leaving sends nothing.
    /// </summary>
    private bool m_is_nice;

    private ApiTavrinResponseUgcStationHome? Home => m_ugc_station_data_stock.Home.Body;
    private bool IsOwn => UgcUtility.CheckMyStation(m_ugc_station_data_stock.CurrentStationId);

    /// <summary>A heart for the own race would count for nothing.</summary>
    private bool TakesHeart => IsFor(m_race_info) && !IsOwn;

    /// <summary>An official course has no owner to please.</summary>
    public static bool IsFor(UgcRaceInfo? race) => race?.courseCreatorType != Ugc.COURSE_CREATOR_TYPE_OFFICIAL;

    private sealed record Opening(UgcRaceInfo? Race, MenuRaceSelectManager Manager, RaceEntry Entry, int OwnTime);

    public static SceneRequest? OpenScene(
        UgcRaceInfo? race_info,
        MenuRaceSelectManager race_manager,
        RaceEntry race_entry,
        int own_time = 0
    ) => SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.UgcRaceNice, new Opening(race_info, race_manager, race_entry, own_time));

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        if (arg.FirstOrDefault() is Opening opening)
        {
            (m_race_info, m_race_select_manager, m_race_entry, m_own_time) = opening;
            // Kept from the start, so that Retry can ask for the same type of race later.
            m_race_type = m_race_select_manager.SelectRaceType;
        }
        // A missing race passes IsFor as well, because null differs from the official type; only
        // an official course or the player's own station hides the heart.
        m_obj_nice_base.SetActive(TakesHeart);
        m_race_slot.SetDirty(); // the race may have changed its record
        m_race_slot.Synchronize();
        // Shows "--" until a rank arrives; without a running event it stays that way.
        ShowPlace(0);
        updateView();
        StartRoutine(Refresh());
    }

    private IEnumerator Refresh()
    {
        // The first drawing used the old slots, so the comparison below has to wait until the new
        // ones are in.
        while (m_race_slot.IsSynchronizing())
            yield return null;
        if (
            m_race_slot
                .Body?.raceSlotList.Select(static slot => slot.raceInfo.FirstOrDefault())
                .FirstOrDefault(race => race is not null && race.ugcId == m_race_info?.ugcId) is
            { } fresh
        )
        {
            // Must come before m_race_info is replaced, as it needs the old best time. With an old
            // best of 61000, a new one of 60500 and an own time of 60500 the mark is shown; with
            // an own time of 61200 someone else set the record and it stays off.
            m_new_record.SetActive(IsOwnRecord(m_race_info!, fresh));
            m_race_info = fresh;
        }
        updateView();
        executeTutorial();
        // A failed request gives a null answer, which becomes rank 0 and so "--".
        if (IsEventOn)
            UgcUtility.RequestUgcTimeAttackRankingSelfRank(m_race_info!.ugcId, (_, answer) => ShowPlace(answer?.rank ?? 0));
        // Runs only while the notice button is visible and looks once a second. When the event
        // ends it hides the button, which also ends the loop.
        while (m_notice_event_button.GameObject.ActiveSelf)
        {
            yield return new WaitSeconds(1);
            if (!IsEventOn)
                m_notice_event_button.GameObject.SetActive(false);
        }
    }

    private void ShowPlace(int rank)
    {
        // The rank may arrive after the screen has been destroyed, so the label is touched only
        // while it lives. A rank equal to OutOfRangeRank is still shown as it is; from one above,
        // the limit is shown with a plus.
        if (!IsDestroyed)
            m_event_place.Text =
                rank < 1 ? "--"
                : rank > UgcUtility.OutOfRangeRank ? UgcUtility.OutOfRangeRank + "+"
                : rank.ToString();
    }

    /// <summary>By its time: others may bear the player's name.</summary>
    private bool IsOwnRecord(UgcRaceInfo before, UgcRaceInfo now) =>
        now.bestTime >= 1 && (before.bestTime < 1 || now.bestTime < before.bestTime) && now.bestTime == m_own_time;

    private void updateView()
    {
        // A best time below 1 means that no record exists, and -1 is passed on for it, as for a
        // missing race.
        m_course_record_text.Text = RaceUtility.RaceTimeToString(m_race_info?.bestTime >= 1 ? m_race_info.bestTime : -1);
        m_course_record_name_text.Text = m_race_info?.bestUserName ?? "";
        m_event_line.SetActive(IsEventOn);
        m_notice_event_button.GameObject.SetActive(CanNote());
        // The heart was given earlier, so it is shown as lit, while the pending switch goes off to
        // keep it from being sent twice.
        if (Home?.isNice == true)
        {
            m_is_nice = false;
            m_nice_animator.Play(SendNice);
        }
        // The order of the cases matters: a heart already given wins over an official course, and
        // the own station shows no text at all.
        m_description.ShowText(
            IsOwn
                ? ""
                : TextTable.GetText(
                    "TEXT_ID_UGC_RACE_NICE_DESCRIPTION_"
                        + (
                            Home?.isNice == true ? "FINISHED"
                            : !IsFor(m_race_info) ? "OFFICIAL"
                            : "USER"
                        )
                )
        );
    }

    /// <summary>
    /// The first test has to stand before the second, which reads timeAttack[0] without a check.
    /// Here the event ends with finishAt, earlier than in the race list, which waits for the result
    /// confirmation to close.
    /// </summary>
    private bool IsEventOn =>
        UgcUtility.HasVaildTimeAttack(m_race_info, is_ignore_time: false)
        && TimeUtility.GetNowUnixTime() < m_race_info!.timeAttack[0].finishAt;

    private bool CanNote()
    {
        if (!IsEventOn || Home is not { symbolId: > 0 } home)
            return false;
        // Ended notes are removed first, or an old note for this station would hide the button for
        // its new event. This getter-like check therefore changes the cache.
        CacheDataHolder.UgcStationNoticeEvent.RemoveEndedEvent(TimeUtility.GetNowUnixTime());
        return CacheDataHolder.UgcStationNoticeEvent.Find(home.symbolId) is null;
    }

    public void OnClickedNice()
    {
        // Repeated here although the heart may be hidden: a heart that was already given cannot be
        // taken back, and the own or an official race takes none.
        if (!TakesHeart || Home?.isNice == true)
            return;
        m_is_nice = !m_is_nice;
        m_nice_animator.Play(m_is_nice ? SendNice : CancelNice);
        if (m_is_nice)
            SoundUtility.PlayMenuSE(OutGame_SE.UGC_RaceNice);
        MenuUtility.WaitCount(1, () =>
        {
            if (!IsDestroyed)
                executeTutorial();
        });
    }

    /// <summary>Notes the event, so that its result is announced.</summary>
    public void OnClickedNoticeEvent()
    {
        if (m_race_info?.timeAttack.FirstOrDefault() is not { } timed || Home is not { symbolId: > 0 } home)
            return;
        CacheDataUgcStationNoticeEvent notes = CacheDataHolder.UgcStationNoticeEvent;
        // Cleared before the count is taken, so that the number shown to the player leaves out
        // ended events.
        notes.RemoveEndedEvent(TimeUtility.GetNowUnixTime());
        SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo(
            NOTICE + "DIALOG_BODY",
            yes =>
            {
                if (!yes)
                    return;
                notes.Add(
                    home.symbolId,
                    m_ugc_station_data_stock.CurrentStationId,
                    timed.finishAt,
                    timed.consentClosedAt,
                    timed.resultConfirmationClosedAt
                );
                // The note is added and saved even if the screen has gone in the meantime; only
                // the button needs a living screen.
                notes.Save();
                if (!IsDestroyed)
                    m_notice_event_button.IsInteractable = false;
                MenuUtility.InstantiateMessageBoxOk(NOTICE + "RESULT");
            },
            NOTICE + "DIALOG_TITLE"
        );
        // Built while the question is still open, so count and state describe the notes before
        // this event is added.
        string state = TextTable.GetText(
            NOTICE + "DIALOG_STATUS",
            notes.Count(),
            CacheDataUgcStationNoticeEvent.COUNT_MAX,
            TextTable.GetText(NOTICE + (notes.Find(home.symbolId) is null ? "NOT_RECORDED" : "RECORDED"))
        );
        dialog?.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(state, flag_center: true)));
    }

    /// <summary>
    /// Invalid stands for no retry, and Leave then does not touch RetryUgcRaceType.
    /// </summary>
    public void OnClickedOk() => Leave(MenuRaceSelectManager.RaceType.Invalid);

    /// <summary>The station starts the same race again.</summary>
    public void OnClickedRetry() => Leave(m_race_type);

    private void Leave(MenuRaceSelectManager.RaceType retry) =>
        sendNice(() =>
        {
            // The station's place, home and slots are marked dirty before closing, so that the
            // heart and the race just driven are not hidden by old copies.
            UgcStationDataStockHolder.SetDirtyPlace(Home?.symbolId ?? 0);
            m_ugc_station_data_stock.Home.SetDirty();
            m_ugc_station_data_stock.RaceSlotList.SetDirty();
            if (retry != MenuRaceSelectManager.RaceType.Invalid)
                UgcUtility.RetryUgcRaceType = retry;
            m_scene_object.CloseBehindPicture();
        });

    private void sendNice(Action on_finished)
    {
        // With no heart chosen, or no entry to name the race by, there is nothing to send and
        // leaving goes on at once.
        if (!m_is_nice || m_race_entry is null)
        {
            on_finished();
            return;
        }
        HTTPConnection call = UgcUtility.Ask(
            Api.RaceUgcBattleNice,
            new() { raceEntryId = m_race_entry.raceEntryId, raceCategory = m_race_entry.raceCategory },
            (answer, call) =>
            {
                // Any other failure does neither: the screen stays and m_is_nice is kept, so
                // another press on OK or Retry sends the heart again.
                if (answer is not null)
                    on_finished();
                else if (UgcUtility.TellThatStationIsGone(call))
                {
                    m_ugc_station_data_stock.CurrentStationIsNotFound = true; // so the way back leads to the map
                    m_scene_object.CloseSelfScene();
                }
            }
        );
        // The race has gone: the player reads it here, and stays until he leaves.
        call.OnInterruptError.AddListener(failed =>
        {
            // Only these two results are handled here; for others the call goes on untouched.
            if (failed.Result is not (ErrorCode.GAME_RACE_NOT_FOUND_RACE or ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID))
                return;
            failed.ForceSuccess();
            failed.OnSuccess.RemoveAllListeners();
            UgcStationDataStockHolder.SetDirtyRaces();
            if (m_race_select_manager is not null)
                m_race_select_manager.PrevManager = null;
            // With the switch off, the next press on OK or Retry skips the request and leaves.
            m_is_nice = false;
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_ERROR_NOT_EXIST_UGC_ID");
        });
    }

    private void executeTutorial()
    {
        if (!TakesHeart)
            return;
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                // A button id without a match here gets no arrow, but the tutorial is cleared in
                // either case.
                if (getButtonObject(button_id) is { } button)
                    MenuTutorialManager.InstantiateViewArrowObject(button, arrow_position, arrow_type);
                MenuTutorialManager.ClearTutorial(null);
            }
        );
    }

    private GameObject? getButtonObject(int button_id) =>
        button_id switch
        {
            Button.FUNC_YES => m_obj_button_ok,
            Button.FUNC_GOOD => m_obj_button_nice,
            _ => null,
        };
}
