/*
 * The requests of the diagnosis' top screen: fetching the history, running a new diagnosis, and
 * opening or renaming a kept result. A new diagnosis passes the checks in onSelect_Diagnose, then
 * a confirmation, then the request, and goes on to the analysing screen. A kept result is fetched
 * again and goes straight to the result screen. Both build their arguments on ResultOf and hand
 * over m_history_list itself, so entries added later reach the same list.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Diagnose;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Menu;

// A new diagnosis, and those that are kept.
public sealed partial class MenuLaboTopScene
{
    private const string DIAGNOSE = "TEXT_ID_LABO_TOP_DIAGNOSE";

    /// <summary>The result screen goes on with this very list.</summary>
    private List<DiagnoseHistorySlotData> m_history_list = [];

    private void requestDiagnoseHistory(Action<bool> done) => m_scene_object.Send(Api.DiagnoseUserDiagnoseHistoryList, new(), answer =>
        {
            if (IsDestroyed)
                return;
            // After a failure the list is empty, not null, and the count shows 0; done(false)
            // tells the caller that this isn't the real history.
            m_history_list = answer?.diagnoseHistorySlotList ?? [];
            m_text_history_count.Text = $"{m_history_list.Count}/{DIAGNOSE_SLOT_MAX}";
            done(answer is not null);
        });

    public void onSelect_Diagnose()
    {
        // The cards are checked first, so a player without enough of them is sent to the shop
        // before hearing about an incomplete machine. Having exactly the needed quantity is
        // enough.
        if (getTicketCount() < DIAGNOSE_CONSUME_ITEM_QUANTITY)
            MenuUtility
                .InstantiateMessageBoxYesNo(
                    "TEXT_ID_LABO_CONFIRM_TO_SHOP",
                    goes =>
                    {
                        if (goes)
                            executeTransitToShop();
                    },
                    DIAGNOSE,
                    flag_error_se: true
                )
                ?.TakeReturn();
        else if (
            m_pitbox_manager.MachineSettingBuilder?.IsValid != true
            || MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is not { } machine
        )
            MenuUtility.InstantiateMessageBoxOk(
                MenuUtility.GetTextIncomplete(
                    m_pitbox_manager.MachineSettingBuilder?.GetSettingsResult()?.machinePartsSettingList,
                    "TEXT_ID_LABO_CONFIRM_INVALID_BUILD"
                ),
                flag_error_se: true
            );
        else
            executeDiagnose(machine);
    }

    private void executeDiagnose(Machine machine)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Only for showing the count before and after; nothing is taken off here. The check in
        // onSelect_Diagnose keeps the second number from going below zero.
        int cards = getTicketCount();
        MenuUtility
            .InstantiateMessageBoxYesNo(
                TextTable.GetText("TEXT_ID_LABO_CONFIRM_DIAGNOSE", machine.name),
                is_wanted =>
                {
                    if (is_wanted)
                        requestDiagnoseMachine(machine);
                },
                DIAGNOSE
            )
            ?.AddPartsObj(
                PossessionLayout.Instantiate(
                    new PossessionLayout.Arg("TEXT_ID_POSSESSION", DIAGNOSE_CONSUME_ITEM_ID, cards, cards - DIAGNOSE_CONSUME_ITEM_QUANTITY)
                )
            );
    }

    private void requestDiagnoseMachine(Machine machine) =>
        LaboRoom.Ask(m_scene_object, Api.DiagnoseDiagnoseMachine, new() { machineId = (int)machine.machineId }, answer =>
        {
            if (answer is null)
            {
                // A failure doesn't tell whether the cards were spent, so the count is taken from
                // the item list again, not reckoned here.
                SeeWhatIsLeft([UserDataHolder.ItemListConsumeItem], setTicketCount);
                return;
            }
            // Built here because the answer's fields used below bring no history entry. Its time
            // comes from this device's clock, and ResultOf passes the same value on, so entry and
            // result agree when copies are looked for.
            var latest = new DiagnoseHistorySlotData
            {
                diagnoseHistorySlot = BEFORE_DIAGNOSE_RESULT_SLOT,
                diagnoseName = machine.name,
                diagnoseTime = (uint)TimeUtility.GetNowUnixTime(),
            };
            // Replaces the former latest result, which is then gone from the list unless it was
            // saved to another slot.
            LaboRoom.Put(m_history_list, latest);
            MenuUtility.SetDirty(DIAGNOSE_CONSUME_ITEM_ID);
            // IsSnapShot stays false, since the measured machine is the one on the table. The
            // analysing screen passes these arguments on unchanged.
            m_scene_object.ChangeScene(
                SceneID.LaboAnalyse,
                ResultOf(latest) with
                {
                    TargetMachine = answer.machine,
                    BasicParams = answer.basicChart,
                    DetailList = answer.detailData,
                    AdviceList = answer.adviceMessageList,
                    CustomizeInstanceList = answer.customizeInstanceList,
                    StyleOverLimitCount = answer.styleLevelOverLimitCount,
                }
            );
        });

    /// <summary>
    /// Holds what the history entry knows; the callers add the measured data from their answers.
    /// </summary>
    private MenuLaboResultScene.SceneArgs ResultOf(DiagnoseHistorySlotData slot) =>
        new()
        {
            HistoryList = m_history_list,
            DiagnoseID = slot.diagnoseHistorySlot,
            DiagnoseTime = slot.diagnoseTime,
        };

    public void onSelect_History()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        OpenHistory();
    }

    /// <summary>
    /// A refused rename is passed in so that its typed name is offered again; without one, none is
    /// remembered.
    /// </summary>
    private void OpenHistory(LaboHistoryItem.Data? renamed = null) =>
        m_history_dialog.OpenReadDialog(m_history_list, onSelectSlot, onRenameSlot, renamed);

    private void onSelectSlot(LaboHistoryItem.Data data)
    {
        // An empty place has no result to fetch.
        if (data.SlotData is not { } slot)
            return;
        // No cards are checked and no analysis is shown here. If the latest slot is read this way,
        // its result can still be saved, because that depends on the slot alone.
        LaboRoom.AskForResult(m_scene_object, slot, answer =>
            m_scene_object.ChangeScene(
                SceneID.LaboResult,
                ResultOf(slot) with
                {
                    IsSnapShot = true,
                    TargetMachine = answer.machine,
                    BasicParams = answer.basicChart,
                    DetailList = answer.detailData,
                    AdviceList = answer.adviceMessageList,
                    CustomizeInstanceList = answer.customizeInstanceList,
                    StyleOverLimitCount = answer.styleLevelOverLimitCount,
                }
            )
        );
    }

    private void onRenameSlot(LaboHistoryItem.Data data) =>
        MenuLaboResultScene.RequestSaveDiagnoseSnapshot(m_scene_object, is_rename_only: true, data.Index, data.SlotName, is_renamed =>
        {
            // Changes the entry inside m_history_list. It has to come before OpenHistory, which
            // copies the names into its rows.
            if (is_renamed && data.SlotData is { } slot)
                slot.diagnoseName = data.SlotName;
            // After a failure data carries the refused name while its entry keeps the old one, so
            // the row shows the old name and the naming starts with the new.
            OpenHistory(is_renamed ? null : data);
            if (is_renamed)
                MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_LABO_RENAME_SNAPSHOT", data.SlotName));
        });
}
