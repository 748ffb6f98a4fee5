/*
 * Makes the lines of a race schedule: a heading, and rows with a day and its times. A row's Arg
 * takes finished texts or builds them from Unix times, and Instantiate copies them into the labels
 * of a new widget.
 */
using System.Globalization;
using System.Text;

namespace Tavrin.Client.Menu;

/// <summary>A day and the times at which its races close.</summary>
public sealed class MenuRaceSelectEntryLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectEntryLayout";
    private const int TIMES_A_LINE = 4;

    public sealed class Arg(string day_text, string time_text, RectTransform? parent)
    {
        /// <summary>
        /// Starts with empty texts and fills them from the times. An empty list leaves both empty.
        /// </summary>
        public Arg(List<long> time_list, RectTransform? parent)
            : this(day_text: "", time_text: "", parent)
        {
            List<DateTime> local = time_list.ConvertAll(TimeUtility.ConvertLocalFromUnixTime);
            // The day is read from the first time alone, so the list should hold the times of one
            // local day. The result looks like 3/7(Fri), with an English weekday whatever the
            // device's language.
            if (local.Count > 0)
                DayText = $"{local[0].Month}/{local[0].Day}({local[0].ToString("ddd", CultureInfo.InvariantCulture)})";
            var times = new StringBuilder();
            // The separator goes before each time but the first, with a line break at every
            // fourth. Five times give "9:05 - 10:30 - 12:00 - 13:30" and then "15:00" on a second
            // line. Hours aren't padded, minutes are.
            for (int i = 0; i < local.Count; i++)
                times
                    .Append(
                        i == 0 ? ""
                        : i % TIMES_A_LINE == 0 ? "\n"
                        : " - "
                    )
                    .Append(local[i].Hour)
                    .Append(':')
                    .Append(local[i].Minute.ToString("D2"));
            TimeText = times.ToString();
        }

        public string DayText { get; set; } = day_text;
        public string TimeText { get; set; } = time_text;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Label m_text_day = null!;

    [SceneData]
    private Label m_text_hour = null!;

    public static MenuRaceSelectEntryLayout? Instantiate(Arg arg)
    {
        // Without a widget there are no labels to fill, so the caller gets null.
        if (Widget.Make<MenuRaceSelectEntryLayout>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_text_day.Text = arg.DayText;
        made.m_text_hour.Text = arg.TimeText;
        return made;
    }
}

/// <summary>The heading over such lines.</summary>
public sealed class MenuRaceSelectEntryTitleLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectEntryTitleLayout";

    public sealed record Arg(RectTransform? Parent);

    public static MenuRaceSelectEntryTitleLayout? Instantiate(Arg arg) =>
        Widget.Make<MenuRaceSelectEntryTitleLayout>(TEMPLATE_PATH, arg.Parent);
}
