using Tavrin.Protocol;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Basic parameters: many race parameters summed up to a few numbers, and all of these to one score.
public static partial class StatusUtility
{
    private const int USUAL_TYRE = 26000;

    /// <summary>The units of the parameters that count as basic ones.</summary>
    public static List<ItemRaceParamUnitsMaster> GetBasicParamMasterList() =>
        [
            .. (MasterDataHolder.ItemRaceParamUnits?.Rows ?? []).Where(row =>
                row.raceParamType == Definitions.RaceParamType.RACE_PARAM_TYPE_BASIC
            ),
        ];

    /// <param name="item_id">The part whose values these are; 0 for a machine.</param>
    public static List<BasicParameterInfo> GetBasicParameterInfoList(List<StatusViewInfo>? status_view_info_list, int item_id = 0)
    {
        if (status_view_info_list is null || Tables.Units.Count == 0)
            return [];
        bool is_front_tyre = item_id > 0 && ItemID.GetSubCategory(item_id) == Definitions.Item.SUB_CATEGORY_PARTS_TIRE_FRONT;
        // Body skills come last: the total without them shows what the parts alone give.
        List<MachineValue> bare = [.. status_view_info_list.Select(info => AsValue(info, with_body_skills: false))],
            full = [.. status_view_info_list.Select(info => AsValue(info, with_body_skills: true))];
        return [.. Tables.Basics.Select(basic => Make(basic, status_view_info_list, bare, full))];

        // A machine runs on the size of its rear tyres: a larger one in front must not promise speed.
        MachineValue AsValue(StatusViewInfo info, bool with_body_skills) =>
            is_front_tyre && info.ItemRaceParamUnits.raceParam == MachineValues.TireSizeParam
                ? new(info.ItemRaceParamUnits, USUAL_TYRE, 0)
                : StatusUtility.AsValue(info, with_body_skills);
    }

    private static BasicParameterInfo Make(
        ItemRaceParamBasicMaster basic,
        List<StatusViewInfo> values,
        List<MachineValue> bare,
        List<MachineValue> full
    )
    {
        var made = new BasicParameterInfo(basic);
        foreach (ItemRaceParamGroupMaster share in Tables.BasicGroup(basic.raceBasicParamId))
        {
            StatusViewInfo? source = values.Find(value => value.ItemRaceParamUnits.raceParam == share.raceParam);
            if ((source?.ItemRaceParamUnits ?? Tables.Units.FirstOrDefault(unit => unit.raceParam == share.raceParam)) is not { } unit)
                continue;
            made.Details.Add(
                new(CreateStatusViewInfo(unit, source?.BodySkillCorrectionNum ?? 0, 0, is_roller_angle: false), share.evaluationAxisId)
            );
        }
        float parts = MachineValues.Basic(Tables, basic, bare),
            all = MachineValues.Basic(Tables, basic, full);
        made.Total.Correction = parts;
        made.Total.BodySkillCorrection = [all - parts, 0, 0];
        made.Total.ItemRaceParamUnits = new ItemRaceParamUnitsMaster
        {
            paramUnitsId = basic.raceBasicParamId,
            assessmentType = 1,
            decimalPoint = 3,
            assessmentType2 = made.Details is [var only] ? only.StatusViewInfo.ItemRaceParamUnits.assessmentType2 : 0,
        };
        return made;
    }

    private static MachineValue AsValue(StatusViewInfo info, bool with_body_skills) =>
        new(info.ItemRaceParamUnits, info.Num, info.Correction)
        {
            BodySkillCorrection = with_body_skills && info.BodySkillCorrection is { } skills ? [.. skills] : [],
        };

    /// <summary>The race parameters that a part's basic parameters are made of, each once: for comparing a part before and after.</summary>
    public static List<StatusViewInfo> GetCorrectionBasicParams(
        ItemRaceParamMaster? item_race_param,
        List<CustomizeSlot>? customize_slot_list,
        List<MachineDressUp>? machine_dressup_list
    ) =>
        [
            .. GetBasicParameterInfoList(GetPartsStatusViewInfoList(item_race_param, customize_slot_list, machine_dressup_list))
                .SelectMany(basic => basic.Details)
                .Select(detail => detail.StatusViewInfo)
                .DistinctBy(info => info.ItemRaceParamUnits.paramUnitsId),
        ];

    /// <summary>The one number that stands for a machine; the server compares machines by the same.</summary>
    public static StatusViewInfo GetStatuViewInfoScore(List<StatusViewInfo> status_view_info_list) =>
        new() { Num = MachineValues.Score(Tables, [.. status_view_info_list.Select(info => AsValue(info, with_body_skills: true))]) };
}
