namespace Tavrin.Client.Core;

/// <summary>Base of what is released explicitly. Callbacks of a disposed object are skipped by SafeInvoke.</summary>
public abstract class Disposable : IDisposable
{
    public bool IsDisposed { get; private set; }

    ~Disposable() => Dispose(false);

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool is_disposing) => IsDisposed = true;
}
