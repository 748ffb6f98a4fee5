using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Tavrin.Server;

/// <summary>
/// The one place where commands are checked, run and answered: signature, session, stored answers, transaction, errors
/// and the answer's header.
/// </summary>
internal sealed class CommandFrame(GameServer server)
{
    /// <summary>Problems of one command that are written down a minute: whoever sends nonsense without end fills no disk.</summary>
    private const int MostReports = 5;

    /// <summary>Requests that a player may have open: one alone must not fill the line for all. The game has a few.</summary>
    private const int MostOpen = 100;

    /// <summary>Whoever gives somebody else's number doesn't count for him.</summary>
    private readonly OpenAmounts<(long UserId, string Session, string Sender)> m_open = new();

    /// <summary>A race that runs over the change of the day may be finished first.</summary>
    private static readonly HashSet<string> s_finish_race = ["race/preResult", "race/start", "race/confirmed", "race/pvp/consentRace"];

    /// <summary>Tests let commands fail that would go well; each is asked for once its sender is known.</summary>
    internal Func<string, bool>? Refuses { get; set; }

    /// <summary>Tests look at what a command has changed.</summary>
    internal Action<Request>? Answered { get; set; }

    /// <summary>Checks the signature of a body before anything in it is believed.</summary>
    /// <param name="left">Whoever asked has gone.</param>
    /// <returns>Nothing for who has gone, or has too much open.</returns>
    public Task<byte[]> AnswerAsync(Route route, byte[] body, string host, string sender, CancellationToken left = default)
    {
        Command command = route.Command;
        if (command.Session != Session.OutsideQueue && !HTTPSignature.ValidateSignature(body))
            return RefuseAsync(ErrorCode.SIGNATURE_INVALID_ERROR);
        try
        {
            if (!RequestForm.IsSound(body))
                throw new JsonException();
            // Only the head is read for it: what else an older game sends may look different. Outside the queue the game knows no reasons; it
            // is told with its next command.
            return
                command.Session == Session.OutsideQueue
                || Json.Read<ApiTavrinRequest>(body)?.requestHeader?.appVer is >= RequestHeader.OldestVersion
                ? AnswerAsync(route, Read(), Read, host, sender, left)
                : RefuseAsync(ErrorCode.APP_VERSION_PERMISSION_ERROR);
        }
        catch (Exception problem) when (problem is JsonException or FormatException or InvalidOperationException)
        {
            return RefuseAsync(ErrorCode.VALIDATION_ERROR);
        }

        Task<byte[]> RefuseAsync(int code) => Task.FromResult(Refuse(command, code, RefusalTexts.For(code)));

        ApiTavrinRequest Read()
        {
            ApiTavrinRequest record = command.NewRequest();
            Json.Overwrite(body, record);
            return record;
        }
    }

    /// <param name="read">Makes the request's record. A command that has to run again gets a fresh one: the first may have been
    /// changed.</param>
    /// <param name="sender">The machine that asks, see <see cref="Doorman.NameOf"/>.</param>
    public Task<byte[]> AnswerAsync(Route route, Func<ApiTavrinRequest> read, string host, string sender = "") =>
        AnswerAsync(route, read(), read, host, sender, left: default);

    private async Task<byte[]> AnswerAsync(
        Route route,
        ApiTavrinRequest? record,
        Func<ApiTavrinRequest> read,
        string host,
        string sender,
        CancellationToken left
    )
    {
        // Outside the queue nobody has looked at it yet.
        RequestHeader header = record!.requestHeader ?? new RequestHeader();
        (long, string, string) player = (header.userId, header.session, sender);
        try
        {
            if (m_open.Add(player, 1) > MostOpen && header.userId != 0) // who has no number yet comes in crowds
                return [];
            // In a queue by the session as well: a stranger who gives somebody's number must not stand before him.
            (byte[] answer, (Action Search, ApiTavrinResponse Response)? open) = await server.Database.RunAsync(
                route.Command.Session == Session.Needed ? HashCode.Combine(header.userId, header.session) : 0,
                store =>
                {
                    // Who has gone while he stood in line asks again if he still wants it. What was begun is finished.
                    if (record is not null)
                        left.ThrowIfCancellationRequested();
                    ApiTavrinRequest body = record ?? read();
                    record = null;
                    return Answer(
                        route,
                        new Request(server, store, route.Command.Session == Session.Needed ? header.userId : 0, host)
                        {
                            Sender = sender,
                            Left = left,
                        },
                        body
                    );
                },
                route.Effort
            );
            if (open is not { } rest)
                return answer;
            await server.Searches.RunAsync(header.userId, route.Effort, rest.Search, left);
            return Finish(rest.Response, Now);
        }
        catch (Refusal refusal)
        {
            return Refuse(route.Command, refusal.Code, refusal.Message);
        }
        catch (OperationCanceledException) when (left.IsCancellationRequested)
        {
            return [];
        }
        catch (Exception problem)
        {
            Report(route, header.userId, problem);
            return Refuse(
                route.Command,
                problem is SqliteException ? ErrorCode.DB_SQL_ERROR : ErrorCode.REQUEST_VALIDATION_ERROR,
                RefusalTexts.For(0)
            );
        }
        finally
        {
            m_open.Add(player, -1);
        }
    }

