/*
 * Creates two pieces of the list of awakened skills: the heading, and a row with time, skill name
 * and count. Each has an Arg that carries its parent and, for the row, the values to show.
 * Instantiate hands template and parent to Widget.Make and returns null if that gives nothing. The
 * heading has nothing further to fill in, whereas the row writes its labels first.
 */
namespace Tavrin.Client.Race;

/// <summary>Heads the list of skills that woke up in a race.</summary>
public sealed class RaceResultAwakeningSkillPlate : Component
{
    public const string TEMPLATE_PATH = "Race/RaceHUD/RaceResultHUD/AwakeningSkilPlate";

    public sealed class Arg(Transform? parent)
    {
        public Transform? Parent { get; set; } = parent;
    }

    public static RaceResultAwakeningSkillPlate? Instantiate(Arg arg) =>
        Widget.Make<RaceResultAwakeningSkillPlate>(TEMPLATE_PATH, arg.Parent);
}

/// <summary>When a skill woke up, and how often.</summary>
public sealed class RaceResultAwakeningTime : Component
{
    public const string TEMPLATE_PATH = "Race/RaceHUD/RaceResultHUD/AwakeningTime";

    public sealed class Arg(string activate_time, string awakening_skill_name, int activate_count, Transform? parent)
    {
        public string ActivateTime { get; set; } = activate_time;

        /// <summary>A text id.</summary>
        public string AwakeningSkillName { get; set; } = awakening_skill_name;
        public int ActivateCount { get; set; } = activate_count;
        public Transform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Label m_activate_time = null!,
        m_awakening_skill_name = null!,
        m_activate_count_text = null!;

    public static RaceResultAwakeningTime? Instantiate(Arg arg)
    {
        if (Widget.Make<RaceResultAwakeningTime>(TEMPLATE_PATH, arg.Parent) is not { } row)
            return null;
        row.m_activate_time.Text = arg.ActivateTime;
        row.m_awakening_skill_name.Text = arg.AwakeningSkillName;
        // The count is shown even when it is 1, as x1.
        row.m_activate_count_text.Text = $"x{arg.ActivateCount}";
        return row;
    }
}
