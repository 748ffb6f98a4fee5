/*
 * Works out which style a body has, how many points parts earn for it, and which levels and
 * bonuses those points open. The body's attribute value is the style id, and its last two digits
 * are the main attribute; a part earns synergy points when its own attribute is the style's main
 * or sub one. GetStyleLvInfoByBodyParts makes the StyleInfo with the level limit, which the level
 * and bonus methods then need. The rows come from MasterDataHolder, and missing ones lead to null,
 * 0 or empty results.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Styles: a body names one, the other parts earn points for it, points make levels, levels give bonuses.
public static partial class MenuUtility
{
    /// <summary>
    /// The first rarity that gets the extra levels: 6 keeps the default limit, 7 adds to it.
    /// </summary>
    private const int RARITY_OF_HIGH_LEVELS = 7;

    /// <summary>Behind a style's name, by its main attribute less one.</summary>
    public static readonly Color[] STYLE_IMAGE_COLOR_TABLE =
    [
        .. Enumerable
            .Repeat(
                new[]
                {
                    0xE54848,
                    0xFDDD2B,
                    0x28A9F1,
                    0x65FA2A,
                    0xE72BFC,
                    0xC7DCF1,
                    0xD0AB15,
                    0xFCF469,
                    0x58BCAE,
                    0x00FBFD,
                    0xE2E2E2,
                    0x32AF00,
                },
                2
            )
            .SelectMany(colors => colors)
            .Select(ConvCode2Color),
    ];

    /// <summary>
    /// The last two digits are the attribute, so 1203 gives 3. The invalid id is caught first, or
    /// its own digits would be read as an attribute.
    /// </summary>
    public static int ConvertStyleIdToAttribute(int style_id) => style_id == StyleIdInvalid ? 0 : style_id % 100;

    /// <summary>
    /// For bodies, unopened ones too, the attribute value is the whole style id, not yet cut down
    /// to an attribute. Other items name no style and give StyleIdInvalid.
    /// </summary>
    public static int GetItemStyleId(int item_id) =>
        ItemID.GetSubCategory(item_id) is SUB_CATEGORY_PARTS_BODY or SUB_CATEGORY_UNOPENED_BODY
            ? OfPart(item_id, row => row.attribute, row => row.attribute, StyleIdInvalid)
            : StyleIdInvalid;

    /// <summary>
    /// mainAttributeId is written like a style id and needs the same cut to two digits; the sub
    /// attributes are used as they stand.
    /// </summary>
    public static int GetStyleMainAttribute(StyleMaster? style) => style is null ? 0 : ConvertStyleIdToAttribute(style.mainAttributeId);

    /// <summary>
    /// A zero is an unused place and drops out: main 3 with subs 5 and 0 gives 3 and 5. A null
    /// style gives null and not an empty list, so callers must allow for both.
    /// </summary>
    public static List<int>? GetStyleAttributeList(StyleMaster? style) =>
        style is null
            ? null
            : [.. new[] { GetStyleMainAttribute(style), style.subAttributeId1, style.subAttributeId2 }.Where(attribute => attribute > 0)];

    /// <summary>
    /// Goes from the attribute's row to the row of its class, and gives null as soon as a table or
    /// a row is missing.
    /// </summary>
    private static AttributeClassMaster? ClassOfAttribute(int attribute) =>
        MasterDataHolder.MasterDataAttribute?.GetData(attribute) is { } row
            ? MasterDataHolder.MasterDataAttributeClass?.GetData(row.attributeClassId)
            : null;

    /// <summary>Rare bodies reach higher levels, and each limit broken one more.</summary>
    public static StyleInfo? GetStyleLvInfoByBodyParts(int item_id, int rarity, int over_limit_count)
    {
        // Without a class there is no levelMax to cap the level with, so there is no info at all.
        if (ClassOfAttribute(GetItemAttribute(item_id)) is not { } attribute_class)
            return null;
        int usual =
            rarity < RARITY_OF_HIGH_LEVELS
                ? Definitions.Style.DEFAULT_STYLE_LEVEL_LIMIT
                : Definitions.Style.DEFAULT_STYLE_LEVEL_LIMIT + Definitions.Style.RELEASE_STYLE_LEVEL_LIMIT_FOR_RARITY;
        // levelMax caps what broken limits add: were it 10, the usual limit 8 and the limit broken
        // 3 times, MaxLv would be min(10, 11), which is 10. Style can still be null here when the
        // table has no row for it, so whoever reads it has to check.
        return new StyleInfo
        {
            IsUpper = attribute_class.attributeClassId == Definitions.Style.UPPER_CLASS,
            LimitLv = attribute_class.levelMax,
            OverLimitCount = over_limit_count,
            MaxLv = Math.Min(attribute_class.levelMax, usual + over_limit_count),
            Style = MasterDataHolder.MasterDataStyle?.GetData(GetItemStyleId(item_id)),
        };
    }

    /// <summary>How often the limit can still be broken.</summary>
    public static int GetCountStyleLevelOverLimit(StyleInfo? style_info, int rarity) =>
        style_info is { IsUpper: true } ? Math.Max(0, Definitions.Style.MAX_OVER_LIMIT_COUNT - style_info.OverLimitCount) : 0;

    /// <summary>
    /// Sorted by level because GetStyleLevelByMachineSetting takes the last fitting row as the
    /// highest. A null style asks for group 0, and a missing table gives an empty list.
    /// </summary>
    private static List<StyleLevelMaster> LevelsOf(StyleMaster? style) =>
        [.. (MasterDataHolder.MasterDataStyleLevel?.GetDataByGroupId(style?.styleLevelGroupId ?? 0) ?? []).OrderBy(row => row.level)];

    public static int GetStyleLevelByMachineSetting(StyleInfo style_info, List<MachinePartsSetting>? parts_settings)
    {
        int point = GetStylePointByMachineSetting(style_info.Style, parts_settings);
        // A level needs enough points and has to lie within MaxLv. With levels 1, 2 and 3 at 10,
        // 20 and 30 points, 35 points and MaxLv 2 give 2. Below 10 points no row fits and the
        // answer is 0.
        return LevelsOf(style_info.Style).LastOrDefault(row => row.level <= style_info.MaxLv && row.requirePoint <= point)?.level ?? 0;
    }

    /// <summary>The same points that the server counts.</summary>
    public static int GetStylePointByMachineSetting(StyleMaster? style, List<MachinePartsSetting>? parts_settings) =>
        style is null || parts_settings is null ? 0 : MachineStyle.Points(StatusUtility.StatusFlyweight.Tables, style, parts_settings);

    /// <summary>
    /// Lists the style's levels, reached or not, for a total that the caller has already counted.
    /// With levels 1, 2 and 3 at 10, 20 and 30 points, 15 points and MaxLv 2, level 1 is achieved,
    /// level 2 is neither achieved nor above the limit, and level 3 is above it.
    /// </summary>
    public static List<StyleBonusData>? GetStyleLevelBonus(StyleInfo style_info, int total_style_point)
    {
        if (style_info.Style is not { } style)
            return null;
        // Read once for the whole group and split by level below. Without the table the levels are
        // still listed, with empty bonus texts.
        List<StyleEffectMaster> effects = MasterDataHolder.MasterDataStyleEffect?.GetDataByGroupId(style.styleEffectGroupId) ?? [];
        return
        [
            .. LevelsOf(style)
                .Select(row => new StyleBonusData
                {
                    Level = row.level,
                    RequirePoint = row.requirePoint,
                    IsAchieve = style_info.MaxLv >= row.level && total_style_point >= row.requirePoint,
                    IsAboveLimit = row.level > style_info.MaxLv,
                    StyleEffect = parseStyleLevelBonusString(
                        effects.Where(effect => effect.level == row.level).OrderBy(effect => effect.styleEffectId)
                    ),
                }),
        ];
    }

    /// <summary>What one part gives the style; null when it shares no attribute.</summary>
    private static Synergy? getStyleSynergyByPartsId(StyleMaster? style, int parts_id)
    {
        int attribute = GetItemAttribute(parts_id);
        // A null style gives a null attribute list, and comparing with != true makes that count as
        // no match too.
        if (
            attribute <= 0
            || GetStyleAttributeList(style)?.Contains(attribute) != true
            || ClassOfAttribute(attribute) is not { } attribute_class
        )
            return null;
        // A new object at each call, which matters because getStyleSynergyByMachineSetting raises
        // Count on the one it keeps.
        return new Synergy
        {
            Attribute = attribute,
            CollectPoint = attribute_class.collectPoint,
            Count = 1,
        };
    }

    private static List<Synergy> getStyleSynergyByMachineSetting(StyleMaster? style, List<MachinePartsSetting>? parts_settings)
    {
        List<Synergy> found = [];
        foreach (MachinePartsSetting setting in parts_settings ?? [])
        {
            // Passes over empty places, the body, visual places and parts that share no attribute
            // with the style. The body has to stay out because its attribute value names the style
            // and isn't something earned for it.
            if (
                setting.parts is null
                || setting.positionId == Definitions.PositionId.BODY
                || IsVisualPartsPosition(setting.positionId)
                || getStyleSynergyByPartsId(style, setting.parts.partsId) is not { } synergy
            )
                continue;
            // Keeps one entry for each attribute: three parts with attribute 5 end as one Synergy
            // with Count 3. CollectPoint isn't added up, since it depends on the attribute alone
            // and is multiplied by Count later.
            if (found.Find(known => known.Attribute == synergy.Attribute) is { } known)
                known.Count++;
            else
                found.Add(synergy);
        }
        return found;
    }

    /// <summary>What the style rewards, nothing counted yet.</summary>
    private static List<Synergy> getStyleSynergy(StyleMaster? style)
    {
        List<Synergy> offered = [];
        if (style is null)
            return offered;
        int main = GetStyleMainAttribute(style);
        // The main attribute brings the points of its own class, so it is left out when that class
        // can't be found.
        if (style.mainAttributeId != 0 && ClassOfAttribute(main) is { } main_class)
            offered.Add(new Synergy { Attribute = main, CollectPoint = main_class.collectPoint });
        // Sub attributes take the points of the lower class without a lookup of their own class. A
        // zero is an unused place.
        foreach (int sub in new[] { style.subAttributeId1, style.subAttributeId2 })
            if (sub != 0 && MasterDataHolder.MasterDataAttributeClass?.GetData(Definitions.Style.LOWER_CLASS) is { } lower)
                offered.Add(new Synergy { Attribute = sub, CollectPoint = lower.collectPoint });
        return offered;
    }

    /// <summary>
    /// Count is 1 for a single part, so this comes to the collectPoint of its class, or to 0 when
    /// it shares no attribute with the style.
    /// </summary>
    public static int GetStyleSynergyStylePointByPartsId(StyleMaster? style, int parts_id) =>
        getStyleSynergyByPartsId(style, parts_id) is { } synergy ? synergy.CollectPoint * synergy.Count : 0;

    /// <summary>
    /// Adds the points for the part's attribute and those for its combo. For a whole machine use
    /// GetStylePointByMachineSetting, which leaves the counting to MachineStyle.Points and doesn't
    /// add up these values.
    /// </summary>
    public static int GetStylePointByPartsId(StyleMaster? style, int parts_id) =>
        GetStyleSynergyStylePointByPartsId(style, parts_id) + GetStyleComboStylePointByPartsId(style, parts_id);

    /// <summary>
    /// Writes one line for each effect in the order given, so sorting is up to the caller; no
    /// effects give an empty text.
    /// </summary>
    private static string parseStyleLevelBonusString(IEnumerable<StyleEffectMaster> effects) =>
        string.Join("\n", effects.Select(effect => GetEffectText(effect.targetParam, effect.raceParamCalcType, effect.value)));

    /// <summary>What changes and how much, in the unit that players read.</summary>
    public static string GetEffectText(string race_param, int calc_type, int value)
    {
        // A parameter without a unit row loses its name and the space behind it, but the change is
        // still written, with null passed to ChangeText as the unit.
        ItemRaceParamUnitsMaster? unit = MasterDataHolder.ItemRaceParamUnits?.GetItemRaceParamUnits(race_param);
        string name = unit is null ? "" : TextTable.GetText("TEXT_ID_RACE_PARAM_NAME_" + unit.paramUnitsId) + " ";
        return name + StatusUtility.ChangeText(unit, calc_type, value);
    }
}
