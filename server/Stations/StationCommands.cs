/*
 * Answers the client's calls for keeping and visiting stations: founding, changing, moving,
 * raising and closing one's own, looking in at others, the daily challenge and the figures of
 * one's travels. A station and its log are stored under owner 0, apart from the player, whose
 * TravellerDocument holds the link to his own station in StationId; Create and Close must keep the
 * three in step. The methods check everything with Require first and change and save afterwards.
 * Enter lets people of the world write on a station's board, so it runs before the board is read.
 */
using Tavrin.Protocol.Master;
using Tavrin.Server.Missions;
using Tavrin.Server.Profiles;

namespace Tavrin.Server.Stations;

/// <summary>Keeping and visiting stations.</summary>
public sealed class StationCommands : CommandGroup, IRooms, IBadges
{
    /// <summary>
    /// How many posts of the board Poll sends along.
    /// </summary>
    private const int PostsShown = 10;

    /// <summary>Seconds.</summary>
    private const int SameVisit = 600;

    /// <summary>So long after coming a guest of a player's station may write on its board.</summary>
    private const int Linger = 2 * 3600;
    /// <summary>
    /// Rise keeps BestLevel as a maximum. The other three are sums to which Close adds the figures
    /// of the station it deletes; Figures adds those of the standing station on top, so they
    /// mustn't be booked while it stands.
    /// </summary>
    private const string BestLevel = "station.bestLevel",
        RacesMade = "station.made",
        GuestPlays = "station.guestPlays",
        GuestLikes = "station.guestLikes";

    /// <summary>
    /// The same word stands before the colon in the room names that Enter, Poll and Badges build.
    /// </summary>
    public string Word => "station";

    /// <summary>
    /// Lets people of the world catch up on what they would have written at the station since the
    /// last day at most. At a station without a player as host these are regulars, at a player's
    /// station those of his guests whom the world knows as persons. Players among the guests are
    /// left out, as OfType drops what Find doesn't know.
    /// </summary>
    public void Enter(Request request, long id, bool writes)
    {
        // Only looked at: who writes at a busy station would wait for all who race there.
        StationDocument? station = Server.Stations.Find(id) ?? request.Store.Glance<StationDocument>(0, id);
        request.Require(station is not null, ErrorCode.GAME_CHAT_CLOSED_ROOM);
        // From here on a missing log means a station without a player as host: a player's station
        // without a log leaves at the next check, because null isn't true.
        StationLogDocument? log = station.Host == 0 ? null : request.Store.Glance<StationLogDocument>(0, id);
        if (station.Races.Count == 0 || (station.Host != 0 && log?.Races.Values.Any(static race => race.Plays > 0) != true))
            return; // nobody has raced here yet
        // A keeper finds who writes among his guests of that day.
        long since = Math.Max(Math.Max(station.Since, log?.Guests.FirstOrDefault()?.At ?? 0), request.Now - 86400);
        IReadOnlyList<Person> people = log is null
            // What they write is what guests say, and a keeper isn't his own guest.
            ?
            [
                .. Server
                    .People.Pick(Chance.Mix(Server.WorldSeed, "regulars", id), 0.6, 12)
                    .Where(person => person.Number != station.Person),
            ]
            : [.. log.Guests.Where(guest => guest.At >= since).Select(guest => Server.People.Find(guest.ProfileId)).OfType<Person>()];
        // At a player's station a person may write only at a time that lies within two hours after
        // one of his visits. Who came at 10:00 can have a post from 10:00 until just before 12:00,
        // but none from earlier.
        request
            .Service<Talk>()
            .Catch(
                $"station:{id}",
                "station",
                people,
                since,
                isThere: log is null
                    ? null
                    : (person, at) => log.Guests.Exists(guest => guest.ProfileId == person.ProfileId && at - guest.At is >= 0 and < Linger)
            );
    }

