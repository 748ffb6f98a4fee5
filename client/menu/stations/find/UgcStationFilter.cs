/*
 * Holds the one station filter of the running game, answers whether a station passes it, and
 * builds the dialog that edits it. The dialog fills its check boxes from the stored filter and
 * writes nothing back until Confirm finds the choice valid. It then refreshes the map and scrolls
 * the station list to its top. A null filter or a null list inside it sets no condition, which is
 * why a fully checked group is stored as null.
 */
using Tavrin.Client.MapObject;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the player wants to see of the stations, on the map and in the lists, until the game is left.</summary>
public static class UgcStationFilter
{
    public const int TournamentAreaGroupId = 1;
    private const float CELL = 236;
    /// <summary>
    /// The position of a text is the number of its enum value, since the dialog casts check box
    /// indexes to TimeAttackType and EventType. A new kind needs its text and its enum value at the
    /// same place, before Num.
    /// </summary>
    private static readonly string[] TimeAttackTypeNameList = ["TEXT_ID_NONE", "TEXT_ID_TIME_ATTACK", "TEXT_ID_TOURNAMENT"],
        EventTypeNameList = ["TEXT_ID_NONE", "TEXT_ID_STAMPRALLY"];
    /// <summary>
    /// Null until a dialog is first confirmed, and again after ClearFilterInfo.
    /// </summary>
    private static FilterInfo? s_filter_info;

    /// <summary>A list that is missing asks for nothing; an empty one lets nobody through.</summary>
    public sealed class FilterInfo
    {
        public enum TimeAttackType
        {
            None,
            TimeAttackNormal,
            TimeAttackTournament,
            Num,
            Invalid = -1,
        }

        public enum EventType
        {
            None,
            Stamprally,
            Num,
            Invalid = -1,
        }

        public List<int>? PrefectureCodeList { get; set; }
        public List<TimeAttackType>? TimeAttackTypeList { get; set; }
        public List<EventType>? EventTypeList { get; set; }

        public bool IsExistPrefectureCode() => PrefectureCodeList is not null;

        public bool IsExistTimeAttackPlan() => TimeAttackTypeList is not null;

        public bool IsExistEventType() => EventTypeList is not null;

        /// <summary>
        /// Tests for null and not for length, so an empty list counts as a condition that is set.
        /// </summary>
        public bool IsExist() => IsExistPrefectureCode() || IsExistTimeAttackPlan() || IsExistEventType();

        /// <summary>
        /// The three conditions must hold together, while within one list a single match is enough.
        /// A null list makes the comparison yield null, which is not false, so that condition
        /// passes.
        /// </summary>
        public bool CheckFilter(UgcS3Symbol? symbol)
        {
            if (symbol is null)
                return false;
            GeoCodeUtility.GetPrefectureAndCityIDFromSymbolID(symbol.symbolId, out int prefecture, out _);
            if (PrefectureCodeList?.Contains(prefecture) == false)
                return false;
            // Read once so that the time attack and the rally are judged at the same moment.
            long now = TimeUtility.GetNowUnixTime();
            return TimeAttackTypeList?.Contains(TimeAttackOf(symbol, now)) != false
                && EventTypeList?.Contains(UgcUtility.IsStampRallyStation(symbol, now) ? EventType.Stamprally : EventType.None) != false;
        }

        /// <summary>
        /// The start belongs to the event and the end does not: with 100 and 200, a station counts
        /// from 100 to 199 and is None at 200.
        /// </summary>
        private static TimeAttackType TimeAttackOf(UgcS3Symbol symbol, long now) =>
            now >= symbol.eventStartedTime && now < symbol.eventEndedTime
                ? convertTimeAttackPlanToTimeAttackType(symbol.eventPlanType)
                : TimeAttackType.None;

        /// <summary>
        /// An unknown plan becomes Invalid, which is -1 and has no check box. Such a station
        /// therefore passes a filter made by the dialog only while its time attack list is null.
        /// </summary>
        private static TimeAttackType convertTimeAttackPlanToTimeAttackType(int plan) =>
            plan switch
            {
                Ugc.TIME_ATTACK_PLAN_TYPE_NORMAL => TimeAttackType.TimeAttackNormal,
                Ugc.TIME_ATTACK_PLAN_TYPE_TOURNAMENT or Ugc.TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT =>
                    TimeAttackType.TimeAttackTournament,
                _ => TimeAttackType.Invalid,
            };
    }

