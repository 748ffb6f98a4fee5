/*
 * Puts questions and notices to the owner while a race is being made or deleted, and reports the
 * outcome through callbacks. The rules of the race come from RequestUgcConfirmRegulation:
 * InstantiateCreateInfoDialog asks with machine 0, InstantiateConfirmCreateDialog with a machine
 * id, so that its answer can also hold a check. Both draw the race with ShowRace and hand the rule
 * lists on to the caller, who can pass them in again to save the request. Deleting stands apart:
 * it asks once or twice, sends the request, and reports only after the station's race list has
 * synchronized.
 */
using System.Collections;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What the owner is asked on the way to a new race, and before one goes.
public sealed partial class UgcCreateRace
{
    /// <summary>Who comes back from the tune-up, or from a run that failed, knows what the machine is for.</summary>
    public static void InstantiateSelectMachineDialog(CreateRaceInfo create_race_info)
    {
        // The flag sits on the record that travels between the screens, so the message comes once
        // per record, not once per visit. A new CreateRaceInfo starts with false and brings it up
        // again.
        if (create_race_info.KnowsTestRun)
            return;
        create_race_info.KnowsTestRun = true;
        MenuUtility.InstantiateMessageBoxOk(
            "TEXT_ID_UGC_CREATE_RACE_SELECT_MACHINE",
            title: "TEXT_ID_UGC_CREATE_RACE_SELECT_MACHINE_TITLE"
        );
    }

    /// <summary>Only the rules that the owner has chosen.</summary>
    private static void ShowRace(
        CreateRaceInfo create,
        List<RaceRegulationDetail>? details,
        List<RaceRegulationEffect>? effects,
        Action? on_main,
        Action? on_sub
    )
    {
        // The symbol is needed for its prefecture code. Without its master data nothing opens and
        // neither callback runs.
        if (MasterDataHolder.MasterDataUgcSymbol?.GetData(UgcUtility.GetCurrentSymbolId()) is not { } symbol)
            return;
        // The order in these two lists is the order of the rules in the dialog. A group that was
        // not chosen is null and is looked up as id 0; when no rule carries that id, Find gives
        // null and OfType drops it. With body 3 and the rest 0, only the detail of group 3 is
        // left.
        RaceRegulationGroup?[] parts =
            [create.RegulationGroupBody, create.RegulationGroupMotor, create.RegulationGroupChassis, create.RegulationGroupRoller],
            skills = [create.RegulationGroupBodySkill, create.RegulationGroupAwakeningSkill];
        UgcRaceInfoDialog.Instantiate(
            new UgcRaceInfoDialog.Arg(UgcRaceInfoDialog.Arg.DialogType.OwnerRace, on_main, on_sub)
            {
                RaceInfo = new UgcRaceInfo
                {
                    name = create.RaceName,
                    description = create.RaceDesription,
                    course = create.Course,
                },
                PrefectureCode = symbol.prefectureCode,
                PartsRegulationList =
                [
                    .. parts
                        .Select(group => details?.Find(rule => rule.raceRegulationGroupId == (group?.raceRegulationGroupId ?? 0)))
                        .OfType<RaceRegulationDetail>(),
                ],
                EffectRegulationList =
                [
                    .. skills
                        .Select(group => effects?.Find(rule => rule.raceRegulationGroupId == (group?.raceRegulationGroupId ?? 0)))
                        .OfType<RaceRegulationEffect>(),
                ],
            }
        );
    }

    /// <summary>The rules come back, so that the next dialog opens at once.</summary>
    public static void InstantiateCreateInfoDialog(
        CreateRaceInfo? create_race_info,
        List<RaceRegulationDetail>? regulation_details,
        List<RaceRegulationEffect>? regulation_effects,
        Action<List<RaceRegulationDetail>?, List<RaceRegulationEffect>?>? on_finished
    )
    {
        // One list that is not null is enough to skip the request, since a race may have rules of
        // one kind only. Without a race or a station the caller gets its own lists back at once
        // and no dialog opens.
        if (create_race_info is null || UgcUtility.GetCurrentStationid() <= 0)
            on_finished.SafeInvoke(regulation_details, regulation_effects);
        else if (regulation_details is not null || regulation_effects is not null)
            Show(regulation_details, regulation_effects);
        else
            RequestUgcConfirmRegulation(create_race_info, 0, (details, effects, _) => Show(details, effects));

        // Called only where create_race_info has passed the null test above. The caller gets the
        // very lists that were shown, and only when the dialog's main callback runs.
        void Show(List<RaceRegulationDetail>? details, List<RaceRegulationEffect>? effects) =>
            ShowRace(create_race_info, details, effects, () => on_finished.SafeInvoke(details, effects), on_sub: null);
    }

