using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Game.Driving;

/// <summary>What a <see cref="Wanderer"/> sees: what he could press, and whether anything is new since he came to this screen.</summary>
public sealed class Sight
{
    private const float KEY_SHARE = 0.25f;
    private const int LONGEST_TEXT = 24;
    private static readonly SceneID[] s_not_screens = [SceneID.FaderScene, SceneID.Resident];
    private readonly List<(GameObject target, Vector2 at)> m_found = [];
    private readonly HashSet<int> m_seen = [];
    private readonly List<Label> m_labels = [];
    private App m_app = null!;
    private double m_answered_at,
        m_news_at;
    private string m_screen = "";

    public List<(string name, Vector2 at)> Pressable { get; } = [];

    /// <summary>Tells one look of the screen from another; the same when he comes back to it.</summary>
    public int Fingerprint { get; private set; }

    /// <summary>The game waits for something and takes no touches.</summary>
    public bool IsCovered { get; private set; }
    public int TriesWithoutNews { get; private set; }
    public double SecondsWithoutAnswer => m_app.Clock.UnscaledTime - m_answered_at;
    public double SecondsWithoutNews => m_app.Clock.UnscaledTime - m_news_at;

    public void Begin(App app)
    {
        m_app = app;
        m_answered_at = m_news_at = 0;
        m_screen = "";
        m_seen.Clear();
    }

    public void Tried() => TriesWithoutNews++;

    public void Look()
    {
        m_found.Clear();
        Pressable.Clear();
        m_app.Interface.FindPressable(m_found);
        string screen = string.Join('+', SceneStock.SCENE_IDS.Where(SceneStock.Contains).Except(s_not_screens));
        foreach ((GameObject target, Vector2 at) in m_found)
            if (target.GetComponent<TouchCover>() is null && target.GetComponent<Selectable>() is not { CanBePressed: false })
                Pressable.Add((NameOf(target), at));
        IsCovered = Pressable.Count == 0 && TouchCover.Instance is { IsLocked: true };
        double now = m_app.Clock.UnscaledTime;
        if (screen != m_screen)
        {
            m_screen = screen;
            m_seen.Clear();
        }
        bool has_news = m_seen.Add(Fingerprint = Print());
        if (has_news)
        {
            m_news_at = now;
            TriesWithoutNews = 0;
        }
        if (has_news || !IsCovered && Pressable.Count > 0)
            m_answered_at = now;
    }

    /// <summary>Where a script may watch for a finger although nothing there can be pressed: whatever isn't a background.</summary>
    public List<Vector2> Watched()
    {
        m_found.Clear();
        m_app.Interface.FindTouchable(m_found);
        float largest = m_app.Window.Width * m_app.Window.Height * KEY_SHARE;
        return
        [
            .. m_found
                .Where(f =>
                    f.target.RectTransform is { } node
                    && m_app.Interface.ScreenPlace(node) is var place
                    && place.Width * place.Height < largest
                )
                .Select(static f => f.at),
        ];
    }

    /// <summary>Rows of a list share their name: one of them is as good as another.</summary>
    private static string NameOf(GameObject target)
    {
        string scene = target.Scene.Name,
            path = target.Name;
        for (Transform? at = target.Transform.Parent; at?.Parent is not null && path.Length < 80; at = at.Parent)
            path = at.Name + "/" + path;
        string text = target.GetComponentInChildren<Label>()?.ShownText ?? "";
        return $"{scene}: {path} '{string.Concat(text.Where(static c => !char.IsDigit(c)).Take(LONGEST_TEXT)).ReplaceLineEndings(" ")}'";
    }

    /// <summary>The texts on the screen without their digits (clocks run by themselves), and what can be pressed.</summary>
    private int Print()
    {
        var hash = new HashCode();
        foreach ((string name, _) in Pressable)
            hash.Add(name);
        m_app.Interface.FindLabels(m_labels);
        foreach (Label label in m_labels)
        foreach (char c in label.ShownText)
            if (!char.IsDigit(c))
                hash.Add(c);
        m_labels.Clear();
        return hash.ToHashCode();
    }
}
