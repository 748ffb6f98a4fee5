/*
 * Sends real requests to a TestServer on this machine and checks what comes back, once through
 * WebRequestWrapper and once through WebRequest itself. Both tests send, let frames pass until the
 * request is done, and only then read its results.
 */
using System.Net;
using System.Text;
using WebRequest = Tavrin.Engine.WebRequest;

namespace Tavrin.Tests.Client.Network;

public sealed class WebRequestWrapperTests : ClientTest
{
    [Fact]
    public void A_wrapped_request_is_changed_sent_and_read_like_the_engines()
    {
        using var server = new TestServer();
        server.Next.Enqueue("HTTP/1.1 404 x\r\nContent-Length: 4\r\nX-Place: here\r\nConnection: close\r\n\r\ngone"u8.ToArray());
        using IWebRequestWrapper request = new WebRequestWrapper(new WebRequest("http://nowhere.invalid/"));
        string told = "";
        request.url = server.Address + "/api/list";
        request.uploadHandler = "ask"u8.ToArray();
        request.downloadHandler = answer => told = Encoding.UTF8.GetString(answer);
        request.SendWebRequest();
        // The url may be set freely until the request is sent; afterwards the setter throws.
        Assert.Throws<InvalidOperationException>(() => request.url = "http://elsewhere.invalid/");
        FramesUntil(() => request.isDone);

        TestServer.Received call = Assert.Single(server.Calls);
        Assert.Equal(("list", "ask"), (call.Path.Trim('/'), Encoding.UTF8.GetString(call.Body)));
        // A 404 still delivers its body and headers and is no network error, and the header sent
        // as X-Place is found in lower case.
        Assert.Equal((404, "gone", "here"), (request.responseCode, told, request.GetResponseHeaders()["x-place"]));
        Assert.Equal((4ul, 3ul, false), (request.downloadedBytes, request.uploadedBytes, request.isNetworkError));
    }

    [Fact]
    public void A_server_on_this_machine_is_reached_past_the_systems_proxy()
    {
        IWebProxy before = HttpClient.DefaultProxy;
        // The default proxy belongs to the whole process, hence the finally block. A request that
        // went through this one would not reach the server, so status 200 shows that it was passed
        // by.
        HttpClient.DefaultProxy = new WebProxy("http://127.0.0.1:9");
        try
        {
            using var server = new TestServer();
            using WebRequest request = new WebRequest(server.Address + "/api/list").Send();
            FramesUntil(() => request.IsDone);
            Assert.Equal(200, request.Status);
        }
        finally
        {
            HttpClient.DefaultProxy = before;
        }
    }
}
