/*
 * Takes the player from a user cup to its race and its screens. The check and entry requests go
 * through the active scene and give the caller the part of the answer it needs, or null; entering
 * also updates the cup held in UserCupEnterHome. ChangeSceneRace fetches the record of a finished
 * race and fades to the race scene to replay it. Small helpers beside it word time limits, find a
 * cup's next round and open two of the cup screens.
 */
using Tavrin.Client.Race;
using Tavrin.Client.Shell;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What a race of a player's cup takes along.
public sealed partial class MenuUserCupManager
{
    public enum DateTimeTextType { Long, Short }

    /// <summary>What the player does in the cup: enter it, or see a race.</summary>
    public sealed class RaceSelectInformation
    {
        public UserCupRaceEntry? CupRaceEntry { get; set; }
        public RaceEntry? PlayRaceEntry { get; set; }
    }

    public UserCup? UserCupEnterHome { get; set; }
    public RaceSelectInformation? RaceSelectInfo { get; set; }

    /// <summary>
    /// Looked up anew at each use, because the active scene changes. While there is none, the
    /// requests below are not sent and their callbacks do not run.
    /// </summary>
    private static SceneObject? Scene => SceneStock.GetActiveSceneObject();

    public void RequestRaceUserCupCheckMachine(int usercup_id, int machine_id, Action<RaceRegulationCheckMachineResult?> on_received) =>
        Scene?.Send<ApiTavrinResponseRaceUserCupCheckMachine>("race/userCup/checkMachine", new ApiTavrinRequestRaceUserCupCheckMachine { userCupId = usercup_id, machineId = machine_id }, answer => on_received(answer?.checkResult));

    public void RequestRaceUserCupEntryRace(int usercup_id, int machine_id, Action<UserCupRaceEntry?> on_received) =>
        Scene?.Send<ApiTavrinResponseRaceUserCupEntryRace>("race/userCup/entryRace", new ApiTavrinRequestRaceUserCupEntryRace { userCupId = usercup_id, machineId = machine_id }, answer =>
        {
            // The cup is read when the answer arrives, not when the request is sent, so
            // UserCupEnterHome must still hold the cup that was entered. It is updated before the
            // callback, which can therefore rely on myEntry.
            if (answer is not null && UserCupEnterHome is { } cup) cup.myEntry = answer.userCupEntry;
            on_received(answer?.userCupRaceEntry);
        });

    /// <summary>Shows a match that has been run.</summary>
    public static void ChangeSceneRace(MenuRaceSelectManager manager, RaceEntry entry, int no, Action<bool> on_finished) =>
        manager.SceneObject.OrNull()?.Send<ApiTavrinResponseRaceUserCupResult>("race/userCup/result", new ApiTavrinRequestRaceUserCupResult { raceEntryId = entry.raceEntryId }, answer =>
        {
            // The scene object is checked a second time because it may have gone while the request
            // was under way. A missing record and a missing scene both report false.
            if (answer?.raceResultData is not { } record || manager.SceneObject.OrNull() is not { } scene)
            {
                on_finished(false);
                return;
            }
            scene.FadeScene(SceneID.Race, Color.Black, [new RaceSceneManager.SceneArgs
            {
                RaceType = RaceSceneManager.SceneArgs.Type.REPLAY, RaceEntryData = entry, RaceResult = record, EntryNo = no, NpcMessageList = answer.startMessageList,
                ActivatedAwakeningSkills = answer.awakeningSkillAcvList, TransitionParam = manager, DisableRegisterBestMachine = true, SelectedBGM = record.courseData?.bgmId ?? 0,
            }]);
            // True means that the change to the race scene has been requested, not that the replay
            // has ended.
            on_finished(true);
        });

    /// <summary>
    /// A limit of 0 or below gives an empty text unless flag_zero is set; then it is worded like
    /// any other limit.
    /// </summary>
    public static string GetTimeLimitText(long limitAt, bool flag_zero, bool flag_race) => limitAt <= 0 && !flag_zero ? "" : MenuUtility.GetTimeLimitText(limitAt, true, "");
    public static string GetPeriodDateTimeText(long startAt, long endAt, DateTimeTextType type) => MenuUtility.GetTextPeriod(startAt, endAt, false);
}

public static class UserCupExtentions
{
    /// <summary>
    /// Takes the first match in list order, so it is the nearest round only while scheduleList is
    /// sorted by time. A limit equal to the present second counts as closed; null means that no
    /// round is open for entry.
    /// </summary>
    public static UserCupSchedule? GetNextUserCupSchedule(this UserCup cup) => cup.scheduleList.Find(static round => round.entryLimitAt > TimeUtility.GetNowUnixTime());
    public static UserCupEntry? GetMyEntry(this UserCup cup) => cup.myEntry;
}

public sealed partial class MenuUserCupEntryTop
{
    public static SceneRequest? ChangeScene(MenuUserCupManager? manager, int? usercup_id = null) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UserCupEntryTop, manager, usercup_id);
}

public sealed partial class MenuUserCupCreateDetailSetting
{
    public static SceneRequest? ChangeScene(UgcCreateRace.CreateRaceInfo? create_info) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UserCupCreateDetailSetting, create_info);
}
