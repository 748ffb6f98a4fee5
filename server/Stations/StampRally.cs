using System.Text.Json;
using Tavrin.Protocol.Master;
using Tavrin.Server.Races;

namespace Tavrin.Server.Stations;

/// <summary>The first days of each month: races at stations of one region after the other fill stamp cards.</summary>
public sealed class StampRally(Request request)
{
    private const string Settings = "stations.stampRally.";

    private readonly Stations m_stations = request.Service<Stations>();

    public sealed record Card(int Number, int Region, int Stamps, SimpleItem Reward);

    public Window Month => request.Calendar.Window("month", request.Now);

    public long End => EndOf(request.Server, request.Now);

    public bool IsOpen => request.Now < End;

    public Window Period => Month with { End = End };

    public static long EndOf(GameServer server, long now) =>
        server.Calendar.Window("month", now).Start + server.Economy.Int(Settings + "days") * 86400L;

    public int Id => (int)Month.Number;

    public List<Card> Cards =>
        [
            .. request
                .Server.Economy.Rows(Settings + "cards")
                .Select((row, i) => new Card(i + 1, row.Int("region"), row.Int("stamps"), row.OneItem("reward"))),
        ];

    /// <summary>For the last card's last stamp.</summary>
    public SimpleItem Reward => Economy.ReadItem(request.Server.Economy.Value(Settings + "reward"));

    /// <summary>The picture behind the cards; another one each month.</summary>
    public string Place
    {
        get
        {
            JsonElement places = request.Server.Economy.Value(Settings + "places");
            return places[Id % places.GetArrayLength()].GetString()!;
        }
    }

    public RallyDocument Own => Of(request.UserId);

    public RallyDocument Of(long userId) =>
        request.Store.Find<RallyDocument>(userId, Month.Number)
        ?? new RallyDocument
        {
            Owner = userId,
            Id = Month.Number,
            Month = Month.Number,
        };

    /// <summary>The card that is being filled; nothing when all are full.</summary>
    public Card? Current(RallyDocument rally)
    {
        int before = 0;
        foreach (Card card in Cards)
        {
            before += card.Stamps;
            if (rally.Stamps.Count < before)
                return card;
        }
        return null;
    }

    /// <summary>What full cards owe the player. It is his from here on.</summary>
    public List<SimpleItem> Collect(RallyDocument rally)
    {
        List<Card> cards = Cards;
        int stamps = 0,
            full = cards.Count(card => (stamps += card.Stamps) <= rally.Stamps.Count);
        if (full <= rally.PaidCards)
            return [];
        List<SimpleItem> earned = [.. cards[rally.PaidCards..full].Select(static card => card.Reward)];
        if (full == cards.Count)
            earned.Add(Reward);
        rally.PaidCards = full;
        request.Store.Save(rally);
        return earned;
    }

    /// <summary>Whoever filled a card and didn't see it before the rally's end finds its reward among the gifts.</summary>
    public void PayOver()
    {
        foreach (RallyDocument rally in request.Store.All<RallyDocument>(request.UserId).Where(rally => !IsOpen || rally.Id != Id).ToList())
            request.Presents.Send("TEXT_ID_PRESENT_STAMP_RALLY", Collect(rally));
    }

    /// <summary>Stamps the card when a race was finished at a station that counts and has no stamp yet.</summary>
    public void Finish(StationDocument station, EntryDocument entry)
    {
        RallyDocument rally = Own;
        if (!IsOpen || !entry.HasFinished || rally.Stamps.Exists(stamp => stamp.StationId == station.Id) || Current(rally) is not { } card)
            return;
        if (PrefecturesOf(card).Contains(m_stations.PrefectureOf(station)) || Calls(station))
        {
            rally.Stamps.Add(
                new Stamp
                {
                    StationId = station.Id,
                    StationName = station.Name,
                    At = request.Now,
                }
            );
            request.Store.Save(rally);
        }
    }

    /// <summary>The station's keeper calls for guests: it counts for everybody, wherever it stands.</summary>
    public bool Calls(StationDocument station) => IsOpen && station.Host != 0 && Of(station.Host).IsAnnounced;

    /// <summary>The course of a station that wants to call for guests must have these.</summary>
    private List<(int Section, int Quantity)> OwnerSections =>
        [.. request.Server.Economy.Rows(Settings + "ownerSections").Select(row => (row.Int("section"), row.Int("quantity")))];

    public bool MayCall(Course course) =>
        OwnerSections.TrueForAll(one => course.sectionList.Count(section => section.itemId == one.Section) >= one.Quantity);

    /// <summary>An own station calls for guests until it moves, or until another race stands in front.</summary>
    public void Announce(bool isAnnounced)
    {
        RallyDocument rally = Own;
        if (rally.IsAnnounced == isAnnounced)
            return;
        rally.IsAnnounced = isAnnounced;
        request.Store.Save(rally);
    }

    /// <param name="at">The station at which the player is.</param>
    public SimpleStampRallyEvent Short(StationDocument? at = null)
    {
        RallyDocument rally = Own;
        StampWhere where = Where(Current(rally));
        if (at is not null && where.values.Length > 0 && Calls(at))
            where.values += $",{m_stations.PrefectureOf(at)}";
        return new SimpleStampRallyEvent
        {
            startTime = (uint)Month.Start,
            endTime = (uint)End,
            adFlagFinishedTime = rally.IsAnnounced ? End : 0,
            isNotEffectPlayStamp = rally.Stamps.Exists(stamp => !stamp.IsSeen),
            playedStationIds = [.. rally.Stamps.Select(stamp => stamp.StationId)],
            ownerWhere =
            [
                .. OwnerSections.Select(one => new StampWhere
                {
                    whereType = Definitions.UgcStampRally.UGC_STAMP_RALLY_WHERE_TYPE_SECTION,
                    values = one.Section.ToString(),
                    quantity = one.Quantity,
                }),
            ],
            currentWhere = [where],
        };
    }

    /// <param name="card">None when all are full: then no station counts any more.</param>
    public StampWhere Where(Card? card) =>
        new()
        {
            whereType = Definitions.UgcStampRally.UGC_STAMP_RALLY_WHERE_TYPE_PREFECTURE,
            values = string.Join(',', PrefecturesOf(card)),
            quantity = 1,
        };

    private IEnumerable<int> PrefecturesOf(Card? card) =>
        request.Server.Masters.Rows<UgcAreaMaster>().Where(area => area.ugcRegionId == card?.Region).Select(area => area.prefectureCode);
}
