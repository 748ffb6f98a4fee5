using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A notice: its picture in a dialog. The main key and a tap on the picture go where it leads.</summary>
public static class MenuPitboxNotificationDialog
{
    public sealed class Arg
    {
        public required Banner Banner { get; init; }
        public Sprite? Picture { get; init; }
        public RectTransform? Parent { get; init; }

        /// <summary>Once, when the dialog has gone or couldn't be shown.</summary>
        public Action? OnFinished { get; init; }
        public Action<string>? OnChangeScene { get; init; }

        /// <summary>When it is shown: it won't be again.</summary>
        public Action? OnChooseDontShowToday { get; init; }
    }

    public static SelectDialog? Instantiate(Arg arg)
    {
        if (arg.Picture == null)
        {
            arg.OnFinished?.Invoke();
            return null;
        }
        arg.OnChooseDontShowToday?.Invoke();
        bool leads_on = arg.Banner.changeScene.Length > 0;
        var dialog_arg = new SelectDialog.Arg(
            title: "",
            leads_on ? "TEXT_ID_CHALLANGE" : "TEXT_ID_OK",
            leads_on ? "TEXT_ID_CLOSE" : "",
            flag_button_se: true,
            flag_sub_button_se: true,
            SelectDialog.DialogType.Normal,
            check_button_text: "",
            arg.Parent
        );
        if (arg.OnFinished is not null)
            dialog_arg.OnClosed.AddListener(arg.OnFinished);
        if (SelectDialog.Instantiate(dialog_arg) is not { } dialog)
            return null;
        dialog.AddPartsObj(ImageLayout.Instantiate(new ImageLayout.Arg(Parent: null, arg.Picture!, FollowPicture)));
        dialog.OnMainButton.AddListener(Go);
        dialog.TakeReturn(); // going there costs nothing
        SoundUtility.PlayMenuSE(OutGame_SE.Annoucement_General_Publicity);
        return dialog;

        void FollowPicture()
        {
            if (!leads_on)
                return;
            Go();
            EngineObject.Destroy(dialog.GameObject);
        }

        void Go()
        {
            if (leads_on)
                arg.OnChangeScene?.Invoke(arg.Banner.changeScene);
        }
    }
}
