using System.Numerics;

namespace Tavrin.Client.Menu;

// The room round the machine. It lies away from where courses are built, so that neither shows in the other's pictures.
public sealed partial class ModelMachine
{
    private const string ROOM = "Menu/Garage/Stage";
    private static readonly Vector3 s_place = new(0, 40, 0);

    /// <summary>The floor lets what hangs below it shine through: the machine, upside down.</summary>
    private void Mirror()
    {
        if (SettingBuilder == null) return;
        Matrix4x4 mirror = Matrix4x4.CreateReflection(new Plane(Vector3.UnitY, -m_stage.Transform.Position.Y));
        foreach (MeshRenderer part in SettingBuilder!.GameObject.GetComponentsInChildren<MeshRenderer>())
            if (part is { Enabled: true, Material: { Queue: < 3000 } material } && part.GetComponent<MeshFilter>()?.Mesh is { } mesh)
                App.Current.Drawing.DrawMesh(mesh, material, part.Transform.LocalToWorld * mirror, part.GameObject.Layer, part.Properties);
    }
}
