/*
 * Stores the game's files enciphered: methods taking a name add the data folder and call their
 * path forms, which end in ReadFilePath or WriteFilePath, where Cryptography is applied. Text and
 * object forms only convert to and from bytes on the way. WriteFilePath, DeleteFilePath,
 * MoveFilePath and the gzip conversions do their work inside Attempt, which turns an exception
 * into Failure and hands it to the sink. Zipping and unzipping copy raw bytes, so an enciphered
 * file stays enciphered inside its package. Initialize must run before any method that takes a
 * name, because the folders are static state read at each call.
 */
using System.IO.Compression;
using System.Text;
using Tavrin.Protocol;

namespace Tavrin.Client.Core;

/// <summary>
/// Reads and writes every local file of the game, enciphered. Failures never throw: they answer Failure, an empty result or an
/// empty text, and go to the exception sink. A target holds its old content or its new one, never a part.
/// </summary>
public static class FileIO
{
    public enum Result
    {
        Success = 0,
        Failure = 1,
    }

    /// <summary>
    /// Called on whichever thread the failure happens, so for the Async methods on a pool thread.
    /// While it is null, failures are dropped silently.
    /// </summary>
    private static Action<Exception>? s_send_exception_log;

    public static string PERSISTENT_DATA_PATH { get; private set; } = "";

    public static string TEMPORARY_CACHE_PATH { get; private set; } = "";

    [BeforeFirstScene]
    public static void Initialize()
    {
        PERSISTENT_DATA_PATH = App.Current.Files.DataFolder;
        TEMPORARY_CACHE_PATH = App.Current.Files.TemporaryFolder;
    }

    public static void SetSendExceptionLog(Action<Exception> sink) => s_send_exception_log = sink;

    public static void SendExceptionLog(Exception exception) => s_send_exception_log?.Invoke(exception);

    public static string CreateFilePath(string name) => $"{PERSISTENT_DATA_PATH}/{name}";

    public static string CreateTempPath(string name) => $"{TEMPORARY_CACHE_PATH}/{name}";

    public static bool IsSucceeded(this Result result) => result == Result.Success;

    public static bool IsFailed(this Result result) => result != Result.Success;

    public static bool IsExistFile(string name) => File.Exists(CreateFilePath(name));

    public static bool IsExistFilePath(string path) => File.Exists(path);

    public static Cryptography.Result ReadFile(string name) => ReadFilePath(CreateFilePath(name));

    /// <summary>Without data when the file is missing, unreadable or damaged.</summary>
    public static Cryptography.Result ReadFilePath(string path)
    {
        // A file deleted between the check and the read raises an IOException and so ends as an
        // empty result too. Exceptions of other kinds pass on to the caller.
        try
        {
            return File.Exists(path) ? Cryptography.Decrypto(File.ReadAllBytes(path)) : default;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            SendExceptionLog(exception);
            return default;
        }
    }

    public static string ReadFileString(string name) => ReadFileStringPath(CreateFilePath(name));

    public static string ReadFileStringPath(string path) => Encoding.UTF8.GetString(ReadFilePath(path).ToArray());

    /// <summary>None when the file does not exist.</summary>
    public static Task<Cryptography.Result>? ReadFileAsync(string name) => IsExistFile(name) ? Task.Run(() => ReadFile(name)) : null;

    /// <summary>None when the file does not exist.</summary>
    public static Task<string>? ReadFileStringAsync(string name) => IsExistFile(name) ? Task.Run(() => ReadFileString(name)) : null;

    public static Result WriteFile(string name, byte[] content) => WriteFilePath(CreateFilePath(name), content);

    /// <summary>Empty content can't be stored.</summary>
    public static Result WriteFilePath(string path, byte[] content) =>
        Attempt(() =>
        {
            Cryptography.Result encrypted = Cryptography.Encrypto(content);
            // Thrown inside Attempt, so the caller gets Failure, the sink gets the message, and
            // the target is not touched.
            if (encrypted.data is null)
                throw new InvalidDataException($"Nothing to store in {Path.GetFileName(path)}");
            Files.WriteAllBytes(path, encrypted.data);
        });

