/*
 * Averages the frame rate over spans of at least half a second of real time and passes it to the
 * IFPSTimer components on the same object.
 */
namespace Tavrin.Client.Shell;

public interface IFPSTimer
{
    void OnCalculatedFPS(float fps);
}

/// <summary>Counts frames and tells the components beside it twice a second.</summary>
public sealed class SimpleFPSTimer : Component
{
    private const double INTERVAL = 0.5;
    private double m_prev_time;
    private int m_frame_count;

    /// <summary>
    /// Stays at 60 until the first span has been measured.
    /// </summary>
    public float FPS { get; private set; } = 60;

    protected override void OnFirstFrame() => m_prev_time = App.Current.Clock.RealTime;

    protected override void OnUpdate()
    {
        m_frame_count++;
        double now = App.Current.Clock.RealTime,
            passed = now - m_prev_time;
        if (passed < INTERVAL)
            return;
        // Divided by the time that really passed, not by INTERVAL: 31 frames in 0.52 seconds give
        // about 59.6.
        FPS = (float)(m_frame_count / passed);
        // Looked up anew each time, so a listener added later is found too.
        foreach (IFPSTimer listener in GetComponents<IFPSTimer>())
            listener.OnCalculatedFPS(FPS);
        m_prev_time = now;
        m_frame_count = 0;
    }
}
