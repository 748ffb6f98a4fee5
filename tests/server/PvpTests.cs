/*
 * Plays PvP through the server's commands: draw courses, list rivals, enter a race, start it,
 * consent to its result, and go on to the next race or season. EnterAsync chains the three
 * requests that lead to a race entry, whose id the later requests need; the other helpers send one
 * request each. States that would take long to reach are written straight into the store, and
 * moving the clock by 14 days brings the next season. Refusals are sent with CallAsync, after
 * which player.Code holds the error.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;
using Tavrin.Server.Pvp;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server;

/// <summary>PvP from the drawn courses to the next race.</summary>
public class PvpTests
{
    /// <summary>
    /// Ticket is what scouting a rival takes, RevengeTicket what a consent with revenge = 1 takes.
    /// </summary>
    private const int Ticket = 51100600,
        RevengeTicket = 51202700;

    [Fact]
    public async Task A_race_is_scored_once_and_frees_the_next()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        Machine machine = await player.OpenKitAsync();
        ApiTavrinResponsePvpInfo season = await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info");
        // pvpStatus is 1 while no race is open and turns to 2 further down, once one has been
        // entered.
        Assert.Equal(1, season.pvpStatus);

        List<PvpCourseInfo> first = (await CoursesAsync(player, season.pvpSeasonId, 0)).pvpCourseInfoList;
        ApiTavrinResponseRacePvpCourseList courses = await CoursesAsync(player, season.pvpSeasonId, 1);
        // The ids of both draws are pooled and four different ones must come out. Two draws of the
        // same two courses would leave only two.
        Assert.Equal((1, 4), (courses.status, first.Concat(courses.pvpCourseInfoList).DistinctBy(course => course.id).Count()));
        await player.CallAsync<ApiTavrinResponseRacePvpCourseList>(
            "race/pvp/courseList",
            new ApiTavrinRequestRacePvpCourseList { pvpSeasonId = season.pvpSeasonId, status = 1 }
        );
        // The one redraw is used up, so a second is refused.
        Assert.Equal(27002, player.Code);

        // The second course is taken on purpose: below it must have moved to the first place of
        // the list, which the first course would have held anyway.
        long entry = await EnterAsync(player, season.pvpSeasonId, courses.pvpCourseInfoList[1].id, machine);
        ApiTavrinResponsePvpInfo open = await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info");
        Assert.Equal((2, entry, 9), (open.pvpStatus, open.raceEntryId, open.raceCategory));
        Assert.Equal(courses.pvpCourseInfoList[1].id, (await CoursesAsync(player, season.pvpSeasonId, 0)).pvpCourseInfoList[0].id);

        ApiTavrinRequestRacePvpResultInfo ask = new() { raceEntryId = entry, raceCategory = 9 };
        // Before the start there is no result yet, and position 0 says so.
        Assert.Equal(0, (await player.DoAsync<ApiTavrinResponseRacePvpResultInfo>("race/pvp/resultInfo", ask)).myPosition);
        await player.DoAsync<ApiTavrinResponseRaceStart>(
            "race/start",
            new ApiTavrinRequestRaceStart
            {
                raceEntryId = entry,
                raceCategory = 9,
                score = 120,
            }
        );
        ApiTavrinResponseRacePvpResultInfo result = await player.DoAsync<ApiTavrinResponseRacePvpResultInfo>("race/pvp/resultInfo", ask);
        // Once the race has run there are two results, and the player has a place among them.
        Assert.Equal((true, 2), (result.myPosition > 0, result.raceResultInfoList.Count));

        ApiTavrinResponseRacePvpConsentRace paid = await ConsentAsync(player, season.pvpSeasonId, entry);
        Assert.Equal(paid.pvpInfo!.gekisouPoint, paid.bonusList.Sum());
        // The race may be won or lost, so both outcomes are accepted: a win brings the two bonuses
        // as battle points, a defeat brings 0.
        Assert.Equal(result.myPosition == 1 ? paid.bonusWin + paid.bonusStrong : 0, paid.pvpInfo.battlePoint);
        Assert.Equal(14, paid.pvpInfo.remainPlay);
        await player.CallAsync<ApiTavrinResponseRacePvpConsentRace>(
            "race/pvp/consentRace",
            new ApiTavrinRequestRacePvpConsentRace
            {
                raceEntryId = entry,
                raceCategory = 9,
                pvpSeasonId = season.pvpSeasonId,
            }
        );
        // The same entry cannot be consented to again, so its points are paid only once.
        Assert.Equal(27006, player.Code);
        // The redraw had set the status to 1. With the race settled it is 0 again, and the next
        // race can be chosen.
        Assert.Equal(0, (await CoursesAsync(player, season.pvpSeasonId, 0)).status);
    }

    [Fact]
    public async Task Tickets_are_sold_from_the_day_pvp_opens()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        // The player has cleared nothing yet, so the shop must not offer the ticket.
        Assert.DoesNotContain(Ticket, await SoldAsync(player));

        // Stores map 1015 as cleared instead of playing up to it. The shop has to notice this at
        // the next request, without a new login.
        await server.Server.WithStoreAsync(store =>
        {
            store.Save(
                new MapDocument
                {
                    Owner = player.UserId,
                    Id = 1015,
                    Cleared = true,
                }
            );
            return true;
        });
        // The shop may sell other things as well; only these two have to be among them.
        Assert.Superset(new HashSet<int> { Ticket, RevengeTicket }, await SoldAsync(player)); // on the first level of all
    }

    /// <summary>
    /// Flattens categories, contents and items to a set of item ids, so an item sold in several
    /// places counts once.
    /// </summary>
    private static async Task<HashSet<int>> SoldAsync(TestClient player) =>
        [
            .. (await player.DoAsync<ApiTavrinResponseShopLineup>("shop/lineup"))
                .shopLineup.SelectMany(category => category.shopContentsList)
                .SelectMany(contents => contents.itemList)
                .Select(item => item.itemId),
        ];

    [Fact]
    public async Task A_revenge_keeps_course_and_rival_and_is_free()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        Machine machine = await player.OpenKitAsync();
        // Just one ticket of each kind is given, so whatever is charged twice would fail.
        await server.GiveAsync(player, RevengeTicket, 1);
        await server.GiveAsync(player, Ticket, 1);
        int season = (await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).pvpSeasonId;
        int course = (await CoursesAsync(player, season, 0)).pvpCourseInfoList[0].id;

        ApiTavrinResponseRacePvpRivalList rivals = await RivalsAsync(player, season, course);
        // The third rival is the strong one, as the check on strong confirms.
        ApiTavrinRequestRacePvpScout scout = new() { pvpSeasonId = season, rivalId = rivals.pvpRivalInfoList[2].id };
        PvpRivalInfo scouted = (await player.DoAsync<ApiTavrinResponseRacePvpScout>("race/pvp/scout", scout)).pvpRivalInfo!;
        Assert.Equal((1, 1, 6), (scouted.strong, scouted.scout, scouted.basicParamList.Count));
        // Scouting the same rival again must work although the only ticket is gone: what was paid
        // for once stays known.
        await player.DoAsync<ApiTavrinResponseRacePvpScout>("race/pvp/scout", scout);

        long entry = await EnterAsync(player, season, course, machine);
        ApiTavrinResponseRacePvpConsentRace again = await ConsentAsync(player, season, entry, 1);
        // A consent with revenge opens a revenge instead of paying out: no points and no
        // experience, yet the play is counted and 14 remain.
        Assert.Equal(
            (1, 0, 0, 14),
            (again.pvpInfo!.revengeCount, again.pvpInfo.gekisouPoint, again.addExpPointInfo!.addPoint, again.pvpInfo.remainPlay)
        );
        // Status 2 marks the revenge, and the first rival is the one raced before, since
        // EnterAsync takes the first of the list.
        Assert.Equal(
            (2, rivals.pvpRivalInfoList[0].id),
            ((await RivalsAsync(player, season, course)).status, (await RivalsAsync(player, season, course)).pvpRivalInfoList[0].id)
        );
        long second = await EnterAsync(player, season, course, machine);
        // The tuple is evaluated from left to right, so the consent is done before the courses are
        // asked for. The number of plays is still 14: a race and its revenge cost one play
        // together.
        Assert.Equal(
            (0, 14),
            (
                (await ConsentAsync(player, season, second)).pvpInfo!.revengeCount,
                (await CoursesAsync(player, season, 0)).pvpInfo!.remainPlay
            )
        );
    }

    /// <summary>One rival is another player, who has tuned his machine since.</summary>
    [Fact]
    public async Task A_ticket_tells_what_a_rival_races_with()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient other = await server.RacerAsync(),
            player = await server.RacerAsync();
        // One ticket for each of the three rivals.
        await server.GiveAsync(player, Ticket, 3);
        int season = (await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).pvpSeasonId;
        Machine machine = await other.MachineAsync();
        // The other player enters with his machine as it is and only then takes two front rollers
        // off, so his machine now differs from the one he entered with.
        await EnterAsync(other, season, (await CoursesAsync(other, season, 0)).pvpCourseInfoList[0].id, machine);
        await other.DoAsync<ApiTavrinResponseMachineUpdateMachineSetting>(
            "machine/updateMachineSetting",
            new ApiTavrinRequestMachineUpdateMachineSetting
            {
                machineId = machine.machineId,
                purgePositionIdList = [Definitions.PositionId.FRONT_ROLLER_TOP, Definitions.PositionId.FRONT_ROLLER_BOTTOM],
            }
        );
        int course = (await CoursesAsync(player, season, 0)).pvpCourseInfoList[0].id,
            others = 0;
        foreach (PvpRivalInfo drawn in (await RivalsAsync(player, season, course)).pvpRivalInfoList)
        {
            PvpRivalInfo rival = (
                await player.DoAsync<ApiTavrinResponseRacePvpScout>(
                    "race/pvp/scout",
                    new ApiTavrinRequestRacePvpScout { pvpSeasonId = season, rivalId = drawn.id }
                )
            ).pvpRivalInfo!;
            // Counts the rival who is the other player. The check after the loop makes sure that
            // he was drawn at all, for without him the changed machine would go untested.
            others += rival.profileId == machine.profileId ? 1 : 0;
            // Races show this number beside the machine.
            List<RaceParam> raced = rival.machine!.calcBasicParams;
            // The machine holds raw values, the ticket tells them in units: a raw 1200 with a div
            // of 100 counts as 12. Max keeps a div of 0 from dividing by zero. Both sums are cut
            // to whole numbers before they are compared, and a parameter that the ticket does not
            // tell makes the test fail.
            Assert.Equal(
                (int)
                    raced.Sum(param =>
                        param.value / Math.Max(1, RaceTables.Default.Units.First(unit => unit.paramUnitsId == param.paramUnitsId).div)
                    ),
                (int)raced.Sum(param => rival.basicParamList.Find(told => told.raceBasicParamId == param.paramUnitsId)!.value)
            );
        }
        Assert.Equal(1, others);
    }

    [Fact]
    public async Task A_revenge_that_the_season_left_no_time_for_gives_its_ticket_back()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        Machine machine = await player.OpenKitAsync();
        await server.GiveAsync(player, RevengeTicket, 1);
        int season = (await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).pvpSeasonId;
        long entry = await EnterAsync(player, season, (await CoursesAsync(player, season, 0)).pvpCourseInfoList[0].id, machine);
        // Takes the revenge ticket, but the revenge is not raced before the season ends.
        await ConsentAsync(player, season, entry, 1);
        // The first round sees the ticket come back. The second lets another season pass: the
        // present must still be there, and still only once.
        for (int i = 0; i < 2; i++)
        {
            server.Wait(TimeSpan.FromDays(14));
            await player.LoginAsync();
            Present back = Assert.Single(
                (await player.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList")).presentList,
                static present => present.titleTextId == "TEXT_ID_PRESENT_PVP_UNFINISHED"
            );
            Assert.Equal((RevengeTicket, 1), (back.itemId, back.quantity));
        }
    }

    [Fact]
    public async Task A_finished_season_sends_its_rewards_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        Machine machine = await player.OpenKitAsync();
        int season = (await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).pvpSeasonId;
        long entry = await EnterAsync(player, season, (await CoursesAsync(player, season, 0)).pvpCourseInfoList[0].id, machine);
        // The first race is settled and counts for the season; the one entered next stays open and
        // has taken a power cell.
        await ConsentAsync(player, season, entry);
        await server.GiveAsync(player, MachineBuild.PowerCells, 1);
        long held_open = await EnterAsync(
            player,
            season,
            (await CoursesAsync(player, season, 0)).pvpCourseInfoList[0].id,
            machine,
            MachineBuild.PowerCells
        );

        server.Wait(TimeSpan.FromDays(14));
        await player.CallAsync<ApiTavrinResponseRacePvpConsentRace>(
            "race/pvp/consentRace",
            new ApiTavrinRequestRacePvpConsentRace
            {
                raceEntryId = held_open,
                raceCategory = 9,
                pvpSeasonId = season,
            }
        );
        // The open race belongs to a season that is over, so consent comes too late.
        Assert.Equal(Protocol.Definitions.ErrorCode.GAME_PVP_BATTLE_NOT_OPEN, player.Code);
        await player.LoginAsync();
        // What the race took that nobody has finished: the play itself was free.
        Present back = Assert.Single(
            (await player.DoAsync<ApiTavrinResponsePresentPresentList>("present/presentList")).presentList,
            static present => present.titleTextId == "TEXT_ID_PRESENT_PVP_UNFINISHED"
        );
        Assert.Equal((MachineBuild.PowerCells, 1), (back.itemId, back.quantity));
        // The finished season waits to be confirmed by the player.
        Assert.Equal(season, Assert.Single((await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).requiredConfirmPvpSeasonIdList));
        ApiTavrinResponsePvpResult result = await player.DoAsync<ApiTavrinResponsePvpResult>(
            "pvp/result",
            new ApiTavrinRequestPvpResult { pvpSeasonId = season }
        );
        // Two races were entered but only one was settled, so one battle counts, and the result is
        // final.
        Assert.Equal((1, 1), (result.numberOfBattle, result.isFixed));
        // Opening the courses of the next season must not make the server forget that the last one
        // is still to be told.
        await CoursesAsync(player, season + 1, 0);
        server.Wait(TimeSpan.FromSeconds(1));
        await player.LoginAsync(); // the game was closed before the end of it: that and the next season's start are told again
        ApiTavrinResponsePvpInfo again = await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info");
        Assert.Equal((season, 1), (Assert.Single(again.requiredConfirmPvpSeasonIdList), again.pvpStatus));
        await player.DoAsync<ApiTavrinResponsePvpResult>("pvp/result", new ApiTavrinRequestPvpResult { pvpSeasonId = season });
        Assert.InRange(result.ranking, 2, 301);
        ApiTavrinResponsePvpInfo told = await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info");
        // Asked right after the result, with no login in between, the season is no longer waiting
        // and the status goes from 1 to 2.
        Assert.Equal((0, 2), (told.requiredConfirmPvpSeasonIdList.Count, told.pvpStatus));
        ApiTavrinResponsePvpRankingList ranking = await player.DoAsync<ApiTavrinResponsePvpRankingList>(
            "pvp/rankingList",
            new ApiTavrinRequestPvpRankingList { pvpSeasonId = season, searchList = [new RankingSearch { type = 1 }] }
        );
        // The list shows the top 20, and the player's own rank comes beside it, the same as in the
        // result.
        Assert.Equal((20, result.ranking), (ranking.topRankingList.Count, ranking.ownRanking!.rank));
    }

    /// <summary>
    /// fewest is the least number of different bodies in both draws together. Each draw shows
    /// three, so 5 lets one body return (3 + 3 - 1), while 3 lets all three return.
    /// </summary>
    [Theory]
    [InlineData(0.5, 5)]
    [InlineData(0.7, 3)]
    [InlineData(0.9, 3)]
    [InlineData(1.0, 3)]
    [InlineData(1.1, 3)]
    [InlineData(1.2, 3)]
    [InlineData(1.35, 3)] // few machines are that fast
    public async Task Other_rivals_come_with_other_bodies_as_far_as_there_are_any(double strength, int fewest)
    {
        await using TestServer server = await TestServer.StartAsync();
        // Rivals are drawn, so one player could pass by luck; twelve make that less likely.
        for (int i = 0; i < 12; i++)
        {
            using TestClient player = await server.NewPlayerAsync();
            await player.LoginAsync();
            await player.OpenKitAsync();
            int season = (await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).pvpSeasonId;
            // The card with its strength has to be stored before the first draw, because the
            // rivals are to fit it.
            await server.Server.WithStoreAsync(store =>
            {
                store.Save(
                    new PvpCardDocument
                    {
                        Owner = player.UserId,
                        Id = season,
                        Strength = strength,
                    }
                );
                return true;
            });
            int course = (await CoursesAsync(player, season, 0)).pvpCourseInfoList[0].id;
            // The first list is asked for with status 0, then refused with status 1, which brings
            // the others. The order of the two declarations is the order of the requests.
            ApiTavrinResponseRacePvpRivalList refused = await RivalsAsync(player, season, course),
                others = await RivalsAsync(player, season, course, 1);
            Assert.Equal((3, 3), (Bodies(refused).Count(), Bodies(others).Count()));
            Assert.InRange(Bodies(refused).Union(Bodies(others)).Count(), fewest, 6);
            // A body may come back, but then in another colour: all six pairs of body and colour
            // have to differ, within a draw and between the two.
            Assert.Equal(6, Looks(refused).Union(Looks(others)).Count());
            Assert.Empty(
                refused.pvpRivalInfoList.Select(rival => rival.name).Intersect(others.pvpRivalInfoList.Select(rival => rival.name))
            );
        }

        static IEnumerable<int> Bodies(ApiTavrinResponseRacePvpRivalList list) =>
            list
                .pvpRivalInfoList.Select(static rival =>
                    rival.machine!.machinePartsSettingList.Find(static one => one.positionId == Definitions.PositionId.BODY)!.parts!.partsId
                )
                .Distinct();

        // Repeats are not removed here. Union does that in the check, so a look that occurs twice
        // in one list lowers the count below 6.
        static IEnumerable<(int, long)> Looks(ApiTavrinResponseRacePvpRivalList list) =>
            list.pvpRivalInfoList.Select(static rival =>
                (
                    rival
                        .machine!.machinePartsSettingList.Find(static one => one.positionId == Definitions.PositionId.BODY)!
                        .parts!.partsId,
                    MachinePaint.ColourOf(rival.machine)
                )
            );
    }

    [Fact]
    public async Task The_last_emblem_opens_in_the_second_week_and_some_seasons_silence_skills()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // Seasons follow the server's clock, which the test moves, and not that of the machine it
        // runs on.
        PvpSeason season = server.Server.Pvp.At(server.GetUtcNow().ToUnixTimeSeconds());
        // The points are exactly enough for a promotion from grade 25, so only the date can hold
        // it back.
        await server.Server.WithStoreAsync(store =>
        {
            store.Save(
                new PvpCardDocument
                {
                    Owner = player.UserId,
                    Id = season.Id,
                    Grade = 25,
                    BattlePoints = server.Server.Pvp.PromotionAt,
                }
            );
            return true;
        });
        // In the first week the limit is reported and the promotion is not; the grade opens 7 *
        // 86400 seconds after the season's start.
        Assert.Equal((1, 0, season.Start + 7 * 86400), await StandingAsync());
        server.Wait(TimeSpan.FromDays(7));
        await player.LoginAsync();
        // The same points now bring the promotion, with no race in between: the week alone has
        // made the difference.
        Assert.Equal((0, 1, season.Start + 7 * 86400), await StandingAsync());
        await server.Server.WithStoreAsync(store =>
        {
            // Puts the player on the highest grade, whose number is the count of grades.
            store.Save(
                new PvpCardDocument
                {
                    Owner = player.UserId,
                    Id = season.Id,
                    Grade = server.Server.Pvp.Grades.Count,
                }
            );
            return true;
        });
        // The pattern only drops the third value, the opening time. It matches every tuple, so the
        // default is not reached.
        Assert.Equal((2, 0), (await StandingAsync()) is var (limit, series, _) ? (limit, series) : default); // no next series to collect for

        List<int> rules = [];
        // Looks at four seasons in a row, 14 days apart, each after a new login.
        for (int i = 0; i < 4; i++)
        {
            await player.LoginAsync();
            rules.Add((await player.DoAsync<ApiTavrinResponseRacePvpDetailInfo>("race/pvp/detailInfo")).effectRegulationList.Count);
            Assert.Equal(rules[^1], (await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).regulationCategoryList.Count); // a sign tells of them
            server.Wait(TimeSpan.FromDays(14));
        }
        // Two rules in four seasons: some seasons have them and others have none.
        Assert.Equal(2, rules.Sum());

        // Reads the standing from the card that comes with the course list. Status 0 asks for no
        // redraw, so reading it uses nothing up.
        async Task<(int, int, long)> StandingAsync()
        {
            PvpInfo info = (await CoursesAsync(player, season.Id, 0)).pvpInfo!;
            return (info.bpLimitStatus, info.promotion, info.gradeOpenAt);
        }
    }

    /// <summary>
    /// Enters against the first rival of the list and returns the entry's id. readyRace must come
    /// before entryRace, because only it names the rival, while entryRace names the machine and the
    /// battery. A battery of 0 means that no item is used.
    /// </summary>
    private static async Task<long> EnterAsync(TestClient player, int season, int course, Machine machine, int battery = 0)
    {
        PvpRivalInfo rival = (await RivalsAsync(player, season, course)).pvpRivalInfoList[0];
        await player.DoAsync<ApiTavrinResponseRacePvpReadyRace>(
            "race/pvp/readyRace",
            new ApiTavrinRequestRacePvpReadyRace { pvpSeasonId = season, rivalId = rival.id }
        );
        return (
            await player.DoAsync<ApiTavrinResponseRacePvpEntryRace>(
                "race/pvp/entryRace",
                new ApiTavrinRequestRacePvpEntryRace
                {
                    pvpSeasonId = season,
                    machineId = (int)machine.machineId,
                    batteryItemId = battery,
                }
            )
        ).raceEntry!.raceEntryId;
    }

    /// <summary>
    /// Status 0 gets the current courses and 1 asks for other ones.
    /// </summary>
    private static Task<ApiTavrinResponseRacePvpCourseList> CoursesAsync(TestClient player, int season, int status) =>
        player.DoAsync<ApiTavrinResponseRacePvpCourseList>(
            "race/pvp/courseList",
            new ApiTavrinRequestRacePvpCourseList { pvpSeasonId = season, status = status }
        );

    /// <summary>
    /// As with the courses, status 1 refuses the rivals shown and asks for others.
    /// </summary>
    private static Task<ApiTavrinResponseRacePvpRivalList> RivalsAsync(TestClient player, int season, int course, int status = 0) =>
        player.DoAsync<ApiTavrinResponseRacePvpRivalList>(
            "race/pvp/rivalList",
            new ApiTavrinRequestRacePvpRivalList
            {
                pvpSeasonId = season,
                courseId = course,
                status = status,
            }
        );

    /// <summary>
    /// Settles a race that was entered; revenge = 1 takes a revenge ticket instead of accepting the
    /// result. The category 9 is the one that pvp/info reports for an open PvP race.
    /// </summary>
    private static Task<ApiTavrinResponseRacePvpConsentRace> ConsentAsync(TestClient player, int season, long entry, int revenge = 0) =>
        player.DoAsync<ApiTavrinResponseRacePvpConsentRace>(
            "race/pvp/consentRace",
            new ApiTavrinRequestRacePvpConsentRace
            {
                raceEntryId = entry,
                raceCategory = 9,
                pvpSeasonId = season,
                revenge = revenge,
            }
        );
}
