/*
 * Explores the scene flow as a graph whose states are the expected stack plus the loaded scenes.
 * The test repeatedly asks NextMove for a step, lets Go perform it and update m_stack, and has
 * Check compare the stack with SceneStock. Moves lists what can be done in a state when it is
 * first met, and m_known remembers where each step led, so that the walk can find its way back to
 * states with untried moves.
 */
namespace Tavrin.Tests.Client.Shell;

/// <summary>
/// Walks over the ways between screens that SceneWays.json lists, also with overlays on overlays, and looks after each step for
/// what should not be: something left behind, a companion missing, two footers, a wrong draw order, lost arguments.
/// </summary>
public sealed class SceneWalkTests : ShellTest
{
    /// <summary>
    /// The first bounds the walk if the graph is larger than that; the second keeps overlays from
    /// piling up without end.
    /// </summary>
    private const int MOST_STEPS = 12000,
        HIGHEST_STACK = 3;
    /// <summary>
    /// Kinds in s_over may lie above a screen and are part of the stack. Kinds in s_beside come
    /// along by themselves and are left out of it.
    /// </summary>
    private static readonly string[] s_over = ["page", "dialog", "overlay", "cutin", "hud"],
        s_beside = ["companion", "child", "header", "resident"];

    private sealed record Move(string How, SceneID Target);

    /// <summary>
    /// Moves not yet taken, by state name. An empty queue means that the state is used up, a
    /// missing one that it was never visited.
    /// </summary>
    private readonly Dictionary<string, Queue<Move>> m_untried = [];
    private readonly Dictionary<string, List<(Move move, string to)>> m_known = [];
    private SceneRobot m_robot = null!;
    /// <summary>
    /// What should stand, from the lowest to the top scene. It is kept by Go alone and not read
    /// from the stock, otherwise Check would compare the stock with itself.
    /// </summary>
    private List<SceneID> m_stack = [];

    [Fact]
    public void Nothing_is_left_behind_on_any_way()
    {
        m_robot = new SceneRobot();
        Start();
        m_robot.Attach();
        Scene(SceneID.Boot).ChangeScene(SceneID.Pitbox);
        Settle();
        m_stack = [SceneID.Pitbox];
        int steps = 0;
        // Ends when no untried move can be reached or when the steps are used up.
        for (; steps < MOST_STEPS && NextMove() is { } move; steps++)
        {
            string from = StateName();
            Go(move);
            Check($"{from} {move.How} {(int)move.Target}");
            if (!m_known.TryGetValue(from, out List<(Move move, string to)>? ways))
                m_known[from] = ways = [];
            // A step walked again is noted again, which does no harm because the search skips
            // states it has seen.
            ways.Add((move, StateName()));
        }
        TestContext.Current.SendDiagnosticMessage($"{steps} steps, {m_untried.Count} states");
        // Guards against a walk that passes only because it found hardly any ways.
        Assert.True(m_untried.Count > 100);
    }

    /// <summary>
    /// With stack 3, 7 and loaded 1, 3, 7 the name is "3+7 1 3 7". The loaded scenes belong to it,
    /// since the same stack with other companions may offer other ways.
    /// </summary>
    private string StateName() => string.Join('+', m_stack.Select(id => (int)id)) + " " + string.Join(' ', Loaded());

    /// <summary>An untried move of this state, else one towards the nearest state that has some.</summary>
    private Move? NextMove()
    {
        string here = StateName();
        // The queue takes all moves at once, while the state they are read from is the current
        // one.
        if (!m_untried.TryGetValue(here, out Queue<Move>? untried))
            m_untried[here] = untried = new Queue<Move>(Moves());
        if (untried.TryDequeue(out Move? move))
            return move;
        // A search in breadth over the known steps. Each entry carries the first step of its path,
        // because only that one is walked now; the next call searches again from the new state.
        var seen = new HashSet<string> { here };
        var queue = new Queue<(string state, Move first)>();
        foreach ((Move first, string to) in m_known.GetValueOrDefault(here, []))
            queue.Enqueue((to, first));
        while (queue.TryDequeue(out (string state, Move first) next))
        {
            if (!seen.Add(next.state))
                continue;
            if (!m_untried.TryGetValue(next.state, out Queue<Move>? there) || there.Count > 0)
                return next.first;
            foreach ((_, string to) in m_known.GetValueOrDefault(next.state, []))
                queue.Enqueue((to, next.first));
        }
        // Nothing untried can be reached from here.
        return null;
    }

