namespace Tavrin.Client.GameData;

public sealed partial class MasterDataCache
{
    /// <summary>All tables; where several could answer, the first one does.</summary>
    private readonly MasterDataBase[] m_master_data =
    [
        Get<MasterDataItem>(),
        Get<MasterDataText>(),
        Get<MasterDataItemPartsParam>(),
        Get<MasterDataMachinePositionDependency>(),
        Get<MasterDataMachinePositionPropriety>(),
        Get<MasterDataItemSortCategory>(),
        Get<MasterDataItemSortParam>(),
        Get<MasterDataUnopenedPartsParam>(),
        Get<MasterDataShopSituation>(),
        Get<MasterDataDressupLightening>(),
        Get<MasterDataItemBodyParam>(),
        Get<MasterDataButton>(),
        Get<MasterDataReminder>(),
        Get<MasterDataDiagnoseParameter>(),
        Get<MasterDataDiagnoseSituation>(),
        Get<MasterDataUnopenedContents>(),
        Get<MasterDataTips>(),
        Get<MasterDataButtonLock>(),
        Get<MasterDataTutorial>(),
        Get<MasterDataCustomizeEffect>(),
        Get<MasterDataItemEvolutionLevel>(),
        Get<MasterDataItemCourseParam>(),
        Get<MasterDataItemRaceParam>(),
        Get<MasterDataItemRaceParamUnits>(),
        Get<MasterDataCustomizeStrengthenLevel>(),
        Get<MasterDataCustomizeStrengthen>(),
        Get<MasterDataRaceWorldMapChallenge>(),
        Get<MasterDataRaceWorldStage>(),
        Get<MasterDataRaceWorldStageLevel>(),
        Get<MasterDataRaceWorldStagePosition>(),
        Get<MasterDataRaceWorldStageRoute>(),
        Get<MasterDataRaceWorldStageUnlockCondition>(),
        Get<MasterDataItemCategoryGroup>(),
        Get<MasterDataRaceWorldStageChallenge>(),
        Get<MasterDataItemRaceParamMachineRank>(),
        Get<MasterDataDressUpEffect>(),
        Get<MasterDataSkill>(),
        Get<MasterDataItemEvolutionObtainPoint>(),
        Get<MasterDataCustomizeResetCard>(),
        Get<MasterDataItemRecycleEvolutionExp>(),
        Get<MasterDataHomeInformation>(),
        Get<MasterDataItemCourseGroupSection>(),
        Get<MasterDataItemRaceParamPartsRank>(),
        Get<MasterDataItemEvolutionAvailable>(),
        Get<MasterDataItemEvolutionAvailableSpecial>(),
        Get<MasterDataItemEvolutionAvailableAdvanced>(),
        Get<MasterDataBodySkill>(),
        Get<MasterDataTraditionMaterial>(),
        Get<MasterDataItemUserDisplayParam>(),
        Get<MasterDataAwakeningSkill>(),
        Get<MasterDataItemAwakeningSoulParam>(),
        Get<MasterDataAwakeningExp>(),
        Get<MasterDataAwakeningStrengthenKit>(),
        Get<MasterDataAwakeningStrengthenKitLevel>(),
        Get<MasterDataItemPartsAwakeningParam>(),
        Get<MasterDataAwakeningSkillTriggerEffect>(),
        Get<MasterDataAwakeningSkillTrigger>(),
        Get<MasterDataAwakeningSkillEffect>(),
        Get<MasterDataRaceCourseSimulatorParam>(),
        Get<MasterDataRaceParamAwakingSkillTrigger>(),
        Get<MasterDataRaceCourseParam>(),
        Get<MasterDataItemToImage>(),
        Get<MasterDataUgcCity>(),
        Get<MasterDataUgcPrefecture>(),
        Get<MasterDataUgcProperty>(),
        Get<MasterDataUgcSymbol>(),
        Get<MasterDataUgcSymbolIcon>(),
        Get<MasterDataBgm>(),
        Get<MasterDataUserIcon>(),
        Get<MasterDataUgcTag>(),
        Get<MasterDataUgcPrefectureLevelReward>(),
        Get<MasterDataUgcRegion>(),
        Get<MasterDataUgcArea>(),
        Get<MasterDataAttributeClass>(),
        Get<MasterDataAttribute>(),
        Get<MasterDataCombinationPoint>(),
        Get<MasterDataStyleCombination>(),
        Get<MasterDataStyleEffect>(),
        Get<MasterDataStyleLevel>(),
        Get<MasterDataStyle>(),
        Get<MasterDataPositionCondition>(),
        Get<MasterDataSortCondition>(),
        Get<MasterDataItemRaceParamBasicMachineRank>(),
        Get<MasterDataItemRaceParamBasic>(),
        Get<MasterDataItemRaceParamBasicPartsRank>(),
        Get<MasterDataItemRaceParamGroup>(),
        Get<MasterDataItemRaceParamPositionCorrect>(),
        Get<MasterDataBodySkillEffect>(),
    ];

