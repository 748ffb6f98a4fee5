/*
 * Fills one line of the analysis with a run's lane, name, time and awakening count, and switches
 * what is visible beside the name. Show writes the run's values; ShowView picks the visible parts
 * for a RaceSpeedMapHUD view and writes the speed from a RankData. The two are independent, so a
 * change of view leaves the run's own texts as they are.
 */
namespace Tavrin.Client.Race;

/// <summary>One of the two runs that the analysis shows.</summary>
public sealed class SpeedMapRow : Component
{
    [SceneData]
    private Label m_text_name = null!,
        m_text_time = null!,
        m_text_speed = null!,
        m_text_awakening = null!;

    [SceneData]
    private UIImageContainer m_image_lane = null!;

    [SceneData]
    private GameObject m_obj_speed = null!,
        m_obj_awakening = null!;

    /// <summary>Top speed, average speed, skills.</summary>
    [SceneData]
    private GameObject[] m_obj_caption = [];

    public void Show(SpeedMapData? run)
    {
        if (run is null)
            return;
        // The image index counts from 0: a run that began in lane 1 takes image 0.
        m_image_lane.Index = run.StartLane - 1;
        m_text_name.Text = run.RacerName;
        m_text_time.Text = RaceUtility.RaceTimeToString(run.RaceTime);
        m_text_awakening.Text = run.AwakeningCount.ToString();
    }

    /// <summary>What stands beside the name.</summary>
    public void ShowView(int view, RankData? result)
    {
        m_obj_speed.SetActive(view is RaceSpeedMapHUD.TOP_SPEED or RaceSpeedMapHUD.AVERAGE_SPEED);
        m_obj_awakening.SetActive(view == RaceSpeedMapHUD.SKILLS);
        m_text_time.SetActive(view is RaceSpeedMapHUD.TIME or RaceSpeedMapHUD.DAMAGE);
        int caption = view switch
        {
            RaceSpeedMapHUD.TOP_SPEED => 0,
            RaceSpeedMapHUD.AVERAGE_SPEED => 1,
            RaceSpeedMapHUD.SKILLS => 2,
            _ => -1,
        };
        // TIME and DAMAGE leave caption at -1, which matches no index, so every caption is
        // switched off.
        for (int i = 0; i < m_obj_caption.Length; i++)
            m_obj_caption[i].SetActive(i == caption);
        if (result is not null)
            m_text_speed.ShowSpeed(
                view == RaceSpeedMapHUD.AVERAGE_SPEED ? result.AverageSpeed
                : view == RaceSpeedMapHUD.TOP_SPEED ? result.MaxSpeed
                : 0
            );
    }
}
