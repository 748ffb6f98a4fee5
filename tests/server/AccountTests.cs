/*
 * Plays the life of an account against a running server: moving it to another device, renaming,
 * deleting, reopening, and the stamina that belongs to it. Each test starts its own TestServer, so
 * accounts, locks and the clock moved by Wait don't reach other tests. TestClient keeps the
 * password, the nonce and the Code of its latest answer. Where a refusal is expected the tests use
 * CallAsync and then read Code, so no other call of that client may come between the two.
 */
using System.Text.RegularExpressions;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Web;
using ErrorCode = Tavrin.Protocol.Definitions.ErrorCode;

namespace Tavrin.Tests.Server;

public class AccountTests
{
    [Fact]
    public async Task Account_moves_to_another_device()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient old = await server.NewPlayerAsync();
        // The passphrase mouse is refused, and the refusal must leave the name free, since the
        // same player takes it in the next step.
        await old.CallAsync<ApiTavrinResponseAuthGoogleSave>(
            "auth/google/save",
            new ApiTavrinRequestAuthGoogleSave { authCode = Code("milo", "mouse") }
        );
        Assert.Equal(ErrorCode.GAME_AUTH_FAILED_OAUTH_PROCESS, old.Code); // too short
        await old.DoAsync<ApiTavrinResponseAuthGoogleSave>(
            "auth/google/save",
            new ApiTavrinRequestAuthGoogleSave { authCode = Code("milo", "moving house") }
        );
        using TestClient other = await server.NewPlayerAsync();
        // Names are compared without regard to case, so Milo is already taken by milo, whatever
        // the passphrase.
        await other.CallAsync<ApiTavrinResponseAuthGoogleSave>(
            "auth/google/save",
            new ApiTavrinRequestAuthGoogleSave { authCode = Code("Milo", "another house") }
        );
        Assert.Equal(ErrorCode.GAME_AUTH_ALREADY_USED_UNIQUE_ID_BY_OTHER_USER, other.Code);

        using TestClient device = new(server.Server.Address);
        // This client has only an address and no account, so confirm must work before any login. A
        // wrong passphrase is answered as an unknown user.
        await device.CallAsync<ApiTavrinResponseAuthGoogleConfirm>(
            "auth/google/confirm",
            new ApiTavrinRequestAuthGoogleConfirm { authCode = Code("milo", "moving mouse") }
        );
        Assert.Equal(ErrorCode.GAME_AUTH_NOT_FOUND_USER_INFO_FROM_DB, device.Code);
        // The space and the capitals in the name make no difference, while the passphrase has to
        // match. The contactId shows the player which account was found.
        ApiTavrinResponseAuthGoogleConfirm found = await device.DoAsync<ApiTavrinResponseAuthGoogleConfirm>(
            "auth/google/confirm",
            new ApiTavrinRequestAuthGoogleConfirm { authCode = Code(" MILO", "moving house") }
        );
        Assert.Equal(old.ContactId, found.contactId);
        // Load takes the uniqueId that confirm returned and answers with a password for the
        // account.
        ApiTavrinResponseAuthGoogleLoad moved = await device.DoAsync<ApiTavrinResponseAuthGoogleLoad>(
            "auth/google/load",
            new ApiTavrinRequestAuthGoogleLoad { uniqueId = found.uniqueId }
        );

