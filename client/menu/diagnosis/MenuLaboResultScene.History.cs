/*
 * The half of the result screen that saves the shown result and compares it with a kept one. Both
 * start from the history dialog, which hands back a place; a request follows, and the screen
 * changes only once its answer is there. Saving also updates the shared history list, so the next
 * dialog shows the new entry without asking the server again. RequestSaveDiagnoseSnapshot is
 * static because the top screen uses it for renaming.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Diagnose;

namespace Tavrin.Client.Menu;

// Keeping the result, and holding it against one that was kept.
public sealed partial class MenuLaboResultScene
{
    [SceneData]
    private Animator m_animator_compare = null!;

    // The source is the kept result, the target the one on the screen.
    [SceneData]
    private Label m_text_source_name = null!,
        m_text_source_date = null!,
        m_text_target_name = null!,
        m_text_target_date = null!;

    /// <param name="is_rename_only">The slot keeps its result; otherwise it gets the latest one.</param>
    /// <param name="slot_index">A row of the history's dialog.</param>
    public static void RequestSaveDiagnoseSnapshot(
        SceneObject scene_object,
        bool is_rename_only,
        int slot_index,
        string slot_name,
        Action<bool> callback
    )
    {
        // Turns the row back into a slot. Index 2 is slot 3: a rename sends 3 as both source and
        // target, while a save sends the slot of the latest result as source and 3 as target.
        int slot = slot_index + 1;
        var request = new ApiTavrinRequestDiagnoseSaveDiagnoseHistory
        {
            diagnoseHistorySlot = is_rename_only ? slot : BEFORE_DIAGNOSE_RESULT_SLOT,
            saveDiagnoseHistorySlot = slot,
            slotName = slot_name,
        };
        LaboRoom.Ask(scene_object, Api.DiagnoseSaveDiagnoseHistory, request, answer => callback(answer is not null));
    }

    private void onClick_Save()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_history_dialog.OpenSaveDialog(m_args.HistoryList, onSelectSlot);
    }

    private void onSelectSlot(LaboHistoryItem.Data data) =>
        RequestSaveDiagnoseSnapshot(m_scene_object, is_rename_only: false, data.Index, data.SlotName, is_saved =>
        {
            if (!is_saved)
            {
                // The list was closed before the request, so a failure opens it again with the
                // typed name and nothing has to be typed twice.
                m_history_dialog.OpenSaveDialog(m_args.HistoryList, onSelectSlot, data.SlotName);
                return;
            }
            // The entry takes the time of the shown result, not of the saving. By that equal time
            // the compare dialog knows it as a copy and leaves it out.
            LaboRoom.Put(
                m_args.HistoryList,
                new DiagnoseHistorySlotData
                {
                    diagnoseHistorySlot = data.Index + 1,
                    diagnoseName = data.SlotName,
                    diagnoseTime = (uint)m_args.DiagnoseTime,
                }
            );
            MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_LABO_SAVE_SNAPSHOT", data.SlotName));
        });

    public void onClick_ToCompare()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_history_dialog.OpenCompareDialog(m_args.HistoryList, m_args.DiagnoseTime, onSelectCompareSlot);
    }

    /// <summary>Names and differences change together, so that they never belong to two different results.</summary>
    private void onSelectCompareSlot(LaboHistoryItem.Data data)
    {
        // An empty place has nothing to compare with.
        if (data.SlotData is not { } kept)
            return;
        // The labels are set inside the callback, so a failed request leaves the former comparison
        // untouched.
        LaboRoom.AskForResult(m_scene_object, kept, answer =>
        {
            m_text_target_name.Text = ResultName;
            m_text_target_date.Text = MenuUtility.GetTextDate(m_args.DiagnoseTime);
            m_text_source_name.Text = data.SlotName;
            m_text_source_date.Text = MenuUtility.GetTextDate(kept.diagnoseTime);
            changeDetailListView(answer.detailData);
        });
    }

    public void onClick_ReturnResult()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        changeDetailListView(null);
    }

    /// <summary>
    /// A list starts the comparison, null ends it. Animation, title, rows and footer switch
    /// together here, so the footer's key fits what the rows show.
    /// </summary>
    private void changeDetailListView(List<DiagnoseParameter>? compare_list)
    {
        bool is_comparing = compare_list is not null;
        m_animator_compare.Play(is_comparing ? "Labo_Comparison_In" : "Labo_Comparison_out");
        m_text_list_title.text = is_comparing ? "TEXT_ID_LABO_RESULT_PAGE_3" : "TEXT_ID_LABO_RESULT_PAGE_2";
        m_details.ForEach(row => row.SetCompareValue(compare_list));
        changeFooterFunc(is_comparing);
    }
}
