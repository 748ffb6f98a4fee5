using Tavrin.Protocol;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Shell;

/// <summary>Reminders on the device and the service that sends messages to it. Keeps the stamina reminder in step with every
/// answer.</summary>
public sealed class Notification : DataAsset
{
    private readonly LocalNotification m_local_notificaiton = new();
    private readonly PushNotification m_push_notification = new();

    public bool IsInitialized => m_push_notification.IsInitialized;
    public string Token => m_push_notification.DeviceToken;

    /// <summary>There is a service that sends messages to this device.</summary>
    public bool CanPush => m_push_notification.Service is not null;

    /// <summary>Once a run; title and entrance both ask.</summary>
    public void Initialize()
    {
        if (IsInitialized)
            return;
        m_push_notification.Initialize();
        m_local_notificaiton.Initialize();
        HTTPQueue.OnConnectionSuccess.AddListener(OnServerConnection);
    }

    public void RegisterStamina() => m_local_notificaiton.RegisterStamina(UserDataHolder.UserInfo.StaminaFullyRecoveryTime);

    public void UnregisterStamina() => m_local_notificaiton.Unregister(LocalNotification.NotificationType.Stamina);

    public void RegisterRace(long unix_time) => m_local_notificaiton.RegisterRace(unix_time);

    public void UnregisterRace() => m_local_notificaiton.Unregister(LocalNotification.NotificationType.Race);

    public void DiscardLocalNotification() => m_local_notificaiton.Discard();

    /// <summary>After a change of the settings or of a race reminder.</summary>
    public void ApplyLocalNotification() => m_local_notificaiton.Apply();

    public void ActivatePushNotification() => SetTag("Enabled", "True");

    public void DeactivatePushNotification() => SetTag("Enabled", "False");

    public void ActivateRaceNotification() => SetTag("EnabledSeasonCup", "True");

    public void DeactivateRaceNotification() => SetTag("EnabledSeasonCup", "False");

    public void SetTag(string name, string value = "") => m_push_notification.Service?.SetTag(name, value);

    public void TrackEvent(string name, string value = "") => m_push_notification.Service?.TrackEvent(name, value);

    private void OnServerConnection(string command, ApiTavrinResponse response)
    {
        switch (command)
        {
            case "user/create":
                TrackEvent("UserCreate");
                return;
            case "user/login":
                TrackEvent("LogIn");
                return;
            case "user/info":
                break;
            case "stamina/recovery":
                if (response is ApiTavrinResponseStaminaRecovery { stamina: { } stamina })
                    UserDataHolder.UserInfo.UpdateStamina(stamina);
                break;
            default:
                return;
        }
        UserInfo info = UserDataHolder.UserInfo;
        if (info.CurrentStamina < info.StaminaMax)
            RegisterStamina();
        else
            UnregisterStamina();
        ApplyLocalNotification();
    }

    protected override void OnDisabled() => HTTPQueue.OnConnectionSuccess.RemoveListener(OnServerConnection);
}

/// <summary>A service that sends messages to devices.</summary>
public interface IPushService
{
    string DeviceToken { get; }
    void SetTag(string name, string value);
    void TrackEvent(string name, string value);
}

/// <summary>Desktops have no such service: ready at once, without a token.</summary>
public sealed class PushNotification
{
    public IPushService? Service { get; set; }
    public bool IsInitialized { get; private set; }
    public string DeviceToken => Service?.DeviceToken ?? "";

    public void Initialize() => IsInitialized = true;
}

/// <summary>Links the resident scene to the reminders.</summary>
public sealed class NotificationSwitcher : Component
{
    public Notification Notification { get; } = DataAsset.Get<Notification>();
}
