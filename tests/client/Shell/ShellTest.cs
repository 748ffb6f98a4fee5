using System.Runtime.CompilerServices;
using System.Text;
using System.Text.RegularExpressions;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Shell;

/// <summary>The real scene manager with empty scenes: every entry of the scene table is there, with its classes but without
/// content.</summary>
public abstract class ShellTest : ClientTest
{
    protected ShellTest()
    {
        App.AddComponentAssembly(typeof(SceneObject).Assembly);
        DataAsset.ReleaseAll();
        ErrorTransition.Reset();
        // Without the tables that scenes ask the server for: there is none here.
        string table = Regex.Replace(File.ReadAllText(PathOf("content/scenes/scenes.json")), ", \"user_data\": \\[[^\\]]*\\]", "");
        App.Assets.Put(SceneTable.PATH, new TextAsset(Encoding.UTF8.GetBytes(Edit(table))));
        foreach (SceneID id in SceneStock.SCENE_IDS)
            PutScene(id);
    }

    /// <summary>For tests of what no scene of the game asks for.</summary>
    protected virtual string Edit(string table) => table;

    internal static string PathOf(string path, [CallerFilePath] string here = "") =>
        Path.Combine(Path.GetDirectoryName(here)!, "../../..", path);

    /// <summary>Starts with the boot scene and runs until nothing moves any more.</summary>
    protected void Start()
    {
        App.Scenes.LoadAsync(nameof(SceneID.Boot));
        FramesUntil(() => SceneStock.Contains(SceneID.Boot));
        Settle();
    }

    protected void Settle()
    {
        for (int quiet = 0, frames = 0; quiet < 3; frames++)
        {
            App.RunFrame();
            bool is_busy = SceneStock.IsLoadingScene || SceneStock.IsClosingScene || SceneStock.Contains(SceneID.FaderScene);
            quiet = is_busy ? 0 : quiet + 1;
            Assert.True(frames < 600, $"scenes don't come to rest: {string.Join(' ', Loaded())}");
        }
    }

    protected static SceneObject Scene(SceneID id) =>
        SceneStock.GetSceneObject(id) ?? throw new InvalidOperationException($"{id} is not loaded");

    protected static SceneObject Active => SceneStock.GetActiveSceneObject()!;

    protected static int[] Loaded() => [.. SceneStock.SCENE_IDS.Where(SceneStock.Contains).Select(id => (int)id)];

    /// <summary>Classes of a scene besides those that every one has.</summary>
    protected virtual IEnumerable<ComponentData> ComponentsOf(SceneID id)
    {
        switch (id)
        {
            case SceneID.Resident:
                yield return new ComponentData { Type = nameof(ExceptionBoardHolder) };
                yield return new ComponentData { Type = nameof(AndroidPluginBridge) };
                break;
            case SceneID.FaderScene:
                yield return new ComponentData { Type = nameof(Image) };
                yield return new ComponentData { Type = nameof(FaderScene) }.With("m_fade_image", new NodeRef(0));
                yield return new ComponentData { Type = nameof(TransitPointScene) }.With("m_needs_wait_closing_prev_scene", true);
                break;
            case SceneID.EntranceScene:
                yield return new ComponentData { Type = nameof(TransitPointScene) };
                break;
        }
    }

    protected void PutScene(SceneID id)
    {
        var root = new NodeData
        {
            Name = id.ToString(),
            Tag = SceneObject.TAG,
            Rect = new RectData(),
        };
        root.Add(nameof(Canvas));
        root.Add(nameof(SceneObject));
        root.Add(nameof(ArgumentRecorder));
        root.Components.AddRange(ComponentsOf(id));
        App.Assets.Put("Scenes/" + id, NodeTemplate.Build(root, new AssetSource(App.Assets, pack: null, path: "")));
    }
}

/// <summary>Notes with which arguments its scene was last initialised.</summary>
[SceneBehaviour]
public sealed class ArgumentRecorder : Component
{
    public object?[]? Arguments { get; private set; }

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args) => Arguments = args;
}