    public MasterDataItem Item => (MasterDataItem)m_master_data[0];
    public MasterDataText Text => (MasterDataText)m_master_data[1];
    public MasterDataItemPartsParam ItemPartsParam => (MasterDataItemPartsParam)m_master_data[2];
    public MasterDataMachinePositionDependency MachinePositionDependency => (MasterDataMachinePositionDependency)m_master_data[3];
    public MasterDataMachinePositionPropriety MachinePositionPropriety => (MasterDataMachinePositionPropriety)m_master_data[4];
    public MasterDataItemSortCategory ItemSortCategory => (MasterDataItemSortCategory)m_master_data[5];
    public MasterDataItemSortParam ItemSortParam => (MasterDataItemSortParam)m_master_data[6];
    public MasterDataUnopenedPartsParam UnopenedPartsParam => (MasterDataUnopenedPartsParam)m_master_data[7];
    public MasterDataShopSituation ShopSituation => (MasterDataShopSituation)m_master_data[8];
    public MasterDataDressupLightening DressupLightening => (MasterDataDressupLightening)m_master_data[9];
    public MasterDataItemBodyParam ItemBodyParam => (MasterDataItemBodyParam)m_master_data[10];
    public MasterDataButton Button => (MasterDataButton)m_master_data[11];
    public MasterDataReminder Reminder => (MasterDataReminder)m_master_data[12];
    public MasterDataDiagnoseParameter DiagnoseParameter => (MasterDataDiagnoseParameter)m_master_data[13];
    public MasterDataDiagnoseSituation DiagnoseSituation => (MasterDataDiagnoseSituation)m_master_data[14];
    public MasterDataUnopenedContents UnopenedContents => (MasterDataUnopenedContents)m_master_data[15];
    public MasterDataTips Tips => (MasterDataTips)m_master_data[16];
    public MasterDataButtonLock ButtonLock => (MasterDataButtonLock)m_master_data[17];
    public MasterDataTutorial Tutorial => (MasterDataTutorial)m_master_data[18];
    public MasterDataCustomizeEffect CustomizeEffect => (MasterDataCustomizeEffect)m_master_data[19];
    public MasterDataItemEvolutionLevel ItemEvolutionLevel => (MasterDataItemEvolutionLevel)m_master_data[20];
    public MasterDataItemCourseParam ItemCourseParam => (MasterDataItemCourseParam)m_master_data[21];
    public MasterDataItemRaceParam ItemRaceParam => (MasterDataItemRaceParam)m_master_data[22];
    public MasterDataItemRaceParamUnits ItemRaceParamUnits => (MasterDataItemRaceParamUnits)m_master_data[23];
    public MasterDataCustomizeStrengthenLevel CustomizeStrengthenLevel => (MasterDataCustomizeStrengthenLevel)m_master_data[24];
    public MasterDataCustomizeStrengthen CustomizeStrengthen => (MasterDataCustomizeStrengthen)m_master_data[25];
    public MasterDataRaceWorldMapChallenge RaceWorldMapChallenge => (MasterDataRaceWorldMapChallenge)m_master_data[26];
    public MasterDataRaceWorldStage RaceWorldStage => (MasterDataRaceWorldStage)m_master_data[27];
    public MasterDataRaceWorldStageLevel RaceWorldStageLevel => (MasterDataRaceWorldStageLevel)m_master_data[28];
    public MasterDataRaceWorldStagePosition RaceWorldStagePosition => (MasterDataRaceWorldStagePosition)m_master_data[29];
    public MasterDataRaceWorldStageRoute RaceWorldStageRoute => (MasterDataRaceWorldStageRoute)m_master_data[30];
    public MasterDataRaceWorldStageUnlockCondition RaceWorldStageUnlockCondition =>
        (MasterDataRaceWorldStageUnlockCondition)m_master_data[31];
    public MasterDataItemCategoryGroup ItemCategoryGroup => (MasterDataItemCategoryGroup)m_master_data[32];
    public MasterDataRaceWorldStageChallenge RaceWorldStageChallenge => (MasterDataRaceWorldStageChallenge)m_master_data[33];
    public MasterDataItemRaceParamMachineRank ItemRaceParamMachineRank => (MasterDataItemRaceParamMachineRank)m_master_data[34];
    public MasterDataDressUpEffect DressUpEffect => (MasterDataDressUpEffect)m_master_data[35];
    public MasterDataSkill Skill => (MasterDataSkill)m_master_data[36];
    public MasterDataItemEvolutionObtainPoint ItemEvolutionObtainPoint => (MasterDataItemEvolutionObtainPoint)m_master_data[37];
    public MasterDataCustomizeResetCard CustomizeResetCard => (MasterDataCustomizeResetCard)m_master_data[38];
    public MasterDataItemRecycleEvolutionExp ItemRecycleEvolutionExp => (MasterDataItemRecycleEvolutionExp)m_master_data[39];
    public MasterDataHomeInformation HomeInformation => (MasterDataHomeInformation)m_master_data[40];
    public MasterDataItemCourseGroupSection ItemCourseGroupSection => (MasterDataItemCourseGroupSection)m_master_data[41];
    public MasterDataItemRaceParamPartsRank ItemRaceParamPartsRank => (MasterDataItemRaceParamPartsRank)m_master_data[42];
    public MasterDataItemEvolutionAvailable ItemEvolutionAvailable => (MasterDataItemEvolutionAvailable)m_master_data[43];
    public MasterDataItemEvolutionAvailableSpecial ItemEvolutionAvailableSpecial =>
        (MasterDataItemEvolutionAvailableSpecial)m_master_data[44];
    public MasterDataItemEvolutionAvailableAdvanced ItemEvolutionAvailableAdvanced =>
        (MasterDataItemEvolutionAvailableAdvanced)m_master_data[45];
    public MasterDataBodySkill BodySkill => (MasterDataBodySkill)m_master_data[46];
    public MasterDataTraditionMaterial TraditionMaterial => (MasterDataTraditionMaterial)m_master_data[47];
    public MasterDataItemUserDisplayParam MasterDataItemUserDisplayParam => (MasterDataItemUserDisplayParam)m_master_data[48];
    public MasterDataAwakeningSkill MasterDataAwakeningSkill => (MasterDataAwakeningSkill)m_master_data[49];
    public MasterDataItemAwakeningSoulParam MasterDataItemAwakeningSoulParam => (MasterDataItemAwakeningSoulParam)m_master_data[50];
    public MasterDataAwakeningExp MasterDataAwakeningExp => (MasterDataAwakeningExp)m_master_data[51];
    public MasterDataAwakeningStrengthenKit MasterDataAwakeningStrengthenKit => (MasterDataAwakeningStrengthenKit)m_master_data[52];
    public MasterDataAwakeningStrengthenKitLevel MasterDataAwakeningStrengthenKitLevel =>
        (MasterDataAwakeningStrengthenKitLevel)m_master_data[53];
    public MasterDataItemPartsAwakeningParam MasterDataItemPartsAwakeningParam => (MasterDataItemPartsAwakeningParam)m_master_data[54];
    public MasterDataAwakeningSkillTriggerEffect MasterDataAwakeningSkillTriggerEffect =>
        (MasterDataAwakeningSkillTriggerEffect)m_master_data[55];
    public MasterDataAwakeningSkillTrigger MasterDataAwakeningSkillTrigger => (MasterDataAwakeningSkillTrigger)m_master_data[56];
    public MasterDataAwakeningSkillEffect MasterDataAwakeningSkillEffect => (MasterDataAwakeningSkillEffect)m_master_data[57];
    public MasterDataRaceCourseSimulatorParam MasterDataRaceCourseSimulatorParam => (MasterDataRaceCourseSimulatorParam)m_master_data[58];
    public MasterDataRaceParamAwakingSkillTrigger MasterDataRaceParamAwakingSkillTrigger =>
        (MasterDataRaceParamAwakingSkillTrigger)m_master_data[59];
    public MasterDataRaceCourseParam MasterDataRaceCourseParam => (MasterDataRaceCourseParam)m_master_data[60];
    public MasterDataItemToImage MasterDataItemToImage => (MasterDataItemToImage)m_master_data[61];
    public MasterDataUgcCity MasterDataUgcCity => (MasterDataUgcCity)m_master_data[62];
    public MasterDataUgcPrefecture MasterDataUgcPrefecture => (MasterDataUgcPrefecture)m_master_data[63];
    public MasterDataUgcProperty MasterDataUgcProperty => (MasterDataUgcProperty)m_master_data[64];
    public MasterDataUgcSymbol MasterDataUgcSymbol => (MasterDataUgcSymbol)m_master_data[65];
    public MasterDataUgcSymbolIcon MasterDataUgcSymbolIcon => (MasterDataUgcSymbolIcon)m_master_data[66];
    public MasterDataBgm MasterDataBgm => (MasterDataBgm)m_master_data[67];
    public MasterDataUserIcon MasterDataUserIcon => (MasterDataUserIcon)m_master_data[68];
    public MasterDataUgcTag MasterDataUgcTag => (MasterDataUgcTag)m_master_data[69];
    public MasterDataUgcPrefectureLevelReward MasterDataUgcPrefectureLevelReward => (MasterDataUgcPrefectureLevelReward)m_master_data[70];
    public MasterDataUgcRegion MasterDataUgcRegion => (MasterDataUgcRegion)m_master_data[71];
    public MasterDataUgcArea MasterDataUgcArea => (MasterDataUgcArea)m_master_data[72];
    public MasterDataAttributeClass MasterDataAttributeClass => (MasterDataAttributeClass)m_master_data[73];
    public MasterDataAttribute MasterDataAttribute => (MasterDataAttribute)m_master_data[74];
    public MasterDataCombinationPoint MasterDataCombinationPoint => (MasterDataCombinationPoint)m_master_data[75];
    public MasterDataStyleCombination MasterDataStyleCombination => (MasterDataStyleCombination)m_master_data[76];
    public MasterDataStyleEffect MasterDataStyleEffect => (MasterDataStyleEffect)m_master_data[77];
    public MasterDataStyleLevel MasterDataStyleLevel => (MasterDataStyleLevel)m_master_data[78];
    public MasterDataStyle MasterDataStyle => (MasterDataStyle)m_master_data[79];
    public MasterDataPositionCondition MasterDataPositionCondition => (MasterDataPositionCondition)m_master_data[80];
    public MasterDataSortCondition MasterDataSortCondition => (MasterDataSortCondition)m_master_data[81];
    public MasterDataItemRaceParamBasicMachineRank MasterDataItemRaceParamBasicMachineRank =>
        (MasterDataItemRaceParamBasicMachineRank)m_master_data[82];
    public MasterDataItemRaceParamBasic MasterDataItemRaceParamBasic => (MasterDataItemRaceParamBasic)m_master_data[83];
    public MasterDataItemRaceParamBasicPartsRank MasterDataItemRaceParamBasicPartsRank =>
        (MasterDataItemRaceParamBasicPartsRank)m_master_data[84];
    public MasterDataItemRaceParamGroup MasterDataItemRaceParamGroup => (MasterDataItemRaceParamGroup)m_master_data[85];
    public MasterDataItemRaceParamPositionCorrect MasterDataItemRaceParamPositionCorrect =>
        (MasterDataItemRaceParamPositionCorrect)m_master_data[86];
    public MasterDataBodySkillEffect MasterDataBodySkillEffect => (MasterDataBodySkillEffect)m_master_data[87];
}
