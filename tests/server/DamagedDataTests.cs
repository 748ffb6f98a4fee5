/*
 * Damages the files of a server's database and starts a server on them again, to see what players
 * find and what they are told. Each test works in a temporary folder of its own and deletes it at
 * the end, also when it fails. The database is damaged after its server has stopped, the journal
 * in a copy taken while the server runs. One Damage takes the kind of harm to the database, the
 * other how far from the journal's end to strike; PlayersIn counts players in a database or a copy
 * from outside.
 */
using Microsoft.Data.Sqlite;
using Tavrin.Protocol.Commands;

namespace Tavrin.Tests.Server;

/// <summary>Whatever happens to the file with the players' data, the server starts, and players find what the last copy held.</summary>
public class DamagedDataTests
{
    [Theory]
    [InlineData("first bytes")]
    [InlineData("cut")]
    [InlineData("some pages")]
    [InlineData("empty")]
    [InlineData("gone")]
    public async Task A_copy_takes_its_place(string damage)
    {
        string folder = Directory.CreateTempSubdirectory("tavrin").FullName;
        try
        {
            // Declared outside the block because the player has to outlive the first server: his
            // account is used again on the second.
            TestClient player;
            await using (TestServer server = await TestServer.StartAsync(folder))
            {
                player = await server.NewPlayerAsync();
                // Gives him the one machine that has to be there after the repair.
                await player.OpenKitAsync();
            }
            Damage(Path.Combine(folder, "tavrin.db"), damage);
            await using (TestServer server = await TestServer.StartAsync(folder))
            {
                using TestClient back = player.OnAnotherDevice(server.Server.Address);
                await back.LoginAsync();
                Assert.Single((await back.DoAsync<ApiTavrinResponseMachineMachineList>("machine/machineList")).machineList);
                Assert.True(back.Header.isMissionNotice);
                Assert.Contains(
                    (await back.DoAsync<ApiTavrinResponseMissionAchievementNoticeList>("mission/achievementNoticeList")).missionToastList,
                    news => news.missionNameTextId == "TEXT_ID_DATA_REPAIRED"
                );
                // The first call has used up the notice, so the second finds none: the repair is
                // told once.
                Assert.Empty(
                    (await back.DoAsync<ApiTavrinResponseMissionAchievementNoticeList>("mission/achievementNoticeList")).missionToastList
                );
            }
            player.Dispose();
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>The database goes on from the last sound change. Whoever runs the server, and every player, is told, unless only the last
    /// write was cut: nobody had got an answer to that one.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public async Task A_damaged_journal_is_named(int framesBehind, bool isLoss)
    {
        string folder = Directory.CreateTempSubdirectory("tavrin").FullName,
            crashed = Path.Combine(folder, "crashed");
        Directory.CreateDirectory(crashed);
        try
        {
            TestClient player;
            await using (TestServer server = await TestServer.StartAsync(folder))
            {
                player = await server.NewPlayerAsync();
                // Ten changes, so that the journal holds several frames, and one before the last
                // can be hit too.
                for (int i = 0; i < 10; i++)
                {
                    await player.DoAsync<ApiTavrinResponseUserUpdateUserName>(
                        "user/updateUserName",
                        new ApiTavrinRequestUserUpdateUserName { name = $"Racer{i}" }
                    );
                }
                // Copied while the server still runs, as a crash would leave them. After a clean
                // stop SQLite would have moved the journal into the database and deleted it.
                foreach (string file in Directory.GetFiles(folder, "tavrin.db*"))
                    File.Copy(file, Path.Combine(crashed, Path.GetFileName(file)));
            }
            Damage(Path.Combine(crashed, "tavrin.db-wal"), framesBehind);
            await using (TestServer server = await TestServer.StartAsync(crashed))
            {
                using TestClient back = player.OnAnotherDevice(server.Server.Address);
                await back.LoginAsync();
                Assert.Equal(isLoss, back.Header.isMissionNotice);
                // The folder "damaged" appears just when a loss is reported; a cut last write
                // leaves neither.
                Assert.Equal(isLoss, Directory.Exists(Path.Combine(crashed, "damaged")));
            }
            player.Dispose();
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>Among the last changes. On a slow machine older ones, which are in the database already, stand behind them.</summary>
    private static void Damage(string file, int framesBehind)
    {
        // SQLite's journal begins with a header of 32 bytes; each frame after it has 24 bytes of
        // its own and one page, here of 4096.
        const int Header = 32,
            Frame = 24 + 4096;
        byte[] journal = File.ReadAllBytes(file);
        int end = Header;
        // Frames of the current run repeat the salt from the file's header; older ones left behind
        // them don't, and there the search ends. With three current frames, end is 32 + 3 * 4120 =
        // 12392.
        while (end + Frame <= journal.Length && journal.AsSpan(end + 8, 8).SequenceEqual(journal.AsSpan(16, 8)))
            end += Frame;
        // Flips the last byte of a frame, so its checksum no longer fits. With end at 12392 that
        // is byte 12391 for the last frame and 8271 for the one before.
        journal[end - 1 - framesBehind * Frame] ^= 0xff;
        File.WriteAllBytes(file, journal);
    }

    /// <summary>A server that crashes on its first day has a copy with players in it.</summary>
    [Fact]
    public async Task The_first_day_is_copied_again()
    {
        string folder = Directory.CreateTempSubdirectory("tavrin").FullName;
        try
        {
            await using TestServer server = await TestServer.StartAsync(folder);
            string copy = Path.Combine(folder, "copies", "2026-03-04.db");
            await WaitForAsync(() => File.Exists(copy));
            // The first copy may hold no player yet. An hour later the same file, still under the
            // first day's name, has to be written anew with him in it.
            server.Wait(TimeSpan.FromHours(1));
            using TestClient player = await server.NewPlayerAsync();
            await WaitForAsync(() => PlayersIn(copy) == 1);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }

        static async Task WaitForAsync(Func<bool> isSo)
        {
            // Copies are made in the background, so this waits in real time, at least two minutes
            // (2400 times 50 ms) before it gives up.
            for (int i = 0; i < 2400 && !isSo(); i++)
                await Task.Delay(50, TestContext.Current.CancellationToken);
            Assert.True(isSo());
        }
    }

    private static long PlayersIn(string file)
    {
        using SqliteConnection data = new($"Data Source={file};Mode=ReadOnly;Pooling=False");
        data.Open();
        using SqliteCommand count = data.CreateCommand();
        count.CommandText = "SELECT count(*) FROM document WHERE kind = 'player'";
        return (long)count.ExecuteScalar()!;
    }

    /// <summary>The copy is made while players play, and another program can read it and the data itself.</summary>
    [Fact]
    public async Task Each_day_is_copied_and_seven_stay()
    {
        string folder = Directory.CreateTempSubdirectory("tavrin").FullName;
        try
        {
            for (int day = 0; day < 9; day++)
            {
                await using TestServer server = await TestServer.StartAsync(folder);
                server.Wait(TimeSpan.FromDays(day));
                using TestClient player = await server.NewPlayerAsync();
                Assert.Equal(day + 1, PlayersIn(Path.Combine(folder, "tavrin.db")));
            }
            string[] copies = [.. Directory.GetFiles(Path.Combine(folder, "copies")).Select(copy => Path.GetFileName(copy)).Order()];
            Assert.Equal((7, "2026-03-06.db", "2026-03-12.db"), (copies.Length, copies[0], copies[^1]));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private static void Damage(string file, string how)
    {
        switch (how)
        {
            case "gone":
                File.Delete(file);
                break;
            case "empty":
                File.WriteAllBytes(file, []);
                break;
            default:
                using (FileStream data = File.OpenWrite(file))
                {
                    if (how == "cut")
                    {
                        data.SetLength(data.Length / 2);
                        break;
                    }
                    data.Position = how == "first bytes" ? 0 : data.Length / 4;
                    data.Write(Enumerable.Repeat((byte)0xA5, how == "first bytes" ? 64 : (int)data.Length / 2).ToArray());
                }
                break;
        }
    }
}
