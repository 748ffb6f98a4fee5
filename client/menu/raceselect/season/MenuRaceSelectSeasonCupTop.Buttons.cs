/*
 * Answers the player's taps on the season cup screen: entering the next race, choosing a start
 * lane, and opening the dialogs, rankings, missions, shop and web pages around it. The handlers
 * read the season and the race from m_manager, which may be null, and several return silently when
 * what they need is missing. Where data has to be fetched first, the handler sends a request and
 * the callback opens the dialog, so that part runs later, when the screen may already have
 * changed. The mission and shop handlers keep their managers in fields after the first tap.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What the player can do in a season.
public sealed partial class MenuRaceSelectSeasonCupTop
{
    private const int MILE_SHOP = 308;
    /// <summary>
    /// Share of the best machine's score that the selected one must reach to stay selected. With a
    /// best score of 1000, a machine at 960 stays and one at 940 is replaced.
    /// </summary>
    private const float NEARLY_AS_GOOD = .95f;
    private MenuMissionManager? m_mission_manager;
    private MenuExchangeShopManager? m_shop_manager;

    public void OnClickedButtonEntry()
    {
        if (m_manager is null)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        // With less than one second left the race can't be entered any more, so the player gets a
        // message and ShowNextRace is handed to the box as its follow-up. Without a selected race
        // nothing happens beyond the sound.
        if (m_manager.GetRaceStartTimeLimitSecond() < 1)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_RACE_EXPIRATION", ShowNextRace, flag_error_se: true);
        else if (m_manager.SelectRaceInfo is not null)
        {
            // The selection is replaced at most once per manager, and not while an entry stands,
            // so a machine the player picks afterwards isn't overruled on the next tap.
            if (m_manager is { IssetAutoEntry: false, HasOfferedBestMachine: false })
                SelectBestMachine();
            m_manager.HasOfferedBestMachine = true;
            MenuRaceSelectMachine.ChangeScene(m_manager);
        }
    }

    /// <summary>The first race comes within minutes, and the machine that was looked at last may be a bare kit. One that is nearly as good
    /// as the best stays: the player may have built it for the course.</summary>
    private static void SelectBestMachine()
    {
        // On equal scores MaxBy keeps the first one, so the lowest slot wins.
        int best = Enumerable.Range(0, Math.Max(0, MenuUtility.GetMachineCount())).MaxBy(ScoreOf);
        if (ScoreOf(best) * NEARLY_AS_GOOD > ScoreOf(MenuUtility.SelectMachineSlotIndex))
            MenuUtility.SelectMachineSlotIndex = best;

        // A slot for which no machine setting can be made scores 0, so it gives way as soon as
        // another slot scores above 0.
        static int ScoreOf(int slot) => MenuUtility.CreateMachineSetting(slot) is { } machine ? MenuPitboxMachineSlot.TotalOf(machine) : 0;
    }

    /// <summary>Holds for all races to come. The player's own times tell which lane suits the machine.</summary>
    public void OnClickedButtonLane()
    {
        // The local copy lets the callbacks below work on the manager the tap began with, whatever
        // the field holds by then.
        if (m_manager is not { } manager)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The success flag is ignored on purpose of the flow: the list only adds the best times,
        // and the lane can be chosen without them.
        manager.RequestSeasonRaceList(_ =>
        {
            // The answer can arrive after the screen has been destroyed, and then no dialog may
            // open.
            if (IsDestroyed)
                return;
            // The lane count follows from the item of the course's first section. If the race, the
            // course or the section is missing, 0 is passed instead.
            int lanes = SectionFactory.GetLaneCount(manager.SelectRaceInfo?.course?.sectionList.FirstOrDefault()?.itemId ?? 0);
            SelectDialog? dialog = MenuRaceSelectMachine.InstantiateChooseStartLaneDialog(
                manager.StartLaneAutoEntory,
                TakeLane,
                parent: null,
                lanes
            );
            if (dialog is not null && BestByLane(manager.SeasonRaceList) is { Length: > 0 } times)
                dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(times, flag_center: true)));
        });

        // Runs when the dialog closes with a choice. The new lane is kept locally only once the
        // server has answered, so a failed request leaves the old lane on the screen.
        void TakeLane(bool is_chosen, int lane)
        {
            if (is_chosen)
                manager.RequestRaceStartLaneSet(Protocol.Definitions.RaceCategory.OFFICIAL, lane, answer =>
                {
                    if (answer is null || IsDestroyed)
                        return;
                    // Has to be set before updateView, which reads the lane from the manager.
                    manager.StartLaneAutoEntory = lane;
                    updateView();
                });
        }
    }

    /// <summary>
    /// Builds one line per lane with a recorded time, under a heading. It returns an empty string
    /// when the current season isn't in the list or no lane has a time, and the caller then leaves
    /// the block out.
    /// </summary>
    private static string BestByLane(List<SeasonRace>? seasons)
    {
        if (seasons?.Find(static season => season.tab == Protocol.Definitions.Season.RACE_LIST_TAB_CURRENT_SEASON) is not { } season)
            return "";
        // Lanes are numbered before those without a time are dropped, so the numbers stay right:
        // times of 62, 0 and 61 give lines for lanes 1 and 3, not 1 and 2.
        string[] times =
        [
            .. MenuRaceSelectManager
                .BestTimes(season)
                .Select(static (time, i) => (time, lane: i + 1))
                .Where(static best => best.time > 0)
                .Select(static best =>
                    $"{TextTable.GetText("TEXT_ID_CHOOSE_START_LANE_DIALOG_LANE_" + best.lane)}  {RaceUtility.RaceTimeToString(best.time)}"
                ),
        ];
        return times.Length == 0 ? "" : string.Join('\n', times.Prepend(TextTable.GetText("TEXT_ID_UI_BEST_BY_LANE")));
    }

    public void OnClickedButtonEntryInfo()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        OpenHistory();
    }

    /// <summary>
    /// Loads the race list first and opens nothing if that fails. The dialog is given
    /// OnClickedButtonEntry, so an entry started from it passes the same time check as the button
    /// here.
    /// </summary>
    private void OpenHistory() =>
        m_manager?.RequestSeasonRaceList(is_known =>
        {
            if (is_known)
                m_manager.InstantiateHistoryDialog(
                    m_manager.SeasonRaceList,
                    SceneID.SeasonCupTop,
                    on_main_button: null,
                    OnClickedButtonEntry
                );
        });

    public void OnClickedButtonCoursePreview()
    {
        if (m_manager?.SelectRaceInfo?.course is not { } course)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuRaceSelectPreview.OpenScene(course);
    }

    public void OnClickedButtonRaceInfo()
    {
        if (m_manager?.SelectRaceInfo is not { } race)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Details the manager already holds are shown at once; otherwise they are requested. The
        // answer goes to Show even when it is null, so the dialog call has to cope with that.
        if (m_manager.RaceDetailInfo is { } known)
            Show(known);
        else
            m_manager.RequestRaceDetailInfo(race.raceUniqueId, (detail, _) => Show(detail));

        // Uses the race captured at the tap, so a late answer is still shown with the race it was
        // asked for.
        void Show(Protocol.Commands.ApiTavrinResponseRaceDetailInfo? detail) =>
            MenuRaceSelectManager.InstatiateRaceInfoDialog(m_manager.SelectRaceType, race, detail, m_manager.SeasonInfo);
    }

    /// <summary>Rewards along the season's miles that are still to come.</summary>
    public void OnClickedButtonMileInfo()
    {
        if (m_manager is not { SeasonInfo: { } season, SelectRaceInfo: { } race })
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        var arg = new MenuRaceSelectDialog.Arg(
            race.name,
            PeriodOf(season.seasonDisplayNumber, season.firstAt, season.lastAt),
            TextTable.GetText("TEXT_ID_MILE_REWARD"),
            season.unachievedSeasonRewardList.Count > 0 ? "TEXT_ID_MILE_REWARD_DESCRIPTION" : "TEXT_ID_UI_NO_MORE_REWARDS"
        );
        if (MenuRaceSelectDialog.Instantiate(arg) is not { } dialog)
            return;
        foreach (PointReward reward in season.unachievedSeasonRewardList)
        {
            // The plate has room for one item, so the first of the list stands for the reward. An
            // empty list falls back to a blank item, which still lets the plate show the points
            // needed.
            SimpleItem item = reward.itemList.FirstOrDefault() ?? new SimpleItem();
            dialog.AddPartsObj(
                MenuRaceSelectMileRewardPlate
                    .Instantiate(new MenuRaceSelectMileRewardPlate.Arg(reward.point, item.itemId, item.rarity, item.quantity, Parent: null))
                    ?.GameObject
            );
        }
    }

    public void OnClickedClassRanking() => OpenRanking(MenuWorldRanking.RankingType.Class);

    public void OnClickedNationalRanking() => OpenRanking(MenuWorldRanking.RankingType.National);

    private void OpenRanking(MenuWorldRanking.RankingType type)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuWorldRanking.ChangeScene(m_manager, response: null, type);
    }

    public void OnClickedMission()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_mission_manager ??= MenuMissionManager.GetInstance();
        // Set on each tap, before the request, because the manager outlives a single tap in the
        // field.
        m_mission_manager.SceneObject = m_scene_object;
        // What is read and raced from here changes it.
        m_mission_manager.RequestCampaignList(is_known =>
        {
            if (is_known)
                OpenMissionDialog(SeasonCampaign);
        });
    }

    /// <summary>
    /// Needs m_mission_manager, so it may be read only after OnClickedMission has set it. It is
    /// evaluated inside the callback, which makes the index refer to the list just loaded.
    /// </summary>
    private int SeasonCampaign => m_mission_manager!.ConvertCampaignIdToIndex(m_manager?.SeasonInfo?.missionCampaignId ?? 0);

    public void OpenMissionDialog(int index)
    {
        // A negative index means the campaign has no place in the list. If the season names a
        // campaign, its missions count as done; if the id is 0 or the season is missing, there are
        // none linked to it.
        if (index < 0)
            MenuUtility.InstantiateMessageBoxOk(
                m_manager?.SeasonInfo?.missionCampaignId > 0 ? "TEXT_ID_UI_SEASON_MISSIONS_DONE" : "TEXT_ID_NO_INKAGE_MISSION"
            );
        else
            MenuMissionTop.OpenScene(on_finished: null, index, m_mission_manager, flag_beginner: false);
    }

    public void OnClickedButtonPartsTrend()
    {
        // The badge is cleared and saved before the request goes out, so it stays away even if the
        // ranking can't be loaded.
        if (LocalData.GetInstance() is { IsPartsTrendIcon: true } settings)
        {
            settings.IsPartsTrendIcon = false;
            settings.SeasonCupDateTimeSec = TimeUtility.ConvertLocalToUnixTime(ShiftedNow);
            LocalData.Save();
            m_obj_parts_trend_badge.SetActive(false);
        }
        m_manager?.RequestSeasonPartTrendRankingList(is_known =>
        {
            if (is_known && m_manager.SeasonPartsTrendRankingList is { } trend)
                MenuRaceSelectManager.InstatiatePartsTrendDialog(trend.positionRankingList, trend.bodySkillRankingList);
        });
    }

    public void OnClickedButtonExchangeShop()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The way back is set up on the first tap only; later taps reuse the manager with the
        // PrevManager it got then.
        if (m_shop_manager is null)
        {
            m_shop_manager = MenuExchangeShopManager.GetInstance();
            m_shop_manager.PrevManager = m_manager;
            m_shop_manager.BackSceneId = SceneID.SeasonCupTop;
        }
        MenuExchangeShopLineup.ChangeScene(m_shop_manager, MILE_SHOP);
    }

    // Pages

    public void OnClickedButtonHelp()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        openSceneNews(null);
    }

    private void openSceneNews(Action? on_finished) =>
        OpenPage(on_finished, URLList.Destination.SeasonCupCurrentPeriod, m_manager?.SeasonInfo?.informationEventId ?? 0);

    public void OnClickedButtonWebView()
    {
        if (m_manager is null)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        var missions = MenuMissionManager.GetInstance();
        missions.SceneObject = m_scene_object;
        // Sent without a callback: the page opens right away and doesn't wait for the mission
        // count.
        missions.RequestMissionCountUpCheckHintsTipsRaceOfficial();
        OpenPage(on_finished: null, URLList.Destination.RaceSeason, m_manager.HintsTipsUrl);
    }

    /// <summary>
    /// Passes the page arguments on to the web view scene. When that scene reports that it has
    /// finished, on_finished is called unless an exception is being held, so a failed page doesn't
    /// trigger the follow-up.
    /// </summary>
    private void OpenPage(Action? on_finished, params object?[] page) =>
        m_scene_object
            .OpenScene(SceneID.WebView, page)
            .AddFinishedEvent(_ =>
            {
                if (!ExceptionBoardHolder.HasException)
                    on_finished?.Invoke();
            });
}
