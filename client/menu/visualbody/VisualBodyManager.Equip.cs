/*
 * Puts a visual body or chassis on in the setting builder and makes sure that a matching partner
 * is there. ChangeVisualParts is the entry: epuipParts sets the part, checkChangePairParts finds a
 * partner if the old one no longer fits, and PutBack restores options and gathers what is lost.
 * The answers travel back through callbacks, since dialogs may stand in between. The visual choice
 * is overwritten after a full yes, and the machine is then updated from it in either case.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.PositionId;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// Trying a body or a chassis on. Neither goes without the other, and the player is asked before anything else comes off.
public sealed partial class VisualBodyManager
{
    /// <summary>
    /// Set by each accepted call of ChangeVisualParts and read by the dialogs later in the same
    /// run, so two runs must not overlap.
    /// </summary>
    private bool m_flag_show_dialog = true;

    /// <param name="position">Where the part is seen: the chassis or the body.</param>
    public void ChangeVisualParts(bool flagShowDialog, int position, MachineParts? parts, Action<bool>? onFinished)
    {
        // On this exit onFinished is not called, so a caller that waits for it must check both
        // conditions beforehand.
        if (parts is null || position is not (CHASSIS or BODY))
            return;
        m_flag_show_dialog = flagShowDialog;
        epuipParts(position, parts, is_equipped =>
        {
            // The choice must be read from the shown setting before UpdateMachineSlot, which works
            // from the choice. After a refusal it is untouched, and the same update brings the
            // former look back.
            if (is_equipped && Shown is { } shown)
            {
                visualBodySetting.UpdateCurrentVisualSettingInfoFromMachineSetting(shown.machinePartsSettingList);
                SoundUtility.PlayMenuSE(position == CHASSIS ? OutGame_SE.Setting_Chassis_Decide : OutGame_SE.Setting_Common_Decide);
            }
            UpdateMachineSlot(() => onFinished?.Invoke(is_equipped));
        });
    }

    /// <summary>Changes the builder's setting and leaves the model: that is built afterwards from the choice, new or old.</summary>
    private void epuipParts(int position, MachineParts parts, Action<bool> onFinished)
    {
        // Ids below 1 are refused here; checkChangePairParts relies on that, as it uses 0 for an
        // empty position.
        if (SettingBuilder is not { } builder || Shown is not { } shown || parts.instanceId < 1)
        {
            onFinished(false);
            return;
        }
        builder.IsSettingOnly = true;
        builder.Setup(
            VisualBodySetting.CreateMachineSettingAppliedVisualInfoForPartsSelect(visualBodySetting, shown),
            is_setting_only: true
        );
        // Read after the builder's Setup, so that it holds the setting with the visual parts
        // applied. The list is copied because the steps below change the setting, and PutBack
        // needs to know what was there.
        List<MachinePartsSetting> before = [.. Shown!.machinePartsSettingList];
        // The result isn't looked at here; checkChangePairParts sees for itself whether the part
        // is in place.
        builder.SetParts(position, parts, out _);
        checkChangePairParts(builder, parts.instanceId, position, before, (is_ok, was_asked) =>
        {
            if (!is_ok)
            {
                onFinished(false);
                return;
            }
            // Runs also when no question follows, because it is what puts the options back on. Who
            // has already agreed to the pair is not asked a second time about parts coming off.
            List<MachinePartsSetting> gone = PutBack(builder, before);
            if (was_asked)
                onFinished(true);
            else
                instatiateConfirmPargeItemList("TEXT_ID_VISUALBODY_CONFIRM_EQUIP_PARTS", gone, onFinished);
        });
    }

    /// <summary>Puts the body's options on again where they still fit. Answers with what the player would miss.</summary>
    private static List<MachinePartsSetting> PutBack(MachineSettingBuilder builder, List<MachinePartsSetting> before)
    {
        List<MachinePartsSetting> gone = [];
        foreach (MachinePartsSetting was in before)
        {
            // Skipped are positions that are filled, by the new part or by one that stayed, and
            // gears, accessories and dummies, whose loss is not reported.
            if (
                builder.GetPartsSetting(was.positionId) is not null
                || was.positionId == GEAR
                || RaceUtility.IsAccessoryPosition(was.positionId)
                || CheckDummyParts(was)
            )
                continue;
            bool is_option = was.positionId is BODY_OPTION_WING or BODY_OPTION_DRIVER or BODY_OPTION_LED or HIGHMOUNT_ROLLER;
            // A wing that fits the new body is set again and not mentioned; one that doesn't fit
            // is listed. Parts other than the four options are listed without a try.
            if (!is_option || !builder.SetParts(was.positionId, was.parts, out _))
                gone.Add(was);
        }
        return gone;
    }

    /// <param name="onFinished">Whether the pair stands, and whether the player has seen it.</param>
    private void checkChangePairParts(
        MachineSettingBuilder builder,
        long targetInstanceId,
        int targetPosition,
        List<MachinePartsSetting> before,
        Action<bool, bool> onFinished
    )
    {
        int pair = targetPosition == CHASSIS ? BODY : CHASSIS;
        bool is_in_place = InstanceAt(targetPosition) == targetInstanceId;
        // The new part holds and the partner has stayed on: the pair stands, and the player has
        // seen nothing yet.
        if (is_in_place && builder.GetPartsSetting(pair) is not null)
        {
            onFinished(true, false);
            return;
        }
        manager.SetupAutoPartsList(sort_info_list: null, out Dictionary<PositionCategoryIndex, List<Item>> owned);
        // The partner that was there comes first: a new chassis shouldn't cost the body that was just chosen.
        long? partner = before.Find(one => one.positionId == pair)?.parts?.instanceId;
        // False sorts before true, and the order is otherwise kept: with partner 7, the items 3,
        // 7, 9 become 7, 3, 9. Without a former partner the order is unchanged, and an unknown
        // category gives an empty list.
        List<Item> candidates = [.. (owned.GetValueOrDefault(CategoryOf(pair)) ?? []).OrderBy(item => item.instanceItemId != partner)];
        // The body didn't go onto the present chassis, so whatever stands in its place is taken
        // off before a chassis is sought for the new one.
        if (targetPosition == BODY && !is_in_place)
            builder.RemoveParts(BODY, out _);
        // The two cases differ because the chassis is the parent. A new chassis must already be in
        // place and gets a body from the candidates; a new body needs a chassis from the
        // candidates that can carry it.
        bool is_paired =
            targetPosition == CHASSIS
                ? is_in_place && manager.SetAutoPart(candidates, BODY, item_list_child: null, INVALID, laser_parts_count_limit: -1, out _)
                : manager.SetAutoParentPart(
                    targetInstanceId,
                    BODY,
                    candidates,
                    CHASSIS,
                    laser_parts_count_limit: -1,
                    out _,
                    position_id_list_sibling: null,
                    item_list_sibling_list: null
                );
        string message = TextTable.GetText(
            is_paired ? "TEXT_ID_CONFIRM_AUTO_PAIR_PARTS" : "TEXT_ID_ERROR_AUTO_PAIR_PARTS",
            GetPositionCategoryName(CategoryOf(targetPosition), flag_short: false),
            GetPositionCategoryName(CategoryOf(pair), flag_short: false)
        );
        // From here on the second answer is true, so epuipParts won't ask again. Without dialogs
        // the result of the pairing decides alone.
        if (!m_flag_show_dialog)
            onFinished(is_paired, true);
        else if (!is_paired)
            InstantiateMessageBoxOk(message, () => onFinished(false, true));
        else
            InstantiatePartsList(
                [InstanceAt(CHASSIS), InstanceAt(BODY)],
                [CHASSIS, BODY],
                pit_list: null,
                on_main_button: () => onFinished(true, true),
                on_sub_button: () => onFinished(false, true),
                message: message
            );

        // Reads the builder at the time of the call, so the dialog above gets the ids of the new
        // pair. 0 = nothing there.
        long InstanceAt(int position) => builder.GetPartsSetting(position)?.parts?.instanceId ?? 0;
        static PositionCategoryIndex CategoryOf(int position) => (PositionCategoryIndex)ConvertPostionIdToPositionCategoryIndex(position);
    }

    private void instatiateConfirmPargeItemList(string message, List<MachinePartsSetting> partsList, Action<bool> onFinished)
    {
        // Without dialogs the loss of the listed parts counts as accepted.
        if (m_flag_show_dialog)
            manager.ConfirmPartsComingOff(message, partsList, onFinished);
        else
            onFinished(true);
    }
}
