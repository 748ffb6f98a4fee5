/*
 * Sends requests twice through TwiceAsync and compares the two answers. The first test walks
 * through a fixed list of commands, the second lets time pass between the two sendings, and the
 * third tries random bodies on the commands whose routes are marked OncePerNonce. Equal answers
 * prove something only if the command succeeded, so the code is looked at as well.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Server;

/// <summary>A device that got no answer sends its request again. It gets the first answer, and nothing happens twice.</summary>
public class LostAnswerTests
{
    /// <summary>What a player does in an evening, in an order in which each step is possible.</summary>
    [Fact]
    public async Task What_worked_works_again()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        await player.OpenKitAsync();
        await server.TeachAsync(player, 40_000);
        await server.GiveAsync(player, Definitions.Item.MONEY_COIN, 50_000);
        int symbol = (await server.FreePlacesAsync())[0];
        int season = (await player.DoAsync<ApiTavrinResponsePvpInfo>("pvp/info")).pvpSeasonId;
        // The first draw of courses, so that status 1 in the list below asks for a redraw.
        // PvpTests shows that a second redraw is refused with 27002, so a repeat that was carried
        // out anew would give itself away.
        await player.DoAsync<ApiTavrinResponseRacePvpCourseList>(
            "race/pvp/courseList",
            new ApiTavrinRequestRacePvpCourseList { pvpSeasonId = season }
        );
        (string Path, ApiTavrinRequest Body)[] evening =
        [
            ("race/pvp/courseList", new ApiTavrinRequestRacePvpCourseList { pvpSeasonId = season, status = 1 }),
            ("friend/follow", new ApiTavrinRequestFriendFollow { friendProfileId = "9000000005" }),
            ("friend/remove", new ApiTavrinRequestFriendRemove { friendProfileId = "9000000005" }),
            (
                "ugc/station/create",
                new ApiTavrinRequestUgcStationCreate
                {
                    symbolId = symbol,
                    symbolIconId = 20000,
                    name = "Station",
                    bgmId = server.Music,
                }
            ),
            (
                "team/create",
                new ApiTavrinRequestTeamCreate
                {
                    name = "Team",
                    shortName = "TST",
                    emblem = "Emblem101",
                }
            ),
            (
                "chat/team/post",
                new ApiTavrinRequestChatTeamPost
                {
                    teamId = 101,
                    postType = 1,
                    postBody = "Hello",
                }
            ),
            ("team/delete", new ApiTavrinRequestTeamDelete { teamId = 101 }),
        ];
        // The order matters: the remove needs the follow, and the post and the delete count on the
        // team created before them having the number 101.
        foreach ((string path, ApiTavrinRequest body) in evening)
        {
            (int code, string first, string second) = await player.TwiceAsync(Api.Find(path)!, body);
            // Checked before the texts, because two equal refusals would pass the comparison too.
            Assert.True(code == 0, $"{path}: {code}");
            Assert.Equal(first, second);
        }
    }

    [Fact]
    public async Task Who_tries_again_later_gets_the_time_of_then()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        (_, string first, string second) = await player.TwiceAsync(
            Api.FriendFollow,
            new ApiTavrinRequestFriendFollow { friendProfileId = "9000000005" },
            meanwhile: () => server.Wait(TimeSpan.FromMinutes(20))
        );
        ResponseHeader then = Json.Read<ApiTavrinResponse>(first)!.responseHeader,
            now = Json.Read<ApiTavrinResponse>(second)!.responseHeader;
        // The nonce stays that of the first answer while the date moves on by the 20 minutes
        // waited, 1200 seconds.
        Assert.Equal((then.nonce, 20 * 60), (now.nonce, now.date - then.date));
        // The new date changes the text, so the signature has to fit the second answer as it was
        // sent, not the first.
        Assert.True(HTTPSignature.ValidateSignature(System.Text.Encoding.UTF8.GetBytes(second)));
    }

    /// <summary>Whatever succeeds of all that changes something, also by chance, is answered the same way again.</summary>
    [Fact]
    public async Task Every_change_is_made_once()
    {
        const int Tries = 12;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        // The machine, the course and what is taught here give the random requests something to
        // work on.
        long machine = (await player.OpenKitAsync()).machineId;
        await player.BuildCourseAsync(2);
        await server.TeachAsync(player, 40_000);
        List<Item> parts = (
            await player.DoAsync<ApiTavrinResponseItemItemList>("item/itemList", new ApiTavrinRequestItemItemList { category = 1 })
        ).itemList;
        // Ids of parts and of the machine that really exist are mixed in, since a body made only
        // of arbitrary numbers would seldom name something the player owns.
        long[] numbers = [.. WildRequestTests.Numbers, .. parts.Select(part => part.instanceItemId), machine, machine];
        // A fixed seed draws the same sequence in each run, which helps to repeat a failure.
        Random random = new(5);
        // Paths are collected instead of asserted one by one, so a single run names all commands
        // that differ.
        List<string> different = [];
        int worked = 0;
        // A command without a route yields null here, which is not true, and is left out.
        foreach (
            Command command in Api.All.Where(command =>
                command.Session == Session.Needed && server.Server.Routes.Find(command.Path)?.OncePerNonce == true
            )
        )
        {
            // The code starts at -1 so that the first try takes place. The loop ends with the
            // first success or after 12 tries, and a command that never succeeds is not counted in
            // worked.
            for (int i = 0, code = -1; i < Tries && code != 0; i++)
            {
                (code, string first, string second) = await player.TwiceAsync(
                    command,
                    (ApiTavrinRequest)WildRequestTests.Make(command.Request, random, numbers, 0)!
                );
                if (code == 0)
                {
                    worked++;
                    if (first != second)
                        different.Add(command.Path);
                }
            }
        }
        Assert.Empty(different);
        // Without this floor the test would pass just as well if nearly every request were refused
        // and nothing had been compared.
        Assert.True(worked > 40, $"only {worked} commands worked at all");
    }
}
