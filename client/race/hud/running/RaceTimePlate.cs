/*
 * Makes a plate from its template and fills in the lap number and the time, which is turned from
 * milliseconds into text.
 */
namespace Tavrin.Client.Race;

/// <summary>One lap's time in a time attack.</summary>
public sealed class RaceTimePlate : Component
{
    public const string TEMPLATE_PATH = "Race/RaceHUD/RaceInRaceHUD/Time";

    public sealed class SetupParams
    {
        /// <summary>Milliseconds.</summary>
        public long RaceTime;
        public int Laps;
        public Transform? Parent;
    }

    [SceneData]
    private Label m_time_text = null!,
        m_laps_text = null!;

    public static RaceTimePlate? Instantiate(SetupParams setup)
    {
        // If no plate can be made, both texts are skipped and the caller gets null.
        RaceTimePlate? plate = Widget.Make<RaceTimePlate>(TEMPLATE_PATH, setup.Parent);
        plate?.m_time_text.Show(RaceUtility.RaceTimeToString(setup.RaceTime));
        plate?.m_laps_text.Show($"{setup.Laps} LAP");
        return plate;
    }
}
