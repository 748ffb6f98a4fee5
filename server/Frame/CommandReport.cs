namespace Tavrin.Server;

/// <summary>Lists the commands by group and how far each is built.</summary>
internal static class CommandReport
{
    public static int Write(TextWriter output)
    {
        List<Route> routes = [.. new Routes(GameServer.MakeGroups()).All];
        foreach (IGrouping<string, Route> group in routes.GroupBy(route => route.Group).OrderBy(group => group.Key, StringComparer.Ordinal))
        {
            output.WriteLine($"{group.Key}: {group.Count(route => route.Handler is not null)} of {group.Count()}");
            foreach (Route route in group)
            {
                string state =
                    route.Handler is not null ? "answers"
                    : route.ChangesState ? "refuses"
                    : "empty";
                output.WriteLine($"  {state, -8} {route.Path}");
            }
        }
        output.WriteLine($"{routes.Count(route => route.Handler is not null)} of {routes.Count} commands have a handler");
        return 0;
    }
}
