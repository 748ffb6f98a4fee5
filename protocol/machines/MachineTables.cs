/*
 * Holds the master rows as plain lists and answers keyed lookups on them for MachineStyle,
 * MachineValues and RaceParamCorrection. The lists are set once through the object initializer;
 * the indexes over the larger joins are built on first use and kept from then on. Rows have to be
 * complete before the first lookup, because an index that has been built does not see later
 * changes to its list. Lookups that find nothing answer with null, 0 or an empty sequence, which
 * callers read as no effect.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Protocol.Machines;

/// <summary>
/// The master tables that machine values follow from. The server fills them from its content, the client from the tables
/// it was sent: as long as the rows agree, so do the values. Missing tables stay empty and correct nothing.
/// </summary>
public sealed class MachineTables
{
    /// <summary>
    /// Marks a part without a style. It needs its own check before the last two digits are taken,
    /// since 990099 % 100 would otherwise pass for attribute 99.
    /// </summary>
    private const int NoStyle = 990099;

    private readonly Lazy<Dictionary<int, ItemRaceParamMaster>> m_race_params;
    private readonly Lazy<Dictionary<int, ItemRaceParamPositionCorrectMaster[]>> m_position_corrects;
    private readonly Lazy<Dictionary<(int, int), CustomizeEffectMaster[]>> m_customize_effects;
    private readonly Lazy<Dictionary<int, DressUpEffectMaster>> m_dress_up_effects;
    private readonly Lazy<ILookup<int, BodySkillEffectMaster>> m_body_skill_effects;
    private readonly Lazy<Dictionary<int, int>> m_default_body_skills;
    private readonly Lazy<Dictionary<int, int>> m_part_styles;
    private readonly Lazy<Dictionary<int, int>> m_sort_ids;
    private readonly Lazy<ILookup<int, ItemRaceParamGroupMaster>> m_groups;

    /// <summary>
    /// The constructor runs before the object initializer sets the lists, so each index is wrapped
    /// in a Lazy that reads its list only at the first lookup. Building one here directly would
    /// index an empty list, or fail on the still null RaceParams.
    /// </summary>
    public MachineTables()
    {
        m_race_params = new(() => FirstBy(RaceParams!, row => row.itemId));
        m_position_corrects = new(() => AllBy(PositionCorrects, row => row.positionId));
        m_customize_effects = new(() => AllBy(CustomizeEffectRows, row => (row.customizeId, row.resultId)));
        m_dress_up_effects = new(() => FirstBy(DressUpEffects, row => row.dressUpCategory));
        // Joins skills to effects through the effect group, so that callers can ask by skill id
        // alone. Skills that share a group each get its effects, and a skill whose group has no
        // rows gets no entry.
        m_body_skill_effects = new(() =>
        {
            ILookup<int, BodySkillEffectMaster> effects = BodySkillEffectRows.ToLookup(row => row.bodySkillEffectGroupId);
            return BodySkills
                .SelectMany(skill => effects[skill.bodySkillEffectGroupId], (skill, effect) => (skill.bodySkillId, effect))
                .ToLookup(pair => pair.bodySkillId, pair => pair.effect);
        });
        m_default_body_skills = new(() =>
            FirstBy(BodyParams, row => row.itemId).ToDictionary(row => row.Key, row => row.Value.bodySkillId)
        );
        // The attribute column holds a full style id: Style looks it up whole, while Attribute
        // keeps only its last two digits.
        m_part_styles = new(() => FirstBy(PartsParams, row => row.itemId).ToDictionary(row => row.Key, row => row.Value.attribute));
        m_sort_ids = new(() => FirstBy(Items, row => row.itemId).ToDictionary(row => row.Key, row => row.Value.sortId));
        m_groups = new(() => BasicGroups.ToLookup(row => row.raceBasicParamId));
    }

    /// <summary>Which parameters exist; every list of values follows this order.</summary>
    public required IReadOnlyList<ItemRaceParamUnitsMaster> Units { get; init; }
    public required IReadOnlyList<ItemRaceParamMaster> RaceParams { get; init; }
    public IReadOnlyList<ItemRaceParamPositionCorrectMaster> PositionCorrects { get; init; } = [];
    public IReadOnlyList<ItemRaceParamBasicMaster> Basics { get; init; } = [];
    public IReadOnlyList<ItemRaceParamGroupMaster> BasicGroups { get; init; } = [];
    public IReadOnlyList<CustomizeEffectMaster> CustomizeEffectRows { get; init; } = [];
    public IReadOnlyList<DressUpEffectMaster> DressUpEffects { get; init; } = [];
    public IReadOnlyList<BodySkillMaster> BodySkills { get; init; } = [];
    public IReadOnlyList<BodySkillEffectMaster> BodySkillEffectRows { get; init; } = [];
    public IReadOnlyList<ItemBodyParamMaster> BodyParams { get; init; } = [];
    public IReadOnlyList<ItemPartsParamMaster> PartsParams { get; init; } = [];
    public IReadOnlyList<ItemMaster> Items { get; init; } = [];
    public IReadOnlyList<AttributeMaster> Attributes { get; init; } = [];
    public IReadOnlyList<AttributeClassMaster> AttributeClasses { get; init; } = [];
    public IReadOnlyList<StyleMaster> Styles { get; init; } = [];
    public IReadOnlyList<StyleEffectMaster> StyleEffects { get; init; } = [];
    public IReadOnlyList<StyleLevelMaster> StyleLevels { get; init; } = [];
    public IReadOnlyList<StyleCombinationMaster> StyleCombinations { get; init; } = [];
    public IReadOnlyList<CombinationPointMaster> CombinationPoints { get; init; } = [];
    public IReadOnlyList<SortConditionMaster> SortConditions { get; init; } = [];

    public ItemRaceParamMaster? RaceParam(int item_id) => m_race_params.Value.GetValueOrDefault(item_id);

    // Arrays: whoever looks for the best part asks some thousand times for each machine.
    public ItemRaceParamPositionCorrectMaster[] PositionCorrect(int position_id) =>
        m_position_corrects.Value.GetValueOrDefault(position_id, []);

    /// <summary>
    /// Effects keep their row order, which matters because OfCustomizeSlots stops at the first one
    /// on the wanted parameter. The array is the indexed one itself, so callers must not write to
    /// it.
    /// </summary>
    public CustomizeEffectMaster[] CustomizeEffects(int customize_id, int result_id) =>
        m_customize_effects.Value.GetValueOrDefault((customize_id, result_id), []);

    public DressUpEffectMaster? DressUpEffect(int category) => m_dress_up_effects.Value.GetValueOrDefault(category);

    public IEnumerable<BodySkillEffectMaster> BodySkillEffects(int body_skill_id) => m_body_skill_effects.Value[body_skill_id];

    /// <summary>
    /// The shares that MachineValues.Basic combines into one basic parameter; empty for an unknown
    /// id, which leaves just the basic's own value.
    /// </summary>
    public IEnumerable<ItemRaceParamGroupMaster> BasicGroup(int basic_param_id) => m_groups.Value[basic_param_id];

    /// <summary>The skill that a body brings along; 0 for none.</summary>
    public int DefaultBodySkill(int item_id) => m_default_body_skills.Value.GetValueOrDefault(item_id);

    public int SortId(int item_id) => m_sort_ids.Value.GetValueOrDefault(item_id);

    /// <summary>A part's attribute; 0 for none.</summary>
    public int Attribute(int item_id) =>
        m_part_styles.Value.GetValueOrDefault(item_id, NoStyle) is var style && style == NoStyle ? 0 : style % 100;

    /// <summary>A body's style; nothing for a part without one.</summary>
    public StyleMaster? Style(int item_id) =>
        m_part_styles.Value.TryGetValue(item_id, out int style) && style != NoStyle
            ? Styles.FirstOrDefault(row => row.styleId == style)
            : null;

    /// <summary>
    /// Goes from the attribute to its class in two steps, and null from either means no class: such
    /// a part collects no style points, and such a body gives the machine no style.
    /// </summary>
    public AttributeClassMaster? AttributeClass(int attribute) =>
        Attributes.FirstOrDefault(row => row.attributeId == attribute) is { } found
            ? AttributeClasses.FirstOrDefault(row => row.attributeClassId == found.attributeClassId)
            : null;

    private static Dictionary<TKey, TRow[]> AllBy<TKey, TRow>(IEnumerable<TRow> rows, Func<TRow, TKey> key)
        where TKey : notnull => rows.GroupBy(key).ToDictionary(group => group.Key, group => group.ToArray());

    /// <summary>
    /// The first row wins when a key repeats, where ToDictionary on the raw rows would throw.
    /// </summary>
    private static Dictionary<int, TRow> FirstBy<TRow>(IEnumerable<TRow> rows, Func<TRow, int> key)
    {
        var map = new Dictionary<int, TRow>();
        foreach (TRow? row in rows)
            map.TryAdd(key(row), row);
        return map;
    }
}
