/*
 * Plays through the chat of a team as a user would, with a running game and its server. Each test
 * logs in, prepares a team on the server or through the API, marks the client's data dirty so that
 * it is fetched again, and opens the team menu. From there it taps by the text or name of things
 * and waits for frames until the screen shows the result. Posts come in two ways: OnServer writes
 * them in the name of others, while Ask sends them as the logged-in player.
 */
using Tavrin.Client.Menu;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Records;
using Tavrin.Server.Teams;
using Badge = Tavrin.Protocol.Definitions.Badge;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Tests.Play;

public sealed class ChatTests
{
    private const int TEAM = 6;
    private const string NOTHING = "Nobody has written yet.";

    [Fact]
    public void The_newest_post_comes_into_view_when_the_list_outgrows_the_screen()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        int team = game.FoundTeam("Quiet", "QUI");
        UserDataHolder.SetDirtyAll();
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        game.Tap("Team home");
        game.Tap("What's new");
        game.Tap("OK"); // the rules of the house
        Say(18);
        // The list must have moved down by itself: the newest post can be touched and the oldest
        // can't.
        game.FramesUntil(() => ScreenSearch.FindTouchable(game.App, "Line 18 of 18") is not null, 600);
        Assert.Null(ScreenSearch.FindTouchable(game.App, "Line 1 of 18"));

        Engine.ScrollView list = game.Scene.GetComponentInChildren<Engine.ScrollView>()!;
        foreach (float place in new[] { 0, 1, 0.4f })
        {
            list.NormalizedPosition = new(0, place);
            game.Wait(2);
            Engine.RectTransform[] lines =
            [
                .. list.GetComponentsInChildren<UserCupChatLine>()
                    .Select(line => line.RectTransform!)
                    .OrderByDescending(line => line.LocalPosition.Y),
            ];
            // Fewer than the 18 posts, because only lines near the view exist as objects.
            Assert.InRange(lines.Length, 5, 16); // the others wait for their turn
            foreach ((Engine.RectTransform line, Engine.RectTransform next) in lines.Zip(lines[1..]))
                Assert.Equal(line.LocalPosition.Y - line.Rect.Height, next.LocalPosition.Y, 0.5f);
        }

        // A full room drops its oldest posts; whoever reads further down stays where he is.
        float before = PlaceOf("Line 11 of 18"),
            height = list.Content!.Rect.Height;
        Say(85);
        // The growth shows that the new posts have arrived; before that, an unchanged place would
        // prove nothing.
        game.FramesUntil(() => list.Content.Rect.Height > 2 * height, 600);
        Assert.Equal(before, PlaceOf("Line 11 of 18"), 0.5f);

        void Say(int lines) =>
            game.OnServer(player =>
            {
                for (int i = 1; i <= lines; i++)
                    player
                        .Service<Server.Rooms>()
                        .Say(
                            $"team:{team}",
                            player.Server.People.All[0],
                            $"Line {i} of {lines}" + (i % 4 == 0 ? "\nand\nmore" : ""),
                            player.Now
                        );
            });

