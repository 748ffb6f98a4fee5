/*
 * Gives the separate nose and tail of a three-piece chassis control over their own wheel shaft,
 * and the tail over its body catch. Both units start with these hidden, and ChassisPartsController
 * passes its visibility calls on to them.
 */
namespace Tavrin.Client.Race;

/// <summary>The front unit of a chassis in three pieces.</summary>
public sealed class ChassisNoseUnit : Component
{
    protected override void OnCreated() => AllReset();

    /// <summary>
    /// Searched by name below this unit at each call; null if the model has no such node, in which
    /// case SetVisibleShaft does nothing.
    /// </summary>
    public GameObject? GetShaftLocator() => GameObject.FindFirstChild("pos_wheel_shaft_f");

    public void SetVisibleShaft(bool is_visible) => GetShaftLocator()?.SetActive(is_visible);

    public void AllReset() => SetVisibleShaft(false);
}

/// <summary>The rear unit, which also holds the body.</summary>
public sealed class ChassisTailUnit : Component
{
    protected override void OnCreated() => AllReset();

    public GameObject? GetShaftLocator() => GameObject.FindFirstChild("pos_wheel_shaft_r");

    public void SetVisibleShaft(bool is_visible) => GetShaftLocator()?.SetActive(is_visible);

    public void SetVisibleBodyCatch(bool is_visible)
    {
        foreach (Transform child in GameObject.FindFirstChild("pos_bodycatch")?.Transform.Children ?? [])
            child.GameObject.SetActive(is_visible);
    }

    public void AllReset()
    {
        SetVisibleBodyCatch(false);
        SetVisibleShaft(false);
    }
}
