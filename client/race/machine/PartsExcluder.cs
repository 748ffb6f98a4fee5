using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>A part that takes the place of one of the chassis's own bumpers.</summary>
public interface IPartsExcluder
{
    PositionId.Enum TargetPosition { get; }
}

/// <summary>The bumper disappears as a whole.</summary>
public sealed class PartsExcluder : Component, IPartsExcluder
{
    [SceneData]
    private PositionId.Enum m_target_position;
    public PositionId.Enum TargetPosition => m_target_position;
}

/// <summary>Only bumper meshes that look out for it disappear.</summary>
public sealed class PartsExcluderForChassisBumper : Component, IPartsExcluder
{
    [SceneData]
    private PositionId.Enum m_target_position;
    public PositionId.Enum TargetPosition => m_target_position;
}

/// <summary>A bumper that other parts can hide.</summary>
public sealed class PartsExcludee : Component
{
    public void Execute() => applyModelVisibility(Transform, visible: false);

    public void Reset() => applyModelVisibility(Transform, visible: true);

    private static void applyModelVisibility(Transform node, bool visible)
    {
        foreach (Transform child in node.Children)
        {
            if (child.GetComponent<MeshRenderer>() is not null)
                child.GameObject.SetActive(visible);
            else if (!BodyPartsController.IsMeshInsert(child.GameObject))
                applyModelVisibility(child, visible);
        }
    }
}
