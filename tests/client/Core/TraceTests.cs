/*
 * Checks that a log message carries its call trace while traces are on, and that a scope
 * suppresses it just until it is disposed.
 */
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Core;

public sealed class TraceTests : ClientTest
{
    [Fact]
    public void Messages_say_where_they_come_from_except_in_a_scope()
    {
        List<string> written = [];
        Log.Written += Note;
        Log.HasTraces = true;
        Log.Info("a");
        using (new StackTraceTypeNoneLogScope())
        {
            Log.Info("b");
        }
        Log.Info("c");
        // Traces and the event are static, so both are put back before the asserts, which could
        // end the test early.
        Log.HasTraces = false;
        Log.Written -= Note;
        Assert.Contains(nameof(Messages_say_where_they_come_from_except_in_a_scope), written[0]);
        Assert.Equal("b", written[1]);
        Assert.StartsWith("c\n", written[2]);

        void Note(LogLevel level, string text) => written.Add(text);
    }
}
