/*
 * Answers requests for a player's card, race totals and race history, and stores what players
 * choose to show on their own card. The card, the totals and the history first ask whether the id
 * belongs to a computer player, whose values are worked out or left empty, and only then look for
 * a stored account. Totals and history also pass through FindOpen, which refuses a record that its
 * owner hides. Happened feeds counters from finished and retired runs, and Places reads them back
 * under the same keys, so both sides must build these keys alike. The changing commands check what
 * was sent, then set it on request.Player and save.
 */
using Tavrin.Protocol.Master;
using Tavrin.Server.Cups;
using Tavrin.Server.Garage;
using Tavrin.Server.Missions;
using Tavrin.Server.Races;
using Tavrin.Server.Teams;

namespace Tavrin.Server.Profiles;

/// <summary>The card of a player or computer player, and what the player shows on the own one.</summary>
public sealed class ProfileCommands : CommandGroup
{
    /// <summary>
    /// A finish rate is a whole number on this scale, not a fraction: 3 finished runs of 4 give
    /// 75,000.
    /// </summary>
    private const int FullRate = 100_000;
    /// <summary>
    /// Limits the lists of places in the totals, for cup rounds as for other races. The race
    /// history isn't cut.
    /// </summary>
    private const int LastRaces = 50;

    /// <summary>
    /// Builds the card in one of two ways. A computer player has no account, so the values come
    /// from People and Stations; for anybody else they come from the store. In both, the follow
    /// mark, the asker's own team and the entry in a cup are seen from the asker's side.
    /// </summary>
    [Command("user/profile/info", Reads = true)]
    public ApiTavrinResponseUserProfileInfo Card(Request request, ApiTavrinRequestUserProfileInfo body)
    {
        Stations.Stations stations = request.Service<Stations.Stations>();
        // This must come before the search for an account, which would refuse the id of a computer
        // player. Text that isn't a number, or a number outside their range, gives null here and
        // goes on to the stored players.
        if (Server.People.Find(body.targetProfileId) is { } person)
        {
            // Not each of them has a station; without one the card gets id 0 and an empty name.
            Stations.StationDocument? kept = Server.Stations.Of(person);
            return new ApiTavrinResponseUserProfileInfo
            {
                profileId = person.ProfileId,
                name = person.Name,
                level = person.Level,
                profileMachine = Server.People.Machine(person),
                achievement = new UserAchievement(),
                status = Definitions.UserProfile.PROFILE_BIT_STATUS_OTHER_USER | FollowBit(request, person.ProfileId),
                team = TeamOf(request, new TeamMate { Person = person.Number }),
                myTeamId = request.Service<Teams.Teams>().Membership.TeamId,
                openedUserCup = Told(request, request.Service<Cups.Cups>().Open.FirstOrDefault(cup => cup.HostProfile == person.ProfileId)),
                myStationId = kept?.Id ?? 0,
                myStationName = kept?.Name ?? "",
                lastUgcAreaId = Stations.TournamentCommands.AreaOf(person, request),
                currentSeasonClassLevel = Server.People.ClassOf(person),
                userDisplayData = Display(person),
                userIconId = person.IconId,
            };
        }
        // An unknown id ends here with a refusal. The lookup is Find and not FindOpen, so a card
        // can be seen even when its owner hides the race record.
        PlayerDocument player = Find(request, body.targetProfileId);
        Stations.StationDocument? station = stations.Find(stations.Of(player.Owner).StationId);
        Machines machines = request.Service<Machines>();
        // The machine chosen for the card may not be found. Then the one in the lowest slot takes
        // its place, and a player without machines gets a card without one.
        MachineDocument? machine = request.Store.Find<MachineDocument>(player.Owner, player.CardMachineId)
            ?? request.Store.All<MachineDocument>(player.Owner).MinBy(machine => machine.Slot);
        // The status is put together from bits. The one named after a history lock is set when the
        // record is shared, the same sense in which ShareHistory reads its field. The bit for
        // another user is missing on the own card.
        return new ApiTavrinResponseUserProfileInfo
        {
            profileId = player.ProfileId,
            name = player.Name,
            level = player.Level,
            profileMachine = machine is null ? null : machines.Record(machine),
            achievement = Achievement(request, player),
            status =
                (player.Owner == request.UserId ? 0 : Definitions.UserProfile.PROFILE_BIT_STATUS_OTHER_USER)
                | FollowBit(request, player.ProfileId)
                | (player.HidesHistory ? 0 : Definitions.UserProfile.PROFILE_BIT_STATUS_HISTORY_LOCK),
            team = TeamOf(request, new TeamMate { UserId = player.Owner }),
            myTeamId = request.Service<Teams.Teams>().Membership.TeamId,
            openedUserCup = CupOf(request, player),
            myStationId = station?.Id ?? 0,
            myStationName = station?.Name ?? "",
            lastUgcAreaId = Stations.TournamentCommands.AreaOf(stations.Of(player.Owner), Server.Stations.Tournament(request.Now)),
            currentSeasonClassLevel = request.Service<Seasons>().ClassOf(player.Owner),
            userDisplayData = Display(request, player),
            userIconId = player.IconId,
        };
    }

