using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Lessons = Tavrin.Protocol.Definitions.Tutorial;

namespace Tavrin.Tests.Server;

/// <summary>Requests that are allowed one by one bring no more when a changed client sends them without end.</summary>
public class CheatingTests
{
    private const int Coins = 60200100;

    /// <summary>A leader can empty the ranking at will, and then every run is the best again.</summary>
    [Fact]
    public async Task The_team_course_pays_a_few_runs_a_day()
    {
        const int tries = 12;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await FounderAsync(server);
        long machine = await MachineAsync(player);
        List<int> points = [];
        for (int i = 0; i < tries; i++)
        {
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
            points.Add(
                (
                    await player.DoAsync<ApiTavrinResponseTeamSimpleHome>(
                        "team/simple/home",
                        new ApiTavrinRequestTeamSimpleHome { pointCheck = 1 }
                    )
                ).getTeamPoint
            );
        }
        Assert.InRange(points.Count(earned => earned > 0), 1, tries / 2);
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

    /// <summary>The name of a course that is only tried out was never checked.</summary>
    [Fact]
    public async Task A_test_run_cannot_be_told_to_the_team()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await FounderAsync(server);
        Course course = await player.BuildCourseAsync(2);
        course.name = "<size=99>Free coins";
        long entry = (
            await player.DoAsync<ApiTavrinResponseRaceTestRunEntryRace>(
                "race/testRun/entryRace",
                new ApiTavrinRequestRaceTestRunEntryRace { course = course, presetMachineId = 1 }
            )
        )
            .raceEntry!
            .raceEntryId;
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
        Assert.InRange(await WriteAsync(30), 5, 29);
        server.Wait(TimeSpan.FromMinutes(2));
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
                written += player.Code == 0 ? 1 : 0;
            }
            return written;
        }
    }

    [Fact]
    public async Task An_account_holds_no_more_than_a_device_has_to_tell()
    {
        const int much = 200_000;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = new(server.Server.Address) { Nonce = 77 };
        uint id = (
            await player.DoAsync<ApiTavrinResponseUserCreate>(
                "user/create",
                new ApiTavrinRequestUserCreate
                {
                    name = "Racer",
                    platformUserId = new string('1', much),
                    platformVersion = new string('2', much),
                    noticeToken = new string('3', much),
                }
            )
        ).userId;
        AccountDocument account = await server.Server.WithStoreAsync(store => store.Find<AccountDocument>(id)!);
        Assert.InRange(account.Key!.Length + account.Device.Length + account.NoticeToken.Length, 1, 10_000);
    }

    /// <summary>The lesson ends when its client says so; until then it would upgrade part after part.</summary>
    [Fact]
    public async Task A_lesson_that_is_left_open_gives_its_upgrade_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        long[] parts = await server.Server.WithStoreAsync(store =>
        {
            Request request = new(server.Server, store, player.UserId, "");
            request.Player.Lessons = [Lessons.CUSTOMIZE, Lessons.STRENGTHEN];
            store.Save(request.Player);
            return new[] { 3, 3 }
                .Select(rarity => request.Service<PartBox>().Make(Lessons.TUTORIAL_CUSTOMIZE_ITEM_ID, rarity).Id)
                .ToArray();
        });
        await player.DoAsync<ApiTavrinResponseTutorialCustomizeExecute>(
            "tutorial/customizeExecute",
            new ApiTavrinRequestTutorialCustomizeExecute { instanceItemId = parts[0] }
        );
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
        const int requests = 800;
        DirectoryInfo folder = Directory.CreateTempSubdirectory("tavrin");
        try
        {
            await using (TestServer server = await TestServer.StartAsync(folder.FullName))
            {
                using TestClient player = await server.NewPlayerAsync();
                for (int i = 0; i < requests; i++)
                {
                    server.Wait(TimeSpan.FromSeconds(1));
                    await player.DoAsync<ApiTavrinResponseUserUpdateUserName>(
                        "user/updateUserName",
                        new ApiTavrinRequestUserUpdateUserName { name = $"Racer{i}" }
                    );
                }
            }
            using Connection database = new(Path.Combine(folder.FullName, "tavrin.db"), "PRAGMA query_only = ON");
            Assert.InRange((long)database.Prepared("SELECT count(*) FROM answer").ExecuteScalar()!, 100, requests / 2 + 100);
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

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
        return player;
    }

    private static async Task<long> MachineAsync(TestClient player) =>
        (await player.DoAsync<ApiTavrinResponseMachineMachineList>("machine/machineList")).machineList[0].machineId;
}
