/*
 * Holds the tables of the game and gathers them into the array that the rest of the cache walks.
 * Each table is a get-only property that its initializer fills through Get; the constructor then
 * reads the properties by reflection, in the order in which they stand here, into m_master_data.
 * Loading, clearing, the removal of unlisted ids, parsing and saving go through that array, while
 * the properties give access to one certain table. The order of the lines is therefore part of the
 * behaviour, since Array.Find takes the first table that fits. A new table needs one property
 * here.
 */
using System.Reflection;

namespace Tavrin.Client.GameData;

// One line a table. Where several could answer, the first one does.
public sealed partial class MasterDataCache
{
    /// <summary>
    /// The initializers run before the constructor's body, so each property is set by the time
    /// reflection reads it. Being first, this table is also asked first: if Item and Text both held
    /// a body with id 7, NeedsFetch would find Item and look only at its file and its version.
    /// </summary>
    public MasterDataItem Item { get; } = Get<MasterDataItem>();
    /// <summary>
    /// To be synchronised, a table must be a public instance property of a type derived from
    /// MasterDataBase. A field, a static or a private property would still compile, but loading,
    /// clearing and updating would pass it by.
    /// </summary>
    public MasterDataText Text { get; } = Get<MasterDataText>();
    public MasterDataItemPartsParam ItemPartsParam { get; } = Get<MasterDataItemPartsParam>();
    public MasterDataMachinePositionDependency MachinePositionDependency { get; } = Get<MasterDataMachinePositionDependency>();
    public MasterDataMachinePositionPropriety MachinePositionPropriety { get; } = Get<MasterDataMachinePositionPropriety>();
    public MasterDataItemSortCategory ItemSortCategory { get; } = Get<MasterDataItemSortCategory>();
    public MasterDataItemSortParam ItemSortParam { get; } = Get<MasterDataItemSortParam>();
    public MasterDataUnopenedPartsParam UnopenedPartsParam { get; } = Get<MasterDataUnopenedPartsParam>();
    public MasterDataShopSituation ShopSituation { get; } = Get<MasterDataShopSituation>();
    public MasterDataDressupLightening DressupLightening { get; } = Get<MasterDataDressupLightening>();
    public MasterDataItemBodyParam ItemBodyParam { get; } = Get<MasterDataItemBodyParam>();
    public MasterDataButton Button { get; } = Get<MasterDataButton>();
    public MasterDataReminder Reminder { get; } = Get<MasterDataReminder>();
    public MasterDataDiagnoseParameter DiagnoseParameter { get; } = Get<MasterDataDiagnoseParameter>();
    public MasterDataDiagnoseSituation DiagnoseSituation { get; } = Get<MasterDataDiagnoseSituation>();
    public MasterDataUnopenedContents UnopenedContents { get; } = Get<MasterDataUnopenedContents>();
    public MasterDataTips Tips { get; } = Get<MasterDataTips>();
    public MasterDataButtonLock ButtonLock { get; } = Get<MasterDataButtonLock>();
    public MasterDataTutorial Tutorial { get; } = Get<MasterDataTutorial>();
    public MasterDataCustomizeEffect CustomizeEffect { get; } = Get<MasterDataCustomizeEffect>();
    public MasterDataItemEvolutionLevel ItemEvolutionLevel { get; } = Get<MasterDataItemEvolutionLevel>();
    public MasterDataItemCourseParam ItemCourseParam { get; } = Get<MasterDataItemCourseParam>();
    public MasterDataItemRaceParam ItemRaceParam { get; } = Get<MasterDataItemRaceParam>();
    public MasterDataItemRaceParamUnits ItemRaceParamUnits { get; } = Get<MasterDataItemRaceParamUnits>();
    public MasterDataCustomizeStrengthenLevel CustomizeStrengthenLevel { get; } = Get<MasterDataCustomizeStrengthenLevel>();
    public MasterDataCustomizeStrengthen CustomizeStrengthen { get; } = Get<MasterDataCustomizeStrengthen>();
    public MasterDataRaceWorldMapChallenge RaceWorldMapChallenge { get; } = Get<MasterDataRaceWorldMapChallenge>();
    public MasterDataRaceWorldStage RaceWorldStage { get; } = Get<MasterDataRaceWorldStage>();
    public MasterDataRaceWorldStageLevel RaceWorldStageLevel { get; } = Get<MasterDataRaceWorldStageLevel>();
    public MasterDataRaceWorldStagePosition RaceWorldStagePosition { get; } = Get<MasterDataRaceWorldStagePosition>();
    public MasterDataRaceWorldStageRoute RaceWorldStageRoute { get; } = Get<MasterDataRaceWorldStageRoute>();
    public MasterDataRaceWorldStageUnlockCondition RaceWorldStageUnlockCondition { get; } = Get<MasterDataRaceWorldStageUnlockCondition>();
    public MasterDataItemCategoryGroup ItemCategoryGroup { get; } = Get<MasterDataItemCategoryGroup>();
    public MasterDataRaceWorldStageChallenge RaceWorldStageChallenge { get; } = Get<MasterDataRaceWorldStageChallenge>();
    public MasterDataItemRaceParamMachineRank ItemRaceParamMachineRank { get; } = Get<MasterDataItemRaceParamMachineRank>();
    public MasterDataDressUpEffect DressUpEffect { get; } = Get<MasterDataDressUpEffect>();
    public MasterDataSkill Skill { get; } = Get<MasterDataSkill>();
    public MasterDataItemEvolutionObtainPoint ItemEvolutionObtainPoint { get; } = Get<MasterDataItemEvolutionObtainPoint>();
    public MasterDataCustomizeResetCard CustomizeResetCard { get; } = Get<MasterDataCustomizeResetCard>();
    public MasterDataItemRecycleEvolutionExp ItemRecycleEvolutionExp { get; } = Get<MasterDataItemRecycleEvolutionExp>();
    public MasterDataHomeInformation HomeInformation { get; } = Get<MasterDataHomeInformation>();
    public MasterDataItemCourseGroupSection ItemCourseGroupSection { get; } = Get<MasterDataItemCourseGroupSection>();
    public MasterDataItemRaceParamPartsRank ItemRaceParamPartsRank { get; } = Get<MasterDataItemRaceParamPartsRank>();
    public MasterDataItemEvolutionAvailable ItemEvolutionAvailable { get; } = Get<MasterDataItemEvolutionAvailable>();
    public MasterDataItemEvolutionAvailableSpecial ItemEvolutionAvailableSpecial { get; } = Get<MasterDataItemEvolutionAvailableSpecial>();
    public MasterDataItemEvolutionAvailableAdvanced ItemEvolutionAvailableAdvanced { get; } =
        Get<MasterDataItemEvolutionAvailableAdvanced>();
    public MasterDataBodySkill BodySkill { get; } = Get<MasterDataBodySkill>();
    public MasterDataTraditionMaterial TraditionMaterial { get; } = Get<MasterDataTraditionMaterial>();
    /// <summary>
    /// From here on each property bears the name of its type. The names of the properties play no
    /// part in the synchronisation: what the server sends is matched by GetDataType(), which in
    /// MasterDataBaseImpl is the name of the row class. Renaming a property touches only its
    /// callers, while moving it changes its rank in the search.
    /// </summary>
    public MasterDataItemUserDisplayParam MasterDataItemUserDisplayParam { get; } = Get<MasterDataItemUserDisplayParam>();
    public MasterDataAwakeningSkill MasterDataAwakeningSkill { get; } = Get<MasterDataAwakeningSkill>();
    public MasterDataItemAwakeningSoulParam MasterDataItemAwakeningSoulParam { get; } = Get<MasterDataItemAwakeningSoulParam>();
    public MasterDataAwakeningExp MasterDataAwakeningExp { get; } = Get<MasterDataAwakeningExp>();
    public MasterDataAwakeningStrengthenKit MasterDataAwakeningStrengthenKit { get; } = Get<MasterDataAwakeningStrengthenKit>();
    public MasterDataAwakeningStrengthenKitLevel MasterDataAwakeningStrengthenKitLevel { get; } =
        Get<MasterDataAwakeningStrengthenKitLevel>();
    public MasterDataItemPartsAwakeningParam MasterDataItemPartsAwakeningParam { get; } = Get<MasterDataItemPartsAwakeningParam>();
    public MasterDataAwakeningSkillTriggerEffect MasterDataAwakeningSkillTriggerEffect { get; } =
        Get<MasterDataAwakeningSkillTriggerEffect>();
    public MasterDataAwakeningSkillTrigger MasterDataAwakeningSkillTrigger { get; } = Get<MasterDataAwakeningSkillTrigger>();
    public MasterDataAwakeningSkillEffect MasterDataAwakeningSkillEffect { get; } = Get<MasterDataAwakeningSkillEffect>();
    public MasterDataRaceCourseSimulatorParam MasterDataRaceCourseSimulatorParam { get; } = Get<MasterDataRaceCourseSimulatorParam>();
    public MasterDataRaceParamAwakingSkillTrigger MasterDataRaceParamAwakingSkillTrigger { get; } =
        Get<MasterDataRaceParamAwakingSkillTrigger>();
    public MasterDataRaceCourseParam MasterDataRaceCourseParam { get; } = Get<MasterDataRaceCourseParam>();
    public MasterDataItemToImage MasterDataItemToImage { get; } = Get<MasterDataItemToImage>();
    public MasterDataUgcCity MasterDataUgcCity { get; } = Get<MasterDataUgcCity>();
    public MasterDataUgcPrefecture MasterDataUgcPrefecture { get; } = Get<MasterDataUgcPrefecture>();
    public MasterDataUgcProperty MasterDataUgcProperty { get; } = Get<MasterDataUgcProperty>();
    public MasterDataUgcSymbol MasterDataUgcSymbol { get; } = Get<MasterDataUgcSymbol>();
    public MasterDataUgcSymbolIcon MasterDataUgcSymbolIcon { get; } = Get<MasterDataUgcSymbolIcon>();
    public MasterDataBgm MasterDataBgm { get; } = Get<MasterDataBgm>();
    public MasterDataUserIcon MasterDataUserIcon { get; } = Get<MasterDataUserIcon>();
    public MasterDataUgcTag MasterDataUgcTag { get; } = Get<MasterDataUgcTag>();
    public MasterDataUgcPrefectureLevelReward MasterDataUgcPrefectureLevelReward { get; } = Get<MasterDataUgcPrefectureLevelReward>();
    public MasterDataUgcRegion MasterDataUgcRegion { get; } = Get<MasterDataUgcRegion>();
    public MasterDataUgcArea MasterDataUgcArea { get; } = Get<MasterDataUgcArea>();
    public MasterDataAttributeClass MasterDataAttributeClass { get; } = Get<MasterDataAttributeClass>();
    public MasterDataAttribute MasterDataAttribute { get; } = Get<MasterDataAttribute>();
    public MasterDataCombinationPoint MasterDataCombinationPoint { get; } = Get<MasterDataCombinationPoint>();
    public MasterDataStyleCombination MasterDataStyleCombination { get; } = Get<MasterDataStyleCombination>();
    public MasterDataStyleEffect MasterDataStyleEffect { get; } = Get<MasterDataStyleEffect>();
    public MasterDataStyleLevel MasterDataStyleLevel { get; } = Get<MasterDataStyleLevel>();
    public MasterDataStyle MasterDataStyle { get; } = Get<MasterDataStyle>();
    public MasterDataPositionCondition MasterDataPositionCondition { get; } = Get<MasterDataPositionCondition>();
    public MasterDataSortCondition MasterDataSortCondition { get; } = Get<MasterDataSortCondition>();
    public MasterDataItemRaceParamBasicMachineRank MasterDataItemRaceParamBasicMachineRank { get; } =
        Get<MasterDataItemRaceParamBasicMachineRank>();
    public MasterDataItemRaceParamBasic MasterDataItemRaceParamBasic { get; } = Get<MasterDataItemRaceParamBasic>();
    public MasterDataItemRaceParamBasicPartsRank MasterDataItemRaceParamBasicPartsRank { get; } =
        Get<MasterDataItemRaceParamBasicPartsRank>();
    public MasterDataItemRaceParamGroup MasterDataItemRaceParamGroup { get; } = Get<MasterDataItemRaceParamGroup>();
    public MasterDataItemRaceParamPositionCorrect MasterDataItemRaceParamPositionCorrect { get; } =
        Get<MasterDataItemRaceParamPositionCorrect>();
    /// <summary>
    /// The last to be asked. A table added below this one leaves a search as it is wherever an
    /// earlier table fits; one put in between comes before all that follow it. Keep tables in this
    /// file: between the parts of a partial class, the order of the properties depends on the order
    /// in which the compiler gets the files.
    /// </summary>
    public MasterDataBodySkillEffect MasterDataBodySkillEffect { get; } = Get<MasterDataBodySkillEffect>();

