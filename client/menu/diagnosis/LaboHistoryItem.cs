/*
 * Shows one slot of the diagnosis history and reports clicks on it. Instantiate makes the widget
 * and passes the setup to Show, which fills the texts and decides which buttons can be used. Both
 * click handlers go through Answer, which hands the slot's Data back to the caller's callback.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One place for a result, filled or empty.</summary>
public sealed class LaboHistoryItem : Component
{
    public const string TEMPLATE_PATH = "Menu/Labo/LaboHistorySlot";

    /// <param name="Index">0 for the latest result, 1 to 5 for the saved ones.</param>
    public readonly record struct Data(DiagnoseHistorySlotData? SlotData, int Index, string SlotName)
    {
        public const int SlotNameMax = 20;
    }

    /// <param name="IsReadMode">An empty place can't be chosen.</param>
    public sealed record SetupParams(Data Data, Transform? Parent, Action<Data>? OnSelect, Action<Data>? OnRename, bool IsReadMode);

    [SceneData]
    private Label m_text_index = null!,
        m_text_name = null!,
        m_text_date = null!;

    [SceneData]
    private ButtonEx m_button_select = null!,
        m_button_rename = null!;

    /// <summary>
    /// Kept from Show because the click handlers need its callbacks and Data.
    /// </summary>
    private SetupParams m_params = null!;

    public static LaboHistoryItem? Instantiate(SetupParams setup)
    {
        LaboHistoryItem? made = Widget.Make<LaboHistoryItem>(TEMPLATE_PATH, setup.Parent);
        made?.Show(setup);
        return made;
    }

    private void Show(SetupParams setup)
    {
        m_params = setup;
        (DiagnoseHistorySlotData? entry, int index, _) = setup.Data;
        // The latest result has index 0 and carries no number.
        m_text_index.ShowText(index == 0 ? "" : index.ToString());
        m_text_name.Text = entry?.diagnoseName ?? TextTable.GetText("TEXT_ID_LABO_HISTORY_NO_DATA");
        m_text_date.ShowText(entry is null ? "" : MenuUtility.GetTextDay(entry.diagnoseTime));
        // Outside of read mode an empty place stays selectable.
        m_button_select.GameObject.SetActive(entry is not null || !setup.IsReadMode);
        // Renaming is offered only in read mode, with a receiver, and not for the latest result at
        // index 0.
        m_button_rename.GameObject.SetActive(setup is { IsReadMode: true, OnRename: not null } && index != 0);
        // On an empty place the rename button may still be visible, but it can't be pressed.
        m_button_rename.IsInteractable = entry is not null;
    }

    public void onClick_Slot() => Answer(m_params.OnSelect);

    public void onClick_Rename() => Answer(m_params.OnRename);

    /// <summary>
    /// The sound plays even if no receiver was given.
    /// </summary>
    private void Answer(Action<Data>? receiver)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        receiver?.Invoke(m_params.Data);
    }
}
