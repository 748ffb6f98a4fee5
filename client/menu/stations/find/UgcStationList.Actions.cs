/*
 * Carries out what the player picks in the station list: open a station, found one, move the own
 * one or set the home station. Founding and moving first check whether they are allowed and ask
 * for confirmation, then close the list and go on to the station editing scene. The station data
 * stock is shared with the scenes that follow, so its current station is set before they open. The
 * home station is picked in a dialog and changes locally once the server has answered.
 */
using System.Collections;
using Tavrin.Client.MapObject;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.UgcStationListContents;

namespace Tavrin.Client.Menu;

// What a row of the list does: visit a station, found one, move the own one, or choose the one that is home.
public sealed partial class UgcStationList
{
    /// <summary>The list is seen until the station is there.</summary>
    internal void OpenStation(UgcS3Symbol station)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Remembers the group, content and scroll height being left. Map content leaves the
        // earlier memory untouched, and a list that is not in standard form stores height 0.
        if (m_list_contents.SelectContentType != ContentType.Map)
            m_list_contents.Left = (
                m_list_contents.SelectGroupType,
                m_list_contents.SelectContentType,
                m_list_contents.IsStandardFormList ? m_list_scroll.HeightAbove : 0
            );
        StartRoutine(Open());

        IEnumerator Open()
        {
            // The wait comes before the list closes. After it there is no further yield, so
            // closing, setting the current station and changing the scene happen in one step.
            yield return StandingPicture.StandFromNow();
            CloseScene();
            m_station_data_stock.CurrentStationId = station.stationId;
            m_station_data_stock.CurrentSymbolData = station;
            UgcStationMain.ChangeScene(station.stationId);
        }
    }

    private void CreateStation(UgcS3Symbol place)
    {
        // A refusal has two texts: one for a station closed today, the other for the remaining
        // cases.
        if (!m_station_data_stock.CanCreateStation())
        {
            MenuUtility.InstantiateMessageBoxOk(
                m_station_data_stock.HasClosedToday ? "TEXT_ID_UI_STATION_TOMORROW" : "TEXT_ID_UGC_CREATE_STATION_NOT_ENOUGH_UDEMAE"
            );
            return;
        }
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUtility.InstantiateMessageBoxYesNo(
            TextTable.GetText("TEXT_ID_UGC_CREATE_STATION_CONFIRM_PLACE", GeoCodeUtility.GetPlaceName(place.symbolId)),
            yes =>
            {
                if (!yes)
                    return;
                m_station_data_stock.CurrentStationId = place.stationId;
                m_station_data_stock.CurrentSymbolData = place;
                // The official icon needs both an official creator and an official place; either
                // one alone gives the user icon.
                int icon =
                    m_station_data_stock.IsCreateOfficialStation() && GeoCodeUtility.IsOfficialSymbol(place.symbolId)
                        ? DefaultSymbolIconIdOfficial
                        : DefaultSymbolIconIdUser;
                UgcUtility.RequestUgcCreateStation(
                    new UgcUtility.RequestUgcCreateStationArg(
                        place.symbolId,
                        icon,
                        TextTable.GetText("TEXT_ID_UGC_STATION_NAME_DEFAULT"),
                        description: "",
                        [],
                        UgcCreateStation.MusicIds.FirstOrDefault()
                    ),
                    (is_created, id) =>
                    {
                        // The answer may come after this screen is gone, and then no scene is
                        // opened for the new station.
                        if (is_created && m_scene_object != null)
                            SetUpNewStation(place.symbolId, id);
                    }
                );
            },
            "TEXT_ID_UGC_CREATE_STATION_TITLE"
        );
    }

    /// <summary>
    /// Moves on to the new station once the server has given its id, which replaces the one taken
    /// from the place. The home data is marked dirty before synchronizing so that the editing scene
    /// gets the new station's data. The station itself opens after editing has finished.
    /// </summary>
    private void SetUpNewStation(int symbol_id, long station_id)
    {
        SoundUtility.PlayMenuSE(OutGame_SE.UGC_Station_Build);
        UgcStationDataStock stock = m_station_data_stock;
        stock.ResetMyStation();
        stock.CurrentStationId = station_id;
        CloseScene();
        stock.Home.SetDirty();
        stock.Home.Synchronize(_ =>
            UgcCreateStation
                .OpenSceneAsUpdate(symbol_id, stock.Home, on_updated: null, flag_cancel: false)
                ?.AddFinishedEvent(_ => MenuUtility.WaitCount(1, () => UgcStationMain.ChangeScene(station_id)))
        );
    }

    private void MoveMyStation(UgcS3Symbol place)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        long now = TimeUtility.GetNowUnixTime();
        // The first reason that applies is the one shown. The tournament reason holds strictly
        // before the closing time: with EntryClosedAt 1000, a move at 999 is refused and one at
        // 1000 is not. It also needs a station of one's own.
        string? refusal =
            m_station_data_stock.IsCreateOfficialStation() ? "TEXT_ID_UGC_OFFICIAL_USER_CANT_TRANSFER_STATION"
            : GeoCodeUtility.IsOfficialSymbol(place.symbolId) ? "TEXT_ID_UGC_TRANSFER_STATION_TO_OFFICIAL_FAILURE"
            : now < UserDataHolder.UgcTournamentInfo.EntryClosedAt && m_station_data_stock.HasMyStation
                ? "TEXT_ID_UGC_CANT_TRANSFER_STATION_DURING_TOURNAMENT"
            : null;
        if (refusal is not null)
        {
            MenuUtility.InstantiateMessageBoxOk(refusal);
            return;
        }
        // A finishing time of 0 means there is no flag to lose, and one that has passed doesn't
        // count either.
        bool has_flag =
            m_stamprally_event_simple.SimpleStampRallyEvent is { adFlagFinishedTime: not 0 } rally && now < rally.adFlagFinishedTime;
        MenuUtility.InstantiateMessageBoxYesNo(
            TextTable.GetText("TEXT_ID_UGC_TRANSFER_STATION_DIALOG_BODY", GeoCodeUtility.GetPlaceName(place.symbolId)),
            yes =>
            {
                // A running flag calls for a second yes, since the move makes it invalid. A no to
                // either question leaves the station where it is.
                if (yes && has_flag)
                    MenuUtility
                        .InstantiateMessageBoxYesNo("TEXT_ID_UGC_STATION_STAMPRALLY_AD_FLAG_INVALIDATED", sure =>
                        {
                            if (sure)
                                Move(place.symbolId);
                        })
                        ?.WarnOfLoss();
                else if (yes)
                    Move(place.symbolId);
            },
            "TEXT_ID_UGC_TRANSFER_STATION_DIALOG_TITLE"
        );
    }

    /// <summary>
    /// Brings the home data up to date before the transfer scene is given it. If it is already
    /// synchronized, the loop below ends at once.
    /// </summary>
    private void Move(int symbol_id)
    {
        m_station_data_stock.CurrentStationId = m_station_data_stock.MyStationId;
        UgcStationDataHome home = m_station_data_stock.Home;
        if (home.NeedsSynchronize())
            home.Synchronize();
        CoroutineHelper.StartStaticCoroutine(Open());

        IEnumerator Open()
        {
            while (home.IsSynchronizing())
                yield return null;
            if (!home.IsSynchronized())
                yield break; // the failure was shown
            // Looked up again after the wait, as the list may have been closed in the meantime.
            GetFacade()?.CloseScene();
            UgcCreateStation.OpenSceneAsTransfer(symbol_id, home);
        }
    }

    private void OpenHomeStationDialog()
    {
        var arg = new SelectDialog.Arg(
            "TEXT_ID_UGC_STATION_LIST_SET_HOME_STATION_DIALOG",
            "TEXT_ID_OK",
            "TEXT_ID_CANCEL",
            flag_button_auto_close: false
        );
        if (
            SelectDialog.Instantiate(arg) is not { } dialog
            || ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large)) is not { } list
        )
            return;
        dialog.AddPartsObj(UgcUtility.Centered("TEXT_ID_UGC_STATION_LIST_SET_HOME_STATION_DIALOG_DESCRIPTION"));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        dialog.AddPartsObj(list);
        list.AddPlateObj(MenuUtility.InstantiateSpacer()!.GameObject); // the first one's marks stand over its edge
        // 0 stands for no choice. Otherwise the present home station is marked from the start, and
        // confirming without a new choice sends its id.
        m_set_home_station_id = m_list_contents.GetHomeStation()?.stationId ?? 0;
        foreach (UgcS3Symbol station in m_list_contents)
        {
            UgcStationPlate plate = UgcStationPlate.Instantiate(
                new UgcStationPlate.Arg(station, UgcStationPlate.DispType.SimpleInfo, OnCreate: null, chosen =>
                {
                    m_set_home_station_id = chosen.stationId;
                    SoundUtility.PlayMenuSE_NORMALDECIDE();
                })
            )!;
            plate.IsDisplayHomeStation = true;
            // Reads the field when asked instead of keeping an id, so the plates share one choice
            // and the mark can move from one to another.
            plate.GetHomeStationIdAction = () => m_set_home_station_id;
            list.AddPlateObj(plate.GameObject);
        }
        // The dialog doesn't close by itself, so it stays open when nothing is chosen or the
        // request brings no answer. The local home station changes after an answer.
        arg.OnMainButton.AddListener(() =>
        {
            if (m_set_home_station_id == 0)
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_STATION_LIST_SET_HOME_STATION_DIALOG_DESCRIPTION");
            else
                UgcUtility.Ask(Api.UgcStationRegular, new() { stationId = m_set_home_station_id }, answer =>
                {
                    if (answer is null)
                        return;
                    m_station_data_stock.SetHomeStation(m_set_home_station_id);
                    UserDataHolder.UserInfo.SetDirty();
                    // The favourites are marked as outdated in either case but fetched at once
                    // only if they are the content on show.
                    m_list_contents.SetDirty(ContentType.Favorite);
                    if (m_list_contents.SelectContentType == ContentType.Favorite)
                        m_list_contents.Synchronize();
                    dialog.Close();
                });
        });
        arg.OnSubButton.AddListener(() =>
        {
            m_set_home_station_id = 0;
            dialog.Close();
        });
    }
}
