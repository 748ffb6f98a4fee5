using System.Diagnostics;

namespace Tavrin.Server.Playing;

/// <summary>Plays some weeks of the game by itself: what a change of prices, rewards or rivals does to whom.</summary>
internal static class Weeks
{
    /// <param name="only">One kind of player; all of them when empty.</param>
    public static async Task<int> RunAsync(string content, int days, int accounts, string only)
    {
        var watch = Stopwatch.StartNew();
        int[] checks = [.. new[] { 1, 3, 7, 14 }.Where(day => day < days), days];
        Console.WriteLine(Standing.Head);
        PlayerKind[] kinds = [.. PlayerKind.All.Where(kind => only == "" || kind.Name == only)];
        // Each kind waits for its accounts; all of them together keep the machine busy.
        List<Standing>[][] players = await Task.WhenAll(kinds.Select(kind => PlayAsync(content, kind, accounts, checks)));
        for (int kind = 0; kind < kinds.Length; kind++)
        {
            for (int i = 0; i < checks.Length; i++)
            {
                foreach (List<Standing> player in players[kind])
                    Console.WriteLine(player[i].Line(kinds[kind].Name));
            }
        }
        Console.WriteLine($"{watch.Elapsed.TotalSeconds:0} s");
        return 0;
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
