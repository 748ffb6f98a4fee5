/*
 * Reads small tables from a temporary folder, turns their rows into objects of a master type and
 * checks values and the lines of faults. Read writes the text to t.tsv and parses it; RowReader
 * then fills the fields by the names in the header.
 */
using Tavrin.Content;
using Tavrin.Content.Tables;
using Tavrin.Protocol.Master;

namespace Tavrin.Tests.Content;

public sealed class TableTests : IDisposable
{
    private readonly string m_root = Directory.CreateTempSubdirectory("tavrin-tables-").FullName;

    public void Dispose() => Directory.Delete(m_root, true);

    [Fact]
    public void Reads_rows_with_lists_and_keeps_blanks()
    {
        // A blank parts the entries of a list and a comma their fields, so the second entry has
        // type 3 and quantity 10. Row 8 has no second cell and gets an empty list.
        Tsv table = Read("# stages\nraceWorldStageId\trewardList\n7\t1,60200100,50,1 3,60200100,10,1\n8\n");
        List<RaceWorldStageLevelMaster> rows =
        [
            .. RowReader.Read(table, typeof(RaceWorldStageLevelMaster)).Cast<RaceWorldStageLevelMaster>(),
        ];
        Assert.Equal([2, 0], rows.Select(r => r.rewardList.Count));
        Assert.Equal((3, 10), (rows[0].rewardList[1].raceRewardType, rows[0].rewardList[1].quantity));
        Assert.Equal(" a ", Read("id\ttext\nX\t a \n").Rows[0]["text"]);
    }

    [Theory]
    [InlineData("raceWorldStageId\n1\nx\n", 3)] // no number
    [InlineData("raceWorldStageId\n1\t2\n", 2)] // a cell too many
    [InlineData("raceWorldStageId\tlevels\n1\t2\n", 1)] // no such field
    [InlineData("rewardList\n1,2\n", 2)] // an entry too short
    public void NamesTheLineOfAFault(string text, int line)
    {
        // Reading and converting both happen inside the call, so either may find the fault. Lines
        // count from 1 with the header included.
        ContentException fault = Assert.Throws<ContentException>(() => RowReader.Read(Read(text), typeof(RaceWorldStageLevelMaster)));
        Assert.Equal(line, fault.Problem.Line);
    }

    private Tsv Read(string text)
    {
        File.WriteAllText(Path.Combine(m_root, "t.tsv"), text);
        var sources = new Sources(m_root);
        return Tsv.Read(new Inputs(sources, new Outputs(new Store(Path.Combine(m_root, ".cache")))), "t.tsv");
    }
}
