using System.Net;
using System.Net.Sockets;
using System.Text;
using Tavrin.Engine;
using WebRequest = Tavrin.Engine.WebRequest;

namespace Tavrin.Tests.Client.Network;

/// <summary>A large file over a thin line: only silence ends its download.</summary>
public sealed class SlowAnswerTests : ClientTest
{
    private const int Length = 40;

    [Theory]
    [InlineData(true, WebOutcome.Success)]
    [InlineData(false, WebOutcome.TimeOut)]
    public void A_download_may_take_as_long_as_something_comes(bool is_silence, WebOutcome outcome)
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        _ = Task.Run(() => ServeAsync(listener), TestContext.Current.CancellationToken);
        using WebRequest request = new WebRequest($"http://{listener.LocalEndpoint}/large")
        {
            TimeOutSeconds = 0.8f,
            IsTimeOutOfSilence = is_silence,
        }.Send();
        FramesUntil(() => request.IsDone);
        Assert.Equal((outcome, outcome == WebOutcome.Success ? Length : 0), (request.Outcome, request.Answer.Length));
    }

    /// <summary>Longer than the four seconds that are waited here, and an eighth between two bytes: a busy machine may be late by much
    /// more.</summary>
    private static async Task ServeAsync(TcpListener listener)
    {
        using TcpClient client = await listener.AcceptTcpClientAsync();
        NetworkStream stream = client.GetStream();
        await stream.ReadExactlyAsync(new byte[16]);
        await stream.WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {Length}\r\n\r\n"));
        for (int i = 0; i < Length; i++)
        {
            await Task.Delay(125);
            await stream.WriteAsync("A"u8.ToArray());
        }
    }
}
