/*
 * Creates dialogs, message boxes, spacers and text lines for the menus by handing the arguments on
 * to the classes that build them. The OK and the OK/Cancel box fix the button texts and go through
 * InstantiateMessageBox, so a change there reaches both. The methods can give null, and callers
 * have to check before they add to a result.
 */
namespace Tavrin.Client.Menu;

public static partial class MenuUtility
{
    /// <summary>
    /// MessageBox.Dialog takes the parent and the sound flag before the dialog type, unlike this
    /// method, so arguments can't be matched by position when one is added.
    /// </summary>
    public static SelectDialog? InstantiateSelectDialog(
        string? title,
        string? text_execute,
        Action? on_execute,
        string? text_sub,
        Action? on_sub,
        SelectDialog.DialogType dialog_type = SelectDialog.DialogType.Normal,
        RectTransform? parent = null,
        bool flag_button_se = true,
        bool flag_button_auto_close = true
    ) => MessageBox.Dialog(title, text_execute, on_execute, text_sub, on_sub, parent, flag_button_se, dialog_type, flag_button_auto_close);

    public static SelectDialog? InstantiateMessageBox(
        string? title,
        string message,
        bool flag_message_center,
        string? text_main,
        Action? on_main,
        string? text_sub,
        Action? on_sub,
        bool flag_main_se = true,
        bool flag_error_se = false,
        RectTransform? parent = null
    ) => MessageBox.Open(title, message, flag_message_center, text_main, on_main, text_sub, on_sub, flag_main_se, flag_error_se, parent);

    /// <summary>One button; the answer comes when the box has closed.</summary>
    public static SelectDialog? InstantiateMessageBoxOk(
        string message,
        Action? on_finished = null,
        string title = "",
        bool flag_message_center = false,
        bool flag_error_se = false,
        RectTransform? parent = null
    ) =>
        InstantiateMessageBox(
            title,
            message,
            flag_message_center,
            "TEXT_ID_OK",
            on_finished,
            text_sub: "",
            on_sub: null,
            flag_main_se: true,
            flag_error_se,
            parent
        );

    /// <summary>
    /// Both buttons report to the same callback: the main one with true, the other with false. The
    /// callback is called without a null check, so it must be given.
    /// </summary>
    public static SelectDialog? InstantiateMessageBoxYesNo(
        string message,
        Action<bool> on_finished,
        string title = "",
        bool flag_message_center = false,
        bool flag_main_se = true,
        bool flag_error_se = false,
        RectTransform? parent = null
    ) =>
        InstantiateMessageBox(
            title,
            message,
            flag_message_center,
            "TEXT_ID_OK",
            () => on_finished(true),
            "TEXT_ID_CANCEL",
            () => on_finished(false),
            flag_main_se,
            flag_error_se,
            parent
        );

    /// <summary>
    /// Made without a parent; the caller has to place it, as the obtain list does with AddPlateObj.
    /// </summary>
    public static Spacer? InstantiateSpacer(Spacer.SpacerType spacer_type = Spacer.SpacerType.Normal) =>
        Spacer.Instantiate(new Spacer.Arg(Parent: null, spacer_type));

    public static TextLayout? InstantiateTextLeftLayout(string text) => TextLayout.Instantiate(new TextLayout.Arg(text));
}
