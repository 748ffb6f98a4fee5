/*
 * Serves the monthly stamp rally to the client: a summary, the page with the cards, a keeper's
 * call for guests and a badge while the rally runs. The rules and the saved state lie in
 * StampRally and its RallyDocument; the methods here ask that service and shape the answer. Home
 * pays full cards while the rally is open. What it hasn't paid by the end goes out as presents
 * through Login, and the PaidCards count that both ways share keeps a card from being paid twice.
 */
using Tavrin.Protocol.Master;
using Tavrin.Server.Missions;

namespace Tavrin.Server.Stations;

public sealed class StampRallyCommands : CommandGroup, IBadges
{
    [Command("ugc/stampRally/getStampRallyEvent", Reads = true)]
    public ApiTavrinResponseUgcStampRallyGetStampRallyEvent Short(Request request) =>
        new() { stampRally = request.Service<StampRally>() is { IsOpen: true } rally ? rally.Short() : null };

    /// <summary>Shows new stamps, and pays the cards that they filled.</summary>
    [Command("ugc/stampRally/home")]
    public ApiTavrinResponseUgcStampRallyHome Home(Request request, ApiTavrinRequestUgcStampRallyHome body)
    {
        StampRally rally = request.Service<StampRally>();
        request.Require(rally.IsOpen, ErrorCode.GAME_UGC_STAMP_RALLY_UNOPENED_CAMPAIGN);
        // For a player without a stamp this month this is a new document that isn't in the store
        // yet. It must be the same object down to the end, as Collect and the marking of seen
        // stamps both change and save it.
        RallyDocument own = rally.Own;
        List<StampRally.Card> cards = rally.Cards;
        // Collect moves PaidCards on and saves before Give books the items below, so opening the
        // page again yields an empty list here. When the last card is full, the list also holds
        // the reward for the whole rally.
        List<SimpleItem> earned = rally.Collect(own);
        List<StampCard> records = [];
        int first = 0,
            full = 0,
            fresh = 0; // the card with stamps to show: also when they have filled it
        foreach (StampRally.Card card in cards)
        {
            // The stamps are one list across all cards, so a card's share begins where the sizes
            // of the cards before it end. With cards of 3 and 5 stamps and 4 earned, the first
            // takes 3 and the second 1.
            List<Stamp> stamps = [.. own.Stamps.Skip(first).Take(card.Stamps)];
            first += card.Stamps;
            // Card numbers start at 1, so 0 means that none was found yet, and the first card with
            // an unseen stamp wins. If the third stamp fills a card of 3 and is unseen, this gives
            // card 1, while Current already returns card 2.
            if (fresh == 0 && stamps.Exists(static stamp => !stamp.IsSeen))
                fresh = card.Number;
            full += stamps.Count == card.Stamps ? 1 : 0;
            records.Add(
                new StampCard
                {
                    stampCardId = card.Number,
                    title = Server.Masters.Find<UgcRegionMaster>(card.Region)?.regionName ?? "",
                    clearCount = card.Stamps,
                    reward = card.Reward,
                    guestWhereList = [rally.Where(card)],
                    achievedStampList =
                    [
                        .. stamps.Select(
                            (stamp, i) =>
                                new StampData
                                {
                                    stampNum = i + 1,
                                    achievedTIme = (uint)stamp.At,
                                    achievedStationName = stamp.StationName,
                                    isEffectPlay = stamp.IsSeen,
                                    achievedStationId = stamp.StationId,
                                }
                        ),
                    ],
                }
            );
        }
        // This has to wait until the records are built, since they copy IsSeen into isEffectPlay.
        // Marked earlier, new stamps would go out as already seen and fresh would stay 0.
        if (own.Stamps.Exists(static stamp => !stamp.IsSeen))
        {
            own.Stamps.ForEach(static stamp => stamp.IsSeen = true);
            request.Store.Save(own);
        }
        return new ApiTavrinResponseUgcStampRallyHome
        {
            stampRally = new Protocol.Records.StampRally
            {
                campaignId = rally.Id,
                campaignName = "Once around the map",
                backImage = rally.Place,
                startTime = rally.Month.Start,
                endTime = rally.End,
                achievedStampCount = own.Stamps.Count,
                totalStampCount = cards.Sum(card => card.Stamps),
                achievedStampCardCount = full,
                totalStampCardCount = cards.Count,
                currentStampCardId = fresh > 0 ? fresh : (rally.Current(own) ?? cards[^1]).Number,
                stampCardList = records,
                reward = rally.Reward,
            },
            addItemList = request.Ledger.Give(earned),
        };
    }

    /// <summary>An announced station counts for everybody, wherever it stands. The race that guests see first stands behind the flag.</summary>
    [Command("ugc/stampRally/setUpAdFlag")]
    public ApiTavrinResponseUgcStampRallySetUpAdFlag Announce(Request request)
    {
        StampRally rally = request.Service<StampRally>();
        request.Require(rally.IsOpen, ErrorCode.GAME_UGC_STAMP_RALLY_UNOPENED_CAMPAIGN);
        Stations stations = request.Service<Stations>();
        StationDocument station = stations.Own(stations.Traveller.StationId, ErrorCode.GAME_UGC_STAMP_RALLY_HAS_NOT_STATION);
        // A station without a shown race is refused in the same way as one whose course has too
        // few of the required sections.
        request.Require(
            station.ShownRace is { } shown && rally.MayCall(shown.Course),
            ErrorCode.GAME_UGC_STAMP_RALLY_UN_MATCH_STAMP_RALLY_REGULATION
        );
        // The flag is kept in this month's rally document, so it lapses by itself when the next
        // month brings a new one.
        rally.Announce(true);
        return new ApiTavrinResponseUgcStampRallySetUpAdFlag { result = true };
    }

    public override void Login(Request request, bool newDay)
    {
        // PayOver takes the rallies of other months, and this month's once it has closed, so a
        // player who comes back after months still gets what is owed.
        if (newDay)
            request.Service<StampRally>().PayOver();
    }

    public IEnumerable<Badge> Badges(Request request)
    {
        StampRally rally = request.Service<StampRally>();
        if (rally.IsOpen)
        {
            // The month's number is the value of the mark, so the rally of the next month gives a
            // different one.
            Badge badge = BadgeCommands.Mark(Definitions.Button.FOOTER_GREAT_PRIZE_UGC, Definitions.Badge.UGC_STAMP_RALLY_OPENED, rally.Id);
            badge.openedTime = (uint)rally.Month.Start;
            badge.closedTime = (uint)rally.End;
            yield return badge;
        }
    }
}
