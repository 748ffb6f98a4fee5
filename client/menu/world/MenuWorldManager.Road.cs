/*
 * Chooses a stage of the selected world map, works out what entering it costs and renews the data
 * after a race. SetSelectStage fills the selection from the stage lists, and CreateRaceInfo, the
 * cost methods and the dialogs read it from there. After a race RefleshRaceStageInfo notes the old
 * progress, drops the chosen stage and has RefleshSelectInfo ask the server for maps and then
 * stages. CheckClearChallenge compares with the noted progress, so it has a meaning only between
 * that refresh and ClearPrevRaceStageInfo.
 */
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectAutoPlay;

namespace Tavrin.Client.Menu;

// What a race of the world takes along, and what it changes there.
public sealed partial class MenuWorldManager
{
    /// <summary>One stage of a series that was run through.</summary>
    public sealed class ContinuousResultInfo
    {
        public ApiTavrinResponseRacePreResult? PreResult { get; set; }
        public ApiTavrinResponseRaceResultInfo? ResultInfo { get; set; }
    }

    /// <summary>
    /// Replaced by RefleshSelectInfo when the server answers; a failed stage request leaves the
    /// former list in place.
    /// </summary>
    public List<RaceWorldStage>? StageList { get; set; }
    /// <summary>
    /// Comes with the map list, not with the stages. Null counts as no bonuses in
    /// GetActiveBuffList.
    /// </summary>
    public List<RaceWorldBuffEvent>? BuffEventList { get; set; }
    /// <summary>
    /// When set, it takes precedence over SelectStageData in CreateRaceInfo, while the cost lookup
    /// asks SelectStageData first.
    /// </summary>
    public RaceWorldContinuousStage? SelectContinuousStageData { get; set; }
    public List<ContinuousResultInfo>? ContinuousResultInfoList { get; set; }
    public int SelectStageLevel { get; set; }
    public object? SelectPrevSceneInfo { get; set; }
    /// <summary>
    /// Belongs to one stage, like the two regulation lists below; SetSelectStage empties the three
    /// together when the stage changes.
    /// </summary>
    public RaceResultAdviceHintsTipsUrl? SelectStageAdviceData { get; set; }
    public List<RaceRegulationDetail>? SelectStagePartsRegulationList { get; set; }
    public List<RaceRegulationEffect>? SelectStageEffectRegulationList { get; set; }
    /// <summary>The race that was run last: automatic play goes on from there.</summary>
    public int PrevRaceStageId { get; set; }
    public int PrevRaceStageLevel { get; set; }
    /// <summary>
    /// Challenge progress of the map before the last race; null means nothing to compare with, and
    /// CheckClearChallenge then answers false.
    /// </summary>
    private int? m_prev_challenges;

    /// <summary>
    /// Filtered from the master table again at each read, so a loop should keep the result in a
    /// local.
    /// </summary>
    public List<RaceWorldStageMaster>? SelectMapStageMaster => SelectMapData is { } map ? GetMapStageMaster(map.raceWorldMapId) : null;
    public List<RaceWorldStageChallengeMaster>? SelectStageChallengeMaster =>
        SelectStageData is { } stage ? MasterDataHolder.RaceWorldStageChallenge?.Rows.Where(row => row.raceWorldStageId == stage.raceWorldStageId).ToList() : null;

    /// <summary>
    /// Stages that have not opened yet are left out. Null means the table is missing, an empty list
    /// that no row fits.
    /// </summary>
    public static List<RaceWorldStageMaster>? GetMapStageMaster(int map_id) =>
        MasterDataHolder.RaceWorldStage?.Rows.Where(row => row.raceWorldMapId == map_id && row.openedTimestamp <= TimeUtility.GetNowUnixTime()).ToList();

    /// <summary>
    /// Level 0 takes the rows of every level that has opened; any other value narrows them to that
    /// level.
    /// </summary>
    public static List<RaceWorldStageLevelMaster>? GetStageLevelMaster(int stage_id, int level) =>
        MasterDataHolder.RaceWorldStageLevel?.Rows.Where(row => row.raceWorldStageId == stage_id && (level == 0 || row.level == level) && row.openedTimestamp <= TimeUtility.GetNowUnixTime()).ToList();

