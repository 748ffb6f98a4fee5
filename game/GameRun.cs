using System.Collections;
using System.Data.Common;
using Microsoft.Data.Sqlite;
using Tavrin.Client;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Game.Showing;
using Tavrin.Server;

namespace Tavrin.Game;

/// <summary>One process: the engine, the local server beside it, and the client.</summary>
public sealed class GameRun : IDisposable
{
    private const string ICON = "icon/wheel";
    private const int DISK_FULL = 13; // SQLite's number
    private readonly GameOptions m_options;
    private readonly string m_temporary = Path.Combine(Path.GetTempPath(), "tavrin-run-" + Guid.NewGuid().ToString("N"));
    private readonly PlayerFolder m_data;
    private readonly TimeSource m_time;
    private readonly App m_app;
    private Task<GameServer>? m_server;

    /// <param name="options">The command line.</param>
    /// <param name="beginning">When a headless run begins; null = always on the same day.</param>
    public GameRun(GameOptions options, DateTimeOffset? beginning = null)
    {
        m_options = options;
        bool shows = options.Open.Length > 0 || (options.Race is not null && !options.IsBench);
        m_data = new PlayerFolder(
            options.Data.Length > 0 ? options.Data
                : options.IsHeadless || options.IsBench ? Path.Combine(m_temporary, "data")
                : AppOptions.PlayerFolder,
            isShared: shows,
            link: options.IsHeadless || options.IsBench || options.Server.Length > 0 ? null : options.Link
        );
        m_time = options.IsHeadless ? new SteppedTime(beginning) : new SystemTime();
        // The server starts on other threads while the window opens.
        if (options.Server.Length == 0 && !shows)
            m_server = Task.Run(StartServer);
        try
        {
            m_app = new App(
                new AppOptions
                {
                    Title = "Tavrin",
                    Width = options.Width,
                    Height = options.Height,
                    HasGivenSize = options.HasGivenSize,
                    IsHeadless = options.IsHeadless,
                    IsMuted = options.IsMuted,
                    Seed = options.Seed != 0 ? options.Seed : new Random().Next(),
                    Link = options.Link,
                    HasNoDrawing = options.Race?.StartsWith("measure", StringComparison.Ordinal) ?? false,
                    DataFolder = Path.Combine(m_data.Path, "client"),
                    TemporaryFolder = Path.Combine(m_data.Path, "cache"),
                    Clock = m_time,
                }
            );
            if (options.Record.Length > 0)
                m_app.Sound.Record(options.Record);
            ContentFolder.Mount(m_app);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EndServer();
            RemoveFiles();
            throw new CannotStartException($"The player's files can't be written: {e.Message}");
        }
        catch
        {
            m_app?.Dispose();
            EndServer();
            RemoveFiles();
            throw;
        }
        App.AddComponentAssembly(typeof(ClientStart).Assembly);
        if (!options.IsHeadless)
            m_app.Window.SetIcon(m_app.Assets.TryLoad<Sprite>(ICON));
        if (options.IsHeadless || shows)
            return;
        m_app.Routines.Start(ContentFolder.MountNews(m_app));
        ClientStart.Prepare(m_app);
    }

    /// <summary>The whole game, by a player or by a script.</summary>
    public int Play()
    {
        Begin();
        return m_options.Script.Length > 0 ? ScriptRunner.Run(m_app, m_options.Script) : m_app.Run();
    }

    /// <summary>The whole game, by a player who touches whatever he sees. Answers when he left it.</summary>
    public DateTimeOffset Play(Wanderer wanderer)
    {
        Begin();
        wanderer.Play(m_app);
        return m_time.Now;
    }

    /// <summary>Scripts may prepare with it what they play; players don't meet it unless they ask.</summary>
    private bool HasDebugLauncher => m_options.IsDebug || m_options.IsHeadless;

    private void Begin()
    {
        GameServer? own = m_server?.GetAwaiter().GetResult();
        ClientStart.Run(
            m_app,
            new ClientOptions(own?.Address ?? m_options.Server, HasDebugLauncher, own is null ? null : own.ReopenLastAccount)
        );
        if (HasDebugLauncher)
            RaceMenu.Register(m_app);
        if (!m_options.IsHeadless)
            m_app.Routines.Start(AnswerCalls());
    }

    /// <summary>Who starts the game once more, by its icon or by a friend's link, gets this one.</summary>
    private IEnumerator AnswerCalls()
    {
        const float SECONDS = 0.2f;
        for (; ; )
        {
            yield return new WaitRealSeconds(SECONDS);
            if (m_data.TakeCall() is not { } link)
                continue;
            m_app.Window.ComeToFront();
            if (GameOptions.IsLink(link))
                ClientStart.Open(link);
        }
    }

    /// <summary>One scene, widget or model by itself.</summary>
    public int ShowOne() => new Viewer(m_app, m_options).Run();

    /// <summary>Measures how a race is built, in a window and with everything that belongs to the game.</summary>
    public int BenchRace()
    {
        ClientStart.Run(m_app, new ClientOptions(m_server!.GetAwaiter().GetResult().Address));
        return new Benching.RaceBench(m_app, m_options).Run();
    }

    /// <summary>One race by itself.</summary>
    public int ShowRace() => new RaceRun(m_app, m_options).Run();

    /// <summary>A full disk, or files that belong to somebody else, end the start with a sentence.</summary>
    private async Task<GameServer> StartServer()
    {
        try
        {
            return await GameServer.StartAsync(
                new ServerOptions
                {
                    Data = Path.Combine(m_data.Path, "server"),
                    PlayersFolder = m_data.Path,
                    Content = ContentFolder.Server,
                    Clock = m_time,
                    Seed = (ulong)m_options.Seed,
                }
            );
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or DbException)
        {
            throw new CannotStartException(
                e is SqliteException { SqliteErrorCode: DISK_FULL }
                    ? "The disk is full. Make some room on it and start Tavrin again."
                    : $"The game's own server can't start: {e.Message}"
            );
        }
    }

    public void Dispose()
    {
        m_app.Dispose();
        EndServer();
        RemoveFiles();
    }

    /// <summary>Also one that is still starting: it would write on in files that are already free for the next game.</summary>
    private void EndServer()
    {
        if (m_server is not { } server)
            return;
        // Away from the main thread, whose frames have ended: nothing resumes there any more.
        Task.Run(async () =>
            {
                // A start that failed is told to who waits for the server, in Begin.
                await ((Task)server).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
                if (server.IsCompletedSuccessfully)
                    await (await server).DisposeAsync();
            })
            .GetAwaiter()
            .GetResult();
    }

    private void RemoveFiles()
    {
        m_data.Dispose();
        if (Directory.Exists(m_temporary))
            Directory.Delete(m_temporary, recursive: true);
    }
}
