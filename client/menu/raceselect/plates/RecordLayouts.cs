/*
 * Shows course times in two forms: a single record with its driver and machine, and a list of
 * usual times per class. Both are filled once, by Show from Instantiate, and both must cope with
 * missing records: the single layout puts placeholders in its labels, the list hides the unused
 * lines.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A time on a course: who drove it, with what machine.</summary>
public sealed class MenuRaceSelectRecordLayout : Component
{
    /// <summary>
    /// Chooses the template in Instantiate; a value other than Player gets the course one.
    /// </summary>
    public enum RecordType
    {
        Course,
        Player,
        Num,
    }

    public const string TEMPLATE_PATH_PLAYER = "Menu/RaceSelect/MenuRaceSelectPlayerRecordLayout",
        TEMPLATE_PATH_COURSE = "Menu/RaceSelect/MenuRaceSelectCourseRecordLayout";

    /// <summary>
    /// Record may be null when no time has been set, and a Ranking below 1 means unranked.
    /// </summary>
    public sealed record Arg(RecordType RecordType, CourseTimeRecord? Record, int Ranking, RectTransform? Parent);

    [SceneData]
    private Label m_text_racer_name = null!;

    [SceneData]
    private Label m_text_racer_class = null!;

    [SceneData]
    private Label m_text_machine_name = null!;

    [SceneData]
    private Label m_text_time = null!;

    [SceneData]
    private Label? m_text_ranking;

    [SceneData]
    private Label m_text_motor_name = null!;

    [SceneData]
    private Label m_text_gear_name = null!;

    public static MenuRaceSelectRecordLayout? Instantiate(Arg arg)
    {
        MenuRaceSelectRecordLayout? made = Widget.Make<MenuRaceSelectRecordLayout>(
            arg.RecordType == RecordType.Player ? TEMPLATE_PATH_PLAYER : TEMPLATE_PATH_COURSE,
            arg.Parent
        );
        made?.Show(arg);
        return made;
    }

    private void Show(Arg arg)
    {
        // With no record, name and time show dashes so the layout still reads as a record, while
        // the other labels go blank.
        m_text_racer_name.Text = arg.Record?.playerName ?? "---";
        m_text_racer_class.Text = arg.Record?.playerClass ?? "";
        m_text_machine_name.Text = arg.Record?.machineName ?? "";
        m_text_time.Text = arg.Record?.time ?? "--'--\"---";
        m_text_motor_name.Text = arg.Record?.motorName ?? "";
        m_text_gear_name.Text = arg.Record?.gearName ?? "";
        // The ranking label is optional in the template. Ranking 3 is shown as 3, while 0 becomes
        // dashes inside the same text.
        if (m_text_ranking.IsAlive())
            m_text_ranking.Text = TextTable.GetText("TEXT_ID_RANK", arg.Ranking < 1 ? "---" : arg.Ranking);
    }
}

/// <summary>Usual times of the classes, one a line; the last line is filled first.</summary>
public sealed class MenuRaceSelectClassLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectClassLayout";

    public sealed record Arg(List<CourseTimeRecord> RecordList, RectTransform? Parent);

    [SceneData]
    private Label[] m_text_title = [];

    [SceneData]
    private Label[] m_text_time = [];

    public static MenuRaceSelectClassLayout? Instantiate(Arg arg)
    {
        MenuRaceSelectClassLayout? made = Widget.Make<MenuRaceSelectClassLayout>(TEMPLATE_PATH, arg.Parent);
        made?.Show(arg);
        return made;
    }

    private void Show(Arg arg)
    {
        for (int slot = 0; slot < m_text_title.Length; slot++)
        {
            CourseTimeRecord? record = arg.RecordList.ElementAtOrDefault(m_text_title.Length - 1 - slot);
            m_text_title[slot].Text = record?.recordName ?? "";
            // Indexed by the title's slot, so m_text_time needs at least as many labels as
            // m_text_title.
            m_text_time[slot].Text = record?.time ?? "";
            // Hides the whole line through the title's parent. Each title needs a parent of its
            // own; with a shared one, the last slot would decide for all.
            m_text_title[slot].Transform.Parent!.GameObject.SetActive(record is not null);
        }
    }
}
