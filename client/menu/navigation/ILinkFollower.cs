namespace Tavrin.Client.Menu;

/// <summary>A screen that follows some links by itself while it is in front, such as a map that already stands.</summary>
public interface ILinkFollower
{
    /// <summary>True when the screen has dealt with the link.</summary>
    bool FollowLink(Footer.SceneNameType type, int param1, int param2, int param3);
}
