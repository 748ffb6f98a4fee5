/*
 * Checks that the server's time is carried on by the app's clock, and that dates convert without
 * the machine's time zone changing the outcome.
 */
namespace Tavrin.Tests.Client.Core;

public class TimeUtilityTests : ClientTest
{
    [Fact]
    public void The_clock_goes_on_from_the_last_answer()
    {
        TimeUtility.SetBaseUnixTime(0);
        Assert.Equal(App.Clock.Now.ToUnixTimeSeconds(), TimeUtility.GetNowUnixTime());
        TimeUtility.SetBaseUnixTime(1000);
        double start = App.Clock.RealTime;
        while (App.Clock.RealTime - start < 2.9)
            Frames(1);
        // The loop ends at the first frame past 2.9 seconds, and fractions are dropped: 1000 + 2.
        // A start time must lie strictly before now, so 1002 hasn't started.
        Assert.Equal(1002, TimeUtility.GetNowUnixTime());
        Assert.True(TimeUtility.IsValidTime(1002, 1002) && TimeUtility.IsStartTime(1001));
        Assert.False(TimeUtility.IsStartTime(1002));
    }

    [Fact]
    public void Dates_and_unix_times_convert()
    {
        Assert.Equal(19700101000000, TimeUtility.FormatDate(0));
        Assert.Equal(20270104093005, TimeUtility.FormatDate(new DateTime(2027, 1, 4, 9, 30, 5)));
        // The date's fields are taken as they stand: despite its local kind the result is 1 in any
        // time zone.
        Assert.Equal(1, TimeUtility.ConvertToUnixTime(new DateTime(1970, 1, 1, 0, 0, 1, DateTimeKind.Local)));
        DateTime local = TimeUtility.ConvertLocalFromUnixTime(1_800_000_000);
        Assert.Equal(1_800_000_000, TimeUtility.ConvertLocalToUnixTime(local));
    }
}
