using System.Net;
using System.Net.Sockets;
using Tavrin.Engine;
using WebRequest = Tavrin.Engine.WebRequest;

namespace Tavrin.Tests.Client.Network;

/// <summary>A large file over a thin line: only silence ends its download.</summary>
public sealed class SlowAnswerTests : ClientTest
{
    [Theory]
    [InlineData(true, WebOutcome.Success)]
    [InlineData(false, WebOutcome.TimeOut)]
    public void A_download_may_take_as_long_as_something_comes(bool is_silence, WebOutcome outcome)
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var serving = new Thread(() => Serve(listener)) { IsBackground = true };
        serving.Start();
        using WebRequest request = new WebRequest($"http://{listener.LocalEndpoint}/large")
        {
            TimeOutSeconds = 1,
            IsTimeOutOfSilence = is_silence,
        }.Send();
        FramesUntil(() => request.IsDone);
        Assert.Equal((outcome, outcome == WebOutcome.Success ? 6 : 0), (request.Outcome, request.Answer.Length));
    }

    private static void Serve(TcpListener listener)
    {
        using TcpClient client = listener.AcceptTcpClient();
        NetworkStream stream = client.GetStream();
        stream.ReadExactly(new byte[16]);
        stream.Write("HTTP/1.1 200 OK\r\nContent-Length: 6\r\n\r\n"u8);
        using var pause = new ManualResetEventSlim();
        for (int i = 0; i < 6; i++)
        {
            pause.Wait(250);
            try
            {
                stream.WriteByte(65);
            }
            catch (IOException)
            {
                return;
            } // nobody listens any more
        }
    }
}
