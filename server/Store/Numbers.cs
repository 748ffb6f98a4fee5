using System.Collections.Concurrent;

namespace Tavrin.Server;

/// <summary>
/// Hands out numbers that no two owners share, without making them wait for each other. Work that has to run again gets the
/// same numbers again.
/// </summary>
sealed class Numbers(ConcurrentDictionary<string, long> last)
{
    readonly List<(string Name, long Number)> _taken = [];
    int _used;

    public void Restart() => _used = 0;

    /// <param name="stored">The last number that was kept.</param>
    public long Next(string name, long first, Func<long> stored)
    {
        if (_used < _taken.Count && _taken[_used].Name == name) return _taken[_used++].Number;
        _taken.RemoveRange(_used, _taken.Count - _used);
        last.TryAdd(name, stored());
        long number = last.AddOrUpdate(name, first, (_, before) => Math.Max(first, before + 1));
        _taken.Add((name, number));
        _used++;
        return number;
    }
}