    [Command("ugc/station/home", AgainBecause = "looking again shows the same")]
    public ApiTavrinResponseUgcStationHome Home(Request request, ApiTavrinRequestUgcStationHome body)
    {
        Stations stations = request.Service<Stations>();
        StationRecords records = request.Service<StationRecords>();
        // From here Home gathers the whole page of a station. Besides reading, it pays events that
        // have ended and enters the visitor in the guest book, which is why the command isn't
        // marked as reading.
        StationDocument station = stations.Get(body.stationId);
        stations.PayEvents(); // whoever comes after an event reads at once what it brought
        // The keeper isn't a guest at his own station, and a ghost station keeps no visits from
        // here.
        if (station.Host != request.UserId && !station.IsGhost)
        {
            // Who looks around writes one line, not one for each look: everybody here writes into the same book.
            StationLogDocument log = stations.Log(station);
            // A second look within 600 seconds of an entry adds none: after an entry at 12:00, one
            // at 12:05 is skipped and one at 12:10 is written again.
            if (!log.Guests.Exists(guest => guest.ProfileId == request.Player.ProfileId && request.Now - guest.At is >= 0 and < SameVisit))
            {
                Stations.Write(log.Guests, Stations.GuestOf(request.Player, request.Now));
                request.Store.Save(log);
            }
            // Raised also when the look fell within the same visit and wrote no line.
            request.Happenings.Raise("visited");
        }
        UgcStationLevel level = records.Level(station);
        List<UgcRaceInfo> races = [.. station.Races.Select(race => records.Race(station, race))];
        // While an event is awaited, the page shows the event of the first race and sends no
        // course. Otherwise it shows the first time attack found among the races, if there is one,
        // and the course of the shown race.
        StationEvent? awaited = Server.Stations.AwaitedAt(station, request.Now);
        StationChallenge challenge = request.Service<StationChallenge>();
        // Likes are looked up under today's key, so isNice means that the player liked one of the
        // races here today, not at some time before.
        string today = request.Today;
        return new ApiTavrinResponseUgcStationHome
        {
            name = station.Name,
            level = level.level,
            exp = level.exp,
            maxExp = level.maxExp,
            totalNiceCount = races.Sum(race => race.niceCount),
            totalPlayCount = races.Sum(race => race.playCount),
            tagIds = station.Tags,
            profileId = stations.HostProfile(station),
            userName = stations.HostName(station),
            userIconId = stations.HostIcon(station),
            symbolId = station.SymbolId,
            symbolIconId = station.IconId,
            description = station.Text,
            bgmId = station.MusicId,
            isGhost = station.IsGhost,
            isNice = station.Races.Exists(race => request.Counters.Used(StationRaces.LikeOf(station, race), today) > 0),
            timeAttack = awaited is null
                ? [.. races.SelectMany(race => race.timeAttack).Take(1)]
                : [records.Event(station, station.Races[0], awaited)],
            course = awaited is null ? station.ShownRace?.Course : null,
            bonusCount = StationRaces.BonusesLeft(request, request.Now),
            stampRally = request.Service<StampRally>() is { IsOpen: true } rally ? rally.Short(station) : null,
            challengeStation = challenge.Contains(station)
                ? [new UgcChallengeStation { challenge = challenge.Record(), isRunCompletion = challenge.Today.Done.Contains(station.Id) }]
                : [],
        };
    }

    [Command("ugc/station/polling", Reads = true)]
    public ApiTavrinResponseUgcStationPolling Poll(Request request, ApiTavrinRequestUgcStationPolling body)
    {
        StationDocument station = request.Service<Stations>().Get(body.stationId);
        // Has to come before Read, so that the posts which it brings about are already in this
        // answer.
        Enter(request, station.Id, writes: false);
        // Comes before Present is asked, so that the list is taken after the player's arrival.
        request.Service<Stations>().Arrive(station);
        List<SimpleUserProfile> present =
        [
            .. request
                .Service<Stations>()
                .Present(station)
                .Select(guest => new SimpleUserProfile
                {
                    profileId = guest.ProfileId,
                    name = guest.Name,
                    userIconId = guest.IconId,
                }),
        ];
        return new ApiTavrinResponseUgcStationPolling
        {
            chatPostList = request.Service<Rooms>().Read($"station:{station.Id}", 0, PostsShown),
            activeList = present,
            activeCount = present.Count,
            homeUgcId = (int)station.Shown,
        };
    }

