/*
 * Plays a client that repeats or bends requests and checks that the server refuses them, pays no
 * more for them or keeps no more of them. Each test starts a TestServer of its own and talks to it
 * through TestClient: DoAsync for steps that have to succeed, CallAsync where a refusal is
 * possible, after which Code tells the outcome. Where requests would take too long or don't show
 * enough, WithStoreAsync reads or prepares the stored documents directly. server.Wait lets the
 * server's time pass, which limits by the minute or day depend on. FounderAsync makes the player
 * with a team that several tests begin with.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Races;
using Tavrin.Server.Stations;
using Tavrin.Server.Teams;
using Lessons = Tavrin.Protocol.Definitions.Tutorial;

namespace Tavrin.Tests.Server;

/// <summary>Requests that are allowed one by one bring no more when a changed client sends them without end.</summary>
public class CheatingTests
{
    /// <summary>
    /// The item of which FounderAsync gives its player a stock.
    /// </summary>
    private const int Coins = 60200100;

    [Fact]
    public async Task A_race_record_that_is_not_shared_is_told_to_nobody_else()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient shy = await server.RacerAsync();
        using TestClient curious = await server.RacerAsync();
        // Both clients send this same request, so only the one who asks makes the difference
        // between the two answers.
        ApiTavrinRequestUserProfileRaceAchievement card = new()
        {
            targetProfileId = (await shy.DoAsync<ApiTavrinResponseUserInfo>("user/info")).profileId,
        };
        // False is the value that closes the record to others, whatever the name suggests: the
        // next request is refused because of it.
        await shy.DoAsync<ApiTavrinResponseUserProfileUpdateProfileStatus>(
            "user/profile/updateProfileStatus",
            new ApiTavrinRequestUserProfileUpdateProfileStatus { isHistoryLock = false }
        );
        await curious.CallAsync<ApiTavrinResponseUserProfileRaceAchievement>("user/profile/raceAchievement", card);
        Assert.Equal(Definitions.ErrorCode.GAME_PROFILE_VALIDATE_RACE_CATEGORY, curious.Code);
        // The owner still gets his own record. Without this step a server that refused everybody
        // would pass.
        await shy.DoAsync<ApiTavrinResponseUserProfileRaceAchievement>("user/profile/raceAchievement", card);
    }

    /// <summary>A leader can empty the ranking at will, and then every run is the best again.</summary>
    [Fact]
    public async Task The_team_course_pays_a_few_runs_a_day()
    {
        const int tries = 12;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await FounderAsync(server);
        long machine = (await player.MachineAsync()).machineId;
        List<int> points = [];
        for (int i = 0; i < tries; i++)
        {
            // Empties the ranking before each run, so no earlier run is left there to be beaten.
            await player.DoAsync<ApiTavrinResponseTeamCourseResetRanking>("team/course/resetRanking");
            long entry = (
                await player.DoAsync<ApiTavrinResponseRaceTeamCourseEntryRace>(
                    "race/teamCourse/entryRace",
                    new ApiTavrinRequestRaceTeamCourseEntryRace { machineId = (int)machine }
                )
            )
                .raceEntry!
                .raceEntryId;
            await player.DoAsync<ApiTavrinResponseRaceTeamCourseResultInfo>(
                "race/teamCourse/resultInfo",
                new ApiTavrinRequestRaceTeamCourseResultInfo { raceEntryId = entry }
            );
            // Asked after each run, so the list holds the points of one run at a time and shows
            // how many of the 12 were paid.
            points.Add(
                (
                    await player.DoAsync<ApiTavrinResponseTeamSimpleHome>(
                        "team/simple/home",
                        new ApiTavrinRequestTeamSimpleHome { pointCheck = 1 }
                    )
                ).getTeamPoint
            );
        }
        // Of 12 runs at least 1 and at most 6 may bring points. The lower bound matters too:
        // without it a course that pays nothing would pass.
        Assert.InRange(points.Count(earned => earned > 0), 1, tries / 2);
        // The mission has a limit of its own. One that counted each of the 12 runs would stand at
        // 12 and fail; 0 would mean that runs don't count at all.
        Assert.InRange(
            (
                await player.DoAsync<ApiTavrinResponseMissionMissionList>(
                    "mission/missionList",
                    new ApiTavrinRequestMissionMissionList { campaignId = 100002 }
                )
            )
                .missionList.Single(mission => mission.missionId == 2011)
                .count,
            1u,
            10u
        );
    }

    /// <summary>A keeper can make a race anew in a second, and a second account of his can like it again.</summary>
    [Fact]
    public async Task A_race_that_was_made_anew_is_liked_once_a_day()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient keeper = await server.RacerAsync(),
            guest = await server.RacerAsync();
        await server.TeachAsync(keeper, 40_000);
        long station = await server.FoundStationAsync(keeper);
        List<int> experience = [];
        for (int time = 1; time <= 2; time++)
        {
            // A new id for each round: station 7 would get race 7001 and then 7002. Both take slot
            // 1, as when a keeper replaces his race.
            long race = station * 1000 + time;
            await ChangeAsync(made =>
                made.Races = [
                    new StationRace
                    {
                        Id = race,
                        Slot = 1,
                        Course = RaceCatalogue.Default.Courses[1002].Record(),
                        Laps = 3,
                    },
                ]
            );
            // Each round needs a new entry, because the like names the entry and not the race.
            RaceEntry entry = (
                await guest.DoAsync<ApiTavrinResponseRaceUgcEntryRace>(
                    "race/ugc/entryRace",
                    new ApiTavrinRequestRaceUgcEntryRace { ugcId = race, machineId = (await guest.MachineAsync()).machineId }
                )
            ).raceEntry!;
            await guest.DoAsync<ApiTavrinResponseRaceUgcBattleNice>(
                "race/ugcBattle/nice",
                new ApiTavrinRequestRaceUgcBattleNice { raceEntryId = entry.raceEntryId }
            );
            // Only reads: Exp is the total of the station after the like of this round.
            await ChangeAsync(made => experience.Add(made.Exp));
        }
        Assert.True(experience[0] > 0);
        // As Exp is a total, equal values mean that the second like added nothing. The check
        // before it makes sure that the first one did.
        Assert.Equal(experience[0], experience[1]);

        // Loads the station, lets the caller change or read it, and saves it within one piece of
        // work. The station has to exist, or the change meets a null.
        Task ChangeAsync(Action<StationDocument> change) =>
            server.Server.WithStoreAsync(store =>
            {
                StationDocument made = store.Find<StationDocument>(0, station)!;
                change(made);
                store.Save(made);
                return 0;
            });
    }

    /// <summary>The name of a course that is only tried out was never checked.</summary>
    [Fact]
    public async Task A_test_run_cannot_be_told_to_the_team()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await FounderAsync(server);
        Course course = await player.BuildCourseAsync(2);
        // Markup in a name would show if the name reached the chat. The test run itself accepts
        // it, as the DoAsync below expects.
        course.name = "<size=99>Free coins";
        long entry = (
            await player.DoAsync<ApiTavrinResponseRaceTestRunEntryRace>(
                "race/testRun/entryRace",
                new ApiTavrinRequestRaceTestRunEntryRace { course = course, presetMachineId = 1 }
            )
        )
            .raceEntry!
            .raceEntryId;
        // The player has a team and the entry is his own, so neither of these can be the reason
        // for the refusal.
        await player.CallAsync<ApiTavrinResponseChatTeamRecordPost>(
            "chat/team/recordPost",
            new ApiTavrinRequestChatTeamRecordPost { raceEntryId = entry }
        );
        Assert.NotEqual(0, player.Code);
    }

    /// <summary>One talker must not push everybody else's words out of the room.</summary>
    [Fact]
    public async Task Nobody_fills_a_room_alone()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await FounderAsync(server);
        // Of 30 posts at least 5 must get through, so that a normal talk isn't cut off, and at
        // least 1 must be refused.
        Assert.InRange(await WriteAsync(30), 5, 29);
        server.Wait(TimeSpan.FromMinutes(2));
        // Two minutes later there is room again: the limit holds somebody up but doesn't shut him
        // out.
        Assert.Equal(1, await WriteAsync(1));

        async Task<int> WriteAsync(int times)
        {
            int written = 0;
            for (int i = 0; i < times; i++)
            {
                await player.CallAsync<ApiTavrinResponseChatTeamPost>(
                    "chat/team/post",
                    new ApiTavrinRequestChatTeamPost
                    {
                        teamId = 101,
                        postType = 1,
                        postBody = $"Hello {i}",
                    }
                );
                // Refused posts are not an error here. They are left out of the count, and the
                // loop goes on to send the rest.
                written += player.Code == 0 ? 1 : 0;
            }
            return written;
        }
    }

    /// <summary>There are more than a hundred stations, and whoever goes round them writes what the server keeps for a month.</summary>
    [Fact]
    public async Task Nobody_fills_all_rooms_together()
    {
        const int room = 7;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync();
        await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            // Books 999 posts for today instead of sending them. Name and period must be those by
            // which the server counts, or the posts below would start from zero.
            request.Counters.Use("posts", request.Calendar.Window("day", request.Now).Period, 999);
            return 0;
        });
        // Post number 1000 is still accepted. SayAsync gives null for a refused one.
        Assert.NotNull(await player.SayAsync($"station:{room}", "The last word"));
        // Goes to another room, where this player hasn't said anything yet. So the refusal comes
        // from the sum over all rooms and not from the limit of one.
        Assert.Null(await player.SayAsync($"station:{room + 1}", "One more"));
        server.Wait(TimeSpan.FromDays(1));
        await player.LoginAsync();
        // The same room that refused him yesterday: with the new day the count starts again.
        Assert.NotNull(await player.SayAsync($"station:{room + 1}", "Good morning"));
    }

    /// <summary>They cost nothing, and each leaves its record.</summary>
    [Fact]
    public async Task Endless_runs_for_the_team_dont_fill_the_disk()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await FounderAsync(server);
        ApiTavrinRequestRaceTeamCourseEntryRace run = new() { machineId = (int)(await player.MachineAsync()).machineId };
        // Each of the 80 entries must be accepted, since DoAsync expects success. The limit is on
        // what is kept, not on how often somebody may start.
        for (int i = 0; i < 80; i++)
            await player.DoAsync<ApiTavrinResponseRaceTeamCourseEntryRace>("race/teamCourse/entryRace", run);
        // Fewer than 80 means that old entries were dropped. At least 50 must stay, so a server
        // that forgot nearly everything would fail as well.
        Assert.InRange(await server.Server.WithStoreAsync(store => store.All<EntryDocument>(player.UserId).Count), 50, 60);
    }

    /// <summary>Whatever the server keeps as it came would fill the disk.</summary>
    [Fact]
    public async Task Endless_texts_are_refused_or_forgotten()
    {
        // Two lengths for two places: 200,000 characters for the token of a new account, 3000 for
        // a name inside a course and for the end of a race id.
        string much = new('1', 200_000),
            more = new('1', 3000);
        await using TestServer server = await TestServer.StartAsync();
        using TestClient stranger = new(server.Server.Address) { Nonce = 77 };
        await stranger.CallAsync<ApiTavrinResponseUserCreate>(
            "user/create",
            new ApiTavrinRequestUserCreate { name = "Racer", noticeToken = much }
        );
        Assert.NotEqual(0, stranger.Code);

        using TestClient player = await server.NewPlayerAsync();
        Course course = await player.BuildCourseAsync(2);
        // The rest of the course stays as BuildCourseAsync made it, so this name is the only thing
        // changed before it is sent.
        course.recordUserName = more;
        await player.CallAsync<ApiTavrinResponseRaceTestRunEntryRace>(
            "race/testRun/entryRace",
            new ApiTavrinRequestRaceTestRunEntryRace { course = course, presetMachineId = 1 }
        );
        Assert.NotEqual(0, player.Code);
        // The answers to these aren't looked at. The server may refuse such an id or cut it; what
        // it has stored afterwards decides.
        foreach (string race in new[] { "practice:1001:" + more, "practice:1001:more", "practice:20002:more" })
        {
            await player.CallAsync<ApiTavrinResponseRaceCourseFavoriteSave>(
                "race/course/favorite/save",
                new ApiTavrinRequestRaceCourseFavoriteSave { raceUniqueId = race }
            );
        }
        ChoiceDocument choice = await server.Server.WithStoreAsync(store => store.Find<ChoiceDocument>(player.UserId)!);
        // Passes for an empty list too, but the player must have a ChoiceDocument, or there is
        // nothing to take the favourites from.
        Assert.All(choice.Favourites, race => Assert.DoesNotContain("more", race));
    }

    /// <summary>Everybody can found a team for an invitation.</summary>
    [Fact]
    public async Task Nobody_is_buried_in_invitations()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await FounderAsync(server),
            player = await server.NewPlayerAsync();
        // One piece of work does both: it fills the player's invitations and fetches his
        // ProfileId, because an invitation names its target by profile and not by user id.
        string profile = await server.Server.WithStoreAsync(store =>
        {
            // The 20 invitations are written straight into the document. Sending them would take
            // 20 leaders with a team each.
            store.Save(new MembershipDocument { Owner = player.UserId, Invitations = [.. Enumerable.Range(1, 20)] });
            return store.Find<PlayerDocument>(player.UserId)!.ProfileId;
        });
        await leader.CallAsync<ApiTavrinResponseTeamInviteRequest>(
            "team/invite/request",
            new ApiTavrinRequestTeamInviteRequest { targetProfileId = profile }
        );
        // Asks for this very code and not just for any failure, so a refusal for some other reason
        // doesn't pass.
        Assert.Equal(Protocol.Definitions.ErrorCode.GAME_TEAM_USER_INVITE_RECEIVE_UPPER_LIMIT, leader.Code);
    }

    /// <summary>The lesson ends when its client says so; until then it would upgrade part after part.</summary>
    [Fact]
    public async Task A_lesson_that_is_left_open_gives_its_upgrade_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        long[] parts = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId);
            // Puts the player into the middle of the lesson without playing up to it. The change
            // is kept only by the Save that follows.
            request.Player.Lessons = [Lessons.CUSTOMIZE, Lessons.STRENGTHEN];
            store.Save(request.Player);
            // Two parts of the same kind and rarity, so that the second request can't fail just
            // because its part was already upgraded. ToArray must stay inside the work: Select is
            // lazy, and without it the parts would be made only after the store is closed.
            return new[] { 3, 3 }
                .Select(rarity => request.Service<PartBox>().Make(Lessons.TUTORIAL_CUSTOMIZE_ITEM_ID, rarity).Id)
                .ToArray();
        });
        await player.DoAsync<ApiTavrinResponseTutorialCustomizeExecute>(
            "tutorial/customizeExecute",
            new ApiTavrinRequestTutorialCustomizeExecute { instanceItemId = parts[0] }
        );
        // Nothing has ended the lesson in between, so this is the same request with a fresh part,
        // and it must be refused.
        await player.CallAsync<ApiTavrinResponseTutorialCustomizeExecute>(
            "tutorial/customizeExecute",
            new ApiTavrinRequestTutorialCustomizeExecute { instanceItemId = parts[1] }
        );
        Assert.NotEqual(0, player.Code);
    }

    /// <summary>Answers are kept for devices that lost them, not for one that asks all day.</summary>
    [Fact]
    public async Task Endless_requests_dont_fill_the_disk()
    {
        // One request per second of server time makes 800 seconds, a little over 13 minutes.
        // Answers have to be forgotten within that time for the count below to hold.
        const int requests = 800;
        DirectoryInfo folder = Directory.CreateTempSubdirectory("tavrin");
        try
        {
            // The folder is made here and not by the server, because the file is read after the
            // server is gone. The inner block disposes client and server before the database is
            // opened again.
            await using (TestServer server = await TestServer.StartAsync(folder.FullName))
            {
                using TestClient player = await server.NewPlayerAsync();
                for (int i = 0; i < requests; i++)
                {
                    server.Wait(TimeSpan.FromSeconds(1));
                    // The name is another one each time, so these are 800 different requests and
                    // not repetitions of one.
                    await player.DoAsync<ApiTavrinResponseUserUpdateUserName>(
                        "user/updateUserName",
                        new ApiTavrinRequestUserUpdateUserName { name = $"Racer{i}" }
                    );
                }
            }
            using Connection database = new(Path.Combine(folder.FullName, "tavrin.db"), "PRAGMA query_only = ON");
            // Between 100 and 800 / 2 + 100 = 500 rows. Too many would mean that answers pile up,
            // too few that a device which lost one could hardly get it again.
            Assert.InRange((long)database.Value("SELECT count(*) FROM answer")!, 100, requests / 2 + 100);
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    /// <summary>
    /// Gives a player who has logged in, opened his kit, been taught, received coins and founded a
    /// team, in this order. Tests that need a machine or a team chat build on it, so a step left
    /// out here can break them far from this place.
    /// </summary>
    private static async Task<TestClient> FounderAsync(TestServer server)
    {
        TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        await player.OpenKitAsync();
        await server.TeachAsync(player, 40_000);
        await server.GiveAsync(player, Coins, 50_000);
        await player.DoAsync<ApiTavrinResponseTeamCreate>(
            "team/create",
            new ApiTavrinRequestTeamCreate
            {
                name = "Team",
                shortName = "TST",
                emblem = "Emblem101",
            }
        );
        // The client now belongs to the caller, who has to dispose it; the tests take it with
        // using.
        return player;
    }
}
