/*
 * Decides what the player must hear before a part is lost, whether a build has too many laser
 * parts, and whether a part fits. CheckConfirmSelectParts waits for the kept builds, looks up the
 * part and passes it to AskAboutLoss, which turns the entries of s_warnings that match into a
 * dialog or answers yes when none do. CheckLaserPartsCount works on a whole list of settings,
 * while CheckEquipParts tries one part on the machine that is shown. Questions to the player
 * answer through callbacks, the plain checks by return value.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Client.Menu;

// Warnings before a part is given up or a machine is kept, and what fits where.
public sealed partial class MenuPitboxManager
{
    /// <summary>
    /// The numbers are bit positions in s_warnings, so a change of order shifts the warnings to
    /// other reasons.
    /// </summary>
    public enum ConfirmType
    {
        Recycling,
        TraditionConsume,
        TransplantBase,
        TransplantConsume,
        AwakeningConsume,
        SytleLvOverLimitConsume,
        /// <summary>
        /// One past the last reason, now 6. It is the upper bound in CheckConfirmSelectParts, so a
        /// new reason goes before it and needs its own bit in s_warnings.
        /// </summary>
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// Four still pass; the fifth brings the warning.
    /// </summary>
    internal const int MAX_LASERS = 4;
    /// <summary>
    /// Rarity is compared with "greater than", so 5 is the first to warn. The slots are those of a
    /// body: with 3 not traditioned, 3 - 3 = 0 gives no warning; with 2, 3 - 2 = 1 does.
    /// </summary>
    private const int HIGH_RARITY = 4,
        BODY_SKILL_SLOTS = 3;
    private const string WARNING = "TEXT_ID_CONFIRM_SELECT_PARTS_",
        MAIN_SKILL = WARNING + "TRADITIONED_MAIN",
        FURTHER_SKILLS = WARNING + "TRADITIONED_ASSIST"; // each stands above its skills

    /// <summary>What is worth a word, and for which reasons: bit n stands for reason n.</summary>
    private static readonly (string Text, int Reasons, Func<Item, bool> Applies)[] s_warnings =
    [
        ("LOCKED", 0b111011, static part => MenuUtility.GetFavorite(part) != 0),
        ("CUSTOMIZED", 0b110111, static part => MenuUtility.GetUpgradeLevel(part.customizeList) > 0),
        ("TRADITIONED", 0b110101, static part => BODY_SKILL_SLOTS - MenuUtility.GetNotTraditionSlotCount(part.bodySkillList) > 0),
        ("SPECIAL_BODY_SKILL", 0b110111, static part => MenuUtility.CheckUniqueBodySkillType(MenuUtility.GetTraditionBodySkillId(part))),
        ("RARITY_5", 0b010011, static part => part.rarity > HIGH_RARITY),
        ("AWAKENED", 0b100101, static part => MenuUtility.CheckAwakened(part.instanceItemId, part.itemId)),
        ("TRADITIONED_MAIN", 0b000010, static part => LostSkills(part).Exists(static skill => skill.slot == 0)),
        ("TRADITIONED_ASSIST", 0b000010, static part => LostSkills(part).Exists(static skill => skill.slot != 0)),
        ("STYLE_LV_OVER_LIMIT", 0b111111, static part => part.styleLevelOverLimitCount > 0),
        ("PRESET", 0b111011, static part => UserDataHolder.BuildPresets.Need(part.instanceItemId)),
    ];

    /// <summary>
    /// Shifts the bit of the reason down to the lowest place and tests it before the part is looked
    /// at. AWAKENED has 0b100101: for TransplantBase (2) the shift gives 0b1001, so it counts; for
    /// TraditionConsume (1) it gives 0b10010, so it doesn't. The text ids come back in the order of
    /// the table.
    /// </summary>
    internal static List<string> GetConfirmWarnings(ConfirmType confirm_type, Item part) =>
        [
            .. s_warnings
                .Where(warning => (warning.Reasons >> (int)confirm_type & 1) == 1 && warning.Applies(part))
                .Select(static warning => WARNING + warning.Text),
        ];

    /// <summary>Asks before a part is given up, if there is something to lose.</summary>
    public static void CheckConfirmSelectParts(
        ConfirmType confirm_type,
        string message_text_id,
        long instance_id,
        int item_id,
        int rarity,
        Action<bool> on_finished
    )
    {
        // Without an owned part or a real reason nothing can be lost, so the answer is yes without
        // a dialog.
        if (instance_id < 1 || confirm_type is < 0 or >= ConfirmType.Num)
        {
            on_finished(true);
            return;
        }
        // The PRESET warning reads BuildPresets, so they have to be there before the part is
        // judged.
        MenuUtility.WaitSynchronize(UserDataHolder.BuildPresets, flag_set_dirty: false, () =>
        {
            // An id that no longer leads to a part is answered with no, unlike an id below 1,
            // which passes above.
            if (MenuUtility.GetItemDataParts(instance_id, is_storage_list: true) is { } part)
                AskAboutLoss(confirm_type, message_text_id, part, on_finished);
            else
                on_finished(false);
        });
    }

    private static void AskAboutLoss(ConfirmType confirm_type, string message_text_id, Item part, Action<bool> on_finished)
    {
        List<string> warnings = GetConfirmWarnings(confirm_type, part);
        if (warnings.Count == 0)
        {
            on_finished(true);
            return;
        }
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            "TEXT_ID_UI_TITLE_VALUABLE",
            "TEXT_ID_OK",
            () => on_finished(true),
            "TEXT_ID_CANCEL",
            () => on_finished(false)
        );
        if (dialog is null)
            return;
        dialog.AddPartsObj(MenuUtility.InstantiateTextLeftLayout(TextTable.GetText(message_text_id)));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        // The two skill warnings are headings for the plates further down, so they are kept out of
        // the plain text.
        List<string> plain = [.. warnings.Except([MAIN_SKILL, FURTHER_SKILLS])];
        if (plain.Count > 0)
            dialog.AddPartsObj(MenuUtility.InstantiateTextLeftLayout(string.Join('\n', plain.Select(static id => TextTable.GetText(id)))));
        // Only TraditionConsume has the bit for the skill warnings, so no other reason lists
        // skills.
        if (confirm_type != ConfirmType.TraditionConsume)
            return;
        string heading = "";
        // LostSkills puts the main skill first and the others after it, so the heading changes at
        // most twice and each group stands together.
        foreach (BodySkillSlot skill in LostSkills(part))
        {
            string own = skill.slot == 0 ? MAIN_SKILL : FURTHER_SKILLS;
            if (heading != own)
                dialog.AddPartsObj(MenuUtility.InstantiateTextLeftLayout(heading = own));
            var plate = new SkillLayout.Arg(
                skill.bodySkillId,
                parent: null,
                is_done: true,
                plate_type: skill.slot == 0 ? SkillLayout.PlateType.MainSkill : SkillLayout.PlateType.AssistSkill
            );
            plate.OnClickPlate.AddListener(() => MenuStatusDialog.Instantiate(new MenuStatusDialog.BodySkillArg(skill)));
            dialog.AddPartsObj(SkillLayout.Instantiate(plate));
        }
    }

    /// <summary>The main skill, if it is active, and all others.</summary>
    private static List<BodySkillSlot> LostSkills(Item part) =>
        [
            .. part.bodySkillList.Where(static skill => skill is { slot: 0, status: 1 }).Take(1),
            .. part.bodySkillList.Where(static skill => skill.slot != 0 && skill.bodySkillId > 0),
        ];

    /// <summary>A machine carries four laser parts. With more, the player may choose one to change, or closes the warning.</summary>
    public static void CheckLaserPartsCount(
        List<MachinePartsSetting>? setting_list,
        Action<int, long>? on_select_parts,
        Action<bool> on_finished
    )
    {
        // No list counts as no lasers and passes. INVALID with nothing added or removed counts the
        // list as it stands.
        int count = setting_list is null ? 0 : RaceUtility.CalcLaserPartsCount(setting_list, INVALID, added: null, removed: null);
        if (count <= MAX_LASERS)
        {
            on_finished(true);
            return;
        }
        // The list can't be null here, since a null one has counted 0 and returned.
        List<MachinePartsSetting> lasers =
        [
            .. setting_list!.Where(static setting =>
                setting.parts is { } part
                && !MenuUtility.IsVisualPartsPosition(setting.positionId)
                && RaceUtility.IsLaserParts(part.partsId)
            ),
        ];
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Error);
        // Declared before it is filled because the selection callback below refers to it. A chosen
        // part is reported through on_select_parts; on_finished isn't called for it.
        SelectDialog? dialog = null;
        dialog = MenuUtility.InstantiatePartsList(
            [.. lasers.Select(static laser => laser.parts!.instanceId)],
            [.. lasers.Select(static laser => laser.positionId)],
            pit_list: null,
            main_button_text: "",
            sub_button_text: "TEXT_ID_OK",
            on_sub_button: () => on_finished(false),
            message: TextTable.GetText("TEXT_ID_ERROR_ENABLE_EQUIP_LASER_PARTS_COUNT", count.ToString(), MAX_LASERS.ToString()),
            text_select_parts_button: "TEXT_ID_CHANGE",
            on_select_parts: (position, instance_id) => dialog.OrNull()?.LeadOn(() => on_select_parts?.Invoke(position, instance_id))
        );
    }

    /// <summary>
    /// INVALID names no place that must stay, so whatever the part pushes off is accepted.
    /// </summary>
    public static bool CheckEquipParts(int position_id, long instance_id, int laser_parts_count_limit) =>
        CheckEquipParts(position_id, instance_id, INVALID, laser_parts_count_limit);

    /// <summary>Whether an owned part can take a place on the machine that is shown. Nothing changes.</summary>
    /// <param name="not_remove_position_id">What is there must stay.</param>
    /// <param name="laser_parts_count_limit">Below 0 = none.</param>
    public static bool CheckEquipParts(int position_id, long instance_id, int not_remove_position_id, int laser_parts_count_limit)
    {
        if (ModelMachine.GetFacade()?.SettingBuilder.OrNull() is not { } builder)
            return false;
        if (MenuUtility.GetMachineParts(UserDataHolder.ItemListParts.GetItemDataByInstanceID(instance_id)) is not { } part)
            return false;
        // The trial also tells which settings would come off; both checks below need that.
        if (!builder.TestSetParts(position_id, part, out List<MachinePartsSetting>? removed, identity_parts_is: true))
            return false;
        // Counts with the new part and without those it pushes off, so that a swap isn't judged as
        // an addition. At a limit of 4 a result of 4 passes and 5 fails.
        if (
            laser_parts_count_limit >= 0
            && RaceUtility.CalcLaserPartsCount(builder.GetSettingsResult()?.machinePartsSettingList, position_id, part, removed)
                > laser_parts_count_limit
        )
            return false;
        // With nothing removed the list may be null, which counts as the place being kept.
        return not_remove_position_id == INVALID || removed?.Exists(setting => setting.positionId == not_remove_position_id) != true;
    }

    /// <summary>
    /// The kinds of upgrade depend on the item's subcategory, not on the single part; an id that
    /// isn't owned gives false.
    /// </summary>
    public bool IsEnableUpgrade(long instance_id, MenuUtility.UpgradeType upgrade_type) =>
        UserDataHolder.ItemListParts.GetItemDataByInstanceID(instance_id) is { } part
        && MenuUtility.GetUpgradeList(Protocol.ItemID.GetSubCategory(part.itemId)).Contains(upgrade_type);
}
