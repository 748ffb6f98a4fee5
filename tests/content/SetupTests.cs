namespace Tavrin.Tests.Content;

public class SetupTests
{
    /// <summary>Numbers in files have a point, whatever language the system speaks.</summary>
    [Fact]
    public void Runs_invariant_culture() =>
        Assert.True(AppContext.TryGetSwitch("System.Globalization.Invariant", out bool isInvariant) && isInvariant);
}
