using System.Text.Json.Serialization;

namespace Tavrin.Server;

/// <summary>
/// One thing that the server keeps. A class <c>StackDocument</c> is stored as kind "stack": renaming the class
/// or its properties loses what players have. Properties may be added; old rows then carry their defaults.
/// </summary>
public abstract class Document
{
    /// <summary>Account that it belongs to; 0 is the world.</summary>
    [JsonIgnore]
    public long Owner { get; set; }

    /// <summary>Number within its kind and owner.</summary>
    [JsonIgnore]
    public long Id { get; set; }

    /// <summary>Text by which it is found without its owner: a room code, a profile id.</summary>
    [JsonIgnore]
    public string? Key { get; set; }
}
