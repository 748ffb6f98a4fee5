namespace Tavrin.Client.Race;

public static partial class RaceUtility
{
    /// <summary>A stopwatch on game time or on real time.</summary>
    public sealed class TimeWatch
    {
        private readonly bool m_is_real_time;
        private double m_base_time;

        public TimeWatch(bool is_real_time)
        {
            m_is_real_time = is_real_time;
            Reset();
        }

        private double Now => m_is_real_time ? App.Current.Clock.UnscaledTime : App.Current.Clock.Time;

        public void Reset() => m_base_time = Now;

        public float Elapse() => (float)(Now - m_base_time);

        public bool IsWithin(float range) => range >= Elapse();

        /// <summary>Everything since the beginning of the run counts as over.</summary>
        public void ForceElapse() => m_base_time = 0;
    }
}
