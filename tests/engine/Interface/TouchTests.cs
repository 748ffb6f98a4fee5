/*
 * Drives buttons, lists, sliders, drop-downs and text fields with simulated touches, wheel turns
 * and keys, then checks what they tell and where they stand. App.Input receives the input and a
 * frame has to run before its effect can be read; several inputs given before one frame are worked
 * off in their order. Listeners write into m_told, so a test sees the order of calls as well as
 * their number. Touches are given in window pixels but sizes in canvas units, two to a pixel in
 * the usual window. List builds the scrolling lists.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

public sealed class TouchTests : InterfaceTest
{
    /// <summary>
    /// xUnit makes a new instance for each test, so this starts empty every time.
    /// </summary>
    private readonly List<string> m_told = [];

    [Fact]
    public void The_topmost_element_takes_the_touch_also_when_invisible()
    {
        Button back = Add<Button>(Root.Transform, 400, 400, "back"),
            front = Add<Button>(Root.Transform, 200, 200, "front");
        back.AddComponent<Image>();
        Image cover = front.AddComponent<Image>();
        cover.Alpha = 0;
        back.Clicked.AddListener(() => m_told.Add("back"));
        front.Clicked.AddListener(() => m_told.Add("front"));
        Frames(1);
        Tap(Middle(front));
        // The front button reaches 100 units, or 50 pixels, from its middle and the back one 100
        // pixels, so a tap 80 pixels aside meets the back one alone.
        Tap(Middle(front) + new Vector2(80, 0));
        var under = new List<Graphic>();
        App.Interface.ElementsAt(Middle(front), under);
        // Elements come topmost first, and the cover is among them although its alpha is 0.
        Assert.Equal(["front", "back"], under.Select(g => g.Name));
        cover.TakesTouches = false;
        Tap(Middle(front));
        // The group refuses touches for the elements in it, so the tap goes through to the back
        // even though the cover itself accepts touches again.
        front.AddComponent<CanvasGroup>().TakesTouches = false;
        cover.TakesTouches = true;
        Frames(1);
        Tap(Middle(front));
        Assert.Equal(["front", "back", "back", "back"], m_told);
    }

    [Fact]
    public void A_small_key_is_felt_larger_than_it_is_drawn_but_not_over_another()
    {
        Add<Image>(Root.Transform, 400, 400).TakesTouches = true;
        Button small = Add<Button>(Root.Transform, 30, 30),
            other = Add<Button>(Root.Transform, 30, 30);
        // The keys are 15 pixels wide and their middles 16 pixels apart, so the two almost touch.
        other.RectTransform!.AnchoredPosition = new Vector2(32, 0);
        small.Clicked.AddListener(() => m_told.Add("small"));
        other.Clicked.AddListener(() => m_told.Add("other"));
        Frames(2);
        // The drawn key ends 7.5 pixels from its middle. A tap 18 pixels to the left still counts,
        // one at 20 does not, and 16 to the right is the middle of the other key, which wins over
        // the wider reach of this one.
        foreach (int beside in (int[])[-18, -20, 16])
            Tap(Middle(small) + new Vector2(beside, 0));
        Assert.Equal(["small", "other"], m_told);
    }

    [Fact]
    public void A_drop_down_list_opens_where_there_is_room_and_closes_with_a_choice()
    {
        Dropdown field = Add<Dropdown>(Root.Transform, 400, 80);
        // Low on the canvas there is too little room below the field for four rows of 80, so the
        // list has to open upwards.
        field.RectTransform!.AnchoredPosition = new Vector2(0, -700);
        ColumnLayout list = Add<ColumnLayout>(field.Transform, 400, 300);
        list.AddComponent<SizeFitter>();
        field.List = list.GameObject;
        field.Row = Add<Button>(list.Transform, 400, 80);
        field.Row.AddComponent<LayoutElement>().Preferred = new Vector2(400, 80);
        list.GameObject.SetActive(false);
        field.Options = ["a", "b", "c", "d"];
        field.Changed.AddListener(v => m_told.Add(field.Options[v]));
        Frames(1);
        Tap(Middle(field));
        Assert.True(field.IsOpen);
        Assert.True(App.Interface.ScreenPlace(list.RectTransform!).Y > App.Interface.ScreenPlace(field.RectTransform!).YMax);
        // The row given as field.Row is itself child 0 of the list, so child 3 stands for option
        // 2, which is "c".
        Tap(Middle(list.Transform.GetChild(3).GameObject.GetComponent<Button>()!));
        Assert.Equal((false, 2), (field.IsOpen, field.Value));
        Tap(Middle(field));
        // A tap in the corner of the window closes the list without a choice, so nothing more is
        // told.
        Tap(Vector2.One);
        Assert.False(field.IsOpen);
        Tap(Middle(field));
        App.Input.Press("Escape");
        Frames(1);
        App.Input.Release("Escape");
        Frames(1);
        // The open list uses up the Escape key; otherwise the same key would also count as a step
        // back.
        Assert.Equal((false, false), (field.IsOpen, App.Input.IsBackReleased));
        Assert.Equal(["c"], m_told);
    }

    [Fact]
    public void Pressing_elsewhere_clears_the_selection_before_scripts_update()
    {
        Button key = Add<Button>(Root.Transform, 200, 200);
        key.AddComponent<Image>();
        SelectionWatcher watcher = Root.AddComponent<SelectionWatcher>();
        Frames(1);
        App.Input.Touch(0, Middle(key), TouchPhase.Began);
        Frames(1);
        // The watcher notes the selection in its own update. Seeing the key in the very frame of
        // the touch shows that touches are handled before scripts update.
        Assert.Same(key.GameObject, watcher.Seen);
        App.Input.Touch(0, Middle(key), TouchPhase.Ended);
        Frames(1);
        App.Input.Touch(0, Vector2.One, TouchPhase.Began);
        Frames(1);
        Assert.Null(watcher.Seen);
    }

    [Fact]
    public void The_wheel_presses_no_key_that_lies_under_the_mouse()
    {
        Button key = Add<Button>(Root.Transform, 600, 400);
        key.AddComponent<Image>();
        key.Clicked.AddListener(() => m_told.Add("click"));
        Frames(1);
        App.Input.TurnWheel(Middle(key), -Vector2.UnitY);
        // A wheel turn that nobody takes is played as a pinch of two touches, here right over the
        // key. Ten frames let it run to its end, and neither touch may count as a click.
        Frames(10);
        Assert.Empty(m_told);
        Tap(Middle(key));
        Assert.Equal(["click"], m_told);
    }

    [Fact]
    public void Dragging_a_list_lets_go_of_the_key_without_a_click()
    {
        ScrollView scroll = List(50);
        // The button sits on a row inside the list, so both have a claim to the same touch.
        Button key = scroll.Content!.GetChild(0).GameObject.AddComponent<Button>();
        key.Clicked.AddListener(() => m_told.Add("click"));
        key.Released.AddListener(() => m_told.Add("release"));
        Frames(1);
        Vector2 at = Middle(key);
        App.Input.Touch(0, at, TouchPhase.Began);
        Frames(1);
        // The finger moves 50 pixels in five steps. On the way the list takes the touch over from
        // the key, which then tells of a release but not of a click.
        for (int i = 1; i < 6; i++)
        {
            App.Input.Touch(0, at + new Vector2(0, 10 * i), TouchPhase.Moved);
            Frames(1);
        }
        App.Input.Touch(0, at + new Vector2(0, 50), TouchPhase.Ended);
        Frames(1);
        Assert.Equal(["release"], m_told);
        // The top is 1 and the bottom 0, so pulling the rows up makes the value smaller.
        Assert.True(scroll.NormalizedPosition.Y < 1);
    }

    [Fact]
    public void A_list_starts_without_a_jump_and_a_slider_at_the_smallest_step()
    {
        ScrollView scroll = List(50);
        Slider slider = Add<Slider>(Root.Transform, 400, 80);
        slider.RectTransform!.AnchoredPosition = new Vector2(0, -700);
        Frames(1);
        float before = scroll.Content!.AnchoredPosition.Y,
            farthest = 0;
        Vector2 at = Middle(scroll);
        App.Input.Touch(0, at, TouchPhase.Began);
        Frames(1);
        // The finger moves one pixel a frame, which is two canvas units.
        for (int i = 1; i <= 60; i++)
        {
            App.Input.Touch(0, at + new Vector2(0, i), TouchPhase.Moved);
            Frames(1);
            farthest = Math.Max(farthest, scroll.Content.AnchoredPosition.Y - before);
            before = scroll.Content.AnchoredPosition.Y;
        }
        App.Input.Touch(0, at, TouchPhase.Cancelled);
        Frames(1);
        // A list waits for some movement before it follows. If it made up for that distance at
        // once, one frame would show a leap of more than 4 units; the lower bound makes sure that
        // the list moved at all.
        Assert.InRange(farthest, 0.1f, 4);

        App.Input.Touch(0, Middle(slider), TouchPhase.Began);
        Frames(1);
        float pressed = slider.Value;
        // Three pixels must already change the value, so a slider may not wait for a longer way as
        // a list does.
        App.Input.Touch(0, Middle(slider) + new Vector2(3, 0), TouchPhase.Moved);
        Frames(1);
        Assert.True(slider.Value > pressed);
    }

    [Fact]
    public void A_list_runs_on_until_a_finger_catches_it_and_stays_where_it_was_held()
    {
        ScrollView scroll = List(200);
        foreach (Transform row in scroll.Content!.Children)
            row.GameObject.AddComponent<Button>().Clicked.AddListener(() => m_told.Add("click"));
        Frames(1);
        Vector2 at = Middle(scroll);
        Swipe(rest: 0);
        float flicked = scroll.NormalizedPosition.Y;
        Frames(5);
        // The finger left while still moving, so the list runs on by itself.
        Assert.True(scroll.NormalizedPosition.Y < flicked);
        // The touch lands on a running list: it stops the list and is not passed on to the row
        // below as a click.
        Tap(at);
        float caught = scroll.NormalizedPosition.Y;
        Assert.Empty(m_told);
        // Holding still for 30 frames before letting go takes all speed out of the swipe, so the
        // list stays where it was held.
        Swipe(rest: 30);
        float held = scroll.NormalizedPosition.Y;
        Assert.True(held < caught);
        Frames(10);
        Assert.Equal(held, scroll.NormalizedPosition.Y, 3);
        // Now the list stands still, and the same tap is a click.
        Tap(at);
        Assert.Equal(["click"], m_told);

        void Swipe(int rest)
        {
            App.Input.Touch(0, at, TouchPhase.Began);
            Frames(1);
            for (int i = 1; i < 6; i++)
            {
                App.Input.Touch(0, at + new Vector2(0, 30 * i), TouchPhase.Moved);
                Frames(1);
            }
            Frames(rest);
            // The release is at the place of the last move, so it adds no movement of its own.
            App.Input.Touch(0, at + new Vector2(0, 150), TouchPhase.Ended);
            Frames(1);
        }
    }

    [Fact]
    public void Scroll_positions_count_from_the_top_and_run_over_while_pulled()
    {
        // Both lists lie in the same place, and the later one is in front. Its two rows fill 200
        // of 600 units, so there is nothing to scroll, yet it too must start at 1.
        ScrollView scroll = List(50),
            shorter = List(2);
        Frames(1);
        Assert.Equal((1, 1), (scroll.NormalizedPosition.Y, shorter.NormalizedPosition.Y));
        scroll.NormalizedPosition = new Vector2(0, 0);
        Assert.Equal(0, scroll.NormalizedPosition.Y, 4);
        scroll.NormalizedPosition = new Vector2(0, 1);
        Vector2 at = Middle(scroll);
        App.Input.Touch(0, at, TouchPhase.Began);
        Frames(1);
        for (int i = 1; i < 6; i++)
        {
            // Pulling down from the top goes past the end, which shows as a position above 1.
            App.Input.Touch(0, at - new Vector2(0, 20 * i), TouchPhase.Moved);
            Frames(1);
        }
        shorter.GameObject.SetActive(false);
        Assert.True(shorter.NormalizedPosition.Y > 1); // the front one took the drag
        // The release is given while the list is hidden, but no frame runs until it is shown
        // again. The 90 frames after that let it swing back to its end.
        App.Input.Touch(0, at, TouchPhase.Ended);
        shorter.GameObject.SetActive(true);
        Frames(90);
        Assert.Equal(1, shorter.NormalizedPosition.Y, 4);
    }

    [Fact]
    public void The_mouse_takes_a_thumb_along_and_turns_a_row_of_keys_sideways()
    {
        ScrollView scroll = List(50);
        Image rail = Add<Image>(scroll.Transform, 14, 600),
            thumb = Add<Image>(rail.Transform, 14, 100);
        scroll.Thumb = thumb.RectTransform;
        Frames(2);
        Vector2 at = Middle(thumb);
        App.Input.Touch(0, at, TouchPhase.Began);
        Frames(1);
        Assert.Equal(1, scroll.NormalizedPosition.Y, 2); // it stays under the finger
        // The thumb follows the height of the finger; the 500 pixels to the side must not make it
        // let go.
        App.Input.Touch(0, at - new Vector2(500, 100), TouchPhase.Moved);
        Frames(1);
        Assert.InRange(scroll.NormalizedPosition.Y, 0.5f, 0.9f);
        // The place of the release counts as well, though no move came before it. Far below the
        // rail the position stops at 0 and doesn't run over as it does under a pulling finger.
        App.Input.Touch(0, at - new Vector2(0, 2000), TouchPhase.Ended);
        Frames(1);
        Assert.Equal(0, scroll.NormalizedPosition.Y, 3);

        (scroll.IsHorizontal, scroll.IsVertical) = (true, false);
        // Left on, the fitter would set the size of the content again and undo the next line.
        scroll.Content!.GetComponent<SizeFitter>()!.Enabled = false;
        scroll.Content.SetSize(new Vector2(2000, 600));
        Frames(1);
        float before = scroll.NormalizedPosition.X;
        App.Input.TurnWheel(Middle(scroll), Vector2.UnitX);
        Frames(1);
        Assert.True(scroll.NormalizedPosition.X > before);
    }

    [Fact]
    public void Beside_a_column_the_wheel_scrolls_its_only_list_unless_a_picture_lies_there()
    {
        // With a reference narrower than the window, the canvas becomes a column in the middle and
        // leaves bare strips on both sides. A point at x = 20 lies in the left strip.
        Root.GetComponent<Canvas>()!.ReferenceSize = new Vector2(500, 1920);
        Image ground = Add<Image>(Root.Transform, 3000, 3000);
        ground.TakesTouches = true;
        ScrollView scroll = List(50);
        scroll.AddComponent<Clip>();
        Frames(2);
        Vector2 level = new(20, Middle(scroll).Y);
        // With a single list the height of the mouse doesn't matter: level with the list or in the
        // corner, the wheel reaches it.
        foreach (Vector2 at in (Vector2[])[level, Vector2.One])
            Assert.True(Scrolls(at));
        Assert.False(Scrolls(new Vector2(Middle(scroll).X, 1))); // inside the column it means what lies there

        ScrollView second = List(50);
        second.AddComponent<Clip>();
        scroll.RectTransform!.AnchoredPosition = new Vector2(0, 500);
        second.RectTransform!.AnchoredPosition = new Vector2(0, -500);
        Frames(1);
        // The lists now reach from 200 to 800 units above and below the middle. The old level lies
        // in the gap between them, so neither is meant; at the height of one list, that one is.
        Assert.False(Scrolls(level));
        Assert.True(Scrolls(Middle(scroll) with { X = 20 }));

        ground.AddComponent<TouchArea>();
        // This removes the Image but keeps its object, so the TouchArea now lies beside the
        // column, and there the wheel no longer reaches the list.
        EngineObject.Destroy(ground);
        Frames(1);
        Assert.False(Scrolls(Middle(scroll) with { X = 20 }));

        bool Scrolls(Vector2 at)
        {
            float before = scroll.HeightAbove;
            App.Input.TurnWheel(at, -Vector2.UnitY);
            Frames(10);
            return scroll.HeightAbove > before;
        }
    }

    [Fact]
    public void Calls_that_scenes_bind_run_first_and_survive_clearing()
    {
        Button key = Add<Button>(Root.Transform, 200, 200);
        key.AddComponent<Image>();
        SelectionWatcher listener = Root.AddComponent<SelectionWatcher>();
        // Bound calls and listeners write into one list, so their order can be compared.
        listener.Told = m_told;
        key.Clicked.Bound.Add(
            new BoundCall
            {
                Target = listener,
                Method = nameof(SelectionWatcher.OnClicked),
                Argument = 2,
            }
        );
        key.Clicked.AddListener(() => m_told.Add("code"));
        Frames(1);
        Tap(Middle(key));
        // RemoveAllListeners drops the listener added in code and leaves Bound alone, so the
        // second tap tells "bound 2" only.
        key.Clicked.RemoveAllListeners();
        Tap(Middle(key));
        Assert.Equal(["bound 2", "code", "bound 2"], m_told);
    }

    [Fact]
    public void A_field_takes_what_its_kind_and_length_allow()
    {
        InputField field = Add<InputField>(Root.Transform, 400, 80);
        field.AddComponent<Image>();
        field.Label = Add<Label>(field.Transform);
        field.MaxLength = 5;
        field.Submitted.AddListener(text => m_told.Add(text));
        Frames(1);
        Tap(Middle(field));
        Assert.True(field.IsFocused);
        App.Input.Compose("に");
        Frames(1);
        // Text still being composed shows in the label but is not yet part of the field's text.
        Assert.Equal(("", "に"), (field.Text, field.Label.ShownText));
        App.Input.Compose("");
        App.Input.Type("<b>日本語");
        Frames(1);
        // Six characters were typed and five are allowed, so the last one is dropped. The tag is
        // shown as it was typed.
        Assert.Equal(("<b>日本", "<b>日本"), (field.Text, field.Label.ShownText));
        // Left steps before the last character and Backspace removes the one ahead of it. Home and
        // Delete then take the "<", and Return submits what is left.
        foreach (string key in (string[])["Left", "Backspace", "Home", "Delete", "Return"])
        {
            App.Input.Press(key);
            Frames(1);
        }
        Assert.Equal("b>本", Assert.Single(m_told));
        field.Kind = InputKind.Number;
        // Text set by code goes through the same filter as typed text.
        field.Text = "a1b2";
        Assert.Equal("12", field.Text);
    }

    [Fact]
    public void A_finger_selects_in_a_field_and_keys_lead_on()
    {
        InputField first = Add<InputField>(Root.Transform, 400, 80),
            second = Add<InputField>(Root.Transform, 400, 80);
        second.RectTransform!.AnchoredPosition = new Vector2(0, -200);
        foreach (InputField field in (InputField[])[first, second])
        {
            field.AddComponent<Image>();
            field.Label = Add<Label>(field.Transform, 400, 80);
            field.Text = "Red Kite";
        }
        Frames(1);
        // One pixel less than half the width keeps both ends of the drag inside the field.
        Vector2 aside = new(App.Interface.ScreenPlace(first.RectTransform!).Width / 2 - 1, 0);
        App.Input.Touch(0, Middle(first) - aside, TouchPhase.Began);
        Frames(1);
        App.Input.Touch(0, Middle(first) + aside, TouchPhase.Moved);
        Frames(1);
        App.Input.Touch(0, Middle(first) + aside, TouchPhase.Ended);
        // All of this falls into one frame: x replaces the text the finger selected, Tab moves on,
        // and y replaces the whole text of the second field.
        App.Input.Type("x");
        App.Input.Press("Tab");
        App.Input.Type("y");
        Frames(1);
        Assert.Equal(("x", "y"), (first.Text, second.Text));

        int entered = 0;
        first.Entered.AddListener(second.Focus);
        second.Entered.AddListener(() => entered++);
        first.Focus();
        App.Input.Press("Return");
        App.Input.Type("z");
        Frames(2);
        // The z arrives in the second field though typed in the same frame, and the Return that
        // led there must not count as entered there too.
        Assert.Equal(("z", 0), (second.Text, entered));
    }

    [Fact]
    public void A_field_edits_by_letters_words_and_selections()
    {
        InputField field = Add<InputField>(Root.Transform, 400, 80);
        field.AddComponent<Image>();
        field.Label = Add<Label>(field.Transform);
        field.Text = "Red Kite";
        int entered = 0;
        field.Entered.AddListener(() => entered++);
        Frames(1);
        field.Focus();
        // Each row goes on from the text, caret, clipboard and undo steps that the row before
        // left, so the order matters. Backspace takes the flag, the blank and the e with its
        // accent as one character each. In the row with three undos, the first takes back the
        // paste, the second the removed word and the third the typing of "slow".
        foreach (
            (string keys, string typed, string expected) in (ReadOnlySpan<(string, string, string)>)
                [
                    ("", "Zoe\u0301 🏁", "Zoe\u0301 🏁"), // what stood there was selected
                    ("Backspace Backspace Backspace", "", "Zo"),
                    ("Home Shift+Right Ctrl+X End Ctrl+V", "", "oZ"),
                    ("", " fast car", "oZ fast car"),
                    ("Ctrl+Backspace Shift+Ctrl+Left", "slow", "oZ slow"),
                    ("Ctrl+A Ctrl+C Right Ctrl+V", "", "oZ slowoZ slow"),
                    ("Ctrl+Z Ctrl+Backspace Ctrl+Z Ctrl+Z", "", "oZ fast "),
                    ("Ctrl+Y", "", "oZ slow"),
                ]
        )
        {
            // All in one frame: fast fingers, or a slow picture.
            foreach (string key in keys.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                App.Input.Press(key);
            App.Input.Type(typed);
            Frames(1);
            Assert.Equal(expected, field.Text);
        }
        field.Text = "";
        field.IsMultiLine = true;
        App.Input.Type("one\ntwo\nthree");
        Frames(1);
        // Up and Home lead to the start of "two", which is selected and cut, leaving an empty
        // line. The first Down reaches the last line; the second can go no lower and moves to its
        // end, where the "!" lands.
        foreach (string key in (string[])["Up", "Home", "Shift+End", "Ctrl+X", "Down", "Down"])
            App.Input.Press(key);
        App.Input.Type("!");
        Frames(1);
        Assert.Equal("one\n\nthree!", field.Text);
        field.IsMultiLine = false;
        field.Text = "oZ\nslow";
        App.Input.Press("End");
        Frames(1);
        Assert.Equal("oZ slow", field.Text); // lines become words
        App.Input.Compose("に");
        Frames(1);
        App.Input.Press("Escape"); // ends the composition, not the window
        App.Input.Release("Escape");
        App.RunFrame();
        Assert.False(App.Input.IsBackReleased);
        Assert.Equal("oZ slow", field.Label.ShownText);
        App.Input.Press("Return");
        Frames(1);
        // Escape ended only the composition and left the field focused, so Return still counts and
        // then takes the focus away.
        Assert.Equal((1, false), (entered, field.IsFocused));
    }

    private ScrollView List(int rows)
    {
        ScrollView scroll = Add<ScrollView>(Root.Transform, 400, 600);
        scroll.AddComponent<TouchArea>();
        ColumnLayout content = Add<ColumnLayout>(scroll.Transform);
        RectTransform place = content.RectTransform!;
        // Anchors and pivot at the upper edge make the content grow downwards, with position 0 as
        // the top of the list.
        place.AnchorMin = new Vector2(0, 1);
        place.AnchorMax = Vector2.One;
        place.Pivot = new Vector2(0.5f, 1);
        place.AnchoredPosition = Vector2.Zero;
        // The fitter takes the height from the rows: 50 rows of 100 make 5000 units in a view of
        // 600.
        content.AddComponent<SizeFitter>();
        for (int i = 0; i < rows; i++)
            Cell<Image>(content.Transform, 400, 100);
        scroll.Content = place;
        return scroll;
    }
}

/// <summary>
/// Shows tests what a script sees in its update, and serves as the target of a bound call.
/// </summary>
public sealed class SelectionWatcher : Component
{
    public GameObject? Seen;
    public List<string> Told = [];

    protected override void OnUpdate() => Seen = App.Current.Interface.Selected;

    /// <summary>
    /// BoundCall finds this method by its name and hands its Argument over as the number.
    /// </summary>
    public void OnClicked(int which) => Told.Add("bound " + which);
}
