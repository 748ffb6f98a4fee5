/*
 * Sends commands to the server as one player and keeps what the next request needs. CallAsync puts
 * user id, session, version and nonce into the header, signs the request, checks the answer's
 * signature and takes over its code and nonce. LoginAsync clears the session so that the next
 * answer sets a new one. DoAsync builds on both: it logs in once on a new day, repeats the command
 * and demands success. CodeOfAsync and TwiceAsync make their own headers and leave the client's
 * state as it is. Calls on one client must follow one another, for they share that state.
 */
using System.Text;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Server;

/// <summary>A player's device as the server sees it: signed requests, one-time numbers, a session.</summary>
internal sealed class TestClient(string address) : IDisposable
{
    /// <summary>
    /// Counts up for TwiceAsync and is shared by all clients of the process. Tests may run side by
    /// side, so it is raised with Interlocked and no number is given out twice.
    /// </summary>
    private static long s_nonce;

    /// <summary>Where many tests share few processors, a search can take minutes.</summary>
    private readonly HttpClient _http = new() { Timeout = TimeSpan.FromMinutes(15) };
    /// <summary>
    /// Set by the first answer after it was cleared and then kept until the next login. Sessions in
    /// later answers are ignored.
    /// </summary>
    private string _session = "";

    public long UserId { get; private set; }

    public string Password { get; set; } = "";

    public long ContactId { get; private set; }

    /// <summary>The number that the next request carries. Set it back to send a request again.</summary>
    public long Nonce { get; set; }

    /// <summary>The game's version.</summary>
    public int Version { get; init; } = RequestHeader.OldestVersion;

    /// <summary>Code of the last answer.</summary>
    public int Code { get; private set; }

    /// <summary>
    /// Header of the last answer to CallAsync, from which Code and Nonce are taken. CodeOfAsync and
    /// TwiceAsync don't touch it.
    /// </summary>
    public ResponseHeader Header { get; private set; } = new();

    /// <summary>
    /// The answer to user/create also brings the session, so the new player can send commands
    /// without a login.
    /// </summary>
    public static async Task<TestClient> NewPlayerAsync(string address)
    {
        TestClient client = new(address);
        ApiTavrinResponseUserCreate answer = await client.CallAsync<ApiTavrinResponseUserCreate>(
            "user/create",
            new ApiTavrinRequestUserCreate { name = "Racer", platformUserId = "0" }
        );
        client.UserId = answer.userId;
        client.Password = answer.password;
        client.ContactId = answer.contactId;
        return client;
    }

    /// <summary>The same account, not logged in yet.</summary>
    public TestClient OnAnotherDevice(string? server = null) =>
        new(server ?? address)
        {
            UserId = UserId,
            Password = Password,
            ContactId = ContactId,
        };

    /// <summary>Chooses and opens the first kit.</summary>
    public async Task<Machine> OpenKitAsync()
    {
        await DoAsync<ApiTavrinResponseTutorialMachineSelect>(
            "tutorial/machineSelect",
            new ApiTavrinRequestTutorialMachineSelect { selectId = 1 }
        );
        await DoAsync<ApiTavrinResponseItemConsume>(
            "item/consume",
            new ApiTavrinRequestItemConsume
            {
                consumeItemList =
                [
                    new ConsumeItem
                    {
                        itemId = Definitions.Item.DEFAULT_MACHINE_1_ITEM_ID,
                        rarity = 1,
                        consumeQuantity = 1,
                    },
                ],
            }
        );
        // Gives the first machine of the garage, which is the kit's own as long as no other stands
        // before it.
        return await MachineAsync();
    }

    /// <summary>The first one of the garage.</summary>
    public async Task<Machine> MachineAsync() => (await DoAsync<ApiTavrinResponseMachineMachineList>("machine/machineList")).machineList[0];

    public async Task<int> StaminaAsync() => (await DoAsync<ApiTavrinResponseUserInfo>("user/info")).stamina!.currentStamina;

    /// <summary>
    /// Adds up the quantities of all entries: 300 and 50 give 350, and an empty list gives 0.
    /// </summary>
    public async Task<int> CoinsAsync() =>
        (
            await DoAsync<ApiTavrinResponseItemItemList>(
                "item/itemList",
                new ApiTavrinRequestItemItemList { category = 6, subCategory = "602" }
            )
        ).itemList.Sum(item => item.quantity);

    /// <summary>Saves the loop that everybody has pieces for.</summary>
    public async Task<Course> BuildCourseAsync(int slot)
    {
        // Frees the slot first, so that the same slot can be built again. DoAsync demands that
        // this succeeds as well.
        await DoAsync<ApiTavrinResponseMyCourseDelete>("myCourse/delete", new ApiTavrinRequestMyCourseDelete { courseId = slot });
        Course course = (
            await DoAsync<ApiTavrinResponseMyCourseCreate>(
                "myCourse/create",
                new ApiTavrinRequestMyCourseCreate { courseId = slot, presetId = 1000 }
            )
        ).course!;
        // Saves the course just as the preset gave it; the caller gets that same object, not a new
        // copy from the server.
        await DoAsync<ApiTavrinResponseMyCourseSave>("myCourse/save", new ApiTavrinRequestMyCourseSave { course = course });
        return course;
    }