    /// <summary>
    /// The same objects as the properties, so a change made through one way shows in the other.
    /// Filled once and never resized; what changes is the bodies inside the tables. Item is at 0,
    /// Text at 1 and ItemPartsParam at 2, provided Get gave all three. Two searches differ:
    /// WaitLoadLocalCache hands received rows to every table whose GetDataType() fits, whereas
    /// SaveCache saves the first such table only.
    /// </summary>
    private readonly MasterDataBase[] m_master_data;

    /// <summary>
    /// GetProperties doesn't promise an order, so the metadata token sorts: the compiler numbers
    /// properties as they are declared. DeclaredOnly leaves out what DataAsset declares, and the
    /// other flags leave out the static HoldInput and the private Received. GetValue runs the
    /// getter of each public property, also of IsLocalCacheLoading and HasFailed, whose bools
    /// OfType then drops, as it would a null. A public property added anywhere in this class thus
    /// has its getter called during construction and must be able to answer then; an indexer would
    /// make GetValue throw, as it is called without an index.
    /// </summary>
    public MasterDataCache() =>
        m_master_data = [
            .. typeof(MasterDataCache)
                .GetProperties(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
                .OrderBy(static property => property.MetadataToken)
                .Select(property => property.GetValue(this))
                .OfType<MasterDataBase>(),
        ];
}