    /// <summary>
    /// A stage of a series wins over an ordinary one, and only it brings its course along. The
    /// entry deadline is the closing time of the map, or 0 without a map. Null when no stage is
    /// chosen.
    /// </summary>
    public RaceInfo? CreateRaceInfo() => SelectContinuousStageData is { } part
        ? new RaceInfo { name = MenuUtility.GetWorldMapStageNameText(part.raceWorldStageId), raceUniqueId = part.raceUniqueId, raceCategory = part.raceCategory, course = part.course, entryDeadlineTimestamp = SelectMapData?.closedTimestamp ?? 0 }
        : SelectStageData is { } stage
            ? new RaceInfo { name = MenuUtility.GetWorldMapStageNameText(stage.raceWorldStageId), raceUniqueId = stage.raceUniqueId, raceCategory = stage.raceCategory, entryDeadlineTimestamp = SelectMapData?.closedTimestamp ?? 0 }
            : null;

    /// <summary>
    /// The stage with the highest stageNo, whatever the order of the list; null for a missing or
    /// empty list.
    /// </summary>
    public RaceWorldContinuousStage? GetLastContinuousStageData() => ContinuousStageList?.MaxBy(static stage => stage.stageNo);

    public void SetSelectStage(int stage_id, int level)
    {
        // Must come before the assignments below, since it compares with the stage chosen until
        // now. Choosing the same ordinary stage again, for instance at another level, keeps what
        // was fetched for it.
        if (SelectStageData?.raceWorldStageId != stage_id) (SelectStageAdviceData, SelectStagePartsRegulationList, SelectStageEffectRegulationList) = (null, null, null);
        // Both lists are searched, so an id found in only one clears the selection of the other
        // kind. An id found in neither leaves no stage chosen, though the level is still stored.
        SelectStageData = StageList?.Find(stage => stage.raceWorldStageId == stage_id);
        SelectContinuousStageData = ContinuousStageList?.Find(stage => stage.raceWorldStageId == stage_id);
        SelectStageLevel = level;
    }

    // Cleared

    public static bool CheckStageClear(RaceWorldStage? stage) => stage is { level: >= 2 } or { clearStatus: 1 };
    public static bool CheckClearStageLevel(RaceWorldStage? stage, int level) => stage?.clearLevelList.Contains(level) == true;
    /// <summary>
    /// DefaultIfEmpty keeps Max from throwing on an empty list; 0 stands for no cleared level.
    /// </summary>
    public static int GetClearStageLevelMax(RaceWorldStage? stage) => stage?.clearLevelList.DefaultIfEmpty(0).Max() ?? 0;
    /// <summary>
    /// True only for a real rise: from 3 to 4 it holds, from 3 to 3 it doesn't. Missing progress on
    /// either side gives false.
    /// </summary>
    public bool CheckClearChallenge() => m_prev_challenges is { } before && SelectMapData?.stageChallengeProgress?.current > before;
    public void ClearPrevRaceStageInfo() => (m_prev_challenges, PrevRaceStageId, PrevRaceStageLevel) = (null, 0, 0);

    /// <summary>
    /// With levels 1 and 2 cleared and the stage at level 3, choosing 2 gives AutoPlayRepeat and
    /// choosing 3 gives AutoPlayChallenge. A stage not yet cleared, or none at all, gives None.
    /// </summary>
    public AutoModeType GetSelectStageAutoMode() => !CheckStageClear(SelectStageData) ? AutoModeType.None
        : CheckClearStageLevel(SelectStageData, SelectStageLevel) ? AutoModeType.AutoPlayRepeat : AutoModeType.AutoPlayChallenge;

    // Costs

    public static int GetConsumeItemId(RaceWorldMap? map) => map is null ? 0 : IsPaidInItems(map) ? map.costItemId : MenuUtility.ItemIdStamina;
    /// <summary>
    /// Both conditions are needed: one of the two limited world types and a cost item. Maps that
    /// miss either are paid in stamina.
    /// </summary>
    private static bool IsPaidInItems(RaceWorldMap map) => map is { worldType: World.WORLD_TYPE_RESTRICTED or World.WORLD_TYPE_CONTINUOUS_LIMITED, costItemId: > 0 };

