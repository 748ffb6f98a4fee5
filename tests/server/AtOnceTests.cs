/*
 * Sets many tasks on a TestServer or a bare Database at the same moment and checks totals, numbers
 * of runs and query plans that come out wrong when work gets mixed up. Requests go through
 * TestClient; other work is handed to Database.RunAsync, which gives it a Store and runs it again
 * if others have changed what it read. The tasks share captured locals: events, a barrier and
 * flags that force the collision a test needs. These gates set the order: a test must open its
 * gate before it awaits the tasks that stand at it, or it hangs.
 */
using System.Text.RegularExpressions;
using Microsoft.Data.Sqlite;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Server;

namespace Tavrin.Tests.Server;

/// <summary>Requests that arrive at the same moment end as if they had come one after the other.</summary>
public sealed class AtOnceTests : IDisposable
{
    /// <summary>
    /// The itemId under which the item list shows what the purchases are paid with.
    /// </summary>
    private const int Coins = 60200100;

    /// <summary>
    /// xUnit builds a new instance of this class for each test, so each has a folder of its own and
    /// meets no rows that another test has left.
    /// </summary>
    private readonly DirectoryInfo m_folder = Directory.CreateTempSubdirectory("tavrin");

    /// <summary>For a database without a server.</summary>
    private string File => Path.Combine(m_folder.FullName, "tavrin.db");

    /// <summary>
    /// Runs after the test method has ended, when its await using has already disposed the database
    /// in this folder.
    /// </summary>
    public void Dispose() => m_folder.Delete(recursive: true);

    [Fact]
    public async Task Money_for_two_buys_two()
    {
        // The test counts on a new player owning 1000 coins. At 400 each they pay for 1000 / 400 =
        // 2 purchases and leave 1000 % 400 = 200. If the starting sum or the price of these
        // contents changes, the numbers here must follow.
        const int contents = 100003,
            price = 400;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // The tasks read only templateContentsId from it. Each builds a request of its own, so no
        // two calls work on the same object.
        ApiTavrinRequestShopBuyContents purchase = new()
        {
            templateContentsId = contents,
            category = 6,
            quantity = 1,
        };
        Command command = Api.Find("shop/buyContents")!;
        // Each of them is sent twice as well: 32 requests in all.
        (int Code, string First, string Second)[] answers = await Task.WhenAll(
            Enumerable
                .Range(0, 16)
                .Select(_ =>
                    Task.Run(() =>
                        player.TwiceAsync(
                            command,
                            new ApiTavrinRequestShopBuyContents
                            {
                                templateContentsId = purchase.templateContentsId,
                                category = 6,
                                quantity = 1,
                            }
                        )
                    )
                )
        );
        // Code 0 is success, and each pair of equal requests gives one Code. A third success would
        // mean that a balance was read before another purchase had taken its coins.
        Assert.Equal(1000 / price, answers.Count(answer => answer.Code == 0));
        // Looks at the money apart from the answers: a purchase charged twice, or refused and
        // charged all the same, leaves something other than 200. Single also fails if the coins
        // are listed twice or not at all.
        Assert.Equal(
            1000 % price,
            (
                await player.DoAsync<ApiTavrinResponseItemItemList>(
                    "item/itemList",
                    new ApiTavrinRequestItemItemList { category = 6, subCategory = "602" }
                )
            )
                .itemList.Single(item => item.itemId == Coins)
                .quantity
        );
    }

    [Fact]
    public async Task Nobody_is_forgotten_who_joins_a_team_with_others()
    {
        // The leader is a member from the start, so 12 guests make 13. If two joins read the same
        // team and each saved it with only its own guest added, the count would be lower.
        const int guests = 12;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient leader = await server.NewPlayerAsync();
        int team = (
            await leader.DoAsync<ApiTavrinResponseTeamCreate>(
                "team/create",
                new ApiTavrinRequestTeamCreate
                {
                    name = "Open",
                    shortName = "TST",
                    emblem = "Emblem101",
                }
            )
        ).team!.userTeamId;
        // The accounts are finished before the first join is sent, so that below only the joins
        // compete with each other.
        TestClient[] players = await Task.WhenAll(Enumerable.Range(0, guests).Select(_ => server.NewPlayerAsync()));
        await Task.WhenAll(
            players.Select(player =>
                Task.Run(() =>
                    player.DoAsync<ApiTavrinResponseTeamJoinRequest>(
                        "team/join/request",
                        new ApiTavrinRequestTeamJoinRequest { teamId = team }
                    )
                )
            )
        );
        Assert.Equal(
            guests + 1,
            (await leader.DoAsync<ApiTavrinResponseTeamSimpleHome>("team/simple/home", new ApiTavrinRequestTeamSimpleHome()))
                .team!
                .team!
                .memberCount
        );
        Array.ForEach(players, player => player.Dispose());
    }

