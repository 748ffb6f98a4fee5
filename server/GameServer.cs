using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Server.Cups;
using Tavrin.Server.Missions;
using Tavrin.Server.Pvp;
using Tavrin.Server.Races;
using Tavrin.Server.Shops;
using Tavrin.Server.Stations;
using Tavrin.Server.Teams;
using Tavrin.Server.Web;

namespace Tavrin.Server;

/// <summary>
/// The game server. <see cref="StartAsync"/> gives a running one, in the game's own process or alone; everything it knows
/// is a member here.
/// </summary>
public sealed class GameServer : IAsyncDisposable
{
    private readonly WebApplication m_host;
    private readonly DataFolder m_data;
    private readonly Repair? m_repair;
    private readonly Lazy<MachinePositionRules> m_part_places;
    private readonly Lazy<RivalBook> m_rivals;
    private readonly Lazy<WorldMaps> m_world;
    private readonly Lazy<SeasonPlan> m_seasons;
    private readonly Lazy<PvpRules> m_pvp;
    private readonly Lazy<CupRules> m_cups;
    private readonly Lazy<MissionRules> m_missions;
    private readonly Lazy<DrawRules> m_draws;
    private readonly Lazy<WorldTeams> m_teams;
    private readonly Lazy<WorldStations> m_stations;

    private GameServer(ServerOptions options)
    {
        Options = options;
        Calendar = new Calendar(options.Clock.LocalTimeZone);
        Masters = new Masters(options.Content);
        Levels = new Levels(Economy);
        People = new People(this);
        RaceCatalogue.Default.ReadCameras(options.Content);
        m_part_places = new Lazy<MachinePositionRules>(() =>
            new MachinePositionRules(
                Masters.Rows<ItemPartsParamMaster>(),
                Masters.Rows<MachinePositionProprietyMaster>(),
                Masters.Rows<MachinePositionDependencyMaster>()
            )
        );
        m_rivals = new Lazy<RivalBook>(() => new RivalBook(options.Content));
        m_world = new Lazy<WorldMaps>(() => new WorldMaps(Economy, Masters));
        m_seasons = new Lazy<SeasonPlan>(() => new SeasonPlan(Economy, Calendar));
        m_pvp = new Lazy<PvpRules>(() => new PvpRules(Economy, Calendar));
        m_cups = new Lazy<CupRules>(() => new CupRules(Economy));
        m_missions = new Lazy<MissionRules>(() => new MissionRules(Economy));
        m_draws = new Lazy<DrawRules>(() => new DrawRules(Economy));
        m_teams = new Lazy<WorldTeams>(() => new WorldTeams(this));
        m_stations = new Lazy<WorldStations>(() => new WorldStations(this));
        m_data = new DataFolder(options.Data, options.Clock);
        try
        {
            Database = m_data.Open(out m_repair);
        }
        catch
        {
            m_data.Dispose();
            throw;
        }
        Groups = MakeGroups();
        Routes = new Routes(Groups);
        Frame = new CommandFrame(this);
        Doorman = new Doorman(options.Clock);
        Tables = new SharedAnswers(options.Clock);
        Consent = new ConsentService(this);
        Farewell = new Farewell(this);
        SeasonRuns = new SeasonRuns(this);
        Upkeep = new Upkeep(this);
        m_host = HttpFront.Build(this);
    }

    public ServerOptions Options { get; }

    /// <summary>Where it answers, such as http://127.0.0.1:41733.</summary>
    public string Address { get; private set; } = "";

    public Calendar Calendar { get; }

    public Economy Economy { get; } = new();

    public Masters Masters { get; }

    public Levels Levels { get; }

    /// <summary>The computer players.</summary>
    public People People { get; }

    /// <summary>Which part may sit where.</summary>
    public MachinePositionRules PartPlaces => m_part_places.Value;

    /// <summary>Made-up racers and how fast they are.</summary>
    public RivalBook Rivals => m_rivals.Value;

    public WorldMaps World => m_world.Value;

    public SeasonPlan Seasons => m_seasons.Value;

    public PvpRules Pvp => m_pvp.Value;

    public CupRules Cups => m_cups.Value;

    public MissionRules Missions => m_missions.Value;

    public DrawRules Draws => m_draws.Value;

    public WorldTeams Teams => m_teams.Value;

    public WorldStations Stations => m_stations.Value;

    /// <summary>One object of every class that answers commands.</summary>
    public IReadOnlyList<CommandGroup> Groups { get; }

    /// <summary>Seed of everything that wasn't made by a player.</summary>
    public ulong WorldSeed { get; private set; }

    internal Database Database { get; }

    /// <summary>The last time that a copy took the place of the data; players are told.</summary>
    internal RepairDocument? Repaired { get; private set; }

