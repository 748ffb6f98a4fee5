using System.Runtime.InteropServices;
using Tavrin.Engine;
using Tavrin.Game;

GameOptions options;
try
{
    options = GameOptions.Parse(args);
}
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
GiveBackNativeMemory();
try
{
    if (options.IsCheck)
        return Tavrin.Game.Checking.ContentCheck.Run();
    if (options.IsBench && options.Race is null)
        return Tavrin.Game.Benching.Bench.Run(options);
    if (options.Wander > 0)
        return Tavrin.Game.Driving.WanderRun.Run(options);
    using var run = new GameRun(options);
    // Ctrl-C and the system's shutdown end the game like its window's button; a second time they end it on the spot.
    using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Quit);
    using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Quit);
    using var hangup = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Quit);
    return options.IsBench ? run.BenchRace()
        : options.Race is not null ? run.ShowRace()
        : options.Open.Length > 0 ? run.ShowOne()
        : run.Play();
}
catch (TakenOverException e)
{
    Console.WriteLine(e.Message);
    return 0;
}
catch (CannotStartException e)
{
    Console.Error.WriteLine(e.Message);
    // Who starts it by an icon has no terminal to read.
    if (Console.IsErrorRedirected && !options.IsHeadless)
        SystemMessage.Show("Tavrin", e.Message);
    return 3;
}

static void Quit(PosixSignalContext signal)
{
    signal.Cancel = !App.Current.IsQuitting;
    App.Current.Quit(
        signal.Signal switch
        {
            PosixSignal.SIGHUP => 129,
            PosixSignal.SIGINT => 130,
            _ => 143,
        }
    );
}

// Once a large picture was released, glibc takes room for all others from heaps that it hardly ever gives back, one a thread: the game
// would grow by some 10 MB a minute. What a software driver asks for in each frame stays: to fetch it from the system anew cost a third of
// the frame rate, in some runs.
static void GiveBackNativeMemory()
{
    const int M_TRIM_THRESHOLD = -1,
        M_MMAP_THRESHOLD = -3,
        M_ARENA_MAX = -8;
    if (
        !OperatingSystem.IsLinux()
        || !NativeLibrary.TryLoad("libc.so.6", out nint library)
        || !NativeLibrary.TryGetExport(library, "mallopt", out nint set)
    )
        return;
    unsafe
    {
        var choose = (delegate* unmanaged<int, int, int>)set;
        choose(M_TRIM_THRESHOLD, 16 << 20);
        choose(M_MMAP_THRESHOLD, 256 << 10);
        choose(M_ARENA_MAX, 2);
    }
}
