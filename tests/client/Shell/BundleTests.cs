/*
 * Runs the client's bundle cache and stock against a folder that Publish fills with packs and a
 * catalogue. The constructor publishes two bundles, points the client at the folder and goes to
 * the title scene, and a test then calls FetchCatalogue before it expects Load to find anything.
 * From there the tests change the server's files, the device's files or the line between them and
 * check what is loaded, what stays and which error is raised. Memory, device and server are three
 * separate places, so a test that is about one of them first empties or spoils another.
 */
using System.IO.Compression;
using Tavrin.Content;
using Tavrin.Engine;
using Tavrin.Protocol;

namespace Tavrin.Tests.Client.Shell;

/// <summary>Bundles as the content builder writes them, fetched from a folder in place of the asset server.</summary>
public sealed class BundleTests : ShellTest
{
    /// <summary>
    /// The part after xxxxx/ is the name under which the bundle is published.
    /// </summary>
    private const string Icons = "Assets/Data/Bundle/xxxxx/Menu/Icon";
    private static AssetBundleCache m_cache => DataAsset.Get<AssetBundleCache>();
    /// <summary>
    /// A new name for each test, so that no test finds the files of another.
    /// </summary>
    private readonly string m_server = Path.Combine(Path.GetTempPath(), "tavrin-assets-" + Guid.NewGuid().ToString("N"));

    public BundleTests()
    {
        Publish(("Menu/Icon", "Texture/Small/1.txt", "one"), ("Sound", "a.txt", "sound"));
        // The address is set before the client starts, so nothing is asked of any other server.
        DataAsset.Get<HTTPQueueSetting>().m_url_description.resource = "file://" + m_server;
        Start();
        Scene(SceneID.Boot).ChangeScene(SceneID.Title);
        Settle();
    }

    /// <summary>
    /// The updater is added to the resident scene alone; other scenes keep what the base class
    /// gives them.
    /// </summary>
    protected override IEnumerable<ComponentData> ComponentsOf(SceneID id) =>
        id == SceneID.Resident
            ? base.ComponentsOf(id).Append(new ComponentData { Type = nameof(AssetBundleUpdater) })
            : base.ComponentsOf(id);

    public override void Dispose()
    {
        DataAsset.ReleaseAll();
        base.Dispose();
        // The folder goes last, once the client that reads from it has been taken down.
        Directory.Delete(m_server, recursive: true);
    }

    private string FileOf(string name) => Path.Combine(m_server, "Android", "Compressed", name);

    private string OnDevice(string bundle) => FileIO.CreateFilePath("AssetBundle/" + BundleLabel.Of(bundle));

