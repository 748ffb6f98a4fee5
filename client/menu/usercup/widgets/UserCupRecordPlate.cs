/*
 * Fills a plate with a best time and the details of the run behind it. Show writes the texts it is
 * given as they stand, so a missing detail arrives as an empty string and clears what the label
 * held before.
 */
namespace Tavrin.Client.Menu;

/// <summary>A best time in a cup, with the machine that ran it.</summary>
public sealed class UserCupRecordPlate : Component
{
    /// <param name="Standing">The racer's place or class.</param>
    public sealed record Arg(
        string Time,
        string RacerName = "",
        string Standing = "",
        string MachineName = "",
        string Motor = "",
        string GearRatio = ""
    );

    [SceneData]
    private Label m_text_time = null!,
        m_text_racer = null!,
        m_text_standing = null!,
        m_text_machine = null!,
        m_text_motor = null!,
        m_text_gear = null!;

    [SceneData]
    private GameObject m_obj_run = null!;

    public void Show(Arg arg)
    {
        // Without a racer's name there is no run to describe, so m_obj_run is switched off; the
        // time is written either way.
        m_obj_run.SetActive(arg.RacerName.Length > 0);
        m_text_time.Text = arg.Time;
        m_text_racer.Text = arg.RacerName;
        m_text_standing.Text = arg.Standing;
        m_text_machine.Text = arg.MachineName;
        m_text_motor.Text = arg.Motor;
        m_text_gear.Text = arg.GearRatio;
    }
}
