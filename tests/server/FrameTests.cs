/*
 * Checks the rules that surround the commands: repeated and dropped requests, sessions,
 * signatures, versions, the change of day, restarts and limits. A test starts its own TestServer
 * and talks to it through a TestClient; where the moment or the raw bytes matter, it calls
 * Frame.AnswerAsync or sends a body made by hand. After CallAsync a test looks at the client's
 * Code and Header for the refusal it expects. State is compared by reading it back with ordinary
 * commands, mostly the coins, or the whole garage through StateAsync.
 */
using System.Net;
using System.Text;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using ErrorCode = Tavrin.Protocol.Definitions.ErrorCode;

namespace Tavrin.Tests.Server;

/// <summary>What holds for every command: sessions, repeated requests, days and restarts.</summary>
public class FrameTests
{
    /// <summary>
    /// Sends one purchase three times under the same nonce and expects one payment. The nonce is
    /// what marks a repeat; the purchase itself is the same object as well.
    /// </summary>
    [Fact]
    public async Task Repeated_request_is_answered_once_only()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        long coins = await player.CoinsAsync();
        ApiTavrinRequestShopBuyContents purchase = new()
        {
            templateContentsId = 100001,
            category = 6,
            quantity = 1,
        };
        // Kept from before the first send, so that setting it back makes the later sends repeats
        // and not new purchases.
        long nonce = player.Nonce;
        await player.DoAsync<ApiTavrinResponseShopBuyContents>("shop/buyContents", purchase);
        player.Nonce = nonce;
        ApiTavrinResponseShopBuyContents again = await player.DoAsync<ApiTavrinResponseShopBuyContents>("shop/buyContents", purchase);
        // A repeat has to bring the first answer's contents again, here 5 of one item, and not
        // merely a success without them.
        Assert.Equal(5, Assert.Single(again.addItemList).quantity);
        // Also when the session that paid is over by then.
        using TestClient elsewhere = player.OnAnotherDevice();
        // This login ends the session that paid, so the third send arrives from a session that no
        // longer counts.
        await elsewhere.LoginAsync();
        player.Nonce = nonce;
        await player.DoAsync<ApiTavrinResponseShopBuyContents>("shop/buyContents", purchase);
        // Three sends, one price of 250. The coins are asked for by the newer device, as the older
        // session would be refused.
        Assert.Equal(coins - 250, await elsewhere.CoinsAsync());
    }

    /// <summary>Two purchases are under way when the line drops: one is being made, the other one waits for it.</summary>
    [Fact]
    public async Task What_waits_in_line_is_not_begun_for_who_has_gone()
    {
        const int price = 250;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        int coins = await player.CoinsAsync();
        using ManualResetEventSlim begun = new(),
            end = new();
        // Holds the first purchase in the middle: it reports that it has begun, then blocks until
        // the test lets go. It returns false, so nothing is refused. It stays in place for the
        // later calls, which pass at once because both events remain set.
        server.Server.Frame.Refuses = _ =>
        {
            begun.Set();
            end.Wait();
            return false;
        };
        using CancellationTokenSource left = new();
        // Made once, so that the repeats further down send the same bytes with the same nonce.
        byte[] second = Purchase(nonce: 2);
        // Needs a thread of its own: the hook blocks the one it runs on, and if that were the
        // test's, end.Set() would not be reached.
        Task<byte[]> first = Task.Run(() => BuyAsync(Purchase(nonce: 1), left.Token));
        // The second purchase is sent only when the first is known to be inside, or it might be
        // the one that is begun.
        begun.Wait();
        Task<byte[]> waiting = BuyAsync(second, left.Token);
        // The line has to drop before the first purchase is let go; the other way round, the
        // second could begin while its player still seems to be there.
        await left.CancelAsync();
        end.Set();
        await Task.WhenAll(first, waiting);
        // The first purchase had begun and is paid although its token is cancelled; the second had
        // not, and costs nothing.
        Assert.Equal(coins - price, await player.CoinsAsync());
        for (int i = 0; i < 2; i++) // the game asks again, and once more
            await BuyAsync(second, left: default);
        // Of the two further sends with nonce 2, one is carried out and the other answered as a
        // repeat, which makes 2 * 250 = 500 in all.
        Assert.Equal(coins - 2 * price, await player.CoinsAsync());

        // Goes past HTTP straight to the frame, so that the test itself holds the token that
        // stands for the line.
        Task<byte[]> BuyAsync(byte[] body, CancellationToken left) =>
            server.Server.Frame.AnswerAsync(server.Server.Routes.Find("shop/buyContents")!, body, host: "", sender: "", left);

        // The nonce is chosen by the caller: 1 and 2 are two purchases, 2 sent again is a repeat.
        // The signature goes in last, over the finished bytes.
        byte[] Purchase(long nonce) =>
            HTTPSignature.InsertSignature(
                Json.WriteBytes(
                    new ApiTavrinRequestShopBuyContents
                    {
                        requestHeader = new RequestHeader
                        {
                            userId = player.UserId,
                            session = player.Header.session,
                            appVer = RequestHeader.OldestVersion,
                            nonce = nonce,
                        },
                        templateContentsId = 100001,
                        category = 6,
                        quantity = 1,
                    }
                )
            )!;
    }

    [Fact]
    public async Task Refused_request_changes_nothing()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        long coins = await player.CoinsAsync();
        // The first part of the basket could be paid, the second can't.
        await player.CallAsync<ApiTavrinResponseCourseShopBuyContents>(
            "courseShop/buyContents",
            new ApiTavrinRequestCourseShopBuyContents
            {
                contentsOrderList =
                [
                    new CourseShopContentsOrder { contentsId = 300002, quantity = 1 },
                    new CourseShopContentsOrder { contentsId = 300013, quantity = 50 },
                ],
            }
        );
        Assert.Equal(ErrorCode.GAME_ITEM_UPDATE_OUT_OF_QUANTITY_MONEY_COIN, player.Code);
        Assert.NotEmpty(player.Header.message);
        // The order that could have been paid must leave no trace either, so the amount is the
        // same as before the whole basket.
        Assert.Equal(coins, await player.CoinsAsync());
    }

    [Fact]
    public async Task Only_the_newest_session_counts()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient first = await server.NewPlayerAsync();
        using TestClient second = first.OnAnotherDevice();
        // Logging in on the second device is what ends the first one's session.
        await second.LoginAsync();
        await first.CallAsync<ApiTavrinResponseUserInfo>("user/info");
        Assert.Equal(ErrorCode.TOKEN_NOT_EXIST_ERROR, first.Code);
        await second.DoAsync<ApiTavrinResponseUserInfo>("user/info");

        second.Password = "guessed";
        await second.LoginAsync();
        // A wrong password gets the code for an unknown user and an empty message.
        Assert.Equal((ErrorCode.GAME_USER_NOT_FOUND_USER, ""), (second.Code, second.Header.message));
    }

    [Fact]
    public async Task New_day_asks_for_a_login_but_lets_a_race_end()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // Less than 24 hours, so it is the turn of the date that ends the session and not its age.
        server.Wait(TimeSpan.FromHours(17));
        await player.CallAsync<ApiTavrinResponseUserInfo>("user/info");
        Assert.Equal(ErrorCode.TOKEN_INVALID_BY_DATE_UPDATE_ERROR, player.Code);
        await player.CallAsync<ApiTavrinResponseRaceConfirmed>("race/confirmed", new ApiTavrinRequestRaceConfirmed());
        // The request is empty and may be refused for other reasons; only the refusal for the date
        // is ruled out.
        Assert.NotEqual(ErrorCode.TOKEN_INVALID_BY_DATE_UPDATE_ERROR, player.Code);
        // The login reports the new day and makes the client's session good again for the command
        // that was refused above.
        Assert.Equal(1, (await player.LoginAsync()).updateDayFlag);
        await player.DoAsync<ApiTavrinResponseUserInfo>("user/info");
    }

    [Fact]
    public async Task Forged_body_is_refused()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        byte[] body = HTTPSignature.InsertSignature(Json.WriteBytes(new ApiTavrinRequestUserLogin { password = player.Password }))!;
        // The id is exchanged after signing, so the signature belongs to a body that says 0 while
        // the server reads 1001.
        string forged = Encoding.UTF8.GetString(body).Replace("\"userId\":0", "\"userId\":1001");
        // Guards the test itself: if the JSON were spelled differently, Replace would change
        // nothing and the body would still be a properly signed one.
        Assert.NotEqual(forged, Encoding.UTF8.GetString(body));
        ApiTavrinResponseUserLogin answer = Json.Read<ApiTavrinResponseUserLogin>(
            await player.SendAsync("user/login", Encoding.UTF8.GetBytes(forged))
        )!;
        Assert.Equal((ErrorCode.SIGNATURE_INVALID_ERROR, ""), (answer.responseHeader.errorCode, answer.responseHeader.session));
    }

    [Fact]
    public async Task Game_older_than_the_protocol_is_told_so()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient old = new(server.Server.Address) { Version = RequestHeader.OldestVersion - 1 };
        await old.CallAsync<ApiTavrinResponseUserCreate>("user/create", new ApiTavrinRequestUserCreate { name = "Racer" });
        // One below OldestVersion is the highest version that has to be refused. No session comes
        // with the refusal.
        Assert.Equal((ErrorCode.APP_VERSION_PERMISSION_ERROR, ""), (old.Code, old.Header.session));
        // A new player agrees to the terms before, and would only read that something went wrong.
        await old.DoAsync<ApiTavrinResponseCorvaneToken>("corvane/token");
    }

    [Fact]
    public async Task Everything_is_there_after_a_restart()
    {
        // Both servers use this folder one after the other, so the test owns it and deletes it
        // only when both are gone.
        string folder = Directory.CreateTempSubdirectory("tavrin").FullName;
        try
        {
            // Declared out here because the second block still needs this player to log in again,
            // which is also why it is disposed by hand.
            TestClient player;
            string before;
            // The block ends the first server before the second opens the same folder; a using
            // declaration would keep both running.
            await using (TestServer server = await TestServer.StartAsync(folder))
            {
                player = await server.NewPlayerAsync();
                await player.OpenKitAsync();
                before = await StateAsync(player);
            }
            await using (TestServer server = await TestServer.StartAsync(folder))
            {
                using TestClient back = player.OnAnotherDevice(server.Server.Address);
                await back.LoginAsync();
                Assert.Equal(before, await StateAsync(back));
            }
            player.Dispose();
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    [Fact]
    public async Task Consent_is_kept_for_those_who_hold_the_token()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        ApiTavrinResponseCorvaneToken token = Json.Read<ApiTavrinResponseCorvaneToken>(
            await player.SendAsync(
                "corvane/token",
                Json.WriteBytes(new ApiTavrinRequest { requestHeader = { appVer = RequestHeader.OldestVersion } })
            )
        )!;
        using HttpClient http = new();
        string address = $"{token.url}/consent_infos?user_id={player.ContactId}";
        // Asked before the header is set, to show that the address alone opens nothing.
        Assert.Equal(HttpStatusCode.Unauthorized, (await http.GetAsync(address)).StatusCode);
        // The answer carries the token in Base64; the header wants the text inside it.
        http.DefaultRequestHeaders.Authorization = new("Bearer", Encoding.UTF8.GetString(Convert.FromBase64String(token.token)));
        HttpResponseMessage none = await http.GetAsync(address);
        // Before anything is stored the answer is 404, yet with a JSON object as its body. An
        // empty body would fail here at [0].
        Assert.Equal((HttpStatusCode.NotFound, '{'), (none.StatusCode, (await none.Content.ReadAsStringAsync())[0]));
        await http.PostAsync(
            token.url + "/consent_infos",
            new StringContent(
                $$"""{"user_id":"{{player.ContactId}}","details":[{"consent_type":1,"consent_flg":1},{"consent_type":2,"consent_flg":0}]}"""
            )
        );
        // Compared as text, so order, spelling and the lack of spaces count too.
        Assert.Contains(
            "{\"consent_type\":1,\"consent_flg\":1},{\"consent_type\":2,\"consent_flg\":0}",
            await http.GetStringAsync(address)
        );

        // The token is good for this player alone, and nobody can work out the next one's id.
        using TestClient other = await server.NewPlayerAsync();
        Assert.Equal(HttpStatusCode.Unauthorized, (await http.GetAsync($"{token.url}/consent_infos?user_id={other.ContactId}")).StatusCode);
        // Ids handed out by counting would lie 1 apart for two players made one after the other.
        Assert.True(Math.Abs(other.ContactId - player.ContactId) > 1_000_000);
    }

    /// <summary>The log often lies on the disk that is full. What goes on beside the players would end there and never begin again.</summary>
    [Fact]
    public async Task A_problem_that_cant_be_written_down_stops_nothing()
    {
        await using TestServer server = await TestServer.StartAsync();
        // Puts in an entry meant to give the upkeep a problem to report; without one the full log
        // would not be put to the test.
        await server.Server.WithStoreAsync(store =>
        {
            store.Scores.Set("fair:damaged", 1, 1);
            return 0;
        });
        server.Wait(TimeSpan.FromDays(1));
        TextWriter log = Console.Error;
        Console.SetError(new FullLog());
        try
        {
            // There is no assert: the test fails if the log's IOException comes out of this call.
            await server.Server.Upkeep.TidyAsync();
        }
        finally
        {
            // Console.Error belongs to the whole process, so it is put back even after a failure,
            // or other tests would write to the full log.
            Console.SetError(log);
        }
    }

    private sealed class FullLog : StringWriter
    {
        /// <summary>
        /// Fails for whole lines only; a plain Write would still go to the StringWriter's buffer.
        /// </summary>
        public override void WriteLine(string? value) => throw new IOException("No space left on device");
    }

    [Fact]
    public async Task Players_behind_a_proxy_are_told_apart()
    {
        // How many players one address may create here: requests 1 to 10 are answered with OK, the
        // 11th with 429, while the other address still gets its first.
        const int Most = 10;
        await using TestServer server = await TestServer.StartAsync();
        using HttpClient first = From("203.0.113.7"),
            second = From("203.0.113.8");
        // The https in the answer comes from the X-Forwarded-Proto header that From adds.
        Assert.Contains("\"https://", await first.GetStringAsync($"{server.Server.Address}/api/url/urlJson"));
        Assert.Contains("Ask whoever runs it", await first.GetStringAsync($"{server.Server.Address}/web/DeleteAccount"));
        for (int i = 0; i < Most; i++)
            Assert.Equal(HttpStatusCode.OK, await BeginAsync(first));
        Assert.Equal(HttpStatusCode.TooManyRequests, await BeginAsync(first));
        Assert.Equal(HttpStatusCode.OK, await BeginAsync(second));

        // Both clients connect from the same machine, so the forwarded address is what tells them
        // apart.
        static HttpClient From(string address) =>
            new() { DefaultRequestHeaders = { { "X-Forwarded-For", address }, { "X-Forwarded-Proto", "https" } } };

        async Task<HttpStatusCode> BeginAsync(HttpClient http)
        {
            ApiTavrinRequestUserCreate wish = new() { name = "Racer", requestHeader = { appVer = RequestHeader.OldestVersion } };
            using HttpResponseMessage answer = await http.PostAsync(
                $"{server.Server.Address}/api/user/create",
                new ByteArrayContent(HTTPSignature.InsertSignature(Json.WriteBytes(wish))!)
            );
            return answer.StatusCode;
        }
    }

    /// <summary>A game that still has the old tables hears of it in the next answer.</summary>
    [Fact]
    public async Task A_changed_table_gives_the_server_another_number()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // Asked only for its answer, whose header carries the number compared next.
        await player.CoinsAsync();
        Assert.Equal(server.Server.Masters.Number, player.Header.serverVersion);
        // Two different folders with equal contents must give one number, so it can't depend on
        // the path; the next line raises one table's version by 1 and expects another.
        Assert.Equal(NumberWith(version: 43499143), NumberWith(version: 43499143));
        Assert.NotEqual(NumberWith(version: 43499143), NumberWith(version: 43499144));

        static int NumberWith(int version)
        {
            DirectoryInfo content = Directory.CreateTempSubdirectory("tavrin");
            try
            {
                File.WriteAllText(
                    Path.Combine(content.CreateSubdirectory("server/master").FullName, "versions.json"),
                    $$"""[{"type":"TextMaster","id":36,"version":{{version}}},{"type":"TipsMaster","id":37,"version":7}]"""
                );
                return new Tavrin.Server.Masters(content.FullName).Number;
            }
            finally
            {
                content.Delete(recursive: true);
            }
        }
    }

    /// <summary>Nothing that only reads may depend on what a player has; nothing unfinished may claim success.</summary>
    [Fact]
    public async Task Every_reading_command_answers_a_new_player()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // Collected and asserted at the end, so that one run names all the failing commands and
        // not just the first.
        List<string> crashed = [];
        foreach (Command command in Api.All.Where(command => command.Session == Session.Needed))
        {
            int code = await player.CodeOfAsync(command);
            // Other refusals are fine, as a new player lacks much that a command may ask for;
            // these two codes are taken as a crash.
            if (code is ErrorCode.REQUEST_VALIDATION_ERROR or ErrorCode.DB_SQL_ERROR)
                crashed.Add(command.Path);
        }
        Assert.Empty(crashed);
    }

    /// <summary>
    /// Joins machines and items as JSON in the order the server lists them, so a changed order
    /// counts as a difference as well.
    /// </summary>
    private static async Task<string> StateAsync(TestClient player)
    {
        ApiTavrinResponseItemItemList items = await player.DoAsync<ApiTavrinResponseItemItemList>("item/itemList");
        ApiTavrinResponseMachineMachineList garage = await player.DoAsync<ApiTavrinResponseMachineMachineList>("machine/machineList");
        return string.Concat(garage.machineList.Select(Json.Write)) + string.Concat(items.itemList.Select(Json.Write));
    }
}
