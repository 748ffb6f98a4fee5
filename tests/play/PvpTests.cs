/*
 * Plays PvP battles in a running game: choosing course and rival, racing, and what the player is
 * told when a season ends, a team is left, a draw is refused or a series is reached. Tests open
 * the PvP screens through MenuRaceSelectManageScene and step through them with Choose. Where a
 * certain standing is needed, they write it to the player's PvpCard on the server, before the
 * screens open if the client is to know it and after if it is to be surprised.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Pvp;

namespace Tavrin.Tests.Play;

/// <summary>A battle of the running season, from the choice of the course to the next choice.</summary>
public sealed class PvpTests : IDisposable
{
    /// <summary>
    /// Numbers of the lessons that tests leave open with LeaveLessons, which the server keeps in
    /// the player's Lessons.
    /// </summary>
    private const int WIN = 4008500,
        DEFEAT = 4008600,
        PROMOTION = 4008700;
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    /// <summary>
    /// Goes from login through course and rival into a free race, and returns as soon as the race
    /// scene is there, while the race is still to be driven.
    /// </summary>
    private void BeginBattle()
    {
        m_game.LogInWithMachine();
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        Choose(SceneID.PvpTop, "m_course_button");
        Choose(SceneID.PvpRival, "m_machine_on_off_button");
        m_game.Tap("m_button_free");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
    }

    [Fact]
    public void A_battle_is_raced_and_leads_to_the_next()
    {
        BeginBattle();
        // The race must be gone as well as the choice be there, since the one alone wouldn't show
        // that the player has come back.
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Race) && SceneStock.Contains(SceneID.PvpTop));
    }

    [Fact]
    public void Who_holds_a_race_open_into_the_next_season_hears_why_it_no_longer_counts()
    {
        BeginBattle();
        // The time jumps while the race is open, so the season has changed by the time the race is
        // finished.
        m_game.Time.Skip(TimeSpan.FromDays(14));
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.IsShown(m_game.App, "This season of PvP ended during your race"));
        m_game.Tap("OK");
        m_game.Come(SceneID.Pitbox);
    }

    [Fact]
    public void Who_is_in_no_team_any_more_races_with_the_own_body()
    {
        const int TEAM = 6;
        m_game.LogInWithMachine();
        // The team is joined before the player is read, so that the client knows of it and can
        // offer bodies to borrow.
        m_game.Ask(Api.TeamJoinRequest, new() { teamId = TEAM });
        m_game.SkipLessons();
        m_game.ReadPlayer();
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        Choose(SceneID.PvpTop, "m_course_button");
        Choose(SceneID.PvpRival, "m_machine_on_off_button");
        m_game.Tap("Borrow a body");
        m_game.Tap("Choose");
        m_game.Tap("Save choice");
        m_game.See("Borrowed body");
        m_game.Tap("Home"); // the choice holds until the race
        // Going home and returning shows that the borrowed body is kept between visits and not
        // only by the open screen.
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.IsActiveScene(SceneID.Pitbox));
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        m_game.See("Borrowed body");
        // Leaving runs the server's route directly instead of asking through the client, so the
        // client still believes in the team and the borrowed body. Only the start of the race
        // brings out the truth.
        m_game.OnServer(static request =>
            request.Server.Routes.Find("team/leave")!.Run(request, new ApiTavrinRequestTeamLeave { teamId = TEAM })
        );
        m_game.Tap("m_button_free");
        m_game.See("You aren't in a team any more");
        m_game.Tap("OK");
        m_game.See("No bodies lent");
        // The second try must need no further choice: with the borrowed body gone, the race starts
        // with the player's own.
        m_game.Tap("m_button_free");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
    }

    [Fact]
    public void A_course_that_was_chosen_on_another_device_holds_here_too()
    {
        m_game.LogInWithMachine();
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        // The course key can be touched only once the courses are on the screen. The change on the
        // server comes after that, so the client goes on with an outdated choice, as it would with
        // a second device.
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.FindTouchable(m_game.App, "m_course_button") is not null);
        m_game.OnServer(static request =>
        {
            PvpCard card = request.Service<PvpCard>();
            // Takes the second of the drawn courses, at index 1, so there must be at least two of
            // them.
            card.Now.Round.Course = card.Now.Round.Courses[1];
            card.Save();
        });
        m_game.Tap("m_course_button");
        m_game.Tap("To the rivals");
        m_game.Tap("OK");
        m_game.See("another device");
        m_game.Tap("OK");
        // The message mustn't be a dead end: after it the player reaches the rivals, with the
        // course that the server holds.
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.PvpRival));
    }

    [Fact]
    public void The_player_reads_what_is_missing_to_the_next_series_and_reward()
    {
        m_game.LogInWithMachine();
        // Points and speed are set before the screen opens, because it shows what it reads then.
        m_game.OnServer(static request =>
        {
            PvpCard card = request.Service<PvpCard>();
            card.Now.BattlePoints = 75;
            card.Now.RunFast = 6632;
            card.Save();
        });
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.FindTouchable(m_game.App, "m_course_button") is not null);
        MenuPvpHeader header = m_game.Scene.GetComponentInChildren<MenuPvpHeader>()!;
        // With 75 points, 25 are missing to the next step at 100. Single also makes sure that
        // there is exactly one such label.
        Assert.Equal("25", header.GetComponentsInChildren<Label>().Single(static label => label.GameObject.Name == "m_text_bp_next").Text);
        m_game.Tap("Rewards");
        m_game.See("Grade rewards");
        m_game.Tap("OK");
        m_game.Tap("Record");
        m_game.Tap("Speed rewards");
        m_game.See("You have received all rewards.");
    }

    [Fact]
    public void Rules_that_were_refused_come_at_a_touch()
    {
        m_game.LogInWithMachine();
        // Only the details are refused, so the PvP screen itself still opens and its Rules key can
        // be tapped.
        m_game.Refuse(static path => path == "race/pvp/detailInfo");
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        m_game.See("That didn't work");
        m_game.Tap("OK");
        m_game.Refuse(null);
        // With the refusal lifted, the touch must fetch the rules anew; if the failed reading were
        // kept, nothing would come.
        m_game.Tap("Rules");
        m_game.See("Skill rules");
    }

    [Fact]
    public void The_running_season_has_a_ranking_with_rewards()
    {
        m_game.LogInWithMachine();
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.FindTouchable(m_game.App, "m_course_button") is not null);
        m_game.Tap("Record");
        m_game.Tap("ranking");
        m_game.Tap("Ranking rewards");
        // Waits for a reward plate itself, since the dialog may open before its list is filled.
        m_game.FramesUntil(
            static () => DialogRoot.GetInstance!.GetComponentInChildren<MenuWorldTimeAttackRankingRewardPlate>() is not null,
            300
        );
        m_game.Tap("OK");

        // A refused ranking and an empty one must look different. After the refusal nothing may be
        // said about the player's place; only the second touch, which is answered, may tell that
        // he has none.
        m_game.Refuse(static path => path == "pvp/rankingList");
        m_game.Tap("Around you");
        m_game.Tap("OK");
        Assert.False(ScreenSearch.IsShown(m_game.App, "yet")); // nobody has said so
        m_game.Refuse(null);
        m_game.Tap("Around you");
        m_game.See("You have no place here yet.");
    }

    [Fact]
    public void Who_cannot_be_invited_is_grey_while_others_are()
    {
        var racer = new PvpRank { rank = 12, userName = "Mira" };
        MenuPvpBattleRankingPlate row = MenuPvpBattleRankingPlate.Instantiate(racer)!;
        Label points = row.GetComponentsInChildren<Label>().Single(static label => label.GameObject.Name == "m_text_point");
        Color plain = points.Color;
        // The row is made dark first and then filled again without is_dark. The second call must
        // bring back the plain colour, or a row that is used again for another racer would stay
        // grey.
        row.ChangeInfo(racer, is_own: false, on_invite: static () => { }, is_dark: true);
        Assert.NotEqual(plain, points.Color);
        row.ChangeInfo(racer, is_own: false, on_invite: static () => { });
        Assert.Equal(plain, points.Color);
    }

    [Fact]
    public void The_first_defeat_shows_the_way_to_a_revenge_and_nothing_covers_it()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Must follow SkipLessons, which would otherwise skip these two as well.
        m_game.LeaveLessons(WIN, DEFEAT);
        m_game.OnServer(static request =>
        {
            PvpCard card = request.Service<PvpCard>();
            card.Now.Grade = 29; // too good for a first machine
            card.Save();
        });
        // The grade was changed only on the server, so the client's data is marked as out of date
        // before the screens open.
        UserDataHolder.SetDirtyAll();
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        Choose(SceneID.PvpTop, "m_course_button");
        Choose(SceneID.PvpRival, "m_machine_on_off_button");
        m_game.Tap("m_button_free");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Race) && SceneStock.Contains(SceneID.PvpTop));
        // Asked on the server: the lesson of the defeat has been heard and taken off, while that
        // of the win is still open because no race was won.
        m_game.OnServer(static request => Assert.Equal([WIN], request.Player.Lessons));
    }

    [Fact]
    public void The_lesson_of_the_first_series_ends_also_when_the_server_refuses_it()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.LeaveLessons(PROMOTION);
        // The refusal is never lifted, so the lesson has to end without the server's consent.
        m_game.Refuse(static path => path == "tutorial/clear");
        // The result is put in by hand, which spares a race: a promotion of 1 is what makes the
        // result screen tell of a new series.
        var battle = new MenuPvpManager(new MenuRaceSelectManager());
        battle.pvpResultManager.SetResponsePvpRaceConsentRace(
            new()
            {
                pvpOldInfo = new(),
                pvpInfo = new() { promotion = 1 },
            }
        );
        // Set by the callback of the result screen, so the test passes only if the screen comes to
        // its end and says so.
        bool is_over = false;
        MenuPvpResult.OpenScene(m_game.Scene, battle, () => is_over = true);
        RaceSceneTests.PlayUntil(m_game, () => is_over);
    }

    [Fact]
    public void A_promotion_at_which_the_window_was_closed_is_told_at_the_next_start()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // The answer of a won race is handed to a manager that is then dropped, without showing
        // any result. That is the state in which a closed window leaves the game, and only what
        // was stored locally can tell of the promotion later.
        new MenuPvpManager(new MenuRaceSelectManager()).pvpResultManager.SetResponsePvpRaceConsentRace(
            new()
            {
                pvpOldInfo = new() { grade = 7 },
                pvpInfo = new()
                {
                    grade = 8,
                    emblemName = "Gravel",
                    emblemLevel = 3,
                },
                addGradeItemList = [new() { itemId = Protocol.Definitions.Item.MONEY_FREE_STAR_COIN, quantity = 9 }],
            }
        );
        // Starting as at boot must find the stored promotion, show first the emblem with its level
        // and then the reward with its quantity of 9, and end at home.
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Boot);
        m_game.See("Gravel 3");
        m_game.Tap("OK");
        m_game.See("x9");
        m_game.Tap("OK");
        m_game.Come(SceneID.Pitbox);
        Assert.Null(LocalData.GetInstance()!.PvpPromotion); // told once
    }

    [Fact]
    public void A_season_whose_courses_are_refused_isnt_announced_again_and_again()
    {
        m_game.LogInWithMachine();
        m_game.Refuse(static path => path == "race/pvp/courseList");
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        m_game.Tap("OK"); // the server's refusal
        // The player must be back home with loading finished before the screen is opened a second
        // time, so that the two visits don't run into each other.
        m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.Pitbox) && !SceneStock.IsLoadingScene);
        m_game.Refuse(null);
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        // Once the courses can be read, the screen opens as usual: the failure before has left
        // nothing behind that blocks it.
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.FindTouchable(m_game.App, "m_course_button") is not null);
    }

    [Fact]
    public void A_refused_second_draw_leaves_courses_and_rivals_to_choose_from()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        // Each draw is refused just before the choice that depends on it, so Choose shows that the
        // courses or rivals drawn first can still be picked.
        ChangeInVain("race/pvp/courseList", "m_button_course_change");
        Choose(SceneID.PvpTop, "m_course_button");
        ChangeInVain("race/pvp/rivalList", "m_rival_change_button");
        Choose(SceneID.PvpRival, "m_machine_on_off_button");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.PvpRaceSelectMachine));

        void ChangeInVain(string command, string key)
        {
            m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, key) is not null);
            // The refusal starts only when the key can be touched. The screen reads its first list
            // with the same command, and refusing that would leave nothing to fall back on.
            m_game.Refuse(path => path == command);
            m_game.Tap(key);
            m_game.Tap("OK");
            m_game.See("That didn't work");
            m_game.Tap("OK");
            m_game.Refuse(null);
        }
    }

    [Fact]
    public void Who_waits_for_the_new_day_races_for_free_again()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(static request =>
        {
            PvpCard card = request.Service<PvpCard>();
            // Uses up the free plays on the server, however many there are, before the screen
            // opens; the player is therefore offered the ticket key and not the free one.
            while (card.FreePlays > 0)
                card.UsePlay();
        });
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp);
        Choose(SceneID.PvpTop, "m_course_button");
        Choose(SceneID.PvpRival, "m_machine_on_off_button");
        m_game.Tap("m_button_ticket");
        m_game.See("PvP ticket");
        m_game.Tap("Cancel");
        // The day changes while the choice of the machine is open. The free key must come back on
        // that same screen, without leaving it and opening it again.
        m_game.Time.Skip(TimeSpan.FromDays(1));
        m_game.Tap("m_button_free");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Race));
    }

    /// <summary>
    /// Takes a course or a rival and confirms it twice. It waits for both the scene and a touchable
    /// key, because the scene is there before its list can be used.
    /// </summary>
    private void Choose(SceneID scene, string choice)
    {
        RaceSceneTests.PlayUntil(m_game, () => SceneStock.Contains(scene) && ScreenSearch.FindTouchable(m_game.App, choice) is not null);
        m_game.Tap(choice);
        m_game.Tap("m_button_ok");
        m_game.Tap("OK");
    }
}
