/*
 * Drives buttons with simulated touches and keys, frame by frame, and checks which of their events
 * come. Make wires a button so that its events land in m_told under its name, and the tests
 * compare that list with the expected order. The frame counts passed with the touches matter: they
 * decide between click, hold, flick and a touch that is ignored, so changing one can change the
 * case that is tested.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Ui;

public sealed class ButtonTests : WidgetTest
{
    /// <summary>
    /// Collects the events of all buttons of a test in the order they came, so that an event too
    /// many fails the comparison just as a missing one does.
    /// </summary>
    private readonly List<string> m_told = [];

    /// <summary>
    /// A click is noted as the bare name, the other events with a suffix; a flick adds its rounded
    /// horizontal way, as in "f flick 60". The closing frame lets the new button take its place
    /// before a test asks for its middle.
    /// </summary>
    private ButtonEx Make(string name, ButtonEx.EventType type = ButtonEx.EventType.Click, float y = 0, Transform? parent = null)
    {
        ButtonEx button = Add<ButtonEx>(parent);
        button.RectTransform!.AnchoredPosition = new Vector2(0, y);
        button.ButtonEventType = type;
        button.Clicked.AddListener(() => m_told.Add(name));
        button.OnPress.AddListener(() => m_told.Add(name + " press"));
        button.OnHold.AddListener(() => m_told.Add(name + " hold"));
        button.OnFlick.AddListener(way => m_told.Add($"{name} flick {MathF.Round(way.X)}"));
        Frames(1);
        return button;
    }

    /// <summary>
    /// The first touch of b follows the click on a at once and is swallowed. The eight frames after
    /// it outlast the lock, so the next tap on b counts and the list reads a, b.
    /// </summary>
    [Fact]
    public void After_a_click_no_button_answers_for_six_frames()
    {
        ButtonEx a = Make("a"),
            b = Make("b", y: 200);
        Touch(Middle(a), TouchPhase.Began);
        Touch(Middle(a), TouchPhase.Ended);
        Touch(Middle(b), TouchPhase.Began);
        Touch(Middle(b), TouchPhase.Ended, 8);
        Tap(b);
        Assert.Equal(["a", "b"], m_told);

        // Nor does a window that takes any touch: quick ones would turn pages that nobody has seen.
        Image window = Add<Image>();
        window.TakesTouches = true;
        TouchAnywhere.Add(window.GameObject, () => m_told.Add("window"));
        Frames(1);
        TapTwice();
        Assert.Equal(["a", "b"], m_told);
        // After this pause the first tap of the pair is taken and the second falls into the lock
        // that the first one started, so "window" is noted once.
        Frames(60);
        TapTwice();
        Assert.Equal(["a", "b", "window"], m_told);

        void TapTwice()
        {
            for (int touch = 0; touch < 2; touch++)
            {
                Touch(Middle(window), TouchPhase.Began);
                Touch(Middle(window), TouchPhase.Ended);
            }
        }
    }

    /// <summary>
    /// Both buttons lie at the same place, and a click on the first swaps it for the second. Seven
    /// frames are more than the lock of six, so what keeps the tap off here is that a different
    /// button now lies under the finger.
    /// </summary>
    [Fact]
    public void The_second_half_of_a_double_click_presses_nothing_that_came_under_the_finger()
    {
        ButtonEx opens = Make("opens"),
            comes = Make("comes");
        comes.GameObject.SetActive(false);
        opens.Clicked.AddListener(() =>
        {
            opens.GameObject.SetActive(false);
            comes.GameObject.SetActive(true);
        });
        Touch(Middle(opens), TouchPhase.Began);
        Touch(Middle(opens), TouchPhase.Ended, 7);
        Tap(comes);
        Assert.Equal(["opens"], m_told);
        Frames(10);
        Touch(Middle(comes), TouchPhase.Began);
        Touch(Middle(comes), TouchPhase.Ended, 7);
        Tap(comes); // the same key again is meant
        Assert.Equal(["opens", "comes", "comes"], m_told);
    }

    /// <summary>
    /// Forty frames are enough for a hold, and the release after it must not add "h". The repeating
    /// button is held for 108 frames and presses four times in that span, the first press included.
    /// </summary>
    [Fact]
    public void A_hold_is_never_followed_by_a_click_and_presses_repeat()
    {
        ButtonEx held = Make("h", ButtonEx.EventType.Click | ButtonEx.EventType.Hold),
            repeated = Make("r", ButtonEx.EventType.Press, 200);
        repeated.IsEnablePressRepeat = true;
        Touch(Middle(held), TouchPhase.Began, 40);
        Touch(Middle(held), TouchPhase.Ended, 8);
        Touch(Middle(repeated), TouchPhase.Began, 108); // 3.6 s
        Touch(Middle(repeated), TouchPhase.Ended, 8);
        Assert.Equal(["h hold", "r press", "r press", "r press", "r press"], m_told);
    }

    [Fact]
    public void A_button_that_hides_under_a_finger_is_not_held_when_it_comes_back()
    {
        ButtonEx held = Make("h", ButtonEx.EventType.Click | ButtonEx.EventType.Hold);
        Touch(Middle(held), TouchPhase.Began, 8);
        // Hiding must end the touch: if it lived on, the 40 frames after the button comes back
        // would be enough for a hold, as the second half of the test shows.
        held.GameObject.SetActive(false);
        Touch(Middle(held), TouchPhase.Ended, 8);
        held.GameObject.SetActive(true);
        Frames(40);
        Assert.Empty(m_told);
        Touch(Middle(held), TouchPhase.Began, 40);
        Touch(Middle(held), TouchPhase.Ended);
        Assert.Equal(["h hold"], m_told);
    }

    /// <summary>
    /// Both cases move the finger by 60 and differ only in the frames before the move: after 3 it
    /// is a flick, after 14 a click in spite of the way covered.
    /// </summary>
    [Theory]
    [InlineData(3, "f flick 60")]
    [InlineData(14, "f")]
    public void A_quick_swipe_is_a_flick_and_a_slow_one_a_click(int frames, string expected)
    {
        ButtonEx button = Make("f", ButtonEx.EventType.Click | ButtonEx.EventType.Flick);
        button.IsEnableFlick = true;
        Vector2 at = Middle(button);
        Touch(at, TouchPhase.Began, frames);
        Touch(at + new Vector2(60, 0), TouchPhase.Moved);
        Touch(at + new Vector2(60, 0), TouchPhase.Ended, 8);
        Assert.Equal([expected], m_told);
    }

    [Fact]
    public void One_finger_at_a_time_in_a_group()
    {
        Transform group = Add<ButtonExGroup>(height: 600).Transform;
        ButtonEx a = Make("a", parent: group),
            b = Make("b", y: 200, parent: group);
        a.IsGroupable = b.IsGroupable = true;
        Touch(Middle(a), TouchPhase.Began);
        // Goes to the input directly to name finger 1, while the first finger still rests on a.
        App.Input.Touch(1, Middle(b), TouchPhase.Began);
        Frames(1);
        Assert.Equal((true, false), (a.IsPressed, b.IsPressed));
        App.Input.Touch(1, Middle(b), TouchPhase.Ended);
        Touch(Middle(a), TouchPhase.Ended, 8);
        // With both fingers lifted the group is free again, so b can be clicked; its touch from
        // before has left no entry.
        Tap(b);
        Assert.Equal(["a", "b"], m_told);
    }

    [Fact]
    public void A_plate_shows_that_it_is_pressed_until_the_finger_leaves()
    {
        ButtonEx plate = Make("plate");
        Image image = plate.GameObject.AddComponent<Image>();
        (image.IsSurface, image.Surface) = (true, [new Shape()]);
        Frames(1);
        Touch(Middle(plate), TouchPhase.Began);
        Assert.NotEqual(Color.White, image.Triangles[0].Color);
        Touch(Vector2.One, TouchPhase.Moved);
        Assert.Equal(Color.White, image.Triangles[0].Color);
        Touch(Middle(plate), TouchPhase.Moved);
        Assert.NotEqual(Color.White, image.Triangles[0].Color);
        Touch(Middle(plate), TouchPhase.Ended, 8);
        Assert.Equal(Color.White, image.Triangles[0].Color);
    }

    /// <summary>
    /// Each step takes away the button that answered last: above is hidden, then below is made not
    /// interactable, and only then does the manager report the key.
    /// </summary>
    [Fact]
    public void The_back_key_clicks_the_topmost_button_or_tells_the_manager()
    {
        ButtonEx below = Make("below"),
            above = Make("above");
        below.IsClickOnEscape = above.IsClickOnEscape = true;
        ButtonExEscManager manager = Add<ButtonExEscManager>();
        manager.OnEscape.AddListener(() => m_told.Add("nobody"));
        Back();
        above.GameObject.SetActive(false);
        Back();
        below.IsInteractable = false;
        Back();
        Assert.Equal(["above", "below", "nobody"], m_told);

        void Back()
        {
            // Waits out the six frames in which no button answers after a click; otherwise the key
            // could be lost to the click before it.
            Frames(10);
            App.Input.Release("Escape");
            Frames(2);
        }
    }
}
