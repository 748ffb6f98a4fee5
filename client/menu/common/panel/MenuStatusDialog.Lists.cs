/*
 * Fills the dialog for the kinds of argument that need several rows: a basic parameter with its
 * details, the body skills with the parameters they change, and the items of a style combination.
 * Fill calls one of the three Fill methods, and each adds its rows to m_dialog from top to bottom,
 * so the order of calls is the order on screen. Rows of the first two kinds can open a further
 * MenuStatusDialog. The combination list reuses a few plates for many items, so ShowItem must set
 * everything on a plate each time it is given a line.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Dialogs with lists of things.
public sealed partial class MenuStatusDialog
{
    /// <summary>
    /// Effects whose raceParamCalcType reaches this number count as changing no parameter:
    /// FillEffects leaves them out of the changed set and Describe out of the text.
    /// </summary>
    private const int NO_RACE_PARAMETER = 10000;

    /// <summary>Drawbacks: worth a line only where there are any.</summary>
    private static readonly string[] s_drawbacks = ["downMotorCurrentLoss", "downLiftAcc", "downDurability", "addTireGrip1"];

    /// <summary>
    /// Adds the total, then the details that IsOmitted lets through, then the description. With no
    /// details left, a text about the missing rank comes before the description.
    /// </summary>
    private void FillBasic(BasicParameterArg arg)
    {
        BasicParameterInfo basic = arg.BasicParamInfo;
        List<StatusViewInfo> rows =
        [
            .. basic.Details.Select(detail => detail.StatusViewInfo).Where(info => !IsOmitted(info, arg.IsOmitValue0)),
        ];
        // The weight is one value and no sum: it would stand there twice.
        bool is_made_up = rows.Count != 1 || basic.BasicMaster.raceParamType == Protocol.Definitions.RaceParamType.RACE_PARAM_TYPE_BASIC;
        // Exactly one row of a type other than RACE_PARAM_TYPE_BASIC skips the total, its tap
        // action and the annotation. Zero rows, or two and more, keep the total whatever the type.
        if (is_made_up)
        {
            var plate = MenuStatusParameterPlate.Instantiate(null);
            plate?.ChangeValue(basic.Total, compared: null, clicked: null, arg.ItemId);
            m_dialog.AddPartsObj(plate);
        }
        foreach (StatusViewInfo info in rows)
            m_dialog.AddPartsObj(
                MenuStatusDialogParameter.Instantiate(info, is_made_up ? () => Instantiate(new ParameterArg(info)) : null)
            );
        if (rows.Count == 0)
            AddText("TEXT_ID_RACE_BASIC_PARAM_NO_RANK_DESCRIPTION");
        AddText(
            TextTable.GetText("TEXT_ID_RACE_BASIC_PARAM_DESCRIPTION_" + basic.BasicMaster.raceBasicParamId)
                + (rows.Count == 0 || !is_made_up ? "" : "\n" + TextTable.GetText("TEXT_ID_RACE_BASIC_PARAM_DESCRIPTION_ANNOTATION"))
        );
    }

    /// <summary>
    /// Num and Correction must both be 0 before a row can go. With omits_zero false, a zero
    /// downDurability is still dropped while a zero value outside s_drawbacks stays; a drawback
    /// with Num 0 and Correction 2 is shown.
    /// </summary>
    internal static bool IsOmitted(StatusViewInfo info, bool omits_zero) =>
        info is { Num: 0, Correction: 0 } && (omits_zero || s_drawbacks.Contains(info.ItemRaceParamUnits.raceParam));

    /// <summary>The body's skills, and each parameter they change.</summary>
    private void FillEffects(BodySkillEffectDetailArg arg)
    {
        // Without the list there is nowhere to put the rows, so the dialog stays without them.
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large)) is not { } list)
            return;
        m_dialog.AddPartsObj(list);
        for (int i = 0; i < arg.BodySkillList.Count; i++)
        {
            BodySkillSlot slot = arg.BodySkillList[i];
            // The plate type follows the place in the list here, whereas Describe and the
            // single-skill dialog go by slot.slot. The caller's list should therefore start with
            // the main skill.
            var skill = new SkillLayout.Arg(
                slot.bodySkillId,
                parent: null,
                slot.status == 1,
                plate_type: i == 0 ? SkillLayout.PlateType.MainSkill : SkillLayout.PlateType.AssistSkill
            );
            skill.OnClickPlate.AddListener(() => Instantiate(new BodySkillArg(slot)));
            Add(SkillLayout.Instantiate(skill));
        }
        // A set, because several skills may change the same parameter and each row below needs
        // just one match. The rows keep the order of StatusViewInfoList, not that of the skills.
        HashSet<string> changed =
        [
            .. arg
                .BodySkillList.SelectMany(slot => EffectsOf(slot.bodySkillId))
                .Where(effect => effect.raceParamCalcType < NO_RACE_PARAMETER)
                .Select(effect => effect.targetParam),
        ];
        Add(MenuStatusParameterChangeList.InstantiateTitle());
        foreach (StatusViewInfo info in arg.StatusViewInfoList.Where(info => changed.Contains(info.ItemRaceParamUnits.raceParam)))
            Add(MenuStatusParameterChangeList.Instantiate(info));

        // Takes the null that a failed Instantiate returns, so that one missing row doesn't stop
        // the others.
        void Add(Component? row)
        {
            if (row is not null)
                list.AddPlateObj(row.GameObject);
        }
    }

    /// <summary>
    /// A missing table, an unknown skill or a group without effects all end in an empty list, so
    /// callers can query the result without a null check.
    /// </summary>
    private static List<BodySkillEffectMaster> EffectsOf(int body_skill_id) =>
        MasterDataHolder.BodySkill?.GetDataByBodySkillId(body_skill_id) is { } skill
            ? MasterDataHolder.MasterDataBodySkillEffect?.GetDataByGroupId(skill.bodySkillEffectGroupId) ?? []
            : [];

    /// <summary>What a body skill changes in its slot; a further one does half as much.</summary>
    private static string Describe(BodySkillSlot slot) =>
        string.Join(
            "\n",
            EffectsOf(slot.bodySkillId)
                .Where(effect => effect.raceParamCalcType < NO_RACE_PARAMETER)
                .Select(effect =>
                    MenuUtility.GetEffectText(
                        effect.targetParam,
                        effect.raceParamCalcType,
                        (int)(slot.slot == 0 ? effect.calcValue : effect.subSlotCalcValue)
                    )
                )
        );

    /// <summary>
    /// The summary plate is added first and stays even if the item list can't be made. The list
    /// gets one line per item and calls ShowItem for each line it has to fill.
    /// </summary>
    private void FillCombination(ComboConditionDetailArg arg)
    {
        m_dialog.AddPartsObj(MenuStatusParameterCombo.Instantiate(new(arg.Index, arg.ComboCondition)));
        if (
            QivPlate.Instantiate(new QivPlate.Arg(0, 0, 0, 0)) is not { } model
            || ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large, null, flag_reuse_scroll: true)) is not { } list
        )
            return;
        m_dialog.AddPartsObj(list);
        // FindIndex gives -1 when the picked part isn't among the items, and Max turns that into
        // the first line. A part found at index 6 makes the list start there.
        list.FirstInView = Math.Max(0, arg.ComboCondition.Items.FindIndex(item => PartOf(item) == arg.PickedPart));
        list.SetupReuseScroll(model.RectTransform, arg.ComboCondition.Items.Count, (line, row) =>
        {
            if (row.GetComponent<QivPlate>() is { } plate)
                ShowItem(arg, line, plate);
        });
        model.Transform.SetParent(Transform, keepWorldPlacement: false); // goes with the dialog
        // The model serves as the pattern for the rows and must not be seen itself.
        model.GameObject.SetActive(false);
    }

    /// <summary>
    /// An unopened item is compared by the id of the part inside it, so PickedPart matches in
    /// either state. An entry without an item goes in as 0.
    /// </summary>
    private static int PartOf(MenuUtility.StyleComboCoditionDetail.ComboCoditionItem item) =>
        MenuUtility.ConvertUnopenedPartsIDtoPartsID(item.Item?.itemId ?? 0);

    private void ShowItem(ComboConditionDetailArg arg, int line, QivPlate plate)
    {
        // The cast rejects negative lines together with those past the end; the plate is then left
        // as it is.
        if ((uint)line >= arg.ComboCondition.Items.Count)
            return;
        MenuUtility.StyleComboCoditionDetail.ComboCoditionItem item = arg.ComboCondition.Items[line];
        string state = item.HasState switch
        {
            0 => TextTable.GetText("TEXT_ID_STYLE_QIV_NOT_POSSESS"),
            1 => TextTable.GetText("TEXT_ID_STYLE_QIV_UNOPENED"),
            2 => MenuUtility.GetColorText(TextTable.GetText("TEXT_ID_STYLE_QIV_POSSESS"), MenuUtility.GAIN_COLOR),
            _ => MenuUtility.GetColorText(TextTable.GetText("TEXT_ID_STYLE_QIV_EQUIP_ALREADY"), MenuUtility.GAIN_COLOR),
        };
        // Equipping needs a part that is held but not yet equipped (state 2), a condition whose
        // IsCheckedEquip is set, and a caller that handles the choice. If one is missing, the
        // plate gets neither button text nor action.
        bool can_equip = item.HasState == 2 && arg is { ComboCondition.IsCheckedEquip: true, OnSelectEquipParts: not null };
        int parts_id = PartOf(item);
        plate.ChangeQiv(
            parts_id,
            rarity: 0,
            customize_level: 0,
            position_id: 0,
            held => MenuUtility.OnHoldIconDefault(held),
            can_equip ? "TEXT_ID_STYLE_QIV_EQUIP" : "",
            state,
            item.HasState > 0
        );
        // SetListener is called with null too, since a reused plate would otherwise keep the
        // action of the item it showed before.
        plate.GetArg!.OnSelected.SetListener(
            !can_equip
                ? null
                : () =>
                {
                    arg.OnSelectEquipParts!(arg.ComboCondition.PositionGroupId, parts_id);
                    m_dialog.Close();
                }
        );
    }
}
