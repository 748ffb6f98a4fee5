using Tavrin.Protocol.Master;

namespace Tavrin.Server.Stations;

/// <summary>At weekends the official stations hold a tournament. A racer starts for one prefecture, at the stations of its
/// region.</summary>
public sealed class TournamentCommands : CommandGroup
{
    /// <summary>Entries begin a day before the first race and end half a day before the last.</summary>
    private const int Ahead = 86400,
        LastEntry = 43200;

    [Command("ugc/tournament/info", Reads = true)]
    public ApiTavrinResponseUgcTournamentInfo Info(Request request)
    {
        Window weekend = Server.Stations.Tournament(request.Now);
        return new ApiTavrinResponseUgcTournamentInfo
        {
            tournament =
                request.Now < weekend.Start - Ahead
                    ? []
                    :
                    [
                        new UgcTournament
                        {
                            ugcTournamentAreaGroupId = WorldStations.TournamentAreas,
                            ugcAreaId = AreaOf(request.Service<Stations>().Traveller, weekend),
                            entryClosedAt = (int)(weekend.End - LastEntry),
                        },
                    ],
        };
    }

    [Command("ugc/tournament/entry")]
    public ApiTavrinResponseUgcTournamentEntry Enter(Request request, ApiTavrinRequestUgcTournamentEntry body)
    {
        Window weekend = Server.Stations.Tournament(request.Now);
        bool isOpen = request.Now >= weekend.Start - Ahead && request.Now < weekend.End - LastEntry;
        request.Require(isOpen, ErrorCode.GAME_UGC_TOURNAMENT_NOT_OPEN);
        request.Require(AreaOf(request.Service<Stations>().Traveller, weekend) == 0, ErrorCode.GAME_UGC_TOURNAMENT_ENTERED);
        request.Require(Server.Masters.Find<UgcAreaMaster>(body.ugcAreaId) is not null, ErrorCode.GAME_UGC_TOURNAMENT_INVALID_AREA);
        TravellerDocument traveller = request.Service<Stations>().Traveller;
        traveller.Tournament = weekend.Number;
        traveller.TournamentArea = body.ugcAreaId;
        request.Store.Save(traveller);
        List<SimpleItem> gift = Server.Economy.Items("stations.tournamentGift");
        foreach (SimpleItem item in gift)
            request.Ledger.Give(item.itemId, item.quantity, item.rarity);
        return new ApiTavrinResponseUgcTournamentEntry { addItemList = gift };
    }

    /// <summary>When a player can do something about it: enter it, or race once he has.</summary>
    public static Window ToDo(Request request)
    {
        Window weekend = request.Server.Stations.Tournament(request.Now);
        return AreaOf(request.Service<Stations>().Traveller, weekend) > 0
            ? weekend
            : weekend with
            {
                Start = weekend.Start - Ahead,
                End = weekend.End - LastEntry,
            };
    }

    /// <summary>Where the official station of the player's region stands; 0 as long as he hasn't entered.</summary>
    public static int PlaceOf(Request request)
    {
        Masters masters = request.Server.Masters;
        int area = AreaOf(request.Service<Stations>().Traveller, request.Server.Stations.Tournament(request.Now));
        return masters.Find<UgcAreaMaster>(area) is { } own
            ? masters
                .Rows<UgcSymbolMaster>()
                .FirstOrDefault(place =>
                    place.symbolType == Definitions.Ugc.SYMBOL_TYPE_OFFICIAL && place.prefectureCode == own.prefectureCode
                )
                ?.symbolId
                ?? 0
            : 0;
    }

    /// <summary>The prefecture that a player starts for; 0 for none.</summary>
    public static int AreaOf(TravellerDocument traveller, Window weekend) =>
        traveller.Tournament == weekend.Number ? traveller.TournamentArea : 0;

    /// <summary>The people have all entered when the races begin.</summary>
    public static int AreaOf(Person person, Request request) =>
        request.Now >= request.Server.Stations.Tournament(request.Now).Start ? person.Area : 0;

    /// <summary>Whether a run counts: everywhere but in a tournament, and there for guests who see it.</summary>
    public static bool Counts(Request request, StationDocument station, StationEvent timed) =>
        IsSeen(request, station, timed) && (station.Host != request.UserId || request.Service<Stations>().World.AreasOf(timed) == 0);

    /// <summary>A tournament is there for those who entered for the station's region, and for its keeper. To others the race is as always,
    /// and so is its price.</summary>
    public static bool IsSeen(Request request, StationDocument station, StationEvent timed)
    {
        WorldStations world = request.Service<Stations>().World;
        if (world.AreasOf(timed) == 0 || station.Host == request.UserId)
            return true;
        return StartersAt(station, request.Server.Masters)
            .Contains(AreaOf(request.Service<Stations>().Traveller, world.Tournament(timed.Start)));
    }

    /// <summary>The areas whose racers start at a station: those of its region.</summary>
    public static HashSet<int> StartersAt(StationDocument station, Masters masters)
    {
        int prefecture = masters.Find<UgcSymbolMaster>(station.SymbolId)?.prefectureCode ?? 0;
        List<UgcAreaMaster> areas = [.. masters.Rows<UgcAreaMaster>()];
        return
        [
            .. areas
                .Where(area => areas.Exists(own => own.prefectureCode == prefecture && own.ugcAreaGroupId == area.ugcAreaGroupId))
                .Select(static area => area.ugcAreaId),
        ];
    }
}
