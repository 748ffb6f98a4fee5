/*
 * Plays team commands through TestClients against a TestServer and checks the codes, badges,
 * notices and members that come of them. Each test starts its own server and lets a leader found a
 * team; others then join, wait, are invited, leave or stay away. CallAsync serves where a refusal
 * may come, and the client's Code then tells which one; DoAsync fails the test unless the command
 * succeeds. server.Wait moves the time on, after which players log in again. HomeAsync and
 * NewsAsync read what a player is shown, and PeopleWithoutTeam supplies people who have no client
 * here.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Server.Teams;

namespace Tavrin.Tests.Server;

/// <summary>What players do to teams of others, and what is left of it.</summary>
public class TeamTroubleTests
{
    /// <summary>
    /// The stranger leaves and rejoins until the server stops him. Then the last join request must
    /// be refused, the leader's post must still be on the board, and a day later the same player
    /// must get in again.
    /// </summary>
    [Fact]
    public async Task Nobody_wipes_the_board_of_a_team()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.RacerAsync(),
            stranger = await server.RacerAsync();
        int team = await leader.FoundTeamAsync();
        await leader.SayAsync($"team:{team}", "Race at eight!");
        await stranger.JoinTeamAsync(team);
        // The calls go through CallAsync because they have to go on after a refusal, where DoAsync
        // would end the test. In which round the first refusal comes isn't checked, just that the
        // last one is refused.
        for (int i = 0; i < 60; i++)
        {
            await stranger.CallAsync<ApiTavrinResponseTeamLeave>("team/leave", new ApiTavrinRequestTeamLeave { teamId = team });
            await stranger.CallAsync<ApiTavrinResponseTeamJoinRequest>(
                "team/join/request",
                new ApiTavrinRequestTeamJoinRequest { teamId = team }
            );
        }
        // Code belongs to the client's last answer, so this is the sixtieth join request and not
        // the leave before it.
        Assert.Equal(ErrorCode.GAME_TEAM_DOES_NOT_ACCEPT_THE_APPLICATION, stranger.Code);
        Assert.Contains(await leader.HearAsync($"team:{team}"), post => post.postBody == "Race at eight!");
        // The refusal doesn't outlast the day: after the wait and a new login the same team takes
        // him.
        server.Wait(TimeSpan.FromDays(1));
        await stranger.LoginAsync();
        await stranger.JoinTeamAsync(team);
    }

    /// <summary>
    /// Each row puts the rude word into one field and leaves the others harmless, so the expected
    /// code also shows which field was caught. The second row has it in capitals and the others in
    /// small letters, so the check has to find both.
    /// </summary>
    [Theory]
    [InlineData("A shit team", "TST", "", ErrorCode.GAME_TEAM_NAME_CONTAINS_NGWORD)]
    [InlineData("Test team", "SHIT", "", ErrorCode.GAME_TEAM_SHORT_NAME_CONTAINS_NGWORD)]
    [InlineData("Test team", "TST", "What shit", ErrorCode.GAME_TEAM_COMMENT_CONTAINS_NGWORD)]
    public async Task Nobody_reads_rude_words_about_a_team(string name, string shortName, string comment, int code)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.RacerAsync();
        await leader.CallAsync<ApiTavrinResponseTeamCreate>(
            "team/create",
            new ApiTavrinRequestTeamCreate
            {
                name = name,
                shortName = shortName,
                emblem = "Emblem101",
                comment = comment,
            }
        );
        Assert.Equal(code, leader.Code);
    }

    /// <summary>
    /// Somebody applies to two teams and the first takes him in. That approval must also withdraw
    /// the application to the second team, so its leader, who names the right profile, hears that
    /// there is no such request.
    /// </summary>
    [Fact]
    public async Task One_of_the_people_who_finds_a_team_no_longer_waits_for_others()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.RacerAsync(),
            other = await server.RacerAsync();
        // With status 1 applicants wait until the leader approves them, which keeps both
        // applications open. Each team has its own leader, so either can answer for his own.
        int team = await leader.FoundTeamAsync(status: 1),
            late = await other.FoundTeamAsync(status: 1);
        string person = await server.Server.WithStoreAsync(store =>
        {
            // The applicant is one of the server's own people and has no client here to send a
            // join request with. So a Teams service is made by hand, under the leader's user id,
            // and applies for him to both teams before anybody approves. Approvals go by profile
            // id, not by person number, hence the ProfileOf at the end.
            Teams teams = new Tavrin.Server.Request(server.Server, store, leader.UserId).Service<Teams>();
            TeamMate who = PeopleWithoutTeam(server).First();
            teams.Apply(teams.Get(team), who);
            teams.Apply(teams.Get(late), who);
            return teams.ProfileOf(who);
        });
        await leader.DoAsync<ApiTavrinResponseTeamJoinApproval>(
            "team/join/approval",
            new ApiTavrinRequestTeamJoinApproval { teamId = team, targetProfileId = person }
        );
        // Same person, other team. This one is expected to fail, so it goes through CallAsync.
        await other.CallAsync<ApiTavrinResponseTeamJoinApproval>(
            "team/join/approval",
            new ApiTavrinRequestTeamJoinApproval { teamId = late, targetProfileId = person }
        );
        Assert.Equal(ErrorCode.GAME_TEAM_JOIN_REQUEST_DOES_NOT_EXIST, other.Code);
    }

    [Fact]
    public async Task A_team_for_which_too_many_wait_says_so()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.RacerAsync(),
            player = await server.RacerAsync();
        int id = await leader.FoundTeamAsync(status: 1);
        // Puts twenty people on the waiting list in the store itself, which saves twenty clients
        // and their requests. Take gives fewer when fewer are without a team, and then the list
        // might not be full.
        await server.Server.WithStoreAsync(store =>
        {
            TeamDocument team = store.Find<TeamDocument>(0, id)!;
            team.Applicants.AddRange(PeopleWithoutTeam(server).Take(20));
            store.Save(team);
            return true;
        });
        await player.CallAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", new ApiTavrinRequestTeamJoinRequest { teamId = id });
        Assert.Equal(ErrorCode.GAME_TEAM_JOIN_RECEIVE_UPPER_LIMIT, player.Code);
    }

    /// <summary>
    /// Tries both orders. Invited first, asking second: he is a member at once although the team
    /// has status 1, and the count is 2, the leader and him. Asking first, invited second: the
    /// invitation is refused because he has already asked.
    /// </summary>
    [Fact]
    public async Task Who_asks_a_team_that_has_invited_him_is_in()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.RacerAsync(),
            invited = await server.RacerAsync(),
            asking = await server.RacerAsync();
        int team = await leader.FoundTeamAsync(status: 1);
        await InviteAsync(invited);
        await invited.JoinTeamAsync(team);
        Assert.Equal(2, (await HomeAsync(invited)).team!.team!.memberCount);

        await asking.JoinTeamAsync(team);
        await InviteAsync(asking);
        // InviteAsync asks for the profile on the racer's own client, so leader.Code still belongs
        // to the invitation.
        Assert.Equal(ErrorCode.GAME_TEAM_REQUESTED_TO_JOIN_TEAM, leader.Code);

        async Task InviteAsync(TestClient racer) =>
            await leader.CallAsync<ApiTavrinResponseTeamInviteRequest>(
                "team/invite/request",
                new ApiTavrinRequestTeamInviteRequest { teamId = team, targetProfileId = await racer.ProfileAsync() }
            );
    }

    /// <summary>
    /// Leader and member ask about the same free player, so the different answers can come just
    /// from who is asking.
    /// </summary>
    [Fact]
    public async Task Only_who_may_invite_is_told_whom()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.RacerAsync(),
            member = await server.RacerAsync(),
            free = await server.RacerAsync();
        await member.JoinTeamAsync(await leader.FoundTeamAsync());
        Assert.Equal((true, false), (await CanInviteAsync(leader), await CanInviteAsync(member)));

        // One profile goes in, so the first entry of the check list is the one for the free
        // player.
        async Task<bool> CanInviteAsync(TestClient player) =>
            (
                await player.DoAsync<ApiTavrinResponseTeamInviteCheck>(
                    "team/invite/check",
                    new ApiTavrinRequestTeamInviteCheck { profileIdList = [await free.ProfileAsync()] }
                )
            )
                .checkList[0]
                .inviteAble;
    }

    /// <summary>
    /// In each round the player waits on two sides: he has applied to one team and been invited by
    /// another. Deleting both teams must clear the application, the invitation and the badge. The
    /// counts start at 1 and 1 every time; something left over from the round before would make
    /// them 2.
    /// </summary>
    [Fact]
    public async Task A_dissolved_team_leaves_nobody_waiting()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.RacerAsync(),
            leader = await server.RacerAsync(),
            host = await server.RacerAsync();
        string profile = await player.ProfileAsync();
        for (int i = 0; i < 6; i++)
        {
            int team = await leader.FoundTeamAsync(status: 1),
                other = await host.FoundTeamAsync(status: 1);
            await host.DoAsync<ApiTavrinResponseTeamInviteRequest>(
                "team/invite/request",
                new ApiTavrinRequestTeamInviteRequest { teamId = other, targetProfileId = profile }
            );
            await player.JoinTeamAsync(team);
            Assert.Equal((1, 1, true), await WaitingAsync());
            Assert.True((await HomeAsync(leader)).isNewRequestBadge);
            await leader.DoAsync<ApiTavrinResponseTeamDelete>("team/delete", new ApiTavrinRequestTeamDelete { teamId = team });
            await host.DoAsync<ApiTavrinResponseTeamDelete>("team/delete", new ApiTavrinRequestTeamDelete { teamId = other });
            Assert.Equal((0, 0, false), await WaitingAsync());
            // A day passes and all three log in before the next round. The logins may overlap
            // because every client keeps its own session and nonce; two calls on the same client
            // may not.
            server.Wait(TimeSpan.FromDays(1));
            await Task.WhenAll(player.LoginAsync(), leader.LoginAsync(), host.LoginAsync());
        }

        // Gives the number of applications, the number of invitations and whether the badge is on.
        // The badge is told in two places, the badge list and the home answer, so each call also
        // checks that they agree. A single invitation is enough to turn it on.
        async Task<(int, int, bool)> WaitingAsync()
        {
            ApiTavrinResponseTeamSimpleHome home = await HomeAsync(player);
            bool isMarked = (await player.DoAsync<ApiTavrinResponseBadgeBadgeList>("badge/badgeList")).badgeList.Exists(badge =>
                badge.ruleId == Badge.RULE_TEAM_HAVE_MANY_INVITATION
            );
            Assert.Equal(isMarked, home.isInviteReceivedBadge);
            return (home.userRequestJoinList.Count, home.userRequestInviteList.Count, isMarked);
        }
    }

    /// <summary>
    /// After 20 days away the leader still leads, after 22 the deputy does, so the handover falls
    /// between the two. Until then nothing may be sent from the leader's client: DoAsync logs in by
    /// itself on a new day, and that would end his absence.
    /// </summary>
    [Fact]
    public async Task A_team_goes_on_when_its_leader_stays_away()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.RacerAsync(),
            member = await server.RacerAsync(),
            deputy = await server.RacerAsync(),
            guest = await server.RacerAsync();
        string profile = await leader.ProfileAsync();
        int team = await leader.FoundTeamAsync(status: 1);
        // All three apply, but just two are approved below. The guest's open application is what
        // the new leader's isNewRequestBadge needs at the end.
        foreach (TestClient player in new[] { member, deputy, guest })
            await player.JoinTeamAsync(team);
        foreach (TestClient player in new[] { member, deputy })
            await leader.DoAsync<ApiTavrinResponseTeamJoinApproval>(
                "team/join/approval",
                new ApiTavrinRequestTeamJoinApproval { teamId = team, targetProfileId = await player.ProfileAsync() }
            );
        // The member logs in just as often as the deputy, so this appointment is what sets apart
        // the one who is to take over.
        await leader.DoAsync<ApiTavrinResponseTeamDecideSubLeader>(
            "team/decideSubLeader",
            new ApiTavrinRequestTeamDecideSubLeader { targetProfileId = await deputy.ProfileAsync() }
        );

        await PassAsync(TimeSpan.FromDays(20));
        Assert.Equal(profile, (await HomeAsync(deputy)).team!.team!.leaderProfileId);
        await PassAsync(TimeSpan.FromDays(2));
        ApiTavrinResponseTeamSimpleHome home = await HomeAsync(deputy);
        Assert.Equal(await deputy.ProfileAsync(), home.team!.team!.leaderProfileId);
        // He hears of it, and of who has waited for an answer.
        Assert.Equal((true, true), (home.isLeaderTransferredBadge, home.isNewRequestBadge));

        // He finds exactly one notice, that he was replaced. He is still in the team and now
        // leaves it.
        await leader.LoginAsync();
        Assert.Equal(["TEXT_ID_TEAM_NOTICE_REPLACED"], await NewsAsync(leader));
        await leader.LeaveTeamAsync(team);

        // Both who stay log in after each wait; otherwise they would be away as long as the
        // leader.
        async Task PassAsync(TimeSpan time)
        {
            server.Wait(time);
            await Task.WhenAll(member.LoginAsync(), deputy.LoginAsync());
        }
    }

    /// <summary>
    /// The member is made leader, stays away and loses the lead again. On his return he must hear
    /// that he was accepted, which still holds, but not that he leads, which no longer does.
    /// </summary>
    [Fact]
    public async Task Nobody_hears_of_a_standing_that_is_lost_again()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.RacerAsync(),
            member = await server.RacerAsync();
        string profile = await member.ProfileAsync();
        int team = await leader.FoundTeamAsync(status: 1);
        await member.JoinTeamAsync(team);
        await leader.DoAsync<ApiTavrinResponseTeamJoinApproval>(
            "team/join/approval",
            new ApiTavrinRequestTeamJoinApproval { teamId = team, targetProfileId = profile }
        );
        await leader.DoAsync<ApiTavrinResponseTeamTransfer>(
            "team/transfer",
            new ApiTavrinRequestTeamTransfer { targetProfileId = profile }
        );
        // weeks takes the values 0 and 2, so this makes two rounds of 14 days, 28 in all. That is
        // more than the 22 after which a leader is replaced in the test above. The old leader logs
        // in each time, and the member's client has to keep still.
        for (int weeks = 0; weeks < 4; weeks += 2)
        {
            server.Wait(TimeSpan.FromDays(14));
            await leader.LoginAsync();
        }
        await HomeAsync(leader); // leads again: the other stays away
        // Has to come after the leader's home request, for a member who has logged in is no longer
        // away.
        await member.LoginAsync();
        ApiTavrinResponseTeamSimpleHome home = await HomeAsync(member);
        Assert.Equal((true, false), (home.isRequestAcceptedBadge, home.isLeaderTransferredBadge));
        Assert.DoesNotContain((await member.DoAsync<ApiTavrinResponseBadgeBadgeList>("badge/badgeList")).badgeList, badge =>
            badge.ruleId == Badge.RULE_TEAM_LEADER_AUTHORITY_TRANSFERRED
        );

        // DoAsync demands success, so this also shows that the old leader has his rights back.
        // Being sent away then takes the accepted badge from the member, too.
        await leader.DoAsync<ApiTavrinResponseTeamForceLeave>(
            "team/forceLeave",
            new ApiTavrinRequestTeamForceLeave { targetProfileId = profile }
        );
        Assert.False((await HomeAsync(member)).isRequestAcceptedBadge);
    }

    [Fact]
    public async Task Whoever_is_taken_in_declined_refused_or_sent_away_hears_of_it_once()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.NewPlayerAsync(),
            racer = await server.RacerAsync();
        string profile = await racer.ProfileAsync();
        int team = await leader.FoundTeamAsync(status: 1);
        // The result is dropped on purpose. Reading uses notices up, so the exact lists below hold
        // just what happens from here on.
        await NewsAsync(racer);
        await racer.JoinTeamAsync(team);
        await leader.DoAsync<ApiTavrinResponseTeamJoinReject>(
            "team/join/reject",
            new ApiTavrinRequestTeamJoinReject { teamId = team, profileId = profile }
        );
        Assert.Equal(["TEXT_ID_TEAM_NOTICE_DECLINED"], await NewsAsync(racer));

        // This time the racer doesn't read his notices between being declined and being accepted,
        // so the later one has to replace the earlier.
        await racer.JoinTeamAsync(team);
        await leader.DoAsync<ApiTavrinResponseTeamJoinReject>(
            "team/join/reject",
            new ApiTavrinRequestTeamJoinReject { teamId = team, profileId = profile }
        );
        await racer.JoinTeamAsync(team);
        await leader.DoAsync<ApiTavrinResponseTeamJoinApproval>(
            "team/join/approval",
            new ApiTavrinRequestTeamJoinApproval { teamId = team, targetProfileId = profile }
        );
        // That he was declined before is no news any more.
        Assert.Equal(["TEXT_ID_TEAM_NOTICE_ACCEPTED"], await NewsAsync(racer));

        await leader.DoAsync<ApiTavrinResponseTeamForceLeave>(
            "team/forceLeave",
            new ApiTavrinRequestTeamForceLeave { targetProfileId = profile }
        );
        Assert.Equal(["TEXT_ID_TEAM_NOTICE_REMOVED"], await NewsAsync(racer));
        // The second read in a row must give nothing: a notice is told once.
        Assert.Empty(await NewsAsync(racer));

        // No teamId is set here, yet the invitation is for the leader's own team: the refusal
        // below names that team and the leader hears of it.
        await leader.DoAsync<ApiTavrinResponseTeamInviteRequest>(
            "team/invite/request",
            new ApiTavrinRequestTeamInviteRequest { targetProfileId = profile }
        );
        await racer.DoAsync<ApiTavrinResponseTeamInviteReject>(
            "team/invite/reject",
            new ApiTavrinRequestTeamInviteReject { teamId = team }
        );
        Assert.Equal(["TEXT_ID_TEAM_NOTICE_REFUSED"], await NewsAsync(leader));
    }

    /// <summary>
    /// Team notices come in the list of mission notices and are picked out by their text id. The
    /// request is finished before the filter runs, so going through the result again doesn't ask
    /// the server again.
    /// </summary>
    private static async Task<IEnumerable<string>> NewsAsync(TestClient player) =>
        (await player.DoAsync<ApiTavrinResponseMissionAchievementNoticeList>("mission/achievementNoticeList"))
            .missionToastList.Select(static news => news.missionNameTextId)
            .Where(static text => text.Contains("TEAM_NOTICE"));

    /// <summary>
    /// The test never logs the leader in itself; he comes straight from NewPlayerAsync. His last
    /// login must be set all the same, since 0 would look like a very long absence, and absent
    /// leaders are replaced.
    /// </summary>
    [Fact]
    public async Task Who_plays_for_the_first_time_counts_as_there()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.NewPlayerAsync(),
            member = await server.RacerAsync();
        await member.JoinTeamAsync(await leader.FoundTeamAsync());
        Protocol.Records.Team team = (await HomeAsync(member)).team!.team!;
        Assert.Equal(await leader.ProfileAsync(), team.leaderProfileId);
        Assert.All(team.memberList, static mate => Assert.NotEqual(0u, mate.userProfile!.lastLoggedinAt));
    }

    /// <summary>
    /// Goes through DoAsync, so it may log the player in when the day has changed. Don't call it
    /// for somebody who is meant to stay away.
    /// </summary>
    private static Task<ApiTavrinResponseTeamSimpleHome> HomeAsync(TestClient player) =>
        player.DoAsync<ApiTavrinResponseTeamSimpleHome>("team/simple/home", new ApiTavrinRequestTeamSimpleHome());

    /// <summary>
    /// TeamOf gives 0 for a person without a team. The query is lazy and looks anew each time it is
    /// enumerated, so who has found a team by then is left out.
    /// </summary>
    private static IEnumerable<TeamMate> PeopleWithoutTeam(TestServer server) =>
        server
            .Server.People.All.Where(person => server.Server.Teams.TeamOf(person.Number) == 0)
            .Select(static person => new TeamMate { Person = person.Number });
}
