/*
 * Plays one running game as several accounts in turn, to see what one player's rooms, cups and
 * teams do to another's screens. Create starts a new account and makes it the current player,
 * while Become goes back to an earlier one with the record and profile id that Create returned.
 * State is prepared by requests sent as the current player, or by changing server documents
 * directly, and the screens are then tapped through until a text or scene appears. The tests share
 * m_game's client state between their players, so who is logged in depends on the latest Create or
 * Become. After a change made on the server's side, the client has to read its user data again
 * before its screens can reflect it.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Definitions;
using Tavrin.Server.Races;
using Tavrin.Server.Teams;

namespace Tavrin.Tests.Play;

/// <summary>What two players of one server do to each other. The game is each of them in turn.</summary>
public sealed class TwoPlayersTests : IDisposable
{
    /// <summary>
    /// xunit builds a new instance of the class for each test case, so no case inherits another's
    /// server or login. The room number in the link matters to the tests that call
    /// InitializeRoomNo: their second player is told 4321 in no other way.
    /// </summary>
    private readonly RunningGame m_game = new(draws: false, link: "https://example.org/race?room_no=4321");

    public void Dispose() => m_game.Dispose();

    /// <summary>
    /// Clears both the stored record and the one the request queue holds before logging in, since
    /// either could carry the previous player on. The earlier account stays on the server with its
    /// rooms and requests, which is what the second player then meets. Keep the returned pair if
    /// the test has to come back to this player with Become.
    /// </summary>
    private (AccountRecord account, string profile) Create()
    {
        AccountRecord.Clear();
        HTTPQueue.SetAccountRecord(null);
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(static player => player.Counters.Use($"lesson:{Tutorial.TEAM_POSITION}", Server.Counters.Ever));
        return (AccountRecord.Load(), Read());
    }

    /// <summary>
    /// Marks the whole user data as dirty first, so that the synchronization really asks the
    /// server. The answer arrives some frames later, and the profile id may be read only after
    /// IsSynchronized turns true. The id returned belongs to whoever is logged in now.
    /// </summary>
    private string Read()
    {
        UserDataHolder.SetDirtyAll();
        UserDataHolder.UserInfo.Synchronize();
        m_game.FramesUntil(static () => UserDataHolder.UserInfo.IsSynchronized());
        return UserDataHolder.UserInfo.Body.profileId;
    }

    /// <summary>
    /// Puts the record into the queue and into storage before the login routine starts, because
    /// that routine takes no account as an argument. Comparing the profile id afterwards stops the
    /// test at once if the login kept the other player. It ends on the team's top scene, where the
    /// callers' taps begin.
    /// </summary>
    private void Become((AccountRecord account, string profile) player)
    {
        HTTPQueue.SetAccountRecord(player.account);
        AccountRecord.Save(player.account);
        Routine login = m_game.App.Routines.Start(DebugAccount.LogIn());
        m_game.FramesUntil(() => login.IsOver);
        Assert.Equal(player.profile, Read());
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        // An active scene can still be loading, so both conditions are needed before the next tap.
        m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.TeamTop) && !SceneStock.IsLoadingScene);
    }

    /// <summary>
    /// The names are tapped strictly in order, and each may be an object's name or a text on the
    /// screen.
    /// </summary>
    private void Tap(params string[] road) => Array.ForEach(road, m_game.Tap);

    [Fact]
    public void A_match_on_a_stations_course_is_told_in_its_chat_and_joined_from_there()
    {
        Create();
        Visit();
        Tap("m_button_race_dialog", "m_obj_button_friend_match");
        Tap("m_obj_cancel"); // back at the station, with the race still open
        Tap("m_obj_button_friend_match");
        // The key typed here is the number that the second player has to find at the end, after
        // joining from the chat.
        m_game.Write("m_name_input_field", "4321");
        Tap("OK"); // open it?
        Tap("m_image_main"); // into the room
        m_game.See("Enter race");

        // From here on the game is the second player, who knows of the race only through the
        // station's chat.
        Create();
        Visit();
        m_game.See("Friend race");
        Tap("m_chat_top");
        Tap("OK"); // the rules of the house
        Tap("News", "Join");
        m_game.See("4321");
    }

    [Fact]
    public void A_cup_on_a_stations_course_is_told_in_its_chat_and_leads_back_there()
    {
        Create();
        Visit();
        // The cup's course is read from the station's current race info below, so the station has
        // to be open before the request is built.
        m_game.Come(SceneID.UgcStationMain);
        // Covers the cup's price of 500 exactly.
        m_game.Give((Item.MONEY_COIN, 500));
        // The list of plans is asked for while this request's body is being built, so it is
        // answered first, and its first start time is one the server offers.
        m_game.Ask(
            Api.UserCupCreate,
            new()
            {
                planId = 1,
                ugcId = UgcUtility.GetCurrentRaceInfo(0)!.ugcId,
                roomId = Protocol.CupKey.OpenToAll,
                name = "Flour power",
                startAt = m_game.Ask(Api.UserCupPlanList, new()).startAtList[0],
                costItemId = Item.MONEY_COIN,
                costItemQuantity = 500,
                entryFeeItemId = Item.MONEY_COIN,
            }
        );

        Create();
        Visit();
        Tap("m_chat_top");
        Tap("OK"); // the rules of the house
        Tap("News", "Join");
        m_game.See("Flour power");
        // The second player came from the station's chat, so going back from the cup has to end at
        // the station.
        Tap("m_obj_back_mode_button_back");
        m_game.Come(SceneID.UgcStationMain);
    }

    /// <summary>A station, far enough in the World for friends' races and cups.</summary>
    private void Visit()
    {
        m_game.ClearMaps(1010, 1015);
        // The order counts: the maps are cleared on the server, then cached answers are dropped,
        // and only then is the player read again. Otherwise the map scene could open with the
        // progress from before.
        UserDataHolder.UserInfo.DiscardHTTPResponseCache();
        Read();
        Client.Menu.UgcMap.ChangeScene();
        Tap("Bakery Bend", "m_owner_name_text");
    }

    [Fact]
    public void An_invitation_opens_the_game_at_the_friends_room()
    {
        Create();
        // A room needs a course, and the first of the offered ones will do.
        string race = m_game.Ask(Api.RaceFriendRaceList, new()).raceList[0].raceUniqueId;
        // The same number as in the link that m_game was started with, so the second player's link
        // points at this room.
        m_game.Ask(Api.RaceFriendCreate, new() { roomCode = 4321, raceUniqueId = race });

        CreateWithoutLessons();
        // Takes up the room number before the pit box scene opens, as that scene is where the
        // invitation has to show.
        UserDataHolder.UserInfo.InitializeRoomNo();
        PitBoxScene.ChangeScene();
        Tap("OK"); // the day's gifts
        m_game.See("4321");
        Tap("m_obj_join");
        m_game.See("Here is the room.");
    }

    /// <summary>At once from where the player could just go home. Else he reads that home leads there.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("shop")]
    [InlineData("setting", "Home")] // a build may not be saved
    [InlineData("season_cup", "OK", "Close", "Home")] // behind the lesson, the gift for it, and the rules
    public void An_invitation_reaches_who_plays_already(string place, params string[] way)
    {
        // No room 1234 is created, because only the arrival of the key is checked. It differs from
        // the 4321 of the starting link, so seeing it proves that the link opened below was
        // followed.
        CreateWithoutLessons();
        PitBoxScene.ChangeScene();
        ContactSheets.Dismiss(m_game);
        // Leaves this lesson open for the case of the season cup, whose way leads through it. The
        // sheets are dismissed before, so that they don't cover the place under test.
        m_game.LeaveLessons(Tutorial.RACE_OFFICIAL_START);
        Footer.ChangeScene(place);
        // Lets the place open fully, so that the link meets a player who is already there.
        m_game.Wait(300);
        Client.ClientStart.Open("tavrin://race?room_no=1234");
        // With an empty way, as for the shop, the key has to appear by itself. With a way, as for
        // the settings, the message comes first, the key must still be hidden, and tapping "Home"
        // brings it up.
        if (way.Length > 0)
        {
            m_game.See("Home takes you to your friend's room");
            ContactSheets.Dismiss(m_game);
            // Shows that the link hasn't pulled the player out of the place before he chose to go.
            Assert.False(ScreenSearch.IsShown(m_game.App, "1234"));
            Tap(way);
        }
        m_game.See("1234");
    }

    [Fact]
    public void An_invitation_leaves_a_team_that_is_being_founded()
    {
        CreateWithoutLessons();
        PitBoxScene.ChangeScene();
        ContactSheets.Dismiss(m_game);
        m_game.LeaveLessons(Tutorial.RACE_OFFICIAL_START);
        MenuTeamCreate.ChangeScene(manager: null, SceneID.TeamTop);
        // This name is the unsaved work that the link must not throw away.
        m_game.Write("m_text_name", "Late Brakers");
        Tap("OK");
        Client.ClientStart.Open("tavrin://race?room_no=1234");
        m_game.See("Home takes you to your friend's room");
        ContactSheets.Dismiss(m_game);
        Tap("Home");
        // Going home is held up by this question, so the test ends here and never reaches the
        // room.
        m_game.See("Your choice isn't saved yet.");
    }

    /// <summary>
    /// Empties the player's list of lessons on the server, beyond what SkipLessons did in Create.
    /// The client still holds the earlier answer, so the cache is dropped and the player read again
    /// before a scene opens.
    /// </summary>
    private void CreateWithoutLessons()
    {
        Create();
        m_game.OnServer(static guest =>
        {
            guest.Player.Lessons.Clear();
            guest.Store.Save(guest.Player);
        });
        UserDataHolder.UserInfo.DiscardHTTPResponseCache();
        Read();
    }

    /// <summary>
    /// The player's own room 1234 takes precedence over the key 4321 only if it has an entrant and
    /// its race hasn't run. An empty room, or one whose race has run, lets the key through. The
    /// link then shows 4321 in the dialog, while the chat looks the room up at once and finds none,
    /// since only 1234 was created.
    /// </summary>
    [Theory]
    [InlineData(false, false, false, "4321")]
    [InlineData(false, true, false, "You are still in room 1234.")]
    [InlineData(false, true, true, "4321")]
    [InlineData(true, false, false, "No open room has this key.")]
    [InlineData(true, true, false, "You are still in room 1234.")]
    public void An_invitation_leads_who_has_a_room_to_his_own_only_when_machines_wait_there(
        bool is_in_chat,
        bool is_entered,
        bool has_run,
        string seen
    )
    {
        CreateWithoutLessons();
        string race = m_game.Ask(Api.RaceFriendRaceList, new()).raceList[0].raceUniqueId;
        // The answer lists the new room first, and its id is what the local settings need below,
        // not the course's id.
        string room = m_game.Ask(Api.RaceFriendCreate, new() { roomCode = 1234, raceUniqueId = race }).raceFriendRoomList[0].raceUniqueId;
        if (is_entered)
            m_game.OnServer(host =>
            {
                FriendRoomDocument own = host.Store.FindKey<FriendRoomDocument>(FriendRoomDocument.KeyOf(1234))!;
                // Written straight into the document instead of sending a machine there, with user
                // id -1 in place of the player's. A race that has run also gets an end 1800 after
                // now, while one that hasn't keeps 0.
                own.Entrants.Add(new FriendEntrant { UserId = -1 });
                (own.HasRun, own.EndsAt) = (has_run, has_run ? host.Now + 1800 : 0);
                host.Store.Save(own);
            });
        // The client learns of its own room from these settings, so they are set in each case and
        // before either scene opens. The key and the unique id belong together.
        LocalData.Change(settings => (settings.RaceFriendRoomCode, settings.RaceFriendUniqueId) = (1234, room));
        // The chat hands the key 4321 over as a parameter. The other branch takes the same number
        // from the link the game was started with.
        if (is_in_chat)
            MenuRaceSelectManageScene.ChangeScene(
                manager: null,
                MenuRaceSelectManager.RaceType.FriendMatch,
                prev_manager: new MenuRaceSelectFriendMatchTop.CourseParam { RoomCode = 4321 }
            );
        else
        {
            UserDataHolder.UserInfo.InitializeRoomNo();
            PitBoxScene.ChangeScene();
            Tap("OK"); // the day's gifts
        }
        m_game.See(seen);
    }

    [Fact]
    public void Who_enters_a_room_that_has_gone_meanwhile_can_use_its_key_again()
    {
        Create();
        string course = m_game.Ask(Api.RaceFriendRaceList, new()).raceList[0].raceUniqueId;
        m_game.Ask(Api.RaceFriendCreate, new() { roomCode = 4321, raceUniqueId = course });
        // The room's owner gives way to a second player, who will be the one left standing before
        // a vanished room.
        Create();
        MenuRaceSelectFriendMatchTop.ChangeScene(new MenuRaceSelectFriendMatchTop.CourseParam { RoomCode = 4321 });
        Tap("m_image_main", "Enter race"); // into the room, with this machine
        // Deleted after the machine was chosen and before the entry is confirmed. Any earlier, and
        // the screen wouldn't have offered the room at all.
        m_game.OnServer(static guest => guest.Store.Delete(guest.Store.FindKey<FriendRoomDocument>(FriendRoomDocument.KeyOf(4321))!));
        Tap("OK");
        m_game.See("This room takes no more machines.");
        // The key isn't typed again: joining at once has to work with the one still there. The new
        // answer shows that the client really asked for the room anew.
        Tap("OK", "m_obj_join");
        m_game.See("No open room has this key.");
    }

    [Fact]
    public void The_key_of_a_room_leads_to_the_machine_that_is_in_it_already()
    {
        // Enters with the signal given, so the race can run once the time has passed.
        EnterRoom(4321);
        MenuRaceSelectFriendMatchTop.ChangeScene(new MenuRaceSelectFriendMatchTop.CourseParam { RoomCode = 4321 });
        m_game.See("You are in");
        Tap("m_obj_friend_invitation_button");
        m_game.See("Send a message");
        m_game.Time.Skip(TimeSpan.FromMinutes(31)); // the race runs without more friends
        m_game.See("Watch the race");
        // Waits for the button to go instead of asserting at once, because the screen may take
        // some frames to drop it.
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, "Send a message"));
    }

    /// <summary>
    /// The last race is played first in both cases. If it was in room 1234, the chat's key 4321
    /// then finds no room. If it was in 4321, the call leads to the very room the player raced in.
    /// </summary>
    [Theory]
    [InlineData(1234, "No open room has this key.")]
    [InlineData(4321, "Race here")]
    public void Who_is_called_in_a_chat_sees_his_last_race_first_and_then_the_other_room(int last_room, string seen)
    {
        string room = EnterRoom(last_room);
        // Ties the entered room to the client's settings, since the chat's parameter below names
        // only the room he is called to.
        LocalData.Change(settings => (settings.RaceFriendRoomCode, settings.RaceFriendUniqueId) = (last_room, room));
        m_game.Time.Skip(TimeSpan.FromMinutes(31));
        MenuRaceSelectManageScene.ChangeScene(
            manager: null,
            MenuRaceSelectManager.RaceType.FriendMatch,
            prev_manager: new MenuRaceSelectFriendMatchTop.CourseParam
            {
                SceneId = SceneID.UgcStationMain,
                StationId = 131,
                RoomCode = 4321,
            }
        );
        // The race has to have begun before its absence can mean that it is over. Without this
        // wait PlayUntil would be satisfied at once.
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Race));
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Race));
        m_game.See(seen);
    }

    /// <summary>Home would lead back to the race at once, if a link had brought the player.</summary>
    [Fact]
    public void A_friends_race_that_cant_be_started_leads_to_its_room()
    {
        string room = EnterRoom(1234, gives_signal: false);
        // The scene below is opened without a room of its own, so these settings are the only hint
        // of which race to show.
        LocalData.Change(settings => (settings.RaceFriendRoomCode, settings.RaceFriendUniqueId) = (1234, room));
        // Stays in force to the end of the test, so the race can't start on a later try either.
        m_game.Refuse(static path => path.Contains("preResult", StringComparison.Ordinal));
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.FriendMatch);
        Tap("OK");
        m_game.See("You are in");
    }

    /// <summary>A new player's own, with his machine in it.</summary>
    private string EnterRoom(int code, bool gives_signal = true)
    {
        const int FRIEND = Protocol.Definitions.RaceCategory.FRIEND;
        Create();
        string course = m_game.Ask(Api.RaceFriendRaceList, new()).raceList[0].raceUniqueId;
        // The ids build on each other: the course makes the room, the room and a machine make the
        // entry, and the entry is what the start signal names.
        string room = m_game.Ask(Api.RaceFriendCreate, new() { roomCode = code, raceUniqueId = course }).raceFriendRoomList[0].raceUniqueId;
        long entry = m_game
            .Ask(
                Api.RaceEntryRace,
                new()
                {
                    raceUniqueId = room,
                    raceCategory = FRIEND,
                    machineId = m_game.Ask(Api.MachineMachineList, new()).machineList[0].machineId,
                    level = 1,
                }
            )
            .raceEntry!.raceEntryId;
        // Without the signal the machine is in the room but its start hasn't been requested, which
        // the test of the failing race asks for.
        if (gives_signal)
            m_game.Ask(Api.RaceStart, new() { raceEntryId = entry, raceCategory = FRIEND });
        return room;
    }

    [Fact]
    public void A_team_changes_hands_and_its_founder_comes_back_as_a_guest()
    {
        (AccountRecord account, string profile) founder = Create();
        int team = m_game.FoundTeam(status: 1);
        (AccountRecord account, string profile) guest = Create();
        // Sent as the guest, since the second Create has made him the current player.
        m_game.Ask(Api.TeamJoinRequest, new() { teamId = team });

        Become(founder);
        Tap("About the team", "Members", "Requests", "m_button_detail", "Accept", "OK");
        Tap("Members", "Manage members", "Hand over lead", "Make leader", "OK", "OK", "m_obj_back_mode_button_back");
        // The founder's steps have to be finished on screen before Become replaces his account.
        m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.TeamTop) && !SceneStock.IsLoadingScene);

        Become(guest);
        Tap("OK"); // the team has taken the guest in
        m_game.See("You are the leader of your team now.");
        Tap("OK", "About the team", "Members", "Manage members", "Remove", "Remove", "OK", "OK");
        Tap("Invitations", "Invite to team", "m_name_input_field");
        // The profile id is known only at run time, so it is set on the field itself. The tap
        // before has to have opened the dialog that holds the field.
        m_game.Scene.GetComponentInChildren<InputField>()!.Text = founder.profile;
        Tap("OK", "Invite to team", "OK", "OK");

        Become(founder);
        // The former leader accepts as an outsider, which needs both his removal and the
        // invitation from the guest's turn.
        Tap("Requests and invitations", "Two wheels", "Accept", "OK", "OK", "Team home");
        m_game.Come(SceneID.TeamHome);
    }

    [Fact]
    public void A_request_that_is_accepted_before_it_is_withdrawn_leads_into_the_team()
    {
        Protocol.Records.SimpleTeam team = null!;
        Create();
        // A team that isn't open keeps the request waiting, so there is something to withdraw.
        // OnServer has run the lambda by the time it returns, so the id can be used in the next
        // line.
        m_game.OnServer(player => team = player.Service<Teams>().All.First(static team => !team.IsOpen).Team);
        m_game.Ask(Api.TeamJoinRequest, new() { teamId = team.userTeamId });
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        Tap("Requests and invitations", team.name, "Withdraw");
        // Joins the player between the tap on "Withdraw" and its confirmation, so that the
        // withdrawal comes too late.
        m_game.OnServer(player =>
            player.Service<Teams>().Join(player.Service<Teams>().Get(team.userTeamId), new TeamMate { UserId = player.UserId })
        );
        Tap("OK", "OK", "Team home");
        m_game.Come(SceneID.TeamHome);
        Assert.False(SceneStock.Contains(SceneID.TeamRequestJoinOrInviteList)); // it stood behind all that followed
    }

    [Fact]
    public void A_new_sub_leader_is_told_once()
    {
        Create();
        m_game.OnServer(static player =>
        {
            Teams teams = player.Service<Teams>();
            TeamDocument team = teams.Get(teams.All.First(static team => team.IsOpen).Team.userTeamId);
            teams.Join(team, new TeamMate { UserId = player.UserId });
            // Mate finds the player's own membership, so this can only follow Join. The news
            // passed here is what the client shows once.
            teams.Promote(team, teams.Mate(team)!, TeamMate.SubLeaderPosition, TeamNews.MadeSubLeader);
        });
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        m_game.See("You are a sub-leader of your team now.");
        Tap("OK", "Team home");
        m_game.Come(SceneID.TeamHome);
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        // Reaching this button shows that the scene is usable, so the message had its chance to
        // appear a second time.
        Tap("About the team");
        Assert.False(ScreenSearch.IsShown(m_game.App, "You are a sub-leader of your team now."));
    }

    [Fact]
    public void Nobody_races_on_another_team_course_than_the_one_he_chose_a_machine_for()
    {
        Create();
        m_game.OnServer(static player =>
        {
            Teams teams = player.Service<Teams>();
            teams.Join(teams.Get(teams.All.First(static team => team.IsOpen).Team.userTeamId), new TeamMate { UserId = player.UserId });
        });
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        Tap("Team home", "Time attack", "Enter race");
        // Changes the course after the machine was chosen and before the entry is confirmed. The
        // "OK" that follows therefore still refers to the old course and has to be turned down.
        m_game.OnServer(static player => player.Service<TeamCourses>().Begin(player.Service<Teams>().Get()));
        Tap("OK");
        m_game.See("Your team has a new course");
        Tap("OK");
        m_game.Come(SceneID.TeamHome);
        // The same taps now choose a machine for the new course, and this time lead into the race.
        Tap("Time attack", "Enter race", "OK");
        m_game.Come(SceneID.Race);
    }

    [Fact]
    public void Who_leaves_a_team_is_not_told_that_he_is_in_none()
    {
        Create();
        m_game.OnServer(static player =>
        {
            Teams teams = player.Service<Teams>();
            teams.Join(teams.Get(teams.All.First(static team => team.IsOpen).Team.userTeamId), new TeamMate { UserId = player.UserId });
        });
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        m_game.Come(SceneID.TeamTop);
        Tap("About the team", "Profile", "Leave team", "OK");
        m_game.See("You have left the team.");
        // Long enough for a later look at the team to notice that he is in none. That message must
        // not follow a departure he made himself.
        m_game.Wait(60 * 60);
        Assert.False(ScreenSearch.IsShown(m_game.App, "You aren't in a team any more."));
        Tap("OK", "Find a team");
        m_game.Come(SceneID.TeamSearch);
    }

    /// <summary>On the way into the team, before its profile, at its home, and in its chat.</summary>
    [Theory]
    [InlineData]
    [InlineData("About the team")]
    [InlineData("About the team", "Profile")]
    [InlineData("Team home")]
    [InlineData("Team home", "What's new", "OK")]
    public void Who_is_removed_from_a_team_is_told_once_and_stands_outside(params string[] road)
    {
        // Filled inside the server lambda. An open team is taken, and the player is put into it
        // without a request.
        int team = 0;
        Create();
        m_game.OnServer(player =>
        {
            Teams teams = player.Service<Teams>();
            team = teams.All.First(static team => team.IsOpen).Team.userTeamId;
            teams.Join(teams.Get(team), new TeamMate { UserId = player.UserId });
        });
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        m_game.Come(SceneID.TeamTop);
        Tap(road);
        // Lets the scene at the end of the road settle, so that the removal is noticed there and
        // not on the way.
        m_game.Wait(600);
        // Removes the player behind the client's back, so it has to find out by itself.
        m_game.OnServer(player => player.Service<Teams>().Leave(player.Service<Teams>().Get(), new TeamMate { UserId = player.UserId }));

        m_game.See("You aren't in a team any more.");
        m_game.Tap("OK");
        Assert.False(SceneStock.Contains(SceneID.TeamDetails)); // nothing of it stands behind what he can do now
        // The team's profile can also be a dialog, which the check of the scenes above wouldn't
        // find.
        Assert.Null(DialogRoot.GetInstance!.GetComponentInChildren<MenuTeamInfoDialog>());
        m_game.Wait(60 * 60);
        Assert.False(ScreenSearch.IsShown(m_game.App, "You aren't in a team any more."));
        m_game.Tap("Find a team");
        m_game.Come(SceneID.TeamSearch);
    }
}
