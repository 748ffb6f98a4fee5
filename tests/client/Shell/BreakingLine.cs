/*
 * Serves files over plain HTTP from a background task, one question to a connection, and cuts each
 * answer short so that a client has to ask for the rest by range. The bytes come from the function
 * given to the constructor, and the test then reads from Breaks and Restarts how the client coped.
 * Disposing the listener ends the loop.
 */
using System.Net;
using System.Net.Sockets;
using System.Text.RegularExpressions;

namespace Tavrin.Tests.Client.Shell;

/// <summary>An asset server whose connection breaks after every hundred bytes of a file. The third question comes while it can't serve.</summary>
internal sealed partial class BreakingLine : IDisposable
{
    private const int Most = 100;
    /// <summary>
    /// A complete answer whose body has the five bytes that it announces, so it reads as a refusal
    /// and not as another break.
    /// </summary>
    private static readonly byte[] s_busy = "HTTP/1.1 503 Busy\r\nContent-Length: 5\r\nConnection: close\r\n\r\nLater"u8.ToArray();
    /// <summary>
    /// Port 0 lets the system pick a free one, which Address reports once the listener has started.
    /// </summary>
    private readonly TcpListener m_listener = new(IPAddress.Loopback, 0);
    private readonly Func<string, byte[]> m_read;
    private readonly HashSet<string> m_begun = [];

    public BreakingLine(Func<string, byte[]> read)
    {
        m_read = read;
        m_listener.Start();
        _ = Task.Run(Serve);
    }

    public string Address => $"http://{m_listener.LocalEndpoint}";
    public int Breaks { get; private set; }

    /// <summary>Files that were asked for from their beginning more than once.</summary>
    public int Restarts { get; private set; }

    /// <summary>
    /// The first group is the last word of the path and the second the first byte wanted. Without a
    /// Range header the pattern runs on to the end and the second group stays empty.
    /// </summary>
    [GeneratedRegex(@"/(\w+) HTTP[^\0]*?(?:Range: bytes=(\d+)-|$)")]
    private static partial Regex Question();

    /// <summary>Until the listener is gone.</summary>
    private void Serve()
    {
        for (int questions = 1; ; questions++)
        {
            using TcpClient client = m_listener.AcceptTcpClient();
            byte[] asked = new byte[4096];
            Match question = Question().Match(System.Text.Encoding.ASCII.GetString(asked, 0, client.GetStream().Read(asked)));
            if (questions == 3)
            {
                client.GetStream().Write(s_busy);
                // Leaves before the counting below, so a refused question is neither a beginning
                // nor a break.
                continue;
            }
            byte[] file = m_read(question.Groups[1].Value);
            int from = question.Groups[2].Success ? int.Parse(question.Groups[2].Value) : 0,
                count = Math.Min(Most, file.Length - from);
            // Add answers false when the name was there already, which means that the client threw
            // away what it had.
            if (from == 0 && !m_begun.Add(question.Groups[1].Value))
                Restarts++;
            // The length announced is that of the whole rest, though at most 100 bytes follow
            // before the connection closes. A file of 250 bytes thus comes as 100, 100 and 50,
            // with two breaks.
            client
                .GetStream()
                .Write(
                    System.Text.Encoding.ASCII.GetBytes(
                        $"HTTP/1.1 {(from > 0 ? "206 Rest" : "200 OK")}\r\n"
                            + $"Content-Length: {file.Length - from}\r\nLast-Modified: Mon, 04 Jan 2027 09:00:00 GMT\r\n\r\n"
                    )
                );
            client.GetStream().Write(file, from, count);
            if (from + count < file.Length)
                Breaks++;
        }
    }

    public void Dispose() => m_listener.Dispose();
}
