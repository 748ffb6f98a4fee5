namespace Tavrin.Client.GameData;

/// <summary>What the game's tables and the player's have in common.</summary>
public interface SyncDataInterface
{
    /// <summary>Starts fetching the table from the server.</summary>
    void Synchronize();

    bool IsSynchronizing();

    bool IsSynchronized();

    /// <summary>The server's time of the last fetch; 0 when there was none.</summary>
    long GetLastSyncDate();
}
