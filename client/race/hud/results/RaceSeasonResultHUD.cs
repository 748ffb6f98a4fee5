/*
 * Sums up several season races in steps: plates for the places, rewards, the table of points, and
 * the gauge of miles with its rewards. OnInitialized prepares the data and starts the opening
 * animation. After that the steps call one another, some through m_update_action, which OnUpdate
 * runs each frame, and others through events of the plates, the gauge and the reward windows. The
 * chain ends in WaitForPlayer, where a tap or the back key plays the closing animation and closes
 * the scene.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>What a stretch of season races has brought: places, points, the streak, and the miles on their way.</summary>
[SceneBehaviour]
public sealed partial class RaceSeasonResultHUD : Component
{
    /// <summary>
    /// Serves both as the position given to unfinished races and as the number of plates, so the
    /// last plate (index 5) gathers those races.
    /// </summary>
    private const int RETIRED_POSITION = 6;
    private const float SECONDS_A_RANGE = 0.2f;

    [SceneData]
    private Animator m_hud_animator = null!,
        m_total_animator = null!;

    [SceneData]
    private Label m_add_racer_point = null!,
        m_add_racer_point_join = null!,
        m_add_racer_point_completion = null!,
        m_add_racer_point_max_continuous_prize_count = null!,
        m_text_title_max_continuous_prize_count = null!,
        m_racer_point_before = null!,
        m_racer_point_after = null!,
        m_add_racer_point_total = null!,
        m_add_mile_point = null!;

    [SceneData]
    private RectTransform m_title_text = null!,
        m_content = null!;

    [SceneData]
    private RectTransform m_racer_class_root = null!;

    [SceneData]
    private GameObject m_result_title_root = null!,
        m_total_root = null!,
        m_season_mile = null!,
        m_mile_premium_pass_buff_root = null!;

    [SceneData]
    private GameObject m_go_on = null!;

    [SceneData]
    private Color m_plus_color = Color.FromBytes(18, 122, 59),
        m_minus_color = Color.FromBytes(238, 26, 48);

    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = new();
    private List<RaceResult> m_race_result_list = [];
    /// <summary>
    /// How many entries of the level list the gauge has filled so far; the mile rewards are taken
    /// from that many entries.
    /// </summary>
    private int m_season_mile_info_index;
    /// <summary>
    /// The step that waits for something frame by frame. It is set to an empty action before the
    /// next step starts, so that no step is begun twice.
    /// </summary>
    private Action m_update_action = static () => { };

    /// <summary>
    /// Both stay off until their part begins: the first in OnInitialized, the second in ShowTotal.
    /// </summary>
    protected override void OnCreated() => m_hud_animator.Enabled = m_total_animator.Enabled = false;

    protected override void OnUpdate() => m_update_action();

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        m_args = args.Length > 0 && args[0] is SceneArgs given ? given : new SceneArgs();
        // Cloned because the loop below overwrites positions, which the caller's list should not
        // see.
        m_race_result_list = m_args.ResultList.DeepClone()!;
        // A negative time marks a race that wasn't finished; whatever position it came with is
        // replaced.
        foreach (RaceResult retired in m_race_result_list.FindAll(static race => race.time < 0))
            retired.position = RETIRED_POSITION;
        // Asks for the icons of the rewards now, well before the windows that list them open.
        BackgroundLoader.RequestIconList([
            .. LevelsOf(m_args.RacerPointInfo).Concat(LevelsOf(m_args.SeasonPointInfo)).SelectMany(static level => level.addItemList),
            .. m_args.ResultRewardList,
        ]);
        RaceTitleBar.Instantiate(
            new RaceTitleBar.SetupParams { Title = m_race_result_list.FirstOrDefault()?.raceName ?? "", Parent = m_title_text }
        );
        foreach (GameObject? part in (GameObject?[])[m_result_title_root, m_total_root, m_season_mile])
            part?.SetActive(false);
        m_mile_premium_pass_buff_root.SetActive(UserDataHolder.UserInfo.HasPremiumPass);
        if (args.Length > 1 && args[1] is Action on_finished)
            scene.OnFinished.AddListener(_ => on_finished());
        // The class picture is that of the first level-up if there is one, and RankText otherwise.
        // Without racer point info no class is shown.
        if (m_args.RacerPointInfo is { } points)
            ClassLayout
                .Instantiate(new ClassLayout.Arg(points.levelUpList is [var first, ..] ? first.image : m_args.RankText, m_racer_class_root))
                ?.RectTransform?.Fill();
        DialogShade.Lift(); // that of the race's result
        m_hud_animator.Enabled = true;
        m_hud_animator.PlayNow("RaceResult_In");
        m_update_action = update_WaitIn;
    }

    private static IEnumerable<LevelUpInfo> LevelsOf(AddLevelUpPointInfo? info) => info?.levelUpList ?? [];

    private void update_WaitIn()
    {
        if (!m_hud_animator.HasEnded())
            return;
        // The plates go on by their own event, not by frames, so nothing is left to poll here.
        m_update_action = static () => { };
        m_result_title_root.SetActive(true);
        ShowPlate(0);
    }

    /// <summary>A plate for each place, the last one for races that weren't finished.</summary>
    private void ShowPlate(int index)
    {
        RaceRacerPlate? plate = null;
        // Index 6 is past the last plate: plate stays null and the rewards follow.
        if (index < RETIRED_POSITION)
        {
            // Positions count from 1 and indexes from 0: index 2 gathers the third places. A place
            // without races still gets its plate, with 0 times and 0 points.
            List<RaceResult> races = m_race_result_list.FindAll(race => race.position == index + 1);
            plate = RaceRacerPlate.Instantiate(
                new RaceRacerPlate.SetupParamsForSeasonResult
                {
                    Data = new RankData { ResultRank = (RankData.Rank)index },
                    Times = races.Count,
                    RacerPoint = races.Sum(static race => race.addRacerPointPosition),
                    SeasonPoint = races.Sum(static race => race.addSeasonPoint),
                    PlusColor = m_plus_color,
                    MinusColor = m_minus_color,
                    Base = new RaceRacerPlate.BaseParams { ListIndex = index, Parent = m_content },
                }
            );
        }
        // Each plate starts the next when its animation ends. After the last one, OpenRewards gets
        // ShowTotal as its callback; when it returns false, ShowTotal is called here instead, or
        // the screen would stop.
        if (plate is not null)
            plate.OnEndAnimation += ended => ShowPlate(ended + 1);
        else if (
            index < RETIRED_POSITION
            || !IResultWindows.Current.OpenRewards(m_args.ResultRewardList, ShowTotal, "TEXT_ID_UI_REWARD_SEASON")
        )
            ShowTotal();
    }

    private void ShowTotal()
    {
        m_total_root.SetActive(true);
        m_total_animator.Enabled = true;
        // Both sums come from the races themselves, the same figures that the plates show by
        // place.
        int miles = m_race_result_list.Sum(static race => race.addSeasonPoint),
            places = m_race_result_list.Sum(static race => race.addRacerPointPosition);
        Show(m_add_racer_point, places);
        Show(m_add_racer_point_join, m_args.RacerPointJoin);
        Show(m_add_racer_point_completion, m_args.RacerPointCompletion);
        Show(m_add_racer_point_max_continuous_prize_count, m_args.RacerPointMaxContinuousPrizeCount);
        // For example, 30 for places, 5 for joining, 10 for completion and 0 for the streak make
        // 45.
        Show(
            m_add_racer_point_total,
            places + m_args.RacerPointJoin + m_args.RacerPointCompletion + m_args.RacerPointMaxContinuousPrizeCount
        );
        m_text_title_max_continuous_prize_count.Show(StreakText(m_args.BeforeMaxContinuousPrizeCount, m_args.AfterMaxContinuousPrizeCount));
        if (m_args.RacerPointInfo is { } points)
        {
            Show(m_racer_point_before, points.oldTotalPoint);
            m_racer_point_after.ShowSigned(points.totalPoint, m_plus_color, m_minus_color);
        }
        m_add_mile_point.ShowSigned(miles, m_plus_color, m_minus_color);
        SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_ResultWindow);
        m_total_animator.PlayNow("SeasonCupResult_In");
        // Polls until the table's animation has ended, then goes on to the miles once.
        m_update_action = () =>
        {
            if (!m_total_animator.HasEnded())
                return;
            m_update_action = static () => { };
            ShowMiles();
        };

        // Groups thousands and still writes a lone 0: 12500 becomes 12,500 where the culture uses
        // commas.
        static void Show(Label? label, long value) => label.Show(value.ToString("#,0"));
    }

    /// <summary>
    /// Picks the text by the longest streak before and after. 1 to 3 is told as a first streak of
    /// 3, 3 to 5 names both numbers, and 3 to 3 is no change.
    /// </summary>
    internal static string StreakText(int before, int after)
    {
        const string TITLE = "TEXT_ID_SEASON_CUP_WINNING_STREAK_COUNT_TITLE";
        // Tested first, so an after value below 2 reads as no streak whatever came before.
        if (after < 2)
            return TextTable.GetText(TITLE + "_NONE");
        if (before < 2)
            return TextTable.GetText(TITLE + "_FIRST", after);
        return after == before
            ? TextTable.GetText("TEXT_ID_SEASON_CUP_WINNING_STREAK_COUNT_NO_CHANGE")
            : TextTable.GetText(TITLE, before, after);
    }

    private void ShowMiles()
    {
        // The gauge lies under m_season_mile, which is still switched off here, so the search has
        // to include inactive objects. Without a gauge or mile info the screen goes straight to
        // waiting for the player.
        if (
            m_season_mile.GetComponentInChildren<GaugeComponent>(includeInactive: true) is not { } gauge
            || m_args.SeasonPointInfo is not { } miles
        )
        {
            WaitForPlayer();
            return;
        }
        // Stops at the first entry whose nextPoint is negative; entries after it give no range
        // either.
        GaugeComponent.GaugeRange[] ranges =
        [
            .. miles
                .levelUpList.TakeWhile(static level => level.nextPoint >= 0)
                .Select(static level => new GaugeComponent.GaugeRange(level.totalPoint, level.nextTotalPoint)),
        ];
        gauge.OnMaxGauge += static _ => SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_Gage_Effect);
        // A full range counts as one entry reached. The gauge is then resumed, and when it can't
        // go on the rewards are told.
        gauge.OnEndMaxGauge += running =>
        {
            m_season_mile_info_index++;
            if (!running.Resume())
                TellRewards(running); // the last step of all
        };
        gauge.OnEnd += TellRewards;
        m_season_mile.SetActive(true);
        gauge.IsWaitInvokeEvnet = false;
        // A full skip passes over the separate steps, so the count is set directly: with 4 entries
        // it becomes 3.
        gauge.SetEnableFullSkip(_ => m_season_mile_info_index = miles.levelUpList.Count - 1);
        // Comes last, when the handlers are in place and the gauge's object is active.
        gauge.StartGaugeAnimationWithWindowIn(miles.oldTotalPoint, miles.totalPoint, SECONDS_A_RANGE, ranges);

        void TellRewards(GaugeComponent running)
        {
            // Takes entries from the start of the list: a count of 2 gives the items of the first
            // two, and 0 gives none.
            List<SimpleItem> rewards = [.. miles.levelUpList.Take(m_season_mile_info_index).SelectMany(static level => level.addItemList)];
            if (!IResultWindows.Current.OpenRewards(rewards, GoOn, "TEXT_ID_UI_REWARD_SEASON", "TEXT_ID_UI_REWARD_SEASON_STEP"))
                WaitForPlayer();

            // Runs as the reward window's callback and lets the gauge continue; if there is
            // nothing to resume, the player's turn comes.
            void GoOn()
            {
                if (!running.Resume())
                    WaitForPlayer();
            }
        }
    }

    private void WaitForPlayer()
    {
        m_go_on.SetActive(true);
        m_update_action = update_WaitUserOperate;
    }

    private void update_WaitUserOperate()
    {
        // Either a release of pointer 0 or the back key is enough, but neither counts while
        // DialogRoot.IsBelowMessage is true.
        if (DialogRoot.IsBelowMessage || !CommonInput.IsPull(0) && !App.Current.Input.IsBackReleased)
            return;
        ButtonExEscManager.NotifyExecuteESC();
        SoundStock.OnTapped(App.Current.Clock.FrameNumber);
        // Counterpart of the Lift in OnInitialized.
        DialogShade.Rise();
        m_hud_animator.PlayNow("RaceResult_Out");
        // The scene closes only after the closing animation, and the action is emptied first so
        // that it closes once.
        m_update_action = () =>
        {
            if (!m_hud_animator.HasEnded())
                return;
            m_update_action = static () => { };
            m_scene_object.CloseSelfScene();
        };
    }
}
