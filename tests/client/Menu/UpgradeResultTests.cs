using Tavrin.Client.Menu;

namespace Tavrin.Tests.Client.Menu;

public class UpgradeResultTests
{
    /// <summary>Effects are shares of a value: a change may be a hair less than one of its last digit.</summary>
    [Theory]
    [InlineData(1240, 10, "1.25", "+0.01")]
    [InlineData(1240, 9.92f, "1.25", "+0.01")]
    [InlineData(1240, -9.92f, "1.23", "-0.01")]
    [InlineData(-1240, -9.92f, "-1.25", "-0.01")]
    [InlineData(1240, 250, "1.49", "+0.25")]
    [InlineData(10000, -130, "9.87", "-0.13")]
    [InlineData(1240, 410, "1.6", "+0.4")]
    public void What_has_changed_is_seen(float before, float change, string value, string text)
    {
        StatusViewInfo after = new()
        {
            Num = before,
            Correction = change,
            ItemRaceParamUnits = new() { div = 1000, decimalPoint = 1 },
        };
        (string shown, string told, _) = MenuUpgradeResultSkillPlate.ChangeOf(before: null, after);
        Assert.Equal((value, text), (shown, told));
    }
}