    public static Result WriteFileString(string name, string text) => WriteFileStringPath(CreateFilePath(name), text);

    public static Result WriteFileStringPath(string path, string text) => WriteFilePath(path, Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// The array is enciphered on a pool thread, perhaps after this returned, so the caller must
    /// leave it unchanged until the task ends.
    /// </summary>
    public static Task<bool> WriteFileAsync(string name, byte[] content) => Task.Run(() => WriteFile(name, content).IsSucceeded());

    public static Task<bool> WriteFileStringAsync(string name, string text) => WriteFileStringPathAsync(CreateFilePath(name), text);

    public static Task<bool> WriteFileStringPathAsync(string path, string text) =>
        Task.Run(() => WriteFileStringPath(path, text).IsSucceeded());

    public static Task<bool> WriteFileObjectPathAsync(string path, object value) =>
        Task.Run(() => WriteFilePath(path, Json.WriteBytes(value)).IsSucceeded());

    public static void DeleteFile(string name) => DeleteFilePath(CreateFilePath(name));

    /// <summary>
    /// Attempt's Result is dropped here: a failed deletion shows only in the sink, and a missing
    /// file counts as done.
    /// </summary>
    public static void DeleteFilePath(string path) =>
        Attempt(() =>
        {
            if (File.Exists(path))
                File.Delete(path);
        });

    /// <summary>Unlike the others this one throws when the folder can't be deleted.</summary>
    public static void DeleteFolder(string path)
    {
        if (Directory.Exists(path))
            Directory.Delete(path, true);
    }

    /// <summary>Replaces the target by the source.</summary>
    public static Result MoveFilePath(string source, string target)
    {
        // Checked outside Attempt, so an empty path or a missing source answers Failure without a
        // report to the sink.
        if (string.IsNullOrEmpty(source) || string.IsNullOrEmpty(target) || !File.Exists(source))
            return Result.Failure;
        return Attempt(() =>
        {
            // The target needs a folder part: for a bare file name CreateDirectory gets an empty
            // path and throws, which ends as Failure.
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Move(source, target, true);
        });
    }

    /// <summary>Packs the file as it stands into a gzip file.</summary>
    public static Result ZipFilePath(string source, string target) => Convert(source, target, (plain, packed) =>
        {
            // Disposed when the lambda ends, which writes the last compressed block; Convert moves
            // the file only after that.
            using var packing = new GZipStream(packed, CompressionLevel.Optimal);
            plain.CopyTo(packing);
        });

    /// <summary>Expands a gzip file.</summary>
    public static Result UnzipFilePath(string source, string target) => Convert(source, target, (packed, plain) =>
        {
            using var expanding = new GZipStream(packed, CompressionMode.Decompress);
            expanding.CopyTo(plain);
        });

    /// <summary>Phones list pictures and films only after they were told of the file; a desktop looks for itself.</summary>
    public static void ScanFile(string path, string? mime_type) { }

    private static Result Convert(string source, string target, Action<Stream, Stream> copy) =>
        Attempt(() =>
        {
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            // Lies in the target's folder, so that the final move is a rename and not a copy
            // between drives. The Guid keeps two conversions to the same target from sharing a
            // file.
            string beside = $"{target}.{Guid.NewGuid():N}";
            try
            {
                using (FileStream from = File.OpenRead(source))
                using (FileStream to = File.Create(beside))
                {
                    copy(from, to);
                }
                // Comes after both streams are closed, since an open file can't be moved on every
                // platform. For the same reason source and target may be the same path.
                File.Move(beside, target, true);
            }
            finally
            {
                // After a successful move nothing is left here and Delete does nothing; after a
                // failed copy it removes the partial file, while the target keeps its old content.
                File.Delete(beside);
            }
        });

    private static Result Attempt(Action action)
    {
        try
        {
            action();
            return Result.Success;
        }
        catch (Exception exception)
        {
            SendExceptionLog(exception);
            return Result.Failure;
        }
    }
}
