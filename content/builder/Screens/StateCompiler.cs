/*
 * Builds an AnimatorController from the state rows of an element. Compile groups the rows by
 * layer; State turns the first row of each name into a clip, with curves from the MotionBook and
 * an event from Calls, while Ways turns the rows into transitions. All rows share one parameter
 * table, which Ways fills and Compile reads at the end. Mistakes in names are reported with the
 * row's file and line, and the work goes on.
 */
using System.Globalization;
using Tavrin.Engine;

namespace Tavrin.Content.Screens;

/// <summary>Turns the states of a node into a controller with its clips.</summary>
internal sealed class StateCompiler(PieceBuild build, MotionBook motions)
{
    /// <summary>Rows after these come in together.</summary>
    private const int LargestCascade = 8;

    public AnimatorController Compile(Element owner, NodeData node)
    {
        // Sorted by ordinal name, so the order of the rows doesn't change the order of the
        // parameters.
        var parameters = new SortedDictionary<string, AnimatorParameter>(StringComparer.Ordinal);
        var layers = new List<AnimatorLayer>();
        foreach (
            IGrouping<int, Element> layer in owner
                .States.GroupBy(s => s.Has("layer") ? int.Parse(s["layer"], CultureInfo.InvariantCulture) : 0)
                .OrderBy(g => g.Key)
        )
        {
            // Keys come in rising order, and gaps get empty layers, so that a layer's index equals
            // its number: rows in 0 and 2 also make an empty "Layer 1".
            while (layers.Count <= layer.Key)
                layers.Add(new AnimatorLayer { Name = "Layer " + layers.Count });
            var names = layer.Select(s => s["name"]).ToHashSet();
            // A repeated name is a further way into the same state, not a second state. Its "play"
            // would be lost, hence the report.
            foreach (Element again in layer.GroupBy(s => s["name"]).SelectMany(same => same.Skip(1)).Where(s => s.Has("play")))
                Report(again, $"'{again["name"]}' is already there: only its first row can play something");
            layers[layer.Key].States = [.. layer.DistinctBy(s => s["name"]).Select(s => State(s, node))];
            // Takes all rows, repeated ones too. Ways runs only while it is enumerated, so
            // spreading it here fills the parameters before the controller reads them.
            layers[layer.Key].Transitions = [.. layer.SelectMany(s => Ways(s, names, parameters))];
        }
        return new AnimatorController
        {
            Name = node.Name,
            Layers = [.. layers],
            Parameters = [.. parameters.Values],
        };
    }

    /// <summary>
    /// The clip lasts as long as the longest of its motions, unless the row gives a length.
    /// </summary>
    private AnimatorState State(Element state, NodeData node)
    {
        var curves = new List<AnimationCurve>();
        float length = 0;
        foreach (string part in state["play"].Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            // "icon:pop" plays pop on the node icon. Without a colon the index is -1, so the
            // target is empty and the recipe is the whole part.
            int colon = part.IndexOf(':');
            string target = colon < 0 ? "" : part[..colon],
                recipe = part[(colon + 1)..];
            if (!motions.Exists(recipe))
            {
                Report(state, $"there is no motion '{recipe}'");
                continue;
            }
            NodeData? moved = target.Length == 0 ? node : Find(node, target);
            if (moved is null)
            {
                Report(state, $"there is no node '{target}' below this one");
                continue;
            }
            float stagger = motions.Stagger(recipe);
            // With a stagger the motion goes to the children instead of the node, each starting
            // later than the one before. At 0.05 the fourth child starts at 0.15, and the ninth
            // and all after it at 0.4.
            if (stagger <= 0 || moved.Children.Count == 0)
                length = Math.Max(length, motions.Add(recipe, target.Length > 0 ? moved.Name : "", 0, curves));
            else
                for (int i = 0; i < moved.Children.Count; i++)
                    length = Math.Max(
                        length,
                        motions.Add(
                            recipe,
                            (target.Length > 0 ? moved.Name + "/" : "") + moved.Children[i].Name,
                            Math.Min(i, LargestCascade) * stagger,
                            curves
                        )
                    );
        }
        // Replaces the measured length even when it is shorter. It has to come before Calls, which
        // puts an event without a time at the end.
        if (state.Has("length"))
            length = Places.Number(state["length"]);
        bool loops = state.Is("loop");
        var clip = new AnimationClip
        {
            Name = state["name"],
            Length = length,
            IsLooping = loops,
            Curves = [.. curves],
            Events = Calls(state, length),
        };
        return new AnimatorState
        {
            Name = state["name"],
            Clip = clip,
            Length = length,
            IsLooping = loops,
            Speed = state.Is("held") ? 0 : 1, // code moves it
        };
    }

