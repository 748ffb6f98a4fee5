/*
 * Carries out three exchanges in which parts are used up to improve another: a body skill is
 * passed on with some chance, growth is moved over, or the limit of a style is raised. Each
 * command fetches its target through PartBox, checks the request against the master tables, uses
 * up the other parts through UseUp, and saves the target last. Only passing on can fail by chance,
 * and what was paid is then gone while the target stays as it was. Its event bonus comes from
 * Buffs, which the list command shows to the client too.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Garage;

/// <summary>What the workshop does with parts: passing body skills on, moving growth to another part, raising the limit of a
/// style.</summary>
public sealed class WorkshopCommands : CommandGroup
{
    /// <summary>
    /// The limit for the sum of what the target has and what one request adds.
    /// </summary>
    private const int MostOverLimit = 5;
    private const int HighestRarity = 7;

    /// <summary>Each of these notes makes a tradition likelier.</summary>
    private const int Notes = 80600100;

    [Command("tradition/buffEventList", Reads = true)]
    public ApiTavrinResponseTraditionBuffEventList Buffs(Request request, ApiTavrinRequestTraditionBuffEventList body) =>
        new() { buffEventList = Buffs(request) };

    /// <summary>The first weekend of a month.</summary>
    private static List<TraditionBuffEvent> Buffs(Request request)
    {
        // Two conditions must hold: the weekend is running now, and it began less than 7 x 86400 =
        // 604800 seconds after the month did. A weekend starting three days into the month
        // (259200) counts, the next one at ten days (864000) doesn't.
        Window weekend = request.Calendar.Window("weekend", request.Now);
        Window month = request.Calendar.Window("month", request.Now);
        bool open = weekend.Start <= request.Now && request.Now < weekend.End && weekend.Start - month.Start < 7 * 86400;
        // The value is a percentage of the normal rate, so 150 means half as much again. PassOn
        // takes 100 when this list is empty.
        return open ? [new TraditionBuffEvent { value = 150, closedTimestamp = weekend.End }] : [];
    }

    [Command("tradition/execute")]
    public ApiTavrinResponseTraditionExecute PassOn(Request request, ApiTavrinRequestTraditionExecute body)
    {
        PartBox box = request.Service<PartBox>();
        PartDocument target = box.Get(body.instanceItemId);
        BodySkillMaster? skill = Server.Masters.Find<BodySkillMaster>(body.bodySkillId);
        request.Require(
            ItemID.GetSubCategory(target.ItemId) == Definitions.Item.SUB_CATEGORY_PARTS_BODY,
            ErrorCode.GAME_TRADITION_INVALID_ITEM_CATEGORY
        );
        // The slot is checked before it decides below which rules apply and how much each consumed
        // thing is worth.
        request.Require(body.slot is >= 0 and <= Definitions.BodySkill.MAX_SLOT, ErrorCode.GAME_TRADITION_INVALID_SLOT);
        // Must stay ahead of the next checks, which read the skill.
        request.Require(skill is not null, ErrorCode.GAME_TRADITION_INVALID_BODY_SKILL);
        // A unique skill may only go into the main slot.
        request.Require(
            body.slot == Definitions.BodySkill.MAIN_SLOT || !skill.isUnique,
            ErrorCode.GAME_TRADITION_NOT_UNIQUE_BODY_SKILL_SLOT
        );
        // Looks through all slots of the target, so a skill it already has can't be added in a
        // second one.
        request.Require(!target.Skills.Exists(slot => slot.bodySkillId == skill.bodySkillId), ErrorCode.GAME_TRADITION_SET_SAME_BODY_SKILL);
        // The main skill can be passed on once.
        request.Require(
            body.slot != Definitions.BodySkill.MAIN_SLOT
                || !target.Skills.Exists(slot =>
                    slot.slot == body.slot && slot.status == Definitions.BodySkill.BODY_SKILL_STATUS_TRADITIONED
                ),
            ErrorCode.GAME_TRADITION_SET_SLOT
        );

        // Sums up percent before the event bonus. For the main slot a part gives 100 and a book
        // 10, for other slots 50 and 5: one part and three books for a side slot make 50 + 15 =
        // 65.
        long rate = 0;
        // A number sent twice counts once; the part could not be found again after its deletion
        // anyway.
        foreach (long id in body.consumeInstanceItemIdList.Distinct())
        {
            PartDocument part = box.Get(id);
            request.Require(part != target, ErrorCode.GAME_TRADITION_SAME_PARTS);
            // The skill must be in the main slot of the consumed part; having it in another slot
            // isn't enough.
            request.Require(
                part.Skills.Exists(slot => slot.slot == Definitions.BodySkill.MAIN_SLOT && slot.bodySkillId == skill.bodySkillId),
                ErrorCode.GAME_TRADITION_INVALID_BODY_SKILL
            );
            UseUp(request, part, ErrorCode.GAME_TRADITION_EQUIP_PARTS);
            rate += body.slot == Definitions.BodySkill.MAIN_SLOT ? 100 : 50;
        }
        foreach (SimpleItem book in body.consumeTraditionBookList)
        {
            // Only the book that belongs to this very skill is accepted.
            request.Require(book.itemId == skill.traditionItemId, ErrorCode.GAME_TRADITION_INVALID_BODY_SKILL);
            request.Require(book.quantity > 0, ErrorCode.GAME_TRADITION_INVALID_CONSUME_ITEM_QUANTITY);
            request.Ledger.Pay([book]);
            // The long factor keeps the product from overflowing an int for large quantities.
            rate += book.quantity * (body.slot == Definitions.BodySkill.MAIN_SLOT ? 10L : 5L);
        }
        // Stands before the notes are added, so that they can only raise a rate that parts or
        // books have begun and never make an attempt on their own.
        request.Require(rate > 0, ErrorCode.GAME_TRADITION_INVALID_CONSUME_ITEM_QUANTITY);
        foreach (SimpleItem notes in body.successRateUpItemList)
        {
            request.Require(notes.itemId == Notes, ErrorCode.GAME_TRADITION_INVALID_ITEM_CATEGORY);
            request.Require(notes.quantity > 0, ErrorCode.GAME_TRADITION_INVALID_CONSUME_ITEM_QUANTITY);
            request.Ledger.Pay([notes]);
            rate += (long)notes.quantity * Definitions.Tradition.RATE_UP_ITEM_ONE_SUCCESS_RATE;
        }
        // These materials depend on the skill's group alone and are due whatever the outcome,
        // since the chance is drawn later.
        request.Ledger.Pay(
            Server
                .Masters.Rows<TraditionMaterialMaster>()
                .Where(row => row.traditionMaterialGroupId == skill.traditionMaterialGroupId)
                .Select(row => new SimpleItem
                {
                    itemId = row.itemId,
                    rarity = row.rarity,
                    quantity = row.quantity,
                })
        );

        // Without an event the factor is 100, which leaves the rate as it is.
        int buff = Buffs(request).FirstOrDefault()?.value ?? 100;
        // Dividing by 100.0 keeps fractions: 65 with a bonus of 150 gives 97.5, and anything above
        // 100 is cut. The check below compares in tenths of a percent with one tenth to spare, so
        // here the client may have shown up to 976.
        double percent = Math.Min(100, rate * buff / 100.0);
        // The client shows the player a rate. If an event ended meanwhile, nothing may be used up for a worse one.
        request.Require(
            body.successRate <= percent * 10 + 1,
            body.buffValue > buff ? ErrorCode.GAME_TRADITION_INVALID_BUFF_VALUE : ErrorCode.GAME_TRADITION_INVALID_SUCCESS_RATE
        );

        // A missing slot is only created in memory here. It joins the target's skills on success;
        // after a failure it goes into the answer alone, and the target isn't saved.
        BodySkillSlot slot = target.Skills.Find(slot => slot.slot == body.slot) ?? new BodySkillSlot { slot = body.slot };
        bool success = request
            .Chance("tradition", target.Id, request.Counters.Use("tradition:" + target.Id, Counters.Ever))
            .Percent(percent);
        if (success)
        {
            slot.bodySkillId = skill.bodySkillId;
            slot.status = Definitions.BodySkill.BODY_SKILL_STATUS_TRADITIONED;
            // Taking the slot out first prevents a double entry when it was there before; for a
            // new slot the removal does nothing. Sorting then restores the order by slot.
            target.Skills.Remove(slot);
            target.Skills.Add(slot);
            target.Skills.Sort((a, b) => a.slot.CompareTo(b.slot));
            request.Store.Save(target);
        }
        return new ApiTavrinResponseTraditionExecute
        {
            result = success ? Definitions.Tradition.RESULT_SUCCESS : Definitions.Tradition.RESULT_FAILURE,
            bodySkillSlot = slot,
        };
    }

    /// <summary>The target keeps what it is and how it looks; everything it has grown comes from the source.</summary>
    [Command("transplant/execute")]
    public ApiTavrinResponseTransplantExecute Transplant(Request request, ApiTavrinRequestTransplantExecute body)
    {
        PartBox box = request.Service<PartBox>();
        PartDocument target = box.Get(body.instanceItemId);
        PartDocument source = box.Get(body.consumeInstanceItemId);
        request.Require(source != target, ErrorCode.GAME_TRANSPLANT_SAME_PARTS);
        // Group 0 means that the part can't take part in a transplant, so two parts without a
        // group don't count as matching.
        int group = GroupOf(target);
        request.Require(group > 0, ErrorCode.GAME_TRANSPLANT_NO_TRANSPLANT_GROUP_ID);
        request.Require(group == GroupOf(source), ErrorCode.GAME_TRANSPLANT_UNMATCHED_TRANSPLANT_GROUP_ID);
        // The source is deleted from the store first, but the object in memory still holds its
        // growth for the assignments below.
        UseUp(request, source, ErrorCode.GAME_TRANSPLANT_EQUIP_PARTS);
        target.Rarity = source.Rarity;
        target.BaseRarity = source.BaseRarity;
        target.Evolution = source.Evolution;
        target.OverLimit = source.OverLimit;
        // The lists themselves are handed over, not copied, which works because the source no
        // longer exists in the store.
        target.Customize = source.Customize;
        target.Skills = source.Skills;
        target.Awakening = source.Awakening;
        request.Store.Save(target);
        request.Happenings.Raise("transplanted");
        return new ApiTavrinResponseTransplantExecute();
    }

    [Command("style/overLimit")]
    public ApiTavrinResponseStyleOverLimit RaiseStyle(Request request, ApiTavrinRequestStyleOverLimit body)
    {
        PartBox box = request.Service<PartBox>();
        PartDocument target = box.Get(body.instanceItemId);
        request.Require(
            ItemID.GetSubCategory(target.ItemId) == Definitions.Item.SUB_CATEGORY_PARTS_BODY,
            ErrorCode.GAME_STYLE_NOT_SUB_CATEGORY_BODY
        );
        request.Require(
            RaceTables.Default.AttributeClass(RaceTables.Default.Attribute(target.ItemId))?.attributeClassId
                == Definitions.Style.UPPER_CLASS,
            ErrorCode.GAME_STYLE_NOT_UPPER_CLASS
        );
        // The target's full attribute is the key of the style, whereas the consumed parts are
        // compared by the last two digits of theirs.
        StyleMaster? style = Server.Masters.Find<StyleMaster>(AttributeOf(target));
        // Duplicates must go before the count, because each number left raises the limit by one.
        List<long> parts = [.. body.consumeInstanceItemIdList.Distinct()];
        request.Require(parts.Count > 0, ErrorCode.GAME_STYLE_INVALID_CONSUME_ITEM_COUNT);
        // Checked for the whole request before a part is used up: a target at 3 accepts two parts
        // and refuses three.
        request.Require(target.OverLimit + parts.Count <= MostOverLimit, ErrorCode.GAME_STYLE_EXCEED_MAX_OVER_LIMIT_COUNT);
        foreach (long id in parts)
        {
            PartDocument part = box.Get(id);
            request.Require(part != target, ErrorCode.GAME_STYLE_SAME_PARTS);
            request.Require(part.Rarity >= HighestRarity, ErrorCode.GAME_STYLE_NOT_RARITY_SEVEN);
            // Only the last two digits are compared with the style's main and two sub attributes,
            // so 203 counts as 3. If the target has no style, the first part is already refused.
            int attribute = AttributeOf(part) % 100;
            request.Require(
                style is not null
                    && (attribute == style.mainAttributeId || attribute == style.subAttributeId1 || attribute == style.subAttributeId2),
                ErrorCode.GAME_STYLE_NOT_MATCH_ATTRIBUTE
            );
            UseUp(request, part, ErrorCode.GAME_STYLE_EQUIP_PARTS);
        }
        target.OverLimit += parts.Count;
        request.Store.Save(target);
        return new ApiTavrinResponseStyleOverLimit();
    }

    /// <summary>Removes a part for good; never one that is driven or stored. About a favourite the player was asked before.</summary>
    internal static void UseUp(Request request, PartDocument part, int refusalInUse)
    {
        // The caller passes the refusal for a part that is on a machine or lent, so each command
        // reports its own error. A stored part is refused as if it didn't exist.
        request.Require(!request.Service<PartBox>().IsBound(part), refusalInUse);
        request.Require(part.Storage == 0, ErrorCode.GAME_ITEM_NOT_FOUND);
        request.Store.Delete(part);
    }

    /// <summary>
    /// An item without a master row gets 0, which Transplant treats as having no group.
    /// </summary>
    private int GroupOf(PartDocument part) => Server.Masters.Find<ItemPartsParamMaster>(part.ItemId)?.transplantGroupId ?? 0;

    private int AttributeOf(PartDocument part) => Server.Masters.Find<ItemPartsParamMaster>(part.ItemId)?.attribute ?? 0;
}
