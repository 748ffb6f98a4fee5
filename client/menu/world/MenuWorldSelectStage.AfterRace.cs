/*
 * Plays what follows a race on a stage, then stays on the board or changes to the map selection.
 * StartRaceResult starts ShowRaceResult, a routine that compares the manager's lists from before
 * the race with the current ones and waits for each step in turn. Steps report their end through
 * callbacks, which MenuUtility.Until and ShowUntilTouched turn into waits. Lock(false) comes
 * before a dialog the player has to answer and Lock(true) after it. Finish has to come last,
 * because it clears the earlier state that the comparisons read.
 */
using System.Collections;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// What a race has changed, one thing after the other: stars, the map's challenges, stages that open, the map itself, new maps.
public sealed partial class MenuWorldSelectStage
{
    /// <summary>
    /// SCROLL_STEPS is the number of frames the board takes to move to an opened stage; PLATE_WAIT
    /// is the most frames to wait for the challenge plate to become active.
    /// </summary>
    private const int SCROLL_STEPS = 15,
        PLATE_WAIT = 5;

    /// <summary>
    /// Without a manager there is nothing to compare, so the end is reported at once. The routine
    /// gets the manager as an argument and keeps to that one throughout.
    /// </summary>
    private void StartRaceResult(Action on_finished)
    {
        if (m_manager is null)
            on_finished();
        else
            StartRoutine(ShowRaceResult(m_manager, on_finished));
    }

    private IEnumerator ShowRaceResult(MenuWorldManager manager, Action on_finished)
    {
        int raced = manager.PrevRaceStageId;
        // The raced stage in both lists; either is null when its list is missing or doesn't hold
        // the stage, and the steps that need it are skipped.
        RaceWorldStage? before = manager.PrevRaceStageDataList?.Find(stage => stage.raceWorldStageId == raced),
            after = manager.StageList?.Find(stage => stage.raceWorldStageId == raced);
        // Needs the challenge progress of the same map from both before and after the race; if
        // either is missing, the whole block is left out.
        if (
            after is not null
            && manager.SelectMapData is { stageChallengeProgress: { } challenges } map
            && manager.PrevRaceMapDataList?.Find(one => one.raceWorldMapId == map.raceWorldMapId)?.stageChallengeProgress is { } old
        )
        {
            bool has_star = old.current < challenges.current; // the gauge counts the old number up
            yield return ClearChallenges(manager, after, old.current, challenges.current);
            // Without has_star the talk would come back after every further race once all stars
            // are won.
            if (has_star && HasWonAllStars(manager))
            {
                Lock(false);
                yield return MenuUtility.Until(end =>
                    Tell(["TEXT_ID_WORLD_ALL_STARS", "TEXT_ID_WORLD_ALL_STARS_2", "TEXT_ID_WORLD_ALL_STARS_3"], end)
                );
                Lock(true);
            }
        }
        // The board was drawn from the list before the race, so this is where the icon changes
        // over to the new state.
        if (after is not null)
            GetStageIcon(raced)?.Renew(after); // it isn't new any more, and shows its level
        if (HasWonAllLevels(manager))
            yield return Celebrate("TEXT_ID_UI_WORLD_ALL_LEVELS");

        // Stays null unless this race clears a map; Finish takes null as staying on the board.
        List<int>? new_maps = null;
        if (before is not null && after is not null)
        {
            // Null when data is missing, which UnlockStages accepts.
            List<int>? opened = GetUnlockableStage(manager);
            yield return UnlockStages(opened);
            // Set only by the race that clears the stage for the first time, so a repeated win
            // neither tells what opens nor clears the map again.
            RaceWorldStageMaster? cleared =
                !MenuWorldManager.CheckStageClear(before) && MenuWorldManager.CheckStageClear(after)
                    ? MasterDataHolder.RaceWorldStage?.GetWorldStage(raced)
                    : null;
            // On the first story map each stage can open something. For progressNo 3 the call gets
            // the base plus 3 as the stage just cleared and the base plus 2 as the highest before
            // it.
            if (cleared is { isMapClear: not 1, raceWorldMapId: MAIN_STORY_FIRST_MAP, progressNo: > 0 })
                yield return TellWhatOpens(MAIN_STORY_FIRST_STAGES + cleared.progressNo, MAIN_STORY_FIRST_STAGES + cleared.progressNo - 1);
            else if (cleared?.isMapClear == 1)
            {
                yield return ClearMap(manager);
                yield return TellTheEnd(manager, opened);
                // A flag of its own marks the answer, because a null list is a valid answer too.
                // The callback may come at once or after a request.
                bool has_answer = false;
                GetUnlockMap(manager, maps => (new_maps, has_answer) = (maps, true));
                while (!has_answer)
                    yield return null;
            }
        }
        Finish(manager, new_maps, on_finished);
    }

