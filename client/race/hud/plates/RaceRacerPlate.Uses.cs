/*
 * Builds a racer's plate for four lists: entry, paddock, race result and season result. Each has a
 * parameter class and an Instantiate overload, which calls Make for a plate with many of its parts
 * hidden, then turns on and fills what that list needs. If Make yields null, the overload passes
 * the null on. ShowTime and Offer serve the race result; the season list loads a template of its
 * own.
 */
namespace Tavrin.Client.Race;

/// <summary>The four lists that plates stand in.</summary>
public sealed partial class RaceRacerPlate
{
    public sealed class BaseParams
    {
        /// <summary>Comes back with every call.</summary>
        public int ListIndex;
        public Transform? Parent;
    }

    public sealed class SetupParamsForEntry
    {
        public EntryData Data = new();
        public BaseParams Base = new();
    }

    public sealed class SetupParamsForPaddock
    {
        public MachineData Data = new();

        /// <summary>The machine; it becomes the plate's own.</summary>
        public Texture? Picture;
        public BaseParams Base = new();
    }

    public sealed class SetupParamsForResult
    {
        public RankData Data = new();

        /// <summary>None hides the button.</summary>
        public Action<int>? OnPreview,
            OnDetail,
            OnInvite;

        /// <summary>The own racer's wins in a row.</summary>
        public int WinsCount;

        /// <summary>Milliseconds of the first in the list; 0 shows no distance.</summary>
        public long BestTime;

        /// <summary>The machine; it becomes the plate's own.</summary>
        public Texture? Picture;

        /// <summary>Shows a row once more, without a sound. The picture stays the other plate's.</summary>
        public bool IsCopy;
        public BaseParams Base = new();
    }

    public sealed class SetupParamsForSeasonResult
    {
        public RankData Data = new();
        public int RacerPoint,
            SeasonPoint,
            Times;
        public Color PlusColor = Color.White,
            MinusColor = Color.White;
        public BaseParams Base = new();
    }

    public static RaceRacerPlate? Instantiate(SetupParamsForEntry setup)
    {
        if (Make(TEMPLATE_PATH, setup.Base) is not { } plate)
            return null;
        plate.m_race_order_text.Show(setup.Data.RaceOrder.ToString());
        plate.ShowMachineName(setup.Data.MachineName);
        plate.ShowRating(setup.Data.TotalStatus);
        return plate;
    }

    public static RaceRacerPlate? Instantiate(SetupParamsForPaddock setup)
    {
        if (Make(TEMPLATE_PATH, setup.Base) is not { } plate)
            return null;
        MachineData data = setup.Data;
        plate.m_lane_no_image.Show(data.LaneNo - 1);
        plate.m_racer_name.Show(data.RacerName);
        plate.ShowMachineName(data.MachineName);
        // Without a rating the layout stays as HideAll left it, switched off.
        if (data.TotalStatus > 0)
            plate.ShowRating(data.TotalStatus);
        plate.ShowRacer(data.UserDisplayData, data.IsOwn, data.RacerClass);
        plate.ShowPicture(setup.Picture);
        // HideAll does not cover this object, so it is set both ways here.
        plate.m_time_ranking_obj?.SetActive(data.TotalStatus > 0);
        return plate;
    }

    public static RaceRacerPlate? Instantiate(SetupParamsForResult setup)
    {
        if (Make(TEMPLATE_PATH, setup.Base, setup.IsCopy) is not { } plate)
            return null;
        RankData data = setup.Data;
        // The rank goes in unshifted, while lanes are shifted by one: lane 1 takes image 0.
        plate.m_rank_image.Show((int)data.ResultRank);
        plate.m_lane_no_image.Show(data.LaneNo - 1);
        plate.m_racer_name.Show(data.RacerName);
        plate.ShowMachineName(data.MachineName);
        plate.ShowTime(data, setup.BestTime);
        plate.ShowRacer(data.UserDisplayData, data.IsOwn, data.RacerClass);
        plate.ShowPicture(setup.Picture, setup.IsCopy);
        plate.Offer(plate.m_preview_button, setup.OnPreview);
        plate.Offer(plate.m_detail_button, setup.OnDetail);
        plate.Offer(plate.m_invite_button, setup.OnInvite);
        // Other racers keep the wins plate hidden by HideAll; WinsCount matters for the own row
        // alone.
        if (!data.IsOwn)
            return plate;
        plate.m_go_wins_plate?.SetActive(setup.WinsCount > 0);
        if (setup.WinsCount > 0)
            plate.m_text_wins_plate.Show(TextTable.GetText("TEXT_ID_PVP_ENTRY_CONSECUTIVE_WINS", setup.WinsCount));
        return plate;
    }

    public static RaceRacerPlate? Instantiate(SetupParamsForSeasonResult setup)
    {
        if (Make(TEMPLATE_PATH_SEASON, setup.Base) is not { } plate)
            return null;
        plate.m_rank_image.Show((int)setup.Data.ResultRank);
        plate.m_times_text.Show($"x{setup.Times}");
        // Zero times lays the cover over the place. HideAll leaves this object alone, so false
        // must be written too.
        plate.m_obj_none?.SetActive(setup.Times == 0);
        plate.m_racer_point_text.ShowSigned(setup.RacerPoint, setup.PlusColor, setup.MinusColor);
        plate.m_mile_point_text.ShowSigned(setup.SeasonPoint, setup.PlusColor, setup.MinusColor);
        return plate;
    }

    /// <summary>
    /// Shows either a time with speed and gap, or the reason for retiring. A result time below 1
    /// counts as no time, and then has_speed is false too, whatever AverageSpeed holds.
    /// </summary>
    private void ShowTime(RankData data, long best_time)
    {
        if (m_time_layout is null)
            return;
        m_time_layout.SetActive(true);
        bool has_time = data.ResultTime >= 1,
            has_speed = has_time && data.AverageSpeed > 0;
        if (has_time)
        {
            m_result_time.Show(RaceUtility.RaceTimeToString(data.ResultTime));
            // HideAll skips both labels, so each branch hides the one that the other branch shows.
            m_retire_reason.Hide();
            if (has_speed)
                m_average_speed_text.Show(RaceUtility.RaceSpeedToString(RaceUtility.RaceSpeedMPerSForKmPerH(data.AverageSpeed)));
            // With a best time of 82200 ms, a result of 83450 ms shows +1.250. A row that equals
            // the best gets no gap, nor does any row when BestTime is 0; the label then stays
            // hidden from HideAll.
            if (best_time > 0 && data.ResultTime > best_time)
                m_text_gap.Show($"+{(data.ResultTime - best_time) / 1000f:0.000}");
        }
        else
        {
            m_result_time.Hide();
            m_retire_reason.Show(RaceUtility.GetTextDataForRetirePlate(data.RetireReason));
        }
        m_average_speed_obj?.SetActive(has_speed);
        m_average_speed_text.OrNull()?.Transform.Parent?.GameObject.SetActive(has_speed);
    }

    /// <summary>
    /// Turns a hidden button on when a callback was given. The listener reads m_list_index at the
    /// click, long after Make has set it, so the action learns which row was pressed.
    /// </summary>
    private void Offer(Button? button, Action<int>? action)
    {
        if (button == null || action is null)
            return;
        button.GameObject.SetActive(true);
        button.Clicked.SetListener(() => action(m_list_index));
    }
}
