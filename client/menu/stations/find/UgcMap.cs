/*
 * Shows the stations on a map and leads from there to lists, filters and records. Gather collects
 * the answers the map needs and the place to open at; Setup then either tells of a new day or
 * calls setup, which initializes the map and begins the greetings. Choosing places on the map ends
 * in ShowInList, which fills the station list's contents before the list opens. The plate of the
 * prefecture in view follows the map's middle, except while m_is_place_chosen holds it to a chosen
 * place.
 */
using Tavrin.Client.MapObject;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>All stations on a map: where the way to every station begins.</summary>
[SceneBehaviour]
public sealed partial class UgcMap : MenuScreen, ILinkFollower
{
    /// <summary>
    /// The level at which the gauge counts as full, the most prefectures named in one level-up
    /// message, and the numbers of advice texts that AdviceTextCount adds up.
    /// </summary>
    private const int PREFECTURE_MAX_LEVEL = 999,
        PREFECTURE_LEVEL_UP_DETAIL_TEXT_MAX = 5,
        AdviceDefaultTextCount = 2,
        AdviceStampRallyTextCount = 1;
    /// <summary>
    /// The place that the first lesson points at, and the button id by which executeTutorial knows
    /// that its arrow belongs on that place.
    /// </summary>
    private const int TUTORIAL_SYMBOL = 213108000,
        BUTTON_TUTORIAL_SYMBOL = 120005;

    [SceneData]
    private UgcFooterController m_footer_controller = null!;

    [SceneData]
    private UgcStationListContents m_list_content = null!;

    [SceneData]
    private MapObjectManager m_map_object = null!;

    [SceneData]
    private GameObject m_empty_button_root = null!;

    /// <summary>Free places are hidden; they are shown.</summary>
    [SceneData]
    private Image[] m_empty_button_list = [];

    /// <summary>Only there while stations are filtered out, and says so.</summary>
    [SceneData]
    private GameObject m_obj_filter = null!;

    /// <summary>Comes when the map knows what it shows.</summary>
    [SceneData]
    private GameObject m_obj_prefecture = null!;

    [SceneData]
    private Label m_exp_name_text = null!;

    [SceneData]
    private Label m_exp_level_text = null!;

    [SceneData]
    private Image m_exp_gauge = null!;

    [SceneData]
    private GameObject m_exp_gauge_text = null!;

    [SceneData]
    private Image m_prefecture_plate_image = null!;

    [SceneData]
    private UserInfo m_user_info = null!;

    [SceneData]
    private UgcStationDataStampRally m_stamprally_data = null!;

    [SceneData]
    private Animator m_animator_advice = null!;

    [SceneData]
    private Label m_text_advice = null!;
    /// <summary>
    /// Null until the answer has come, empty if it failed. In both cases onChangePrefecture shows
    /// the level as unknown.
    /// </summary>
    private List<PrefectureLevelInfo>? m_prefecture_level_list;
    private int m_now_select_prefecture_code,
        m_open_symbol_id;
    /// <summary>
    /// Kept after the first answer so that opening the dialog again needs no request; choosing a
    /// region there drops it.
    /// </summary>
    private UgcRecordPlayedDialog.Arg? m_play_info_arg;
    /// <summary>
    /// This visit's copy of the shared flag, which Gather turns off.
    /// </summary>
    private bool m_todays_first_transion;

    protected override bool ShowsItself => true;

