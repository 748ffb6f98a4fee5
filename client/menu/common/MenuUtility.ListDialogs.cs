/*
 * Builds the standard dialog with a scrolling list inside. ListDialog opens the dialog and puts an
 * optional message at its top; the plate list and the recycled list then each make a ScrollList
 * and add it below. InstantiatePartsList turns parallel lists of ids into plates and hands them to
 * InstantiateSelectPlateList, while the text list goes to MessageBox.Choose instead. The dialog
 * builders here return null when no dialog could be made, so callers must check before using the
 * result.
 */
namespace Tavrin.Client.Menu;

// Lists inside the standard dialog.
public static partial class MenuUtility
{
    private static SelectDialog? ListDialog(
        string title,
        string text_main,
        Action? on_main,
        string text_sub,
        Action? on_sub,
        string message,
        RectTransform? parent,
        bool flag_main_button_se
    )
    {
        SelectDialog? dialog = InstantiateSelectDialog(
            title,
            text_main,
            on_main,
            text_sub,
            on_sub,
            SelectDialog.DialogType.Normal,
            parent,
            flag_main_button_se
        );
        // The message goes in before the caller adds its list, so it comes first among the
        // dialog's parts. An empty message adds neither text nor spacer.
        if (dialog is not null && message.Length > 0)
            AddMessage(dialog, message);
        return dialog;
    }

    /// <summary>
    /// Adds two parts, the centred text and a spacer that parts it from whatever is added next.
    /// DetailDialog uses it too.
    /// </summary>
    private static TextLayout? AddMessage(SelectDialog dialog, string message)
    {
        var text = TextLayout.Instantiate(new TextLayout.Arg(message, flag_center: true));
        dialog.AddPartsObj(text);
        dialog.AddPartsObj(InstantiateSpacer());
        return text;
    }

    public static SelectDialog? InstantiateSelectPlateList(
        string title,
        List<GameObject?> plate_list,
        string text_main,
        Action? on_main = null,
        string text_sub = "",
        Action? on_sub = null,
        string message = "",
        ScrollList.SizeType list_type = ScrollList.SizeType.Normal,
        RectTransform? parent = null,
        string text_no_data = "",
        bool flag_main_button_se = true
    )
    {
        if (ListDialog(title, text_main, on_main, text_sub, on_sub, message, parent, flag_main_button_se) is not { } dialog)
            return null;
        // A list that can't be made doesn't cost the player the dialog: it is returned with its
        // buttons and message only. A result that isn't null is therefore no proof that the list
        // is there.
        if (ScrollList.Instantiate(new ScrollList.Arg(list_type, parent: null, flag_reuse_scroll: false, text_no_data)) is not { } list)
            return dialog;
        // Null or dead plates are left out without a gap, so a row's place in the list can be
        // lower than its index in plate_list. With plates A, null, B the second row is B.
        foreach (GameObject? plate in plate_list)
            if (plate.IsAlive())
                list.AddPlateObj(plate);
        dialog.AddPartsObj(list);
        return dialog;
    }

    /// <summary>Owned parts, one a plate; with a call for chosen ones each has a button.</summary>
    public static SelectDialog? InstantiatePartsList(
        List<long>? item_instance_id_list,
        List<int>? position_id_list,
        List<int>? pit_list = null,
        RectTransform? parent = null,
        string title = "",
        string main_button_text = "TEXT_ID_OK",
        Action? on_main_button = null,
        string sub_button_text = "TEXT_ID_CANCEL",
        Action? on_sub_button = null,
        string message = "",
        string text_no_data = "",
        bool flag_main_button_se = true,
        string text_select_parts_button = "",
        Action<int, long>? on_select_parts = null,
        List<bool>? select_button_active_list = null,
        bool flag_position_name_detail = false
    )
    {
        List<GameObject?> plates = [];
        // The instance ids alone set the number of plates; a null list gives none, and the dialog
        // still opens with text_no_data handed to its list.
        for (int i = 0; i < (item_instance_id_list?.Count ?? 0); i++)
        {
            long instance_id = item_instance_id_list![i];
            // The other lists may be null or shorter, since comparing with a null count is false.
            // The position then falls back to 0 and the pit to -1. With three ids and one pit, the
            // second and third plates get -1.
            int position = i < position_id_list?.Count ? position_id_list[i] : 0,
                pit = i < pit_list?.Count ? pit_list[i] : -1;
            // Without a callback no plate has a button. With one, a null active list gives a
            // button to each plate, but a list that is too short gives none to the plates past its
            // end: for three ids and the list [true], only the first can be chosen.
            bool has_button =
                on_select_parts is not null
                && (select_button_active_list is null || i < select_button_active_list.Count && select_button_active_list[i]);
            // The icon is inactive in one case only: choosing is possible, this plate has no
            // button, and its instance id is not positive.
            var arg = new QivPlate.Arg(
                instance_id,
                pit,
                position,
                parent: null,
                has_button ? text_select_parts_button : "",
                text_status: "",
                is_active_icon: has_button || on_select_parts is null || instance_id > 0,
                flag_position_name_detail
            );
            // position and instance_id are declared inside the loop, so each listener keeps the
            // values of its own plate. Moved outside the loop, they would make all buttons report
            // the last one.
            if (has_button)
                arg.OnSelected.AddListener(() => on_select_parts!(position, instance_id));
            // A plate that couldn't be made is added as null and dropped later by
            // InstantiateSelectPlateList.
            plates.Add(QivPlate.Instantiate(arg)?.GameObject);
        }
        return InstantiateSelectPlateList(
            title,
            plates,
            main_button_text,
            on_main_button,
            sub_button_text,
            on_sub_button,
            message,
            ScrollList.SizeType.Normal,
            parent,
            text_no_data,
            flag_main_button_se
        );
    }

    /// <summary>A choice ends the dialog at once.</summary>
    public static SelectDialog? InstantiateSelectTextList(
        string title,
        List<string> button_text_list,
        Action<int> on_selected,
        string text_main,
        Action? on_main,
        string text_sub,
        Action? on_sub = null,
        RectTransform? parent = null
    ) => MessageBox.Choose(title, button_text_list, on_selected, on_sub, text_main, on_main, text_sub, parent);

    /// <summary>Rows are recycled: the call fills one whenever it comes into view.</summary>
    public static SelectDialog? InstantiateSelectReuseScrollList(
        string title,
        string text_main,
        Action? on_main,
        string text_sub,
        Action? on_sub,
        RectTransform? list_item_original,
        int item_count,
        Action<int, GameObject> on_update_item_action,
        string message = "",
        ScrollList.SizeType list_type = ScrollList.SizeType.Normal,
        RectTransform? parent = null,
        string text_no_data = "",
        bool flag_main_button_se = true
    )
    {
        if (ListDialog(title, text_main, on_main, text_sub, on_sub, message, parent, flag_main_button_se) is not { } dialog)
            return null;
        // As with the plate list, the dialog is returned even when the list can't be made;
        // on_update_item_action is then not handed on.
        if (ScrollList.Instantiate(new ScrollList.Arg(list_type, parent: null, flag_reuse_scroll: true, text_no_data)) is not { } list)
            return dialog;
        dialog.AddPartsObj(list);
        // Rows are set up after the list has joined the dialog, whereas the plate list is filled
        // before. item_count is passed on unchecked, so it must match the data that the callback
        // reads by index.
        list.SetupReuseScroll(list_item_original, item_count, on_update_item_action);
        return dialog;
    }
}
