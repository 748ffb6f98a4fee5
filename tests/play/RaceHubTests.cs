/*
 * Drives a running game with its server through the menus around a race: rooms, the season cup,
 * results told late, refused requests and the ways back. A test usually logs in, brings the server
 * or the local settings into some state, opens a menu scene and taps through it, then checks the
 * screen, the local data or the server's store. EnterSeason, WithdrawEntry and OpenRoom are the
 * shared ways into a state. Time moves in two ways: by frames while a test waits, and by skips of
 * the game's clock for races and seasons. Refusals are set just before the step that they should
 * hit, as earlier steps may need the same path.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using ErrorCode = Tavrin.Protocol.Definitions.ErrorCode;

namespace Tavrin.Tests.Play;

/// <summary>From a menu into a race and back.</summary>
public sealed class RaceHubTests : IDisposable
{
    /// <summary>
    /// xUnit builds the class anew for each test, so skipped time, refused paths and stored
    /// documents end with the test that made them.
    /// </summary>
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void A_room_is_opened_raced_in_and_left()
    {
        m_game.LogInWithMachine();
        OpenRoom();
        m_game.See("Laps: 3"); // as many as the server runs here
        m_game.Scene.GetComponentInChildren<MenuRaceSelectMachine>()!.OnClickedButtonClose();
        m_game.Tap("m_obj_friend_entry_on"); // back in the room
        m_game.Tap("Enter race");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));

        // Who leaves before the signal is led back to it.
        PitBoxScene.ChangeScene();
        // The old scenes must be gone and nothing loading or closing before the menu is opened
        // again, or two changes of scene would overlap.
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.Race) && !SceneStock.IsLoadingScene && !SceneStock.IsClosingScene);
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.FriendMatch);
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.RaceStartHUD));
        RaceSceneTests.PlayUntil(m_game, static () =>
            !SceneStock.Contains(SceneID.Race)
            && (SceneStock.Contains(SceneID.FriendMatchTop) || SceneStock.Contains(SceneID.FriendMatchMain))
        );
        // Single shows that leaving and coming back went on with the same entry and made no second
        // one.
        m_game.OnServer(static request => Assert.True(Assert.Single(request.Service<Server.Races.RaceEntries>().All).Reaction >= 0));
    }

    /// <summary>
    /// Needs a player who is logged in, and ends with the room open and its message confirmed. The
    /// first question is matched only up to the key, as the key differs from room to room.
    /// </summary>
    private void OpenRoom()
    {
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.FriendMatch);
        m_game.Tap("m_obj_create");
        m_game.Tap("Kitchen Floor Loop");
        m_game.Tap("OK"); // the room's number
        m_game.SayYes("Open a room with the key ");
        m_game.SayYes("Your room is open.");
    }

    [Fact]
    public void Whoever_is_called_elsewhere_at_the_start_signal_comes_back_to_his_own_room()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        OpenRoom();
        m_game.Tap("Enter race");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        // The link names room 2222, which isn't the player's own. It has to end the race scene,
        // yet the player is told of the room that he is still in.
        Client.ClientStart.Open("tavrin://race?room_no=2222");
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Race));
        m_game.See("You are still in room");
    }

    [Fact]
    public void The_key_that_a_friend_has_sent_isnt_proposed_for_a_room_of_ones_own()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuRaceSelectFriendMatchTop.ChangeScene(
            new MenuRaceSelectManager { SelectRaceType = MenuRaceSelectManager.RaceType.FriendMatch, NextRoomCode = 7007 }
        );
        m_game.See("7007");
        PitBoxScene.ChangeScene(); // later it still stands in the field, for who wants to join
        m_game.Come(SceneID.Pitbox);
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.FriendMatch);
        m_game.See("7007");
        m_game.Tap("m_obj_create");
        m_game.Tap("Kitchen Floor Loop");
        m_game.Come(SceneID.Naming);
        // The check below is for something absent, so the naming scene first gets frames in which
        // it could have filled in the key.
        m_game.Wait(30);
        Assert.False(ScreenSearch.IsShown(m_game.App, "7007"));
    }

    [Fact]
    public void Courses_that_dont_come_leave_those_on_the_screen_to_choose_from()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.FriendMatch);
        // Set once the menu is open, so that the list of favourites fails when the courses are
        // asked for, and the courses themselves still have to show.
        m_game.Refuse(static path => path == "race/course/favorite/list");
        m_game.Tap("m_obj_create");
        m_game.Tap("OK"); // their stars stay dark
        m_game.See("Kitchen Floor Loop");
        m_game.Tap("m_obj_arrow_r");
        m_game.Tap("OK");
        m_game.See("Official");
        m_game.Tap("Kitchen Floor Loop");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Naming), 1000);
    }

    [Fact]
    public void A_first_race_that_the_server_doesnt_note_leads_to_the_title_not_into_an_empty_home()
    {
        // The login is a routine that goes on only while frames run, so it has to be waited for
        // before the tutorial race is opened.
        Routine login = m_game.App.Routines.Start(DebugAccount.LogIn());
        m_game.FramesUntil(() => login.IsOver);
        m_game.Refuse(static path => path == "tutorial/clear");
        MenuRaceSelectManageScene.ChangeScene(new() { FlagTutorialBattle = true }, MenuRaceSelectManager.RaceType.TutorialBattle);
        // The title must be seen to go first. Otherwise the wait for the title below would be met
        // by the one still standing there.
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.Title));
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Title));
    }

    [Fact]
    public void The_latest_races_take_as_much_room_as_they_need()
    {
        m_game.LogInWithMachine();
        float none = HeightWith(0),
            two = HeightWith(2),
            many = HeightWith(40);
        // Two races must add at least 200 to the empty window, and forty at least 400 more than
        // two, so a window of fixed height fails.
        Assert.InRange(two, none + 200, many - 400);
        Assert.InRange(many, 1400, 1600); // the window ends on the screen, the list scrolls

        // Measures after ten frames, when the layout has had time to settle, and closes the dialog
        // so that the next measurement doesn't open on top of it.
        float HeightWith(int races)
        {
            ProfileRaceHistoryDialog dialog = ProfileRaceHistoryDialog.Instantiate([
                .. Enumerable.Range(0, races).Select(static _ => new RaceResult()),
            ])!;
            m_game.Wait(10);
            float height = dialog.GetComponentInChildren<ColumnLayout>()!.RectTransform!.Rect.Height;
            dialog.OnClickedButtonOk();
            return height;
        }
    }

    [Fact]
    public void Two_quick_touches_enter_a_machine_once()
    {
        m_game.LogInWithMachine();
        var road = new MenuRaceSelectManager { SceneObject = SceneStock.GetActiveSceneObject() };
        List<int> answers = [];
        // No frame runs between the two requests, so the first can't have been answered when the
        // second is made.
        for (int touch = 0; touch < 2; touch++)
            road.RequestEntryRace(new(), 1, battery_item_id: 0, 1, answers.Add);
        Assert.Equal([ErrorCode.ERROR_RESULT], answers); // the second is refused at once
        // The first answer needs frames to arrive. Only its coming is checked, not its code.
        m_game.FramesUntil(() => answers.Count == 2);
    }

    [Fact]
    public void A_machine_is_entered_for_the_season()
    {
        m_game.LogInWithMachine();
        EnterSeason(m_game);
        m_game.Tap("m_obj_lane_change");
        m_game.Tap("Lane 2");
        // Gives the chosen lane time to reach the server before its store is read.
        m_game.Wait(60);
        m_game.OnServer(static request =>
            Assert.Equal(2, Server.Races.ChoiceDocument.StartLane(request, Protocol.Definitions.RaceCategory.OFFICIAL))
        );
    }

    [Theory]
    [InlineData(3, "A new season starts")]
    [InlineData(-1, "The season is over")]
    public void Who_comes_when_the_last_race_has_run_isnt_told_of_a_new_season(int race, string told)
    {
        m_game.LogInWithMachine();
        LocalData.GetInstance()!.SeasonNo = 0;
        // The flag for a new season is set in both cases, so the race index alone makes the
        // difference: 3 announces the new season, -1 tells that the season is over.
        MenuRaceSelectSeasonCupInfo.ChangeScene(
            new MenuRaceSelectManager
            {
                SeasonInfo = new() { seasonDisplayNumber = 7, raceIndex = race },
            },
            flag_start_season: true,
            finish_season_id: 0
        );
        m_game.See(told);
    }

    /// <summary>
    /// Needs a logged-in player and ends on the cup's page with a machine entered and the page
    /// ready for touches. It takes the game as an argument and so can serve other test classes too.
    /// </summary>
    internal static void EnterSeason(RunningGame game)
    {
        // Read before the tutorial check below, which decides on the player's data whether the
        // introduction will come up.
        game.ReadPlayer();
        bool is_first = !MenuTutorialManager.CheckClear(Protocol.Definitions.Tutorial.RACE_OFFICIAL_START); // a page tells how the cup goes
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup);
        // The scene alone isn't enough: a talk may lie over it, and on a first visit the
        // introduction covers the entry key. The wait therefore ends on the key that is tapped
        // next.
        RaceSceneTests.PlayUntil(game, () =>
            SceneStock.Contains(SceneID.SeasonCupTop)
            && !SceneStock.Contains(SceneID.Talk)
            && ScreenSearch.FindTouchable(game.App, is_first ? "Close" : "m_obj_entry_on") is not null
        );
        if (is_first)
            game.Tap("Close");
        game.Tap("m_obj_entry_on");
        game.Tap("Enter race");
        game.Tap("Enter");
        RaceSceneTests.PlayUntil(game, static () => SceneStock.Contains(SceneID.EntryEffect));
        // The entry's effect runs before the cup returns. Waiting for a key that can be touched
        // lets callers go on at once.
        RaceSceneTests.PlayUntil(game, () =>
            SceneStock.Contains(SceneID.SeasonCupTop) && ScreenSearch.FindTouchable(game.App, "Class ranking") is not null
        );
    }

    /// <summary>A bare kit was looked at last, and the first race comes before anybody changes the entry.</summary>
    [Fact]
    public void Who_enters_the_cup_for_the_first_time_finds_his_best_machine_on_the_table()
    {
        const int KIT = 20102200,
            GOOD_MOTOR = 13100600;
        m_game.LogInWithMachine();
        m_game.Teach(20_000); // room for another machine
        m_game.OnServer(static request =>
        {
            // Integer division picks a loose part by the front of its id: 13100600 / 100000 is
            // 131, so ids from 13100000 to 13199999 match.
            PartDocument motor = request.Service<PartBox>().Loose.First(static part => part.ItemId / 100000 == 131);
            motor.ItemId = GOOD_MOTOR;
            request.Store.Save(motor);
            request.Ledger.Give(KIT, 1);
        });
        m_game.Unpack(KIT);
        m_game.Refresh(UserDataHolder.MachineList);
        // Slot 0 has to be the better machine, or finding it chosen later would prove nothing. The
        // scores are printed if it isn't.
        long[] scores =
        [
            .. Enumerable.Range(0, 2).Select(static slot => (long)MenuPitboxMachineSlot.TotalOf(MenuUtility.CreateMachineSetting(slot)!)),
        ];
        Assert.True(scores[0] > scores[1], string.Join(' ', scores));
        // Starts from the weaker machine, so that slot 0 can only come from the cup's own choice.
        MenuUtility.SelectMachineSlotIndex = 1;
        EnterSeason(m_game);
        Assert.Equal(0, MenuUtility.SelectMachineSlotIndex);
        // Asks the server as well, since the slot chosen on the client doesn't show which machine
        // was really entered.
        long entered = m_game.Ask(Api.RaceOfficialAutoEntryMachineInfo, new()).machine!.machineId;
        Assert.Equal(MenuUtility.GetMachine(0)!.machineId, entered);

        // The entry key isn't offered while a machine is entered, so the entry has to go before
        // the choice can be looked at again.
        WithdrawEntry();
        // The first pass finds slot 0, left from the entry, then picks slot 1 and goes back. The
        // second pass must find slot 1, which shows that the best machine isn't forced on the
        // player again.
        foreach (int chosen in (int[])[0, 1]) // who takes another one and looks at the cup again finds that one
        {
            m_game.Tap("m_obj_entry_on");
            m_game.Come(SceneID.RaceSelectMachine);
            Assert.Equal(chosen, MenuUtility.SelectMachineSlotIndex);
            MenuUtility.SelectMachineSlotIndex = 1;
            m_game.Wait(60);
            m_game.PressBack();
            m_game.Come(SceneID.SeasonCupTop);
        }
    }

    [Fact]
    public void The_best_build_for_a_course_shows_its_parts_before_it_goes_onto_the_machine()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MachinePartsSetting motor = m_game
            .Ask(Api.MachineMachineList, new())
            .machineList[0]
            .machinePartsSettingList.Find(static part => part.positionId == Protocol.Definitions.PositionId.MOTOR)!;
        int course = m_game.Ask(Api.RaceOfficialRaceList, new()).raceList[0].course!.courseId;
        // The record holds nothing but the motor that is on the machine now. It is kept under the
        // course's id, so the menu below must be opened with the same course to find it.
        CacheDataHolder.BestMachine.Record(
            course,
            [new() { positionId = motor.positionId, instanceItemId = motor.parts!.instanceId }],
            20000
        );
        MenuRaceSelectMachine.ChangeScene(new MenuRaceSelectManager { SelectRaceInfo = new() { course = new() { courseId = course } } });
        m_game.Tap("m_obj_best_machine");
        m_game.See(MenuUtility.GetItemName(motor.parts.partsId)!);
    }

    [Fact]
    public void An_entered_machine_waits_for_its_race_and_the_race_comes_to_the_player()
    {
        m_game.LogInWithMachine();
        EnterSeason(m_game);
        m_game.See("Entered. Starts in");
        Assert.Null(ScreenSearch.FindTouchable(m_game.App, "m_obj_entry_on")); // too late for another machine
        // Nothing is tapped after this skip, so the race scene has to open by itself when the
        // start has passed.
        m_game.Time.Skip(TimeSpan.FromMinutes(2.1));
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Race));
    }

    /// <summary>
    /// The cases are: the result is read, the game is started again while the result is on the
    /// screen, and the race was confirmed on the server but its answer never reached the settings.
    /// </summary>
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void A_race_that_was_left_is_told_at_the_next_start(bool is_left_again, bool is_paid)
    {
        m_game.LogInWithMachine();
        m_game.Teach(20);
        // Entered by a bare request without opening the race, so to the client it is a race that
        // was begun and left.
        RaceEntry entry = m_game
            .Ask(
                Api.RaceEntryRace,
                new()
                {
                    raceUniqueId = "world:100101",
                    machineId = 1,
                    level = 1,
                    worldBuffList =
                    [
                        .. m_game.Ask(Api.RaceWorldMapList, new()).worldBuffEventList.SelectMany(static found => found.worldBuffList),
                    ],
                }
            )
            .raceEntry!;
        if (is_paid)
        {
            LocalData settings = LocalData.GetInstance()!;
            new MenuRaceSelectManager { SceneObject = SceneStock.GetActiveSceneObject() }.RequestRaceConfirmed([entry], on_received: null);
            // Held before any frame runs, because the answer empties the setting. Putting the list
            // back and dropping the level-up restores what the client knew before the answer,
            // while the server has already confirmed the race.
            List<RaceEntry> untold = settings.UntoldRaces;
            m_game.FramesUntil(() => settings.UntoldRaces.Count == 0);
            (settings.UntoldRaces, settings.LevelUp) = (untold, null); // as if the game had been closed before the answer
        }
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Boot);
        m_game.See("Kitchen Floor Loop: Place");
        if (is_left_again)
            MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Boot);
        else
            m_game.Tap("OK");
        // The first pass starts the game again without confirming the level-up, and the second
        // must show it once more: it stays noted until the player has read it.
        for (int start = 0; start < 2; start++) // the first time the game is closed in the middle of it
        {
            m_game.See("Level up!");
            if (start == 0)
                MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Boot);
        }
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Pitbox));
        // Cleared by the time the pit box is reached, so a further start has no level-up to tell.
        Assert.Null(LocalData.GetInstance()!.LevelUp);
        m_game.OnServer(static request => Assert.Empty(request.Service<Server.Races.RaceEntries>().Left));
    }

    [Fact]
    public void What_the_player_hadnt_read_to_the_end_is_told_at_the_next_start()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        LocalData settings = LocalData.GetInstance()!;
        // Both settings are written by hand, as an earlier session would have left them. The
        // cleared map must be told before the open result.
        settings.ClearedWorldMap = Protocol.Definitions.World.MAIN_STORY_FIRST_MAP;
        settings.OpenResult = new()
        {
            message = "Last bus home: Place 2",
            rewards = [new() { itemId = Protocol.Definitions.Item.MONEY_COIN, quantity = 700 }],
        };
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Boot);
        m_game.See("MAP CLEARED");
        m_game.See("Course editor");
        m_game.Tap("OK");
        m_game.See("Last bus home: Place 2");
        m_game.See("x700");
        m_game.Tap("OK");
        m_game.Come(SceneID.Pitbox);
        Assert.Equal((0, null), (settings.ClearedWorldMap, settings.OpenResult)); // told once
    }

    /// <summary>The race counts all the same, and its player isn't left to guess how it ended.</summary>
    [Theory]
    [InlineData("race/resultInfo")]
    [InlineData("race/teamCourse/resultInfo")]
    public void A_race_whose_result_was_refused_is_told_after_it(string refused)
    {
        // True for "race/teamCourse/resultInfo", false for "race/resultInfo". It chooses the way
        // to the race and the scene that has to follow it.
        bool is_for_team = refused.Contains("team");
        m_game.LogInWithMachine();
        if (is_for_team)
            m_game.ClearMaps(1020); // opens teams
        m_game.SkipLessons();
        if (is_for_team)
        {
            MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
            foreach (string way in (string[])["Find a team", "Sunday Wheels", "Join"])
                m_game.Tap(way);
            m_game.Come(SceneID.TeamTop);
            m_game.Tap("Team home");
            m_game.Tap("Time attack");
        }
        else
        {
            MenuWorldSelectMap.ChangeScene(manager: null, unlock_map_id_list: null, 1);
            m_game.Tap("Home Street");
            m_game.Come(SceneID.WorldSelectStage);
            m_game.Tap("m_obj_normal");
            m_game.Tap("To the race");
            m_game.HearAdvice();
        }
        m_game.Tap("Enter race");
        m_game.Tap("OK");
        // Set only after the race is entered and compared with the whole path, so entering works
        // and just the request for the result fails.
        m_game.Refuse(path => path == refused);
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.IsShown(m_game.App, "RACE RESULT"));
        Assert.False(SceneStock.Contains(SceneID.Race));
        // The player lands where he set out from: the team's home or the choice of stages.
        m_game.Come(is_for_team ? SceneID.TeamHome : SceneID.WorldSelectStage);
        // The server has no race left open although the client never got its result, so the next
        // start has nothing to tell again.
        m_game.OnServer(static request => Assert.Empty(request.Service<Server.Races.RaceEntries>().Left));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Seasons_that_have_ended_are_told_before_the_new_one(int ended)
    {
        const string START = "A new season starts";
        m_game.LogInWithMachine();
        EnterSeason(m_game);
        // Doesn't run for one ended season. For two it goes on seven days and enters the next
        // season straight on the server, so the client hasn't been told of either end.
        for (int season = 1; season < ended; season++)
        {
            m_game.Time.Skip(TimeSpan.FromDays(7));
            m_game.OnServer(static request =>
                request.Service<Server.Races.Seasons>().Enter(request.Store.All<Server.MachineDocument>(request.UserId)[0].Id)
            );
        }
        m_game.Time.Skip(TimeSpan.FromDays(8));
        // The race ends the wait as well, so a race that opens before the news fails at the next
        // line instead of running out the wait.
        m_game.FramesUntil(() => ScreenSearch.IsShown(m_game.App, "The season is over") || SceneStock.Contains(SceneID.Race));
        Assert.False(SceneStock.Contains(SceneID.Race)); // the first race of the next one has run already
        string[] end = ["The season is over", " class ", "Place by points", "Time ranking"];
        // With two ended seasons the four texts of an end are expected twice and then the new
        // season, nine in all and in this order.
        foreach (string told in (string[])[.. Enumerable.Repeat(end, ended).SelectMany(static all => all), START])
            RaceSceneTests.PlayUntil(m_game, () =>
            {
                // Checked in each frame of the wait: the new season may not show while any text of
                // an ended one is still to come.
                Assert.False(told != START && ScreenSearch.IsShown(m_game.App, START));
                return ScreenSearch.IsShown(m_game.App, told);
            });
        m_game.Come(SceneID.SeasonCupTop);
        // The first season here is 53, so one ended season leads to 54 and two lead to 55.
        m_game.See($"Season {53 + ended}");
    }

    /// <summary>Why has been told already: nothing untrue follows, and no road leads back to the same question.</summary>
    [Theory]
    [InlineData("season/info", 0)]
    [InlineData("race/official/raceList", 0)]
    [InlineData("season/result", 8)]
    public void A_cup_that_doesnt_answer_leads_home(string refused, int days)
    {
        m_game.LogInWithMachine();
        EnterSeason(m_game);
        m_game.Refuse(path => path == refused);
        // The result of a season is asked for only once it has ended, hence eight days in that
        // case. The other two paths are asked for on opening the cup, so no time has to pass.
        m_game.Time.Skip(TimeSpan.FromDays(days));
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup);
        m_game.Tap("OK");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Pitbox), 1000);
    }

    [Fact]
    public void A_race_of_the_past_is_looked_at_and_watched_again_and_leads_back_to_its_list()
    {
        m_game.LogInWithMachine();
        EnterSeason(m_game);
        PitBoxScene.ChangeScene();
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Pitbox));
        // Long enough for the entered race to have run, so that the history has a race to open.
        m_game.Time.Skip(TimeSpan.FromHours(9));
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup);
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.FindTouchable(m_game.App, "History") is not null);
        m_game.Tap("History");
        m_game.Tap("Race result");
        m_game.Tap("Replay");
        // Start display and result display must both come, which shows that the replay runs
        // through and isn't cut short.
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.RaceStartHUD), 1000);
        m_game.Come(SceneID.RaceResultHUD);
        m_game.Tap("Next");
        m_game.See("Your best from each lane");
    }

    [Fact]
    public void A_refused_answer_leaves_the_cup_as_it_was()
    {
        m_game.LogInWithMachine();
        LookAtCupWithoutEntry();
        // Refused only now, when the cup already shows good data that a failed answer could
        // wrongly replace.
        m_game.Refuse(static path => path is "season/raceList" or "season/info");
        m_game.Tap("History");
        m_game.Tap("OK");
        m_game.Wait(60);
        // A refused list must not look like an empty one.
        Assert.False(ScreenSearch.IsShown(m_game.App, "No races yet"));
        m_game.Time.Skip(TimeSpan.FromHours(12)); // the next race closes
        // The answer itself doesn't matter. The request brings the server's new time to the
        // client, which makes the cup ask again and be refused a second time, hence the OK below.
        m_game.Ask(Api.BadgeBadgeList, new());
        m_game.Tap("OK");
        m_game.See("Season 53");
    }

    [Fact]
    public void Who_isnt_entered_is_told_of_a_new_season_before_its_race()
    {
        m_game.LogInWithMachine();
        LookAtCupWithoutEntry();
        // With no machine entered, no race of the player's own can open, so the news has to come
        // from the change of season alone.
        m_game.Time.Skip(TimeSpan.FromDays(7));
        m_game.Ask(Api.BadgeBadgeList, new()); // brings the new time
        m_game.See("The season is over");
        foreach (string told in (string[])["A new season starts", "Season 54"])
            RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.IsShown(m_game.App, told));
    }

    /// <summary>
    /// Enters first, which gets the introduction out of the way, and then takes the entry back.
    /// What remains is a player who knows the cup and has no machine in it.
    /// </summary>
    private void LookAtCupWithoutEntry()
    {
        EnterSeason(m_game);
        WithdrawEntry();
    }

    /// <summary>
    /// Changes the season card in the server's store behind the client's back. The cup is therefore
    /// opened again to fetch the new state, and the time left for entries shows that the client has
    /// taken it in.
    /// </summary>
    private void WithdrawEntry()
    {
        m_game.OnServer(static request =>
        {
            Server.Races.SeasonCardDocument card = request.Service<Server.Races.Seasons>().Card;
            card.Machine = null;
            card.Runs = 1;
            request.Store.Save(card);
        });
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup);
        m_game.Come(SceneID.SeasonCupTop);
        m_game.See("Entry closes in");
    }

    [Fact]
    public void A_service_that_is_out_of_order_shows_its_page_and_then_the_title()
    {
        m_game.LogInWithMachine();
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.Pitbox);
        // Raised directly on the client, so the page is tested without making any request fail.
        ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.ServiceError);
        m_game.See($"stays yours, {UserDataHolder.UserInfo.Body.name}:"); // asked for past the queue, which is at rest
        m_game.See("0 bought, 300 won");
        m_game.Tap("Close");
        // The title must be the active scene and the transition finished; a title that is merely
        // loaded isn't enough.
        m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.Title) && !ErrorTransition.IsInProgress);
    }

    [Fact]
    public void Wrapped_parts_lead_back_to_the_workshop()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ClearMaps(1020);
        // The maps were cleared on the server, so the client has to read the player again before
        // the workshop can count as open.
        m_game.ReadPlayer();
        Footer.ChangeScene("workshop");
        m_game.Tap("Awakening");
        m_game.See("This opens when");
        m_game.Tap("OK");
        m_game.Tap("Pass on a skill");
        m_game.Come(SceneID.WorkshopSelectItem);
        m_game.Tap("Wrapped parts");
        m_game.Come(SceneID.InventoryList);
        // The inventory was reached from the workshop, so its back key must lead there again.
        m_game.Tap("m_obj_back_mode_button_back");
        m_game.Come(SceneID.WorkshopSelectItem);
    }

    [Fact]
    public void Stamina_is_free_once_a_day_and_then_has_a_price()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Covers the second recovery, which costs 10 star coins.
        m_game.Give((Protocol.Definitions.Item.MONEY_FREE_STAR_COIN, 100));
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.Pitbox);
        // The order matters: the free break is used up in the first pass, and the second shows
        // that stamina can be recovered again on the same day for a price.
        foreach (
            (string row, string question) in (ReadOnlySpan<(string, string)>)
                [("Free break", "free, once a day"), ("Star coins", "Pay 10 star coins")]
        )
        {
            m_game.Tap("recover_stamina");
            m_game.Tap(row);
            m_game.See(question);
            m_game.Tap("Yes");
            m_game.See("Stamina recovered.");
            m_game.Tap("OK");
        }
    }
}
