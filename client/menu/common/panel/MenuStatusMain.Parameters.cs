/*
 * Works out the two sets of numbers the panel shows: m_shown for the item or machine itself and
 * m_compared for the one beside it. UpdateParameters fills both and hands them to the parameter
 * tab; SetShown also serves tabs that only need the numbers. Slots and dress-up come either from
 * the arg or from the player's own items. A rival's machine takes another path:
 * GetPvpRivalBasicParamList turns the server's sums and ranks into rows, and PvpScore adds them
 * up.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// What the numbers of the panel are made of.
public sealed partial class MenuStatusMain
{
    /// <summary>
    /// PROPRIETY_CHASSIS_K4 is a bit to test, not a number to compare: 6 (binary 110) contains it,
    /// 3 (binary 011) does not.
    /// </summary>
    private const int RACE_PARAM_TYPE_BASIC = 1,
        PROPRIETY_CHASSIS_K4 = 4;

    /// <summary>
    /// The server's flag is cast to this enum, so the order is fixed: 0 is NONE, 1 is UP, 2 is
    /// DOWN. Any other number counts as no change.
    /// </summary>
    private enum UpDownFlag
    {
        NONE,
        UP,
        DOWN,
    }

    private void UpdateParameters(Arg arg)
    {
        if (m_info_parameter == null)
            return;
        // An invalid rental body shows empty numbers, and this test must come first. A rival's
        // machine then gets only a score, worked out while Score is still null; everything else
        // goes through SetShown.
        if (arg.IsInvalidRentalBody)
        {
            m_compared.Clear();
            m_shown.SetEmpty();
        }
        else if (arg is { InfoType: InfoType.Machine, PvpRivalBasicParamList: { } rows })
            m_shown.Score ??= PvpScore(rows);
        else
            SetShown(arg);
        if (arg is { InfoType: InfoType.Machine, MachineSettingCompare: { } machine })
            m_compared.SetMachine(machine, arg.CustomizeInstanceCompare, arg.AddParamItemIdListCompare, arg.StyleOverLimitCountCompare);
        else if (arg.ItemInfoCompare is { } item)
            SetCompared(arg, item);
        m_info_parameter!.ChangeStatus(m_shown, m_compared, arg);
    }

    /// <summary>For the tabs that need the numbers without showing them as well.</summary>
    private void SetShown(Arg arg)
    {
        if (arg.InfoType == InfoType.Machine)
        {
            // With customize data the machine is described wholly by the arg. Without it the
            // accessories are derived from the player's machine list and kept in the field, so
            // later calls reuse them.
            if (arg.CustomizeInstance is { } customize)
                m_shown.SetMachine(arg.MachineSetting, customize, arg.AddParamItemIdList, arg.StyleOverLimitCount);
            else
                m_shown.SetMachine(
                    arg.MachineSetting,
                    customize: null,
                    m_add_param_item_id_list ??= GetDefaultAccessory(
                        arg.MachineSetting?.machinePartsSettingList,
                        UserDataHolder.MachineList.Body?.defaultAccessoryList
                    ),
                    style_over_limit: -1
                );
        }
        if (arg.InfoType is not (InfoType.Parts or InfoType.UnopenedParts) || arg.ItemInfo is not { } item)
            return;
        // The numbers are looked up by part id, so an unopened item's id is converted first.
        ItemRaceParamMaster? row = MasterDataHolder.ItemRaceParam?.GetItemRaceParam(
            MenuUtility.ConvertUnopenedPartsIDtoPartsID(item.ItemId)
        );
        // Without an instance there are no slots or dress-up to read, only the bare part or its
        // values at the highest style level. With one, the arg's customize data goes before the
        // player's own item.
        if (item.InstanceId < 1)
        {
            if (FlagViewStyleLevelMax)
                m_shown.SetPartsAtStyleLevelMax(row);
            else
                m_shown.SetParts(row, slots: null, dress_up: null);
        }
        else if (arg.CustomizeInstance is { } customize)
            m_shown.SetParts(row, SlotsOf(customize, item.InstanceId), arg.DressUpList);
        else
        {
            Item? owned = MenuUtility.GetItemDataParts(item.InstanceId, is_storage_list: true);
            m_shown.SetParts(row, owned?.customizeList, owned?.dressUpList);
        }
    }

    private void SetCompared(Arg arg, MenuUtility.ItemInfo item)
    {
        if (MasterDataHolder.ItemRaceParam?.GetItemRaceParam(item.ItemId) is not { } row)
            return;
        // Here the player's own item is tried first, and the arg's lists serve only when the
        // instance isn't among the player's parts.
        if (UserDataHolder.ItemListParts.GetItemDataByInstanceID(item.InstanceId) is { } owned)
            m_compared.SetParts(row, owned.customizeList, owned.dressUpList);
        else
            m_compared.SetParts(row, SlotsOf(arg.CustomizeInstanceCompare, item.InstanceId), arg.DressUpListCompare);
    }

    /// <summary>
    /// Gives null both without a list and when the instance isn't in it.
    /// </summary>
    private static List<CustomizeSlot>? SlotsOf(List<CustomizeInstance>? customize, long instance_id) =>
        customize?.Find(instance => instance.instanceId == instance_id)?.customizeSlotList;

    /// <summary>Accessories that come with every machine and that no part on it replaces.</summary>
    public static List<int>? GetDefaultAccessory(List<MachinePartsSetting>? settings, List<DefaultAccessory>? accessories) =>
        settings is null || accessories is null || MasterDataHolder.Item is null
            ? null
            :
            [
                .. accessories
                    .Where(accessory => !settings.Exists(setting => Replaces(setting, accessory.subCategory)))
                    .Select(accessory => accessory.itemId),
            ];

    /// <summary>
    /// GetDefaultAccessory leaves out an accessory as soon as one setting replaces it. An empty
    /// position or an unknown item replaces nothing, so the accessory stays. A part of the same
    /// subcategory always replaces it; for nose and tail a chassis does too, if it lacks the K4 bit
    /// and isn't at a visual body position.
    /// </summary>
    private static bool Replaces(MachinePartsSetting setting, int accessory)
    {
        if (setting.parts is not { } parts || MasterDataHolder.Item?.GetItemData(parts.partsId) is not { } item)
            return false;
        if (item.subCategory == accessory)
            return true;
        // Only one kind of chassis takes a nose and a tail; the others have theirs built in.
        return accessory is SUB_CATEGORY_PARTS_SPLIT_NOSE or SUB_CATEGORY_PARTS_SPLIT_TAIL
            && item.subCategory == SUB_CATEGORY_PARTS_CHASSIS
            && MenuUtility.GetItemPartsParamMaster(parts.partsId) is { } row
            && (row.proprietyChassisType & PROPRIETY_CHASSIS_K4) == 0
            && !MachinePositions.IsVisualBodyPartsPosition(setting.positionId);
    }

    /// <summary>Rows of a rival's machine, whose parts nobody knows: the server sends sums and ranks.</summary>
    public static List<BasicParameterInfo> GetPvpRivalBasicParamList(MenuPvpRivalManager.RivalDetailInfo rival)
    {
        List<BasicParameterInfo> rows = StatusUtility.GetBasicParameterInfoList([]);
        foreach (BasicParameterInfo row in rows)
        {
            int id = row.BasicMaster.raceBasicParamId;
            // Only the direction of the skills' effect is known, so a small amount stands for it;
            // a missing entry counts as 0.
            float skills = (UpDownFlag)(rival.bodySkillUpDownList?.Find(entry => entry.raceBasicParamId == id)?.flag ?? 0) switch
            {
                UpDownFlag.UP => 0.1f,
                UpDownFlag.DOWN => -0.1f,
                _ => 0,
            };
            if (skills != 0)
                row.Total.BodySkillCorrection = [skills];
            if (row.BasicMaster.raceParamType == RACE_PARAM_TYPE_BASIC)
            {
                // The amount is taken off again so that number and correction add up to the value
                // sent: 12 with UP becomes 11.9 plus 0.1.
                row.Total.Num = (rival.basicParamList?.Find(entry => entry.raceBasicParamId == id)?.value ?? 0) - skills;
                continue;
            }
            // Other rows have just a rank, so each detail gets the lowest value of that rank on
            // its own axis.
            int rank = rival.specialParamRankList?.Find(entry => entry.raceBasicParamId == id)?.rank ?? 0;
            foreach (BasicParameterInfo.BasicParameterDetail detail in row.Details)
                detail.StatusViewInfo.Num = LowestOfRank(detail.StatusViewInfo.ItemRaceParamUnits.raceParam, rank, detail.EvaluationAxisId);
        }
        return rows;
    }

    /// <summary>
    /// Parameter, axis and rank must all match; without such a row the result is 0.
    /// </summary>
    private static int LowestOfRank(string race_param, int rank, int axis) =>
        MasterDataHolder
            .ItemRaceParamMachineRank?.Rows.FirstOrDefault(row =>
                row.raceParam == race_param && row.evaluationAxisId == axis && row.rank == rank
            )
            ?.raceParamRangeMin
        ?? 0;

    /// <summary>
    /// Rounds down after adding, not row by row: 10.6 and 10.6 give 21, where rounding each first
    /// would give 20.
    /// </summary>
    private static StatusViewInfo PvpScore(List<BasicParameterInfo> rows) =>
        new()
        {
            ItemRaceParamUnits = new ItemRaceParamUnitsMaster(),
            Num = MathF.Floor(
                rows.Where(row => row.BasicMaster.raceParamType == RACE_PARAM_TYPE_BASIC).Sum(row => row.Total.ShapeBodySkillCorrectionNum)
            ),
        };
}