    /// <summary>
    /// Replaces the catalogue with one that knows only the bundles given here. The file of a bundle
    /// that is left out stays in the folder, but nothing refers to it any more.
    /// </summary>
    private void Publish(params (string bundle, string path, string text)[] assets)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(FileOf("x"))!);
        var bundles = new List<Bundle>();
        // Assets with the same bundle name go into one pack.
        foreach (IGrouping<string, (string bundle, string path, string text)> group in assets.GroupBy(asset => asset.bundle))
        {
            var writer = new AssetPackWriter();
            foreach ((_, string path, string text) in group)
                writer.Add(path, new TextAsset(System.Text.Encoding.UTF8.GetBytes(text)));
            byte[] pack = writer.ToArray(),
                packed = Compress(pack);
            string label = BundleLabel.Of(group.Key);
            File.WriteAllBytes(FileOf(label), packed);
            // Hash and checksum are taken from the pack before compression, and both sizes are
            // recorded. A text's length can serve as its size in bytes because the test texts are
            // plain ASCII.
            bundles.Add(
                new Bundle(
                    label,
                    BundleCatalogue.DirectoryOf(group.Key),
                    [.. group.Select(a => new Stored(Place.Bundle, a.bundle, a.path, "text", Hash: "", a.text.Length))],
                    new Packaging.Packed(
                        Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(pack)),
                        AssetPack.Checksum(pack),
                        pack.Length,
                        packed.Length
                    )
                )
            );
        }
        // The catalogue's own files are compressed just like the bundles.
        foreach ((string name, byte[] data) in BundleCatalogue.Files(bundles))
            File.WriteAllBytes(FileOf(name), Compress(data));
    }

    private static byte[] Compress(byte[] data)
    {
        var packed = new MemoryStream();
        // The gzip stream must be closed before the bytes are taken, since it writes its end only
        // then. The memory stream can still be read after that.
        using (var gzip = new GZipStream(packed, CompressionLevel.Fastest))
            gzip.Write(data);
        return packed.ToArray();
    }

    private void FetchCatalogue()
    {
        Routine fetching = App.Routines.Start(m_cache.DownloadLatestAssetBundleInfo());
        FramesUntil(() => fetching.IsOver);
    }

    /// <summary>
    /// Gives null when the asset can't be had, whatever the reason, so tests that care about the
    /// reason look at the exception board.
    /// </summary>
    private string? Load(string file)
    {
        AssetBundleFileRequest<TextAsset> request = Active.LoadFromAssetBundle<TextAsset>(Icons, file)!;
        FramesUntil(() => request.is_completed);
        return request.asset?.Text;
    }

    [Fact]
    public void Assets_are_fetched_kept_and_renewed()
    {
        Assert.Null(Load("Texture/Small/1.txt")); // before the catalogue there is nothing
        FetchCatalogue();
        Assert.Equal("one", Load("Texture/Small/1.txt"));
        Assert.Equal("one", Load("1.txt")); // any folder below
        Assert.Null(Load("2.txt"));
        FramesUntil(() => File.Exists(FileIO.CreateFilePath("AssetBundle/1c767800f55e1844aa958187f8c49847"))); // the record of what is here

        File.Delete(FileOf(BundleLabel.Of("Menu/Icon"))); // not fetched a second time
        // Empties the memory, so that the next load has to come from the device, the server's file
        // being gone.
        Active.ReturnAssetBundleAll();
        Frames(3);
        Assert.Equal("one", Load("1.txt"));

        Publish(("Menu/Icon", "Texture/Small/1.txt", "two"), ("Sound", "a.txt", "sound"));
        FetchCatalogue();
        Active.ReturnAssetBundleAll();
        Frames(3);
        AssetBundleCache.DownloadAllProcedure all = m_cache.GenerateDownloadAllProcedure()!;
        // Two, because the icons have changed and the sound was never fetched so far.
        Assert.Equal(2, all.manifests.Count);
        m_cache.StartDownloadAllProcedure(all);
        FramesUntil(() => m_cache.UpdateDownloadAllProcedure(all)!.IsComplete);
        Assert.Equal(1, all.DownloadedPercentage);
        Assert.Equal("two", Load("1.txt"));

        Assert.True(File.Exists(OnDevice("Sound")));
        Publish(("Menu/Icon", "Texture/Small/1.txt", "two"));
        FetchCatalogue();
        Assert.False(File.Exists(OnDevice("Sound"))); // nobody can ask for it any more
        Assert.Equal("two", Load("1.txt"));
    }

    [Fact]
    public void The_record_of_bundles_is_written_once_nothing_holds_its_file()
    {
        string record = FileIO.CreateFilePath("AssetBundle/1c767800f55e1844aa958187f8c49847");
        // A folder with something in it takes the place of the record, so the file can't be
        // written. Loading must work all the same, and the record must still be written after the
        // folder is gone, which takes a further try.
        Directory.CreateDirectory(record + "/held");
        FetchCatalogue();
        Assert.Equal("one", Load("1.txt"));
        Frames(100);
        Directory.Delete(record, recursive: true);
        FramesUntil(() => File.Exists(record));
    }

    [Fact]
    public void A_bundle_stays_as_long_as_one_of_those_who_waited_for_it()
    {
        FetchCatalogue();
        AssetBundleStock stock = DataAsset.Get<AssetBundleStock>();
        var icons = Key128.Parse(BundleLabel.Of("Menu/Icon"));
        AssetBundleRequest loading = stock.Request(icons, SceneID.Title)!;
        // A second scene asks while the first request is still under way. Each scene then holds
        // the bundle on its own, and it leaves the stock only when the last of them has returned
        // it.
        stock.Request(icons, SceneID.Footer);
        FramesUntil(() => loading.is_completed);
        stock.Return(icons, SceneID.Footer);
        Assert.True(stock.Contains(icons));
        stock.Return(icons, SceneID.Title);
        Assert.False(stock.Contains(icons));

        Frames(3);
        loading = stock.Request(icons, SceneID.Footer)!;
        stock.Return(icons, SceneID.Footer); // gone before it came
        // The request still completes, so whoever waits isn't left hanging, but with no holder
        // left the bundle isn't kept.
        FramesUntil(() => loading.is_completed);
        Assert.False(stock.Contains(icons));
    }

    /// <summary>Pictures of a full screen were missing: a second download took the bundle away from those who read it.</summary>
    [Fact]
    public void What_many_ask_for_while_it_is_on_its_way_comes_once()
    {
        FetchCatalogue();
        var requests = new List<AssetBundleFileRequest<TextAsset>>();
        FramesUntil(() =>
        {
            // One more request in each frame until the first is done, so that they fall into
            // different stages of the download.
            requests.Add(Active.LoadFromAssetBundle<TextAsset>(Icons, "1.txt")!);
            return requests[0].is_completed;
        });
        int downloads = 0;
        // Listening starts only after the first request is done, so a download that is counted
        // here would be a second one.
        m_cache.OnDownloadEnd.AddListener(_ => downloads++);
        FramesUntil(() => requests.TrueForAll(static request => request.is_completed));
        Frames(3);
        Assert.Equal(0, downloads);
        Assert.All(requests, static request => Assert.Equal("one", request.asset?.Text));

        // A list that was seen before has no gaps: what is in memory doesn't wait in line.
        requests = [.. Enumerable.Range(0, 40).Select(_ => Active.LoadFromAssetBundle<TextAsset>(Icons, "1.txt")!)];
        // A single frame has to do for forty requests, which fails if they are served one after
        // another over several frames.
        Frames(1);
        Assert.All(requests, static request => Assert.Equal("one", request.asset?.Text));
    }

    [Fact]
    public void Damaged_file_is_mended()
    {
        FetchCatalogue();
        Assert.Equal("one", Load("1.txt"));
        Active.ReturnAssetBundleAll();
        Frames(3);
        byte[] damaged = File.ReadAllBytes(OnDevice("Menu/Icon"));
        // One bit is turned and the length stays the same, so only a check of the contents can
        // notice it. The bundle must then be fetched again without an error being shown.
        damaged[^1] ^= 1;
        File.WriteAllBytes(OnDevice("Menu/Icon"), damaged);
        Assert.Equal("one", Load("1.txt"));
        Assert.False(ExceptionBoardHolder.HasError);
    }

    [Fact]
    public void File_goes_on_where_the_line_broke()
    {
        // Serves the same files as the folder, under the same names, but over a line that breaks.
        using var line = new BreakingLine(name => File.ReadAllBytes(FileOf(name)));
        DataAsset.Get<HTTPQueueSetting>().m_url_description.resource = line.Address;
        FetchCatalogue();
        Assert.Equal("one", Load("1.txt"));
        // At least five breaks show that the files were long enough to be cut several times. No
        // restarts means that each was continued from the byte it had reached, even after the
        // refusal.
        Assert.InRange(line.Breaks, 5, int.MaxValue);
        Assert.Equal(0, line.Restarts);
        Assert.False(ExceptionBoardHolder.HasError);
    }

    [Theory]
    [InlineData(WebFault.Half)]
    [InlineData(WebFault.Garbled)]
    [InlineData(WebFault.Refused)]
    public void What_came_damaged_or_not_at_all_comes_again(WebFault fault)
    {
        HashSet<string> spoilt = [];
        // Add is true only the first time, so each address fails once and works when it is asked
        // again.
        WebRequest.Faults = address => spoilt.Add(address) ? fault : WebFault.None;
        try
        {
            FetchCatalogue();
            Assert.Equal("one", Load("1.txt"));
            // At least three different addresses were spoilt, so more than the bundle itself had
            // to be repeated.
            Assert.InRange(spoilt.Count, 3, int.MaxValue);
            Assert.False(ExceptionBoardHolder.HasError);
        }
        finally
        {
            // The hook is static and would spoil the requests of later tests.
            WebRequest.Faults = null;
        }
    }

    public static TheoryData<string> Troubles => ["server gone", "damaged on the server", "no room", "forged catalogue"];

    [Theory, MemberData(nameof(Troubles))]
    public void What_can_not_be_had_leads_to_the_title(string trouble)
    {
        if (trouble == "forged catalogue")
        {
            string catalogue = FileOf("15ccfb04e7a54474491d425ea0e4f4c5");
            using var gzip = new GZipStream(File.OpenRead(catalogue), CompressionMode.Decompress);
            string text = new StreamReader(gzip).ReadToEnd();
            // Puts a 1 in front of each checksum, so that 123 becomes 1123. The quotes are escaped
            // because this JSON lies as text within another. A catalogue with such numbers isn't
            // taken, and there is no download to generate.
            File.WriteAllBytes(catalogue, Compress(System.Text.Encoding.UTF8.GetBytes(text.Replace("\\\"crc\\\":", "\\\"crc\\\":1"))));
            FetchCatalogue();
            Assert.Null(m_cache.GenerateDownloadAllProcedure());
            return;
        }
        FetchCatalogue();
        // Leaves the title, so that being there at the end proves that the error led back to it.
        Active.ChangeScene(SceneID.Pitbox);
        Settle();
        string file = FileOf(BundleLabel.Of("Menu/Icon"));
        if (trouble == "server gone")
            File.Delete(file);
        // Still sound gzip, but what it unpacks to isn't the pack that the catalogue describes.
        if (trouble == "damaged on the server")
            File.WriteAllBytes(file, Compress([1, 2, 3]));
        // A folder where the bundle's file should go makes the write fail, which is reported as a
        // local file error and not as a failed download.
        if (trouble == "no room")
            Directory.CreateDirectory(OnDevice("Menu/Icon"));
        AssetBundleFileRequest<TextAsset> request = Active.LoadFromAssetBundle<TextAsset>(Icons, "1.txt")!;
        FramesUntil(() => request.is_completed, 2000); // whoever waits learns of it
        Assert.Null(request.asset);
        Assert.Equal(
            trouble == "no room" ? ExceptionBoard.ExceptionType.LocalFileIOError : ExceptionBoard.ExceptionType.AssetBundleDownloadError,
            ExceptionBoardHolder.CurrentException
        );
        // The title must be reached and the error cleared as well.
        FramesUntil(() => SceneStock.IsActiveScene(SceneID.Title) && !ExceptionBoardHolder.HasError, 2000);
    }
}
