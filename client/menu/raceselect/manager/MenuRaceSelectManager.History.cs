/*
 * Builds two history windows: one for the races of the seasons, with a page for each, and one for
 * a plain log of results. The season window is one dialog with one reused list; turning a page
 * runs the local function Show, which swaps texts, lane times and row filler for those of the
 * chosen season. FillRow puts a race into a row, and NextOf and BestTimes work out where to scroll
 * and what the lanes show. Opening a result from the season window notes season and scroll place
 * in m_history_place, which the next opening uses up.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The window with a season's races, one page a season.
public sealed partial class MenuRaceSelectManager
{
    /// <summary>
    /// Used when a season doesn't say how many lanes it has, that is, when laneCount is 0 or less.
    /// </summary>
    private const int LANES = 5;

    /// <summary>Where a race's result was opened: the player comes back to that page and place.</summary>
    private (int Season, float ScrollPos)? m_history_place;

    /// <param name="history_list">None: the server hasn't said. Then nothing opens.</param>
    /// <param name="on_entry_button">Without one a race can't be entered from here.</param>
    public MenuRaceSelectDialog? InstantiateHistoryDialog(
        List<SeasonRace>? history_list,
        SceneID entrance_scene,
        Action? on_main_button,
        Action? on_entry_button
    )
    {
        // The texts start empty because Show writes them for each season. With an empty history
        // Show finds no season, and the dialog keeps its text for no races.
        var arg = new MenuRaceSelectDialog.Arg(
            race_name: "",
            season_info: "",
            title: "",
            info: "",
            parent: null,
            "TEXT_ID_NO_RACE_HISTORY",
            is_reuse_scroll_rect: true
        )
        {
            OnMainButton = on_main_button,
            LeadsOn = on_main_button is not null,
        };
        // The list is checked before the dialog is instantiated, so a null list leaves no empty
        // window behind.
        if (history_list is null || MenuRaceSelectDialog.Instantiate(arg) is not { } dialog)
            return null;
        if (dialog.ReuseScrollList is not { } list)
            return dialog;
        (int Season, float ScrollPos)? left_at = m_history_place;
        // Used once: a later opening that doesn't follow a visit to a result starts on the first
        // page. The copy in left_at serves this dialog only.
        m_history_place = null;
        // FindIndex gives -1 when no place was kept or its season is no longer listed, and Max
        // turns that into page 0.
        int first = Math.Max(0, history_list.FindIndex(season => season.seasonDisplayNumber == left_at?.Season));
        var pages = new SideSelect.Arg(
            title: "",
            first,
            history_list.ConvertAll(static season => "TEXT_ID_GP_RACE_HISTORY_" + season.tab),
            new_list: null,
            flag_auto_change_index: false,
            dialog.ParentSideSelect
        );
        // A side select needs at least one page. Without one its parent isn't switched on here,
        // and the first Show below still runs.
        if (history_list.Count > 0 && SideSelect.Instantiate(pages) is { } select)
        {
            dialog.ParentSideSelect.GameObject.SetActive(true);
            pages.OnChanged.AddListener(index =>
            {
                // Pages count from 0 and tabs from 1, so index 2 shows the season with tab 3. This
                // holds only while the list is ordered by tab without gaps, since the page labels
                // are made in list order.
                select.ChangeIndex(index);
                Show(index + 1, is_first: false);
            });
        }
        Show(first + 1, is_first: true);
        return dialog;

        void Show(int tab, bool is_first)
        {
            // A tab without a season leaves the dialog as it stands.
            if (history_list.Find(season => season.tab == tab) is not { } season)
                return;
            dialog.RaceNameText = TextTable.GetText("TEXT_ID_GP_SEASON", season.seasonDisplayNumber);
            dialog.TitleText = TextTable.GetText(
                "TEXT_ID_ENTRY_HOME_COMPETITION_PERIOD",
                MenuUtility.GetTextDate(season.firstAt),
                MenuUtility.GetTextDate(season.lastAt)
            );
            dialog.LaneTime = BestTimes(season);
            // Set anew for each page, before ItemCount, so that rows filled for the new count read
            // this season. An index past the end gives a null race, which FillRow passes over.
            list.OnUpdateItemAction = (index, row) =>
                FillRow(
                    row,
                    season.raceScheduleList.ElementAtOrDefault(index),
                    entrance_scene == SceneID.SeasonCupTop,
                    (race, is_in_time) =>
                    {
                        if (race.status is MenuRaceSelectListPlate.OPEN or MenuRaceSelectListPlate.ENTERED && (is_in_time || !is_first))
                        {
                            dialog.LeadOn(on_entry_button);
                        }
                        else if (race.status == MenuRaceSelectListPlate.FINISHED)
                        {
                            // Noted before leaving, while the list still has its scroll position.
                            // The season is kept by its display number, not its page, so the place
                            // is found again even if the pages have shifted.
                            m_history_place = (season.seasonDisplayNumber, list.ScrollPos);
                            dialog.LeadOn(() =>
                                MenuRaceSelectRaceResult.ChangeScene(this, race.raceEntryId, RaceCategory.OFFICIAL, entrance_scene)
                            );
                        }
                    }
                );
            // Count first, scrolling after: the scroll target is an index into the rows of this
            // season. On the first page scrolling waits for the end of the opening animation;
            // after a page turn it is done directly.
            list.ItemCount = season.raceScheduleList.Count;
            dialog.OnListChanged();
            if (is_first && season.seasonDisplayNumber == left_at?.Season)
                arg.OnAnimationEnd = () => list.ScrollPos = left_at.Value.ScrollPos;
            else if (is_first)
                arg.OnAnimationEnd = ScrollToNext;
            else
                ScrollToNext();

            void ScrollToNext() => list.BringToTop(NextOf(season.raceScheduleList));
        }
    }

    /// <summary>The first race that is still to come is what the player looks for. Without one, the end of the list.</summary>
    internal static int NextOf(List<SeasonRaceSchedule> races)
    {
        // Computing races count as still to come. With the statuses finished, computing, open the
        // answer is 1; with finished races alone it is the count, one past the last index.
        int next = races.FindIndex(static race =>
            race.status is MenuRaceSelectListPlate.OPEN or MenuRaceSelectListPlate.ENTERED or MenuRaceSelectListPlate.COMPUTING
        );
        return next < 0 ? races.Count : next;
    }

    /// <summary>The player's best time from each lane; -1 for none.</summary>
    internal static List<int> BestTimes(SeasonRace season) =>
        [
            .. Enumerable
                .Range(1, season.laneCount > 0 ? season.laneCount : LANES)
                .Select(lane =>
                    season
                        .raceScheduleList.Where(race => race.startLane == lane && race.time >= 1)
                        .Select(static race => race.time)
                        .DefaultIfEmpty(-1)
                        .Min()
                ),
        ];

    /// <summary>
    /// Fills a row of the reused list. A row that has been shown before already holds a plate as
    /// its first child; that one gets the new race, and its callback with it, so plates don't pile
    /// up and a tap doesn't open the race shown earlier.
    /// </summary>
    private static void FillRow(GameObject row, SeasonRaceSchedule? race, bool has_entry_button, Action<SeasonRaceSchedule, bool> on_detail)
    {
        if (race is null)
            return;
        Transform holder = row.Transform;
        if (holder.ChildCount > 0 && holder.GetChild(0).GetComponent<MenuRaceSelectListPlate>() is { } plate)
        {
            plate.SetArg(race, has_entry_button, is_in_time => on_detail(race, is_in_time));
            return;
        }
        var arg = new MenuRaceSelectListPlate.Arg(race, has_entry_button, row.GetComponent<RectTransform>());
        arg.OnDetail.AddListener(is_in_time => on_detail(race, is_in_time));
        MenuRaceSelectListPlate.Instantiate(arg);
    }

    /// <summary>Races of all kinds, newest first, as the server keeps them.</summary>
    public MenuRaceSelectDialog? InstantiateHistoryDialog(List<RaceResult>? history_list, SceneID entrance_scene, Action? on_main_button)
    {
        if (
            MenuRaceSelectDialog.Instantiate(
                new MenuRaceSelectDialog.Arg(
                    race_name: "",
                    season_info: "",
                    TextTable.GetText("TEXT_ID_RACE_LOG"),
                    "TEXT_ID_RACE_LOG_DESCRIPTION",
                    parent: null,
                    "TEXT_ID_NO_RACE_HISTORY"
                )
                {
                    OnMainButton = on_main_button,
                }
            )
            is not { } dialog
        )
            return null;
        // A null list is treated like an empty one: the window opens without plates.
        foreach (RaceResult race in history_list ?? [])
        {
            var arg = new MenuRaceSelectResultPlate.Arg(
                race.raceCategory,
                race.raceName,
                race.machineName,
                race.position,
                race.time,
                race.entryUnixTime,
                race.eventName,
                race.courseName
            );
            // Each turn of the loop has its own race variable, so each plate opens its own result
            // although the handler runs much later.
            arg.OnDetail.AddListener(() => dialog.LeadOn(() => MenuRaceSelectRaceResult.ChangeScene(this, race, entrance_scene)));
            dialog.AddPartsObj(MenuRaceSelectResultPlate.Instantiate(arg)?.GameObject);
        }
        return dialog;
    }
}
