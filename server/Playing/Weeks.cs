using System.Diagnostics;

namespace Tavrin.Server.Playing;

/// <summary>Plays some weeks of the game by itself: what a change of prices, rewards or rivals does to whom.</summary>
internal static class Weeks
{
    /// <param name="only">One kind of player; all of them when empty.</param>
    public static async Task<int> RunAsync(string content, int days, int accounts, string only)
    {
        PlayerKind[] kinds = [.. PlayerKind.All.Where(kind => only == "" || kind.Name == only)];
        if (kinds.Length == 0)
        {
            Console.Error.WriteLine($"'{only}' is none of {string.Join(", ", PlayerKind.All.Select(kind => kind.Name))}");
            return 2;
        }
        var watch = Stopwatch.StartNew();
        int[] checks = [.. new[] { 1, 3, 7, 14 }.Where(day => day < days), days];
        Console.WriteLine(Standing.Head);
        // Each kind waits for its accounts; all of them together keep the machine busy.
        List<Standing>[][] players = await Task.WhenAll(kinds.Select(kind => PlayAsync(content, kind, accounts, checks)));
        for (int kind = 0; kind < kinds.Length; kind++)
        {
            for (int i = 0; i < checks.Length; i++)
            {
                foreach (List<Standing> player in players[kind])
                    Console.WriteLine(player[i].Line(kinds[kind].Name));
            }
            foreach (List<Standing> player in players[kind])
                Console.WriteLine($"{kinds[kind].Name, -10} {Road(player[^1])}");
            Tell(kinds[kind].Name, [.. players[kind].SelectMany(player => player[^1].Raced)]);
        }
        Console.WriteLine($"{watch.Elapsed.TotalSeconds:0} s");
        return 0;
    }

    /// <summary>How often they win where, week by week, and on which courses their machines don't stay.</summary>
    private static void Tell(string kind, List<PlayedRace> races)
    {
        foreach (IGrouping<string, PlayedRace> some in races.GroupBy(race => race.Kind).OrderByDescending(some => some.Count()))
        {
            IEnumerable<string> weeks = some.GroupBy(race => race.Week)
                .OrderBy(week => week.Key)
                .Select(week => $"week {week.Key} {Percent(week, race => race.HasWon)} of {week.Count()}");
            Console.WriteLine($"{kind, -10} wins, {some.Key}: {Percent(some, race => race.HasWon)} ({string.Join(", ", weeks)})");
        }
        IEnumerable<string> courses = races
            .GroupBy(race => RaceCatalogue.Default.Courses[race.Course].Name)
            .OrderByDescending(course => course.Average(race => race.HasLeftTrack ? 1 : 0))
            .Select(course => $"{course.Key} {Percent(course, race => race.HasLeftTrack)} of {course.Count()}");
        Console.WriteLine(
            $"{kind, -10} off the track: {Percent(races, race => race.HasLeftTrack)} of {races.Count}: {string.Join(", ", courses)}"
        );

        static string Percent(IEnumerable<PlayedRace> races, Func<PlayedRace, bool> counts) =>
            $"{100 * races.Average(race => counts(race) ? 1 : 0):0} %";
    }

    /// <summary>When the story's maps were through, and the days that brought nothing new: no part, title, map, stage or talk.</summary>
    private static string Road(Standing end)
    {
        List<PlayedRace> story = [.. end.Raced.Where(race => race.Kind == "story")];
        IEnumerable<string> bosses = RaceCatalogue
            .Default.Stages.Values.GroupBy(stage => stage.MapId)
            .OrderBy(map => map.Key)
            .Select(map => map.Max(stage => stage.StageId))
            .Select(boss =>
            {
                List<PlayedRace> tries = [.. story.Where(race => race.Stage == boss && race.Level == 1)];
                int won = tries.FindIndex(race => race.HasWon);
                return won < 0 ? $"{boss} not yet, {tries.Count} defeats" : $"{boss} on day {tries[won].Day} after {won} defeats";
            });
        List<PlayedRace> levels = [.. story.Where(race => race.HasWon).DistinctBy(race => (race.Stage, race.Level))];
        IEnumerable<int> dull = Enumerable.Range(1, end.Day).Except(end.News.Values);
        return $"{string.Join(", ", bosses)}; {levels.Count} levels, the last on day {levels.Max(race => race.Day)}; "
            + $"nothing new on days: {string.Join(" ", dull)}";
    }

    /// <summary>Accounts of one kind beside each other, each in its own world.</summary>
    public static async Task<List<Standing>[]> PlayAsync(string content, PlayerKind kind, int accounts, params int[] days)
    {
        var players = new List<Standing>[accounts];
        await Parallel.ForEachAsync(Enumerable.Range(0, accounts), async (number, _) =>
        {
            await using PlayedAccount account = await PlayedAccount.OpenAsync(content, (ulong)number + 1);
            players[number] = await new PlayedPlayer(account, kind).PlayAsync(days);
        });
        return players;
    }
}
