using System.Collections.Concurrent;

namespace Tavrin.Content;

/// <summary>Runs the steps: those that wait for nothing at once, the others when what they read is there.</summary>
public sealed class Builder
{
    private readonly Store m_store;
    private readonly SharedStore? m_shared;
    private readonly Sources m_sources;
    private readonly Outputs m_outputs;
    private readonly IReadOnlyList<Step> m_steps;
    private readonly bool m_with_late;
    private readonly Dictionary<string, Built> m_before;
    private readonly ConcurrentDictionary<string, Built> m_now = new();
    private readonly ConcurrentBag<Problem> m_failures = [];
    private readonly SemaphoreSlim m_cores = new(Environment.ProcessorCount);
    private readonly bool m_has_more;
    private int m_built;

    /// <param name="made">Late pieces that another builder has made meanwhile.</param>
    internal Builder(string root, IReadOnlyList<Step> steps, bool withLate = false, IEnumerable<KeyValuePair<string, Built>>? made = null)
    {
        m_store = new Store(Path.Combine(root, ".cache", "content"));
        m_shared = SharedStore.Find(Path.Combine(root, ".cache"), m_store);
        m_sources = new Sources(root);
        m_outputs = new Outputs(m_store);
        m_steps = steps;
        m_with_late = withLate;
        m_before = m_store.ReadIndex();
        m_has_more = made is not null;
        foreach ((string name, Built built) in made ?? [])
        {
            m_before[name] = built;
        }
    }

    /// <summary>How many pieces this run had to build.</summary>
    public int BuiltCount => m_built;

    /// <summary>Faults that kept a piece from being built.</summary>
    public IReadOnlyList<Problem> Failures => [.. m_failures.Order()];

    /// <summary>Everything that is wrong with the sources, also what this run found in the cache.</summary>
    public IReadOnlyList<Problem> Problems => [.. m_now.Values.SelectMany(b => b.Problems).Concat(m_failures).Distinct().Order()];

    internal Store Store => m_store;

    internal IReadOnlyDictionary<string, Built> Now => m_now;

    internal IReadOnlyList<(string Step, Stored Made)> Made => [.. m_outputs.All];

    /// <summary>All steps of this program.</summary>
    public static IReadOnlyList<Step> FindSteps() =>
        [.. typeof(Step).Assembly.GetTypes()
            .Where(t => t.IsSubclassOf(typeof(Step)) && !t.IsAbstract)
            .Select(t => (Step)Activator.CreateInstance(t)!)
            .OrderBy(s => s.Name, StringComparer.Ordinal)];

    /// <param name="keeps">Without it the cache's index stays as it is, so that others can build at the same time.</param>
    public async Task Run(bool keeps = true)
    {
        var ends = m_steps.ToDictionary(s => s.Name, _ => new TaskCompletionSource());
        await Task.WhenAll(m_steps.Select(async step =>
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
        }));
        if (keeps && (m_built > 0 || m_has_more || m_now.Count != m_before.Count || m_now.Any(n => !m_before.TryGetValue(n.Key, out Built? b) || !ReferenceEquals(b, n.Value))))
        {
            DateTime before = m_store.IndexTime;
            m_store.WriteIndex(m_now);
            m_store.Sweep(m_now.Values, before);
        }
    }

    private async Task RunStep(Step step)
    {
        string code = m_sources.CodeStamp(step.Code);
        var listing = new Inputs(m_sources, m_outputs);
        List<Piece> pieces = [];
        Try(step.Name, () => pieces = [.. step.Pieces(listing)]);
        var made = new ConcurrentBag<Stored>();
        await Task.WhenAll(pieces.Select(piece => Task.Run(async () =>
        {
            await m_cores.WaitAsync();
            try
            {
                RunPiece(step, piece, code, listing).ForEach(made.Add);
            }
            finally
            {
                m_cores.Release();
            }
        })));
        m_outputs.Add(step.Name, made.OrderBy(m => m.Key, StringComparer.Ordinal).ThenBy(m => m.Hash, StringComparer.Ordinal),
            one => m_failures.Add(new Problem(step.Name, 0, $"two pieces write {one.Key}")));
    }

    private List<Stored> RunPiece(Step step, Piece piece, string code, Inputs listing)
    {
        string name = step.Name + "/" + piece.Name;
        m_before.TryGetValue(name, out Built? before);
        if (before is not null && (IsCurrent(before, code, piece) || (step.Late && !m_with_late && IsStored(before))))
        {
            m_now[name] = before;
            return before.Made;
        }
        if (step.Late && !m_with_late)
        {
            return [];
        }
        if (m_shared?.Take(name, code, piece.Given ?? "", HasSameReads) is { } shared)
        {
            m_now[name] = shared;
            return shared.Made;
        }
        var build = new PieceBuild(m_sources, m_outputs);
        Interlocked.Increment(ref m_built);
        if (!Try(name, () => piece.Build(build)))
        {
            return [];
        }
        var reads = new SortedDictionary<string, string>(build.Reads.ToDictionary(), StringComparer.Ordinal);
        if (piece.Given is null)
        {
            foreach ((string read, string stamp) in listing.Reads)
            {
                reads[read] = stamp;
            }
        }
        var built = new Built(code, piece.Given ?? "", reads, [.. build.Made.Select(m_store.Add)], [.. build.Problems]);
        m_now[name] = built;
        m_shared?.Give(name, built);
        return built.Made;
    }

    private bool IsCurrent(Built before, string code, Piece piece) =>
        before.Code == code && before.Given == (piece.Given ?? "")
        && HasSameReads(before)
        && IsStored(before);

    private bool HasSameReads(Built before) => before.Reads.All(r => Inputs.Stamp(r.Key, m_sources, m_outputs) == r.Value);

    private bool IsStored(Built before) => before.Made.All(m => m_store.Has(m.Hash));

    private bool Try(string name, Action work)
    {
        try
        {
            work();
            return true;
        }
        catch (ContentException e)
        {
            m_failures.Add(e.Problem);
        }
        catch (Exception e)
        {
            string at = e.StackTrace?.Split('\n').FirstOrDefault(l => l.Contains("Tavrin"))?.Trim() ?? "";
            m_failures.Add(new Problem(name, 0, $"{e.GetType().Name}: {e.Message} {at}"));
        }
        return false;
    }
}
