/*
 * Plays through joining, leaving, racing and battling with a team, mostly by tapping keys and
 * waiting for scenes. LogIn and Join bring the player to a known start, OnServer and Ask change or
 * read the server's side behind the client's back, and Time.Skip moves the clock through the
 * phases of a battle. Failures are staged with WebRequest.Faults or Refuse and have to be lifted
 * before the step that should succeed. Tests of a single plate or picture build it directly under
 * the dialog root.
 */
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Records;
using Tavrin.Server.Teams;

namespace Tavrin.Tests.Play;

/// <summary>What a player does with a team.</summary>
public sealed class TeamTests : IDisposable
{
    private const int MAP_THAT_OPENS_TEAMS = 1020;
    /// <summary>
    /// Tap takes names of objects as well as captions, which serves keys that have no text of their
    /// own.
    /// </summary>
    private const string BACK = "m_obj_back_mode_button_back";
    private readonly RunningGame m_game = new();

    public void Dispose()
    {
        // Faults is static and outlives the game. A test that fails before it clears them would
        // otherwise pass its faults on to the next one.
        WebRequest.Faults = null;
        m_game.Dispose();
    }

    /// <summary>Far enough in the World for teams.</summary>
    private void LogIn()
    {
        m_game.LogInWithMachine();
        m_game.ClearMaps(MAP_THAT_OPENS_TEAMS);
    }

    /// <summary>
    /// Ends on the team's top screen as a member of Sunday Wheels, and callers go on tapping from
    /// there. The lessons are skipped first so that no tutorial stands in the way of the keys.
    /// </summary>
    private void Join()
    {
        LogIn();
        m_game.SkipLessons();
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        m_game.Tap("Find a team");
        m_game.Tap("Sunday Wheels"); // takes everybody
        m_game.Tap("Join");
        m_game.Come(SceneID.TeamTop);
    }

