/*
 * Fails where numbers are written with a decimal comma.
 */
namespace Tavrin.Tests.Server;

public class SetupTests
{
    [Fact]
    public void Runs_invariant_culture() => Assert.Equal("1.5", 1.5.ToString());
}
