/*
 * Settles after each race whether automatic play goes on. StartWaitResult asks Decide for a
 * FinishType, stores it in ResultFinishType and runs CountDown, which sets FlagFinishResult and
 * calls back. SetupEntryNextStage then prepares the next entry, but only if the stored answer is
 * still Active. ChangeModeNone can step in at any time: it resets the answer and cuts the
 * countdown short.
 */
using System.Collections;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// After a race: does the next one follow?
public sealed partial class MenuRaceSelectAutoPlay
{
    /// <summary>Decides, counts down, then lets the road go on. When something keeps the road open, the answer doesn't come.</summary>
    public void StartWaitResult(Action? on_finished)
    {
        if (m_manager is null)
            return;
        StandOver(SceneID.ExpGet, ShowClose);
        // With automatic play off nothing is counted down, and the callback comes at once.
        if (Mode == AutoModeType.None)
        {
            ShowNothing();
            ResultFinishType = FinishType.Invalid;
            on_finished?.Invoke();
        }
        else
            Decide(type =>
            {
                // Stored before the countdown starts, so that ChangeModeNone can still turn Active
                // into Invalid while it runs.
                ResultFinishType = type;
                StartRoutine(
                    CountDown(
                        type == FinishType.Active ? "TEXT_ID_AUTOPLAY_WAIT_NEXT" : "",
                        type == FinishType.Active ? WAIT_NEXT : WAIT_EXIT,
                        on_finished
                    )
                );
            });
    }

    private void Decide(Action<FinishType> decided)
    {
        // On other roads no new decision is made: the answer stored earlier goes through
        // unchanged.
        if (m_manager?.SelectRaceType != MenuRaceSelectManager.RaceType.World)
            decided(ResultFinishType);
        else if (World is not { SelectMapData: { } map } world || m_manager.GetRaceStartTimeLimitSecond() <= 0)
            decided(FinishType.Invalid); // the map has closed in the meantime
        else if (world.IsContinuousLimited)
            return;
        else if (NextLevel(world, map, out int level) is { } ended)
            decided(ended);
        else
            CheckCost(world, level, decided);
    }

    /// <summary>Null when the race was won and a level is there to go on with.</summary>
    private FinishType? NextLevel(MenuWorldManager world, RaceWorldMap map, out int level)
    {
        level = world.PrevRaceStageLevel;
        // No result at all and a position of 0 are treated alike: there is nothing to judge.
        if (m_manager?.ConfirmedRaceResult?.RaceResultList?.FirstOrDefault() is not { position: not 0 } result)
            return FinishType.Invalid;
        // First place with a negative time still counts as lost.
        if (result.position != 1 || result.time < 0)
            return FinishType.Lose;
        if (world.CheckClearChallenge())
            return FinishType.ClearChallenge;
        if (MenuWorldSelectStage.HasWonAllLevels(world))
            return FinishType.ClearMaxLevel; // the map celebrates it
        if (world.StageList?.Find(one => one.raceWorldStageId == world.PrevRaceStageId) is not { } stage)
            return FinishType.Invalid;
        // Only the challenge climbs. With a top level of 5, a win on 4 leads to 5, and a win on 5
        // would lead to 6 and ends with ClearMaxLevel. A next level that is already cleared ends
        // it too.
        if (Mode == AutoModeType.AutoPlayChallenge)
        {
            level++;
            if (stage.level < level)
                return FinishType.ClearMaxLevel;
            if (MenuWorldManager.CheckClearStageLevel(stage, level))
                return FinishType.ClearedLevel;
        }
        if (level < 0)
            return FinishType.Invalid;
        // The daily limit holds only where all is at least 1: 3 in all with 0 left stops, while 0
        // in all never does.
        return map.dailyPlayCountProgress is { all: >= 1, current: <= 0 } ? FinishType.LimitCount : null;
    }

