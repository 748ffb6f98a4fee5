using System.Text;

namespace Tavrin.Client.Core;

/// <summary>
/// What the game asks of the device around it, on a desktop. There are no notifications while the game is closed; preferences are files in
/// the player's folder, and the icon is the window's.
/// </summary>
public sealed class DesktopPlugin
{
    private const string ICON = "icon/wheel",
        ALTERNATE_ICON = "icon/medal";

    public bool HasPostNotificationPermission() => true;

    public void RequestPostNotificationPermission() { }

    public bool NeedRequestPermissionScheduleExactAlarm() => false;

    public void RequestPermissionScheduleExactAlarm() { }

    /// <param name="flag">It only holds for a moment.</param>
    public void RegisterNotification(string message, string title, string text, long fire_time, int id, bool flag) =>
        Reminders.Add(id, fire_time, message, is_brief: flag);

    public void CancelNotification(int id) => Reminders.Remove(id);

    internal DesktopReminders Reminders { get; } = new();

    public void WriteSharedPreferences(string store, string key, string value)
    {
        try
        {
            Files.WriteAllBytes(PathOf(store, key), Encoding.UTF8.GetBytes(value));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            FileIO.SendExceptionLog(e);
        }
    }

    public bool ExistsSharedPreferences(string store, string key) => File.Exists(PathOf(store, key));

    public string ReadSharedPreferences(string store, string key)
    {
        try
        {
            return File.ReadAllText(PathOf(store, key));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return "";
        }
    }

    public void DeleteSharedPreferences(string store, string key) => FileIO.DeleteFilePath(PathOf(store, key));

    private static string PathOf(string store, string key) =>
        Path.Combine(FileIO.CreateFilePath("preferences"), NameOf(store), NameOf(key));

    private static string NameOf(string name) => string.Concat(name.Where(c => char.IsAsciiLetterOrDigit(c) || c == '_'));

    public void OpenURLAndFinishApplication(string url)
    {
        BrowserPage.Open(url);
        App.Current.Quit();
    }

    /// <summary>The query of the link that started the application, or came since. Once: who comes back to the title isn't invited
    /// again.</summary>
    public string GetIntentQuery()
    {
        string link = App.Current.Link;
        App.Current.Link = "";
        return link;
    }

    /// <summary>Among the player's pictures. What goes wrong there is thrown.</summary>
    public void WriteImageFile(byte[] picture, string file_name)
    {
        string pictures = App.Current.Options.IsHeadless ? "" : Environment.GetFolderPath(Environment.SpecialFolder.MyPictures);
        string folder = pictures.Length > 0 ? Path.Combine(pictures, "Tavrin") : FileIO.CreateFilePath("pictures");
        Files.WriteAllBytes(Path.Combine(folder, Path.GetFileName(file_name)), picture);
    }

    public void ClearWebViewCache() { }

    private bool m_is_signing_in;
    private string m_auth_code = "";

    /// <summary>The game server's own sign-in takes the place of a phone's.</summary>
    public void SignInGooglePlayService()
    {
        if (AndroidPluginBridge.AskForSignIn is not { } ask)
            return;
        m_is_signing_in = true;
        ask(code => (m_auth_code, m_is_signing_in) = (code, false));
    }

    public bool IsSignInProgress() => m_is_signing_in;

    /// <summary>Empty when the sign-in failed.</summary>
    public string GetServerAuthCode() => m_auth_code;

    public void FinSignInProcess() => (m_auth_code, m_is_signing_in) = ("", false);

    public bool IsGameActivityForeground() => App.Current.Window.HasFocus;

    public void CancelLoginTwitter() { }

    public void SetDefaultIcon() => SetIcon(ICON);

    public void SetAlternateIcon() => SetIcon(ALTERNATE_ICON);

    private static void SetIcon(string picture) => App.Current.Window.SetIcon(App.Current.Assets.TryLoad<Sprite>(picture));
}
