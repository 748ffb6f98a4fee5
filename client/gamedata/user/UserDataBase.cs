namespace Tavrin.Client.GameData;

/// <summary>What belongs to one player and starts afresh with another one.</summary>
public interface IPlayerData
{
    void Reset();
    void SetDirty();
}

/// <summary>
/// A part of the player's own state as the server last sent it. Ask <see cref="NeedsSynchronize"/>, start <see cref="Synchronize"/>,
/// wait for <see cref="IsSynchronized"/>, read.
/// </summary>
public abstract class UserDataBase : DataAsset, SyncDataInterface, IPlayerData
{
    /// <summary>Starts a refresh.</summary>
    public abstract void Synchronize();

    /// <summary>A refresh is in flight.</summary>
    public abstract bool IsSynchronizing();

    /// <summary>There are contents, and no refresh is in flight.</summary>
    public abstract bool IsSynchronized();

    /// <summary>Server time of the last answer that filled the table; 0 = none.</summary>
    public abstract long GetLastSyncDate();
    public abstract bool IsDirty();

    /// <summary>The contents are out of date.</summary>
    public abstract void SetDirty();

    /// <summary>Never filled, or dirty.</summary>
    public abstract bool NeedsSynchronize();

    /// <summary>The last refresh failed; what was there before is still readable.</summary>
    public abstract bool IsSynchronizeError();

    /// <summary>Forgets contents and state.</summary>
    public abstract void Reset();
}
