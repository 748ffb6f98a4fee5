/*
 * Leads from a chosen map to its stages, its ranking or a race panel. Taps come in through
 * OnClickedSelectMap, ids from links and openings through OnSelectMap, and both can end in
 * SelectMap, which splits by world type: restricted maps and series open a panel over this screen,
 * the others change the scene. Stages for the panel come from the caches or are requested. The
 * choice travels in the manager, so map and stage are set there before anything opens.
 * SetupLimited takes the same path again after a race.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuWorldManager;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// Into a map. Those for a while have one race, or one series: its panel opens here.
public sealed partial class MenuWorldSelectMap
{
    // Stages of maps that were opened on this screen already.
    private readonly Dictionary<int, RaceWorldStage> m_stage_list_cache = [];
    /// <summary>
    /// Both caches are keyed by raceWorldMapId and emptied by OnNewHour. These lists are copied on
    /// the way in and out, so entries added to or removed from the manager's list don't reach the
    /// cache.
    /// </summary>
    private readonly Dictionary<int, List<RaceWorldContinuousStage>> m_continuous_stage_list_cache = [];

    public void OnClickedSelectMap(RaceWorldMap? map)
    {
        if (m_manager is not { } manager)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        // The phase decides where a tap leads: an open map to its stages, a published one to its
        // result or ranking, and one being aggregated only to a message.
        switch (GetPhase(map))
        {
            case PhaseType.Open:
                SelectMap(map, 0, 0, 0);
                break;
            case PhaseType.Publish:
                bool has_result = IsCanConfirmTimeAttackResult(map);
                // Neither screen below is handed the map, only the manager, so the map has to be
                // selected there first.
                manager.SetSelectMap(map);
                if (has_result)
                    MenuWorldRankingResultPlate.ChangeScene(
                        MenuWorldRankingResultPlate.ResultType.WorldTimeAttack,
                        manager,
                        flag_owner: false
                    );
                else
                    MenuWorldRanking.ChangeScene(manager, response: null);
                break;
            case PhaseType.Aggregate:
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_WORLD_TIME_ATTACK_RANKING_ERROR_AGGREGATE_PHASE");
                break;
            default:
                manager.CheckActiveEvent(map); // it has closed while the list stood here
                break;
        }
    }

    public void OnClickedButtonMission(RaceWorldMap? map)
    {
        if (m_manager is null)
            return;
        m_manager.OpenSceneMissionTop(
            map,
            (int)SceneID.WorldSelectMap,
            new ParamInfo { SelectWorldType = WorldTypeOf(m_select_tab), Manager = m_manager }
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>
    /// Looks the id up among the maps the manager holds. When it isn't there, the world type has to
    /// be worked out from the id alone, and that picks the message: not open for the normal world,
    /// out of time for the rest.
    /// </summary>
    public void OnSelectMap(int map_id, int stage_id, int stage_level, int progress_no)
    {
        if (m_manager?.MapList is not { } maps)
            return;
        if (maps.Find(map => map.raceWorldMapId == map_id) is { } found)
            SelectMap(found, stage_id, stage_level, progress_no);
        else
            MenuUtility.InstantiateMessageBoxOk(
                ConvertMapIdToWorldType(map_id) == WORLD_TYPE_NORMAL ? "TEXT_ID_ERROR_WORLD_MAP_NOT_OPEN" : "TEXT_ID_ERROR_WORLD_EVENT_TIME"
            );
    }

    private void SelectMap(RaceWorldMap? map, int stage_id, int level, int progress_no)
    {
        // Setup leaves the music off when it expects to lead straight on to a map, so a refusal
        // here has to start it.
        if (map is null || m_manager is not { } manager || !manager.CheckActiveEvent(map))
        {
            SoundUtility.PlayBGM(MUSIC); // the way to a map that has closed ends here
            return;
        }
        if (map.worldType == WORLD_TYPE_CONTINUOUS_LIMITED)
            SelectSeries(map, flag_retry: false);
        else if (map.worldType == WORLD_TYPE_RESTRICTED)
            SelectRestricted(map, flag_retry: false, level);
        else
        {
            // The calls below name no map (select_map_id is 0), so it must be in the manager
            // before them.
            manager.SetSelectMap(map);
            // False while Then leads straight on to a map, since it sets m_is_list_seen only after
            // that call; a tap on the list later gives true.
            manager.SelectPrevSceneInfo?.IsBehindList = m_is_list_seen;
            if (progress_no >= 1)
                MenuWorldSelectStage.ChangeSceneByProgressNo(manager, progress_no, stage_id, badge_manager: null);
            else
                MenuWorldSelectStage.ChangeScene(
                    manager,
                    select_map_id: 0,
                    stage_id,
                    level,
                    badge_manager: null,
                    MenuRaceSelectAutoPlay.FinishType.Invalid,
                    manager.SelectPrevSceneInfo
                );
        }
    }

    private void SelectRestricted(RaceWorldMap? map, bool flag_retry, int level)
    {
        if (map is not { worldType: WORLD_TYPE_RESTRICTED } || m_manager is not { } manager)
            return;
        // Back from a race on this same map: the manager still holds the stage, so nothing is
        // requested and the selection stays as it is. TryAdd leaves an entry that is already
        // cached alone.
        if (flag_retry && manager is { SelectStageData: { } raced } && manager.SelectMapData?.raceWorldMapId == map.raceWorldMapId)
        {
            m_stage_list_cache.TryAdd(map.raceWorldMapId, raced);
            OpenStageInfo(true);
            return;
        }
        manager.SetSelectMap(map);
        if (m_stage_list_cache.TryGetValue(map.raceWorldMapId, out RaceWorldStage? known))
            Open(known);
        else
            manager.RequestWorldStageList(map.raceWorldMapId, is_received =>
            {
                // The answer may come after the screen is gone. A failed or empty one opens and
                // caches nothing, so the next tap asks again.
                if (!is_received || IsDestroyed || manager.StageList?.FirstOrDefault() is not { } stage)
                    return;
                m_stage_list_cache[map.raceWorldMapId] = stage;
                Open(stage);
            });

        void Open(RaceWorldStage stage)
        {
            // A cached stage and a fresh one leave the manager alike: a list of just this stage,
            // which SetupLimited searches after the race, and the stage selected at the wished
            // level.
            manager.StageList = [stage];
            manager.SetSelectStage(stage, level);
            OpenStageInfo(flag_retry);
        }
    }

    private void SelectSeries(RaceWorldMap? map, bool flag_retry)
    {
        if (map is not { worldType: WORLD_TYPE_CONTINUOUS_LIMITED } || m_manager is not { } manager)
            return;
        if (flag_retry && manager.SelectContinuousStageData is not null && manager.SelectMapData?.raceWorldMapId == map.raceWorldMapId)
        {
            // The cache of a newly made screen is empty after a race, so it is filled from the
            // manager's list and the next opening needs no request.
            if (manager.ContinuousStageList is { } raced)
                m_continuous_stage_list_cache.TryAdd(map.raceWorldMapId, [.. raced]);
            OpenStageInfo(true);
            return;
        }
        manager.SetSelectMap(map);
        if (m_continuous_stage_list_cache.TryGetValue(map.raceWorldMapId, out List<RaceWorldContinuousStage>? known))
        {
            manager.ContinuousStageList = [.. known];
            OpenStageInfo(flag_retry);
        }
        else
            manager.RequestWorldContinuousStageList(map.raceWorldMapId, is_received =>
            {
                // An empty series counts as a failure too, so no panel opens without a stage.
                if (!is_received || IsDestroyed || manager.ContinuousStageList is not { Count: > 0 } stages)
                    return;
                m_continuous_stage_list_cache[map.raceWorldMapId] = [.. stages];
                OpenStageInfo(flag_retry);
            });
    }

    private void OpenStageInfo(bool flag_retry) =>
        MenuWorldStageInfo
            .OpenScene(m_manager, flag_retry)
            ?.AddFinishedEvent(_ =>
            {
                // Runs when the panel has finished. Its flags are tried in order: entry, ranking,
                // profile; with none set, the list is redrawn if the screen still exists. The
                // profile gets a callback that opens this panel again with the same flag_retry.
                if (m_manager is not { } manager || MenuWorldStageInfo.GetFacade() is not { } panel)
                    return;
                if (panel.FlagEntry)
                    panel.ChangeSceneRace(manager.SelectMapData?.worldType == WORLD_TYPE_RESTRICTED);
                else if (panel.FlagRanking)
                    MenuUtility.WaitCount(1, () => MenuWorldRanking.ChangeScene(manager, response: null));
                else if (panel.FlagProfile)
                    MenuWorldStageInfo.OpenTopRacerProfile(manager, SceneID.WorldSelectMap, () => OpenStageInfo(flag_retry));
                else if (!IsDestroyed)
                    UpdateView();
            });

    /// <summary>After a race its panel opens again.</summary>
    private void SetupLimited()
    {
        if (m_select_tab != TabType.Limited || m_manager is not { } manager)
            return;
        long now = TimeUtility.GetNowUnixTime();
        // A map is kept from its opening second up to, but not including, its closing one: with
        // 100 and 200, a selection stays at 199 and is dropped at 200.
        if (manager.SelectMapData is { } map && (now < GetUnixtimeOpened(map) || now >= GetUnixtimeClosed(map)))
            manager.SetSelectMap(null);
        bool flag_retry = false;
        if (manager.PrevRaceStageId is >= 1 and var raced)
        {
            // For a single stage, both finding it in the list and SetupPrevSelectStage must
            // succeed to make this a retry. The series list is looked at only when StageList is
            // null.
            if (manager.StageList is { } stages)
                flag_retry = stages.Exists(stage => stage.raceWorldStageId == raced) && manager.SetupPrevSelectStage();
            else if (manager.ContinuousStageList?.Find(stage => stage.raceWorldStageId == raced) is { } part)
            {
                manager.SetSelectStage(part);
                flag_retry = true;
            }
            manager.ClearPrevRaceStageInfo();
        }
        // A stage that is still selected opens its panel even with no race behind it, then with
        // flag_retry false and by way of the cache or a request. A null map or one of another type
        // is turned away by the guard of the method called.
        if (manager.SelectStageData is not null)
            SelectRestricted(manager.SelectMapData, flag_retry, manager.SelectStageLevel);
        else if (manager.SelectContinuousStageData is not null)
            SelectSeries(manager.SelectMapData, flag_retry);
    }
}
