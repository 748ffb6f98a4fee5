/*
 * Edits the player's own station and sends it off in one of three modes: founding it, changing its
 * settings, or moving it to another place. The OpenSceneAs methods pack mode and data into an
 * Opening, Gather unpacks it into fields, and updateView shows those fields. The choice dialogs
 * change the fields only; OnClickedButtonExecute checks the name and starts the requests for the
 * mode. When these succeed, the Finish methods mark the cached data of the places concerned as
 * dirty and then leave the screen.
 */
using Tavrin.Client.MapObject;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>Look, texts and music of the player's own station. Nothing is kept before the player has confirmed.</summary>
[SceneBehaviour]
public sealed partial class UgcCreateStation : MenuScreen
{
    public enum BOOT_MODE
    {
        CREATE,
        UPDATE,
        TRANSFER,
    }

    /// <param name="SymbolId">Where the station stands, or goes.</param>
    private sealed record Opening(
        BOOT_MODE Mode,
        int SymbolId,
        UgcStationDataHome? Station = null,
        Action? OnUpdated = null,
        bool HasCancel = true
    );

    private const int STATION_NAME_LENGTH_MAX = 20,
        STATION_DESCRIPTION_LENGTH_MAX = 160;
    private const string TEXT = "TEXT_ID_UGC_CREATE_STATION_";

    [SceneData]
    private UgcStationDataStock m_stock = null!;

    [SceneData]
    private Label m_title_text = null!;

    [SceneData]
    private Label m_place_text = null!;

    [SceneData]
    private Label m_symbol_name_text = null!;

    [SceneData]
    private Label m_name_text = null!;

    [SceneData]
    private Label[] m_tag_text = [];

    [SceneData]
    private Label m_description_text = null!;

    [SceneData]
    private Label m_bgm_text = null!;

    [SceneData]
    private RectTransform m_symbol_preview = null!;

    [SceneData]
    private GameObject m_obj_cancel = null!;
    private BOOT_MODE m_boot_mode;
    private int m_symbol_id,
        m_symbol_icon_id,
        m_bgm_id;
    /// <summary>
    /// The first is 0 when no station was given and negative for a closed one; Move chooses its
    /// order by that sign. The second stays 0 until a transfer has gone through whose settings are
    /// still to follow.
    /// </summary>
    private long m_station_id,
        m_moved_station_id;
    private string m_station_name = "",
        m_description = "";
    private List<int> m_tag_Ids = [];
    private UgcStationDataHome? m_station_info;
    private Action? m_on_updated;
    private bool m_flag_cancel = true;

    protected override bool HasBackGround => false;

