/*
 * Fills the station profile screen from a shared data stock and starts the actions offered on it.
 * Gather requests the needed parts of the stock through Refresh, and Setup draws them with
 * updateView and starts the station's music. The profile card and the settings screen get Load as
 * their callback, which fetches and draws again, while a level-up only redraws. Deletion passes a
 * check on running races and two confirmations, then ends in Deleted, which marks cached data
 * dirty, clears the station ids and leaves for the map.
 */
using Tavrin.Client.MapObject;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The owner's page about the own station: figures, admirers, settings, and its end.</summary>
[SceneBehaviour]
public sealed class UgcStationProfile : MenuScreen
{
    [SceneData]
    private UgcStationDataStock m_stock = null!;

    [SceneData]
    private Label m_station_name = null!;

    [SceneData]
    private Label m_station_lv = null!;

    [SceneData]
    private Label m_station_like_count = null!;

    [SceneData]
    private Label m_station_race_count = null!;

    [SceneData]
    private Label m_station_hash_tag1 = null!;

    [SceneData]
    private Label m_station_hash_tag2 = null!;

    [SceneData]
    private Label m_text_place = null!;

    [SceneData]
    private Label m_user_name = null!;

    [SceneData]
    private Label m_station_description = null!;

    [SceneData]
    private GameObject m_obj_exp = null!;

    [SceneData]
    private Label m_station_exp = null!;

    [SceneData]
    private Image m_station_exp_gauge = null!;

    [SceneData]
    private GameObject m_obj_liked = null!;

    [SceneData]
    private Label m_liked_user_name = null!;

    [SceneData]
    private Label m_liked_date = null!;

    [SceneData]
    private Label m_station_id_text = null!;

    [SceneData]
    private Label m_bgm_name = null!;

    [SceneData]
    private RectTransform m_user_icon = null!;

    [SceneData]
    private RectTransform m_map_icon = null!;

    [SceneData]
    private RectTransform m_liked_user_icon = null!;

    [SceneData]
    private GameObject m_delete_button = null!;

    [SceneData]
    private GameObject m_setting_button = null!;

    [SceneData]
    private GameObject m_station_lvup_button = null!;
    /// <summary>
    /// Made on the first draw that needs them and then kept: updateView runs again after a reload
    /// or a level-up, and would otherwise add a second UgcUserIcon to the same transform.
    /// </summary>
    private UgcUserIcon? m_owner_face,
        m_liked_face;
    /// <summary>
    /// The newest like as last drawn. OnClickedLikedUser reads it, so a tap opens the person whose
    /// name is on the screen; null while there are no likes.
    /// </summary>
    private UgcUserTrack? m_latest;

    protected override bool HasBackGround => false;

    /// <summary>
    /// Gives null when there is no active scene to add the page to.
    /// </summary>
    public static SceneRequest? OpenScene() =>
        SceneStock.GetActiveSceneObject() is { } scene ? scene.AddScene(SceneID.UgcStationProfile, scene.SceneID) : null;

    protected override void Gather(Needs needs, object?[] arg)
    {
        if (SceneStock.GetSceneObject(SceneID.UgcFooter) is { } footer)
            footer.IsFrontOf = SceneID.UgcStationProfile;
        Refresh(needs);
    }

    /// <summary>
    /// Gather and Load both come through here, so the first opening and a later reload ask for the
    /// same four parts.
    /// </summary>
    private void Refresh(Needs needs) => UgcUtility.Refresh(needs, m_stock.Home, m_stock.Profile, m_stock.UserTrack, m_stock.RaceSlotList);

    protected override void Setup()
    {
        updateView();
        // Kept out of updateView, so the redraw after a level-up does not touch the music. Without
        // a home body the id passed is 0.
        SoundUtility.PlayBGM(m_stock.Home.Body?.bgmId ?? 0);
    }

    /// <summary>Another screen has been here, and may have changed the station.</summary>
    private void Load()
    {
        // Load is handed to other screens as a callback, and this page may be gone by the time
        // they call it.
        if (!IsDestroyed)
            Fetch(Refresh, Setup);
    }

