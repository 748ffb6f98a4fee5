using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Someone who belongs to a chat room.</summary>
public sealed record ChatMemberInfo(string ProfileId, string Name)
{
    public static List<ChatMemberInfo> Of(Team team) =>
        [.. team.memberList.Select(member => new ChatMemberInfo(member.userProfile?.profileId ?? "", member.userProfile?.name ?? ""))];
}
