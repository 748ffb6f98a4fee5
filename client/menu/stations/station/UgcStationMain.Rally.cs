/*
 * Decides which races of the station stamp the player's rally card, and lets the owner set the
 * flag that calls racers. The first part serves the balloons of the race panel:
 * hasStamprallyCourse looks at all slots, isCurrentStamprallyCourse at the selected one, and both
 * ask IsRallyOnHere before IsRallyCourse. The second part begins at the button, which opens a
 * dialog whose OK runs SetUpFlag; that checks again, sends the request and reports the outcome.
 * Refusals use the same dialog, with a way to the race list.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The stamp rally: which races here stamp the card, and the flag with which an owner calls the racers.
public sealed partial class UgcStationMain
{
    private const string FAILURE = "TEXT_ID_UGC_STATION_STAMPRALLY_SETUP_AD_FAILURE",
        TO_RACES = "TEXT_ID_UGC_STATION_STAMPRALLY_TRANSIT_TO_RACE_CREATE";

    [SceneData]
    private GameObject m_set_stamprally_ad_button_display = null!;

    private void updateStampRallyInfo() => m_set_stamprally_ad_button_display.SetActive(isSettableStamprallyAdFlag());

    private bool isSettableStamprallyAdFlag()
    {
        // Only the owner of this station can set the flag, and only while its rally is open.
        if (
            !m_stock.CurrentIsMyStation
            || Home?.stampRally is not { } rally
            || !UgcStationDataStampRallyEventSimple.IsOpen(rally, TimeUtility.GetNowUnixTime())
        )
            return false;
        // A rally that asks nothing of owners takes everybody.
        return rally.ownerWhere.Count == 0
            || MasterDataHolder.MasterDataUgcSymbol?.GetData(Home.symbolId) is { } symbol
                && UgcUtility.EnumerateUgcStampRallyNeedsSections(rally.ownerWhere).Any()
                && UgcUtility.IsMetUgcStampRallyAdFlagCondition(rally.ownerWhere, symbol.prefectureCode);
    }

    public void OnClickedButtonStampRallySetUpAd()
    {
        // If there is no rally or no finish time the comparison with null is false, and the dialog
        // opens. A flag that is still up is only confirmed, without another request.
        if (Home?.stampRally?.adFlagFinishedTime > TimeUtility.GetNowUnixTime())
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_STATION_STAMPRALLY_SETUP_AD_SUCCESS");
        else
            openStampRallyAdFlagDialog(
                "TEXT_ID_UGC_STATION_STAMPRALLY_SETUP_AD_DESCRIPTION",
                "TEXT_ID_UGC_STATION_STAMPRALLY_SETUP_AD_TITLE",
                "TEXT_ID_OK",
                SetUpFlag
            );
    }

    private void SetUpFlag()
    {
        // Checked again because the rally may have closed while the dialog was open.
        if (Home?.stampRally is { } rally && !UgcStationDataStampRallyEventSimple.IsOpen(rally, TimeUtility.GetNowUnixTime()))
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_STATION_STAMPRALLY_AD_FLAG_NOT_OPENED", title: FAILURE);
        else if (SelectedRace is null)
            openStampRallyAdFlagDialog("TEXT_ID_UGC_STATION_STAMPRALLY_SETUP_AD_NO_RACE", FAILURE, TO_RACES, openRaceList);
        else
            HTTPQueue
                .Enqueue(Api.UgcStampRallySetUpAdFlag)
                .WithIgnoreErrorCode(Protocol.Definitions.ErrorCode.GAME_UGC_STAMP_RALLY_UN_MATCH_STAMP_RALLY_REGULATION)
                .OnSuccess.AddListener(done =>
                {
                    // An answer of another type is told as an unknown error; a proper answer can
                    // still refuse through its result, which leads to the race list.
                    if (done.Response is not ApiTavrinResponseUgcStampRallySetUpAdFlag answer)
                        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_NETWORK_UNKNOWN_ERROR");
                    else if (!answer.result)
                        openStampRallyAdFlagDialog(
                            "TEXT_ID_UGC_STATION_STAMPRALLY_SETUP_AD_CONDITION",
                            FAILURE,
                            "TEXT_ID_UI_MY_RACES", // there may be no free place for another
                            openRaceList
                        );
                    else
                    {
                        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_STATION_STAMPRALLY_SETUP_AD_SUCCESS");
                        // The stored station is marked as outdated, and the finish time is set by
                        // hand to the rally's end, so that another press finds the flag up without
                        // waiting for new data.
                        m_stock.Home.SetDirty();
                        if (Home?.stampRally is { } here)
                            here.adFlagFinishedTime = here.endTime;
                        // The data above are changed even if the station has been left; only the
                        // view needs it alive.
                        if (!IsDestroyed)
                            ShowChangedHome();
                    }
                });
    }

    /// <summary>Says what it is about, and which sections the race must have.</summary>
    private void openStampRallyAdFlagDialog(string message, string title, string ok_message, Action on_ok)
    {
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(title, ok_message, on_ok, "TEXT_ID_CANCEL", on_sub: null);
        dialog?.AddPartsObj(UgcUtility.Centered(message));
        // Entries with id or quantity 0 name no section and are left out.
        List<(int id, int quantity)> needed =
        [
            .. UgcUtility
                .EnumerateUgcStampRallyNeedsSections(Home?.stampRally?.ownerWhere)
                .Where(static one => one is { id: not 0, quantity: not 0 }),
        ];
        if (dialog == null || needed.Count == 0)
            return;
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        // One number is shown for all the sections, that of the last entry, and the icons each
        // carry 1. With needs of 2 for ids 5 and 7 the text says 2 above two icons.
        dialog.AddPartsObj(
            PartitionTextLayout.Instantiate(
                new PartitionTextLayout.Arg(
                    TextTable.GetText("TEXT_ID_UGC_STATION_STAMPRALLY_SETUP_AD_SECTION_COUNT", needed[^1].quantity),
                    Parent: null
                )
            )
        );
        var icons = ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Small));
        icons?.AddIconList(
            MenuUtility.GetItemIconInfoList([.. needed.Select(static one => new SimpleItem { itemId = one.id, quantity = 1 })])
        );
        dialog.AddPartsObj(icons);
    }

    /// <summary>
    /// Looks at the first race of each slot, whichever is selected.
    /// </summary>
    private bool hasStamprallyCourse() =>
        IsRallyOnHere() && UgcUtility.GetCurrentRaceInfoList()?.Exists(slot => IsRallyCourse(slot.raceInfo.FirstOrDefault())) == true;

    private bool isCurrentStamprallyCourse() => IsRallyOnHere() && IsRallyCourse(SelectedRace);

    /// <summary>
    /// A station already played for this rally stamps no more. Conditions for owners without any
    /// for races rule the station out: with currentWhere empty and ownerWhere holding 2 this is
    /// false, with both empty it is true.
    /// </summary>
    private bool IsRallyOnHere() =>
        Home?.stampRally is { } rally
        && !rally.playedStationIds.Contains(m_stock.Home.StationId)
        && UgcStationDataStampRallyEventSimple.IsOpen(rally, TimeUtility.GetNowUnixTime())
        && (rally.currentWhere.Count > 0 || rally.ownerWhere.Count == 0);

    /// <summary>
    /// Call it only after IsRallyOnHere has held: Home and its rally are used here without a null
    /// check. No race, or a station symbol missing from the master data, counts as no match.
    /// </summary>
    private bool IsRallyCourse(UgcRaceInfo? race) =>
        race is not null
        && MasterDataHolder.MasterDataUgcSymbol?.GetData(Home!.symbolId) is { } symbol
        && UgcUtility.IsMetUgcStampRallyCourse(
            Home.stampRally!.currentWhere,
            new UgcUtility.StampRallyContext
            {
                CourseSection = race.course?.sectionList,
                PrefectureCode = symbol.prefectureCode,
                SymbolType = symbol.symbolType,
            }
        );
}
