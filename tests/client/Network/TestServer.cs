/*
 * Plays the game's HTTP side for tests on a loopback port. The constructor starts a background
 * loop that hands each accepted connection to a task of its own; that task reads one request,
 * records it in Calls, answers it and closes the connection. Calls and Next are concurrent queues
 * because the test and these tasks touch them from different threads. A test must set Next or
 * Answer before it sends the request that they are meant for.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;

namespace Tavrin.Tests.Client.Network;

/// <summary>
/// A game server that answers every command with an empty record, and misbehaves on request: whatever Next holds is sent in place of
/// the next answers, byte by byte as it stands.
/// </summary>
public sealed class TestServer : IDisposable
{
    public sealed record Received(string Path, byte[] Body)
    {
        public RequestHeader Header => Json.Read<ApiTavrinRequest>(Body)!.requestHeader;
    }

    private readonly TcpListener m_listener = new(IPAddress.Loopback, 0);
    private int m_nonce = 100;

    public TestServer()
    {
        m_listener.Start();
        _ = Task.Run(AcceptAsync);
    }

    /// <summary>
    /// Port 0 lets the system pick a free port, so the number is known only after the constructor
    /// has started the listener.
    /// </summary>
    public string Address => $"http://{m_listener.LocalEndpoint}";

    public ConcurrentQueue<Received> Calls { get; } = new();

    /// <summary>The paths of the calls so far, without the endpoint list.</summary>
    public string[] Paths => [.. Calls.Select(call => call.Path).Where(path => path != "url/urlJson")];

    /// <summary>Answers for the next calls; none closes the connection, an empty one leaves the client without an answer.</summary>
    public ConcurrentQueue<byte[]?> Next { get; } = new();

    /// <summary>Changes the records that are answered.</summary>
    public Action<string, ApiTavrinResponse> Answer { get; set; } = (_, _) => { };

    public static byte[] Http(string text, int status = 200) => Http(Encoding.UTF8.GetBytes(text), status);

    /// <summary>
    /// Content-Length counts encoded bytes, not characters, which is why the text overload encodes
    /// before it comes here.
    /// </summary>
    public static byte[] Http(byte[] body, int status = 200) =>
        [.. Encoding.ASCII.GetBytes($"HTTP/1.1 {status} x\r\nContent-Length: {body.Length}\r\nConnection: close\r\n\r\n"), .. body];

    public void Dispose() => m_listener.Dispose();

    private async Task AcceptAsync()
    {
        // Disposing the listener makes the waiting accept throw, and that is how this endless loop
        // ends.
        try
        {
            while (true)
                _ = ServeAsync(await m_listener.AcceptTcpClientAsync());
        }
        catch (Exception problem) when (problem is SocketException or ObjectDisposedException) { }
    }

    private async Task ServeAsync(TcpClient client)
    {
        using (client)
        {
            Received received = await ReadAsync(client.GetStream());
            // Recorded before anything is written, so a client that has its answer finds its call
            // here, and AnswerOf counts the current call too.
            Calls.Enqueue(received);
            bool misbehaves = Next.TryDequeue(out byte[]? answer);
            if (misbehaves && answer is null)
                return;
            if (misbehaves && answer is [])
                await client.GetStream().ReadAsync(new byte[1]); // until the client gives up
            await client.GetStream().WriteAsync(misbehaves ? answer! : Http(AnswerOf(received)));
        }
    }

    private byte[] AnswerOf(Received received)
    {
        ApiTavrinResponse response = Api.Find(received.Path)?.NewResponse() ?? new ApiTavrinResponse();
        ResponseHeader header = response.responseHeader;
        header.date = 1_800_000_000;
        header.nonce = Interlocked.Increment(ref m_nonce);
        header.serverVersion = 1;
        if (response is ApiTavrinResponseUrlUrlJson list)
            list.api = Address + "/api";
        // The first login gets "session 1" and the second "session 2"; logins and creations are
        // counted apart, by path.
        if (received.Path is "user/login" or "user/create")
            header.session = "session " + Calls.Count(call => call.Path == received.Path);
        // Must run before the signature is inserted, so that the record is signed as the test
        // changed it.
        Answer(received.Path, response);
        return HTTPSignature.InsertSignature(Json.WriteBytes(response))!;
    }

    private static async Task<Received> ReadAsync(NetworkStream stream)
    {
        var bytes = new List<byte>();
        byte[] buffer = new byte[4096];
        int body_start = -1,
            length = 0;
        // TCP may split a request anywhere, so this reads on until headers and announced body are
        // in. With the blank line found at 50 the body starts at 54, and a length of 3 ends the
        // loop at 57 bytes.
        while (body_start < 0 || bytes.Count < body_start + length)
        {
            int count = await stream.ReadAsync(buffer);
            if (count == 0)
                break;
            bytes.AddRange(buffer[..count]);
            string text = Encoding.ASCII.GetString([.. bytes]);
            if (body_start >= 0 || text.IndexOf("\r\n\r\n", StringComparison.Ordinal) is not (>= 0 and var end))
                continue;
            body_start = end + 4;
            string? line = text[..end]
                .Split("\r\n")
                .FirstOrDefault(line => line.StartsWith("Content-Length:", StringComparison.OrdinalIgnoreCase));
            // Without a Content-Length the length stays 0 and the request ends with its headers.
            length = int.Parse(line?.Split(':')[1] ?? "0");
        }
        // The second word of the request line is the path: "POST /api/user/login HTTP/1.1" gives
        // "user/login".
        string path = Encoding.ASCII.GetString([.. bytes]).Split(' ')[1];
        return new Received(path.Replace("/api/", ""), [.. bytes.Skip(body_start)]);
    }
}
