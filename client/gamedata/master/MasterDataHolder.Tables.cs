/*
 * Gives static access to the tables that the living holder's cache keeps. A property stores
 * nothing: it asks Cache again at each read, and Cache answers only while the last created holder
 * isn't destroyed and has its cache set. So a table can be null at one read and there at the next,
 * also after the holder is destroyed, and callers check it each time they ask. A table that is
 * there may still be without rows, because its Body can be null.
 */
namespace Tavrin.Client.GameData;

// Nothing before the holder is there.
public sealed partial class MasterDataHolder
{
    /// <summary>
    /// A null from Item?.GetItemData(5) has two possible causes: there is no table yet, or no item
    /// has the id 5. Whoever must tell them apart tests Item itself first.
    /// </summary>
    public static MasterDataItem? Item => Cache?.Item;
    public static MasterDataText? Text => Cache?.Text;
    public static MasterDataItemPartsParam? ItemPartsParam => Cache?.ItemPartsParam;
    public static MasterDataMachinePositionDependency? MachinePositionDependency => Cache?.MachinePositionDependency;
    public static MasterDataMachinePositionPropriety? MachinePositionPropriety => Cache?.MachinePositionPropriety;
    /// <summary>
    /// This table and ItemSortParam add no lookup of their own; callers work with what the base
    /// class offers.
    /// </summary>
    public static MasterDataItemSortCategory? ItemSortCategory => Cache?.ItemSortCategory;
    public static MasterDataItemSortParam? ItemSortParam => Cache?.ItemSortParam;
    public static MasterDataUnopenedPartsParam? UnopenedPartsParam => Cache?.UnopenedPartsParam;
    public static MasterDataShopSituation? ShopSituation => Cache?.ShopSituation;
    /// <summary>
    /// Looked up by dressUpLighteningGroupId, so the caller needs the group's id and not that of an
    /// item.
    /// </summary>
    public static MasterDataDressupLightening? DressupLightening => Cache?.DressupLightening;
    public static MasterDataItemBodyParam? ItemBodyParam => Cache?.ItemBodyParam;
    public static MasterDataButton? Button => Cache?.Button;
    public static MasterDataReminder? Reminder => Cache?.Reminder;
    /// <summary>
    /// Its lookup is called GetItemBodyParam as in ItemBodyParam, but the id is compared with
    /// diagnoseParamId; an item id doesn't belong here.
    /// </summary>
    public static MasterDataDiagnoseParameter? DiagnoseParameter => Cache?.DiagnoseParameter;
    public static MasterDataDiagnoseSituation? DiagnoseSituation => Cache?.DiagnoseSituation;
    public static MasterDataUnopenedContents? UnopenedContents => Cache?.UnopenedContents;
    public static MasterDataTips? Tips => Cache?.Tips;
    public static MasterDataButtonLock? ButtonLock => Cache?.ButtonLock;
    public static MasterDataTutorial? Tutorial => Cache?.Tutorial;
    public static MasterDataCustomizeEffect? CustomizeEffect => Cache?.CustomizeEffect;
    /// <summary>
    /// Keyed by rarity: items of the same rarity share these rows, and an item id must first be
    /// turned into its rarity.
    /// </summary>
    public static MasterDataItemEvolutionLevel? ItemEvolutionLevel => Cache?.ItemEvolutionLevel;
    public static MasterDataItemCourseParam? ItemCourseParam => Cache?.ItemCourseParam;
    public static MasterDataItemRaceParam? ItemRaceParam => Cache?.ItemRaceParam;
    public static MasterDataItemRaceParamUnits? ItemRaceParamUnits => Cache?.ItemRaceParamUnits;
    /// <summary>
    /// Keyed by customizeLevelId, while CustomizeStrengthen below is keyed by customizeId. Both are
    /// plain ints, so the compiler doesn't notice when they are swapped.
    /// </summary>
    public static MasterDataCustomizeStrengthenLevel? CustomizeStrengthenLevel => Cache?.CustomizeStrengthenLevel;
    public static MasterDataCustomizeStrengthen? CustomizeStrengthen => Cache?.CustomizeStrengthen;
    /// <summary>
    /// Keyed by the id of a map; RaceWorldStageChallenge is the table that is keyed by the id of a
    /// stage.
    /// </summary>
    public static MasterDataRaceWorldMapChallenge? RaceWorldMapChallenge => Cache?.RaceWorldMapChallenge;
    public static MasterDataRaceWorldStage? RaceWorldStage => Cache?.RaceWorldStage;
    public static MasterDataRaceWorldStageLevel? RaceWorldStageLevel => Cache?.RaceWorldStageLevel;
    public static MasterDataRaceWorldStagePosition? RaceWorldStagePosition => Cache?.RaceWorldStagePosition;
    /// <summary>
    /// Found by the stage where a route begins, its parentRaceWorldStageId, not by the stage where
    /// it leads.
    /// </summary>
    public static MasterDataRaceWorldStageRoute? RaceWorldStageRoute => Cache?.RaceWorldStageRoute;
    public static MasterDataRaceWorldStageUnlockCondition? RaceWorldStageUnlockCondition => Cache?.RaceWorldStageUnlockCondition;
    /// <summary>
    /// Has two int keys with a lookup for each: GetData takes the group, GetDataFromSubCategory the
    /// sub-category.
    /// </summary>
    public static MasterDataItemCategoryGroup? ItemCategoryGroup => Cache?.ItemCategoryGroup;
    public static MasterDataRaceWorldStageChallenge? RaceWorldStageChallenge => Cache?.RaceWorldStageChallenge;
    public static MasterDataItemRaceParamMachineRank? ItemRaceParamMachineRank => Cache?.ItemRaceParamMachineRank;
    public static MasterDataDressUpEffect? DressUpEffect => Cache?.DressUpEffect;
    public static MasterDataSkill? Skill => Cache?.Skill;
    public static MasterDataItemEvolutionObtainPoint? ItemEvolutionObtainPoint => Cache?.ItemEvolutionObtainPoint;
    /// <summary>
    /// Needs a category group and a reset type together; one of them alone finds nothing through
    /// GetData.
    /// </summary>
    public static MasterDataCustomizeResetCard? CustomizeResetCard => Cache?.CustomizeResetCard;
    public static MasterDataItemRecycleEvolutionExp? ItemRecycleEvolutionExp => Cache?.ItemRecycleEvolutionExp;
    public static MasterDataHomeInformation? HomeInformation => Cache?.HomeInformation;
    /// <summary>
    /// Offers only an enumeration of an item's rows and no GetData for a single one.
    /// </summary>
    public static MasterDataItemCourseGroupSection? ItemCourseGroupSection => Cache?.ItemCourseGroupSection;
    public static MasterDataItemRaceParamPartsRank? ItemRaceParamPartsRank => Cache?.ItemRaceParamPartsRank;
    /// <summary>
    /// This table and the two after it have the same lookups by item id but different row types. An
    /// item can have rows in one and none in another, so a miss here says nothing about the other
    /// two.
    /// </summary>
    public static MasterDataItemEvolutionAvailable? ItemEvolutionAvailable => Cache?.ItemEvolutionAvailable;
    public static MasterDataItemEvolutionAvailableSpecial? ItemEvolutionAvailableSpecial => Cache?.ItemEvolutionAvailableSpecial;
    public static MasterDataItemEvolutionAvailableAdvanced? ItemEvolutionAvailableAdvanced => Cache?.ItemEvolutionAvailableAdvanced;
    /// <summary>
    /// GetData takes the item id of a tradition book. Whoever holds a bodySkillId calls
    /// GetDataByBodySkillId instead.
    /// </summary>
    public static MasterDataBodySkill? BodySkill => Cache?.BodySkill;
    public static MasterDataTraditionMaterial? TraditionMaterial => Cache?.TraditionMaterial;
    /// <summary>
    /// From here on a property has the same name as its type. C# allows that and decides by context
    /// which one is meant, but other code has to write
    /// MasterDataHolder.MasterDataItemUserDisplayParam, with the prefix that the properties above
    /// leave out.
    /// </summary>
    public static MasterDataItemUserDisplayParam? MasterDataItemUserDisplayParam => Cache?.MasterDataItemUserDisplayParam;
    public static MasterDataAwakeningSkill? MasterDataAwakeningSkill => Cache?.MasterDataAwakeningSkill;
    public static MasterDataItemAwakeningSoulParam? MasterDataItemAwakeningSoulParam => Cache?.MasterDataItemAwakeningSoulParam;
    /// <summary>
    /// Has one lookup, by calculationType; there is none by a level or an id.
    /// </summary>
    public static MasterDataAwakeningExp? MasterDataAwakeningExp => Cache?.MasterDataAwakeningExp;
    public static MasterDataAwakeningStrengthenKit? MasterDataAwakeningStrengthenKit => Cache?.MasterDataAwakeningStrengthenKit;
    public static MasterDataAwakeningStrengthenKitLevel? MasterDataAwakeningStrengthenKitLevel =>
        Cache?.MasterDataAwakeningStrengthenKitLevel;
    public static MasterDataItemPartsAwakeningParam? MasterDataItemPartsAwakeningParam => Cache?.MasterDataItemPartsAwakeningParam;
    public static MasterDataAwakeningSkillTriggerEffect? MasterDataAwakeningSkillTriggerEffect =>
        Cache?.MasterDataAwakeningSkillTriggerEffect;
    public static MasterDataAwakeningSkillTrigger? MasterDataAwakeningSkillTrigger => Cache?.MasterDataAwakeningSkillTrigger;
    public static MasterDataAwakeningSkillEffect? MasterDataAwakeningSkillEffect => Cache?.MasterDataAwakeningSkillEffect;
    /// <summary>
    /// GetData takes a lane type here, while MasterDataRaceCourseParam is asked with an item id or
    /// with a name and a lane type.
    /// </summary>
    public static MasterDataRaceCourseSimulatorParam? MasterDataRaceCourseSimulatorParam => Cache?.MasterDataRaceCourseSimulatorParam;
    /// <summary>
    /// The spelling Awaking is the same in the property, the table and the row type; a search for
    /// Awakening passes over all three.
    /// </summary>
    public static MasterDataRaceParamAwakingSkillTrigger? MasterDataRaceParamAwakingSkillTrigger =>
        Cache?.MasterDataRaceParamAwakingSkillTrigger;
    public static MasterDataRaceCourseParam? MasterDataRaceCourseParam => Cache?.MasterDataRaceCourseParam;
    public static MasterDataItemToImage? MasterDataItemToImage => Cache?.MasterDataItemToImage;
    public static MasterDataUgcCity? MasterDataUgcCity => Cache?.MasterDataUgcCity;
    public static MasterDataUgcPrefecture? MasterDataUgcPrefecture => Cache?.MasterDataUgcPrefecture;
    public static MasterDataUgcProperty? MasterDataUgcProperty => Cache?.MasterDataUgcProperty;
    public static MasterDataUgcSymbol? MasterDataUgcSymbol => Cache?.MasterDataUgcSymbol;
    public static MasterDataUgcSymbolIcon? MasterDataUgcSymbolIcon => Cache?.MasterDataUgcSymbolIcon;
    public static MasterDataBgm? MasterDataBgm => Cache?.MasterDataBgm;
    public static MasterDataUserIcon? MasterDataUserIcon => Cache?.MasterDataUserIcon;
    public static MasterDataUgcTag? MasterDataUgcTag => Cache?.MasterDataUgcTag;
    public static MasterDataUgcPrefectureLevelReward? MasterDataUgcPrefectureLevelReward => Cache?.MasterDataUgcPrefectureLevelReward;
    public static MasterDataUgcRegion? MasterDataUgcRegion => Cache?.MasterDataUgcRegion;
    public static MasterDataUgcArea? MasterDataUgcArea => Cache?.MasterDataUgcArea;
    public static MasterDataAttributeClass? MasterDataAttributeClass => Cache?.MasterDataAttributeClass;
    public static MasterDataAttribute? MasterDataAttribute => Cache?.MasterDataAttribute;
    public static MasterDataCombinationPoint? MasterDataCombinationPoint => Cache?.MasterDataCombinationPoint;
    public static MasterDataStyleCombination? MasterDataStyleCombination => Cache?.MasterDataStyleCombination;
    public static MasterDataStyleEffect? MasterDataStyleEffect => Cache?.MasterDataStyleEffect;
    public static MasterDataStyleLevel? MasterDataStyleLevel => Cache?.MasterDataStyleLevel;
    public static MasterDataStyle? MasterDataStyle => Cache?.MasterDataStyle;
    public static MasterDataPositionCondition? MasterDataPositionCondition => Cache?.MasterDataPositionCondition;
    public static MasterDataSortCondition? MasterDataSortCondition => Cache?.MasterDataSortCondition;
    public static MasterDataItemRaceParamBasicMachineRank? MasterDataItemRaceParamBasicMachineRank =>
        Cache?.MasterDataItemRaceParamBasicMachineRank;
    public static MasterDataItemRaceParamBasic? MasterDataItemRaceParamBasic => Cache?.MasterDataItemRaceParamBasic;
    public static MasterDataItemRaceParamBasicPartsRank? MasterDataItemRaceParamBasicPartsRank =>
        Cache?.MasterDataItemRaceParamBasicPartsRank;
    public static MasterDataItemRaceParamGroup? MasterDataItemRaceParamGroup => Cache?.MasterDataItemRaceParamGroup;
    public static MasterDataItemRaceParamPositionCorrect? MasterDataItemRaceParamPositionCorrect =>
        Cache?.MasterDataItemRaceParamPositionCorrect;
    /// <summary>
    /// Its lookups take a bodySkillEffectGroupId, not the bodySkillId that the BodySkill table is
    /// asked with.
    /// </summary>
    public static MasterDataBodySkillEffect? MasterDataBodySkillEffect => Cache?.MasterDataBodySkillEffect;
}
