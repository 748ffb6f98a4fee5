namespace Tavrin.Client.Shell;

/// <summary>Draws nothing: it says where things lie on the canvases, for elements that follow objects in space.</summary>
public sealed class CanvasCamera : Component
{
    protected override void OnCreated()
    {
        if (GetComponent<Camera>() is not { } camera)
            return;
        camera.IsOrthographic = true;
        camera.OrthographicSize = 960;
        camera.Enabled = false;
    }
}
