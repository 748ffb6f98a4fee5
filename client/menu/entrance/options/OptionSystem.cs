/*
 * Sets picture height, laser effect and notifications. Most handlers change Settings and call
 * Changed, which saves and leads back to ShowAll. The push switch is different: it sends a request
 * first, and OnUpdate changes the setting only when a successful answer is there. OnUpdate also
 * watches the window's height and redraws the resolution buttons when it changes.
 */
namespace Tavrin.Client.Menu;

/// <summary>How fine pictures are, and of what the player is reminded.</summary>
[SceneBehaviour]
public sealed class OptionSystem : OptionSettings
{
    /// <summary>
    /// Sorted from low to high, because the position has three uses: it is the index of the button,
    /// of its picture and the argument of OnRenderQualitySet. A new enum value shifts those above
    /// it and needs a button and a picture in the same place.
    /// </summary>
    private static readonly int[] SELECTABLE_RESOLUTION_H =
    [
        .. Enum.GetValues<ApplicationSettings.ResolutionH>().Select(static height => (int)height).Order(),
    ];

    private const float UNSUPPORTED_ALPHA = 0.5f;

    [SceneData]
    private Image[] m_render_quality_image = [];

    [SceneData]
    private Image[] m_laser_effect_image = [];

    [SceneData]
    private Image[] m_notification_push_image = [];

    [SceneData]
    private Image[] m_notification_race_image = [];

    [SceneData]
    private Image[] m_notification_grease_image = [];

    [SceneData]
    private GameObject m_obj_quality = null!;

    [SceneData]
    private GameObject m_obj_push = null!;

    private readonly Notification m_notification = DataAsset.Get<Notification>();
    private HTTPConnection? m_http_connection;
    /// <summary>
    /// The window height for which the buttons were last drawn; OnUpdate compares it to notice a
    /// change.
    /// </summary>
    private int m_shown_for_height;

    protected override void ShowAll()
    {
        ShowResolution();
        m_laser_effect_image.Show(Settings.IsLaserEffectEnable);
        m_obj_push.SetActive(m_notification.CanPush); // a switch for messages that nobody sends would promise some
        m_notification_push_image.Show(Settings.NotificationPush);
        m_notification_race_image.Show(Settings.NotificationRace);
        m_notification_grease_image.Show(Settings.NotificationStamina);
        // Drawing also brings the notification services in line with the settings, so this runs
        // when the screen opens and after each change, whichever setting it was.
        if (Settings.NotificationPush)
            m_notification.ActivatePushNotification();
        else
            m_notification.DeactivatePushNotification();
        if (Settings.NotificationRace)
            m_notification.ActivateRaceNotification();
        else
            m_notification.DeactivateRaceNotification();
    }

    /// <summary>A window too low for the chosen height has the highest that it can show; the choice waits for a larger one.</summary>
    private void ShowResolution()
    {
        m_shown_for_height = ApplicationSettings.NativeHeight;
        Button[] buttons = m_obj_quality.GetComponentsInChildren<Button>(includeInactive: true);
        // Buttons are matched to heights by their order among the children, inactive ones
        // included. There must not be more buttons than heights, or the index leaves the array.
        for (int i = 0; i < buttons.Length; i++)
        {
            buttons[i].IsInteractable = ApplicationSettings.IsSupportResolution(SELECTABLE_RESOLUTION_H[i]);
            buttons[i].GameObject.GetOrAddComponent<CanvasGroup>().Alpha = buttons[i].IsInteractable ? 1 : UNSUPPORTED_ALPHA;
        }
        // Searches from the top for a height that is both within the choice and supported. With
        // heights of, say, 540, 720 and 1080, a choice of 1080 and a window that supports up to
        // 720, the result is index 1. If none fits, it is -1 and no picture is shown. The stored
        // choice isn't touched.
        m_render_quality_image.ShowOnly(
            Array.FindLastIndex(SELECTABLE_RESOLUTION_H, static height =>
                height <= Settings.ResolutionHeight && ApplicationSettings.IsSupportResolution(height)
            )
        );
    }

    public void OnRenderQualitySet(int index)
    {
        Settings.ResolutionHeight = SELECTABLE_RESOLUTION_H[index];
        ApplicationSettings.ApplyResolutionH(Settings.ResolutionHeight);
        Changed();
    }

    public void OnLaserEffectChanged()
    {
        Settings.IsLaserEffectEnable = !Settings.IsLaserEffectEnable;
        Changed();
    }

    /// <summary>The switch follows when the server has heard of it: without a token it sends nothing.</summary>
    public void OnNotificationPushChanged()
    {
        // The sound answers the press at once; the later Changed call is therefore made without
        // one.
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_http_connection = SceneObject.HTTPRequest(
            Api.UserUpdateNoticeToken,
            new() { noticeToken = Settings.NotificationPush ? "" : m_notification.Token }
        );
    }

    protected override void OnUpdate()
    {
        // Only the resolution part is redrawn here. A full ShowAll would also switch the
        // notifications again.
        if (m_shown_for_height != ApplicationSettings.NativeHeight)
            ShowResolution();
        if (m_http_connection is not { IsComplete: true } answered)
            return;
        // Cleared before the result is looked at, so that one answer can't flip the setting again
        // in the next frame. After a failure the setting and its picture stay as they were.
        m_http_connection = null;
        if (!answered.IsSuccess)
            return;
        Settings.NotificationPush = !Settings.NotificationPush;
        Changed(sounds: false);
    }

    public void OnNotificationRaceChanged()
    {
        Settings.NotificationRace = !Settings.NotificationRace;
        Changed();
        // Comes after Changed, when the new value is saved and ShowAll has already activated or
        // deactivated the race notification.
        m_notification.ApplyLocalNotification();
    }

    public void OnNotificationGreaseChanged()
    {
        Settings.NotificationStamina = !Settings.NotificationStamina;
        Changed();
        m_notification.ApplyLocalNotification();
    }
}