    /// <summary>
    /// With no filter stored the answer is true even for a null symbol, whereas a stored filter
    /// refuses null.
    /// </summary>
    public static bool CheckFilter(UgcS3Symbol? symbol) => s_filter_info?.CheckFilter(symbol) ?? true;

    /// <summary>
    /// A stored filter can still have three null lists, after a confirmation with everything
    /// checked, and then this is false.
    /// </summary>
    public static bool IsExist() => s_filter_info?.IsExist() ?? false;

    public static bool ShowsRallies => s_filter_info?.EventTypeList?.Contains(FilterInfo.EventType.Stamprally) != false;

    /// <summary>How many kinds of conditions there are: places, races against the clock, rallies.</summary>
    public static int Count =>
        s_filter_info is { } filter
            ? new[] { filter.IsExistPrefectureCode(), filter.IsExistTimeAttackPlan(), filter.IsExistEventType() }.Count(static is_set =>
                is_set
            )
            : 0;

    /// <summary>
    /// Drops the stored conditions without redrawing the map or the list; that is left to the
    /// caller.
    /// </summary>
    public static void ClearFilterInfo() => s_filter_info = null;

    /// <summary>
    /// Returns null when master data is missing or when the scroll list or the dialog can't be
    /// made. The boxes are made before the dialog because its check button text depends on their
    /// state.
    /// </summary>
    public static SelectDialog? InstantiateStationFilterDialog()
    {
        if (
            MasterDataHolder.MasterDataUgcArea is not { } areas
            || MasterDataHolder.MasterDataUgcRegion is not { } regions
            || MasterDataHolder.MasterDataUgcPrefecture is not { } prefectures
        )
            return null;
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large)) is not { } list)
            return null;
        // Declared ahead of their values because the handlers and Refresh below capture these
        // variables and read them when they run.
        SelectDialog? dialog = null;
        ButtonGridLayout? all_prefectures = null;
        List<CheckBox> prefecture_boxes = [],
            all = [];
        List<List<int>> codes = [];

        foreach (
            IGrouping<int, UgcAreaMaster> region in (areas.ExtractDataByTournamentAreaGroupId(TournamentAreaGroupId) ?? []).GroupBy(
                static area => area.ugcRegionId
            )
        )
        {
            // Skipping comes before both lists grow, so codes and prefecture_boxes keep the same
            // length and order. Confirm pairs them by position.
            if (regions.GetData(region.Key) is not { } known)
                continue;
            List<UgcPrefectureMaster> rows =
            [
                .. region.Select(area => prefectures.GetData(area.prefectureCode)).OfType<UgcPrefectureMaster>(),
            ];
            // Taken from the same rows as the texts and checks, so the code at position i belongs
            // to check i of this region's box.
            codes.Add([.. rows.Select(static row => row.prefectureCode)]);
            prefecture_boxes.Add(
                AddBox(
                    known.regionName,
                    [.. rows.Select(static row => row.prefectureName)],
                    [.. rows.Select(static row => s_filter_info?.PrefectureCodeList?.Contains(row.prefectureCode) != false)]
                )
            );
        }
        AddSpacer();
        all_prefectures = ButtonGridLayout.Instantiate(
            new ButtonGridLayout.Arg(
                [PlacesText(prefecture_boxes)],
                _ =>
                {
                    CheckAll(prefecture_boxes);
                    Refresh();
                },
                null
            )
        );
        list.AddPlateObj(all_prefectures!.GameObject);
        AddSpacer();
        CheckBox time_attack = AddBox(
            TextTable.GetText("TEXT_ID_FILTER_TILTE_TIME_ATTACK_TYPE"),
            [.. TimeAttackTypeNameList],
            [
                .. TimeAttackTypeNameList.Select(
                    static (_, i) => s_filter_info?.TimeAttackTypeList?.Contains((FilterInfo.TimeAttackType)i) != false
                ),
            ]
        );
        AddSpacer();
        CheckBox events = AddBox(
            TextTable.GetText("TEXT_ID_FILTER_TILTE_EVENT_TYPE"),
            [.. EventTypeNameList],
            [.. EventTypeNameList.Select(static (_, i) => s_filter_info?.EventTypeList?.Contains((FilterInfo.EventType)i) != false)]
        );
        AddSpacer();
        // Must be filled before the dialog argument is built, since AllCheckText reads it there
        // for the first label.
        all = [.. prefecture_boxes, time_attack, events];

        var arg = new SelectDialog.Arg(
            "TEXT_ID_UI_TITLE_FILTER",
            "TEXT_ID_OK",
            "TEXT_ID_CANCEL",
            check_button_text: AllCheckText(all),
            flag_button_auto_close: false
        );
        // Automatic closing is off, so Confirm runs after the closing animation and can open the
        // same dialog again with its boxes unchanged if the choice is not valid.
        arg.OnMainButton.AddListener(() => dialog!.StartCloseAnimation(Confirm));
        arg.OnSubButton.AddListener(() => dialog!.Close());
        arg.OnCheckButton.AddListener(() =>
        {
            CheckAll(all);
            Refresh();
        });
        dialog = SelectDialog.Instantiate(arg);
        dialog?.AddPartsObj(list);
        dialog?.TakeReturn();
        return dialog;

        void AddSpacer() => list.AddPlateObj(MenuUtility.InstantiateSpacer()!.GameObject);

        CheckBox AddBox(string title, List<string?> texts, List<bool> checks)
        {
            list.AddPlateObj(TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleS, title))!.GameObject);
            var box_arg = new CheckBox.Arg(texts, checks, flag_multi: true, parent: null, CELL);
            box_arg.OnSelected.AddListener(_ => Refresh());
            CheckBox box = CheckBox.Instantiate(box_arg)!;
            list.AddPlateObj(box.GameObject);
            return box;
        }

        // Works out both labels anew from the boxes, because a single check can change whether a
        // whole group is checked. The null guards cover a label or dialog that isn't there.
        void Refresh()
        {
            all_prefectures.OrNull()?.ChangeText(0, PlacesText(prefecture_boxes));
            dialog.OrNull()?.ButtonLayout?.ChangeButtonCheckText(AllCheckText(all));
        }

        void Confirm() =>
            MenuSortSetting.InstantiateMessageBoxErrorFilter(
                [
                    (prefecture_boxes, "TEXT_ID_PREFECTURE"),
                    ([time_attack], "TEXT_ID_FILTER_TILTE_TIME_ATTACK_TYPE"),
                    ([events], "TEXT_ID_FILTER_TILTE_EVENT_TYPE"),
                ],
                is_valid =>
                {
                    if (!is_valid)
                    {
                        dialog.OrNull()?.StartOpenAnimation();
                        return;
                    }
                    s_filter_info ??= new FilterInfo();
                    // Flattens the checked codes of the regions into one list. With codes [10, 11]
                    // and [20] and checks [true, false] and [true], the result is [10, 20]; with
                    // everything checked it is null.
                    s_filter_info.PrefectureCodeList = MenuUtility.IdCheckBoxAllChecked([.. prefecture_boxes])
                        ? null
                        :
                        [
                            .. prefecture_boxes
                                .Zip(codes)
                                .SelectMany(static one => one.Second.Where((_, i) => one.First!.GetCheckList()![i])),
                        ];
                    // Chosen gives the checked positions, so [0, 2] becomes None and
                    // TimeAttackTournament.
                    s_filter_info.TimeAttackTypeList = Chosen(time_attack)?.ConvertAll(static i => (FilterInfo.TimeAttackType)i);
                    s_filter_info.EventTypeList = Chosen(events)?.ConvertAll(static i => (FilterInfo.EventType)i);
                    // Comes after the three lists are written, so that the map is redrawn with the
                    // complete new filter.
                    UgcMap.GetFacade()?.RefreshFilter();
                    UgcStationList.GetFacade()?.ScrollToTop();
                    dialog.OrNull()?.Close();
                }
            );
    }

    private static string AllCheckText(List<CheckBox> boxes) =>
        MenuSortSetting.GetTextIdFilterButtonAllCheck(MenuUtility.IdCheckBoxAllChecked([.. boxes]));

    private static string PlacesText(List<CheckBox> boxes) =>
        MenuUtility.IdCheckBoxAllChecked([.. boxes]) ? "TEXT_ID_UI_CLEAR_PLACES" : "TEXT_ID_UI_ALL_PLACES";

    /// <summary>
    /// A partly checked group becomes fully checked; one that is already full is cleared.
    /// </summary>
    private static void CheckAll(List<CheckBox> boxes) =>
        MenuUtility.SetCheckBoxCheckFlag([.. boxes], !MenuUtility.IdCheckBoxAllChecked([.. boxes]));

    /// <summary>None when everything is checked.</summary>
    private static List<int>? Chosen(CheckBox? box) =>
        !box.IsAlive() || box.IsAllChecked()
            ? null
            : [.. box.GetCheckList()!.Select(static (is_checked, i) => is_checked ? i : -1).Where(static i => i >= 0)];
}
