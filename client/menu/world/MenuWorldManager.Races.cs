/*
 * Describes the chosen stage for a race and afterwards finds out what the race has changed.
 * RefleshRaceStageInfo puts the lists and the stage aside in the Prev fields, drops the choice and
 * loads anew through RefleshSelectInfo, which fetches the maps first and then the stages of the
 * chosen one. CheckClearChallenge and SetupPrevSelectStage compare before and now, so they belong
 * between that reload and ClearPrevRaceStageInfo.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// What a race takes along, and what it has changed on the map.
public sealed partial class MenuWorldManager
{
    public RaceInfo? CreateRaceInfo()
    {
        if (SelectMapData is null)
            return null;
        (int id, string race, int category, int named) =
            SelectStageData is { } stage ? (stage.raceWorldStageId, stage.raceUniqueId, stage.raceCategory, stage.raceWorldStageId)
            : SelectContinuousStageData is { } part
                ? (part.raceWorldStageId, part.raceUniqueId, part.raceCategory, GetLastContinuousStageData()?.raceWorldStageId ?? 0)
            : default;
        // With no stage chosen the tuple is default and its id 0, which gives null. A series is
        // named after its last stage, while race and category are the chosen part's.
        return id <= 0
            ? null
            : new RaceInfo
            {
                name = named > 0 ? MenuUtility.GetWorldMapStageNameText(named) : "",
                raceUniqueId = race,
                raceCategory = category,
                entryDeadlineTimestamp = GetUnixtimeClosed(SelectMapData),
            };
    }

    /// <summary>Maps and stages after a race; what stood before is kept, so that the map can show what has changed.</summary>
    public void RefleshRaceStageInfo(Action<bool>? on_finished)
    {
        if (SelectMapData is null || SelectStageData is null && SelectContinuousStageData is null)
        {
            on_finished?.Invoke(false);
            return;
        }
        // Keeping the references is enough, because a request puts new lists in place and doesn't
        // change the old ones. This has to come before the choice is cleared below, as the stage
        // and level are read from it.
        PrevRaceMapDataList = MapList;
        PrevRaceStageDataList = StageList;
        (PrevRaceStageId, PrevRaceStageLevel) = (
            SelectStageData?.raceWorldStageId ?? SelectContinuousStageData!.raceWorldStageId,
            SelectStageLevel
        );
        ClearSelectStage();
        AutoPlayStageId = 0;
        RefleshSelectInfo(on_finished, 0, 0, 0);
    }

    /// <summary>Fetches maps and stages anew. Below 1 = what is chosen now. What the server refuses stays as it was.</summary>
    public void RefleshSelectInfo(Action<bool>? on_finished, int map_id, int stage_id, int level)
    {
        // The ids are settled before the first request, as the choice may be replaced by the time
        // the answers come.
        int map = map_id > 0 ? map_id : SelectMapData?.raceWorldMapId ?? 0;
        int stage = stage_id > 0 ? stage_id : SelectStageData?.raceWorldStageId ?? SelectContinuousStageData?.raceWorldStageId ?? 0;
        (List<RaceWorldStage>? stages, List<RaceWorldContinuousStage>? series) =
            SelectMapData?.raceWorldMapId == map ? (StageList, ContinuousStageList) : default;
        RequestWorldMapList(has_maps =>
        {
            if (!has_maps)
            {
                Finish(false);
                return;
            }
            // A map that has gone from the new list leaves nothing chosen, and that still counts
            // as success: the caller has to look at SelectMapData.
            SetSelectMap(MapList?.Find(one => one.raceWorldMapId == map));
            if (SelectMapData is null)
                Finish(true);
            else if (SelectMapData.worldType == WORLD_TYPE_CONTINUOUS_LIMITED)
                RequestWorldContinuousStageList(map, has_stages =>
                {
                    // If no list is there after a refusal, the one held before comes back, but
                    // just for the same map; for another one it is null and no part is found.
                    ContinuousStageList ??= series;
                    SetSelectStage(ContinuousStageList?.Find(one => one.raceWorldStageId == stage));
                    Finish(has_stages);
                });
            else
                RequestWorldStageList(map, has_stages =>
                {
                    StageList ??= stages;
                    SetSelectStage(StageList?.Find(one => one.raceWorldStageId == stage), level);
                    Finish(has_stages);
                });
        });

        void Finish(bool is_new)
        {
            // Set before the callback, which may read it. A refused stage list is enough to make
            // it true, even when the maps are new.
            IsOutOfDate = !is_new;
            on_finished.SafeInvoke(is_new);
        }
    }

    /// <summary>
    /// To be called once the changes have been shown: with the stage id at 0, CheckClearChallenge
    /// and SetupPrevSelectStage answer false.
    /// </summary>
    public void ClearPrevRaceStageInfo() =>
        (PrevRaceMapDataList, PrevRaceStageDataList, PrevRaceStageId, PrevRaceStageLevel) = (null, null, 0, 0);

    /// <summary>The last race has met another of the map's challenges.</summary>
    public bool CheckClearChallenge() =>
        SelectMapData is { } map
        && PrevRaceStageId > 0
        && PrevRaceMapDataList?.Find(one => one.raceWorldMapId == map.raceWorldMapId)?.stageChallengeProgress
            is { current: >= 0 and var before }
        && map.stageChallengeProgress?.current > before;

    /// <summary>The stage just raced is chosen again, on its next level after a first win.</summary>
    public bool SetupPrevSelectStage()
    {
        if (
            SelectMapData is null
            || PrevRaceStageId < 1
            || PrevRaceStageDataList is null
            || CheckClearChallenge()
            || FindStage(PrevRaceStageId) is not { } stage
        )
            return false;
        // Level 3 of 5, won now but not before, leads to 4; had it been won before, 3 would be
        // chosen again.
        int level = PrevRaceStageLevel;
        if (
            level > 0
            && CheckClearStageLevel(stage, level)
            && !CheckClearStageLevel(PrevRaceStageDataList.Find(one => one.raceWorldStageId == PrevRaceStageId), level)
        )
        {
            if (level >= stage.level && SelectMapData.worldType == WORLD_TYPE_NORMAL)
                return false; // nothing is left to win there: the map shows where there is
            // On a map that isn't normal the last level stays chosen: after 5 of 5 it is min(6, 5)
            // = 5.
            level = Math.Min(level + 1, stage.level);
        }
        SetSelectStage(stage, level);
        return true;
    }

    /// <summary>Shown when the sum of a series is better than that of its best parts.</summary>
    public static void OpenSceneContinuousLimitedBestScoreDialog(
        SceneObject? scene_object,
        long total_time,
        List<RaceWorldContinuousStage>? stages,
        Action? on_finished
    )
    {
        // Parts without a record count 0. With bests of 600 and 700, a total of 1299 opens the
        // dialog, while 1300 calls on_finished at once.
        long best = stages?.Sum(static stage => (long)(stage?.myBestRecord ?? 0)) ?? 0;
        if (!scene_object.IsAlive() || total_time <= 0 || total_time >= best)
            on_finished?.Invoke();
        else
            scene_object.OpenScene(
                SceneID.RaceResultNewRecordDialog,
                new RaceResultNewRecordDialog.SceneArgs
                {
                    NewRecordType = RaceResultNewRecordDialog.NewRecordType.MyBestRecord,
                    OnFinished = on_finished,
                }
            );
    }
}