    /// <summary>Sends a command without anything in it.</summary>
    public async Task<int> CodeOfAsync(Command command)
    {
        // Works for any command, since the command itself makes the empty request and answer. The
        // nonce isn't set, and just the code is handed back, so trying many commands in a row
        // doesn't disturb the client.
        ApiTavrinRequest request = command.NewRequest();
        request.requestHeader = new RequestHeader
        {
            userId = UserId,
            session = _session,
            appVer = Version,
        };
        ApiTavrinResponse answer = command.NewResponse();
        Json.Overwrite(await SendAsync(command.Path, HTTPSignature.InsertSignature(Json.WriteBytes(request))!), answer);
        return answer.responseHeader.errorCode;
    }

    public async Task<ApiTavrinResponseUserLogin> LoginAsync()
    {
        // Must come before the call: CallAsync takes over a session just when there is none, so
        // with the old one still here the new one would be lost. The login goes through CallAsync
        // because DoAsync itself calls LoginAsync, and because a test may want to see a refused
        // login in Code.
        _session = "";
        return await CallAsync<ApiTavrinResponseUserLogin>("user/login", new ApiTavrinRequestUserLogin { password = Password });
    }

    /// <summary>Starts the game, which tells of the races that the player has left.</summary>
    public async Task<List<RaceResult>> ComeBackAsync()
    {
        await LoginAsync();
        // What the server lists as unconfirmed goes back to it unchanged, and the results come
        // with the confirmation.
        List<RaceEntry> left = (await DoAsync<ApiTavrinResponseRaceUnconfirmed>("race/unconfirmed")).raceUnconfirmedList;
        return (
            await DoAsync<ApiTavrinResponseRaceConfirmed>(
                "race/confirmed",
                new ApiTavrinRequestRaceConfirmed { raceUnconfirmedList = left }
            )
        ).raceResultList;
    }

    /// <summary>Sends a command that has to succeed. On a new day it logs in before, as the game does.</summary>
    public async Task<T> DoAsync<T>(string path, ApiTavrinRequest? request = null)
        where T : ApiTavrinResponse, new()
    {
        T answer = await CallAsync<T>(path, request);
        if (Code == Definitions.ErrorCode.TOKEN_INVALID_BY_DATE_UPDATE_ERROR)
        {
            await LoginAsync();
            // The same request object can go out again because CallAsync gives it a new header,
            // now with the new session and nonce. There is no third try: if this fails too, the
            // assertion below reports it.
            answer = await CallAsync<T>(path, request);
        }
        Assert.True(Code == 0, $"{path}: {Code} {Header.message}");
        return answer;
    }

    /// <summary>
    /// Sends a command and leaves it to the caller to look at Code. A refusal is no failure here,
    /// but an answer without a valid signature is, even when it carries an error.
    /// </summary>
    public async Task<T> CallAsync<T>(string path, ApiTavrinRequest? request = null)
        where T : ApiTavrinResponse, new()
    {
        request ??= new ApiTavrinRequest();
        request.requestHeader = new RequestHeader
        {
            userId = UserId,
            session = _session,
            appVer = Version,
            nonce = Nonce,
        };
        byte[] body = await SendAsync(path, HTTPSignature.InsertSignature(Json.WriteBytes(request))!);
        Assert.True(HTTPSignature.ValidateSignature(body), $"{path}: the answer isn't signed");
        T answer = Json.Read<T>(body)!;
        Header = answer.responseHeader;
        Code = Header.errorCode;
        // The next request carries the number from this answer. Two calls at once on one client
        // would therefore send the same number.
        Nonce = Header.nonce;
        if (_session == "")
            _session = Header.session;
        return answer;
    }

    /// <summary>Sends the same request twice, as a device does when the first answer was lost. Gives its code and both answers.</summary>
    public async Task<(int Code, string First, string Second)> TwiceAsync(
        Command command,
        ApiTavrinRequest request,
        Action? meanwhile = null
    )
    {
        request.requestHeader = new RequestHeader
        {
            userId = UserId,
            session = _session,
            appVer = Version,
            nonce = Interlocked.Increment(ref s_nonce),
        };
        // Signed once and sent twice, so both requests are equal to the last byte, nonce included.
        // Building the request anew would make it a different one.
        byte[] body = HTTPSignature.InsertSignature(Json.WriteBytes(request))!;
        byte[] first = await SendAsync(command.Path, body);
        // Runs after the first answer and before the repeat, so a test can change something in
        // between.
        meanwhile?.Invoke();
        byte[] second = await SendAsync(command.Path, body);
        ApiTavrinResponse answer = command.NewResponse();
        Json.Overwrite(first, answer);
        // The code is that of the first answer. Both answers are given as text so that a test can
        // compare them whole.
        return (answer.responseHeader.errorCode, Encoding.UTF8.GetString(first), Encoding.UTF8.GetString(second));
    }

    /// <summary>
    /// An HTTP error throws here. Errors of the game come with a successful status and stand in the
    /// body, where the callers read them. The path has no slash in front, as one is added.
    /// </summary>
    public async Task<byte[]> SendAsync(string path, byte[] body)
    {
        using HttpResponseMessage answer = await _http.PostAsync($"{address}/api/{path}", new ByteArrayContent(body));
        answer.EnsureSuccessStatusCode();
        return await answer.Content.ReadAsByteArrayAsync();
    }

    public void Dispose() => _http.Dispose();
}
