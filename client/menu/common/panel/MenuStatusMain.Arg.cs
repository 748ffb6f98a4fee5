/*
 * Holds everything the status panel can be told: where it stands, what it shows, what to compare
 * with and whom to notify. One constructor of Arg takes a machine, the other a single item, and
 * both end in SetupInfoType, which derives InfoType from what was given. An item outranks a
 * machine, so the machine can stay set while one of its parts is shown. The properties can be
 * changed later, but InfoType follows only when SetupInfoType is called again.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// What the panel is given.
public sealed partial class MenuStatusMain
{
    /// <summary>Where the panel stands: decides tabs, buttons and what a tap leads to.</summary>
    public enum SceneType
    {
        TuneUpMachine,
        TuneUpSelectParts,
        CustomizeParts,
        InventoryInfo,
        HoldIconInfo,
        RaceMachine,
        MachineDetail,
        OtherDetail,
        MachineLog,
        EntryMachineOld,
        EntryMachineNew,
        ProfileCard,
        WorkshopParts,
        InventryParts,
        GarageParts,
        InventryUnopend,
        RegistRentalBody,
        PvpRivalDetailOld,
        PvpRivalDetail,
        SectionAdvice,
        SectionAdviceWithClose,
        /// <summary>
        /// Equals the number of scenes above it, 21, as long as they keep counting up from 0. New
        /// scenes belong before it.
        /// </summary>
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// Result of SetupInfoType, which yields one of the four kinds or Invalid, never Num.
    /// </summary>
    public enum InfoType
    {
        Machine,
        Parts,
        UnopenedParts,
        Other,
        Num,
        Invalid = -1,
    }

    /// <summary>Whose things are shown.</summary>
    public enum UserType
    {
        Self,
        Other,
    }

    /// <summary>
    /// Num gives the number of tabs, 5, and Invalid stands outside them.
    /// </summary>
    public enum TabType
    {
        Parameter,
        Style,
        Parts,
        Customize,
        Etc,
        Num,
        Invalid = -1,
    }

    /// <summary>A machine, or one item; <see cref="InfoType"/> follows from what is given.</summary>
    public sealed class Arg
    {
        public SceneType SceneType { get; set; }
        /// <summary>
        /// The setter is private so that the value can't drift from the rules in SetupInfoType.
        /// After setting ItemInfo or MachineSetting, call that method.
        /// </summary>
        public InfoType InfoType { get; private set; } = InfoType.Invalid;

        /// <summary>Kept while one of its parts is shown.</summary>
        public MachineSetting? MachineSetting { get; set; }
        public MachineSetting? MachineSettingCompare { get; set; }

        /// <summary>Used in place of the player's own parts.</summary>
        public List<CustomizeInstance>? CustomizeInstance { get; set; }
        /// <summary>
        /// Taken from the machine's body in the machine constructor and left null by the item one.
        /// Setting MachineSetting later doesn't refresh it.
        /// </summary>
        public List<BodySkillSlot>? BodySkillSlotList { get; set; }
        public MenuUtility.ItemInfo? ItemInfo { get; set; }
        public MenuUtility.ItemInfo? ItemInfoCompare { get; set; }

        /// <summary>Accessories that count without being on the machine.</summary>
        public List<int>? AddParamItemIdList { get; set; }
        public List<MachineDressUp>? DressUpList { get; set; }
        public List<AwakeningSkillSlot>? AwakeningSkillList { get; set; }
        public List<RaceRegulationDetail>? RegulationDetails { get; set; }
        public List<RaceRegulationEffect>? RegulationEffects { get; set; }
        public List<MenuUtility.PartsUseCount>? PartsUseCounts { get; set; }
        public RectTransform? Parent { get; set; }
        public EventList OnClickedButtonTab { get; } = new();
        /// <summary>
        /// Raised by SetupInfoType on each call, even if the type came out the same. The call
        /// inside a constructor runs before anyone can have subscribed.
        /// </summary>
        public EventList OnChangedInfoType { get; } = new();

        /// <summary>The player wants to go where an evolution item can be had.</summary>
        public EventList<(MenuUtility.EvolutionAvailableItemObtainType type, int param1, int param2)> OnEvolutionItem { get; } = new();
        public EventList OnClosed { get; } = new();
        public List<CustomizeInstance>? CustomizeInstanceCompare { get; set; }
        public List<int>? AddParamItemIdListCompare { get; set; }
        public List<MachineDressUp>? DressUpListCompare { get; set; }
        /// <summary>
        /// At -1, UsableUdemaeLevel excludes no instance id but -1 itself.
        /// </summary>
        public long RentalBodyInstanceId { get; set; } = -1;
        public UserType UserType { get; set; }

        /// <summary>Ready-made rows of a rival's machine.</summary>
        public List<BasicParameterInfo>? PvpRivalBasicParamList { get; set; }
        public List<int>? AttachableRollerPosition { get; set; }
        public int AccesorySlotCount { get; set; }

        /// <summary>-1 = the player's part says it.</summary>
        public int StyleOverLimitCount { get; set; } = -1;
        public int StyleOverLimitCountCompare { get; set; } = -1;
        public bool IsHideStyleInfoOfParts { get; set; }

        /// <summary>The machine's name stands above the panel already.</summary>
        public bool IsMachineNamed { get; set; }

        /// <summary>
        /// Leaves ItemInfo null, so the type becomes Machine, or Invalid if the machine is null
        /// too.
        /// </summary>
        public Arg(
            SceneType scene_type,
            MachineSetting? machine_setting,
            MachineSetting? machine_setting_compare = null,
            RectTransform? parent = null
        )
        {
            SceneType = scene_type;
            MachineSetting = machine_setting;
            MachineSettingCompare = machine_setting_compare;
            Parent = parent;
            BodySkillSlotList = BodyOf(machine_setting)?.bodySkillList;
            SetupInfoType();
        }

        /// <summary>
        /// With a null item there is no machine to fall back on, and the type becomes Invalid.
        /// IsInvalidRentalBody builds on that for an empty rental slot.
        /// </summary>
        public Arg(
            SceneType scene_type,
            MenuUtility.ItemInfo? item_info,
            MenuUtility.ItemInfo? item_info_compare = null,
            RectTransform? parent = null
        )
        {
            SceneType = scene_type;
            ItemInfo = item_info;
            ItemInfoCompare = item_info_compare;
            Parent = parent;
            SetupInfoType();
        }

        /// <summary>A rental-body slot with nothing in it.</summary>
        internal bool IsInvalidRentalBody => InfoType == InfoType.Invalid && SceneType == SceneType.RegistRentalBody;
        internal bool IsAdvice => SceneType is SceneType.SectionAdvice or SceneType.SectionAdviceWithClose;

        /// <summary>A machine that is only looked at: its parts can't be opened.</summary>
        internal bool IsRaceMachine => SceneType is SceneType.RaceMachine or SceneType.ProfileCard;

        /// <summary>
        /// True for the player's own things, except for the rented body named by
        /// RentalBodyInstanceId.
        /// </summary>
        internal bool UsableUdemaeLevel(long instance_id) => UserType == UserType.Self && instance_id != RentalBodyInstanceId;

        /// <summary>
        /// Checks the item first and the machine second. Clearing ItemInfo and calling this again
        /// therefore leads from a part back to its machine.
        /// </summary>
        public void SetupInfoType()
        {
            InfoType =
                ItemInfo is { } item ? InfoTypeOf(item.ItemId)
                : MachineSetting is null ? InfoType.Invalid
                : InfoType.Machine;
            OnChangedInfoType.Invoke();
        }

        /// <summary>
        /// Parts and unopened parts keep their kind only if they have race parameters; everything
        /// else is Other.
        /// </summary>
        private static InfoType InfoTypeOf(int item_id)
        {
            if (ItemID.GetCategory(item_id) is not (CATEGORY_PARTS or CATEGORY_UNOPENED))
                return InfoType.Other;
            // The table is searched by part id, so an unopened item is converted first. A missing
            // table also ends in Other.
            if (MasterDataHolder.ItemRaceParam?.GetItemRaceParam(MenuUtility.ConvertUnopenedPartsIDtoPartsID(item_id)) is null)
                return InfoType.Other;
            return ItemID.GetCategory(item_id) == CATEGORY_PARTS ? InfoType.Parts : InfoType.UnopenedParts;
        }
    }

    /// <summary>
    /// Null if the machine, its list of parts, the body position or the part in it is missing, so
    /// callers need a single null check.
    /// </summary>
    internal static MachineParts? BodyOf(MachineSetting? machine) =>
        machine?.machinePartsSettingList?.Find(setting => setting.positionId == Definitions.PositionId.BODY)?.parts;
}
