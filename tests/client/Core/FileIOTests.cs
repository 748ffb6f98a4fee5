/*
 * Exercises file storage in the temporary folders that the base class makes for each test: text
 * and objects, moving, packing and damaged content. Failures come back as results or empty values,
 * and exceptions go to a reporter. Several tests count the files in a folder afterwards, which
 * shows that no half-written helper file stays behind.
 */
namespace Tavrin.Tests.Client.Core;

public class FileIOTests : ClientTest
{
    private readonly List<Exception> m_reported = [];

    /// <summary>
    /// The base constructor has already initialized FileIO at this point, so the reporter is set on
    /// the initialized state.
    /// </summary>
    public FileIOTests() => FileIO.SetSendExceptionLog(m_reported.Add);

    [Fact]
    public void What_is_written_is_read_again()
    {
        Assert.True(FileIO.WriteFileString("settings", "Jory é").IsSucceeded());
        Assert.Equal("Jory é", FileIO.ReadFileString("settings"));
        // The raw file must not show the text, since named files are stored encrypted.
        Assert.DoesNotContain("Jory", File.ReadAllText(FileIO.CreateFilePath("settings")));

        string deep = FileIO.CreateTempPath("a/b/c");
        Assert.True(Finish(FileIO.WriteFileObjectPathAsync(deep, new Tavrin.Protocol.Records.SimpleItem { itemId = 7 })));
        Assert.Contains("\"itemId\":7", FileIO.ReadFileStringPath(deep));
        Assert.Equal("Jory é", Finish(FileIO.ReadFileStringAsync("settings")!));
        // For a missing file the asynchronous read gives no task at all, hence the null check
        // without Finish, while the string read gives an empty text.
        Assert.Null(FileIO.ReadFileAsync("nothing"));
        Assert.Equal("", FileIO.ReadFileString("nothing"));
    }

    [Fact]
    public void A_failed_write_keeps_the_old_content()
    {
        FileIO.WriteFileString("settings", "old");
        // Empty content is refused as a failure and reported once, and the earlier text stays.
        Assert.True(FileIO.WriteFile("settings", []).IsFailed());
        Assert.Equal("old", FileIO.ReadFileString("settings"));
        Assert.Single(m_reported);

        // A directory of the same name blocks the write at its target. The two entries counted
        // below are the settings file and this directory.
        Directory.CreateDirectory(FileIO.CreateFilePath("folder"));
        Assert.True(FileIO.WriteFileString("folder", "text").IsFailed());
        Assert.Equal(2, Directory.GetFileSystemEntries(FileIO.PERSISTENT_DATA_PATH).Length);
    }

    [Fact]
    public void A_damaged_file_reads_as_none()
    {
        File.WriteAllText(FileIO.CreateFilePath("damaged"), "no cipher text, and of a wrong length");
        Assert.Null(FileIO.ReadFile("damaged").data);
    }

    [Fact]
    public void Moving_replaces_and_unpacking_is_whole_or_not_at_all()
    {
        string source = FileIO.CreateTempPath("new"),
            target = FileIO.CreateFilePath("x/target");
        FileIO.WriteFileStringPath(target, "old");
        // Nothing has been written at the source yet, so the move fails and must leave the target
        // alone.
        Assert.True(FileIO.MoveFilePath(source, target).IsFailed());
        FileIO.WriteFileStringPath(source, "new");
        Assert.True(FileIO.MoveFilePath(source, target).IsSucceeded());
        Assert.Equal("new", FileIO.ReadFileStringPath(target));
        Assert.Single(Directory.GetFiles(Path.GetDirectoryName(target)!));

        string plain = FileIO.CreateTempPath("plain");
        File.WriteAllBytes(plain, new byte[5000]);
        Assert.True(FileIO.ZipFilePath(plain, source).IsSucceeded());
        Assert.InRange(new FileInfo(source).Length, 10, 100);
        // Taken before the packed file is overwritten. Cutting the last 12 bytes and putting three
        // others in front spoils both its end and its beginning.
        byte[] half = File.ReadAllBytes(source)[..^12];
        Assert.True(FileIO.UnzipFilePath(source, target).IsSucceeded());
        Assert.Equal(5000, new FileInfo(target).Length);
        File.WriteAllBytes(source, [1, 2, 3, .. half]);
        Assert.True(FileIO.UnzipFilePath(source, target).IsFailed());
        // 5000 is the size from the good unpacking, so the failed one replaced nothing.
        Assert.Equal(5000, new FileInfo(target).Length);
        Assert.Single(Directory.GetFiles(Path.GetDirectoryName(target)!));
    }
}
