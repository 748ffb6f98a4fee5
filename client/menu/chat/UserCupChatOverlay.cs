namespace Tavrin.Client.Menu;

/// <summary>One post over everything, until a touch beside it.</summary>
public sealed class UserCupChatOverlay : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupChatOverlay";

    [SceneData]
    private RectTransform m_parent_plate = null!;

    public static UserCupChatOverlay? Instantiate(ChatPostInfo post, Action? on_clicked_post, Action? on_clicked_response)
    {
        if (Widget.Make<UserCupChatOverlay>(TEMPLATE_PATH, DialogRoot.GetInstance?.Transform) is not { } made)
            return null;
        UserCupChatPlate.Instantiate(post, made.m_parent_plate, on_clicked_post, null, on_clicked_response)?.ShowDate(null);
        return made;
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        Destroy(GameObject);
    }
}
