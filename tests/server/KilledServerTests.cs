/*
 * Runs the server as a process of its own on a temporary data folder, kills it while a client is
 * renaming its player, and starts a second process on the same folder to see what was kept. Start
 * launches a process and learns its address. RenameAsync notes each answered number in LastName,
 * and the check after the restart reads it. The first process must have exited before the second
 * opens the folder.
 */
using System.Diagnostics;
using Tavrin.Protocol.Commands;

namespace Tavrin.Tests.Server;

/// <summary>A server that dies in the middle of its work has kept everything that it had answered.</summary>
public class KilledServerTests
{
    private const int Kit = 100003,
        Price = 400;

    [Fact]
    public async Task Nothing_that_was_answered_is_lost()
    {
        string folder = Directory.CreateTempSubdirectory("tavrin").FullName;
        try
        {
            int bought = 0;
            TestClient player;
            using (Process server = Start(folder, out string address))
            {
                player = await TestClient.NewPlayerAsync(address);
                await player.DoAsync<ApiTavrinResponseShopBuyContents>("shop/buyContents", Purchase);
                bought++;
                await RenameAsync(player, 0);
                // Renaming goes on while the process is killed; the last name that was answered counts.
                var killer = Task.Run(async () =>
                {
                    // Renames run without a pause for these 300 ms, so the kill may fall inside a
                    // request as well as between two.
                    await Task.Delay(300);
                    server.Kill();
                });
                try
                {
                    // The loop has no end of its own: it stops when the connection breaks and a
                    // rename throws HttpRequestException.
                    for (int i = 1; ; i++)
                        await RenameAsync(player, i);
                }
                catch (HttpRequestException) { }
                // This also rethrows whatever went wrong in Kill.
                await killer;
                await server.WaitForExitAsync();
            }
            using (Process server = Start(folder, out string address))
            {
                using TestClient back = player.OnAnotherDevice(address);
                await back.LoginAsync();
                string name = (await back.DoAsync<ApiTavrinResponseUserInfo>("user/info")).name;
                // The request that was under way may have been stored although its answer was
                // lost. If n41 was answered last, both n41 and n42 are right, but n40 would be a
                // loss.
                Assert.Contains(name, new[] { $"n{LastName}", $"n{LastName + 1}" });
                ApiTavrinResponseItemItemList money = await back.DoAsync<ApiTavrinResponseItemItemList>(
                    "item/itemList",
                    new ApiTavrinRequestItemItemList { category = 6, subCategory = "602" }
                );
                // One kit at 400 leaves 600 of the 1000 coins.
                Assert.Equal(1000 - bought * Price, money.itemList.Single().quantity);
                server.Kill();
                await server.WaitForExitAsync();
            }
            player.Dispose();
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private int LastName { get; set; }

    private async Task RenameAsync(TestClient player, int number)
    {
        await player.DoAsync<ApiTavrinResponseUserUpdateUserName>(
            "user/updateUserName",
            new ApiTavrinRequestUserUpdateUserName { name = $"n{number}" }
        );
        // Reached only after the answer, so LastName is at most one behind what the server has
        // stored.
        LastName = number;
    }

    private static ApiTavrinRequestShopBuyContents Purchase =>
        new()
        {
            templateContentsId = Kit,
            category = 6,
            quantity = 1,
        };

    private static Process Start(string folder, out string address)
    {
        ProcessStartInfo start = new("dotnet") { RedirectStandardOutput = true };
        foreach (
            string argument in new[]
            {
                Path.Combine(AppContext.BaseDirectory, "Tavrin.Server.dll"),
                "--listen",
                "127.0.0.1:0",
                "--data",
                folder,
                "--content",
                TestServer.Content,
            }
        )
            start.ArgumentList.Add(argument);
        Process server = Process.Start(start)!;
        // Port 0 lets the system choose a free port, so the address is known only from the first
        // line the server prints, as its last word. Reading that line also waits for the server to
        // get that far.
        address = server.StandardOutput.ReadLine()!.Split(' ')[^1];
        return server;
    }
}
