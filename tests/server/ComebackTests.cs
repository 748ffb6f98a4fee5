/*
 * Checks how missions follow a player's absence: which flag and campaign a return opens, when they
 * end, and to which day or season a deed is booked. Each test starts a server and a player of its
 * own, so no state passes between tests. Time moves on through server.Wait, and the login after it
 * is where the server gets to notice the absence. Deeds go straight into the player's Tally inside
 * WithStoreAsync, without a race. Results are read through the API calls of a client, or from the
 * store where no call would show them.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Missions;
using static Tavrin.Protocol.Definitions.UserFlag;
using ErrorCode = Tavrin.Protocol.Definitions.ErrorCode;

namespace Tavrin.Tests.Server;

/// <summary>Who was away for a month or more has missions of his own, for a week.</summary>
public class ComebackTests
{
    [Fact]
    public async Task Who_comes_back_has_a_week_for_missions_of_his_own()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        // Finished before the absence. If these 50 counted for the comeback, the check for counts
        // above zero further down would fail.
        await DoAsync("race.finish", 50);
        server.Wait(TimeSpan.FromDays(29));
        await player.LoginAsync();
        // 29 days are one short of the 30 that suffice at the end of this test, so neither flag
        // nor campaign shows.
        Assert.Equal((0, 0), await LookAsync());
        // The absence runs from the last login. 65 days give the flag for 60; counted from the
        // first login, 29 + 65 = 94 would have passed 90.
        server.Wait(TimeSpan.FromDays(65));
        await player.LoginAsync();
        (int flag, int campaign) = await LookAsync();
        Assert.Equal(MISSION_COMEBACK_60, flag);

        // Only what is done from now on counts. The last reward ends it early.
        Assert.True(await IsNewAsync());
        Assert.DoesNotContain(await MissionsAsync(), static mission => mission.count > 0);
        // Reading the mission list takes the mark away. Reading the campaign list doesn't, as
        // LookAsync had done that before the mark was first checked.
        Assert.False(await IsNewAsync());
        server.Wait(TimeSpan.FromDays(2));
        await player.LoginAsync();
        // A login during the week neither starts a new comeback nor ends the running one.
        Assert.Equal((flag, campaign), await LookAsync());
        // Four of each of these four deeds complete five missions, which the one call below
        // collects together.
        foreach (string deed in (string[])["race.finish", "draw.any", "upgrade.any", "race.win"])
            await DoAsync(deed, 4);
        ApiTavrinResponseMissionAllClearMission all = await player.DoAsync<ApiTavrinResponseMissionAllClearMission>(
            "mission/allClearMission",
            new ApiTavrinRequestMissionAllClearMission { campaignId = campaign }
        );
        Assert.Equal(5, all.receivedMissionIds.Count);
        Assert.DoesNotContain( // what was taken needs no banner
            (await player.DoAsync<ApiTavrinResponseMissionAchievementNoticeList>("mission/achievementNoticeList")).missionToastList,
            toast => toast.campaignTextId == $"TEXT_ID_MISSION_CAMPAIGN_{campaign}"
        );
        Assert.Equal((0, 0), await LookAsync());
        Assert.True(await HasPassAsync()); // the season's miles have the whole week
        // Two days before the rewards and five after them make seven since the return. The pass
        // goes then, although the missions went early.
        server.Wait(TimeSpan.FromDays(5));
        await player.LoginAsync();
        Assert.False(await HasPassAsync());

        // The next time they are there anew, and go with their week.
        server.Wait(TimeSpan.FromDays(30));
        await player.LoginAsync();
        // Exactly 30 days are enough. The campaign has the same number as last time, so having
        // been seen once must not keep it from being new again.
        Assert.Equal((MISSION_COMEBACK_30, campaign), await LookAsync());
        Assert.True(await IsNewAsync());
        // The same four finishes as before, but nobody takes a reward for them. Once the week is
        // over, allClearMission refuses to pay.
        await DoAsync("race.finish", 4);
        server.Wait(TimeSpan.FromDays(7));
        await player.LoginAsync();
        Assert.Equal((0, 0), await LookAsync());
        await player.CallAsync<ApiTavrinResponseMissionAllClearMission>(
            "mission/allClearMission",
            new ApiTavrinRequestMissionAllClearMission { campaignId = campaign }
        );
        Assert.Equal(ErrorCode.GAME_MISSION_NOT_ACHIEVEMENT_CONDITION, player.Code);

        Task DoAsync(string deed, int count) =>
            server.Server.WithStoreAsync(store =>
            {
                // Books the deed without running a race, so a test can choose any deed and any
                // count.
                new Request(server.Server, store, player.UserId).Service<Tally>().Add(deed, count);
                return true;
            });

        async Task<bool> HasPassAsync() =>
            (await player.DoAsync<ApiTavrinResponseUserInfo>("user/info")).userFlags.Exists(static one => one.flagCode == PREMIUM_PASS);

        // Looks at the first campaign only, so the answer is about the comeback just while
        // LookAsync finds that campaign in front.
        async Task<bool> IsNewAsync() =>
            (await player.DoAsync<ApiTavrinResponseMissionCampaignList>("mission/campaignList")).campaignList[0].isNew;

        async Task<List<MissionList>> MissionsAsync() =>
            (
                await player.DoAsync<ApiTavrinResponseMissionMissionList>(
                    "mission/missionList",
                    new ApiTavrinRequestMissionMissionList { campaignId = campaign }
                )
            ).missionList;

        // The flag that puts the missions on the home screen, and the campaign that the key there opens: the first in the list.
        async Task<(int flag, int campaign)> LookAsync()
        {
            List<UserFlag> flags = (await player.DoAsync<ApiTavrinResponseUserInfo>("user/info")).userFlags;
            MissionCampaign first = (await player.DoAsync<ApiTavrinResponseMissionCampaignList>("mission/campaignList")).campaignList[0];
            // Each half falls back to 0 by itself: the flag if none from 30 to 90 is set, the
            // campaign if another one stands first. So (0, 0) means that both are gone.
            return (
                flags.Find(static one => one.flagCode is >= MISSION_COMEBACK_30 and <= MISSION_COMEBACK_90)?.flagCode ?? 0,
                first.campaignTextId.EndsWith("_100301", StringComparison.Ordinal) ? first.campaignId : 0
            );
        }
    }

    [Fact]
    public async Task Who_played_on_a_single_day_is_welcomed_back_too()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync(); // plays on without a login
        // No login comes before this wait, so the absence can't be measured from one. 35 days lie
        // between the steps of 30 and 60.
        server.Wait(TimeSpan.FromDays(35));
        await player.LoginAsync();
        Assert.Contains((await player.DoAsync<ApiTavrinResponseUserInfo>("user/info")).userFlags, static one =>
            one.flagCode == MISSION_COMEBACK_30
        );
    }

    [Fact]
    public async Task What_the_machine_did_in_an_absence_is_no_work_of_today()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            Tally tally = request.Service<Tally>();
            MissionRules rules = server.Server.Missions;
            // Any mission will do whose campaign starts anew each day at 04:00 and which IsOf
            // accepts for the player's day. Its counter is then looked up under today's period.
            MissionRule mission = rules.Missions.First(one => rules.CampaignOf(one).Resets == "day 04:00" && rules.IsOf(tally.Day, one));
            string today = rules.CampaignOf(mission).Period(request);
            // The time of a happening must be set before Add. The Tally exists already, so it has
            // to take the time from the request at each call.
            request.Happenings.At = request.Now - (long)TimeSpan.FromDays(3).TotalSeconds;
            tally.Add(mission.Counter);
            Assert.Equal(0, tally.Count(mission.Counter, today));
            request.Happenings.At = request.Now - (long)TimeSpan.FromDays(1).TotalSeconds; // a race of last night counts when it is seen
            tally.Add(mission.Counter);
            // One and not two: the deed of three days ago stays out for good.
            Assert.Equal(1, tally.Count(mission.Counter, today));
            return true;
        });
    }

    /// <summary>Its machine raced on, or it forgot to take them: whoever misses a season's end finds those rewards among the gifts, once.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Missions_of_a_past_season_pay_who_did_not_take_them(bool hasComeBack)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // Without this login the player's first one comes only after the season's end, and the
        // gifts must be the same.
        if (hasComeBack)
            await player.LoginAsync();
        // Kept as a fixed moment, so that deeds can still be booked to this season after the clock
        // has moved on.
        long raced = server.GetUtcNow().ToUnixTimeSeconds();
        await DoAsync("season.run", 5, raced);
        server.Wait(TimeSpan.FromDays(8));
        await player.LoginAsync();
        Assert.Equal(1, await GiftsAsync());
        // The old season's runs grow from 5 to 20 and then to 35. Together that brings one more
        // gift, without a login, and the five runs of the new season bring none yet.
        await DoAsync("season.run", 15, raced); // a race of that season can be seen later
        await DoAsync("season.run", 15, raced);
        await DoAsync("season.run", 5, raced + (long)TimeSpan.FromDays(8).TotalSeconds);
        Assert.Equal(2, await GiftsAsync());
        await player.LoginAsync();
        Assert.Equal(2, await GiftsAsync());

        Task DoAsync(string deed, int count, long at) =>
            server.Server.WithStoreAsync(store =>
            {
                Request request = new(server.Server, store, player.UserId);
                request.Happenings.At = at;
                request.Service<Tally>().Add(deed, count);
                return true;
            });

        // Counts by title, so that other gifts don't disturb the numbers.
        Task<int> GiftsAsync() =>
            server.Server.WithStoreAsync(store =>
                new Request(server.Server, store, player.UserId).Presents.Waiting.Count(static gift =>
                    gift.Title == "TEXT_ID_PRESENT_SEASON_MISSION"
                )
            );
    }
}
