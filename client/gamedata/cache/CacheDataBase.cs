/*
 * Keeps one object of TData in memory and as JSON in a file of its own. Subclasses give the file
 * name and may move the file out of the temporary folder. Save and Discard go through a
 * LocalFileWriter, which works on another thread, while Load reads in the background and replaces
 * the body when the reading completes.
 */
using System.Text.Json;
using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>A small piece of state that only this device keeps, in a file of its own.</summary>
public abstract class CacheDataBase
{
    public abstract bool IsCached();
    public abstract void Save();
    public abstract bool IsSaving();

    /// <summary>None when there is no file.</summary>
    public abstract Operation<bool>? Load();
    public abstract bool IsLoading();

    /// <summary>Forgets contents and file.</summary>
    public abstract void Discard();
}

public abstract class CacheDataBaseImpl<TData> : CacheDataBase
    where TData : class, new()
{
    private readonly LocalFileWriter m_writer;
    private TData? m_body;
    private Operation<bool>? m_loading;

    /// <summary>
    /// The path is passed as a function because it depends on members of the subclass and on
    /// AccountRecord; the writer asks for it at each save or deletion.
    /// </summary>
    protected CacheDataBaseImpl() => m_writer = new LocalFileWriter(() => FilePath);

    /// <summary>The file's fixed name.</summary>
    protected abstract string LOCAL_CACHE_PATH { get; }

    /// <summary>Lies in the temporary folder: its loss only forgets.</summary>
    protected virtual bool IsVolatile => true;

    /// <summary>
    /// Made on first use, so Save without an earlier Load writes a default object.
    /// </summary>
    public TData Body => m_body ??= new TData();
    private string FilePath => IsVolatile ? FileIO.CreateTempPath(FileName) : FileIO.CreateFilePath(FileName);
    private string FileName => AccountRecord.NoteFile(LOCAL_CACHE_PATH);

    public override bool IsCached() => FileIO.IsExistFilePath(FilePath);

    public override void Save() => m_writer.Save(Json.Write(Body));

    public override bool IsSaving() => m_writer.IsSaving;

    public override bool IsLoading() => m_loading is { IsDone: false };

    public override Operation<bool>? Load()
    {
        if (!IsCached())
            return null;
        // A second call during a load gets the running operation, so the file isn't read twice at
        // once.
        if (IsLoading())
            return m_loading;
        string path = FilePath;
        Operation<TData?> reading = App.Current.Background.Run(() => Read(path));
        var loading = new Loading();
        m_loading = loading;
        reading.Completed += () =>
        {
            // A failed reading leaves the body as it was and finishes with false.
            if (reading.Result is { } read)
                m_body = read;
            loading.Finish(reading.Result is not null);
        };
        return loading;
    }

    public override void Discard()
    {
        // Replaces the object, so a reference to Body taken earlier no longer leads to what Save
        // writes.
        m_body = new TData();
        m_writer.Delete();
    }

    private static TData? Read(string path)
    {
        try
        {
            return Json.Read<TData>(FileIO.ReadFileStringPath(path));
        }
        catch (JsonException e)
        {
            FileIO.SendExceptionLog(e);
            return null;
        }
    }

    private sealed class Loading : Operation<bool>
    {
        public void Finish(bool success) => Complete(success);
    }
}
