namespace Tavrin.Client.Race;

/// <summary>How far into a frame builders may work, so that the picture keeps moving while a race is built.</summary>
public static class BuildBudget
{
    private const double Seconds = 0.003;

    /// <summary>Go on in the next frame.</summary>
    public static bool IsSpent => App.Current.Clock.FrameAge > Seconds;
}