    /// <summary>
    /// Gathers places, season bests and cup counts for one profile. A stored player who hides the
    /// record is refused to everybody else before anything is counted.
    /// </summary>
    [Command("user/profile/raceAchievement", Reads = true)]
    public ApiTavrinResponseUserProfileRaceAchievement Totals(Request request, ApiTavrinRequestUserProfileRaceAchievement body)
    {
        Person? person = Server.People.Find(body.targetProfileId);
        // Computer players have no account, so -1 stands for the owner and the same queries serve
        // both kinds. Their classes can't come from there and are taken from People further down.
        long owner = person is null ? FindOpen(request, body.targetProfileId).Owner : -1;
        Places official = new(request, owner, Definitions.RaceCategory.OFFICIAL);
        Places friend = new(request, owner, Definitions.RaceCategory.FRIEND);
        Places cup = new(request, owner, Definitions.RaceCategory.USER_CUP);
        List<SeasonCardDocument> seasons = SeasonsOf(request, owner);
        // Tally.Count takes no owner, it counts for the user of its request. So a second request
        // is made in the owner's name; the one at hand would give the asker's numbers.
        Tally tally = new Request(Server, request.Store, owner, request.Host).Service<Tally>();
        // Without seasons the bests are 0. The best rank is the smallest place, taken only from
        // seasons that have ended and in which the player ran, so 0 there means no rank yet. Cup
        // rounds arrive newest first: the first 50 are taken and then turned round, so that the
        // newest stands at the end as in the other two lists. A cup round without a time shows as
        // 0.
        return new ApiTavrinResponseUserProfileRaceAchievement
        {
            officialRaceHistoryInfo = new OfficialRaceHistoryInfo
            {
                positionList = official.Last,
                currentSeasonClass = person is null ? request.Service<Seasons>().ClassOf(owner) : Server.People.ClassOf(person),
                currentSeasonMiles = seasons.Find(season => season.Id == request.Service<Seasons>().Now.Id)?.Miles ?? 0,
                bestSeasonClass = person is null ? BestClass(request, owner) : Server.People.ClassOf(person),
                bestSeasonMiles = seasons.Select(season => season.Miles).DefaultIfEmpty().Max(),
                bestSeasonRank = seasons
                    .Where(season => season is { Runs: > 0, End: not null })
                    .Select(season => season.End!.Place)
                    .DefaultIfEmpty()
                    .Min(),
                bestRacerPoint = seasons.Select(season => season.RacerPoint).DefaultIfEmpty().Max(),
                bestContinuousPrizeCount = seasons.Select(season => season.BestStreak).DefaultIfEmpty().Max(),
                firstCount = official.Of(1),
                secondCount = official.Of(2),
                thirdCount = official.Of(3),
                fourthCount = official.Of(4),
                fifthCount = official.Of(5),
                finishRate = official.FinishRate,
                totalRunCount = official.Runs,
                totalFirstCount = official.Of(1),
                totalPrizeCount = official.Prizes,
                totalSeasonMiles = seasons.Sum(season => season.Miles),
            },
            friendRaceHistoryInfo = new FriendRaceHistoryInfo
            {
                positionList = friend.Last,
                firstCount = friend.Of(1),
                secondCount = friend.Of(2),
                thirdCount = friend.Of(3),
                fourthCount = friend.Of(4),
                fifthCount = friend.Of(5),
                finishRate = friend.FinishRate,
                totalRunCount = friend.Runs,
                totalFirstCount = friend.Of(1),
                totalPrizeCount = friend.Prizes,
            },
            userCupRaceHistoryInfo = new UserCupRaceHistoryInfo
            {
                positionList = [.. CupRaces(request, owner).Take(LastRaces).Reverse().Select(race => race.time > 0 ? race.position : 0)],
                firstCount = cup.Of(1),
                secondCount = cup.Of(2),
                thirdCount = cup.Of(3),
                finishRate = cup.FinishRate,
                totalEntryCount = (int)tally.Count("usercup.entry", Counters.Ever),
                totalRunCount = cup.Runs,
                totalFirstCount = cup.Of(1),
                totalPrizeCount = cup.Prizes,
                totalCreateCount = (int)tally.Count("usercup.create", Counters.Ever),
                totalEntrantCount = (int)tally.Count("usercup.guests", Counters.Ever),
            },
        };
    }

