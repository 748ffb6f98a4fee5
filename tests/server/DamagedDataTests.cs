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
            TestClient player;
            await using (TestServer server = await TestServer.StartAsync(folder))
            {
                player = await server.NewPlayerAsync();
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
                using SqliteConnection other = new($"Data Source={Path.Combine(folder, "tavrin.db")};Mode=ReadOnly;Pooling=False");
                other.Open();
                using SqliteCommand count = other.CreateCommand();
                count.CommandText = "SELECT count(*) FROM document WHERE kind = 'player'";
                Assert.Equal(day + 1L, count.ExecuteScalar());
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
