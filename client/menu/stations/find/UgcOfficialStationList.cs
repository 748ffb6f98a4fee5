/*
 * Lists the race maps held at official stations and opens the map selection for the one chosen.
 * Gather forces a new fetch of the map ids and waits until it ends; Setup then sizes the list from
 * those ids. Rows are filled when the scroll list asks for them, from maps already held or from a
 * request for a small window of neighbours. Choosing a plate leads to Open.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the World holds for a while, at the stations that the game itself runs.</summary>
[SceneBehaviour]
public sealed class UgcOfficialStationList : MenuScreen
{
    /// <summary>Lines before and behind one that are fetched together with it.</summary>
    private const int OffsetIndexSize = 5;

    [SceneData]
    private ReuseScrollList m_reuse_scroll = null!;

    [SceneData]
    private GameObject m_obj_no_station = null!;
    private bool m_flag_event_station;
    private int m_select_map_id;

    protected override bool HasBackGround => false;

    /// <param name="select_map_id">The one to scroll to; 0 = none.</param>
    public static SceneRequest? AddScene(int select_map_id) =>
        SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.UgcOfficialStationList, select_map_id);

    public static UgcOfficialStationList? GetFacade() =>
        SceneStock.GetSceneObject(SceneID.UgcOfficialStationList)?.FindFacade<UgcOfficialStationList>();

    public void CloseScene() => m_scene_object.OrNull()?.CloseSceneWithTag(SceneID.UgcOfficialStationList);

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        CloseScene();
    }

    protected override void Gather(Needs needs, object?[] arg)
    {
        m_select_map_id = arg.FirstOrDefault() as int? ?? 0;
        needs.Bar(UgcFooter.AddScene(), static () => { });
        // Plays left, and what is open at all, have changed since the last visit.
        UgcUtility.RequestUgcOfficialStationMapIdList(flag_force: true, on_finished: null);
        needs.Until(static () => !UgcStationDataStockHolder.GetOffcialStation().IsSynchronizing());
    }

    protected override void Setup()
    {
        m_flag_event_station = UgcUtility.CheckOfficialEventStation(m_select_map_id);
        List<int> maps = UgcUtility.GetOfficialStationMapIdList(m_flag_event_station) ?? [];
        // The notice needs an empty list and a fetch without error, so a failed fetch is not taken
        // for there being no maps.
        m_obj_no_station.SetActive(maps.Count == 0 && !UgcStationDataStockHolder.GetOffcialStation().IsSynchronizeError());
        m_reuse_scroll.OnUpdateItemAction = static (line, item) => RefreshStationInfoLine(line, item, Open);
        m_reuse_scroll.ItemCount = maps.Count + 1; // the last line is room to breathe
        SetNormalizedPosition(m_reuse_scroll, m_select_map_id);
    }

    private static void RefreshStationInfoLine(int line_index, GameObject line, Action<RaceWorldMap?> on_selected)
    {
        if (line.GetComponent<MenuWorldSelectMapPlate>() is not { } plate)
            return;
        // Hidden first, since the map may come later and the line may still show another one. A
        // null map leaves it hidden.
        line.SetActive(false);
        getOfficialStationMap(line_index, map =>
        {
            if (map is null || plate.IsDestroyed)
                return;
            plate.ChangeInfo(map);
            plate.SetOnSelected(on_selected);
            line.SetActive(true);
        });
    }

    /// <summary>
    /// Null comes at once for an index past the ids, and a known map at once too; otherwise
    /// on_found waits for the request and Find looks again. Take runs before Skip, so index 10 asks
    /// for positions 5 to 14, and index 2 for 0 to 6, because a negative Skip drops nothing.
    /// </summary>
    private static void getOfficialStationMap(int index, Action<RaceWorldMap?> on_found)
    {
        List<int> ids = UgcUtility.GetOfficialStationMapIdList(true) ?? [];
        if (index >= ids.Count)
            on_found(null);
        else if (Find() is { } known)
            on_found(known);
        else
            UgcUtility.RequestUgcOfficialStationMapList(
                [.. ids.Take(index + OffsetIndexSize).Skip(index - OffsetIndexSize).Where(static id => id > 0)],
                flag_force: false,
                _ => on_found(Find())
            );

        RaceWorldMap? Find() => UgcUtility.GetOfficialStationMapList().Find(map => map.raceWorldMapId == ids[index]);
    }

    /// <summary>
    /// Position 1 stands for the first id and falls from there: index 3 of 12 gives 1 - 3/12 =
    /// 0.75. Without the cast the whole-number division would give 0. An id that is not listed
    /// leaves the position alone.
    /// </summary>
    private static void SetNormalizedPosition(ReuseScrollList reuse_scroll, int select_map_id)
    {
        if (
            select_map_id >= 1
            && UgcUtility.GetOfficialStationMapIdList(true) is { Count: > 0 } ids
            && ids.IndexOf(select_map_id) is >= 0 and var index
        )
            reuse_scroll.ScrollPos = 1 - (float)index / ids.Count;
    }

    private static void Open(RaceWorldMap? map)
    {
        if (map is null)
            return;
        // Leaving the map selection leads back to the station scene if the stock holds it, else to
        // the map.
        SceneID back = SceneStock.Contains(SceneID.UgcStationMain) ? SceneID.UgcStationMain : SceneID.UgcMap;
        MenuWorldSelectMap.ChangeScene(
            manager: null,
            unlock_map_id_list: null,
            map.worldType,
            select_map_id: map.raceWorldMapId,
            prev_scene_info: new MenuWorldManager.PrevSceneInfo { SceneId = back, SelectId = UgcMap.GetFacade()?.MiddleSymbolId ?? 0 }
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
