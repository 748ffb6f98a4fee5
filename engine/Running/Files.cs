namespace Tavrin.Engine;

/// <summary>The player's folder and the temporary one. A write replaces its target at once or not at all.</summary>
public sealed class Files(string dataFolder, string temporaryFolder)
{
    public string DataFolder { get; } = Directory.CreateDirectory(dataFolder).FullName;
    public string TemporaryFolder { get; } = Directory.CreateDirectory(temporaryFolder).FullName;

    /// <summary>Written beside the target, flushed to the disk, then renamed over it.</summary>
    public static void WriteAllBytes(string path, ReadOnlySpan<byte> bytes) =>
        Write(path, bytes, static (bytes, file) => file.Write(bytes));

    /// <summary>The same for what needn't lie in memory as a whole.</summary>
    public static void Write<T>(string path, T content, Action<T, Stream> write)
        where T : allows ref struct
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        string beside = $"{path}.{Environment.CurrentManagedThreadId}.new";
        try
        {
            using (var file = new FileStream(beside, FileMode.Create, FileAccess.Write, FileShare.None, 1))
            {
                write(content, file);
                file.Flush(flushToDisk: true);
            }
            File.Move(beside, path, overwrite: true);
        }
        catch
        {
            File.Delete(beside);
            throw;
        }
    }
}
