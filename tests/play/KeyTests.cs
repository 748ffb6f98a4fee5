/*
 * Drives the running game with simulated keys and checks what they reach: yes/no dialogs, the
 * consent dialog, buttons in the scene, lesson arrows, notices, text fields and menu sounds. Most
 * tests put a dialog, scene or node in place, wait some frames until it can answer, call Press and
 * then look at a flag or counter that a callback has set. They share one RunningGame through the
 * class fixture, so whatever a test leaves standing would take the keys of the next one. That is
 * why many end by destroying what they made and waiting until it is gone.
 */
using System.Numerics;
using Tavrin.Client.Corvane;
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tutorial = Tavrin.Protocol.Definitions.Tutorial;

namespace Tavrin.Tests.Play;

/// <summary>The keyboard touches what stands in front.</summary>
public sealed class KeyTests(RunningGame game) : IClassFixture<RunningGame>
{
    /// <summary>
    /// Holds the key down for one frame, then lets 90 frames pass after the release. Callers can
    /// therefore assert right away, because closing dialogs and scene changes have had that time to
    /// happen.
    /// </summary>
    private void Press(string key)
    {
        game.App.Input.Press(key);
        game.Wait(1);
        game.App.Input.Release(key);
        game.Wait(90);
    }

    /// <summary>
    /// A null in the third place means that the key gives no answer at all, while false is a clear
    /// no. Return without TakeReturn is the null case; Escape says no. The rows with 4 press the
    /// key only four frames after the dialog was made, and the outcome must be the same as after
    /// 60.
    /// </summary>
    [Theory]
    [InlineData("Return", true, true)]
    [InlineData("Space", true, true)]
    [InlineData("Return", false, null)]
    [InlineData("Escape", true, false)]
    [InlineData("Return", true, true, 4)] // sooner than its keys answer
    [InlineData("Return", false, null, 4)]
    [InlineData("Escape", true, false, 4)]
    public void Return_says_yes_only_where_nothing_is_spent(string key, bool is_harmless, bool? expected, int frames = 60)
    {
        bool? answer = null;
        SelectDialog question = MenuUtility.InstantiateMessageBoxYesNo("Sure?", yes => answer = yes)!;
        if (is_harmless)
            question.TakeReturn();
        game.Wait(frames);
        Press(key);
        Assert.Equal(expected, answer);
        // The hint belongs to the unanswered case only. With Return and no TakeReturn the answer
        // stays null and the hint must be seen; where a key did answer, true or false, it must not
        // be.
        Assert.Equal(expected is null, ScreenSearch.IsShown(game.App, "Click to say yes here"));
        // In the null case the dialog is still open here, so it is destroyed by hand before the
        // next row runs.
        SelectDialog.Destroy(question);
        game.Wait(200); // until nothing stands there
    }

    [Fact]
    public void A_yes_that_waits_for_a_choice_is_not_offered_to_clicks()
    {
        SelectDialog question = MenuUtility.InstantiateMessageBoxYesNo("Which?", static _ => { })!;
        // Closes the yes button, as a dialog does while a choice is still missing. In the test
        // above, an open yes button without TakeReturn brings up the hint on Return; with the
        // button closed the hint must stay away.
        question.GetButtonObject(Protocol.Definitions.Button.FUNC_YES)!.GetComponent<ButtonEx>()!.IsInteractable = false;
        game.Wait(60);
        Press("Return");
        Assert.False(ScreenSearch.IsShown(game.App, "Click to say yes here"));
        SelectDialog.Destroy(question);
        game.Wait(200);
    }

