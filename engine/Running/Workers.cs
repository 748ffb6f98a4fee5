namespace Tavrin.Engine;

/// <summary>
/// The threads for heavy work beside the frames: a quarter of the processor, because the frames need the rest, above all
/// where it draws too. Work that is given to them must not wait for other such work.
/// </summary>
public static class Workers
{
    private static readonly TaskScheduler s_scheduler = new ConcurrentExclusiveSchedulerPair(
        TaskScheduler.Default,
        Math.Max(Environment.ProcessorCount / 4, 2)
    ).ConcurrentScheduler;

    /// <summary>For loops that they share.</summary>
    public static ParallelOptions Loop { get; } = new() { TaskScheduler = s_scheduler };

    public static Task<T> Run<T>(Func<T> work) =>
        Task.Factory.StartNew(work, CancellationToken.None, TaskCreationOptions.HideScheduler, s_scheduler);
}
