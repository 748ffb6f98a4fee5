using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A flat sign in the editor's world, made from a template of the game.</summary>
public abstract class EditorMark : Component
{
    public readonly record struct Arg(Transform? Parent);

    protected static T? Make<T>(string path, Arg arg)
        where T : EditorMark
    {
        if (App.Current.Assets.Load<GameObject>(path) is not { } template)
            return null;
        T? made = Instantiate(template).GetComponent<T>();
        if (made is not null && arg.Parent is not null)
            made.Transform.SetParent(arg.Parent, keepWorldPlacement: false);
        return made;
    }

    public void Draw(bool flag)
    {
        if (GetComponentInChildren<MeshRenderer>() is { } renderer)
            renderer.Enabled = flag;
    }
}

/// <summary>Stands at the end of the chosen section, where the next one comes.</summary>
public sealed class SectionArrow : EditorMark
{
    private GameObject? m_target_obj;

    public static SectionArrow? Instantiate(Arg arg) => Make<SectionArrow>("EditCourse/Arrow/SectionArrow", arg);

    public void SetTargetObj(GameObject? target) => m_target_obj = target;

    public GameObject? GetTargetObj() => m_target_obj.OrNull();

    public void UpdateTransform()
    {
        ISection? section = !m_target_obj.IsAlive()
            ? null
            : m_target_obj.GetComponent<SectionGroupObject>() ?? (ISection?)m_target_obj.GetComponentInChildren<Section>();
        if (section?.GetEndPoint() is not { } end)
        {
            Draw(false);
            return;
        }
        Transform.SetPositionAndRotation(end.Position, end.Rotation);
        Draw(true);
    }
}

/// <summary>The edge of the room that the scenery has for a course.</summary>
public sealed class PlacementArea : EditorMark
{
    /// <summary>Half the side of the frame as it is made.</summary>
    private const float HALF = 5;

    public static PlacementArea? Instantiate(Arg arg) => Make<PlacementArea>("EditCourse/corse_area/PlacementArea", arg);

    public void Surround(Bounds room)
    {
        Transform.Position = room.Center with { Y = Transform.Position.Y };
        Transform.LocalScale = new Vector3(room.Extents.X / HALF, 1, room.Extents.Z / HALF);
    }
}
