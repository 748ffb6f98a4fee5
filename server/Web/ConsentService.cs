using System.Collections.Concurrent;
using System.Text.Json;

namespace Tavrin.Server.Web;

/// <summary>
/// Keeps whether a player agrees to analysis and advertising. A service of its own with its own forms: plain HTTP states,
/// a bearer token that "corvane/token" hands out, and the contact id in place of the account.
/// </summary>
internal sealed class ConsentService(GameServer server)
{
    private const int Analysis = 1,
        Advertisement = 2;

    private const int MostTokens = 10_000;

    /// <summary>Whom each token serves: the account for which it was used first; nobody until then.</summary>
    private readonly ConcurrentDictionary<string, string> m_tokens = new();

    public string NewToken()
    {
        if (m_tokens.Count >= MostTokens)
            m_tokens.Clear();
        string token = Secrets.New();
        m_tokens[token] = "";
        return token;
    }

    /// <summary>A token is good for one account, whoever else's id is sent with it.</summary>
    private bool Serves(HttpContext context, string contactId)
    {
        string token = TokenOf(context);
        return m_tokens.TryGetValue(token, out string? served)
            && (served == contactId || (served == "" && m_tokens.TryUpdate(token, contactId, "")));
    }

    private static string TokenOf(HttpContext context) =>
        context.Request.Headers.Authorization.ToString() is { Length: > 7 } header && header.StartsWith("Bearer ", StringComparison.Ordinal)
            ? header[7..]
            : "";

    public async Task AnswerAsync(HttpContext context, string path)
    {
        if (!m_tokens.ContainsKey(TokenOf(context)))
        {
            await WriteAsync(context, StatusCodes.Status401Unauthorized, new Answer());
            return;
        }
        switch (context.Request.Method, path)
        {
            case ("GET", "terms"):
                await WriteAsync(
                    context,
                    StatusCodes.Status200OK,
                    new Terms { ok = true, results = [.. Enumerable.Range(0, 3).Select(type => Term(context, type))] }
                );
                break;
            case ("GET", "consent_infos"):
                await ReadAsync(context);
                break;
            case ("POST", "consent_infos"):
                await KeepAsync(context);
                break;
            default:
                await WriteAsync(context, StatusCodes.Status404NotFound, new Answer());
                break;
        }
    }

    private static Term Term(HttpContext context, int type) =>
        new()
        {
            term_id = type + 1,
            consent_type = type,
            url = new TermAddress { ja = $"{context.Request.Scheme}://{context.Request.Host}/web/Consent{type}" },
        };

    /// <summary>No choices yet is an answer too: the client then asks the player.</summary>
    private async Task ReadAsync(HttpContext context)
    {
        string contactId = context.Request.Query["user_id"].ToString();
        if (!Serves(context, contactId))
        {
            await WriteAsync(context, StatusCodes.Status401Unauthorized, new Answer());
            return;
        }
        Dictionary<int, int>? choices = await server.WithStoreAsync(store => Find(store, contactId)?.Consents);
        if (choices is not { Count: > 0 })
        {
            await WriteAsync(context, StatusCodes.Status404NotFound, new Consents());
            return;
        }
        await WriteAsync(
            context,
            StatusCodes.Status200OK,
            new Consents
            {
                ok = true,
                results = new Consent
                {
                    user_id = contactId,
                    details = [.. choices.Select(choice => new ConsentDetail { consent_type = choice.Key, consent_flg = choice.Value })],
                },
            }
        );
    }

    private async Task KeepAsync(HttpContext context)
    {
        using RequestBodies.Body sent = await server.Bodies.ReadAsync(context, Doorman.NameOf(context.Connection.RemoteIpAddress));
        if (sent.Bytes is null)
            return;
        Consent? consent = null;
        try
        {
            consent = Json.Read<Consent>(sent.Bytes);
        }
        catch (Exception problem) when (problem is JsonException or FormatException or InvalidOperationException) { }
        bool known =
            consent is not null
            && Serves(context, consent.user_id)
            && await server.WithStoreAsync(store =>
            {
                if (Find(store, consent.user_id) is not { } account)
                    return false;
                foreach (ConsentDetail detail in consent.details.Where(detail => detail.consent_type is Analysis or Advertisement))
                    account.Consents[detail.consent_type] = detail.consent_flg == 1 ? 1 : 0;
                store.Save(account);
                return true;
            });
        await WriteAsync(context, known ? StatusCodes.Status200OK : StatusCodes.Status400BadRequest, new Answer { ok = known });
    }

    private static AccountDocument? Find(Store store, string contactId) =>
        long.TryParse(contactId, out long id) ? AccountDocument.Find(store, id) : null;

    private static async Task WriteAsync(HttpContext context, int status, object answer)
    {
        context.Response.StatusCode = status;
        context.Response.ContentType = "application/json; charset=UTF-8";
        await context.Response.Body.WriteAsync(Json.WriteBytes(answer));
    }

    private class Answer
    {
        public bool ok;
    }

    private sealed class Terms : Answer
    {
        public List<Term> results = [];
    }

    private sealed class Consents : Answer
    {
        public Consent? results;
    }
}

internal sealed class Term
{
    public int term_id;
    public int consent_type;
    public TermAddress url = new();
}

internal sealed class TermAddress
{
    public string ja = "";
}

internal sealed class Consent
{
    public string user_id = "";
    public List<ConsentDetail> details = [];
}

internal sealed class ConsentDetail
{
    public int consent_type;
    public int consent_flg;
}