    private void updateView()
    {
        // Without a home body the labels keep what they had; all the steps below rely on body.
        if (m_stock.Home.Body is not { } body)
            return;
        bool is_owner = UgcUtility.CheckMyStation(m_stock.Home.StationId);
        m_delete_button.SetActive(is_owner);
        m_setting_button.SetActive(is_owner);
        // The test for maxExp 0 is needed because a station with exp 0 and maxExp 0 would
        // otherwise pass exp >= maxExp and show the button.
        m_station_lvup_button.SetActive(is_owner && body.maxExp != 0 && body.exp >= body.maxExp);
        m_station_name.Text = body.name;
        m_station_lv.Text = TextTable.GetText("TEXT_ID_UGC_STATION_PROFILE_LV", body.level);
        m_station_like_count.Text = body.totalNiceCount.ToCommaString();
        m_station_race_count.Text = body.totalPlayCount.ToCommaString();
        // A station may carry fewer than two tags; ElementAtOrDefault then gives the default value
        // where an index would throw.
        m_station_hash_tag1.Text = UgcUtility.GetTagText(body.tagIds.ElementAtOrDefault(0));
        m_station_hash_tag2.Text = UgcUtility.GetTagText(body.tagIds.ElementAtOrDefault(1));
        (m_owner_face ??= UgcUserIcon.Instantiate(m_user_icon)).SetUserIconId(UgcUtility.FaceOf(body.userIconId));
        StationSymbolIconSetter.Instantiate(SymbolIconCatalog.Instance, body.symbolIconId, m_map_icon);
        m_text_place.Text = GeoCodeUtility.GetPlaceName(body.symbolId);
        m_user_name.Text = body.userName;
        m_station_description.Text = body.description;
        m_obj_exp.SetActive(body.maxExp != 0);
        // What is still missing for the next level, held at 0 when exp is past the goal: 130 of
        // 100 shows 0, not -30.
        m_station_exp.Text = $"{Math.Max(0, body.maxExp - body.exp)}";
        // The gauge moves in whole percents: exp 355 of 1000 gives 35500 / 1000 = 35, so 0.35. The
        // cast to long keeps the product by 100 from overflowing an int. A surplus of exp is
        // capped at 1, and a maxExp below 1 gives 0 without a division.
        m_station_exp_gauge.FillAmount = body.maxExp >= 1 ? Math.Min(1, (int)((long)body.exp * 100 / body.maxExp) / 100f) : 0;
        m_station_id_text.Text = $"{UgcUtility.GetMyStationId()}";
        m_bgm_name.Text = TextTable.GetText($"TEXT_ID_BGM_{body.bgmId}");
        // Picked by timestamp, so the order of the list does not matter. An empty list or a
        // missing profile body gives null, which hides the box below.
        m_latest = m_stock.Profile.Body?.niceList.MaxBy(static one => one.timestamp);
        m_obj_liked.SetActive(m_latest is not null);
        if (m_latest is null)
            return;
        (m_liked_face ??= UgcUserIcon.Instantiate(m_liked_user_icon)).SetUserIconId(UgcUtility.FaceOf(m_latest.userIconId));
        m_liked_user_name.Text = m_latest.name;
        m_liked_date.Text = MenuUtility.GetTextDate(m_latest.timestamp);
    }

    private void OpenProfile(string? profile_id)
    {
        // Covers both callers at once: no home body, or no like yet, arrives here as null and
        // opens nothing and plays no sound.
        if (string.IsNullOrEmpty(profile_id))
            return;
        UgcUtility.OpenProfileCard(profile_id, Load);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonUserProfile() => OpenProfile(m_stock.Home.Body?.profileId);

    public void OnClickedLikedUser() => OpenProfile(m_latest?.profileId);

    public void OnClickedUsersLikedDetail()
    {
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            TextTable.GetText("TEXT_ID_UGC_STATION_PROFILE_LIKED_HISTORY"),
            "TEXT_ID_OK",
            on_execute: null,
            text_sub: "",
            on_sub: null
        );
        // The text for an empty list stays blank until the profile is synchronized, so that the
        // dialog does not say there are no likes while the answer is still unknown.
        if (
            dialog == null
            || ScrollList.Instantiate(
                new ScrollList.Arg(
                    ScrollList.SizeType.Large,
                    null,
                    text_no_data: m_stock.Profile.IsSynchronized() ? "TEXT_ID_UGC_STATION_PROFILE_LIKE_HISTORY_EMPTY" : ""
                )
            )
                is not { } list
        )
            return;
        dialog.AddPartsObj(list);
        // A tap on a row closes the dialog first and opens the card from the close callback. Each
        // pass has its own fan, so each row opens its own person.
        foreach (UgcUserTrack fan in m_stock.Profile.Body?.niceList ?? [])
            if (
                UgcVisitorPlateLayout.Instantiate(
                    new UgcVisitorPlateLayout.Arg(fan.name, MenuUtility.GetTextDay(fan.timestamp), fan.userIconId, () =>
                        dialog.Close(() => OpenProfile(fan.profileId))
                    )
                ) is
                { } plate
            )
                list.AddPlateObj(plate.GameObject);
    }