    /// <summary>
    /// Marks the balance as stale and waits for user data and item in turn, so that the cost is
    /// compared with what the player has after the race. The marking is done here, hence
    /// flag_set_dirty: false in both waits.
    /// </summary>
    private void CheckCost(MenuWorldManager world, int level, Action<FinishType> decided)
    {
        int item = MenuWorldManager.GetConsumeItemId(world.SelectMapData);
        bool is_stamina = MenuUtility.IsStamina(item);
        if (is_stamina)
            UserDataHolder.UserInfo.SetDirty();
        else
            MenuUtility.SetDirty(item);
        MenuUtility.WaitSynchronizeUserInfo(m_scene_object, flag_set_dirty: false, () =>
            MenuUtility.WaitSynchronizeItem(m_scene_object, ItemID.GetCategory(item), flag_set_dirty: false, () =>
            {
                int stage = world.PrevRaceStageId;
                int cost = MenuWorldManager.CalcConsumeCost(
                    item,
                    MenuWorldManager.GetStageConsumeCost(
                        world.SelectMapData,
                        stage,
                        world.SelectMapStageMaster,
                        MenuWorldManager.GetStageLevelMaster(stage, 0),
                        level
                    ),
                    world.GetActiveBuffList(true)
                );
                // With a cost of 10, holding 10 goes on and holding 9 ends as EmptyStamina or
                // EmptyCost. A negative cost means that no price could be worked out.
                decided(
                    cost < 0 ? FinishType.Invalid
                    : MenuUtility.GetConsumeItemCount(item) >= cost ? FinishType.Active
                    : is_stamina ? FinishType.EmptyStamina
                    : FinishType.EmptyCost
                );
            })
        );
    }

    private IEnumerator CountDown(string text, int seconds, Action? on_finished)
    {
        // Clears what an earlier stop or entry left behind; otherwise this countdown would end
        // before it began.
        m_flag_force_wait = false;
        m_obj_wait_close.SetActive(false);
        while (StandingPicture.IsOverScreenNow && !m_flag_force_wait) // the experience would come and go unseen
            yield return null;
        // Five seconds show 4, 3, 2, 1, 0, each for at least one second. The stop flag is looked
        // at between the numbers, so the current second runs out first.
        for (int left = seconds - 1; left >= 0 && !m_flag_force_wait; left--)
        {
            if (text.Length > 0)
            {
                m_obj_wait_close.SetActive(true);
                m_text_wait.Text = TextTable.GetText(text, left);
            }
            for (float waited = 0; waited < 1; waited += App.Current.Clock.Delta)
                yield return null;
            if (m_manager is null)
                yield break;
        }
        // Set before the callback, so that whoever is called already finds the countdown finished.
        FlagFinishResult = true;
        ShowNothing();
        on_finished?.Invoke();
    }

    /// <summary>The same stage again, or its next level, with the machine chosen in the menus.</summary>
    public void SetupEntryNextStage()
    {
        if (m_manager is not { SelectRaceType: MenuRaceSelectManager.RaceType.World } manager || ResultFinishType != FinishType.Active)
            return;
        if (World is { } world && world.StageList?.Exists(one => one.raceWorldStageId == world.PrevRaceStageId) == true)
        {
            // Has to come before ClearPrevRaceStageInfo, which drops the values read here. After
            // level 3 the challenge enters 4 and the repeat mode 3 again.
            world.SetSelectStage(world.PrevRaceStageId, world.PrevRaceStageLevel + (Mode == AutoModeType.AutoPlayChallenge ? 1 : 0));
            world.ClearPrevRaceStageInfo();
            manager.AddEntryInfo(MenuUtility.SelectMachineSlotIndex, Definitions.Item.MACHINE_BATTERY_ITEM_ID);
        }
        manager.ClearRaceLists();
        FlagFinishResult = false;
        // With Active gone, a second call stops at the first check and can't enter the stage
        // twice.
        ResultFinishType = FinishType.Invalid;
        m_flag_force_wait = true;
    }
}