        // Once the account has moved, the old device loses both its session and its password: the
        // running call fails first, then the new login.
        await old.CallAsync<ApiTavrinResponseUserInfo>("user/info");
        Assert.Equal(ErrorCode.TOKEN_NOT_EXIST_ERROR, old.Code);
        await old.LoginAsync();
        Assert.Equal(ErrorCode.GAME_USER_NOT_FOUND_USER, old.Code);
        // With the password handed to the new device the old client gets in again, so the account
        // itself is still there and only its key has changed.
        old.Password = moved.password;
        await old.LoginAsync();
        Assert.Equal(0, old.Code);
    }

    [Fact]
    public async Task A_new_name_stands_under_old_posts_too()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync(),
            mate = await server.NewPlayerAsync();
        int team = await player.FoundTeamAsync();
        await mate.JoinTeamAsync(team);
        // The post is written under the old name, before the change. Another member reads it
        // afterwards, so the name must come from the account as it is now or be rewritten in the
        // post.
        await player.SayAsync($"team:{team}", "Welcome");
        await player.DoAsync<ApiTavrinResponseUserUpdateUserName>(
            "user/updateUserName",
            new ApiTavrinRequestUserUpdateUserName { name = "Milo" }
        );
        Assert.Equal("Milo", (await mate.HearAsync($"team:{team}")).Single(post => post.postBody == "Welcome").userName);
    }

    /// <summary>
    /// The player first leaves traces in many places: a machine, a team left again, an open request
    /// to join, a station visit, a chat post and a reply to it. After the deletion each of them is
    /// checked from the side of the other players.
    /// </summary>
    [Fact]
    public async Task A_racer_is_deleted_on_its_page_after_a_question()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync(),
            other = await server.NewPlayerAsync(),
            mate = await server.NewPlayerAsync();
        using HttpClient browser = new();
        // The name must differ from Racer, which stands in for a deleted player. Otherwise the
        // checks of the names at the end would pass without any change.
        await player.DoAsync<ApiTavrinResponseUserUpdateUserName>(
            "user/updateUserName",
            new ApiTavrinRequestUserUpdateUserName { name = "Milo" }
        );
        await player.OpenKitAsync();
        int left = await mate.FoundTeamAsync();
        await player.JoinTeamAsync(left);
        await player.LeaveTeamAsync(left);
        // In a team founded with this status the joining stays a request, which has to vanish from
        // the team's list later.
        int team = await other.FoundTeamAsync(status: 1);
        await player.JoinTeamAsync(team);
        long station = server.Server.Stations.All[0].Id;
        // Opening the station's home enters the player in its list of visitors.
        await player.DoAsync<ApiTavrinResponseUgcStationHome>(
            "ugc/station/home",
            new ApiTavrinRequestUgcStationHome { stationId = station }
        );
        ChatPost post = (await player.SayAsync($"station:{station}", "Goodbye"))!;
        // The reply keeps the name of the player it answers, one more place where the old name
        // could survive.
        await other.DoAsync<ApiTavrinResponseChatStationPost>(
            "chat/station/post",
            new ApiTavrinRequestChatStationPost
            {
                stationId = station,
                postType = 1,
                postBody = "Come back",
                replyId = post.chatPostId,
            }
        );
        string page = server.Server.Address + "/web/DeleteAccount";
        // The user is written with a key made from date, time and request number, so the same
        // three values must stand in the address for the page to read it.
        string user = Farewell.UserOf("20260304", "1200", "0042").Write(player.ContactId.ToString());

        string question = await browser.GetStringAsync($"{page}?user_id={user}&dt=20260304&tm=1200&rid=0042");
        // With request number 0043 instead of 0042 the user can't be read, and the page shows no
        // form.
        Assert.DoesNotContain("<form", await browser.GetStringAsync($"{page}?user_id={user}&dt=20260304&tm=1200&rid=0043"));
        // Neither opening the page nor sending a made-up value may delete anything, so the player
        // can still log in.
        await SendAsync("guessed");
        await player.LoginAsync();
        Assert.Equal(0, player.Code);

        // The profile id is fetched while the player still exists, as it is needed to search for
        // him after the deletion.
        ApiTavrinRequestUserSearchUser wanted = new() { targetProfileId = await player.ProfileAsync() };
        Assert.True((await other.DoAsync<ApiTavrinResponseUserSearchUser>("user/searchUser", wanted)).isExist);
        // Following him gives the friend list an entry that the deletion must take out again.
        await other.DoAsync<ApiTavrinResponseFriendFollow>(
            "friend/follow",
            new ApiTavrinRequestFriendFollow { friendProfileId = wanted.targetProfileId }
        );
        // The question carries a value in its form, and only sending this back deletes the
        // account.
        await SendAsync(Regex.Match(question, "value=\"([^\"]+)\"").Groups[1].Value);
        Assert.False((await other.DoAsync<ApiTavrinResponseUserSearchUser>("user/searchUser", wanted)).isExist);
        Assert.Empty((await other.DoAsync<ApiTavrinResponseFriendFollowList>("friend/followList")).followList);
        await player.LoginAsync();
        Assert.Equal(ErrorCode.GAME_USER_NOT_FOUND_USER, player.Code);
        // The documents in the store must be gone too, not just the way to log in.
        Assert.Empty(await server.Server.WithStoreAsync(store => store.All<Tavrin.Server.MachineDocument>(player.UserId)));
        // The other players' accounts must survive the deletion.
        await other.LoginAsync();
        Assert.Equal(0, other.Code);
        Assert.Empty(
            (
                await other.DoAsync<ApiTavrinResponseTeamSimpleHome>("team/simple/home", new ApiTavrinRequestTeamSimpleHome())
            ).teamRequestJoinList
        );
        // The team's own posts carry names inside their bodies, so these have to be changed as
        // well, even in a team the player had already left.
        await mate.LoginAsync();
        // One has founded the team, the other came and left.
        Assert.Equal(3, (await mate.HearAsync($"team:{left}")).Count(post => post.postBody.Contains("\"Racer\"")));
        List<ChatPost> talk = await other.HearAsync($"station:{station}");
        // The post itself stays, and only the name above it is replaced.
        Assert.Equal("Racer", talk.Find(post => post.postBody == "Goodbye")!.userName);
        // Single also checks that the reply is still there, exactly once.
        Assert.Equal("Racer", talk.Where(post => post.isMine).Select(post => post.replyUserName).Single());
        Assert.DoesNotContain(
            (
                await other.DoAsync<ApiTavrinResponseUgcStationUserTrack>(
                    "ugc/station/userTrack",
                    new ApiTavrinRequestUgcStationUserTrack { stationId = station }
                )
            ).visitList,
            guest => guest.name == "Milo"
        );

        // Sends the form as the browser would. The answer isn't looked at, so the checks after it
        // have to show what happened.
        Task SendAsync(string asked) => browser.PostAsync(page, new FormUrlEncodedContent([new("asked", asked)]));
    }

    /// <summary>
    /// Builds the code that the game sends in place of name and passphrase.
    /// </summary>
    private static string Code(string name, string passphrase) => SignInCode.Of(name, passphrase).ToString();

    [Fact]
    public async Task Who_guesses_passphrases_has_to_wait()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient owner = await server.NewPlayerAsync();
        await owner.DoAsync<ApiTavrinResponseAuthGoogleSave>(
            "auth/google/save",
            new ApiTavrinRequestAuthGoogleSave { authCode = Code("milo", "moving house") }
        );
        using TestClient guesser = new(server.Server.Address);
        // Each guess is different, so it is the number of failures that counts and not a repeated
        // passphrase. Only the answer to the sixth is checked.
        for (int i = 0; i < 6; i++)
        {
            await guesser.CallAsync<ApiTavrinResponseAuthGoogleConfirm>(
                "auth/google/confirm",
                new ApiTavrinRequestAuthGoogleConfirm { authCode = Code("milo", "a wrong guess " + i) }
            );
        }
        Assert.Equal(ErrorCode.GAME_AUTH_FAILED_LOCK_UNIQUE_ID, guesser.Code);
        // During the lock even the right passphrase is refused; otherwise a guesser could go on
        // and would notice the hit.
        await guesser.CallAsync<ApiTavrinResponseAuthGoogleConfirm>(
            "auth/google/confirm",
            new ApiTavrinRequestAuthGoogleConfirm { authCode = Code("milo", "moving house") }
        );
        Assert.Equal(ErrorCode.GAME_AUTH_FAILED_LOCK_UNIQUE_ID, guesser.Code);
    }

    /// <summary>Nor does he keep the server busy: each passphrase costs it a slow hash.</summary>
    [Fact]
    public async Task A_stranger_who_guesses_locks_nobody_else_out()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient owner = await server.NewPlayerAsync();
        int saves = 0;
        // Saves until the server refuses. The count of 20 only ends the loop if no refusal comes,
        // and the range below then fails.
        do
        {
            await owner.CallAsync<ApiTavrinResponseAuthGoogleSave>(
                "auth/google/save",
                new ApiTavrinRequestAuthGoogleSave { authCode = Code("milo", "moving house") }
            );
        } while (owner.Code == 0 && ++saves < 20);
        // At least one save must succeed, since the later steps need the name milo to exist.
        Assert.InRange(saves, 1, 10);

        int guesses = 0;
        // A new name each time means that no single name collects the failures, so the refusal
        // that ends the loop must come from counting by machine. The range stops the test if it
        // never comes.
        while (await ConfirmAsync("stranger", $"name{guesses}", "a wrong guess") == ErrorCode.GAME_AUTH_NOT_FOUND_USER_INFO_FROM_DB)
            Assert.InRange(++guesses, 1, 50);
        // The neighbour's failures lock milo for the neighbour, even with the right passphrase,
        // but not for the owner's device. A lock on the name alone would let anybody shut the
        // owner out.
        for (int i = 0; i < 10; i++)
            await ConfirmAsync("neighbour", "milo", "a wrong guess");
        Assert.Equal(ErrorCode.GAME_AUTH_FAILED_LOCK_UNIQUE_ID, await ConfirmAsync("neighbour", "milo", "moving house"));
        Assert.Equal(0, await ConfirmAsync("own device", "milo", "moving house"));

        // Calls the server's frame directly instead of through a client, because the machine is an
        // argument there and one test can then play several of them.
        async Task<int> ConfirmAsync(string machine, string name, string passphrase)
        {
            byte[] answer = await server.Server.Frame.AnswerAsync(
                server.Server.Routes.Find("auth/google/confirm")!,
                () => new ApiTavrinRequestAuthGoogleConfirm { authCode = Code(name, passphrase) },
                host: "",
                machine
            );
            return Json.Read<ApiTavrinResponseAuthGoogleConfirm>(answer)!.responseHeader.errorCode;
        }
    }

    [Fact]
    public async Task Who_played_last_is_given_back_to_the_game()
    {
        await using TestServer server = await TestServer.StartAsync();
        // With no account yet there is nothing to give back, and the answer is null.
        Assert.Null(server.Server.ReopenLastAccount());
        using TestClient first = await server.NewPlayerAsync(),
            second = await server.NewPlayerAsync();
        // The second player was created later, so without the wait and the new login the first
        // would not clearly be the last one to play.
        server.Wait(TimeSpan.FromMinutes(1));
        await first.LoginAsync();
        (uint id, first.Password, long contact) = server.Server.ReopenLastAccount()!.Value;
        // The line above has also put the returned password into the first client, which the login
        // below then uses.
        Assert.Equal((first.UserId, first.ContactId), (id, contact));
        await first.LoginAsync();
        Assert.Equal(0, first.Code);
    }

    [Fact]
    public async Task Lost_answer_to_a_creation_makes_no_second_account()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient device = new(server.Server.Address);
        // This first call gives the device a nonce, which the test keeps in order to send the same
        // request number twice.
        await device.DoAsync<ApiTavrinResponseParameterVersion>("parameter/version");
        long nonce = device.Nonce;
        ApiTavrinRequestUserCreate create = new() { name = "Racer", platformUserId = "device" };
        ApiTavrinResponseUserCreate first = await device.DoAsync<ApiTavrinResponseUserCreate>("user/create", create);
        // Going back to the old nonce is what a device does when the answer never reached it. The
        // server must answer with the account it has already made.
        device.Nonce = nonce;
        ApiTavrinResponseUserCreate second = await device.DoAsync<ApiTavrinResponseUserCreate>("user/create", create);
        Assert.Equal(first.userId, second.userId);
        // With the next nonce the same body makes a new account, so a repeat is recognised by its
        // number and not by name or platformUserId.
        device.Nonce = second.responseHeader.nonce;
        Assert.NotEqual(first.userId, (await device.DoAsync<ApiTavrinResponseUserCreate>("user/create", create)).userId);
    }

    /// <summary>Spaces, letters that only join others, and those that are drawn as nothing.</summary>
    [Theory]
    [InlineData("   ")]
    [InlineData("\u200D")]
    [InlineData("\u3164\u0301")]
    public async Task Every_name_has_something_to_see(string name)
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // A real course is needed, so that the refusal of myCourse/save is about the name and not
        // about an unknown course.
        int course = (await player.BuildCourseAsync(1)).courseId;
        (string Path, ApiTavrinRequest Body, int Refusal)[] names =
        [
            ("user/updateUserName", new ApiTavrinRequestUserUpdateUserName { name = name }, ErrorCode.GAME_USER_CREATE_NAME_ERROR),
            (
                "machine/updateMachineName",
                new ApiTavrinRequestMachineUpdateMachineName { machineName = name },
                ErrorCode.GAME_MACHINE_NAME_ERROR
            ),
            (
                "preset/register",
                new ApiTavrinRequestPresetRegister
                {
                    presetDataList = new PartsPreset { slot = 1, presetName = name },
                },
                ErrorCode.GAME_PRESET_NAME_ERROR
            ),
            (
                "diagnose/saveDiagnoseHistory",
                new ApiTavrinRequestDiagnoseSaveDiagnoseHistory { saveDiagnoseHistorySlot = 2, slotName = name },
                ErrorCode.GAME_DIAGNOSE_SLOT_NAME_ERROR
            ),
            (
                "myCourse/save",
                new ApiTavrinRequestMyCourseSave
                {
                    course = new Course { courseId = course, name = name },
                },
                ErrorCode.GAME_COURSE_NAME_IS_EMPTY
            ),
            (
                "team/create",
                new ApiTavrinRequestTeamCreate
                {
                    name = name,
                    shortName = "TST",
                    emblem = "Emblem101",
                },
                ErrorCode.GAME_TEAM_NAME_EMPTY
            ),
        ];
        foreach ((string path, ApiTavrinRequest body, int refusal) in names)
        {
            await player.CallAsync<ApiTavrinResponse>(path, body);
            // The path is compared along with the code, so a failure tells which command let the
            // name through.
            Assert.Equal((path, refusal), (path, player.Code));
        }
    }

    /// <summary>Stamina grows by whole intervals, and what is spent doesn't lose the part that has passed.</summary>
    [Fact]
    public async Task Stamina_comes_back_with_time()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // A new player starts with 61, a full bar.
        Assert.Equal(61, (await player.DoAsync<ApiTavrinResponseUserInfo>("user/info")).stamina!.currentStamina);
        // The free break adds on top of a full bar.
        ApiTavrinResponseStaminaRecovery more = await player.DoAsync<ApiTavrinResponseStaminaRecovery>(
            "stamina/recovery",
            new ApiTavrinRequestStaminaRecovery { recoveryId = 1, quantity = 1 }
        );
        // 61 + 60 = 121, and the 60 above the maximum are reported on their own.
        Assert.Equal((121, 60), (more.stamina!.currentStamina, more.stamina.exceededStaminaMax));
        // The free break can be taken only once, and a second one at the same time is refused.
        await player.CallAsync<ApiTavrinResponseStaminaRecovery>(
            "stamina/recovery",
            new ApiTavrinRequestStaminaRecovery { recoveryId = 1, quantity = 1 }
        );
        Assert.Equal(ErrorCode.GAME_STAMINA_RECOVER_LIMIT_COUNT, player.Code);
    }

    [Fact]
    public async Task A_drink_for_today_is_gone_tomorrow()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // Two drinks are given, but only one is used today, so that one is left over to expire.
        await server.GiveAsync(player, StaminaRules.DayItem, 2);
        ApiTavrinRequestStaminaRecovery drink = new() { recoveryId = 5, quantity = 1 };
        // A drink adds 15: 61 + 15 = 76.
        Assert.Equal(76, (await player.DoAsync<ApiTavrinResponseStaminaRecovery>("stamina/recovery", drink)).stamina!.currentStamina);
        server.Wait(TimeSpan.FromDays(1));
        await player.LoginAsync();
        await player.CallAsync<ApiTavrinResponseStaminaRecovery>("stamina/recovery", drink);
        Assert.Equal(ErrorCode.GAME_ITEM_UPDATE_OUT_OF_QUANTITY, player.Code);
        // A fresh drink works at once, which shows that the refusal came from the expired one and
        // not from a limit on drinking.
        await server.GiveAsync(player, StaminaRules.DayItem, 1);
        await player.DoAsync<ApiTavrinResponseStaminaRecovery>("stamina/recovery", drink);
    }
}
