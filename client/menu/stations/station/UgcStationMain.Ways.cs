/*
 * Leads from the station's selected race to the screens it can open: its info, the race list, the
 * creation of a race, a friend match and a user cup. The button methods check first that a race, a
 * course or the owner is there, then hand the race on through a scene's arguments or a shared
 * manager. They share m_select_race_index and the thumbnail list with the rest of the class, and
 * both must follow the race slots when these change. RefreshRaceInfoList fetches the slots anew
 * and then opens one as a click would, while getRaceInfoTimeAttackResult is asked during arrival.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

// Where a station's race leads.
public sealed partial class UgcStationMain
{
    public void OnClickedButtonRaceInfo()
    {
        Panel.SetBool(FlagOwnerPlate, true);
        onClickedButtonRaceInfo();
    }

    /// <summary>
    /// Shared by the button and RefreshRaceInfoList. The index is noted even for an empty slot;
    /// only then does a missing race end the method.
    /// </summary>
    private void onClickedButtonRaceInfo()
    {
        UgcUtility.SetCurrentRaceIndex(m_select_race_index);
        if (SelectedRace is not { } race)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        long now = TimeUtility.GetNowUnixTime();
        // Time is ignored here because an event past its finishAt must still be found: the
        // totaling question below is about just that span.
        UgcTimeAttack? timed = UgcUtility.HasVaildTimeAttack(race, is_ignore_time: true) ? race.timeAttack[0] : null;
        // The order decides: the span from finishAt to consentClosedAt is asked first, for guests
        // and owner alike. The second question needs a tournament, the span from startAt to
        // finishAt, and the owner. In all other cases the question stays null and the race opens
        // without asking.
        string? question =
            timed is null ? null
            : IsAfter(now, timed.finishAt, timed.consentClosedAt)
                ? timed.planType == Ugc.TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT
                        ? "TEXT_ID_UGC_STATION_NOTICE_TOURNAMENT_TOTALING_PHASE_TEXT"
                    : "TEXT_ID_UGC_STATION_NOTICE_TOTALING_PHASE_TEXT"
            : UgcUtility.IsTournament(timed.planType) && IsAfter(now, timed.startAt, timed.finishAt) && m_flag_owner
                ? "TEXT_ID_UGC_STATION_OWNER_CANT_ENTRY_IN_TOURNAMENT"
            : null;
        if (question is null)
            openUgcRaceInfo(false);
        else
            MenuUtility.InstantiateMessageBoxYesNo(
                question,
                yes =>
                {
                    if (yes)
                        openUgcRaceInfo(false);
                },
                "TEXT_ID_UGC_STATION_NOTICE_TOTALING_PHASE_TITLE"
            );
    }

    private void openUgcRaceInfo(bool flag_race_result_owner_battle)
    {
        // Both the station's answer and the race's course are needed, as bonusCount and the course
        // are passed on; without either, nothing opens and nothing is reported.
        if (Home is not { } body || SelectedRace is not { course: { } course } race)
            return;
        if (isCurrentStamprallyCourse())
            m_stock.Home.SetDirty(); // a race there stamps the card
        // Copied, because the selection may change before the scene has loaded, and the thumbnail
        // must belong to the race opened here.
        int index = m_select_race_index;
        SceneRequest? opened = UgcRaceInfoScene.OpenScene(
            race,
            course,
            UgcUtility.HasVaildTimeAttack(race, is_ignore_time: false),
            body.bonusCount,
            flag_race_result_owner_battle
        );
        // The screen may go during the wait after closing, so IsDestroyed is tested inside the
        // delayed call.
        opened?.AddFinishedEvent(_ => MenuUtility.WaitCount(1, () =>
            {
                if (!IsDestroyed)
                    executeTutorial(false);
            }));
        // The facade is looked up once the scene has loaded. A missing thumbnail list or an index
        // outside it passes null instead of throwing.
        opened?.OnLoadEnd.AddListener(_ =>
            UgcRaceInfoScene.GetFacade()?.SetCourseThumbnail(m_thumbnail_sprite_list?.ElementAtOrDefault(index))
        );
    }

    public void OnClickedButtonRaceList()
    {
        if (!m_flag_owner)
            return;
        openRaceList();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void openRaceList()
    {
        // Kept to compare after the list closes: if it was 0 and the owner's changes make it 2,
        // slot 2 is selected; if it is still 0, the current selection stays.
        int shown_first = ShownFirst;
        // A missing thumbnail list is created and stored in the field first, so this screen keeps
        // the list it hands over.
        UgcRaceList
            .OpenScene(m_flag_owner, m_thumbnail_sprite_list ??= [], onCreateRace, onCreateEvent, onRaseDeleted)
            ?.AddFinishedEvent(_ =>
            {
                if (IsDestroyed)
                    return;
                if (ShownFirst != shown_first)
                    changeSelectRace(ShownFirst); // as guests see it from now on
                ShowChangedHome();
            });
        DrawAllCourses();
    }

    /// <summary>The free place stands before the owner's eyes, so the list of all places isn't needed.</summary>
    public void OnClickedButtonCreateRace()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // A negative index becomes slot 0, so -1 still names a place for the new race.
        onCreateRace(Math.Max(0, m_select_race_index));
    }

    private static void onCreateRace(int race_index)
    {
        // The slot travels in PrevManager, so the manager must be filled before the scene changes.
        var manager = MenuRaceSelectManager.GetInstance();
        (manager.SelectRaceType, manager.PrevManager) = (
            MenuRaceSelectManager.RaceType.UgcStationTestRun,
            new UgcCreateRace.CreateRaceInfo { RaceIndex = race_index }
        );
        MenuRaceSelectTop.ChangeScene(manager);
    }

    private static void onCreateEvent(UgcRaceInfo race_info) => MenuUserCupCreatePlanSelect.ChangeScene(race_info);

    /// <summary>
    /// Called by the race list. A deletion elsewhere leaves the selected race in place, and then
    /// nothing needs to be done here.
    /// </summary>
    private void onRaseDeleted()
    {
        if (SelectedRace is not null)
            return;
        // The cast covers negative indexes too: -1 becomes 4294967295, which is below no count. A
        // missing list also makes the comparison false.
        if ((uint)m_select_race_index < m_thumbnail_sprite_list?.Count)
        {
            m_thumbnail_sprite_list[m_select_race_index].Dispose();
            // Emptied rather than removed, so the other thumbnails keep the index of their slot.
            m_thumbnail_sprite_list[m_select_race_index] = null;
            setupHomeRace();
        }
        updateView();
    }

    /// <summary>
    /// Opens the preview of the selected course, whatever the name says; an empty slot does
    /// nothing.
    /// </summary>
    public void OnClickedButtonHide()
    {
        if (SelectedRace?.course is { } course)
            MenuRaceSelectPreview.OpenScene(course);
    }

    public void OnClickedButtonFriendMatch()
    {
        // The lock is asked before the race, so it gets its say even on an empty slot.
        if (MenuTutorialManager.OnClickedButtonLock(Button.FOOTER_RACE_EVERYONE) || SelectedRace is not { course: { } course } race)
            return;
        UgcUtility.SetCurrentRaceIndex(m_select_race_index);
        MenuRaceSelectManageScene.ChangeScene(
            manager: null,
            MenuRaceSelectManager.RaceType.FriendMatch,
            entry_info: null,
            new MenuRaceSelectFriendMatchTop.CourseParam
            {
                SceneId = SceneID.UgcStationMain,
                StationId = m_stock.CurrentStationId,
                UgcId = race.ugcId,
                Course = course,
                UniqueId = race.raceUniqueId,
            }
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonUserCup()
    {
        if (MenuTutorialManager.OnClickedButtonLock(Button.FOOTER_RACE_USER_CUP) || SelectedRace is not { course: not null } race)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The manager must hold the course before the request, as the answer's callback continues
        // with this same manager.
        var cups = MenuUserCupManager.GetInstance();
        cups.SceneObject = m_scene_object;
        cups.CourseParam = new CourseParam
        {
            SceneId = SceneID.UgcStationMain,
            StationId = m_stock.CurrentStationId,
            UgcId = race.ugcId,
            Course = race.course,
        };
        cups.RequestUserCupEntryList(is_known =>
        {
            // A failed request stays here. After a good one, the screen for creating a cup comes
            // only if ChangeSceneOwnCup returned false.
            if (is_known && !cups.ChangeSceneOwnCup())
                MenuUserCupCreatePlanSelect.ChangeScene(cups);
        });
    }

    /// <summary>The races have changed; opens one of them.</summary>
    public void RefreshRaceInfoList(long select_ugc_id, Action<bool>? on_finished)
    {
        m_stock.RaceSlotList.SetDirty();
        m_stock.RaceSlotList.Synchronize(done =>
        {
            if (IsDestroyed || done.IsError)
            {
                // The caller is told of the failure even when this screen has gone, so it isn't
                // left waiting.
                on_finished?.Invoke(false);
                return;
            }
            // An id above 0 is looked up, so a race in slot 3 selects 3; 0 or less keeps the
            // selection. A negative slot means that the race isn't here, and on_finished hears of
            // it after the message is closed.
            int slot = select_ugc_id > 0 ? UgcUtility.FindRaceInfoIndex(select_ugc_id) : m_select_race_index;
            if (slot < 0)
            {
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_ERROR_NOT_EXIST_UGC_ID", () => on_finished?.Invoke(false));
                return;
            }
            m_select_race_index = slot;
            // The thumbnails were made for the former slots, so they go before the view is drawn
            // again.
            clearCourseThumbnail();
            updateView();
            onClickedButtonRaceInfo();
            Panel.SetBool(FlagOwnerPlate, true);
            on_finished?.Invoke(true);
        });
    }

    /// <summary>A noted event here is over, and its result can be seen.</summary>
    private UgcRaceInfo? getRaceInfoTimeAttackResult()
    {
        int symbol = UgcUtility.GetCurrentSymbolId();
        CacheDataUgcStationNoticeEvent notes = CacheDataHolder.UgcStationNoticeEvent;
        if (UgcUtility.GetCurrentRaceInfoList() is not { } slots || notes.Find(symbol) is not { } note)
            return null;
        long now = TimeUtility.GetNowUnixTime();
        if (note.station_id == m_stock.CurrentStationId)
        {
            // The first valid event decides alone: it is returned if it is in its confirmation
            // phase, otherwise null, and the notes stay untouched.
            if (
                slots
                    .Select(static slot => slot.raceInfo.FirstOrDefault())
                    .FirstOrDefault(static race => UgcUtility.HasVaildTimeAttack(race, is_ignore_time: false)) is
                { } race
            )
                return UgcUtility.IsTimeAttackConfirmation(race.timeAttack[0], now) ? race : null;
            if (m_stock.CurrentIsMyStation)
            {
                // At the player's own station, notes that have ended are dropped and the others
                // kept.
                notes.RemoveEndedEvent(now);
                notes.Save();
                return null;
            }
        }
        // Reached when the note names another station than the current one, or when someone else's
        // station has no valid event left: the note has served its purpose.
        notes.RemoveWithSymbolId(symbol);
        notes.Save();
        return null;
    }
}
