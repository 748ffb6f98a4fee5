/*
 * Plays a stage that consists of dialogue. A tap on the map enters through OpenSceneTalk, while
 * TellTheEnd walks through a list of opened stages; both meet in Converse, which requests the
 * messages, then passes on to Tell and Reward. The callback handed in at the start runs last, and
 * for a tapped stage it is FinishTalk, which refreshes the stage data and shows what has changed
 * on the map. The steps are joined by callbacks, so the screen may be gone between two of them.
 */
using System.Collections;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// Stages where people only talk.
public sealed partial class MenuWorldSelectStage
{
    private void OpenSceneTalk(RaceWorldStage stage, RaceWorldStageMaster master)
    {
        if (stage.unlockStatus == STAGE_UNLOCK_STATUS_LOCK)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_WORLD_ATTENTION_LOCK_STAGE");
            return;
        }
        if (!m_manager!.CheckActiveEvent())
            return;
        Converse(stage, master, FinishTalk);
    }

    private void Converse(RaceWorldStage stage, RaceWorldStageMaster master, Action on_finished)
    {
        // The story moves on with this talk, so user info is marked stale beforehand: progressNo
        // 12 marks it for a player at 11, but not for one at 12. Without a loaded Body the
        // comparison is false and nothing is marked.
        if (master.progressNo > 0 && UserDataHolder.UserInfo.Body?.normalWorldProgressNo < master.progressNo)
            UserDataHolder.UserInfo.SetDirty();
        m_manager!.RequestConverse(stage.raceUniqueId, (messages, rewards) =>
        {
            if (IsDestroyed)
                return;
            // Just the first message is played. With none, neither the talk nor the reward list
            // opens.
            if (messages?.FirstOrDefault() is { } message)
                Tell(message.textIdList, () => Reward(rewards, on_finished));
            else
                on_finished();
        });
    }

    /// <summary>What people say about the last race of a map is heard before the next map opens: nobody comes back for it.</summary>
    private IEnumerator TellTheEnd(MenuWorldManager manager, List<int>? opened)
    {
        foreach (int id in opened ?? [])
        {
            // Stages of another type, or missing from the manager's current list, are passed over.
            if (
                MasterDataHolder.RaceWorldStage?.GetWorldStage(id) is not { stageType: STAGE_TYPE_CONVERSATION } master
                || manager.StageList?.Find(stage => stage.raceWorldStageId == id) is not { } stage
            )
                continue;
            // The talk needs the player's input, so the lock is lifted for it and set again before
            // the list is reloaded.
            Lock(false);
            yield return MenuUtility.Until(end => Converse(stage, master, end));
            Lock(true);
            // After the last map the player stays here, and nothing that he has heard is new any more.
            yield return MenuUtility.Until(end => manager.RequestWorldStageList(master.raceWorldMapId, _ => end()));
        }
    }

    private void Tell(List<string> texts, Action on_finished)
    {
        // EndDucking needs this handle: it is given back when loading yields no scene, or when the
        // talk ends.
        int quiet = BGMDucking.BeginDucking(BGMDucking.kDuckingType.Normal);
        TalkScene.Arg talk = new TalkScene.Arg().SetTexts(texts).SetBackGgoundType(TalkScene.BackgroundTypes.Full).EnableSkip();
        SceneRequest request = m_scene_object.OpenScene(SceneID.Talk, talk);
        request.OnLoadEnd.AddListener(scene =>
        {
            if (scene == null)
                BGMDucking.EndDucking(quiet);
        });
        request.AddFinishedEvent(_ =>
        {
            BGMDucking.EndDucking(quiet);
            on_finished();
        });
    }

    private static void Reward(List<SimpleItem>? rewards, Action on_finished)
    {
        // The dialog calls on_finished itself; null means that no dialog came, so the chain must
        // be carried on here.
        if (
            MenuUtility.InstantiateRewardList(rewards, on_finished, SelectDialog.DialogType.Reward, title: "TEXT_ID_UI_REWARD_GIFT") is null
        )
            on_finished();
    }

    private void FinishTalk()
    {
        // A stage that already counts as cleared changes nothing on the map, so refresh and result
        // are skipped.
        if (MenuWorldManager.CheckStageClear(m_manager!.SelectStageData))
        {
            m_manager.ClearSelectStage();
            MenuMissionTop.CheckBeginnerMissionClear();
            return;
        }
        m_manager.RefleshRaceStageInfo(_ =>
        {
            if (IsDestroyed)
                return;
            // The map stays locked from here until the result has been shown, and beyond that if
            // CheckBeginnerMissionClear returns true.
            m_manager.ClearSelectStage();
            Lock(true);
            StartRaceResult(() =>
            {
                SetupStageIcon();
                if (!MenuMissionTop.CheckBeginnerMissionClear())
                    Lock(false);
            });
        });
    }
}
