/*
 * Keeps sprites in a temporary folder, one file for each combination of course, size and
 * background flag. Contains, Get and Add turn a Key into a path in the same way, so equal values
 * lead back to the same file. Reads and writes share one cancellation token, and Add makes room
 * before it writes.
 */
using Tavrin.Protocol;

namespace Tavrin.Client.Ui;

/// <summary>Finished course pictures on disk, within a quota.</summary>
public sealed class CourseImageCreatorCache : IDisposable
{
    private const string CACHE_FOLDER_NAME = "4f43b503";
    private const long QUOTA_SIZE = 104857600;

    /// <summary>Raised when courses are drawn differently: what was kept before isn't shown any more.</summary>
    private const int LOOK = 6;
    private readonly CancellationTokenSource m_cancellation_token_src = new();

    public readonly record struct Key(CourseRecord course, int width, int height, bool bg_display)
    {
        internal string FileName
        {
            get
            {
                HashCode128 hash = CourseDataHash.GetHashCode(course);
                // Width takes the upper 32 bits and height the lower ones. Bit 31 marks a picture
                // without background; it is free because a height that isn't negative never
                // reaches it.
                hash.Combine((long)width << 32 | (uint)height | (bg_display ? 0 : 1L << 31));
                hash.Combine(LOOK);
                return hash.ToString();
            }
        }
    }

    private static string Folder => FileIO.CreateTempPath(CACHE_FOLDER_NAME);

    private static string PathOf(Key key) => $"{Folder}/{key.FileName}";

    public bool Contains(Key key) => SpriteFileIO.Exists(PathOf(key));

    public Operation<Sprite?> Get(Key key) => SpriteFileIO.Read(PathOf(key), m_cancellation_token_src.Token);

    public void Add(Key key, Sprite? sprite)
    {
        DeleteOldestFileIfQuotaExceeded();
        SpriteFileIO.Write(PathOf(key), sprite, m_cancellation_token_src.Token);
    }

    public static void ClearCacheAll() => FileIO.DeleteFolder(Folder);

    private static void DeleteOldestFileIfQuotaExceeded()
    {
        if (!Directory.Exists(Folder))
            return;
        FileInfo[] files = [.. new DirectoryInfo(Folder).GetFiles().Where(f => f.Exists)];
        // Lengths are in bytes, and 104857600 of them are 100 MiB. A sum above that means there is
        // at least one file, so MinBy can't give null here. One file goes per call.
        if (files.Sum(f => f.Length) > QUOTA_SIZE)
            FileIO.DeleteFilePath(files.MinBy(f => f.LastAccessTimeUtc)!.FullName);
    }

    public void Dispose() => m_cancellation_token_src.Dispose();
}
