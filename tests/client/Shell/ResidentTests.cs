/*
 * Tests single services on one bare GameObject, without starting the scene flow. A test adds the
 * component it needs to m_resident, or none where static calls are enough, and then uses the
 * static methods of the service. Text and input tests first prepare the app's assets or touches.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Shell;

/// <summary>Services of the resident scene by themselves.</summary>
public sealed class ResidentTests : ClientTest
{
    private readonly GameObject m_resident;

    public ResidentTests() => m_resident = new GameObject("resident");

    public override void Dispose()
    {
        // The assets are released only after the base class has taken down its part.
        base.Dispose();
        DataAsset.ReleaseAll();
    }

    /// <summary>
    /// Builds the trie from the ids and passes the texts in the same order, so that the index of an
    /// id finds its text. The table lies in the assets before the TextTable component is added.
    /// </summary>
    private void PutTexts(params (string id, string text)[] texts)
    {
        var table = new TextTableFile();
        table.Set(Tavrin.Content.Tables.TrieBuilder.Build([.. texts.Select(t => t.id)]), [.. texts.Select(t => t.text)]);
        App.Assets.Put("TextTable/Texts", table);
        m_resident.AddComponent<TextTable>();
    }

    /// <summary>
    /// A text's inner ids are replaced, so the first case becomes "A and B". An unknown id comes
    /// back as itself, and unknown names or numbered places inside a text stay as written.
    /// </summary>
    [Theory]
    [InlineData("TEXT_ID_A", "A and B")]
    [InlineData("TEXT_ID_MISSING", "TEXT_ID_MISSING")]
    [InlineData("TEXT_ID_KEEPS", "{TEXT_ID_MISSING} {0} {1:N0}")]
    [InlineData("TEXT_ID_TWICE", "B B")]
    public void Nested_texts_are_expanded(string id, string expected)
    {
        PutTexts(
            ("TEXT_ID_A", "A and {TEXT_ID_B}"),
            ("TEXT_ID_B", "B"),
            ("TEXT_ID_KEEPS", "{TEXT_ID_MISSING} {0} {1:N0}"),
            ("TEXT_ID_TWICE", "{TEXT_ID_B} {TEXT_ID_B}")
        );
        Assert.Equal(expected, TextTable.GetText(id));
    }

    [Fact]
    public void Texts_that_name_each_other_or_lack_arguments_do_no_harm()
    {
        PutTexts(("TEXT_ID_A", "a{TEXT_ID_B}"), ("TEXT_ID_B", "b{TEXT_ID_A}"), ("TEXT_ID_F", "{0} of {1}"));
        // The two texts name each other without end: a, then b, then a again. The prefix proves
        // some rounds of expansion, and returning at all proves that they stop.
        Assert.StartsWith("abab", TextTable.GetText("TEXT_ID_A"));
        Assert.Equal("3 of 5", TextTable.GetText("TEXT_ID_F", 3, 5));
        // With one argument for two places the text comes back unformatted instead of throwing.
        Assert.Equal("{0} of {1}", TextTable.GetText("TEXT_ID_F", 3));
    }

    [Fact]
    public void The_screen_may_sleep_when_the_last_who_needs_it_has_gone()
    {
        Assert.False(App.Window.KeepsAwake);
        // Each caller gets its own handler, and the window stays awake until both have left.
        ScreenHelper.ISuppressHandler race = ScreenHelper.EnterNeverSleep();
        ScreenHelper.ISuppressHandler download = ScreenHelper.EnterNeverSleep();
        ScreenHelper.LeaveNeverSleep(race);
        Assert.True(App.Window.KeepsAwake);
        ScreenHelper.LeaveNeverSleep(download);
        Assert.False(App.Window.KeepsAwake);

        ScreenHelper.EnterNeverSleep();
        // This handler was left already; leaving it again must not cancel the newer entry.
        ScreenHelper.LeaveNeverSleep(race);
        Assert.True(App.Window.KeepsAwake); // not the one that was left
        ScreenHelper.LeaveNeverSleep(ScreenHelper.EnterNeverSleep());
    }

    /// <summary>
    /// The fingers start at x 100 and 300, so 200 apart. Moving by -20 and 20 makes 240, a pinch
    /// out; 20 and -20 makes 160, a pinch in; 20 and 20 keeps 200 and is neither.
    /// </summary>
    [Theory]
    [InlineData(-20, 0, 20, 0, false, true)]
    [InlineData(20, 0, -20, 0, true, false)]
    [InlineData(20, 0, 20, 0, false, false)]
    [InlineData(0, 0, 20, 0, false, true)] // one finger rests
    public void TwoFingersPinch(float ax, float ay, float bx, float by, bool is_in, bool is_out)
    {
        m_resident.AddComponent<CommonInput>();
        CommonInput.IsInputMulti = true;
        CommonInput.SetGestureState(CommonInput.GestureState.DETECT);
        Vector2 a = new(100, 300),
            b = new(300, 300);
        App.Input.Touch(0, a, TouchPhase.Began);
        App.Input.Touch(1, b, TouchPhase.Began);
        // The touches need a frame of their own as begun before they move.
        Frames(1);
        Assert.True(CommonInput.IsPush(1));
        App.Input.Touch(0, a + new Vector2(ax, ay), TouchPhase.Moved);
        App.Input.Touch(1, b + new Vector2(bx, by), TouchPhase.Moved);
        Frames(1);
        Assert.Equal((is_in, is_out), (CommonInput.GetPinchIn(out _), CommonInput.GetPinchOut(out _)));
        CommonInput.Enabled = false;
        // Both fingers are still down, so it is the switch that silences the input.
        Assert.False(CommonInput.IsInput(0));
    }

    [Fact]
    public void Last_post_on_the_error_board_counts()
    {
        m_resident.AddComponent<ExceptionBoardHolder>();
        ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.AskRetryConnection);
        // A question about retrying counts as an exception but not as an error; the message posted
        // next counts as both.
        Assert.Equal((true, false), (ExceptionBoardHolder.HasException, ExceptionBoardHolder.HasError));
        ExceptionBoardHolder.NotifyException("closed");
        Assert.Equal((true, "closed"), (ExceptionBoardHolder.HasError, ExceptionBoardHolder.CurrentErrorMessage));
        ExceptionBoardHolder.NotifyExceptionRecovery();
        Assert.False(ExceptionBoardHolder.HasException);
    }
}
