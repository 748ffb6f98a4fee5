/*
 * Fills the slots of a part with effects by paid random tries, improves or removes them, and
 * raises their level up to a cap. Execute and ExecuteSeveral choose a row of CustomizeRules, check
 * the slot and leave paying and rolling to Try; Reset rolls for a filled slot in a loop of its
 * own. The strengthening commands pay by level and share Raise. The tutorial commands give an
 * effect and levels without payment, guarded by LessonPart and IsFirst. The effects live in the
 * Customize list of the PartDocument, which is saved after a change. Start has to run before Rules
 * is used.
 */
using Tavrin.Protocol.Master;
using Tavrin.Server.Missions;

namespace Tavrin.Server.Garage;

/// <summary>Effects in the slots of a part: putting them in, trying again, taking them out and raising their level.</summary>
public sealed class CustomizeCommands : CommandGroup, IBadges
{
    /// <summary>The last slot takes masterworks only and is left out when several slots are filled at once.</summary>
    private const int LastSlot = 6;

    /// <summary>More tries than this in one request are a mistake or mischief.</summary>
    private const int MostTries = 500;

    /// <summary>
    /// Null until Start runs, which needs Server to be set already. The rules are built at their
    /// first use and then shared by later requests.
    /// </summary>
    private Lazy<CustomizeRules> m_rules = null!;

    private CustomizeRules Rules => m_rules.Value;

    public override void Start() => m_rules = new Lazy<CustomizeRules>(() => new CustomizeRules(Server.Masters, Server.Economy));

    [Command("customize/customizeList", Reads = true)]
    public ApiTavrinResponseCustomizeCustomizeList List(Request request, ApiTavrinRequestCustomizeCustomizeList body) =>
        new()
        {
            customizeList = Rules.For(request.Service<PartBox>().Get(body.instanceItemId).ItemId, request.Player.Level),
            customizeEvent = CustomizeRules.Events(request),
            customizeWeightUpItemList = [Rules.WeightUp],
        };

    [Command("customize/customizeListByItemId", Reads = true)]
    public ApiTavrinResponseCustomizeCustomizeListByItemId ListOfPackage(
        Request request,
        ApiTavrinRequestCustomizeCustomizeListByItemId body
    )
    {
        // A package is looked up by what it contains; an item without such an entry stands for
        // itself.
        int partsId = Server.Masters.Find<ItemUnopenedContentsMaster>(body.itemId)?.contentsItemId ?? body.itemId;
        return new ApiTavrinResponseCustomizeCustomizeListByItemId
        {
            customizeList = Rules.For(partsId, request.Player.Level),
            customizeEvent = CustomizeRules.Events(request),
            customizeWeightUpItemList = [Rules.WeightUp],
        };
    }

    /// <summary>Who has customized before is told at home of the day on which the best result is likelier.</summary>
    public IEnumerable<Badge> Badges(Request request)
    {
        if (!request.Service<Tally>().HasCustomized)
            return [];
        return CustomizeRules
            .Events(request)
            .Select(static running =>
                BadgeCommands.Balloon(
                    Definitions.Button.FOOTER_MACHINE_SETTING,
                    Definitions.Badge.RULE_OPENED_CUSTOMIZE_EVENT,
                    "TEXT_ID_CUSTOMIZE_BALLOON_EVENT",
                    priority: 2,
                    until: running.closedTime - 1
                )
            );
    }

    /// <summary>What the client shows of the work, and the menu sound that goes with it. Only what worked has a before and an after.</summary>
    private static ExecuteCustomizeEffectData Look(PartDocument part, bool worked) =>
        new()
        {
            beforeEffectImage = worked ? $"Tune_{ItemID.GetSubCategory(part.ItemId)}_1" : "",
            afterEffectImage = worked ? $"Tune_{ItemID.GetSubCategory(part.ItemId)}_2" : "",
            effectSe = "51",
        };

