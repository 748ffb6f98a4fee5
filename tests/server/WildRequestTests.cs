/*
 * Throws randomly filled requests at the server's routes and counts each exception other than a
 * Refusal as a problem. The test first gives one player a machine, a course, a team and parts, so
 * that some of the drawn ids exist. Make then fills each body by reflection from a pool of numbers
 * and s_texts, and the route runs directly on the store. The clock moves on between passes, and
 * the problems are gathered to the end, so one run shows all that it met.
 */
using System.Collections;
using System.Reflection;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;

namespace Tavrin.Tests.Server;

/// <summary>Whatever stands in a request, the server answers or refuses; it never falls over.</summary>
public class WildRequestTests
{
    /// <summary>
    /// Each command with a route gets Days times Rounds bodies, 8 * 5 = 40.
    /// </summary>
    private const int Days = 8,
        Rounds = 5;

    /// <summary>
    /// An entry that stands twice, such as 0 or 1, is drawn twice as often. Entries must fit an
    /// int, because Make converts them with Convert.ChangeType, which throws on overflow, and does
    /// so outside the try block of the test.
    /// </summary>
    internal static readonly long[] Numbers =
    [
        -1,
        0,
        0,
        1,
        1,
        2,
        3,
        4,
        7,
        11,
        20,
        101,
        1002,
        1010,
        1001,
        100101,
        1001001,
        13100200,
        50290100,
        51000100,
        60200100,
        60300600,
        100001,
        300002,
        200044,
        100002,
        2041,
        int.MaxValue,
    ];
    /// <summary>
    /// Some numbers are too long on purpose: 99999999999 overflows an int, and 99999999999999999999
    /// overflows a long as well.
    /// </summary>
    private static readonly string[] s_texts =
    [
        "",
        "a",
        "Some words",
        "9000000005",
        "0",
        "-5",
        "{\"type\":1}",
        "world:100101",
        "practice:1002",
        "cup:5:1",
        "team:3:0",
        "station:1001",
        "battle:3",
        "pvp:5:1002",
        "season:1:5",
        "season:1:99999999999999999",
        "cup:99999999999999999999:1",
        "pvp:99999999999:1002",
        "friend:99999999999999999",
        "world:99999999999999999",
        "station:99999999999999999",
        "x:y:z",
        "friend:1",
        "Emblem101",
    ];

    [Fact]
    public async Task Nothing_falls_over()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        await player.LoginAsync();
        long machine = (await player.OpenKitAsync()).machineId;
        await player.BuildCourseAsync(2);
        await server.TeachAsync(player, 40_000);
        await player.DoAsync<ApiTavrinResponseTeamJoinRequest>("team/join/request", new ApiTavrinRequestTeamJoinRequest { teamId = 3 });
        List<Item> parts = (
            await player.DoAsync<ApiTavrinResponseItemItemList>("item/itemList", new ApiTavrinRequestItemItemList { category = 1 })
        ).itemList;
        // The last entry is a full five minutes, more than 10 and at most 15 minutes ahead: at
        // second 1000 it is 900 + 900 = 1800.
        long[] numbers =
        [
            .. Numbers,
            .. parts.Select(part => part.instanceItemId),
            .. parts.Select(part => (long)part.itemId),
            machine,
            machine,
            server.GetUtcNow().ToUnixTimeSeconds() / 300 * 300 + 900,
        ];

        // The fixed seed repeats the same draws as long as commands, record fields and pools keep
        // their order and size.
        Random random = new(3);
        HashSet<string> problems = [];
        // The waits grow from 1 day to 22, which makes 92 days over the eight passes.
        for (int day = 0; day < Days; day++)
        {
            foreach (Command command in Api.All.Where(command => command.Session == Session.Needed))
            {
                if (server.Server.Routes.Find(command.Path) is not { } route)
                    continue;
                for (int round = 0; round < Rounds; round++)
                {
                    var body = (ApiTavrinRequest)Make(command.Request, random, numbers, 0)!;
                    try
                    {
                        Action? search = await server.Server.WithStoreAsync(store =>
                        {
                            Request request = new(server.Server, store, player.UserId, "http://localhost");
                            route.Run(request, body);
                            return request.Search;
                        });
                        // The search starts only after WithStoreAsync has returned, yet within the
                        // try, so that its exceptions count too.
                        search?.Invoke();
                    }
                    catch (Refusal) { }
                    catch (Exception problem)
                    {
                        // Path, exception type and the two topmost server frames make the entry,
                        // so the set keeps repeated failures of one place once.
                        problems.Add(
                            $"{command.Path}: {problem.GetType().Name} {string.Join(" < ", (problem.StackTrace ?? "").Split('\n').Where(line => line.Contains("Tavrin.Server")).Take(2).Select(line => line.Trim()))}"
                        );
                    }
                }
            }
            // Weeks pass, too: seasons end, cups are over, presents run out.
            server.Wait(TimeSpan.FromDays(day * 3 + 1));
            await player.LoginAsync();
            // The player must still be able to log in after all that the wild requests have
            // changed.
            Assert.Equal(0, player.Code);
        }
        Assert.True(problems.Count == 0, string.Join('\n', problems));
    }

    internal static object? Make(Type type, Random random, long[] numbers, int depth)
    {
        if (type == typeof(string))
            return s_texts[random.Next(s_texts.Length)];
        if (type.IsPrimitive)
        {
            long number = numbers[random.Next(numbers.Length)];
            // Numbers are bent to fit: for a uint -1 becomes 0, for a byte 1002 becomes 234, and a
            // bool is true for even numbers.
            return type == typeof(bool) ? number % 2 == 0
                : type == typeof(float) ? (float)number
                : Convert.ChangeType(
                    type == typeof(uint) ? Math.Max(0, number)
                        : type == typeof(byte) ? number & 255
                        : number,
                    type
                );
        }
        if (typeof(IList).IsAssignableFrom(type) && type.IsGenericType)
        {
            var list = (IList)Activator.CreateInstance(type)!;
            // Lists get up to three entries, and none below depth 4, which ends records that
            // contain lists of themselves.
            for (int i = depth > 4 ? 0 : random.Next(4); i > 0; i--)
            {
                // The frame lets no list with a hole in.
                if (Make(type.GetGenericArguments()[0], random, numbers, depth + 1) is { } item)
                    list.Add(item);
            }
            return list;
        }
        // A nested record is missing one time in five. The outermost body has depth 0 and is never
        // null, which the cast in the test relies on.
        if (depth > 4 || (depth > 0 && random.Next(5) == 0 && !typeof(ApiTavrinRequest).IsAssignableFrom(type)))
            return null;
        object record = Activator.CreateInstance(type)!;
        foreach (
            FieldInfo field in type.GetFields(BindingFlags.Instance | BindingFlags.Public).Where(field => field.Name != "requestHeader")
        )
            field.SetValue(record, Make(field.FieldType, random, numbers, depth + 1));
        return record;
    }
}
