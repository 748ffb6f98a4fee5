/*
 * Plays one Wanderer through a series of GameRuns until he is over, then returns his report's
 * number.
 */
using Tavrin.Engine;

namespace Tavrin.Game.Driving;

/// <summary>Lets a <see cref="Wanderer"/> play. Where he quits the game, he starts it again, with the same files and a later
/// clock.</summary>
public static class WanderRun
{
    public static int Run(GameOptions options)
    {
        // Without a given folder all runs share this temporary one, which is deleted at the end; a
        // folder the caller named is left alone.
        DirectoryInfo? own = options.Data.Length > 0 ? null : Directory.CreateTempSubdirectory("tavrin-wander-");
        if (own is not null)
            options = options with { Data = own.FullName };
        var wanderer = new Wanderer(options.Seed, options.Wander * 60);
        Refusal? refusal = options.Refuse > 0 ? new Refusal(options.Refuse, options.Seed) : null;
        try
        {
            WebRequest.Faults = refusal is null ? null : refusal.Choose;
            DateTimeOffset? now = null;
            while (!wanderer.IsOver)
            {
                DataAsset.ReleaseAll();
                // Disposed at the end of each round, so the old server has let go of the files
                // before the next run opens them.
                using var run = new GameRun(options, now);
                now = run.Play(wanderer);
            }
        }
        finally
        {
            WebRequest.Faults = null;
            own?.Delete(recursive: true);
        }
        if (refusal is not null)
            Console.WriteLine($"{refusal.Refused} of {refusal.Asked} answers were spoilt");
        return wanderer.Report();
    }
}
