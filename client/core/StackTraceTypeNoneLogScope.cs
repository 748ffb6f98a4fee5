namespace Tavrin.Client.Core;

/// <summary>Until it is disposed, messages don't say where they come from: for those that always come from the same place.</summary>
public sealed class StackTraceTypeNoneLogScope : IDisposable
{
    private readonly bool m_prev_log_type = Log.HasTraces;

    public StackTraceTypeNoneLogScope() => Log.HasTraces = false;

    public void Dispose() => Log.HasTraces = m_prev_log_type;
}
