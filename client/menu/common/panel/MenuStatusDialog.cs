/*
 * Opens a select dialog and fills it according to the type of argument it is given. Instantiate
 * creates the dialog, attaches this component to it, lets Fill choose the rows by the subclass of
 * BaseArg, and ends with the help button and a spacer. The small contents are built here and the
 * long lists in the other part of the class, all of them through m_dialog. Rows appear in the
 * order they are added, so the order of calls is the layout. A new kind of content needs both a
 * subclass of BaseArg and a case in Fill.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Explains one thing of a status screen: a number, a skill, an attribute, a style. Further dialogs open from its rows.</summary>
public sealed partial class MenuStatusDialog : Component
{
    /// <summary>
    /// The subclass alone decides what Fill builds. One without a case there gives a dialog with a
    /// title, perhaps a help button, and no content.
    /// </summary>
    public abstract class BaseArg
    {
        /// <summary>The player has closed the dialog.</summary>
        public Action? OnClickEvent { get; set; }

        /// <summary>Leads to more help; the dialog stays.</summary>
        public Action? OnClickHelp { get; set; }
        /// <summary>
        /// Handed to the select dialog as its title. The default is a text id, which a subclass
        /// replaces where "detail" says too little.
        /// </summary>
        internal virtual string Title => "TEXT_ID_DETAIL";
    }

    public sealed class BodySkillArg(BodySkillSlot slot) : BaseArg
    {
        public BodySkillSlot BodySkillSlot => slot;
    }

    public sealed class AttributeArg(int attribute_index) : BaseArg
    {
        public int AttributeIndex => attribute_index;
    }

    public sealed class TextArg(string title, string description) : BaseArg
    {
        internal override string Title => title;
        public string Description => description;
    }

    /// <param name="change">Where the value has moved: how it reads now, how far it went, and whether that is good.</param>
    public sealed class ParameterArg(StatusViewInfo info, (string value, string text, bool is_better)? change = null) : BaseArg
    {
        public StatusViewInfo StatusViewInfo => info;
        public (string value, string text, bool is_better)? Change => change;
    }

    /// <summary>A minor number that is good enough to be worth a key of its own.</summary>
    public sealed class SkillArg(SkillViewInfo skill) : BaseArg
    {
        public SkillViewInfo Skill => skill;
    }

    public sealed class AwakeningSkillArg(int skill_id, int skill_group_id, int skill_rank, int skill_level, bool is_ban) : BaseArg
    {
        public int SkillId => skill_id;
        public int SkillGroupId => skill_group_id;
        public int SkillRank => skill_rank;
        public int SkillLevel => skill_level;
        public bool IsBan => is_ban;
    }

    /// <summary>
    /// The order of the skills matters, as the first gets the main plate. The parameters are
    /// candidates: a row appears only for those that an effect of the skills targets.
    /// </summary>
    public sealed class BodySkillEffectDetailArg(List<BodySkillSlot> body_skills, List<StatusViewInfo> parameters) : BaseArg
    {
        internal override string Title => "TEXT_ID_BODY_SKILL_DETAIL";
        public List<BodySkillSlot> BodySkillList => body_skills;
        public List<StatusViewInfo> StatusViewInfoList => parameters;
    }

    /// <summary>Pages of rows, side by side.</summary>
    public sealed class SideSelectArg(int select_index, params (string title, List<Component> rows)[] pages) : BaseArg
    {
        /// <summary>
        /// Counts from 0, since it is compared with the position of a page in Pages.
        /// </summary>
        public int SelectIndex => select_index;
        public IReadOnlyList<(string title, List<Component> rows)> Pages => pages;
    }

    /// <param name="is_omit_value_0">Leaves out what a part has nothing of.</param>
    public sealed class BasicParameterArg(BasicParameterInfo basic, int item_id, bool is_omit_value_0) : BaseArg
    {
        public BasicParameterInfo BasicParamInfo => basic;
        public int ItemId => item_id;
        public bool IsOmitValue0 => is_omit_value_0;
    }

    /// <param name="index">The condition's number, from 1.</param>
    public sealed class ComboConditionDetailArg(int index, MenuUtility.StyleComboCoditionDetail condition) : BaseArg
    {
        public int Index => index;
        public MenuUtility.StyleComboCoditionDetail ComboCondition => condition;

        /// <summary>The part that was picked here before.</summary>
        public int PickedPart { get; init; }

        /// <summary>Goes to the parts of a group of positions, with the part that was picked.</summary>
        public Action<int, int>? OnSelectEquipParts { get; set; }
    }

    /// <summary>
    /// Set by Instantiate right after the component is added. Fill and the Add methods rely on it,
    /// so they can't run before that.
    /// </summary>
    private SelectDialog m_dialog = null!;

    /// <summary>
    /// Returns null when the select dialog can't be made; the argument's rows are then never built.
    /// </summary>
    public static MenuStatusDialog? Instantiate(BaseArg arg)
    {
        if (MenuUtility.InstantiateSelectDialog(arg.Title, "TEXT_ID_CLOSE", arg.OnClickEvent, text_sub: "", on_sub: null) is not { } dialog)
            return null;
        // The component sits on the dialog's own object and so lives and dies with it.
        MenuStatusDialog made = dialog.AddComponent<MenuStatusDialog>();
        made.m_dialog = dialog;
        made.Fill(arg);
        if (arg.OnClickHelp is { } help)
            made.AddButton("TEXT_ID_UI_MORE_HELP", help);
        // The spacer goes in after the content and the help button, to close off the bottom.
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        return made;
    }

    /// <summary>
    /// Rows added by a caller come after everything Instantiate put in, the spacer included.
    /// </summary>
    public void AddPartsObj(GameObject? row) => m_dialog.AddPartsObj(row);

    /// <summary>
    /// Exactly one case runs, picked by the argument's runtime type. The cases do no more than
    /// unpack the argument and pass it on, apart from the short ones that add their two rows
    /// directly.
    /// </summary>
    private void Fill(BaseArg arg)
    {
        switch (arg)
        {
            case BodySkillArg { BodySkillSlot: var slot }:
                m_dialog.AddPartsObj(
                    SkillLayout.Instantiate(
                        new SkillLayout.Arg(
                            slot.bodySkillId,
                            null,
                            plate_type: slot.slot == 0 ? SkillLayout.PlateType.MainSkill : SkillLayout.PlateType.AssistSkill
                        )
                    )
                );
                // An id of 0 or less means an empty slot, which gets a fixed text in place of the
                // effects. The plate above is added in both cases.
                AddText(slot.bodySkillId > 0 ? Describe(slot) : "TEXT_ID_UI_NO_BODY_SKILL");
                break;
            case AttributeArg attribute:
                m_dialog.AddPartsObj(
                    AttributeLayout.Instantiate(
                        new AttributeLayout.Arg(AttributeLayout.LayoutType.AttributeS, attribute.AttributeIndex, Parent: null)
                    )
                );
                AddText("TEXT_ID_ATTRIBUTE_DESCRIPTION_" + attribute.AttributeIndex);
                break;
            case TextArg text:
                AddText(text.Description);
                break;
            case ParameterArg { StatusViewInfo: var info } parameter:
                MenuStatusDialogParameter? row = FillParameter(info, has_rank: true);
                // The row already shows the plain value at this point. ShowChange writes over it
                // with the value that fits the change, so it has to come second.
                if (parameter.Change is { } change)
                    row?.ShowChange(change.value, info.ItemRaceParamUnits.unitsName, change.text, change.is_better);
                break;
            case SkillArg { Skill.StatusViewInfo: var info }:
                // Shows the same row and description as a parameter, but with the rank cleared.
                FillParameter(info, has_rank: false);
                break;
            case AwakeningSkillArg skill:
                FillAwakening(skill);
                break;
            case BodySkillEffectDetailArg effects:
                FillEffects(effects);
                break;
            case SideSelectArg sides:
                FillSides(sides);
                break;
            case BasicParameterArg basic:
                FillBasic(basic);
                break;
            case ComboConditionDetailArg combination:
                FillCombination(combination);
                break;
        }
    }

    /// <summary>
    /// Hands the row back so that the caller can still alter it. It is null if the widget couldn't
    /// be made, and the description is added all the same.
    /// </summary>
    private MenuStatusDialogParameter? FillParameter(StatusViewInfo info, bool has_rank)
    {
        var row = MenuStatusDialogParameter.Instantiate(info, clicked: null, has_rank);
        m_dialog.AddPartsObj(row);
        AddText("TEXT_ID_RACE_PARAM_DESCRIPTION_" + info.ItemRaceParamUnits.paramUnitsId);
        return row;
    }

    /// <summary>
    /// Callers pass both text ids and finished text through here, such as the joined lines from
    /// Describe.
    /// </summary>
    private void AddText(string text) => m_dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(text)));

    /// <summary>
    /// The listener is attached to the argument before the button is made from it. Nothing here
    /// closes the dialog on a tap.
    /// </summary>
    private void AddButton(string text, Action clicked)
    {
        var button = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Normal, text);
        button.OnExecuteMain.AddListener(clicked);
        m_dialog.AddPartsObj(ButtonLayout.Instantiate(button));
    }

    private void FillAwakening(AwakeningSkillArg arg)
    {
        m_dialog.AddPartsObj(
            AwakeningSkillPlateS.Instantiate(
                new AwakeningSkillPlateS.Arg(
                    arg.SkillRank,
                    arg.SkillId,
                    arg.SkillLevel,
                    quantity: 0,
                    flag_visible_level: true,
                    parent: null,
                    arg.IsBan
                )
            )
        );
        // Both are passed by ref and filled in by the call below; sections may still be null or
        // empty afterwards.
        string text = "";
        List<StatusUtility.AwakeningTriggerSectionInfo>? sections = null;
        // A skill at level 0 is described as if at level 1, with level 2 as the next. At MAX_LEVEL
        // the next level is capped, so both arguments are the same.
        int level = Math.Max(1, arg.SkillLevel);
        StatusUtility.GetAwakeningSkillStatusInfo(
            StatusUtility.AwakeningStatusType.Status,
            arg.SkillId,
            level,
            Math.Min(level + 1, Protocol.Definitions.Awakening.MAX_LEVEL),
            ref text,
            ref sections
        );
        AddText(text);
        // The list of sections opens as a dialog of its own, and the button appears only if there
        // is something to list.
        if (sections is { Count: > 0 })
            AddButton("TEXT_ID_AWAKENING_SKILL_SCTION_LIST_TITLE", () => MenuUtility.InstantiateAwakeningSKillSectionDialog(sections));
    }

    /// <summary>
    /// Builds a list for each page at once and switches between them by hiding all but one. The
    /// page rows come ready-made from the caller and are moved into the lists.
    /// </summary>
    private void FillSides(SideSelectArg arg)
    {
        // A list that couldn't be made is stored as null, which keeps positions here equal to page
        // numbers. Skipping it would make the arrows show the wrong page.
        List<ScrollList?> lists = [];
        var sides = new SideSelect.Arg(title: "", arg.SelectIndex, [.. arg.Pages.Select(page => page.title)]);
        // If this were raised while the selector is being made, Show would find no lists yet and
        // do nothing. The call at the end of the method sets the first state.
        sides.OnChanged.AddListener(Show);
        m_dialog.AddPartsObj(SideSelect.Instantiate(sides));
        foreach ((_, List<Component> rows) in arg.Pages)
        {
            var list = ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large));
            list?.KeepsHeight = true; // or the arrows would move away from the finger
            foreach (Component row in rows)
                list?.AddPlateObj(row.GameObject);
            m_dialog.AddPartsObj(list);
            lists.Add(list);
        }
        // Needed because every list has been added without being hidden; until this runs, all
        // pages would stand below each other.
        Show(arg.SelectIndex);

        void Show(int page)
        {
            // Page 1 of 3 turns list 1 on and lists 0 and 2 off. An index outside the pages hides
            // them all.
            for (int i = 0; i < lists.Count; i++)
                lists[i].OrNull()?.GameObject.SetActive(i == page);
        }
    }
}
