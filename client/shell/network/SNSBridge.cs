namespace Tavrin.Client.Shell;

/// <summary>
/// Invitations for social services. What works by a link opens in the browser; signing in to Twitter or Apple needs a phone's own
/// services, so a desktop answers that it failed.
/// </summary>
public sealed class SNSBridge : Component
{
    public enum Result
    {
        Waiting = 0,
        Succeeded = 1,
        Failed = 2,
        Canceled = 3,
    }

    /// <summary>Polled by whoever asked.</summary>
    public sealed class Request(Result result)
    {
        public readonly bool is_done = true;
        public readonly Result result = result;

        public bool is_failed => result == Result.Failed;
        public bool is_canceled => result == Result.Canceled;
    }

    private const string SEND_LINE_URL_BASE = "https://line.me/R/msg/text/?";
    private const string ROOM_CODE_FORMAT = "D8";

    public string SignInWithAppleToken => "{}";
    public string SignInWithAppleAuthCode => "";

    public sealed record TwitterAuthToken(string token, string secret);

    /// <summary>None while nobody is signed in.</summary>
    public TwitterAuthToken? TwitterSession => null;

    public Request LogInTwitter() => new(Result.Failed);

    public Result LogOutTwitter() => Result.Succeeded;

    public Request SignInWithApple() => new(Result.Canceled);

    public Request SendToTwitter(string text)
    {
        NetworkDialogs.Current.ShowMessage(TextTable.GetText("TEXT_ID_TWITTER_POST_FAILED"));
        return new Request(Result.Failed);
    }

    public Request SendToLine(string text)
    {
        BrowserPage.Open(LineUrlOf(text));
        return new Request(Result.Succeeded);
    }

    internal static string LineUrlOf(string text) => SEND_LINE_URL_BASE + Uri.EscapeDataString(text);

    public static string GenerateInvitationTextTwitter(int room_number) =>
        Fill("TEXT_ID_INVITATION_BODY_TEXT_TWITTER", room_number.ToString("D4"));

    public static string GenerateInvitationTextLine(int room_number) =>
        Fill("TEXT_ID_INVITATION_BODY_TEXT_LINE", room_number.ToString("D4"));

    /// <summary>A room below 0 is open to everybody; friends find it by its owner.</summary>
    public static string GenerateInvitationUserCupTextTwitter(int room_number, string owner_profile_id) =>
        room_number < 0
            ? Fill("TEXT_ID_ENTRY_HOME_SNS_TEXT_2_TWITTER", owner_profile_id)
            : Fill("TEXT_ID_ENTRY_HOME_SNS_TEXT_TWITTER", room_number.ToString(ROOM_CODE_FORMAT));

    public static string GenerateInvitationUserCupTextLine(int room_number, string owner_profile_id) =>
        room_number < 0
            ? Fill("TEXT_ID_ENTRY_HOME_SNS_TEXT_2_LINE", owner_profile_id)
            : Fill("TEXT_ID_ENTRY_HOME_SNS_TEXT_LINE", room_number.ToString(ROOM_CODE_FORMAT));

    private static string Fill(string text_id, string value) =>
        string.Format(TextTable.GetText(text_id), UserDataHolder.UserInfo.Body.name, value);
}