    /// <summary>A touch doesn't wait for the end of the motion, which goes on beside the next one. The cover keeps it from the keys.</summary>
    private static IEnumerator ShowUntilTouched(Action<Action> begin)
    {
        // Set by the motion's own end or by a touch, whichever comes first; a second call changes
        // nothing.
        bool is_over = false;
        Action end = () => is_over = true;
        // Added before the motion begins, so that a touch counts from its first frame.
        TouchCover.Instance?.OnClicked.AddListener(end);
        begin(end);
        while (!is_over)
        {
            // The back key ends the wait just as a touch does.
            if (App.Current.Input.IsBackReleased)
            {
                ButtonExEscManager.NotifyExecuteESC();
                break;
            }
            yield return null;
        }
        // Otherwise the handlers of finished waits would pile up on the cover.
        TouchCover.Instance?.OnClicked.RemoveListener(end);
    }

    /// <param name="new_maps">Null: the player stays here.</param>
    private void Finish(MenuWorldManager manager, List<int>? new_maps, Action on_finished)
    {
        // An empty list, unlike null, means that the map was cleared but brought no new one. With
        // all normal maps clear as well, the talk scene is shown and the player then stays here.
        if (new_maps is { Count: 0 } && manager.IsAllNormalMapClear())
        {
            Lock(false);
            TalkScene.Arg talk = new TalkScene.Arg()
                .SetTexts(["TEXT_ID_WORLD_EXPECTATION", "TEXT_ID_WORLD_EXPECTATION_2", "TEXT_ID_WORLD_EXPECTATION_3"])
                .SetBackGgoundType(TalkScene.BackgroundTypes.Partial);
            m_scene_object
                .OpenScene(SceneID.Talk, talk)
                .AddFinishedEvent(_ =>
                {
                    Lock(true);
                    // Cleared before on_finished, so that whatever it starts no longer finds this
                    // race's earlier state.
                    manager.ClearPrevRaceStageInfo();
                    on_finished();
                });
            return;
        }
        manager.ClearPrevRaceStageInfo();
        // Any list goes to the map selection, even an empty one if normal maps are still to be
        // cleared.
        if (new_maps is null)
            on_finished();
        else
            MenuWorldSelectMap.ChangeScene(
                manager,
                new_maps,
                manager.SelectMapData?.worldType ?? WORLD_TYPE_NORMAL,
                prev_scene_info: manager.SelectPrevSceneInfo
            );
    }

    private static IEnumerator Celebrate(string words) =>
        MenuUtility.Until(end =>
        {
            // If no widget was made, nobody else would call end and the routine would wait for
            // ever.
            if (MenuWorldClear.Instantiate(new MenuWorldClear.Arg(end, Parent: null, words)) is null)
                end();
        });

    /// <summary>Of the whole story, which is not the fairs.</summary>
    private static bool HasWonAllStars(MenuWorldManager manager) =>
        manager is { SelectMapData.worldType: WORLD_TYPE_NORMAL, MapList: { } maps }
        && MenuWorldManager
            .GetWorldMapList(maps, WORLD_TYPE_NORMAL)
            .TrueForAll(static map => map.stageChallengeProgress is { } stars && stars.current == stars.all);

    /// <summary>The last race has won the last level of a map's last stage.</summary>
    internal static bool HasWonAllLevels(MenuWorldManager manager) =>
        manager.SelectMapData is { clearStatus: MAP_CLEAR_STATUS_ALL_CLEARED, worldType: WORLD_TYPE_NORMAL } map
        && manager.PrevRaceMapDataList?.Find(one => one.raceWorldMapId == map.raceWorldMapId)
            is { clearStatus: not MAP_CLEAR_STATUS_ALL_CLEARED };

    // Challenges

