using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>From above the race is a map: an arrow in the colour of its lane over each machine, the watched one's larger.</summary>
internal sealed class LaneMarkers : Component
{
    private const float Width = 0.24f,
        Length = 0.36f,
        OwnScale = 1.5f,
        Over = 0.2f;
    private static readonly Color[] s_colours =
    [
        Color.Parse("#F0402E"),
        Color.Parse("#2B7FFF"),
        Color.Parse("#22B35C"),
        Color.Parse("#8A4DFF"),
        Color.Parse("#FF8A1E"),
    ];

    /// <summary>The same, dark enough for small letters on white.</summary>
    private static readonly string[] s_inks = ["#C42A1B", "#1757BE", "#137A3B", "#5A27C2", "#B85405"];

    private readonly List<LineRenderer> m_arrows = [];

    /// <summary>A word about a machine in the colour of its lane, as in the running order.</summary>
    public static string Paint(string text, int lane_no) => $"<b><color={s_inks[(lane_no - 1) % s_inks.Length]}>{text}</color></b>";

    /// <summary>Each lies on a larger white one, so that it stands out from the track.</summary>
    public void Show(RaceManager manager)
    {
        int shown = 0;
        foreach (RailController rail in manager.Rails)
        {
            if (rail.GetAttachedMachineObject() is not { ActiveInHierarchy: true } machine)
                continue;
            float scale = rail.StartLaneNo == manager.LookAtLaneNo ? OwnScale : 1;
            Point(shown++, machine.Transform, scale * 1.35f, Over - 0.01f, Color.White);
            Point(shown++, machine.Transform, scale, Over, s_colours[(rail.StartLaneNo - 1) % s_colours.Length]);
        }
        Hide(shown);
    }

    public void Hide(int from = 0)
    {
        for (int i = from; i < m_arrows.Count; i++)
            m_arrows[i].Enabled = false;
    }

    private void Point(int index, Transform machine, float scale, float over, Color colour)
    {
        if (index == m_arrows.Count)
        {
            var node = new GameObject("arrow");
            node.Transform.SetParent(Transform, keepWorldPlacement: false);
            m_arrows.Add(node.AddComponent<LineRenderer>());
            m_arrows[index].Points = new Vector3[2];
        }
        LineRenderer arrow = m_arrows[index];
        Vector3 middle = machine.Position + new Vector3(0, over, 0),
            way = machine.Forward with { Y = 0 } * (Length / 2 * scale);
        arrow.Enabled = true;
        arrow.StartWidth = Width * scale;
        arrow.EndWidth = 0;
        arrow.StartColor = colour;
        arrow.EndColor = colour;
        (arrow.Points[0], arrow.Points[1]) = (middle - way, middle + way);
    }
}
