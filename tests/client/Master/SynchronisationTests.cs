/*
 * Runs the cache of master data against a server that is only a list in memory. Offer adds a table
 * to that list, and Answer, set as MasterDataCall.Send, replies from it and notes each request in
 * m_calls, which the tests compare as text. Synchronise brings the game up to the list. Restart
 * replaces the app and its cache but keeps m_folder, so what is there afterwards was read from the
 * device.
 */
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Client.Master;

/// <summary>A server with a list of tables, and a game that follows it.</summary>
public sealed class SynchronisationTests : IDisposable
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("tavrin-master-").FullName;
    private readonly List<(VersionInfo Version, string Type, string Rows)> m_server = [];
    private readonly List<string> m_calls = [];
    private App m_app;
    private MasterDataCache m_cache = null!;

    public SynchronisationTests()
    {
        // Send is static and has to be replaced before the app starts, so that requests come here.
        MasterDataCall.Send = Answer;
        m_app = Start();
    }

    /// <summary>
    /// The app is disposed before its folder is deleted, since it keeps its files there.
    /// </summary>
    public void Dispose()
    {
        DataAsset.ReleaseAll();
        m_app.Dispose();
        Directory.Delete(m_folder, true);
    }

    [Fact]
    public void Fetches_what_differs_and_starts_from_the_device_next_time()
    {
        Offer(1, 5, "AttributeMaster", """[{"attributeId":7}]""");
        Offer(2, 1, "ItemMaster", """[{"itemId":30},{"itemId":10},{"itemId":20}]""", url: "http://elsewhere");
        Offer(3, 1, "StyleMaster", """[{"styleId":1}]""");
        Offer(4, 1, "ButtonMaster", """[{"buttonId":1,"childrenButtonIdList":[2]}]""");
        Offer(5, 1, "ItemMaster", """[{"itemId":40}]""");
        Synchronise();
        // The versions come first. A table with an address of its own is fetched from there by
        // itself, while the others share calls.
        Assert.Equal(["version", "master 2 from http://elsewhere", "master 1,3,4", "master 5"], m_calls);
        // Tables 2 and 5 have the same type and are joined into one list, sorted by id although
        // the rows came as 30, 10, 20. The missing 25 lies between two rows and must give null,
        // not a neighbour.
        Assert.Equal([10, 20, 30, 40], m_cache.Item.Rows.Select(row => row.itemId));
        Assert.Equal(20, m_cache.Item.GetItemData(20)!.itemId);
        Assert.Null(m_cache.Item.GetItemData(25));

        Restart();
        // Checked before anything is synchronised, so the row can only come from the device.
        Assert.Equal(40, m_cache.Item.GetItemData(40)!.itemId);
        Synchronise();
        Assert.Equal(["version"], m_calls);

        // Table 5 leaves the server and table 1 gets a new version. Only table 1 is fetched, but
        // item 40 must vanish as well, though no call mentions it.
        m_server.RemoveAll(table => table.Version.id == 5);
        m_server[0].Version.version++;
        m_calls.Clear();
        Synchronise();
        Assert.Equal(["version", "master 1"], m_calls);
        Assert.Null(m_cache.Item.GetItemData(40));
    }

    [Fact]
    public void Fetches_a_table_again_whose_file_is_damaged()
    {
        Offer(1, 1, "AttributeMaster", """[{"attributeId":7}]""");
        Offer(2, 1, "StyleMaster", """[{"styleId":1}]""");
        Synchronise();
        // The versions on the device still match those of the server, so only the unreadable file
        // itself can tell that table 2 is needed again.
        File.WriteAllText(Path.Combine(m_folder, m_cache.MasterDataStyle.LOCAL_CACHE_PATH), "nonsense");

        Restart();
        Synchronise();
        Assert.Equal(["version", "master 2"], m_calls);
        Assert.NotNull(m_cache.MasterDataStyle.GetData(1));
    }

    [Theory]
    [InlineData("[]")]
    [InlineData("[{")]
    [InlineData("")]
    public void Gives_up_on_a_table_that_cannot_be_used_and_can_try_again(string rows)
    {
        Offer(1, 1, "AttributeMaster", rows);
        // Calls the cache directly, because Synchronise would demand success. The three texts are
        // an empty list, one that is cut off and no JSON at all, and each must end in failure
        // instead of endless waiting.
        m_cache.Synchronize();
        Frames(30);
        Assert.True(m_cache.HasFailed);
        Assert.False(m_cache.IsSychronized());

        m_server.Clear();
        Offer(1, 2, "AttributeMaster", """[{"attributeId":7}]""");
        Synchronise();
        Assert.NotNull(m_cache.MasterDataAttribute.GetData(7));
    }

    [Fact]
    public void Finds_texts_whatever_their_order()
    {
        // "_" stands between capitals and small letters, and elsewhere where a language decides.
        string[] ids = ["TEXT_ID_A_1", "TEXT_ID_Ab", "TEXT_ID_A1", "TEXT_ID_A", "TEXT_ID_AB"];
        // By character code the order is A, A1, AB, A_1, Ab. A list sorted by one rule and
        // searched by another would miss some of these names.
        Offer(1, 1, "TextMaster", $"[{string.Join(',', ids.Select(id => $$"""{"id":"{{id}}","text":"{{id}}!"}"""))}]");
        Synchronise();
        Assert.All(ids, id => Assert.Equal(id + "!", m_cache.Text.GetText(id)));
        // A name without a text comes back as it is.
        Assert.Equal("TEXT_ID_B", m_cache.Text.GetText("TEXT_ID_B"));
    }

    private void Offer(int id, int version, string type, string rows, string url = "") =>
        m_server.Add(
            (
                new VersionInfo
                {
                    id = id,
                    version = version,
                    url = url,
                },
                type,
                rows
            )
        );

    /// <summary>
    /// Answers at once: the call has already succeeded when it is returned, so no network is
    /// involved.
    /// </summary>
    private MasterDataCall Answer(Command command, ApiTavrinRequest? request, string download_url)
    {
        var call = new MasterDataCall();
        if (request is not ApiTavrinRequestParameterMaster wanted)
        {
            m_calls.Add("version");
            // Hands out copies of the versions. With the server's own objects, raising a version
            // in a test would change what the game holds too, and no difference would be found.
            call.Succeed(
                new ApiTavrinResponseParameterVersion
                {
                    version =
                    [
                        .. m_server
                            .Select(table => table.Version)
                            .Select(v => new VersionInfo
                            {
                                id = v.id,
                                version = v.version,
                                url = v.url,
                            }),
                    ],
                }
            );
            return call;
        }
        // With an address of its own a table is asked for through versionIdList, which must be a
        // single number here, or parsing throws. Otherwise idList names one or more tables.
        int[] ids = download_url == "" ? [.. wanted.idList] : [int.Parse(wanted.versionIdList)];
        m_calls.Add($"master {string.Join(',', ids)}{(download_url == "" ? "" : " from " + download_url)}");
        call.Succeed(
            new ApiTavrinResponseParameterMaster
            {
                masterList =
                [
                    .. m_server
                        .Where(table => ids.Contains(table.Version.id))
                        .Select(table => new Protocol.Records.Master
                        {
                            id = table.Version.id,
                            type = table.Type,
                            response = table.Rows,
                        }),
                ],
            }
        );
        return call;
    }

    /// <summary>
    /// Both folders are m_folder, so a later app finds the files of the former one. The cache is
    /// fetched anew each time, because a release drops the old one.
    /// </summary>
    private App Start()
    {
        var app = new App(
            new AppOptions
            {
                IsHeadless = true,
                HasNoDrawing = true,
                IsMuted = true,
                DataFolder = m_folder,
                TemporaryFolder = m_folder,
            }
        );
        App.AddComponentAssembly(typeof(MasterDataCache).Assembly);
        app.Start();
        m_cache = DataAsset.Get<MasterDataCache>();
        return app;
    }

    /// <summary>
    /// The old cache is released and the old app disposed before the new one starts, and the calls
    /// are cleared so that only later ones are compared. The versions' task may be null, which the
    /// pattern in the check also rejects.
    /// </summary>
    private void Restart()
    {
        DataAsset.ReleaseAll();
        m_app.Dispose();
        m_calls.Clear();
        m_app = Start();
        Task<bool>? versions = m_cache.LoadLocalCacheVersion();
        Task<bool> tables = m_cache.LoadLocalCache();
        Frames(10);
        Assert.True(versions is { IsCompletedSuccessfully: true } && tables.IsCompletedSuccessfully);
    }

    /// <summary>Until the tables are here and the list of versions is written, a second later.</summary>
    private void Synchronise()
    {
        m_cache.Synchronize();
        Frames(120);
        Assert.True(m_cache.IsSychronized());
    }

    /// <summary>
    /// The cache's Update is called by hand after each frame, which lets its work go on.
    /// </summary>
    private void Frames(int count)
    {
        for (int i = 0; i < count; i++)
        {
            m_app.RunFrame();
            m_cache.Update();
        }
    }
}
