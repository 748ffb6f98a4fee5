/*
 * Drives the client's queue of server calls against a local server and checks sessions, retries,
 * errors, dialogs and kept answers. The test class takes the place of the dialogs: it records each
 * message and keeps the callbacks, which a test then calls as if the player had pressed a key.
 * Calls move on while frames run, so a test queues them, runs frames until something is reached,
 * and compares m_events, m_messages and the server's record. Raw answers in the server's Next are
 * used up one by one, while its Answer handler alters the regular ones.
 */
using System.Runtime.CompilerServices;
using System.Text;
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using ErrorCode = Tavrin.Protocol.Definitions.ErrorCode;
using ExceptionType = Tavrin.Client.Core.ExceptionBoard.ExceptionType;

namespace Tavrin.Tests.Client.Network;

public sealed class HTTPQueueTests : ClientTest, INetworkDialogs
{
    private readonly TestServer m_server = new();
    private readonly List<string> m_events = [];
    private readonly List<string> m_messages = [];
    /// <summary>
    /// These are the callbacks of the dialog opened last. They stay set after use, so a test can
    /// press the same key twice.
    /// </summary>
    private Action? m_retry,
        m_title,
        m_closed;
    /// <summary>
    /// Tests destroy this object to play a dialog that vanishes without an answer.
    /// </summary>
    private GameObject? m_dialog;

    /// <summary>
    /// The exception board, the dialogs and the server's address must be in place before the first
    /// frame sends anything. The account record lets the queue log in by itself.
    /// </summary>
    public HTTPQueueTests()
    {
        new GameObject("resident").AddComponent<ExceptionBoardHolder>();
        NetworkDialogs.Current = this;
        HTTPQueue.TimeOutSeconds = 20;
        DataAsset.Get<HTTPQueueSetting>().json_url = m_server.Address + "/url.json";
        HTTPQueue.SetAccountRecord(new AccountRecord { ID = 7, Password = "secret" });
    }

    /// <summary>
    /// The error transition and the loaded assets are static and would reach into the next test, so
    /// they are reset. One of the assets holds the address of this server.
    /// </summary>
    public override void Dispose()
    {
        ErrorTransition.Reset();
        DataAsset.ReleaseAll();
        base.Dispose();
        m_server.Dispose();
    }

    EngineObject? INetworkDialogs.ShowMessage(string message, Action? on_closed)
    {
        m_closed = on_closed;
        return Open(message);
    }

    EngineObject? INetworkDialogs.AskRetry(string message, Action on_retry, Action on_title)
    {
        m_retry = on_retry;
        m_title = on_title;
        return Open(message);
    }

    /// <summary>
    /// The tests here don't expect this question, so it throws instead of opening a dialog.
    /// </summary>
    EngineObject? INetworkDialogs.AskNewRacer(string message, Action<bool> on_answer) => throw new InvalidOperationException(message);

    /// <summary>
    /// The prefix lets a test tell this dialog from the others, as they all write to the same list.
    /// </summary>
    EngineObject? INetworkDialogs.AskMaintenance(string message, bool is_title, Action on_quit, Action on_information, Action on_retry) =>
        Open("maintenance " + message);

    private GameObject Open(string message)
    {
        m_messages.Add(message);
        return m_dialog = new GameObject("dialog");
    }