    /// <summary>-1 when there is no such stage.</summary>
    public static int GetStageConsumeCost(RaceWorldMap? map, int stage_id, List<RaceWorldStageMaster>? stages, List<RaceWorldStageLevelMaster>? levels, int level) => map is null ? -1
        : IsPaidInItems(map) && !MenuUtility.IsStamina(map.costItemId) ? levels?.Find(row => row.raceWorldStageId == stage_id && row.level == level)?.costItemQuantity ?? -1
        : stages?.Find(row => row.raceWorldStageId == stage_id)?.costStamina ?? -1;

    /// <summary>
    /// Level 0 fetches the rows of all levels, and GetStageConsumeCost then picks the chosen one.
    /// Its -1 for a missing row is raised to 0 here, so callers get no negative cost.
    /// </summary>
    public int GetSelectStageConsumeCost() => (SelectStageData?.raceWorldStageId ?? SelectContinuousStageData?.raceWorldStageId) is { } stage
        ? Math.Max(0, GetStageConsumeCost(SelectMapData, stage, SelectMapStageMaster, GetStageLevelMaster(stage, 0), SelectStageLevel)) : 0;

    /// <summary>
    /// An event with closedTimestamp 0 has no end and stays active. With flag_stamina false the
    /// halving of stamina is left out and the other bonuses remain.
    /// </summary>
    public List<Buff.BuffInfo> GetActiveBuffList(bool flag_stamina) => [.. (BuffEventList ?? []).Where(static one => one.closedTimestamp == 0 || one.closedTimestamp > TimeUtility.GetNowUnixTime())
        .SelectMany(static one => one.worldBuffList).Where(buff => flag_stamina || buff.buffType != World.BUFF_TYPE_STAMINA_HALF).Select(static buff => new Buff.BuffInfo { BuffType = buff.buffType, Value = buff.value, ContentsDir = buff.contentsDir })];

    /// <summary>
    /// Halves by whole-number division: 10 becomes 5 and 5 becomes 2. A cost of 1 stays 1, as
    /// halving would make it 0. Costs in other items are untouched.
    /// </summary>
    public static int CalcConsumeCost(int item_id, int cost, List<Buff.BuffInfo>? buff_list) =>
        MenuUtility.IsStamina(item_id) && cost > 1 && buff_list?.Exists(static buff => buff.BuffType == World.BUFF_TYPE_STAMINA_HALF) == true ? cost / 2 : cost;

    // Fetched anew

    /// <summary>Maps and stages after a race; what stood before is remembered for comparison.</summary>
    public void RefleshRaceStageInfo(Action<bool>? on_finished)
    {
        (m_prev_challenges, PrevRaceStageId, PrevRaceStageLevel) = (SelectMapData?.stageChallengeProgress?.current, SelectStageData?.raceWorldStageId ?? 0, SelectStageLevel);
        (SelectStageData, SelectContinuousStageData) = (null, null);
        // The zeros mean "what is selected now". The map is still selected, but the stage was
        // dropped just above, so no stage is chosen again when the answers arrive; PrevRaceStageId
        // still tells which it was.
        RefleshSelectInfo(on_finished, 0, 0, 0);
    }

    public void RefleshSelectInfo(Action<bool>? on_finished, int map_id, int stage_id, int level)
    {
        // Map, stage and level are settled before anything is sent, so a change of selection while
        // the answers are awaited doesn't alter what is asked for or chosen again.
        int map = map_id > 0 ? map_id : SelectMapData?.raceWorldMapId ?? 0;
        int stage = stage_id > 0 ? stage_id : SelectStageData?.raceWorldStageId ?? 0;
        int chosen_level = level > 0 ? level : SelectStageLevel;
        if (SceneStock.GetActiveSceneObject() is not { } scene)
        {
            on_finished?.Invoke(false);
            return;
        }
        scene.Send<ApiTavrinResponseRaceWorldMapList>("race/world/mapList", new ApiTavrinRequestRaceWorldMapList(), maps =>
        {
            // Without an answer the maps, bonuses and selection stay as they were, and the stages
            // are not asked for.
            if (maps is null)
            {
                on_finished.SafeInvoke(false);
                return;
            }
            // Null when the server no longer lists the map; the stages are still requested by its
            // id.
            SelectMapData = maps.worldMapList.Find(one => one.raceWorldMapId == map);
            BuffEventList = maps.worldBuffEventList;
            scene.Send<ApiTavrinResponseRaceWorldStageList>("race/world/stageList", new ApiTavrinRequestRaceWorldStageList { raceWorldMapId = map }, stages =>
            {
                // The list has to be replaced before SetSelectStage searches it, or the selection
                // would point to an entry from the former list.
                if (stages is not null) StageList = stages.worldStageList;
                if (stage > 0) SetSelectStage(stage, chosen_level);
                // Called last, so the caller finds the new selection in place. False here means
                // only the stages failed: maps and bonuses have already been renewed.
                on_finished.SafeInvoke(stages is not null);
            });
        });
    }