    /// <summary>
    /// go_on is true only after the owner has said yes to the last question. is_against_rules comes
    /// only with go_on false; when both are false, the owner turned back or there was no race or
    /// station to ask about.
    /// </summary>
    public delegate void OnConfirmed(
        bool go_on,
        bool is_against_rules,
        List<RaceRegulationDetail>? details,
        List<RaceRegulationEffect>? effects
    );

    /// <summary>Does the machine keep the rules of its own race? Then the test run can begin.</summary>
    public static void InstantiateConfirmCreateDialog(CreateRaceInfo? create_race_info, long machine_id, OnConfirmed on_finished)
    {
        if (create_race_info is null || UgcUtility.GetCurrentStationid() <= 0)
        {
            on_finished(go_on: false, is_against_rules: false, details: null, effects: null);
            return;
        }
        // The machine id is what sets this request apart from the one for
        // InstantiateCreateInfoDialog, which sends 0 and ignores the checks.
        RequestUgcConfirmRegulation(create_race_info, machine_id, (details, effects, checks) =>
        {
            // One machine was sent, so the first result decides. A breach skips the dialog, but
            // the rules still go to the caller, who can show what was broken.
            if (checks?.FirstOrDefault() is { isViolateRegulation: true })
                on_finished(go_on: false, is_against_rules: true, details, effects);
            else
                ShowRace(
                    create_race_info,
                    details,
                    effects,
                    () =>
                        MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_UGC_CREATE_RACE_CONFIRM", yes =>
                            on_finished(yes, is_against_rules: false, details, effects)
                        ),
                    () => on_finished(go_on: false, is_against_rules: false, details, effects)
                );
        });
    }

    /// <param name="is_stamprally_ad_flag_station">The race is the one with which the station calls for the stamp rally.</param>
    public static void InstantiateDeleteDialog(UgcRaceInfo? race_info, bool is_stamprally_ad_flag_station, Action<bool>? on_finished)
    {
        if (race_info is null)
        {
            on_finished.SafeInvoke(false);
            return;
        }
        MenuUtility
            .InstantiateMessageBoxYesNo("TEXT_ID_UGC_CONFIRM_DELETE_RACE", yes =>
            {
                // Each refusal reports false without a request. For the stamp rally race a first
                // yes only leads to the second question, and Delete runs after the second yes.
                if (!yes)
                    on_finished.SafeInvoke(false);
                else if (!is_stamprally_ad_flag_station)
                    Delete();
                else
                    MenuUtility
                        .InstantiateMessageBoxYesNo("TEXT_ID_UGC_STATION_STAMPRALLY_AD_FLAG_INVALIDATED", sure =>
                        {
                            if (sure)
                                Delete();
                            else
                                on_finished.SafeInvoke(false);
                        })
                        ?.WarnOfLoss();
            })
            ?.WarnOfLoss();

        void Delete()
        {
            // Kept in a local, so that Wait polls the same list object that was current when the
            // request went out.
            UgcStationDataRaceSlotList slots = UgcStationDataStockHolder.GetInstance().RaceSlotList;
            UgcUtility.Ask(Api.UgcDelete, new() { ugcId = race_info.ugcId }, (answer, call) =>
            {
                // No answer normally means that the race still stands, but the not-found code
                // means that it is gone, which is what the owner wanted. So null with that code
                // counts as deleted, and null with another code does not.
                bool has_gone = answer is not null || call.Result == ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID; // on another device
                if (has_gone)
                    UgcStationDataStockHolder.SetDirtyRaces();
                // Started statically, because this static method has no screen to run it on. It
                // also runs after a failed request, so on_finished comes after the synchronizing
                // in either case.
                CoroutineHelper.StartStaticCoroutine(Wait(slots, has_gone));
            });
        }

        IEnumerator Wait(UgcStationDataRaceSlotList slots, bool is_deleted)
        {
            slots.Synchronize();
            // Checks again each time the coroutine is resumed. on_finished waits for the end, so
            // that the caller can read the list without meeting it half loaded.
            while (slots.IsSynchronizing())
                yield return null;
            on_finished.SafeInvoke(is_deleted);
        }
    }
}