    /// <summary>
    /// Each outcome adds one entry to m_events, so the list shows both the result and the order in
    /// which calls ended. The listeners can be added after queueing because nothing is answered
    /// before a frame runs.
    /// </summary>
    private HTTPConnection Call<TRequest, T>(Command<TRequest, T> command, TRequest? request = null)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        HTTPConnection call = HTTPQueue.Enqueue(command, request);
        call.OnSuccess.AddListener(_ => m_events.Add(command.Path + " success"));
        call.OnError.AddListener(_ => m_events.Add(command.Path + " error"));
        call.OnIgnored.AddListener(_ => m_events.Add(command.Path + " ignored"));
        return call;
    }

    private HTTPConnection Buy() => Call(Api.ShopBuyContents, new());

    private HTTPConnection Nice() => Call(Api.TeamCreate);

    /// <summary>
    /// Replaces the server's handler, so another handler must be added after this call. The refusal
    /// also empties the session in the answer.
    /// </summary>
    private void FailWith(string command, int code, string message = "no", int times = 1) =>
        m_server.Answer = (path, response) =>
        {
            // The count goes down just for the command in question, since the first condition ends
            // the check for other paths. The captured parameter keeps its value from one answer to
            // the next.
            if (path != command || times-- <= 0)
                return;
            response.responseHeader.errorCode = code;
            response.responseHeader.message = message;
            response.responseHeader.session = "";
        };

    [Fact]
    public void A_call_opens_the_session_by_itself_and_numbers_follow_one_another()
    {
        HTTPConnection first = Buy();
        HTTPConnection second = Nice();
        Assert.Empty(m_events);
        FramesUntil(() => first.IsComplete);
        int answered = App.Clock.FrameNumber;
        FramesUntil(() => second.IsComplete);
        Assert.Equal(2, App.Clock.FrameNumber - answered); // it leaves in the frame in which the first one is answered
        Assert.Equal(["user/login", "shop/buyContents", "team/create"], m_server.Paths);
        Assert.Equal(["shop/buyContents success", "team/create success"], m_events);
        Assert.Equal(1_800_000_000, TimeUtility.GetBaseUnixTime());

        // The first request fetched the list of addresses, which Paths leaves out. What remains is
        // the login and the two calls.
        TestServer.Received[] calls = m_server.Calls.Skip(1).ToArray();
        Assert.All(calls, call => Assert.True(HTTPSignature.ValidateSignature(call.Body)));
        Assert.True(calls[0].Header.nonce > 0);
        // The numbers rise by one per call after the login, and the login itself is sent without a
        // session.
        Assert.Equal([102, 103], calls.Skip(1).Select(call => call.Header.nonce));
        Assert.Equal(["", "session 1", "session 1"], calls.Select(call => call.Header.session));
        Assert.All(calls, call => Assert.Equal((7, RomData.SendServerFormatRomVersion), (call.Header.userId, call.Header.appVer)));
        Assert.Equal(0, first.Result);
    }

    [Fact]
    public void A_call_that_is_over_keeps_no_screen_alive()
    {
        HTTPConnection call = Buy();
        // The listener is made in a method that isn't inlined, so no local variable here can keep
        // it alive. The call itself is held until after the check, which proves that a finished
        // call lets go of its listeners.
        WeakReference screen = Listen();
        FramesUntil(() => call.IsComplete);
        GC.Collect();
        Assert.False(screen.IsAlive);
        GC.KeepAlive(call);

        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference Listen()
        {
            object listener = new();
            call.OnSuccess.AddListener(_ => GC.KeepAlive(listener));
            call.OnError.AddListener(_ => GC.KeepAlive(listener));
            return new WeakReference(listener);
        }
    }

    [Fact]
    public void What_needs_an_account_lets_the_creation_of_one_pass()
    {
        HTTPQueue.SetAccountRecord(null);
        HTTPConnection early = Buy();
        // Without an account the purchase can't even lead to a login, so twenty frames pass with
        // nothing sent.
        Frames(20);
        Assert.False(HTTPQueue.IsServerResponse || HTTPQueue.IsServerConnecting);
        // Queued second but sent first, as the purchase waits for the account it creates. No
        // separate login follows.
        HTTPConnection create = Call(Api.UserCreate, new());
        FramesUntil(() => early.IsComplete);
        Assert.Equal(["user/create", "shop/buyContents"], m_server.Paths);
        Assert.True(create.IsSuccess && early.IsSuccess);
    }

    /// <summary>
    /// Each row gives a name, the raw answer, how many requests are sent before the player is
    /// asked, and the number shown. Missing or broken answers are tried twice, while a timeout and
    /// an error page are shown after one try. Null means no answer, and the empty array one that
    /// comes too late.
    /// </summary>
    public static TheoryData<string, byte[]?, int, string> Failures =>
        new()
        {
            { "no answer at all", null, 2, "" },
            {
                "half an answer",
                Encoding.ASCII.GetBytes("HTTP/1.1 200 OK\r\nContent-Length: 500\r\n\r\n{\"responseHeader\":{\"err"),
                2,
                ""
            },
            { "an empty answer", TestServer.Http(""), 2, "" },
            { "too late", [], 1, "" },
            { "an error page", TestServer.Http("{\"responseHeader\":{\"nonce\":5}}", 502), 1, "(502)" },
        };

    [Theory, MemberData(nameof(Failures))]
    public void A_failed_transport_is_repeated_unchanged_and_then_offered_to_the_player(string kind, byte[]? answer, int sent, string shown)
    {
        FramesUntil(() => Nice().IsComplete | m_server.Paths.Length == 2, 1000);
        // The queue must be idle before the bad answers are lined up, else an earlier call would
        // use them up and the count of tries would be wrong.
        FramesUntil(() => !HTTPQueue.IsServerResponse);
        m_events.Clear();
        int before = m_server.Calls.Count;
        for (int i = 0; i < sent; i++)
            m_server.Next.Enqueue(answer);

        // One second keeps the late case short. The longer time is set again before the retry,
        // which should not run out.
        if (answer is [])
            HTTPQueue.TimeOutSeconds = 1;
        HTTPConnection purchase = Buy();
        FramesUntil(() => m_messages.Count > 0);
        HTTPQueue.TimeOutSeconds = 20;
        // Cuts the message down to the number in brackets, or to nothing if it has none.
        Assert.Equal(shown, string.Concat(m_messages.Single().SkipWhile(static letter => letter != '(')));
        Assert.Equal((HTTPConnection.State.DEFERED, false), (purchase.CurrentState, purchase.IsComplete));
        TestServer.Received[] tries = m_server.Calls.Skip(before).ToArray();
        Assert.Equal(sent, tries.Length);
        // The repeated request is the same to the byte, its number included.
        Assert.All(tries, call => Assert.Equal(tries[0].Body, call.Body));

        // A later call must wait behind the one the player is being asked about.
        HTTPConnection meanwhile = Nice();
        Frames(20);
        Assert.Empty(m_events);
        m_retry!();
        // The second press must do nothing: the purchase succeeds once and isn't sent again as a
        // new call.
        m_retry();
        FramesUntil(() => meanwhile.IsComplete);
        Assert.Equal(["shop/buyContents success", "team/create success"], m_events);
        // The retry the player asked for also keeps the first number.
        Assert.True(tries[0].Header.nonce == m_server.Calls.ElementAt(before + sent).Header.nonce, kind);
        Assert.Single(m_messages);
    }

    [Fact]
    public void On_a_dead_line_nobody_is_asked_about_what_the_game_fetches_by_itself()
    {
        FramesUntil(() => Nice().IsComplete | m_server.Paths.Length == 2, 1000);
        FramesUntil(() => !HTTPQueue.IsServerResponse);
        m_server.Next.Enqueue(null);
        // Two lost answers use up the first try and its repeat. An ordinary call would now ask the
        // player.
        m_server.Next.Enqueue(null);
        HTTPConnection marks = Call(Api.BadgeBadgeList, new());
        // The marks are set after queueing but before a frame runs, so they hold when the call is
        // sent.
        marks.IsRefresh = marks.IsUnawaited = true;
        FramesUntil(() => marks.IsComplete);
        HTTPConnection purchase = Buy();
        FramesUntil(() => purchase.IsComplete);
        Assert.True(marks.IsError && purchase.IsSuccess);
        Assert.Empty(m_messages);
    }

    [Fact]
    public void Choosing_the_title_ends_every_call()
    {
        // The first request is the one for the list of addresses, so this error meets it. The
        // purchase behind it fails without a question.
        m_server.Next.Enqueue(TestServer.Http("{}", 500));
        HTTPConnection list = Buy();
        FramesUntil(() => ExceptionBoardHolder.HasException);
        Assert.Equal(ExceptionType.HttpConnectionUnknownError, ExceptionBoardHolder.CurrentException);
        Assert.True(list.IsComplete && list.IsError);
        // The board must be cleared before new calls can go through.
        ExceptionBoardHolder.NotifyExceptionRecovery();

        HTTPConnection purchase = Buy();
        // The bad answer is added after the login, so that it meets the purchase.
        FramesUntil(() => HTTPQueue.IsLogIn);
        m_server.Next.Enqueue(TestServer.Http("busy", 503));
        HTTPConnection waiting = Nice();
        bool has_gone_on = false;
        GoOn();
        // Runs up to the await and goes on when the call ends. This shows that waiting code is
        // also released when its call is ignored.
        async void GoOn() => has_gone_on = (await waiting).IsIgnored;
        FramesUntil(() => m_title is not null);
        m_events.Clear();
        m_title!();
        // No frame runs in between, so the calls end inside the callback itself: the one that was
        // sent as an error, the waiting one as ignored.
        Assert.Equal(["shop/buyContents error", "team/create ignored"], m_events);
        Assert.True(has_gone_on && purchase.IsError && !HTTPQueue.IsLogIn && ErrorTransition.IsInProgress);
    }

    /// <summary>
    /// A foreign page, a wrong signature, an answer cut in the middle and a JSON null, each sent
    /// with a good HTTP status.
    /// </summary>
    public static TheoryData<string> Forgeries =>
        new()
        {
            "<html>Please log in to this network</html>",
            "{\"responseHeader\":{\"errorCode\":0,\"nonce\":9,\"signature\":\"AAAAAAAAAAAAAAAAAAAAAAAAAAA=\"}}",
            "{\"responseHeader\":{\"errorCode\":0,\"nonce\":9,\"signature\":\"",
            "null",
        };

    [Theory, MemberData(nameof(Forgeries))]
    public void What_the_server_did_not_sign_is_asked_again_and_then_counts_as_an_error(string answer)
    {
        // Logging in first makes sure that the forged answer meets the call under test.
        HTTPConnection login = HTTPQueue.LogIn(false);
        FramesUntil(() => login.IsComplete);
        m_server.Next.Enqueue(TestServer.Http(answer));
        HTTPConnection nice = Nice();
        FramesUntil(() => nice.IsComplete);
        Assert.Equal(["team/create success"], m_events);
        m_events.Clear();

        // A single bad answer was repeated without a word. Two in a row use up the repeat, so the
        // call fails and the session is closed.
        m_server.Next.Enqueue(TestServer.Http(answer));
        m_server.Next.Enqueue(TestServer.Http(answer));
        HTTPConnection purchase = Buy();
        FramesUntil(() => purchase.IsComplete);
        Assert.Equal(ErrorCode.ERROR_RESULT, purchase.Result);
        Assert.Equal(["shop/buyContents error"], m_events);
        Assert.EndsWith("(1)", ExceptionBoardHolder.CurrentErrorMessage);
        Assert.False(HTTPQueue.IsLogIn);
    }

    [Theory]
    [InlineData(ErrorCode.TOKEN_NOT_EXIST_ERROR)]
    [InlineData(ErrorCode.TOKEN_INVALID_BY_DATE_UPDATE_ERROR)]
    [InlineData(ErrorCode.APP_VERSION_FEATURE_VERSION_ERROR)]
    public void A_lost_session_is_opened_again_and_the_call_finished(int code)
    {
        FailWith("shop/buyContents", code);
        HTTPConnection purchase = Buy();
        HTTPConnection waiting = Nice();
        FramesUntil(() => waiting.IsComplete);
        // The login is followed by the player's info and the check for presents before the refused
        // purchase is sent again. The call behind it keeps its place and uses the new session.
        Assert.Equal(
            ["user/login", "shop/buyContents", "user/login", "user/info", "present/checkPresent", "shop/buyContents", "team/create"],
            m_server.Paths
        );
        Assert.Equal(["shop/buyContents success", "team/create success"], m_events);
        Assert.Equal("session 2", m_server.Calls.Last().Header.session);
        // Of the three codes, just the one for a changed date marks a new day.
        Assert.Equal(code == ErrorCode.TOKEN_INVALID_BY_DATE_UPDATE_ERROR, UserDataHolder.UserInfo.IsDayChanged);
        Assert.Empty(m_messages);
    }

    [Fact]
    public void A_lost_session_is_opened_again_also_when_the_first_answer_got_lost_before_and_after()
    {
        HTTPConnection login = HTTPQueue.LogIn(false);
        FramesUntil(() => login.IsComplete);
        m_server.Next.Enqueue(null);
        FailWith("shop/buyContents", ErrorCode.TOKEN_NOT_EXIST_ERROR);
        // Added to the handler that FailWith has set. Once the check for presents is answered, the
        // next request is the repeated purchase, and its answer gets lost too.
        m_server.Answer += (path, _) =>
        {
            if (path == "present/checkPresent")
                m_server.Next.Enqueue(null);
        };
        HTTPConnection purchase = Buy();
        FramesUntil(() => purchase.IsComplete);
        Assert.True(purchase.IsSuccess);
        Assert.Empty(m_messages);
    }

    [Fact]
    public void One_lost_list_of_addresses_ends_nothing()
    {
        // This meets the fetch of the addresses, the first request sent. It is repeated, so the
        // purchase still goes through.
        m_server.Next.Enqueue(null);
        HTTPConnection purchase = Buy();
        FramesUntil(() => purchase.IsComplete);
        Assert.True(purchase.IsSuccess);
    }

    [Fact]
    public void A_server_that_never_accepts_a_session_is_not_asked_for_ever()
    {
        m_server.Answer = (path, response) =>
        {
            // The addresses and the login are answered normally, so each new session looks good
            // until it is used. That could go round for ever.
            if (path is "user/login" or "url/urlJson")
                return;
            response.responseHeader.errorCode = ErrorCode.TOKEN_NOT_EXIST_ERROR;
            response.responseHeader.message = "who?";
        };
        HTTPConnection purchase = Buy();
        FramesUntil(() => ExceptionBoardHolder.HasError || m_messages.Count > 3, 3000);
        FramesUntil(() => purchase.IsComplete);
        // More frames run to show that nothing is sent after the call has ended. The number of
        // requests must then lie between 5 and 20.
        Frames(100);
        Assert.InRange(m_server.Calls.Count, 5, 20);
        Assert.False(HTTPQueue.IsServerResponse);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_refused_login_leads_to_the_title(bool is_there)
    {
        FailWith("user/login", ErrorCode.DB_SQL_ERROR, times: 1000);
        // The login is refused whether it was asked for directly or opened by a purchase. It is
        // sent once, without a repeat or a question.
        HTTPConnection call = is_there ? HTTPQueue.LogIn(true) : Buy();
        FramesUntil(() => call.IsComplete);
        Frames(30);
        // The message is the server's text followed by the error code.
        Assert.Equal("no(1040)", ExceptionBoardHolder.CurrentErrorMessage);
        Assert.Equal(["user/login"], m_server.Paths);
        Assert.Empty(m_messages);
    }

    [Theory, InlineData(1, 1), InlineData(2, 0)]
    public void Nothing_false_is_told_when_only_the_refresh_after_a_purchase_is_refused(int times, int coins)
    {
        ItemListMoney money = UserDataHolder.ItemListMoney;
        // The first round opens the session and leaves the table up to date, so that the refusal
        // below meets just the later refresh.
        money.Synchronize();
        FramesUntil(money.IsSynchronized);
        FailWith("item/itemList", ErrorCode.REQUEST_VALIDATION_ERROR, times: times);
        // The refusing handler is kept and called first. The list is filled only if the error code
        // is still 0 after it, so a refused answer brings no coins.
        Action<string, ApiTavrinResponse> refuse = m_server.Answer;
        m_server.Answer = (path, response) =>
        {
            refuse(path, response);
            if (response is ApiTavrinResponseItemItemList { responseHeader.errorCode: 0 } list)
                list.itemList = [new() { itemId = Protocol.Definitions.Item.MONEY_COIN, quantity = 1 }];
        };
        money.SetDirty();
        money.Synchronize();
        FramesUntil(() => !money.IsSynchronizing());
        Assert.Empty(m_messages);
        // After one refusal the second try brings the coin. After two there are no coins, but the
        // table still counts as not fetched, and no message is shown.
        Assert.Equal((coins, coins == 0), (money.Coin, money.NeedsSynchronize())); // the next screen fetches what is missing
    }

    [Fact]
    public void A_closed_feature_stops_nothing_else()
    {
        FailWith("shop/buyContents", ErrorCode.MAINTENANCE_TYPE_SPECIFIED_FUNCTION, "The shop is closed");
        HTTPConnection purchase = Buy();
        FramesUntil(() => purchase.IsComplete);
        HTTPConnection next = Nice();
        Frames(30);
        // The next call is held back while the message is open and leaves once it is closed.
        Assert.False(next.IsComplete);
        Assert.Equal(["The shop is closed"], m_messages);
        m_closed!();
        FramesUntil(() => next.IsSuccess);
    }

    [Fact]
    public void A_question_that_was_swept_away_is_asked_again()
    {
        HTTPConnection login = HTTPQueue.LogIn(false);
        FramesUntil(() => login.IsComplete);
        m_server.Next.Enqueue(TestServer.Http("busy", 503));
        HTTPConnection purchase = Buy();
        FramesUntil(() => m_messages.Count == 1);
        // Without its dialog the question could never be answered, so the queue has to notice the
        // loss and ask again.
        EngineObject.Destroy(m_dialog);
        FramesUntil(() => m_messages.Count == 2);
        m_retry!();
        FramesUntil(() => purchase.IsSuccess);

        FailWith("shop/buyContents", ErrorCode.MAINTENANCE_TYPE_SPECIFIED_FUNCTION, "The shop is closed");
        Buy();
        FramesUntil(() => m_messages.Count == 3);
        // A plain message needs no answer, so its loss counts as closing it and the next call goes
        // on.
        EngineObject.Destroy(m_dialog);
        HTTPConnection next = Nice();
        FramesUntil(() => next.IsSuccess);
    }

    [Fact]
    public void Another_error_takes_the_place_of_the_question()
    {
        HTTPConnection login = HTTPQueue.LogIn(false);
        FramesUntil(() => login.IsComplete);
        // In the first round another error ends the purchase and takes its dialog away. The second
        // round shows that the queue can still ask and retry afterwards.
        for (int i = 1; i <= 2; i++)
        {
            m_server.Next.Enqueue(TestServer.Http("busy", 503));
            HTTPConnection purchase = Buy();
            FramesUntil(() => m_messages.Count == i);
            if (i == 2)
            {
                m_retry!();
                FramesUntil(() => purchase.IsSuccess);
                break;
            }
            ExceptionBoardHolder.NotifyException(ExceptionType.AssetBundleDownloadError);
            FramesUntil(() => purchase.IsError && purchase.IsComplete && m_dialog!.IsDestroyed);
            ExceptionBoardHolder.NotifyExceptionRecovery();
        }
    }

    [Fact]
    public void A_refusal_is_shown_unless_the_sender_expects_it_or_tells_it()
    {
        // Three refusals for three purchases. The first is told by its sender, the second expects
        // the code and so counts as a success, and just the third is shown.
        FailWith("shop/buyContents", ErrorCode.GAME_SHOP_CONTENTS_SOLD_OUT, "Sold out", times: 3);
        Buy().OnError.AddListener(static failed => failed.IsToldByCaller = true);
        HTTPConnection expected = Buy().WithIgnoreErrorCode(ErrorCode.GAME_SHOP_CONTENTS_SOLD_OUT);
        HTTPConnection purchase = Buy();
        // Added after the listener that records the event, so the error is still noted. The throw
        // must not stop the call that follows.
        purchase.OnError.AddListener(_ => throw new InvalidOperationException("on purpose"));
        HTTPConnection next = Nice();
        FramesUntil(() => next.IsComplete);
        Assert.Equal(["shop/buyContents error", "shop/buyContents success", "shop/buyContents error", "team/create success"], m_events);
        Assert.Equal(["Sold out(10800)"], m_messages);
        // A forced success has the result 0 and keeps the server's code apart from it.
        Assert.Equal((0, ErrorCode.GAME_SHOP_CONTENTS_SOLD_OUT), (expected.Result, expected.ResultOnForcedSuccess));

        // With no text from the server there must still be a message that ends with the code.
        FailWith("shop/buyContents", ErrorCode.GAME_SHOP_CONTENTS_SOLD_OUT, message: "");
        purchase = Buy();
        FramesUntil(() => purchase.IsComplete);
        Assert.EndsWith("(10800)", ExceptionBoardHolder.CurrentErrorMessage);
    }

    /// <summary>The player may have played on another device meanwhile.</summary>
    [Fact]
    public void What_a_rule_refuses_makes_the_game_read_anew_what_the_player_has()
    {
        FailWith("shop/buyContents", ErrorCode.GAME_SHOP_CONTENTS_SOLD_OUT);
        Buy();
        FramesUntil(static () => UserDataHolder.MachineList.IsSynchronized());
        // After the refusal the player's info, items and machines are fetched with no call from
        // the test.
        Assert.Equal(["user/login", "shop/buyContents", "user/info", "item/itemList", "machine/machineList"], m_server.Paths);
    }

    [Fact]
    public void Maintenance_is_believed_without_a_signature()
    {
        HTTPConnection login = HTTPQueue.LogIn(false);
        FramesUntil(() => login.IsComplete);
        // The answer has no signature, yet its error code is accepted, unlike the forged answers
        // above. It leads to the maintenance dialog.
        m_server.Next.Enqueue(TestServer.Http("""{"responseHeader":{"errorCode":1010,"message":"until 9"}}"""));
        HTTPConnection purchase = Buy();
        FramesUntil(() => purchase.IsComplete);
        Assert.Equal(["maintenance until 9"], m_messages);
        Assert.Equal(ExceptionType.UnderMaintenance, ExceptionBoardHolder.CurrentException);
    }

    [Fact]
    public void An_updated_server_ends_the_flow()
    {
        HTTPConnection login = HTTPQueue.LogIn(false);
        FramesUntil(() => login.IsComplete);
        // The version now differs from the one at login. The call ends as an error although the
        // answer has no error code.
        m_server.Answer = (_, response) => response.responseHeader.serverVersion = 2;
        HTTPConnection purchase = Buy();
        FramesUntil(() => purchase.IsComplete);
        Assert.Equal(ExceptionType.ServerUpdatedError, ExceptionBoardHolder.CurrentException);
        Assert.Equal(["shop/buyContents error"], m_events);
    }

    [Fact]
    public void A_call_whose_condition_has_gone_is_ignored()
    {
        HTTPConnection call = Nice();
        // The condition is asked before sending, so the server never sees this call.
        call.SetConnectionCondition(() => false);
        FramesUntil(() => call.IsComplete);
        Assert.Equal(["team/create ignored"], m_events);
        Assert.DoesNotContain("team/create", m_server.Paths);
    }

    [Fact]
    public void Master_tables_come_by_address_and_downloads_unsigned()
    {
        HTTPConnection tables = Call(Api.ParameterMaster, new() { idList = [3, 7] });
        FramesUntil(() => tables.IsComplete);
        // The request needs no login, and its ids are part of the address.
        Assert.Equal("parameter/master?versionIdList=3,7&serverVersion=0", m_server.Paths.Single());

        for (int i = 0; i < 3; i++)
            m_server.Next.Enqueue(TestServer.Http("{\"masterList\":[{\"ty"));
        HTTPConnection garbled = Call(Api.ParameterMaster, new() { idList = [8] });
        FramesUntil(() => garbled.IsComplete);
        Assert.True(garbled.IsSuccess);
        // One request from before, three garbled answers and the good one make 5. These tables are
        // thus repeated more often than a purchase.
        Assert.Equal(5, m_server.Paths.Length);

        m_server.Next.Enqueue(TestServer.Http("""{"masterList":[{"type":"TextMaster","id":5}]}"""));
        HTTPConnection file = Call(Api.ParameterMaster, new() { versionIdList = "5" });
        // The answer from this address has neither header nor signature and is still read.
        file.SetDownloadURL(m_server.Address + "/file");
        FramesUntil(() => file.IsComplete);
        Assert.Equal(5, ((ApiTavrinResponseParameterMaster)file.Response!).masterList.Single().id);
    }

    [Fact]
    public void Answers_are_kept_for_a_while_until_something_is_changed()
    {
        m_server.Answer = (_, response) =>
        {
            // The season ends long after the server's present time, so its end doesn't cut short
            // how long the answer is kept.
            if (response is ApiTavrinResponseSeasonInfo season)
                (season.requiredConfirmSeasonIdList, season.lastAt) = ([4], 2_000_000_000);
        };
        List<int> seen = [];
        for (int i = 0; i < 2; i++)
        {
            HTTPConnection season = Call(Api.SeasonInfo);
            season.OnSuccess.AddListener(call => seen.AddRange(((ApiTavrinResponseSeasonInfo)call.Response!).requiredConfirmSeasonIdList));
            // The two requests differ in one field and must not share an answer.
            foreach (bool is_tutorial in new[] { false, true })
            {
                Call(Api.CourseEditPresetList, new() { isTutorial = is_tutorial });
            }
        }
        FramesUntil(() => m_events.Count == 6);
        // Six calls succeed with three requests besides the login: the second round is served from
        // what was kept.
        Assert.Equal(["user/login", "season/info", "courseEdit/presetList", "courseEdit/presetList"], m_server.Paths);
        // The ids to be confirmed are handed out once, and the kept answer doesn't bring them a
        // second time.
        Assert.Equal([4], seen);

        // A purchase changes what the player has, so the kept answers no longer count.
        Buy();
        HTTPConnection again = Call(Api.SeasonInfo);
        FramesUntil(() => again.IsComplete);
        Assert.False(again.UseCachedResponse);
        // The answer is too old after 301 seconds. A clock that was set back by an hour makes it
        // useless as well.
        foreach (int later in new[] { 301, -3600 })
        {
            TimeUtility.SetBaseUnixTime(1_800_000_000 + later);
            again = Call(Api.SeasonInfo);
            FramesUntil(() => again.IsComplete);
            Assert.False(again.UseCachedResponse);
        }
    }

    [Fact]
    public void No_answer_outlives_the_hour_with_which_a_new_day_may_begin()
    {
        // This is sixty seconds before a full hour: 1800000000 divides evenly by 3600. The answer
        // is used before that hour and dropped when it begins, though it is just a minute old.
        m_server.Answer = static (_, response) => response.responseHeader.date = 1_799_999_940;
        Call(Api.StaminaLineup);
        HTTPConnection again = Call(Api.StaminaLineup);
        FramesUntil(() => again.IsComplete);
        Assert.True(again.UseCachedResponse);
        TimeUtility.SetBaseUnixTime(1_800_000_000);
        again = Call(Api.StaminaLineup);
        FramesUntil(() => again.IsComplete);
        Assert.False(again.UseCachedResponse);
    }

    /// <summary>Else the table that the command has changed would be filled with the old answer again.</summary>
    [Fact]
    public void Commands_that_change_a_mirrored_table_let_no_answer_stand()
    {
        using var lines = new StreamReader(typeof(TableChanges).Assembly.GetManifestResourceStream("changes.tsv")!);
        // The first line is a heading. After it the first column holds a command's path and the
        // second the tables it changes, divided by spaces.
        string[][] rows =
        [
            .. lines.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries).Skip(1).Select(line => line.Split('\t')),
        ];
        // A known row proves that the list was read, as the check below would also pass on an
        // empty one.
        Assert.Contains(rows, row => row[0] == "ugc/station/regular");
        // Looks for a command whose answers may be kept or outdate others, but whose policy leaves
        // out the answer of a table it changes. Commands without a policy, or with one that
        // outdates everything, can't match.
        Assert.DoesNotContain(rows, row =>
            ApiResponseCachePolicy.Find(Api.Find(row[0])!.Response) is { OutdatesAll: false } policy
            && row[1].Split(' ').Select(TableAnswer).OfType<Type>().Except(policy.Outdates).Any()
        );

        // Items are always asked anew.
        static Type? TableAnswer(string table) =>
            table switch
            {
                nameof(UserInfo) => typeof(ApiTavrinResponseUserInfo),
                nameof(MachineList) => typeof(ApiTavrinResponseMachineMachineList),
                nameof(ShopLineUp) => typeof(ApiTavrinResponseShopLineup),
                _ => null,
            };
    }

    /// <summary>
    /// The server's clock stands at 08:00 UTC on that day. A term ending at 08:01 is still running,
    /// one ending at 07:59 is over, and a text that isn't a term keeps nothing.
    /// </summary>
    [Theory]
    [InlineData("2027/01/15(Fri) 07:00～2027/01/15(Fri) 08:01", true)]
    [InlineData("2027/01/15(Fri) 07:00～2027/01/15(Fri) 07:59", false)]
    [InlineData("all week", false)]
    public void A_list_of_races_is_kept_until_its_term_ends(string term, bool is_kept)
    {
        m_server.Answer = (_, response) =>
        {
            if (response is ApiTavrinResponseRaceSingleRaceList list)
                list.displayTerm = term;
        };
        Call(Api.RaceSingleRaceList);
        // Both calls are queued at once, but the second one's turn comes after the first answer,
        // so it can use that answer if it was kept.
        HTTPConnection again = Call(Api.RaceSingleRaceList);
        FramesUntil(() => again.IsComplete);
        Assert.Equal(is_kept, again.UseCachedResponse);
    }
}
