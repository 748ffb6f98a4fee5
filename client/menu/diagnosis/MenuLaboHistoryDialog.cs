/*
 * Shows the kept results as a list of places to read from, save to or compare with, and reports
 * the player's choice through callbacks. The three Open methods share openDialog, which builds the
 * rows and remembers mode and callbacks for later clicks. A click either hands the place back at
 * once, asks for a yes first, or goes through the naming screen and then a question. HandBack ends
 * each successful path by closing the dialog and calling the receiver. One instance has at most
 * one list open, and typed names outlive it so that a refused one can be offered again.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Diagnose;
using Data = Tavrin.Client.Menu.LaboHistoryItem.Data;

namespace Tavrin.Client.Menu;

/// <summary>The places where results are kept. It asks for names and for a yes, and hands the chosen place back; it sends nothing
/// itself.</summary>
public sealed class MenuLaboHistoryDialog
{
    /// <summary>
    /// Read also lists the latest result and allows renaming. Write and Compare offer only the
    /// places after it, and Compare leaves out those that hold the shown result.
    /// </summary>
    public enum DialogMode
    {
        Read,
        Write,
        Compare,
    }

    private const string NAME = "TEXT_ID_LABO_DIAGNOSE_NAME",
        RENAME = "TEXT_ID_LABO_CONFIRM_TITLE_OVERWRITE";

    private SelectDialog? m_dialog;
    private DialogMode m_mode;
    private Action<Data>? m_on_select,
        m_on_rename;

    /// <summary>What the result to save is called, until it is saved.</summary>
    private string m_name = "";

    /// <summary>The place that was to be renamed, with its new name, as long as it doesn't have it.</summary>
    private Data? m_renamed;

    private (string title, string caption) Texts =>
        m_mode switch
        {
            DialogMode.Read => ("TEXT_ID_LABO_HISTORY_TITLE_SELECT", "TEXT_ID_LABO_HISTORY_CAPTION_SELECT"),
            DialogMode.Write => ("TEXT_ID_LABO_HISTORY_TITLE_SAVE", "TEXT_ID_LABO_HISTORY_CAPTION_SAVE"),
            _ => ("TEXT_ID_LABO_HISTORY_TITLE_COMPARE", "TEXT_ID_LABO_HISTORY_CAPTION_COMPARE"),
        };

    /// <param name="renamed">A place whose new name was typed already, and refused.</param>
    public void OpenReadDialog(List<DiagnoseHistorySlotData> history, Action<Data> on_select, Action<Data> on_rename, Data? renamed = null)
    {
        openDialog(history, DialogMode.Read, on_select, on_rename);
        // Null forgets a name left over from an earlier attempt.
        m_renamed = renamed;
    }

    /// <param name="name">Was typed for it already; otherwise it has its own.</param>
    public void OpenSaveDialog(List<DiagnoseHistorySlotData> history, Action<Data> on_select, string? name = null)
    {
        openDialog(history, DialogMode.Write, on_select);
        // The typed name comes first, then the name of the latest result, which is the one that
        // gets saved.
        m_name = name ?? LaboRoom.Find(history, BEFORE_DIAGNOSE_RESULT_SLOT)?.diagnoseName ?? "";
    }

    /// <param name="shown">When the result that is compared was measured: neither it nor a copy of it is offered.</param>
    public void OpenCompareDialog(List<DiagnoseHistorySlotData> history, long shown, Action<Data> on_select) =>
        openDialog(history, DialogMode.Compare, on_select, on_rename: null, shown);

    public void CloseDialog()
    {
        SelectDialog.Destroy(m_dialog);
        m_dialog = null;
    }

    private void openDialog(
        List<DiagnoseHistorySlotData> history,
        DialogMode mode,
        Action<Data> on_select,
        Action<Data>? on_rename = null,
        long shown = -1
    )
    {
        // Comes before the check below, so an earlier list is gone even when only a message
        // follows.
        CloseDialog();
        int first = mode == DialogMode.Read ? BEFORE_DIAGNOSE_RESULT_SLOT : BEFORE_DIAGNOSE_RESULT_SLOT + 1;
        List<DiagnoseHistorySlotData> kept = history.FindAll(entry => entry.diagnoseHistorySlot >= first);
        // TrueForAll is also true for an empty list. If two places are kept and both were measured
        // at the shown time, Compare reports that there is nothing else; with no place kept, that
        // nothing is saved. Write skips the check, since empty places are just what it can use.
        if (mode != DialogMode.Write && kept.TrueForAll(entry => entry.diagnoseTime == shown))
        {
            MenuUtility.InstantiateMessageBoxOk(
                mode == DialogMode.Read ? "TEXT_ID_UI_LABO_NO_RESULT"
                : kept.Count > 0 ? "TEXT_ID_UI_LABO_NOTHING_ELSE"
                : "TEXT_ID_UI_LABO_NOTHING_SAVED"
            );
            return;
        }
        m_mode = mode;
        m_on_select = on_select;
        m_on_rename = on_rename;
        m_dialog = MenuUtility.InstantiateSelectDialog(Texts.title, text_execute: "", on_execute: null, "TEXT_ID_CANCEL", on_sub: null);
        AddText(Texts.caption);
        if (mode == DialogMode.Read)
        {
            AddText("TEXT_ID_LABO_HISTORY_RECENT");
            AddRow(BEFORE_DIAGNOSE_RESULT_SLOT);
        }
        AddText("TEXT_ID_LABO_HISTORY_FAVORITE");
        // An empty place gives null, which differs from any time, so it gets a row too. The
        // default of -1 for shown hides nothing, as entries carry Unix times.
        for (int slot = BEFORE_DIAGNOSE_RESULT_SLOT + 1; slot <= DIAGNOSE_SLOT_MAX; slot++)
            if (LaboRoom.Find(history, slot)?.diagnoseTime != shown)
                AddRow(slot);

        void AddText(string text) => m_dialog?.AddPartsObj(MenuUtility.InstantiateTextLeftLayout(text));

        void AddRow(int slot)
        {
            DiagnoseHistorySlotData? entry = LaboRoom.Find(history, slot);
            // Index is the slot less one: slot 3 becomes index 2. Whoever gets the data back has
            // to add the one again.
            var data = new Data(entry, slot - 1, entry?.diagnoseName ?? "");
            m_dialog?.AddPartsObj(
                LaboHistoryItem.Instantiate(
                    new LaboHistoryItem.SetupParams(
                        data,
                        Parent: null,
                        onSelectSlot,
                        on_rename is null ? null : onSelectSlot_Rename,
                        mode != DialogMode.Write
                    )
                )
            );
        }
    }

    private void onSelectSlot(Data data)
    {
        if (m_mode == DialogMode.Compare)
            HandBack(m_on_select, data);
        else if (m_mode == DialogMode.Read)
        {
            SelectDialog? question = MenuUtility.InstantiateMessageBoxYesNo(
                TextTable.GetText("TEXT_ID_LABO_CONFIRM_READING", data.SlotName),
                is_wanted =>
                {
                    if (is_wanted)
                        HandBack(m_on_select, data);
                },
                Texts.title
            );
            question?.TakeReturn();
            question?.LeadOn();
        }
        else
            openNamingDialog(
                data,
                m_name,
                data.SlotData is null ? "TEXT_ID_LABO_CONFIRM_SAVE" : "TEXT_ID_LABO_CONFIRM_OVERWRITE",
                Texts.title,
                m_on_select
            );
    }

    /// <summary>
    /// A name that was refused or not confirmed is offered again, but only for the place it was
    /// typed for; other rows start with their own name.
    /// </summary>
    private void onSelectSlot_Rename(Data data) =>
        openNamingDialog(
            data,
            m_renamed is { } renamed && renamed.Index == data.Index ? renamed.SlotName : data.SlotName,
            RENAME,
            NAME,
            m_on_rename
        );

    /// <summary>Dialogs lie over all scenes, so this one hides while the name is typed.</summary>
    private void openNamingDialog(Data data, string default_name, string question, string title, Action<Data>? on_named)
    {
        // Every way out of the naming has to show the list again or close it, or it would stay
        // hidden.
        Show(false);
        MenuNaming.OpenScene(
            NAME,
            Data.SlotNameMax,
            default_name,
            name =>
            {
                // The question's text id also tells a rename from a save. An unchanged name needs
                // no request, so the list just comes back; when saving, the same name is fine,
                // because the result itself changes.
                if (question == RENAME && name == data.SlotName)
                {
                    m_renamed = null;
                    Show(true);
                    return;
                }
                m_name = name; // stays for another place
                // Kept even if the player then says no, so that the next rename of this place
                // starts from it.
                m_renamed = data with { SlotName = name };
                SelectDialog? box = MenuUtility.InstantiateMessageBoxYesNo(
                    TextTable.GetText(question, data.Index),
                    is_wanted =>
                    {
                        if (is_wanted)
                            HandBack(on_named, data with { SlotName = name });
                        else
                            Show(true);
                    },
                    title
                );
                if (m_mode == DialogMode.Write && data.SlotData is not null) // the old result goes
                    box?.WarnOfLoss();
            },
            on_cancel: () => Show(true)
        );

        void Show(bool is_shown) => m_dialog.OrNull()?.GameObject.SetActive(is_shown);
    }

    private void HandBack(Action<Data>? receiver, Data data)
    {
        // Closed before the call, because the receiver may open a new list on this same object,
        // and closing afterwards would take that one away.
        CloseDialog();
        receiver?.Invoke(data);
    }
}
