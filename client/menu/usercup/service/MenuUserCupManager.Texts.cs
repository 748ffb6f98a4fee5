/*
 * Turns the raw values of a cup (Unix times, race times, room codes, fees, ranks, rule groups)
 * into texts for the screens. The methods are static and touch none of the manager's state, so
 * they need no instance and no order of calls. Special values such as zero, negative numbers or
 * null are tested first and get a text of their own, and only what remains is formatted as a
 * number or date. ShowFee goes further than the rest and writes straight into an icon and a label.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.UserCupRaceInfoPlate;

namespace Tavrin.Client.Menu;

// How dates, times, room keys and rules are written.
public sealed partial class MenuUserCupManager
{
    public enum DateTimeTextType
    {
        Long,
        Short,
        VeryShort,
    }

    /// <summary>
    /// The value is the index into TextIdPartsUnlimitedRegulationName, so both must keep the same
    /// order: Chassis = 2 takes the third text id. Num comes out as 6, the count of the real types,
    /// and has no text id.
    /// </summary>
    public enum RegulationType
    {
        Body,
        Moter,
        Chassis,
        Roller,
        BodySkill,
        AwakeningSkill,
        Num,
    }

    /// <summary>
    /// Width to which GetSelectRoomCodeString pads a code with zeros.
    /// </summary>
    public const int RoomCodeDigit = 8;

    /// <summary>By type.</summary>
    private static readonly string[] TextIdPartsUnlimitedRegulationName =
    [
        "TEXT_ID_MACHINE_BODY_LIST_00000",
        "TEXT_ID_MOTOR_LIST_00000",
        "TEXT_ID_CHASSIS_LIST_00000",
        "TEXT_ID_ROLLAR_LIST_00000",
        "TEXT_ID_BODY_SKILL_LIST_00000",
        "TEXT_ID_AWAKENING_LIST_00000",
    ];

    /// <summary>
    /// A name in the record wins, even for group 0. A nameless group 0 means no limit and takes the
    /// text of its type; null, or a nameless group with another id, gives an empty text.
    /// </summary>
    public static string GetRegulationName(RaceRegulationGroup? group, RegulationType type) =>
        group switch
        {
            { name.Length: > 0 } => group.name,
            { raceRegulationGroupId: 0 } => TextTable.GetText(TextIdPartsUnlimitedRegulationName.ElementAtOrDefault((int)type)),
            _ => "",
        };

    /// <summary>
    /// A missing detail is replaced by a blank record before GroupOf reads it, so callers may pass
    /// null.
    /// </summary>
    public static string GetRegulationName(RaceRegulationDetail? detail, RegulationType type) =>
        GetRegulationName(GroupOf(detail ?? new RaceRegulationDetail()), type);

    /// <summary>
    /// VeryShort leaves out the minutes only on the full hour: 18:00 is written with month, day and
    /// hour, while 18:30 falls through to the arm shared with Short. The guarded arm must therefore
    /// stand before the shared one.
    /// </summary>
    public static string GetDateTimeText(long unixtime, DateTimeTextType type)
    {
        DateTime at = TimeUtility.ConvertLocalFromUnixTime(unixtime);
        return type switch
        {
            DateTimeTextType.Long => TextTable.GetText("TEXT_ID_ENTRY_HOME_DATE", at.Year, at.Month, at.Day, at.Hour, at.Minute),
            DateTimeTextType.VeryShort when at.Minute == 0 => TextTable.GetText("TEXT_ID_RACE_OPEN_TIME_1", at.Month, at.Day, at.Hour),
            DateTimeTextType.Short or DateTimeTextType.VeryShort => TextTable.GetText(
                "TEXT_ID_ENTRY_HOME_RACE_RESULT_DATE",
                at.Month,
                at.Day,
                at.Hour,
                at.Minute
            ),
            _ => "",
        };
    }

    public static string GetTimeOfDayText(long unixtime)
    {
        DateTime at = TimeUtility.ConvertLocalFromUnixTime(unixtime);
        return TextTable.GetText("TEXT_ID_BBS_TIME", at.Hour, at.Minute);
    }

    /// <summary>
    /// Each end is written on its own, so with VeryShort a period from 18:00 to 19:30 shows minutes
    /// only at its end.
    /// </summary>
    public static string GetPeriodDateTimeText(long startAt, long endAt, DateTimeTextType type) =>
        TextTable.GetText("TEXT_ID_ENTRY_HOME_COMPETITION_PERIOD", GetDateTimeText(startAt, type), GetDateTimeText(endAt, type));

    /// <param name="flag_zero">Also when the time is up; otherwise there is no text then.</param>
    public static string GetTimeLimitText(long limitAt, bool flag_zero, ScheduleType type) =>
        !flag_zero && MenuUtility.GetLeftLimitSecond(limitAt) < 1
            ? ""
            : TextTable.GetText(
                type switch
                {
                    ScheduleType.Race => "TEXT_ID_RACE_RECEPTION_TIME_2",
                    ScheduleType.Machine => "TEXT_ID_UI_CUP_MACHINE_TIME",
                    _ => "TEXT_ID_LIMIT_RECEPTION",
                },
                MenuUtility.GetTimeLimitText(limitAt, flag_second: true)
            );

    /// <summary>-1 for what the server sends in place of a time.</summary>
    public static long GetValidRaceTime(long race_time) => race_time is >= 0 and < int.MaxValue ? race_time : -1;

    /// <summary>
    /// A time of 0 is still a time; a negative one, or one from int.MaxValue up, gets the text for
    /// not having taken part.
    /// </summary>
    public static string RaceTimeToString(long race_time) =>
        GetValidRaceTime(race_time) < 0
            ? TextTable.GetText("TEXT_ID_PLOFILE_GP_NO_PARTICIPATION_2")
            : RaceUtility.RaceTimeToString(race_time);

    /// <summary>
    /// The special codes are picked out before the formatting, which would otherwise write them as
    /// digits. An ordinary code is padded with zeros: 1234 becomes 00001234.
    /// </summary>
    public static string GetSelectRoomCodeString(int room_code) =>
        room_code < 0 ? TextTable.GetText("TEXT_ID_ENTRY_HOME_MATHIAWASE_OPEN")
        : room_code == CupKey.Secret ? TextTable.GetText("TEXT_ID_UI_CUP_KEY_SECRET")
        : room_code.ToString($"D{RoomCodeDigit}");

    /// <summary>A cup without a fee says so, in place of a coin and 0.</summary>
    internal static void ShowFee(Image icon, Label text, SimpleItem fee)
    {
        icon.GameObject.SetActive(fee.quantity > 0);
        text.Text = fee.quantity > 0 ? fee.quantity.ToCommaString() : TextTable.GetText("TEXT_ID_UI_CUP_FREE");
        // Without a fee the icon is hidden, so no sprite is loaded for it.
        if (fee.quantity > 0)
            MenuUtility.LoadConsumeIconSprite(icon, fee.itemId);
        MenuShopPlate.ShowPayable(fee.itemId, fee.quantity, icon.GameObject, text.GameObject);
    }

    /// <summary>
    /// Zero and negative quantities both read as free, the same limit as in ShowFee.
    /// </summary>
    internal static string GetFeeText(int quantity) =>
        quantity > 0
            ? TextTable.GetText("TEXT_ID_NEW_RACE_GUESUT_COST_COIN", quantity.ToCommaString())
            : TextTable.GetText("TEXT_ID_UI_CUP_FREE");

    /// <summary>Who has left the course has none.</summary>
    internal static string GetRankText(int rank) => rank < 1 ? "--" : TextTable.GetText("TEXT_ID_RACE_INFO_REWARD_1", rank);

    internal static string GetRoundText(int round) => TextTable.GetText("TEXT_ID_ENTRY_HOME_PROGRESS", round);

    /// <summary>Who isn't in the cup has none.</summary>
    internal static string GetPointText(int? points) =>
        TextTable.GetText("TEXT_ID_ENTRY_HOME_PROGRESS_POINT_1", points?.ToString() ?? "--");

    /// <summary>
    /// Places 4 to 10 are written with both bounds, a single place (3 to 3) with its end alone.
    /// </summary>
    internal static string GetRewardRangeText(UserCupReward reward) =>
        reward.rangeStart < reward.rangeEnd
            ? TextTable.GetText("TEXT_ID_REWARD_NAME_ENTRY", reward.rangeStart, reward.rangeEnd)
            : TextTable.GetText("TEXT_ID_REWARD_NAME_RANK", reward.rangeEnd);
}