    [Command("ugc/station/userTrack", Reads = true)]
    public ApiTavrinResponseUgcStationUserTrack Guests(Request request, ApiTavrinRequestUgcStationUserTrack body)
    {
        Stations stations = request.Service<Stations>();
        StationDocument station = stations.Get(body.stationId);
        // Stay lists who is at the station now, visit who is in its guest book.
        return new ApiTavrinResponseUgcStationUserTrack
        {
            stayList = [.. stations.Present(station).Select(guest => guest.Record)],
            visitList = [.. stations.Guests(station).Select(guest => guest.Record)],
        };
    }

    [Command("ugc/station/profile", Reads = true)]
    public ApiTavrinResponseUgcStationProfile Fans(Request request, ApiTavrinRequestUgcStationProfile body) =>
        new()
        {
            niceList = [.. request.Service<Stations>().Fans(request.Service<Stations>().Get(body.stationId)).Select(fan => fan.Record)],
        };

    [Command("ugc/station/create")]
    public ApiTavrinResponseUgcStationCreate Create(Request request, ApiTavrinRequestUgcStationCreate body)
    {
        Stations stations = request.Service<Stations>();
        // A player has one station at most: StationId must be 0. After closing one he also has to
        // wait until NextAt is 0 again.
        TravellerDocument traveller = stations.Traveller;
        request.Require(
            request.Player.Level >= Definitions.Ugc.CREATE_STATION_USER_LEVEL,
            ErrorCode.GAME_UGC_STATION_INSUFFICIENT_USER_LEVEL
        );
        request.Require(traveller.StationId == 0, ErrorCode.GAME_UGC_STATION_OWNED);
        request.Require(stations.NextAt == 0, ErrorCode.GAME_UGC_STATION_DELETED_TODAY);
        CheckPlace(request, body.symbolId, ErrorCode.GAME_UGC_STATION_CREATED_ON_OFFICIAL_SYMBOL);
        // Numbers of players' stations start at FirstOwn. Enter looks among the world's stations
        // first and in the store second, so the two ranges mustn't overlap.
        StationDocument station = new()
        {
            Id = request.Store.NextId<StationDocument>(0, first: WorldStations.FirstOwn),
            Key = StationDocument.KeyOf(body.symbolId),
            SymbolId = body.symbolId,
            Host = request.UserId,
            Since = request.Now,
        };
        // Refuses bad input before anything is saved, so a failed founding leaves neither a
        // station nor a log behind.
        Describe(request, station, body.name, body.description, body.tagIds, body.symbolIconId, body.bgmId);
        request.Store.Save(station);
        // The log starts as settled up to now, so that no time before the founding is made up for.
        request.Store.Save(new StationLogDocument { Id = station.Id, SettledUntil = request.Now });
        // This link is what makes the station his: Move, Figures and Badges find it through the
        // traveller and not by searching for the host.
        traveller.StationId = station.Id;
        request.Store.Save(traveller);
        request.Happenings.Raise("station.create");
        return new ApiTavrinResponseUgcStationCreate { stationId = station.Id };
    }

    [Command("ugc/station/update")]
    public ApiTavrinResponseUgcStationUpdate Update(Request request, ApiTavrinRequestUgcStationUpdate body)
    {
        // Own is asked with the number that the client sent, so whether the player may change this
        // station is decided there, before Describe touches it.
        StationDocument station = request.Service<Stations>().Own(body.stationId);
        Describe(request, station, body.name, body.description, body.tagIds, body.symbolIconId, body.bgmId);
        request.Store.Save(station);
        return new ApiTavrinResponseUgcStationUpdate();
    }