    /// <summary>
    /// The asker's own career; there is no target and so no check whether the record is open.
    /// </summary>
    [Command("user/achievement", Reads = true)]
    public ApiTavrinResponseUserAchievement Career(Request request)
    {
        Seasons seasons = request.Service<Seasons>();
        // The card of the current season is read only when the seasons are readable, otherwise its
        // points are 0. The total is added up from the cards that SeasonsOf lets through.
        return new ApiTavrinResponseUserAchievement
        {
            currentSeasonPoint = seasons.IsReadable ? seasons.Card.Miles : 0,
            totalSeasonPoint = SeasonsOf(request, request.UserId).Sum(season => season.Miles),
            currentSeasonClassLevel = seasons.ClassOf(request.UserId),
            bestSeasonClassLevel = BestClass(request, request.UserId),
            totalLoginCount = request.Player.LoginDays,
        };
    }

    /// <summary>
    /// Lists races of one category, the newest first. Cup rounds are rebuilt from the cups
    /// themselves, the other categories come from the entries.
    /// </summary>
    [Command("user/profile/raceHistory", Reads = true)]
    public ApiTavrinResponseUserProfileRaceHistory History(Request request, ApiTavrinRequestUserProfileRaceHistory body)
    {
        // A computer player has no entries to list, so the answer is empty instead of a refusal.
        if (Server.People.Find(body.targetProfileId) is not null)
            return new ApiTavrinResponseUserProfileRaceHistory();
        PlayerDocument player = FindOpen(request, body.targetProfileId);
        // Entries without a payment are left out, as they are in Places.Last. Reverse puts the
        // newest first because the store gives the oldest first.
        return new ApiTavrinResponseUserProfileRaceHistory
        {
            raceResultHistoryList =
                body.raceCategory == Definitions.RaceCategory.USER_CUP
                    ? [.. CupRaces(request, player.Owner)]
                    :
                    [
                        .. request
                            .Store.All<EntryDocument>(player.Owner)
                            .Where(entry => entry.Category == body.raceCategory && entry.Payment is not null)
                            .Reverse()
                            .Select(entry => entry.Result()),
                    ],
        };
    }

    [Command("user/profile/updateProfileMachineId")]
    public ApiTavrinResponseUserProfileUpdateProfileMachineId ShowMachine(
        Request request,
        ApiTavrinRequestUserProfileUpdateProfileMachineId body
    )
    {
        // The number sent isn't stored as it is: it goes through the asker's machines, and the id
        // of the machine found there is kept.
        request.Player.CardMachineId = request.Service<Machines>().Get(body.profileMachineId).Id;
        request.Store.Save(request.Player);
        return new ApiTavrinResponseUserProfileUpdateProfileMachineId();
    }

    /// <summary>The field is named after a lock, but the card sends true when the player shares the record.</summary>
    [Command("user/profile/updateProfileStatus")]
    public ApiTavrinResponseUserProfileUpdateProfileStatus ShareHistory(
        Request request,
        ApiTavrinRequestUserProfileUpdateProfileStatus body
    )
    {
        // True makes HidesHistory false. From then on FindOpen lets others in and Card sets the
        // history bit.
        request.Player.HidesHistory = !body.isHistoryLock;
        request.Store.Save(request.Player);
        return new ApiTavrinResponseUserProfileUpdateProfileStatus();
    }