    /// <summary>
    /// "0.2 Open(3)" calls Open with 3 at 0.2; "Open" alone is called without an argument when the
    /// clip ends.
    /// </summary>
    private static AnimationEvent[] Calls(Element state, float length)
    {
        string call = state["call"];
        if (call.Length == 0)
            return [];
        int blank = call.IndexOf(' ');
        float time = length;
        if (blank > 0 && Places.IsNumber(call[..blank]))
        {
            time = Places.Number(call[..blank]);
            call = call[(blank + 1)..];
        }
        int bracket = call.IndexOf('(');
        object? argument = null;
        if (bracket > 0)
        {
            string text = call[(bracket + 1)..].TrimEnd(')');
            // Whole numbers are tried first so that "3" stays an int; what is no number at all is
            // passed on as text.
            argument =
                int.TryParse(text, CultureInfo.InvariantCulture, out int whole) ? whole
                : Places.IsNumber(text) ? Places.Number(text)
                : text;
            call = call[..bracket];
        }
        return
        [
            new AnimationEvent
            {
                Time = time,
                Method = call,
                Argument = argument,
            },
        ];
    }

    private IEnumerable<AnimatorTransition> Ways(
        Element state,
        HashSet<string> names,
        SortedDictionary<string, AnimatorParameter> parameters
    )
    {
        string when = state["when"],
            from = state["from"];
        // Only reported: the transition is still made, with the name as it stands.
        if (from.Length > 0 && !names.Contains(from))
            Report(state, $"there is no state '{from}' in this layer");
        if (when.Length == 0 && from.Length == 0)
            yield break;
        // With "from" alone the state follows when the other one has ended, without a condition.
        if (when.Length == 0)
        {
            yield return new AnimatorTransition
            {
                From = from,
                To = state["name"],
                AtEnd = true,
            };
            yield break;
        }
        var condition = new AnimatorCondition();
        // Three forms: "page=2" asks for the Int 2, "!open" for the Bool at 0 and "open" for the
        // Bool at 1.
        int equals = when.IndexOf('=');
        ParameterKind kind = ParameterKind.Bool;
        if (equals > 0)
        {
            condition.Parameter = when[..equals];
            condition.Value = Places.Number(when[(equals + 1)..]);
            kind = ParameterKind.Int;
        }
        else if (when[0] == '!')
        {
            condition.Parameter = when[1..];
            condition.Value = 0;
        }
        else
        {
            condition.Parameter = when;
            condition.Value = 1;
        }
        // The prefix outweighs the form, so the kind becomes Trigger even after "=".
        if (condition.Parameter.StartsWith("Trigger", StringComparison.Ordinal))
            kind = ParameterKind.Trigger;
        // The first row that uses a parameter decides its kind; later ones don't change it.
        parameters.TryAdd(condition.Parameter, new AnimatorParameter { Name = condition.Parameter, Kind = kind });
        yield return new AnimatorTransition
        {
            From = from,
            To = state["name"],
            Conditions = [condition],
            OnChangeOnly = from.Length == 0,
        };
    }

    /// <summary>
    /// Looks at all direct children first, then through each child's branch in turn, so a direct
    /// child wins over a deeper node of the same name. The starting node itself is not considered.
    /// </summary>
    private static NodeData? Find(NodeData node, string name)
    {
        foreach (NodeData child in node.Children)
            if (child.Name == name || child.Notes.Exists(n => n.Name == "name" && n.Value == name))
                return child;
        foreach (NodeData child in node.Children)
            if (Find(child, name) is { } found)
                return found;
        return null;
    }

    private void Report(Element at, string message) => build.Problem(at.File, at.Line, message);
}
