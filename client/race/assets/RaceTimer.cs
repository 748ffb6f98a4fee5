namespace Tavrin.Client.Race;

/// <summary>The race clock that the player sees, in game time.</summary>
public sealed class RaceTimer
{
    private double m_start_time;
    private float m_current_time,
        m_last_time;

    public bool IsEnable { get; private set; }
    public float CurrentTimeSec => m_current_time;
    public int CurrentTimeMSec => (int)(m_current_time * 1000);

    /// <param name="last_time">When the last machine is home, in milliseconds: a picture later it would have to step back.</param>
    public void Start(int last_time)
    {
        IsEnable = true;
        m_current_time = 0;
        m_last_time = last_time * 0.001f;
        m_start_time = App.Current.Clock.Time;
    }

    public void Stop() => IsEnable = false;

    public void Update()
    {
        if (IsEnable)
            m_current_time = Math.Min((float)(App.Current.Clock.Time - m_start_time), m_last_time);
    }

    /// <summary>Ends on the time that the server has measured; only while stopped.</summary>
    public void SetOverwriteTimeForGoal(long goal_time)
    {
        if (!IsEnable)
            m_current_time = goal_time * 0.001f;
    }
}