    private IEnumerator ClearChallenges(MenuWorldManager manager, RaceWorldStage raced, int old, int now)
    {
        // A stage without challenge rows ends this step here, before any plate motion or reward.
        if (MenuWorldManager.GetStageChallengeMaster(raced.raceWorldStageId) is not { } rows)
            yield break;
        List<SimpleItem> rewards = RewardsBetween(manager.SelectMapChallengeMaster, old, now);
        // Only a gain plays the star. The count is turned into an index: with three challenges
        // cleared, star 2 is played.
        if (old < now && GetStageIcon(raced.raceWorldStageId) is { } icon)
            yield return ShowUntilTouched(end =>
                icon.StartAnimationChallenge(MenuWorldManager.GetClearStageChallengeCount(raced, rows) - 1, end)
            );
        if (ChallengePlate is not { } plate)
            yield break;
        // A limited wait, so the sequence goes on even if the plate doesn't become active.
        for (int frame = 0; frame < PLATE_WAIT && !plate.GameObject.ActiveInHierarchy; frame++)
            yield return null;
        // Runs without a gain too; only the celebration and the rewards below depend on a new
        // star.
        yield return ShowUntilTouched(end => plate.StartClearAnimation(now, end));
        // The test on old limits this to the race that reaches the total.
        if (old < now && now == manager.SelectMapData?.stageChallengeProgress?.all)
            yield return Celebrate("TEXT_ID_UI_WORLD_ALL_STARS");
        if (rewards.Count == 0)
            yield break;
        Lock(false);
        // The reward list needs the player's answer, hence the unlocking around it; if it can't be
        // made, end is called directly.
        yield return MenuUtility.Until(end =>
        {
            if (
                MenuUtility.InstantiateRewardList(
                    rewards,
                    end,
                    SelectDialog.DialogType.Reward,
                    message: TextTable.GetText("TEXT_ID_UI_REWARD_STARS", now),
                    title: "TEXT_ID_CHALLENGE"
                )
                is null
            )
                end();
        });
        Lock(true);
        plate.StopClearAnimation();
    }

    /// <summary>
    /// Rows above old and up to now, so no reward is shown twice. Going from 4 to 6 with rows at 3,
    /// 5 and 6 gives those of 5 and 6. Equal numbers or missing rows give an empty list.
    /// </summary>
    internal static List<SimpleItem> RewardsBetween(List<RaceWorldMapChallengeMaster>? rows, int old, int now) =>
        [.. (rows ?? []).Where(row => old < row.challengeNum && row.challengeNum <= now).SelectMany(static row => row.rewardList ?? [])];

    // Stages

    private IEnumerator UnlockStages(List<int>? stage_id_list)
    {
        if (stage_id_list is null)
            yield break;
        // All get the locked look before the first one moves, so that each waits for its turn
        // while the board scrolls.
        foreach (int id in stage_id_list)
            GetStageIcon(id)?.SetActiveLock(true);
        foreach (int id in stage_id_list)
        {
            // The stage is brought into view before its motion starts; a stage without an icon is
            // scrolled to but has no motion.
            yield return MenuUtility.Until(end => StartRoutine(SetupScrollPos(id, SCROLL_STEPS, end)));
            if (GetStageIcon(id) is { } icon)
                yield return ShowUntilTouched(icon.StartAnimationUnlock);
        }
    }

    /// <summary>
    /// Null if any of the lists is missing. The conditions are stored in chunks, whose results are
    /// joined into one list.
    /// </summary>
    private static List<int>? GetUnlockableStage(MenuWorldManager manager) =>
        manager is { SelectMapData.stageChallengeProgress: { } challenges, PrevRaceStageDataList: { } before, StageList: { } after }
        && MasterDataHolder.RaceWorldStageUnlockCondition is { Body: { } body }
            ? [.. body.SelectMany(chunk => OpenedBy(chunk.data, before, after, challenges.current))]
            : null;