    [Command("customize/execute")]
    public ApiTavrinResponseCustomizeExecute Execute(Request request, ApiTavrinRequestCustomizeExecute body)
    {
        PartDocument part = request.Service<PartBox>().Get(body.instanceItemId);
        CustomizeRules.Row row = Choose(request, part, body.customizeId);
        // A row with a LimitedSlot fits that slot alone, and one without (below 0) fits any but
        // slot 6.
        request.Require(row.LimitedSlot < 0 ? body.slot != LastSlot : body.slot == row.LimitedSlot, ErrorCode.GAME_CUSTOMIZE_LIMITED_SLOT);
        request.Require(IsOpen(part, body.slot), ErrorCode.GAME_CUSTOMIZE_ALREADY_USED_SLOT);
        (CustomizeSlot slot, int tries) = Try(request, part, row, body.slot, body.weightUpIds.Count > 0, body.retryFlag);
        return new ApiTavrinResponseCustomizeExecute
        {
            customizeSlot = slot,
            effect = Look(part, slot.result > 0),
            execCount = tries,
        };
    }

    [Command("customize/executeBulk")]
    public ApiTavrinResponseCustomizeExecuteBulk ExecuteSeveral(Request request, ApiTavrinRequestCustomizeExecuteBulk body)
    {
        PartDocument part = request.Service<PartBox>().Get(body.instanceItemId);
        CustomizeRules.Row row = Choose(request, part, body.customizeId);
        request.Require(row.LimitedSlot < 0 && body.slot is >= 0 and < LastSlot, ErrorCode.GAME_CUSTOMIZE_LIMITED_SLOT);
        // Goes round from the chosen slot: with slot 4 the order is 4, 5, 0, 1, 2, 3. Slots that
        // aren't open drop out before Take, so they don't use up the count. A count of 0 or less
        // leaves nothing and is refused.
        List<int> slots =
        [
            .. Enumerable
                .Range(0, LastSlot)
                .Select(i => (i + body.slot) % LastSlot)
                .Where(slot => IsOpen(part, slot))
                .Take(body.customizeCount),
        ];
        request.Require(slots.Count > 0, ErrorCode.GAME_CUSTOMIZE_EXEC_LIMIT);
        ApiTavrinResponseCustomizeExecuteBulk answer = new();
        foreach (int number in slots)
        {
            // The first slot goes to payment without this test. From the second on, a lack of
            // material ends the loop and keeps what was done so far.
            if (answer.execCount > 0 && !CanPay(request, row, body.weightUpSlots.Contains(number)))
                break;
            (CustomizeSlot slot, int tries) = Try(request, part, row, number, body.weightUpSlots.Contains(number), body.retryFlag);
            answer.execCount += tries;
            answer.customizeExecCountList.Add(new CustomizeExecCount { slot = number, execCount = tries });
            if (slot.result > 0)
                answer.customizeSlotList.Add(slot);
        }
        answer.effect = Look(part, answer.customizeSlotList.Count > 0);
        return answer;
    }

    /// <summary>A new result takes the old one's place only when it is better.</summary>
    [Command("customize/reset")]
    public ApiTavrinResponseCustomizeReset Reset(Request request, ApiTavrinRequestCustomizeReset body)
    {
        PartDocument part = request.Service<PartBox>().Get(body.instanceItemId);
        CustomizeSlot slot = Filled(part, body.slot, ErrorCode.GAME_CUSTOMIZE_RESET_SLOT_EMPTY);
        CustomizeRules.Row? row = Rules.Find(slot.customizeId);
        CustomizeResetCardMaster? card = Rules.Card(part.ItemId, Definitions.CustomizeCardResetType.RESET);
        request.Require(row is not null && card is not null, ErrorCode.GAME_CUSTOMIZE_RESET_SLOT_EMPTY);
        // Results are compared as numbers, so the highest resultId in the row is the best one, and
        // a slot that holds it has nothing to gain.
        int best = row.Weights.Max(weight => weight.resultId);
        request.Require(slot.result < best, ErrorCode.GAME_CUSTOMIZE_RESET_ALREADY_BEST_RESULT);
        bool weightUp = body.weightUpIds.Count > 0;
        Chance chance = Chance(request, part);
        int tries = 0;
        int before = slot.result;
        // Pays for each roll, also for one that brings nothing. With retryFlag it goes on until
        // the result rises, the tries reach 500, or the cards or weight-up items no longer
        // suffice: a slot at 1 that rolls 1, 1, 2 stops after three tries.
        do
        {
            request.Ledger.Pay(card.itemId, card.quantity, card.rarity);
            PayWeightUp(request, weightUp);
            slot.result = Math.Max(slot.result, CustomizeRules.Roll(request, row, weightUp, chance, isReset: true));
            tries++;
        } while (
            body.retryFlag
            && slot.result == before
            && tries < MostTries
            && request.Ledger.Held(card.itemId, card.rarity) >= card.quantity
            && CanPayWeightUp(request, weightUp)
        );
        // The slot is an element of part.Customize, so saving the part saves the new result.
        request.Store.Save(part);
        return new ApiTavrinResponseCustomizeReset
        {
            customizeSlot = slot,
            effect = Look(part, slot.result > before),
            execCount = tries,
        };
    }

