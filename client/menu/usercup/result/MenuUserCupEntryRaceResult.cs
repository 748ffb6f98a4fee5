/*
 * Shows the matches of one cup round at a time, with a pager to change rounds. Setup picks the
 * first page from what ReadOpening stored, and changeActivePage requests that round's matches and
 * hands them to ShowMatches, which rebuilds the list. ShowMatches also sets the round to wait for;
 * OnUpdate watches its start time and then either leaves for the cup's top screen or loads the
 * page again. Watching a race passes along a way back that reopens the same round at the same
 * scroll position.
 */
using System.Numerics;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUserCupManager;

namespace Tavrin.Client.Menu;

/// <summary>The races of a cup, a page for each round. The player's own stands on top.</summary>
[SceneBehaviour]
public sealed class MenuUserCupEntryRaceResult : UserCupScreen
{
    /// <param name="Place">Of the list: 1 = its top.</param>
    private sealed record AtRound(int Round, float Place) : Opening;

    [SceneData]
    private RectTransform m_obj_side_select = null!;

    [SceneData]
    private Label m_text_title = null!,
        m_text_period = null!;

    [SceneData]
    private UserCupRaceResultPlate m_my_race_result = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private GameObject m_obj_not_run = null!,
        m_obj_all_races = null!;
    private SideSelect? m_side_select;
    private int m_start_round;
    private float m_start_place = 1;

    /// <summary>The player runs in it next, or looks at its page, and it hasn't been run yet.</summary>
    private UserCupSchedule? m_awaited;

    private protected override Footer.ChangeSelectInfo FooterInfo => BackTo(() => MenuUserCupEntryTop.ChangeScene(m_manager));

    /// <param name="round">0 = the last one that was run.</param>
    public static SceneRequest? ChangeScene(MenuUserCupManager manager, int round) => ChangeScene(manager, round, place: 1);

    private static SceneRequest? ChangeScene(MenuUserCupManager manager, int round, float place) =>
        Change(SceneID.UserCupEntryRaceResult, new AtRound(round, place) { Manager = manager });

    private protected override void ReadOpening(Opening opening)
    {
        if (opening is AtRound start)
            (m_start_round, m_start_place) = (start.Round, start.Place);
    }

    protected override void Setup()
    {
        if (m_manager.UserCupEnterHome is not { } cup)
        {
            Show();
            return;
        }
        m_text_title.Text = cup.name;
        m_text_period.Text = GetPeriodDateTimeText(cup.startAt, cup.endAt, DateTimeTextType.Long);
        // The rounds up to the cup's current one, or the whole schedule while that is 0. Pages
        // count from 0 and rounds from 1, so the schedule has to be in round order without gaps.
        List<string> reached =
        [
            .. cup.scheduleList.Where(one => cup.round == 0 || one.round <= cup.round).Select(static one => one.roundText),
        ];
        // The pager doesn't move by itself; changeActivePage moves it once the matches have
        // arrived, so its title and the list stay in step when a request fails.
        var pager = new SideSelect.Arg(title: "", select_index: 0, reached, flag_auto_change_index: false, parent: m_obj_side_select);
        pager.OnChanged.AddListener(page =>
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            changeActivePage(cup, page);
        });
        m_side_select = SideSelect.Instantiate(pager);
        // A start round outside the reached ones falls back to the last round run, and that to
        // round 1. With 4 rounds reached, 2 opens page 1; 0 or 5 with a last round of 3 opens page
        // 2.
        changeActivePage(
            cup,
            Math.Max(1, m_start_round >= 1 && m_start_round <= reached.Count ? m_start_round : cup.GetLastRound()) - 1,
            m_start_place
        );
    }

    private void changeActivePage(UserCup cup, int page, float place = 1)
    {
        if (cup.scheduleList.ElementAtOrDefault(page) is not { } schedule)
            Show();
        else
            m_manager.RequestUserCupRaceResultHome(schedule.round, matches =>
            {
                // The answer can come after the screen has been destroyed.
                if (this == null)
                    return;
                Show();
                if (matches is null)
                    return; // the page stays, with its own name
                m_side_select?.ChangeIndex(page);
                ShowMatches(cup, schedule, matches, place);
            });
    }

    /// <summary>Who runs in it sees the race before its result.</summary>
    protected override void OnUpdate()
    {
        if (m_awaited is not { } round || TimeUtility.GetNowUnixTime() <= round.startAt || !IsAtRest)
            return;
        // Cleared first, so that the step below is taken once and not again in each frame.
        m_awaited = null;
        // A spectator gets the same page again, now with its result. If that is still empty,
        // ShowMatches sets no new wait, because the start time has passed.
        if (m_manager.UserCupEnterHome is { } cup && cup.GetMyEntry() is null)
            changeActivePage(cup, round.round - 1);
        else
            MenuUserCupEntryTop.ChangeScene(m_manager);
    }

    private void ShowMatches(UserCup cup, UserCupSchedule schedule, List<UserCupMatchResult> matches, float place)
    {
        m_scroll_rect.Content!.GameObject.RemoveChildren();
        m_my_race_result.GameObject.SetActive(false);
        m_obj_not_run.SetActive(matches.Count == 0);
        m_obj_all_races.SetActive(matches.Count > 1);
        string? own_id = cup.GetMyEntry()?.profileId;
        // An entrant waits for the cup's current round, whichever page is open; a spectator only
        // for the page itself, and only while it is empty and still ahead.
        m_awaited =
            own_id is not null ? cup.scheduleList.Find(one => one.round == cup.round)
            : matches.Count == 0 && schedule.startAt > TimeUtility.GetNowUnixTime() ? schedule
            : null;
        foreach (UserCupMatchResult match in matches)
        {
            List<UserCupRaceResult> racers = [.. match.raceResultList.OrderBy(static racer => racer.position)];
            // The race is watched from the player's own entry, or else the winner's. With fewer
            // than two racers there is nothing to watch, and the plate gets no action.
            UserCupRaceResult? own = racers.Find(racer => racer.profileId == own_id),
                followed = racers.Count < 2 ? null : own ?? racers.Find(static racer => racer.position == 1);
            var plate = new UserCupRaceResultPlate.Arg(
                TextTable.GetText("TEXT_ID_MATCH_RACE_RESULT", schedule.round, match.matchBlock),
                GetDateTimeText(schedule.startAt, DateTimeTextType.Short),
                racers,
                own,
                followed is { raceEntryId: > 0 } ? () => Watch(followed, cup.name, schedule.round) : null
            );
            UserCupRaceResultPlate.Instantiate(plate, m_scroll_rect.Content);
            // The player's race is repeated on top only when there are several; a single one
            // already stands alone in the list.
            if (own is null || matches.Count == 1)
                continue;
            m_my_race_result.GameObject.SetActive(true);
            m_my_race_result.SetArg(plate);
        }
        // The position is a share of the content's height, so the new plates must be laid out
        // before it is set.
        App.Current.Interface.LayoutNow();
        m_scroll_rect.NormalizedPosition = new Vector2(0, place);
    }

    /// <summary>After it the player is here again, where he was.</summary>
    private void Watch(UserCupRaceResult race, string cup_name, int round)
    {
        (MenuUserCupManager manager, float place) = (m_manager, m_scroll_rect.NormalizedPosition.Y);
        MenuUserCupRaceIntroduction.ChangeScene(manager, race, cup_name, round, () => ChangeScene(manager, round, place));
    }
}
