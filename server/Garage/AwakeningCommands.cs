/*
 * Lets a player put skills into the places of a part and raise them level by level. Start reads
 * the skill prices once, and List and Awaken look them up by rank. Awaken checks the place and the
 * skill before it takes payment, then fills the place at level 1. Strengthen needs such a filled
 * place, adds up what the offered parts and items are worth through the PointsOf methods and
 * requires enough for one level. Both change the part's Awakening list and then save the part.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Garage;

/// <summary>Skills that wake in a part: learning one from a soul and raising it with souls and other parts.</summary>
public sealed class AwakeningCommands : CommandGroup
{
    private const int MaxLevel = Definitions.Awakening.MAX_LEVEL;
    private const int WildSoul = 807;

    /// <summary>Points for one level by the skill's rank, for levels below 4, below 7 and above.</summary>
    private static readonly int[][] s_points =
    [
        [200, 600, 1200],
        [400, 1200, 2400],
        [600, 1800, 3600],
    ];

    /// <summary>
    /// Cost of a skill beyond its soul, by rank; empty until Start has run. A rank without a row
    /// costs nothing more, as lookups fall back to an empty list.
    /// </summary>
    private Dictionary<int, List<SimpleItem>> m_prices = [];

    /// <summary>
    /// Each rank may stand in the table only once: ToDictionary throws on a repeated key, and the
    /// server then doesn't start.
    /// </summary>
    public override void Start() =>
        m_prices = Server.Economy.Rows("awakening.cost").ToDictionary(row => row.Int("skillRank"), row => row.Items("consumeItemList"));

    [Command("awakening/awakeningList", Reads = true)]
    public ApiTavrinResponseAwakeningAwakeningList List(Request request, ApiTavrinRequestAwakeningAwakeningList body)
    {
        int group = Param(request.Service<PartBox>().Get(body.instanceItemId))?.skillGroupId ?? 0;
        return new ApiTavrinResponseAwakeningAwakeningList
        {
            awakeningList =
            [
                .. Server
                    .Masters.Rows<AwakeningSkillMaster>()
                    .Where(skill => skill.skillGroupId == group)
                    .Select(skill => new Awakening
                    {
                        skillId = skill.skillId,
                        skillGroupId = skill.skillGroupId,
                        skillRank = skill.skillRank,
                        consumeItemList = m_prices.GetValueOrDefault(skill.skillRank, []),
                    }),
            ],
        };
    }

    /// <summary>Takes the skill's soul and its foil, whatever the request lists: only which skill and where is the player's
    /// choice.</summary>
    [Command("awakening/execute")]
    [Command("awakening/exec")]
    public ApiTavrinResponseAwakeningExecute Awaken(Request request, ApiTavrinRequestAwakeningExecute body)
    {
        PartDocument part = request.Service<PartBox>().Get(body.instanceItemId);
        AwakeningSkillMaster? skill = Server.Masters.Find<AwakeningSkillMaster>(body.skillId);
        ItemPartsAwakeningParamMaster? param = Param(part);
        // The next place opens when the one before it has a skill.
        request.Require(
            param is not null
                && body.slot >= 0
                && body.slot < param.skillSlotMax
                && (body.slot == 0 || part.Awakening.Exists(slot => slot.slot == body.slot - 1)),
            ErrorCode.GAME_AWAKENING_UNKNOWN_SLOT
        );
        request.Require(skill is not null && skill.skillGroupId == param.skillGroupId, ErrorCode.GAME_AWAKENING_SKILL_GROUP_NOT_MATCH);
        // The place to be filled counts too, so learning the skill that it already holds is
        // refused, while a different one replaces it below.
        request.Require(!part.Awakening.Exists(slot => slot.skillId == skill.skillId), ErrorCode.GAME_AWAKENING_DUPLICATE_SKILL);
        ItemAwakeningSoulParamMaster? soul = Server
            .Masters.Rows<ItemAwakeningSoulParamMaster>()
            .FirstOrDefault(soul => soul.skillId == skill.skillId);
        request.Require(soul is not null, ErrorCode.GAME_AWAKENING_SKILL_GROUP_NOT_MATCH);
        request.Ledger.Pay(soul.itemId, 1);
        request.Ledger.Pay(m_prices.GetValueOrDefault(skill.skillRank, []));
        AwakeningSkillSlot slot = new()
        {
            slot = body.slot,
            skillId = skill.skillId,
            skillLevel = 1,
        };
        // An old skill in this place is lost along with its level. Sorting afterwards keeps the
        // list in the order of the places.
        part.Awakening.RemoveAll(old => old.slot == body.slot);
        part.Awakening.Add(slot);
        part.Awakening.Sort((a, b) => a.slot.CompareTo(b.slot));
        request.Store.Save(part);
        request.Happenings.Raise("awakened", detail: part.ItemId, value: skill.skillId);
        return new ApiTavrinResponseAwakeningExecute { awakeningSkillSlot = slot };
    }

    [Command("awakening/strengthen")]
    public ApiTavrinResponseAwakeningStrengthen Strengthen(Request request, ApiTavrinRequestAwakeningStrengthen body)
    {
        PartBox box = request.Service<PartBox>();
        PartDocument part = box.Get(body.instanceItemId);
        AwakeningSkillSlot? slot = part.Awakening.Find(slot => slot.slot == body.slot);
        request.Require(slot is not null, ErrorCode.GAME_AWAKENING_STRENGTHEN_UNMODIFIED);
        request.Require(slot.skillLevel < MaxLevel, ErrorCode.GAME_AWAKENING_STRENGTHEN_EXCEEDED_POSSIBLE_LEVEL);
        int rank = Server.Masters.Find<AwakeningSkillMaster>(slot.skillId)?.skillRank ?? 1;
        // Rank picks the row and the present level the column: rank 2 at level 5 needs
        // s_points[1][1], which is 1200 points. A rank outside 1 to 3 is clamped to the nearest
        // row.
        int needed = s_points[Math.Clamp(rank, 1, s_points.Length) - 1][
            slot.skillLevel < 4 ? 0
            : slot.skillLevel < 7 ? 1
            : 2
        ];

        long points = 0;
        // Distinct keeps a part that is listed twice from counting twice.
        foreach (long id in body.consumeInstanceItemIdList.Distinct())
        {
            PartDocument used = box.Get(id);
            request.Require(used != part, ErrorCode.GAME_ITEM_UPDATE_PARAM_ERROR);
            points += PointsOf([.. used.Awakening.Select(skill => skill.skillId)], slot.skillId, needed);
            WorkshopCommands.UseUp(request, used, ErrorCode.GAME_ITEM_SALE_CAN_NOT_USES_ITEM);
        }
        // The kits stand in the request as well; the server takes its own number of them below.
        foreach (SimpleItem item in body.consumeItemList.Where(item => PointsOf(item.itemId, slot.skillId, needed) > 0))
        {
            request.Ledger.Pay([item]);
            // The product is widened to long first, so that a large quantity can't overflow an
            // int.
            points += (long)PointsOf(item.itemId, slot.skillId, needed) * item.quantity;
        }
        // Points above the need are not kept: 1500 given for 1200 still raise one level.
        request.Require(points >= needed, ErrorCode.GAME_AWAKENING_POINT_SHORTAGE);
        request.Ledger.Pay(
            Server
                .Masters.All<AwakeningStrengthenKitMaster>(slot.skillId)
                .Select(kit => new SimpleItem
                {
                    itemId = kit.itemId,
                    rarity = kit.rarity,
                    quantity =
                        kit.quantity
                        + (
                            Server
                                .Masters.All<AwakeningStrengthenKitLevelMaster>(kit.awakeningLevelId)
                                .FirstOrDefault(level => level.awakeningLevel == slot.skillLevel)
                                ?.addItemQuantity
                            ?? 0
                        ),
                })
        );
        // Raised only after the kits are paid, since their extra quantity is looked up by the
        // level being left.
        slot.skillLevel++;
        request.Store.Save(part);
        return new ApiTavrinResponseAwakeningStrengthen { awakeningSkillSlot = slot };
    }

    /// <summary>What a soul or a wrapped part is worth for a skill; 0 for anything else.</summary>
    private int PointsOf(int itemId, int skillId, int needed)
    {
        // A wrapped part is rated by the skills it is listed with; one without such a list counts
        // like a part that has no skills.
        if (ItemID.GetCategory(itemId) == Definitions.Item.CATEGORY_UNOPENED)
            return PointsOf(Server.Masters.Find<ItemUnopenedPartsParamMaster>(itemId)?.defaultSkillIdList ?? [], skillId, needed);
        if (Server.Masters.Find<ItemAwakeningSoulParamMaster>(itemId) is not { } soul)
            return 0;
        // A wild soul finds its worth at soulType + 2, so soulType 1 reads the exp of type 3. Any
        // other soul covers a whole level if it is of this very skill and otherwise gives the
        // fixed exp for a foreign one.
        return ItemID.GetSubCategory(itemId) == WildSoul ? Exp(soul.soulType + 2)
            : soul.skillId == skillId ? needed
            : Exp(Definitions.Awakening.NOT_MATCH_SKILL_SOUL);
    }

    /// <summary>
    /// One matching skill gives the full need, however many others there are. Without a match the
    /// skills add up: three foreign ones give three times the exp of NOT_MATCH_AWAKENED_PARTS.
    /// </summary>
    private int PointsOf(IReadOnlyCollection<int> skills, int skillId, int needed) =>
        skills.Count == 0 ? Exp(Definitions.Awakening.NOT_AWAKENED_PARTS)
        : skills.Contains(skillId) ? needed
        : skills.Count * Exp(Definitions.Awakening.NOT_MATCH_AWAKENED_PARTS);

    private int Exp(int type) => Server.Masters.Find<AwakeningExpMaster>(type)?.exp ?? 0;

    private ItemPartsAwakeningParamMaster? Param(PartDocument part) => Server.Masters.Find<ItemPartsAwakeningParamMaster>(part.ItemId);
}