    [Command("customize/delete")]
    public ApiTavrinResponseCustomizeDelete Delete(Request request, ApiTavrinRequestCustomizeDelete body)
    {
        PartDocument part = request.Service<PartBox>().Get(body.instanceItemId);
        CustomizeSlot slot = Filled(part, body.slot, ErrorCode.GAME_CUSTOMIZE_DELETE_SLOT_EMPTY);
        CustomizeResetCardMaster? card = Rules.Card(part.ItemId, Definitions.CustomizeCardResetType.DELETE);
        request.Require(card is not null, ErrorCode.GAME_CUSTOMIZE_DELETE_SLOT_EMPTY);
        request.Ledger.Pay(card.itemId, card.quantity, card.rarity);
        part.Customize.Remove(slot);
        request.Store.Save(part);
        return new ApiTavrinResponseCustomizeDelete();
    }

    [Command("customize/strengthen")]
    public ApiTavrinResponseCustomizeStrengthen Strengthen(Request request, ApiTavrinRequestCustomizeStrengthen body)
    {
        PartDocument part = request.Service<PartBox>().Get(body.instanceItemId);
        CustomizeSlot slot = Filled(part, body.slot, ErrorCode.GAME_CUSTOMIZE_STRENGTHEN_UNMODIFIED);
        request.Require(body.upLevel > 0, ErrorCode.GAME_CUSTOMIZE_STRENGTHEN_UNMODIFIED);
        // The request is held against the room that is left: at player level 30 a slot at 28 takes
        // 2 levels at most, and only 1 if the effect itself ends at 29.
        request.Require(
            body.upLevel <= Cap(request, slot) - slot.customizeLevel,
            ErrorCode.GAME_CUSTOMIZE_STRENGTHEN_EXCEEDED_POSSIBLE_LEVEL
        );
        // Priced from the old level, so it has to come before Raise, which changes customizeLevel.
        request.Ledger.Pay(Rules.Strengthening(slot.customizeId, slot.customizeLevel, slot.customizeLevel + body.upLevel));
        Raise(request, part, slot, body.upLevel);
        return new ApiTavrinResponseCustomizeStrengthen { customizeSlot = slot };
    }

    /// <summary>Levels for each slot in turn, as far as the material reaches.</summary>
    [Command("customize/strengthenBulk")]
    public ApiTavrinResponseCustomizeStrengthenBulk StrengthenSeveral(Request request, ApiTavrinRequestCustomizeStrengthenBulk body)
    {
        PartDocument part = request.Service<PartBox>().Get(body.instanceItemId);
        int raised = 0;
        foreach (CustomizeSlot slot in part.Customize.OrderBy(slot => slot.slot))
        {
            // The list is indexed by slot number, and a slot past its end gets 0. If a slot
            // already stands above its cap the result is negative, and the loop below doesn't run.
            int wanted = Math.Min(body.upLevelList.ElementAtOrDefault(slot.slot), Cap(request, slot) - slot.customizeLevel);
            int levels = 0;
            // Buys one level at a time, so that material for part of the wish still raises the
            // slot. customizeLevel stays as it is until Raise, so the levels bought are added to
            // find the next price: from level 3 with 2 bought, it is the step from 5 to 6. Held is
            // asked anew after each payment, which lets lower slots use material up before higher
            // ones. The pattern "is var price" matches whatever comes and just names the list.
            while (
                levels < wanted
                && Rules.Strengthening(slot.customizeId, slot.customizeLevel + levels, slot.customizeLevel + levels + 1) is var price
                && price.TrueForAll(item => request.Ledger.Held(item.itemId, item.rarity) >= item.quantity)
            )
            {
                request.Ledger.Pay(price);
                levels++;
            }
            if (levels > 0)
            {
                Raise(request, part, slot, levels);
                raised += levels;
            }
        }
        request.Require(raised > 0, ErrorCode.GAME_CUSTOMIZE_STRENGTHEN_UNMODIFIED);
        return new ApiTavrinResponseCustomizeStrengthenBulk { customizeSlotList = part.Customize };
    }

