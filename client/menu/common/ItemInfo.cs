using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Records that screens hand to one another.
public static partial class MenuUtility
{
    /// <summary>An item on a menu screen: which, whose, and how its icon marks it.</summary>
    public sealed class ItemInfo(
        long instance_id,
        int item_id,
        int rarity,
        int pit,
        int awaked_rank,
        bool flag_check,
        IconParts.BanType ban = IconParts.BanType.Invalid
    )
    {
        public ItemInfo(int item_id, int rarity, bool flag_check, IconParts.BanType ban = IconParts.BanType.Invalid)
            : this(instance_id: 0, item_id, rarity, pit: -1, awaked_rank: 0, flag_check, ban) { }

        public int ItemId { get; set; } = item_id;
        public int Rarity { get; set; } = rarity;

        /// <summary>0 for items without instance.</summary>
        public long InstanceId { get; set; } = instance_id;

        /// <summary>The machine slot that uses the part; -1 for none.</summary>
        public int Pit { get; set; } = pit;
        public IconParts? Icon { get; set; }
        public bool FlagCheck { get; set; } = flag_check;
        public int Awakenedrank { get; set; } = awaked_rank;
        public IconParts.BanType Ban { get; set; } = ban;
        public bool IsRequire { get; set; }

        public void SetFlagCheck(bool flag)
        {
            if (Icon.IsAlive())
                Icon.IsChecked = flag;
            FlagCheck = flag;
        }
    }

    /// <summary>A machine kept to be compared with.</summary>
    public sealed class MachineDetailInfo
    {
        public MachineSetting? Setting { get; set; }
        public List<DiagnoseParameter>? ParameterList { get; set; }
        public string Name { get; set; } = "";
        public List<int>? PitList { get; set; }
        public bool FlagUseInstanceId { get; set; }
    }

    /// <summary>Where an evolution item can be won.</summary>
    public sealed class ObtainPointInfo
    {
        public int EvolutionAvailableType { get; set; }
        public int ItemId { get; set; }
        public List<ItemEvolutionObtainPointMaster>? ObtainPointList { get; set; }
    }
}