    [Fact]
    public void The_back_key_agrees_to_nothing()
    {
        game.LogInWithMachine();
        CorvaneWrapper.RequestOpenConsentDialog(on_finished: null);
        game.Tap("Allow none");
        // The second visit is what proves the rule. The first one ticks the choice and leaves with
        // Escape; if that had been stored as consent, the check mark would already be active when
        // the dialog opens again.
        for (int visit = 0; visit < 2; visit++)
        {
            game.Wait(200);
            CorvaneWrapper.RequestOpenConsentDialog(on_finished: null);
            game.FramesUntil(static () => Choice() is not null);
            game.Wait(60);
            Assert.False(Choice()!.Transform.FindDeep("CheckMark")!.GameObject.ActiveSelf);
            // Invokes the button's event directly, without a touch, so that there is a ticked but
            // unconfirmed choice when Escape comes.
            Choice()!.Clicked.Invoke();
            Press("Escape");
            Assert.Null(Choice());
        }

        // Finds the first button with a CheckMark below it, or null if no consent dialog is open.
        // It searches anew at each call, so the same function serves to wait for the dialog and to
        // see that it has gone.
        static Button? Choice() =>
            DialogRoot
                .GetInstance!.GetComponentsInChildren<CorvaneDialogParts>()
                .SelectMany(static parts => parts.GetComponentsInChildren<Button>())
                .FirstOrDefault(static key => key.Transform.FindDeep("CheckMark") is not null);
    }

    [Fact]
    public void The_back_key_reaches_what_lies_below_a_missions_banner()
    {
        // The search includes inactive objects, since the banner needn't be showing. Its canvas
        // group is then made visible and open to touches by hand, and put back to hidden at the
        // end because the display lives on in the shared game.
        MissionAchievementDisplay display = SceneStock
            .GetSceneObject(SceneID.Resident)!
            .GameObject.GetComponentInChildren<MissionAchievementDisplay>(includeInactive: true)!;
        Transform banner = display.Transform.FindDeep("banner")!;
        CanvasGroup group = display.GetComponentInChildren<CanvasGroup>()!;
        (group.Alpha, group.TakesTouches) = (1, true);
        var key = new GameObject("key", typeof(RectTransform), typeof(Image), typeof(ButtonEx));
        key.Transform.SetParent(game.Scene.SceneCanvas!.Transform, keepWorldPlacement: false);
        // Puts the key at the banner's own position, so that the banner covers it.
        key.Transform.Position = banner.Position;
        ButtonEx button = key.GetComponent<ButtonEx>()!;
        int clicks = 0;
        button.Clicked.AddListener(() => clicks++);
        button.ButtonEventType = ButtonEx.EventType.Click;
        button.IsClickOnEscape = true;
        game.Wait(10);
        // Checks the setup before the key is pressed: the first element found at the centre of the
        // button must belong to the banner. If the banner weren't in front, a click on Escape
        // would prove nothing.
        List<Graphic> there = [];
        game.App.Interface.ElementsAt(game.App.Interface.ScreenPlace(button.RectTransform!).Center, there);
        Assert.True(there[0].Transform.IsChildOf(banner));
        Press("Escape");
        Assert.Equal(1, clicks);
        EngineObject.Destroy(key);
        (group.Alpha, group.TakesTouches) = (0, false);
        game.Wait(10);
    }

