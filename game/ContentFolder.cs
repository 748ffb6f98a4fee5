using System.Collections;
using System.IO.Compression;
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Racing;

namespace Tavrin.Game;

/// <summary>What the content builder wrote: beside the program when installed, in the project's build folder otherwise.</summary>
public static class ContentFolder
{
    private static readonly string s_folder = Find();

    /// <summary>Tables and bundles for the local server.</summary>
    public static string Server => s_folder;

    /// <summary>Gives the engine all built-in resources. What lies in a folder answers below that folder's name.</summary>
    public static void Mount(App app)
    {
        foreach (string pack in Packs())
            Mount(app, pack);
        if (!Packs().Any())
            throw new CannotStartException($"The game's content is missing: there is nothing in {s_folder}");
    }

    /// <summary>Music that is finished while the game runs: from then on it can be played.</summary>
    public static IEnumerator MountNews(App app)
    {
        HashSet<string> known = [.. Packs()];
        while (true)
        {
            yield return new WaitRealSeconds(3);
            foreach (string pack in Packs().Where(known.Add))
                Mount(app, pack);
        }
    }

    private static IEnumerable<string> Packs()
    {
        string resources = Path.Combine(s_folder, "resources");
        return Directory.Exists(resources)
            ? Directory.GetFiles(resources, "*.pack", SearchOption.AllDirectories).Order(StringComparer.Ordinal)
            : [];
    }

    private static void Mount(App app, string pack)
    {
        string folder = Path.GetRelativePath(Path.Combine(s_folder, "resources"), Path.GetDirectoryName(pack)!).Replace('\\', '/');
        try
        {
            app.Assets.Mount(AssetPack.Open(pack), folder == "." ? "" : folder);
        }
        catch (Exception e) when (e is IOException or InvalidDataException)
        {
            Log.Error($"{Path.GetFileName(pack)}: {e.Message}");
        }
    }

    /// <summary>Gives the engine what the game otherwise downloads, each bundle below its own name.</summary>
    /// <param name="bundles">None: all that races and machines are made of.</param>
    public static void MountBundles(App app, params string[] bundles)
    {
        RaceCatalogue.Default.ReadCameras(s_folder);
        foreach (string bundle in bundles.Length > 0 ? bundles : ["Section", "Bg", "Parts", "RaceEffect"])
        {
            string file = Path.Combine(s_folder, "bundles", BundleLabel.Of(bundle));
            if (!File.Exists(file))
                continue;
            using var packed = new GZipStream(File.OpenRead(file), CompressionMode.Decompress);
            var bytes = new MemoryStream();
            packed.CopyTo(bytes);
            app.Assets.Mount(AssetPack.Open(bundle, bytes.ToArray()), bundle);
        }
    }

    private static string Find()
    {
        string installed = Path.Combine(AppContext.BaseDirectory, "content");
        if (Directory.Exists(installed))
            return installed;
        for (DirectoryInfo? at = new(AppContext.BaseDirectory); at is not null; at = at.Parent)
            if (File.Exists(Path.Combine(at.FullName, "Tavrin.slnx")))
                return Path.Combine(at.FullName, "build", "content");
        return installed;
    }
}
