using System.Numerics;

namespace Tavrin.Client.Race;

public enum ActionType
{
    Normal,
    Inherit,
    PowerOff,
    ForLapBehind,
    PowerOffForLapBehind,
    ForceInherit,
    InheritYZ,
    ForceInheritForLapBehind,
}

/// <summary>How much of its locator's pose a machine takes over at once, and what else happens to it on a piece.</summary>
public interface IRailAction
{
    /// <summary>One fixed step without the locator's pose.</summary>
    void Adjust(float animation_time);
    void Adjust(float animation_time, Quaternion anim_rotate, Vector3 anim_position, Vector3 target_up);
    bool IsEnd();
    void Initialize();
    void Restore();
    ActionType Type { get; }
}
