/*
 * Copies the position of one transform and the rotation of another onto its own object at each
 * late update, and does nothing while either target is missing.
 */
namespace Tavrin.Client.Core;

/// <summary>Follows one object's position and another's rotation.</summary>
public sealed class SyncTransform : Component
{
    [SceneData]
    public Transform? TargetTransformPosition;

    [SceneData]
    public Transform? TargetTransformRotation;

    protected override void OnLateUpdate()
    {
        if (TargetTransformPosition == null || TargetTransformRotation == null)
            return;
        Transform.Position = TargetTransformPosition.Position;
        Transform.Rotation = TargetTransformRotation.Rotation;
    }
}
