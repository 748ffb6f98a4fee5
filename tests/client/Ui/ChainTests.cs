/*
 * Checks when chains run their parts, when they report their end and what skipping does to them.
 * Say makes a part that notes its text, Ending makes a chain note "end", and the tests compare the
 * notes after a given number of frames.
 */
namespace Tavrin.Tests.Client.Ui;

public sealed class ChainTests : WidgetTest
{
    private readonly List<string> m_told = [];

    private ChainAction Say(string text) => new(skipped => m_told.Add(skipped ? text + " skipped" : text));

    private T Ending<T>(T chain)
        where T : Chain
    {
        chain.endCallback = () => m_told.Add("end");
        return chain;
    }

    [Fact]
    public void A_sequence_of_actions_ends_inside_its_start()
    {
        ChainSet sequence = Ending(new ChainSequence()).Add(Say("a")).Add(new ChainEmpty()).Add(Say("b"));
        sequence.Start();
        Assert.Equal(["a", "b", "end"], m_told);
    }

    /// <summary>
    /// The 200 frames give the wait time to run out, which would show an "end" or a second "a" if
    /// the skip had left it running.
    /// </summary>
    [Fact]
    public void Skipping_runs_what_waits_and_reports_nothing()
    {
        ChainSet sequence = Ending(new ChainSequence())
            .Add(new ChainWaitSecond(5))
            .Add(Say("a"))
            .Add(new ChainParallel().Add(Say("b")).Add(new ChainInfinity()));
        sequence.Start();
        sequence.Skip();
        Frames(200);
        Assert.Equal(["a skipped", "b skipped"], m_told);
        Assert.False(sequence.nowBusy);
    }

    [Fact]
    public void The_first_to_end_clips_the_others()
    {
        Ending(new ChainClipping()).Add(new ChainInfinity()).Add(new ChainWaitFrame(3)).Start();
        Frames(2);
        Assert.Empty(m_told);
        Frames(3);
        Assert.Equal(["end"], m_told);

        // Here "first" ends within Start, so "late" is run as skipped before the end is reported.
        m_told.Clear();
        Ending(new ChainClipping()).Add(Say("first")).Add(Say("late")).Start();
        Assert.Equal(["first", "late skipped", "end"], m_told);
    }

    /// <summary>
    /// The late part keeps the chain open: the wait of 2 frames is over after 4, but "end" comes
    /// only once the wait of 6 is over too.
    /// </summary>
    [Fact]
    public void All_together_end_with_the_last_also_with_one_added_late()
    {
        ChainSet parallel = Ending(new ChainParallel()).Add(new ChainWaitFrame(2)).Add(Say("a"));
        parallel.Start();
        parallel.Add(new ChainWaitFrame(6));
        Frames(4);
        Assert.Equal(["a"], m_told);
        Frames(5);
        Assert.Equal(["a", "end"], m_told);
    }

    /// <summary>
    /// The skip before the start notes nothing and must not stick, so the later run is an ordinary
    /// one.
    /// </summary>
    [Fact]
    public void A_skipped_action_still_ends_when_it_is_used_again()
    {
        ChainAction action = Say("a");
        action.Skip();
        Ending(action).Start();
        Assert.Equal(["a", "end"], m_told);
    }
}
