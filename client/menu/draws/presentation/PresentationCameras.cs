using System.Numerics;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

// Small helpers on the film's cameras.

/// <summary>Shakes its node by turning it.</summary>
public sealed class CameraShakeComponent : Component
{
    private Vector3 m_start_euler;
    private Vector2 m_frequency_noise;
    private float m_amplitude,
        m_frequency,
        m_duration,
        m_elapse;
    private bool m_is_decay;

    /// <param name="amplitude_gain">Degrees.</param>
    public void DoShake(float amplitude_gain, float frequency_gain, float duration, bool is_decay)
    {
        m_amplitude = amplitude_gain;
        m_frequency = frequency_gain;
        m_duration = duration;
        m_elapse = 0;
        m_is_decay = is_decay;
        Enabled = true;
    }

    protected override void OnEnabled()
    {
        m_start_euler = Rotations.ToAngles(Transform.LocalRotation);
        m_frequency_noise = new Vector2(1 + MathUtility.Random.NextSingle(), 1 + MathUtility.Random.NextSingle());
    }

    protected override void OnDisabled() => Transform.LocalRotation = Rotations.FromAngles(m_start_euler);

    protected override void OnUpdate()
    {
        m_elapse += App.Current.Clock.Delta;
        if (m_elapse >= m_duration)
        {
            Enabled = false;
            return;
        }
        float t = m_elapse / m_duration,
            reach = m_amplitude * (m_is_decay ? 1 - t : 1),
            angle = t * MathF.PI * m_frequency;
        Transform.LocalRotation = Rotations.FromAngles(
            m_start_euler + new Vector3(MathF.Cos(angle * m_frequency_noise.X) * reach, MathF.Cos(angle * m_frequency_noise.Y) * reach, 0)
        );
    }
}

/// <summary>Clips turn the lens by the depth of this node's scale.</summary>
public sealed class ScaleToFOVCamera : Component
{
    private const float NARROWEST = 0.1f,
        WIDEST = 90;
    private Camera? m_parent_camera;

    protected override void OnEnabled()
    {
        m_parent_camera = GetComponentInChildren<Camera>(includeInactive: true);
        if (m_parent_camera is null)
            Enabled = false;
    }

    protected override void OnLateUpdate()
    {
        if (m_parent_camera.IsAlive())
            m_parent_camera.FieldOfView = Math.Clamp(Transform.LocalScale.Z, NARROWEST, WIDEST);
    }
}

/// <summary>Answers for this camera what machines ask about how they are seen.</summary>
public sealed class CameraRaycasterController : Component
{
    private CameraRaycaster.Handler? m_camera_raycaster;
    private Camera? m_camera;

    protected override void OnFirstFrame()
    {
        m_camera = GetComponentInChildren<Camera>(includeInactive: true);
        if (m_camera is null)
            Destroy(this);
        else
            m_camera_raycaster = CameraRaycaster.Instantiate();
    }

    protected override void OnLateUpdate()
    {
        if (m_camera.IsAlive())
            m_camera_raycaster?.Instance?.Flush(m_camera);
    }

    protected override void OnDestroyed() => m_camera_raycaster?.Release();
}