    /// <summary>
    /// Both items are checked before either is set, so a refused plate leaves the old trophy in
    /// place too.
    /// </summary>
    [Command("user/profile/updateProfileUserDisplayData")]
    public ApiTavrinResponseUserProfileUpdateProfileUserDisplayData ShowTitles(
        Request request,
        ApiTavrinRequestUserProfileUpdateProfileUserDisplayData body
    )
    {
        // Holding the item isn't enough, as the ledger also counts other kinds of items; it has to
        // be a trophy as well.
        request.Require(
            request.Ledger.Held(body.trophyId) > 0 && ItemID.GetSubCategory(body.trophyId) == Definitions.Item.SUB_CATEGORY_KEY_ITEM_TROPHY,
            ErrorCode.GAME_ITEM_NOT_FOUND
        );
        // The same two conditions for the name plate, with its own subcategory.
        request.Require(
            request.Ledger.Held(body.myPlateId) > 0
                && ItemID.GetSubCategory(body.myPlateId) == Definitions.Item.SUB_CATEGORY_KEY_ITEM_MY_PLATE,
            ErrorCode.GAME_ITEM_NOT_FOUND
        );
        request.Player.TrophyId = body.trophyId;
        request.Player.PlateId = body.myPlateId;
        request.Store.Save(request.Player);
        // Built anew from the changed player, so the answer carries the trophy count along with
        // the new choice.
        return new ApiTavrinResponseUserProfileUpdateProfileUserDisplayData { userDisplayData = Display(request, request.Player) };
    }

    /// <summary>
    /// Only the picture is looked up: for 100203 the colour 03 is taken off, and 100200 must be
    /// among the icons. Text that isn't a number is refused by the same condition.
    /// </summary>
    [Command("user/profile/updateProfileUserIcon")]
    public ApiTavrinResponseUserProfileUpdateProfileUserIcon ShowIcon(
        Request request,
        ApiTavrinRequestUserProfileUpdateProfileUserIcon body
    )
    {
        // The last two digits are the colour behind the picture.
        request.Require(
            int.TryParse(body.userIconId, out int id)
                && Server.Masters.Rows<UserIconMaster>().Any(icon => icon.userIconId == (id - id % 100).ToString()),
            ErrorCode.GAME_ITEM_NOT_FOUND
        );
        // Kept as it was sent, with the colour digits that the check left aside.
        request.Player.IconId = body.userIconId;
        request.Store.Save(request.Player);
        return new ApiTavrinResponseUserProfileUpdateProfileUserIcon();
    }

    /// <summary>Counts places by category for the profile.</summary>
    public override void Happened(Request request, Happening happening)
    {
        // For this event Detail holds the race category and Value the place. Other events pass by
        // without a count.
        if (happening.Name == "raceRun")
            Places.Count(request, (int)happening.Detail, (int)happening.Value);
    }

    /// <summary>
    /// Serves players and computer players alike, depending on which field of the team mate is
    /// filled. Whoever has no team gets an empty record, not null.
    /// </summary>
    private static ProfileTeam TeamOf(Request request, TeamMate who)
    {
        Teams.Teams teams = request.Service<Teams.Teams>();
        return teams.Find(teams.TeamOf(who)) is { } team
            ? new ProfileTeam
            {
                userTeamId = (int)team.Id,
                leaderProfileId = teams.ProfileOf(team.Leader),
                emblem = team.Emblem,
                name = team.Name,
                shortName = team.ShortName,
            }
            : new ProfileTeam();
    }

    /// <summary>The cup that takes entrants and is held by a player.</summary>
    private static ProfileUserCup? CupOf(Request request, PlayerDocument player)
    {
        // Tickets can also be for cups of other hosts. Those drop out by the comparison with the
        // host, and so does a ticket whose cup isn't found, since null equals no owner. The first
        // cup left that isn't over is shown.
        Cups.Cups cups = request.Service<Cups.Cups>();
        return Told(
            request,
            request
                .Store.All<CupTicketDocument>(player.Owner)
                .Select(ticket => cups.Find(ticket.Id))
                .FirstOrDefault(cup => cup?.Host == player.Owner && !cup.IsOver)
        );
    }

