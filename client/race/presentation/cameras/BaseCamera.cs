using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Where a camera stands, where it looks, and how wide, in degrees from top to bottom.</summary>
internal readonly record struct CameraPose(Vector3 Position, Quaternion Rotation, float FieldOfView)
{
    public void ApplyTo(Camera camera)
    {
        camera.Transform.SetPositionAndRotation(Position, Rotation);
        camera.FieldOfView = FieldOfView;
    }
}

/// <summary>A camera that films the race between events. All of them run all the time; the director shows one.</summary>
internal abstract class BaseCamera
{
    public Vector3 Position { get; protected set; }
    public Quaternion Rotation { get; protected set; } = Quaternion.Identity;
    public float FieldOfView { get; protected set; }
    public CameraPose Pose => new(Position, Rotation, FieldOfView);

    /// <param name="camera_param">The camera's own block of <see cref="CameraParameters"/>.</param>
    /// <param name="sub_param">What else it needs, in an order that each camera fixes.</param>
    public virtual void Initialize(
        Vector3 position,
        Quaternion rotation,
        float field_of_view,
        object? camera_param,
        params object?[] sub_param
    ) => (Position, Rotation, FieldOfView) = (position, rotation, field_of_view);

    /// <param name="is_active">It is the one that is shown.</param>
    public virtual void Update(GameObject? target_object, in InputController.InputData input_data, bool is_active) { }

    public virtual void SetSectionIndex(int section_index, bool is_enable_climax_camera) { }

    /// <summary>For a second showing.</summary>
    public virtual void Restore() { }

    /// <summary>The picture cuts to this camera: it looks at its machine at once, and doesn't glide there from another one.</summary>
    public virtual void Arrive() { }

    /// <summary>Something happens in front.</summary>
    public virtual void Ping() { }
}

/// <summary>A camera to which another one hands over.</summary>
internal interface ISubCamera
{
    bool IsEnabled { get; }

    /// <summary>Asked once a frame; answers whether it films.</summary>
    bool CheckEnable(bool is_enabled, GameObject target_object);
}
