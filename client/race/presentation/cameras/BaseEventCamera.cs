using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A short shot in place of the usual camera: one at a time, until it says that it is over or another one takes its
/// place.</summary>
internal abstract class BaseEventCamera
{
    /// <summary>What somebody asks to be filmed.</summary>
    public readonly record struct EventData(EventCameraType CameraType, Section? SectionObject, GameObject? TargetObject);

    private const float BelowBand = 0.2f;

    public Vector3 Position { get; protected set; }
    public Quaternion Rotation { get; protected set; } = Quaternion.Identity;

    /// <summary>What it leaves behind after <see cref="Terminate"/>.</summary>
    public float FieldOfView { get; protected set; }

    /// <summary>-1: none.</summary>
    public int TargetLane { get; set; } = -1;

    /// <summary>The one in the picture now.</summary>
    public virtual int FilmedLane => TargetLane;

    /// <summary>Walls and haze would only be in the way.</summary>
    public virtual bool IsHigh => false;
    public CameraPose Pose => new(Position, Rotation, FieldOfView);

    protected Camera CurrentCamera { get; private set; } = null!;

    /// <summary>The field of view before the shot.</summary>
    protected float m_backup_fov;

    /// <summary>False: there is nothing to film.</summary>
    /// <param name="camera_param">The camera's own block of <see cref="CameraParameters"/>.</param>
    public virtual bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        CurrentCamera = current_camera;
        Position = current_camera.Transform.Position;
        Rotation = current_camera.Transform.Rotation;
        FieldOfView = m_backup_fov = current_camera.FieldOfView;
        return true;
    }

    /// <summary>False: it is over.</summary>
    public virtual bool Update(GameObject? target_object) => true;

    /// <summary>Undoes what it has done to the race and to the lens.</summary>
    public virtual void Terminate() => FieldOfView = m_backup_fov;

    /// <summary>A request that comes meanwhile is dropped.</summary>
    public virtual bool IsEqualEvent(in EventData check_data) => false;

    protected void Take(in CameraPose pose) => (Position, Rotation, FieldOfView) = pose;

    protected void LookAt(Vector3 target) => Rotation = Rotations.Look(target - Position, Vector3.UnitY);

    /// <summary>For moments that are announced: the band across the middle of the screen would hide the machine.</summary>
    protected void LookOver(Vector3 target)
    {
        LookAt(target);
        Rotation *= Rotations.FromAngles(-FieldOfView * BelowBand, 0, 0);
    }
}
