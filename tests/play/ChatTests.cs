using Tavrin.Client.Menu;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

public sealed class ChatTests
{
    [Fact]
    public void An_answer_shows_the_post_that_it_answers()
    {
        using var game = new RunningGame();
        var question = new ChatPostInfo(new ChatPost { chatPostId = 1, postType = (int)ChatPostType.Normal, postBody = "Who races tonight?",
            userName = "Zell" });
        var answer = new ChatPostInfo(new ChatPost { chatPostId = 2, postType = (int)ChatPostType.Normal, postBody = "I do.", replyId = 1,
            replyUserName = "Zell" });
        UserCupChatPlate.Instantiate(answer, DialogRoot.GetInstance!.RectTransform, null, null, question);
        game.Tap("→ Zell");
        game.See("Who races tonight?");
        game.Touch(new(450, 40));
        game.FramesUntil(() => !ScreenSearch.IsShown(game.App, "Who races tonight?"));
    }
}