    /// <summary>The lesson's try always succeeds and costs nothing, once.</summary>
    [Command("tutorial/customizeExecute")]
    public ApiTavrinResponseTutorialCustomizeExecute LessonExecute(Request request, ApiTavrinRequestTutorialCustomizeExecute body)
    {
        PartDocument part = LessonPart(request, body.instanceItemId);
        CustomizeSlot? slot = part.Customize.Find(slot => slot.slot == body.slot);
        // A slot that is already filled is returned as it is, so a repeated request gets its
        // answer without a second gift.
        if (slot is null)
        {
            // IsOpen comes first because IsFirst counts a use by being asked; a slot that isn't
            // open thus doesn't spend the gift.
            request.Require(IsOpen(part, body.slot) && IsFirst(request, "lessonCustomize"), ErrorCode.GAME_CUSTOMIZE_ALREADY_USED_SLOT);
            slot = new CustomizeSlot
            {
                slot = body.slot,
                customizeId = Definitions.Tutorial.TUTORIAL_CUSTOMIZE_ID,
                result = 3,
                customizeLevel = 1,
            };
            part.Customize.Add(slot);
            request.Store.Save(part);
            request.Happenings.Raise("customized", detail: part.ItemId, value: slot.result);
        }
        End(request, Definitions.Tutorial.CUSTOMIZE, Definitions.Tutorial.CUSTOMIZE_INDUCTION);
        return new ApiTavrinResponseTutorialCustomizeExecute { customizeSlot = slot, effect = Look(part, slot.result > 0) };
    }

    [Command("tutorial/customizeStrengthen")]
    public ApiTavrinResponseTutorialCustomizeStrengthen LessonStrengthen(Request request, ApiTavrinRequestTutorialCustomizeStrengthen body)
    {
        PartDocument part = LessonPart(request, body.instanceItemId);
        CustomizeSlot slot = Filled(part, body.slot, ErrorCode.GAME_CUSTOMIZE_STRENGTHEN_UNMODIFIED);
        // Raises to the cap at once without payment: player level 12 and a slot at 1 give 11
        // levels if the effect reaches 12. A later call adds nothing and returns the slot as it
        // stands.
        if (IsFirst(request, "lessonStrengthen") && Cap(request, slot) - slot.customizeLevel is > 0 and var levels)
            Raise(request, part, slot, levels);
        End(request, Definitions.Tutorial.STRENGTHEN);
        return new ApiTavrinResponseTutorialCustomizeStrengthen { customizeSlot = slot };
    }

    /// <summary>What a lesson gives it gives once, however long a client leaves the lesson open.</summary>
    private static bool IsFirst(Request request, string gift) => request.Counters.Use(gift, Counters.Ever) == 1;

    private static void End(Request request, params int[] lessons)
    {
        if (request.Player.Lessons.RemoveAll(lessons.Contains) > 0)
            request.Store.Save(request.Player);
    }

    /// <summary>Free upgrades are for the lesson alone: it runs and the part is the one that it gave.</summary>
    private static PartDocument LessonPart(Request request, long id)
    {
        PartDocument part = request.Service<PartBox>().Get(id);
        bool runs = request.Player.Lessons.Exists(lesson =>
            lesson is Definitions.Tutorial.CUSTOMIZE or Definitions.Tutorial.CUSTOMIZE_INDUCTION or Definitions.Tutorial.STRENGTHEN
        );
        request.Require(runs && part.ItemId == Definitions.Tutorial.TUTORIAL_CUSTOMIZE_ITEM_ID, ErrorCode.GAME_CUSTOMIZE_REQUIRED_LEVEL);
        return part;
    }

    /// <summary>
    /// Finds the row for the player's choice and refuses it unless it belongs to the part's group
    /// and the player has reached RequiredLevel. Callers get a row that isn't null.
    /// </summary>
    private CustomizeRules.Row Choose(Request request, PartDocument part, int customizeId)
    {
        CustomizeRules.Row? row = Rules.Find(customizeId);
        request.Require(row is not null && row.Group == Rules.GroupOf(part.ItemId), ErrorCode.GAME_CUSTOMIZE_EXEC_LIMIT);
        request.Require(request.Player.Level >= row.RequiredLevel, ErrorCode.GAME_CUSTOMIZE_REQUIRED_LEVEL);
        return row;
    }

