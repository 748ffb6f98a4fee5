using System.Net;
using System.Net.Http.Headers;

namespace Tavrin.Engine;

/// <summary>How a request ended. The three kinds of failure are told apart.</summary>
public enum WebOutcome
{
    Running,
    Success,
    NoAnswer,
    TimeOut,
    HttpError,
    Aborted,
}

/// <summary>One GET or POST; poll <see cref="Operation.IsDone"/>, yield or await it. Also reads "file://" addresses.</summary>
public sealed class WebRequest : Operation, IDisposable
{
    public const string TimeOutText = "Request timeout";

    /// <summary>Runs without a window have to repeat on a busy machine, too.</summary>
    private const float HeadlessPatience = 5;
    private static readonly HttpClient s_client = new(
        new SocketsHttpHandler
        {
            AllowAutoRedirect = false,
            PooledConnectionLifetime = TimeSpan.FromMinutes(5),
            Proxy = new WayOut(),
        }
    )
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };
    private readonly CancellationTokenSource m_cancel = new();
    private readonly List<(string name, string value)> m_headers = [];
    private MemoryStream m_arrived = new();
    private long m_length;
    private DateTimeOffset? m_version;
    private HttpHeaders[] m_answer_headers = [];
    private bool m_is_sent;
    private TimeSpan m_patience;
    private WebFault m_fault;

    /// <summary>Chooses what goes wrong with a request to an address; null in an ordinary run.</summary>
    public static Func<string, WebFault>? Faults { get; set; }

    /// <summary>After how many frames answers arrive in headless runs; many of them make a slow server.</summary>
    public static int HeadlessFrames { get; set; } = Background.HeadlessFrames;

    public WebRequest(string address, byte[]? body = null, string contentType = "application/json; charset=UTF-8")
    {
        Address = address;
        Body = body;
        ContentType = contentType;
    }

    public string Address
    {
        get;
        set => field = m_is_sent ? throw new InvalidOperationException("the request is on its way") : value;
    }
    public byte[]? Body
    {
        get;
        set => field = m_is_sent ? throw new InvalidOperationException("the request is on its way") : value;
    }
    public string ContentType { get; }
    public float TimeOutSeconds { get; set; } = 30;

    /// <summary>The time-out begins anew with everything that arrives: a long answer may take as long as it needs.</summary>
    public bool IsTimeOutOfSilence { get; set; }

    /// <summary>Makes of a good answer what its sender needs, on the worker that has fetched it; <see cref="Read"/> holds that then.</summary>
    public Func<byte[], object?>? Reader { get; set; }

    /// <summary>Refuses answers that are longer.</summary>
    public long LongestAnswer { get; set; } = 256 << 20;
    public WebOutcome Outcome { get; private set; }
    public int Status { get; private set; }
    public byte[] Answer { get; private set; } = [];

    /// <summary>What the reader has made of the answer; null when it could do nothing with it.</summary>
    public object? Read { get; private set; }
    public string ErrorText { get; private set; } = "";

    /// <summary>How much of the answer is here; stays where it was when that breaks off.</summary>
    public override float Progress =>
        Outcome == WebOutcome.Success ? 1
        : m_length > 0 ? (float)m_arrived.Length / m_length
        : 0;

    /// <summary>Bytes of the answer that are here.</summary>
    public long Arrived => IsDone ? Answer.Length : m_arrived.Length;

    /// <summary>Those of the answer; none before it is here.</summary>
    public Dictionary<string, string> GetAnswerHeaders() =>
        m_answer_headers
            .SelectMany(static headers => headers)
            .ToDictionary(static one => one.Key, static one => string.Join(", ", one.Value), StringComparer.OrdinalIgnoreCase);

    public void SetHeader(string name, string value) => m_headers.Add((name, value));

    public WebRequest Send()
    {
        if (m_is_sent)
            throw new InvalidOperationException("a request is sent once");
        m_is_sent = true;
        m_patience = TimeSpan.FromSeconds(App.Current.Options.IsHeadless ? HeadlessPatience * TimeOutSeconds : TimeOutSeconds);
        m_fault = Faults?.Invoke(Address) ?? WebFault.None;
        Operation<Result> sending = App.Current.Background.Follow(Task.Run(ExchangeAndRead), HeadlessFrames);
        sending.Completed += () =>
        {
            if (IsDone)
                return;
            Result r = sending.Result ?? new Result(WebOutcome.NoAnswer, 0, [], sending.Error?.Message ?? "no answer");
            Outcome = r.Outcome;
            Status = r.Status;
            Answer = r.Body;
            ErrorText = r.Error;
            Read = r.Read;
            m_answer_headers = r.Headers;
            Complete();
        };
        return this;
    }

    /// <summary>The same request once more. If its answer broke off, only the rest is asked for.</summary>
    public WebRequest Again()
    {
        var next = new WebRequest(Address, Body, ContentType)
        {
            TimeOutSeconds = TimeOutSeconds,
            IsTimeOutOfSilence = IsTimeOutOfSilence,
            LongestAnswer = LongestAnswer,
            Reader = Reader,
            m_arrived = m_arrived,
            m_length = m_length,
            m_version = m_version,
        };
        next.m_headers.AddRange(m_headers);
        return next;
    }

    public void Abort()
    {
        if (IsDone)
            return;
        m_cancel.Cancel();
        Outcome = WebOutcome.Aborted;
        Complete();
    }

    public void Dispose() => Abort();

    /// <summary>The system's proxy, but never to a server on the same machine: it would look for that one on its own.</summary>
    private sealed class WayOut : IWebProxy
    {
        public ICredentials? Credentials
        {
            get => HttpClient.DefaultProxy.Credentials;
            set => HttpClient.DefaultProxy.Credentials = value;
        }

        public Uri? GetProxy(Uri destination) => HttpClient.DefaultProxy.GetProxy(destination);

        public bool IsBypassed(Uri host) => host.IsLoopback || HttpClient.DefaultProxy.IsBypassed(host);
    }

    private sealed record Result(WebOutcome Outcome, int Status, byte[] Body, string Error)
    {
        public HttpHeaders[] Headers { get; init; } = [];
        public object? Read { get; init; }
    }

    private async Task<Result> ExchangeAndRead()
    {
        Result result = await (m_fault == WebFault.None ? Exchange() : ExchangeBadly()).ConfigureAwait(false);
        if (Reader is null || result.Outcome != WebOutcome.Success)
            return result;
        try
        {
            return result with { Read = Reader(result.Body) };
        }
        catch (Exception)
        {
            return result; // garbled on the way
        }
    }

    private async Task<Result> ExchangeBadly()
    {
        if (m_fault == WebFault.NeverSent)
            return new Result(WebOutcome.NoAnswer, 0, [], "the connection was cut");
        if (m_fault == WebFault.Refused)
            return new Result(WebOutcome.HttpError, 500, [], "HTTP 500");
        Result right = await Exchange().ConfigureAwait(false);
        return m_fault switch
        {
            WebFault.NeverCame => new Result(WebOutcome.NoAnswer, 0, [], "the connection was cut"),
            WebFault.Half => right with { Body = right.Body[..(right.Body.Length / 2)] },
            WebFault.Empty => right with { Body = [] },
            _ => right with { Body = [.. right.Body.Select(static (b, i) => i % 7 == 3 ? (byte)(b ^ 0x55) : b)] },
        };
    }

    private async Task ReadBody(HttpResponseMessage answer, MemoryStream body, CancellationTokenSource timer)
    {
        if (answer.StatusCode != HttpStatusCode.PartialContent)
            body.SetLength(0);
        using Stream stream = await answer.Content.ReadAsStreamAsync(timer.Token).ConfigureAwait(false);
        long length = body.Length + answer.Content.Headers.ContentLength ?? 0;
        if (body == m_arrived)
            (m_length, m_version) = (length, answer.Content.Headers.LastModified);
        if (length <= LongestAnswer)
            body.Capacity = Math.Max(body.Capacity, (int)length); // grown in steps, it would leave its size behind twice
        byte[] part = new byte[1 << 16];
        while (body.Length <= LongestAnswer && await stream.ReadAsync(part, timer.Token).ConfigureAwait(false) is > 0 and int count)
        {
            body.Write(part, 0, count);
            if (IsTimeOutOfSilence)
                timer.CancelAfter(m_patience);
        }
    }

    private async Task<Result> Exchange()
    {
        try
        {
            if (Address.StartsWith("file://", StringComparison.Ordinal))
                return new Result(
                    WebOutcome.Success,
                    200,
                    await File.ReadAllBytesAsync(new Uri(Address).LocalPath, m_cancel.Token).ConfigureAwait(false),
                    Error: ""
                );
            using var timer = CancellationTokenSource.CreateLinkedTokenSource(m_cancel.Token);
            timer.CancelAfter(m_patience);
            using var message = new HttpRequestMessage(Body is null ? HttpMethod.Get : HttpMethod.Post, Address);
            if (Body is not null)
            {
                message.Content = new ByteArrayContent(Body);
                message.Content.Headers.ContentType = MediaTypeHeaderValue.Parse(ContentType);
            }
            foreach ((string name, string value) in m_headers)
                if (!message.Headers.TryAddWithoutValidation(name, value))
                    message.Content?.Headers.TryAddWithoutValidation(name, value);
            if (m_arrived.Length > 0 && m_version is { } version) // another file by now comes as a whole
                (message.Headers.Range, message.Headers.IfRange) = (
                    new RangeHeaderValue(m_arrived.Length, null),
                    new RangeConditionHeaderValue(version)
                );
            try
            {
                using HttpResponseMessage answer = await s_client
                    .SendAsync(message, HttpCompletionOption.ResponseHeadersRead, timer.Token)
                    .ConfigureAwait(false);
                if (answer.StatusCode == HttpStatusCode.RequestedRangeNotSatisfiable && m_arrived.Length > 0)
                {
                    m_arrived.SetLength(0); // it broke off behind the last byte: no rest is left to ask for
                    return await Exchange().ConfigureAwait(false);
                }
                if (answer.Content.Headers.ContentLength > LongestAnswer)
                    return new Result(WebOutcome.NoAnswer, (int)answer.StatusCode, [], "the answer is too long");
                bool good = answer.StatusCode is HttpStatusCode.OK or HttpStatusCode.PartialContent;
                // What a server says that can't serve now doesn't take the place of what is here already.
                MemoryStream body = good ? m_arrived : new MemoryStream();
                await ReadBody(answer, body, timer).ConfigureAwait(false);
                if (body.Length > LongestAnswer)
                    return new Result(WebOutcome.NoAnswer, (int)answer.StatusCode, [], "the answer is too long");
                return new Result(
                    good ? WebOutcome.Success : WebOutcome.HttpError,
                    (int)answer.StatusCode,
                    body.Length == body.Capacity ? body.GetBuffer() : body.ToArray(),
                    good ? "" : $"HTTP {(int)answer.StatusCode}"
                )
                {
                    Headers = [answer.Headers, answer.Content.Headers],
                };
            }
            catch (OperationCanceledException) when (!m_cancel.IsCancellationRequested)
            {
                return new Result(WebOutcome.TimeOut, 0, [], TimeOutText);
            }
        }
        catch (OperationCanceledException)
        {
            return new Result(WebOutcome.Aborted, 0, [], "aborted");
        }
        catch (Exception e)
            when (e is HttpRequestException or IOException or UnauthorizedAccessException or UriFormatException or InvalidOperationException
            )
        {
            return new Result(WebOutcome.NoAnswer, 0, [], e.Message);
        }
    }
}
