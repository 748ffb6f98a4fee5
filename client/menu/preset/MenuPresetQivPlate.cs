/*
 * Shows one slot of the preset screen and reports the keys pressed on it. All that it shows comes
 * from a single Arg, which Instantiate takes over and ChangeInfo rewrites before updateView draws
 * again. Whether that Arg holds any parts decides both what is visible and which keys answer. The
 * keys go through Tell, which calls the listeners in the Arg with the slot's number.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

/// <summary>Room for one kept build: its name, its main parts and the main skill of its body.</summary>
public sealed class MenuPresetQivPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/PresetQiv/MenuPresetQivPlate";

    /// <summary>In the order of the icons.</summary>
    private static readonly int[] PositionIdList = [PositionId.BODY, PositionId.CHASSIS, PositionId.MOTOR, PositionId.GEAR];

    /// <summary>
    /// Number, name and parts can be set because ChangeInfo renews them; the regulation lists stay
    /// those from the plate's making. The events live here as well, so listeners can be added
    /// before the plate exists and outlast each ChangeInfo.
    /// </summary>
    public sealed class Arg(
        int slot_no,
        string text_name,
        List<PartsPresetData>? parts_preset_data_list,
        RectTransform? parent,
        List<RaceRegulationDetail>? regulation_details,
        List<RaceRegulationEffect>? regulation_effects,
        List<MenuUtility.PartsUseCount>? parts_use_counts
    )
    {
        public int Slotno { get; set; } = slot_no;
        public string TextName { get; set; } = text_name;
        public List<PartsPresetData>? PartsPresetDataList { get; set; } = parts_preset_data_list;
        public RectTransform? Parent { get; } = parent;
        public List<RaceRegulationDetail>? RegulationDetails { get; } = regulation_details;
        public List<RaceRegulationEffect>? RegulationEffects { get; } = regulation_effects;
        public List<MenuUtility.PartsUseCount>? PartsUseCounts { get; } = parts_use_counts;
        public EventList<int> OnEquip { get; } = new();
        public EventList<int> OnEdit { get; } = new();
        public EventList<int> OnDelete { get; } = new();
        public EventList<int> OnRename { get; } = new();
    }

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private GameObject m_obj_no_data = null!;

    [SceneData]
    private GameObject m_obj_parts = null!;

    /// <summary>Keys that need a build.</summary>
    [SceneData]
    private GameObject[] m_obj_data_active = [];

    [SceneData]
    private IconParts[] m_icon_parts = [];

    [SceneData]
    private RectTransform m_obj_skill = null!;

    [SceneData]
    private GameObject m_obj_select = null!;
    private Arg m_arg = null!;
    private SkillLayout? m_skill;

    public bool IsSelect
    {
        set => m_obj_select.SetActive(value);
    }
    /// <summary>
    /// A null list and an empty one both mean no build. Where this is true, PartsPresetDataList can
    /// be read without a null check, as updateView does.
    /// </summary>
    private bool IsRegistered => m_arg.PartsPresetDataList is { Count: > 0 };

    public static MenuPresetQivPlate? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuPresetQivPlate>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // Has to be set before updateView, which reads it from its first line on.
        made.m_arg = arg;
        made.IsSelect = false;
        made.updateView();
        return made;
    }

    /// <summary>
    /// Changes the Arg in place and redraws. The selection mark isn't touched; the screen moves it
    /// separately.
    /// </summary>
    public void ChangeInfo(int slot_no, string text_name, List<PartsPresetData>? parts_preset_data_list)
    {
        m_arg.Slotno = slot_no;
        m_arg.TextName = text_name;
        m_arg.PartsPresetDataList = parts_preset_data_list;
        updateView();
    }

    private void updateView()
    {
        m_text_name.Text = m_arg.TextName;
        m_obj_no_data.SetActive(!IsRegistered);
        m_obj_parts.SetActive(IsRegistered);
        foreach (GameObject one in m_obj_data_active)
            one.SetActive(IsRegistered);
        // Icons and skill are left as they were; the object for the parts has just been switched
        // off.
        if (!IsRegistered)
            return;
        // Stays 0 if no owned body turns up among the parts.
        int skill = 0;
        // Stops at the shorter of the two arrays: with three icons, BODY, CHASSIS and MOTOR are
        // shown and GEAR is left out.
        for (int i = 0; i < PositionIdList.Length && i < m_icon_parts.Length; i++)
        {
            int position = PositionIdList[i];
            // A position that the build doesn't name is looked up with id 0. If no item is found,
            // be it for that or because the player no longer has the part, the icon shows only the
            // category.
            if (
                UserDataHolder.ItemListParts.GetItemDataByInstanceID(
                    m_arg.PartsPresetDataList!.Find(one => one.positionId == position)?.instanceItemId ?? 0
                )
                is not { } owned
            )
            {
                MenuUtility.SetupIconPartsCategory(m_icon_parts[i], position);
                continue;
            }
            // The body is recognised by the item's own category and not by its position in the
            // list.
            if (ItemID.GetSubCategory(owned.itemId) == Definitions.Item.SUB_CATEGORY_PARTS_BODY)
                skill = MenuUtility.GetTraditionBodySkillId(owned);
            Show(m_icon_parts[i], owned);
        }
        // The skill layout is made for the first build shown and afterwards only given another
        // skill, so redrawing doesn't pile up layouts.
        if (m_skill.IsAlive())
            m_skill.ChangeSkill(skill);
        else
            m_skill = SkillLayout.Instantiate(new SkillLayout.Arg(skill, m_obj_skill, plate_type: SkillLayout.PlateType.MainSkill));
    }

    /// <summary>
    /// The ban mark is worked out anew at each drawing from the owned item and the lists held in
    /// the Arg.
    /// </summary>
    private void Show(IconParts icon, Item owned) =>
        MenuUtility.SetupIcon(
            icon,
            MenuUtility.ItemIconType.Rarity,
            owned.instanceItemId,
            owned.itemId,
            owned.rarity,
            pit: -1,
            text: "",
            awakened_rank: MenuUtility.GetAwakenedSkillRank(owned),
            ban: MenuUtility.GetIconPartsBanType(owned, m_arg.RegulationDetails, m_arg.RegulationEffects, m_arg.PartsUseCounts)
        );

    public void OnClickedButtonEquip() => Tell(m_arg.OnEquip, needs_build: true);

    /// <summary>
    /// The one key that also answers on an empty slot, as this is how a first build gets there.
    /// </summary>
    public void OnClickedButtonEdit() => Tell(m_arg.OnEdit, needs_build: false);

    public void OnClickedButtonDelete() => Tell(m_arg.OnDelete, needs_build: true);

    public void OnClickedButtonRename() => Tell(m_arg.OnRename, needs_build: true);

    private void Tell(EventList<int> chosen, bool needs_build)
    {
        // On an empty slot such a key neither calls a listener nor makes a sound.
        if (needs_build && !IsRegistered)
            return;
        // The number is read at the press, so it is the one that ChangeInfo set last.
        chosen.Invoke(m_arg.Slotno);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
