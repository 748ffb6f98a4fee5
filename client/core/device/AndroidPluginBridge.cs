namespace Tavrin.Client.Core;

/// <summary>Starts and holds the device's side; the caution notice waits for it.</summary>
public sealed class AndroidPluginBridge : Component
{
    private static AndroidPluginBridge? s_instance;
    private readonly DesktopPlugin m_plugin_object = new();

    /// <summary>Shows what a device would show beside the game; false = not now.</summary>
    public static Func<string, bool>? ShowReminder { get; set; }

    /// <summary>Asks the player to sign in, and answers with what the game server knows the account by; empty = not signed in.</summary>
    public static Action<Action<string>>? AskForSignIn { get; set; }

    public static DesktopPlugin? Bridge => s_instance.OrNull()?.m_plugin_object;
    public static bool IsInitialized => s_instance.OrNull() is not null;

    /// <summary>None when it is ready.</summary>
    public static IWait? WaitInitializedTask => IsInitialized ? null : new WaitUntil(() => IsInitialized);

    protected override void OnFirstFrame() => s_instance = this;

    protected override void OnUpdate() => m_plugin_object.Reminders.Update(static text => ShowReminder?.Invoke(text) != false);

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
