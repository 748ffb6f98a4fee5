/*
 * Runs the home screen of a station from arrival to departure. ChangeScene passes an Opening to
 * the scene; Gather fetches the station's documents and then runs Arrive and FindRace, and Setup
 * draws the screen and starts chat and polling. Arrive may send the player elsewhere, and
 * m_has_left then keeps FindRace and Setup from going on. updateView redraws from m_stock and
 * m_select_race_index, so code that changes either calls it afterwards. onBack and onFront pause
 * and resume polling while another screen lies on top, and OnDestroyed ends what Setup began.
 */
using System.Collections;
using Tavrin.Client.MapObject;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The home of a station: who keeps it, who is there, what they say, and its races.</summary>
[SceneBehaviour]
public sealed partial class UgcStationMain : MenuScreen, ILinkFollower
{
    /// <summary>
    /// Travels as the scene's argument; with its defaults it means a plain visit to the current
    /// station. Race opens the info scene over the station, while ShownRace merely raises the
    /// panel.
    /// </summary>
    public sealed record Opening
    {
        /// <summary>0 = the current one.</summary>
        public long StationId { get; init; }

        /// <summary>Opened at once.</summary>
        public UgcRaceInfo? Race { get; init; }

        /// <summary>The id of the race whose panel is open; 0 = none.</summary>
        public long ShownRace { get; init; }
        /// <summary>
        /// Comes last in Setup, after a race to repeat, a stamp to show and an open race. For a
        /// guest it has no effect, as the button's method returns at once.
        /// </summary>
        public bool OpensRaceList { get; init; }

        /// <summary>The player comes from a race against the keeper.</summary>
        public bool IsAfterOwnerBattle { get; init; }

        /// <summary>The player comes from a ranking, or was refused it: an event's result doesn't come again by itself.</summary>
        public bool IsAfterRanking { get; init; }
    }

    private const string FlagOwnerPlate = "FlagOwnerPlate",
        FlagOnwerPlateSwitch = "FlagOnwerPlateSwitch",
        OwnerPlateIn = "Ugc_OwnerPlate_In";

    [SceneData]
    private GameObject m_button_race_dialog = null!;

    /// <summary>
    /// Shown to the owner and hidden from guests by updateView.
    /// </summary>
    [SceneData]
    private GameObject[] m_obj_owner_list = [];

    [SceneData]
    private UgcFooterController m_footer_controller = null!;

    [SceneData]
    private UgcStampRallyHomeData m_stamp_rally_data = null!;

    [SceneData]
    private UgcFavoriteStation m_favorite_station = null!;

    [SceneData]
    private UgcStationDataStock m_stock = null!;

    [SceneData]
    private Label m_station_name_text = null!;

    [SceneData]
    private Label m_station_lv_text = null!;

    [SceneData]
    private GameObject m_station_lvup_button = null!;

    [SceneData]
    private Image m_obj_exp_gauge = null!;

    [SceneData]
    private GameObject m_obj_exp_gauge_frame = null!;

    [SceneData]
    private GameObject m_stars = null!;

    [SceneData]
    private Label m_liked_count_text = null!;

    [SceneData]
    private Label m_total_race_count_text = null!;

    [SceneData]
    private Label[] m_hash_tag = [];

    [SceneData]
    private Label m_station_description_text = null!;

    [SceneData]
    private GameObject m_obj_owner_badge = null!;

    [SceneData]
    private GameObject m_station_favorate_on_button = null!;

    [SceneData]
    private GameObject m_station_favorate_off_button = null!;

    [SceneData]
    private RectTransform m_owner_icon_parent = null!;

    [SceneData]
    private Label m_owner_name_text = null!;

    [SceneData]
    private GameObject m_obj_button_profile = null!;

