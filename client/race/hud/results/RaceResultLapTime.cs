/*
 * Fills a prefab with one racer's lap times, total time and speeds. Instantiate makes the widget
 * and hands an Arg to setup, which stores it and lets updateView write the labels. Calling setup
 * again with another Arg refreshes the same widget.
 */
namespace Tavrin.Client.Race;

/// <summary>One machine's laps, total time and speeds.</summary>
public sealed class RaceResultLapTime : Component
{
    public const string PREFAB_PATH = "Race/RaceHUD/RaceResultHUD/ResultLapTime";

    public sealed class Arg(List<long> lap_time_list, long total_time, float max_speed, float average_speed, RankData.Rank rank)
    {
        /// <summary>Milliseconds.</summary>
        public List<long> LapTimeList { get; set; } = lap_time_list;
        public long TotalTime { get; set; } = total_time;

        /// <summary>Metres a second.</summary>
        public float MaxSpeed { get; set; } = max_speed;
        public float AverageSpeed { get; set; } = average_speed;
        public RankData.Rank Rank { get; set; } = rank;
    }

    [SceneData]
    private Label[] m_text_lap_time_list = [],
        m_text_retire_list = [];

    [SceneData]
    private Label m_text_total_time = null!,
        m_text_average_speed = null!,
        m_text_max_speed = null!;
    private Arg? m_arg;

    public static RaceResultLapTime? Instantiate(Arg arg)
    {
        // Make may give null; then setup is skipped and the caller gets null.
        RaceResultLapTime? made = Widget.Make<RaceResultLapTime>(PREFAB_PATH);
        made?.setup(arg);
        return made;
    }

    public void setup(Arg arg)
    {
        m_arg = arg;
        updateView();
    }

    private void updateView()
    {
        if (m_arg is null)
            return;
        bool is_retired = m_arg.Rank == RankData.Rank.Retire;
        for (int i = 0; i < m_text_lap_time_list.Length; i++)
        {
            Label lap = m_text_lap_time_list[i];
            // The row and its time label are switched apart: with two laps and three rows the
            // third row goes, while a retired racer keeps the rows and loses the times in them.
            lap.Transform.Parent!.GameObject.SetActive(i < m_arg.LapTimeList.Count);
            lap.GameObject.SetActive(!is_retired);
            if (!is_retired && i < m_arg.LapTimeList.Count)
                lap.Text = RaceUtility.RaceTimeToString(m_arg.LapTimeList[i]);
        }
        // These stand in for the times hidden above, so exactly one of the two sets is on.
        foreach (Label retired in m_text_retire_list)
            retired.GameObject.SetActive(is_retired);
        m_text_total_time.Show(RaceUtility.RaceTimeToString(m_arg.TotalTime));
        m_text_average_speed.ShowSpeed(m_arg.AverageSpeed);
        m_text_max_speed.ShowSpeed(m_arg.MaxSpeed);
    }
}
