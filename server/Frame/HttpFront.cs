/*
 * Builds the Kestrel host and sends each request to its answerer by the first part of the path.
 * Build sets the limits and puts the forwarded headers first, so that AnswerAsync and what it
 * calls see the client's address and scheme instead of the proxy's. Commands go on to
 * AnswerCommandAsync, which finds the route, checks the method, reads the body and hands both to
 * the server's Frame. CheckAddress stands apart: Build doesn't call it, so it has to be called
 * before.
 */
using System.Security.Cryptography.X509Certificates;
using Microsoft.AspNetCore.HttpOverrides;
using Tavrin.Server.Stations;
using Tavrin.Server.Web;

namespace Tavrin.Server;

/// <summary>
/// What the server shows to the network: commands below /api, and beside them the files, pages and
/// services that clients are sent to.
/// </summary>
internal static class HttpFront
{
    /// <summary>New accounts a minute from one machine; the own one may make as many as it likes.</summary>
    private const int MostNewAccounts = 10;

    /// <summary>For answers that are under way when the server stops. Without it one half-sent request holds it up for half a minute.</summary>
    private static readonly TimeSpan s_farewell = TimeSpan.FromSeconds(5);

    public static WebApplication Build(GameServer server)
    {
        Callers callers = new(server.Options.Proxy);
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder
            .WebHost.UseKestrelCore()
            .UseKestrelHttpsConfiguration()
            .ConfigureKestrel(kestrel =>
            {
                kestrel.AddServerHeader = false;
                // Kestrel counts the bytes as they are read, so this also stops a body sent
                // without a Content-Length, which the check in AnswerAsync can't see.
                kestrel.Limits.MaxRequestBodySize = RequestBodies.Largest;
                // Kestrel won't start when this is below its limit for all headers together, by
                // default also 32 KB, so Small can't be lowered alone.
                kestrel.Limits.MaxRequestBufferSize = RequestBodies.Small;
                kestrel.Limits.MaxConcurrentConnections = Callers.Most;
                kestrel.ConfigureEndpointDefaults(endpoint => endpoint.Use(callers.Limit));
                if (server.Options.Certificate != "")
                {
                    // Read once while Kestrel is configured: a renewed file counts after a
                    // restart. As no second file is named, the private key must stand in the same
                    // one.
                    var certificate = X509Certificate2.CreateFromPemFile(server.Options.Certificate);
                    kestrel.ConfigureHttpsDefaults(https => https.ServerCertificate = certificate);
                }
            });
        builder.WebHost.UseUrls(server.Options.Listen);
        builder.Services.Configure<HostOptions>(static host => host.ShutdownTimeout = s_farewell);
        builder.Services.Configure<ForwardedHeadersOptions>(headers =>
        {
            // The middleware believes these headers only from proxies it knows, by default this
            // machine itself; the one in the settings joins them.
            headers.ForwardedHeaders = ForwardedHeaders.XForwardedFor | ForwardedHeaders.XForwardedProto;
            if (server.Options.Proxy is { } proxy)
                headers.KnownProxies.Add(proxy);
        });
        // The host has registered a lifetime already; the later registration is the one it gets.
        if (!server.Options.OwnsProcess)
            builder.Services.AddSingleton<IHostLifetime, GuestLifetime>();
        WebApplication host = builder.Build();
        // Has to come before Run, which ends the chain: the limits by sender and the addresses in
        // EndpointList rest on what it corrects.
        host.UseForwardedHeaders();
        host.Run(context => AnswerAsync(server, context));
        return host;
    }

    /// <summary>A name that isn't this machine's would quietly open the server to the whole network.</summary>
    public static void CheckAddress(string listen, string certificate)
    {
        bool isKnown =
            Uri.TryCreate(listen, UriKind.Absolute, out Uri? address)
            && (address.Host == "localhost" || System.Net.IPAddress.TryParse(address.Host, out _));
        if (!isKnown)
            throw new ArgumentException(
                $"'{listen}' is no address to listen on. Give localhost or an address in numbers, such as 127.0.0.1:5080."
            );
        if (address!.Scheme == Uri.UriSchemeHttps && certificate == "")
            throw new ArgumentException($"For '{listen}' the server needs a certificate: name its file with --certificate.");
    }

