using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A short shot in place of the usual camera: one at a time, until it says that it is over or another one takes its
/// place.</summary>
internal abstract class BaseEventCamera
{
    protected const float CloseUpField = 45;
    private const float BelowBand = 0.2f;

    /// <summary>False: it is over.</summary>
    public abstract bool Film(Camera camera);

    /// <summary>A request that comes meanwhile is dropped.</summary>
    public virtual bool IsEqualEvent(EventCameraType next, MachineObject? machine) => false;

    /// <summary>Undoes what it has done to the race.</summary>
    public virtual void End() { }

    protected static void Look(Camera camera, Vector3 place, Vector3 target, float field_of_view)
    {
        camera.FieldOfView = field_of_view;
        camera.Transform.Position = place;
        camera.Transform.LookAt(target);
    }

    /// <summary>For moments that are announced: the band across the middle of the screen would hide the machine.</summary>
    protected static void LookOver(Camera camera, Vector3 place, Vector3 target, float field_of_view)
    {
        Look(camera, place, target, field_of_view);
        camera.Transform.Rotation *= Rotations.FromAngles(new Vector3(-field_of_view * BelowBand, 0, 0));
    }
}
