/*
 * Collects what the log writes through its static event and compares the text, for formatting and
 * tags as well as for call traces. The tests take their handler off again and switch traces back
 * off, since that state is shared by the whole process.
 */
#define DEVELOP_ROM
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Core;

public sealed class DebugLogTests : ClientTest
{
    [Fact]
    public void Notes_are_filled_in_and_tagged()
    {
        List<string> written = [];
        Log.Written += Note;
        DebugLog.Log("A", "x {0}", 1);
        // Two strings are read as a format and its argument, not as a tag and a message.
        DebugLog.Log("x {0}", "y");
        // The format wants two values and gets one, so the text is written unfilled instead of
        // throwing.
        DebugLog.Warning(tag: "", "{0} {1}", 1);
        DebugLog.RaceLogIf(condition: false, "never");
        DebugLog.RaceLogIf(condition: true, "lane {0}", 2);
        Log.Written -= Note;
        Assert.Equal(["Info [A]x 1", "Info x y", "Warning {0} {1}", "Info [Race]lane 2"], written);

        void Note(LogLevel level, string text) => written.Add($"{level} {text}");
    }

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
        Log.HasTraces = false;
        Log.Written -= Note;
        Assert.Contains(nameof(Messages_say_where_they_come_from_except_in_a_scope), written[0]);
        Assert.Equal("b", written[1]);
        // The message comes first and its trace follows on new lines. Leaving the scope turns
        // traces on again.
        Assert.StartsWith("c\n", written[2]);

        void Note(LogLevel level, string text) => written.Add(text);
    }
}
