/*
 * Keeps one semaphore per number, only while somebody holds or awaits it; each EnterAsync must be
 * paired with one later Leave.
 */
using System.Runtime.InteropServices;

namespace Tavrin.Server;

/// <summary>Lets those with the same number in one by one. Nobody waits for another number.</summary>
internal sealed class Queues
{
    private readonly Dictionary<long, Queue> m_queues = [];

    private sealed class Queue
    {
        public readonly SemaphoreSlim Turn = new(1, 1);
        public int Length;
    }

    public Task EnterAsync(long number)
    {
        lock (m_queues)
        {
            Queue queue = CollectionsMarshal.GetValueRefOrAddDefault(m_queues, number, out _) ??= new Queue();
            queue.Length++;
            // The wait only begins under the lock and is awaited outside it, so Leave can get in.
            return queue.Turn.WaitAsync();
        }
    }

    public void Leave(long number)
    {
        lock (m_queues)
        {
            Queue queue = m_queues[number];
            queue.Turn.Release();
            // Length counts the holder and the waiters, so at zero nobody still needs this
            // semaphore.
            if (--queue.Length == 0)
                m_queues.Remove(number);
        }
    }
}