    [Command("ugc/station/transfer")]
    public ApiTavrinResponseUgcStationTransfer Move(Request request, ApiTavrinRequestUgcStationTransfer body)
    {
        StationDocument station = request.Service<Stations>().Own(request.Service<Stations>().Traveller.StationId);
        // A running or coming event holds the station in its place, unless it is a ghost.
        request.Require(station.IsGhost || !HasEvent(request, station), ErrorCode.GAME_UGC_STATION_CAN_BE_TRANSFERRED);
        CheckPlace(request, body.symbolId, ErrorCode.GAME_UGC_STATION_TRANSFER_TO_OFFICIAL_SYMBOL);
        request.Service<Stations>().Place(station, body.symbolId);
        // The flag was raised for the old place. The rally document doesn't know where the station
        // stands, so it has to be taken down here.
        request.Service<StampRally>().Announce(false);
        return new ApiTavrinResponseUgcStationTransfer { stationId = station.Id };
    }

    [Command("ugc/station/delete")]
    public ApiTavrinResponseUgcStationDelete Close(Request request, ApiTavrinRequestUgcStationDelete body)
    {
        Stations stations = request.Service<Stations>();
        StationDocument station = stations.Own(body.stationId);
        request.Require(!HasEvent(request, station), ErrorCode.GAME_UGC_STATION_DELETE_NOT_ALLOWED);
        // What events still owe must be paid while the station and its log exist.
        station.Races.ForEach(race => stations.PayEvent(station, race));
        // Record reads the log, so the figures have to be saved before it is deleted. BestLevel
        // isn't among them, as Rise has already stored it.
        foreach ((string name, int count) in Record(stations, station))
            request.Counters.Use(name, Counters.Ever, count); // stays with its keeper
        request.Store.Delete(stations.Log(station));
        request.Store.Delete(station);
        request.Service<StampRally>().Announce(false);
        TravellerDocument traveller = stations.Traveller;
        // Without this, the traveller would point to a deleted station and Create would refuse a
        // new one. The closing day is kept for the wait before the next founding.
        traveller.StationId = 0;
        traveller.ClosedDay = request.Day;
        request.Store.Save(traveller);
        return new ApiTavrinResponseUgcStationDelete();
    }

    [Command("ugc/station/levelUp")]
    public ApiTavrinResponseUgcStationLevelUp Rise(Request request, ApiTavrinRequestUgcStationLevelUp body)
    {
        StationDocument station = request.Service<Stations>().Own(body.stationId);
        StationRecords records = request.Service<StationRecords>();
        // Taken before the level goes up, since the answer shows both states. A maxExp of 0 means
        // that there is no further level to reach.
        UgcStationLevel before = records.Level(station);
        request.Require(before.maxExp > 0 && before.exp >= before.maxExp, ErrorCode.GAME_UGC_STATION_NO_LEVEL_UP);
        station.Level++;
        request.Store.Save(station);
        // Must be read before SetCount overwrites it, as the rewards depend on the old best.
        int bestBefore = (int)request.Counters.Used(BestLevel, Counters.Ever);
        request.Store.SetCount(request.UserId, BestLevel, Counters.Ever, Math.Max(bestBefore, station.Level));
        // Who founds a station anew had the rewards of its levels before.
        List<SimpleItem> rewards = station.Level > bestBefore ? Server.Stations.Levels[station.Level - 1].Rewards : [];
        // Levels start at 1 and the list at 0, so level 5 takes its rewards from Levels[4]. With a
        // best of 4, a new station rising from 2 to 3 brings nothing, and rising from 4 to 5
        // brings those of level 5. A best of 0 means that none has risen yet and is shown as 1.
        return new ApiTavrinResponseUgcStationLevelUp
        {
            before = before,
            after = records.Level(station),
            beforeStationMaxLevel = Math.Max(1, bestBefore),
            afterStationMaxLevel = Math.Max(bestBefore, station.Level),
            rewardList = request.Ledger.Give(rewards),
        };
    }

