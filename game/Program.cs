using Tavrin.Engine;
using Tavrin.Game;

GameOptions options;
try { options = GameOptions.Parse(args); }
catch (FormatException e)
{
    Console.Error.WriteLine(e.Message);
    return 2;
}
if (options.WantsHelp)
{
    Console.WriteLine(GameOptions.Help);
    return 0;
}
try
{
    if (options.IsCheck) return Tavrin.Game.Checking.ContentCheck.Run();
    if (options.IsBench && options.Race is null) return Tavrin.Game.Benching.Bench.Run(options);
    using var run = new GameRun(options);
    return options.IsBench ? run.BenchRace() : options.Race is not null ? run.ShowRace() : options.Open.Length > 0 ? run.ShowOne() : run.Play();
}
catch (CannotStartException e)
{
    Console.Error.WriteLine(e.Message);
    return 3;
}
