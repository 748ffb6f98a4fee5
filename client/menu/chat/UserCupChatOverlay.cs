namespace Tavrin.Client.Menu;

/// <summary>One post over everything, until a touch.</summary>
public sealed class UserCupChatOverlay : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupChatOverlay";

    [SceneData] private RectTransform m_parent_plate = null!;

    public static UserCupChatOverlay? Instantiate(ChatPostInfo post)
    {
        if (Widget.Make<UserCupChatOverlay>(TEMPLATE_PATH, DialogRoot.GetInstance?.Transform) is not { } made) return null;
        UserCupChatPlate.Instantiate(post, made.m_parent_plate, null, null)?.ShowDate(null);
        return made;
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        Destroy(GameObject);
    }
}
