using System.Collections.Concurrent;

namespace Tavrin.Content;

/// <summary>Runs the steps: those that wait for nothing at once, the others when what they read is there.</summary>
public sealed class Builder
{
    private const int SavingInterval = 4000;

    private readonly Store m_store;
    private readonly SharedStore? m_shared;
    private readonly Sources m_sources;
    private readonly Outputs m_outputs;
    private readonly IReadOnlyList<Step> m_steps;
    private readonly Dictionary<string, Built> m_before;
    private readonly ConcurrentDictionary<string, Built> m_now = new();
    private readonly ConcurrentBag<Failure> m_failures = [];
    private readonly SemaphoreSlim m_cores = new(Environment.ProcessorCount);
    private readonly DateTime m_index_time;
    private readonly Progress m_progress;

    /// <summary>Ends with the disk's error.</summary>
    private readonly TaskCompletionSource m_full_disk = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly Lock m_saving = new();
    private long m_saved_at = Environment.TickCount64;
    private int m_built;

    internal Builder(string root, IReadOnlyList<Step> steps)
    {
        m_store = new Store(Path.Combine(root, ".cache", "content"));
        m_shared = SharedStore.Find(Path.Combine(root, ".cache"), m_store);
        m_sources = new Sources(root);
        m_outputs = new Outputs(m_store);
        m_steps = steps;
        m_progress = new Progress(steps.Count);
        m_index_time = m_store.IndexTime;
        m_before = m_store.ReadIndex();
    }

    /// <param name="IsNamed">Somebody wrote down what is wrong and where; else a piece stumbled over it.</param>
    private sealed record Failure(string Step, Problem Problem, bool IsNamed = true);

    /// <summary>How many pieces this run had to build.</summary>
    public int BuiltCount => m_built;

    /// <summary>Faults that kept a piece from being built, without what may only follow from them.</summary>
    public IReadOnlyList<Problem> Failures =>
        [.. m_failures.Where(failure => !MayFollow(failure)).Select(failure => failure.Problem).Distinct().Order()];

    /// <summary>Everything that is wrong with the sources, also what this run found in the cache.</summary>
    public IReadOnlyList<Problem> Problems =>
        [
            .. m_now
                .Where(piece => !MayFollow(StepOf(piece.Key)))
                .SelectMany(piece => piece.Value.Problems)
                .Concat(Failures)
                .Distinct()
                .Order(),
        ];

    /// <summary>How many more there are that may come from a fault in what they read.</summary>
    public int FollowingCount =>
        m_now.Values.SelectMany(built => built.Problems).Concat(m_failures.Select(failure => failure.Problem)).Distinct().Count()
        - Problems.Count;

    internal Store Store => m_store;

    internal bool IsLate(string step) => m_steps.Any(one => one.Late && one.Name == step);

    internal IReadOnlyList<(string Step, Stored Made)> Made => [.. m_outputs.All];

    /// <summary>All steps of this program.</summary>
    public static IReadOnlyList<Step> FindSteps() =>
        [
            .. typeof(Step)
                .Assembly.GetTypes()
                .Where(t => t.IsSubclassOf(typeof(Step)) && !t.IsAbstract)
                .Select(t => (Step)Activator.CreateInstance(t)!)
                .OrderBy(s => s.Name, StringComparer.Ordinal),
        ];

    /// <summary>Makes everything but what is late; of that it takes what there is. A full disk ends it at once, also what is
    /// still at work, and leaves what there was before.</summary>
    public async Task Run()
    {
        var ends = m_steps.ToDictionary(s => s.Name, _ => new TaskCompletionSource());
        var all = Task.WhenAll(
            m_steps.Select(async step =>
            {
                try
                {
                    await Task.WhenAll(step.After.Where(ends.ContainsKey).Select(name => ends[name].Task));
                    await RunStep(step);
                }
                finally
                {
                    ends[step.Name].SetResult();
                }
            })
        );
        await Task.WhenAny(all, m_full_disk.Task);
        m_progress.End();
        await (m_full_disk.Task.IsCompleted ? m_full_disk.Task : all);
        if (
            m_built > 0
            || m_now.Count != m_before.Count
            || m_now.Any(n => !m_before.TryGetValue(n.Key, out Built? b) || !ReferenceEquals(b, n.Value))
        )
        {
            Try("index", () =>
            {
                m_store.WriteIndex(m_now);
                m_store.Sweep(m_now.Values, m_index_time);
            });
        }
    }

    /// <summary>
    /// Makes what is late, one piece after the other in the order of the lists. Each is kept and handed out at once, so that nothing
    /// is lost when the run ends early.
    /// </summary>
    /// <param name="takeTurn">Called when a piece is finished: only then others must not write.</param>
    /// <param name="handOut">Gets the step's name and what the piece made.</param>
    internal async Task RunLate(Func<Task<FileStream>> takeTurn, Action<string, Stored> handOut)
    {
        // The announcers, the last by name, speak in a new player's first race.
        foreach (Step step in m_steps.Where(static step => step.Late).Reverse())
        {
            string code = m_sources.CodeStamp(step.Code);
            var listing = new Inputs(m_sources, m_outputs);
            List<Piece> pieces = [];
            Try(step.Name, () => pieces = [.. step.Pieces(listing)]);
            foreach (Piece piece in pieces)
            {
                string name = step.Name + "/" + piece.Name;
                if (m_before.TryGetValue(name, out Built? before) && IsCurrent(before, code, piece))
                    continue;
                if (Make(name, piece, code, listing) is not { } make)
                    continue;
                using FileStream turn = await takeTurn();
                Try(name, () =>
                {
                    Built built = make();
                    m_store.WriteIndex(new Dictionary<string, Built>(m_store.ReadIndex()) { [name] = built });
                    built.Made.ForEach(made => handOut(step.Name, made));
                });
            }
        }
    }

