/*
 * Opens the client's dialogs and choosers and drives them through their button handlers, taps and
 * the back key. The callbacks note their results in m_told, so order and repetition show. Opening
 * and closing take frames, so the tests wait for FlagOpened before they press and for the end of
 * the dialog before they look at the answer. The choosers at the end are called directly and
 * checked by their values.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Ui;

public sealed class DialogTests : WidgetTest
{
    private readonly List<string> m_told = [];

    [Fact]
    public void A_message_box_answers_once_after_it_has_closed()
    {
        // The callback marks an answer that finds the list already filled, so a second one would
        // show as "True again".
        SelectDialog dialog = MenuUtility.InstantiateMessageBoxYesNo(
            "Really?",
            yes => m_told.Add(yes + (m_told.Count > 0 ? " again" : "")),
            "Title",
            parent: Root
        )!;
        dialog.OnOpened.AddListener(() => m_told.Add("open"));
        Assert.False(dialog.FlagOpened);
        FramesUntil(() => dialog.FlagOpened);
        // Drops the note of the opening, which would otherwise make the first answer look like a
        // repeated one.
        m_told.Clear();
        Tap("TEXT_ID_OK", frames: 1);
        // A second press while the window is closing. It must not answer twice, and the answer to
        // the first must wait until the window is gone.
        dialog.OnClickedButtonMain();
        Assert.Empty(m_told);
        // The variable is never reassigned, so this becomes true through the engine's own
        // comparison, which counts a destroyed object as null.
        FramesUntil(() => dialog == null);
        Assert.Equal(["True"], m_told);
    }

    /// <summary>
    /// Automatic closing is off, so the listener closes the window itself. Both presses call Close
    /// with a callback, yet "next" may come only once.
    /// </summary>
    [Fact]
    public void A_window_that_closes_itself_also_leads_on()
    {
        var arg = new SelectDialog.Arg("Title", "TEXT_ID_OK", parent: Root, flag_button_auto_close: false);
        SelectDialog dialog = SelectDialog.Instantiate(arg)!;
        arg.OnMainButton.AddListener(() => dialog.Close(() => m_told.Add("next")));
        dialog.LeadOn();
        FramesUntil(() => dialog.FlagOpened);
        dialog.OnClickedButtonMain();
        dialog.OnClickedButtonMain();
        FramesUntil(() => dialog == null);
        Assert.Equal(["next"], m_told);
    }

    [Fact]
    public void Parts_stand_between_title_space_and_buttons()
    {
        SelectDialog dialog = SelectDialog.Instantiate(new SelectDialog.Arg(title: "", "TEXT_ID_OK", parent: Root))!;
        TextLayout first = MenuUtility.InstantiateTextLeftLayout("first")!,
            second = MenuUtility.InstantiateTextLeftLayout("second")!;
        dialog.AddPartsObj(first);
        dialog.AddPartsObj(second);
        Frames(1);
        Assert.Equal((2, first.GameObject), (dialog.GetPartsCount(), dialog.GetPartsObject(0)));
        Assert.True(Middle(first).Y > Middle(second).Y && Middle(second).Y > Middle(dialog.ButtonLayout!).Y);
        // The later part moves up: second is now at index 0, and index 1 gives null instead of an
        // exception.
        dialog.RemoveParts(0);
        Frames(1);
        Assert.Same(second.GameObject, dialog.GetPartsObject(0));
        Assert.Null(dialog.GetPartsObject(1));
        bool closed = false;
        new SelectDialog.Arg().OnClosed.AddListener(() => closed = true);
        dialog.Close(() => closed = true);
        FramesUntil(() => closed);
    }

    /// <summary>
    /// Each round opens a box of its own and waits until it is gone, so the notes follow the order
    /// of the loop: "sub" for the round with a cancel key, "main" for the other.
    /// </summary>
    [Fact]
    public void The_back_key_cancels_and_without_a_cancel_key_confirms()
    {
        foreach (string sub in (string[])["TEXT_ID_CANCEL", ""])
        {
            SelectDialog dialog = MenuUtility.InstantiateMessageBox(
                "Title",
                "Text",
                flag_message_center: false,
                "TEXT_ID_OK",
                () => m_told.Add("main"),
                sub,
                () => m_told.Add("sub"),
                parent: Root
            )!;
            FramesUntil(() => dialog.FlagOpened);
            Frames(8);
            App.Input.Release("Escape");
            FramesUntil(() => dialog == null);
        }
        Assert.Equal(["sub", "main"], m_told);
    }

    [Fact]
    public void Choices_are_single_or_many()
    {
        // The start flags may be fewer than the choices: one flag for three choices, or none for
        // four.
        CheckBox single = CheckBox.Instantiate(new CheckBox.Arg(["a", "b", "c"], [true], flag_multi: false, Root))!,
            many = CheckBox.Instantiate(new CheckBox.Arg(["a", "b", "c", "d"], [], flag_multi: true, Root))!;
        single.OnClickedButton(2);
        Assert.Equal([false, false, true], single.GetCheckList()!);
        // Index -1 stands for all choices, but only where many are allowed. Here it must not tick
        // the others, or the box would still be valid after choice 2 is cleared.
        single.SetCheckFlag(index: -1, true);
        single.SetCheckFlag(2, false);
        Assert.False(single.IsValid());
        many.SetCheckFlag(index: -1, true);
        Assert.True(many.IsAllChecked());
        // A click on a ticked choice clears it where many are allowed, and the others stay.
        many.OnClickedButton(1);
        Assert.Equal([true, false, true, true], many.GetCheckList()!);
    }

    /// <summary>
    /// Starting at the limit of 5, one step up goes round to 1, and the maximum key leads back to
    /// 5. With IsLimitStop set, the press stays at 5, which gives the third note.
    /// </summary>
    [Fact]
    public void A_count_goes_round_at_its_limits_and_runs_while_held()
    {
        var arg = new MultipleSelect.Arg(5, 5, 1, Root);
        MultipleSelect select = MultipleSelect.Instantiate(arg)!;
        arg.OnExecute.AddListener(v => m_told.Add(v.ToString()));
        select.OnClickedButtonInc(1);
        select.OnClickedButtonMax();
        arg.IsLimitStop = true;
        select.OnPressButtonInc();
        select.OnClickedButtonDec(1); // the press counts, not the click after it
        select.OnPointerUpButton();
        Frames(1);
        Assert.Equal(["1", "5", "5"], m_told);

        // The first ten calls move the value by one step only, from 1 to 2. At that pace 200 more
        // would reach just 22, so arriving at 999 proves that the steps speed up; the limit stop
        // keeps it from going round.
        select.ChangeInfo(1, 999, 1);
        for (int i = 0; i < 10; i++)
            select.OnPressButtonInc();
        Assert.Equal(2, arg.Value);
        for (int i = 0; i < 200; i++)
            select.OnPressButtonInc();
        Assert.Equal(999, arg.Value);
    }

    /// <summary>
    /// Left from index 0 goes to the last page, 2; right from there returns to 0 and then moves on
    /// to 1.
    /// </summary>
    [Fact]
    public void Pages_turn_round()
    {
        var arg = new SideSelect.Arg(title: "", 0, ["a", "b", "c"], parent: Root);
        SideSelect select = SideSelect.Instantiate(arg)!;
        arg.OnChanged.AddListener(i => m_told.Add(i.ToString()));
        select.OnClickedButtonArrowL();
        select.OnClickedButtonArrowR();
        select.OnClickedButtonArrowR();
        Assert.Equal(["2", "0", "1"], m_told);
    }
}
