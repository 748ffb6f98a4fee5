/*
 * Searches the tree of the chassis for each locator name and sets the listed nodes to the world
 * position of the node found, leaving their rotation and scale alone. Without a chassis, or where
 * a name isn't found, nodes stay where they are.
 */
namespace Tavrin.Client.Race;

/// <summary>Moves pieces to where the machine has a node of some name: the deepest one counts.</summary>
public class PartsPositionAdjuster : PartsSettingAdjuster
{
    [SceneData]
    public sealed class TargetData
    {
        public string LocatorName = "";
        public Transform[] TargetNodes = [];
    }

    [SceneData]
    private TargetData[] m_target_list = [];

    public override void Execute()
    {
        if (m_target_list.Length == 0 || FindChassis() is not { } chassis)
            return;
        foreach (TargetData target in m_target_list)
        {
            if (target.LocatorName.Length == 0 || target.TargetNodes.Length == 0)
                continue;
            Transform? found = null;
            int depth = 0;
            FindDeepest(chassis.Transform, target.LocatorName, 1, ref found, ref depth);
            if (found is null)
                continue;
            foreach (Transform node in target.TargetNodes)
                node.Position = found.Position;
        }
    }

    /// <summary>
    /// Visits the whole tree, also below a match. Because of &gt;=, a later node wins at equal
    /// depth: matches at depths 2, 4, 4 and 3 give the second one at 4.
    /// </summary>
    private static void FindDeepest(Transform node, string name, int depth, ref Transform? found, ref int found_depth)
    {
        if (node.GameObject.Name == name && depth >= found_depth)
        {
            found = node;
            found_depth = depth;
        }
        foreach (Transform child in node.Children)
            FindDeepest(child, name, depth + 1, ref found, ref found_depth);
    }
}
