/*
 * Fails where the running culture writes decimals with a comma.
 */
namespace Tavrin.Tests.Protocol;

public class SetupTests
{
    [Fact]
    public void RunsInvariantCulture() => Assert.Equal("1.5", 1.5.ToString());
}