    public static SceneRequest? OpenSceneAsCreate(int symbol_id) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.UgcCreateStation, new Opening(BOOT_MODE.CREATE, symbol_id));

    public static SceneRequest? OpenSceneAsUpdate(int symbol_id, UgcStationDataHome station_info, Action? on_updated, bool flag_cancel) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(SceneID.UgcCreateStation, new Opening(BOOT_MODE.UPDATE, symbol_id, station_info, on_updated, flag_cancel));

    /// <summary>
    /// Uses ChangeScene where the other two use OpenScene. To match, OnClickedButtonClose goes to
    /// the map in this mode instead of closing the screen by itself.
    /// </summary>
    public static SceneRequest? OpenSceneAsTransfer(int symbol_id, UgcStationDataHome station_info) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UgcCreateStation, new Opening(BOOT_MODE.TRANSFER, symbol_id, station_info));

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Without an Opening the screen starts as CREATE at symbol 0.
        Opening opening = arg.FirstOrDefault() as Opening ?? new Opening(BOOT_MODE.CREATE, 0);
        (m_boot_mode, m_symbol_id, m_station_info, m_on_updated, m_flag_cancel) = opening;
        ApiTavrinResponseUgcStationHome? body = m_station_info?.Body;
        m_station_id = m_station_info?.StationId ?? 0;
        if (body is not null)
        {
            m_station_name = body.name;
            m_description = body.description;
            // A copy, so that the tag dialog isn't handed the list that belongs to the station
            // data.
            m_tag_Ids = [.. body.tagIds];
        }
        List<int> icons = [.. UserIcons];
        // The saved icon is kept only while it is among the user icons; otherwise the first of
        // them is taken, or 0 if there are none. The music below follows the same rule with
        // MusicIds.
        m_symbol_icon_id = icons.Contains(body?.symbolIconId ?? 0) ? body!.symbolIconId : icons.FirstOrDefault();
        List<int> music = MusicIds;
        m_bgm_id = music.Contains(body?.bgmId ?? 0) ? body!.bgmId : music.FirstOrDefault();
    }

    protected override void Setup()
    {
        updateView();
        MenuUtility.WaitAnimation(m_animator, StateIn, 0, () =>
        {
            // The animation may end after the screen has been destroyed.
            if (!IsDestroyed)
                executeTutorial();
        });
    }

    /// <summary>
    /// Writes the labels from the fields and reads nothing back, so a field has to be set before
    /// the call.
    /// </summary>
    private void updateView()
    {
        m_title_text.Text = m_boot_mode switch
        {
            BOOT_MODE.TRANSFER => "TEXT_ID_UGC_TRANSFER_STATION_DIALOG_TITLE",
            BOOT_MODE.UPDATE => "TEXT_ID_UGC_STATION_PROFILE_STATION_SETTING",
            _ => TEXT + "TITLE",
        };
        StationSymbolIconSetter.Instantiate(SymbolIconCatalog.Instance, m_symbol_icon_id, m_symbol_preview);
        m_place_text.Text = GeoCodeUtility.GetPlaceName(m_symbol_id);
        m_name_text.Text = m_symbol_name_text.Text = m_station_name;
        // Goes over the labels, not the tags: with 3 labels and 1 tag, the last two are emptied.
        // Tags beyond the last label aren't shown.
        for (int i = 0; i < m_tag_text.Length; i++)
            m_tag_text[i].Text = i < m_tag_Ids.Count ? UgcUtility.GetTagText(m_tag_Ids[i]) : "";
        m_description_text.Text = m_description;
        m_bgm_text.Text = NameOfMusic(m_bgm_id);
        m_obj_cancel.SetActive(m_flag_cancel);
    }

    /// <summary>
    /// Calls itself again after each tutorial that ClearTutorial reports as cleared, so several can
    /// follow one another. The chain ends at the first false.
    /// </summary>
    private static void executeTutorial() =>
        MenuTutorialManager.ExecuteTutorial(
            static (_, _, _, _) =>
                MenuTutorialManager.ClearTutorial(static is_cleared =>
                {
                    if (is_cleared)
                        executeTutorial();
                })
        );

    // Done

    public void OnClickedButtonExecute()
    {
        // A name is required in all three modes. Founding and moving ask the player once more,
        // while an update is sent at once.
        if (string.IsNullOrEmpty(m_station_name))
            MenuUtility.InstantiateMessageBoxOk(TEXT + "ON_EMPTY_NAME_DIALOG");
        else if (m_boot_mode == BOOT_MODE.UPDATE)
            Update(m_station_id, FinishUpdate);
        else if (m_boot_mode == BOOT_MODE.TRANSFER)
            MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_UGC_TRANSFER_STATION_CONFIRM_DIALOG", yes =>
            {
                if (yes)
                    Move();
            });
        else
            MenuUtility.InstantiateMessageBoxYesNo(TEXT + "CONFIRM_DIALOG", yes =>
            {
                if (yes)
                    UgcUtility.RequestUgcCreateStation(
                        new UgcUtility.RequestUgcCreateStationArg(
                            m_symbol_id,
                            m_symbol_icon_id,
                            m_station_name,
                            m_description,
                            m_tag_Ids,
                            m_bgm_id
                        ),
                        FinishCreate
                    );
            });
    }

    /// <summary>
    /// Sends the present fields under the given id, which after a transfer may differ from
    /// m_station_id. Both the plain update and the move go through here, and on_updated says what
    /// comes next.
    /// </summary>
    private void Update(long station_id, Action on_updated) =>
        UgcUtility.RequestUgcUpdateStation(
            new UgcUtility.RequestUgcUpdateStationArg(station_id, m_symbol_icon_id, m_station_name, m_description, m_tag_Ids, m_bgm_id),
            is_updated =>
            {
                // The answer can come after the screen has gone; then on_updated is skipped as
                // well.
                if (IsDestroyed)
                    return;
                if (is_updated)
                    on_updated();
                else
                    m_obj_cancel.SetActive(true); // also a new station may be gone again
            }
        );

    private void FinishUpdate()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.UGC_Station_Build);
        // The marks are set before m_on_updated, so that a callback which loads the station again
        // doesn't get the old data.
        UgcStationDataStockHolder.SetDirtyPlace(m_symbol_id);
        m_stock.Home.SetDirty();
        m_on_updated?.Invoke();
        m_scene_object.CloseSelfScene();
    }

    /// <summary>A station that was closed has to be moved first: nobody can change it while it has no place.</summary>
    private void Move()
    {
        // An open station sends its settings first and moves afterwards, so a refusal leaves it
        // where it was. A closed one has to move first. If that worked but the settings were
        // refused, the next press comes in here with the moved id and doesn't transfer a second
        // time.
        if (m_moved_station_id != 0)
            Settle(m_moved_station_id);
        else if (m_station_id < 0)
            Transfer(Settle);
        else
            Update(m_station_id, () => Transfer(FinishMove));

        // Its place is taken for good: when its settings are refused, they alone are sent again.
        void Settle(long station)
        {
            // Remembered before the request goes out, since a refused update comes back without
            // any id.
            m_moved_station_id = station;
            Update(station, () => FinishMove(station));
        }

        // The answer brings the id that counts from now on, and it is passed on instead of
        // m_station_id. Without an answer nothing follows and the player can press again.
        void Transfer(Action<long> on_moved) => UgcUtility.Ask(Api.UgcStationTransfer, new() { symbolId = m_symbol_id }, answer =>
            {
                if (answer is not null && !IsDestroyed)
                    on_moved(answer.stationId);
            });
    }

    private void FinishMove(long station_id)
    {
        SoundUtility.PlayMenuSE(OutGame_SE.UGC_Station_Build);
        // Two places change with a move: the new one gains the station and the old one loses it.
        UgcStationDataStockHolder.SetDirtyPlace(m_symbol_id);
        UgcStationDataStockHolder.SetDirtyPlace(m_station_info?.Body?.symbolId ?? 0);
        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_TRANSFER_STATION_TRANSFERED_DIALOG", () =>
        {
            LocalData.Change(static settings => settings.IsShowedMyStationGhostDialog = false);
            // The stock is switched to the new id only when the player closes the message, right
            // before the map is opened.
            m_stock.Home.SetDirty();
            m_stock.CurrentStationId = station_id;
            m_stock.MyStationId = station_id;
            m_stock.ResetMyStation();
            UgcMap.ChangeSceneToStation(m_symbol_id);
        });
    }

    private void FinishCreate(bool is_created, long station_id)
    {
        // After a failure the screen stays as it is, with all entries, for another try.
        if (!is_created || IsDestroyed)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.UGC_Station_Build);
        UgcStationDataStockHolder.SetDirtyPlace(m_symbol_id);
        // The ids have to be in the stock before the station's screen opens, as the new station is
        // now both the player's own and the current one.
        m_stock.MyStationId = station_id;
        m_stock.CurrentStationId = station_id;
        UgcStationList.GetFacade()?.CloseScene();
        UgcUtility.CloseThen(m_scene_object, () => UgcStationMain.ChangeScene(station_id));
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (m_boot_mode == BOOT_MODE.TRANSFER)
        {
            UgcMap.ChangeSceneToStation(LocalData.GetInstance()?.LastVisitedStationSymbolId ?? 0);
            return;
        }
        m_scene_object.CloseSelfScene();
        // Touching pieces in the music dialog may have left another one playing. An update goes
        // back to the station's saved music, a given-up founding to that of the map.
        if (m_boot_mode == BOOT_MODE.UPDATE)
            SoundUtility.PlayBGM(m_station_info?.Body?.bgmId ?? 0);
        else
        {
            MapBGMUtility.PlayBGM();
            MapBGMUtility.SetBGMBlockOnInitialized();
        }
    }
}
