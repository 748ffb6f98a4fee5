/*
 * Turns a race entry into a running race scene. ChangeSceneRace asks the server for the computed
 * race and passes it to changeSceneRace, which builds the scene arguments and starts the fade;
 * callers that already hold the record, such as a replay, go straight to the latter.
 * requestRacePreResult adds the way home on failure, and RunToConfirm also notes the entry for
 * confirmation. The outcome reaches callers only through on_finished, and success means the fade
 * has begun, not that the race is over.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;
using static Tavrin.Client.Race.RaceSceneArgs;

namespace Tavrin.Client.Menu;

// Fetches a computed race and hands it to the race scene.
public sealed partial class MenuRaceSelectManageScene
{
    private void requestRacePreResult(RaceEntry entry, int no, StartType start_type) =>
        ChangeSceneRace(m_manager, entry, no, start_type, code =>
        {
            if (code != ErrorCode.SUCCESS_RESULT)
                changeSceneBack(true);
        });

    /// <summary>Shows a race that is confirmed when the road comes back here.</summary>
    private void RunToConfirm(RaceEntry entry)
    {
        // The entry is noted right after the request, without waiting for the answer. Callers may
        // drop it from their own list afterwards, since this list now holds it.
        requestRacePreResult(entry, 1, StartType.Other);
        (m_manager.ConfirmedRaceEntryList ??= []).Add(entry);
    }

    /// <param name="on_finished">0 when the race is on its way, else why it isn't.</param>
    public static void ChangeSceneRace(
        MenuRaceSelectManager? manager,
        RaceEntry? entry,
        int no,
        StartType start_type,
        Action<int>? on_finished
    )
    {
        if (manager is null || entry is null)
            on_finished.SafeInvoke(ErrorCode.ERROR_RESULT);
        else
            manager.RequestRacePreResult(entry.raceEntryId, entry.raceCategory, start_type, 1, (code, response) =>
            {
                // Without a race the server's own code is passed on, so callers such as
                // setupTeamBattle can tell a phase change from other errors.
                if (response is null)
                    on_finished.SafeInvoke(code);
                else
                    changeSceneRace(manager, entry, no, start_type, response, on_finished);
            });
    }

    private static void changeSceneRace(
        MenuRaceSelectManager? manager,
        RaceEntry? entry,
        int no,
        StartType start_type,
        ApiTavrinResponseRacePreResult? response,
        Action<int>? on_finished
    )
    {
        // Checked again although ChangeSceneRace has tested two of them: replays come here
        // directly with values that may be null, and the scene object may have gone while the
        // request was under way.
        if (manager is null || entry is null || response is null || manager.SceneObject.OrNull() is not { } scene)
        {
            on_finished.SafeInvoke(ErrorCode.ERROR_RESULT);
            return;
        }
        (RaceSceneManager.SceneArgs.Type type, int music) = start_type switch
        {
            StartType.Replay => (RaceSceneManager.SceneArgs.Type.REPLAY, 0),
            StartType.Other => manager.Kind.InRace,
            _ => (RaceSceneManager.SceneArgs.Type.NORMAL, 0),
        };
        // A replay runs as REPLAY without a reward dialog, while StartType.Other takes type and
        // music offset from the Kind. SelectedBGM is the course's own music only for UGC_BATTLE
        // and 0 for other categories. The manager travels along as TransitionParam.
        scene.FadeScene(
            SceneID.Race,
            Color.Black,
            [
                new RaceSceneManager.SceneArgs
                {
                    RaceType = type,
                    RaceResult = response.raceResultData,
                    RaceEntryData = entry,
                    RewardDialogType = start_type == StartType.Replay ? DialogType.NO_DIALOG : DialogType.NORMAL,
                    TransitionParam = manager,
                    EntryNo = no,
                    WorldBGMOffset = music,
                    NpcMessageList = response.startMessageList,
                    RaceResultAdviceTriggerId = response.raceResultAdviceTriggerId,
                    MaxSpeed = response.maxSpeed,
                    AverageSpeed = response.averageSpeed,
                    MenuPvpManager = manager.menuPvpManager,
                    ResultBgmType = manager.Kind.ResultMusic,
                    ActivatedAwakeningSkills = response.awakeningSkillAcvList,
                    SelectedBGM = entry.raceCategory == RaceCategory.UGC_BATTLE ? response.raceResultData?.courseData?.bgmId ?? 0 : 0,
                },
            ]
        );
        MenuRaceSelectAutoPlay.AddScene(manager);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_Race_Final_Decide);
        // Reported last, after the fade was requested, so a callback that opens or clears
        // something finds the change already under way.
        on_finished.SafeInvoke(ErrorCode.SUCCESS_RESULT);
    }
}