    /// <summary>
    /// Return must click the button with both kinds of arrow. In the last row the arrow points at a
    /// text inside the button, so the press has to find its way from the child to the parent that
    /// can be clicked.
    /// </summary>
    [Theory]
    [InlineData(Tutorial.ARROW_TYPE_FORCE_INDUCTION, false)]
    [InlineData(Tutorial.ARROW_TYPE_STAYING_HINT, false)]
    [InlineData(Tutorial.ARROW_TYPE_STAYING_HINT, true)]
    public void Return_presses_what_a_lesson_points_at(int arrow_type, bool is_part)
    {
        var key = new GameObject("key", typeof(RectTransform), typeof(Image), typeof(Button));
        key.Transform.SetParent(game.Scene.SceneCanvas!.Transform, keepWorldPlacement: false);
        int clicks = 0;
        key.GetComponent<Button>()!.Clicked.AddListener(() => clicks++);
        // This child has no Button of its own; clicks are counted on the parent.
        var part = new GameObject("text", typeof(RectTransform));
        part.Transform.SetParent(key.Transform, keepWorldPlacement: false);
        MenuTutorialManager.InstantiateViewArrowObject(is_part ? part : key, Tutorial.ARROW_POSITION_DOWN, arrow_type);
        game.Wait(10);
        Assert.False(DialogRoot.HasDialog); // a mission's banner doesn't wait for the arrow to go
        Press("Return");
        Assert.Equal(1, clicks);
        MenuTutorialManager.DestoryArrow();
        MenuTutorialManager.DestoryTouchCover();
        game.Wait(10);
        // The pattern fails to match both when there is no KeyTouch and when there is a disabled
        // one. Either will do: once the arrow is gone, the button must no longer be held by the
        // lesson.
        Assert.False(key.GetComponent<KeyTouch>() is { Enabled: true });
        EngineObject.Destroy(key);
        game.Wait(10);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_lessons_arrow_stands_where_it_covers_no_word(bool has_word_above)
    {
        var key = new GameObject("key", typeof(RectTransform), typeof(Image), typeof(Button));
        var word = new GameObject("word", typeof(RectTransform), typeof(Label));
        foreach (GameObject node in (GameObject[])[key, word])
            node.Transform.SetParent(game.Scene.SceneCanvas!.Transform, keepWorldPlacement: false);
        // Y grows upwards, so 130 puts the word above the key and -130 below it. The arrow is
        // asked for with the same position in both cases and must go to the free side: with the
        // word at 130, is_above has to be false.
        word.RectTransform!.AnchoredPosition = new Vector2(0, has_word_above ? 130 : -130);
        word.GetComponent<Label>()!.Text = "Rarity";
        MenuTutorialManager.InstantiateViewArrowObject(key, Tutorial.ARROW_POSITION_DOWN, Tutorial.ARROW_TYPE_STAYING_HINT);
        game.Wait(40);
        bool is_above = MenuTutorialManager.GetInstance().ArrowObj!.Transform.Position.Y > key.Transform.Position.Y;
        Assert.Equal(!has_word_above, is_above);
        MenuTutorialManager.DestoryArrow();
        EngineObject.Destroy(key);
        EngineObject.Destroy(word);
        game.Wait(10);
    }

    [Fact]
    public void Escape_closes_a_notice_and_leaves_its_way_on()
    {
        bool has_gone_on = false;
        // The last two arguments are a second button and its callback. Escape has to close the
        // notice without running that callback, so has_gone_on stays false.
        SelectDialog notice = MenuUtility.InstantiateMessageBox("Title", "Text", false, "OK", null, "More", () => has_gone_on = true)!;
        notice.CloseOnEscape();
        game.Wait(60);
        Press("Escape");
        game.Wait(60);
        Assert.False(has_gone_on);
        Assert.False(notice.IsAlive());
    }

    /// <summary>The player may choose what can't be entered yet. A key that was closed before is only shown.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_lessons_arrow_goes_while_its_key_is_closed(bool was_closed)
    {
        var node = new GameObject("key", typeof(RectTransform), typeof(Image), typeof(ButtonEx));
        node.Transform.SetParent(game.Scene.SceneCanvas!.Transform, keepWorldPlacement: false);
        ButtonEx key = node.GetComponent<ButtonEx>()!;
        key.IsInteractable = !was_closed;
        MenuTutorialManager.InstantiateViewArrowObject(node, Tutorial.ARROW_POSITION_DOWN, Tutorial.ARROW_TYPE_STAYING_HINT);
        game.Wait(10);
        Assert.True(IsShown());
        key.IsInteractable = false;
        game.Wait(2);
        // A key that was open and is now closed loses its arrow, so false is expected. One that
        // was closed from the start isn't changed by the line above and keeps its arrow, so true
        // is expected.
        Assert.Equal(was_closed, IsShown());
        key.IsInteractable = true;
        game.Wait(2);
        Assert.True(IsShown());
        MenuTutorialManager.DestoryArrow();
        EngineObject.Destroy(node);
        game.Wait(10);

        // Looks at the child called "arrow" and not at ArrowObj, which stays in place while the
        // arrow is hidden.
        static bool IsShown() => MenuTutorialManager.GetInstance().ArrowObj!.FindFirstChild("arrow")!.ActiveSelf;
    }

    [Fact]
    public void A_lesson_lifts_a_key_when_its_window_has_come_in_whatever_the_key_itself_does()
    {
        SelectDialog window = MenuUtility.InstantiateMessageBoxYesNo("Sure?", static _ => { })!;
        var key = new GameObject("key", typeof(RectTransform), typeof(Image), typeof(Button), typeof(Animator));
        window.AddPartsObj(key);
        // The arrow is asked for in the same frame in which the window is made, while the window
        // is still coming in. The key also carries an Animator, which must not keep the lesson
        // from lifting it.
        MenuTutorialManager.InstantiateViewArrowObject(key, Tutorial.ARROW_POSITION_DOWN, Tutorial.ARROW_TYPE_FORCE_INDUCTION);
        game.Wait(60);
        Transform lifted = SceneStock.GetSceneObject(SceneID.Resident)!.GameObject.FindFirstChild("ExceptionallyTouchParent")!.Transform;
        // Compares heights after 60 frames, with half a unit of tolerance. Lifting too early would
        // show as a difference in Y.
        Assert.Equal(key.Transform.Position.Y, lifted.GetChild(0).Position.Y, 0.5f);
        MenuTutorialManager.DestoryArrow();
        MenuTutorialManager.DestoryTouchCover();
        SelectDialog.Destroy(window);
        game.Wait(200);
    }

    [Fact]
    public void Return_goes_on_where_a_tap_anywhere_does()
    {
        game.Scene.OpenScene(SceneID.ExpGet, new ExpGetDialog.SceneArgs());
        game.FramesUntil(static () => SceneStock.Contains(SceneID.ExpGet) && !SceneStock.IsLoadingScene);
        game.Wait(90);
        Press("Return");
        Assert.False(SceneStock.Contains(SceneID.ExpGet));

        bool is_over = false;
        var rise = new MenuRaceSelectClassUpDemo.Arg("", "", class_value_next: 2, class_value_prev: 1, class_up_value: 1, parent: null);
        rise.OnFinished.AddListener(() => is_over = true);
        MenuRaceSelectClassUpDemo.Instantiate(rise);
        game.Wait(120);
        Press("Return");
        Assert.True(is_over);

        // The flag is used again, so it must be reset; otherwise the next assertion would pass on
        // the result of the screen before.
        is_over = false;
        // Of the points 0, 100 and 200 only 100 lies between 50 before and 150 now, so there is
        // one reward on the way. That is why two presses are needed: one for the reward and one to
        // go on.
        MenuPvpGekisouPointDialog2
            .Instantiate()!
            .Show(
                new ApiTavrinResponseRacePvpConsentRace
                {
                    rewardGekisouPointList = [0, 100, 200],
                    pvpInfo = new PvpInfo { gekisouPoint = 150 },
                    addGekisouItemList = [new SimpleItem { itemId = Protocol.Definitions.Item.MONEY_FREE_STAR_COIN, quantity = 5 }],
                },
                before: 50,
                new PvpInfo { emblemId = 1 },
                () => is_over = true
            );
        game.Wait(300);
        Press("Return"); // takes the reward
        game.Wait(300);
        Press("Return");
        Assert.True(is_over);

        game.Scene.OpenScene(SceneID.RaceSeasonCupResultHUD, new RaceSeasonResultHUD.SceneArgs());
        game.See("Tap to go on");
        Press("Return");
        game.FramesUntil(static () => !SceneStock.Contains(SceneID.RaceSeasonCupResultHUD), 300);
    }

    [Fact]
    public void What_opens_a_window_and_what_leads_back_sound_alike_everywhere()
    {
        var key = new GameObject("key", typeof(RectTransform), typeof(Image), typeof(ButtonEx));
        key.Transform.SetParent(game.Scene.SceneCanvas!.Transform, keepWorldPlacement: false);
        ButtonEx button = key.GetComponent<ButtonEx>()!;
        button.IsClickOnEscape = true;
        button.Clicked.AddListener(static () => MenuNaming.OpenScene("TEXT_ID_RACER_NAME", 10, default_name: "", on_execute: null));
        SoundRecording sounds = game.Listen();
        // Remembers how many cues there were, so that Skip leaves out what was heard earlier.
        int before = sounds.Cues.Count();
        Press("Escape");
        Assert.True(SceneStock.Contains(SceneID.Naming));
        Press("Escape");
        // The first Escape clicks the button, which opens the naming scene with the deciding
        // sound; the second leaves that scene with the cancelling one. Sorting by start makes the
        // order part of the check.
        Assert.Equal(
            ["Menu_General_Normal_Decide", "Menu_General_Tap_Cancel"],
            sounds.Cues.Skip(before).OrderBy(static cue => cue.Start).Select(static cue => cue.Name)
        );
        EngineObject.Destroy(key);
        game.FramesUntil(static () => !SceneStock.Contains(SceneID.Naming) && !SceneStock.IsClosingScene);
    }

    [Fact]
    public void Who_decides_and_leaves_with_one_touch_hears_one_answer()
    {
        SoundRecording sounds = game.Listen();
        game.Wait(30);
        int before = sounds.Cues.Count();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        SoundUtility.PlayMenuSE_TAPCANCEL();
        game.Wait(10);
        SoundUtility.PlayMenuSE_NORMALDECIDE(); // by the screen that has come
        // Single fails on no cue as well as on two. The cancelling sound of the same frame and the
        // deciding sound ten frames later must both be left out, and the first one wins.
        Assert.Equal("Menu_General_Normal_Decide", Assert.Single(sounds.Cues.Skip(before)).Name);
    }

    [Fact]
    public void What_is_written_touches_nothing()
    {
        string name = "";
        MenuNaming.OpenScene("TEXT_ID_RACER_NAME", 10, default_name: "", written => name = written);
        game.FramesUntil(static () => SceneStock.Contains(SceneID.Naming) && !SceneStock.IsLoadingScene);
        game.Wait(30);
        game.App.Input.Type("Red");
        // Text and keys arrive separately, and a real space bar causes both. The key press that
        // follows must neither add a second space nor push a button, or the name wouldn't be "Red
        // Fox".
        game.App.Input.Type(" ");
        Press("Space");
        game.App.Input.Type("Fox");
        Press("Return");
        Assert.Equal("Red Fox", name);
        game.FramesUntil(static () => !SceneStock.Contains(SceneID.Naming) && !SceneStock.IsClosingScene);
        Assert.False(SceneStock.IsLoadingScene); // the title below hasn't begun the game
    }

    [Fact]
    public void Return_answers_the_message_in_front_and_not_the_field_behind_it()
    {
        int written = 0;
        MenuNaming.OpenScene("TEXT_ID_RACER_NAME", 10, default_name: "Fox", _ => written++);
        game.FramesUntil(static () => SceneStock.Contains(SceneID.Naming) && !SceneStock.IsLoadingScene);
        game.Wait(30);
        bool is_read = false;
        MenuUtility.InstantiateMessageBoxOk("A message", () => is_read = true);
        game.Wait(60);
        Press("Return");
        Assert.True(is_read);
        // The naming scene is still open behind the message. A count of zero shows that the same
        // Return didn't also confirm its field.
        Assert.Equal(0, written);
        Press("Escape");
        game.FramesUntil(static () => !SceneStock.Contains(SceneID.Naming) && !SceneStock.IsClosingScene);
    }

    [Fact]
    public void A_window_that_opens_below_a_message_has_the_keyboard_after_it()
    {
        bool is_read = false;
        string written = "";
        // The message comes first and the comment scene opens while it stands, so the order of
        // opening is the reverse of what lies in front.
        NetworkDialogs.Current.ShowMessage("A message", () => is_read = true);
        MenuCommentDialog.OpenScene("TEXT_ID_RACER_NAME", 100, "Fox", caution: null, text => written = text);
        game.FramesUntil(static () => SceneStock.Contains(SceneID.CommentDialog) && !SceneStock.IsLoadingScene);
        game.Wait(60);
        Press("Return");
        Assert.True(is_read);
        game.App.Input.Type("Hare");
        game.Wait(2);
        game.Tap("m_button_ok");
        game.FramesUntil(static () => !SceneStock.Contains(SceneID.CommentDialog) && !SceneStock.IsClosingScene);
        // The typed text is added to the default "Fox". Without the keyboard going over to the
        // field once the message was read, only "Fox" would come back.
        Assert.Equal("FoxHare", written);
    }
}
