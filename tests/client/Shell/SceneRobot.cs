/*
 * Stands in for the screens' own code, driven by SceneWays.json. The constructor reads the file
 * into two dictionaries by scene; Attach then listens for each scene that ends its initialization
 * and lets SetUp close and add its companions. Since companions may load later, Order runs once at
 * the end of SetUp and again as each pending load ends. The tests also ask HowToOpen and the
 * indexer which ways exist.
 */
using System.Text.Json;

namespace Tavrin.Tests.Client.Shell;

/// <summary>Does what the code of the screens does once they stand, as SceneWays.json tells it: adds, closes, draw order.</summary>
internal sealed class SceneRobot
{
    /// <summary>
    /// From names the openers; FromAny marks a link that works from other scenes too.
    /// </summary>
    public sealed record Opener(string How, SceneID[] From, bool FromAny);

    /// <summary>
    /// InsteadOf names the addition that this one replaces when its own scene already stands.
    /// </summary>
    private sealed record Addition(SceneID Scene, string How, bool OnlyWhenAbsent, SceneID? InsteadOf);

    public sealed class Entry
    {
        public string Kind = "";
        public Opener[] Openers = [];
        public SceneID[] Closes = [];
        public (SceneID scene, SceneID below)[] FrontOf = [];
    }

    /// <summary>
    /// Shared by all unlisted scenes, so it must not be changed.
    /// </summary>
    private static readonly Entry s_unlisted = new() { Kind = "unused" };
    private readonly Dictionary<SceneID, Entry> m_entries = [];
    private readonly Dictionary<SceneID, Addition[]> m_adds = [];

    public SceneRobot()
    {
        using var document = JsonDocument.Parse(File.ReadAllText(ShellTest.PathOf("tests/client/Shell/SceneWays.json")));
        foreach (JsonElement scene in document.RootElement.EnumerateArray())
        {
            SceneID id = Id(scene, "scene");
            m_entries[id] = new Entry
            {
                Kind = scene.GetProperty("kind").GetString()!,
                Openers =
                [
                    .. List(scene, "opened_by").Select(o => new Opener(o.GetProperty("how").GetString()!, Ids(o, "from"), Flag(o, "any"))),
                ],
                Closes = Ids(scene, "closes"),
                FrontOf = [.. List(scene, "front_of").Select(o => (Id(o, "scene"), Id(o, "in_front_of")))],
            };
            m_adds[id] =
            [
                .. List(scene, "adds")
                    .Select(a => new Addition(
                        Id(a, "scene"),
                        a.GetProperty("how").GetString()!,
                        Flag(a, "only_when_absent"),
                        a.TryGetProperty("instead_of", out _) ? Id(a, "instead_of") : null
                    )),
            ];
        }

        // A list that is absent reads as empty and a flag that is absent as false, so the file may
        // omit them. A scene name that the enum doesn't know throws.
        static IEnumerable<JsonElement> List(JsonElement e, string name) =>
            e.TryGetProperty(name, out JsonElement list) ? list.EnumerateArray() : [];
        static SceneID Id(JsonElement e, string name) => Enum.Parse<SceneID>(e.GetProperty(name).GetString()!);
        static SceneID[] Ids(JsonElement e, string name) => [.. List(e, name).Select(i => Enum.Parse<SceneID>(i.GetString()!))];
        static bool Flag(JsonElement e, string name) => e.TryGetProperty(name, out JsonElement flag) && flag.GetBoolean();
    }

    /// <summary>A scene that isn't listed is passed by.</summary>
    public Entry this[SceneID id] => m_entries.GetValueOrDefault(id, s_unlisted);

    public void Attach() =>
        SceneStock.OnInitializeEnd.AddListener(scene =>
        {
            SetUp(scene);
        });

    /// <summary>
    /// Reads both dictionaries directly, so a scene that is set up without being listed throws,
    /// unlike in the indexer.
    /// </summary>
    private void SetUp(SceneObject scene)
    {
        // Two screens stand under either footer and keep the one that is there.
        Addition[] adds = m_adds[scene.SceneID];
        Addition? variant = Array.Find(adds, a => a.InsteadOf is not null);
        // Say X is listed instead of Y. If X stands, X is used, Y is skipped and nothing is
        // closed. If X doesn't stand, the closes are done, X is skipped and Y is added.
        bool takes_variant = variant is not null && SceneStock.Contains(variant.Scene);
        // Closing comes before adding, so that a companion on both lists is not closed after it
        // was asked for.
        if (!takes_variant)
            foreach (SceneID closed in m_entries[scene.SceneID].Closes)
                scene.CloseSceneWithTag(closed);
        foreach (Addition addition in adds)
        {
            if (addition.InsteadOf is not null && !takes_variant || takes_variant && addition.Scene == variant!.InsteadOf)
                continue;
            if (addition.OnlyWhenAbsent && SceneStock.Contains(addition.Scene))
                continue;
            SceneRequest request = addition.How == "add" ? scene.AddScene(addition.Scene) : scene.AddSceneWithTag(addition.Scene);
            // A request that is already done gets no listener; the call after the loop covers it.
            if (!request.isDone)
                request.OnLoadEnd.AddListener(_ => Order(scene, addition.Scene));
        }
        // With null every relation is tried, for the companions that stand by now.
        Order(scene, loaded: null);
    }

    /// <summary>A relation is set when the companion that it speaks of stands.</summary>
    private void Order(SceneObject scene, SceneID? loaded)
    {
        // After a load only the pairs that contain the loaded scene are looked at. A pair with one
        // side still absent is skipped and gets its turn when that side has loaded.
        foreach ((SceneID id, SceneID below) in m_entries[scene.SceneID].FrontOf)
            if (
                (loaded is null || id == loaded || below == loaded)
                && SceneStock.Contains(below)
                && SceneStock.GetSceneObject(id) is { } front
            )
                front.IsFrontOf = below;
    }

    /// <summary>How a scene is opened from another one: named as its opener, or else by links from anywhere. None when it isn't.</summary>
    public string? HowToOpen(SceneID id, SceneID from, bool by_name = false) =>
        (
            Array.Find(m_entries[id].Openers, o => o.From.Contains(from))
            ?? (by_name ? null : Array.Find(m_entries[id].Openers, o => o.FromAny))
        )?.How;
}
