/*
 * Checks how a chat room merges the posts a server sends and how the body of a single post is
 * read. The helper Post builds a record and Ids lists the ids a room holds, in order. The first
 * test drives one room through three merges, each building on the state the last one left. The
 * second reads single posts and stamp names and needs no room.
 */
using Tavrin.Client.Menu;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Client.Menu;

public sealed class ChatTests
{
    private static ChatPost Post(long id, string body = "", int type = (int)ChatPostType.Normal) =>
        new()
        {
            chatPostId = id,
            postBody = body,
            postType = type,
            userName = "Pia",
        };

    private static string Ids(MenuChatManager room) => string.Join(' ', room.SavedChatPostInfoList.Select(info => info.Post.chatPostId));

    [Fact]
    public void A_room_keeps_what_the_server_has()
    {
        var room = new MenuChatManager();
        room.Merge([Post(1, "a"), Post(2, "b"), Post(3, "c")], [], [], 50);
        // Post 3 comes again and is not doubled, post 2 is deleted, and the unknown id 99 changes
        // nothing. The third list replaces the body of post 3, which then stands at index 1.
        room.Merge([Post(3, "c"), Post(4, "d")], [2, 99], [Post(3, "new")], 50);
        Assert.Equal("1 3 4", Ids(room));
        Assert.Equal("new", room.SavedChatPostInfoList[1].GetMessage());
        // With a limit of 3, the five posts 1 3 4 5 6 lose their oldest two. These are reported as
        // deleted, while 2, removed by the merge before, is not among them.
        room.Merge([Post(5), Post(6)], [], [], 3);
        Assert.Equal(("4 5 6", "1 3"), (Ids(room), string.Join(' ', room.DeleteChatPostIDList)));
    }

    [Fact]
    public void Bodies_are_read_by_their_kind()
    {
        var cup = new ChatPostInfo(
            Post(
                1,
                """{"type":"inviteUserCup","message":"TEXT","parameters":{"userCupId":12,"isAcceptEntry":true}}""",
                (int)ChatPostType.Json
            )
        );
        Assert.True(cup.IsUpdateCheckRequired);
        Assert.Equal((12, true), (cup.Json!.parameters.userCupId, cup.Json.parameters.isAcceptEntry));
        Assert.Equal(
            ChatPostBodyJson.JsonType._unknown_,
            new ChatPostInfo(Post(2, """{"type":"else"}""", (int)ChatPostType.Json)).Json!.GetJsonType()
        );
        // Text that isn't JSON, missing parameters and a JSON null must give an empty line instead
        // of throwing.
        foreach (string body in new[] { "no json", """{"type":"inviteUgcRace","parameters":null}""", "null" })
            Assert.Equal("", new ChatPostInfo(Post(3, body, (int)ChatPostType.Json)).GetMessageOneLine());
        // The line break of two characters becomes one space that doesn't wrap.
        Assert.Equal("two\u00A0lines", new ChatPostInfo(Post(4, "two\r\nlines")).GetMessageOneLine());
        // The number is padded to five digits, case matters, and number 0 is no stamp.
        Assert.Equal(
            ("stamp_00012", 12, 0, false),
            (
                StampIDList.ConvertStampText(12),
                StampIDList.ConvertStampID("stamp_00012"),
                StampIDList.ConvertStampID("Stamp_00012"),
                StampIDList.IsStampText("stamp_00000")
            )
        );
    }
}
