/*
 * Builds the whole route table before the first line is written, so a group with a badly declared
 * command throws here instead of giving half a list.
 */
namespace Tavrin.Server;

/// <summary>Lists the commands by group.</summary>
internal static class CommandReport
{
    public static int Write(TextWriter output)
    {
        foreach (IGrouping<string, Route> group in new Routes(GameServer.MakeGroups()).All.GroupBy(route => route.Group.GetType().Name))
        {
            output.WriteLine($"{group.Key}: {group.Count()}");
            foreach (Route route in group)
                output.WriteLine($"  {(route.Mark.Reads ? "reads" : "changes"), -8} {route.Path}");
        }
        return 0;
    }
}
