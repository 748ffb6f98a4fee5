using System.Numerics;

namespace Tavrin.Client.Menu;

// The garage round the machine. It lies away from where courses are built, so that neither shows in the other's pictures.
public sealed partial class ModelMachine
{
    /// <summary>Two garages can stand at once, far from each other.</summary>
    [SceneData]
    private Vector3 m_place = new(0, 40, 0);

    /// <summary>Another look at the machine for a screen of its own, which gives it back with <see cref="RemoveCamera"/>.</summary>
    public Camera? AddCamera()
    {
        if (!m_camera.IsAlive())
            return null;
        Camera added = m_stage.Add<Camera>("camera of a screen");
        added.FieldOfView = m_camera.FieldOfView;
        added.LeastAspect = m_camera.LeastAspect;
        added.Near = m_camera.Near;
        added.Far = m_camera.Far;
        added.BackgroundColor = m_camera.BackgroundColor;
        added.Depth = m_camera.Depth;
        added.CullingMask = m_camera.CullingMask;
        added.HasHaze = m_camera.HasHaze;
        added.BeforeDrawing += Mirror;
        return added;
    }

    public void RemoveCamera(Camera? added)
    {
        if (!added.IsAlive() || added == m_camera)
            return;
        added.BeforeDrawing -= Mirror;
        Destroy(added.GameObject);
    }

    private void Mirror() => m_stage.Mirror(SettingBuilder.OrNull()?.GameObject);
}
