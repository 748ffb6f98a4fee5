/*
 * Lists the master-data tables and finds one by the type name it travels under. Each entry pairs a
 * row record from Tavrin.Protocol.Master with a device file name, and the type name is taken from
 * the record itself, so the two can't drift apart. A static array holds the entries in written
 * order; a dictionary built from that array once, during type initialization, answers the lookups.
 * A caller either walks the whole list or asks for one name, and gets the same MasterTable
 * instances both ways. Nothing here opens a file or reads a row.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Protocol;

/// <summary>One master-data table: the type name it travels under, its row record and its file on the device.</summary>
public sealed record MasterTable(string Type, string DeviceFile, Type Row);

/// <summary>
/// Adding a table takes one line in s_all; the list and the lookup both follow from it. Both are
/// filled by static initializers, so an error in an entry shows up at run time, when the class is
/// first used, and not when it is compiled.
/// </summary>
public static class MasterTables
{
    /// <summary>
    /// Hands out the array itself under a read-only type, not a copy, so reading it repeatedly
    /// allocates nothing and the order is that of the entries below.
    /// </summary>
    public static IReadOnlyList<MasterTable> All => s_all;

    /// <summary>
    /// An unknown name gives null, which the caller has to handle, while a null name throws
    /// ArgumentNullException from the dictionary. The match is exact, including case: "ItemMaster"
    /// finds its table, "itemmaster" and "Tavrin.Protocol.Master.ItemMaster" give null.
    /// </summary>
    public static MasterTable? Find(string type) => s_by_type.GetValueOrDefault(type);

    /// <summary>
    /// The record's bare class name, without namespace, becomes the table's Type:
    /// Of&lt;ItemMaster&gt; gives Type "ItemMaster" and Row typeof(ItemMaster). Renaming a row
    /// record therefore also changes the name its table is found and sent under, though the code
    /// still compiles.
    /// </summary>
    private static MasterTable Of<TRow>(string device_file) => new(typeof(TRow).Name, device_file, typeof(TRow));

    /// <summary>
    /// Must stay above s_by_type: static field initializers run from top to bottom, and the
    /// dictionary is made from this array. Placed below it, the array would still be null at that
    /// moment and ToDictionary would throw. Each record may appear once only, since its name serves
    /// as the key. The device file name is the only part written by hand; the compiler can't check
    /// it against the record beside it.
    /// </summary>
    private static readonly MasterTable[] s_all =
    [
        Of<AttributeMaster>("65b02dc4d16753f40859e24b0db54bbc"),
        Of<AttributeClassMaster>("f45a63f808755584090d3280e8b716a6"),
        Of<CombinationPointMaster>("0b6a0f3090b2e8e419a61132f102eb24"),
        Of<AwakeningExpMaster>("0b264731a174a2b42aaf5b0d976edf5d"),
        Of<AwakeningSkillMaster>("36d468f7e2475f54aa352c48916de96f"),
        Of<AwakeningSkillTriggerEffectMaster>("75bd45f746e2bc74f972ac2803f7aa94"),
        Of<AwakeningSkillTriggerMaster>("3b1c753f60a18884d9001db2989ac0c4"),
        Of<AwakeningSkillEffectMaster>("2ff3ac306e5b06843b0e8c3c6ba5bd1a"),
        Of<AwakeningStrengthenKitMaster>("7e2013554f3aeb84f8838b60bbc33fd1"),
        Of<AwakeningStrengthenKitLevelMaster>("42ecf2834b1f29c44acd114cc5892a0b"),
        Of<ItemAwakeningSoulParamMaster>("1cd860771a85d6b4b9f07bf0d373fd15"),
        Of<BodySkillMaster>("56167823e7cbc424a88dd8732ed68fb0"),
        Of<BodySkillEffectMaster>("d9be113f3d81fb447a96d9dab79a3d11"),
        Of<BgmMaster>("9b4edc26c658c2d4eaf37bfc1075a4c9"),
        Of<ButtonMaster>("37bb13ce81284f742a3ded20f153c2ba"),
        Of<ButtonLockMaster>("3535e296be97bfe4fb1f27714a6b1717"),
        Of<HomeInformationMaster>("3fca2f9db1d04c84c9a5eb71e42f6f22"),
        Of<CustomizeEffectMaster>("106c25b6a1b6e4c478c3fead2d802b11"),
        Of<CustomizeResetCardMaster>("bf83669ea4831fb428bde5f7c11efec2"),
        Of<CustomizeStrengthenMaster>("13e96e9724c110b47b618f34ad4d7256"),
        Of<CustomizeStrengthenLevelMaster>("3c05c1e3a5cc1ca4fbfaaee1dd482787"),
        Of<DressUpEffectMaster>("9f2c8f2c6d97a2e408749818f6d82bd5"),
        Of<DressUpLighteningMaster>("bbd604c2254ebc54ca0f4b0d2775d666"),
        Of<DiagnoseParametersMaster>("44af504e2b6f0984d8fcad097144684d"),
        Of<DiagnoseSituationMaster>("b9501d7504d7b7f4ab48dbf33d19f6f3"),
        Of<ItemMaster>("f912103eddb442040a83150697a495b6"),
        Of<ItemBodyParamMaster>("ccdfdc8cb1bc20c41b0a2f1dfc130698"),
        Of<ItemCategoryGroupMaster>("d60a4b9c6f196a14f9d3bb5445268ec9"),
        Of<ItemCourseParamMaster>("52e607fa200104348a22717bcc3e0076"),
        Of<ItemCourseGroupSectionMaster>("795e8681119f8c24480c528b8fa244ba"),
        Of<ItemEvolutionAvailableMaster>("2986764b135665143ae2ead96778fb68"),
        Of<ItemEvolutionAvailableSpecialMaster>("14375565966a67c48a199a7b340477f9"),
        Of<ItemEvolutionAvailableAdvancedMaster>("055a3dacf0e0f4c4e80264c92bd97c84"),
        Of<ItemEvolutionLevelMaster>("e9475d460d431784ca2260c50b5825cb"),
        Of<ItemEvolutionObtainPointMaster>("9260bc1937480cb4582c1953c14a5a9b"),
        Of<TextMaster>("486f98d638d12374abbc471106b98a94"),
        Of<ItemPartsParamMaster>("77ec3be4b08b81e4c8822c5824c50948"),
        Of<ItemPartsAwakeningParamMaster>("5be6e594fb299db4c97c373dc24139d0"),
        Of<ItemRaceParamMaster>("c69d19b9e5bee3d4299968a43cddc197"),
        Of<ItemRaceParamUnitsMaster>("43bdde5fde2a7f14cb1f61728e4ccb33"),
        Of<ItemRaceParamBasicMaster>("bec5e330ff670964e866d08dc4155c30"),
        Of<ItemRaceParamGroupMaster>("3d7f0357f28ac1d498f956c08ee76f95"),
        Of<ItemRaceParamBasicMachineRankMaster>("5aedc129916e5fe43b124c7d6a9f258c"),
        Of<ItemRaceParamBasicPartsRankMaster>("7f043510d3a1583478a175bee4e82ad7"),
        Of<ItemRaceParamMachineRankMaster>("35e0fb2d0316149429132972c7fa9877"),
        Of<ItemRaceParamPartsRankMaster>("8782e6069d92c1b46b1dcc0edff284e4"),
        Of<ItemRaceParamPositionCorrectMaster>("8e8b9913a4680e944833e46e32e6c757"),
        Of<SkillMaster>("2fbbf40ece46ac0468cb918c39385da1"),
        Of<ItemSortCategoryMaster>("67e400864c7c46e44915b2ad3dbf8a0c"),
        Of<ItemSortParamMaster>("76e49dd4210028d46a4382d7c8ab9b37"),
        Of<ItemToImageMaster>("772e217b8ef66774cb30a12aecf81463"),
        Of<ItemUserDisplayParamMaster>("59cbbd4b2b700bf459bc1215fc0435dd"),
        Of<ItemRarityRecycleEvolutionExpMaster>("1d2cdc8af6f6fef4b9d885390b65e593"),
        Of<ItemUnopenedContentsMaster>("606c4bf578a6e0948b7edfb24305871a"),
        Of<ItemUnopenedPartsParamMaster>("c726b97b2743c7343b802347d34f01ae"),
        Of<MachinePositionDependencyMaster>("19d02bbdbcfb17444b848c348472f2f5"),
        Of<MachinePositionProprietyMaster>("b8c9a21a3e2186e43a0774998e626f2c"),
        Of<PositionConditionMaster>("15f9f81cdf25e2f4b9696a3ebb3db605"),
        Of<SortConditionMaster>("f36ec186a1524c645a0396ca10a9078c"),
        Of<StyleMaster>("f03be239d9333794288ef56b7c712015"),
        Of<StyleCombinationMaster>("de96c0ea04e07474d8921c9859cc5b19"),
        Of<StyleEffectMaster>("3e8d99ab6c386ea448d1788b8ea065db"),
        Of<StyleLevelMaster>("2540ead5efbb57148a640f51e4b7f88c"),
        Of<RaceCourseParamMaster>("1db2cb5b26c1f964a8c17eee43a7a9c0"),
        Of<RaceCourseSimulatorParamMaster>("6069aa567d4ab6f409449fa8a79a70aa"),
        Of<RaceParamAwakingSkillTriggerMaster>("99e3030a8c0f55649b8a02850b07778bs"),
        Of<RaceWorldStageMaster>("c99dbd93427c8944cb70fd315475f8cc"),
        Of<RaceWorldStageLevelMaster>("ba33d756958729b4cb78789c3b93b92f"),
        Of<RaceWorldStageChallengeMaster>("a4e46fd5870c0a144ac833285a802927"),
        Of<RaceWorldMapChallengeMaster>("eee5f5d9b0c8d9545be0fddcdd0ccf47"),
        Of<RaceWorldStagePositionMaster>("c4e2d97b035840b48a1f15158987bae3"),
        Of<RaceWorldStageRouteMaster>("3e22a14586edf2b43a80c73ded502389"),
        Of<RaceWorldStageUnlockConditionMaster>("e6609044a4e1db2458163242ed98effe"),
        Of<TipsMaster>("a5612a0dc386167498fbe6baf8f64f6f"),
        Of<TutorialMaster>("603ccbba86528034dba1802b6c33bdd6"),
        Of<ReminderMaster>("80647370da38d4443a2a355d407d23dd"),
        Of<ShopSituationMaster>("081e1806d7b76bb4cb84c36ceffc2564"),
        Of<TraditionMaterialMaster>("92baadca2ffbc11449837352be9582ea"),
        Of<UserIconMaster>("7c9ce9875792f914d9a15c28e27cf716"),
        Of<UgcSymbolMaster>("d89e3d29e7e6dea4c8d2cadaea4ef7cf"),
        Of<UgcSymbolIconMaster>("f372370ec68735743986b32888fee2c4"),
        Of<UgcTagMaster>("7d238b37e326c1d42a7266785cd55321"),
        Of<UgcRegionMaster>("a49c1907c45d97441ba9f23e3e7ed912"),
        Of<UgcAreaMaster>("a43cd01bb26d76a4a8b9e3b28065127f"),
        Of<UgcPrefectureMaster>("ff3df3f1688fdd54ea459d03db72c8ec"),
        Of<UgcCityMaster>("1cf9716b102745a49bf2269d06185de1"),
        Of<UgcPrefectureLevelRewardMaster>("6e4c8e48e91cd6449ab7a44fcc15385e"),
        Of<UgcPropertyMaster>("4130115131528434380fb576885f668c"),
    ];

    /// <summary>
    /// ToDictionary throws on a repeated key, so two entries with the same Type, say a second
    /// Of&lt;ItemMaster&gt;, stop the class from initializing. The caller then sees a
    /// TypeInitializationException, and All fails along with Find. Only Type is compared; device
    /// file names play no part in the lookup.
    /// </summary>
    private static readonly Dictionary<string, MasterTable> s_by_type = s_all.ToDictionary(table => table.Type, StringComparer.Ordinal);
}
