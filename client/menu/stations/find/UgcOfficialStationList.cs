using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Stations of the game's makers: each is a map of the world.</summary>
[SceneBehaviour]
public sealed class UgcOfficialStationList : Component
{
    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator m_animator = null!;
    [SceneData] private RectTransform m_list_parent = null!;
    [SceneData] private GameObject m_obj_no_station = null!;
    private SceneObject m_scene_object = null!;

    /// <param name="select_map_id">Comes first.</param>
    public static SceneRequest? AddScene(int select_map_id) =>
        SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.UgcOfficialStationList, select_map_id);
    public static UgcOfficialStationList? GetFacade() =>
        SceneStock.GetSceneObject(SceneID.UgcOfficialStationList)?.FindFacade<UgcOfficialStationList>();
    public void CloseScene() => m_scene_object.OrNull()?.CloseSceneWithTag(SceneID.UgcOfficialStationList);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        StartRoutine(wait(arg.FirstOrDefault() as int? ?? 0));
    }

    private IEnumerator wait(int select_map_id)
    {
        using var cover = new TouchCoverScope(SceneID.UgcOfficialStationList);
        m_obj_base.SetActive(false);
        SceneRequest? footer = UgcFooter.AddScene();
        bool is_received = false;
        UgcUtility.RequestUgcOfficialStationMapIdList(false, () => is_received = true);
        while (footer is { isDone: false } || !is_received) yield return null;
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = SceneID.UgcOfficialStationList;
        m_obj_base.SetActive(true);
        m_animator.GetComponent<SceneAnimator>()?.Open();
        List<RaceWorldMap> maps = [.. UgcUtility.GetOfficialStationMapList().OrderByDescending(map => map.raceWorldMapId == select_map_id)];
        m_obj_no_station.SetActive(maps.Count == 0);
        foreach (RaceWorldMap map in maps)
        {
            var key = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Large, MenuUtility.GetWorldMapNameText(map.raceWorldMapId),
                parent: m_list_parent);
            key.OnExecuteMain.AddListener(() => Open(map));
            ButtonLayout.Instantiate(key);
        }
    }

    private static void Open(RaceWorldMap map)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        UgcWorldRoads.OpenMap(map);
    }
}
