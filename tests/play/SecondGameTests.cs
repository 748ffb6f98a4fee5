/*
 * Checks how a game starts when its data folder is in use or can't be written. Each test gets a
 * new temporary folder, deleted at the end, and starts games on it through GameRun. Most refusals
 * come from the constructor, but a server that can't start is only noticed in Play.
 */
using Tavrin.Engine;
using Tavrin.Game;

namespace Tavrin.Tests.Play;

public sealed class SecondGameTests : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("tavrin-second-game-").FullName;

    public void Dispose() => Directory.Delete(m_folder, true);

    /// <summary>Two games would write one world: the second one says so before it opens anything, and may come when the first has
    /// ended.</summary>
    [Fact]
    public void One_game_at_a_time_has_a_players_files()
    {
        var options = new GameOptions { IsHeadless = true, Data = m_folder };
        using (new GameRun(options))
        {
            // The refused start must leave the current App as it was, so the first game is
            // compared by reference.
            App first = App.Current;
            Assert.Contains("already running", Assert.Throws<CannotStartException>(() => new GameRun(options)).Message);
            Assert.Same(first, App.Current);
        }
        // Succeeds only if disposing the first game has given the folder free.
        new GameRun(options).Dispose();
    }

    /// <summary>Before it has opened a window of its own.</summary>
    [Fact]
    public async Task The_running_game_takes_the_link_that_starts_another_one()
    {
        const string LINK = "tavrin://race?room_no=4321";
        using var running = new PlayerFolder(m_folder, isShared: false);
        // Polls on another thread, because the constructor below occupies this one while it hands
        // over the link. After 20 seconds without a call the result is null and the comparison
        // fails.
        Task<string?> taken = Task.Run(() =>
        {
            string? link = null;
            SpinWait.SpinUntil(() => (link = running.TakeCall()) is not null, TimeSpan.FromSeconds(20));
            return link;
        });
        Assert.Throws<TakenOverException>(() => new GameRun(new GameOptions { Data = m_folder, Link = LINK }));
        Assert.Equal(LINK, await taken);
    }

    /// <summary>The window has gone, but the game still writes its last things.</summary>
    [Fact]
    public void Who_starts_again_at_once_waits_for_the_game_that_ends()
    {
        // Holds the lock file open unshared, as a running game would, and lets go after one
        // second. The constructor has to outlast that second instead of refusing at once.
        var ending = new FileStream(Path.Combine(m_folder, "running.lock"), FileMode.Create, FileAccess.ReadWrite, FileShare.None);
        using var end = new Timer(_ => ending.Dispose(), null, 1000, Timeout.Infinite);
        new GameRun(new GameOptions { IsHeadless = true, Data = m_folder }).Dispose();
    }

    /// <summary>A world that can't be written, as on a full disk, ends the start with a sentence.</summary>
    [Fact]
    public void A_world_that_cannot_be_written_is_said_in_a_sentence()
    {
        var options = new GameOptions { IsHeadless = true, Data = m_folder };
        // A directory with the database's name keeps a file from being opened there.
        Directory.CreateDirectory(Path.Combine(m_folder, "server", "tavrin.db"));
        using var run = new GameRun(options);
        Assert.Contains("server can't start", Assert.Throws<CannotStartException>(() => run.Play()).Message);
    }

    [Fact]
    public void A_home_that_cannot_be_written_is_said_in_a_sentence()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "only there a variable names the place of the player's files");
        const string PLACE = "XDG_DATA_HOME";
        string? before = Environment.GetEnvironmentVariable(PLACE);
        string file = Path.Combine(m_folder, "file");
        File.WriteAllText(file, "");
        // A path below a plain file can't be created, whatever rights the user has.
        Environment.SetEnvironmentVariable(PLACE, Path.Combine(file, "home"));
        try
        {
            Assert.Contains("can't be written", Assert.Throws<CannotStartException>(() => new GameRun(new GameOptions())).Message);
        }
        finally
        {
            // The variable belongs to the whole process, so later tests would inherit the broken
            // path; a null value removes it again.
            Environment.SetEnvironmentVariable(PLACE, before);
        }
    }

    [Fact]
    public void A_file_in_the_place_of_a_folder_is_said_in_a_sentence()
    {
        // The game needs a folder of this name, and the file prevents its creation.
        File.WriteAllText(Path.Combine(m_folder, "client"), "");
        var options = new GameOptions { IsHeadless = true, Data = m_folder };
        Assert.Contains("can't be written", Assert.Throws<CannotStartException>(() => new GameRun(options)).Message);
    }
}
