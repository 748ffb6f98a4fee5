/*
 * Shows one race slot of a station and decides which keys the player gets for it. Instantiate
 * makes the plate from its template and hands the Arg to ChangeInfo, which keeps it in m_arg and
 * sets keys and label from it. The click handlers read the race again from m_arg and call the
 * matching delegate, so what happens to the race is up to whoever filled the Arg.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One of a station's races by itself, without its picture: the owner also finds what he can do with it.</summary>
public sealed class UgcRacePlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Ugc/UgcRacePlate";

    /// <param name="RaceSlot">None is room for a race.</param>
    public sealed record Arg(
        int RaceIndex,
        UgcRaceSlot? RaceSlot,
        bool IsLocked,
        Action<int>? OnCreateRace,
        Action<UgcRaceInfo>? OnDeleteRace,
        Action<UgcRaceInfo>? OnCreateEvent,
        Action<UgcRaceInfo, CourseRecord?>? OnDetail,
        Action<UgcRaceInfo>? OnChangeDescription
    );

    [SceneData]
    private GameObject m_obj_owner = null!;

    [SceneData]
    private GameObject m_obj_delete_button = null!;

    [SceneData]
    private GameObject m_obj_description_button = null!;

    [SceneData]
    private GameObject m_obj_create_event_button = null!;

    [SceneData]
    private TextTableText m_text_race_button = null!;
    private Arg? m_arg;

    /// <summary>
    /// The first race of the slot; null before ChangeInfo, without a slot, or when the slot's list
    /// is empty.
    /// </summary>
    private UgcRaceInfo? Race => m_arg?.RaceSlot?.raceInfo.FirstOrDefault();

    public static UgcRacePlate? Instantiate(Arg arg, Transform? parent = null)
    {
        UgcRacePlate? made = Widget.Make<UgcRacePlate>(TEMPLATE_PATH, parent);
        made?.ChangeInfo(arg);
        return made;
    }

    public void ChangeInfo(Arg arg)
    {
        m_arg = arg;
        // A slot counts as the player's when it is marked isHome or when the course carries his
        // profileId. Without a slot there is nobody to compare, so the presence of OnCreateRace
        // decides.
        bool has_race = arg.RaceSlot is not null,
            has_event = Race is { timeAttack.Count: > 0 },
            is_owner = has_race
                ? arg.RaceSlot!.isHome || Race?.course?.profileId == UserDataHolder.UserInfo.Body.profileId
                : arg.OnCreateRace is not null;
        m_obj_owner.SetActive(is_owner);
        m_obj_description_button.SetActive(has_race);
        // A race with at least one time attack can be neither deleted nor given an event from
        // here.
        m_obj_delete_button.SetActive(has_race && !has_event);
        m_obj_create_event_button.SetActive(has_race && !has_event);
        m_text_race_button.text =
            has_event ? "TEXT_ID_EVENT_INFO"
            : has_race ? "TEXT_ID_RACE_INFO"
            : is_owner ? "TEXT_ID_CREATE_RACE"
            : "";
    }

    public void OnClickedButtonRace()
    {
        // A race opens its detail. Creation is offered only where RaceSlot is null, and RaceIndex
        // then tells the callback which room was pressed.
        if (Race is { } race)
            m_arg!.OnDetail?.Invoke(race, race.course);
        else if (m_arg is { RaceSlot: null } room)
            room.OnCreateRace?.Invoke(room.RaceIndex);
    }

    public void OnClickedButtonDeleteRace() => With(m_arg?.OnDeleteRace);

    public void OnClickedButtonCreateEvent() => With(m_arg?.OnCreateEvent);

    public void OnClickedButtonChangeDescription() => With(m_arg?.OnChangeDescription);

    private void With(Action<UgcRaceInfo>? action)
    {
        if (Race is { } race)
            action?.Invoke(race);
    }
}