    /// <summary>At four in the morning everybody logs in. Who came too late is second, third and so on; nobody tries again and again.</summary>
    [Fact]
    public async Task Who_changes_what_others_change_does_it_at_most_twice()
    {
        const int many = 4; // for so many there is always room
        await using Database database = new(File);
        int runs = 0;
        using Barrier all = new(many);
        using ManualResetEventSlim never = new();
        await Task.WhenAll(Enumerable.Range(1, many).Select(player => Task.Run(() => database.RunAsync(player, Count))));
        Assert.Equal(many, await database.RunAsync(0, store => store.Count(0, "guests", "ever")));
        // All 4 first runs read 0. One saves; the other 3 have read what is no longer true and run
        // once more: 4 + 3 = 7. An eighth run would mean that somebody failed at his second try as
        // well.
        Assert.Equal(2 * many - 1, runs);

        int Count(Store store)
        {
            // Must stay before the barrier: so all first runs hold the same number before one of
            // them saves, and they are sure to collide.
            long guests = store.Count(0, "guests", "ever");
            // The first 4 increments belong to the first runs, as nobody passes the barrier until
            // 4 are there. Repeated runs must keep away from it: a Barrier starts a new round
            // after each meeting, and 3 of them would wait for a fourth who doesn't come.
            if (Interlocked.Increment(ref runs) <= many)
                all.SignalAndWait();
            else
                never.Wait(30); // long enough for the others, if they don't wait
            // Nobody sets the event, so a repeated run has paused its 30 ms between reading and
            // this save. Others who didn't wait for it would save in that gap and force it into a
            // third run.
            store.SetCount(0, "guests", "ever", guests + 1);
            return 0;
        }
    }

    [Fact]
    public async Task Slow_work_keeps_nobody_else_waiting()
    {
        const int many = 40;
        await using Database database = new(File);
        using ManualResetEventSlim end = new();
        // Two ways to clog the database: 40 players with one slow work each, and 40 more slow
        // works for player 1 alone.
        Task[] slow =
        [
            .. Enumerable.Range(1, many).Select(player => Task.Run(() => database.RunAsync(player, Wait, Effort.Search))),
            .. Enumerable.Range(1, many).Select(_ => Task.Run(() => database.RunAsync(1, Wait, Effort.Search))),
        ];
        // 257 would share a queue with player 1 if there were only so many.
        foreach (long player in new[] { 0, many + 1, 257 })
            await database.RunAsync(player, store => 0).WaitAsync(TimeSpan.FromMinutes(2), TestContext.Current.CancellationToken);
        // Set only after the quick works are done. Had one of them stood behind a slow one,
        // WaitAsync would have thrown after two minutes.
        end.Set();
        await Task.WhenAll(slow);

        int Wait(Store store)
        {
            end.Wait();
            return 0;
        }
    }

    /// <summary>Two change the same thing, and one of them races for it. The other one stands in line behind him, not behind all who
    /// race.</summary>
    [Fact]
    public async Task Who_waits_for_a_racer_doesnt_wait_for_all_races()
    {
        await using Database database = new(File);
        using ManualResetEventSlim end = new();
        Task[] others = [];
        Task racer = await BeginAsync(
            1,
            Effort.Race,
            () =>
                // They take his place as soon as he leaves it.
                others = [
                    .. Enumerable
                        .Range(10, Environment.ProcessorCount)
                        .Select(other => Task.Run(() => database.RunAsync(other, _ => end.Wait(Timeout.Infinite), Effort.Race))),
                ]
        );
        Task quick = await BeginAsync(2, Effort.Quick);
        // The event isn't set yet, so no other racer who has begun can have finished. If the quick
        // one needed the place of one of them, he would run into the 30 seconds.
        await quick.WaitAsync(TimeSpan.FromSeconds(30), TestContext.Current.CancellationToken);
        end.Set();
        await Task.WhenAll([racer, .. others]);
        // One Add in each of the two BeginAsync calls, one guest from the racer and one from the
        // quick one: 4. Fewer would mean that a number read too early was saved.
        Assert.Equal(4, await database.RunAsync(0, Guests));

        // At his first try somebody else is quicker.
        async Task<Task> BeginAsync(int player, Effort effort, Action? meanwhile = null)
        {
            using SemaphoreSlim hasRead = new(0);
            ManualResetEventSlim goesOn = new();
            Task counting = Task.Run(() =>
                database.RunAsync(
                    player,
                    store =>
                    {
                        long guests = Guests(store);
                        // Only the first try reports. When the work is repeated, nobody waits for
                        // the semaphore any more, and BeginAsync may have disposed it already.
                        if (!goesOn.IsSet)
                            hasRead.Release();
                        goesOn.Wait();
                        store.SetCount(0, "guests", "ever", guests + 1);
                        return 0;
                    },
                    effort
                )
            );
            await hasRead.WaitAsync();
            // The work has read its number and stands at goesOn. This change makes the number
            // outdated, so the first try can't be kept and the work has to run again.
            await database.RunAsync(0, Add);
            meanwhile?.Invoke();
            await Task.Delay(300); // until they stand there
            goesOn.Set();
            await Task.Delay(300); // until he stands in line
            // Handed over without an await, so the caller gets the work while it may still be
            // running. Awaiting it here could hang, as the event that the other racers wait for is
            // set only later.
            return counting;
        }

        static long Guests(Store store) => store.Count(0, "guests", "ever");

        static int Add(Store store)
        {
            store.SetCount(0, "guests", "ever", Guests(store) + 1);
            return 0;
        }
    }

