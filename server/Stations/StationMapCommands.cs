/*
 * Answers the client's requests about the station map and keeps the player's favourites, home
 * station and prefecture levels. The lists by kind and by tag pick stations from the Stations
 * service and leave the cutting to Page, which answers with symbol ids. Favourites lie in the
 * player's TravellerDocument and the home station in the player's own document: Settle takes a
 * home from among the favourites, and Forget clears both, so the two have to be changed together.
 * Prefectures looks like a query, but it pays out rewards for new levels and saves.
 */
using Tavrin.Protocol.Master;
using Tavrin.Server.Races;

namespace Tavrin.Server.Stations;

/// <summary>The map of stations: what stands on it, lists to search in, favourites, and how far the player is in each prefecture.</summary>
public sealed class StationMapCommands : CommandGroup
{
    /// <summary>
    /// Page cuts a list to 100 stations before it turns pages, so at 20 a page there are five full
    /// pages at most. The 100 also limits how many ids ListIds and MapCourses look up in one
    /// request.
    /// </summary>
    private const int PageLength = 20,
        MostListed = 100;

    /// <summary>Lists of the client: each asks for its own kind.</summary>
    private enum Kind
    {
        /// <summary>
        /// The client's number is cast straight to this enum, so the values must stay as they are.
        /// A number that isn't here gets an empty list, not an error.
        /// </summary>
        New = 1,
        Popular = 2,
        Busy = 3,
        Official = 4,
        Events = 5,
    }

    [Command("ugc/station/list/kind", Reads = true)]
    public ApiTavrinResponseUgcStationListByKind List(Request request, ApiTavrinRequestUgcStationListByKind body)
    {
        Stations stations = request.Service<Stations>();
        // Popular adds up the likes of a station's races. Busy mixes two scales: a station of the
        // people gets its visits times a share drawn from the world's seed, the station and the
        // day, while a player's gets 3 + level, so 8 at level 5. Events begins with pairs of
        // station and event, and Distinct keeps a station with two open events from being listed
        // twice.
        IEnumerable<StationDocument> found = (Kind)body.kind switch
        {
            Kind.New => stations.All.OrderByDescending(station => station.Since),
            Kind.Popular => stations.All.OrderByDescending(station => station.Races.Sum(race => stations.Counts(station, race).Likes)),
            Kind.Busy => stations.All.OrderByDescending(station =>
                station.Host == 0
                    ? stations.World.Visits(station) * new Chance(Server.WorldSeed, "busy", station.Id, request.Day).Part()
                    : 3 + station.Level
            ),
            Kind.Official => stations.All.Where(station =>
                Server.Masters.Find<UgcSymbolMaster>(station.SymbolId)?.symbolType == Definitions.Ugc.SYMBOL_TYPE_OFFICIAL
            ),
            Kind.Events => stations
                .All.SelectMany(station => station.Races.Select(race => (station, timed: stations.EventOf(station, race))))
                .Where(found => found.timed?.IsOpen(request.Now) == true && TournamentCommands.IsSeen(request, found.station, found.timed))
                .OrderByDescending(found => found.timed!.Start)
                .Select(found => found.station)
                .Distinct(),
            _ => [],
        };
        return new ApiTavrinResponseUgcStationListByKind { symbolIdList = Page(found, body.offset, body.limit) };
    }

    /// <summary>
    /// A station has to carry all the tags asked for. With no tags in the request every station
    /// matches, because TrueForAll is true for an empty list.
    /// </summary>
    [Command("ugc/station/list/tagIds", Reads = true)]
    public ApiTavrinResponseUgcStationListByTagIds ListTags(Request request, ApiTavrinRequestUgcStationListByTagIds body) =>
        new()
        {
            symbolIdList = Page(
                request.Service<Stations>().All.Where(station => body.tagIds.TrueForAll(station.Tags.Contains)),
                body.offset,
                body.limit
            ),
        };

    /// <summary>
    /// The cut to 100 comes before the lookup, so ids without a placed station use up room too.
    /// They are dropped from the answer, which may therefore be shorter than the request and can't
    /// be matched to it by position.
    /// </summary>
    [Command("ugc/station/list/ids", Reads = true)]
    public ApiTavrinResponseUgcStationListByIds ListIds(Request request, ApiTavrinRequestUgcStationListByIds body) =>
        new()
        {
            symbolIdList =
            [
                .. body
                    .stationIds.Take(MostListed)
                    .Select(request.Service<Stations>().FindPlaced)
                    .OfType<StationDocument>()
                    .Select(station => station.SymbolId),
            ],
        };

    /// <summary>
    /// Favourites that have no place now are left out of the answer but stay in the document, as
    /// this command only reads. Remember clears them away when it needs the room.
    /// </summary>
    [Command("ugc/station/favorite/list", Reads = true)]
    public ApiTavrinResponseUgcStationFavoriteList Favourites(Request request)
    {
        Stations stations = request.Service<Stations>();
        return new ApiTavrinResponseUgcStationFavoriteList
        {
            regularSymbolIdList = stations.FindPlaced(request.Player.HomeStationId) is { } home ? [home.SymbolId] : [],
            favoriteSymbolIdList =
            [
                .. stations.Traveller.Favourites.Select(stations.FindPlaced).OfType<StationDocument>().Select(station => station.SymbolId),
            ],
        };
    }

