/*
 * Brings the sheet's widgets in line with the shared contents. updateView reads the chosen type
 * and the state of its data, sets what is visible, and hands the tabs, the home station and the
 * rows to UpdateTabs, UpdateHome and UpdatePlates. It runs in Setup, after a tap on a tab and on
 * each frame, so a change in the contents needs no notice here. Plates are made on demand and
 * reused by index. m_drawn_empty and m_seen_count remember the last pass, so that the empty text
 * and the keeper change only when they have to.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.UgcStationListContents;

namespace Tavrin.Client.Menu;

// The list follows what is selected, whoever has selected it; each frame only changes what is different.
public sealed partial class UgcStationList
{
    private void updateView()
    {
        ContentType selected = m_list_contents.SelectContentType;
        // A refused rally or challenge counts as standard too: its own sheet gives way to the
        // scroll, where the first plate can tell of the refusal.
        bool is_map = selected == ContentType.Map,
            is_favorite = selected == ContentType.Favorite,
            is_standard = m_list_contents.IsStandardFormList || m_list_contents.IsRefused;
        Show(m_obj_disp_button, is_map && !AreFreePlaces); // those have no course to show
        Show(m_obj_search, !is_map);
        Show(
            m_obj_filter_button,
            selected
                is ContentType.Map
                    or ContentType.Surge
                    or ContentType.New
                    or ContentType.Popular
                    or ContentType.Official
                    or ContentType.NewEvent
        );
        Show(m_obj_filtered, UgcStationFilter.IsExist());
        m_text_filtered.Text = UgcStationFilter.Count.ToString();
        Show(m_search_button, !is_map && m_list_contents.IsAvailableSearch);
        UpdateTabs(selected);
        m_text_select_list.Text =
            is_map ? TextTable.GetText(AreFreePlaces ? "TEXT_ID_UI_FREE_PLACES" : "TEXT_ID_UI_STATIONS_HERE")
            : selected == ContentType.Search ? TextTable.GetText("TEXT_ID_STATION_LIST_SEARCH_TYPE_TITLE")
            : m_list_contents.SelectListTypeName;

        Show(m_home_title.GameObject, is_favorite);
        Show(m_list_title.GameObject, is_favorite);
        if (is_favorite)
            UpdateHome();
        else
            Show(m_home_station_plate.GameObject, is_shown: false);

        Show(m_list_scroll.GameObject, is_standard);
        Show(m_non_starndard_form_list_object, !is_standard);
        m_stamp_rally_sheet.IsSelected = selected == ContentType.StampRally;
        m_challenge_sheet.IsSelected = selected == ContentType.Challenge;
        // With a page of its own on show the scroll is switched off, so the plates keep their last
        // state until a standard type comes back.
        if (is_standard)
            UpdatePlates();
        m_course_thumbnail.Update();
    }

    /// <summary>A filter may hide all that the map has shown.</summary>
    private bool AreFreePlaces =>
        m_list_contents.StationListSymbol is { Count: > 0 } places && places.TrueForAll(static place => place?.IsEmptySymbol != false);

    private static void Show(GameObject target, bool is_shown)
    {
        // Compares the object's own flag, not its visibility, so a child of a hidden parent is
        // still set right for the parent's return.
        if (target.ActiveSelf != is_shown)
            target.SetActive(is_shown);
    }

    private void UpdateTabs(ContentType selected)
    {
        Show(m_obj_tabs, m_list_contents.IsAvailableIndexInGroup(1)); // one page needs no tabs
        // An index past the end of the group gives ContentType.Invalid, which is not available, so
        // the map's group of one hides each button after the first. Text, image and badge share
        // the button's index and must reach as far as the shown tabs.
        for (int i = 0; i < m_tab_button.Length; i++)
        {
            bool is_shown = m_list_contents.IsAvailableIndexInGroup(i);
            Show(m_tab_button[i].GameObject, is_shown);
            if (!is_shown)
                continue;
            m_tab_text[i].Text = m_list_contents.GetListTypeNameInGroup(i);
            m_tab_image[i].Index = m_list_contents.GetContentTypeInGroup(i) == selected ? 0 : 1;
            Show(m_tab_badge[i], m_list_contents.IsDisplayBadgeIndexInGroup(i));
        }
    }

    private void UpdatePlates()
    {
        int count = 0;
        // The index is taken before count goes up: three stations fill plates 0 to 2 and leave
        // count at 3.
        foreach (UgcS3Symbol station in m_list_contents)
            PlateAt(count++).ChangeInfo(LineOf(station, UgcUtility.GetMyStationId() != 0));
        bool is_refused = m_list_contents.IsRefused,
            is_empty = count == 0 && (IsAllThere || is_refused);
        // The first reason that fits wins, so a refusal goes before the filter. The filter is
        // blamed only where its button is shown; updateView has set that button before it comes
        // here.
        string why =
            !is_empty ? ""
            : is_refused ? "TEXT_ID_UI_STATIONS_REFUSED"
            : m_obj_filter_button.ActiveSelf && m_list_contents.IsFilteredOut ? "TEXT_ID_UI_ALL_FILTERED_OUT"
            : m_list_contents.SelectContentType switch
            {
                ContentType.Favorite => "TEXT_ID_UI_NO_FAVOURITE_STATION",
                ContentType.History => "TEXT_ID_UI_NO_VISITED_STATION",
                ContentType.NoticeEvent => "TEXT_ID_UI_NO_NOTED_EVENT",
                ContentType.NewEvent => "TEXT_ID_UI_NO_STATION_EVENT",
                _ => "TEXT_ID_UGC_STATION_LIST_NOT_FOUND",
            };
        // The text goes on plate 0, which a station may have used meanwhile. Rows set
        // m_drawn_empty back to "", so when the list empties again the text differs from the
        // remembered one and is written anew.
        if (is_empty && why != m_drawn_empty)
            PlateAt(0).ChangeInfo(UgcStationPlate.Arg.EmptyArg with { DisplayString = TextTable.GetText(why) });
        m_drawn_empty = why;
        for (int i = 0; i < m_plates.Count; i++)
            Show(m_plates[i].GameObject, i < count || is_empty && i == 0);
        ShowKeeper(count);
    }

    /// <summary>Nobody steps into the room of rows that are still to come.</summary>
    private void ShowKeeper(int count)
    {
        // The keeper comes as soon as all is there, but goes only when the number of rows has
        // changed, so a fetch that has brought nothing yet leaves it standing.
        if ((m_keeper ??= GetComponentInChildren<ListKeeper>(includeInactive: true)) is { } keeper && (IsAllThere || count != m_seen_count))
            Show(keeper.GameObject, IsAllThere);
        m_seen_count = count;
    }

    /// <summary>Only then an empty list says that there is nothing.</summary>
    private bool IsAllThere =>
        m_list_contents.IsSynchronized() && !m_list_contents.IsEnableSynchronizeMore() && !m_station_symbol_stock.IsSynchronizing();

    private UgcStationPlate PlateAt(int index)
    {
        // Fills up to the index, so plates stay without gaps and a plate's index is its row.
        while (m_plates.Count <= index)
            m_plates.Add(UgcStationPlate.Instantiate(UgcStationPlate.Arg.EmptyArg with { Parent = m_list_parent })!);
        return m_plates[index];
    }

    /// <summary>A free place can be settled, or moved to.</summary>
    private UgcStationPlate.Arg LineOf(UgcS3Symbol station, bool is_to_move) =>
        StationRows.IsOccupied(station)
            ? new UgcStationPlate.Arg(station, SelectDispType, OnCreate: null, m_on_clicked_list_item_select ??= OpenStation)
            : new UgcStationPlate.Arg(
                station,
                UgcStationPlate.DispType.SimpleInfo,
                is_to_move ? null : m_on_clicked_list_item_create ??= CreateStation,
                OnSelect: null,
                is_to_move ? m_on_clicked_list_item_transfer ??= MoveMyStation : null
            );

    private void UpdateHome()
    {
        UgcS3Symbol? home = m_list_contents.GetHomeStation();
        m_home_title.SetUp(
            TextTable.GetText("TEXT_ID_UGC_STATION_LIST_HOME_STATION"),
            TextTable.GetText(home is null ? "TEXT_ID_TO_SELECT" : "TEXT_ID_UGC_STATION_SET_HOME_STATION"),
            count_text: ""
        );
        // Set once and kept; the count is read at the tap, so it is that of the moment.
        m_home_title.OnClickedAction ??= () =>
        {
            if (m_list_contents.ItemCount > 0)
                OpenHomeStationDialog();
            else
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_STATION_LIST_SHORTAGE_FAVORATE_STATION");
        };
        m_list_title.SetUp(m_list_contents.SelectListTypeName, button: "", m_list_contents.GetRecordCountText());
        Show(m_home_station_plate.GameObject, home is not null);
        if (home is not null)
            m_home_station_plate.ChangeInfo(LineOf(home, UgcUtility.GetMyStationId() > 0));
    }
}