    /// <summary>What is remembered of the database must never be mixed with what others change in the same moment.</summary>
    [Fact]
    public async Task Everybody_sees_one_moment()
    {
        const int writers = 6,
            rounds = 150;
        await using Database database = new(File);
        bool ends = false;
        Task<int>[] readers =
        [
            .. Enumerable
                .Range(0, 4)
                .Select(_ =>
                    Task.Run(async () =>
                    {
                        int mixed = 0;
                        // See reads one number in four ways. {5, 5, 5, 5} has one distinct value
                        // and adds 0; {5, 4, 5, 5} has two and adds 1.
                        while (!Volatile.Read(ref ends))
                            mixed += await database.RunAsync(0, store => See(store).Distinct().Count() - 1);
                        return mixed;
                    })
                ),
        ];
        await Task.WhenAll(
            Enumerable
                .Range(1, writers)
                .Select(writer =>
                    Task.Run(async () =>
                    {
                        for (int i = 0; i < rounds; i++)
                            await database.RunAsync(writer, Change);
                    })
                )
        );
        Volatile.Write(ref ends, true);
        Assert.Equal(0, (await Task.WhenAll(readers)).Sum());
        long[] seen = await database.RunAsync(0, See);
        // 6 * 150 = 900 in each of the four places: no Change got lost, though all writers count
        // up the same number.
        Assert.Equal(Enumerable.Repeat((long)writers * rounds, seen.Length), seen);

        static long Change(Store store)
        {
            // Everything that See reads is written from this one number within one piece of work.
            // Without one of the three saves below, See would report a mixture even with nobody
            // else around.
            long next = See(store)[0] + 1;
            store.Save(new Page { Id = 1, Text = next.ToString() });
            store.Save(
                new Page
                {
                    Id = 2,
                    Text = next.ToString(),
                    Key = "number " + next,
                }
            );
            store.SetCount(1, "number", "ever", next);
            return next;
        }

        static long[] See(Store store)
        {
            // Before the first Change all four are 0, and no key is looked up. Afterwards the key
            // moves on with each Change: with first = 5, a lookup in another state finds no
            // "number 5" and gives -1, which equals no count.
            long first = long.Parse(store.Find<Page>(0, 1)?.Text ?? "0");
            return
            [
                first,
                store.Count(1, "number", "ever"),
                long.Parse(store.All<Page>(0).LastOrDefault()?.Text ?? "0"),
                first == 0 ? 0 : long.Parse(store.FindKey<Page>("number " + first)?.Text ?? "-1"),
            ];
        }
    }

    /// <summary>Searches go on when their work is done. By then others read through the same connection.</summary>
    [Fact]
    public async Task Nothing_is_read_when_the_work_is_done()
    {
        await using Database database = new(File);
        // The work hands out its own Store. By the next line RunAsync has completed, so the store
        // and the Scores reached through it must both refuse to read.
        Store store = await database.RunAsync(0, static store => store);
        Assert.Throws<InvalidOperationException>(() => store.Find<Page>(0, 1));
        Assert.Throws<InvalidOperationException>(() => store.Scores.Of("board", 1));
    }

