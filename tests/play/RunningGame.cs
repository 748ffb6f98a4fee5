using Tavrin.Client;
using Tavrin.Engine;
using Tavrin.Game;
using Tavrin.Protocol;
using Tavrin.Protocol.Master;
using Tavrin.Server;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Play;

/// <summary>The whole game with its local server and the built content, up to the title, with master data and bundles at hand.</summary>
public sealed partial class RunningGame : IDisposable
{
    /// <summary>Master data as an earlier game of this process left it: later ones find it on their device, as at a player's second start.</summary>
    private static readonly Dictionary<string, byte[]> s_tables = [];

    private readonly List<WeakReference> m_screens = [];
    private readonly string m_folder;
    private readonly bool m_keeps;
    private readonly ServerOptions m_options;
    private GameServer m_server;

    public App App { get; }

    /// <summary>The player's, and the server's.</summary>
    public SteppedTime Time { get; }
    public SceneObject Scene => SceneStock.GetActiveSceneObject()!;

    /// <summary>Pixels of one unit of the canvas, which is 1080 wide.</summary>
    public float Unit => Math.Min(App.Window.Width / 1080f, App.Window.Height / 1920f);

    public RunningGame()
        : this(draws: false) { }

    /// <param name="draws">Whether there are pictures.</param>
    /// <param name="width">Of the window, in pixels.</param>
    /// <param name="height">Of the window, in pixels.</param>
    /// <param name="link">Which opened the game.</param>
    /// <param name="folder">Of a player who comes back: it stays when the game ends. Else it is a new world.</param>
    /// <param name="beginning">When it begins; null = always on the same day.</param>
    internal RunningGame(
        bool draws,
        int width = 900,
        int height = 700,
        string link = "",
        string folder = "",
        DateTimeOffset? beginning = null
    )
    {
        m_keeps = folder.Length > 0;
        m_folder = m_keeps ? folder : Directory.CreateTempSubdirectory("tavrin-running-").FullName;
        Time = new SteppedTime(beginning);
        m_options = new ServerOptions
        {
            Data = m_folder + "/server",
            Content = ContentFolder.Server,
            Clock = Time,
            Seed = 1,
        };
        m_server = Await(() => GameServer.StartAsync(m_options));
        DataAsset.ReleaseAll();
        App = new App(
            new AppOptions
            {
                IsHeadless = true,
                HasNoDrawing = !draws,
                IsMuted = true,
                Clock = Time,
                Width = width,
                Height = height,
                Link = link,
                DataFolder = m_folder + "/client",
                TemporaryFolder = m_folder + "/temporary",
            }
        );
        FileIO.Initialize();
        foreach ((string name, byte[] content) in s_tables)
            File.WriteAllBytes(FileIO.CreateFilePath(name), content);
        ContentFolder.Mount(App);
        // As in the player's own game: each start has another address, and the account must be found at all of them.
        ClientStart.Run(App, new ClientOptions(m_server.Address, FindLostAccount: m_keeps ? m_server.ReopenLastAccount : null));
        FramesUntil(() => SceneStock.Contains(SceneID.Title) && !SceneStock.IsLoadingScene && !SceneStock.IsClosingScene);
        MasterDataCache cache = DataAsset.Get<MasterDataCache>();
        cache.Synchronize();
        FramesUntil(() =>
        {
            cache.Update();
            return cache.IsSychronized() || cache.HasFailed;
        });
        Assert.True(cache.IsSychronized());
        Routine catalogue = App.Routines.Start(DataAsset.Get<AssetBundleCache>().DownloadLatestAssetBundleInfo());
        FramesUntil(() => catalogue.IsOver);
        SceneStock.OnInitializeEnd.AddListener(screen => m_screens.Add(new WeakReference(screen)));
    }

    /// <summary>Screens that have closed, but that something keeps in memory.</summary>
    internal List<SceneID> LeftBehind()
    {
        GC.Collect();
        return
        [
            .. m_screens
                .Select(static one => one.Target)
                .OfType<SceneObject>()
                .Where(static one => one.IsDestroyed)
                .Select(static one => one.SceneID),
        ];
    }

