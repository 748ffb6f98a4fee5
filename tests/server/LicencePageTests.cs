using System.Text.RegularExpressions;

namespace Tavrin.Tests.Server;

public class LicencePageTests
{
    /// <summary>A package that somebody adds is handed out with the game, and its authors want to be named.</summary>
    [Fact]
    public async Task Names_every_package_of_the_game()
    {
        await using TestServer server = await TestServer.StartAsync();
        using HttpClient http = new();
        string page = await http.GetStringAsync($"{server.Server.Address}/web/CopyRight");
        string[] missing =
        [
            .. new[] { "engine", "client", "server" }
                .SelectMany(room => Directory.GetFiles(Path.Combine(TestServer.Content, "..", "..", room), "*.csproj"))
                .SelectMany(project => Regex.Matches(File.ReadAllText(project), "<PackageReference Include=\"([^\"]+)\""))
                .Select(found => found.Groups[1].Value)
                // "Uno.Fonts.Roboto": the longest word is the name.
                .Where(package => !package.Contains("NativeAssets") && !page.Contains(package.Split('.').MaxBy(word => word.Length)!)),
        ];
        Assert.Empty(missing);
    }
}
