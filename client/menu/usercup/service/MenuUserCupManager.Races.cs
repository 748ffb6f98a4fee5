/*
 * Takes the player from a cup to the race hub and sends the requests about machines, entries and
 * results. OpenHub leaves the errand in RaceSelectInfo and passes this manager along.
 * ChangeSceneRace later finds the manager again as PrevManager, fetches the result and fades to
 * the race as a replay. In the requests a null answer means failure, and it reaches the callbacks
 * as null or false.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Entering a machine and watching a race. Both lead through the race hub, which comes back to the cup's home, or to where the race was
// picked.
public sealed partial class MenuUserCupManager
{
    /// <summary>
    /// Given to the entry that ChangeScenePlayRace puts together from a result, so that it counts
    /// as already run.
    /// </summary>
    private const int ENTRY_HAS_RUN = 1;

    /// <summary>
    /// Replaced on each trip through OpenHub, so an entry or a way back from an earlier trip
    /// doesn't carry over.
    /// </summary>
    public RaceSelectInformation? RaceSelectInfo { get; set; }

    /// <summary>
    /// An errand without PlayRaceEntry is what sets choosing a machine apart from watching a race.
    /// </summary>
    public void ChangeSceneMachineSelect() => OpenHub(new RaceSelectInformation());

    /// <summary>
    /// The entry is built from the result with only id, status and category. The id is enough for
    /// ChangeSceneRace to fetch the full record.
    /// </summary>
    public void ChangeScenePlayRace(UserCupRaceResult race_result, Action? way_back) =>
        OpenHub(
            new RaceSelectInformation
            {
                PlayRaceEntry = new RaceEntry
                {
                    raceEntryId = race_result.raceEntryId,
                    status = ENTRY_HAS_RUN,
                    raceCategory = race_result.raceCategory,
                },
                WayBack = way_back,
            }
        );

    private void OpenHub(RaceSelectInformation errand)
    {
        // Stored before the scene change, so that the errand is there when the hub opens.
        RaceSelectInfo = errand;
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.UserCup, entry_info: null, this);
    }

    /// <summary>Shows a race that has been run.</summary>
    public static void ChangeSceneRace(MenuRaceSelectManager manager, RaceEntry entry, int no, Action<bool> on_finished)
    {
        // The hub can have been opened by another kind of manager, which can't fetch cup results.
        // The callback then gets false before this method returns.
        if (manager.PrevManager is not MenuUserCupManager cups)
            on_finished(false);
        else
            cups.RequestRaceUserCupResult(entry.raceEntryId, (record, messages, awakenings) =>
            {
                // The hub's scene may be gone when the answer comes, so it is looked up now and
                // not before the request. A missing record or scene counts as failure.
                if (record is null || manager.SceneObject.OrNull() is not { } scene)
                {
                    on_finished(false);
                    return;
                }
                // Everything the replay shows comes from the fetched record and its lists. The
                // hub's manager travels along as TransitionParam, and a record without course data
                // selects BGM 0.
                scene.FadeScene(
                    SceneID.Race,
                    Color.Black,
                    [
                        new RaceSceneManager.SceneArgs
                        {
                            RaceType = RaceSceneManager.SceneArgs.Type.REPLAY,
                            RaceEntryData = entry,
                            RaceResult = record,
                            EntryNo = no,
                            NpcMessageList = messages,
                            ActivatedAwakeningSkills = awakenings,
                            TransitionParam = manager,
                            DisableRegisterBestMachine = true,
                            SelectedBGM = record.courseData?.bgmId ?? 0,
                        },
                    ]
                );
                SoundUtility.PlayMenuSE(OutGame_SE.Menu_Race_Final_Decide);
                // Means that the change to the race has begun, not that the race has been watched.
                on_finished(true);
            });
    }

    /// <summary>
    /// The callback gets null when there is no answer, which is different from a check result that
    /// turns the machine down.
    /// </summary>
    public void RequestRaceUserCupCheckMachine(int usercup_id, int machine_id, Action<RaceRegulationCheckMachineResult?>? on_recieved) =>
        m_request.Send(SceneObject, Api.RaceUserCupCheckMachine, new() { userCupId = usercup_id, machineId = machine_id }, answer =>
            on_recieved.SafeInvoke(answer?.checkResult)
        );

    /// <summary>
    /// The answer holds two records: the player's entry in the cup, which is kept, and the race
    /// entry, which goes to the callback.
    /// </summary>
    public void RequestRaceUserCupEntryRace(int usercup_id, int machine_id, Action<UserCupRaceEntry?>? on_recieved) =>
        m_request.Send(SceneObject, Api.RaceUserCupEntryRace, new() { userCupId = usercup_id, machineId = machine_id }, answer =>
        {
            // Updates the cup at hand before the callback runs, so its home can show the entry
            // without fetching the cup again. This expects UserCupEnterHome to be the cup that
            // usercup_id names.
            if (answer is not null && UserCupEnterHome is { } cup)
                cup.myEntry = answer.userCupEntry;
            on_recieved.SafeInvoke(answer?.userCupRaceEntry);
        });

    /// <summary>The owner closes the entries early.</summary>
    public void RequestRaceUserCupForceStart(int usercup_id, Action<bool>? on_recieved) =>
        m_request.Send(SceneObject, Api.RaceUserCupForceStart, new() { userCupId = usercup_id }, answer =>
            on_recieved.SafeInvoke(answer is not null)
        );

    /// <summary>
    /// The callback is invoked directly and so must not be null. After a failure all three of its
    /// arguments are null; after a success the lists can still be null, so the record is the one to
    /// test.
    /// </summary>
    public void RequestRaceUserCupResult(
        long race_entry_id,
        Action<RaceResultRecord?, List<NpcMessage>?, List<AwakeningSkillActivation>?> on_recieved
    ) =>
        m_request.Send(SceneObject, Api.RaceUserCupResult, new() { raceEntryId = race_entry_id }, answer =>
            on_recieved(answer?.raceResultData, answer?.startMessageList, answer?.awakeningSkillAcvList)
        );

    /// <summary>For the player's own race this also tells the server that the round has been seen.</summary>
    /// <param name="force_back_error">An error with a message of the server leads to the title.</param>
    public void RequestRaceUserCupResultInfo(
        long race_entry_id,
        bool force_back_error,
        Action<ApiTavrinResponseRaceUserCupResultInfo?>? on_recieved
    ) =>
        m_request
            .Send(SceneObject, Api.RaceUserCupResultInfo, new() { raceEntryId = race_entry_id }, answer => on_recieved.SafeInvoke(answer))
            ?.OnError.AddListener(failed =>
                failed.IsForceBackToTitleOnError |= force_back_error && !string.IsNullOrEmpty(failed.Response?.responseHeader?.message)
            );
}