    [Command("ugc/challenge/list")]
    public ApiTavrinResponseUgcChallengeChallengeList Challenge(Request request)
    {
        StationChallenge challenge = request.Service<StationChallenge>();
        // Comes before the stations are drawn: it saves the day's document, so the list shown here
        // stays the same when the racer's grade changes later in the day.
        challenge.Begin();
        List<long> done = challenge.Today.Done;
        return new ApiTavrinResponseUgcChallengeChallengeList
        {
            challenge = challenge.Record(),
            challengeSymbolList =
            [
                .. challenge.Stations.Select(station => new UgcChallengeSymbol
                {
                    symbolId = station.SymbolId,
                    isRunCompletion = done.Contains(station.Id),
                }),
            ],
        };
    }

    [Command("ugc/challenge/reset")]
    public ApiTavrinResponseUgcChallengeReset ResetChallenge(Request request)
    {
        request.Service<StationChallenge>().Reset();
        return new ApiTavrinResponseUgcChallengeReset();
    }

    /// <summary>What a player's station adds to his travels.</summary>
    private static Dictionary<string, int> Record(Stations stations, StationDocument own)
    {
        // The keeper's own runs are taken off the plays. Races made come from LastRace and not
        // from the number of races that stand there now.
        ICollection<RaceLog> races = stations.Log(own).Races.Values;
        return new()
        {
            [RacesMade] = own.LastRace,
            [GuestPlays] = races.Sum(static race => race.Plays - race.OwnPlays),
            [GuestLikes] = races.Sum(static race => race.Likes),
        };
    }

    [Command("ugc/playInfo", Reads = true)]
    public ApiTavrinResponseUgcPlayInfo Figures(Request request, ApiTavrinRequestUgcPlayInfo body)
    {
        Stations stations = request.Service<Stations>();
        TravellerDocument traveller = stations.Traveller;
        StationDocument? own = stations.Find(traveller.StationId);
        // Without a station the dictionary is empty and the lookup below adds 0. With 12 guest
        // plays from closed stations and 5 at the present one, the player sees 17.
        Dictionary<string, int> now = own is null ? [] : Record(stations, own);
        int All(string name) => (int)request.Counters.Used(name, Counters.Ever) + now.GetValueOrDefault(name);
        return new ApiTavrinResponseUgcPlayInfo
        {
            createUgcCount = All(RacesMade),
            guestPlayCount = All(GuestPlays),
            guestNiceCount = All(GuestLikes),
            playCount = (int)request.Counters.Used("station.play", Counters.Ever),
            completeCount = (int)request.Counters.Used("station.win", Counters.Ever), // shown as first places
            stationMaxLevel = Math.Max(own?.Level ?? 0, (int)request.Counters.Used(BestLevel, Counters.Ever)),
            lastUgcAreaId = TournamentCommands.AreaOf(traveller, Server.Stations.Tournament(request.Now)),
        };
    }

    /// <summary>
    /// Runs at each login, not just at the first of a day, so that an event that ended meanwhile is
    /// paid at once.
    /// </summary>
    public override void Login(Request request, bool newDay) => request.Service<Stations>().PayEvents();

    public override bool Tidy(Request request)
    {
        Stations stations = request.Service<Stations>();
        // Places are freed only in a pass in which ForgetEvents had nothing to report; until then
        // the method returns true and leaves them alone.
        if (stations.ForgetEvents())
            return true;
        stations.FreePlaces();
        return false;
    }