    /// <summary>The player that is logged in gains experience, as from many races.</summary>
    internal void Teach(int experience) => OnServer(request => request.Service<Experience>().Add(experience));

    /// <summary>As if the player had won on every stage of these maps.</summary>
    internal void ClearMaps(params int[] maps) =>
        OnServer(request =>
        {
            WorldProgress progress = request.Service<WorldProgress>();
            foreach (WorldMap map in maps.Select(map => m_server.World.Map(map)!))
            {
                MapDocument standing = progress.Map(map);
                standing.Cleared = true;
                request.Store.Save(standing);
                foreach (StageDocument stage in map.Stages.Select(stage => progress.Stage(stage.raceWorldStageId)))
                {
                    (stage.Won, stage.Raced) = ([1], true);
                    request.Store.Save(stage);
                }
            }
        });

    /// <summary>As if the player had won once on each of these stages.</summary>
    internal void WinStages(params int[] stages) =>
        OnServer(request =>
        {
            foreach (int stage in stages)
                request.Store.Save(
                    new StageDocument
                    {
                        Owner = request.UserId,
                        Id = stage,
                        Won = [1],
                        Raced = true,
                    }
                );
        });

    /// <summary>Changes what the server keeps of the player that is logged in.</summary>
    internal void OnServer(Action<Request> change)
    {
        uint player = AccountRecord.Load().ID;
        Await(() =>
            m_server.WithStoreAsync(store =>
            {
                change(new Request(m_server, store, player));
                return true;
            })
        );
    }

    /// <summary>The player that is logged in gets things, as from the shop.</summary>
    internal void Give(params (int item_id, int quantity)[] items)
    {
        OnServer(request =>
        {
            foreach ((int item_id, int quantity) in items)
                if (quantity < 0)
                    request.Ledger.Pay(item_id, -quantity);
                else
                    request.Ledger.Give(item_id, quantity);
        });
        UserDataHolder.SetDirtyAll();
    }

    /// <summary>Which commands the server refuses, by their paths; none ends it.</summary>
    internal void Refuse(Func<string, bool>? which) => m_server.Frame.Refuses = which;

    /// <summary>The server ends, or comes back with its data where it was.</summary>
    internal void SwitchServer(bool is_on)
    {
        if (is_on)
            m_server = Await(() => GameServer.StartAsync(m_options with { Listen = m_server.Address }));
        else
            Stop(m_server);
    }

    /// <summary>All sounds from the first call on.</summary>
    internal SoundRecording Listen()
    {
        if (App.Sound.Recording is null)
            App.Sound.Record(m_folder + "/sound");
        return App.Sound.Recording!;
    }

    public void FramesUntil(Func<bool> condition, int most = 20000)
    {
        for (int i = 0; i < most && !condition(); i++)
            App.RunFrame();
        Assert.True(condition());
    }

    /// <summary>Waits for a server on the game's thread: its work goes on at others, else it would wait for this one.</summary>
    internal static T Await<T>(Func<Task<T>> work) => Task.Run(work).GetAwaiter().GetResult();

    internal static void Stop(GameServer server) =>
        Await(async () =>
        {
            await server.DisposeAsync();
            return true;
        });

    private static void KeepTables()
    {
        if (s_tables.Count > 0 || !FileIO.IsExistFile(MasterDataCache.CACHE_FILE_NAME))
            return;
        foreach (string name in MasterTables.All.Select(table => table.DeviceFile).Append(MasterDataCache.CACHE_FILE_NAME))
            if (FileIO.IsExistFile(name))
                s_tables[name] = File.ReadAllBytes(FileIO.CreateFilePath(name));
    }

    public void Dispose()
    {
        KeepTables();
        App.Dispose();
        DataAsset.ReleaseAll();
        Stop(m_server);
        if (!m_keeps)
            Directory.Delete(m_folder, true);
    }
}