    [Command("ugc/station/favorite/add")]
    public ApiTavrinResponseUgcStationFavoriteAdd Remember(Request request, ApiTavrinRequestUgcStationFavoriteAdd body)
    {
        Stations stations = request.Service<Stations>();
        StationDocument station = stations.Get(body.stationId);
        TravellerDocument traveller = stations.Traveller;
        request.Require(station.Host != request.UserId, ErrorCode.GAME_UGC_FAVORITE_MY_STATION_ID);
        // Cleaning up only when the list is full keeps a favourite whose station is off the map
        // for a while, as long as there is room. The limit is tested after it, so the freed places
        // count.
        if (traveller.Favourites.Count >= StationRules.MostFavourites)
            traveller.Favourites.RemoveAll(id => stations.FindPlaced(id) is null); // closed since
        request.Require(traveller.Favourites.Count < StationRules.MostFavourites, ErrorCode.GAME_UGC_FAVORITE_LIMIT);
        // Adding a favourite twice changes nothing and still succeeds.
        if (!traveller.Favourites.Contains(station.Id))
        {
            traveller.Favourites.Add(station.Id);
            request.Store.Save(traveller);
        }
        return new ApiTavrinResponseUgcStationFavoriteAdd();
    }

    [Command("ugc/station/favorite/delete")]
    public ApiTavrinResponseUgcStationFavoriteDelete Forget(Request request, ApiTavrinRequestUgcStationFavoriteDelete body)
    {
        TravellerDocument traveller = request.Service<Stations>().Traveller;
        // Remove returns false for a station that isn't in the list, so the request is refused
        // before anything is saved.
        request.Require(traveller.Favourites.Remove(body.stationId), ErrorCode.GAME_UGC_NOT_FOUND_FAVORITE);
        request.Store.Save(traveller);
        // A home station has to be a favourite, as Settle demands, so it is given up along with
        // the favourite. 0 stands for no home.
        if (request.Player.HomeStationId == body.stationId)
        {
            request.Player.HomeStationId = 0;
            request.Store.Save(request.Player);
        }
        return new ApiTavrinResponseUgcStationFavoriteDelete();
    }

    [Command("ugc/station/regular")]
    public ApiTavrinResponseUgcStationRegular Settle(Request request, ApiTavrinRequestUgcStationRegular body)
    {
        TravellerDocument traveller = request.Service<Stations>().Traveller;
        // StationId is 0 for a player without a station, so a request for station 0 from such a
        // player is refused here as well.
        request.Require(body.stationId != traveller.StationId, ErrorCode.GAME_UGC_REGULAR_MY_STATION_ID);
        // Remember has already refused the player's own station and looked the station up, so
        // being in the list is enough proof here.
        request.Require(traveller.Favourites.Contains(body.stationId), ErrorCode.GAME_UGC_UNREGISTERED_FAVORITE_STATION);
        request.Player.HomeStationId = body.stationId;
        request.Store.Save(request.Player);
        return new ApiTavrinResponseUgcStationRegular();
    }

    /// <summary>
    /// Repeated symbols are dropped before the cut to 100, so they take no room. Symbols without a
    /// station, or whose station has no race, are left out; that filter also makes ShownRace
    /// certain to be there, since it falls back to the first race.
    /// </summary>
    [Command("ugc/map/getStationCourse", Reads = true)]
    public ApiTavrinResponseUgcMapGetStationCourse MapCourses(Request request, ApiTavrinRequestUgcMapGetStationCourse body)
    {
        Stations stations = request.Service<Stations>();
        return new ApiTavrinResponseUgcMapGetStationCourse
        {
            courseData =
            [
                .. body
                    .symbolIds.Distinct()
                    .Take(MostListed)
                    .Select(stations.On)
                    .OfType<StationDocument>()
                    .Where(station => station.Races.Count > 0)
                    .Select(station => new UgcMapCourseData { symbolId = station.SymbolId, courseData = station.ShownRace!.Course }),
            ],
        };
    }

