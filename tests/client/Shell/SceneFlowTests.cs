/*
 * Plays the roads written in SceneFlows.txt, one test case per line. A line is a name, a colon and
 * stations parted by arrows, which Parse turns into stacks and companions. For each pair of
 * neighbours Go picks the call that leads from one to the other, SceneRobot adds what the screens
 * themselves would add, and the loaded scenes are compared with the station.
 */
namespace Tavrin.Tests.Client.Shell;

/// <summary>
/// Roads of a player on the real manager: after each step exactly the named scenes must be loaded. Before the bracket stand the
/// active scenes, "+" lies over; in it companions and children; M is header, mat and footer.
/// </summary>
public sealed class SceneFlowTests : ShellTest
{
    /// <summary>
    /// Stack runs from the lowest scene to the top one and must not be empty.
    /// </summary>
    private sealed record Station(SceneID[] Stack, SceneID[] Others)
    {
        public SceneID Top => Stack[^1];
        /// <summary>
        /// The resident scene is added here because the lines needn't name it; doubles are dropped
        /// and the numbers sorted, to compare with Loaded.
        /// </summary>
        public IEnumerable<int> All => Stack.Concat(Others).Append(SceneID.Resident).Select(id => (int)id).Distinct().Order();
    }

    /// <summary>
    /// Only the names become test data; the test reads its line again by name. A filled line
    /// without a colon throws here.
    /// </summary>
    public static TheoryData<string> Flows =>
        [
            .. File.ReadAllLines(PathOf("tests/client/Shell/SceneFlows.txt"))
                .Where(line => line.Length > 0)
                .Select(line => line[..line.IndexOf(':')]),
        ];

    [Theory, MemberData(nameof(Flows))]
    public void Scenes_loaded_after_each_step(string flow)
    {
        // The colon belongs to the search, so that a name which begins another name doesn't find
        // the wrong line.
        string line = File.ReadAllLines(PathOf("tests/client/Shell/SceneFlows.txt"))
            .First(l => l.StartsWith(flow + ":", StringComparison.Ordinal));
        Station[] stations = [.. line[(flow.Length + 1)..].Split('→').Select(Parse)];
        var robot = new SceneRobot();
        Start();
        // The robot listens from here on, so it arranges only scenes that finish their
        // initialization after the start.
        robot.Attach();
        if (stations[0].Top != SceneID.Boot)
        {
            Scene(SceneID.Boot).ChangeScene(stations[0].Top);
            Settle();
        }
        Assert.Equal(stations[0].All, Loaded());
        for (int i = 1; i < stations.Length; i++)
        {
            // The station after next is passed along for the entrance; at the end of the road it
            // is 0.
            Go(robot, stations[i - 1], stations[i], i + 1 < stations.Length ? stations[i + 1].Top : 0);
            Settle();
            Assert.True(
                stations[i].All.SequenceEqual(Loaded()),
                $"step {i}, {Name(stations[i - 1])} → {Name(stations[i])}: loaded are {string.Join(' ', Loaded())}, wanted {string.Join(' ', stations[i].All)}"
            );
            Assert.Equal(stations[i].Top, Active.SceneID);
        }
    }

    private static string Name(Station station) => string.Join('+', station.Stack.Select(id => (int)id));

    /// <summary>
    /// For example "3+7 (M 12)" gives the stack 3, 7 and the others 10, 26, 40, 12. Without a
    /// bracket there are no others.
    /// </summary>
    private static Station Parse(string text)
    {
        string[] parts = text.Trim().TrimEnd(')').Split('(');
        return new Station(Ids(parts[0].Split('+')), parts.Length == 1 ? [] : Ids(parts[1].Replace("M", "10 26 40").Split(' ')));
        static SceneID[] Ids(string[] numbers) => [.. numbers.Where(n => n.Trim().Length > 0).Select(n => (SceneID)int.Parse(n))];
    }

    /// <summary>
    /// Derives the player's step from the difference of two stations. An equal stack means that
    /// only companions come or go, a longer one opens its top, and one made wholly of scenes that
    /// already stand closes the rest. From Race to Title an error is posted; what remains is a
    /// change or fade. The order matters, because an equal stack would also pass the test for
    /// closing.
    /// </summary>
    private void Go(SceneRobot robot, Station from, Station to, SceneID after)
    {
        // The entrance is on the way to somewhere and must know where.
        object?[] args = to.Top == SceneID.EntranceScene ? [null, after, null] : [];
        SceneObject top = Scene(from.Top);
        if (to.Stack.SequenceEqual(from.Stack))
        {
            foreach (SceneID id in to.Others.Except(from.Others))
                top.AddSceneWithTag(id);
            foreach (SceneID id in from.Others.Except(to.Others))
                top.CloseSceneWithTag(id);
        }
        else if (to.Stack.Length > from.Stack.Length)
            top.OpenScene(to.Top, args);
        else if (to.Stack.All(from.Stack.Contains))
            foreach (SceneID id in from.Stack.Except(to.Stack))
                Scene(id).CloseSelfScene();
        else if (to.Top == SceneID.Title && from.Stack[0] == SceneID.Race)
            ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.UnknownError);
        else
        {
            // The keys of automatic repeat come along from the screen before.
            if (to.Others.Contains(SceneID.RaceSelectAutoPlay) && !from.Others.Contains(SceneID.RaceSelectAutoPlay))
            {
                // The added scene must stand before the change begins, hence the wait.
                top.AddSceneWithTag(SceneID.RaceSelectAutoPlay);
                Settle();
            }
            // Some screens change while a display of theirs lies over them.
            SceneID sender = from.Stack.LastOrDefault(id => robot.HowToOpen(to.Top, id, by_name: true) is not null, from.Top);
            if (robot.HowToOpen(to.Top, sender) == "fade")
                Scene(sender).FadeScene(to.Top, args);
            else
                Scene(sender).ChangeScene(to.Top, args);
        }
    }
}
