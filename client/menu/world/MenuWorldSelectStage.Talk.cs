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
        if (master.progressNo > 0 && UserDataHolder.UserInfo.Body?.normalWorldProgressNo < master.progressNo)
            UserDataHolder.UserInfo.SetDirty();
        m_manager.RequestConverse(stage.raceUniqueId, (messages, rewards) =>
        {
            if (IsDestroyed)
                return;
            if (messages?.FirstOrDefault() is { } message)
                Tell(message.textIdList, () => Reward(rewards));
            else
                FinishTalk();
        });
    }

    private void Tell(List<string> texts, Action on_finished)
    {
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

    private void Reward(List<SimpleItem>? rewards)
    {
        if (MenuUtility.InstantiateRewardList(rewards, FinishTalk, SelectDialog.DialogType.Reward, title: "TEXT_ID_UI_REWARD_GIFT") is null)
            FinishTalk();
    }

    private void FinishTalk()
    {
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