    private IEnumerable<Move> Moves()
    {
        SceneID top = m_stack[^1];
        if (m_stack.Count > 1)
            yield return new Move("close", top);
        if (m_stack.Count > 1 && top == SceneID.UgcCreateStation)
            yield break; // over a screen it leads nowhere
        foreach (SceneID id in SceneStock.SCENE_IDS)
        {
            // Leaves out scenes that stand already and kinds that nobody walks to; unlisted scenes
            // count as unused.
            if (m_stack.Contains(id) || m_robot[id].Kind is "system" or "transit" or "unused" || s_beside.Contains(m_robot[id].Kind))
                continue;
            // Links lead from the footer of any screen and from banners; home stands for where a road ends.
            bool has_links =
                top == SceneID.TopBanner || m_stack.Count == 1 && (SceneStock.Contains(SceneID.Footer) || id == SceneID.Pitbox);
            // Without links only an opener that names the top scene counts. An open at full height
            // matches no case and is dropped.
            switch (m_robot.HowToOpen(id, top, by_name: !has_links))
            {
                case "open" when m_stack.Count < HIGHEST_STACK:
                    yield return new Move("open", id);
                    break;
                case "change":
                    yield return new Move("change", id);
                    break;
                case "fade":
                    yield return new Move("fade", id);
                    break;
            }
        }
    }

    /// <summary>
    /// Performs the step on the client, then repeats its expected effect on m_stack, and finally
    /// checks that the target got its arguments.
    /// </summary>
    private void Go(Move move)
    {
        SceneID top = m_stack[^1];
        // The move itself is the argument. Records are equal by value, so the check below compares
        // references to prove that this very object arrived.
        object?[] args = [move];
        switch (move.How)
        {
            case "close":
                Scene(top).CloseSelfScene();
                break;
            case "open":
                Scene(top).OpenScene(move.Target, args);
                break;
            case "change":
                // The player's card closes the station below it before it leads to another one.
                if (top == SceneID.ProfileCard)
                    foreach (SceneID id in m_stack.Where(id => (TagsOf(id) & TagsOf(move.Target)) != 0))
                        Scene(id).CloseSelfScene();
                Scene(top).ChangeScene(move.Target, args);
                break;
            case "fade":
                Scene(top).FadeScene(move.Target, args);
                break;
        }
        Settle();
        // A close, change or fade takes the top scene away; an open leaves it.
        if (move.How != "open")
            m_stack.RemoveAt(m_stack.Count - 1);
        if (move.How == "close")
            return;
        // What stays below a change belongs to the new scene's group.
        if (move.How != "open")
        {
            SceneCategoryTagDefines tags = TagsOf(move.Target);
            // Scenes below survive only if they share a tag with the target: tags A and B against
            // B stay, A against B goes. From ProfileCard nothing stays, since those sharing a tag
            // were closed above.
            m_stack.RemoveAll(id => (TagsOf(id) & tags) == 0 || top == SceneID.ProfileCard);
        }
        m_stack.Add(move.Target);
        Assert.True(
            Scene(move.Target).GetComponent<ArgumentRecorder>()!.Arguments is [Move given] && ReferenceEquals(given, move),
            $"{top} {move.How} {move.Target}: arguments are lost"
        );
    }

    /// <summary>
    /// Joins the tags into one set of bits. A scene without tags gives 0 and so shares none with
    /// any other.
    /// </summary>
    private static SceneCategoryTagDefines TagsOf(SceneID id) =>
        (SceneStock.GetSceneManifest(id)!.SceneCategoryTags ?? []).Aggregate((SceneCategoryTagDefines)0, (all, tag) => all | tag);

    private void Check(string step)
    {
        // Everything that stands and isn't a mere companion must be in the stack, so an unlisted
        // scene left behind is noticed too.
        SceneID[] standing = [.. SceneStock.SCENE_IDS.Where(id => SceneStock.Contains(id) && !s_beside.Contains(m_robot[id].Kind))];
        Assert.True(
            standing.Order().SequenceEqual(m_stack.Order()),
            $"{step}: stands {string.Join(' ', standing)}, wanted {string.Join(' ', m_stack)}"
        );
        Assert.Equal(m_stack[^1], Active.SceneID);
        // Exactly one scene of the stack may be a real screen; none at all fails as well.
        Assert.True(
            m_stack.Count(id => !s_over.Contains(m_robot[id].Kind)) == 1,
            $"{step}: more than one screen: {string.Join(' ', m_stack)}"
        );
        Assert.False(SceneStock.Contains(SceneID.Footer) && SceneStock.Contains(SceneID.UgcFooter), $"{step}: two footers");
        // Companions are demanded for each scene of the stack, also for those covered by others.
        foreach (SceneID id in m_stack)
        {
            foreach (
                SceneID companion in SceneStock
                    .GetSceneManifest(id)!
                    .UseScenesWithTagDefine.Concat(SceneStock.GetSceneManifest(id)!.UseScenesDefine)
            )
                Assert.True(SceneStock.Contains(companion), $"{step}: {companion} of {id} is missing");
        }
        // Only the relations of the top scene are checked, and only where both sides stand.
        foreach ((SceneID front, SceneID below) in m_robot[m_stack[^1]].FrontOf)
            if (SceneStock.GetSceneObject(front) is { } a && SceneStock.GetSceneObject(below) is { } b)
                Assert.True(
                    a.CanvasSortingOrder > b.CanvasSortingOrder,
                    $"{step}: {front} ({a.CanvasSortingOrder}) lies behind {below} ({b.CanvasSortingOrder})"
                );
    }
}