    [SceneData]
    private RectTransform m_challenge_reward_list_parent = null!;
    /// <summary>
    /// Taken from the loaded scene in Arrive and told in OnDestroyed that this screen leaves it. It
    /// stays null if the screen goes before arrival.
    /// </summary>
    private ModelCourse? m_model_course;
    private UgcUserIcon? m_owner_icon;
    private UgcChallengeRewardList? m_challenge_reward_list;
    /// <summary>
    /// m_has_left is set in Arrive and m_is_race_open in FindRace, both before Setup reads them.
    /// m_has_tags starts true so that the first drawing of a station without tags counts as a
    /// change and turns the plate to the owner's name.
    /// </summary>
    private bool m_flag_owner,
        m_is_owner_shown,
        m_has_tags = true,
        m_has_left,
        m_is_race_open;
    private Opening m_opening = new();
    /// <summary>
    /// Read by Setup, which starts this kind of race at once unless it is Invalid. FindRace sets it
    /// back to Invalid when the race has gone.
    /// </summary>
    private MenuRaceSelectManager.RaceType m_race_to_repeat;
    /// <summary>
    /// Compared in onFront with the current station, so whoever relies on onFront must set it
    /// first, as onBack and the profile button do.
    /// </summary>
    private long m_station_id_on_back;

    protected override bool ShowsItself => true;

    /// <summary>Opens and closes the panel with the race.</summary>
    private Animator Panel => m_animator!;
    /// <summary>
    /// Null when there is no answer for the station, so the views fall back to an empty name, level
    /// 1 and zero counts.
    /// </summary>
    private ApiTavrinResponseUgcStationHome? Home => m_stock.Home.Body;

    public static UgcStationMain? GetFacade() => SceneStock.GetSceneObject(SceneID.UgcStationMain)?.FindFacade<UgcStationMain>();

    /// <param name="ugc_id">The race whose panel was open when the player left; 0 = none.</param>
    public static SceneRequest? ChangeScene(long station_id, long ugc_id = 0)
    {
        UgcStationDataStock stock = UgcStationDataStockHolder.GetInstance();
        stock.CurrentStationId = station_id; // what the screen needs is fetched before it comes
        stock.SetDirty(); // others have raced there since the last visit
        // The current station has been set by now, even if no scene is active and null is
        // returned.
        if (SceneStock.GetActiveSceneObject() is not { } active)
            return null;
        var opening = new Opening { StationId = station_id, ShownRace = ugc_id };
        // Three cases: if no station scene exists, the active scene changes to one; if one lies
        // below another scene, that scene closes first; if the station itself is active, it fades
        // straight into the new visit.
        if (!SceneStock.Contains(SceneID.UgcStationMain))
            return active.ChangeScene(SceneID.UgcStationMain, opening);
        if (!active.Is(SceneID.UgcStationMain))
            active.CloseSelfScene();
        return SceneStock.GetSceneObject(SceneID.UgcStationMain)?.FadeScene(SceneID.UgcStationMain, opening);
    }