    /// <param name="open_symbol_id">In the middle of the view; 0 = the player's own station.</param>
    public static SceneRequest? ChangeSceneToStation(int open_symbol_id) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UgcMap, open_symbol_id);

    public static SceneRequest? ChangeScene() => ChangeSceneToStation(0);

    /// <summary>
    /// Null while the map's scene isn't there, so callers use it with a null check.
    /// </summary>
    public static UgcMap? GetFacade() => SceneStock.GetSceneObject(SceneID.UgcMap)?.FindFacade<UgcMap>();

    public MapObjectManager MapManager => m_map_object;

    public void CloseScene() => m_scene_object.OrNull()?.CloseSelfScene();

    protected override void Gather(Needs needs, object?[] arg)
    {
        // No argument, or one that isn't an int, counts as 0.
        m_open_symbol_id = arg.FirstOrDefault() as int? ?? 0;
        needs.Bar(UgcFooter.AddScene(), () => m_footer_controller.ChangeInfo(OnClickedButtonClose));
        // While the first lesson is still to come, a requested place is ignored and the map opens
        // at the initial location.
        if (!MenuTutorialManager.CheckClear(Protocol.Definitions.Tutorial.UGC))
            m_open_symbol_id = 0;
        else if (m_open_symbol_id == 0 && UgcUtility.GetMyStationId() != 0)
            needs.Answer(
                (Action done) => UgcUtility.Ask(Api.UgcStationListIds, new() { stationIds = [UgcUtility.GetMyStationId()] }, answer =>
                    {
                        m_open_symbol_id = answer?.symbolIdList.FirstOrDefault() ?? 0;
                        done();
                    })
            );
        // A failed request ends in an empty list and still calls done, so the map opens without
        // levels instead of waiting on.
        needs.Answer(
            (Action done) =>
                UgcUtility.RequestUgcPrefectureLevel(
                    (_, answer) =>
                    {
                        m_prefecture_level_list = answer?.prefectureLevelList ?? [];
                        done();
                    }
                )
        );
        DataAsset.Get<UgcFavoriteStation>().SetDirty(); // one of them may have closed
        // The marks on the map ask once where a stamp is.
        UgcUtility.Refresh(needs, UserDataHolder.UgcTournamentInfo, DataAsset.Get<UgcStationDataStampRallyEventSimple>());
        // Copied before it is turned off, so this map keeps the answer for its tournament dialog
        // while a later one finds false.
        m_todays_first_transion = UgcUtility.IsTodaysFirstTransition;
        UgcUtility.IsTodaysFirstTransition = false;
    }

    protected override void Setup()
    {
        if (SceneStock.Contains(SceneID.UgcStationList) && SceneStock.GetSceneObject(SceneID.UgcFooter) is { } bar)
            bar.IsFrontOf = SceneID.UgcStationList;
        MapBGMUtility.PlayBGM();
        // On a new day setup isn't called at all: the map is neither shown nor initialized, and
        // the message leads home.
        if (m_user_info.IsDayChanged)
            TellDayChange(m_user_info);
        else
            setup(m_open_symbol_id);
    }

    /// <summary>Who looks at the map while the day begins is led to its greeting, too.</summary>
    protected override void OnNewHour() => MenuUtility.WaitSynchronizeUserInfo(m_scene_object, flag_set_dirty: true, () =>
        {
            // Asked after the synchronizing, in which time the map may have been closed.
            if (!IsDestroyed && IsAtRest && m_user_info.IsDayChanged)
                TellDayChange(m_user_info);
        });

    /// <summary>A new day begins at home.</summary>
    internal static void TellDayChange(UserInfo user_info) => MenuUtility.InstantiateMessageBoxOk("TEXT_ID_DAY_CHANGED", () =>
        {
            // Turned off before leaving, or the next map would tell of the same day again.
            user_info.IsDayChanged = false;
            PitBoxScene.ChangeScene(flag_force_request_banner_list: true);
        });

    protected override void OnDestroyed()
    {
        // setup reads this when the map opens again. It is kept as a whole number, 7.6 as 8, and a
        // zoom of 0 leaves the earlier value.
        if (m_map_object.CurrentZoom is > 0 and var zoom)
            DataAsset.Get<UgcStationListContents>().LeftZoom = (int)MathF.Round(zoom);
        if (SceneStock.Contains(SceneID.UgcStationList))
            m_scene_object.OrNull()?.CloseSceneWithTag(SceneID.UgcStationList);
        // The advice runs as a static coroutine, so it is stopped here by hand and not left to end
        // with the map.
        CoroutineHelper.StopStaticCoroutine(m_advice);
    }

    private void setup(int open_symbol_id)
    {
        Show();
        // The coordinates are looked up for a place other than 0; a place without any falls back
        // to the initial location as well.
        if (open_symbol_id == 0 || !GeoCodeUtility.GetSymbolCoord(open_symbol_id, out int latitude, out int longitude))
            GeoCodeUtility.GetInitialLocation(out latitude, out longitude);
        var server = new ServerMapProperty();
        int zoom = server.ZoomRange[0]; // the first visit begins with the whole country
        // After the zoom lesson the initial zoom applies, and the one the map was left with goes
        // before it: a LeftZoom of 9 opens at 9, a LeftZoom of 0 at the initial zoom. The clamp
        // below keeps either within the server's range.
        if (MenuTutorialManager.CheckClear(Protocol.Definitions.Tutorial.UGC_ZOOM))
        {
            GeoCodeUtility.GetInitialZoom(out zoom);
            if (DataAsset.Get<UgcStationListContents>().LeftZoom is > 0 and var left)
                zoom = left;
        }
        m_map_object.Initialize(
            new SetupArgs
            {
                InitLatitude = latitude,
                InitLongitude = longitude,
                InitZoom = Math.Clamp(zoom, server.ZoomRange[0], server.ZoomRange[^1]),
                ServerProperty = server,
                OnInitialized = static is_success =>
                {
                    if (is_success)
                        MapBGMUtility.SetBGMBlockOnInitialized();
                },
                OnArroundSymbols = onSelectedArround,
                OnEmptySymbols = places =>
                {
                    // Free places around the middle belong to no chosen station, so the plate goes
                    // back to following the map before they are listed.
                    ForgetPlace();
                    ShowInList(Sorted(places, m_map_object.GetCameraCurrentLocation()));
                },
                OnEmptySymbolsFailed = static () =>
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_FREE_PLACES_FAILED", flag_error_se: true),
                OnChangeZoomLevel = MapBGMUtility.OnChangeZoomLevel,
                OnStartOperation = CloseList,
                OnChangePrefecture = code =>
                {
                    // The map may report another prefecture while the places around a chosen one
                    // are listed; the plate must stay with the chosen one. CloseList, called when
                    // the player starts to move the map, ends this.
                    if (!m_is_place_chosen)
                        onChangePrefecture(code);
                },
                FuncIsVisibleSymbol = static data => UgcStationFilter.CheckFilter(data.S3SymbolData),
            }
        );
        StandingPicture.Instance?.WaitFor(() => m_map_object is { IsDestroyed: false, IsFetching: true });
        setEmptySymbolButton();
        m_obj_filter.SetActive(UgcStationFilter.IsExist());
        UgcUtility.BackSceneId = SceneID.UgcMap;
        startAdvice(0);
        // Each step gets the next as its callback, so the dialogs come one after another: risen
        // levels, lessons, tournament, ghost station. A step that doesn't call back stops those
        // behind it.
        ReportLevelUps(() => waitTutorialMapObject(() => talkUgcTournamentOpenedIfNeed(NotifyGhostStation)));
    }

    private void ReportLevelUps(Action on_finished)
    {
        List<PrefectureLevelInfo> risen = m_prefecture_level_list?.FindAll(static one => one.beforeLevel < one.level) ?? [];
        // Also reached when the levels are missing, and the chain goes on without a message.
        if (risen.Count == 0)
        {
            on_finished();
            return;
        }
        List<string> lines =
        [
            .. risen
                .Take(PREFECTURE_LEVEL_UP_DETAIL_TEXT_MAX)
                .Select(static one =>
                    TextTable.GetText(
                        "TEXT_ID_UGC_PREFECTURE_LEVEL_UP_DETALE",
                        UgcUtility.PrefectureName(one.prefectureCode),
                        one.beforeLevel,
                        one.level
                    )
                ),
        ];
        // With eight risen prefectures five are named and this line stands for the other three.
        if (risen.Count > PREFECTURE_LEVEL_UP_DETAIL_TEXT_MAX)
            lines.Add(TextTable.GetText("TEXT_ID_UGC_PREFECTURE_LEVEL_UP_ABBREVIATION", risen.Count - PREFECTURE_LEVEL_UP_DETAIL_TEXT_MAX));
        string message = string.Join("\n", lines);
        // Rewards come from all risen prefectures, not just from those named in the message.
        List<SimpleItem> rewards = [.. risen.SelectMany(static one => one.reward)];
        OpenResult.Begin("TEXT_ID_UGC_PREFECTURE_LEVEL_UP_TITLE", message, rewards);
        m_scene_object.OpenScene(
            SceneID.ExpGet,
            new ExpGetDialog.SceneArgs { IsPrefectureLevelUp = true },
            (Action)(
                () =>
                {
                    // Null means that no list was opened and so nothing would call Seen; it is
                    // called here to keep the chain going. Otherwise the list gets it as its
                    // callback.
                    if (
                        MenuUtility.InstantiateRewardList(rewards, Seen, message: message, title: "TEXT_ID_UGC_PREFECTURE_LEVEL_UP_TITLE")
                        is null
                    )
                        Seen();
                }
            )
        );

        // Ends the result begun before the scene was opened, then hands over to the next greeting.
        void Seen()
        {
            OpenResult.End();
            on_finished();
        }
    }

    private void NotifyGhostStation()
    {
        // Told for a negative station id, and once: the setting is saved below. Without local
        // settings nothing is told, as it couldn't be noted.
        if (m_user_info.Body.myStationId >= 0 || LocalData.GetInstance() is not { IsShowedMyStationGhostDialog: false } settings)
            return;
        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_MAP_NOTIFY_GHOST_DIALOG");
        settings.IsShowedMyStationGhostDialog = true;
        LocalData.Save();
    }

    // The prefecture in view

    /// <summary>Its prefecture is told, not that of the map's middle, as long as the stations around it are listed.</summary>
    private bool m_is_place_chosen;

    /// <summary>
    /// Gives the plate back to the map at once, with the prefecture of the nearest symbol, where
    /// CloseList just drops the flag. Does nothing if no place is chosen, so it can be called
    /// repeatedly.
    /// </summary>
    internal void ForgetPlace()
    {
        if (!m_is_place_chosen || IsDestroyed)
            return;
        m_is_place_chosen = false;
        onChangePrefecture(m_map_object.GetNearestSymbol()?.prefectureCode ?? 0);
    }

    private void onChangePrefecture(int prefecture_code)
    {
        m_now_select_prefecture_code = prefecture_code;
        // Codes begin at 1; 0 stands for no known prefecture and shows dashes.
        if (prefecture_code < 1)
        {
            ShowPrefecture("--", "--", gauge: 0, is_full: false, 1);
            return;
        }
        string name = UgcUtility.PrefectureName(prefecture_code);
        if (m_prefecture_level_list?.Find(one => one.prefectureCode == prefecture_code) is not { } info)
        {
            ShowPrefecture(name, "--", gauge: 0, is_full: false, 1); // the server hasn't told the levels
            return;
        }
        // An expMax of 0 counts as full, which also keeps the division below from dividing by
        // zero.
        bool is_full = info.level == PREFECTURE_MAX_LEVEL || info.expMax == 0;
        // Cut down to whole hundredths: 250 of 1000 gives 0.25 and 999 of 1000 gives 0.99, so the
        // gauge isn't full before the level is. The long keeps exp times 100 from overflowing an
        // int, which it would do from about 21 million.
        ShowPrefecture(name, info.level, is_full ? 1 : (int)((long)info.exp * 100 / info.expMax) / 100f, is_full, info.level);
    }

    /// <summary>
    /// The level is an object because it may be a number or dashes; the plate needs a number in
    /// both cases and has its own parameter.
    /// </summary>
    private void ShowPrefecture(string name, object level, float gauge, bool is_full, int plate_level)
    {
        m_obj_prefecture.SetActive(true);
        m_exp_name_text.Text = name;
        m_exp_level_text.Text = TextTable.GetText("TEXT_ID_UGC_RECORD_PLAYED_PREFECTURE_LV", level);
        m_exp_gauge.FillAmount = gauge;
        m_exp_gauge_text.SetActive(is_full);
        UgcUtility.LoadSpritePrefecturePlate(m_prefecture_plate_image, plate_level, flag_large: true);
    }

    private void onSelectPrefecture(int prefecture_code)
    {
        // Closing the list also drops the chosen place, so the plate can follow the map again
        // after the move.
        CloseList();
        MoveMapByPrefectureCode(prefecture_code);
    }

    public void MoveMapByPrefectureCode(int code)
    {
        // An unknown code moves nothing and leaves the plate as it is.
        if (!GeoCodeUtility.GetMovePointCoord(code, out int latitude, out int longitude))
            return;
        m_map_object.MoveMapInterpolate(latitude, longitude);
        // The plate changes right away, without waiting for the map to report the prefecture.
        onChangePrefecture(code);
    }

    /// <summary>What is told above a list is found on the map below it.</summary>
    public bool FollowLink(Footer.SceneNameType type, int param1, int param2, int param3)
    {
        // False tells the caller that the link isn't for this page.
        if (type != Footer.SceneNameType.UgcMap)
            return false;
        CloseList();
        // The link counts as followed even if the place has no coordinates; the list is closed and
        // the map stays where it is.
        if (GeoCodeUtility.GetSymbolCoord(param1, out int latitude, out int longitude))
            m_map_object.MoveMapInterpolate(latitude, longitude);
        return true;
    }

    // Places go to the list

    /// <summary>The place nearest to the middle, and those around it.</summary>
    public void SelectNearestVisibleSymbol() => onSelectedArround(PlacesInView());

    /// <summary>Where the map can open again; 0 when no place is in view.</summary>
    public int MiddleSymbolId => PlacesInView().FirstOrDefault()?.ID ?? 0;

    /// <summary>
    /// Nearest to the map's middle first, which SelectNearestVisibleSymbol and MiddleSymbolId rely
    /// on when the first one is taken.
    /// </summary>
    private List<SymbolData> PlacesInView()
    {
        List<SymbolData> shown = [];
        m_map_object.CollectVisibleSymbolData(shown);
        return Sorted(shown, m_map_object.GetCameraCurrentLocation());
    }

    /// <summary>
    /// The squared length gives the same order as the length and spares the root. Places at equal
    /// distance keep their order.
    /// </summary>
    private static List<SymbolData> Sorted(List<SymbolData> symbols, Vector2d from) =>
        [.. symbols.OrderBy(symbol => (symbol.Location - from).SquaredLength)];

    private void onSelectedArround(List<SymbolData> arround_list)
    {
        // The first entry is taken as the chosen one, so the caller has to put it there. Sorting
        // again from its own location keeps it first, at distance 0. An empty list leaves the
        // plate unchanged and is shown as it is.
        if (arround_list.FirstOrDefault() is { } chosen)
        {
            m_is_place_chosen = true;
            onChangePrefecture(chosen.Entity?.prefectureCode ?? 0);
            arround_list = Sorted(arround_list, chosen.Location);
        }
        ShowInList(arround_list);
    }

    private void ShowInList(List<SymbolData> symbols)
    {
        // Set before the list is opened or told to show its places. It is a copy, so later changes
        // to the caller's list don't reach it.
        m_list_content.StationListSymbol = [.. symbols];
        UgcOfficialStationList.GetFacade()?.CloseScene();
        if (UgcStationList.GetFacade() is { } list)
            list.ShowPlaces();
        else
            UgcStationList.AddSceneAsSymbol();
    }

    private void CloseList()
    {
        // Cleared even when no list is open, so the map's own reports count again.
        m_is_place_chosen = false;
        UgcStationList.GetFacade()?.CloseScene();
    }

    private void setEmptySymbolButton()
    {
        // Compares two truths: with free places visible just the image at index 1 is on, and with
        // them hidden it is off and the one at index 0 is on.
        for (int i = 0; i < m_empty_button_list.Length; i++)
            m_empty_button_list[i].GameObject.SetActive(i == 1 == m_map_object.IsVisibleEmptySymbol);
    }

    public void RefreshFilter()
    {
        m_obj_filter.SetActive(UgcStationFilter.IsExist());
        m_map_object.RefreshSymbolObj();
    }

    // Keys

    public void OnClickedButtonFilter() => UgcStationFilter.InstantiateStationFilterDialog();

    public void OnClickedButtonSearchEmpty()
    {
        m_empty_button_root.SetActive(true);
        // An open station list is switched to the group of the map, where the free places found
        // will be shown.
        if (SceneStock.Contains(SceneID.UgcStationList))
            m_list_content.SelectGroupType = UgcStationListContents.ListGroup.Type.MapGroup;
        m_map_object.SetVisibleEmptySymbol(true);
        m_map_object.RequestEmptySymbolList();
        setEmptySymbolButton();
        // True lets the lesson on creating a station begin, which other callers leave out.
        executeTutorial(flag_create_station: true, after_tutorial_action: null);
    }

    public void OnClickedButtonVisibleEmpty()
    {
        m_map_object.SetVisibleEmptySymbol(!m_map_object.IsVisibleEmptySymbol);
        setEmptySymbolButton();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Reads the state after the switch: turned on, the lesson may begin; turned off, the list
        // closes, as it may hold free places that are hidden now.
        if (m_map_object.IsVisibleEmptySymbol)
            executeTutorial(flag_create_station: true, after_tutorial_action: null);
        else
            CloseList();
    }

    public void OnClickedButtonOfficial()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        CloseList();
        UgcOfficialStationList.AddScene(0);
    }

    public void OnClickedButtonRecordPlayed()
    {
        // The counts are those of the first answer; the prefecture is set anew, since the map may
        // have moved since then.
        if (m_play_info_arg is { } known)
        {
            known.ActivePrefectureCode = m_now_select_prefecture_code;
            UgcRecordPlayedDialog.Instantiate(known);
        }
        else
            UgcUtility.RequestUgcRecordPlayed(
                (_, answer) =>
                {
                    // Nothing is kept after a failure, so the next tap asks again.
                    if (answer is null)
                        return;
                    UgcRecordPlayedDialog.Instantiate(
                        m_play_info_arg = new UgcRecordPlayedDialog.Arg
                        {
                            CreateUgcCount = answer.createUgcCount,
                            GuestPlayCount = answer.guestPlayCount,
                            GuestNiceCount = answer.guestNiceCount,
                            PlayCount = answer.playCount,
                            CompleteCount = answer.completeCount,
                            StationMaxLevel = answer.stationMaxLevel,
                            LastUgcAreaId = answer.lastUgcAreaId,
                            PrefectureLevelList = m_prefecture_level_list ?? [],
                            ActivePrefectureCode = m_now_select_prefecture_code,
                            PrefectureMaxLevel = PREFECTURE_MAX_LEVEL,
                            OnSelectPrefecture = onSelectPrefecture,
                            OnSelectMyPrefecture = () =>
                            {
                                // The kept answer is older than the choice of region, so it is
                                // dropped and the next opening asks the server again.
                                StartRoutine(waitSyncUgcTournamentInfo());
                                m_play_info_arg = null;
                            },
                        }
                    );
                }
            );
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // Leaves for home on yes; any other answer keeps the map as it is.
        MenuUtility
            .InstantiateMessageBoxYesNo("TEXT_ID_UGC_CONFIRM_BACK_HOME", static yes =>
            {
                if (yes)
                    PitBoxScene.ChangeScene();
            })
            ?.TakeReturn();
    }

    public void OnClickedButtonHelp() => m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.HowToVelkrMap);
}
