using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Who belongs to the room, and whom the next post is for: everybody, one of them, or the writer of the post that it answers.
public sealed partial class MenuUserCupEntryChat
{
    /// <summary>Whom a post is for, where the room tells its members.</summary>
    [SceneData]
    private GameObject m_obj_to_list = null!;

    [SceneData]
    private Dropdown m_dropdown_destination = null!;

    /// <summary>In its place while a post is answered.</summary>
    [SceneData]
    private GameObject m_obj_destination = null!;

    [SceneData]
    private Label m_text_destination = null!;

    /// <summary>None = it isn't known.</summary>
    private List<ChatMemberInfo>? m_member_list;
    private string m_owner_id = "";
    private ChatPost? m_reply;

    private static string OwnId => UserDataHolder.UserInfo.Body?.profileId ?? "";
    private string DestinationId =>
        m_reply is null && m_dropdown_destination.Value is int chosen and > 0
            ? m_member_list?.ElementAtOrDefault(chosen - 1)?.ProfileId ?? ""
            : "";

    private void TakeMembers(List<ChatMemberInfo>? members, string? owner_id)
    {
        if (IsDestroyed || members is null)
            return;
        m_owner_id = owner_id ?? m_owner_id;
        string chosen = DestinationId;
        bool is_at_end = IsAtEnd;
        m_member_list = [.. members.Where(static member => member.ProfileId != OwnId)];
        ShowMembers(m_member_list);
        m_dropdown_destination.Value = m_member_list.FindIndex(member => member.ProfileId == chosen) + 1;
        List.Refresh();
        if (is_at_end)
            OnClickedButtonToEnd();
    }

    private void ShowMembers(List<ChatMemberInfo> members)
    {
        m_dropdown_destination.Options =
        [
            TextTable.GetText("TEXT_ID_TEAM_BBS_MEMBER_LIST"),
            .. members.Select(static member => member.Name),
        ];
        m_dropdown_destination.RefreshLook();
        SetReply(m_reply);
    }

    private bool IsKnown(ChatPost post) =>
        post.isMine
        || post.profileId == m_owner_id
        || m_args.ChatType == ChatType.UgcStation
        || m_member_list is null
        || m_member_list.Exists(member => member.ProfileId == post.profileId);

    /// <summary>The list of members is out of date.</summary>
    private bool TellsOfMembers(ChatPostInfo info) =>
        info.Json?.GetJsonType() == ChatPostBodyJson.JsonType.teamAnnounce
        || info.GetCategory() != ChatTabType.Topics && !IsKnown(info.Post);

    /// <summary>The room's owner, and whoever isn't in it: a team's former member, or somebody who only looked at the cup.</summary>
    private string MarkOf(ChatPost post)
    {
        if (post.profileId.Length == 0 || m_tab_type == ChatTabType.Topics)
            return "";
        if (post.profileId == m_owner_id)
            return m_args.ChatType == ChatType.Team ? "TEXT_ID_UI_LEADER_NAME" : "TEXT_ID_UI_CHAT_HOST";
        if (IsKnown(post))
            return "";
        return m_args.ChatType == ChatType.Team ? "TEXT_ID_UI_CHAT_LEFT" : "TEXT_ID_UI_CHAT_VISITOR";
    }

    private Action? WayToReply(ChatPost post) =>
        post.isMine || m_tab_type == ChatTabType.Topics
            ? null
            : () =>
            {
                if (!IsKnown(post))
                    return;
                SoundUtility.PlayMenuSE_NORMALDECIDE();
                SetReply(post);
                m_input.Focus();
            };

    private void SetReply(ChatPost? post)
    {
        m_reply = post;
        m_obj_destination.SetActive(post is not null);
        m_obj_to_list.SetActive(post is null && m_member_list is { Count: > 0 });
        m_text_destination.Text = TextTable.GetText("TEXT_ID_UI_CHAT_ANSWER", post?.userName ?? "");
    }

    private void WriteToAll()
    {
        SetReply(null);
        m_dropdown_destination.Value = 0;
    }

    public void OnClickedButtonNoReply() => SetReply(null);

    /// <summary>After a post to one member it goes back to all by itself, and silently.</summary>
    public void OnChangedDestination(int _)
    {
        if (m_dropdown_destination.IsOpen)
            SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