    /// <summary>Back to the current station, with one of its races open.</summary>
    public static SceneRequest? ChangeScene(
        UgcRaceInfo? race_info,
        bool flag_open_race_list,
        bool flag_race_result_owner_battle,
        bool is_after_ranking = false
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(
                SceneID.UgcStationMain,
                new Opening
                {
                    Race = race_info,
                    OpensRaceList = flag_open_race_list,
                    IsAfterOwnerBattle = flag_race_result_owner_battle,
                    IsAfterRanking = is_after_ranking,
                }
            );

    public static void CloseScene() => SceneStock.GetSceneObject(SceneID.UgcStationMain)?.CloseSelfScene();

    protected override void Gather(Needs needs, object?[] arg)
    {
        m_opening = arg.Read<Opening>();
        m_scene_object.IsFrontOf = SceneID.BackGround;
        // The course model may already be there from another screen, so it is added only when
        // missing.
        if (ModelCourse.GetFacade() is null)
            needs.Scene(ModelCourse.AddScene());
        needs.Bar(UgcFooter.AddScene(), () => m_footer_controller.ChangeInfo(OnClickedButtonClose));
        // Must come before the refresh, which asks for the documents of the current station. A
        // StationId of 0 leaves the station as it is.
        if (m_opening.StationId >= 1)
            m_stock.CurrentStationId = m_opening.StationId;
        UgcUtility.Refresh(
            needs,
            m_stock.Home,
            m_stock.UserTrack,
            m_stock.RaceSlotList,
            m_favorite_station,
            UserDataHolder.UgcTournamentInfo
        );
        // The order matters: Arrive sets m_has_left and m_race_to_repeat, which FindRace reads.
        // FindRace is an iterator, so calling it in the next line runs none of its body yet.
        needs.Then(() => Arrive(m_stock.CurrentStationId));
        needs.Then(FindRace());
    }

    private void Arrive(long station_id)
    {
        m_model_course = ModelCourse.GetFacade();
        if (SceneStock.GetSceneObject(SceneID.BackGround) is { } mat)
            mat.IsFrontOf = SceneID.MenuCourseModel;
        // For this visit alone: where it ends before it begins, the next station must not start a race by itself.
        m_race_to_repeat = UgcUtility.RetryUgcRaceType;
        UgcUtility.RetryUgcRaceType = MenuRaceSelectManager.RaceType.Invalid;
        // Setup opens the stamp rally list only when no race is repeated, so its data is fetched
        // anew under the same condition.
        if (m_race_to_repeat == MenuRaceSelectManager.RaceType.Invalid && Home?.stampRally?.isNotEffectPlayStamp == true)
        {
            m_stamp_rally_data.StampRally.SetDirty();
            m_stamp_rally_data.StampRally.Synchronize();
        }
        // Asked before the visit is recorded, so a station that sends the player away enters
        // neither the history nor the last visited place.
        m_has_left = LeftBeforeArrival(station_id);
        if (m_has_left)
            return;
        if (Home is not { } body || station_id <= 0)
            return;
        CacheDataHolder.UgcVisitedStationHistory.Add(body.symbolId, station_id);
        LocalData.Change(settings => settings.LastVisitedStationSymbolId = body.symbolId);
    }

    /// <summary>The race that the player came for may have gone meanwhile.</summary>
    private IEnumerator FindRace()
    {
        if (m_has_left)
            yield break;
        // The second pattern matches any number and only names the slot. A race found in slot 2 is
        // selected and marked open; a negative slot leads to the message below.
        if (m_opening.Race is { } race && UgcUtility.FindRaceInfoIndex(race.ugcId) is var slot)
        {
            m_is_race_open = slot >= 0;
            if (m_is_race_open)
                m_select_race_index = slot;
            else
            {
                // Otherwise Setup would start the repeated race with whichever race is selected
                // instead.
                m_race_to_repeat = MenuRaceSelectManager.RaceType.Invalid;
                bool is_read = false;
                MenuUtility.InstantiateMessageBoxOk(
                    "TEXT_ID_UGC_ERROR_NOT_EXIST_UGC_ID",
                    () => is_read = true,
                    parent: TouchCover.Instance.OrNull()?.ExceptionallyEnableTouchParent
                );
                // Arrival stands still until the player has closed the message.
                while (!is_read)
                    yield return null;
            }
        }
        // If the selected race's first event costs an item, that item is marked dirty first, so
        // the list below is fetched before the race can be opened.
        if (UgcUtility.GetCurrentRaceInfo(m_select_race_index)?.timeAttack.FirstOrDefault()?.costItem.FirstOrDefault() is { } cost)
            MenuUtility.SetDirty(cost.itemId);
        ItemListConsumeItem items = UserDataHolder.ItemListConsumeItem;
        if (items.NeedsSynchronize())
            items.Synchronize();
        while (items.IsSynchronizing())
            yield return null;
    }

    /// <summary>Some visits end before they begin: a new day, a station that is gone, the result of a noted event, a tournament that the map
    /// has to tell of.</summary>
    private bool LeftBeforeArrival(long station_id)
    {
        // True means that another screen is on its way and the visit is over. The change of day
        // comes first, but waits while an exception is on the board.
        if (!ExceptionBoardHolder.HasException && UserDataHolder.UserInfo.IsDayChanged)
        {
            UgcMap.TellDayChange(UserDataHolder.UserInfo);
            return true;
        }
        // The first three cases, a missing station, no answer and a ghost, fall through to the map
        // at the end. The event result has its own way out, and is skipped after a ranking so that
        // the player isn't sent round in a circle.
        if (m_stock.CurrentStationIsNotFound)
            UgcUtility.ForgetStation(station_id);
        else if (Home is null) { } // no answer says nothing about the station; the player has read of the failure
        else if (Home.isGhost)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_STATION_GHOST_DIALOG");
        else if (!m_opening.IsAfterRanking && getRaceInfoTimeAttackResult() is { } over)
        {
            UgcWorldRoads.ShowTimeAttackResult(over, m_stock.CurrentIsMyStation);
            return true;
        }
        else if (
            !MenuTutorialManager.CheckClear(Protocol.Definitions.Tutorial.UGC_HOW_TO_PLAY_UGC)
            || UgcUtility.IsTournamentPutOff
            || !UgcUtility.IsNoticeUgcTournamentOpened()
        )
            return false;
        // A sound station gets this far only if the tutorial is cleared, the tournament isn't put
        // off and its notice is open. If one of the three fails, the method has returned false
        // above and the visit goes on.
        UgcMap.ChangeScene();
        return true;
    }

    protected override void Setup()
    {
        if (m_has_left)
            return;
        Show();
        m_flag_owner = UgcUtility.CheckMyStation(m_stock.CurrentStationId);
        // A race found by FindRace has already set the index, which setupHomeRace would replace.
        if (!m_is_race_open)
            setupHomeRace();
        // If the shown race has gone, no message comes; the home race simply stays selected with
        // the panel down.
        if (!m_is_race_open && m_opening.ShownRace > 0 && UgcUtility.FindRaceInfoIndex(m_opening.ShownRace) is >= 0 and var shown)
        {
            m_select_race_index = shown;
            Panel.SetBool(FlagOwnerPlate, true);
        }
        clearCourseThumbnail();
        m_thumbnail_sprite_list = [];
        m_footer_controller.StartChat();
        if (m_flag_owner)
            Footer
                .BadgeManager.GetInstance()
                .RemoveBadgeData(
                    Protocol.Definitions.Button.FOOTER_GREAT_PRIZE_UGC_MY_STATION,
                    Protocol.Definitions.Badge.UGC_MY_STATION_BBS_LAST_ID
                );
        updateView();
        if (m_race_to_repeat != MenuRaceSelectManager.RaceType.Invalid)
        {
            // The return below skips music, polling and the tutorial, as the station is left at
            // once for the race.
            MenuRaceSelectManageScene.ChangeScene(
                manager: null,
                m_race_to_repeat,
                entry_info: null,
                UgcUtility.GetCurrentRaceInfo(m_select_race_index)
            );
            return;
        }
        if (Home?.stampRally is { isNotEffectPlayStamp: true } rally)
        {
            // Cleared in the answer held by the stock, so the same stamp isn't played again from
            // the same data.
            rally.isNotEffectPlayStamp = false;
            UgcStationList.AddSceneAsContentType(UgcStationListContents.ContentType.StampRally);
        }
        else if (m_is_race_open)
        {
            // Takes the steps of a click on the race, but without its questions about totaling or
            // tournaments.
            UgcUtility.SetCurrentRaceIndex(m_select_race_index);
            Panel.SetBool(FlagOwnerPlate, true);
            updateViewRaceInfo();
            openUgcRaceInfo(m_opening.IsAfterOwnerBattle);
            SoundUtility.PlayMenuSE_NORMALDECIDE();
        }
        else if (m_opening.OpensRaceList)
            OnClickedButtonRaceList();
        SoundUtility.PlayBGM(Home?.bgmId ?? 0);
        StartRoutine(waitUgcStationPolling(m_stock.CurrentStationId, 0));
        startPolling();
        executeTutorial(false);
    }

    /// <summary>
    /// Also has to cope with a Setup that returned early, so the dialog and the course model may be
    /// missing here.
    /// </summary>
    protected override void OnDestroyed()
    {
        m_visitor_history_dialog?.DestroyDialog();
        clearCourseThumbnail();
        stopPolling();
        m_footer_controller.StopChat();
        m_model_course.OrNull()?.Leave(SceneID.UgcStationMain);
    }

    /// <summary>Another screen lies over the station.</summary>
    public void onBack()
    {
        stopPolling();
        m_station_id_on_back = m_stock.CurrentStationId;
    }

    /// <summary>It has gone again; nothing happens when the player went on to another station meanwhile.</summary>
    public void onFront()
    {
        // If the player left station 12 and the current one is now 15, this screen must neither
        // redraw nor poll for it.
        if (IsDestroyed || !m_obj_base.ActiveSelf || m_stock.CurrentStationId != m_station_id_on_back)
            return;
        // With the race panel up, the footer keeps the action it has; otherwise closing leads out
        // of the station again.
        if (!Panel.GetBool(FlagOwnerPlate))
            m_footer_controller.ChangeInfo(OnClickedButtonClose);
        // Drawn at once from the data at hand, and a second time by ShowChangedHome if a newer
        // answer has to be fetched.
        updateView();
        ShowChangedHome();
        startPolling();
    }

    private void ShowChangedHome()
    {
        // Asks only if something has marked the home dirty, as openUgcRaceInfo does for a stamp
        // rally course. After a failed request the view is drawn from what is held.
        if (m_stock.Home.NeedsSynchronize())
            m_stock.Home.Synchronize(_ =>
            {
                if (!IsDestroyed)
                    updateView();
            });
    }

    /// <summary>A race was linked in the chat: is it one of those here?</summary>
    public bool FollowLink(Footer.SceneNameType type, int param1, int param2, int param3)
    {
        // The list closes, but the method still returns false: the link to the map is for others
        // to follow.
        if (type == Footer.SceneNameType.UgcMap)
            UgcStationList.GetFacade()?.CloseScene(); // its banner leads there, and the map would hide it
        if (type != Footer.SceneNameType.UgcRaceInfo)
            return false;
        // param1 is taken as the race's id. If that race isn't here, RefreshRaceInfoList tells the
        // player; the link counts as followed either way.
        RefreshRaceInfoList(param1, on_finished: null);
        return true;
    }

    /// <summary>Events begin and end on the hour, and each day has its challenge.</summary>
    protected override void OnNewHour() => FetchAnew();

    private void FetchAnew()
    {
        m_is_behind = true; // until both answers are there: the next poll asks again
        // Remembered before the refresh, with 0 for an empty slot. If [11, 0, 12] becomes [11, 13,
        // 12], the thumbnails no longer fit and are cleared; the same ids in the same order keep
        // them.
        long[] known = Races();
        m_stock.Home.Refresh(home =>
        {
            // An error here or in the inner request leaves m_is_behind set, which is what brings
            // about another try.
            if (home.IsError || IsDestroyed)
                return;
            m_stock.RaceSlotList.Refresh(races => // the races' numbers belong to the station's
            {
                if (races.IsError || IsDestroyed)
                    return;
                m_is_behind = false;
                if (!Races().SequenceEqual(known))
                    clearCourseThumbnail();
                // The selected race may have been taken away meanwhile; otherwise the player's
                // selection is kept.
                if (SelectedRace is null)
                    setupHomeRace();
                updateView();
            });
        });

        static long[] Races() =>
            [.. UgcUtility.GetCurrentRaceInfoList()?.Select(static slot => slot.raceInfo.FirstOrDefault()?.ugcId ?? 0L) ?? []];
    }

    // What is seen

    private void updateView()
    {
        foreach (GameObject part in m_obj_owner_list)
            part.SetActive(m_flag_owner);
        m_obj_owner_badge.SetActive(m_flag_owner);
        ShowFavorite();
        // With exp 120 of 100 the owner gets the level-up button and no gauge; with 40 of 100 the
        // gauge and no button. A maxExp of 0 shows neither.
        bool can_rise = m_flag_owner && Home is { maxExp: not 0 } body && body.exp >= body.maxExp;
        m_station_lvup_button.SetActive(can_rise);
        m_obj_exp_gauge_frame.SetActive(!can_rise && Home is { maxExp: not 0 }); // full, it only takes the place of a long name
        updateViewRaceInfo();
        updateViewStationInfo();
        updateViewStayiongUserInfo();
        updateStampRallyInfo();
        UpdateChallenge();
        // At most one such routine runs: a new one starts only when there is none or the last is
        // over, and only for a slot without a course.
        if (m_no_race is null or { IsOver: true } && UgcUtility.GetCurrentCourseInfo(m_select_race_index) is null)
            m_no_race = StartRoutine(updateNoRace());
    }

    private void updateViewStationInfo()
    {
        ApiTavrinResponseUgcStationHome? body = Home;
        m_station_name_text.Text = body?.name ?? "";
        m_station_lv_text.Text = TextTable.GetText("TEXT_ID_UGC_STATION_PROFILE_LV", body?.level ?? 1);
        m_stars.SetActive(!GeoCodeUtility.IsOfficialSymbol(body?.symbolId ?? 0));
        m_liked_count_text.Text = (body?.totalNiceCount ?? 0).ToCommaString();
        m_total_race_count_text.Text = (body?.totalPlayCount ?? 0).ToCommaString();
        // The number of labels is fixed: with three labels and two tags, the third is emptied and
        // its parent hidden. Without an answer the comparison with null is false, so all are
        // hidden.
        for (int i = 0; i < m_hash_tag.Length; i++)
        {
            bool is_shown = i < body?.tagIds.Count;
            m_hash_tag[i].Text = is_shown ? UgcUtility.GetTagText(body!.tagIds[i]) : "";
            m_hash_tag[i].Transform.Parent!.GameObject.SetActive(is_shown);
        }
        if (m_has_tags != body is { tagIds.Count: > 0 }) // the keeper may have set or taken away the tags just now
        {
            // Say the tags are shown and the last one is taken away: both flags are then false, so
            // the plate turns to the name. When tags come back, both are true and it turns to the
            // tags. If the player has already turned it, the flags differ and it stays.
            m_has_tags = !m_has_tags;
            if (m_is_owner_shown == m_has_tags)
                OnClickedButtonSwitchOwnerInfo();
        }
        m_station_description_text.Text = body?.description ?? "";
        m_owner_name_text.Text = body?.userName ?? "";
        (m_owner_icon ??= UgcUserIcon.Instantiate(m_owner_icon_parent)).SetUserIconId(UgcUtility.FaceOf(body?.userIconId));
        // The cast keeps the fraction: 30 of 120 gives 0.25, where integers would give 0. Anything
        // over the maximum stops at 1.
        m_obj_exp_gauge.FillAmount = body is { maxExp: >= 1 } ? Math.Min(1, (float)body.exp / body.maxExp) : 0;
    }

    /// <summary>None when all its rewards are there. The station itself tells: what the device remembers may be yesterday's.</summary>
    private Protocol.Records.UgcChallengeStation? Challenge =>
        Home?.challengeStation.Find(static station => !UgcChallengeList.IsComplete(station.challenge));

    private void UpdateChallenge()
    {
        if (Challenge is { } station)
            (m_challenge_reward_list ??= UgcChallengeRewardList.Instantiate(m_challenge_reward_list_parent))?.SetUp(
                station.challenge,
                station.isRunCompletion
            );
        else
        {
            // The field is emptied along with the object, so the next open challenge builds a new
            // list instead of using a destroyed one.
            Destroy(m_challenge_reward_list.OrNull()?.GameObject);
            m_challenge_reward_list = null;
        }
        m_challenge_reward_list_parent.GameObject.SetActive(Challenge is not null);
    }

    // Keys

    /// <summary>The station's tags, or its owner's name.</summary>
    public void OnClickedButtonSwitchOwnerInfo()
    {
        // Also called by updateViewStationInfo when tags appear or vanish, so it must work without
        // a click.
        m_is_owner_shown = !m_is_owner_shown || Home is not { tagIds.Count: > 0 }; // without tags there is only the name
        Panel.SetBool(FlagOnwerPlateSwitch, m_is_owner_shown);
    }

    public void OnClickedButtonOwner()
    {
        if (Home is { } body)
            UgcUtility.OpenProfileCard(body.profileId);
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // An open profile is closed first and the station stays. Only without one does the player
        // leave, to the pit box after a question if he came from there, otherwise to the map at
        // this station's place.
        if (SceneStock.Contains(SceneID.UgcStationProfile))
            m_scene_object.CloseScene(SceneID.UgcStationProfile);
        else if (UgcUtility.BackSceneId == SceneID.Pitbox)
            MenuUtility
                .InstantiateMessageBoxYesNo("TEXT_ID_UGC_CONFIRM_BACK_HOME", static yes =>
                {
                    if (yes)
                        PitBoxScene.ChangeScene();
                })
                ?.TakeReturn();
        else
            UgcMap.ChangeSceneToStation(UgcUtility.GetCurrentSymbolId());
    }

    public void OnClickedButtonProfile()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_flag_owner)
        {
            // onFront does nothing unless this matches the current station, so it is noted before
            // the profile opens.
            m_station_id_on_back = m_stock.CurrentStationId;
            UgcStationProfile
                .OpenScene()
                ?.AddFinishedEvent(_ =>
                {
                    // The profile may also end because the player goes elsewhere; the station is
                    // refreshed only if it is the active scene again.
                    if (SceneStock.IsActiveScene(SceneID.UgcStationMain))
                        onFront();
                });
        }
        else
            OnClickedButtonOwner();
    }

    /// <summary>By its place: the place's document may still be on its way, as after a race here.</summary>
    private bool IsFavorite => m_favorite_station.ContainsFavorate(Home?.symbolId ?? 0);

    /// <summary>
    /// The owner sees neither button; a guest sees exactly one of them.
    /// </summary>
    private void ShowFavorite()
    {
        bool is_favorite = IsFavorite;
        m_station_favorate_on_button.SetActive(!m_flag_owner && is_favorite);
        m_station_favorate_off_button.SetActive(!m_flag_owner && !is_favorite);
    }

    public void OnClickedButonStationFavorate()
    {
        SoundUtility.PlayMenuSE_GENERALPRESS();
        // Station, place and state are read before the request, as the current station may be
        // another by the time the answer comes.
        long station = m_stock.CurrentStationId;
        int place = Home?.symbolId ?? 0;
        bool was_favorite = IsFavorite;
        // Adding, and removing an ordinary favorite, go ahead at once. Removing the player's home
        // station asks first, since that also resets the home station.
        if (!was_favorite)
            UgcUtility.RequestUgcStationFavoriteAdd(station, Synchronize);
        else if (m_stock.HomeStationId != station)
            UgcUtility.RequestUgcStationFavoriteDelete(station, Synchronize);
        else
            MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_USC_STATION_CONFIRM_DELETION_OF_FAVOTATE", yes =>
            {
                if (yes)
                    UgcUtility.RequestUgcStationFavoriteDelete(station, is_deleted =>
                    {
                        if (is_deleted)
                        {
                            // Done before Synchronize, so the home station is already reset when
                            // the favorites are fetched and shown.
                            m_stock.ResetHomeStation();
                            UserDataHolder.UserInfo.SetDirty();
                        }
                        Synchronize(is_deleted);
                    });
            });

        void Synchronize(bool is_done)
        {
            if (!is_done)
                return;
            // The change is noted by place even if the screen has gone, and IsFavorite can answer
            // before the document arrives. A failed request changes nothing.
            m_favorite_station.Note(place, !was_favorite);
            if (!IsDestroyed)
                StartRoutine(synchronizeFavorate());
        }
    }

    private IEnumerator synchronizeFavorate()
    {
        m_favorite_station.SetDirty();
        m_favorite_station.Synchronize();
        while (m_favorite_station.IsSynchronizing())
            yield return null;
        ShowFavorite();
        // Confirms an addition; after a removal the place is no longer a favorite and no message
        // comes.
        if (IsFavorite)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_FAVORITE_FINISHED");
    }

    public void OnClickedButtonStationLvUp() => UgcUtility.InstantiateStaionLvUp(m_scene_object, () =>
        {
            if (IsDestroyed)
                return;
            updateView();
            StartRoutine(TeachAfterNotice());
        });

    private IEnumerator TeachAfterNotice()
    {
        // Tutorial arrows must wait until the dialogs of the level-up are closed, and then one
        // frame more.
        while (DialogRoot.GetInstance is { Transform.ChildCount: > 0 })
            yield return null;
        yield return null;
        executeTutorial(true);
    }

    public void OnClickedButtonHelp() =>
        m_scene_object.OpenScene(
            SceneID.WebView,
            m_flag_owner ? URLList.Destination.HowToVelkrOwner : URLList.Destination.HowToVelkrStation
        );

    /// <summary>
    /// Shows one tutorial step and is called again when its arrow is done, so the steps follow one
    /// another until none is left. The level-up step is skipped unless a level-up has just
    /// happened, and the one on creating a race when the selected slot has no course.
    /// </summary>
    private void executeTutorial(bool flag_level_up)
    {
        List<int> skipped = [];
        if (!flag_level_up)
            skipped.Add(Protocol.Definitions.Tutorial.UGC_STATION_LEVEL_UP);
        if (UgcUtility.GetCurrentCourseInfo(m_select_race_index) is null)
            skipped.Add(Protocol.Definitions.Tutorial.UGC_CREATE_RACE);
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                // A step whose button isn't on this screen is cleared and the next one tried. If
                // clearing fails the chain stops, which keeps it from calling itself forever.
                if (getButtonObject(button_id) is not { } button)
                    MenuTutorialManager.ClearTutorial(is_cleared =>
                    {
                        if (is_cleared)
                            executeTutorial(false);
                    });
                else if (button_id == Protocol.Definitions.Button.FUNC_OWNER_BATTLE)
                    MenuUtility.WaitAnimation(Panel, OwnerPlateIn, PANEL_LAYER, Show);
                else
                    Show();

                // This local Show hides the screen's method of the same name inside the lambda.
                // For the owner battle it is called after the panel's opening animation, so that
                // the arrow finds the button in place.
                void Show() =>
                    MenuTutorialManager.InstantiateViewArrowObject(button, arrow_position, arrow_type, () => executeTutorial(false));
            },
            search_start_tutorial_id: -1,
            ignore_tutorial_id_list: skipped
        );
    }

    /// <summary>
    /// Null for an id unknown here makes executeTutorial clear that step, so a new tutorial button
    /// must be added to this list to be shown. The owner battle points to the event button whenever
    /// its own isn't active.
    /// </summary>
    private GameObject? getButtonObject(int button_id) =>
        button_id switch
        {
            Protocol.Definitions.Button.HOME_PROFILE => m_obj_button_profile,
            Protocol.Definitions.Button.FUNC_BACK or Protocol.Definitions.Button.UGC_FOOTER_MAP => m_footer_controller.GetButtonObject(
                button_id
            ),
            Protocol.Definitions.Button.FUNC_PLAY => m_button_race_dialog,
            Protocol.Definitions.Button.FUNC_OWNER_BATTLE => m_owner_battle_button.ActiveSelf
                ? m_owner_battle_button
                : m_event_battle_button,
            Protocol.Definitions.Button.CREATE_RACE => m_obj_button_race_list,
            _ => null,
        };
}
