using System.Text.Json;
using Tavrin.Protocol;

namespace Tavrin.Client.Shell;

/// <summary>What a scene needs and how it behaves; one entry of the scene table (content/scenes/scenes.json).</summary>
public sealed class SceneManifest
{
    public enum CanvasSortingOrderDefine
    {
        Unspecified = -32768,
        Back = -32767,
        Front = -32766,
        LittleFront = -32765,
        Header = 18000,
        Footer = 19000,
        HUD = 30000,
        Dialog = 31000,
        Talk = 31001,
        Top = 32760,
        OverApplication = 32761,
    }

    public enum BackgroundKind
    {
        None = 0,
        MenuBackground = 1,
        Blur = 2,
    }

    public const int UNCHANGED_BGM = -2;

    public SceneID SceneID { get; init; }
    public int SceneIndex => (int)SceneID;

    /// <summary>Requested with this scene and returned with it.</summary>
    public SceneID[] UseScenesDefine { get; init; } = [];

    /// <summary>Requested with this scene; they stay while the scene in front shares a tag with them.</summary>
    public SceneID[] UseScenesWithTagDefine { get; init; } = [];

    /// <summary>Loaded hidden as soon as this scene is requested.</summary>
    public SceneID[] PreloadScene { get; init; } = [];

    /// <summary>Becomes the active scene: top of the order, its music plays, companions are checked.</summary>
    public bool EnabledActiveScene { get; init; } = true;

    /// <summary>Parked instead of unloaded.</summary>
    public bool IsCachedOnUnload { get; init; }
    public CanvasSortingOrderDefine CanvasSortingOrder { get; init; } = CanvasSortingOrderDefine.Unspecified;
    public BackgroundKind BackgroudKind { get; init; }
    public SceneCategoryTagDefines[]? SceneCategoryTags { get; init; }
    public bool IsLoadFromAssetBundle { get; init; }
    private readonly string m_asset_bundle_label = "";

    /// <summary>Empty for a scene that ships with the game.</summary>
    public string AssetBundleLabel
    {
        get => IsLoadFromAssetBundle ? m_asset_bundle_label : "";
        init => m_asset_bundle_label = value;
    }

    /// <summary>Asked to synchronise whenever the scene is requested.</summary>
    public UserDataBase[] UserData => m_user_data ??= [.. UserDataNames.Select(UserDataHolder.FindTable).OfType<UserDataBase>()];
    private UserDataBase[]? m_user_data;
    public IReadOnlyList<string> UserDataNames { get; } = [];

    /// <summary>-2 keeps what plays, -1 stops it.</summary>
    public int BGMID { get; init; } = UNCHANGED_BGM;

    /// <summary>Sheet of the music; empty = found by the id.</summary>
    public string BGMCueName { get; init; } = "";
    public string[] SoundCueSheet { get; init; } = [];

    /// <summary>Held while the scene is loaded.</summary>
    public Key128[] UseAssetBundles { get; init; } = [];

    /// <summary>States that play when the scene opens, while it stands, and when it closes; empty = none.</summary>
    public (string Open, string Wait, string Close) Animations { get; init; } = ("", "", "");

    /// <summary>Its scripts go on while another scene stands in front.</summary>
    public bool WorksBehind { get; init; }

    public bool HasCategoryTag(SceneCategoryTagDefines tag)
    {
        if (SceneCategoryTags is null)
            return false;
        foreach (SceneCategoryTagDefines own in SceneCategoryTags)
            if ((own & tag) != 0)
                return true;
        return false;
    }

    /// <summary>What the entry leaves out is as above. A word that nobody knows is a fault.</summary>
    internal SceneManifest(JsonElement entry)
    {
        HashSet<string> read = [];
        SceneID = Enum.Parse<SceneID>(Word("name"));
        UseScenesDefine = Scenes("use_scenes_define");
        UseScenesWithTagDefine = Scenes("use_scenes_with_tag_define");
        PreloadScene = Scenes("preload_scenes");
        EnabledActiveScene = !Find("is_enable_active_scene", out JsonElement active) || active.GetBoolean();
        IsCachedOnUnload = Flag("is_cached_on_unload");
        CanvasSortingOrder = Word("canvas_sorting_order") is { Length: > 0 } order
            ? Enum.Parse<CanvasSortingOrderDefine>(order)
            : CanvasSortingOrder;
        BackgroudKind = Word("background_kind") is { Length: > 0 } kind ? Enum.Parse<BackgroundKind>(kind) : BackgroudKind;
        SceneCategoryTags = [.. Texts("scene_tags").Select(Enum.Parse<SceneCategoryTagDefines>)];
        IsLoadFromAssetBundle = Flag("is_load_from_asset_bundle");
        AssetBundleLabel = Word("asset_bundle_label");
        UserDataNames = Texts("user_data");
        BGMID = Find("bgm_id", out JsonElement music) ? music.GetInt32() : BGMID;
        BGMCueName = Word("bgm_cue_name");
        SoundCueSheet = Texts("sound_cue_sheet");
        UseAssetBundles = [.. Texts("use_assetbundles").Select(folder => Key128.Parse(BundleLabel.Of(folder)))];
        if (Find("animator", out JsonElement animator))
            Animations = (State("open"), State("wait"), State("close"));
        WorksBehind = Flag("works_behind");
        foreach (JsonProperty field in entry.EnumerateObject())
            if (!read.Contains(field.Name))
                throw new ArgumentException($"nobody reads {field.Name}");

        bool Find(string name, out JsonElement value)
        {
            read.Add(name);
            return entry.TryGetProperty(name, out value);
        }
        bool Flag(string name) => Find(name, out JsonElement value) && value.GetBoolean();
        string Word(string name) => Find(name, out JsonElement value) ? value.GetString()! : "";
        string[] Texts(string name) => Find(name, out JsonElement list) ? [.. list.EnumerateArray().Select(e => e.GetString()!)] : [];
        SceneID[] Scenes(string name) => [.. Texts(name).Select(Enum.Parse<SceneID>)];
        string State(string name) => animator.TryGetProperty(name, out JsonElement value) ? value.GetString()! : "";
    }
}
