/*
 * Checks that SaveRaceData refuses a null record and writes a real one as JSON that reads back
 * with its name.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Client.Race;

public sealed class SavedRaceTests : ClientTest
{
    [Fact]
    public void A_saved_race_can_be_read_again()
    {
        Assert.False(DebugPreRaceAdapter.SaveRaceData(record: null, "a.json"));
        Assert.True(DebugPreRaceAdapter.SaveRaceData(new RaceResultRecord { name = "Old Depot", laps = 3 }, "a.json"));
        // Exactly one file also shows that the refused save left none behind.
        string path = Assert.Single(Directory.GetFiles(FileIO.TEMPORARY_CACHE_PATH, "*", SearchOption.AllDirectories));
        Assert.Equal("Old Depot", Json.Read<RaceResultRecord>(File.ReadAllText(path))!.name);
    }
}