    /// <summary>
    /// Takes null and gives it back, so callers can hand over the result of a search directly. The
    /// cups are those of the asker: whether the cup counts as entered is about the person looking,
    /// not about the host.
    /// </summary>
    private static ProfileUserCup? Told(Request request, CupDocument? cup)
    {
        Cups.Cups cups = request.Service<Cups.Cups>();
        return cup is null
            ? null
            : new ProfileUserCup
            {
                userCupId = (int)cup.Id,
                name = cup.Name,
                roomId = cups.KeyTold(cup),
                isEntryTournament = cups.Mine(cup) is not null,
                status = (int)cups.Status(cup),
            };
    }

    private ClassLevel BestClass(Request request, long owner)
    {
        // Only the latest card is read, and the higher of its two classes counts: class 2 with a
        // best class of 3 gives the entry at 3. Without a card it is the first class.
        SeasonCardDocument? card = SeasonsOf(request, owner).LastOrDefault();
        return Server.Seasons.Classes[Math.Max(card?.Class ?? 0, card?.BestClass ?? 0)].Record;
    }

    /// <summary>Up to this season. A wrong date may have made cards of later ones.</summary>
    private List<SeasonCardDocument> SeasonsOf(Request request, long owner) =>
        request.Service<Seasons>().CardsOf(owner).FindAll(season => season.Id <= request.Service<Seasons>().Now.Id);

    /// <summary>The people have the trophies of all classes up to their own.</summary>
    private UserDisplayData Display(Person person)
    {
        // Display makes a new object at each call, so the count set here reaches no other card.
        UserDisplayData shown = person.Display;
        // Steps count from 0: somebody in the class with step 2 has the trophies of steps 0, 1 and
        // 2, which makes 3.
        shown.trophyCount = Server.Seasons.Class(Server.People.ClassOf(person)).Step + 1;
        return shown;
    }

    private static UserDisplayData Display(Request request, PlayerDocument player)
    {
        UserDisplayData shown = Shown.Display(player);
        // Counts different trophies and not pieces: a stack of three adds one, a used-up stack
        // nothing.
        shown.trophyCount = request
            .Store.All<StackDocument>(player.Owner)
            .Count(item => item.Quantity > 0 && ItemID.GetSubCategory(item.ItemId) == Definitions.Item.SUB_CATEGORY_KEY_ITEM_TROPHY);
        return shown;
    }