    [Fact]
    public void A_team_is_joined_and_its_course_raced()
    {
        Join();
        m_game.Tap("Team home");
        m_game.Tap("Time attack");
        m_game.Tap("Enter race");
        m_game.Tap("OK");
        // Only the call that reports the result is lost; all others go through, so the race itself
        // can be driven to its end.
        WebRequest.Faults = static address =>
            address.EndsWith("/race/teamCourse/resultInfo", StringComparison.Ordinal) ? WebFault.NeverCame : WebFault.None;
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.IsShown(m_game.App, "Try again"));
        // The race is kept on the device until the server's answer has come, and the successful
        // second try below has to remove it.
        Assert.Single(LocalData.GetInstance()!.UntoldRaces); // the server takes it for seen, and the player may give up here
        WebRequest.Faults = null;
        m_game.Tap("Try again");
        m_game.Come(SceneID.RaceTeamCourseTimeAttackResultHUD);
        Assert.Empty(LocalData.GetInstance()!.UntoldRaces);
        m_game.Come(SceneID.TeamHome);
        m_game.Tap(BACK);
        m_game.Tap("Tap to open it"); // the points that the team has won
        m_game.Tap("m_go_point");
        m_game.Tap("Team home");
        m_game.Come(SceneID.TeamHome);
        m_game.Tap(BACK);
        m_game.Come(SceneID.TeamTop);
        // Gives a second box time to appear, since checking at once would pass even if one were
        // still on its way.
        m_game.Wait(30);
        Assert.Null(DialogRoot.GetInstance!.GetComponentInChildren<TeamLotteryPointDialog>()); // they are told once
        m_game.Tap("Team home");
        m_game.Come(SceneID.TeamHome);
        m_game.Wait(60);
        // The back key of the device has to lead the same way as the button on the screen.
        m_game.PressBack();
        m_game.Come(SceneID.TeamTop);
    }

    [Fact]
    public void A_time_attack_that_was_left_in_the_middle_is_told_at_the_next_start()
    {
        Join();
        m_game.Tap("Team home");
        m_game.Tap("Time attack");
        m_game.Tap("Enter race");
        m_game.Tap("OK");
        // The race has to be running before it is left, or there would be nothing to tell about.
        m_game.Come(SceneID.RaceInRaceHUD);
        // Takes the way of a fresh start without ending the game, so what was kept of the race is
        // still there to be found.
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Boot);
        m_game.See("THE RACE YOU LEFT");
    }

    [Fact]
    public void Who_has_no_team_sees_the_ranking_and_can_take_back_a_request()
    {
        LogIn();
        m_game.SkipLessons();
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        m_game.Tap("Teams of the period");
        m_game.Come(SceneID.TeamBattleRanking);
        Assert.True(m_game.Scene.GetComponentInChildren<ReuseScrollList>()!.ItemCount > 0);
        m_game.Tap("Around you");
        m_game.See("You aren't in a team.");
        m_game.Tap(BACK);
        m_game.Tap("Find a team");
        m_game.Tap("The Napkin Office");
        m_game.Tap("Ask to join");
        m_game.Tap("OK");
        m_game.Tap("OK");
        m_game.Tap("Requests and invitations");
        // The plates come with the server's answer, so the handler can't be called before one
        // exists.
        m_game.FramesUntil(() => m_game.Scene.GetComponentInChildren<TeamSearchResultPlate>() is not null, 300);
        m_game.Scene.GetComponentInChildren<TeamSearchResultPlate>()!.OnClickedTeamMemberList();
        m_game.Come(SceneID.TeamMemberList);
        m_game.Tap(BACK);
        m_game.Tap("The Napkin Office");
        m_game.Tap("Withdraw");
        m_game.Tap("OK");
        m_game.See("Your request is withdrawn.");
    }

    [Fact]
    public void Who_was_taken_in_while_he_looked_for_a_team_comes_to_his_own()
    {
        const int takes_everybody = 3;
        LogIn();
        m_game.SkipLessons();
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        m_game.Tap("Find a team");
        m_game.Tap("Loose Screws");
        m_game.Tap("Ask to join");
        // The name is asked from the server and not written here, so the last check compares with
        // the team he really came into.
        string team = m_game.Ask(Api.TeamSearch, new() { teamId = takes_everybody }).team!.team!.name;
        // Joins behind the client's back while its question is still open. The OK that follows
        // sends the client's own request, which now meets a player who has a team.
        m_game.Ask(Api.TeamJoinRequest, new() { teamId = takes_everybody });
        m_game.Tap("OK");
        m_game.See("You are in a team already.");
        m_game.Tap("OK");
        m_game.Come(SceneID.TeamTop);
        m_game.See(team);
    }

    [Fact]
    public void An_emblem_that_is_shown_stays_in_sight_while_its_plate_changes()
    {
        TeamEmblemPlate plate = TeamEmblemPlate.Instantiate(
            new("Emblem101", "ABC", TeamEmblemPlate.EmblemSize.Normal, DialogRoot.GetInstance!.GameObject.RectTransform)
        )!;
        // Counts only images whose sprite is loaded and named as an emblem. An image without a
        // sprite gives null, which isn't equal to true and so isn't counted.
        int Pictures() => plate.GetComponentsInChildren<Image>().Count(static image => image.Sprite?.Name.StartsWith("Emblem") == true);
        m_game.FramesUntil(() => Pictures() == 2, 300);
        plate.Change("Emblem101", "DEF");
        // No frame runs between the change and this check, so the old pictures must stay until new
        // ones can take their place.
        Assert.Equal(2, Pictures());
    }

    /// <summary>Rows of a list change hands while pictures are on their way.</summary>
    [Fact]
    public void A_newcomers_name_plate_is_not_replaced_by_one_that_comes_late()
    {
        Image image = new GameObject("plate", typeof(RectTransform)).AddComponent<Image>();
        image.Transform.SetParent(DialogRoot.GetInstance!.Transform);
        ItemSprites.LoadMyPlate(image, 40300100, IconSpriteType.Large);
        // Nothing is there yet, which proves that the first picture is still loading when the
        // second is asked for.
        Assert.Null(image.Sprite);
        ItemSprites.LoadMyPlate(image, Protocol.Definitions.Item.DEFAULT_ITEM_MY_PLATE_ID, IconSpriteType.Large);
        Sprite? shown = image.Sprite;
        // Long enough for the first picture to arrive. If it were still put in, the image would no
        // longer hold the same sprite object.
        m_game.Wait(120);
        Assert.Same(shown, image.Sprite);
    }

    [Fact]
    public void A_battle_leads_through_its_phases()
    {
        Join();
        m_game.Tap("About the team");
        m_game.Tap("Past battles");
        m_game.See("from the day you joined");
        m_game.Tap("OK");
        m_game.Tap("to_battle");
        m_game.Come(SceneID.TeamBattleTeamInfo);
        Race("Test run");
        m_game.See("Test run");
        m_game.FramesUntil(static () => !HTTPQueue.Contains(Api.ChatTeamFetch.Path)); // an answer of before would set the clock back
        m_game.Time.Skip(TimeSpan.FromHours(13.6)); // the time for it is over, which leads on
        m_game.Come(SceneID.TeamBattleMain);
        // One button for each of the four teams; picking by index before all are there could hit a
        // wrong one or none.
        m_game.FramesUntil(() => m_game.Scene.GetComponentsInChildren<MenuTeamBattleTeamButton>().Count() == 4, 300);
        m_game.Scene.GetComponentsInChildren<MenuTeamBattleTeamButton>().ElementAt(1).OnClickedButton();
        // Kept to compare after the update: the course that was chosen must stay chosen although
        // the teams have changed places.
        string course = Course();
        m_game.Time.Skip(TimeSpan.FromHours(9)); // in which the teams change places
        m_game.Tap("Update");
        m_game.See("0'"); // times have come
        Assert.Equal(course, Course());
        m_game.Tap("Visit team");
        Race("m_button_decide");
        m_game.Tap(BACK);
        m_game.Come(SceneID.TeamBattleMain);
        AttackFirst();
        m_game.Come(SceneID.RaceInRaceHUD);
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Boot); // as the next start does
        m_game.See("THE RACE YOU LEFT");
        m_game.Tap("OK");
        // Refuses only the call that stores the choice. Until Refuse(null) it would hit every
        // further try, so it is lifted before the second answer is given.
        m_game.Refuse(static path => path == "race/teamBattle/hijack/recordSave");
        m_game.Tap("Keep new time");
        m_game.Tap("OK");
        m_game.Refuse(null);
        m_game.Tap("Keep old time"); // he could choose again
        m_game.Come(SceneID.Pitbox);
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        m_game.Tap("Tap to open it"); // the points that the team has won
        m_game.Tap("m_go_point");
        m_game.Tap("to_battle");
        m_game.Come(SceneID.TeamBattleMain);
        // This second attack is driven to its end, whereas the first was left in the middle, so
        // the choice between times is met on both ways.
        AttackFirst();
        m_game.Come(SceneID.RaceTeamCourseTimeAttackResultHUD);
        m_game.Tap("Next");
        m_game.Tap("New"); // one time a round counts
        m_game.Refuse(static path => path == "race/teamBattle/hijack/recordSave");
        m_game.Tap("Keep new time");
        m_game.Tap("OK");
        m_game.Refuse(null);
        m_game.Tap("New"); // and he can choose again
        m_game.Tap("Keep new time");
        m_game.Come(SceneID.TeamBattleTeamInfo);
        m_game.See("Attack");
        // Nothing is tapped here: the end of the phase has to lead from the team's screen to the
        // main one by itself.
        m_game.Time.Skip(TimeSpan.FromHours(15));
        m_game.Come(SceneID.TeamBattleMain);
        m_game.See("Visit team");
        m_game.Tap(BACK);
        m_game.Come(SceneID.TeamTop);
        // With this the clock has been moved by 13.6 + 9 + 15 + 9 = 46.6 hours since joining, and
        // the round has a result to tell.
        m_game.Time.Skip(TimeSpan.FromHours(9));
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        m_game.Tap("Tap to open it"); // the points that the team has won
        m_game.Tap("m_go_point");
        // The first try fails and the second must still show the results, so a refused answer may
        // not mark them as read.
        m_game.Refuse(static path => path == "teamBattle/hijack/roundResult");
        m_game.Tap("to_battle");
        m_game.Tap("OK"); // the result can't be had now
        m_game.Refuse(null);
        m_game.Tap("to_battle");
        m_game.See("RESULTS");
        m_game.Tap("OK");
        m_game.Come(SceneID.RankingResult);
        m_game.See("Ranking so far");
        m_game.Come(SceneID.TeamBattleMain);
        m_game.Tap(BACK);
        m_game.Come(SceneID.TeamTop);
        m_game.Tap("About the team");
        m_game.Tap("Past battles");
        m_game.See("The latest rounds");
        Assert.Null(LocalData.GetInstance()!.OpenResult); // all was read

        // Enters the race of the first team, with the list of lanes refused once on the way. It
        // doesn't wait for the race, so each caller names the screen that it wants to reach, in
        // the middle of the race or after it.
        void AttackFirst()
        {
            m_game.FramesUntil(() => m_game.Scene.GetComponentsInChildren<MenuTeamBattleTeamButton>().Count() == 4, 300);
            m_game.Scene.GetComponentsInChildren<MenuTeamBattleTeamButton>().ElementAt(0).OnClickedButton();
            m_game.Tap("Visit team");
            m_game.Tap("m_button_decide");
            m_game.Refuse(static path => path == "race/startLane/list");
            m_game.Tap("Enter race");
            m_game.Tap("OK");
            m_game.Refuse(null);
            m_game.Tap("Enter race"); // no question came that names a lane
        }

        string Course() => m_game.Scene.GameObject.FindFirstChild("m_text_course_name")!.GetComponent<Label>()!.Text;
    }

    /// <summary>It would say that the team has no course, or that nobody has a time there.</summary>
    [Theory]
    [InlineData("base", SceneID.TeamBattleTeamInfo, 0)]
    [InlineData("roundRankingList", SceneID.TeamBattleMain, 13.5)]
    public void A_battle_whose_answer_is_refused_leads_back_to_the_team(string call, SceneID screen, double hours)
    {
        Join();
        // Chooses the phase: with 0 hours the battle opens on the team's information, with 13.5 on
        // the main screen.
        m_game.Time.Skip(TimeSpan.FromHours(hours));
        m_game.Refuse(path => path == "teamBattle/hijack/" + call);
        m_game.Tap("to_battle");
        m_game.Come(screen);
        m_game.Tap("OK");
        m_game.Refuse(null);
        // This key lies on the team's top screen, so finding it shows that the refusal led back
        // there. With the refusal lifted, the same way must now work.
        m_game.Tap("to_battle");
        m_game.Come(screen);
        m_game.Tap(BACK);
    }

    [Fact]
    public void Teams_are_found_by_how_they_take_people_in_and_stand_as_they_are_sorted()
    {
        LogIn();
        m_game.SkipLessons();
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        m_game.Tap("Find a team");
        m_game.See("The Napkin Office"); // asks who wants to join
        m_game.Tap("Filter");
        m_game.Tap("How to join");
        m_game.Tap("OK");
        // The filter has worked only when a team that has to be asked is gone. Waiting for it also
        // keeps the sorting from starting on the old list.
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, "The Napkin Office"));
        m_game.See("Sunday Wheels"); // takes everybody
        m_game.Tap("Sort");
        m_game.Tap("Smallest first");
        m_game.Tap("OK");
        m_game.See("Smallest first");
        m_game.Wait(60);
        // A scrolling list keeps plates that aren't in use, so inactive ones are left out. The
        // counts come from the server and not from the plates' texts.
        int[] members =
        [
            .. m_game
                .Scene.GetComponentsInChildren<TeamSearchResultPlate>()
                .Where(static plate => plate.GameObject.ActiveInHierarchy)
                .Select(plate => m_game.Ask(Api.TeamSearch, new() { teamId = plate.TeamID }).team!.team!.memberCount),
        ];
        // Compares the counts with themselves in rising order: 1, 1, 4 passes and 4, 1 fails.
        Assert.Equal(members.Order(), members);
        // If all teams were of one size, any order would pass the check above.
        Assert.True(members.Distinct().Count() > 1);
    }

    [Fact]
    public void A_team_number_that_is_unknown_leaves_the_list_of_teams_as_it_is()
    {
        LogIn();
        m_game.SkipLessons();
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        m_game.Tap("Find a team");
        m_game.Come(SceneID.TeamSearch);
        m_game.Scene.GetComponentInChildren<MenuTeamSearch>()!.OnClickedButtonEditTeamId();
        m_game.Tap("m_name_input_field");
        m_game.Scene.GetComponentInChildren<InputField>()!.Text = "999999999";
        m_game.Tap("OK");
        m_game.Tap("OK"); // there is no such team
        m_game.FramesUntil(static () => // with room for a digit that was missing
            SceneStock.GetSceneObject(SceneID.Naming)?.GetComponentInChildren<InputField>() is { Text: "999999999" }
        );
        m_game.Tap("Cancel");
        m_game.Come(SceneID.TeamSearch);
        ReuseScrollList list = m_game.Scene.GetComponentInChildren<ReuseScrollList>()!;
        // Back to the top, with a moment for the plates to be filled again before their ids are
        // read.
        list.ScrollPos = 0;
        m_game.Wait(5);
        List<int> teams = [.. list.GetComponentsInChildren<TeamSearchResultPlate>().Select(static plate => plate.TeamID)];
        // No team may stand there twice: 3, 3, 5 would be compared with 3, 5 and fail.
        Assert.Equal(teams.Distinct(), teams);
        // An empty list, or plates that were all emptied to 0, would not be caught by the
        // comparison above in every case.
        Assert.Contains(teams, id => id != 0);
    }

    /// <summary>There the own team has no ranking of its own.</summary>
    [Fact]
    public void In_a_battle_the_course_record_is_any_teams()
    {
        LogIn();
        // The same ranking serves as before and after, so the record doesn't move. Its 61000
        // milliseconds are shown as 1'01"000, and the 62500 that were driven lie 1500 behind it,
        // which gives 0'01"500.
        List<TeamBattleHijackRaceResultRanking> ranking = [new() { rank = 1, bestTime = 61000 }];
        m_game.Scene.OpenScene(
            SceneID.RaceTeamCourseTimeAttackResultHUD,
            new RaceTeamCourseTimeAttackResultHUD.SceneArgs
            {
                TotalTime = 62500,
                BeforeTeamBattleHijackRaceResultRanking = ranking,
                AfterTeamBattleHijackRaceResultRanking = ranking,
            }
        );
        m_game.See("1'01\"000");
        m_game.See("0'01\"500");
    }

    /// <summary>The leader may have emptied the ranking meanwhile.</summary>
    [Fact]
    public void A_time_that_does_not_count_is_no_best_time()
    {
        LogIn();
        // No ranking is handed over, so the driven 62500 must not be shown as the best time in its
        // place.
        m_game.Scene.OpenScene(
            SceneID.RaceTeamCourseTimeAttackResultHUD,
            new RaceTeamCourseTimeAttackResultHUD.SceneArgs { TotalTime = 62500 }
        );
        m_game.See("--'--");
    }

    /// <summary>Its steps lie on two screens, which show a team that was made up for it.</summary>
    [Fact]
    public void The_tour_points_at_a_sub_leaders_badge_and_ends_in_the_players_own_team()
    {
        Join();
        // The player already has a team, so the tour has to show its made-up one first and the
        // real Sunday Wheels only after it has ended.
        BeginTour(Protocol.Definitions.Tutorial.TEAM_POSITION);
        m_game.Come(SceneID.TeamMemberList);
        m_game.See("marks a sub-leader");
        Assert.True(MenuTutorialManager.GetInstance().ArrowObj.IsAlive());
        m_game.Come(SceneID.WebView);
        m_game.Tap("Close");
        m_game.See("Sunday Wheels");

        // Its end wasn't kept, and the player is in a team by now: nobody tells him that he has none.
        BeginTour(Protocol.Definitions.Tutorial.TEAM);
        m_game.Come(SceneID.TeamHome);
        m_game.See("You lead it");
        Assert.Null(DialogRoot.GetInstance!.GetComponentInChildren<TeamUnJoinDialog>());
    }

    [Fact]
    public void A_new_player_sees_a_made_up_team_before_the_first_own()
    {
        LogIn();
        m_game.SkipLessons();
        // Both lessons wait at once and must follow each other, from the team's home to the list
        // of members, without a tap between them.
        BeginTour(Protocol.Definitions.Tutorial.TEAM, Protocol.Definitions.Tutorial.TEAM_POSITION);
        m_game.Come(SceneID.TeamHome);
        m_game.See("You lead it");
        m_game.Come(SceneID.TeamMemberList);
        m_game.Come(SceneID.WebView);
        m_game.Tap("Close");
        m_game.Tap("Find a team");
        m_game.See("Sunday Wheels");
    }

    [Fact]
    public void Who_hears_that_he_leads_a_team_reads_its_points_although_a_lesson_waits()
    {
        LogIn();
        m_game.SkipLessons();
        m_game.FoundTeam();
        m_game.OnServer(static player =>
        {
            Teams teams = player.Service<Teams>();
            TeamDocument team = teams.Own!;
            // The founder leads already, so his position doesn't change. The call is made for the
            // news it leaves, which the client has to tell him.
            teams.Promote(team, team.Leader, TeamMate.LeaderPosition, TeamNews.MadeLeader);
        });
        BeginTour(Protocol.Definitions.Tutorial.TEAM_POSITION);
        m_game.See("You are the leader of your team now.");
        Assert.False(ScreenSearch.IsShown(m_game.App, "No season"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_team_battle_is_pointed_at_once_and_the_box_of_points_comes_all_the_same(bool has_raced)
    {
        Join();
        m_game.See("Team home"); // it has asked for the points
        // Earned only after the client has asked for the points, so the box can't come from that
        // first answer.
        if (has_raced)
            m_game.OnServer(static player => player.Service<Teams>().Earn("teamCourseRun"));
        BeginTour(Protocol.Definitions.Tutorial.TEAM_BATTLE_HIJACK);
        m_game.See("hunting on theirs");
        RaceSceneTests.PlayUntil(m_game, static () => MenuTutorialManager.CheckClear(Protocol.Definitions.Tutorial.TEAM_BATTLE_HIJACK));
        m_game.Wait(30);
        // Box and arrow exclude each other: after a race the box is there and the arrow gone,
        // without one it is the other way round.
        Assert.Equal(has_raced, DialogRoot.GetInstance!.GetComponentInChildren<TeamLotteryPointDialog>().IsAlive());
        Assert.Equal(!has_raced, MenuTutorialManager.GetInstance().ArrowObj.IsAlive()); // it doesn't lie over the box
    }

    [Fact]
    public void The_key_that_lends_a_body_leads_to_the_choice_before_one_is_shown()
    {
        LogIn();
        m_game.SkipLessons();
        m_game.FoundTeam();
        // The team was founded without the client's menus, so the player's data is read again
        // before the parts are opened.
        m_game.ReadPlayer();
        Footer.ChangeScene("itemlist");
        m_game.Tap("Parts");
        m_game.Tap("Lend to team");
        m_game.Come(SceneID.TeamRentalBodySelectItem);
    }

    [Fact]
    public void Who_led_others_can_disband_his_team_as_soon_as_they_have_left()
    {
        LogIn();
        m_game.SkipLessons();
        m_game.FoundTeam();
        TeamMate other = null!;
        m_game.OnServer(player =>
        {
            Teams teams = player.Service<Teams>();
            // Takes the lowest number from 1 to 500 that belongs to no team; if 1 and 2 had one,
            // it would be 3. First throws when all are taken. The mate is kept outside the lambda
            // because the same one has to leave later.
            other = Enumerable.Range(1, 500).Select(static number => new TeamMate { Person = number }).First(one => teams.TeamOf(one) == 0);
            teams.Join(teams.Own!, other);
        });
        m_game.ReadPlayer();
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        m_game.Tap("Team home");
        m_game.Tap("m_obj_team_settings_button");
        m_game.Tap("Disband");
        m_game.See("Other racers are still in your team.");
        m_game.Tap("OK");
        // The player's data isn't read again after this, so the second tap has to find out by
        // itself that the others are gone.
        m_game.OnServer(player => player.Service<Teams>().Leave(player.Service<Teams>().Own!, other));
        m_game.Tap("Disband");
        m_game.See("Disband the team?");
    }

    /// <summary>
    /// Puts lessons in waiting on the server and opens the team menu, where they begin. The order
    /// matters: the player is saved first, then the cached answer is dropped, as ReadPlayer could
    /// otherwise be served the data from before the change.
    /// </summary>
    private void BeginTour(params int[] lessons)
    {
        m_game.OnServer(player =>
        {
            player.Player.Lessons.AddRange(lessons);
            player.Store.Save(player.Player);
        });
        UserDataHolder.UserInfo.DiscardHTTPResponseCache();
        m_game.ReadPlayer();
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
    }

    /// <summary>
    /// Starts from a screen on which the key can be tapped and returns once the race has led back
    /// to the team's information, with no tap needed in between.
    /// </summary>
    private void Race(string key)
    {
        m_game.Tap(key);
        m_game.Tap("Enter race");
        m_game.Come(SceneID.Race);
        m_game.Come(SceneID.TeamBattleTeamInfo);
    }
}
