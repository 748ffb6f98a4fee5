/*
 * Plays the draws on a running game, from the draw screen over the film and the cards to the
 * result, and checks what the screen says when a draw runs out, is broken off or changes with the
 * time. The tests share the helpers Go, TouchMiddle and Campaign and the game in m_game. They mix
 * two ways in: taps and clicks on the screen, and Ask, which sends a request past the screen to
 * prepare a state or to read what the server holds. Waiting for a scene comes before touching it,
 * because its buttons are looked up without null checks.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

/// <summary>What star coins are for: ten draws at once, with their film.</summary>
public sealed class DrawTests : IDisposable
{
    private const int STAR_DRAW = 1001;

    /// <summary>
    /// xUnit makes a new instance of the class for each test, so this game isn't shared between
    /// tests; Dispose ends it.
    /// </summary>
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    /// <summary>
    /// Being the active scene isn't enough: touches are still locked while the scene sets itself
    /// up. A missing TouchCover fails the pattern too, so the wait goes on until there is one.
    /// </summary>
    private void Go(SceneID scene) =>
        m_game.FramesUntil(() => SceneStock.IsActiveScene(scene) && TouchCover.Instance is { IsSceneSetUpLocked: false });

    /// <summary>
    /// Began and Ended each get a frame of their own, so that the game sees a press and then a
    /// release.
    /// </summary>
    private void TouchMiddle()
    {
        m_game.App.Input.Touch(0, m_game.App.Window.Size / 2, TouchPhase.Began);
        m_game.App.RunFrame();
        m_game.App.Input.Touch(0, m_game.App.Window.Size / 2, TouchPhase.Ended);
        m_game.App.RunFrame();
    }

    /// <summary>
    /// One press takes 1 + 9 = 10 in waits, so calling this in a loop hammers the key as an
    /// impatient player would.
    /// </summary>
    private void PressReturn()
    {
        m_game.App.Input.Press("Return");
        m_game.Wait(1);
        m_game.App.Input.Release("Return");
        m_game.Wait(9);
    }

    [Fact]
    public void Ten_draws_show_their_film_and_ten_cards()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons(Protocol.Definitions.Tutorial.LOTTERY);
        m_game.ReadPlayer();
        m_game.Give((Protocol.Definitions.Item.MONEY_FREE_STAR_COIN, 10_000));
        MenuGashaTop.ChangeScene(manager: null, STAR_DRAW);
        Go(SceneID.GashaTop);
        // The coins given above have to reach the client first; the number read next is what the
        // fall after the draw is measured against.
        m_game.FramesUntil(() => UserDataHolder.ItemListMoney.StarCoin > 0);
        int coins = UserDataHolder.ItemListMoney.StarCoin;
        // Last() below has to be the second button. With one button there it would pick the wrong
        // draw, so the wait asks for more than one.
        m_game.FramesUntil(() => m_game.Scene.GameObject.GetComponentsInChildren<MenuGashaButton>().Count() > 1);
        m_game.Wait(30);
        m_game.Scene.GameObject.GetComponentsInChildren<MenuGashaButton>().Last().OnClickedButton();
        m_game.Tap("OK");
        Go(SceneID.LotterySwitchHUD);
        m_game.Wait(120);
        TouchMiddle();
        // Listening starts before the film scene is awaited, so that the running cue can't slip by
        // unheard.
        SoundRecording sounds = m_game.Listen();
        m_game.FramesUntil(() => SceneStock.Contains(SceneID.LotteryMovieHUD));
        m_game.FramesUntil(() => sounds.Cues.Any(static cue => cue.Name == "Gasha_Race_Running"));
        m_game.Tap("Skip");
        Go(SceneID.GashaResultDemo);
        // Add returns true just the first time for a path, so each of the two requests is refused
        // once and goes through when repeated. The set also tells later whether both refusals have
        // happened.
        HashSet<string> refused = [];
        for (int card = 0; card < 10; card++)
        {
            Transform shown = m_game.Scene.Transform.FindDeep("card")!;
            // The card's animation has to have played to its end (normalized time 1) before its
            // place is measured and the next touch is sent.
            m_game.FramesUntil(() =>
                m_game.Scene.GetComponent<Animator>()!.GetState(0) is { NormalizedTime: >= 1 } state && state.IsName("GashaResultDemo_GET")
            );
            Assert.Equal(m_game.App.Window.Width / 2f, m_game.App.Interface.ScreenPlace((RectTransform)shown).Center.X, 1f);
            // What else there is to draw comes when it is asked for again; the player doesn't hear that his draw didn't work.
            if (card == 9)
                m_game.Refuse(path => path is "lottery/lotteryInfo" or "badge/badgeList" && refused.Add(path));
            TouchMiddle();
            m_game.Wait(10);
        }
        Go(SceneID.GashaResult);
        m_game.FramesUntil(() => UserDataHolder.ItemListMoney.StarCoin < coins);
        m_game.See("A little extra");
        double seen = m_game.App.Clock.UnscaledTime;
        while (ScreenSearch.IsShown(m_game.App, "A little extra"))
            PressReturn(); // somebody in a hurry still reads it
        // Measured in unscaled time: despite the hammering the dialog has to stay for
        // SECONDS_TO_READ, and has to be gone within 3 seconds.
        Assert.InRange(m_game.App.Clock.UnscaledTime - seen, Client.Ui.SelectDialog.SECONDS_TO_READ, 3);
        m_game.Tap("Home");
        // That no error is shown means something only after both requests were refused and a
        // message had time to appear.
        m_game.FramesUntil(() => refused.Count == 2);
        m_game.Wait(120);
        Assert.False(ScreenSearch.IsShown(m_game.App, "That didn't work"));
    }

    [Fact]
    public void The_newcomers_draw_says_how_long_it_is_open_until_it_is_drawn()
    {
        const int NEWCOMERS_DRAW = 1006;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ReadPlayer();
        m_game.Give((Protocol.Definitions.Item.MONEY_FREE_STAR_COIN, 10_000));
        MenuGashaTop.ChangeScene(manager: null, NEWCOMERS_DRAW);
        m_game.See("hours left");
        // Single also checks that this draw has exactly one option. Its own ids, limits and price
        // are sent back in the request below, so the test holds no copy of them.
        LotteryExecData option = m_game.Ask(Api.LotteryLotteryInfo, new() { campaignId = NEWCOMERS_DRAW }).lotteryData!.execList.Single();
        m_game.Ask(
            Api.LotteryExecute,
            new()
            {
                campaignId = NEWCOMERS_DRAW,
                campaignInfoId = option.campaignInfoId,
                execLimitType = option.execLimitType,
                execLimit = option.execLimit,
                consumeItemQuantity = option.consumeItem!.quantity,
            }
        );
        // Leaves the draw screen and enters it again, now that the draw has been made by request
        // behind its back.
        PitBoxScene.ChangeScene();
        Go(SceneID.Pitbox);
        MenuGashaTop.ChangeScene(manager: null, NEWCOMERS_DRAW);
        Go(SceneID.GashaTop);
        // Without this wait the text could be missing just because the screen isn't filled yet,
        // and the test would pass for nothing.
        m_game.FramesUntil(() => m_game.Scene.GameObject.GetComponentsInChildren<MenuGashaButton>().Any());
        m_game.Wait(30);
        Assert.False(ScreenSearch.IsShown(m_game.App, "hours left"));
    }

    [Fact]
    public void A_draw_on_which_the_window_was_closed_is_told_at_the_next_start()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ReadPlayer();
        m_game.Give((Protocol.Definitions.Item.MONEY_FREE_STAR_COIN, 10_000));
        MenuGashaTop.ChangeScene(manager: null, STAR_DRAW);
        Go(SceneID.GashaTop);
        m_game.FramesUntil(() => m_game.Scene.GameObject.GetComponentsInChildren<MenuGashaButton>().Any());
        m_game.Wait(30);
        m_game.Scene.GameObject.GetComponentsInChildren<MenuGashaButton>().Last().OnClickedButton();
        m_game.Tap("OK");
        Go(SceneID.LotterySwitchHUD);
        // Going to the Boot race from the middle of the draw stands for closing the window and
        // starting again: the film and cards are never reached.
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Boot);
        m_game.See("Your last draw");
        m_game.Tap("OK");
        m_game.Come(SceneID.Pitbox);
        Assert.False(LocalData.GetInstance()!.HasOpenDraw); // told once
    }

    [Fact]
    public void The_panel_of_featured_parts_is_never_empty()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons(Protocol.Definitions.Tutorial.LOTTERY);
        MenuGashaTop.ChangeScene(manager: null, STAR_DRAW);
        Go(SceneID.GashaTop);
        MenuGashaTop top = m_game.Scene.GameObject.GetComponentInChildren<MenuGashaTop>()!;
        for (int step = 0; step < 12; step++)
        {
            m_game.Wait(20);
            top.OnClickedButtonChangeLogoR();
            // Looks at twelve successive frames after each of twelve changes, because a gap in the
            // middle of a change would last only a few frames. One of the three objects being
            // active is enough.
            for (int frame = 0; frame < 12; frame++)
            {
                m_game.Wait(1);
                Assert.True(
                    ((string[])["m_image_pickup", "m_obj_quiet", "m_demo_pickup"]).Any(name =>
                        top.Transform.FindDeep(name) is { GameObject.ActiveInHierarchy: true }
                    ),
                    $"step {step}, frame {frame}"
                );
            }
        }
    }

    [Fact]
    public void The_free_draw_comes_back_for_who_waits_there_for_the_new_day()
    {
        const int COIN_DRAW = 1005;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ReadPlayer();
        // Uses up the free draw by request, before the screen is opened.
        m_game.Ask(
            Api.LotteryExecute,
            new()
            {
                campaignId = COIN_DRAW,
                campaignInfoId = 10051,
                execLimitType = 1,
                execLimit = 1,
            }
        );
        MenuGashaTop.ChangeScene(manager: null, COIN_DRAW);
        Go(SceneID.GashaTop);
        m_game.FramesUntil(() => IsFree() == false);
        m_game.Time.Skip(TimeSpan.FromDays(1));
        m_game.FramesUntil(() => IsFree() == true);

        // Null means that there is no button yet. The waits compare with == false and == true, so
        // null satisfies neither and a screen still loading isn't taken for an answer.
        bool? IsFree() =>
            m_game.Scene.GetComponentsInChildren<MenuGashaButton>().FirstOrDefault()?.GetComponentInChildren<ButtonEx>()?.IsInteractable;
    }

    [Fact]
    public void A_new_hour_takes_nobody_away_from_the_part_that_he_looks_at()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuGashaTop.ChangeScene(manager: null, STAR_DRAW);
        Go(SceneID.GashaTop);
        Label name = m_game.Scene.Transform.FindDeep("m_text_pickup_parts_name")!.GameObject.GetComponent<Label>()!;
        string first = name.Text;
        m_game.Tap("m_obj_pickup_arrow");
        m_game.FramesUntil(() => name.Text != first);
        string second = name.Text;
        int asked = 0;
        // Refuses nothing: asked starts at 0 and 0 < 0 is false. The predicate only counts how
        // often the list is requested, which shows below that the new hour made the screen ask
        // again.
        m_game.Refuse(path => path == Api.LotteryLotteryList.Path && asked++ < 0);
        m_game.Time.Skip(TimeSpan.FromHours(1));
        m_game.FramesUntil(() => asked > 0);
        // Gives the new list time to arrive and be applied; a jump back to the first part would
        // show by then.
        m_game.Wait(120);
        Assert.Equal(second, name.Text);
    }

    [Fact]
    public void Other_featured_parts_are_shown_before_anything_is_drawn_of_them()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons(Protocol.Definitions.Tutorial.LOTTERY);
        Lottery campaign = Campaign();
        // Moves the clock to 30 seconds before the campaign ends: with an end at 1000 it would
        // stand at 970. That leaves time to open the confirmation while the old parts still hold.
        m_game.Time.Skip(DateTimeOffset.FromUnixTimeSeconds(campaign.endTime - 30) - m_game.Time.Now);
        MenuGashaTop.ChangeScene(manager: null, campaign.campaignId);
        Go(SceneID.GashaTop);
        m_game.Tap("m_obj_pickup_arrow"); // the second part stands in front
        m_game.Scene.GameObject.GetComponentsInChildren<MenuGashaButton>().First().OnClickedButton();
        // The confirmation stays open across the end, so the OK that follows is given for parts
        // that are no longer featured.
        m_game.FramesUntil(() => m_game.Time.Now.ToUnixTimeSeconds() > campaign.endTime);
        m_game.Tap("OK");
        m_game.See("The draws have changed.");
        m_game.Tap("OK");
        int[] featured = [.. Campaign().pickupItemList.Select(static item => item.itemId)];
        Assert.NotEqual(campaign.pickupItemList.Select(static item => item.itemId), featured);
        // The first of the new parts has to be in front, although the second of the old ones stood
        // there before.
        m_game.See(MenuUtility.GetItemName(featured[0])!);
        Assert.Equal(
            featured.Length,
            m_game.Scene.GetComponentsInChildren<Image>().Count(static image => image.GameObject.Name == "m_image_pickup")
        );
        // An empty log proves that the late OK drew nothing.
        Assert.Empty(m_game.Ask(Api.LotteryLogList, new()).logList);
    }

    /// <summary>
    /// Asks the server at each call, so the answer follows the game's clock. Single throws if the
    /// campaign is missing.
    /// </summary>
    private Lottery Campaign() =>
        m_game.Ask(Api.LotteryLotteryList, new()).lotteryList.Single(static campaign => campaign.campaignId == STAR_DRAW);

    [Fact]
    public void A_featured_part_that_comes_awake_says_how_far()
    {
        m_game.LogInWithMachine();
        m_game.ClearMaps(1010, 1020, 1030); // the best parts can be drawn
        m_game.SkipLessons(Protocol.Definitions.Tutorial.LOTTERY);
        // Goes on week by week until the first featured part has a rank. Nothing bounds the loop,
        // so it relies on such a part coming up.
        while (RankOf(Campaign().pickupItemList[0]) < 1)
            m_game.Time.Skip(TimeSpan.FromDays(7));
        MenuGashaTop.ChangeScene(manager: null, STAR_DRAW);
        Go(SceneID.GashaTop);
        int rank = RankOf(Campaign().pickupItemList[0]);
        // The marks count from 0: rank 1 is shown by "rank_0". Alpha 1 means that the mark has
        // been faded in fully, not just switched on.
        m_game.FramesUntil(() =>
            m_game.Scene.Transform.FindDeep($"rank_{rank - 1}")?.GameObject is { ActiveInHierarchy: true } mark
            && mark.GetComponent<CanvasGroup>() is { Alpha: 1 }
        );

        static int RankOf(PickupItem item) => MenuUtility.GetAwakenedSkillRank(MenuUtility.GetItemUnopendedPartsParamMaster(item.itemId));
    }

    [Fact]
    public void Every_body_that_may_be_featured_is_announced_on_a_whole_machine()
    {
        const int PICTURES = 3;
        m_game.LogInWithMachine();
        m_game.SkipLessons(Protocol.Definitions.Tutorial.LOTTERY);
        MenuGashaTop.ChangeScene(manager: null, STAR_DRAW);
        Go(SceneID.GashaTop);
        int[] bodies = [.. MasterDataHolder.ItemBodyParam!.Rows.Select(static row => row.itemId)];
        List<Sprite?> pictures = [];
        foreach (int body in bodies)
            for (int i = 0; i < PICTURES; i++)
                MenuUtility.LoadGashaMachineCreativeSprite(image: null, body, STAR_DRAW, i, pictures.Add);
        // A picture that failed to load is added as null and counts too, so the wait ends and the
        // next line reports it.
        m_game.FramesUntil(() => pictures.Count == PICTURES * bodies.Length);
        Assert.DoesNotContain(null, pictures);
    }

    [Fact]
    public void The_first_draw_is_kept_and_leads_on_to_all_others()
    {
        m_game.LogInWithMachine();
        UserDataHolder.UserInfo.Synchronize();
        m_game.FramesUntil(static () => UserDataHolder.UserInfo.IsSynchronized());
        MenuGashaTop.ChangeScene(null);
        Go(SceneID.GashaTop);
        m_game.FramesUntil(() => m_game.Scene.GameObject.GetComponentsInChildren<MenuGashaButton>().Any());
        // Single, where other tests take First or Last: the first draw offers one button.
        MenuGashaButton draw = m_game.Scene.GameObject.GetComponentsInChildren<MenuGashaButton>().Single();
        SeeLitAsItStands(draw.GetComponentInChildren<ButtonEx>()!);
        draw.OnClickedButton();
        m_game.Tap("OK");
        Go(SceneID.LotterySwitchHUD);
        m_game.Wait(120);
        TouchMiddle();
        m_game.FramesUntil(() => SceneStock.Contains(SceneID.LotteryMovieHUD));
        m_game.Tap("Skip");
        Go(SceneID.GashaResultDemo);
        m_game.Tap("Skip");
        m_game.Tap("Keep it");
        m_game.Tap("Open");
        m_game.Tap("OK");
        Go(SceneID.GashaTop);
        m_game.See("Odds"); // the first draw has none
        Assert.Single(m_game.Ask(Api.LotteryLogList, new()).logList);
    }

    /// <summary>A lesson lifts the key above its shade; the key is as wide as its place, and stays so there.</summary>
    private void SeeLitAsItStands(ButtonEx key)
    {
        PartialTouchCover cover = PartialTouchCover.Instantiate(new PartialTouchCover.ArgsForButton { ClickablesList = [key] })!;
        m_game.Wait(1);
        // The lifted key is taken to be the last child under this parent, so nothing else may be
        // put there before it is measured.
        Transform lit = SceneStock
            .GetSceneObject(SceneID.Resident)!
            .GameObject.FindFirstChild("ExceptionallyTouchParent")!
            .Transform.Children.Last();
        Assert.Equal(key.RectTransform!.Rect.Width, ((RectTransform)lit).Rect.Width, 1f);
        // The cover has to go, and a frame to pass, before the test carries on with the key.
        EngineObject.Destroy(cover.GameObject);
        m_game.Wait(1);
    }
}
