namespace Tavrin.Client.Shell;

/// <summary>The dark that a window brings along. It tells how much of it is seen, so that the common one can take over.</summary>
public sealed class WindowDark : Component
{
    protected override void OnLateUpdate()
    {
        if (GetComponent<Image>() is not { Canvas.Enabled: true } dark)
            return; // its scene has just been taken down, and isn't drawn any more
        float share = 1;
        for (Transform? node = Transform; node is not null; node = node.Parent)
            share *= node.GetComponent<CanvasGroup>()?.Alpha ?? 1;
        DialogShade.Tell(share * dark.Alpha, is_moving: share < 1);
    }
}
