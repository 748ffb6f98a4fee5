using System.Runtime.InteropServices;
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
    if (options.Wander > 0) return Tavrin.Game.Driving.WanderRun.Run(options);
    using var run = new GameRun(options);
    // Ctrl-C and the system's shutdown end the game like its window's button; a second time they end it on the spot.
    using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Quit);
    using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Quit);
    using var hangup = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Quit);
    return options.IsBench ? run.BenchRace() : options.Race is not null ? run.ShowRace() : options.Open.Length > 0 ? run.ShowOne()
        : run.Play();
}
catch (CannotStartException e)
{
    Console.Error.WriteLine(e.Message);
    return 3;
}

static void Quit(PosixSignalContext signal)
{
    signal.Cancel = !App.Current.IsQuitting;
    App.Current.Quit(signal.Signal switch { PosixSignal.SIGHUP => 129, PosixSignal.SIGINT => 130, _ => 143 });
}