    private async Task RunStep(Step step)
    {
        string code = m_sources.CodeStamp(step.Code);
        var listing = new Inputs(m_sources, m_outputs);
        List<Piece> pieces = [];
        Try(step.Name, () => pieces = [.. step.Pieces(listing)]);
        m_progress.Expect(pieces.Count);
        var made = new ConcurrentBag<Stored>();
        await Task.WhenAll(
            pieces.Select(piece =>
                Task.Run(async () =>
                {
                    await m_cores.WaitAsync();
                    try
                    {
                        RunPiece(step, piece, code, listing).ForEach(made.Add);
                    }
                    finally
                    {
                        m_progress.Advance();
                        m_cores.Release();
                    }
                })
            )
        );
        m_outputs.Add(step.Name, made.OrderBy(m => m.Key, StringComparer.Ordinal).ThenBy(m => m.Hash, StringComparer.Ordinal), one =>
            m_failures.Add(new Failure(step.Name, new Problem(step.Name, 0, $"two pieces write {one.Key}")))
        );
    }

    private List<Stored> RunPiece(Step step, Piece piece, string code, Inputs listing)
    {
        string name = step.Name + "/" + piece.Name;
        m_before.TryGetValue(name, out Built? built);
        if (built is null || !(step.Late ? IsStored(built) : IsCurrent(built, code, piece)))
        {
            built = null;
            if (!step.Late && Make(name, piece, code, listing) is { } make)
                Try(name, () => built = make());
        }
        if (built is null)
            return [];
        m_now[name] = built;
        Save();
        return built.Made;
    }

    /// <summary>Builds a piece. What it answers puts the result into the store; null when the piece is faulty.</summary>
    private Func<Built>? Make(string name, Piece piece, string code, Inputs listing)
    {
        if (m_full_disk.Task.IsCompleted)
            return null;
        if (m_shared?.Take(name, code, piece.Given ?? "", HasSameReads) is { } shared)
            return () => shared;
        var build = new PieceBuild(m_sources, m_outputs);
        Interlocked.Increment(ref m_built);
        if (!Try(name, () => piece.Build(build)))
            return null;
        var reads = new SortedDictionary<string, string>(build.Reads.ToDictionary(), StringComparer.Ordinal);
        if (piece.Given is null)
        {
            foreach ((string read, string stamp) in listing.Reads)
                reads[read] = stamp;
        }
        return () =>
        {
            var built = new Built(code, piece.Given ?? "", reads, [.. build.Made.Select(m_store.Add)], [.. build.Problems]);
            m_shared?.Give(name, built);
            return built;
        };
    }

    /// <summary>Every few seconds the index is written, so that an interrupted run goes on where it was.</summary>
    private void Save()
    {
        if (m_built == 0 || Environment.TickCount64 - Interlocked.Read(ref m_saved_at) < SavingInterval || !m_saving.TryEnter())
            return;
        try
        {
            var index = new Dictionary<string, Built>(m_before);
            foreach ((string name, Built built) in m_now)
                index[name] = built;
            Try("index", () => m_store.WriteIndex(index));
            Interlocked.Exchange(ref m_saved_at, Environment.TickCount64);
        }
        finally
        {
            m_saving.Exit();
        }
    }

    private bool IsCurrent(Built before, string code, Piece piece) =>
        before.Code == code && before.Given == (piece.Given ?? "") && HasSameReads(before) && IsStored(before);

    private bool HasSameReads(Built before) => before.Reads.All(r => Inputs.Stamp(r.Key, m_sources, m_outputs) == r.Value);

    private bool IsStored(Built before) => before.Made.All(m => m_store.Has(m.Hash));

    /// <summary>A piece is called by its step and a name of its own.</summary>
    private string StepOf(string piece) =>
        m_steps.FirstOrDefault(step => $"{piece}/".StartsWith(step.Name + "/", StringComparison.Ordinal))?.Name ?? "";

    /// <summary>A step that reads what a faulty one should have made finds fault with everything.</summary>
    private bool MayFollow(string step) =>
        m_steps
            .Where(one => one.Name == step)
            .SelectMany(one => one.After)
            .Any(earlier => m_failures.Any(failure => failure.Step == earlier) || MayFollow(earlier));

    private bool MayFollow(Failure failure) =>
        MayFollow(failure.Step) || !failure.IsNamed && m_failures.Any(other => other.Step == failure.Step && other.IsNamed);

    private bool Try(string name, Action work)
    {
        try
        {
            work();
            return true;
        }
        catch (ContentException e)
        {
            m_failures.Add(new Failure(StepOf(name), e.Problem));
        }
        catch (AggregateException e) when (e.InnerExceptions.All(inner => inner is ContentException))
        {
            foreach (ContentException inner in e.InnerExceptions.Cast<ContentException>())
                m_failures.Add(new Failure(StepOf(name), inner.Problem));
        }
        catch (IOException e) when (Disk.IsFull(e))
        {
            m_full_disk.TrySetException(e);
            m_failures.Add(new Failure(Step: "", new Problem("content", 0, "the disk is full")));
        }
        catch (InvalidDataException e)
        {
            m_failures.Add(new Failure(StepOf(name), new Problem(name, 0, e.Message)));
        }
        catch (Exception e)
        {
            string at = e.StackTrace?.Split('\n').FirstOrDefault(l => l.Contains("Tavrin"))?.Trim() ?? "";
            m_failures.Add(new Failure(StepOf(name), new Problem(name, 0, $"{e.GetType().Name}: {e.Message} {at}"), IsNamed: false));
        }
        return false;
    }
}
