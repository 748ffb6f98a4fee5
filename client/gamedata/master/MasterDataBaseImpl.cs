using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>
/// A table of the game: one body of rows for each id that the server publishes for it. Text is read and written on other
/// threads; the list of bodies changes on the main thread and is replaced as a whole, so a search never meets half a table.
/// </summary>
public abstract partial class MasterDataBaseImpl<Data> : MasterDataBase
    where Data : class, new()
{
    private const int WriteAttempts = 10;
    private const int WritePause = 200;

    private IReadOnlyList<BodyType>? m_body;
    private Task m_saved = Task.CompletedTask;
    private bool m_is_synchronized;
    private int m_saving_task_count;
    private int m_loading_task_count;

    /// <summary>The rows of one id.</summary>
    public sealed class BodyType
    {
        public int master_data_id;
        public int version;
        public Data[] data = [];
    }

    /// <summary>The table on the device: the text of each body.</summary>
    private sealed class BodySerializedType
    {
        public const int CACHE_FORMAT_VERSION = 1;
        public int m_cached_format_version;
        public string[] data = [];
    }

    public IReadOnlyList<BodyType>? Body => m_body;

    /// <summary>The rows of all bodies.</summary>
    public IEnumerable<Data> Rows => m_body?.SelectMany(body => body.data) ?? [];

    public virtual string LOCAL_CACHE_PATH => MasterTables.Find(GetDataType())!.DeviceFile;

    public override List<int>? MASTER_DATA_ID => m_body?.Select(body => body.master_data_id).ToList();

    public override string GetDataType() => typeof(Data).Name;

    public override bool Contains(int id) => Find(id) is not null;

    public override int GetVersion(int id) => Find(id)?.version ?? 0;

    public override bool IsCached() => FileIO.IsExistFile(LOCAL_CACHE_PATH);

    public override bool IsSaving() => m_saving_task_count > 0;

    public override bool IsLoading() => m_loading_task_count > 0;

    public override void Remove(int id)
    {
        if (Find(id) is { } old)
            m_body = [.. m_body!.Where(body => body != old)];
    }

    public override void Clear()
    {
        m_body = null;
        m_header = null;
        FileIO.DeleteFile(LOCAL_CACHE_PATH);
    }

    public override Task<bool>? Parse(int id, int version, string json) => string.IsNullOrEmpty(json) ? null : ParseRows(id, version, json);

    /// <summary>Writes the table as it is now, after any save that still runs.</summary>
    public override void Save()
    {
        IReadOnlyList<BodyType> bodies = m_body ?? [];
        string path = FileIO.CreateFilePath(LOCAL_CACHE_PATH);
        m_saving_task_count++;
        Task<bool> saving = Write(m_saved, path, bodies);
        m_saved = saving;
        Operation<bool> done = App.Current.Background.Follow(saving);
        done.Completed += () =>
        {
            m_saving_task_count--;
            if (!done.Result)
            {
                // The next synchronisation misses the file and fetches the table again.
                Log.Warning($"{GetDataType()} could not be written to the device");
            }
        };
    }

    public override Task<bool>? Load() => IsCached() ? LoadBodies() : null;

    /// <summary>Called for every body that was received or loaded, on another thread: the place to sort its rows.</summary>
    protected virtual void adjustBody(BodyType body) { }

    protected override void OnDisabled()
    {
        m_body = null;
        m_header = null;
        m_is_synchronized = false;
    }

    private static Task<bool> Write(Task before, string path, IReadOnlyList<BodyType> bodies) =>
        Task.Run(async () =>
        {
            await before.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            byte[] content = Json.WriteBytes(
                new BodySerializedType
                {
                    m_cached_format_version = BodySerializedType.CACHE_FORMAT_VERSION,
                    data = [.. bodies.Select(Json.Write)],
                }
            );
            for (int attempt = 0; attempt < WriteAttempts; attempt++)
            {
                if (FileIO.WriteFilePath(path, content).IsSucceeded())
                    return true;
                await Task.Delay(WritePause);
            }
            return false;
        });

    private BodyType? Find(int id) => m_body?.FirstOrDefault(body => body.master_data_id == id);

    private async Task<bool> ParseRows(int id, int version, string json)
    {
        Operation<BodyType> reading = App.Current.Background.Run(() =>
        {
            var body = new BodyType { master_data_id = id, data = Json.ReadArray<Data>(json) };
            if (body.data.Length > 0)
            {
                body.version = version;
                adjustBody(body);
            }
            return body;
        });
        try
        {
            BodyType body = (await reading)!;
            if (body.data.Length > 0 || !Contains(id))
                Put(body);
            return body.data.Length > 0;
        }
        catch (Exception e)
        {
            Log.Exception(e, $"rows of {GetDataType()}");
            return false;
        }
        finally
        {
            m_is_synchronized = true;
        }
    }

    private void Put(BodyType body)
    {
        List<BodyType> bodies = [.. m_body ?? []];
        int at = bodies.FindIndex(old => old.master_data_id == body.master_data_id);
        if (at < 0)
        {
            bodies.Add(body);
        }
        else
        {
            bodies[at] = body;
        }
        m_body = bodies;
    }

    private async Task<bool> LoadBodies()
    {
        m_loading_task_count++;
        string name = LOCAL_CACHE_PATH;
        try
        {
            m_body = await App.Current.Background.Run(() => ReadBodies(FileIO.ReadFileString(name))) ?? m_body;
        }
        catch (Exception e)
        {
            // As good as no file: the next synchronisation fetches the table.
            Log.Warning($"{GetDataType()} on the device: {e.Message}");
        }
        finally
        {
            m_loading_task_count--;
        }
        return true;
    }

    private List<BodyType>? ReadBodies(string text)
    {
        if (Json.Read<BodySerializedType>(text) is not { m_cached_format_version: BodySerializedType.CACHE_FORMAT_VERSION } stored)
            return null;
        var bodies = new List<BodyType>(stored.data.Length);
        foreach (string one in stored.data)
        {
            if (Json.Read<BodyType>(one) is not { } body)
                continue;
            if (body.data.Length == 0)
                body.version = 0;
            adjustBody(body);
            bodies.Add(body);
        }
        return bodies;
    }
}