    public IEnumerable<Badge> Badges(Request request)
    {
        StationChallenge challenge = request.Service<StationChallenge>();
        UgcChallenge record = challenge.Record();
        // Can't fall below 0, as Record caps the count at its maximum. At 0 the mark is left out.
        int left = record.maxCompleteRewardCount - record.completeRewardCount;
        if (left > 0)
            yield return BadgeCommands.Mark(Definitions.Button.FOOTER_GREAT_PRIZE_UGC, Definitions.Badge.UGC_CHALLENGE_COUNT, left);
        Rooms rooms = request.Service<Rooms>();
        long own = request.Service<Stations>().Traveller.StationId;
        if (own > 0)
        {
            // The guests must be let in first, because Enter picks the writers from the guest
            // book; both must come before News, or their posts would be missing from the mark.
            request.Service<Stations>().LetGuestsIn(own);
            Enter(request, own, writes: false); // some have written
        }
        if (rooms.News($"station:{own}") is { } atOwn)
            yield return BadgeCommands.Mark(
                Definitions.Button.FOOTER_GREAT_PRIZE_UGC_MY_STATION,
                Definitions.Badge.UGC_MY_STATION_BBS_LAST_ID,
                atOwn.chatPostId
            );
        if (rooms.News($"station:{request.Service<Stations>().HomeNumber}") is { } atHome)
            yield return BadgeCommands.Mark(
                Definitions.Button.FOOTER_GREAT_PRIZE_UGC_HOME_STATION,
                Definitions.Badge.UGC_REGULAR_STATION_BBS_LAST_ID,
                atHome.chatPostId
            );
    }

    /// <summary>
    /// An event counts from the moment it is set, also before it starts, until its CountingEnd. At
    /// that very second the station is free again.
    /// </summary>
    private static bool HasEvent(Request request, StationDocument station) =>
        station.Races.Exists(race => race.Event is { } timed && request.Now < timed.CountingEnd);

    private void CheckPlace(Request request, int symbolId, int officialRefusal)
    {
        // An unknown symbol is refused like an occupied one. That check comes first, so the symbol
        // exists when its type is read; the refusal for the type is passed in because founding and
        // moving report different errors.
        UgcSymbolMaster? symbol = Server.Masters.Find<UgcSymbolMaster>(symbolId);
        request.Require(
            symbol is not null && request.Service<Stations>().On(symbolId) is null,
            ErrorCode.GAME_UGC_STATION_CREATED_ON_SYMBOL
        );
        request.Require(symbol.symbolType == Definitions.Ugc.SYMBOL_TYPE_NORMAL, officialRefusal);
    }

    /// <summary>
    /// Checks all fields before it sets the first one, so a refused change leaves the station as it
    /// was. It doesn't save; Create and Update do that afterwards.
    /// </summary>
    private void Describe(Request request, StationDocument station, string name, string text, List<int> tags, int iconId, int musicId)
    {
        // Measured before trimming, so blanks at the ends count towards the longest name although
        // they aren't stored.
        request.Require(name.Length <= StationRules.LongestName, ErrorCode.GAME_UGC_STATION_NAME_MAX_LENGTH);
        request.Require(Texts.IsName(name), ErrorCode.GAME_UGC_STATION_NAME_CONTAINS_NG_WORD);
        request.Require(text.Length <= StationRules.LongestText, ErrorCode.GAME_UGC_STATION_DESCRIPTION_MAX_LENGTH);
        request.Require(Texts.IsAllowed(text, severalLines: true), ErrorCode.GAME_UGC_STATION_DESCRIPTION_CONTAINS_NG_WORD);
        request.Require(
            tags.Count <= StationRules.MostTags && tags.TrueForAll(tag => Server.Masters.Find<UgcTagMaster>(tag) is not null),
            ErrorCode.GAME_UGC_STATION_TAG_LIMIT
        );
        request.Require(tags.Distinct().Count() == tags.Count, ErrorCode.GAME_UGC_STATION_TAG_DUPLICATE);
        // Unknown music is refused too, since a missing row gives null and null isn't 1.
        request.Require(Server.Masters.Find<BgmMaster>(musicId)?.flag == 1, ErrorCode.GAME_UGC_STATION_INVALID_BGM);
        // Icons of players are put together from a stand and a pin; only the stand says what kind they are.
        request.Require(iconId / 10000 == Definitions.Ugc.SYMBOL_ICON_TYPE_USER, ErrorCode.GAME_UGC_STATION_INVALID_SYMBOL_ICON_TYPE);
        station.Name = name.Trim();
        station.Text = text;
        station.Tags = tags;
        station.IconId = iconId;
        station.MusicId = musicId;
    }
}
