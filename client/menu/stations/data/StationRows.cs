using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A list that may go on.</summary>
public interface UgcStationListData
{
    bool IsEnableSynchronizeMore();
    void SynchronizeMore();
}

/// <summary>Places in order; some of them make a row.</summary>
public interface IStationRows
{
    int PlaceCount { get; }

    /// <summary>None: not fetched yet, free, or filtered out.</summary>
    UgcS3Symbol? RowAt(int place);
}

/// <summary>The rows of a list of stations, read from the places' documents as one goes along.</summary>
public readonly struct StationRows(IStationRows? source)
{
    public Enumerator GetEnumerator() => new(source);

    public int Count()
    {
        int count = 0;
        foreach (UgcS3Symbol _ in this)
            count++;
        return count;
    }

    public UgcS3Symbol? At(int index)
    {
        foreach (UgcS3Symbol row in this)
            if (index-- == 0)
                return row;
        return null;
    }

    /// <summary>Somebody runs a station there.</summary>
    public static bool IsOccupied(UgcS3Symbol? symbol) => symbol is { stationId: not 0, userName.Length: > 0 };

    public struct Enumerator(IStationRows? source)
    {
        private int m_place;
        public UgcS3Symbol Current { get; private set; } = null!;

        public bool MoveNext()
        {
            while (m_place < (source?.PlaceCount ?? 0))
            {
                if (source!.RowAt(m_place++) is not { } row)
                    continue;
                Current = row;
                return true;
            }
            return false;
        }
    }
}
