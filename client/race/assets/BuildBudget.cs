namespace Tavrin.Client.Race;

/// <summary>How long all builders together may work in one frame, so that the picture keeps moving while a race is built.</summary>
public static class BuildBudget
{
    private const double Seconds = 0.005;
    private static int s_frame;
    private static double s_begin;

    /// <summary>Go on in the next frame.</summary>
    public static bool IsSpent
    {
        get
        {
            Clock clock = App.Current.Clock;
            if (s_frame != clock.FrameNumber) (s_frame, s_begin) = (clock.FrameNumber, clock.RealTime);
            return clock.RealTime - s_begin > Seconds;
        }
    }
}
