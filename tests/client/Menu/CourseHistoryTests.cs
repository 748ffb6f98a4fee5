/*
 * Checks undo and redo in the course builder, including trials that are rolled back. A builder
 * works over several frames, so the constructor and Do wait until a build is over before the next
 * step is taken. Laid then reads the section ids of the finished course, which the tests compare
 * after going back and forth.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;
using Course = Tavrin.Protocol.Records.Course;

namespace Tavrin.Tests.Client.Menu;

public sealed class CourseHistoryTests : ClientTest
{
    private const int Straight = 30110100,
        Short = 30110200,
        Curve = 30120300;

    private readonly CourseSettingBuilder m_builder;

    /// <summary>
    /// The builder needs its course component and a setting before a step can be taken. The empty
    /// setting starts a build of its own, which has to end first.
    /// </summary>
    public CourseHistoryTests()
    {
        var board = new GameObject("board");
        m_builder = board.AddComponent<CourseSettingBuilder>();
        m_builder.Ready(board.AddComponent<Tavrin.Client.Race.Course>());
        m_builder.SetSetting(new Course());
        FramesUntil(() => !m_builder.IsExecutingBuild);
    }

    private string Laid => string.Join(' ', m_builder.GetResult()!.sectionList.Select(section => section.itemId));

    /// <summary>
    /// The step has already been started when its result arrives here as the argument. A refused
    /// step fails at once, and an accepted one is waited for, as the next call expects a builder at
    /// rest.
    /// </summary>
    private void Do(bool done)
    {
        Assert.True(done);
        FramesUntil(() => !m_builder.IsExecutingBuild);
    }

    [Fact]
    public void Steps_are_taken_back_and_done_again()
    {
        Do(m_builder.AddMoveSection(Straight, is_reverse: false));
        Do(m_builder.AddMoveSection(Curve, is_reverse: false));
        Do(m_builder.RemoveSection());
        Assert.Equal($"{Straight}", Laid);
        Do(m_builder.Undo());
        Assert.Equal($"{Straight} {Curve}", Laid);
        Do(m_builder.Undo());
        Do(m_builder.Redo());
        Assert.Equal($"{Straight} {Curve}", Laid);
        // This takes back the Curve. Adding Short then drops the step that could have been redone,
        // so Redo is refused and the Curve stays away.
        Do(m_builder.Undo());
        Do(m_builder.AddMoveSection(Short, is_reverse: false));
        Assert.False(m_builder.Redo());
        Assert.Equal($"{Straight} {Short}", Laid);
    }

    [Fact]
    public void Looking_at_another_section_and_back_is_no_step()
    {
        Do(m_builder.AddMoveSection(Straight, is_reverse: false));
        Do(m_builder.AddMoveSection(Curve, is_reverse: false));
        m_builder.SetActiveIndex(0);
        m_builder.SetActiveIndex(1);
        // Had the two changes of the active index been kept as steps, this Undo would have left
        // the Curve in place.
        Do(m_builder.Undo());
        Assert.Equal($"{Straight}", Laid);
    }

    [Fact]
    public void Only_the_last_steps_are_kept()
    {
        // Twelve steps are made but ten are remembered. Ten go back, the eleventh is refused, and
        // 12 - 10 = 2 straights remain.
        for (int i = 0; i < 12; i++)
            Do(m_builder.AddMoveSection(Straight, is_reverse: false));
        for (int i = 0; i < 10; i++)
            Do(m_builder.Undo());
        Assert.False(m_builder.Undo());
        Assert.Equal($"{Straight} {Straight}", Laid);
    }

    [Fact]
    public void A_trial_leaves_no_trace()
    {
        Do(m_builder.AddMoveSection(Straight, is_reverse: false));
        m_builder.BeginTestTransaction();
        Do(m_builder.AddMoveSection(Curve, is_reverse: false));
        Do(m_builder.AddMoveSection(Curve, is_reverse: false));
        // Steps from before the trial can't be reached while it runs, nor can those made in it.
        Assert.False(m_builder.Undo());
        m_builder.RollbackTestTransaction();
        FramesUntil(() => !m_builder.IsExecutingBuild);
        Assert.Equal($"{Straight}", Laid);
        // The rollback leaves nothing to redo, yet the Straight laid before the trial can still be
        // undone.
        Assert.False(m_builder.Redo());
        Do(m_builder.Undo());
        Assert.Equal("", Laid);
    }
}