    /// <summary>Stages that were locked and now have a cleared one before them, and challenges enough.</summary>
    internal static List<int> OpenedBy(
        IReadOnlyList<RaceWorldStageUnlockConditionMaster> conditions,
        List<RaceWorldStage> before,
        List<RaceWorldStage> after,
        int challenges
    )
    {
        // Takes the state before the race; a stage missing from that list is not counted as
        // locked.
        List<RaceWorldStageUnlockConditionMaster> locked =
        [
            .. conditions.Where(row =>
                before.Exists(stage => stage.raceWorldStageId == row.raceWorldStageId && stage.unlockStatus != STAGE_UNLOCK_STATUS_UNLOCK)
            ),
        ];
        // One unmet challenge number rules a stage out, whatever its other rows say. For a row
        // asking 8, a count of 7 blocks the stage and 8 does not.
        HashSet<int> blocked =
        [
            .. locked
                .Where(row => row.unlockType == STAGE_UNLOCK_TYPE_CLEARED_CHALLENGE_NUM && challenges < row.value)
                .Select(static row => row.raceWorldStageId),
        ];
        // One cleared stage among its STAGE_CLEAR rows is enough. A stage that has only a
        // challenge number row is not listed here.
        return
        [
            .. locked
                .Where(row =>
                    row.unlockType == STAGE_UNLOCK_TYPE_STAGE_CLEAR
                    && !blocked.Contains(row.raceWorldStageId)
                    && MenuWorldManager.CheckStageClear(after.Find(stage => stage.raceWorldStageId == row.value))
                )
                .Select(static row => row.raceWorldStageId),
        ];
    }

    // Maps

    private IEnumerator ClearMap(MenuWorldManager manager)
    {
        UserDataHolder.ShopLineUp.SetDirty(); // a cleared map brings new offers
        yield return Celebrate("TEXT_ID_UI_WORLD_MAP_CLEAR");
        int map = manager.SelectMapData?.raceWorldMapId ?? 0;
        // Without an earlier cleared story map, the number just below is used: map 7 passes 6.
        yield return TellWhatOpens(map, HighestClearedBefore(manager) ?? map - 1);
    }

    /// <summary>Side stories can wait: the next map of the main story opens what theirs would have opened. Null for maps outside the story,
    /// and for the first one.</summary>
    private static int? HighestClearedBefore(MenuWorldManager manager) =>
        manager.SelectMapData?.worldType != WORLD_TYPE_NORMAL
            ? null
            : MenuWorldManager
                .GetWorldMapList(manager.PrevRaceMapDataList, WORLD_TYPE_NORMAL)
                .Where(static map => map.clearStatus >= MAP_CLEAR_STATUS_CLEARED)
                .Max(static map => (int?)map.raceWorldMapId);

    /// <summary>
    /// Without a message there is no dialog and the lock is left alone, but Remember(0) is called
    /// in both cases.
    /// </summary>
    private IEnumerator TellWhatOpens(int world_map_id, int highest_before)
    {
        if (MenuWorldClear.WhatOpens(world_map_id, highest_before) is { } message)
        {
            Lock(false);
            yield return MenuUtility.Until(end =>
            {
                if (MenuUtility.InstantiateMessageBoxOk(message, end) is null)
                    end();
            });
            Lock(true);
        }
        MenuWorldClear.Remember(0);
    }

    /// <summary>
    /// Answers null, so that the player stays here, for other world types, without an earlier list
    /// or when the request fails. These first cases call back before the method returns.
    /// </summary>
    private static void GetUnlockMap(MenuWorldManager manager, Action<List<int>?> on_finished)
    {
        if (
            manager.SelectMapData?.worldType is not (WORLD_TYPE_NORMAL or WORLD_TYPE_EVENT)
            || manager.PrevRaceMapDataList is not { } before
        )
        {
            on_finished(null);
            return;
        }
        // Type and earlier list are held in locals, so the comparison doesn't depend on what the
        // manager holds when the answer comes.
        int type = manager.SelectMapData.worldType;
        // Both lists are cut down to the same type before NewMaps compares them. Ids 1, 2 against
        // 1, 2, 3 give 3; with equal counts the story gives an empty list and an event null.
        manager.RequestWorldMapList(is_received =>
            on_finished(
                is_received
                    ? NewMaps(MenuWorldManager.GetWorldMapList(before, type), MenuWorldManager.GetWorldMapList(manager.MapList, type), type)
                    : null
            )
        );
    }

    /// <summary>Null when nothing new is to be shown.</summary>
    internal static List<int>? NewMaps(List<RaceWorldMap> before, List<RaceWorldMap> after, int world_type) =>
        before.Count == after.Count
            ? world_type == WORLD_TYPE_NORMAL
                ? []
                : null
            : [.. after.Select(static map => map.raceWorldMapId).Except(before.Select(static map => map.raceWorldMapId))];
}
