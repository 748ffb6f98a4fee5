/*
 * Draws one plate in two kinds: a slot of a part, or a skill on offer with its soul and kits. Fill
 * is the way in for lists: it reuses the plate already in a row or makes one through Instantiate,
 * and both roads end in SetArg. SetArg stores the Arg, ties the button to it and calls UpdateView,
 * which derives every visible piece from m_arg alone. A reused plate must therefore have each
 * piece switched on or off, not just those that the new content needs.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A row of the awakening screens: one place of a part with its skill, or one skill that the part could learn.</summary>
public sealed class MenuWorkshopAwakeningSkillPlate : Component
{
    public enum PlateType
    {
        SlotPlate,
        SkillPlate,
        Num,
    }

    public const string TEMPLATE_PATH = "Menu/Workshop/MenuWorkshopAwakeningSkillPlate";
    /// <summary>
    /// Distance from a rank's normal plate to its full-level one: rank 2 is entry 2, and at the
    /// highest level 2 + 3 = 5, AwakeningSkill_Plate2_Max.
    /// </summary>
    private const int SPRITE_OFFSET_LEVEL_MAX = 3;

    /// <summary>
    /// The order matters: entry 0 for no skill, then ranks 1 to 3, then the same ranks at the
    /// highest level. A new rank would shift the last group and SPRITE_OFFSET_LEVEL_MAX with it.
    /// </summary>
    private static readonly string[] s_plates =
    [
        "AwakeningSkill_Plate0",
        "AwakeningSkill_Plate1",
        "AwakeningSkill_Plate2",
        "AwakeningSkill_Plate3",
        "AwakeningSkill_Plate1_Max",
        "AwakeningSkill_Plate2_Max",
        "AwakeningSkill_Plate3_Max",
    ];
    /// <summary>
    /// Indexed by rank directly, so there is no separate picture for the highest level.
    /// </summary>
    private static readonly string[] s_ranks =
    [
        "",
        "Workshop_AwakeningSkillResult1_Gtxt",
        "Workshop_AwakeningSkillResult2_Gtxt",
        "Workshop_AwakeningSkillResult3_Gtxt",
    ];

    public sealed class Arg
    {
        /// <summary>
        /// SlotPlate is the default value, so callers with slots needn't set it.
        /// </summary>
        public PlateType PlateType { get; set; }
        public int SlotIndex { get; set; }

        /// <summary>Below 1 for none.</summary>
        public int SkillId { get; set; }

        /// <summary>On the part; 0 for a skill that it hasn't.</summary>
        public int SkillLevel { get; set; }
        public int SkillRank { get; set; }
        public bool FlagCheck { get; set; }

        /// <summary>Opens when the place before it has a skill.</summary>
        public bool FlagLock { get; set; }

        /// <summary>Kits that the skill takes.</summary>
        public List<SimpleItem>? ConsumeItemList { get; set; }
        /// <summary>
        /// Needed when a plate is made; a plate that is reused stays under its row.
        /// </summary>
        public RectTransform? Parent { get; set; }

        /// <summary>Place or skill, by the kind of plate.</summary>
        public Action<int>? OnSelect { get; set; }
        public Action<int>? OnHold { get; set; }
    }

    [SceneData]
    private ButtonEx m_button = null!;

    [SceneData]
    private Image m_image_plate = null!;

    [SceneData]
    private RectTransform m_obj_skill = null!;

    [SceneData]
    private TextTableText m_text_status = null!;

    /// <summary>In place of a skill.</summary>
    [SceneData]
    private TextTableText m_text_empty = null!;

    [SceneData]
    private Image m_image_rank = null!;

    [SceneData]
    private GameObject m_obj_level = null!;

    [SceneData]
    private Label m_text_level = null!;

    [SceneData]
    private GameObject m_obj_level_max = null!;

    [SceneData]
    private Label m_text_detail = null!;

    [SceneData]
    private GameObject m_obj_check = null!;

    [SceneData]
    private IconParts m_icon_soul = null!;

    [SceneData]
    private MenuWorkshopKitsSpendLayout m_kits = null!;

    [SceneData]
    private GameObject m_obj_lock = null!;
    /// <summary>
    /// Made at the first skill shown and kept for the later ones, so that a recycled row doesn't
    /// build it again.
    /// </summary>
    private AwakeningSkillPlateS? m_skill;
    /// <summary>
    /// Starts with an empty Arg rather than null, so Id and UpdateView can read it without a check.
    /// </summary>
    private Arg m_arg = new();

    public static MenuWorkshopAwakeningSkillPlate? Instantiate(Arg arg)
    {
        MenuWorkshopAwakeningSkillPlate? made = Widget.Make<MenuWorkshopAwakeningSkillPlate>(TEMPLATE_PATH, arg.Parent);
        made?.SetArg(arg);
        return made;
    }

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        // The hold flag is added and not taken away again. If a later Arg has no OnHold, the
        // listener's null check makes a hold do nothing.
        if (arg.OnHold is not null)
            m_button.ButtonEventType |= ButtonEx.EventType.Hold;
        // Both listeners read m_arg when they fire, not the arg of this call, so a recycled plate
        // reports the slot or skill that it shows now.
        m_button.OnHold.SetListener(() => m_arg.OnHold?.Invoke(Id));
        m_button.Clicked.SetListener(() => m_arg.OnSelect?.Invoke(Id));
        UpdateView();
    }

    /// <summary>
    /// The number handed to OnSelect and OnHold: a skill id on a skill plate, otherwise a slot
    /// index.
    /// </summary>
    private int Id => m_arg.PlateType == PlateType.SkillPlate ? m_arg.SkillId : m_arg.SlotIndex;

    private void UpdateView()
    {
        // A locked plate counts as having no skill even if an id is given, which hides name,
        // level, rank and cost together.
        bool has_skill = m_arg is { FlagLock: false, SkillId: > 0 },
            is_place = m_arg.PlateType == PlateType.SlotPlate;
        int level = m_arg.SkillLevel,
            plate = m_arg.SkillRank + (level >= Definitions.Awakening.MAX_LEVEL ? SPRITE_OFFSET_LEVEL_MAX : 0);
        // The cast turns a negative index into a huge number, so one comparison covers both ends.
        // An index outside the table keeps the sprite that the plate had before.
        if ((uint)plate < s_plates.Length)
            MenuUtility.LoadWorkshopSprite(m_image_plate, s_plates[plate]);
        m_obj_lock.SetActive(m_arg.FlagLock);
        m_button.IsInteractable = !m_arg.FlagLock;
        // The lock goes first. A skill on offer is then awakened or not by its level, while a slot
        // is empty, open to strengthening, or at the highest level.
        m_text_status.text =
            m_arg.FlagLock ? "TEXT_ID_NOT_OPEN"
            : !is_place
                ? level > 0 ? "TEXT_ID_AWAKENED"
                    : "TEXT_ID_UNAWAKED"
            : !has_skill ? "TEXT_ID_UNAWAKED"
            : level < Definitions.Awakening.MAX_LEVEL ? "TEXT_ID_AWAKENING_UPGRADE"
            : "TEXT_ID_AWAKENING_MAX";
        m_obj_check.SetActive(m_arg is { FlagLock: false, FlagCheck: true });
        m_obj_skill.GameObject.SetActive(has_skill);
        if (has_skill)
            ShowSkill();
        // Both labels carry the same text, and the next two lines show one of them, depending on
        // whether there is a skill.
        m_text_empty.text = m_text_status.text;
        m_text_empty.GameObject.SetActive(!has_skill);
        m_text_status.GameObject.SetActive(has_skill);
        m_text_detail.ShowText(
            has_skill
                ? MenuUtility.GetAwakeningSkillDescription(m_arg.SkillId)
                : TextTable.GetText(m_arg.FlagLock ? "TEXT_ID_UI_AWAKENING_LOCKED" : "TEXT_ID_UI_AWAKENING_EMPTY")
        );
        // Level and rank belong to a slot that holds a skill. A skill on offer shows its cost
        // instead.
        m_obj_level.SetActive(has_skill && is_place);
        m_text_level.Text = level.ToString();
        m_obj_level_max.SetActive(level >= Definitions.Awakening.MAX_LEVEL);
        m_image_rank.GameObject.SetActive(has_skill && is_place);
        if (has_skill && is_place && m_arg.SkillRank < s_ranks.Length)
            MenuUtility.LoadWorkshopSprite(m_image_rank, s_ranks[m_arg.SkillRank]);
        ShowCost(has_skill && !is_place);
    }

    private void ShowSkill()
    {
        // Changes the skill view in place while it is alive. Its own level is switched off in both
        // branches, since this plate has a level label of its own.
        if (m_skill.IsAlive())
            m_skill.ChangeInfo(m_arg.SkillRank, m_arg.SkillId, m_arg.SkillLevel, quantity: 0, flag_visible_level: false);
        else
            m_skill = AwakeningSkillPlateS.Instantiate(
                new AwakeningSkillPlateS.Arg(
                    m_arg.SkillRank,
                    m_arg.SkillId,
                    m_arg.SkillLevel,
                    quantity: 0,
                    flag_visible_level: false,
                    m_obj_skill
                )
            );
    }

    /// <summary>The soul that carries the skill, pale when the player has none, and the kits.</summary>
    private void ShowCost(bool is_shown)
    {
        // Becomes 0 when no cost is to be shown or the skill has no soul data, and 0 hides the
        // icon. It has to be hidden expressly, because a recycled plate may still show the soul of
        // another skill.
        int soul = is_shown ? MenuUtility.GetAwakeningSoulParam(m_arg.SkillId)?.itemId ?? 0 : 0;
        m_icon_soul.GameObject.SetActive(soul > 0);
        if (soul > 0)
            MenuUtility.SetupIcon(
                m_icon_soul,
                MenuUtility.ItemIconType.Invalid,
                instance_id: 0,
                soul,
                rarity: 0,
                pit: -1,
                text: "",
                is_checked: false,
                MenuUtility.GetConsumeItemCount(soul) >= 1,
                flag_no_frame: true
            );
        m_kits.GameObject.SetActive(is_shown && m_arg.ConsumeItemList is { Count: > 0 });
        // Reads back the state set just above, so the layout is filled only when there is at least
        // one kit.
        if (m_kits.GameObject.ActiveSelf)
            m_kits.ChangeInfo(MenuWorkshopKitsSpendLayout.LinesOf(m_arg.ConsumeItemList));
    }

    /// <summary>Explains a skill; its help leads to the pieces of track that wake it.</summary>
    internal static void Explain(int skill_id, int level)
    {
        // An id below 1 opens nothing, so callers can pass 0 for an empty slot. The help asks for
        // the active scene when it is clicked, not when the dialog is made.
        if (skill_id > 0)
            MenuStatusDialog.Instantiate(
                new MenuStatusDialog.AwakeningSkillArg(
                    skill_id,
                    skill_group_id: 0,
                    MenuWorkshopSelectItem.RankOf(skill_id),
                    level,
                    is_ban: false
                )
                {
                    OnClickHelp = static () =>
                        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.WebView, URLList.Destination.AwakeningCourseSection),
                }
            );
    }

    /// <summary>Fills a row of a recycling list.</summary>
    internal static void Fill(GameObject row, Arg arg)
    {
        // The plate is looked for as the row's first child. Anything else put there would make
        // each refresh add another plate.
        if (row.Transform.ChildCount > 0 && row.Transform.GetChild(0).GetComponent<MenuWorkshopAwakeningSkillPlate>() is { } plate)
        {
            plate.SetArg(arg);
            return;
        }
        // The parent is set on this road alone, because a reused plate is already in its row.
        arg.Parent = row.RectTransform;
        Instantiate(arg)?.RectTransform?.Fill();
    }
}
