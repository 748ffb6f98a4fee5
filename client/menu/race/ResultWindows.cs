/*
 * Opens the menu's dialogs for a race's result, for the most part by passing the call on to the
 * menu helpers. OfferBestMachine decides something itself: it compares the machine just raced with
 * the stored best one and then either says that it is already kept or asks whether to register it.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The menu's windows over a race's result.</summary>
public sealed class ResultWindows : IResultWindows
{
    public void OpenProfile(string profile_id) =>
        MenuProfileCard.OpenSceneAnotherProfile(manager: null, profile_id, invisible_user_cup_entry_button: true);

    /// <summary>
    /// False tells the caller that no window came up, so there is no closing to wait for.
    /// </summary>
    public bool OpenMachine(MachineSetting machine, Action on_closed) =>
        MenuUtility.InstantiateRaceMachineDetail(machine, on_closed) is not null;

    public bool OpenRewards(List<SimpleItem> rewards, Action on_closed, string title, string message = "") =>
        MenuUtility.InstantiateRewardList(rewards, on_closed, SelectDialog.DialogType.Reward, message: message, title: title) is not null;

    public void OfferBestMachine(List<PartsPresetData> build, long time, int course_id, long ugc_id)
    {
        // A ugc_id other than 0 picks the store for players' courses, and the id is the key there;
        // with 0 the course_id is the key in the ordinary one. Ask makes the same choice for its
        // counts.
        BestMachineSettingDescription? kept =
            ugc_id != 0
                ? CacheDataHolder.BestMachineUgc.GetBestMachineUgcSettingDescription(ugc_id)
                : CacheDataHolder.BestMachine.GetBestMachineSettingDescription(course_id);
        // The same time alone doesn't say so: all who didn't finish have the same.
        if (kept?.RaceTime == time)
            MenuRaceSelectMachine.RequestBestMachineCashe(course_id, ugc_id, best_machine_preset: null, saved =>
            {
                // Sets ignore order: parts 70 in position 1 and 71 in position 2 match the same
                // pairs stored the other way round. If nothing was saved or one pair differs, the
                // player is asked.
                if (saved is not null && Places(saved).SetEquals(Places(build)))
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_BEST_MACHINE_RESULT");
                else
                    Ask();
            });
        else
            Ask();

        // Visual parts are left out, so a machine that only looks different still counts as the
        // same.
        static HashSet<(int, long)> Places(List<PartsPresetData> parts) =>
            [
                .. parts
                    .Where(static part => !MenuUtility.IsVisualPartsPosition(part.positionId))
                    .Select(static part => (part.positionId, part.instanceItemId)),
            ];

        // Hands the dialog -1 as old time and old date when no best machine is kept yet.
        void Ask()
        {
            (int count, int most) =
                ugc_id != 0
                    ? (CacheDataHolder.BestMachineUgc.BestMachineSettingCount, CacheDataHolder.BestMachineUgc.BestMachineSettingMax)
                    : (CacheDataHolder.BestMachine.BestMachineSettingCount, CacheDataHolder.BestMachine.BestMachineSettingMax);
            MenuRaceSelectManager.InstantiateBestMachineRegistorDialog(
                time,
                TimeUtility.GetNowUnixTime(),
                kept?.RaceTime ?? -1,
                kept?.LastUpdateDate ?? -1,
                count,
                most,
                course_id,
                ugc_id,
                build
            );
        }
    }

    public ITeamInvitations NewInvitations() => new InviteProcess();
}
