/*
 * Plays through home (the Pitbox scene) and the scenes and messages that open over it, in a
 * running game with a server that the tests can steer. A test usually logs in, sets which lessons
 * and maps are behind the player, calls PitBoxScene.ChangeScene and then runs frames until a scene
 * or a text has come. Those settings come before the change of scene, because they decide what
 * home shows on arrival. Checks read the game's own static state, such as SceneStock,
 * UserDataHolder and the facades, so they have to wait until the frames have brought it up to
 * date.
 */
using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

/// <summary>A new player's home: a machine on the floor, the next one beside it, and the grid of the parts that came with them.</summary>
public sealed class HomeTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test, so each test has a game of its own,
    /// which Dispose ends.
    /// </summary>
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void From_two_screens_deep_home_has_no_way_back_of_theirs()
    {
        m_game.LogInWithMachine();
        m_game.Teach(400_000);
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.Pitbox);
        m_game.Scene.OpenScene(SceneID.OptionTop);
        m_game.Tap("Sound");
        m_game.Come(SceneID.OptionSound);
        // Shows that the key is there while the options are open; without this the last check
        // would also pass if it had never appeared.
        Assert.True(Footer.GetFacade()!.GetButtonBack!.ActiveInHierarchy);
        m_game.Tap("Home");
        // Both levels of the options have to be gone before the footer is looked at, as either of
        // them may still want the back key.
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.OptionSound) && !SceneStock.Contains(SceneID.OptionTop));
        m_game.Wait(30);
        Assert.False(Footer.GetFacade()!.GetButtonBack!.ActiveInHierarchy);
    }

    [Fact]
    public void The_days_gifts_dont_wait_for_the_machine_that_they_hide()
    {
        const int FRAMES_OF_A_MACHINE = 25;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ReadPlayer();
        PitBoxScene.ChangeScene();
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Pitbox));
        // The count begins once home is in the stock, so the way there doesn't use it up. The
        // gifts then have 25 frames to come, and nothing here waits for the machine.
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.LoginBonusTop), FRAMES_OF_A_MACHINE);
    }

    [Fact]
    public void A_home_that_stays_open_overnight_counts_the_days()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ClearMaps(1010, 1020, 1030);
        m_game.ReadPlayer();
        PitBoxScene.ChangeScene();
        m_game.See("in 6 d");
        // Home isn't opened again after the day has passed, so the text can only go from 6 to 5 if
        // the open scene counts anew.
        m_game.Time.Skip(TimeSpan.FromDays(1));
        m_game.See("in 5 d");
    }

    [Fact]
    public void Home_leads_back_to_a_side_story_that_was_passed_by()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ClearMaps(1010, 1020, 1030, 1035);
        m_game.ReadPlayer();
        PitBoxScene.ChangeScene();
        m_game.See("Old Town Evenings");
    }

    [Fact]
    public void Who_waits_for_the_new_day_sees_the_free_recovery_come_back_and_is_greeted_at_home()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ReadPlayer();
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.MissionBeginner); // behind the first day's gift
        // The use is booked on the server under its present day. The dialog therefore offers the 5
        // others first, and a day later, when that booking belongs to yesterday, the free one is
        // back.
        m_game.OnServer(static request => request.Counters.Use("stamina:1", request.Today));
        ContactSheets.Dismiss(m_game);
        SceneStock.GetSceneObject(SceneID.HeaderHUDRacerInfo)!.FindFacade<HeaderHUDRacerInfoScene>()!.OnStaminaPressed();
        m_game.See("5 left today");
        m_game.Time.Skip(TimeSpan.FromDays(1));
        m_game.See("Free break");
        // The dialog that was open over midnight is closed before the new day's gift is waited
        // for.
        m_game.Tap("Cancel");
        m_game.Come(SceneID.LoginBonusTop);
    }

    [Fact]
    public void Who_wakes_his_computer_in_the_morning_is_greeted_once_it_has_a_line()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ReadPlayer();
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.MissionBeginner);
        ContactSheets.Dismiss(m_game);
        // The server goes away before the day changes, so the game meets the new day without a
        // line. In the other order the greeting could arrive before the line is cut.
        m_game.SwitchServer(false);
        m_game.Time.Skip(TimeSpan.FromDays(1));
        m_game.Wait(300);
        Assert.False(ExceptionBoardHolder.HasException); // nobody has asked for anything
        m_game.SwitchServer(true);
        m_game.Come(SceneID.LoginBonusTop);
    }

    /// <summary>
    /// Goes the whole way of a new player by hand: log in, choose a machine, open the parts that
    /// came with it, then compare what home and the parts grid show with the lists in
    /// UserDataHolder.
    /// </summary>
    [Fact]
    public void The_machine_stands_in_the_garage_and_its_parts_in_the_grid()
    {
        Routine login = m_game.App.Routines.Start(DebugAccount.LogIn());
        m_game.FramesUntil(() => login.IsOver);
        m_game.Refresh(UserDataHolder.UserInfo);
        HTTPConnection choice = m_game.Scene.HTTPRequest(Api.TutorialMachineSelect, new() { selectId = 1 });
        m_game.FramesUntil(() => choice.IsComplete);
        // The request below is built from this list, so it has to be refreshed after the choice of
        // the machine and before the parts are opened.
        m_game.Refresh(UserDataHolder.ItemListUnopenedParts);
        m_game.Refresh(UserDataHolder.MachineList);
        bool is_open = false;
        // Opens each unopened entry in its full quantity. The callback only sets the flag that the
        // next wait looks for, as the answer comes some frames later.
        MenuUtility.RequestItemConsume(
            m_game.Scene,
            [
                .. UserDataHolder.ItemListUnopenedParts.Select(item => new ConsumeItem
                {
                    itemId = item.itemId,
                    rarity = item.rarity,
                    consumeQuantity = item.quantity,
                }),
            ],
            _ => is_open = true
        );
        m_game.FramesUntil(() => is_open);

        PitBoxScene.ChangeScene();
        // The chassis object is there only when the model has been built; until then any link of
        // this chain may be null, which counts as not ready.
        m_game.FramesUntil(() => PitBoxScene.GetFacade()?.ModelMachine?.SettingBuilder?.GetChassisObject() is not null);
        MachineSetting stored = MenuUtility.CreateMachineSetting(0)!;
        Assert.Equal(
            stored.machinePartsSettingList.Count,
            PitBoxScene.GetFacade()!.ModelMachine!.SettingBuilder!.GetSettingsResult()!.machinePartsSettingList.Count
        );

        // The opened parts are in this list only after a refresh, and the tyres are counted from
        // it further down.
        m_game.Refresh(UserDataHolder.ItemListParts);
        var manager = MenuPitboxManager.Instantiate();
        SceneRequest request = MenuPitboxSelectItem.AddScene(
            MenuPitboxSelectItem.SelectType.InventoryQiv,
            (long)MenuUtility.PositionCategoryIndex.TireR,
            check_list: null,
            check_active_param: null,
            manager.SortInfoManager,
            manager.QivInfoManager,
            MenuPitboxSelectItem.ListType.Large
        )!;
        // A finished request alone isn't enough: the grid must also have lines, or the icons
        // counted below would be missing.
        m_game.FramesUntil(() =>
            request.isDone && MenuPitboxSelectItem.GetFacade(list_type: MenuPitboxSelectItem.ListType.Large)?.GetLineCount() > 0
        );
        MenuPitboxSelectItem grid = MenuPitboxSelectItem.GetFacade(list_type: MenuPitboxSelectItem.ListType.Large)!;
        for (int i = 0; i < 30; i++)
            m_game.App.RunFrame();
        // The grid was opened for TireR, yet front tyres are counted as well as rear ones, since
        // it shows both under that category.
        int tyres = UserDataHolder.ItemListParts.Count(item =>
            MenuUtility.ConvertPartsIDtoPositionID(item.itemId)
                is Protocol.Definitions.PositionId.FRONT_TIRE
                    or Protocol.Definitions.PositionId.REAR_TIRE
        );
        Assert.True(tyres > 0);
        Assert.Equal(tyres, grid.GetComponentsInChildren<IconParts>().Count()); // front and rear are one kind

        IconParts first = grid.GetLineItemIcon(0, 0)!;
        float line = first.GetComponentInParent<TypePlate>()!.RectTransform!.Rect.Width;
        // Five icons have four gaps of 16 between them. The icon's size is multiplied by its
        // scale, as the grid fits it to the line, and half a unit of difference is allowed.
        Assert.Equal(line, 5 * IconParts.SIZE * first.Transform.LocalScale.X + 4 * 16, 0.5f); // five in a line

        // After the change to category -1 the grid has to know every part the player owns, no
        // longer the tyres alone.
        grid.ChangeCategory(-1, check_list: null, check_list_param: null, check_active_param: null);
        for (int i = 0; i < 30; i++)
            m_game.App.RunFrame();
        Assert.All(UserDataHolder.ItemListParts, part => Assert.NotNull(grid.GetItemInfo(part.instanceItemId, part.rarity)));

        // Stays null until the grid calls back, so the last check fails if the click doesn't reach
        // it.
        MenuUtility.ItemInfo? tapped = null;
        grid.SetOnClickEvent(info => tapped = info);
        IconParts icon = grid.GetLineItemIcon(0, 0)!;
        Client.Ui.ButtonEx key = icon.GetComponentInParent<Client.Ui.ButtonEx>()!;
        key.OnPointerDown(new PointerEvent());
        Assert.NotEqual(Color.White, icon.GetImage()!.Color); // it answers to the finger
        key.OnPointerUp(new PointerEvent());
        Assert.Equal(Color.White, icon.GetImage()!.Color);
        // Pressing and letting go were sent only for the tint of the icon; the click itself is
        // raised here, and it has to arrive with the info of a real item and its icon.
        key.Clicked.Invoke();
        Assert.True(tapped is { InstanceId: > 0, Icon: not null });
    }

    [Fact]
    public void The_switch_for_notices_is_kept_for_the_next_start()
    {
        m_game.LogInWithMachine();
        m_game.Scene.OpenScene(SceneID.OptionSystem);
        m_game.Come(SceneID.OptionSystem);
        m_game.Scene.GetComponentInChildren<OptionSystem>()!.OnNotificationPushChanged();
        m_game.FramesUntil(static () => !LocalData.GetInstance()!.NotificationPush);
        // The wait above ends when the flag has changed in memory. These frames leave time for
        // writing it, and Load then reads it again, so the last check rests on what was stored.
        m_game.Wait(60);
        LocalData.Load();
        Assert.False(LocalData.GetInstance()!.NotificationPush);
    }

    [Fact]
    public void The_options_tell_the_miles_of_this_season_and_of_all()
    {
        m_game.LogInWithMachine();
        m_game.Scene.OpenScene(SceneID.OptionTop);
        m_game.Tap("Racer");
        m_game.Come(SceneID.OptionUser);
        // A player who hasn't driven yet has 0 in both places, so exactly two labels must read
        // "0": one for the season and one for all.
        m_game.FramesUntil(() => m_game.Scene.GetComponentsInChildren<Label>().Count(static label => label.Text == "0") == 2);
    }

    [Fact]
    public void A_larger_window_opens_the_finer_pictures_at_once()
    {
        m_game.LogInWithMachine();
        (int width, int height) = (m_game.App.Window.Width, m_game.App.Window.Height);
        m_game.App.Window.Resize(540, 960);
        m_game.Scene.OpenScene(SceneID.OptionSystem);
        m_game.Come(SceneID.OptionSystem);
        Button[] buttons = m_game.Scene.GetComponentInChildren<OptionSystem>()!.GetComponentsInChildren<Button>();
        // In a window of 540 by 960 at least one choice must be locked, or the wait after the
        // enlargement would prove nothing.
        Assert.Contains(buttons, static button => !button.IsInteractable);
        m_game.App.Window.Resize(1080, 1920);
        // The options stay open while the window grows, so the keys have to unlock in the scene
        // that already stands.
        m_game.FramesUntil(() => buttons.All(static button => button.IsInteractable));
        m_game.App.Window.Resize(width, height);
    }

    [Fact]
    public void Events_that_did_not_come_are_asked_for_again_when_the_player_wants_to_see_them()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ClearMaps(1010, 1020, 1030);
        bool is_refused = false;
        // The single equals sign is meant: for the banner list the expression is true, which
        // refuses the request, and it also notes that the request was made. Other paths stop at
        // the first half and pass.
        m_game.Refuse(path => path == "banner/bannerList" && (is_refused = true));
        PitBoxScene.ChangeScene();
        // The refusal may only be lifted after it has struck and home has finished loading; lifted
        // earlier, the list could come at the first attempt.
        m_game.FramesUntil(() => is_refused && SceneStock.IsActiveScene(SceneID.Pitbox) && !SceneStock.IsLoadingScene);
        m_game.Wait(60);
        m_game.Refuse(null);
        SeeEvents();

        GoBack();
        m_game.Time.Skip(TimeSpan.FromDays(7)); // home stands open until those of the next week
        SeeEvents();

        // Presses the banner at the top and waits for a plate. A plate needs an event to show, so
        // an opened but empty scene isn't enough.
        void SeeEvents()
        {
            PitBoxScene.GetFacade()!.OnClickedButtonTopBanner();
            m_game.FramesUntil(static () =>
                SceneStock.GetSceneObject(SceneID.TopBanner)?.GetComponentInChildren<MenuTopBannerPlate>() is not null
            );
        }
    }

    [Fact]
    public void A_draw_that_the_server_refused_to_tell_of_is_announced_at_the_next_visit()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ClearMaps(1010);
        m_game.Refuse(static path => path == "lottery/lotteryInfo");
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.NotificationDemo);
        m_game.Tap("OK");
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.NotificationDemo));
        m_game.Refuse(null);
        m_game.Tap("Close"); // the next news, not the same draw again
        // The way to the draws and back makes a second visit to home. The refusal was lifted
        // before it, so this time the server can tell of the draw.
        MenuGashaTop.ChangeScene(manager: null);
        m_game.Come(SceneID.GashaTop);
        PitBoxScene.ChangeScene();
        m_game.See("To the draw");
    }

    [Fact]
    public void Of_a_new_draw_and_news_one_comes_at_a_visit()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ClearMaps(1010);
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.NotificationDemo);
        m_game.Wait(60); // its parts have come
        MenuPitboxNotificationDemo.GetFacade()!.OnClickedButtonSkip();
        m_game.See("To the draw");
        MenuPitboxNotificationDemo.GetFacade()!.OnTappedLast();
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.NotificationDemo));
        Assert.True(StandingPicture.IsOldSeen); // home isn't seen for a moment before what follows
        // Waits for whichever comes first, so that news opening too early fails at the next line
        // instead of going unnoticed. They have their turn at the second visit, below.
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.WebView) || SceneStock.Contains(SceneID.MissionBeginner));
        Assert.False(SceneStock.Contains(SceneID.WebView));
        MenuGashaTop.ChangeScene(manager: null);
        m_game.Come(SceneID.GashaTop);
        PitBoxScene.ChangeScene();
        m_game.See("Also running");
    }

    [Fact]
    public void A_touch_on_its_way_to_a_key_of_home_follows_no_line_of_the_news_that_opens_over_it()
    {
        const string LINE = "Season Cup: a new course";
        m_game.LogInWithMachine();
        ComeHome();
        OpenNews();
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, LINE) is not null);
        // The first opening only serves to find where the line lies. The news is then closed and
        // opened again, so that the touch can fall on that place soon after the line appears.
        Vector2 line = ScreenSearch.FindTouchable(m_game.App, LINE)!.Value.point;
        m_game.PressBack();
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.WebView));
        OpenNews();
        m_game.FramesUntil(() => ScreenSearch.IsShown(m_game.App, LINE));
        m_game.Wait(10);
        m_game.Touch(line);
        m_game.Wait(60);
        Assert.True(SceneStock.Contains(SceneID.WebView));
        // The same place is touched as before, and only the time since the opening differs: 10
        // frames after the line was shown the touch did nothing, 60 frames later it leads away.
        m_game.Touch(line);
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.WebView));

        void OpenNews() => m_game.Scene.OpenScene(SceneID.WebView, URLList.Destination.Information);
    }

    [Fact]
    public void Who_has_seen_the_fair_is_not_told_at_home_that_it_is_open()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ClearMaps(1010);
        m_game.ReadPlayer();
        PitBoxScene.ChangeScene();
        m_game.FramesUntil(static () => Notice is not null);
        // The notice must be due at first, or its absence after the visit to the fair would say
        // nothing.
        Assert.True(CacheDataHolder.NotificationDialogHistory.IsShow(Notice!));
        Footer.ChangeScene("world_event");
        m_game.Come(SceneID.WorldSelectMap);
        m_game.FramesUntil(static () => !CacheDataHolder.NotificationDialogHistory.IsShow(Notice!));
        // The history changes in memory first and is saved after that. Loading before the saving
        // is over could bring back the old state.
        m_game.FramesUntil(static () => !CacheDataHolder.NotificationDialogHistory.IsSaving());
        Operation<bool>? read = CacheDataHolder.NotificationDialogHistory.Load(); // as the next start does
        m_game.FramesUntil(() => read is { IsDone: true });
        Assert.False(CacheDataHolder.NotificationDialogHistory.IsShow(Notice!));
    }

    /// <summary>
    /// Looks the notice up afresh at each use. It is null while the list hasn't come, and also when
    /// the list holds no banner of that type, so tests wait for it before they use it with "!".
    /// </summary>
    private static Banner? Notice =>
        DataAsset.Get<BannerList>().List?.Find(static banner => banner.bannerType == Protocol.Definitions.Banner.TYPE_NOTICE);

    [Fact]
    public void The_back_key_asks_for_the_title_at_home_and_after_the_options()
    {
        m_game.LogInWithMachine();
        ComeHome();
        GoBack();
        m_game.See("Go back to the title screen?");
        m_game.Tap("Cancel");
        m_game.Tap("Options");
        m_game.See("Opening film");
        GoBack();
        // The first press closed the options; this one is given at home and brings up the
        // question.
        GoBack();
        m_game.See("Go back to the title screen?");
    }

    [Fact]
    public void A_machine_renamed_on_its_racer_s_card_has_that_name_at_home()
    {
        m_game.LogInWithMachine();
        ComeHome();
        m_game.Tap("Racer");
        m_game.Come(SceneID.ProfileCard);
        m_game.Write("Pebble", "Kettle");
        m_game.See("Machine name changed.");
        m_game.Tap("OK");
        GoBack();
        // The new name also stands on the card, so both scenes over home must be gone before
        // "Kettle" can count as home's own.
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.ProfileCard) && !SceneStock.Contains(SceneID.MachineSlot));
        m_game.See("Kettle");
    }

    [Fact]
    public void A_line_of_the_news_that_is_still_locked_says_why_before_anything_else_comes()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ClearMaps(1010);
        m_game.ReadPlayer();
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.MissionBeginner); // behind the gift of the day, and new draws
        m_game.Time.Skip(TimeSpan.FromDays(1));
        m_game.ReadPlayer();
        PitBoxScene.ChangeScene(flag_force_request_banner_list: true);
        m_game.Come(SceneID.WebView);
        m_game.Tap("Stamp rally: at the stations");
        m_game.See("This opens when you have cleared");
        // Gives the missions 120 frames in which they could push in front of the message. They may
        // come only after it was answered with OK.
        m_game.Wait(120);
        Assert.False(SceneStock.Contains(SceneID.MissionBeginner));
        m_game.Tap("OK");
        m_game.Come(SceneID.MissionBeginner);
    }

    [Fact]
    public void The_first_look_at_ones_own_card_leads_to_the_trophies()
    {
        const int TROPHIES = 5000700;
        m_game.LogInWithMachine();
        ComeHome();
        // Has to follow ComeHome, which skips the lessons; this one is wanted again before the
        // card is opened.
        m_game.LeaveLessons(TROPHIES);
        m_game.Tap("Racer");
        m_game.See("Your trophies are kept here");
        RaceSceneTests.PlayUntil(m_game, static () => MenuTutorialManager.GetInstance().ArrowObj.IsAlive());
        m_game.Wait(60);
        // The arrow points at the key to press, so the touch goes to the middle of the arrow's
        // place on the screen, whatever lies there.
        m_game.Touch(m_game.App.Interface.ScreenPlace(MenuTutorialManager.GetInstance().ArrowObj!.RectTransform!).Center);
        m_game.Come(SceneID.ProfileTrophy);
        Assert.False(MenuTutorialManager.GetInstance().ArrowObj.IsAlive());
    }

    [Fact]
    public void A_banner_follows_a_calm_finger_and_leads_away_at_a_tap()
    {
        m_game.LogInWithMachine();
        ComeHome();
        // Single also fails if there are two images of that name, so the sprite compared below
        // surely belongs to the one that is dragged.
        Image banner = PitBoxScene.GetFacade()!.GetComponentsInChildren<Image>().Single(static one => one.Name == "m_image_banner_next");
        Sprite? first = banner.Sprite;
        Drag(m_game.App.Interface.ScreenPlace(banner.RectTransform!).Center, frames: 15);
        Assert.NotSame(first, banner.Sprite);
        m_game.Tap("m_image_banner_next");
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.Pitbox));
    }

    [Fact]
    public void A_finger_turns_the_machine_that_stands_at_home()
    {
        m_game.LogInWithMachine();
        ComeHome();
        Transform machine = PitBoxScene.GetFacade()!.ModelMachine!.SettingBuilder!.Transform;
        float before = machine.Angles.Y;
        Drag(m_game.App.Window.Size / 2, frames: 10);
        // The remainder brings the difference into the range from -180 to 180 before its size is
        // taken: from 350 to 20 degrees the plain difference is -330, but the turn is 30. Either
        // direction is accepted.
        Assert.InRange(MathF.Abs(MathF.IEEERemainder(machine.Angles.Y - before, 360)), 10, 90);
    }

    /// <summary>
    /// Draws a finger 200 units to the right in equal steps, one a frame: with 10 frames each step
    /// is 20 units. Unit turns them into the window's measure. The finger is lifted a frame later
    /// where it last lay, and 60 frames follow for whatever it set in motion.
    /// </summary>
    private void Drag(Vector2 from, int frames)
    {
        m_game.App.Input.Touch(0, from, TouchPhase.Began);
        for (int frame = 1; frame <= frames; frame++)
        {
            m_game.Wait(1);
            // The "200f" keeps the fractions: with 15 frames the first step is 13.3 units, where
            // whole numbers would give 13.
            m_game.App.Input.Touch(0, from + new Vector2(200f * frame / frames, 0) * m_game.Unit, TouchPhase.Moved);
        }
        m_game.Wait(1);
        m_game.App.Input.Touch(0, from + new Vector2(200, 0) * m_game.Unit, TouchPhase.Ended);
        m_game.Wait(60);
    }

    /// <summary>Past everything that waits there for a new player.</summary>
    private void ComeHome()
    {
        m_game.SkipLessons();
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.MissionBeginner); // behind the first day's gift
        GoBack(); // closes the missions
    }

    /// <summary>
    /// Waits on both sides of the key: before it, so that what was just opened has settled, and
    /// after it, so that a second call meets the scene beneath and not one that is still closing.
    /// </summary>
    private void GoBack()
    {
        m_game.Wait(90);
        m_game.PressBack();
        m_game.Wait(90);
    }

    /// <summary>
    /// Needs no login, as the messages hang on DialogRoot. Three equal messages share one box, and
    /// one OK calls all three callbacks.
    /// </summary>
    [Fact]
    public void The_same_message_stands_once_and_all_who_said_it_hear_of_its_end()
    {
        int read = 0;
        for (int i = 0; i < 3; i++)
            MenuUtility.InstantiateMessageBoxOk("Refused", () => read++);
        Assert.Single(DialogRoot.GetInstance!.GetComponentsInChildren<SelectDialog>());
        m_game.Tap("OK");
        m_game.FramesUntil(() => read == 3);
        // Here the message is repeated from its own callback, when the first box has been read. It
        // must open again and need a second OK, which takes the count from 3 to 4.
        MenuUtility.InstantiateMessageBoxOk("Refused", () => MenuUtility.InstantiateMessageBoxOk("Refused", () => read++));
        m_game.Tap("OK");
        m_game.Tap("OK"); // said again after it was read
        m_game.FramesUntil(() => read == 4);
    }
}