    internal Routes Routes { get; }

    internal CommandFrame Frame { get; }

    internal Doorman Doorman { get; }

    internal Searches Searches { get; } = new();

    internal RequestBodies Bodies { get; } = new();

    /// <summary>The game's tables, as clients fetch them.</summary>
    internal SharedAnswers Tables { get; }

    internal ConsentService Consent { get; }
    internal Farewell Farewell { get; }
    internal SeasonRuns SeasonRuns { get; }
    internal Upkeep Upkeep { get; }

    public static async Task<GameServer> StartAsync(ServerOptions options)
    {
        HttpFront.CheckAddress(options.Listen, options.Certificate);
        GameServer server = new(options);
        try
        {
            await server.PrepareAsync();
            server.SeasonRuns.Start();
            server.Upkeep.Start();
            await server.m_host.StartAsync();
        }
        catch
        {
            await server.DisposeAsync();
            throw;
        }
        IServer http = server.m_host.Services.GetRequiredService<IServer>();
        server.Address = http.Features.Get<IServerAddressesFeature>()!.Addresses.First();
        return server;
    }

    internal static IReadOnlyList<CommandGroup> MakeGroups() =>
        [
            .. typeof(GameServer)
                .Assembly.GetTypes()
                .Where(type => type.IsSubclassOf(typeof(CommandGroup)) && !type.IsAbstract)
                .OrderBy(type => type.FullName, StringComparer.Ordinal)
                .Select(type => (CommandGroup)Activator.CreateInstance(type)!),
        ];

    /// <summary>
    /// For the game that this server runs beside, when it can't read its player's credential any more: a new one for who played last.
    /// Never reachable from outside the process.
    /// </summary>
    public (uint UserId, string Password, long ContactId)? ReopenLastAccount() =>
        // The game's thread waits, so nothing may want to go on there.
        Task.Run(() => WithStoreAsync(ReopenLastAccount)).GetAwaiter().GetResult();

    private static (uint, string, long)? ReopenLastAccount(Store store)
    {
        AccountDocument? last = null;
        long at = 0;
        for (long owner = AccountDocument.First, end = AccountDocument.Last(store); owner <= end; owner++)
        {
            if (
                store.Find<AccountDocument>(owner) is { } account
                && store.Find<PlayerDocument>(owner) is { } player
                && player.LastLogin >= at
            )
            {
                last = account;
                at = player.LastLogin;
            }
        }
        if (last is null)
            return null;
        string password = Secrets.New();
        last.PasswordHash = Secrets.Hash(password);
        store.Save(last);
        return ((uint)last.Owner, password, last.ContactId);
    }

    /// <summary>Runs work on the store outside of any command. It may run again, so it changes nothing but the store.</summary>
    internal Task<T> WithStoreAsync<T>(Func<Store, T> work) => Database.RunAsync(0, work);

    /// <summary>Writes a problem down for whoever runs the server. Never give it anything that a player typed or holds.</summary>
    internal void Report(string problem)
    {
        try
        {
            Console.Error.WriteLine($"{Options.Clock.GetUtcNow():u} {problem}");
        }
        catch (Exception full) when (full is IOException or UnauthorizedAccessException)
        {
            // A log may lie on the same full disk as the data. Whoever reports a problem has to go on.
        }
    }

    public Task WaitAsync() => m_host.WaitForShutdownAsync();

    public async ValueTask DisposeAsync()
    {
        await m_host.StopAsync();
        await m_host.DisposeAsync();
        await SeasonRuns.DisposeAsync();
        await Upkeep.DisposeAsync();
        await Database.DisposeAsync();
        m_data.Close();
        m_data.Dispose();
    }

    private async Task PrepareAsync()
    {
        WorldSeed = await WithStoreAsync(store =>
        {
            WorldDocument? world = store.Find<WorldDocument>(0);
            if (world is null)
            {
                ulong seed = Options.Seed != 0 ? Options.Seed : (ulong)Secrets.Nonce();
                store.Save(world = new WorldDocument { Seed = seed });
            }
            if (m_repair is not null)
            {
                store.Save(
                    new RepairDocument
                    {
                        At = m_repair.At,
                        CopyFrom = m_repair.CopyFrom?.ToUnixTimeSeconds() ?? 0,
                        LastUser = AccountDocument.Last(store),
                    }
                );
            }
            Repaired = store.Find<RepairDocument>(0);
            return world.Seed;
        });
        if (m_repair is not null)
            Report(m_repair.ToString());
        foreach (CommandGroup group in Groups)
        {
            group.Server = this;
            group.Start();
        }
    }
}

/// <summary>What the world was made from.</summary>
public sealed class WorldDocument : Document
{
    public ulong Seed { get; set; }
}
