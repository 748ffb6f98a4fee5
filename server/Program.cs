/*
 * Turns the command line into ServerOptions and then reports, runs a trial or serves. Options are
 * read from left to right over the defaults, and a later one replaces an earlier one. --commands
 * and --race answer from inside the loop, so they need no content folder. Trials and the server
 * come after the content check. Exit code 2 stands for unusable arguments, missing content or a
 * server that failed with one of the expected exceptions.
 */
using Tavrin.Server;

ServerOptions options = new()
{
    Listen = "http://127.0.0.1:5080",
    Data = "data",
    Content = "build/content",
    OwnsProcess = true,
};
// The trial's own name and its arguments; while it stays empty, the program ends up serving.
string[] trial = [];
for (int i = 0; i < args.Length; i++)
{
    // Null behind the last argument, so a closing "--data" without a folder matches no case and
    // prints the help.
    string? value = i + 1 < args.Length ? args[i + 1] : null;
    switch (args[i], value)
    {
        case ("--commands", _):
            return CommandReport.Write(Console.Out);
        // A word that isn't a number, as in "--weeks keen", falls through to the help.
        case ("--measure" or "--weeks", _) when value is null || int.TryParse(value, out _):
            // A trial takes the whole rest of the line, so --content and the like only count in
            // front of it: in "--content x --weeks 7 2 keen" the trial is the last four words.
            trial = args[i..];
            i = args.Length;
            break;
        case ("--race", _):
            Console.Write(Tavrin.Server.Races.RaceTable.Of(RaceCatalogue.Default, args[(i + 1)..]));
            return 0;
        case ("--listen", not null):
            options = options with { Listen = value.Contains("://") ? value : $"http://{value}" };
            i++;
            break;
        case ("--certificate", not null):
            options = options with { Certificate = value };
            i++;
            break;
        // Only a numeric address parses; a host name or a missing value leads to the help.
        case ("--proxy", _) when System.Net.IPAddress.TryParse(value, out System.Net.IPAddress? proxy):
            options = options with { Proxy = proxy };
            i++;
            break;
        case ("--data", not null):
            options = options with { Data = value };
            i++;
            break;
        case ("--content", not null):
            options = options with { Content = value };
            i++;
            break;
        default:
            Console.Error.WriteLine(
                """
                The game server of Tavrin.
                  --listen <host:port>   where it answers; 127.0.0.1:5080 if not given, 0.0.0.0:5080 lets other machines in
                  --certificate <file>   certificate and key (PEM) for --listen https://<host:port>: nobody on the way reads along
                  --proxy <address>      a proxy on another machine, in numbers: players are told apart by the headers that it adds
                  --data <folder>        the players' data; ./data if not given
                  --content <folder>     what the content builder wrote; ./build/content if not given
                  --commands             lists every command, and which of them change something
                  --measure [players]    how fast it starts and answers on this machine
                  --weeks [days [accounts [kind]]]
                                         plays so many days by itself, with so many accounts of each kind of player or of one
                  --race <course> ...    runs a race of catalogue machines and prints it; alone it lists what there is
                """
            );
            return 2;
    }
}

if (!File.Exists(Path.Combine(options.Content, "server", "master", "versions.json")))
{
    Console.Error.WriteLine(
        $"There is no content in {Path.GetFullPath(options.Content)}. " + "Make it with tools/content, or name its folder with --content."
    );
    return 2;
}

switch (trial)
{
    case ["--measure", .. string[] rest]:
        // Exactly one argument is taken as the number of players; none, or more than one, passes
        // 0.
        return await Measure.RunAsync(options, rest is [string players] ? int.Parse(players) : 0);
    case ["--weeks", .. string[] rest]:
        return await Tavrin.Server.Playing.Weeks.RunAsync(
            options.Content,
            rest.Length > 0 ? int.Parse(rest[0]) : 30,
            rest.Length > 1 ? int.Parse(rest[1]) : 4,
            rest.ElementAtOrDefault(2) ?? ""
        );
}

// On a small machine the slow work alone would fill the pool, and the rest would wait until it grows.
ThreadPool.SetMinThreads(2 * Environment.ProcessorCount + 4, Environment.ProcessorCount);
try
{
    // Starting inside the try lets a failed start end with a short message; other kinds of
    // exception pass through with their stack trace.
    await using GameServer server = await GameServer.StartAsync(options);
    Console.WriteLine($"listening on {server.Address}");
    await server.WaitAsync();
    return 0;
}
catch (Exception problem)
    when (problem
            is ArgumentException
                or IOException
                or UnauthorizedAccessException
                or InvalidOperationException
                or Microsoft.Data.Sqlite.SqliteException
    )
{
    Console.Error.WriteLine(problem.Message);
    return 2;
}
