using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What the clock changes while the screen stands: an entry closes, an entered machine's race starts, its result is there.
public sealed partial class MenuRaceSelectSeasonCupTop
{
    /// <summary>So long after a look at a season that is still being counted the screen looks again.</summary>
    private const int COUNTING_SECOND = 20;

    [SceneData]
    private Label m_text_dead_line_caption = null!;

    private long m_followed;
    private long m_shown_at;
    private bool m_can_enter;

    /// <summary>The race itself only tells when its entry closes.</summary>
    private void AskForNextStart(bool needs_it, Action on_ready)
    {
        m_manager!.StartsAt = 0;
        if (!needs_it)
        {
            on_ready();
            return;
        }
        m_manager.RequestSeasonRaceList(_ =>
        {
            m_manager.StartsAt = NextStart(m_manager.SeasonRaceList, TimeUtility.GetNowUnixTime());
            on_ready();
        });
    }

    internal static long NextStart(List<SeasonRace>? seasons, long now) =>
        (seasons ?? [])
            .SelectMany(static season => season.raceScheduleList)
            .Select(static race => race.startAt)
            .Where(start => start > now)
            .DefaultIfEmpty()
            .Min();

    /// <summary>A machine that is entered can't be changed any more shortly before its race.</summary>
    private bool IsWaitingForRace(RaceInfo? race) =>
        race is not null && !IsOver && m_manager!.IssetAutoEntry && TimeUtility.GetNowUnixTime() >= race.entryDeadlineTimestamp;

    /// <summary>All races have run; what is left is the wait for the next season.</summary>
    private bool IsOver => m_manager?.SeasonInfo?.raceIndex < 0;

    protected override void OnUpdate()
    {
        if (m_manager?.SelectRaceInfo is not { } race)
            return;
        long now = TimeUtility.GetNowUnixTime(),
            until = IsOver ? Math.Max(m_manager.SeasonInfo!.lastAt, m_shown_at + COUNTING_SECOND)
            : m_manager.StartsAt > 0 ? m_manager.StartsAt
            : race.entryDeadlineTimestamp;
        bool is_late = IsOver && now > m_manager.SeasonInfo!.lastAt;
        m_text_dead_line_caption.Text = TextTable.GetText(
            is_late ? "TEXT_ID_AGGREGATING"
            : IsOver ? "TEXT_ID_UI_SEASON_NEXT_IN"
            : m_manager.StartsAt <= 0 ? "TEXT_ID_UI_ENTRY_CLOSES"
            : now < until ? "TEXT_ID_UI_ENTERED_STARTS"
            : "TEXT_ID_UI_RACE_RUNS"
        );
        var left = TimeSpan.FromSeconds(Math.Max(0, until - now));
        m_text_dead_line_num.Text = is_late ? "" : TextTable.GetText("TEXT_ID_HOUR_MINUTE_SECOND", left.Hours, left.Minutes, left.Seconds);
        if (m_can_enter && IsWaitingForRace(race))
            updateViewRaceInfo(m_manager.SeasonInfo, race, m_manager.StartLaneAutoEntory);
        if (now > until && until != m_followed && IsAtRest && !m_scene_object.IsLeaving)
            Follow(until);
    }

    /// <summary>The result, or the next season, comes to the player; who hasn't entered sees the next race.</summary>
    private void Follow(long time)
    {
        m_followed = time;
        if (IsOver || m_manager!.StartsAt > 0)
            MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup);
        else
            ShowNextRace();
    }
}
