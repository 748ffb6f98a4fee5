namespace Tavrin.Protocol;

/// <summary>What a post's body holds.</summary>
public enum ChatPostType
{
    /// <summary>What somebody wrote.</summary>
    Normal = 1,

    /// <summary>News of the game: a text id with what belongs into it.</summary>
    Json,

    /// <summary>The name of a <see cref="ChatStamp"/>.</summary>
    Stamp,
}
