/*
 * Runs the game without a screen against a real server in the same process and follows one account
 * through creation, a lost session and a restart. Start makes a fresh App over the same client
 * folder, and Synchronise then brings the master tables up to date. Requests go through the static
 * HTTPQueue and finish only while Frames runs the app, so Wait has to follow a call before its
 * answer is read. Successful commands are gathered in m_commands, which shows what was really
 * sent.
 */
using Tavrin.Engine;
using Tavrin.Game;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Server;

namespace Tavrin.Tests.Play;

/// <summary>The client's data side against the real local server, without any screen.</summary>
public sealed class FirstStartTests : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("tavrin-first-start-").FullName;
    /// <summary>
    /// One clock drives both the server and the client, so the two agree on the time.
    /// </summary>
    private readonly SteppedTime m_time = new();
    private readonly List<string> m_commands = [];
    private readonly GameServer m_server;
    private App m_app = null!;

    public FirstStartTests() =>
        m_server = RunningGame.Await(() =>
            GameServer.StartAsync(
                new ServerOptions
                {
                    Data = m_folder + "/server",
                    Content = ContentFolder.Server,
                    Clock = m_time,
                    Seed = 1,
                }
            )
        );

    /// <summary>
    /// The app and the server go first because both keep their data below the folder that is
    /// deleted last. Start must have run, since m_app is empty until then.
    /// </summary>
    public void Dispose()
    {
        m_app.Dispose();
        RunningGame.Stop(m_server);
        Directory.Delete(m_folder, true);
    }

    [Fact]
    public void An_account_is_made_all_tables_come_and_a_lost_session_is_found_again()
    {
        Start();
        MasterDataCache cache = Synchronise();
        Assert.Contains("parameter/master", m_commands);
        Assert.NotEmpty(cache.Item.MASTER_DATA_ID!);

        HTTPConnection created = Wait(HTTPQueue.Enqueue(Api.UserCreate, new() { name = "Milo" }));
        var account = (ApiTavrinResponseUserCreate)created.Response!;
        var record = new AccountRecord
        {
            ID = account.userId,
            Password = account.password,
            ContactID = account.contactId,
        };
        // Saved to disk for the second start, and set on the queue for the login that follows.
        Assert.True(AccountRecord.Save(record));
        HTTPQueue.SetAccountRecord(record);
        Wait(HTTPQueue.LogIn(true));
        Wait(HTTPQueue.Enqueue(Api.UserUpdateUserName, new() { name = "Jory" }));

        LogInElsewhere(account);
        // Cleared after the other login, so that the list holds only what the next rename sets
        // off.
        m_commands.Clear();
        Wait(HTTPQueue.Enqueue(Api.UserUpdateUserName, new() { name = "Okko" }));
        // The first try at the rename is missing because only successes are recorded. The queue
        // logs in again by itself, reads the player and sends the rename a second time, so the
        // caller sees a single successful call.
        Assert.Equal(["user/login", "user/info", "present/checkPresent", "user/updateUserName"], m_commands);
        HTTPConnection info = Wait(HTTPQueue.Enqueue(Api.UserInfo));
        Assert.Equal("Okko", ((ApiTavrinResponseUserInfo)info.Response!).name);

        Start();
        AccountRecord.LoadAndSetToHTTPQueueAsync();
        cache = Synchronise();
        Assert.NotEmpty(cache.Item.MASTER_DATA_ID!);
        // The tables were kept in the client folder by the first start, so asking for the version
        // is enough and parameter/master is not fetched again.
        Assert.Equal(["parameter/version"], m_commands);
        Wait(HTTPQueue.Enqueue(Api.MachineMachineList));
    }

    /// <summary>The game is started on the same device.</summary>
    private void Start()
    {
        // Assets are reached through a static class and would outlive the old app, so they are
        // released before the next one starts. On the first call there is no app yet, hence the
        // null check below.
        DataAsset.ReleaseAll();
        m_app?.Dispose();
        m_app = new App(
            new AppOptions
            {
                IsHeadless = true,
                HasNoDrawing = true,
                IsMuted = true,
                Clock = m_time,
                DataFolder = m_folder + "/client",
                TemporaryFolder = m_folder + "/temporary",
            }
        );
        FileIO.Initialize();
        App.AddComponentAssembly(typeof(HTTPQueue).Assembly);
        m_app.Start();
        new GameObject("resident", typeof(ExceptionBoardHolder), typeof(AndroidPluginBridge));
        m_app.RunFrame();
        // Has to be set before the first request, as the server's address is known only at run
        // time.
        DataAsset.Get<HTTPQueueSetting>().json_url = m_server.Address + "/url.json";
        m_commands.Clear();
        HTTPQueue.OnConnectionSuccess.AddListener((command, _) => m_commands.Add(command));
    }

    private MasterDataCache Synchronise()
    {
        MasterDataCache cache = DataAsset.Get<MasterDataCache>();
        // LoadLocalCacheVersion can return null instead of a task; that counts as finished. Both
        // loads must be over before Synchronize is called.
        Task<bool>[] loading = [cache.LoadLocalCacheVersion() ?? Task.FromResult(true), cache.LoadLocalCache()];
        Frames(() => loading.All(task => task.IsCompleted));
        cache.Synchronize();
        // The cache is updated by hand in each pass. Stopping on HasFailed too lets the assertion
        // below report a failure at once, not after thousands of frames.
        Frames(() =>
        {
            cache.Update();
            return cache.IsSychronized() || cache.HasFailed;
        });
        Assert.True(cache.IsSychronized());
        for (int i = 0; i < 90; i++)
            m_app.RunFrame(); // the list of versions is written a second later
        return cache;
    }

    private HTTPConnection Wait(HTTPConnection call)
    {
        Frames(() => call.IsComplete);
        Assert.True(call.IsSuccess, $"{call.Command}: {call.Result} {call.Header?.message} {ExceptionBoardHolder.CurrentErrorMessage}");
        return call;
    }

    /// <summary>
    /// Runs no frame if the condition already holds, and gives up after 5000. The condition is
    /// asked once more at the end, so it must bear being called again after it was true.
    /// </summary>
    private void Frames(Func<bool> until)
    {
        for (int i = 0; i < 5000 && !until(); i++)
            m_app.RunFrame();
        Assert.True(until());
    }

    /// <summary>The newest login counts; the session of the game is gone.</summary>
    private void LogInElsewhere(ApiTavrinResponseUserCreate account)
    {
        var request = new ApiTavrinRequestUserLogin { password = account.password };
        request.requestHeader.userId = account.userId;
        request.requestHeader.appVer = RequestHeader.OldestVersion;
        // The login is signed and posted with a separate HttpClient, past HTTPQueue, so the game
        // learns nothing of it until its own next call is refused.
        byte[] body = HTTPSignature.InsertSignature(Json.WriteBytes(request))!;
        string answer = RunningGame.Await(async () =>
        {
            using var client = new HttpClient();
            using HttpResponseMessage response = await client.PostAsync(m_server.Address + "/api/user/login", new ByteArrayContent(body));
            return await response.Content.ReadAsStringAsync();
        });
        Assert.Equal(0, Json.Read<ApiTavrinResponse>(answer)!.responseHeader.errorCode);
    }
}