    /// <summary>The host's usual one takes the process's signals for itself.</summary>
    private sealed class GuestLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellation) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellation) => Task.CompletedTask;
    }

    private static async Task AnswerAsync(GameServer server, HttpContext context)
    {
        if (context.Request.ContentLength > RequestBodies.Largest)
        {
            // Said before anything is read: what a stranger announces must not cost memory.
            context.Response.StatusCode = StatusCodes.Status413PayloadTooLarge;
            return;
        }
        string path = context.Request.Path.Value ?? "";
        // The search starts behind the first slash: /api/user/create has end 4 and gives /api and
        // user/create, while /api alone gives itself and an empty rest. Upper and lower case
        // count, so /API gets 404.
        int end = path.IndexOf('/', 1);
        string rest = end < 0 ? "" : path[(end + 1)..];
        switch (end < 0 ? path : path[..end])
        {
            case "/api":
                await AnswerCommandAsync(server, context, rest, $"{context.Request.Scheme}://{context.Request.Host}");
                break;
            case "/resource":
                await AssetFiles.AnswerAsync(server, context, rest);
                break;
            case "/web":
                await Pages.AnswerAsync(server, context, rest);
                break;
            case "/symbols":
                await SymbolFiles.AnswerAsync(server, context, rest);
                break;
            case "/consent":
                await server.Consent.AnswerAsync(context, rest);
                break;
            default:
                context.Response.StatusCode = StatusCodes.Status404NotFound;
                break;
        }
    }

    private static async Task AnswerCommandAsync(GameServer server, HttpContext context, string path, string address)
    {
        byte[] body;
        if (path == "url/urlJson")
        {
            body = EndpointList.Answer(server, address);
        }
        else if (server.Routes.Find(path) is { } route)
        {
            // Among the routes only the tables may be fetched by GET; the same path sent by POST
            // goes the usual way, with a body.
            bool isTables = path == "parameter/master" && HttpMethods.IsGet(context.Request.Method);
            if (!isTables && !HttpMethods.IsPost(context.Request.Method))
            {
                context.Response.StatusCode = StatusCodes.Status405MethodNotAllowed;
                return;
            }
            string sender = Doorman.NameOf(context.Connection.RemoteIpAddress);
            if (path == "user/create" && !MayBegin(server, context.Connection.RemoteIpAddress, sender))
            {
                context.Response.StatusCode = StatusCodes.Status429TooManyRequests;
                return;
            }
            if (isTables)
            {
                // The text as sent is the key to the shared answer, so 1,2 and 2,1 are made
                // separately. RequestAborted isn't handed on here: one client who leaves must not
                // end an answer that others wait for.
                string tables = context.Request.Query["versionIdList"].ToString();
                body = await server.Tables.AskAsync(tables, () =>
                    server.Frame.AnswerAsync(route, () => MasterQuery(tables), address, sender)
                );
            }
            else
            {
                using RequestBodies.Body sent = await server.Bodies.ReadAsync(context, sender);
                // ReadAsync has then set 429 or aborted the connection, so there is nothing left
                // to send.
                if (sent.Bytes is null)
                    return;
                body = await server.Frame.AnswerAsync(route, sent.Bytes, address, sender, context.RequestAborted);
                if (body.Length == 0)
                {
                    context.Response.StatusCode = StatusCodes.Status429TooManyRequests;
                    return;
                }
            }
        }
        else
        {
            context.Response.StatusCode = StatusCodes.Status404NotFound;
            return;
        }
        context.Response.ContentType = "application/json; charset=UTF-8";
        context.Response.ContentLength = body.Length;
        await context.Response.Body.WriteAsync(body);
    }

    /// <summary>
    /// With 10 allowed, the tenth new account in a minute still passes and the eleventh doesn't; a
    /// refused try isn't counted. The prefix keeps these counts apart from any others under the
    /// same sender.
    /// </summary>
    private static bool MayBegin(GameServer server, System.Net.IPAddress? from, string sender)
    {
        if (from is null || System.Net.IPAddress.IsLoopback(from))
            return true;
        string name = "new:" + sender;
        if (server.Doorman.IsShut(name, MostNewAccounts))
            return false;
        server.Doorman.Count(name);
        return true;
    }

    /// <summary>"parameter/master" alone comes without a body: its table ids stand in the address.</summary>
    private static ApiTavrinRequestParameterMaster MasterQuery(string tables) =>
        new() { idList = [.. tables.Split(',').Select(text => int.TryParse(text, out int id) ? id : 0)] };
}