    /// <summary>
    /// Throws for an unknown id, so callers never have to deal with null.
    /// </summary>
    private static PlayerDocument Find(Request request, string profileId) =>
        PlayerDocument.WithAccount(request.Store, profileId) ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_USER);

    /// <summary>Somebody whose race record the player may see.</summary>
    private static PlayerDocument FindOpen(Request request, string profileId)
    {
        PlayerDocument player = Find(request, profileId);
        // Players may see their own record even while they hide it. The error differs from that
        // for an unknown player.
        request.Require(player.Owner == request.UserId || !player.HidesHistory, ErrorCode.GAME_PROFILE_VALIDATE_RACE_CATEGORY);
        return player;
    }

    /// <summary>
    /// Tells whether the asker follows the profile, not the other way round. The id must be a
    /// number, or parsing throws; callers pass the id of somebody already found, not the text from
    /// the request.
    /// </summary>
    private static int FollowBit(Request request, string profileId) =>
        request.Store.Find<FollowDocument>(request.UserId, long.Parse(profileId)) is null
            ? 0
            : Definitions.UserProfile.PROFILE_BIT_STATUS_FRIEND_USER;

    /// <summary>
    /// The short totals on the card, from the same counters as the full ones in Totals. For cups
    /// only the number of runs is given.
    /// </summary>
    private static UserAchievement Achievement(Request request, PlayerDocument player)
    {
        Places official = new(request, player.Owner, Definitions.RaceCategory.OFFICIAL);
        Places friend = new(request, player.Owner, Definitions.RaceCategory.FRIEND);
        Places cup = new(request, player.Owner, Definitions.RaceCategory.USER_CUP);
        return new UserAchievement
        {
            raceOfficialRunCount = official.Runs,
            raceOfficialPrizeCount = official.Prizes,
            raceOfficialWinCount = official.Of(1),
            raceFriendRunCount = friend.Runs,
            raceFriendPrizeCount = friend.Prizes,
            raceFriendWinCount = friend.Of(1),
            raceUserCupRunCount = cup.Runs,
        };
    }

    /// <summary>The rounds of cups whose results the player has seen, the last one first.</summary>
    private static IEnumerable<RaceResult> CupRaces(Request request, long owner)
    {
        // Own lists the cups of the request's user, so this too needs a request in the owner's
        // name.
        Cups.Cups cups = new Request(request.Server, request.Store, owner, request.Host).Service<Cups.Cups>();
        // Cups are ordered by the start of their first round, and their rounds then run backwards.
        // Seen is the number of rounds whose results the player has looked at: 3 gives rounds 2, 1
        // and 0, and later ones stay out so that no result is given away. Results are made one by
        // one, so a caller who takes 50 stops the walk there.
        foreach ((CupDocument cup, CupTicketDocument ticket) in cups.Own.OrderByDescending(own => own.Cup.Starts[0]))
            for (int round = ticket.Seen - 1; round >= 0; round--)
                foreach (CupMatch match in cup.Rounds[round])
                {
                    // The lines stand in finishing order, so the index gives the place: index 0
                    // becomes position 1. A match without the owner gives -1 and is skipped.
                    int place = match.Lines.FindIndex(line => cup.Entrants[line.Entrant].UserId == owner);
                    if (place < 0)
                        continue;
                    // The time of entry is the start of the round, and a missing machine leaves
                    // its name empty.
                    yield return new RaceResult
                    {
                        raceCategory = Definitions.RaceCategory.USER_CUP,
                        raceName = $"{cup.Name}, {CupRecords.Name(round + 1)}",
                        courseName = cup.Course.name,
                        machineName = cup.Entrants[match.Lines[place].Entrant].Machine?.Record.name ?? "",
                        position = place + 1,
                        time = match.Lines[place].Time,
                        entryUnixTime = (uint)cup.Starts[round],
                    };
                }
    }

    /// <summary>How a player's races of one category ended.</summary>
    private sealed class Places(Request request, long owner, int category)
    {
        /// <summary>
        /// All runs, also the retired ones. The key must match the one that Count writes.
        /// </summary>
        public int Runs => (int)request.Store.Count(owner, $"races:{category}", Counters.Ever);

        /// <summary>
        /// A prize is one of the first three places.
        /// </summary>
        public int Prizes => Of(1) + Of(2) + Of(3);

        /// <summary>The last places, in the order in which a graph runs: the newest at the end. 0 for a retired run.</summary>
        public List<int> Last =>
            [
                .. request
                    .Store.All<EntryDocument>(owner)
                    .Where(entry => entry.Category == category && entry.Payment is not null)
                    .TakeLast(LastRaces)
                    .Select(entry => entry.HasFinished ? entry.Position : 0),
            ];

        /// <summary>
        /// Without runs there is nothing to divide by, so the rate is 0. Multiplying comes before
        /// dividing to keep the digits: 2 of 3 runs give 200,000 / 3, cut to 66,666.
        /// </summary>
        public int FinishRate =>
            Runs == 0 ? 0 : (int)(FullRate * request.Store.Count(owner, $"races:{category}:finished", Counters.Ever) / Runs);

        /// <summary>
        /// Count writes places 1 to 5 only, so asking for another finds nothing counted.
        /// </summary>
        public int Of(int place) => (int)request.Store.Count(owner, $"races:{category}:{place}", Counters.Ever);

        /// <summary>
        /// Writes for the user of the request, whereas the properties above read for any owner. A
        /// third place raises the counters for runs, for place 3 and for finished runs.
        /// </summary>
        public static void Count(Request request, int category, int place)
        {
            request.Counters.Use($"races:{category}", Counters.Ever);
            // A place outside 1 to 5, such as 0 for a retired run, counts as a run but not as
            // finished, which lowers the finish rate.
            if (place is >= 1 and <= 5)
            {
                request.Counters.Use($"races:{category}:{place}", Counters.Ever);
                request.Counters.Use($"races:{category}:finished", Counters.Ever);
            }
        }
    }
}
