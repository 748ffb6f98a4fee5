/*
 * Shows the visitors of the current station data in a dialog with two views, those staying and
 * those who have been there. Instantiate builds the dialog and its parts, and Fill rebuilds the
 * rows from the stock whenever the view changes. A tap on a row hides the dialog, opens that
 * person's profile card and brings the dialog back at the same scroll position.
 * UgcVisitorPlateLayout is the row itself, with name, time and face, and passes its tap to the
 * action in its Arg.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Who is at the station, and who was.</summary>
public sealed class UgcVisitorHistoryDialog
{
    /// <summary>
    /// Index of the first label in the side select; Fill treats all other values as the list of
    /// past visitors.
    /// </summary>
    private const int STAYING = 0;
    private readonly SelectDialog m_select_dialog;
    private readonly ScrollList m_scroll_list;
    private readonly TextLayout m_staying_count_text;

    private UgcVisitorHistoryDialog(SelectDialog dialog, ScrollList list, TextLayout count) =>
        (m_select_dialog, m_scroll_list, m_staying_count_text) = (dialog, list, count);

    public static UgcVisitorHistoryDialog? Instantiate(Action? on_finished)
    {
        var arg = new SelectDialog.Arg(TextTable.GetText("TEXT_ID_UGC_VISITOR_HISTORY"), "TEXT_ID_OK", sub_button_text: "");
        if (on_finished is not null)
            arg.OnClosed.AddListener(on_finished);
        var select_arg = new SideSelect.Arg(
            title: "",
            STAYING,
            [TextTable.GetText("TEXT_ID_UGC_VISITOR_HISTORY_STATING"), TextTable.GetText("TEXT_ID_UGC_VISITOR_HISTORY_VISITED")]
        );
        if (
            SelectDialog.Instantiate(arg) is not { } dialog
            || SideSelect.Instantiate(select_arg) is not { } select
            || TextLayout.Instantiate(new TextLayout.Arg(" ", flag_center: true)) is not { } count
            || ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large, text_no_data: "TEXT_ID_UI_NO_VISITORS")) is not { } list
        )
            return null;
        dialog.AddPartsObj(select);
        dialog.AddPartsObj(UgcUtility.Centered("TEXT_ID_UGC_VISITOR_HISTORY_DESCRIPTION"));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        dialog.AddPartsObj(count);
        dialog.AddPartsObj(list);
        var made = new UgcVisitorHistoryDialog(dialog, list, count);
        select_arg.OnChanged.AddListener(made.Fill);
        // Fills the first view directly, without waiting for a change of the selection.
        made.Fill(STAYING);
        return made;
    }

    public void DestroyDialog() => SelectDialog.Destroy(m_select_dialog);

    private void Fill(int entry)
    {
        // Row 0 is taken out until there is none, as the rest move up. RemovePlate has to come
        // along with Destroy, or the loop would get the same row again.
        while (m_scroll_list.GetPlateObj(0) is { } old)
        {
            m_scroll_list.RemovePlate(0);
            EngineObject.Destroy(old);
        }
        ApiTavrinResponseUgcStationUserTrack? tracks = UgcStationDataStockHolder.GetInstance().UserTrack.Body;
        // A body that has not arrived counts as an empty list, so the list shows its text for no
        // visitors and the staying count is 0.
        List<UgcUserTrack> users = (entry == STAYING ? tracks?.stayList : tracks?.visitList) ?? [];
        m_staying_count_text.ChangeText(
            entry == STAYING ? TextTable.GetText("TEXT_ID_UGC_VISITOR_HISTORY_STAYING_USER_COUNT", users.Count) : ""
        );
        foreach (UgcUserTrack user in users)
        {
            // A user without a profile id has no card to open and gets no row, but is still part
            // of users.Count: 5 staying with 1 such user shows 5 above 4 rows.
            if (user.profileId.Length == 0)
                continue;
            // A timestamp of 0 or less leaves the time blank, where a date would be meaningless.
            string time = user.timestamp > 0 ? MenuUtility.GetTextDate(user.timestamp) : "";
            if (
                UgcVisitorPlateLayout.Instantiate(
                    new UgcVisitorPlateLayout.Arg(user.name, time, user.userIconId, () => OpenProfile(user))
                ) is
                { } plate
            )
                m_scroll_list.AddPlateObj(plate.GameObject);
        }
    }

    /// <summary>The dialog makes room for the card, and comes back as it was.</summary>
    private void OpenProfile(UgcUserTrack user)
    {
        if (m_select_dialog == null)
            return;
        // Saved while the list is still on the screen; Return reads it back.
        m_scroll_list.SaveTempNormalizePosition();
        m_select_dialog.StartCloseAnimation(() =>
        {
            m_select_dialog.GameObject.SetActive(false);
            // Return is the card's callback, and is called directly when no card could be opened,
            // since the hidden dialog would otherwise stay hidden.
            if (UgcUtility.OpenProfileCard(user.profileId, Return) is null)
                Return();
        });

        void Return()
        {
            // The dialog may have been destroyed while the card was open.
            if (m_select_dialog == null)
                return;
            m_select_dialog.GameObject.SetActive(true);
            m_select_dialog.StartOpenAnimation();
            // The position is put back after a short wait and not in the same step as the
            // reactivation. The list may be gone by then, hence OrNull.
            MenuUtility.WaitCount(2, () => m_scroll_list.OrNull()?.LoadTempNormalizePosition());
        }
    }
}

/// <summary>A visitor or an admirer, and when that was.</summary>
public sealed class UgcVisitorPlateLayout : Component
{
    private const string TEMPLATE_PATH = "Menu/Ugc/UgcVisitorPlateLayout";

    public sealed record Arg(string VisitorName, string VisitTime, string IconNo, Action? OnClickedIcon);

    [SceneData]
    private Label m_name_text = null!;

    [SceneData]
    private Label m_time_text = null!;

    [SceneData]
    private RectTransform m_icon_obj = null!;
    /// <summary>
    /// Set by Instantiate; until then a tap does nothing.
    /// </summary>
    private Arg? m_arg;

    public static UgcVisitorPlateLayout? Instantiate(Arg? arg)
    {
        if (arg is null || Widget.Make<UgcVisitorPlateLayout>(TEMPLATE_PATH) is not { } made)
            return null;
        (made.m_arg, made.m_name_text.Text, made.m_time_text.Text) = (arg, arg.VisitorName, arg.VisitTime);
        // The raw icon id goes through FaceOf here, so callers pass it as the record has it.
        UgcUserIcon.Instantiate(made.m_icon_obj).SetUserIconId(UgcUtility.FaceOf(arg.IconNo));
        return made;
    }

    public void OnClicked() => m_arg?.OnClickedIcon?.Invoke();
}
