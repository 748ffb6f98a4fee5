namespace Tavrin.Client.GameData;

/// <summary>The way to all tables. It lives as long as the game and lets the synchronisation make its step each frame.</summary>
public sealed partial class MasterDataHolder : Component
{
    private static MasterDataHolder? s_instance;

    [SceneData]
    private MasterDataCache? m_cache;

    private static MasterDataCache? Cache => s_instance is { IsDestroyed: false } holder ? holder.m_cache : null;

    public static void LocalCacheClear() => Cache?.LocalCacheClear();

    protected override void OnCreated() => s_instance = this;

    protected override void OnUpdate() => m_cache?.Update();
}
