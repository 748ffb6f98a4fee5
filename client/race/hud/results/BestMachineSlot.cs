/*
 * Makes a slot that shows the time of a kept build and its date, or says that nothing is kept.
 * Instantiate derives both texts from Time and Unixtime.
 */
namespace Tavrin.Client.Race;

/// <summary>A kept build's time and the day it was driven.</summary>
public sealed class BestMachineSlot : Component
{
    public const string TEMPLATE_PATH = "Race/RaceHUD/RaceResultHUD/BestMachineSlot";

    public sealed class Arg(long time, long unixtime, Transform? parent = null)
    {
        /// <summary>Milliseconds; below 1 = the run wasn't finished.</summary>
        public long Time { get; set; } = time;

        /// <summary>Below 1 = nothing is kept.</summary>
        public long Unixtime { get; set; } = unixtime;
        public Transform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Label m_text_time = null!,
        m_text_unixtime = null!;

    public static BestMachineSlot? Instantiate(Arg arg)
    {
        if (Widget.Make<BestMachineSlot>(TEMPLATE_PATH, arg.Parent) is not { } slot)
            return null;
        bool is_kept = arg.Unixtime >= 1;
        // A time of 1 or more is shown whatever the date is. With a Time of 0, a kept slot reads
        // as retired and an empty one as unregistered.
        slot.m_text_time.Show(
            arg.Time >= 1 ? RaceUtility.RaceTimeToString(arg.Time) : TextTable.GetText(is_kept ? "TEXT_ID_RETIRE" : "TEXT_ID_UNREGISTERED")
        );
        // The default date is a mere filler: the text below stays empty when nothing is kept.
        DateTime day = is_kept ? TimeUtility.ConvertLocalFromUnixTime(arg.Unixtime) : default;
        slot.m_text_unixtime.Show(
            is_kept ? TextTable.GetText("TEXT_ID_DATE_YEAR_MONTH_DAY", day.Year.ToString(), day.Month.ToString(), day.Day.ToString()) : ""
        );
        return slot;
    }
}
