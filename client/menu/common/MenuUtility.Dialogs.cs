namespace Tavrin.Client.Menu;

public static partial class MenuUtility
{
    public static SelectDialog? InstantiateSelectDialog(string? title, string? text_execute, Action? on_execute, string? text_sub,
        Action? on_sub,
        SelectDialog.DialogType dialog_type = SelectDialog.DialogType.Normal, RectTransform? parent = null, bool flag_button_se = true,
        bool flag_button_auto_close = true)
    {
        SelectDialog? dialog = SelectDialog.Instantiate(
            Listening(new SelectDialog.Arg(title, text_execute, text_sub, flag_button_se, true, dialog_type, "", parent,
            flag_button_auto_close), on_execute, on_sub));
        return dialog;
    }

    public static SelectDialog? InstantiateMessageBox(string? title, string message, bool flag_message_center, string? text_main,
        Action? on_main, string? text_sub, Action? on_sub,
        bool flag_main_se = true, bool flag_error_se = false, RectTransform? parent = null)
    {
        SelectDialog? dialog = SelectDialog.Instantiate(
            Listening(new SelectDialog.Arg(title, text_main, text_sub, flag_main_se, true, SelectDialog.DialogType.Normal, "", parent,
            true), on_main, on_sub));
        if (dialog is null) return null;
        if (flag_error_se) SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Error);
        if (message.Length > 0) dialog.AddPartsObj(string.IsNullOrEmpty(title) ? QuestionLayout.Instantiate(message)
            : TextLayout.Instantiate(new TextLayout.Arg(message, flag_message_center)) as Component);
        dialog.AddPartsObj(InstantiateSpacer());
        return dialog;
    }

    /// <summary>One button; the answer comes when the box has closed.</summary>
    public static SelectDialog? InstantiateMessageBoxOk(string message, Action? on_finished = null, string title = "",
        bool flag_message_center = false, bool flag_error_se = false, RectTransform? parent = null) =>
        InstantiateMessageBox(title, message, flag_message_center, "TEXT_ID_OK", on_finished, "", null, true, flag_error_se, parent);

    public static SelectDialog? InstantiateMessageBoxYesNo(string message, Action<bool> on_finished, string title = "",
        bool flag_message_center = false, bool flag_main_se = true, bool flag_error_se = false, RectTransform? parent = null) =>
        InstantiateMessageBox(title, message, flag_message_center, "TEXT_ID_OK", () => on_finished(true), "TEXT_ID_CANCEL",
        () => on_finished(false), flag_main_se, flag_error_se, parent);

    public static Spacer? InstantiateSpacer(Spacer.SpacerType spacer_type = Spacer.SpacerType.Normal) =>
        Spacer.Instantiate(new Spacer.Arg(null, spacer_type));
    public static TextLayout? InstantiateTextLeftLayout(string text) => TextLayout.Instantiate(new TextLayout.Arg(text));

    private static SelectDialog.Arg Listening(SelectDialog.Arg arg, Action? on_main, Action? on_sub)
    {
        if (on_main is not null) arg.OnMainButton.AddListener(on_main);
        if (on_sub is not null) arg.OnSubButton.AddListener(on_sub);
        return arg;
    }
}