    /// <summary>
    /// Rarity sets the number of slots: rarity 3 opens 0, 1 and 2. Slot 6 therefore needs a rarity
    /// of 7 or more.
    /// </summary>
    private static bool IsOpen(PartDocument part, int slot) =>
        slot >= 0 && slot < part.Rarity && !part.Customize.Exists(filled => filled.slot == slot);

    /// <summary>
    /// Throws the caller's own refusal code for an empty slot, so callers use the result without a
    /// null check.
    /// </summary>
    private static CustomizeSlot Filled(PartDocument part, int slot, int refusal) =>
        part.Customize.Find(filled => filled.slot == slot) ?? throw new Refusal(refusal);

    /// <summary>
    /// Pays and rolls for one slot: once, or with retry until a result above 0, 500 tries or a lack
    /// of material. Results of 0, 0 and 2 mean three tries and three payments. Callers check
    /// beforehand that the slot is open, since a success is added to the list without another look.
    /// </summary>
    private (CustomizeSlot Slot, int Tries) Try(
        Request request,
        PartDocument part,
        CustomizeRules.Row row,
        int number,
        bool weightUp,
        bool retry
    )
    {
        // Taken once for all tries of this call, as making a Chance uses the part's counter.
        Chance chance = Chance(request, part);
        CustomizeSlot slot = new()
        {
            slot = number,
            customizeId = row.Id,
            customizeLevel = 1,
        };
        int tries = 0;
        do
        {
            request.Ledger.Pay(row.Price);
            PayWeightUp(request, weightUp);
            slot.result = CustomizeRules.Roll(request, row, weightUp, chance);
            tries++;
        } while (retry && slot.result == 0 && tries < MostTries && CanPay(request, row, weightUp));
        // Only a success fills the slot; after a failure it stays open, though the price has been
        // paid.
        if (slot.result > 0)
        {
            part.Customize.Add(slot);
            request.Store.Save(part);
        }
        // Raised once per call, whatever the number of tries, and for a failure too, with value 0.
        request.Happenings.Raise("customized", detail: part.ItemId, value: slot.result);
        return (slot, tries);
    }

    private bool CanPay(Request request, CustomizeRules.Row row, bool weightUp) =>
        row.Price.TrueForAll(item => request.Ledger.Held(item.itemId, item.rarity) >= item.quantity) && CanPayWeightUp(request, weightUp);

    /// <summary>
    /// The &amp;&amp; binds tighter than the ||: if no weight-up is wanted there is nothing to pay,
    /// and otherwise a missing consumeItem counts as not payable.
    /// </summary>
    private bool CanPayWeightUp(Request request, bool weightUp) =>
        !weightUp || Rules.WeightUp.consumeItem is { } item && request.Ledger.Held(item.itemId, item.rarity) >= item.quantity;

    private void PayWeightUp(Request request, bool weightUp)
    {
        if (weightUp)
            request.Ledger.Pay([Rules.WeightUp.consumeItem!]);
    }

    /// <summary>Every request for a part draws its own numbers, the same ones however often the server was restarted.</summary>
    private static Chance Chance(Request request, PartDocument part) =>
        request.Chance("customize", part.Id, request.Counters.Use("customize:" + part.Id, Counters.Ever));

    /// <summary>
    /// The lower of two limits: at player level 40, an effect whose highest level is 25 has a cap
    /// of 25.
    /// </summary>
    private int Cap(Request request, CustomizeSlot slot) => Math.Min(request.Player.Level, Rules.HighestLevel(slot.customizeId));

    /// <summary>
    /// Checks no cap and takes no payment; callers settle both. The level changes before the save
    /// and the happening, as both carry the new one.
    /// </summary>
    private static void Raise(Request request, PartDocument part, CustomizeSlot slot, int levels)
    {
        slot.customizeLevel += levels;
        request.Store.Save(part);
        request.Happenings.Raise("strengthened", levels, part.ItemId, slot.customizeLevel);
    }
}