    public void OnClickedButtonCopyStationId()
    {
        MenuUtility.CopyToClipBoard($"{UgcUtility.GetMyStationId()}");
        PlatformToast.Show(TextTable.GetText("TEXT_ID_UI_STATION_ID_COPIED"));
    }

    public void OnClickedStationSetting()
    {
        if (m_stock.Home.Body is not { } body)
            return;
        UgcCreateStation.OpenSceneAsUpdate(body.symbolId, m_stock.Home, Load, flag_cancel: true);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>
    /// Redraws from the stock without a fetch, unlike Load, so the new level must already be in the
    /// stock when the callback runs.
    /// </summary>
    public void OnClickedButtonStationLvUp() => UgcUtility.InstantiateStaionLvUp(m_scene_object, () =>
        {
            if (!IsDestroyed)
                updateView();
        });

    public void OnClickedStationDelete()
    {
        long now = TimeUtility.GetNowUnixTime();
        // Deletion goes on when the first time attack of each race has its confirmation period
        // behind it: closing at 1000 still blocks at 999 and passes at 1000. A race without a time
        // attack does not block. An unknown race list gives null, which is not true, and so
        // refuses as well.
        if (
            UgcUtility
                .GetCurrentRaceInfoList()
                ?.TrueForAll(slot =>
                    slot.raceInfo.TrueForAll(race =>
                        race.timeAttack.FirstOrDefault() is not { } timed || timed.resultConfirmationClosedAt <= now
                    )
                ) != true
        )
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_STATION_PROFILE_NOTIFY_CANT_DELETION");
            return;
        }
        // The second question opens from the OK of the first, and the request goes out from the OK
        // of the second; cancelling either one sends nothing.
        Ask("TEXT_ID_UGC_STATION_PROFILE_COMFIRM_DELETION", 3, () =>
            Ask("TEXT_ID_UGC_STATION_PROFILE_RECOMFIRM_DELETION", 2, () =>
                UgcUtility.RequestUgcDeleteStation(m_stock.Home.StationId, Deleted)
            )
        );

        static void Ask(string title, int lines, Action on_ok)
        {
            SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
                TextTable.GetText(title),
                "TEXT_ID_OK",
                on_ok,
                "TEXT_ID_CANCEL",
                on_sub: null
            );
            dialog?.WarnOfLoss();
            // The title's key also names its lines: with 3 lines the keys end in _1, _2 and _3,
            // and each must exist in the text table. Spacers go between lines, not before the
            // first.
            for (int i = 1; i <= lines; i++)
            {
                if (i > 1)
                    dialog?.AddPartsObj(MenuUtility.InstantiateSpacer());
                dialog?.AddPartsObj(UgcUtility.Centered($"{title}_{i}"));
            }
        }
    }

    private void Deleted(bool is_deleted)
    {
        // A refused deletion leaves the stock as it was, and so does an answer that comes after
        // the page is gone.
        if (!is_deleted || IsDestroyed)
            return;
        // The place is marked while the current station id is still set; the ids are cleared
        // further down.
        UgcStationDataStockHolder.SetDirtyPlace(UgcUtility.GetCurrentSymbolId());
        m_stock.Home.SetDirty();
        m_stock.MyStationId = 0;
        m_stock.CurrentStationId = 0;
        MenuUtility.WaitSynchronizeUserInfo(m_scene_object, flag_set_dirty: true, static () => UgcMap.ChangeScene());
    }
}
