namespace Tavrin.Client.Race;

/// <summary>Names and tables that the race shares. Each table is loaded when it is first asked for and kept until <see
/// cref="ReleaseAll"/>.</summary>
public static partial class ResourceUtility
{
    public const string ReplaceKeyword = "xxxxx";
    public const string PartsBundleName = "Assets/Data/Bundle/xxxxx/Parts";
    public const string SectionBundleName = "Assets/Data/Bundle/xxxxx/Section";
    public const string BGObjectBundleName = "Assets/Data/Bundle/xxxxx/Bg";
    public const string EffectBundleName = "Assets/Data/Bundle/xxxxx/RaceEffect";
    public const string MachineSECueSheetName = "BBSE";
    public const string OutgameSECueSheetName = "OutGame";
    public const string DefaultEnvMapPath = "Race/Common/Textures/env_default";
    private const string TablePath = "Race/Common/SerializeData/";

    // Names of shader properties
    public const string ColorPropertyID = "_AlbedoColor";
    public const string TexturePropertyID = "_tColor";
    public const string DecalTypePropertyID = "DECALTYPE";
    public const string EnvTexturePropertyID = "_tEnv";

    private static readonly Dictionary<string, EngineObject> s_data_set = [];
    private static readonly Dictionary<string, IHandle> s_handle_set = [];

    public static bool IsTutorialMode() => RaceAssetBundleAdapter.IsDirectResources;

    /// <summary>A table that ships with the game; asked for again after each failure.</summary>
    private static T? BuiltIn<T>(string name, Action<T>? prepare = null)
        where T : EngineObject
    {
        if (s_data_set.TryGetValue(name, out EngineObject? known) && known is T table && table != null)
            return table;
        if (App.Current.Assets.TryLoad<T>(TablePath + name) is not { } loaded)
            return null;
        s_data_set[name] = loaded;
        prepare?.Invoke(loaded);
        return loaded;
    }

    /// <summary>A table out of a bundle: none until it has arrived, which takes some frames after the first question.</summary>
    internal static T? LoadFromBundle<T>(string bundle_name, string asset_path)
        where T : EngineObject
    {
        if (s_data_set.TryGetValue(asset_path, out EngineObject? known) && known is T table && table != null)
            return table;
        if (!s_handle_set.TryGetValue(asset_path, out IHandle? pending))
        {
            pending = RaceAssetBundleAdapter.RequestLoadAsset<T>(bundle_name, asset_path, handle =>
            {
                if (handle.Result is T arrived)
                    s_data_set[asset_path] = arrived;
                s_handle_set.Remove(asset_path);
            });
            if (pending is null)
                return null;
            // One that has failed at once has called back already, and would never be asked for again.
            if (!pending.HasDone)
                s_handle_set[asset_path] = pending;
        }
        return pending.HasDone && s_data_set.TryGetValue(asset_path, out EngineObject? ready) ? ready as T : null;
    }

    public static void ReleaseAll()
    {
        if (s_data_set.ContainsKey(LiveTable))
            SoundStock.RemoveCueSheet(VoiceCueSheetName, SceneID.Race);
        s_data_set.Clear();
        foreach (IHandle pending in s_handle_set.Values.ToArray())
            pending.Abort();
        s_handle_set.Clear();
        s_voice_type = 0;
        RaceUtility.SetBodyCulling(false);
    }
}
