/*
 * Keeps the number of the station that the menus show, and answers questions about the player's
 * own station and home station. The selected number is stored here and passed to four tables,
 * which have to agree on it; the own and home numbers live in the player's record, m_user_info.
 * Setting them through this class keeps record and tables in step. The static holder fetches the
 * instance and marks data as outdated after a change.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The station that the menus look at, and what the player has of stations.</summary>
public sealed class UgcStationDataStock : DataAsset, IPlayerData
{
    /// <summary>
    /// A bit to test in statusFlag, not a value to compare with: 3 and 6 contain it, 4 doesn't.
    /// </summary>
    private const int SUPER_USER = 2;

    [SceneData]
    private UserInfo m_user_info = null!;

    [SceneData]
    private UgcStationDataHome m_home = null!;

    [SceneData]
    private UgcStationDataProfile m_profile = null!;

    [SceneData]
    private UgcStationDataUserTrack m_user_track = null!;

    [SceneData]
    private UgcStationDataRaceSlotList m_race_slot_list = null!;
    private long m_current_seleceted_station_id;

    public UgcStationDataHome Home => m_home;
    public UgcStationDataProfile Profile => m_profile;
    public UgcStationDataUserTrack UserTrack => m_user_track;
    public UgcStationDataRaceSlotList RaceSlotList => m_race_slot_list;
    public UgcStationDataListChallenge ListChallenge => Get<UgcStationDataListChallenge>();

    /// <summary>The place of the selected station, if the screen that selected it had one.</summary>
    public UgcS3Symbol? CurrentSymbolData { get; set; }

    public UgcS3Symbol? GetCurrentStationInfo() => CurrentSymbolData;

    /// <summary>The server knows no such station; holds until another one is selected.</summary>
    public bool CurrentStationIsNotFound { get; set; }

    public long CurrentStationId
    {
        get => m_current_seleceted_station_id;
        set
        {
            // Choosing the same station again keeps the flag, while the tables get the number in
            // either case. CurrentSymbolData isn't touched here and has to be set separately.
            if (m_current_seleceted_station_id != value)
                CurrentStationIsNotFound = false;
            m_current_seleceted_station_id = value;
            m_home.StationId = value;
            m_profile.StationId = value;
            m_user_track.StationId = value;
            m_race_slot_list.StationId = value;
        }
    }

    /// <summary>Negative: it was closed, because nobody cared for it.</summary>
    public long MyStationId
    {
        get => m_user_info.Body.myStationId;
        set
        {
            // Writing the same number again must not make the tables drop what they hold of the
            // own station.
            if (m_user_info.Body.myStationId == value)
                return;
            m_user_info.Body.myStationId = value;
            ResetMyStation();
        }
    }

    /// <summary>
    /// Zero and negative numbers both count as having none.
    /// </summary>
    public bool HasMyStation => MyStationId > 0;
    /// <summary>
    /// The first test is needed because without an own station and without a selection both numbers
    /// can be 0 and would match.
    /// </summary>
    public bool CurrentIsMyStation => HasMyStation && MyStationId == CurrentStationId;

    public void SelectMyStation()
    {
        if (HasMyStation)
            CurrentStationId = MyStationId;
    }

    public long HomeStationId => m_user_info.Body.regularStationId;
    public bool HasHomeStation => HomeStationId > 0;
    public bool CurrentIsHomeStation => HasHomeStation && HomeStationId == CurrentStationId;

    public void SelectHomeStation()
    {
        if (HasHomeStation)
            CurrentStationId = HomeStationId;
    }

    /// <summary>
    /// A closed station has a negative number and so passes the first test; HasClosedToday is what
    /// makes its former owner wait. A level equal to the limit is enough.
    /// </summary>
    public bool CanCreateStation() =>
        !HasMyStation && !HasClosedToday && m_user_info.Body.level >= Protocol.Definitions.Ugc.CREATE_STATION_USER_LEVEL;

    /// <summary>A new one opens from tomorrow on.</summary>
    public bool HasClosedToday => TimeUtility.GetNowUnixTime() < m_user_info.Body.nextStationAt;

    /// <summary>An account of the game's makers.</summary>
    public bool IsCreateOfficialStation() => (m_user_info.Body.statusFlag & SUPER_USER) != 0;

    public void ResetMyStation()
    {
        m_home.ResetMyStation();
        m_profile.ResetMyStation();
        m_user_track.ResetMyStation();
        m_race_slot_list.ResetMyStation();
    }

    public void SetHomeStation(long station_id)
    {
        m_user_info.Body.regularStationId = station_id;
        m_home.SetHomeStation(station_id);
        m_profile.SetHomeStation(station_id);
        m_user_track.SetHomeStation(station_id);
        m_race_slot_list.SetHomeStation(station_id);
    }

    /// <summary>
    /// The tables are told while the record still holds the old number, which is cleared last.
    /// </summary>
    public void ResetHomeStation()
    {
        m_home.ResetHomeStation();
        m_profile.ResetHomeStation();
        m_user_track.ResetHomeStation();
        m_race_slot_list.ResetHomeStation();
        m_user_info.Body.regularStationId = 0;
    }

    /// <summary>A station that is gone was the player's home.</summary>
    public void ForgetHomeStation()
    {
        // The check reads the number that is cleared below, so it has to come first. If another
        // station is selected, nothing happens.
        if (!CurrentIsHomeStation)
            return;
        // The stored response is dropped and the record marked dirty, so that the next
        // synchronization asks for it anew.
        m_user_info.DiscardHTTPResponseCache();
        m_user_info.Body.regularStationId = 0;
        m_user_info.SetDirty();
    }

    /// <summary>
    /// Built from the fields on each access. A further table has to be added here, in the setter of
    /// CurrentStationId and in the methods that name the four one by one.
    /// </summary>
    private UGCStationDataBase[] Tables => [m_home, m_profile, m_user_track, m_race_slot_list];

    public void SetDirty() => Array.ForEach(Tables, static table => table.SetDirty());

    public void Reset()
    {
        // Gives 0 to the tables too, before each resets itself. The player's record stays
        // untouched.
        CurrentStationId = 0;
        Array.ForEach(Tables, static table => table.Reset());
    }
}

public static class UgcStationDataStockHolder
{
    public static UgcStationDataStock GetInstance() => DataAsset.Get<UgcStationDataStock>();

    public static UgcOfficialStationData GetOffcialStation() => DataAsset.Get<UgcOfficialStationData>();

    /// <summary>A race or its whole station may have changed.</summary>
    public static void SetDirtyRaces()
    {
        GetInstance().RaceSlotList.SetDirty();
        GetInstance().Home.SetDirtyAll();
    }

    /// <summary>The player has changed what lists tell of the station there.</summary>
    public static void SetDirtyPlace(int symbol_id) => DataAsset.Get<UgcStationSymbolDataStock>().Discard(symbol_id);
}
