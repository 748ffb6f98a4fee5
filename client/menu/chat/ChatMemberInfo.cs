namespace Tavrin.Client.Menu;

/// <summary>Someone who belongs to a chat room.</summary>
public sealed record ChatMemberInfo(string ProfileId, string Name);
