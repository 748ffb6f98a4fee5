namespace Tavrin.Client.Race;

/// <summary>Around many queries in a row: whether physics looks before each of them if something has moved. Used in every frame, so it is
/// no object.</summary>
public readonly struct PhysicsSyncTransformScope : IDisposable
{
    private readonly bool m_current_flag;

    public PhysicsSyncTransformScope(bool is_auto_sync)
    {
        m_current_flag = App.Current.Physics.FollowsNodes;
        App.Current.Physics.FollowsNodes = is_auto_sync;
    }

    public void Dispose() => App.Current.Physics.FollowsNodes = m_current_flag;
}
