namespace Tavrin.Client.GameData;

/// <summary>A table of the game as the synchronisation sees it. Tables are used on the main thread only.</summary>
public abstract class MasterDataBase : DataAsset, SyncDataInterface
{
    /// <summary>The ids of the bodies that are here; none before the first one.</summary>
    public abstract List<int>? MASTER_DATA_ID { get; }

    public abstract bool Contains(int id);

    public abstract void Synchronize();

    /// <summary>Takes over the rows that the server sent. False when there were none or they can't be read; no task for an empty
    /// text.</summary>
    public abstract Task<bool>? Parse(int id, int version, string json);

    /// <summary>The name under which the server sends the table.</summary>
    public abstract string GetDataType();

    public abstract bool IsSynchronizing();

    public abstract bool IsSynchronized();

    public abstract long GetLastSyncDate();

    /// <summary>The table lies on the device.</summary>
    public abstract bool IsCached();

    /// <summary>0 for an id that isn't here.</summary>
    public abstract int GetVersion(int id);

    public abstract void Save();

    public abstract bool IsSaving();

    /// <summary>No task when the table doesn't lie on the device.</summary>
    public abstract Task<bool>? Load();

    public abstract bool IsLoading();

    /// <summary>Forgets the table, also on the device.</summary>
    public abstract void Clear();

    public abstract void Remove(int id);
}
