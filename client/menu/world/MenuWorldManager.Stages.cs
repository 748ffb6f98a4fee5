/*
 * Answers what a stage has cleared, which master rows belong to a map or stage, and what an entry
 * costs or a reward brings. The table methods go through RowsOf, and the progress and cost methods
 * work on their rows or on the current selection. For a price, GetSelectStageConsumeCost gives the
 * plain cost and CalcConsumeCost applies the bonuses from GetActiveBuffList. When
 * CheckBuffClosedTimestamp turns false, ForgetEndedBuffs removes the ended events, after which it
 * is true again.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectAutoPlay;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// What is cleared, and what an entry costs.
public sealed partial class MenuWorldManager
{
    /// <summary>
    /// A stage at level 2 or higher counts as cleared whatever its clearStatus says; at level 1 the
    /// status decides. Null is not cleared.
    /// </summary>
    public static bool CheckStageClear(RaceWorldStage? stage) => stage is { level: >= 2 } or { clearStatus: STAGE_CLEAR_STATUS_CLEARED };

    /// <summary>
    /// A missing stage or list gives null, which the comparison with true turns into false.
    /// </summary>
    public static bool CheckClearStageLevel(RaceWorldStage? stage, int level) => stage?.clearLevelList?.Contains(level) == true;

    /// <summary>
    /// Looks only in StageList, so the answer is false while that is null, as it is after a stage
    /// of a series has been chosen.
    /// </summary>
    public bool CheckClearStageLevel(int stage_id, int level) => CheckClearStageLevel(FindStage(stage_id), level);

    /// <summary>
    /// 0 when nothing is cleared. DefaultLevel adds 1 to this, so a fresh stage starts at level 1.
    /// </summary>
    public static int GetClearStageLevelMax(RaceWorldStage? stage) => stage?.clearLevelList?.DefaultIfEmpty(0).Max() ?? 0;

    public int GetClearStageLevelMax(int stage_id) => GetClearStageLevelMax(FindStage(stage_id));

    private RaceWorldStage? FindStage(int stage_id) => StageList?.Find(stage => stage.raceWorldStageId == stage_id);

    /// <summary>
    /// Counts the stage's challenges up to its highest cleared level, without looking at the levels
    /// singly. With 2 as the highest and challenges at levels 1, 2, 2 and 3, the result is 3.
    /// </summary>
    public static int GetClearStageChallengeCount(RaceWorldStage? stage, List<RaceWorldStageChallengeMaster>? challenges) =>
        stage is null
            ? 0
            : challenges?.Count(row => row.raceWorldStageId == stage.raceWorldStageId && row.level <= GetClearStageLevelMax(stage)) ?? 0;

    /// <summary>
    /// The order matters: an uncleared stage is ruled out first, and only then does the chosen
    /// level decide between repeating a cleared level and trying a new one.
    /// </summary>
    public AutoModeType GetSelectStageAutoMode() =>
        !CheckStageClear(SelectStageData) ? AutoModeType.None
        : CheckClearStageLevel(SelectStageData, SelectStageLevel) ? AutoModeType.AutoPlayRepeat
        : AutoModeType.AutoPlayChallenge;

    /// <summary>
    /// Relies on SelectMapStageMaster, which SetSelectMap fills; without a selected map the answer
    /// is false.
    /// </summary>
    public bool IsSaveRecord(int stage_id) => SelectMapStageMaster?.Find(row => row.raceWorldStageId == stage_id)?.isSaveRecord == 1;

    /// <summary>
    /// SetSelectStage takes challenges and levels of a series from this stage, so the cost must be
    /// looked up with it too.
    /// </summary>
    public RaceWorldContinuousStage? GetLastContinuousStageData() => ContinuousStageList?.MaxBy(static stage => stage.stageNo);

    /// <summary>-1 when there is no such rule.</summary>
    public int GetRuleValue(List<RaceWorldRule>? rules, int rule_type) => rules?.Find(rule => rule.ruleType == rule_type)?.ruleValue ?? -1;

    // Tables

    public static List<RaceWorldStageMaster>? GetMapStageMaster(int map_id)
    {
        // Read once, so all rows are judged by the same moment. A stage opening exactly now is
        // included.
        long now = TimeUtility.GetNowUnixTime();
        return RowsOf(MasterDataHolder.RaceWorldStage, row => row.raceWorldMapId == map_id && row.openedTimestamp <= now);
    }

    /// <summary>
    /// Not filtered by time, unlike the stages and levels; the same goes for the stage challenges
    /// and routes below.
    /// </summary>
    public static List<RaceWorldMapChallengeMaster>? GetMapChallengeMaster(int map_id) =>
        RowsOf(MasterDataHolder.RaceWorldMapChallenge, row => row.raceWorldMapId == map_id);

    public static List<RaceWorldStageChallengeMaster>? GetStageChallengeMaster(int stage_id) =>
        RowsOf(MasterDataHolder.RaceWorldStageChallenge, row => row.raceWorldStageId == stage_id);

    public static List<RaceWorldStageRouteMaster>? GetStageRouteMaster(int stage_id) =>
        RowsOf(MasterDataHolder.RaceWorldStageRoute, row => row.raceWorldStageId == stage_id);

    /// <param name="now_unixtime">0 = the server's clock: levels open one after the other.</param>
    public static List<RaceWorldStageLevelMaster>? GetStageLevelMaster(int stage_id, long now_unixtime)
    {
        // Any other value asks which levels are open at that moment, for instance a later one.
        long now = now_unixtime == 0 ? TimeUtility.GetNowUnixTime() : now_unixtime;
        return RowsOf(MasterDataHolder.RaceWorldStageLevel, row => row.raceWorldStageId == stage_id && row.openedTimestamp <= now);
    }

    /// <summary>
    /// Null tells that the table has no data, an empty list that no row fits. The list is a new
    /// one, so changing it leaves the table alone, but the rows in it are shared.
    /// </summary>
    private static List<T>? RowsOf<T>(MasterDataBaseImpl<T>? table, Func<T, bool> wanted)
        where T : class, new() => table?.Body is null ? null : [.. table.Rows.Where(wanted)];

    public static int GetStageLevelMax(int stage_id, long now_unixtime) => GetStageLevelMax(GetStageLevelMaster(stage_id, now_unixtime));

    /// <summary>
    /// 0 for null or an empty list, so a caller can't tell a missing table from a stage without
    /// open levels.
    /// </summary>
    public static int GetStageLevelMax(List<RaceWorldStageLevelMaster>? levels) =>
        levels?.Select(static row => row.level).DefaultIfEmpty(0).Max() ?? 0;

    // Costs

    public static int GetConsumeItemId(RaceWorldMap? map) =>
        map is null ? 0
        : IsLimited(map) && map.costItemId != 0 ? map.costItemId
        : MenuUtility.ItemIdStamina;

    /// <summary>-1 when there is no such stage.</summary>
    /// <param name="levels">Those of the stage.</param>
    public static int GetStageConsumeCost(
        RaceWorldMap? map,
        int stage_id,
        List<RaceWorldStageMaster>? stages,
        List<RaceWorldStageLevelMaster>? levels,
        int level
    ) =>
        map is null || stage_id <= 0 ? -1
        : IsLimited(map) && !MenuUtility.IsStamina(GetConsumeItemId(map)) ? levels?.Find(row => row.level == level)?.costItemQuantity ?? -1
        : stages?.Find(row => row.raceWorldStageId == stage_id)?.costStamina ?? -1;

    /// <summary>
    /// An ordinary stage goes first; a series is priced by its last stage, which is also the one
    /// SelectStageLevelMaster was loaded for. With nothing chosen the id is 0 and the result -1, so
    /// callers must expect a negative value.
    /// </summary>
    public int GetSelectStageConsumeCost() =>
        GetStageConsumeCost(
            SelectMapData,
            SelectStageData?.raceWorldStageId
                ?? (SelectContinuousStageData is null ? 0 : GetLastContinuousStageData()?.raceWorldStageId ?? 0),
            SelectMapStageMaster,
            SelectStageLevelMaster,
            SelectStageLevel
        );

    // Bonuses for a while

    /// <summary>Null while nobody has asked the server.</summary>
    public List<Buff.BuffInfo>? GetActiveBuffList(bool flag_stamina)
    {
        // Kept apart from an empty list, which means the server was asked and no bonus is active.
        if (BuffEventList is null)
            return null;
        // One reading of the clock serves all events. Each bonus carries the closing time of its
        // event, so a screen can show when it ends.
        long now = TimeUtility.GetNowUnixTime();
        return
        [
            .. BuffEventList
                .Where(one => one.closedTimestamp > now)
                .SelectMany(one =>
                    (one.worldBuffList ?? []).Select(buff => new Buff.BuffInfo
                    {
                        BuffType = buff.buffType,
                        Value = buff.value,
                        ContentsDir = buff.contentsDir,
                        ClosedTimestamp = one.closedTimestamp,
                    })
                )
                .Where(buff => flag_stamina || buff.BuffType != BUFF_TYPE_STAMINA_HALF),
        ];
    }

    /// <summary>False once one has ended: costs and rewards must be looked at again.</summary>
    public bool CheckBuffClosedTimestamp()
    {
        long now = TimeUtility.GetNowUnixTime();
        // An event counts as ended in the very second it closes, matching the filter in
        // GetActiveBuffList. A null list has nothing that could end and gives true.
        return BuffEventList?.Exists(one => now >= one.closedTimestamp) != true;
    }

    /// <summary>The player has seen cost and rewards without them.</summary>
    public void ForgetEndedBuffs() => BuffEventList?.RemoveAll(static one => TimeUtility.GetNowUnixTime() >= one.closedTimestamp);

    /// <summary>
    /// Rounds down: 7 becomes 3. A cost of 1 is left alone so that it doesn't drop to 0, and only
    /// stamina is halved.
    /// </summary>
    public static int CalcConsumeCost(int item_id, int cost, List<Buff.BuffInfo>? buff_list) =>
        MenuUtility.IsStamina(item_id) && cost > 1 && buff_list?.Exists(static buff => buff.BuffType == BUFF_TYPE_STAMINA_HALF) == true
            ? cost / 2
            : cost;

    /// <summary>What a reward comes to while a bonus on coins holds.</summary>
    public static int CalcReward(int item_id, int quantity, List<Buff.BuffInfo>? buff_list) =>
        item_id == Protocol.Definitions.Item.MONEY_COIN
        && buff_list?.Find(static buff => buff.BuffType == BUFF_TYPE_COIN_UP) is { Value: var hundredths }
            ? (int)((long)quantity * hundredths / 100)
            : quantity;
}