    /// <summary>Whatever the World holds for a while has an official station, which stays the same each time.</summary>
    [Command("ugc/map/getOfficialStations", Reads = true)]
    public ApiTavrinResponseUgcMapGetOfficialStations Officials(Request request)
    {
        // Maps and places are paired by their position in the two lists, so the order of the rows
        // decides where a map stands. The pairing comes before the filter for open maps: otherwise
        // a map would move whenever another one opened or closed. Maps beyond the number of places
        // get none.
        IEnumerable<UgcSymbolMaster> places = Server
            .Masters.Rows<UgcSymbolMaster>()
            .Where(static place => place.symbolType == Definitions.Ugc.SYMBOL_TYPE_OFFICIAL);
        WorldProgress progress = request.Service<WorldProgress>();
        return new ApiTavrinResponseUgcMapGetOfficialStations
        {
            ugcOfficialList =
            [
                .. Server
                    .World.All.Where(static map => map.Type != Definitions.World.WORLD_TYPE_NORMAL)
                    .Zip(places)
                    .Where(pair => progress.IsOpen(pair.First))
                    .Select(pair =>
                    {
                        (WorldMap map, UgcSymbolMaster place) = pair;
                        // Value throws without a window, so this counts on the IsOpen filter above
                        // having left only maps that have one now.
                        Window open = map.OpenAt(request.Calendar, request.Now)!.Value;
                        return new UgcOfficialStation
                        {
                            worldMapId = map.Id,
                            symbolIconId = Server.Stations.On(place.symbolId)?.IconId ?? 0,
                            latitude = place.latitude,
                            longitude = place.longitude,
                            startedTime = open.Start,
                            endedAt = open.End,
                            isPlay = progress.Map(map).LastStage > 0,
                        };
                    }),
            ],
            worldBuffEventList = request.Service<WorldBuffs>().Events,
        };
    }

    /// <summary>A row for every prefecture, whatever happened there: the map waits for it.</summary>
    [Command("ugc/prefectureLevelInfo")]
    public ApiTavrinResponseUgcPrefectureLevelInfo Prefectures(Request request, ApiTavrinRequestUgcPrefectureLevelInfo body)
    {
        TravellerDocument traveller = request.Service<Stations>().Traveller;
        // A lookup gives an empty sequence for a level without rewards, so such levels need no
        // case of their own.
        ILookup<int, UgcPrefectureLevelRewardMaster> rewards = Server
            .Masters.Rows<UgcPrefectureLevelRewardMaster>()
            .ToLookup(reward => reward.level);
        List<PrefectureLevelInfo> rows = [];
        foreach (int prefecture in Server.Masters.Rows<UgcPrefectureMaster>().Select(row => row.prefectureCode))
        {
            (int level, int exp, int needed) = PrefectureLevel(traveller.Prefectures.GetValueOrDefault(prefecture));
            // Everyone starts at level 1, so a prefecture without an entry counts as paid up to
            // there.
            int before = traveller.PaidLevels.GetValueOrDefault(prefecture, 1);
            // With 3 paid and level 5 reached, Range(4, 2) gives the rewards of levels 4 and 5. An
            // equal level gives an empty list. Range throws on a negative count, so the reached
            // level must not fall below the paid one, as it could if levels came to need more
            // experience. Rewards with prefecture 0 count for all prefectures.
            List<SimpleItem> due =
            [
                .. Enumerable
                    .Range(before + 1, level - before)
                    .SelectMany(reached => rewards[reached])
                    .Where(reward => reward.prefectureCode == 0 || reward.prefectureCode == prefecture)
                    .Select(reward => new SimpleItem
                    {
                        itemId = reward.itemId,
                        rarity = reward.rarity,
                        quantity = reward.quantity,
                    }),
            ];
            if (level > before)
            {
                request.Ledger.Give(due);
                // Remembering the level is what stops the next request from paying the same
                // rewards again.
                traveller.PaidLevels[prefecture] = level;
                request.Happenings.Raise("region.level", value: level);
            }
            rows.Add(
                new PrefectureLevelInfo
                {
                    prefectureCode = prefecture,
                    level = level,
                    beforeLevel = before,
                    exp = exp,
                    expMax = needed,
                    reward = due,
                }
            );
        }
        // One save after the loop covers all prefectures.
        request.Store.Save(traveller);
        return new ApiTavrinResponseUgcPrefectureLevelInfo { prefectureLevelList = rows };
    }

    /// <summary>Level, experience in it and what it needs.</summary>
    private static (int Level, int Exp, int Needed) PrefectureLevel(int exp)
    {
        const int Highest = 999,
            First = 50,
            Step = 25;
        // Level 1 needs 50 + 25 = 75 and each further level 25 more. An experience of 200 pays 75
        // for level 1 and 100 for level 2, which leaves 25 of the 125 that level 3 needs: (3, 25,
        // 125).
        int level = 1;
        while (level < Highest && exp >= First + Step * level)
        {
            exp -= First + Step * level;
            level++;
        }
        // At the highest level nothing more is needed, which is sent as 0; experience left over
        // stays in Exp.
        return (level, exp, level == Highest ? 0 : First + Step * level);
    }

    /// <summary>
    /// The cut to 100 comes before the offset, so offset 90 with limit 50 gives the last 10 and
    /// offset 100 nothing. A negative offset counts as 0, and a negative limit gives an empty page.
    /// </summary>
    private static List<int> Page(IEnumerable<StationDocument> stations, int offset, int limit) =>
        [.. stations.Take(MostListed).Skip(Math.Max(0, offset)).Take(Math.Clamp(limit, 0, PageLength)).Select(station => station.SymbolId)];
}
