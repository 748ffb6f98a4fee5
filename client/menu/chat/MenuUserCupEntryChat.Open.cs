namespace Tavrin.Client.Menu;

// The way in.
public sealed partial class MenuUserCupEntryChat
{
    /// <summary>Tells who belongs to the room, and who owns it.</summary>
    /// <param name="forced_request">What is known is out of date.</param>
    public delegate void MemberUpdater(bool forced_request, Action<List<ChatMemberInfo>?, string?> on_received);

    public sealed record SceneArgs(
        MenuChatManager Manager,
        ChatType ChatType,
        long RoomID,
        string RoomName,
        string OwnerID,
        MemberUpdater? UpdateMemberList,
        long CacheDurationAt
    );

    /// <summary>The rules of the house are shown once a kind of room; then the chat opens.</summary>
    /// <param name="cache_duration_at">Until when it is remembered what was read; -1 for ever.</param>
    public static SceneRequest? OpenScene(
        SceneObject scene,
        MenuChatManager manager,
        ChatType type,
        long room_id,
        string room_name,
        string owner_id,
        MemberUpdater? update_member_list = null,
        long cache_duration_at = -1
    ) =>
        scene.OpenScene(
            SceneID.UserCupEntryChat,
            new SceneArgs(manager, type, room_id, room_name, owner_id, update_member_list, cache_duration_at)
        );

    private static bool IsConfirmed(ChatType type) =>
        LocalData.GetInstance() is not { } data
        || type switch
        {
            ChatType.UserCup => data.IsConfirmedChatGuideline_UserCup,
            ChatType.Team => data.IsConfirmedChatGuideline_Team,
            ChatType.UgcStation => data.IsConfirmedChatGuideline_UgcStation,
            _ => true,
        };

    /// <summary>Shown over the open chat the first time.</summary>
    private static void ShowGuideline(ChatType type)
    {
        if (IsConfirmed(type))
            return;
        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_BBS_FIRST_CHAT", () =>
        {
            LocalData data = LocalData.GetInstance()!;
            if (type == ChatType.UserCup)
                data.IsConfirmedChatGuideline_UserCup = true;
            else if (type == ChatType.Team)
                data.IsConfirmedChatGuideline_Team = true;
            else
                data.IsConfirmedChatGuideline_UgcStation = true;
            LocalData.Save();
        });
    }
}
