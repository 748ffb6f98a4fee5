/*
 * Runs single functions of the client's menu on text and compares what comes back, with no app,
 * frames or server. The cases cover three things: whether the game is usable at a moment, given a
 * status of two comma-separated times; what the filters keep or refuse of typed text; and how a
 * page of HTML is flattened into a list of blocks. The tests share no state and can run in any
 * order.
 */
using Tavrin.Client.Menu;

namespace Tavrin.Tests.Client.Entrance;

public sealed class EntranceTests
{
    /// <summary>
    /// Both ends count as usable: with "100,200" the game is closed at 150 but open at 100 and at
    /// 200. An end that is no number leaves it closed from the start onwards, and a start that is
    /// no number closes nothing.
    /// </summary>
    [Theory]
    [InlineData("100,200", 50, true)]
    [InlineData("100,200", 100, true)]
    [InlineData("100,200", 150, false)]
    [InlineData("100,200", 200, true)]
    [InlineData("100,soon", 150, false)]
    [InlineData("100,soon", 50, true)]
    [InlineData("soon,200", 250, true)]
    [InlineData("", 150, false)]
    public void Files_are_closed_between_two_moments(string status, long now, bool is_usable) =>
        Assert.Equal(is_usable, AssetMaintenanceChecker.IsUsableAt(status, now));

    [Theory]
    [InlineData("Milo", "Milo")]
    [InlineData("'M{i}lo'\\@\"", "Milo")]
    [InlineData("Milo's", "Milo\u2019s")]
    [InlineData("Mi\u2603lo\U0001F600", "Milo")]
    [InlineData("Zoe\u0308", "Zoe")]
    public void Names_lose_what_cannot_be_shown(string typed, string kept) => Assert.Equal(kept, TextFilterUtility.Filter(typed));

    [Theory]
    [InlineData("\"Go\" he said, \"now\"", "\u201CGo\u201D he said, \u201Cnow\u201D")]
    [InlineData("a 3\" wheel", "a 3 wheel")]
    public void Quotations_stay_in_what_is_said(string typed, string kept) => Assert.Equal(kept, TextFilterUtility.FilterTalk(typed));

    [Fact]
    public void What_is_refused_is_told_with_its_signs()
    {
        // Each refused sign is told once, in the order of its first appearance, with spaces
        // between; the last one is a surrogate pair and must stay whole.
        Assert.Equal("< \u05E9 \u2603 \U0001F44D", TextFilterUtility.Refused("M<ilo \u05E9\u2603\u05E9\U0001F44D"));
        Assert.Equal("\u05E9", TextFilterUtility.RefusedInTalk("1 < 2 \u05E9\u2603\u05E9"));
    }

    [Fact]
    public void Pages_become_lines()
    {
        List<PageBlock> blocks = PageBlocks.Read(
            """
            <html><head><title>x</title><style>p {}</style></head><body><h1>News</h1>
            <div><p>Two  new
            parts</p><p>See <a href="shop">the shop</a></p><ul><li><button value="world">World</button>: a new map</li></ul></div>
            <table><tr><td>Speed</td><td>12</td></tr></table><img src="a.png"><button value="garage">Go</button></body></html>
            """
        );
        // A paragraph or list item that holds a link or button becomes one block with its whole
        // text, not just the link's words. Where a block has no cells its target is printed, so a
        // block with neither ends in a space.
        Assert.Equal(
            [
                "Title News ",
                "Text Two new parts ",
                "Link See the shop shop",
                "Key World: a new map world",
                "Cells  Speed|12",
                "Picture  a.png",
                "Key Go garage",
            ],
            blocks.Select(static block =>
                $"{block.Kind} {block.Text} {(block.Cells is { } cells ? string.Join('|', cells) : block.Target)}"
            )
        );
    }
}
