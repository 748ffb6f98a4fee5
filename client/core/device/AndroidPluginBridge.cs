namespace Tavrin.Client.Core;

/// <summary>What the game asks of the device around it. Each platform has its own; operations that a platform lacks answer
/// honestly.</summary>
public interface IPlatformPlugin
{
    bool HasPostNotificationPermission();
    void RequestPostNotificationPermission();
    bool NeedRequestPermissionScheduleExactAlarm();
    void RequestPermissionScheduleExactAlarm();
    void RegisterNotification(string message, string title, string text, long fire_time, int id, bool flag);
    void CancelNotification(int id);

    void WriteSharedPreferences(string store, string key, string value);
    bool ExistsSharedPreferences(string store, string key);
    string ReadSharedPreferences(string store, string key);
    void DeleteSharedPreferences(string store, string key);

    void OpenURLAndFinishApplication(string url);

    /// <summary>The query of the link that started the application.</summary>
    string GetIntentQuery();

    /// <summary>Among the player's pictures. What goes wrong there is thrown.</summary>
    void WriteImageFile(byte[] picture, string file_name);
    void ClearWebViewCache();

    void SignInGooglePlayService();
    bool IsSignInProgress();

    /// <summary>Empty when the sign-in failed.</summary>
    string GetServerAuthCode();
    void FinSignInProcess();
    bool IsGameActivityForeground();
    void CancelLoginTwitter();

    void SetDefaultIcon();
    void SetAlternateIcon();
}

/// <summary>Starts and holds the device's side; the caution notice waits for it.</summary>
public sealed class AndroidPluginBridge : Component
{
    private static AndroidPluginBridge? s_instance;
    private readonly DesktopPlugin m_plugin_object = new();

    /// <summary>Shows what a device would show beside the game.</summary>
    public static Action<string>? ShowReminder { get; set; }

    /// <summary>Asks the player to sign in, and answers with what the game server knows the account by; empty = not signed in.</summary>
    public static Action<Action<string>>? AskForSignIn { get; set; }

    public static IPlatformPlugin? Bridge => s_instance.OrNull()?.m_plugin_object;
    public static bool IsInitialized => s_instance.OrNull() is not null;

    /// <summary>None when it is ready.</summary>
    public static IWait? WaitInitializedTask => IsInitialized ? null : new WaitUntil(() => IsInitialized);

    protected override void OnFirstFrame() => s_instance = this;

    protected override void OnUpdate() => m_plugin_object.Reminders.Update(static text => ShowReminder?.Invoke(text));

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(s_instance, this))
            s_instance = null;
    }
}

/// <summary>Receives the address with which the application was opened, on platforms that send it.</summary>
public static class IOSPluginBridge
{
    public static string URL { get; private set; } = "";

    public static void OnOpenUrl(string url) => URL = url;
}
