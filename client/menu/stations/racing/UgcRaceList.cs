/*
 * Shows a plate for each race slot of a station and runs the actions a plate offers. Gather stores
 * the opening arguments and names the tables the screen needs, Setup draws for the first time, and
 * UpdateView fills the plates from Slots, so it has to run after a change to them. A new
 * description is sent to the server first, and the local record follows the answer. When a race
 * turns out to be gone, or an event has ended, ReadAnew fetches the slots again and tells the
 * opener.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>All races of a station; its owner makes, changes and removes them here.</summary>
[SceneBehaviour]
public sealed partial class UgcRaceList : MenuScreen
{
    [SceneData]
    private UgcStationDataHome m_station_data_home = null!;

    [SceneData]
    private UgcStationDataRaceSlotList m_station_data_race_slot_list = null!;

    [SceneData]
    private UserInfo m_user_info = null!;

    [SceneData]
    private RectTransform m_list_parent = null!;

    [SceneData]
    private GameObject m_recommend_button = null!;
    /// <summary>
    /// Plate i shows slot i. Plates are made on first need and filled again on later updates.
    /// </summary>
    private readonly List<UgcCoursePlate> m_plates = [];
    private bool m_flag_owner;
    private List<Sprite?>? m_thumbnail_list;
    private Action<int>? m_on_create_race;
    private Action<UgcRaceInfo>? m_on_create_event;
    private Action? m_on_deleted;

    /// <summary>When a race that is shown with its event stands alone again; 0: there is none.</summary>
    private long m_event_ends_at;

    protected override bool HasBackGround => false;
    /// <summary>
    /// Without a body this is a fresh empty list, so callers can loop over it without a null check.
    /// </summary>
    private List<UgcRaceSlot> Slots => m_station_data_race_slot_list.Body?.raceSlotList ?? [];

    /// <summary>The station calls for the stamp rally, with its recommended race.</summary>
    private bool IsCallingForRally =>
        m_station_data_home.Body?.stampRally is { adFlagFinishedTime: not 0 } rally
        && TimeUtility.GetNowUnixTime() < rally.adFlagFinishedTime;

    private void LowerFlag()
    {
        // Outside the rally call there is nothing to take back, and the check also proves that
        // Body and stampRally are not null for the lines below.
        if (!IsCallingForRally)
            return;
        m_station_data_home.Body!.stampRally!.adFlagFinishedTime = 0;
        m_station_data_home.SetDirty();
    }

    /// <summary>
    /// Gather takes this record apart by position, so the order here must match the order of the
    /// fields assigned there.
    /// </summary>
    private sealed record Opening(
        bool IsOwner,
        List<Sprite?> Thumbnails,
        Action<int> OnCreateRace,
        Action<UgcRaceInfo> OnCreateEvent,
        Action OnDeleted
    );

    public static SceneRequest? OpenScene(
        bool is_owner,
        List<Sprite?> thumbnail_list,
        Action<int> on_create_race,
        Action<UgcRaceInfo> on_create_event,
        Action on_deleted
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(SceneID.UgcRaceList, new Opening(is_owner, thumbnail_list, on_create_race, on_create_event, on_deleted));

    public static UgcRaceList? GetFacade() => SceneStock.GetSceneObject(SceneID.UgcRaceList)?.FindFacade<UgcRaceList>();

    protected override void Gather(Needs needs, object?[] arg)
    {
        if (arg.FirstOrDefault() is Opening opening)
            (m_flag_owner, m_thumbnail_list, m_on_create_race, m_on_create_event, m_on_deleted) = opening;
        needs.Table(m_station_data_race_slot_list, m_user_info);
    }

    protected override void Setup()
    {
        UpdateView();
        if (MenuTutorialManager.GetActiveTutorialId() > 0)
            MenuTutorialManager.ExecuteTutorial(
                (button_id, arrow_position, arrow_type, _) =>
                    MenuTutorialManager.InstantiateViewArrowObject(
                        m_plates.FirstOrDefault()?.GetButtonObject(button_id),
                        arrow_position,
                        arrow_type
                    )
            );
    }

    public void UpdateView()
    {
        for (int i = 0; i < Slots.Count; i++)
        {
            if (i == m_plates.Count)
            {
                // If no plate can be made the update ends here: the button and the event time
                // below keep their earlier values.
                if (UgcCoursePlate.Instantiate(m_list_parent) is not { } made)
                    return;
                m_plates.Add(made);
            }
            m_plates[i].SetArg(LineOf(i, Slots[i]));
            m_plates[i].SetThumbnailSprite(m_thumbnail_list?.ElementAtOrDefault(i));
        }
        // The button needs an owner and at least one filled slot that is not yet first. With a
        // single race that already has the mark, it stays hidden.
        m_recommend_button.SetActive(m_flag_owner && Slots.Exists(static slot => slot.raceInfo.Count > 0 && !slot.isHome)); // a choice
        // The earliest end among running events counts. With ends at 500 and 800 this gives 500;
        // once that has passed, HasEvent drops it and the next update gives 800. With no event,
        // DefaultIfEmpty supplies 0, which OnUpdate reads as nothing to wait for.
        m_event_ends_at = Slots
            .Select(static slot => slot.raceInfo.FirstOrDefault())
            .Where(HasEvent)
            .Select(static race => race!.timeAttack[0].resultConfirmationClosedAt)
            .DefaultIfEmpty()
            .Min();
    }

    protected override void OnUpdate()
    {
        // If the time comes while the screen is not at rest, the value is kept and tested again on
        // a later update.
        if (m_event_ends_at == 0 || TimeUtility.GetNowUnixTime() < m_event_ends_at || !IsAtRest)
            return;
        // Cleared before the request, otherwise further updates would start ReadAnew again while
        // the first is still running. UpdateView sets the next time.
        m_event_ends_at = 0;
        ReadAnew();
    }

    private UgcCoursePlate.Arg LineOf(int index, UgcRaceSlot slot)
    {
        // A visitor gets the slot and its details only. The callbacks for making, changing and
        // deleting are set for the owner alone.
        if (!m_flag_owner)
            return new UgcCoursePlate.Arg(index) { RaceSlot = slot, OnDetail = onDetail };
        var line = new UgcCoursePlate.Arg(index)
        {
            IsLocked = m_station_data_home.Body?.level < slot.releaseLevel,
            ReleaseLevel = slot.releaseLevel,
        };
        // An empty slot offers only the making of a race, and its line carries the lock and the
        // level computed above.
        if (slot.raceInfo.FirstOrDefault() is not { } race)
            return line with { OnCreateRace = onCreateRace };
        return line with
        {
            RaceSlot = slot,
            OnDeleteRace = onDeleteRace,
            OnDetail = onDetail,
            OnChangeDescription = onChangeDescription,
            OnCreateEvent = HasEvent(race) ? null : onCreateEvent,
        };
    }

    /// <summary>
    /// An event counts until its result confirmation closes, not just until the racing ends, so it
    /// still blocks a new event while results are being confirmed.
    /// </summary>
    private static bool HasEvent(UgcRaceInfo? race) =>
        race?.timeAttack.FirstOrDefault() is { } timed && TimeUtility.GetNowUnixTime() < timed.resultConfirmationClosedAt;

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        m_scene_object.CloseSelfScene();
    }

    public void OnClickedButtonHelp() => m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.HowToCourseEdit);

    private void onCreateRace(int race_index)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        UgcUtility.CloseThen(m_scene_object, () => m_on_create_race?.Invoke(race_index));
    }

    private void onCreateEvent(UgcRaceInfo race)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // One event at a time for the whole station. LineOf already withholds the action from a
        // race with its own event, so this catches an event in another slot, or one found since
        // the plates were drawn.
        if (Slots.Exists(static slot => HasEvent(slot.raceInfo.FirstOrDefault())))
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_CREATE_EVENT_ERROR_ALREADY_EXISTS");
        else
            UgcUtility.CloseThen(m_scene_object, () => m_on_create_event?.Invoke(race));
    }

    private void onDeleteRace(UgcRaceSlot slot)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Worked out before the dialog opens, because the callback runs after the deletion, when
        // the slot may no longer tell that its race was the first.
        bool stands_behind_flag = slot.isHome && IsCallingForRally;
        UgcCreateRace.InstantiateDeleteDialog(slot.raceInfo.FirstOrDefault(), stands_behind_flag, is_deleted =>
        {
            if (!is_deleted || IsDestroyed)
                return;
            if (stands_behind_flag)
                LowerFlag();
            UpdateView();
            m_on_deleted?.Invoke();
        });
    }

    /// <summary>A race that was deleted on another device; the message says so.</summary>
    private bool TakeAwayIfGone(HTTPConnection refused)
    {
        // For other errors this returns false and leaves the reaction to the caller: Recommend
        // keeps its dialog open, AskForDescription opens the editor again.
        if (refused.Result != ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID)
            return false;
        ReadAnew();
        return true;
    }

    private void ReadAnew()
    {
        UgcStationDataRaceSlotList slots = UgcStationDataStockHolder.GetInstance().RaceSlotList;
        // Marked dirty before Synchronize, so that the copy already held is not taken as current.
        slots.SetDirty();
        slots.Synchronize(_ =>
        {
            if (IsDestroyed)
                return;
            UpdateView();
            // The opener is told after an event's end too, so this callback means that the slots
            // may have changed, not that a race was surely deleted.
            m_on_deleted?.Invoke();
        });
    }

    private void onDetail(UgcRaceInfo race, CourseRecord? course, Sprite? sprite)
    {
        int symbol = UgcUtility.GetCurrentSymbolId();
        // Without both a station and a symbol the press is ignored, before any sound is played.
        if (UgcUtility.GetCurrentStationid() <= 0 || symbol <= 0)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        UgcUtility.InstantiatesRaceInfoDialog(
            symbol,
            race,
            regulation_details: null,
            regulation_effects: null,
            reward: null,
            is_ignore_time: true,
            static (result, _, _, _) =>
            {
                // Only a missing race leads away from here: the slots are marked dirty and the
                // station scene is changed. Other results are left alone.
                if (result != ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID)
                    return;
                UgcStationDataStockHolder.GetInstance().RaceSlotList.SetDirty();
                UgcStationMain.ChangeScene(race_info: null, flag_open_race_list: false, flag_race_result_owner_battle: false);
            }
        );
    }

    private void onChangeDescription(UgcRaceInfo race)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // While a race has a time attack entry, its event text is the one edited; the race's own
        // description is used when there is none.
        UgcTimeAttack? timed = race.timeAttack.FirstOrDefault();
        AskForDescription(race, timed, timed?.description ?? race.description);
    }

    /// <summary>
    /// The presence of timed decides three things that must agree: the kind of editor, the type
    /// sent to the server, and the record that takes the new text.
    /// </summary>
    private void AskForDescription(UgcRaceInfo race, UgcTimeAttack? timed, string written)
    {
        MenuUserCupCreateDetailSetting.RaceType type = timed is null
            ? MenuUserCupCreateDetailSetting.RaceType.UgcRace
            : MenuUserCupCreateDetailSetting.RaceType.UgcEvent;
        MenuUserCupCreateDetailSetting.OpenScenChangeDescription(type, written, text => UgcUtility.Ask(
                Api.UgcUpdateDescription,
                new()
                {
                    ugcId = race.ugcId,
                    type = timed is null ? Ugc.DESCRIPTION_TYPE_RACE : Ugc.DESCRIPTION_TYPE_EVENT,
                    description = text,
                },
                (answer, call) =>
                {
                    if (answer is null)
                    {
                        if (!TakeAwayIfGone(call) && !IsDestroyed)
                            AskForDescription(race, timed, text); // nobody writes it twice
                        return;
                    }
                    UgcStationDataStockHolder.GetInstance().RaceSlotList.SetDirty();
                    // The record behind the plates is changed directly, so UpdateView can show the
                    // text before the slots are read again.
                    if (timed is null)
                        race.description = text;
                    else
                        timed.description = text;
                    if (!IsDestroyed)
                        UpdateView();
                }
            ));
    }
}
