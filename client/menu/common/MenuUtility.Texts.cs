using System.Globalization;

namespace Tavrin.Client.Menu;

// Times and colours as texts, and small things for lists and pages.
public static partial class MenuUtility
{
    /// <summary>From this time on a period has no end.</summary>
    public const long IndefinetePeriod = 1893423600;

    /// <summary>Some periods name their last second: they read like those that name the first one after them.</summary>
    public static string GetTextPeriod(long open_unixtime, long close_unixtime)
    {
        const int MINUTE = 60;
        string open = GetTextDate(open_unixtime),
            close = close_unixtime >= IndefinetePeriod
                ? TextTable.GetText("TEXT_ID_INDEFINITE_PERIOD")
                : GetTextDate(close_unixtime % MINUTE == MINUTE - 1 ? close_unixtime + 1 : close_unixtime);
        return TextTable.GetText("TEXT_ID_PRIOD", open, close);
    }

    /// <summary>Of a time that the server has written, in UTC.</summary>
    public static string GetTextDate(string? written) =>
        DateTime.TryParse(written, CultureInfo.InvariantCulture, out DateTime date)
            ? GetTextDate(TimeUtility.ConvertToUnixTime(date))
            : written ?? "";

    /// <summary>Day and time as the player's clock shows them.</summary>
    public static string GetTextDate(long unixtime)
    {
        DateTime date = TimeUtility.ConvertLocalFromUnixTime(unixtime);
        return TextTable.GetText("TEXT_ID_DATE_YEAR", date.Year, date.Month, date.Day, date.Hour, date.Minute);
    }

    public static string GetTextDay(long unixtime)
    {
        DateTime date = TimeUtility.ConvertLocalFromUnixTime(unixtime);
        return TextTable.GetText("TEXT_ID_DATE_YEAR_MONTH_DAY", date.Year, date.Month, date.Day);
    }

    public static long GetLeftLimitSecond(long unixtime) => TimeLimit.GetLeftLimitSecond(unixtime);

    /// <summary>The largest unit that fits: days, hours, minutes, and seconds when wanted.</summary>
    public static string GetTimeLimitText(long unixtime, bool flag_second, string? color = null) =>
        TimeLimit.GetTimeLimitText(unixtime, flag_second, color);

    /// <summary>For what the player must not overlook.</summary>
    public const string WARNING_COLOR = "C42A1B";

    /// <summary>For what the player has or gains.</summary>
    public const string GAIN_COLOR = "137A3B";

    /// <summary>For what the player lacks, on a dark ground.</summary>
    public const string MISSING_COLOR = "FF9D8F";

    public static string GetColorText(string text, string? color) => TimeLimit.GetColorText(text, color);

    public static Color ConvCode2Color(int code) => new((code >> 16 & 255) / 255f, (code >> 8 & 255) / 255f, (code & 255) / 255f, 1);

    public static bool IdCheckBoxAllChecked(List<CheckBox?>? check_box_list) =>
        check_box_list is not null && check_box_list.TrueForAll(box => !box.IsAlive() || box.IsAllChecked());

    public static void SetCheckBoxCheckFlag(List<CheckBox?>? check_box_list, bool flag_check) =>
        check_box_list?.ForEach(box => box.OrNull()?.SetCheckFlag(index: -1, flag_check));

    public static void CopyToClipBoard(string? data)
    {
        if (string.IsNullOrEmpty(data))
            return;
        App.Current.Input.Clipboard = data;
        PlatformToast.Show(TextTable.GetText("TEXT_ID_COPY_TO_CLIPBOARD"));
    }

    /// <summary>One mark a page, the current one different; a single page needs none.</summary>
    public static void UpdateViewNavi(GameObject? obj_navi_on, GameObject? obj_navi_off, int navi_max, int select_index)
    {
        if (!obj_navi_on.IsAlive() || !obj_navi_off.IsAlive() || obj_navi_off.Transform.Parent is not { } parent)
            return;
        obj_navi_on.Transform.SetAsFirstSibling();
        for (int i = 1; i < navi_max; i++)
        {
            Transform mark = i < parent.ChildCount ? parent.GetChild(i) : EngineObject.Instantiate(obj_navi_off, parent).Transform;
            if (mark.GameObject != obj_navi_off)
                mark.LocalScale = System.Numerics.Vector3.One;
            mark.GameObject.SetActive(true);
        }
        for (int i = Math.Max(1, navi_max); i < parent.ChildCount; i++)
            parent.GetChild(i).GameObject.SetActive(false);
        if (navi_max > 1)
            obj_navi_on.Transform.SiblingIndex = select_index;
        obj_navi_on.SetActive(navi_max > 1);
    }
}
