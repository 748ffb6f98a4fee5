/*
 * Offers a button that sends an invitation through a social service, and the dialog that holds it.
 * OpenInvitation builds a select dialog with a heading, a spacer and a Line button, whose action
 * copies the text and passes it on. The button itself knows nothing of invitations: it draws its
 * service's label and sprite and runs the action from its Arg.
 */
namespace Tavrin.Client.Menu;

/// <summary>Sends an invitation through a service.</summary>
public sealed class MenuRaceSelectSNSButton : Component
{
    /// <summary>
    /// The values index m_sprite, so Twitter takes sprite 0 and Line sprite 1; reordering them
    /// means reordering the sprites.
    /// </summary>
    public enum SnsType
    {
        Twitter,
        Line,
        Num,
        Invalid,
    }

    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectSNSButton";

    public sealed record Arg(SnsType SnsType, Action? OnClickedButton, RectTransform? Parent);

    [SceneData]
    private Image m_image = null!;

    [SceneData]
    private Sprite[] m_sprite = [];

    [SceneData]
    private TextTableText m_text = null!;
    private Arg m_arg = null!;

    /// <summary>The dialog that offers to send an invitation.</summary>
    public static SelectDialog? OpenInvitation(Func<string> text, Action? on_closed = null)
    {
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            "TEXT_ID_INVITATION",
            text_execute: "",
            on_execute: null,
            "TEXT_ID_CANCEL",
            on_closed
        );
        // If the dialog is null, the ?. skips the arguments too, so no layout, spacer or button is
        // created without an owner.
        dialog?.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_SELECT_SNS", flag_center: true)));
        dialog?.AddPartsObj(MenuUtility.InstantiateSpacer(Spacer.SpacerType.Large));
        dialog?.AddPartsObj(
            Instantiate(
                new Arg(
                    SnsType.Line,
                    () =>
                    {
                        // Called on the click rather than when the dialog opens, so the text is as
                        // fresh as it can be. It is called once, and the clipboard and Line get
                        // the same string.
                        string invitation = text();
                        MenuUtility.CopyToClipBoard(invitation); // friends may be anywhere
                        // The scene object or the bridge may be missing; nothing is sent then, but
                        // the text is already on the clipboard.
                        SceneStock.GetSceneObject(SceneID.Resident)?.FindFacade<SNSBridge>()?.SendToLine(invitation);
                    },
                    Parent: null
                )
            )
        );
        return dialog;
    }

    public static MenuRaceSelectSNSButton? Instantiate(Arg arg)
    {
        MenuRaceSelectSNSButton? made = Widget.Make<MenuRaceSelectSNSButton>(TEMPLATE_PATH, arg.Parent);
        made?.Show(arg);
        return made;
    }

    private void Show(Arg arg)
    {
        m_arg = arg;
        m_text.text = arg.SnsType switch
        {
            SnsType.Twitter => "TEXT_ID_TWITTER",
            SnsType.Line => "TEXT_ID_LINE",
            _ => "",
        };
        // A value past the end of the array gives null instead of throwing, and the image is then
        // hidden.
        m_image.Sprite = m_sprite.ElementAtOrDefault((int)arg.SnsType);
        m_image.GameObject.SetActive(m_image.Sprite is not null);
    }

    public void OnClickedButton()
    {
        m_arg.OnClickedButton?.Invoke();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
