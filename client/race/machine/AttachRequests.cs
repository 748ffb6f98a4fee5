namespace Tavrin.Client.Race;

/// <summary>Loads that a built object has asked for and that are still under way.</summary>
internal sealed class AttachRequests
{
    private List<IHandle>? m_attach_request;

    public bool IsFinished => m_attach_request is null;

    /// <summary>Starts a load; its callback must end with <see cref="Remove"/>.</summary>
    public void Add(IHandle? handle)
    {
        if (handle is null || handle.HasDone)
            return;
        (m_attach_request ??= []).Add(handle);
    }

    public void Remove(IHandle handle)
    {
        m_attach_request?.Remove(handle);
        if (m_attach_request is { Count: 0 })
            m_attach_request = null;
    }

    public void Abort()
    {
        foreach (IHandle handle in m_attach_request?.ToArray() ?? [])
            handle.Abort();
        m_attach_request = null;
    }
}
