/*
 * Parses the JSON array of scenes once and keeps each manifest in an array indexed by its scene
 * number. Load hands out the table stored among the assets, or builds it from the text asset and
 * stores it there, while the constructor turns a bad entry into an error that names its source
 * line.
 */
using System.Text.Json;

namespace Tavrin.Client.Shell;

/// <summary>All manifests by scene id, read once from the compiled scene table.</summary>
public sealed class SceneTable : EngineObject
{
    public const string PATH = "Scene/SceneTable",
        SOURCE = "content/scenes/scenes.json";

    /// <summary>
    /// A slot stays null when no entry carries that number; a repeated number overwrites the
    /// earlier entry.
    /// </summary>
    private readonly SceneManifest?[] m_manifests = new SceneManifest?[SceneObject.SCENE_ID_COUNT];

    public SceneTable(string json)
    {
        Name = nameof(SceneTable);
        using var document = JsonDocument.Parse(json);
        foreach (JsonElement entry in document.RootElement.EnumerateArray())
        {
            try
            {
                var manifest = new SceneManifest(entry);
                m_manifests[manifest.SceneIndex] = manifest;
            }
            catch (ArgumentException problem)
            {
                int line = json.AsSpan(0, json.IndexOf(entry.GetRawText(), StringComparison.Ordinal)).Count('\n') + 1;
                throw new InvalidDataException($"{SOURCE}:{line}: {problem.Message}");
            }
        }
    }

    /// <summary>The table of the running game.</summary>
    public static SceneTable Load()
    {
        AssetStore assets = App.Current.Assets;
        if (assets.TryLoad<SceneTable>(PATH + ".read") is { } known)
            return known;
        if (assets.Load<TextAsset>(PATH) is not { } text)
            throw new FileNotFoundException($"the scene table '{PATH}' is missing; build the content first");
        var table = new SceneTable(text.Text);
        assets.Put(PATH + ".read", table);
        return table;
    }

    /// <summary>
    /// The uint casts turn negative ids into huge numbers, so one comparison rejects both ends.
    /// </summary>
    public SceneManifest? this[SceneID id] => (uint)id < (uint)m_manifests.Length ? m_manifests[(int)id] : null;

    /// <summary>Name under which the scene was built; none for a number without a scene.</summary>
    public static string? GetBuildName(SceneID id) => Enum.IsDefined(id) ? id.ToString() : null;
}