        // Throws when the post has no plate at the moment, so it also demands that the line is
        // near the view.
        float PlaceOf(string text) =>
            list.GetComponentsInChildren<UserCupChatPlate>().First(plate => plate.Info.GetMessage() == text).Transform.Position.Y;
    }

    [Fact]
    public void A_refused_room_is_told_of_once_and_read_when_it_answers()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        int team = game.FoundTeam("Quiet", "QUI");
        UserDataHolder.SetDirtyAll();
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        game.Tap("Team home");
        int asked = 0;
        // The count is at least 0, so this refuses every fetch of the chat and counts it on the
        // way. Other paths stop at the first half and are neither refused nor counted.
        game.Refuse(path => path == Api.ChatTeamFetch.Path && asked++ >= 0);
        game.Tap("What's new");
        game.Tap("OK"); // the rules of the house
        game.FramesUntil(() => asked == 1);
        game.Tap("OK");
        // The first refusal showed a message, closed by the OK above. Three more must follow
        // without another one, and without leaving the scene.
        game.FramesUntil(() => asked == 4);
        Assert.True(SceneStock.IsActiveScene(SceneID.UserCupEntryChat));
        Assert.Null(ScreenSearch.FindTouchable(game.App, "OK"));
        // A room that couldn't be read isn't an empty one, so it mustn't claim that nobody has
        // written.
        Assert.False(ScreenSearch.IsShown(game.App, NOTHING));

        game.Refuse(null);
        game.See(NOTHING);
        AssertHoldsNobodyUp(game);
        game.OnServer(player => player.Service<Server.Rooms>().Say($"team:{team}", player.Server.People.All[0], "Here I am", player.Now));
        game.See("Here I am");
    }

    /// <summary>It looks for new posts every five seconds.</summary>
    private static void AssertHoldsNobodyUp(RunningGame game)
    {
        // Lets the cover of the last action go first. The 600 frames after that are ten seconds at
        // 60 a second, long enough for more than one look, and none may lock the screen.
        game.Wait(60);
        for (int frame = 0; frame < 600; frame++)
        {
            game.Wait(1);
            Assert.False(TouchCover.Instance!.IsLocked);
        }
    }

    [Fact]
    public void Players_write_to_one_another_and_find_what_an_answer_is_about()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        game.Ask(Api.TeamJoinRequest, new() { teamId = TEAM });
        ChatPost question = Post("Who races tonight?");
        // Pushes the question out of view, which the jump back to it further down depends on.
        for (int i = 0; i < 12; i++)
            Post($"Waiting since {i} o'clock");
        UserDataHolder.SetDirtyAll();
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        game.Tap("Team home");
        game.Tap("What's new");
        game.Tap("OK"); // the rules of the house

        AssertHoldsNobodyUp(game);
        string mate = "";
        // The name is asked of the server, so the test doesn't rely on who is in the team.
        game.OnServer(request => mate = request.Service<Teams>().NameOf(request.Service<Teams>().Get(TEAM).Members[0]));
        game.Tap("m_dropdown_destination");
        game.Tap(mate);
        game.Tap("m_input");
        Field().Text = "Are";
        game.Tap("Newest");
        game.Wait(60);
        Assert.Equal("Are", Field().Text); // half a post isn't sent
        Say("Are you there?");
        game.See("To " + mate);

        Post("I do.", question.chatPostId);
        game.See("I do.");
        // The answer is shown but the question is still far up, so finding it later is the work of
        // the tap.
        Assert.False(IsInView());
        game.Tap("Re: " + question.userName);
        game.Tap("Who races tonight?"); // over the chat, and behind it
        game.FramesUntil(IsInView, 300);

        // Written by a member on the server, so there is a post to answer that came in while the
        // chat was open.
        game.OnServer(request =>
        {
            Server.Person writer = request.Service<Teams>().PeopleOf(request.Service<Teams>().Get(TEAM))[0];
            request.Service<Server.Rooms>().Say($"team:{TEAM}", writer, "Me!", request.Now);
        });
        game.Tap("Newest");
        game.Tap("Me!"); // the next post answers it
        game.Tap("m_obj_destination");
        game.FramesUntil(static () => IsAnsweredShown(), 60);
        game.PressBack();
        game.FramesUntil(static () => !IsAnsweredShown(), 60);

        // A replyId of 0 stands for a post that answers nothing.
        ChatPost Post(string text, long answered = 0) =>
            game.Ask(
                Api.ChatTeamPost,
                new()
                {
                    teamId = TEAM,
                    postType = 1,
                    postBody = text,
                    replyId = answered,
                }
            ).chatPost!;
        bool IsInView() => ScreenSearch.FindTouchable(game.App, "Who races tonight?") is not null;
        static bool IsAnsweredShown() => DialogRoot.GetInstance!.GetComponentInChildren<UserCupChatOverlay>() is not null;

        void Say(string text)
        {
            game.Tap("m_input");
            Field().Text = text;
            game.Tap("send");
        }

        Engine.InputField Field() => game.Scene.GetComponentInChildren<Engine.InputField>()!;
    }

    [Fact]
    public void Buttons_tell_of_posts_until_the_player_has_read_them()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        game.ClearMaps(1010, 1020, 1030);
        game.Ask(Api.TeamJoinRequest, new() { teamId = TEAM });
        Say($"team:{TEAM}", 1);
        Assert.True(IsMarked(Button.HOME_TEAM, Badge.RULE_TEAM_CHAT_LAST_BBS));
        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
        game.Tap("Team home");
        // Looking at the team's home is enough to count as having read; the chat itself isn't
        // opened.
        game.Wait(300); // the newest post stands there
        Assert.False(IsMarked(Button.HOME_TEAM, Badge.RULE_TEAM_CHAT_LAST_BBS));

        Settle(1, 3);
        Assert.True(IsMarked(Button.FOOTER_GREAT_PRIZE_UGC_HOME_STATION, Badge.UGC_REGULAR_STATION_BBS_LAST_ID));
        // Marks post 3 of station 1 as the last one read, which covers all three posts made there.
        MenuChatManager.SaveLocalDataLastUgcStationChatPostId(1, 3);
        Assert.False(IsMarked(Button.FOOTER_GREAT_PRIZE_UGC_HOME_STATION, Badge.UGC_REGULAR_STATION_BBS_LAST_ID));
        // Station 2 has two posts. If the stored 3 were compared without its station, they would
        // pass for read and the mark would be missing.
        Settle(2, 2); // what was read at the old one says nothing about the new one
        Assert.True(IsMarked(Button.FOOTER_GREAT_PRIZE_UGC_HOME_STATION, Badge.UGC_REGULAR_STATION_BBS_LAST_ID));

        void Say(string room, int lines) =>
            game.OnServer(player =>
            {
                for (int i = 0; i < lines; i++)
                    player.Service<Server.Rooms>().Say(room, player.Server.People.All[0], "Hello", player.Now + 60);
            });

        // Makes the station the player's regular one, then writes there, so that the badge has
        // something to tell of.
        void Settle(long station, int lines)
        {
            game.Ask(Api.UgcStationFavoriteAdd, new() { stationId = station });
            game.Ask(Api.UgcStationRegular, new() { stationId = station });
            Say($"station:{station}", lines);
        }

        bool IsMarked(int button, int rule)
        {
            // The badge is worked out from the user's data, so that is fetched anew first. Both
            // the badge list and the data arrive later, and the flag is read only once both are
            // there.
            UserDataHolder.UserInfo.SetDirty();
            UserDataHolder.UserInfo.Synchronize();
            bool is_known = false;
            Footer.BadgeManager.GetInstance().RequestBadgeList(game.Scene, rule_id_list: null, _ => is_known = true);
            game.FramesUntil(() => is_known && UserDataHolder.UserInfo.IsSynchronized());
            return Footer.BadgeManager.CheckBadgeFlagActive(Footer.BadgeManager.GetInstance().GetBadgeData(button, rule, 0), out string _);
        }
    }
}