    public void RequestRegulationList(string race_unique_id, Action<bool>? on_received) => MenuRaceSelectManager.RequestRegulationList(race_unique_id, (is_known, parts, effects) =>
    {
        // The rules are stored as those of the chosen stage without a check of race_unique_id, so
        // ask only for the race of that stage. A failed request keeps the former rules.
        if (is_known) (SelectStagePartsRegulationList, SelectStageEffectRegulationList) = (parts, effects);
        on_received.SafeInvoke(is_known);
    });

    public void RequestGetAdvice(int advice_id, Action<bool>? on_received) =>
        SceneStock.GetActiveSceneObject()?.Send<ApiTavrinResponseRaceWorldGetAdvice>("race/world/getAdvice", new ApiTavrinRequestRaceWorldGetAdvice { raceAdviceId = advice_id }, answer =>
        {
            // A missing answer also overwrites the advice, so no earlier advice remains after a
            // failure.
            SelectStageAdviceData = answer?.raceAdviceHintsTipsUrl;
            on_received.SafeInvoke(answer?.raceAdviceHintsTipsUrl is not null);
        });

    /// <summary>The rules of the chosen stage, in the same window as those of the season cup.</summary>
    public void InstantiateRegulationDialog() => RequestRegulationList(CreateRaceInfo()?.raceUniqueId ?? "", _ => MenuRaceSelectManager.InstatiateRaceInfoDialog(MenuRaceSelectManager.RaceType.World, CreateRaceInfo(),
        new ApiTavrinResponseRaceDetailInfo { partsRegulationList = SelectStagePartsRegulationList ?? [], effectRegulationList = SelectStageEffectRegulationList ?? [] }, null, ""));

    /// <summary>Asks before a stage is entered, with what it costs.</summary>
    public Ui.SelectDialog? InstantiateEntryDialog(bool flag_skip, AutoModeType auto_mode, Action<bool> on_answered)
    {
        // The price is compared after the halving: a cost of 10 with that bonus needs only 5 in
        // stock.
        int item = GetConsumeItemId(SelectMapData), cost = CalcConsumeCost(item, GetSelectStageConsumeCost(), GetActiveBuffList(true));
        if (MenuUtility.GetConsumeItemCount(item, 0) < cost)
        {
            // Too little in stock ends here: the answer false comes through the message box, and
            // the caller gets null instead of a dialog.
            MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_WORLD_ERROR_COST", MenuUtility.GetItemName(item)), () => on_answered(false), flag_error_se: true);
            return null;
        }
        string question = TextTable.GetText("TEXT_ID_CONFIRM_ENTRY") + (auto_mode == AutoModeType.None ? "" : "\n" + TextTable.GetText("TEXT_ID_AUTOPLAY_CONFIRM_ENTRY"));
        return MenuUtility.InstantiateMessageBoxYesNo(question, on_answered);
    }

    public void OpenSceneContinuousLimitedBestScoreDialog(SceneObject scene_object, int total_time, List<RaceWorldContinuousStage>? before, Action? on_finished)
    {
        // The old total counts only if every stage has a record. Otherwise int.MaxValue stands in,
        // and nearly any positive time is a new best.
        int best = before is { Count: > 0 } && before.TrueForAll(static stage => stage.myBestRecord > 0) ? before.Sum(static stage => stage.myBestRecord) : int.MaxValue;
        // Stages of 60 and 70 make 130: a total of 125 opens the dialog, 130 does not. on_finished
        // is called at once or handed to the dialog.
        if (total_time <= 0 || total_time >= best) on_finished?.Invoke();
        else scene_object.OpenScene(SceneID.RaceResultNewRecordDialog, new Race.RaceResultNewRecordDialog.SceneArgs { NewRecordType = Race.RaceResultNewRecordDialog.NewRecordType.MyBestRecord, OnFinished = on_finished });
    }
}
