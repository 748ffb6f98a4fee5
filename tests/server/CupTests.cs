/*
 * Plays whole cups against a test server and checks what players get to see, pay and win. Each
 * test starts its own server, signs racers in as TestClients and lets time pass with server.Wait,
 * so that a cup of hours or days runs at once. The usual path is to open a cup, enter it, wait for
 * rounds or for its end, and then read it and take the rewards; each step needs the state that the
 * one before left on the server. Where the calls of a client can't show or cause something, a test
 * goes to the store itself through WithStoreAsync.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server.Cups;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server;

/// <summary>Cups that players and people hold.</summary>
public class CupTests
{
    /// <summary>
    /// Item id of what a cup costs and of its entry fee in the orders below; GiveAsync and the
    /// orders have to name the same one, or the balance in the price test wouldn't fit.
    /// </summary>
    private const int Coins = 60200100;

    /// <summary>
    /// Tidying runs twice. The first run, 40 days on, has to leave the cup, as neither player has
    /// taken his prizes; the second, a day after both took them, has to remove it with its tickets
    /// and films.
    /// </summary>
    [Fact]
    public async Task An_old_cup_goes_with_all_its_papers_once_its_prizes_are_taken()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            guest = await server.RacerAsync();
        int id = (await host.OpenCupAsync()).userCupId;
        await guest.EnterCupAsync(id);
        server.Wait(TimeSpan.FromDays(40));
        await server.Server.Upkeep.TidyAsync();
        // Both have to take theirs before the papers may go. The host never entered, yet he has a
        // reward to take as the owner.
        foreach (TestClient player in new[] { host, guest })
        {
            await player.DoAsync<ApiTavrinResponseUserCupReceiveReward>(
                "userCup/receiveReward",
                new ApiTavrinRequestUserCupReceiveReward { userCupId = id }
            );
        }
        // Taking the prizes removes nothing by itself: the cup, one ticket for each of the two and
        // the films are still there until the next tidying.
        Assert.Equal((1, 1, 1, true), await LeftAsync());
        server.Wait(TimeSpan.FromDays(1));
        await server.Server.Upkeep.TidyAsync();
        Assert.Equal((0, 0, 0, false), await LeftAsync());

        // Cups and films are kept under the id 0, tickets under the id of the player who holds
        // them, so each kind is counted where it lies.
        Task<(int, int, int, bool)> LeftAsync() =>
            server.Server.WithStoreAsync(store =>
                (
                    store.All<CupDocument>(0).Count,
                    store.All<CupTicketDocument>(host.UserId).Count,
                    store.All<CupTicketDocument>(guest.UserId).Count,
                    store.Any<RaceFilmDocument>(0)
                )
            );
    }

    /// <summary>What was read just before its end still holds while the player writes his texts.</summary>
    [Fact]
    public async Task At_the_weekend_a_kind_of_cup_costs_less()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync();
        // The order below names course 2 as myCourseId, so the host has to have built it first.
        await host.BuildCourseAsync(2);
        server.Wait(new TimeSpan(4, 15, 50, 0)); // Monday, ten minutes before the day changes
        // Assert.Single also makes sure that no second plan is on sale at the same time, and hands
        // back the one that is.
        UserCupPlan sale = Assert.Single((await PlansAsync()).planList, static plan => plan.isSale);
        // The server's own plan keeps the usual price, while the list sent to the player carries
        // the reduced one.
        SimpleItem usual = server.Server.Cups.Plan(sale.planId)!.costList[0];
        // Ten minutes of the sale are left, and the price is eight tenths of the usual in whole
        // numbers: 500 would become 400.
        Assert.Equal((10, usual.quantity * 8 / 10), (sale.saleRemainTimeMinute, sale.costList[0].quantity));
        Assert.True(sale.capacity * sale.revenueList[0].quantity < sale.costList[0].quantity); // or hosting would earn money
        // Twenty minutes from ten before the end lead to ten minutes after it. The list no longer
        // shows a sale, but the order below still names the sale price, as from a player who
        // opened the form in time.
        server.Wait(TimeSpan.FromMinutes(20));
        ApiTavrinResponseUserCupPlanList after = await PlansAsync();
        Assert.DoesNotContain(after.planList, static plan => plan.isSale);
        // He gets enough for the usual price. If the server charged that one, the order would
        // still go through and the balance below would show it.
        await server.GiveAsync(host, Coins, usual.quantity);
        int before = await host.CoinsAsync();
        // The start time comes from the second list, as times offered twenty minutes ago may have
        // passed; price and fees come from the first.
        await host.DoAsync<ApiTavrinResponseUserCupCreate>(
            "userCup/create",
            new ApiTavrinRequestUserCupCreate
            {
                planId = sale.planId,
                myCourseId = 2,
                roomId = Protocol.CupKey.OpenToAll,
                name = "Test cup",
                startAt = after.startAtList[0],
                costItemId = sale.costList[0].itemId,
                costItemQuantity = sale.costList[0].quantity,
                entryFeeItemId = sale.entryFeeList[0].itemId,
                entryFeeItemQuantity = sale.entryFeeList[0].quantity,
            }
        );
        // What left his purse is the sale price, so the order was taken at the price he had read.
        Assert.Equal(sale.costList[0].quantity, before - await host.CoinsAsync());

        Task<ApiTavrinResponseUserCupPlanList> PlansAsync() => host.DoAsync<ApiTavrinResponseUserCupPlanList>("userCup/planList");
    }

    /// <summary>
    /// Follows one cup from the order to the host's card. The stages build on each other: results
    /// exist after the forced start, the reward after the last round, and the history after that.
    /// </summary>
    [Fact]
    public async Task An_own_cup_runs_its_rounds_and_pays_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync();
        await host.BuildCourseAsync(2);
        ApiTavrinResponseUserCupPlanList plans = await host.DoAsync<ApiTavrinResponseUserCupPlanList>("userCup/planList");
        // With every place taken, a host doesn't earn what the cup costs.
        Assert.All(plans.planList, plan => Assert.True(plan.capacity * plan.revenueList[0].quantity < plan.costList[0].quantity));
        // Kept in a variable because it is sent twice: once to open the cup and once to be
        // refused.
        ApiTavrinRequestUserCupCreate order = new()
        {
            planId = 1,
            myCourseId = 2,
            roomId = Protocol.CupKey.OpenToAll,
            name = "Test cup",
            startAt = plans.startAtList[0],
            costItemId = Coins,
            costItemQuantity = 500,
            entryFeeItemId = Coins,
            entryFeeItemQuantity = 0,
        };
        UserCup cup = (await host.DoAsync<ApiTavrinResponseUserCupCreate>("userCup/create", order)).userCup!;
        // A new cup has status 0, stands at round 1 and has three rounds ahead.
        Assert.Equal((0, 1, 3), (cup.status, cup.round, cup.scheduleList.Count));
        // While his first cup is open, the same order is refused. CallAsync serves where a refusal
        // is expected, and Code then tells the number of it.
        await host.CallAsync<ApiTavrinResponseUserCupCreate>("userCup/create", order);
        Assert.Equal(19003, host.Code);

        using TestClient guest = await server.RacerAsync();
        Assert.True((await guest.EnterCupAsync(cup.userCupId)).isMine);
        await host.EnterCupAsync(cup.userCupId);
        // What will wait for him is marked in time, without another question.
        Assert.Equal(
            [(uint)cup.startAt, (uint)cup.endAt],
            (await host.DoAsync<ApiTavrinResponseBadgeBadgeList>("badge/badgeList"))
                .badgeList.Where(static mark => mark.buttonId == Protocol.Definitions.Button.FOOTER_RACE_USER_CUP)
                .Select(static mark => mark.openedTime)
        );
        // The host needn't wait for startAt. This comes after both have entered, and the check
        // that follows finds the entries closed.
        await host.DoAsync<ApiTavrinResponseRaceUserCupForceStart>(
            "race/userCup/forceStart",
            new ApiTavrinRequestRaceUserCupForceStart { userCupId = cup.userCupId }
        );
        // Two players entered, yet twelve are in: the free places were filled at the start. Status
        // 200 is read before the clock moves on.
        Assert.Equal((200, 12), Of(await host.CupAsync(cup.userCupId), cup => (cup.status, cup.entryCount)));
        // Ninety seconds are enough for the first round to be over and the second not yet run,
        // which the status, round 2 and confirmedRound 0 below depend on.
        server.Wait(TimeSpan.FromSeconds(90));
        cup = await host.CupAsync(cup.userCupId);
        // A forced start moves startAt too, and it still falls on a full minute.
        Assert.Equal(0, cup.startAt % 60);
        // confirmedRound is still 0 because the host hasn't looked at the results of round 1; the
        // calls below change that.
        Assert.Equal((100, 2, 0), (cup.status, cup.round, cup.confirmedRound));

        List<UserCupMatchResult> matches = (
            await host.DoAsync<ApiTavrinResponseUserCupRaceResult>(
                "userCup/raceResult",
                new ApiTavrinRequestUserCupRaceResult { userCupId = cup.userCupId, round = 1 }
            )
        ).matchResultList;
        // The lines of all matches add up to the twelve entrants, so nobody is missing from the
        // round.
        Assert.Equal(12, matches.Sum(match => match.raceResultList.Count));
        foreach (UserCupMatchResult match in matches)
        {
            // The first line of a match is its winner. Its raceEntryId opens both the details and
            // the film of that race, also for matches in which the host didn't drive.
            UserCupRaceResult line = match.raceResultList[0];
            ApiTavrinResponseRaceUserCupResultInfo result = await host.DoAsync<ApiTavrinResponseRaceUserCupResultInfo>(
                "race/userCup/resultInfo",
                new ApiTavrinRequestRaceUserCupResultInfo { raceEntryId = line.raceEntryId }
            );
            Assert.Equal(line.raceTimeMsec, result.raceResultInfoList[0].time);
            // The index is -1 if the host wasn't in this match and 0 if he won it; neither brings
            // advice. With 3 he drove here and came fourth, so hints must be there.
            bool hasLost = match.raceResultList.FindIndex(racer => racer.profileId == cup.myEntry!.profileId) > 0;
            Assert.Equal(hasLost, result.raceResultAdviceHintsTipsUrlList.Count > 0);
            RaceResultRecord film = (
                await host.DoAsync<ApiTavrinResponseRaceUserCupResult>(
                    "race/userCup/result",
                    new ApiTavrinRequestRaceUserCupResult { raceEntryId = line.raceEntryId }
                )
            ).raceResultData!;
            // The film has to show as many machines as the result has lines.
            Assert.Equal(result.raceResultInfoList.Count, film.machineList.Count);
        }
        // Having read the results of round 1, the host has it confirmed; before these calls it was
        // 0.
        Assert.Equal(1, (await host.CupAsync(cup.userCupId)).confirmedRound);

        // The two other rounds pass within these twenty minutes, without anyone asking for them in
        // between.
        server.Wait(TimeSpan.FromMinutes(20));
        cup = await host.CupAsync(cup.userCupId);
        // A cup that is over has status 900000 and no current round, and its reward can be taken.
        Assert.Equal((900000, 0, true), (cup.status, cup.round, cup.isAbleReceiveReward));
        ApiTavrinRequestUserCupReceiveReward take = new() { userCupId = cup.userCupId };
        ApiTavrinResponseUserCupReceiveReward reward = await host.DoAsync<ApiTavrinResponseUserCupReceiveReward>(
            "userCup/receiveReward",
            take
        );
        // Twelve raced, but the host's own entry brings him nothing: eleven shares of 30 make 330.
        Assert.Equal(11 * 30, reward.ownerRevenueList.Single().quantity);
        // The same request once more has to be refused, or a cup could be cashed in twice.
        await host.CallAsync<ApiTavrinResponseUserCupReceiveReward>("userCup/receiveReward", take);
        Assert.Equal(19016, host.Code);
        Assert.Equal(
            cup.myEntry!.rank,
            Assert.Single((await host.DoAsync<ApiTavrinResponseUserCupSimpleHistoryList>("userCup/simple/historyList")).userCupList).myRank
        );

        // The room was told of it when it happened.
        List<ChatPost> talk = await guest.HearAsync($"cup:{cup.userCupId}");
        // Posts of type 2 are the server's news. The text between USER_CUP_NEWS_ and the next
        // quotation mark is the kind of news. Two players entered; three rounds give two ROUND
        // posts, as the end of the last one is told as WON.
        Assert.Equal(
            ["ENTERED", "ENTERED", "ROUND", "ROUND", "WON"],
            talk.Where(static post => post.postType == 2).Select(static post => post.postBody.Split("USER_CUP_NEWS_")[1].Split('"')[0])
        );
        // News may be written later than it happened, so the timestamps have to rise in the order
        // in which the room lists the posts.
        Assert.Equal(talk.Select(static post => post.timestamp).Order(), talk.Select(static post => post.timestamp));

        // His card tells of it.
        string card = cup.myEntry.profileId;
        UserCupRaceHistoryInfo told = (
            await guest.DoAsync<ApiTavrinResponseUserProfileRaceAchievement>(
                "user/profile/raceAchievement",
                new ApiTavrinRequestUserProfileRaceAchievement { targetProfileId = card }
            )
        ).userCupRaceHistoryInfo!;
        // One cup opened, one entered, three races run, and eleven entrants besides himself, the
        // same count as the shares he was paid for.
        Assert.Equal((1, 1, 3, 11), (told.totalCreateCount, told.totalEntryCount, told.totalRunCount, told.totalEntrantCount));
        List<RaceResult> races = (
            await host.DoAsync<ApiTavrinResponseUserProfileRaceHistory>(
                "user/profile/raceHistory",
                new ApiTavrinRequestUserProfileRaceHistory
                {
                    targetProfileId = card,
                    raceCategory = Protocol.Definitions.RaceCategory.USER_CUP,
                }
            )
        ).raceResultHistoryList;
        Assert.Equal(["Test cup, Round 3", "Test cup, Round 2", "Test cup, Round 1"], races.Select(static race => race.raceName));
        // positionList runs from the oldest race to the newest and the history the other way,
        // hence Reverse. A race without a time counts as position 0 on the card, whatever position
        // its result holds.
        Assert.Equal(told.positionList, races.Select(static race => race.time > 0 ? race.position : 0).Reverse());
    }

    /// <summary>
    /// These cups stand open without any player having made one. The player enters one of them and
    /// leaves the others alone, which decides what is left after two hours.
    /// </summary>
    [Fact]
    public async Task Cups_of_the_people_take_entrants_and_keep_their_rules()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        List<MinimumUserCup> open = await SearchAsync(player);
        // Two are the least this test can do with: it enters open[0] and asks for open[1] at the
        // end.
        Assert.InRange(open.Count, 2, 3);
        UserCup cup = await player.CupAsync(open[0].userCupId);
        Assert.Equal((0, false, false), (cup.status, cup.isOwner, cup.isEntryTournament));
        Assert.NotEqual("", cup.ownerName);
        // The number on the cup and the list of entrants come from two different calls and have to
        // agree before the player adds himself.
        Assert.Equal(
            cup.entryCount,
            (
                await player.DoAsync<ApiTavrinResponseUserCupEntryUserList>(
                    "userCup/entryUserList",
                    new ApiTavrinRequestUserCupEntryUserList { userCupId = cup.userCupId }
                )
            )
                .entryList
                .Count
        );
        await player.EnterCupAsync(cup.userCupId);
        Assert.Equal(
            cup.userCupId,
            Assert.Single((await player.DoAsync<ApiTavrinResponseUserCupSimpleEntryList>("userCup/simple/entryList")).userCupList).userCupId
        );

        // Two hours are enough for the cup to fill up, run and end.
        server.Wait(TimeSpan.FromHours(2));
        cup = await player.CupAsync(cup.userCupId);
        // It raced with every place of its plan taken, however many had entered when the player
        // came.
        Assert.Equal((900000, cup.plan!.capacity), (cup.status, cup.entryCount));
        Assert.InRange(cup.myEntry!.rank, 1, cup.entryCount);
        // Nobody entered the others; they are gone.
        await player.CallAsync<ApiTavrinResponseUserCupGet>(
            "userCup/get",
            new ApiTavrinRequestUserCupGet { userCupId = open[1].userCupId }
        );
        Assert.Equal(19010, player.Code);
    }

    /// <summary>Only three cups a day pay, and the day is the cup's.</summary>
    [Fact]
    public async Task Who_looks_at_the_results_of_four_days_at_once_gets_all_shares()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            guest = await server.RacerAsync();
        List<int> cups = [];
        // Each cup gets a day of its own: it is opened and entered, and the wait takes it past its
        // end before the next one is opened. The guest's entry is what the host earns from.
        for (int day = 0; day < 4; day++)
        {
            cups.Add((await host.OpenCupAsync()).userCupId);
            await guest.EnterCupAsync(cups[^1]);
            server.Wait(TimeSpan.FromDays(1));
        }
        // All four are cashed in on one day. If the limit of three went by the day of taking, the
        // fourth would come back with an empty list.
        foreach (int cup in cups)
            Assert.NotEmpty(
                (
                    await host.DoAsync<ApiTavrinResponseUserCupReceiveReward>(
                        "userCup/receiveReward",
                        new ApiTavrinRequestUserCupReceiveReward { userCupId = cup }
                    )
                ).ownerRevenueList
            );
    }

    [Fact]
    public async Task A_cup_that_nobody_entered_ends_with_its_entries()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync();
        // The cup has a key, so its free places aren't filled up by others, and the count can stay
        // at 0.
        UserCup cup = await host.OpenCupAsync(1234);
        // Wait takes a span, so the moment wanted, 30 seconds before the start, is turned into its
        // distance from the server's clock. The cup has to be over by then, not just at its start.
        server.Wait(DateTimeOffset.FromUnixTimeSeconds(cup.startAt - 30) - server.GetUtcNow());
        Assert.Equal((900000, 0), ((await host.CupAsync(cup.userCupId)).status, cup.entryCount));
    }

    [Fact]
    public async Task Who_never_reaches_the_goal_wins_no_cup()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync();
        int id = (await host.OpenCupAsync()).userCupId;
        await host.EnterCupAsync(id);
        // No call of a client can spoil a machine like this, so the entry is changed in the store,
        // after entering and before the first round. Single holds because the host is the one
        // entrant so far.
        await server.Server.WithStoreAsync(store =>
        {
            CupDocument cup = store.All<CupDocument>(0).Single();
            cup.Entrants.Single().Machine!.Values["motorRpm"] *= 3;
            store.Save(cup);
            return true;
        });
        server.Wait(TimeSpan.FromDays(1));
        UserCup over = await host.CupAsync(id);
        // Rank 0 stands for no rank at all. Being in the cup to its end isn't enough for a place
        // or points.
        Assert.Equal((0, 0), (over.myEntry!.winningPoint, over.myEntry.rank));
        Assert.All(over.scheduleList, static round => Assert.Equal(0, round.position));
        ApiTavrinResponseUserCupReceiveReward reward = await host.DoAsync<ApiTavrinResponseUserCupReceiveReward>(
            "userCup/receiveReward",
            new ApiTavrinRequestUserCupReceiveReward { userCupId = id }
        );
        // The call itself succeeds; it just holds no prize for a rank.
        Assert.Empty(reward.rankingRewardList);
    }

    /// <summary>
    /// Three views of one cup: the host who opened it, a friend who knows the key and a stranger
    /// who has just the cup's number. The second half looks at it again after its end, when it can
    /// be read but not written to.
    /// </summary>
    [Fact]
    public async Task A_cup_with_a_key_is_for_friends_alone_and_read_the_day_after()
    {
        const int Key = 1234;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            friend = await server.RacerAsync(),
            stranger = await server.RacerAsync();
        int id = (await host.OpenCupAsync(Key)).userCupId;
        string room = $"cup:{id}";
        await host.EnterCupAsync(id);
        // The key leads the friend to the cup; he needs no number from the host.
        Assert.Equal(
            id,
            (
                await friend.DoAsync<ApiTavrinResponseUserCupGetByRoomId>(
                    "userCup/getByRoomId",
                    new ApiTavrinRequestUserCupGetByRoomId { roomId = Key }
                )
            )
                .userCup!
                .userCupId
        );
        await friend.EnterCupAsync(id);
        await host.SayAsync(room, "Just us");
        Assert.Equal("Just us", (await friend.HearAsync(room))[^1].postBody);

        // Whoever counts the numbers of cups doesn't get in, and learns neither the key nor what is said.
        await stranger.CallAsync<ApiTavrinResponseRaceUserCupEntryRace>(
            "race/userCup/entryRace",
            new ApiTavrinRequestRaceUserCupEntryRace { userCupId = id, machineId = (int)(await stranger.MachineAsync()).machineId }
        );
        Assert.Equal(19011, stranger.Code);
        UserCup seen = await stranger.CupAsync(id);
        // The stranger may read the cup, but in place of the key stands the value Secret, and the
        // last post is left out.
        Assert.Equal((Protocol.CupKey.Secret, null), (seen.roomId, seen.latestChatPost));
        // Listening isn't refused: Code stays 0 and the list is empty. Writing is refused, with
        // 21003.
        Assert.Equal((0, 0), ((await stranger.HearAsync(room)).Count, stranger.Code));
        await stranger.SayAsync(room, "Hello?");
        Assert.Equal(21003, stranger.Code);

        server.Wait(TimeSpan.FromHours(30));
        await Task.WhenAll(host.LoginAsync(), friend.LoginAsync(), stranger.LoginAsync());
        seen = await friend.CupAsync(id);
        // No others filled up this cup: it ended with the two who entered. The friend still sees
        // the real key.
        Assert.Equal((900000, 2, Key), (seen.status, seen.entryCount, seen.roomId));
        Assert.Contains("Just us", (await friend.HearAsync(room)).Select(static post => post.postBody));
        // The friend could write here before; now that the cup is over, the room takes no more
        // posts.
        await friend.SayAsync(room, "Good race");
        Assert.Equal(21003, friend.Code);

        // Who has another name by now has it in each list.
        await friend.DoAsync<ApiTavrinResponseUserUpdateUserName>(
            "user/updateUserName",
            new ApiTavrinRequestUserUpdateUserName { name = "Newname" }
        );
        // The race was run under his former name, so the list has to take the name from the player
        // and not from the race.
        List<UserCupMatchResult> round = (
            await host.DoAsync<ApiTavrinResponseUserCupRaceResult>(
                "userCup/raceResult",
                new ApiTavrinRequestUserCupRaceResult { userCupId = id }
            )
        ).matchResultList;
        Assert.Contains("Newname", round.SelectMany(static match => match.raceResultList).Select(static line => line.userName));
        // A key is free again once its cup is over; here another player opens a new cup with it.
        Assert.Equal(Key, (await stranger.OpenCupAsync(Key)).roomId);

        // Prizes wait for who stays away.
        server.Wait(TimeSpan.FromDays(50));
        await stranger.LoginAsync();
        await Task.WhenAll(host.LoginAsync(), friend.LoginAsync());

        // Both may be one person: together they win less than the cup cost, and exactly what its plan says by now.
        int won = 0;
        foreach (TestClient player in new[] { host, friend })
        {
            UserCup over = await player.CupAsync(id);
            ApiTavrinResponseUserCupReceiveReward reward = await player.DoAsync<ApiTavrinResponseUserCupReceiveReward>(
                "userCup/receiveReward",
                new ApiTavrinRequestUserCupReceiveReward { userCupId = id }
            );
            // The prize expected is the one whose range begins at his rank. With two entrants,
            // first and second place have to begin ranges of their own for Find to hit.
            Assert.Equal(
                over.plan!.rankingRewardList.Find(prize => prize.rangeStart == over.myEntry!.rank)!.rewardList[0].quantity,
                reward.rankingRewardList.Single().rewardList.Single().quantity
            );
            won += reward
                .rankingRewardList.Concat(reward.winningPointRewardList)
                .SelectMany(prize => prize.rewardList)
                .Sum(item => item.quantity);
            // The host's share of the entries is added to what both won, as all of it could end in
            // one purse.
            won += reward.ownerRevenueList.Sum(item => item.quantity);
        }
        // At least 1, so that the prizes are really there after 50 days, and at most one less than
        // the price: a cup for 500 may give back 499.
        Assert.InRange(won, 1, seen.plan!.costList[0].quantity - 1);
    }

    /// <summary>
    /// The same machine is refused with one motor and taken with another, so the refusal can come
    /// from nothing but the motor.
    /// </summary>
    [Fact]
    public async Task A_cup_for_starter_motors_refuses_a_better_one()
    {
        const int Starters = 201,
            WrappedCommonMotor = 23100300,
            Motor = Protocol.Definitions.PositionId.MOTOR;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            guest = await server.RacerAsync();
        int cup = (await host.OpenCupAsync(motors: Starters)).userCupId;
        Machine machine = await guest.MachineAsync();
        // Remembers the motor the machine came with, as it has to go back in after the refusal.
        long first = machine.machinePartsSettingList.Single(setting => setting.positionId == Motor).parts!.instanceId;
        await server.GiveAsync(guest, WrappedCommonMotor, 1);
        // The item given is wrapped; unwrapping makes the part with an instance id of its own, and
        // that id is what gets fitted.
        await guest.FitAsync(machine, Motor, (await guest.UnwrapAsync(WrappedCommonMotor)).instanceItemId);
        await guest.CallAsync<ApiTavrinResponseRaceUserCupEntryRace>(
            "race/userCup/entryRace",
            new ApiTavrinRequestRaceUserCupEntryRace { userCupId = cup, machineId = (int)machine.machineId }
        );
        Assert.Equal(Protocol.Definitions.ErrorCode.GAME_USER_CUP_MACHINE_NOT_FILLED_REGULATION, guest.Code);
        await guest.FitAsync(machine, Motor, first);
        await guest.EnterCupAsync(cup);
    }

    [Fact]
    public async Task People_make_room_for_players_in_an_open_cup()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync();
        UserCup cup = await host.OpenCupAsync();
        // Ten seconds before entries close, when others have already taken most of the places.
        server.Wait(DateTimeOffset.FromUnixTimeSeconds(cup.scheduleList[0].entryLimitAt - 10) - server.GetUtcNow());
        for (int i = 0; i < 5; i++)
        {
            using TestClient late = await server.RacerAsync();
            await late.EnterCupAsync(cup.userCupId);
            // Nine or more are in each time, so five newcomers would make at least 14 in twelve
            // places if nobody left. The count stays at 11 or below, which keeps a place free for
            // the next player.
            Assert.InRange((await late.CupAsync(cup.userCupId)).entryCount, 9, 11);
        }
        // With the entries closed nobody has to be kept a place, and the last ones are filled.
        server.Wait(TimeSpan.FromSeconds(10));
        Assert.Equal(12, (await host.CupAsync(cup.userCupId)).entryCount);
    }

    /// <summary>The races of a round run side by side, and what they need of the players is read before.</summary>
    [Fact]
    public async Task A_full_cup_races_under_the_names_that_its_players_have_by_then()
    {
        const int Places = 12;
        await using TestServer server = await TestServer.StartAsync();
        var players = new TestClient[Places];
        for (int i = 0; i < Places; i++)
            players[i] = await server.RacerAsync();
        UserCup cup = await players[0].OpenCupAsync();
        foreach (TestClient player in players)
            await player.EnterCupAsync(cup.userCupId);
        foreach (UserCupSchedule round in cup.scheduleList)
        {
            // A1 to L1 for round 1, A2 to L2 for round 2. The letters rise with the index, so the
            // list is sorted already and can be compared with the sorted names from the store.
            string[] names = [.. players.Select((_, i) => $"{(char)('A' + i)}{round.round}")];
            for (int i = 0; i < Places; i++)
            {
                await players[i]
                    .DoAsync<ApiTavrinResponseUserUpdateUserName>(
                        "user/updateUserName",
                        new ApiTavrinRequestUserUpdateUserName { name = names[i] }
                    );
            }
            server.Wait(DateTimeOffset.FromUnixTimeSeconds(round.startAt) - server.GetUtcNow());
            // The answer isn't needed, but the cup is asked for before the look into the store,
            // where Rounds[^1] has to be the round that starts now.
            await players[0].CupAsync(cup.userCupId);
            // Rows come by match and by place, which differ from run to run; sorted by name they
            // can be compared.
            IEnumerable<string> raced = await server.Server.WithStoreAsync(store =>
                store.All<CupDocument>(0).Single().Rounds[^1].SelectMany(match => match.Rows!).Select(row => row.name).Order()
            );
            Assert.Equal(names, raced);
        }
        // The clients live in an array, which a using declaration can't take, so they are disposed
        // by hand.
        Array.ForEach(players, player => player.Dispose());
    }

    [Fact]
    public async Task An_invitation_ends_with_the_entries()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient host = await server.RacerAsync(),
            mate = await server.RacerAsync();
        string room = $"team:{await host.FoundTeamAsync()}";
        // Cuts the five characters of "team:" off the room's name to get the team's number back.
        await mate.JoinTeamAsync(int.Parse(room[5..]));
        int cup = (await host.OpenCupAsync(key: 1234)).userCupId;
        ApiTavrinRequestUserCupInviteTeam tell = new() { userCupId = cup };
        await host.DoAsync<ApiTavrinResponseUserCupInviteTeam>("userCup/inviteTeam", tell);
        // The invitation appears in the team's room and says that the cup still takes entries.
        Assert.Contains((await mate.HearAsync(room)), post => post.postBody.Contains("\"isAcceptEntry\":true"));
        await mate.EnterCupAsync(cup); // without the key
        // After an hour the entries are closed, though nobody has touched the invitation.
        server.Wait(TimeSpan.FromHours(1));
        // Players could once write such posts themselves, and they are kept for weeks.
        await server.Server.WithStoreAsync(store =>
            new Tavrin.Server.Request(server.Server, store, host.UserId)
                .Service<Tavrin.Server.Rooms>()
                .Post(room, new ChatPost { postType = 2, postBody = """{"type":"inviteUserCup","parameters":"none"}""" })
        );
        // The invitation now reads false, so its text follows the cup. The odd post before it,
        // with a plain word as its parameters, mustn't keep the room from being read.
        Assert.Contains((await mate.HearAsync(room)), post => post.postBody.Contains("\"isAcceptEntry\":false"));
        await host.CallAsync<ApiTavrinResponseUserCupInviteTeam>("userCup/inviteTeam", tell);
        // Once the entries are closed, the host can't invite anyone either.
        Assert.Equal(19012, host.Code);
    }

    /// <summary>
    /// The order asked for here decides which cups the caller gets as open[0] and open[1].
    /// </summary>
    private static async Task<List<MinimumUserCup>> SearchAsync(TestClient player) =>
        (
            await player.DoAsync<ApiTavrinResponseUserCupSimpleSearch>(
                "userCup/simple/search",
                new ApiTavrinRequestUserCupSimpleSearch
                {
                    sortType = "termination",
                    sortOrder = "desc",
                    filterRegulationGroupIdBody = -1,
                    filterRegulationGroupIdMotor = -1,
                }
            )
        ).userCupList;

    /// <summary>
    /// Gives the awaited cup a name inside an expression, so that several of its values can be
    /// compared from one answer.
    /// </summary>
    private static T Of<T>(UserCup cup, Func<UserCup, T> read) => read(cup);
}
