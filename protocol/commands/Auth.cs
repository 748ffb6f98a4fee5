namespace Tavrin.Protocol.Commands;

/// <summary>"auth/apple/cancel"</summary>
public class ApiTavrinResponseAuthAppleCancel : ApiTavrinResponse;

/// <summary>"auth/apple/confirm"</summary>
public class ApiTavrinRequestAuthAppleConfirm : ApiTavrinRequest
{
    public string oauthToken = ""; // the Sign in with Apple token
}

/// <summary>"auth/apple/confirm"</summary>
public class ApiTavrinResponseAuthAppleConfirm : ApiTavrinResponse
{
    public string uniqueId = ""; // the server's key of the linked account, sent back in "auth/apple/load"
    public string userName = ""; // name of the account found, shown for confirmation
    public int level; // player level of the account found
    public long contactId; // contact id of the account found
}

/// <summary>
/// "auth/apple/load". Same role as "auth/google/load" after an Apple confirmation; "auth/ios/load" and "auth/twitter/load"
/// likewise.
/// </summary>
public class ApiTavrinRequestAuthAppleLoad : ApiTavrinRequest
{
    public string uniqueId = ""; // uniqueId from the confirmation's response (empty text when that was null)
    public int regionId; // region id: 1 (REGION_JP of the User enumeration)
    public int lang; // language id: 1 (LANGUAGE_JP)
    public int platform; // platform id: 3 (PLATFORM_ANDROID; PLATFORM_PC 1, PLATFORM_IOS 2)
    public string platformUserId = ""; // the device's platform identifier (the Android secure id; "0" when empty)

    // the operating-system version, the first run of dot-separated digits in the system's description
    public string platformVersion = "";
    public string noticeToken = ""; // the push-notification token

    // the advertising id; "00000000-0000-0000-0000-000000000000" when tracking is off or reading it fails
    public string adId = "";
}

/// <summary>"auth/apple/load"</summary>
public class ApiTavrinResponseAuthAppleLoad : ApiTavrinResponse
{
    public uint userId; // account id to store in the account record
    public string password = ""; // account password to store in the account record
    public long contactId; // contact id to store in the account record
}

/// <summary>"auth/apple/save"</summary>
public class ApiTavrinRequestAuthAppleSave : ApiTavrinRequest
{
    public string oauthToken = ""; // the Sign in with Apple token of the account to link
}

/// <summary>"auth/apple/save"</summary>
public class ApiTavrinResponseAuthAppleSave : ApiTavrinResponse;

/// <summary>"auth/google/cancel"</summary>
public class ApiTavrinResponseAuthGoogleCancel : ApiTavrinResponse;

/// <summary>
/// "auth/google/confirm". First step of carrying an account over to this device: the server looks up the account linked to
/// the Google sign-in; the transfer screen shows the name and level found and, when the player accepts, sends
/// "auth/google/load".
/// </summary>
public class ApiTavrinRequestAuthGoogleConfirm : ApiTavrinRequest
{
    public string authCode = ""; // the server auth code from the Google Play Games sign-in
}

/// <summary>"auth/google/confirm"</summary>
public class ApiTavrinResponseAuthGoogleConfirm : ApiTavrinResponse
{
    public string uniqueId = ""; // the server's key of the linked account, sent back in "auth/google/load"
    public string userName = ""; // name of the account found, shown for confirmation
    public int level; // player level of the account found
    public long contactId; // contact id of the account found
}

/// <summary>
/// "auth/google/load". Last step of the transfer: the device facts are registered for the account and its credentials come
/// back; the client discards its device caches and overwrites the account record with userId, password and contactId.
/// </summary>
public class ApiTavrinRequestAuthGoogleLoad : ApiTavrinRequest
{
    public string uniqueId = ""; // uniqueId from "auth/google/confirm"
    public int regionId; // as in "auth/apple/load"
    public int lang; // as in "auth/apple/load"
    public int platform; // as in "auth/apple/load"
    public string platformUserId = ""; // as in "auth/apple/load"
    public string platformVersion = ""; // as in "auth/apple/load"
    public string noticeToken = ""; // as in "auth/apple/load"
    public string adId = ""; // as in "auth/apple/load"
}

/// <summary>"auth/google/load"</summary>
public class ApiTavrinResponseAuthGoogleLoad : ApiTavrinResponse
{
    public uint userId; // account id to store in the account record
    public string password = ""; // account password to store in the account record
    public long contactId; // contact id to store in the account record
}

/// <summary>
/// "auth/google/save". Links the current account to a Google sign-in (options screen); "auth/google/cancel" removes the
/// link. The Game Center, Apple and Twitter pairs work alike.
/// </summary>
public class ApiTavrinRequestAuthGoogleSave : ApiTavrinRequest
{
    public string authCode = ""; // the server auth code from the Google Play Games sign-in
}

