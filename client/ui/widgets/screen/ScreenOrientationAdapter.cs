using OrientationType = Tavrin.Client.Ui.ScreenOrientationController.OrientationType;

namespace Tavrin.Client.Ui;

/// <summary>Turns the picture for one scene and back when the scene goes.</summary>
public sealed class ScreenOrientationAdapter : Component
{
    [SceneData]
    private bool m_awake_auto_rotation;

    [SceneData]
    private bool m_is_restore_on_destroy = true;
    private bool m_has_auto_rotation,
        m_has_turned;

    public bool IsRestoreOnDestroy
    {
        get => m_is_restore_on_destroy;
        set => m_is_restore_on_destroy = value;
    }
    public OrientationType BackupOrientation { get; private set; }
    public ScreenOrientation CurrentOrientation => ScreenOrientationController.CurrentOrientation;
    public bool IsVertical => ScreenOrientationController.CurrentOrientationType == OrientationType.Vertical;
    public bool IsHorizontal => !IsVertical;

    protected override void OnCreated()
    {
        BackupOrientation = ScreenOrientationController.CurrentOrientationType;
        if (m_awake_auto_rotation)
            m_has_auto_rotation = ScreenOrientationController.StartWatchAutoRotation(
                portrait: true,
                landscape_left: true,
                landscape_right: false,
                portrait_upside_down: false
            );
    }

    protected override void OnDestroyed()
    {
        if (m_has_auto_rotation)
            ScreenOrientationController.StopWatchAutoRotation();
        m_has_auto_rotation = false;
        if (m_is_restore_on_destroy)
            ResetOrientation();
    }

    public void ChangeToVertical() => ScreenOrientationController.ChangeOrientationToVertical();

    public void ChangeToHorizontal() => ScreenOrientationController.ChangeOrientationToHorizontal();

    /// <summary>A window that the player has made wide or narrow himself stays so.</summary>
    public void ResetOrientation()
    {
        if (!m_has_turned)
            return;
        if (BackupOrientation == OrientationType.Horizontal)
            ChangeToHorizontal();
        else
            ChangeToVertical();
    }

    public OrientationType SwitchScreenOrientation()
    {
        if (!m_has_turned)
            BackupOrientation = ScreenOrientationController.CurrentOrientationType;
        m_has_turned = true;
        if (IsHorizontal)
        {
            ChangeToVertical();
            return OrientationType.Vertical;
        }
        ChangeToHorizontal();
        return OrientationType.Horizontal;
    }
}

/// <summary>Gives the canvas a reference size that lies or stands as the window does, also where the player changes that himself.</summary>
public sealed class ScreenOrientationAdaptee_Canvas : Component
{
    protected override void OnEnabled() => Follow();

    protected override void OnUpdate() => Follow();

    private void Follow()
    {
        if (GetComponent<Canvas>() is not { } canvas)
            return;
        bool lies = canvas.ReferenceSize.X > canvas.ReferenceSize.Y;
        if (lies != (ScreenOrientationController.CurrentOrientationType == OrientationType.Horizontal))
            canvas.ReferenceSize = new System.Numerics.Vector2(canvas.ReferenceSize.Y, canvas.ReferenceSize.X);
    }
}

/// <summary>Keeps what the camera sees when the picture turns, also where the player makes the window wide himself.</summary>
public sealed class ScreenOrientationAdaptee_CameraFoV : Component
{
    /// <summary>The camera's angle as a part of the one that it has in an upright picture.</summary>
    public float Scale { get; private set; } = 1;

    protected override void OnLateUpdate()
    {
        Window window = App.Current.Window;
        float scale = Math.Min(1, (float)Math.Max(1, window.Height) / Math.Max(1, window.Width));
        if (scale == Scale || GetComponent<Camera>() is not { } camera)
            return;
        camera.FieldOfView *= scale / Scale;
        Scale = scale;
    }
}
