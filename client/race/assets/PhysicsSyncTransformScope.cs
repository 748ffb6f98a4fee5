using Tavrin.Client.Core;

namespace Tavrin.Client.Race;

/// <summary>Around many queries in a row: whether physics looks before each of them if something has moved.</summary>
public sealed class PhysicsSyncTransformScope : Disposable
{
    private readonly bool m_current_flag = App.Current.Physics.FollowsNodes;

    public PhysicsSyncTransformScope(bool is_auto_sync) => App.Current.Physics.FollowsNodes = is_auto_sync;

    protected override void Dispose(bool is_disposing)
    {
        if (is_disposing && !IsDisposed) App.Current.Physics.FollowsNodes = m_current_flag;
        base.Dispose(is_disposing);
    }
}