/// <summary>"auth/google/save"</summary>
public class ApiTavrinResponseAuthGoogleSave : ApiTavrinResponse;

/// <summary>"auth/ios/cancel"</summary>
public class ApiTavrinResponseAuthIosCancel : ApiTavrinResponse;

/// <summary>"auth/ios/confirm"</summary>
public class ApiTavrinRequestAuthIosConfirm : ApiTavrinRequest
{
    public string uniqueId = ""; // the Game Center player id
}

/// <summary>"auth/ios/confirm"</summary>
public class ApiTavrinResponseAuthIosConfirm : ApiTavrinResponse
{
    public string uniqueId = ""; // the server's key of the linked account
    public string userName = ""; // name of the account found
    public int level; // player level of the account found
    public long contactId; // contact id of the account found
}

/// <summary>"auth/ios/load"</summary>
public class ApiTavrinRequestAuthIosLoad : ApiTavrinRequest
{
    public string uniqueId = ""; // uniqueId from the confirmation's response (empty text when that was null)
    public int regionId; // as in "auth/apple/load"
    public int lang; // as in "auth/apple/load"
    public int platform; // as in "auth/apple/load"
    public string platformUserId = ""; // as in "auth/apple/load"
    public string platformVersion = ""; // as in "auth/apple/load"
    public string noticeToken = ""; // as in "auth/apple/load"
    public string adId = ""; // as in "auth/apple/load"
}

/// <summary>"auth/ios/load"</summary>
public class ApiTavrinResponseAuthIosLoad : ApiTavrinResponse
{
    public uint userId; // account id to store in the account record
    public string password = ""; // account password to store in the account record
    public long contactId; // contact id to store in the account record
}

/// <summary>"auth/ios/save"</summary>
public class ApiTavrinRequestAuthIosSave : ApiTavrinRequest
{
    public string uniqueId = ""; // the Game Center player id of the account to link
}

/// <summary>"auth/ios/save"</summary>
public class ApiTavrinResponseAuthIosSave : ApiTavrinResponse;

/// <summary>"auth/oauthStatus". Sent when the options screen opens its account page; the page shows which links exist.</summary>
public class ApiTavrinResponseAuthOauthStatus : ApiTavrinResponse
{
    public int isSavedGoogle; // non-zero when a Google account is linked
    public int isSavedIos; // non-zero when a Game Center account is linked
    public int isSavedTwitter; // non-zero when a Twitter account is linked
    public int isSavedApple; // non-zero when an Apple account is linked
}

/// <summary>"auth/twitter/cancel"</summary>
public class ApiTavrinResponseAuthTwitterCancel : ApiTavrinResponse;

/// <summary>"auth/twitter/confirm". Same role as "auth/google/confirm" for a Twitter sign-in.</summary>
public class ApiTavrinRequestAuthTwitterConfirm : ApiTavrinRequest
{
    public string oauthToken = ""; // the Twitter access token
    public string oauthTokenSecret = ""; // the Twitter access-token secret
}

/// <summary>"auth/twitter/confirm"</summary>
public class ApiTavrinResponseAuthTwitterConfirm : ApiTavrinResponse
{
    public string uniqueId = ""; // the server's key of the linked account, sent back in "auth/twitter/load"
    public string userName = ""; // name of the account found
    public int level; // player level of the account found
    public long contactId; // contact id of the account found
}

/// <summary>"auth/twitter/load"</summary>
public class ApiTavrinRequestAuthTwitterLoad : ApiTavrinRequest
{
    public string uniqueId = ""; // uniqueId from "auth/twitter/confirm"
    public int regionId; // as in "auth/apple/load"
    public int lang; // as in "auth/apple/load"
    public int platform; // as in "auth/apple/load"
    public string platformUserId = ""; // as in "auth/apple/load"
    public string platformVersion = ""; // as in "auth/apple/load"
    public string noticeToken = ""; // as in "auth/apple/load"
    public string adId = ""; // as in "auth/apple/load"
}

/// <summary>"auth/twitter/load"</summary>
public class ApiTavrinResponseAuthTwitterLoad : ApiTavrinResponse
{
    public uint userId; // account id to store in the account record
    public string password = ""; // account password to store in the account record
    public long contactId; // contact id to store in the account record
}

/// <summary>"auth/twitter/save"</summary>
public class ApiTavrinRequestAuthTwitterSave : ApiTavrinRequest
{
    public string oauthToken = ""; // the Twitter access token of the account to link
    public string oauthTokenSecret = ""; // the Twitter access-token secret
}

/// <summary>"auth/twitter/save"</summary>
public class ApiTavrinResponseAuthTwitterSave : ApiTavrinResponse;
