namespace Tavrin.Server;

/// <summary>Reads what clients send. Who announces much, or ends nothing that he begins, costs the server little memory.</summary>
internal sealed class RequestBodies
{
    /// <summary>Bytes. More than the largest request, a full course with all its accessories.</summary>
    public const int Largest = 1024 * 1024;

    /// <summary>Nearly every request. Nobody counts them.</summary>
    public const int Small = 32 * 1024;

    /// <summary>Bytes of larger requests that one machine may have open, and all together. Where players come through a tunnel, one of them
    /// can look like a thousand machines.</summary>
    private const int MostOfOne = 16 * Largest,
        MostOfAll = 8 * MostOfOne;

    private static readonly TimeSpan s_longest = TimeSpan.FromSeconds(15);

    private readonly OpenAmounts<string> m_open = new();
    private int m_all;

    /// <summary>Without bytes the answer has been given: too many, or too late.</summary>
    public readonly struct Body(byte[]? bytes, Action? close) : IDisposable
    {
        public byte[]? Bytes => bytes;

        public void Dispose() => close?.Invoke();
    }

    public async Task<Body> ReadAsync(HttpContext context, string sender)
    {
        int size = (int)(context.Request.ContentLength ?? Largest);
        if (size <= Small)
            return new Body(await ReadAsync(context, size), close: null);
        int all = Interlocked.Add(ref m_all, size);
        if (m_open.Add(sender, size) > MostOfOne || all > MostOfAll)
        {
            Close();
            context.Response.StatusCode = StatusCodes.Status429TooManyRequests;
            return default;
        }
        try
        {
            return new Body(await ReadAsync(context, size), Close);
        }
        catch
        {
            Close();
            throw;
        }

        void Close()
        {
            Interlocked.Add(ref m_all, -size);
            m_open.Add(sender, -size);
        }
    }

    private static async Task<byte[]?> ReadAsync(HttpContext context, int size)
    {
        byte[] body = new byte[size];
        using var end = CancellationTokenSource.CreateLinkedTokenSource(context.RequestAborted);
        end.CancelAfter(s_longest);
        try
        {
            int length = await context.Request.Body.ReadAtLeastAsync(body, size, throwOnEndOfStream: false, end.Token);
            return length == size ? body : body[..length];
        }
        catch (OperationCanceledException)
        {
            context.Abort();
            return null;
        }
    }
}
