using System.Numerics;

namespace Tavrin.Client.Menu;

// The room round the machine. It lies away from where courses are built, so that neither shows in the other's pictures.
public sealed partial class ModelMachine
{
    private const string ROOM = "Menu/Garage/Stage";
    private static readonly Vector3 s_place = new(0, 40, 0);

    /// <summary>Another look at the machine for a screen of its own, which gives it back with <see cref="RemoveCamera"/>.</summary>
    public Camera? AddCamera()
    {
        if (!m_camera.IsAlive()) return null;
        Camera added = m_stage.Add<Camera>("camera of a screen");
        (added.FieldOfView, added.Near, added.Far, added.BackgroundColor, added.Depth, added.CullingMask, added.HasHaze) =
            (m_camera.FieldOfView, m_camera.Near, m_camera.Far, m_camera.BackgroundColor, m_camera.Depth, m_camera.CullingMask,
            m_camera.HasHaze);
        added.BeforeDrawing += Mirror;
        return added;
    }

    public void RemoveCamera(Camera? added)
    {
        if (!added.IsAlive() || added == m_camera) return;
        added.BeforeDrawing -= Mirror;
        Destroy(added.GameObject);
    }

    /// <summary>The floor lets what hangs below it shine through: the machine, upside down.</summary>
    private void Mirror()
    {
        if (!SettingBuilder.IsAlive()) return;
        Matrix4x4 mirror = Matrix4x4.CreateReflection(new Plane(Vector3.UnitY, -m_stage.Transform.Position.Y));
        foreach (MeshRenderer part in SettingBuilder.GameObject.GetComponentsInChildren<MeshRenderer>())
            if (part is { Enabled: true, Material: { Queue: < 3000 } material } && part.GetComponent<MeshFilter>()?.Mesh is { } mesh)
                App.Current.Drawing.DrawMesh(mesh, material, part.Transform.LocalToWorld * mirror, part.GameObject.Layer, part.Properties);
    }
}
