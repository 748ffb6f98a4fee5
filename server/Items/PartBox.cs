/*
 * Finds and creates a player's single parts and converts them into the two shapes the client
 * knows: an item in a list and a part on a machine. Whether a part is in use isn't stored with it
 * but read from the positions of the player's machines. That set is built at the first question
 * and kept until MachinesChanged drops it, which Machines does after each save. IsBound adds the
 * part lent to the team, and code that removes parts asks it first.
 */
using Tavrin.Protocol.Master;
using Tavrin.Server.Teams;

namespace Tavrin.Server;

/// <summary>The player's unwrapped parts: finding them, making them, and how they look to the client.</summary>
public sealed class PartBox(Request request)
{
    /// <summary>Parts outside of the storages.</summary>
    public const int Most = Definitions.Item.MAX_QUANTITY_OF_INSTANCE_ITEM_QIV;

    private readonly Masters m_masters = request.Server.Masters;
    /// <summary>
    /// Null means not worked out yet, or outdated since a machine was saved.
    /// </summary>
    private HashSet<long>? m_used;

    /// <summary>Everything that isn't in a storage.</summary>
    public IEnumerable<PartDocument> Loose => request.Store.All<PartDocument>(request.UserId).Where(part => part.Storage == 0);

    /// <summary>The player's part of this number, or a refusal.</summary>
    public PartDocument Get(long id) =>
        request.Store.Find<PartDocument>(request.UserId, id) ?? throw new Refusal(ErrorCode.GAME_ITEM_NOT_FOUND);

    /// <summary>It sits on a machine.</summary>
    public bool IsUsed(PartDocument part) => Used.Contains(part.Id);

    /// <summary>It sits on a machine or is lent to the team, so it can't go anywhere.</summary>
    public bool IsBound(PartDocument part) => IsUsed(part) || request.Store.Find<MembershipDocument>(request.UserId)?.LentPart == part.Id;

    /// <summary>
    /// Negative numbers in the positions stand for "nothing here" and are no parts, so only
    /// positive ones are kept. One pass over the machines then serves all later questions, which
    /// matters when a whole list of parts is recorded.
    /// </summary>
    private HashSet<long> Used =>
        m_used ??= [
            .. request.Store.All<MachineDocument>(request.UserId).SelectMany(machine => machine.Positions.Values).Where(id => id > 0),
        ];

    /// <summary>Call it after a machine was changed.</summary>
    public void MachinesChanged() => m_used = null;

    public PartDocument Make(int itemId, int rarity, IReadOnlyList<int>? awakened = null)
    {
        // A rarity below 1 is raised to 1, for the current and the base value alike; 0 gives a
        // part with 1 and 1.
        PartDocument part = new()
        {
            Owner = request.UserId,
            Id = request.Store.NextId<PartDocument>(0, everywhere: true),
            ItemId = itemId,
            Rarity = Math.Max(1, rarity),
            BaseRarity = Math.Max(1, rarity),
            Since = request.Now,
        };
        // Only bodies with a skill of their own start with one, in slot 0; for other items the
        // pattern doesn't match and the list stays empty.
        if (m_masters.Find<ItemBodyParamMaster>(itemId) is { bodySkillId: > 0 } body)
            part.Skills.Add(new BodySkillSlot { slot = 0, bodySkillId = body.bodySkillId });
        // The slot is the count before the skill is added, so three skills get slots 0, 1 and 2 in
        // the order given. Null means none.
        foreach (int skill in awakened ?? [])
            part.Awakening.Add(
                new AwakeningSkillSlot
                {
                    slot = part.Awakening.Count,
                    skillId = skill,
                    skillLevel = 1,
                }
            );
        // Saved only now, so that the stored part includes its skills.
        request.Store.Save(part);
        return part;
    }

    /// <summary>
    /// The status joins the player's mark with the bit for being on a machine. That bit is worked
    /// out afresh here and never written into the part, so taking it off a machine needs no change
    /// to the part itself.
    /// </summary>
    public Item Record(PartDocument part) =>
        new()
        {
            itemId = part.ItemId,
            rarity = part.Rarity,
            instanceItemId = part.Id,
            status = part.Mark | (IsUsed(part) ? Definitions.Item.PARTS_STATUS_USES : 0),
            quantity = 1,
            obtainTime = part.Since,
            recyclePrice = m_masters.Find<ItemPartsParamMaster>(part.ItemId)?.recycleAddCoinQuantity ?? 0,
            baseRarity = part.BaseRarity,
            evolutionLevel = part.Evolution,
            dressUpList = part.DressUp,
            customizeList = part.Customize,
            bodySkillList = part.Skills,
            awakeningSkillList = part.Awakening,
            styleLevelOverLimitCount = part.OverLimit,
        };

    /// <summary>
    /// Customizing isn't included. Whoever calculates values looks it up separately by the instance
    /// number, as Machines.Values does.
    /// </summary>
    public static MachineParts OnMachine(PartDocument part) =>
        new()
        {
            partsId = part.ItemId,
            instanceId = part.Id,
            rarity = part.Rarity,
            dressUpList = part.DressUp,
            bodySkillList = part.Skills,
            awakeningSkillList = part.Awakening,
        };

    /// <summary>
    /// The same shape from an item record, for a lent body that isn't among the parts of the
    /// machine's owner. A field added to one of the two methods is needed in the other as well, or
    /// lent bodies would differ from own ones.
    /// </summary>
    public static MachineParts OnMachine(Item part) =>
        new()
        {
            partsId = part.itemId,
            instanceId = part.instanceItemId,
            rarity = part.rarity,
            dressUpList = part.dressUpList,
            bodySkillList = part.bodySkillList,
            awakeningSkillList = part.awakeningSkillList,
        };
}
