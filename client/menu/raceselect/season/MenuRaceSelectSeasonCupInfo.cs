/*
 * Leads through the end of one season and the start of the next as a chain of steps. Gather
 * fetches the result of the ended season, Setup picks the first step, and Go stores the current
 * step and calls the method that shows it. That method names its successor: it calls Go from a
 * callback when its display is closed, or at once when it has nothing to show. The time ranking
 * leaves for another scene, and the last step asks about the season again before LeadOn chooses
 * where the road goes.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Between two seasons: the end of the old one, the class, the rewards, the board, the time ranking, the start of the new one.
/// What has nothing to show is passed over.</summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectSeasonCupInfo : MenuScreen
{
    /// <summary>
    /// The order of the steps lies in the methods that name the next one, not in these values. Num
    /// has no case in Go.
    /// </summary>
    public enum ProcType
    {
        FinishSeason,
        ClassDemo,
        GainItemBestClass,
        GainItem,
        ClassResult,
        TimeRankingResult,
        StartSeason,
        Finish,
        Num,
    }

    private sealed record Opening
    {
        public MenuRaceSelectManager Manager { get; init; } = new();
        public bool StartsSeason { get; init; }

        /// <summary>0 = none has ended.</summary>
        public int EndedSeason { get; init; }
    }

    /// <summary>
    /// The second way in is for a class that stayed the same, when one class is shown instead of
    /// two.
    /// </summary>
    private const string RESULT_IN = "Change_ResultIn",
        RESULT_IN_2 = "Change_ResultIn2",
        RESULT_OUT = "Change_ResultOut";

    [SceneData]
    private Celebration m_celebration = null!;

    [SceneData]
    private Animator m_anime_result = null!;

    [SceneData]
    private RectTransform m_obj_result_class_old = null!;

    [SceneData]
    private RectTransform m_obj_result_class_new = null!;

    [SceneData]
    private RectTransform m_obj_result_class_not_change = null!;

    [SceneData]
    private Label m_text_season_info = null!;

    [SceneData]
    private Label m_text_race_count = null!;

    [SceneData]
    private Label m_text_win_count = null!;

    [SceneData]
    private Label m_text_lap = null!;

    [SceneData]
    private Label m_text_mile = null!;

    [SceneData]
    private Label m_text_rank = null!;

    [SceneData]
    private Label m_text_point = null!;

    [SceneData]
    private Label m_text_winning_streak = null!;

    private MenuRaceSelectManager m_manager = null!;
    /// <summary>
    /// Null when no season has ended or the request brought nothing; the steps that need it then
    /// pass on to the next.
    /// </summary>
    private ApiTavrinResponseSeasonResult? m_result;
    /// <summary>
    /// Also tells the footer button whether the board is the current step.
    /// </summary>
    private ProcType m_proc_type = ProcType.StartSeason;
    private bool m_flag_start_next_season;
    /// <summary>
    /// The id to ask the server with; the number shown to the player comes from the result.
    /// </summary>
    private int m_finish_season_id;

    public static void ChangeScene(MenuRaceSelectManager manager, bool flag_start_season, int finish_season_id) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(
                SceneID.SeasonCupInfo,
                new Opening
                {
                    Manager = manager,
                    StartsSeason = flag_start_season,
                    EndedSeason = finish_season_id,
                }
            );

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager;
        m_flag_start_next_season = opening.StartsSeason;
        m_finish_season_id = opening.EndedSeason;
        // The manager outlives the scenes, so it is pointed at the one that is open now.
        m_manager.SceneObject = m_scene_object;
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        // The result is stored before done is called, so Setup finds it. A null result is reported
        // as a failure.
        if (m_finish_season_id > 0)
            needs.Answer((Action<bool> done) => m_manager.RequestSeasonResult(m_finish_season_id, result =>
                    {
                        m_result = result;
                        done(result is not null);
                    }));
        needs.Footer(HideFooter);
    }

    protected override void Setup()
    {
        // Filled once in advance; ShowBoard then has just to show and animate it.
        if (m_result is not null)
            FillBoard(m_result);
        // An id of 0 leaves StartSeason and Finish, which is how a visit without an ended season
        // skips the whole look back.
        Go(m_finish_season_id > 0 ? ProcType.FinishSeason : ProcType.StartSeason);
    }

    private GameObject Board => m_anime_result.GameObject;

    /// <summary>Who was away for long is told of each season in its turn, and of the new one when they are through.</summary>
    private bool HasMoreToTell => m_manager.SeasonInfo is { requiredConfirmSeasonIdList.Count: > 0 };

    private static void HideFooter() => Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Invalid));

    /// <summary>
    /// The step is stored and the footer reset before the step runs, so a step that wants its own
    /// footer button, as the board does, has to set it afterwards. A step with nothing to show
    /// calls this again from within.
    /// </summary>
    private void Go(ProcType step)
    {
        m_proc_type = step;
        HideFooter();
        switch (step)
        {
            case ProcType.FinishSeason:
                Announce(
                    "TEXT_ID_SEASON_RESULT_CUTIN",
                    m_result?.seasonDisplayNumber ?? 0,
                    SeasonRun,
                    Jingle.Jingle_Season_End_Announce,
                    ProcType.ClassDemo
                );
                break;
            case ProcType.ClassDemo:
                ShowClass();
                break;
            case ProcType.GainItemBestClass:
                ShowRewards(m_result?.receivingNewBestRewardItemList, "TEXT_ID_REWARD_BEST_CLASS", ProcType.GainItem);
                break;
            case ProcType.GainItem:
                ShowRewards(m_result?.receivingRacerRewardItemList, "TEXT_ID_REWARD_CLASS", ProcType.ClassResult);
                break;
            case ProcType.ClassResult:
                ShowBoard();
                break;
            case ProcType.TimeRankingResult:
                ShowTimeRanking();
                break;
            case ProcType.StartSeason:
                StartSeason();
                break;
            case ProcType.Finish:
                Finish();
                break;
        }
    }

    /// <summary>
    /// Honour(0) takes away what an earlier step has set. The next step begins when the
    /// announcement calls back.
    /// </summary>
    private void Announce(string text_id, int season, string fact, int jingle, ProcType next)
    {
        m_celebration.Honour(0);
        SoundUtility.PlayMenuSE(OutGame_SE.Season_Announce);
        SoundUtility.PlayJingle(jingle);
        m_celebration.Announce(new(TextTable.GetText(text_id), TextTable.GetText("TEXT_ID_SEASON", season), fact), () => Go(next));
    }

    /// <summary>What the player has made of the season that ends.</summary>
    private string SeasonRun =>
        m_result is not { numberOfJoinedRace: > 0 and var races } result ? ""
        : result.numberOfFirstPlace > 0 ? TextTable.GetText("TEXT_ID_UI_RACES_WON", result.numberOfFirstPlace, races)
        : TextTable.GetText("TEXT_ID_UI_MILES_DRIVEN", result.seasonPoint.ToCommaString());

    private void ShowClass()
    {
        if (m_result is not { } result)
        {
            Go(ProcType.GainItemBestClass);
            return;
        }
        // Seasons that went by without the player may have changed it since. They aren't told, but he races in that class now.
        ClassLevel? reached = m_manager.SeasonInfo is { requiredConfirmSeasonIdList: [] } now ? now.classLevel : result.endClassLevel;
        // Classes are compared by their number, so that a rise or fall shows in the order of the
        // two values.
        int before = MenuUtility.GetClassValue(result.startClassLevel);
        int after = MenuUtility.GetClassValue(reached);
        // The steps climbed belong to the ended season, so they are shown just when the class is
        // still the one it ended in. Say it went from 3 to 4 and missed seasons led back to 3:
        // before and after are both 3, no steps are shown, and HasMovedSince picks the text for
        // starting in a class rather than keeping it.
        var arg = new MenuRaceSelectClassUpDemo.Arg(
            reached?.image ?? "",
            result.startClassLevel?.image ?? "",
            after,
            before,
            after == MenuUtility.GetClassValue(result.endClassLevel) ? result.seasonClassLevelUp : 0,
            parent: null
        )
        {
            HasMovedSince = after != MenuUtility.GetClassValue(result.endClassLevel),
        };
        // Added before the demo is made, so that its end can't be missed.
        arg.OnFinished.AddListener(() => Go(ProcType.GainItemBestClass));
        // A rise is reported to tracking; a fall or an unchanged class isn't.
        if (before < after)
            TrackingWrapper.GrandPrixClass(after);
        // No object means no OnFinished, so the chain is carried on here.
        if (MenuRaceSelectClassUpDemo.Instantiate(arg) is null)
            Go(ProcType.GainItemBestClass);
    }

    private void ShowRewards(List<SimpleItem>? items, string message, ProcType next)
    {
        // A missing result fails this test too, since null isn't 1. A null or empty list is passed
        // over in the same way.
        if (m_result?.isReceiving != 1 || items is not { Count: > 0 })
        {
            Go(next);
            return;
        }
        // Marked before the list opens, for what was received.
        foreach (SimpleItem item in items)
            MenuUtility.SetDirty(item.itemId);
        // Null means that no dialog is there to call back when it closes, so the next step is
        // taken directly.
        if (
            MenuUtility.InstantiateRewardList(
                items,
                () => Go(next),
                SelectDialog.DialogType.Reward,
                parent: null,
                message,
                "TEXT_ID_UI_REWARD_SEASON"
            )
            is null
        )
            Go(next);
    }

    private void ShowBoard()
    {
        if (m_result is not { } result)
        {
            Go(ProcType.TimeRankingResult);
            return;
        }
        var footer = Footer.GetFacade();
        footer?.ChangeSelect(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Invalid)
            {
                text_execute = "TEXT_ID_OK",
                on_execute = OnClickedButtonFooter,
            }
        );
        // Lets the ESC key press the footer button while the board is open; OnClickedButtonFooter
        // takes it back.
        if (footer is not null)
            footer.ExecuteButtonInvokableOnESC = true;
        // The medal here is for the rank by points; ShowTimeRanking clears it before its own
        // announcement.
        m_celebration.Honour(result.racerPointRank);
        Board.SetActive(true);
        // Must agree with FillBoard, which uses the same test to fill one class or two.
        m_anime_result.Play(IsSameClass(result) ? RESULT_IN_2 : RESULT_IN);
    }

    /// <summary>
    /// Closes the board and goes on to the time ranking when the way out has played.
    /// </summary>
    public void OnClickedButtonFooter()
    {
        // A press that arrives in another step must not start the chain again from the middle.
        if (m_proc_type != ProcType.ClassResult)
            return;
        if (Footer.GetFacade() is { } footer)
            footer.ExecuteButtonInvokableOnESC = false;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUtility.WaitAnimation(
            m_anime_result,
            RESULT_OUT,
            layer_index: 0,
            () =>
            {
                // The scene may be gone by the time the animation ends.
                if (IsDestroyed)
                    return;
                Board.SetActive(false);
                Go(ProcType.TimeRankingResult);
            },
            flag_start: true
        );
    }

    /// <summary>The ranking screen comes back here when it is closed, for the last two steps.</summary>
    private void ShowTimeRanking()
    {
        // A rank below 1 means no place in the ranking, so this step is passed over, as it is
        // without a result.
        if (m_result is not { rank: >= 1 } result)
        {
            Go(ProcType.StartSeason);
            return;
        }
        m_celebration.Honour(0); // that was for the points
        SoundUtility.PlayMenuSE(OutGame_SE.Season_Announce);
        // When the announcement ends the scene changes, and the result goes along so that the
        // ranking needn't fetch it.
        m_celebration.Announce(
            new(
                TextTable.GetText("TEXT_ID_TIME_ATTACK_RANKING"),
                RaceUtility.RaceTimeToString(result.bestTime),
                TextTable.GetText("TEXT_ID_UI_SEASON_BEST")
            ),
            () => MenuRankingResult.ChangeScene(MenuRankingResult.RankingType.SeasonCup, m_manager, result)
        );
    }

    private void StartSeason()
    {
        int season = m_manager.SeasonInfo?.seasonDisplayNumber ?? 0;
        // Passed over if the caller didn't ask for a start, if more ended seasons are to be told
        // first, if no season is known, or if this one has been announced already. Without local
        // settings the last comparison is false and the season is announced.
        if (!m_flag_start_next_season || HasMoreToTell || season == 0 || season == LocalData.GetInstance()?.SeasonNo)
        {
            Go(ProcType.Finish);
            return;
        }
        // Stored before the announcement, so the same season isn't announced on a later visit. The
        // best time starts at the largest int, so that any real time is lower.
        LocalData.Change(settings => (settings.SeasonNo, settings.SeasonBestTime) = (season, int.MaxValue));
        if (m_manager.SeasonInfo is { raceIndex: < 0 } over) // all its races have run: who comes now waits for the next one
        {
            // With no seconds left the results are being counted; until then the time left is
            // shown.
            string next =
                TimeLimit.GetLeftLimitSecond(over.lastAt) == 0
                    ? TextTable.GetText("TEXT_ID_AGGREGATING")
                    : TextTable.GetText("TEXT_ID_UI_SEASON_NEXT_IN") + " " + TimeLimit.GetTimeLimitText(over.lastAt, flag_second: false);
            Announce("TEXT_ID_SEASON_RESULT_CUTIN", season, next, Jingle.Jingle_Season_End_Announce, ProcType.Finish);
            return;
        }
        // Without a class the announcement has no third text.
        string fact = m_manager.SeasonInfo?.classLevel is { } level
            ? TextTable.GetText("TEXT_ID_UI_CLASS_START", TextTable.GetText("TEXT_ID_CLASS_" + MenuUtility.GetClassValue(level)))
            : "";
        Announce("TEXT_ID_SEASON_START_CUTIN", season, fact, Jingle.Jingle_Season_Start_Announce, ProcType.Finish);
    }

    /// <summary>The next question about the season tells the server that the last one's end was seen.</summary>
    private void Finish() => m_manager.RequestSeasonInfo(_ => LeadOn());

    private void LeadOn()
    {
        // SeasonInfo is fresh here, as Finish has just asked for it. The cup's own screen opens
        // when its start was wanted and nothing is left to tell or confirm; otherwise the road
        // takes another step in the managing scene, for instance while an ended season is still in
        // the list.
        if (m_flag_start_next_season && !HasMoreToTell && m_manager.UnconfirmedRaceEntryList is not { Count: > 0 })
            MenuRaceSelectSeasonCupTop.ChangeScene(m_manager, flag_course_info: true, flag_history: false);
        else
            MenuRaceSelectManageScene.ChangeScene(m_manager, MenuRaceSelectManager.RaceType.SeasonCup);
    }

    /// <summary>
    /// Id and level must both agree. If either class is missing they count as the same, so the
    /// board shows a single class.
    /// </summary>
    private static bool IsSameClass(ApiTavrinResponseSeasonResult result) =>
        result.startClassLevel is not { } a || result.endClassLevel is not { } b || (a.classId, a.level) == (b.classId, b.level);

    /// <summary>
    /// Writes the result into the board's labels and adds its class pictures. It adds new objects
    /// under the parents, so a second call would put a second set there.
    /// </summary>
    private void FillBoard(ApiTavrinResponseSeasonResult result)
    {
        m_text_season_info.Text = MenuRaceSelectSeasonCupTop.PeriodOf(result.seasonDisplayNumber, result.firstAt, result.lastAt);
        m_text_race_count.Text = TextTable.GetText("TEXT_ID_COUNT", result.numberOfJoinedRace.ToCommaString());
        m_text_win_count.Text = TextTable.GetText("TEXT_ID_COUNT", result.numberOfFirstPlace.ToCommaString());
        m_text_lap.Text = RaceUtility.RaceTimeToString(result.bestTime);
        m_text_mile.Text = result.seasonPoint.ToCommaString() + TextTable.GetText("TEXT_ID_MILE");
        // A rank below 1 stands for none and is shown as dashes.
        m_text_rank.Text = result.racerPointRank < 1 ? "--" : result.racerPointRank.ToCommaString();
        m_text_point.Text = result.racerPoint.ToCommaString();
        m_text_winning_streak.Text = result.maxContinuousPrizeCount.ToCommaString();
        // The single place is filled for an unchanged class, the old and new places for a changed
        // one.
        if (IsSameClass(result))
            AddClass(result.startClassLevel, m_obj_result_class_not_change);
        else
        {
            AddClass(result.startClassLevel, m_obj_result_class_old);
            AddClass(result.endClassLevel, m_obj_result_class_new);
        }

        static void AddClass(ClassLevel? level, RectTransform parent)
        {
            // A class that is missing or has no picture name leaves its place empty.
            if (level is { image.Length: > 0 })
                ClassLayout.Instantiate(new ClassLayout.Arg(level.image, parent));
        }
    }
}
