/*
 * Shows one post as a picture, a name and a single line of text. UpdatePlate fills all three, with
 * KindOf choosing the picture and NameOf the name. Those two are static and touch no plate, so
 * they can be asked without one.
 */
namespace Tavrin.Client.Menu;

/// <summary>A chat post in one line.</summary>
public sealed class TeamHomeChatPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Team/TeamHomeChatPlate";

    [SceneData]
    private UIImageContainer m_image_user = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_message = null!;

    public static TeamHomeChatPlate? Instantiate(RectTransform? parent) => Widget.Make<TeamHomeChatPlate>(TEMPLATE_PATH, parent);

    /// <summary>Who wrote a post, as the pictures in the template stand: member, leader, the player, a stranger, the game; of a battle, of
    /// an invitation to race.</summary>
    internal static int KindOf(ChatPostInfo info, List<ChatMemberInfo>? members, string leader_profile_id)
    {
        string author = info.Post.profileId;
        // News is sorted out first, by its JSON alone: its author is never compared with player,
        // leader or members. News without JSON gets 4.
        if (info.GetCategory() == ChatTabType.Topics)
            return info.Json?.GetJsonType() switch
            {
                ChatPostBodyJson.JsonType.teamBattleAnnounce => 5,
                ChatPostBodyJson.JsonType.inviteUserCup or ChatPostBodyJson.JsonType.inviteFriendRace => 6,
                _ => 4,
            };
        // Before the leader, so a player who leads the team gets 2 and not 1.
        if (author == UserDataHolder.UserInfo.Body?.profileId)
            return 2;
        // As long as the members aren't known, nobody is called a stranger: null gives 0, while an
        // empty list gives 3.
        return author == leader_profile_id ? 1
            : members is null || members.Exists(member => member.ProfileId == author) ? 0
            : 3;
    }

    /// <summary>
    /// A player's name is shown as it is. In news that no arm names, the user name is itself looked
    /// up in the text table.
    /// </summary>
    internal static string NameOf(ChatPostInfo info) =>
        info.GetCategory() != ChatTabType.Topics
            ? info.Post.userName
            : info.Json?.GetJsonType() switch
            {
                ChatPostBodyJson.JsonType.inviteUserCup => TextTable.GetText("TEXT_ID_USER_CUP"),
                ChatPostBodyJson.JsonType.teamAnnounce or ChatPostBodyJson.JsonType.userCupAnnounce => TextTable.GetText(
                    "TEXT_ID_TEAM_BBS_TEAM_FIXED_NAME"
                ),
                ChatPostBodyJson.JsonType.teamBattleAnnounce => TextTable.GetText("TEXT_ID_TEAM_BBS_TEAM_TEAM_BATTLE_ANNOUNCE_NAME"),
                ChatPostBodyJson.JsonType.inviteFriendRace => TextTable.GetText("TEXT_ID_FRIEND_MATCH"),
                _ => TextTable.GetText(info.Post.userName),
            };

    /// <summary>
    /// Null clears the plate: both texts are emptied and the picture is hidden, though it keeps its
    /// last index.
    /// </summary>
    public void UpdatePlate(ChatPostInfo? info, List<ChatMemberInfo>? members, string leader_profile_id)
    {
        if (info is not null)
            m_image_user.Index = KindOf(info, members, leader_profile_id);
        m_image_user.GameObject.SetActive(info is not null);
        m_text_name.Text = info is null ? "" : NameOf(info);
        m_text_message.Text = info?.GetMessageOneLine() ?? "";
    }
}
