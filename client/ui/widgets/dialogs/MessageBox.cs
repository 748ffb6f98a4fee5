/*
 * Builds ready-made SelectDialogs: Open puts a text in one and Choose a list of keys, while Tell
 * and Ask are Open with fixed keys. Dialog makes the box for both and registers callbacks in its
 * Arg beforehand; the body is added afterwards from top to bottom, as AddPartsObj appends. A box
 * without a sub key carries its text as Notice, by which a later Open finds it and joins it. The
 * result is null when no dialog could be made.
 */
namespace Tavrin.Client.Ui;

/// <summary>The standard dialog with a text and one or two keys, or with a list of keys to choose from.</summary>
public static class MessageBox
{
    public static SelectDialog? Open(
        string? title,
        string message,
        bool is_centred,
        string? text_main,
        Action? on_main,
        string? text_sub,
        Action? on_sub,
        bool has_main_sound = true,
        bool is_error = false,
        RectTransform? parent = null
    )
    {
        // With a sub key there are two answers that belong to one caller, so such a box is not
        // shared. A null and an empty title give the same notice: "Saved" becomes "\nSaved" for
        // both.
        string? notice = string.IsNullOrEmpty(text_sub) ? $"{title}\n{message}" : null;
        if (notice is not null && Standing(notice, parent) is { } standing)
        {
            // Of this call only on_main is taken over; the standing box keeps its key text and
            // sound, and one press answers all who joined.
            if (on_main is not null)
                standing.OnMainButton.AddListener(on_main);
            return standing;
        }
        // on_main is held back here, so that the listener clearing Notice can be added ahead of
        // it.
        if (Dialog(title, text_main, on_main: null, text_sub, on_sub, parent, has_main_sound) is not { } dialog)
            return null;
        dialog.Notice = notice;
        // The box still exists while its event runs. With Notice gone first, an on_main that opens
        // the same text again gets a new box and not this one on its way out. This counts on
        // listeners being called in the order they were added.
        dialog.OnMainButton.AddListener(() => dialog.Notice = null);
        if (on_main is not null)
            dialog.OnMainButton.AddListener(on_main);
        if (is_error)
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Error);
        // is_centred only matters with a title; without one the text goes into a QuestionLayout,
        // which isn't given it.
        if (message.Length > 0)
            dialog.AddPartsObj(
                string.IsNullOrEmpty(title)
                    ? QuestionLayout.Instantiate(message)
                    : TextLayout.Instantiate(new TextLayout.Arg(message, is_centred)) as Component
            );
        dialog.AddPartsObj(Space());
        return dialog;
    }

    /// <summary>What only has to be read doesn't pile up: one box stands for all who say it.</summary>
    private static SelectDialog? Standing(string notice, RectTransform? parent) =>
        Array.Find((parent.OrNull() ?? DialogRoot.GetInstance?.RectTransform)?.GetComponentsInChildren<SelectDialog>() ?? [], dialog =>
            dialog.Notice == notice
        );

    /// <summary>One key; the answer comes when the box has closed.</summary>
    public static SelectDialog? Tell(string message, Action? on_finished = null) =>
        Open(title: "", message, is_centred: false, "TEXT_ID_OK", on_finished, text_sub: "", on_sub: null);

    /// <summary>
    /// The cancel key keeps Notice null, so two equal questions get a box each and each caller its
    /// own answer.
    /// </summary>
    public static SelectDialog? Ask(string message, Action<bool> on_answer, string title = "") =>
        Open(title, message, is_centred: false, "TEXT_ID_OK", () => on_answer(true), "TEXT_ID_CANCEL", () => on_answer(false));

    /// <summary>A choice ends the dialog at once.</summary>
    public static SelectDialog? Choose(
        string title,
        List<string> choices,
        Action<int> on_selected,
        Action? on_cancelled,
        string text_main = "",
        Action? on_main = null,
        string text_sub = "TEXT_ID_CANCEL",
        RectTransform? parent = null
    )
    {
        if (Dialog(title, text_main, on_main, text_sub, on_cancelled, parent) is not { } dialog)
            return null;
        dialog.AddPartsObj(Space());
        for (int i = 0; i < choices.Count; i++)
        {
            // The listener runs long after the loop. Had it captured i, each of three keys would
            // report 3.
            int index = i;
            var arg = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Normal, choices[i]);
            arg.OnExecuteMain.AddListener(() =>
            {
                // The callback runs while the dialog still exists; then it goes without its
                // closing motion, and on_cancelled isn't called.
                on_selected(index);
                SelectDialog.Destroy(dialog);
            });
            dialog.AddPartsObj(ButtonLayout.Instantiate(arg));
        }
        dialog.AddPartsObj(Space());
        return dialog;
    }

    /// <summary>
    /// With closes_itself false a key runs its callback and leaves the dialog standing, so the
    /// caller has to close it.
    /// </summary>
    public static SelectDialog? Dialog(
        string? title,
        string? text_main,
        Action? on_main,
        string? text_sub,
        Action? on_sub,
        RectTransform? parent = null,
        bool has_main_sound = true,
        SelectDialog.DialogType type = SelectDialog.DialogType.Normal,
        bool closes_itself = true
    )
    {
        var arg = new SelectDialog.Arg(
            title,
            text_main,
            text_sub,
            has_main_sound,
            flag_sub_button_se: true,
            type,
            check_button_text: "",
            parent,
            closes_itself
        );
        if (on_main is not null)
            arg.OnMainButton.AddListener(on_main);
        if (on_sub is not null)
            arg.OnSubButton.AddListener(on_sub);
        return SelectDialog.Instantiate(arg);
    }

    /// <summary>
    /// Needs no parent, as AddPartsObj moves it into the body and skips a null.
    /// </summary>
    private static Spacer? Space() => Spacer.Instantiate(new Spacer.Arg(Parent: null, Spacer.SpacerType.Normal));
}