    /// <summary>With many players a question without an index reads them all.</summary>
    [Fact]
    public async Task Every_question_has_an_index()
    {
        await using Database database = new(File);
        using Connection connection = new(File, "PRAGMA query_only = ON");
        // Built by hand and not by RunAsync, so that the test holds the connection and can take
        // the SQL of the calls below from its Commands. A new query of Store is checked only if it
        // is called here too.
        Store store = new(connection, new Memory(), 0, new Numbers([]));
        store.Find<Page>(1, 1);
        store.FindKey<Page>("key");
        store.All<Page>(1);
        store.After<Page>(0, 1, 1);
        store.Count(1, "name", "ever");
        store.LastId<Page>();
        store.Answer(1, "command", 1);
        store.Posts("room", 0, 1);
        store.AddPost("room", 0, body: "");
        store.Scores.Of("board", 1);
        store.Scores.Below("board", 1);
        store.Scores.From("board", 1, 1, 1);
        store.Scores.Before("board", 1, 1, 1);
        using SqliteConnection other = new($"Data Source={File};Pooling=False");
        other.Open();
        foreach (string question in connection.Commands)
        {
            using SqliteCommand explain = other.CreateCommand();
            // SQLite answers with the steps of its plan and doesn't run the question. So the 0 for
            // each parameter needs no meaning, but a parameter without a value would be an error.
            explain.CommandText = "EXPLAIN QUERY PLAN " + question;
            foreach (Match parameter in Regex.Matches(question, @"\$\w+"))
                explain.Parameters.AddWithValue(parameter.Value, 0);
            using SqliteDataReader plan = explain.ExecuteReader();
            // Column 3 is the text of a step. SCAN goes through a whole table or index, SEARCH
            // looks up a part of it. SCAN CONSTANT ROW may pass because it reads no table.
            while (plan.Read())
                Assert.True(plan.GetString(3) is "SCAN CONSTANT ROW" or not ['S', 'C', 'A', 'N', ..], $"{question}: {plan.GetString(3)}");
        }
    }

    /// <summary>On a busy server somebody always reads. The journal of writes must begin anew all the same, or it fills the disk.</summary>
    [Fact]
    public async Task The_journal_ends_while_others_read()
    {
        const int most = 20_000,
            writers = 8,
            size = 20_000;
        await using Database database = new(File, isLasting: true);
        bool ends = false;
        using ManualResetEventSlim never = new();
        Task[] readers =
        [
            .. Enumerable
                .Range(0, 4)
                .Select(reader =>
                    Task.Run(async () =>
                    {
                        while (!Volatile.Read(ref ends))
                            await database.RunAsync(0, store =>
                            {
                                // Comes before the pause, so that the work has already read from
                                // the database while it waits. The four readers pause 30, 40, 50
                                // and 60 ms and so don't end in step.
                                store.Find<WorldDocument>(0);
                                return never.Wait(30 + 10 * reader);
                            });
                    })
                ),
        ];
        // However slow the disk is: until the journal is much shorter than it was.
        long longest = 0;
        bool beganAnew = false;
        await Task.WhenAll(
            Enumerable
                .Range(0, writers)
                .Select(writer =>
                    Task.Run(async () =>
                    {
                        // At most 20,000 / 8 = 2500 saves for each writer. The first who sees the
                        // journal shrink stops all eight.
                        for (int i = 0; i < most / writers && !Volatile.Read(ref beganAnew); i++)
                        {
                            // The letter changes from one save to the next, so each brings a new
                            // text.
                            string text = new((char)('a' + i % 26), size);
                            await database.RunAsync(0, store =>
                            {
                                store.Save(new Page { Id = writer, Text = text });
                                return 0;
                            });
                            long length = new FileInfo(File + "-wal").Length;
                            // 4 << 20 is 4 MiB. With 12 MiB noted, only a length below 8 MiB
                            // counts as a new beginning; a slightly shorter one, measured by a
                            // writer who was overtaken, does not.
                            if (length < Volatile.Read(ref longest) - (4 << 20))
                                Volatile.Write(ref beganAnew, true);
                            else
                                Volatile.Write(ref longest, length);
                        }
                    })
                )
        );
        // The readers are stopped only after the writers, so a journal that began anew did so
        // while others were reading.
        Volatile.Write(ref ends, true);
        await Task.WhenAll(readers);
        Assert.True(beganAnew, $"the journal has {longest} bytes");
    }

    /// <summary>
    /// Id and Key, which the tests set as well, come from Document.
    /// </summary>
    private sealed class Page : Document
    {
        public string Text { get; set; } = "";
    }
}
