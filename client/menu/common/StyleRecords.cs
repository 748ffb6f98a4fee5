using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

// What the style screens show.
public static partial class MenuUtility
{
    /// <summary>A body's style and how far its level can go.</summary>
    public sealed class StyleInfo
    {
        public bool IsUpper;
        public int MaxLv,
            LimitLv,
            OverLimitCount;
        public StyleMaster? Style;
    }

    /// <summary>Points of the parts that share an attribute with the style.</summary>
    public sealed class Synergy
    {
        public int Attribute,
            CollectPoint,
            Count;
    }

    public sealed class StyleBonusData
    {
        public int Level,
            RequirePoint;
        public string StyleEffect = "";
        public bool IsAchieve;

        /// <summary>However many points there are, this body can't reach it yet.</summary>
        public bool IsAboveLimit;
    }

    /// <summary>A combination of parts that earns points, with the parts that count for it.</summary>
    public sealed class StyleComboCoditionDetail
    {
        public string ComboCondition = "";
        public int AcquirePoint,
            Rank,
            PositionGroupId,
            Quantity;
        public List<ComboCoditionItem> Items = [];

        /// <summary>A machine was given to be looked at.</summary>
        public bool IsCheckedEquip;
        public bool IsAchieve => Items.Sum(item => item.Quantity) >= Quantity;

        public sealed class ComboCoditionItem
        {
            public ItemMaster? Item;

            /// <summary>0 not owned, 1 boxed, 2 owned, 3 on the machine.</summary>
            public int HasState;
            public int Quantity;
        }
    }

    public sealed class StylePointEarninigCondition
    {
        public List<StyleComboCoditionDetail?> ComboConditions = [];
        public List<Synergy> Synergys = [];
    }
}
