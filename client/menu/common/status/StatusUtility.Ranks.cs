/*
 * Gives parameters their rank by finding the master data band that holds their value. The two
 * public setters hand SetRanks a lookup for single parameters and one for totals, and it writes
 * the ranks into the list it was given. Values are floored to whole numbers before they are
 * compared with the bands. GetRankPosition reads the same bands as the totals do, but returns a
 * place between them instead of a rank.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

// Letters beside the numbers. Parts are judged among parts of their kind, machines among machines.
public static partial class StatusUtility
{
    /// <summary>
    /// Ranks that culcDetailRankScore counts at their own value; a rank not listed here, such as 0,
    /// counts as 0.
    /// </summary>
    private static readonly int[] RANKS_WITH_SCORE = [80, 70, 60, 50, 40, 30, 20, 10];

    /// <summary>The group of kinds in which a part is judged; 0 for all.</summary>
    internal static int CategoryGroup(int sub_category) =>
        MasterDataHolder.ItemCategoryGroup?.GetDataFromSubCategory(sub_category)?.categoryGroupId ?? 0;

    /// <summary>
    /// Parts are judged by base plus correction, without body skills.
    /// </summary>
    public static void SetRaceParamRankOfParts(int item_id, List<BasicParameterInfo> list) =>
        SetRanks(
            list,
            (info, axis) =>
                getPartsRaceParamRank(item_id, info.ItemRaceParamUnits.raceParam, info.CorrectionNum, axis, info.Num, info.Correction),
            basic =>
                getPartsBasicParamRank(
                    basic.BasicMaster.raceBasicParamId,
                    item_id,
                    basic.Total.CorrectionNum,
                    basic.Total.Num,
                    basic.Total.Correction
                )
        );

    /// <summary>
    /// Machines are judged with their body skills included, so the values need BodySkillCorrection
    /// filled in beforehand.
    /// </summary>
    public static void SetRaceParamRankOfMachine(List<BasicParameterInfo> list) =>
        SetRanks(
            list,
            (info, axis) => getMachineRaceParamRank(info.ItemRaceParamUnits.raceParam, info.BodySkillCorrectionNum, axis),
            basic =>
                GetMachineBasicParamRank(
                    basic.BasicMaster.raceBasicParamId,
                    basic.Total.BodySkillCorrectionNum,
                    basic.Total.Num,
                    basic.Total.Correction
                )
        );

    private static void SetRanks(
        List<BasicParameterInfo> list,
        Func<StatusViewInfo, int, int> rank_of_detail,
        Func<BasicParameterInfo, int> rank_of_total
    )
    {
        foreach (BasicParameterInfo basic in list)
        {
            // Details have to be ranked before the total, since the total of a group that isn't
            // basic is taken from their ranks.
            foreach (BasicParameterInfo.BasicParameterDetail detail in basic.Details)
            {
                detail.StatusViewInfo.RaceParamRank = rank_of_detail(detail.StatusViewInfo, detail.EvaluationAxisId);
                detail.StatusViewInfo.EvaluationAxisId = detail.EvaluationAxisId;
            }
            // A basic total has bands of its own. Otherwise a single detail passes on its rank,
            // and several are averaged and rounded up to a ten: 80 and 50 give 65, which becomes
            // 70.
            basic.Total.RaceParamRank =
                basic.BasicMaster.raceParamType == Definitions.RaceParamType.RACE_PARAM_TYPE_BASIC ? rank_of_total(basic)
                : basic.Details is [var only] ? only.StatusViewInfo.RaceParamRank
                : convScoreToRaceParamRank(culcDetailRankScore(basic));
        }
    }

    /// <summary>0 for a part that has nothing of the parameter.</summary>
    private static int getPartsRaceParamRank(
        int item_id,
        string param,
        float correction_num,
        int evaluation_axis_id,
        float num,
        float correction
    )
    {
        // Checked before the bands, because a band may well include 0. A base of 5 with a
        // correction of -5 also sums to 0 but is still ranked, as the part does have the
        // parameter.
        if (num == 0 && correction == 0 && correction_num == 0)
            return 0;
        int value = Floor(correction_num);
        // Both bounds are inclusive and the first fitting row on the same evaluation axis wins. A
        // value in no band gets 0.
        return StatusFlyweight
            .GetPartsParamRankList(item_id, param)
            .FirstOrDefault(row =>
                row.evaluationAxisId == evaluation_axis_id && row.raceParamRangeMin <= value && value <= row.raceParamRangeMax
            )
            ?.rank
            ?? 0;
    }

    /// <summary>
    /// Here a negative upper bound leaves the band open at the top, which the lookups for parts
    /// don't do.
    /// </summary>
    private static int getMachineRaceParamRank(string param, float num, int evaluation_axis_id)
    {
        int value = Floor(num);
        foreach (ItemRaceParamMachineRankMaster row in MasterDataHolder.ItemRaceParamMachineRank?.GetDataSetByRaceParam(param) ?? default)
            if (
                row.evaluationAxisId == evaluation_axis_id
                && row.raceParamRangeMin <= value
                && (row.raceParamRangeMax < 0 || value <= row.raceParamRangeMax)
            )
                return row.rank;
        // Without a fitting row a machine gets the lowest listed rank, not the 0 that a part would
        // get.
        return 10;
    }

    private static int getPartsBasicParamRank(int basic_param_id, int item_id, float correction_num, float num, float correction)
    {
        if (num == 0 && correction == 0 && correction_num == 0)
            return 0;
        int value = Floor(correction_num);
        return PartsBands(basic_param_id, item_id).Find(row => row.raceParamRangeMin <= value && value <= row.raceParamRangeMax)?.rank ?? 0;
    }

    /// <summary>
    /// The bands that apply to one part and one basic parameter, shared by rank and gauge so that
    /// both judge by the same rows. An unknown item has none, which leads to rank 0 and gauge
    /// position 0.
    /// </summary>
    private static List<ItemRaceParamBasicPartsRankMaster> PartsBands(int basic_param_id, int item_id)
    {
        if (MasterDataHolder.Item?.GetItemData(item_id) is not { } item)
            return [];
        List<ItemRaceParamBasicPartsRankMaster> rows = MasterDataHolder.MasterDataItemRaceParamBasicPartsRank?.GetDataByBasicParamId(
            basic_param_id
        ) ?? [];
        int group = CategoryGroup(item.subCategory);
        // When the part's own group has no rows for this parameter, the rows of group 0 are used;
        // the two are never mixed.
        if (!rows.Exists(row => row.categoryGroupId == group))
            group = 0;
        return rows.FindAll(row => row.categoryGroupId == group);
    }

    /// <summary>Where a basic parameter lies between the lowest band and the highest, 0 to 1: for gauges.</summary>
    /// <param name="item_id">The part that has it; 0 for a machine.</param>
    public static float GetRankPosition(int basic_param_id, int item_id, float value)
    {
        List<(int min, int max)> bands =
            item_id > 0 ? [.. PartsBands(basic_param_id, item_id).Select(row => (row.raceParamRangeMin, row.raceParamRangeMax))] : [];
        if (item_id <= 0)
            foreach (
                ItemRaceParamBasicMachineRankMaster row in MasterDataHolder.MasterDataItemRaceParamBasicMachineRank?.GetDataByBasicParamId(
                    basic_param_id
                ) ?? default
            )
                bands.Add((row.raceParamRangeMin, row.raceParamRangeMax));
        // A span needs a lowest and a highest band; with fewer than two the gauge stays at 0.
        if (bands.Count < 2)
            return 0;
        // The gauge runs from the end of the lowest band to the start of the highest. With bands 0
        // to 99, 100 to 199 and 200 to 299 that is 99 to 200, so 150 lies at 51/101, about 0.5,
        // and everything from 200 up is full.
        int low = bands.Min(band => band.max),
            high = bands.Max(band => band.min);
        // The divisor is at least 1, so bands that touch or overlap can't cause a division by zero
        // or turn the scale around.
        return Math.Clamp((value - low) / Math.Max(1, high - low), 0, 1);
    }

    /// <summary>Id 0 judges the score; -1 outside of all bands.</summary>
    public static int GetMachineBasicParamRank(int basic_param_id, float correction_num, float num, float correction)
    {
        // Only the sum decides here; base and correction aren't looked at, so a machine with
        // nothing of the parameter is still looked up.
        int value = Floor(correction_num);
        foreach (
            ItemRaceParamBasicMachineRankMaster row in MasterDataHolder.MasterDataItemRaceParamBasicMachineRank?.GetDataByBasicParamId(
                basic_param_id
            ) ?? default
        )
            if (row.raceParamRangeMin <= value && value <= row.raceParamRangeMax)
                return row.rank;
        return -1;
    }

    /// <summary>
    /// An empty list is answered first because Average throws on it. Details with an unlisted rank
    /// still count in the divisor, so 80 and 0 give 40; the cast drops the fraction.
    /// </summary>
    private static int culcDetailRankScore(BasicParameterInfo basic) =>
        basic.Details.Count == 0
            ? 0
            : (int)
                basic.Details.Average(detail =>
                    Array.IndexOf(RANKS_WITH_SCORE, detail.StatusViewInfo.RaceParamRank) >= 0
                        ? (double)detail.StatusViewInfo.RaceParamRank
                        : 0
                );

    /// <summary>A rank begins above the one below it.</summary>
    internal static int convScoreToRaceParamRank(int score) => score == 0 ? 0 : Math.Clamp((score + 9) / 10 * 10, 10, 80);

    /// <summary>
    /// Floors instead of casting, which matters below zero: -0.5 becomes -1, where a cast would
    /// give 0.
    /// </summary>
    private static int Floor(float value) => (int)MathF.Floor(value);
}
