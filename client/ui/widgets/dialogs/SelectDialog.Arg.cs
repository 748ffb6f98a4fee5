/*
 * Carries what SelectDialog.Instantiate needs: texts, type, parent, sounds and events. The dialog
 * keeps this very record and no copy, so listeners added later are still called, and two dialogs
 * made from one record would share them. Key texts are read once, when the buttons are made; the
 * sound and closing flags are read at each press.
 */
namespace Tavrin.Client.Ui;

public sealed partial class SelectDialog
{
    /// <summary>
    /// Chooses the template; a type without one of its own, such as Num, gets the normal one.
    /// </summary>
    public enum DialogType
    {
        Normal,
        Reward,
        Ugc,
        Num,
    }

    public sealed class Arg(
        string? title = null,
        string? button_text = null,
        string? sub_button_text = null,
        bool flag_button_se = true,
        bool flag_sub_button_se = true,
        DialogType dialog_type = DialogType.Normal,
        string? check_button_text = "",
        RectTransform? parent = null,
        bool flag_button_auto_close = true
    )
    {
        public DialogType DialogType { get; set; } = dialog_type;

        /// <summary>Empty: no title row.</summary>
        public string? Title { get; set; } = title;
        public string? ButtonText { get; set; } = button_text;
        public string? SubButtonText { get; set; } = sub_button_text;
        public string? CheckButtonText { get; set; } = check_button_text;
        public bool FlagButtonSe { get; set; } = flag_button_se;
        public bool FlagSubButtonSe { get; set; } = flag_sub_button_se;

        /// <summary>Main and sub button close the dialog; their event comes when it has closed.</summary>
        public bool FlagButtonAutoClose { get; set; } = flag_button_auto_close;
        public string? BalloonText { get; set; }

        /// <summary>None: the root of all dialogs.</summary>
        public RectTransform? Parent { get; set; } = parent;
        /// <summary>
        /// Comes when the motion in has ended, but not if the dialog is already closing by then.
        /// </summary>
        public EventList OnOpened { get; } = new();
        public EventList OnMainButton { get; } = new();
        public EventList OnSubButton { get; } = new();
        public EventList OnCheckButton { get; } = new();
        /// <summary>
        /// Comes from OnDestroyed, so also when the dialog is taken away without an answer.
        /// </summary>
        public EventList OnClosed { get; } = new();

        public Arg SetTitle(string? title)
        {
            Title = title;
            return this;
        }

        public Arg SetParent(RectTransform? parent)
        {
            Parent = parent;
            return this;
        }
    }
}
