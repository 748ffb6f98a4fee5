/*
 * Sells stamina for items, with a daily limit for each offer. Start reads the offers from the
 * economy's rows, and the commands only look them up. Recovery checks the offer, the daily limit
 * and the room for stamina, and only then pays, counts the use and adds the stamina. Lineup,
 * recovery and badge read the same counter through Left, so they agree on what remains today.
 */
using Tavrin.Server.Missions;

namespace Tavrin.Server.Items;

/// <summary>Ways to regain stamina.</summary>
public sealed class StaminaCommands : CommandGroup, IBadges
{
    /// <summary>
    /// The recoveryType whose remaining uses light the badge.
    /// </summary>
    private const int Free = 4;

    /// <summary>
    /// Holds nothing about a player; Record builds a new object for each answer instead of filling
    /// these in.
    /// </summary>
    private List<StaminaLineup> m_offers = [];

    public override void Start() =>
        m_offers = [
            .. Server
                .Economy.Rows("stamina.lineup")
                .Select(row => new StaminaLineup
                {
                    recoveryId = row.Int("recoveryId"),
                    recoveryType = row.Int("recoveryType"),
                    recoveryAmount = row.Int("recoveryAmount"),
                    dailyLimitCount = row.Int("dailyLimitCount"),
                    consumeItem = row.OneItem("consumeItem"),
                }),
        ];

    [Command("stamina/lineup", Reads = true)]
    public ApiTavrinResponseStaminaLineup List(Request request) =>
        new() { staminaRecoveryList = [.. m_offers.Select(offer => Record(request, offer))] };

    [Command("stamina/recovery")]
    public ApiTavrinResponseStaminaRecovery Recover(Request request, ApiTavrinRequestStaminaRecovery body)
    {
        StaminaLineup? offer = m_offers.Find(offer => offer.recoveryId == body.recoveryId);
        // Has to come first, as everything below reads the offer.
        request.Require(offer is not null && body.quantity > 0, ErrorCode.GAME_STAMINA_RECOVER_INCORRECT_QUANTITY_SPECIFICATION);
        request.Require(Left(request, offer) >= body.quantity, ErrorCode.GAME_STAMINA_RECOVER_LIMIT_COUNT);
        int now = StaminaRules.Now(request.Player, request.Now);
        // For a quantity of one the next check would refuse the same case; this one gives a full
        // player his own error code.
        request.Require(now < StaminaRules.Most, ErrorCode.GAME_STAMINA_RECOVER_LIMIT_HAS_BEEN_REACHED);
        // The last unit must still have an effect, so all units but one have to leave stamina
        // below the maximum. If that were 100, a player at 40 could take two of 30, as 70 is below
        // it, but not three, as two already fill it. 1L makes the sum a long, which a huge
        // quantity can't overflow.
        request.Require(
            now + offer.recoveryAmount * (body.quantity - 1L) < StaminaRules.Most,
            ErrorCode.GAME_STAMINA_RECOVER_USELESS_MULTIPLE_RECOVERY
        );
        // Multiplied as a long, so a large quantity can't wrap round to a small price.
        request.Ledger.Pay(offer.consumeItem!.itemId, offer.consumeItem.quantity * (long)body.quantity, offer.consumeItem.rarity);
        request.Counters.Use(NameOf(offer), request.Today, body.quantity);
        StaminaRules.Add(request.Player, offer.recoveryAmount * body.quantity, request.Now);
        request.Store.Save(request.Player);
        return new ApiTavrinResponseStaminaRecovery { stamina = StaminaRules.Record(request.Player, request.Now) };
    }

    public IEnumerable<Badge> Badges(Request request)
    {
        if (m_offers.Exists(offer => offer.recoveryType == Free && Left(request, offer) > 0))
            yield return BadgeCommands.Mark(Definitions.Button.HOME_STAMINA, Definitions.Badge.RULE_AVAILABLE_FREE_STAMINA_RECOVERY);
    }

    private static StaminaLineup Record(Request request, StaminaLineup offer)
    {
        // Asks about the price of a single unit. In the status below the daily limit goes first: a
        // used-up offer shows the limit even when the player couldn't pay either.
        bool canPay = request.Ledger.Purse(offer.consumeItem!.itemId, offer.consumeItem.rarity) >= offer.consumeItem.quantity;
        return new StaminaLineup
        {
            recoveryId = offer.recoveryId,
            titleTextId = $"TEXT_ID_STAMINA_RECOVERY_NAME_{offer.recoveryId}",
            descriptionTextId = $"TEXT_ID_STAMINA_RECOVERY_DESCRIPTION_{offer.recoveryId}",
            recoveryType = offer.recoveryType,
            recoveryAmount = offer.recoveryAmount,
            status =
                Left(request, offer) <= 0 ? Definitions.UserStamina.RECOVERY_STATUS_NG_DAILY_LIMITED_OVER
                : canPay ? Definitions.UserStamina.RECOVERY_STATUS_OK
                : Definitions.UserStamina.RECOVERY_STATUS_NG_MISSING_CONSUME_ITEM,
            dailyUsedCount = (int)request.Counters.Used(NameOf(offer), request.Today),
            dailyLimitCount = offer.dailyLimitCount,
            consumeItem = offer.consumeItem,
        };
    }

    private static long Left(Request request, StaminaLineup offer) =>
        request.Counters.Left(NameOf(offer), offer.dailyLimitCount, request.Today);

    /// <summary>
    /// Key of the counter, "stamina:7" for offer 7. With another form, uses already counted today
    /// would no longer be found.
    /// </summary>
    private static string NameOf(StaminaLineup offer) => "stamina:" + offer.recoveryId;
}