    /// <summary>The message of an exception may quote what the player sent, so only places are written down. Those of the database tell of
    /// the disk.</summary>
    private void Report(Route route, long userId, Exception problem)
    {
        string name = "report:" + route.Path;
        if (server.Doorman.IsShut(name, MostReports))
            return;
        server.Doorman.Count(name);
        string message = problem is SqliteException ? ": " + problem.Message : "";
        server.Report($"{route.Path} for {userId}: {problem.GetType().Name}{message}\n{problem.StackTrace}");
    }

    /// <returns>Open: what a search has to complete first, once the store has let go of the database.</returns>
    private (byte[] Answer, (Action Search, ApiTavrinResponse Response)? Open) Answer(Route route, Request request, ApiTavrinRequest body)
    {
        Command command = route.Command;
        Store store = request.Store;
        RequestHeader header = body.requestHeader;
        // First, for an answer may be lost while the player logs in on another device: done once more under a new session, it would be
        // paid twice. Nobody else can know the number.
        bool keeps = route.OncePerNonce && header.nonce != 0;
        if (keeps && store.Answer(request.UserId, route.Path, header.nonce) is { } before)
            return (Repeat(command, before, request.Now), Open: null);
        if (command.Session == Session.Needed && !Sessions.IsOpen(request, header.session))
            throw new Refusal(ErrorCode.TOKEN_NOT_EXIST_ERROR);
        if (command.Session == Session.Needed && Sessions.IsFromYesterday(request) && !FinishesRace(route.Path))
            throw new Refusal(ErrorCode.TOKEN_INVALID_BY_DATE_UPDATE_ERROR);

        if (Refuses?.Invoke(route.Path) == true)
            throw new Refusal(ErrorCode.REQUEST_VALIDATION_ERROR);
        ApiTavrinResponse response = route.Run(request, body);
        Answered?.Invoke(request);
        ResponseHeader answer = response.responseHeader;
        answer.session = request.NewSession ?? (command.Session == Session.Needed ? header.session : "");
        answer.isMissionNotice = request.UserId != 0 && (store.Any<NoticeDocument>(request.UserId) || request.Service<RepairNews>().IsNew);
        if (request.Search is { } search)
            return ([], (search, response));
        byte[] bytes = Finish(response, request.Now);
        if (keeps)
            store.KeepAnswer(request.UserId, route.Path, header.nonce, request.Now, bytes);
        return (bytes, Open: null);
    }

    private static bool FinishesRace(string path) =>
        s_finish_race.Contains(path)
        || path.StartsWith("race/", StringComparison.Ordinal) && path.EndsWith("resultInfo", StringComparison.Ordinal);

    private byte[] Refuse(Command command, int code, string text)
    {
        ApiTavrinResponse response = command.NewResponse();
        response.responseHeader.errorCode = code;
        response.responseHeader.message = text;
        return Finish(response, Now);
    }

    private long Now => server.Options.Clock.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>Fills what every answer carries and signs it.</summary>
    private byte[] Finish(ApiTavrinResponse response, long now)
    {
        ResponseHeader header = response.responseHeader;
        header.date = now;
        header.timestamp = now;
        header.serverVersion = server.Masters.Number;
        header.nonce = Secrets.Nonce();
        return HTTPSignature.InsertSignature(Json.WriteBytes(response))!;
    }

    /// <summary>An answer that was lost, with the time of today: the player may have waited long before trying again, and the game sets its
    /// clock by it.</summary>
    private byte[] Repeat(Command command, byte[] answer, long now)
    {
        ApiTavrinResponse response = command.NewResponse();
        Json.Overwrite(answer, response);
        ResponseHeader header = response.responseHeader;
        header.date = header.timestamp = now;
        header.serverVersion = server.Masters.Number;
        header.signature = "";
        return HTTPSignature.InsertSignature(Json.WriteBytes(response))!;
    }
}
