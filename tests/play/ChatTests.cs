using Tavrin.Client.Menu;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

public sealed class ChatTests
{
    private const int TEAM = 6;

    [Fact]
    public void The_newest_post_comes_into_view_when_the_list_outgrows_the_screen()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        int team = game.Ask(
            Api.TeamCreate,
            new()
            {
                name = "Quiet",
                shortName = "QUI",
                emblem = "Emblem101",
            }
        ).team!.userTeamId;
        UserDataHolder.SetDirtyAll();
        MenuTeamTop.ChangeScene(null, false);
        game.Tap("OK"); // the leader of his team now
        game.Tap("Team home");
        game.Tap("What's new");
        game.Tap("OK"); // the rules of the house
        game.OnServer(player =>
        {
            for (int i = 1; i <= 18; i++)
                player.Service<Server.Rooms>().Say($"team:{team}", player.Server.People.All[0], $"Line {i} of 18", player.Now);
        });
        game.FramesUntil(() => ScreenSearch.FindTouchable(game.App, "Line 18 of 18") is not null, 600);
        Assert.Null(ScreenSearch.FindTouchable(game.App, "Line 1 of 18"));
    }

    [Fact]
    public void A_refused_room_is_told_of_once()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        game.Ask(Api.TeamJoinRequest, new() { teamId = TEAM });
        UserDataHolder.SetDirtyAll();
        MenuTeamTop.ChangeScene(null, false);
        game.Tap("Team home");
        game.Tap("What's new");
        game.Tap("OK"); // the rules of the house
        int asked = 0;
        game.Refuse(path => path == Api.ChatTeamFetch.Path && asked++ >= 0);
        game.FramesUntil(() => asked == 1);
        game.Tap("OK");
        game.Wait(3000);
        Assert.Equal(1, asked);
        Assert.True(SceneStock.IsActiveScene(SceneID.UserCupEntryChat));
    }

    [Fact]
    public void Players_write_to_one_another_and_find_what_an_answer_is_about()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        game.Ask(Api.TeamJoinRequest, new() { teamId = TEAM });
        ChatPost question = Post("Who races tonight?");
        for (int i = 0; i < 12; i++)
            Post($"Waiting since {i} o'clock");
        UserDataHolder.SetDirtyAll();
        MenuTeamTop.ChangeScene(null, false);
        game.Tap("Team home");
        game.Tap("What's new");
        game.Tap("OK"); // the rules of the house

        game.Wait(60);
        for (int frame = 0; frame < 600; frame++) // it looks for new posts every five seconds
        {
            game.Wait(1);
            Assert.False(TouchCover.Instance!.IsLocked);
        }
        game.Tap("m_dropdown_destination");
        game.Tap("Max Barto");
        Say("Are you there?");
        game.See("→ Max Barto");

        Post("I do.", question.chatPostId);
        game.See("I do.");
        Assert.False(IsInView());
        game.Tap("→ " + question.userName);
        game.Tap("Who races tonight?"); // over the chat, and behind it
        game.FramesUntil(IsInView, 300);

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

        void Say(string text)
        {
            game.Tap("m_input");
            game.Scene.GetComponentInChildren<Engine.InputField>()!.Text = text;
            game.Tap("send");
        }
    }
}
