using System.Net;
using System.Net.Http.Headers;

namespace Tavrin.Engine;

/// <summary>How a request ended. The three kinds of failure are told apart.</summary>
public enum WebOutcome { Running, Success, NoAnswer, TimeOut, HttpError, Aborted }

/// <summary>One GET or POST; poll <see cref="Operation.IsDone"/>, yield or await it. Also reads "file://" addresses.</summary>
public sealed class WebRequest : Operation, IDisposable
{
    public const string TimeOutText = "Request timeout";
    private static readonly HttpClient s_client =
        new(new SocketsHttpHandler { AllowAutoRedirect = false, PooledConnectionLifetime = TimeSpan.FromMinutes(5) }) { Timeout =
        Timeout.InfiniteTimeSpan };
    private readonly CancellationTokenSource m_cancel = new();
    private readonly List<(string name, string value)> m_headers = [];
    private bool m_is_sent;
    private WebFault m_fault;

    /// <summary>Chooses what goes wrong with a request to an address; null in an ordinary run.</summary>
    public static Func<string, WebFault>? Faults { get; set; }

    public WebRequest(string address, byte[]? body = null, string contentType = "application/json; charset=UTF-8")
    {
        (Address, Body, ContentType) = (address, body, contentType);
    }

    public string Address { get; }
    public byte[]? Body { get; }
    public string ContentType { get; }
    public float TimeOutSeconds { get; set; } = 30;
    /// <summary>The time-out begins anew with everything that arrives: a long answer may take as long as it needs.</summary>
    public bool IsTimeOutOfSilence { get; set; }
    /// <summary>Refuses answers that are longer.</summary>
    public long LongestAnswer { get; set; } = 256 << 20;
    public WebOutcome Outcome { get; private set; }
    public int Status { get; private set; }
    public byte[] Answer { get; private set; } = [];
    public IReadOnlyDictionary<string, string> AnswerHeaders { get; private set; } = new Dictionary<string, string>();
    public string ErrorText { get; private set; } = "";

    public void SetHeader(string name, string value) => m_headers.Add((name, value));

    public WebRequest Send()
    {
        if (m_is_sent) throw new InvalidOperationException("a request is sent once");
        m_is_sent = true;
        m_fault = Faults?.Invoke(Address) ?? WebFault.None;
        Operation<Result> sending = App.Current.Background.Follow(m_fault == WebFault.None ? Task.Run(Exchange) : Task.Run(ExchangeBadly));
        sending.Completed += () =>
        {
            if (IsDone) return;
            Result r = sending.Result ?? new Result(WebOutcome.NoAnswer, 0, [], [], sending.Error?.Message ?? "no answer");
            (Outcome, Status, Answer, AnswerHeaders, ErrorText) = (r.Outcome, r.Status, r.Body, r.Headers, r.Error);
            Complete();
        };
        return this;
    }

    public void Abort()
    {
        if (IsDone) return;
        m_cancel.Cancel();
        Outcome = WebOutcome.Aborted;
        Complete();
    }

    public void Dispose() => Abort();

    private sealed record Result(WebOutcome Outcome, int Status, byte[] Body, Dictionary<string, string> Headers, string Error);

    private async Task<Result> ExchangeBadly()
    {
        if (m_fault == WebFault.NeverSent) return new Result(WebOutcome.NoAnswer, 0, [], [], "the connection was cut");
        if (m_fault == WebFault.Refused) return new Result(WebOutcome.HttpError, 500, [], [], "HTTP 500");
        Result right = await Exchange().ConfigureAwait(false);
        return m_fault switch
        {
            WebFault.NeverCame => new Result(WebOutcome.NoAnswer, 0, [], [], "the connection was cut"),
            WebFault.Half => right with { Body = right.Body[..(right.Body.Length / 2)] },
            WebFault.Empty => right with { Body = [] },
            _ => right with { Body = [.. right.Body.Select(static (b, i) => i % 7 == 3 ? (byte)(b ^ 0x55) : b)] },
        };
    }

    private async Task<byte[]> ReadBody(HttpContent content, CancellationTokenSource timer)
    {
        using Stream stream = await content.ReadAsStreamAsync(timer.Token).ConfigureAwait(false);
        long length = content.Headers.ContentLength ?? 0;
        using var body = new MemoryStream((int)length);
        byte[] part = new byte[1 << 16];
        while (body.Length <= LongestAnswer && await stream.ReadAsync(part, timer.Token).ConfigureAwait(false) is > 0 and int count)
        {
            body.Write(part, 0, count);
            if (length > 0) Progress = Math.Min(1, (float)body.Length / length);
            if (IsTimeOutOfSilence) timer.CancelAfter(TimeSpan.FromSeconds(TimeOutSeconds));
        }
        return body.ToArray();
    }

    private async Task<Result> Exchange()
    {
        try
        {
            if (Address.StartsWith("file://", StringComparison.Ordinal))
                return new Result(WebOutcome.Success, 200,
                await File.ReadAllBytesAsync(new Uri(Address).LocalPath, m_cancel.Token).ConfigureAwait(false), [], "");
            using var timer = CancellationTokenSource.CreateLinkedTokenSource(m_cancel.Token);
            timer.CancelAfter(TimeSpan.FromSeconds(TimeOutSeconds));
            using var message = new HttpRequestMessage(Body is null ? HttpMethod.Get : HttpMethod.Post, Address);
            if (Body is not null)
            {
                message.Content = new ByteArrayContent(Body);
                message.Content.Headers.ContentType = MediaTypeHeaderValue.Parse(ContentType);
            }
            foreach ((string name, string value) in m_headers)
                if (!message.Headers.TryAddWithoutValidation(name, value)) message.Content?.Headers.TryAddWithoutValidation(name, value);
            try
            {
                using HttpResponseMessage answer = await s_client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, timer.Token)
                    .ConfigureAwait(false);
                if (answer.Content.Headers.ContentLength > LongestAnswer)
                    return new Result(WebOutcome.NoAnswer, (int)answer.StatusCode, [], [], "the answer is too long");
                byte[] body = await ReadBody(answer.Content, timer).ConfigureAwait(false);
                if (body.Length > LongestAnswer) return new Result(WebOutcome.NoAnswer, (int)answer.StatusCode, [], [],
                    "the answer is too long");
                var headers = answer.Headers.Concat(answer.Content.Headers)
                    .ToDictionary(h => h.Key, h => string.Join(",", h.Value), StringComparer.OrdinalIgnoreCase);
                bool good = answer.StatusCode == HttpStatusCode.OK;
                return new Result(good ? WebOutcome.Success : WebOutcome.HttpError, (int)answer.StatusCode, body, headers, good ? ""
                    : $"HTTP {(int)answer.StatusCode}");
            }
            catch (OperationCanceledException) when (!m_cancel.IsCancellationRequested)
            {
                return new Result(WebOutcome.TimeOut, 0, [], [], TimeOutText);
            }
        }
        catch (OperationCanceledException) { return new Result(WebOutcome.Aborted, 0, [], [], "aborted"); }
        catch (Exception e) when (e is HttpRequestException or IOException or UnauthorizedAccessException or UriFormatException
            or InvalidOperationException)
        {
            return new Result(WebOutcome.NoAnswer, 0, [], [], e.Message);
        }
    }
}
